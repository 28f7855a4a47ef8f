/*
 * Keeps count of what the player has spent and what ads have brought in, all inside the player's
 * state. Purchases raise a total and a counter for each template; ad impressions go into capped
 * lists by key, from which getAverageCPM reads. The recording functions change the state in place
 * and call markPlayerChanged.
 */
import { create } from "@bufbuild/protobuf";
import {
  AdRevenueRecordSchema,
  AdRevenueRecordsSchema,
  type Player as PlayerState,
} from "../schema/generated/game_pb";
import { timestampFromMs } from "../schema/timestamp";
import { markPlayerChanged } from "./playerChanges";

// What the player has brought in: purchases and ads.

const PURCHASED = "purchased_";
/**
 * The limit holds for each key by itself.
 */
const MOST_RECORDS = 50;

export function trackPurchase(state: PlayerState, templateName: string, priceCents: number): void {
  const counter = PURCHASED + templateName;
  state.lifetimeSpendCents += priceCents;
  state.counters[counter] = (state.counters[counter] ?? 0) + 1;
  markPlayerChanged();
}

/**
 * Purchase counters share one map with other counters, so the prefix must not be used for anything
 * else.
 */
export const getIAPPurchaseCount = ({ counters }: PlayerState): number =>
  Object.entries(counters)
    .filter(([name]) => name.startsWith(PURCHASED))
    .reduce((sum, [, count]) => sum + count, 0);

/** `cpm`: US dollars for a thousand impressions like this one. */
export function recordAdRevenue(
  state: PlayerState,
  category: string,
  cpm: number,
  time: Date,
  isHighCpm: boolean,
): void {
  // Other categories are filed twice: "rewarded" with a high CPM goes under "rewarded_high" and
  // under "rewarded".
  if (category !== "banner") {
    recordAdRevenueDetailed(state, `${category}_${isHighCpm ? "high" : "default"}`, cpm, time);
  }
  recordAdRevenueDetailed(state, category, cpm, time);
  // Added once, however many lists the impression went into. A cpm of 12 adds 0.012 dollars.
  state.lifetimeAdsRevDollars += cpm / 1000;
}

function recordAdRevenueDetailed(state: PlayerState, key: string, cpm: number, time: Date): void {
  state.adRevenueRecords[key] ??= create(AdRevenueRecordsSchema);
  const { records } = state.adRevenueRecords[key];
  records.push(
    create(AdRevenueRecordSchema, { observedCpm: cpm, recordedOn: timestampFromMs(time.getTime()) }),
  );
  // Drops the oldest from the front: 51 records lose one. Below 50 the count is negative, and
  // splice then removes nothing.
  records.splice(0, records.length - MOST_RECORDS);
  markPlayerChanged();
}

/** The average of the oldest `n` impressions still on record, in whole dollars. */
export function getAverageCPM(state: PlayerState, key: string, n = 5): number {
  const records = state.adRevenueRecords[key]?.records.slice(0, n) ?? [];
  // Without this, an empty list would give 0 / 0, which is NaN.
  if (records.length === 0) return 0;
  return Math.floor(records.reduce((sum, { observedCpm }) => sum + observedCpm, 0) / records.length);
}
