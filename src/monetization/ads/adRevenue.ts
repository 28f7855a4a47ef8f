/*
 * Matches each payment reported by the ad kit with the showing it belongs to, and passes the
 * amount on to statistics, analytics, Adjust and the simulation. A showing is queued under its ad
 * unit id through expect; the payment handler takes the oldest one from that queue and reports it
 * with its trigger and view id. Nothing but the unit id and the order links the two, so showings
 * have to be queued in the order in which they start. No payment is noticed before followPayments
 * has run.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsProp } from "../../core/stats/stats";
import type { AdEvent } from "../../platform/adKit";
import { randomUuid } from "../../platform/runtime";
import { createLogAdRevenueCommand } from "../../simulation/commands";
import { followAdEvent, revenueOf } from "./adEvents";
import { type AdFormat, adFormats } from "./adFormats";
import { TAG } from "./adLog";
import type { AdPlacements } from "./adPlacements";

/** One showing of an ad, and why the game showed it. */
export interface AdView {
  trigger: string;
  viewId: string;
}

const AD_PLATFORM = "appLovinMax";
const CURRENCY = "USD";

export const newAdView = (trigger: string): AdView => ({ trigger, viewId: randomUuid() });

/** Tells everybody concerned what each shown ad has paid, and why it was shown. */
export class AdRevenue {
  /** Views that have not been paid yet, by ad unit id. They are paid in the order in which they were shown. */
  private readonly unpaid = new Map<string, AdView[]>();

  constructor(private readonly placements: AdPlacements) {}

  expect(adUnitId: string, view: AdView): void {
    // The view goes to the end and onRevenuePaid shifts from the front, which gives first in,
    // first out for each unit.
    this.unpaid.set(adUnitId, [...(this.unpaid.get(adUnitId) ?? []), view]);
  }

  /** For the life of the page. */
  followPayments(): void {
    for (const format of ["interstitial", "rewarded"] as const) {
      followAdEvent(adFormats[format].events.revenuePaid, (event) => this.onRevenuePaid(format, event));
    }
  }

  private onRevenuePaid(format: AdFormat, event: AdEvent): void {
    const { adUnitId = "" } = event;
    // Taken before the amount is looked at, so a payment of zero still uses up its view. Otherwise
    // the next payment would be credited to the wrong showing.
    const view = this.unpaid.get(adUnitId)?.shift();
    const revenue = revenueOf(event);
    if (revenue <= 0) {
      Log.Info(`${TAG} ${format} revenue-paid with non-positive revenue (${revenue}) — skipping report`);
      return;
    }
    if (!view) Log.Warn(`${TAG} no queued ad-view context for ${adUnitId} — trigger/viewId empty`);
    // A payment with no queued view is still reported, under an empty trigger.
    this.report(format, adUnitId, revenue, event, view ?? newAdView(""));
  }

  private report(format: AdFormat, adUnitId: string, revenue: number, event: AdEvent, view: AdView): void {
    const { networkName = "", networkPlacement = "", placement = "" } = event;
    // With || an empty creativeIdentifier also gives way to creativeId, which ?? would not do.
    const creative = event.creativeIdentifier || event.creativeId || "";
    // The revenue is for one impression and eCPM is for a thousand: 0.0042 becomes 4.2.
    const cpm = revenue * 1000;
    Stats.Count(adFormats[format].stats.revenuePaid, {
      [StatsProp.ad_platform]: AD_PLATFORM,
      [StatsProp.ad_source]: networkName,
      [StatsProp.ad_unit_name]: adUnitId,
      [StatsProp.waterfall]: this.placements.getStatsNameForAdUnit(adUnitId),
      [StatsProp.ad_format]: format,
      [StatsProp.currency]: CURRENCY,
      [StatsProp.value]: revenue,
      [StatsProp.estimated_ecpm]: cpm,
      [StatsProp.ad_creative]: creative,
      [StatsProp.trigger]: view.trigger,
      [StatsProp.ad_id]: view.viewId,
    });
    // While analytics isn't ready its report is skipped and not kept for later; the other
    // receivers still get theirs.
    if (services.analyticsReady) {
      services.analytics.logAdImpression(
        format,
        adUnitId,
        networkName,
        "",
        networkPlacement,
        placement,
        creative,
        revenue,
        "",
        CURRENCY,
      );
    }
    services.adjust.trackAdRevenue(networkName, adUnitId, networkPlacement, revenue);
    const isHighCpm = this.placements.isHighCpmAdUnit(adUnitId);
    // The simulation is given the eCPM, not the plain revenue. A rejected command is swallowed, so
    // it doesn't surface as an unhandled rejection.
    services.simulation.enqueue(createLogAdRevenueCommand(format, cpm, isHighCpm)).catch(() => {});
    Log.Info(`${TAG} ${format} impression — eCPM=${cpm.toFixed(2)} network=${networkName}`);
  }
}
