import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { runtime } from "../../platform/runtime";
import { type AdFormat, adFormats, isSwitchedOff } from "./adFormats";
import { TAG } from "./adLog";
import type { AdPlacements } from "./adPlacements";

interface LoadedAd {
  adUnitId: string;
  /** US dollars for a thousand impressions like this one. */
  cpm: number;
  isRewarded: boolean;
}

/** How the loading of an ad unit has gone. Times are device time in milliseconds. */
interface LoadHistory {
  loadAttempts: number;
  /** Since the last success. */
  retries: number;
  lastError?: string;
  lastErrorTime?: number;
  nextRetryAt?: number;
}

/** The ads that wait to be shown, and the way there. Screens that offer a video follow them. */
export class AdInventory {
  private readonly loaded = signal<ReadonlyMap<string, LoadedAd>>(new Map());
  private readonly histories = new Map<string, LoadHistory>();

  constructor(private readonly placements: AdPlacements) {}

  historyOf(adUnitId: string): LoadHistory {
    const history = this.histories.get(adUnitId) ?? { loadAttempts: 0, retries: 0 };
    this.histories.set(adUnitId, history);
    return history;
  }

  countAttempt(adUnitId: string): void {
    this.historyOf(adUnitId).loadAttempts++;
  }

  add(ad: LoadedAd): void {
    this.loaded.value = new Map(this.loaded.peek()).set(ad.adUnitId, ad);
    const { loadAttempts } = this.historyOf(ad.adUnitId);
    this.histories.set(ad.adUnitId, { loadAttempts, retries: 0 });
  }

  remove(adUnitId: string): void {
    this.loaded.value = new Map([...this.loaded.peek()].filter(([id]) => id !== adUnitId));
  }

  noteFailure(adUnitId: string, code: string): void {
    Object.assign(this.historyOf(adUnitId), { lastError: code, lastErrorTime: runtime.now() });
  }

  flush(): void {
    const { size } = this.loaded.peek();
    if (size > 0) Log.Info(`${TAG} flushed ${size} loaded ads from inventory`);
    this.loaded.value = new Map();
    this.histories.clear();
  }

  /** The ready ad that pays most, and of equals the first that was loaded. */
  getBest(format: AdFormat): LoadedAd | undefined {
    const { isReady, shortName, highCpmPlacement, defaultPlacement } = adFormats[format];
    const isRewarded = format === "rewarded";
    const candidates = [...this.loaded.value.values()]
      .filter((ad) => ad.isRewarded === isRewarded && isReady(ad.adUnitId))
      .sort((one, other) => other.cpm - one.cpm);
    const [best] = candidates;
    if (best) {
      const cpm = best.cpm.toFixed(2);
      Log.Info(`${TAG} best ${shortName}: ${best.adUnitId} eCPM=${cpm} (${candidates.length} candidates)`);
      return best;
    }
    // The kit may have an ad that this inventory has forgotten.
    const placement = [highCpmPlacement, defaultPlacement]
      .map((name) => this.placements.getFirstEnabledPlacement(name))
      .find((candidate) => candidate && isReady(candidate.adUnitId));
    return placement && { adUnitId: placement.adUnitId, cpm: 0, isRewarded };
  }

  /** An interstitial only where it pays more. */
  getBestRewardedOrItt(): LoadedAd | undefined {
    const rewarded = this.getBest("rewarded");
    const interstitial = isSwitchedOff(adFormats.interstitial.killSwitch)
      ? undefined
      : this.getBest("interstitial");
    if (!rewarded || !interstitial) return rewarded ?? interstitial;
    if (interstitial.cpm <= rewarded.cpm) return rewarded;
    const [rv, itt] = [rewarded, interstitial].map(
      ({ adUnitId, cpm }) => `${adUnitId} eCPM=${cpm.toFixed(2)}`,
    );
    Log.Info(`${TAG} RV best=${rv}, ITT best=${itt} — picking ITT`);
    return interstitial;
  }

  /** For developers: a unit of two placements stands here twice. */
  getAdUnitStatuses() {
    return this.placements.getAllPlacements().map(({ adUnitId, friendlyName }) => {
      const { loadAttempts = 0, lastError, lastErrorTime, nextRetryAt } = this.histories.get(adUnitId) ?? {};
      const ad = this.loaded.value.get(adUnitId);
      const isReady = Object.values(adFormats).some((format) => format.isReady(adUnitId));
      return {
        adUnitId,
        friendlyName,
        loadAttempts,
        lastError,
        lastErrorTime,
        nextRetryAt,
        loaded: ad !== undefined && isReady,
        cpm: ad?.cpm,
      };
    });
  }
}
