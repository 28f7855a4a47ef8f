/*
 * Turns steps in the game into named events with text parameters for the ad network. The methods
 * hold no state: each one picks a name, builds its parameters and passes both to `tell`, which
 * puts the privacy choice in front of `trackEvent`.
 */
import { reportIfAllowed } from "../consent/privacyChoices";
import { type AdFormat, trackEvent } from "./appLovinService";

/**
 * Merges the signatures of these methods into `GameEvents`. This affects types only; an object
 * that carries out the methods has to be supplied at run time.
 */
declare module "../../simulation/outside" {
  interface GameEvents extends AxonEvents {}
}

/**
 * The sending is wrapped in a function, so that `reportIfAllowed` decides whether it runs at all.
 */
const tell = (name: string, parameters?: Record<string, string>) =>
  reportIfAllowed(() => trackEvent(name, parameters));

/** What the ad network learns about the player's way through the game. */
export class AxonEvents {
  trackAxonRewardedAdOpportunity(): void {
    tell("rewarded_ad_opportunity");
  }
  trackAxonAdView(format: AdFormat, adUnitId: string): void {
    tell("ad_view", { ad_format: format, ad_unit_id: adUnitId });
  }
  trackAxonAdClicked(format: AdFormat, adUnitId: string): void {
    tell("ad_clicked", { ad_format: format, ad_unit_id: adUnitId });
  }
  trackAxonPurchase(productId: string, revenue: string, currency: string): void {
    tell("purchase", { product_id: productId, revenue, currency });
  }
  trackAxonLevelStart(level: number): void {
    // Parameters must be text, so level 7 goes out as "7".
    tell("level_start", { value: String(level) });
  }
  trackAxonLevelComplete(level: number): void {
    tell("level_complete", { value: String(level) });
  }
  trackAxonVirtualResourceTransaction(amount: number, resourceType: string): void {
    tell("virtual_resource_transaction", {
      value: String(amount),
      resource_type: resourceType,
    });
  }
  trackAxonTutorialComplete(): void {
    tell("tutorial_complete");
  }
  trackAxonAppOpen(): void {
    tell("app_open");
  }
  trackAxonLogin(method: string): void {
    tell("login", { method });
  }
  trackAxonSignUp(method: string): void {
    tell("sign_up", { method });
  }
  trackAxonGameShopEnter(): void {
    tell("game_shop_enter");
  }
}
