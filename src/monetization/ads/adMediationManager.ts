/*
 * The single entrance to ads: it builds the parts, starts the SDK and passes each request on to
 * the part concerned. init has to run first, since it fills the placements, attaches the listeners
 * and starts the first loads. From then on the loader fills the inventory as events arrive, and
 * the show methods take the best ad from it. Questions about readiness read the same inventory, so
 * they agree with what would be shown.
 */
import { computed, effect } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { getAdditionalConsentData } from "../consent/iabConsent";
import { getAdConsent } from "../consent/privacyChoices";
import { type AdFormat, adFormats, isSwitchedOff } from "./adFormats";
import { AdInventory } from "./adInventory";
import { AdLoader } from "./adLoader";
import { TAG } from "./adLog";
import { AdPlacements } from "./adPlacements";
import { AdRevenue, newAdView } from "./adRevenue";
import { resolveSettings } from "./adSettings";
import { AdShows } from "./adShows";
import * as appLovin from "./appLovinService";
import { AxonEvents } from "./axonEvents";
import { SingleAdUnits } from "./singleAdUnits";

/**
 * Merges this class into an interface that the simulation declares, so that the simulation can use
 * its type without importing this module.
 */
declare module "../../simulation/outside" {
  interface AdNetwork extends AdMediationManager {}
}

/** By this number the industry's list of additional vendors knows Meta. */
const META_VENDOR = 89;

/** Everything that the game asks of ads. */
export class AdMediationManager {
  readonly axon = new AxonEvents();
  /**
   * Fields are initialized from top to bottom, so each part must stand below those it is given.
   * All share this one object, which is why init can fill in its groups later.
   */
  private readonly placements = new AdPlacements();
  private readonly inventory = new AdInventory(this.placements);
  private readonly loader = new AdLoader(this.placements, this.inventory);
  private readonly revenue = new AdRevenue(this.placements);
  private readonly shows = new AdShows(this.inventory, this.revenue);
  private readonly single = new SingleAdUnits(this.placements, this.loader, this.shows);

  /** Where something is missing, the game goes on without ads. */
  async init(): Promise<void> {
    // Both the player's choices and what past ads were paid are among them.
    await services.preferences.init();
    // Comes before the SDK starts, and before the returns below. Effects run once immediately, so
    // choices already made are passed on first, and Adjust hears of them even where no ads are set
    // up.
    followConsent();
    if (!appLovin.isPluginPresent()) {
      Log.Info(`${TAG} plugin not present — skipping SDK init`);
      return;
    }
    const settings = await resolveSettings();
    if (!settings) {
      Log.Warn(`${TAG} no platform ad settings found — cannot initialize`);
      return;
    }
    // Set before the check for enabled, so that the ad unit ids can be looked up even while ads
    // are off.
    this.placements.groups = settings.placements;
    if (!settings.enabled) {
      Log.Info(`${TAG} ads disabled in config — skipping SDK init`);
      return;
    }
    if (!settings.mediationKey) {
      Log.Warn(`${TAG} no SDK key found — cannot initialize`);
      return;
    }
    // Listeners are attached before the SDK is initialized, so that none of its events are missed.
    this.loader.followAds();
    this.revenue.followPayments();
    appLovin.syncAdMute();
    const { userId } = services.userAccount;
    if (userId) {
      appLovin.setUserId(userId);
      Log.Info(`${TAG} set userId=${userId}`);
    }
    // Loads have to wait for this; the first are requested at the end of init.
    await appLovin.initialize(settings.mediationKey);
    Log.Info(`${TAG} SDK initialized — version ${appLovin.getPluginVersion()}`);
    this.placements.logPlacementSummary();
    // Not awaited: it only writes to the log, and loading needn't wait for it.
    logMetaConsent();
    this.loader.loadDefaultAds();
  }

  // Loaded ads

  /** Ads grow old while the player is away. */
  flushInventory(): void {
    // This also clears the load histories, and with them the retry counts. It loads nothing new;
    // that is left to reloadAllAds.
    this.inventory.flush();
  }

  reloadAllAds(): void {
    if (appLovin.isAvailable()) this.loader.loadDefaultAds();
  }

  isDefaultInterstitialReady(): boolean {
    // Asking reads the inventory's signal, so a computed or effect that calls this runs again when
    // loaded ads change.
    return this.inventory.getBest("interstitial") !== undefined;
  }

  isDefaultRewardedReady(): boolean {
    // An interstitial alone can make this true, because showDefaultRewarded may show one in place
    // of a video.
    return services.gameConstants.doSimulatedAds || this.inventory.getBestRewardedOrItt() !== undefined;
  }

  /** Asked before a video is offered: one that pays well earns the player more too. */
  isHighCpmRewardedReady(): boolean {
    // Simulated ads toss a coin at each call, so two questions in a row can get different answers.
    if (services.gameConstants.doSimulatedAds) return runtime.random() < 0.5;
    const { killSwitch, isReady } = adFormats.rewarded;
    const adUnitId = this.placements.getHighCpmId("rewarded");
    return !isSwitchedOff(killSwitch) && adUnitId !== undefined && isReady(adUnitId);
  }

  // Showing ads. The reasons are counted.

  showRewardedAsync(reason = "rewarded_video") {
    return this.shows.showRewardedAsync(reason);
  }

  showInterstitialAsync(reason = "interstitial") {
    return this.shows.showInterstitialAsync(reason);
  }

  // Single ad units, in whose place remote configuration can put others

  loadInterstitial(adUnitId: string): void {
    this.single.load("interstitial", adUnitId);
  }
  loadRewardedAd(adUnitId: string): void {
    this.single.load("rewarded", adUnitId);
  }
  isInterstitialReady(adUnitId: string): boolean {
    return this.single.isReady("interstitial", adUnitId);
  }
  isRewardedAdReady(adUnitId: string): boolean {
    return this.single.isReady("rewarded", adUnitId);
  }
  showInterstitial(adUnitId: string, trigger = "interstitial"): void {
    this.single.show("interstitial", adUnitId, trigger);
  }
  showRewardedAd(adUnitId: string, trigger = "rewarded_video"): void {
    this.single.show("rewarded", adUnitId, trigger);
  }

  // For developers

  getAdUnitStatuses() {
    return this.inventory.getAdUnitStatuses();
  }
  getDefaultInterstitialId(): string | undefined {
    return this.placements.getDefaultId("interstitial");
  }
  getHighCpmInterstitialId(): string | undefined {
    return this.placements.getHighCpmId("interstitial");
  }
  getDefaultRewardedId(): string | undefined {
    return this.placements.getDefaultId("rewarded");
  }
  getHighCpmRewardedId(): string | undefined {
    return this.placements.getHighCpmId("rewarded");
  }
  showMediationDebugger(): void {
    appLovin.showMediationDebugger();
  }

  /** Answers whether there is a unit to load, here and below. */
  loadDefaultInterstitial(): boolean {
    return this.loadDefault("interstitial");
  }
  loadDefaultRewarded(): boolean {
    return this.loadDefault("rewarded");
  }

  /**
   * Goes straight to the load, past the count of attempts, so these loads don't appear in
   * loadAttempts. True means that a load was requested, not that it succeeded.
   */
  private loadDefault(format: AdFormat): boolean {
    const adUnitId = this.placements.getDefaultId(format);
    if (adUnitId) this.loader.loadAdWithRtbfFloor(adUnitId, format);
    else Log.Warn(`${TAG} no default ${format} configured`);
    return adUnitId !== undefined;
  }

  /** Answers whether there is an ad to show, here and below, and doesn't wait for its end. */
  showDefaultInterstitial(trigger = "interstitial"): boolean {
    const best = this.inventory.getBest("interstitial");
    if (best) this.shows.show("interstitial", best.adUnitId, newAdView(trigger));
    return best !== undefined;
  }
  showDefaultRewarded(trigger = "rewarded_video"): boolean {
    // The best may be an interstitial. With a video at 8.00 and an interstitial at 12.00 the
    // interstitial is taken; at equal eCPM the video is, and with no video ready any interstitial
    // will do.
    const best = this.inventory.getBestRewardedOrItt();
    if (!best) return false;
    const { adUnitId, cpm, isRewarded } = best;
    if (!isRewarded) {
      Log.Info(
        `${TAG} RV requested but ITT ${adUnitId} has higher eCPM (${cpm.toFixed(2)}) — showing ITT instead`,
      );
    }
    // The format must follow the ad found and not the one asked for, since each format has its own
    // show function in the kit.
    this.shows.show(isRewarded ? "rewarded" : "interstitial", adUnitId, newAdView(trigger));
    return true;
  }
}

/** Partners hear of the player's choices, and of every change of them. */
function followConsent(): void {
  // Each choice has its own computed value, so an effect runs only when its own choice changes,
  // and a change of one doesn't send the other again.
  const hasUserConsent = computed(() => getAdConsent()?.hasUserConsent);
  const doNotSell = computed(() => getAdConsent()?.doNotSell);
  effect(() => {
    // Undefined means that the choice isn't known yet. Then nothing is sent, which differs from
    // sending a refusal.
    if (hasUserConsent.value !== undefined) appLovin.setHasUserConsent(hasUserConsent.value);
  });
  effect(() => {
    if (doNotSell.value === undefined) return;
    appLovin.setDoNotSell(doNotSell.value);
    // The sense is reversed here: doNotSell true means sharing false.
    services.adjust.configureThirdPartySharing(!doNotSell.value);
  });
}

/**
 * Only reports to the log. Without consent data it says so, instead of counting it as a refusal.
 */
async function logMetaConsent(): Promise<void> {
  const consent = await getAdditionalConsentData();
  const found = consent
    ? `vendor ${META_VENDOR} consent=${consent.userConsentedIds.includes(META_VENDOR)}`
    : "AC string not available";
  Log.Info(`${TAG} Meta compliance: ${found}`);
}
