/*
 * Plays short matches with real shots on the shared test fleet and compares the feats that come
 * out. Feats are turned into readable names and bare values first, so an expectation such as
 * ShipDestroyed, 2, 4 would read as ship size 2 on turn 4.
 */
import { expect, test } from "vitest";
import { AchievementScoreActionType as Action } from "../schema/generated/game_pb";
import { type Feat, featsOfMatch, featsOfShot, recordOfMatch } from "./feats";
import type { MatchGameState } from "./rules/matchState";
import { fireShot } from "./rules/shots";
import { BOT, config, ME, startMatch } from "./rules/testMatch";

/**
 * Fires the cells in the given order, without checking whose turn it is.
 */
const fire = (state: MatchGameState, shooter: number, ...cells: [row: number, col: number][]) => {
  for (const [row, col] of cells) fireShot(state, shooter, { row, col }, config, 0);
};
/**
 * Input types are dropped, so the order of the values matters. A count of 0 survives because ??
 * falls back to the string for null or undefined alone.
 */
const names = (feats: Feat[]) =>
  feats.map(([action, inputs = []]) => [
    Action[action],
    ...inputs.map(({ intValue, stringValue }) => intValue ?? stringValue),
  ]);

test("shots are told with what makes them special", () => {
  const state = startMatch();
  const shoot = (row: number, col: number) => {
    fire(state, ME, [row, col]);
    return names(featsOfShot(state, ME));
  };
  const impact = ["CannonFiredImpact"];
  expect(shoot(4, 1)).toEqual([impact, ["ConsecutiveHits", 1], ["FirstStrike"]]);
  expect(shoot(4, 2)).toEqual([impact, ["ConsecutiveHits", 2], ["ShipDestroyed", 2, 2]]);
  // A near miss: it brings no feat itself, but ends the run of hits, so the next hit counts 1
  // again.
  expect(shoot(6, 2)).toEqual([]);
  expect(shoot(6, 1)).toEqual([
    impact,
    ["ConsecutiveHits", 1],
    ["HitAfterNearMiss"],
    ["ShipDestroyed", 1, 4],
  ]);
  expect(shoot(5, 6)).toEqual([]);
  // The shot before was 8 steps away, so this can't be a hit after a near miss.
  expect(shoot(2, 1)).toEqual([impact, ["ConsecutiveHits", 1]]);
});

test("a match is told by how it was won, and by what is left of the fleet", () => {
  const state = startMatch();
  fire(state, ME, [1, 1], [1, 2]);
  // One ship is sunk and another merely damaged, which leaves two unharmed.
  fire(state, BOT, [6, 1], [4, 1]);
  const record = recordOfMatch(state, ME, true);
  expect(record).toMatchObject({ firstStrike: true, perfectMatch: true, pyrrhicVictory: false });
  expect(names(featsOfMatch(record, 4))).toEqual([["CompleteMatch", "Win", 5, 1, 2], ["PerfectMatch"]]);

  fire(state, ME, [6, 6]);
  // Seven of the ten cells are gone now. The three that remain are one whole ship, just within the
  // limit for a pyrrhic victory.
  fire(state, BOT, [4, 2], [1, 1], [1, 2], [1, 3], [1, 4]);
  expect(names(featsOfMatch(recordOfMatch(state, ME, true), 0))).toEqual([
    ["CompleteMatch", "Win", 1, 3, 1],
    ["PyrrhicVictory"],
  ]);
  // The same state told as a loss: the streak falls to 0 and the pyrrhic victory is gone.
  expect(names(featsOfMatch(recordOfMatch(state, ME, false), 3))).toEqual([
    ["CompleteMatch", "Loss", 0, 3, 1],
  ]);
});
