/*
 * Records on the player what ads were loaded and seen and what they earned, and reports milestones
 * to analytics. Each handler updates the lifetime figure first and derives its reports from the
 * new value. None of them refuses a command or checks for repeats, so each run counts once more.
 */
import { Log } from "../../core/log";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { timestampFromMs } from "../../schema/timestamp";
import type { CommandHandler } from "../commandHandler";
import {
  AD_REVENUE_STEP_DOLLARS,
  adRevenueSteps,
  reportAdRevenueMilestones,
  reportInterstitialMilestones,
  reportRvMilestones,
} from "../milestones";

export const logAdRevenue: CommandHandler<"logAdRevenue"> = (
  { categoryName, observedCpm, isHighCpm },
  { player, currentTime },
) => {
  // Must be read before `recordAdRevenue`, for the milestones come from comparing the totals on
  // both sides of it.
  const before = player.lifetimeAdsRevDollars;
  player.recordAdRevenue(categoryName, observedCpm, currentTime, isHighCpm);
  const after = player.lifetimeAdsRevDollars;
  const steps = adRevenueSteps(before, after);
  // Counts only when the total was still below one step before this ad, so later steps don't count
  // it again.
  if (steps > 0 && before < AD_REVENUE_STEP_DOLLARS) Stats.Count(StatsAction.ad_rev_50_cents_unique);
  // One ad may cross several steps. Three steps send three events, each worth one step, so their
  // values add up.
  for (let step = 0; step < steps; step++) {
    Stats.Count(StatsAction.ad_rev_milestone, {
      [StatsProp.currency]: "USD",
      [StatsProp.value]: AD_REVENUE_STEP_DOLLARS,
    });
  }
  reportAdRevenueMilestones(before, after);
  Log.Info(
    `[LogAdRevenue] ${categoryName} eCPM=${observedCpm.toFixed(2)} high=${isHighCpm} lifetimeAdsRev=$${after.toFixed(4)}`,
  );
};

export const logHighCpm: CommandHandler<"logHighCpm"> = ({ isRv }, { player: { proto } }) => {
  // The increment comes first, so the log shows the count with this load included.
  const count = isRv ? ++proto.highCpmRvLoadCount : ++proto.highCpmIttLoadCount;
  Log.Info(`[LogHighCpm] high-CPM ${isRv ? "RV" : "ITT"} load count → ${count}`);
};

export const logRewardedVideoSeen: CommandHandler<"logRewardedVideoSeen"> = (
  { source, viewId },
  { player },
) => {
  const count = ++player.playerHistory.rvsSeen;
  reportRvMilestones(count);
  Log.Info(`[LogRewardedVideoSeen] RV seen source="${source}" viewId="${viewId}" lifetime=${count}`);
};

export const viewedInterstitial: CommandHandler<"viewedInterstitial"> = (
  { adsStepCount },
  { player, currentTime },
) => {
  const { proto, playerHistory } = player;
  // Raised before the report, so the first interstitial is reported as number 1.
  reportInterstitialMilestones(++playerHistory.forcedInterstitialsSeen);
  // Never reset, in spite of its name.
  proto.adsDailyInterstitialCount++;
  proto.adsLastForcedStepCount = adsStepCount;
  proto.adsLastForcedTimestamp = timestampFromMs(currentTime.getTime());
  Log.Info(
    `[RecordForcedInterstitialViewed] ITT seen — lifetime=${playerHistory.forcedInterstitialsSeen} daily=${proto.adsDailyInterstitialCount}`,
  );
};
