import { type AdFormat, trackEvent } from "./appLovinService";

declare module "../../simulation/outside" {
  interface GameEvents extends AxonEvents {}
}

/** What the ad network learns about the player's way through the game. */
export class AxonEvents {
  trackAxonRewardedAdOpportunity(): void {
    trackEvent("rewarded_ad_opportunity");
  }
  trackAxonAdView(format: AdFormat, adUnitId: string): void {
    trackEvent("ad_view", { ad_format: format, ad_unit_id: adUnitId });
  }
  trackAxonAdClicked(format: AdFormat, adUnitId: string): void {
    trackEvent("ad_clicked", { ad_format: format, ad_unit_id: adUnitId });
  }
  trackAxonPurchase(productId: string, revenue: string, currency: string): void {
    trackEvent("purchase", { product_id: productId, revenue, currency });
  }
  trackAxonLevelStart(level: number): void {
    trackEvent("level_start", { value: String(level) });
  }
  trackAxonLevelComplete(level: number): void {
    trackEvent("level_complete", { value: String(level) });
  }
  trackAxonVirtualResourceTransaction(amount: number, resourceType: string): void {
    trackEvent("virtual_resource_transaction", {
      value: String(amount),
      resource_type: resourceType,
    });
  }
  trackAxonTutorialComplete(): void {
    trackEvent("tutorial_complete");
  }
  trackAxonAppOpen(): void {
    trackEvent("app_open");
  }
  trackAxonLogin(method: string): void {
    trackEvent("login", { method });
  }
  trackAxonSignUp(method: string): void {
    trackEvent("sign_up", { method });
  }
  trackAxonGameShopEnter(): void {
    trackEvent("game_shop_enter");
  }
}
