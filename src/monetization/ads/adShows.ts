/*
 * Shows rewarded videos and interstitials, and answers whether there was an ad, whether it ended
 * normally and whether a reward is due. The async methods take the best unit from the inventory,
 * or open a dialog when ads are simulated, then wait for the end and record what was seen in the
 * simulation. Real ads pass through show, which also registers the view so that a later payment
 * can be matched to it.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { adKit } from "../../platform/adKit";
import { AchievementScoreActionType } from "../../schema/generated/game_pb";
import {
  createLogRewardedVideoSeenCommand,
  createRecordForcedInterstitialViewedCommand,
} from "../../simulation/commands";
import { scoreAchievements } from "../../simulation/progression/scoreAchievements";
import { showNoVideo, showSimulatedAdDialog } from "../dialogRequests";
import { nextAdEvent } from "./adEvents";
import { type AdFormat, adFormats, REWARD_EARNED } from "./adFormats";
import type { AdInventory } from "./adInventory";
import { TAG } from "./adLog";
import { type AdRevenue, type AdView, newAdView } from "./adRevenue";

interface AdShowResult {
  /** There was an ad, though it may have failed to appear. */
  shown: boolean;
  finishedSuccessfully: boolean;
  shouldReward: boolean;
}

/**
 * One object shared by all callers that get it, so it must not be changed.
 */
const NOTHING_SHOWN: AdShowResult = { shown: false, finishedSuccessfully: false, shouldReward: false };

const ignore = () => {};

/** Shows one ad at a time and answers how it went. Builds other than the live game let a dialog stand for it. */
export class AdShows {
  constructor(
    private readonly inventory: AdInventory,
    private readonly revenue: AdRevenue,
  ) {}

  /** A player who asked for a video that doesn't come is told so. */
  async showRewardedAsync(reason: string): Promise<AdShowResult> {
    const result = await this.showRewarded(reason);
    // Decided by finishedSuccessfully and not by shouldReward: a player who closed the video early
    // gets no reward, but isn't told that there was no video.
    if (!result.finishedSuccessfully) showNoVideo();
    return result;
  }

  private async showRewarded(reason: string): Promise<AdShowResult> {
    const view = newAdView(reason);
    if (services.gameConstants.doSimulatedAds) {
      Log.Info(`${TAG} simulated rewarded video — reason="${reason}"`);
      const shouldReward = await showSimulatedAdDialog("rewarded", reason);
      if (shouldReward) recordRewardedVideo(view);
      // The dialog's answer settles the reward alone. A refusal still counts as finished, so it
      // doesn't bring up the notice that there is no video.
      return { shown: true, finishedSuccessfully: true, shouldReward };
    }
    const best = this.inventory.getBest("rewarded");
    if (!best) return NOTHING_SHOWN;
    let earned = false;
    // The reward arrives as an event of its own while the ad is running, so it is kept in a flag
    // until the ad has ended.
    const stop = adKit.on(REWARD_EARNED, () => {
      earned = true;
    });
    const finishedSuccessfully = await this.showToItsEnd("rewarded", best.adUnitId, view);
    // Without this the listener would stay on and pile up with every video shown.
    stop();
    // Both are needed: a video hidden without the reward event earns nothing, and neither does one
    // that failed to appear.
    const shouldReward = finishedSuccessfully && earned;
    if (shouldReward) recordRewardedVideo(view);
    return { shown: true, finishedSuccessfully, shouldReward };
  }

  async showInterstitialAsync(reason: string): Promise<AdShowResult> {
    let finishedSuccessfully: boolean;
    if (services.gameConstants.doSimulatedAds) {
      Log.Info(`${TAG} simulated interstitial — reason="${reason}"`);
      // Unlike for a rewarded video, the answer here says whether the ad was finished, and so
      // whether it is recorded.
      finishedSuccessfully = await showSimulatedAdDialog("interstitial", reason);
    } else {
      const best = this.inventory.getBest("interstitial");
      if (!best) return NOTHING_SHOWN;
      finishedSuccessfully = await this.showToItsEnd("interstitial", best.adUnitId, newAdView(reason));
    }
    if (finishedSuccessfully) {
      services.simulation.enqueue(createRecordForcedInterstitialViewedCommand(reason, 0, 0)).catch(ignore);
    }
    return { shown: true, finishedSuccessfully, shouldReward: false };
  }

  /** Returns at once. */
  show(format: AdFormat, adUnitId: string, view: AdView): void {
    // Queued before the ad starts, so the view is already there when the payment comes.
    this.revenue.expect(adUnitId, view);
    adFormats[format].show(adUnitId);
  }

  /** Answers false when the ad failed to appear. */
  private async showToItsEnd(format: AdFormat, adUnitId: string, view: AdView): Promise<boolean> {
    const { hidden, displayFailed } = adFormats[format].events;
    // The wait is set up before the ad is started; an event sent during show would otherwise be
    // missed and the promise would stay open.
    const end = nextAdEvent([hidden, displayFailed]);
    this.show(format, adUnitId, view);
    return (await end) === hidden;
  }
}

/**
 * Neither call is awaited and both swallow their failures, so trouble with recording doesn't
 * change or delay the answer to the caller.
 */
function recordRewardedVideo({ trigger, viewId }: AdView): void {
  services.simulation.enqueue(createLogRewardedVideoSeenCommand(trigger, viewId)).catch(ignore);
  scoreAchievements(AchievementScoreActionType.WatchRV).catch(ignore);
}
