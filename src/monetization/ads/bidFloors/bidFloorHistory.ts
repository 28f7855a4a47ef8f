import { Log } from "../../../core/log";
import { services } from "../../../core/services";
import type { AdFormat } from "../appLovinService";

/** Banners are known to the service, though this game shows none. */
export type BidAdFormat = AdFormat | "banner";

/** What past requests of one kind were paid, the newest first. */
export type CpmLags = (number | null)[];

const MAX_LAGS = 5;
const WINDOW_SIZE = 100;
const MIN_SAMPLES = 10;
const FILL_KEY = "rtbf_fill_history";

const bucketOf = (format: AdFormat, isHigh: boolean) =>
  `rtbf_lags_${format === "interstitial" ? "itt" : "rv"}_${isHigh ? "high" : "default"}`;

/** The player's preferences keep these lists. Whoever uses them first has the preferences loaded. */
function readList<T>(key: string, isValid: (value: unknown) => value is T, tag: string): T[] {
  try {
    const stored: unknown = JSON.parse(services.preferences.GetString(key, "[]"));
    return Array.isArray(stored) ? stored.filter(isValid) : [];
  } catch {
    Log.Warn(`${tag} failed to parse ${key}; resetting`);
    return [];
  }
}

const writeList = (key: string, list: unknown[]) => services.preferences.SetString(key, JSON.stringify(list));

const isNumber = (value: unknown): value is number => Number.isFinite(value);
const isFlag = (value: unknown): value is boolean => typeof value === "boolean";

/** The last five prices for each kind of request. */
export const lagTracker = {
  getLagsFor(format: BidAdFormat, isHigh: boolean): CpmLags {
    const known = format === "banner" ? [] : readLags(bucketOf(format, isHigh));
    return Array.from({ length: MAX_LAGS }, (_, index) => known[index] ?? null);
  },
  recordFill(format: AdFormat, isHigh: boolean, price: number): void {
    const key = bucketOf(format, isHigh);
    writeList(key, [price, ...readLags(key)].slice(0, MAX_LAGS));
  },
  clear(): void {
    for (const format of ["interstitial", "rewarded"] as const) {
      for (const isHigh of [false, true]) writeList(bucketOf(format, isHigh), []);
    }
  },
};

const readLags = (key: string) => readList(key, isNumber, "[CpmLagTracker]").slice(0, MAX_LAGS);

/** Which of the last hundred loads brought an ad. */
export const fillRateTracker = {
  /** A part of 1; null while too little is known. */
  getFillRate(): number | null {
    const outcomes = readOutcomes();
    return outcomes.length < MIN_SAMPLES ? null : outcomes.filter(Boolean).length / outcomes.length;
  },
  recordOutcome(filled: boolean): void {
    writeList(FILL_KEY, [...readOutcomes(), filled].slice(-WINDOW_SIZE));
  },
  clear(): void {
    writeList(FILL_KEY, []);
  },
};

const readOutcomes = () => readList(FILL_KEY, isFlag, "[FillRateTracker]").slice(-WINDOW_SIZE);
