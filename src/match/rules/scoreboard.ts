import type { MatchShipPlacement } from "./fleet";
import { getDamagedCells, getShipPlacements, getSunkShips } from "./matchFleets";
import { getOpponentOf, type MatchGameState } from "./matchState";
import { getShotsFiredBy } from "./shots";

/** The match as the scoreboard shows it to one of the players. */
export interface Scoreboard {
  ownPlacements: MatchShipPlacement[];
  playerScore: number;
  opponentScore: number;
  ownSunkSizes: Set<number>;
  enemySunkSizes: Set<number>;
  ownDamage: number;
  opponentDamage: number;
  /** Shots of both sides without those of bombs: it grows when a shot is on its way. */
  shotCount: number;
}

export function computeScoreboard(state: MatchGameState, playerId: number): Scoreboard {
  const ownSunkSizes = getSunkShips(state, playerId).map((ship) => ship.size);
  const enemySunkSizes = new Set(
    getShotsFiredBy(state, playerId).flatMap((shot) => shot.shipSizeDestroyed ?? []),
  );
  return {
    ownPlacements: getShipPlacements(state, playerId),
    playerScore: enemySunkSizes.size,
    opponentScore: ownSunkSizes.length,
    ownSunkSizes: new Set(ownSunkSizes),
    enemySunkSizes,
    ownDamage: getDamagedCells(state, playerId).length,
    opponentDamage: getOpponentOf(state, playerId)?.damagedCells.length ?? 0,
    shotCount: state.turns.reduce((sum, turn) => sum + (turn.shot ? 1 : (turn.multiShots?.length ?? 0)), 0),
  };
}
