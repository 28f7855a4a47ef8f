/*
 * Gives both ad formats the same shape, so that other code can take a format as a parameter and
 * look up its kit functions, event names, statistics and placements instead of branching. The
 * event names have to be those that the ad kit emits, or a listener stays silent without an error.
 * The kill switch is read afresh at each question and turns a format off only at exactly 1, so
 * with any other value, or before remote configuration is provided, its ads stay on.
 */
import { isProvided, services } from "../../core/services";
import { StatsAction } from "../../core/stats/stats";
import * as appLovin from "./appLovinService";

export type { AdFormat } from "./appLovinService";

/** All in which the two kinds of ads differ. */
export const adFormats = {
  interstitial: {
    shortName: "ITT",
    defaultPlacement: "OtherInterstitial",
    highCpmPlacement: "HighCPMInterstitial",
    killSwitch: "KS_DISABLE_ITT",
    isReady: appLovin.isInterstitialReady,
    load: appLovin.loadInterstitial,
    show: appLovin.showInterstitial,
    events: {
      loaded: "OnInterstitialLoadedEvent",
      loadFailed: "OnInterstitialLoadFailedEvent",
      displayed: "OnInterstitialDisplayedEvent",
      displayFailed: "OnInterstitialAdFailedToDisplayEvent",
      clicked: "OnInterstitialClickedEvent",
      hidden: "OnInterstitialHiddenEvent",
      revenuePaid: "OnInterstitialAdRevenuePaidEvent",
    },
    stats: {
      loaded: StatsAction.interstitial_load_succeeded,
      loadFailed: StatsAction.interstitial_load_failed,
      displayFailed: StatsAction.interstitial_impression_failed,
      revenuePaid: StatsAction.interstitial_impression_ecpm,
    },
  },
  rewarded: {
    shortName: "RV",
    defaultPlacement: "RewardedVideo",
    highCpmPlacement: "HighCPMRewardedVideo",
    killSwitch: "KS_DISABLE_RV",
    isReady: appLovin.isRewardedAdReady,
    load: appLovin.loadRewardedAd,
    show: appLovin.showRewardedAd,
    events: {
      loaded: "OnRewardedAdLoadedEvent",
      loadFailed: "OnRewardedAdLoadFailedEvent",
      displayed: "OnRewardedAdDisplayedEvent",
      displayFailed: "OnRewardedAdFailedToDisplayEvent",
      clicked: "OnRewardedAdClickedEvent",
      hidden: "OnRewardedAdHiddenEvent",
      revenuePaid: "OnRewardedAdRevenuePaidEvent",
    },
    stats: {
      loaded: StatsAction.rewarded_load_succeeded,
      loadFailed: StatsAction.rewarded_load_failed,
      displayFailed: StatsAction.rewarded_failed,
      revenuePaid: StatsAction.rewarded_impression_ecpm,
    },
  },
} as const;

/**
 * Stands outside the table because it has no counterpart among interstitials: code that loops over
 * both formats follows it separately.
 */
export const REWARD_EARNED = "OnRewardedAdReceivedRewardEvent";

/** Remote configuration can switch off each kind of ads. */
export const isSwitchedOff = (killSwitch: string): boolean =>
  isProvided("remoteConfig") && services.remoteConfig.getInt(killSwitch) === 1;
