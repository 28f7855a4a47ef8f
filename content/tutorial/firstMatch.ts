import type { Templates } from "../templates";

const horizontal = 0;
const vertical = 1;

type Cell = [row: number, col: number];
const cells = (...list: Cell[]) => list.map(([row, col]) => ({ row, col }));

type Roll = [number, number, number];
/** Without a second list, whoever rolls again gets dice by chance. */
const turn = (...rolls: Roll[]) => ({
  curatedRollDice: rolls.map((diceValues) => ({ diceValues })),
});

/**
 * The enemy's fleet:
 *
 *       1 2 3 4 5 6
 *     1 . K K K K .
 *     2 . . . . . .
 *     3 C . . . S .
 *     4 C . . . . .
 *     5 . . U U U .
 *     6 . . . . . .
 *
 * The welcome script leads through three turns: a near miss at (2,1), a hit at (3,1), and the cruiser is sunk at (4,1).
 * From then on the player chooses; the dice go on naming ships, so that the match takes some fifteen turns, and seldom more
 * than seventeen.
 */
export const firstMatch: Templates = {
  e_match_tuning_ftue_01: {
    matchTuning: {
      opponentFtueMatchShipLayout: [
        { shipSize: 4, row: 1, col: 2, orientation: horizontal },
        { shipSize: 3, row: 5, col: 3, orientation: horizontal },
        { shipSize: 2, row: 3, col: 1, orientation: vertical },
        { shipSize: 1, row: 3, col: 5, orientation: horizontal },
      ],
      curatedRoundDice: [
        turn([2, 1, 5], [2, 1, 5]),
        turn([3, 6, 1], [3, 6, 1]),
        // A bad roll: here the player learns to roll again.
        turn([6, 2, 6], [4, 1, 6]),
        turn([5, 5, 3]),
        turn([1, 4, 5]),
        turn([5, 5, 4]),
        turn([5, 1, 3]),
        turn([1, 4, 2]),
        turn([5, 1, 4]),
        turn([5, 5, 3]),
        turn([1, 3, 5]),
        turn([2, 1, 2]),
        turn([5, 1, 4]),
        turn([3, 5, 1]),
        turn([3, 5, 5]),
        turn([2, 1, 2]),
        turn([1, 4, 5]),
        turn([3, 1, 5]),
      ],
      // Where the script lets the player fire. Without a second shot the further lists aren't looked at.
      playerFtueCuratedTargetCell: cells([2, 1], [3, 1], [4, 1]),
      playerFtueCuratedTargetCellShot2: cells([1, 2], [1, 3], [1, 4]),
      // After the near miss of the first turn nothing follows.
      playerFtueCuratedTargetCellChainShot2: cells([2, 1], [1, 3], [1, 4]),
      playerFtueCuratedTargetCellChainShot3: cells([2, 1], [6, 1], [4, 6]),
      // The bot never wins here, but it should look as if it might.
      opponentFtueMatchTurnResults: [
        "miss",
        "nearMiss",
        "hit",
        "miss",
        "nearMiss",
        "miss",
        "hit",
        "miss",
        "nearMiss",
        "hit",
        "miss",
        "miss",
        "nearMiss",
        "hit",
        "miss",
        "miss",
      ],
    },
  },
};
