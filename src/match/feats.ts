/** What the player does in a match, as their achievements and statistics count it. */

import {
  AchievementScoreActionType as Action,
  AchievementScoreRequirementType as Fact,
} from "../schema/generated/game_pb";
import type { AchievementScoreInput } from "../simulation/progression/achievementScoring";
import { getShipCells, includesCell, manhattan } from "./rules/fleet";
import {
  getDamagedCells,
  getRemainingOwnShipCells,
  getShipPlacements,
  getSunkShips,
} from "./rules/matchFleets";
import type { MatchGameState } from "./rules/matchState";
import { didPlayerHaveOnlyImpacts, getShotsFiredBy, getTurnsOf } from "./rules/shots";

/** To be handed to `scoreAchievements`. */
export type Feat = [action: Action, inputs?: AchievementScoreInput[]];

/** Of the player's latest shot, which the state holds by now. */
export function featsOfShot(state: MatchGameState, playerId: number): Feat[] {
  const shots = getShotsFiredBy(state, playerId);
  // Either may be undefined, when fewer than two shots were fired; without any shot the next line
  // returns an empty list.
  const [previous, shot] = [shots.at(-2), shots.at(-1)];
  if (shot?.outcome !== "impact") return [];
  const turnNumber = getTurnsOf(state, playerId).length;
  // Counts the impacts since the last shot that wasn't one, across turns. With impact, nearMiss,
  // impact, impact that is 4 - 1 - 1 = 2. If all were impacts, findLastIndex gives -1 and the
  // result is the full length.
  const hits = shots.length - 1 - shots.findLastIndex(({ outcome }) => outcome !== "impact");
  const feats: Feat[] = [
    [Action.CannonFiredImpact],
    [Action.ConsecutiveHits, [{ type: Fact.ConsecutiveHitCount, intValue: hits }]],
  ];
  if (turnNumber === 1) feats.push([Action.FirstStrike]);
  // Next to it in the same row or column, or the same cell; a diagonal neighbour is 2 away and
  // doesn't count. The near miss must be the shot directly before, though it may belong to an
  // earlier turn.
  if (previous?.outcome === "nearMiss" && manhattan(previous.cell, shot.cell) <= 1) {
    feats.push([Action.HitAfterNearMiss]);
  }
  if (shot.shipSizeDestroyed) feats.push(featOfSinking(shot.shipSizeDestroyed, turnNumber));
  return feats;
}

/**
 * Needs no state, so a caller can tell of a sinking that isn't the latest shot, which is the one
 * shot featsOfShot looks at.
 */
export const featOfSinking = (shipSize: number, turnNumber: number): Feat => [
  Action.ShipDestroyed,
  [
    { type: Fact.ShipSize, intValue: shipSize },
    { type: Fact.MatchTurnNumber, intValue: turnNumber },
  ],
];

/**
 * A ship that was hit but still floats counts neither as sunk nor as unharmed, so the two numbers
 * need not add up to the fleet. featsOfMatch reads everything here except firstStrike.
 */
export interface MatchRecord {
  didWin: boolean;
  ownShipsSunk: number;
  ownShipsUnharmed: number;
  /** The first shot was an impact. */
  firstStrike: boolean;
  /** Won with impacts only. */
  perfectMatch: boolean;
  /** Won with hardly a ship left. */
  pyrrhicVictory: boolean;
}

/**
 * The outcome is taken from the caller and not worked out from the shots, so perfectMatch and
 * pyrrhicVictory are just as right as didWin.
 */
export function recordOfMatch(state: MatchGameState, playerId: number, didWin: boolean): MatchRecord {
  const damaged = getDamagedCells(state, playerId);
  // One damaged cell is enough to make a ship harmed.
  const isUnharmed = (ship: Parameters<typeof getShipCells>[0]) =>
    !getShipCells(ship).some((cell) => includesCell(damaged, cell));
  // Cells, not ships: a win with 1 to 3 of them left is pyrrhic, with 4 it isn't. Zero is excluded
  // as well.
  const cellsLeft = getRemainingOwnShipCells(state, playerId).length;
  return {
    didWin,
    ownShipsSunk: getSunkShips(state, playerId).length,
    ownShipsUnharmed: getShipPlacements(state, playerId).filter(isUnharmed).length,
    firstStrike: getShotsFiredBy(state, playerId)[0]?.outcome === "impact",
    perfectMatch: didWin && didPlayerHaveOnlyImpacts(state, playerId),
    pyrrhicVictory: didWin && cellsLeft > 0 && cellsLeft <= 3,
  };
}

/** `streakBefore`: the matches that the player had won in a row. */
export function featsOfMatch(record: MatchRecord, streakBefore: number): Feat[] {
  // The streak must be the one from before this match, since a win adds one here: 4 becomes 5. A
  // loss reports 0, whatever it was.
  const { didWin, ownShipsSunk, ownShipsUnharmed, perfectMatch, pyrrhicVictory } = record;
  const feats: Feat[] = [
    [
      Action.CompleteMatch,
      [
        { type: Fact.MatchOutcome, stringValue: didWin ? "Win" : "Loss" },
        { type: Fact.MyWinStreak, intValue: didWin ? streakBefore + 1 : 0 },
        { type: Fact.OwnShipsSunk, intValue: ownShipsSunk },
        { type: Fact.OwnShipsUnharmed, intValue: ownShipsUnharmed },
      ],
    ],
  ];
  // Both flags already include the win, so a loss adds nothing to CompleteMatch.
  if (perfectMatch) feats.push([Action.PerfectMatch]);
  if (pyrrhicVictory) feats.push([Action.PyrrhicVictory]);
  return feats;
}
