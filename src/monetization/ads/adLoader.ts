/*
 * Requests ads and reacts to what the kit reports about them. A load returns nothing by itself:
 * its outcome arrives as an event, which updates the shared inventory, is counted in the
 * statistics and may start the next load. Two regimes exist. With bid floors on, a whole format is
 * loaded through the waterfall; without them each ad unit is loaded and retried on its own.
 * followAds has to come before the first load, or its outcome goes unheard.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsProp } from "../../core/stats/stats";
import type { AdEvent } from "../../platform/adKit";
import { runtime } from "../../platform/runtime";
import { createLogHighCpmCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { followAdEvent, revenueOf } from "./adEvents";
import { type AdFormat, adFormats, isSwitchedOff, REWARD_EARNED } from "./adFormats";
import type { AdInventory } from "./adInventory";
import { TAG } from "./adLog";
import type { AdPlacements } from "./adPlacements";
import { syncAdMute } from "./appLovinService";
import { AdWaterfall } from "./bidFloors/adWaterfall";
import { FlooredLoads, isRtbfBidFloorEnabled } from "./bidFloors/flooredLoads";

/**
 * One entry for each retry in a row: the first comes after a minute, the second after five, and a
 * third failure finds no entry and ends the attempts.
 */
const RETRY_DELAYS_MS = [60_000, 300_000];

const textOf = (value: unknown) => String(value ?? "");

/** Keeps ads of both kinds ready: loads the next one when one was shown, and tries again what failed. */
export class AdLoader {
  private readonly floors: FlooredLoads;
  private readonly waterfall: AdWaterfall;

  constructor(
    private readonly placements: AdPlacements,
    private readonly inventory: AdInventory,
  ) {
    this.floors = new FlooredLoads(placements);
    // The waterfall gets a callback instead of the loader itself, so it can start a format over
    // without depending on this class.
    this.waterfall = new AdWaterfall(placements, inventory, this.floors, (format) => this.kickAdLoad(format));
  }

  loadDefaultAds(): void {
    this.kickAdLoad("interstitial");
    this.kickAdLoad("rewarded");
  }

  /**
   * Starts loading for a whole format and returns before anything has loaded. The kill switch is
   * asked each time, so a change in remote configuration takes effect at the next call.
   */
  kickAdLoad(format: AdFormat): void {
    const { killSwitch, shortName } = adFormats[format];
    if (isSwitchedOff(killSwitch)) {
      Log.Info(`${TAG} ${shortName} killswitch active — skipping ${format} loads`);
    } else if (isRtbfBidFloorEnabled()) {
      this.waterfall.run(format);
    } else {
      // Either id may be missing from the settings, and is then passed over.
      for (const adUnitId of [this.placements.getDefaultId(format), this.placements.getHighCpmId(format)]) {
        if (!adUnitId) continue;
        this.attempt(adUnitId, format);
        Log.Info(`${TAG} auto-load ${format} ${adUnitId}`);
      }
    }
  }

  /**
   * Counts the attempt at once, even though the request itself goes out only after the steps that
   * loadAdWithRtbfFloor awaits.
   */
  attempt(adUnitId: string, format: AdFormat): void {
    this.inventory.countAttempt(adUnitId);
    this.loadAdWithRtbfFloor(adUnitId, format);
  }

  /**
   * Mute state and bid floor are awaited before the load, so that the request goes out with both
   * in place. The promise ends when the load is requested, not when the ad is there.
   */
  async loadAdWithRtbfFloor(adUnitId: string, format: AdFormat): Promise<void> {
    await syncAdMute();
    await this.floors.applyRtbfBidFloor(adUnitId, format);
    adFormats[format].load(adUnitId);
  }

  /** For the life of the page. */
  followAds(): void {
    for (const format of ["interstitial", "rewarded"] as const) {
      const { events } = adFormats[format];
      followAdEvent(events.loaded, (event) => this.onLoaded(format, event));
      followAdEvent(events.loadFailed, (event) => this.onLoadFailed(format, event));
      followAdEvent(events.displayed, (event) => this.onDisplayed(format, event));
      followAdEvent(events.displayFailed, (event) => this.onDisplayFailed(format, event));
      followAdEvent(events.clicked, ({ adUnitId }) =>
        services.adMediation.axon.trackAxonAdClicked(format, textOf(adUnitId)),
      );
      // The next load waits until the ad is closed; being displayed only takes it out of the
      // inventory.
      followAdEvent(events.hidden, ({ adUnitId }) => {
        if (!adUnitId) return;
        Log.Info(`${TAG} ${format} hidden — reloading ${adUnitId}`);
        this.reload(adUnitId, format);
      });
    }
    followAdEvent(REWARD_EARNED, ({ adUnitId }) => Log.Info(`${TAG} 🎁 rewarded grant — ${adUnitId}`));
    Log.Info(`${TAG} event listeners attached`);
  }

  private onLoaded(format: AdFormat, event: AdEvent): void {
    const adUnitId = textOf(event.adUnitId);
    const revenue = revenueOf(event);
    // Revenue is for one impression and eCPM for a thousand: 0.012 dollars becomes 12. An event
    // without revenue counts as 0 and ranks last.
    const cpm = revenue * 1000;
    const isRewarded = format === "rewarded";
    // Adding the ad also resets the unit's retries, so a later failure starts again with the
    // shortest delay.
    this.inventory.add({ adUnitId, cpm, isRewarded });
    Stats.Count(adFormats[format].stats.loaded, {
      [StatsProp.ad_id]: adUnitId,
      [StatsProp.ad_source]: textOf(event.networkName),
      [StatsProp.ad_unit_name]: adUnitId,
      [StatsProp.estimated_ecpm]: cpm,
    });
    Log.Info(`${TAG} ✅ ${format} loaded — ${adUnitId} eCPM=${cpm.toFixed(2)} network=${event.networkName}`);
    // The floors get the revenue of one impression, not the eCPM; a failed load reports null
    // instead.
    this.floors.reportRtbfAdEvent(adUnitId, format, revenue);
    // The command needs a loaded player. If it fails the error is dropped, since the ad is usable
    // all the same.
    if (this.placements.isHighCpmAdUnit(adUnitId) && gameState.isPlayerLoaded) {
      services.simulation.enqueue(createLogHighCpmCommand(isRewarded)).catch(() => {});
    }
  }

  private onLoadFailed(format: AdFormat, event: AdEvent): void {
    const adUnitId = textOf(event.adUnitId);
    this.inventory.noteFailure(adUnitId, String(event.errorCode ?? "?"));
    Stats.Count(adFormats[format].stats.loadFailed, {
      ...describeError(event),
      [StatsProp.error_details]: textOf(event.adLoadFailureInfo),
      [StatsProp.ad_mediated_error]: textOf(event.mediatedNetworkErrorMessage),
      [StatsProp.ad_mediated_error_code]: textOf(event.mediatedNetworkErrorCode),
    });
    Log.Warn(`${TAG} ❌ ${format} load failed — adUnitId=${adUnitId} code=${event.errorCode}`);
    this.floors.reportRtbfAdEvent(adUnitId, format, null);
    // Timed retries are only for loading without bid floors.
    if (!isRtbfBidFloorEnabled()) this.scheduleRetry(adUnitId, format);
  }

  private onDisplayed(format: AdFormat, event: AdEvent): void {
    const adUnitId = textOf(event.adUnitId);
    // A displayed ad is spent, and must not be offered again by getBest while it is still on
    // screen.
    this.inventory.remove(adUnitId);
    if (format === "rewarded") services.adMediation.axon.trackAxonRewardedAdOpportunity();
    services.adMediation.axon.trackAxonAdView(format, adUnitId);
    Log.Info(`${TAG} ${format} displayed — ${adUnitId}`);
  }

  private onDisplayFailed(format: AdFormat, event: AdEvent): void {
    const adUnitId = textOf(event.adUnitId);
    this.inventory.remove(adUnitId);
    Stats.Count(adFormats[format].stats.displayFailed, describeError(event));
    Log.Warn(`${TAG} ❌ ${format} display failed — adUnitId=${adUnitId} code=${event.errorCode}`);
    // Here the reload comes straight from the failure, without waiting for a hidden event.
    this.reload(adUnitId, format);
  }

  /**
   * With bid floors the whole format is started over, otherwise just the unit that was used.
   */
  private reload(adUnitId: string, format: AdFormat): void {
    if (isRtbfBidFloorEnabled()) this.kickAdLoad(format);
    else this.attempt(adUnitId, format);
  }

  private scheduleRetry(adUnitId: string, format: AdFormat): void {
    const history = this.inventory.historyOf(adUnitId);
    // The index is read before it is raised: 0 gives 60 s and is logged as retry #1, 1 gives 300 s
    // as #2, and 2 gives undefined. Only a successful load or a flush of the inventory sets the
    // count back.
    const delay = RETRY_DELAYS_MS[history.retries++];
    if (delay === undefined) {
      Log.Warn(`${TAG} retry limit reached for ${adUnitId} — giving up`);
      history.nextRetryAt = undefined;
      return;
    }
    history.nextRetryAt = runtime.now() + delay;
    Log.Info(`${TAG} scheduling retry #${history.retries} for ${adUnitId} in ${delay / 1000}s`);
    setTimeout(() => {
      // The history is looked up anew because a load or a flush may have replaced the record
      // during the delay.
      this.inventory.historyOf(adUnitId).nextRetryAt = undefined;
      this.attempt(adUnitId, format);
    }, delay);
  }
}

/**
 * Shared by failed loads and failed displays, so that both are counted with the same fields.
 */
const describeError = ({ adUnitId, errorCode, errorMessage }: AdEvent) => ({
  [StatsProp.ad_id]: textOf(adUnitId),
  [StatsProp.error]: textOf(errorCode),
  [StatsProp.message]: textOf(errorMessage),
});
