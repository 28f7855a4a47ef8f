/*
 * Latches whether the player's latest shot was an impact, publishes that in offersReward when the
 * player's next turn starts, and withdraws it at the roll click.
 */
import { KnownETs } from "../../schema/knownTemplates";
import { isFeatureOpen } from "../../simulation/featureGate";
import type { MatchSession } from "./matchSession";

/** Whoever has hit is offered a video for gems before their next roll. */
export function offerTurnRewards(match: MatchSession): void {
  const { offersReward, myId } = match;
  if (match.isFtueMatch || match.isDuelJourney || !isFeatureOpen(KnownETs.FeatureTurnRv)) return;
  let didHit = false;
  match.on("shotResolved", ({ attackerId, outcome }) => {
    // Shots of the opponent leave the flag alone, while a later miss of the player clears it.
    if (attackerId === myId) didHit = outcome === "impact";
  });
  match.on("playerTurnStarted", () => {
    offersReward.value = didHit;
  });
  match.on("rollClick", () => {
    offersReward.value = false;
  });
}
