/*
 * Collects one flat record of what describes the build, the device, the campaign and the player.
 * The values come from small functions in two lists, the second of which is used only while a
 * player is loaded; the reader runs them in order and merges their results. Nothing is kept
 * between calls, so each call reads the present state.
 */
import { CredentialType, getActiveNonDeviceCredential } from "../../core/identity/accounts";
import { services } from "../../core/services";
import type { StatsUserProp } from "../../core/stats/names";
import { Loc } from "../../core/texts/loc";
import { DAY_MS } from "../../core/timeUnits";
import { device } from "../../platform/device";
import { KnownETs } from "../../schema/knownTemplates";
import { getDeviceInfo } from "../../simulation/deviceInfo";
import { gameState } from "../../simulation/gameState";
import type { AnalyticsSampler } from "./analyticsSamplers";

/**
 * A missing key means that its group was not read or failed, while null and undefined are answers
 * that a group did give.
 */
type Properties = Partial<Record<StatsUserProp, string | number | boolean | null | undefined>>;

/** What is known of build, device and campaign before anybody plays. */
const surroundings: ((sampler: AnalyticsSampler) => Properties)[] = [
  () => ({ ec_version: services.environment.ecVersion }),
  () => ({ is_release_build: services.gameConstants.isReleaseBuild }),
  () => ({
    ugc_itt_freq: services.ugc.ittFrequencySeconds,
    ugc_itt_unlock: services.ugc.ittUnlockSeconds,
    ugc_rv_unlock: services.ugc.rvUnlockSeconds,
    ugc_banner_unlock: services.ugc.bannerUnlockSeconds,
  }),
  () => ({
    ad_campaign: services.adjust.installCampaign || null,
    ad_network: services.adjust.installNetwork || null,
    android_ad_id: device.platform === "android" ? services.adjust.adId : null,
  }),
  () => ({ locale: Loc.language }),
  () => ({ unity_device_model: getDeviceInfo()?.model }),
  (sampler) => ({
    global_sample: sampler.getGlobalSampleRate(),
    is_globally_sampled: sampler.isGloballySampled(),
  }),
];

/**
 * Put what may fail for different reasons into different groups: one getter that throws costs all
 * the values next to it.
 */
const ofPlayer: (() => Properties)[] = [
  () => {
    const { player } = gameState;
    return {
      iap_spent: player.totalLifetimeIapSpendDollars,
      subs_spent: player.totalLifetimeSubscriptionSpendDollars,
      ads_spent: player.lifetimeAdsRevDollars,
      ltv: player.totalLifetimeValueDollars,
      iap_count: player.getIAPPurchaseCount(),
      TIS: player.forcedInterstitialsSeen,
      TRVS: player.rvsSeen,
      coins_balance: player.getWalletBalance(KnownETs.TileUpgrade),
      premium_currency_balance: player.getWalletBalance(KnownETs.PremiumCurrency),
      collection_level: player.getWalletBalance(KnownETs.CollectionLevel),
      total_turns: player.turnsCompleted,
      high_rv_loaded: player.proto.highCpmRvLoadCount,
      high_itt_loaded: player.proto.highCpmIttLoadCount,
    };
  },
  () => {
    const stats = gameState.player.playerStats;
    return {
      ships_sunk_lifetime:
        stats.shipsSunkSize1 + stats.shipsSunkSize2 + stats.shipsSunkSize3 + stats.shipsSunkSize4,
      last_deploy_method: stats.lastDeployMethod,
      perfect_match_count: stats.perfectMatchCount,
    };
  },
  () => {
    const age = services.time.nowMs - gameState.player.installDate.getTime();
    // Full days gone by, not calendar dates: 47 hours give 1. An install date ahead of the clock
    // would make the age negative, so the result is held at 0 or more.
    return { days_since_install: Math.max(0, Math.floor(age / DAY_MS)) };
  },
  () => {
    // Read once, so that the flag and its type can't contradict each other.
    const adFree = gameState.player.areAdsCurrentlyDisabled();
    return {
      ad_free: adFree,
      ad_free_type: adFree ? "ad_free_time" : "none",
      ad_free_days_left: gameState.player.getAdFreeDaysRemaining(),
    };
  },
  () => ({ xp_level: services.levels.getPlayerLevel() || null }),
  () => ({ actual_league: services.league.currentLeague || undefined }),
  () => ({ push_notifs_on: services.pushNotifications.permissionGranted }),
  () => {
    const { activeAccount } = services.userAccount;
    const credential = activeAccount && getActiveNonDeviceCredential(activeAccount);
    // No active account, or one without any credential but the device's, is reported as Device.
    // Indexing CredentialType turns the value into what is reported.
    return { login: CredentialType[credential?.credentialType ?? CredentialType.Device] };
  },
];

/**
 * Everything that analytics know the player by, as far as it can be told at this moment: what one manager can't
 * answer yet keeps back only its own group.
 */
export function readPlayerProperties(sampler: AnalyticsSampler): Properties {
  const properties: Properties = {};
  // The player's groups come last, so a name used in both lists would end with the player's value.
  for (const read of gameState.isPlayerLoaded ? [...surroundings, ...ofPlayer] : surroundings) {
    try {
      // A group builds its whole object before anything is merged, so a throw halfway leaves none
      // of its values behind and those of earlier groups stay.
      Object.assign(properties, read(sampler));
    } catch {
      // its manager has not started
    }
  }
  return properties;
}
