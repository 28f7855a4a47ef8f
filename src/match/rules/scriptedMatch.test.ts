/*
 * Checks how the tuning of a scripted match becomes a list of curated turns, and which cell such a
 * turn leads the player to as its shots are fired.
 */
import { create } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { MatchTuningComponentSchema } from "../../schema/generated/game_pb";
import { getCuratedTarget, readFtueMatchConfig } from "./scriptedMatch";

const tuning = create(MatchTuningComponentSchema, {
  opponentFtueMatchShipLayout: [{ shipSize: 2, row: 3, col: 4, orientation: 1 }],
  curatedRoundDice: [
    { curatedRollDice: [{ diceValues: [1, 2, 3] }, { diceValues: [4] }] },
    { curatedRollDice: [{ diceValues: [5, 5, 6] }] },
  ],
  playerFtueCuratedTargetCell: [{ row: 1, col: 2 }],
  playerFtueCuratedTargetCellShot2: [{ row: 2, col: 1 }],
  playerFtueCuratedTargetCellChainShot2: [{ row: 3, col: 3 }],
});

it("follows its tuning turn by turn, and leaves free what that does not name", () => {
  const { opponentFtueMatchShipLayout, curatedTurns } = readFtueMatchConfig(tuning);
  expect(opponentFtueMatchShipLayout).toEqual([{ size: 2, row: 3, col: 4, orientation: "vertical" }]);
  // The second round lists a single roll, so its re-roll is undefined and not an empty list.
  expect(curatedTurns.map((turn) => turn.playerCuratedReRollDice)).toEqual([[4], undefined]);

  const targets = (turn: number, chainShotsOnHit: boolean) =>
    [0, 1, 2].map((shotsFired) => getCuratedTarget(curatedTurns[turn], shotsFired, { chainShotsOnHit })?.row);
  // With no shot fired the opening target counts, row 1. After two chained shots the third target
  // is not set, so the last one that is, row 3, stays.
  expect(targets(0, false)).toEqual([1, 2, 2]);
  expect(targets(0, true)).toEqual([1, 3, 3]);
  expect(targets(1, false)).toEqual([undefined, undefined, undefined]);
});
