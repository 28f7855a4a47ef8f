/*
 * Translates counts and amounts from the game into named events for the attribution service.
 * Callers pass totals that already include the latest step, and each function decides which events
 * these deserve. Plain events go out on every call, `reportOnce` leaves it to the service to drop
 * repeats, and turn chests are limited by a counter on the player.
 */
import { isProvided, services } from "../core/services";
import type { Player } from "./player";

// What the attribution service learns about a player's way through the game.

const matchMilestones = [1, 5, 10, 15, 20, 40, 60, 80, 100];
/**
 * Compared for equality, so a total that jumps over one of these numbers reports nothing for it.
 */
const rewardedVideoMilestones = [40, 80, 100, 150, 250];
export const AD_REVENUE_STEP_DOLLARS = 0.5;
const chestEvents: Record<string, string | undefined> = {
  wood: "wooden_turn_chest",
  silver: "silver_turn_chest",
  gold: "golden_turn_chest",
};
const REPORTED_CHESTS = 5;

/**
 * While no service is provided, events are dropped and not kept for later.
 */
function report(event: string): void {
  if (isProvided("adjust")) services.adjust.trackEvent(event);
}

/** Once in the life of a player. */
export function reportOnce(event: string): void {
  if (isProvided("adjust")) services.adjust.trackEventOnce(event);
}

// All counts include what is being reported.

export function reportMatchMilestones(gamesPlayed: number): void {
  if (matchMilestones.includes(gamesPlayed)) reportOnce(`match_complete_${gamesPlayed}`);
  report("match_complete");
  report("match_completed");
}

export function reportRvMilestones(videosSeen: number): void {
  if (videosSeen === 1) reportOnce("first_rewarded_ad");
  if (rewardedVideoMilestones.includes(videosSeen)) reportOnce(`rewarded_watched_${videosSeen}`);
  report("rewarded_ad");
}

export function reportInterstitialMilestones(interstitialsSeen: number): void {
  report("interstitial_ad");
  if (interstitialsSeen === 10) reportOnce("itt_10");
}

/** How many half dollars lie between two amounts of lifetime ad revenue. */
export const adRevenueSteps = (before: number, after: number): number =>
  Math.floor(after / AD_REVENUE_STEP_DOLLARS) - Math.floor(before / AD_REVENUE_STEP_DOLLARS);

/**
 * From 0.4 to 1.6 dollars the steps go from 0 to 3, so three events are sent, but the unique one
 * is asked for just once. Without a full step nothing is sent.
 */
export function reportAdRevenueMilestones(before: number, after: number): void {
  const steps = adRevenueSteps(before, after);
  for (let step = 0; step < steps; step++) report("ad_rev_milestone");
  if (steps > 0) reportOnce("ad_rev_50_cents_unique");
}

/** The first five chests of each kind. */
export function reportTurnChestUnlocked(player: Player, chestType: string): void {
  // Kinds of chest outside the table are neither reported nor counted.
  const event = chestEvents[chestType];
  const counter = `chest_opened_${chestType}`;
  const opened = player.getCounter(counter);
  // The counter holds the chests reported before this one. At 0 the event ends in `_1`, at 4 in
  // `_5`, and from 5 on the counter stays where it is.
  if (!event || opened >= REPORTED_CHESTS) return;
  report(`${event}_${opened + 1}`);
  player.incrementCounter(counter);
}

export function reportDailyLogin(daysActive: number, turnsLastWeek: number): void {
  report("daily_login");
  if (daysActive === 5) reportOnce("daily_login_5");
  if (turnsLastWeek >= 1) reportOnce("turn_played_d7");
}

/**
 * Asked for again at each later purchase; `reportOnce` makes it a single event.
 */
export function reportPurchase(purchases: number): void {
  if (purchases >= 5) reportOnce("purchase_5_plus");
}
