/** What tests of the match share. */

import type { MatchShipPlacement, Orientation } from "./fleet";
import { getMatchConfig } from "./matchConfig";
import { commitFleet } from "./matchFleets";
import { createMatchGameState, type MatchGameState } from "./matchState";

export const ME = 1;
export const BOT = 2;
export const config = getMatchConfig();

export const ship = (
  size: number,
  row: number,
  col: number,
  orientation: Orientation = "horizontal",
): MatchShipPlacement => ({ size, row, col, orientation });

/** Ships of sizes 4, 3, 2 and 1 at the left of rows 1, 2, 4 and 6. */
export const fleet = [ship(4, 1, 1), ship(3, 2, 1), ship(2, 4, 1), ship(1, 6, 1)];

/** A match in play, both sides with the same fleet. */
export function startMatch(): MatchGameState {
  const state = createMatchGameState("m1", ME, BOT, "e_bot_difficulty_default");
  commitFleet(state, ME, fleet, config);
  commitFleet(state, BOT, fleet, config);
  return state;
}

/** The same draws for the same seed. */
export function seededRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
