/*
 * Exchanges prices with the bid-floor backend. Before a load, `requestBidFloor` sends the current
 * history and returns the floor together with a snapshot of that history. Afterwards the caller
 * hands the snapshot back to `reportAdEvent`, so that the report describes the moment of the
 * request, not of the outcome. Reports also feed the price and fill trackers, which shape the next
 * request. Bodies that can't be delivered wait in `retryQueue` until a later one gets through.
 */
import { Log } from "../../../core/log";
import { isProvided, services } from "../../../core/services";
import { getServiceUrl, nativeRequest } from "../../../core/transport";
import { runtime } from "../../../platform/runtime";
import { type BidAdFormat, type CpmLags, fillRateTracker, lagTracker } from "./bidFloorHistory";
import { describeRequest } from "./requestDimensions";

/**
 * Makes `services.rtbf` known to the type checker; the instance has to be provided elsewhere.
 */
declare module "../../../core/services" {
  interface Services {
    rtbf: RtbfManager;
  }
}

/** What was known when an ad was asked for. */
export interface BidFloorSnapshot {
  defaultLags: CpmLags;
  highLags: CpmLags;
  fillRate: number | null;
  /** Null where none was asked for. */
  bidFloorUsed: number | null;
}

interface BidAdEvent {
  isHighRequest: boolean;
  adFormat: BidAdFormat;
  adUnitId: string;
  didFill: boolean;
  /** Null without an ad. */
  winningBidCpm: number | null;
  /**
   * Should be the snapshot from when the load began, since the trackers may have moved on by the
   * time its outcome is known.
   */
  snapshot: BidFloorSnapshot;
}

const TAG = "[RtbfManager]";
/**
 * `applyRtbfBidFloor` holds the load back until this request is over, so the limit bounds how long
 * an ad can be delayed by it.
 */
const REQUEST_TIMEOUT_MS = 500;
const MAX_RETRY_QUEUE = 100;

/** Without the service, any price will do. */
const FALLBACK_FLOOR = 0;

/**
 * The first part of the configuration key; "_High" or "_Default" is added later. Banners have no
 * entry, so their floor is never changed.
 */
const multiplierKeys: Partial<Record<BidAdFormat, string>> = {
  interstitial: "BidFloorMultiplier_ITT",
  rewarded: "BidFloorMultiplier_RV",
};

/** Asks the backend what an ad has to pay at least, and tells it what ads have paid. */
export class RtbfManager {
  /**
   * These are the module's shared trackers, not copies: clearing or recording through them affects
   * every user of the same stored lists.
   */
  readonly lagTracker = lagTracker;
  readonly fillRateTracker = fillRateTracker;
  /** Bodies that did not get through, the oldest first. */
  private retryQueue: object[] = [];
  /** Ads loaded since the session began. */
  impressionsThisSession = 0;
  /** How the service rates this device. */
  deviceTier: number | null = null;

  resetSession(): void {
    this.impressionsThisSession = 0;
  }

  /** For developers. */
  clearLocalState(): void {
    lagTracker.clear();
    fillRateTracker.clear();
    this.resetSession();
    this.retryQueue = [];
  }

  /**
   * The floor stays null here, and only `requestBidFloor` fills it in. A snapshot taken without a
   * request therefore reports that no floor was used.
   */
  captureSnapshot(format: BidAdFormat): BidFloorSnapshot {
    return {
      defaultLags: lagTracker.getLagsFor(format, false),
      highLags: lagTracker.getLagsFor(format, true),
      fillRate: fillRateTracker.getFillRate(),
      bidFloorUsed: null,
    };
  }

  /** In US dollars for a thousand impressions. Fails only before the player is known. */
  async requestBidFloor(
    isHigh: boolean,
    format: BidAdFormat,
  ): Promise<{ bidFloorCpm: number; snapshot: BidFloorSnapshot }> {
    const snapshot = this.captureSnapshot(format);
    // Hour and weekday are in UTC, whatever the player's time zone. `getUTCDay` counts Sunday as
    // 0, which is sent as 7, so the week runs from Monday as 1 to Sunday as 7.
    const now = new Date(runtime.now());
    const body = {
      ...describeRequest(isHigh, format, this.impressionsThisSession),
      hour_of_day: now.getUTCHours(),
      day_of_week: now.getUTCDay() || 7,
      ...serializeLags(snapshot),
      historical_fill_rate: snapshot.fillRate,
    };
    const answered = await this.fetchBidFloor(body);
    const floor = answered ?? FALLBACK_FLOOR;
    const bidFloorCpm = applyBidFloorMultiplier(floor, format, isHigh);
    // The snapshot records the floor after the multiplier, which is the one given to the kit, so
    // the later report carries the same number.
    snapshot.bidFloorUsed = bidFloorCpm;
    const source = answered === undefined ? "fallback" : "server";
    Log.Info(
      `${TAG} BidFloor ${format} high=${isHigh} ${source}=${floor.toFixed(3)} → applied=${bidFloorCpm.toFixed(3)}`,
    );
    return { bidFloorCpm, snapshot };
  }

  /**
   * Every failure ends as undefined instead of an error: a bad status, a timeout, a body without
   * the field. The caller can thus tell a missing answer from a real floor of 0.
   */
  private async fetchBidFloor(body: object): Promise<number | undefined> {
    try {
      const { ok, status, data } = await post("BidFloor", body, REQUEST_TIMEOUT_MS);
      if (!ok) {
        Log.Warn(`${TAG} BidFloor HTTP ${status} — using fallback`);
        return undefined;
      }
      // Accepts a number as well as numeric text. A missing field becomes NaN, which fails the
      // comparison below.
      const floor = Number((data as { bid_floor_cpm?: unknown }).bid_floor_cpm);
      if (floor >= 0 && Number.isFinite(floor)) return floor;
      Log.Warn(`${TAG} BidFloor returned invalid floor — using fallback`);
    } catch (error) {
      Log.Warn(`${TAG} BidFloor request failed: ${error} — using fallback`);
    }
    return undefined;
  }

  /** Nobody waits for the service: what doesn't reach it now is sent after the next event that does. */
  reportAdEvent(event: BidAdEvent): void {
    const { adFormat, didFill, isHighRequest, snapshot } = event;
    const winningBidCpm = didFill ? event.winningBidCpm : null;
    // Built before the counters below are raised, so an event doesn't count itself: the first ad
    // of a session is reported with 0 impressions.
    const body = {
      ...describeRequest(isHighRequest, adFormat, this.impressionsThisSession),
      ad_unit_id: event.adUnitId,
      did_fill: didFill,
      winning_bid_cpm: winningBidCpm,
      bid_floor_used: snapshot.bidFloorUsed,
      ...serializeLags(snapshot),
      historical_fill_rate: snapshot.fillRate,
    };
    // The local history is updated whether or not the report reaches the backend.
    fillRateTracker.recordOutcome(didFill);
    if (didFill) this.impressionsThisSession++;
    // A fill that paid 0 counts for the fill rate but is kept out of the price history.
    if (isPrice(winningBidCpm) && adFormat !== "banner") {
      lagTracker.recordFill(adFormat, isHighRequest, winningBidCpm);
    }
    this.postAdEvent(body).catch((error) => {
      Log.Warn(`${TAG} AdEvent POST failed: ${error} — queuing for retry`);
      this.enqueueRetry(body);
    });
  }

  private async postAdEvent(body: object): Promise<void> {
    const { ok, status, data } = await post("AdEvent", body);
    // Turns an error status into a rejection, so that it takes the same way into the queue as a
    // lost connection.
    if (!ok) throw new Error(`HTTP ${status}`);
    this.noteDeviceTier((data as { device_tier?: unknown } | null)?.device_tier);
    // `splice(0)` empties the queue before anything is resent. Each resent body comes through this
    // method again and would otherwise find the others still waiting and send them twice. Those
    // that fail go back to the end of the queue.
    for (const waiting of this.retryQueue.splice(0)) {
      this.postAdEvent(waiting).catch(() => this.enqueueRetry(waiting));
    }
  }

  private enqueueRetry(body: object): void {
    // When the queue is full, the oldest body is dropped: the 101st pushes out the first.
    this.retryQueue = [...this.retryQueue, body].slice(-MAX_RETRY_QUEUE);
  }

  private noteDeviceTier(answered: unknown): void {
    if (typeof answered !== "number" || !Number.isFinite(answered)) return;
    const tier = Math.trunc(answered);
    // Every delivered event can bring a tier, so an unchanged one ends here without logging or
    // touching analytics.
    if (tier === this.deviceTier) return;
    this.deviceTier = tier;
    Log.Info(`${TAG} device_tier updated → ${tier}`);
    if (services.analyticsReady) services.analytics.setPlayerProperty("RTBFDeviceTier", tier);
  }
}

const post = (action: string, body: object, timeoutMs?: number) =>
  nativeRequest(`${getServiceUrl("rtbf")}?Action=${action}`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    data: JSON.stringify(body),
    timeoutMs,
  });

/**
 * Leaves out null, 0, negative numbers, infinity and NaN, which fails both comparisons.
 */
const isPrice = (value: number | null): value is number => value !== null && value > 0 && value < Infinity;

/** "cpm_lag_1_default" is the newest price. */
const serializeLags = ({ defaultLags, highLags }: BidFloorSnapshot): Record<string, number | null> =>
  Object.fromEntries([
    ...defaultLags.map((price, index) => [`cpm_lag_${index + 1}_default`, price]),
    ...highLags.map((price, index) => [`cpm_lag_${index + 1}_high`, price]),
  ]);

/** Remote configuration can raise or lower what the service says. */
function applyBidFloorMultiplier(floor: number, format: BidAdFormat, isHigh: boolean): number {
  const key = multiplierKeys[format];
  if (!key || !isProvided("remoteConfig")) return floor;
  // A rewarded high request reads "BidFloorMultiplier_RV_High". A key that isn't configured counts
  // as 1, which leaves the floor as it is.
  const multiplier = services.remoteConfig.getFloat(`${key}_${isHigh ? "High" : "Default"}`, 1);
  // A negative multiplier or NaN is treated as 1. Zero is allowed and turns the floor into 0, for
  // which `applyRtbfBidFloor` sets no parameter.
  return floor * (multiplier >= 0 ? multiplier : 1);
}
