/*
 * Answers what a power-up costs in this match, how often it can still be used and whether the
 * player can pay for it. Tuning is read anew at each call, so results shouldn't be kept.
 */
import { services } from "../../core/services";
import { gameState } from "../../simulation/gameState";
import type { MatchSession } from "../page/matchSession";
import { getPowerupCost, getPowerupUsesRemaining, POWERUPS, type PowerupKind } from "../rules/powerups";
import { readPowerupTuning } from "../tuning";

/** As many as the player likes, until the match has begun. */
export function usesLeft({ state, myId }: MatchSession, kind: PowerupKind): number {
  if (!state.value) return Number.POSITIVE_INFINITY;
  return getPowerupUsesRemaining(state.value, myId, POWERUPS[kind].feature, readPowerupTuning(kind));
}

export const priceOf = ({ freePowerups }: MatchSession, kind: PowerupKind) =>
  getPowerupCost(readPowerupTuning(kind), freePowerups.value.includes(kind));

export function canAfford(match: MatchSession, kind: PowerupKind): boolean {
  const { costEtid, costAmount } = priceOf(match, kind);
  // Comes before the resource lookup, so a free power-up is affordable even if its cost id
  // resolves to nothing.
  if (costAmount <= 0) return true;
  const resource = services.content.resolveCostId(costEtid);
  return resource !== undefined && gameState.player.getResourceValueWithExpiring(resource) >= costAmount;
}
