/** From dice to cells: two dice name a row and a column, in either order. */

import { type BoardCell, boardCells, cellsEqual, includesCell, isInBounds } from "./fleet";
import type { PlayerTurnState } from "./turnState";

/** Held dice that aim at cells. */
export const DICE_TO_AIM = 2;

const DIE_PAIRS = [
  [0, 1],
  [0, 2],
  [1, 2],
] as const;

export interface Aim {
  /** What the board lights up: the targets, or the lines in which a single held die will aim. */
  cells: BoardCell[];
  areTargets: boolean;
  /** Cells that the held dice name, but that were shot at before. */
  denied: BoardCell[];
  status: "select_dice_to_target" | "select_target" | "no_targets_found";
}

type Dice = Pick<PlayerTurnState, "diceValues" | "diceHeld">;

function pairCells(a: number, b: number, boardSize: number): BoardCell[] {
  const cells =
    a === b
      ? [{ row: a, col: a }]
      : [
          { row: a, col: b },
          { row: b, col: a },
        ];
  return cells.filter((cell) => isInBounds(cell, boardSize));
}

/** What the held dice aim at, given the cells that the player has shot at. */
export function aimHeldDice(
  { diceValues, diceHeld }: Dice,
  targeted: readonly BoardCell[],
  boardSize: number,
): Aim {
  const [a, b] = diceValues.filter((_, die) => diceHeld[die]);
  if (a !== undefined && b !== undefined) {
    const named = pairCells(a, b, boardSize);
    return aimAt(
      named.filter((cell) => !includesCell(targeted, cell)),
      named.filter((cell) => includesCell(targeted, cell)),
    );
  }
  const lines = boardCells(boardSize).filter(({ row, col }) => row === a || col === a);
  return { cells: lines, areTargets: false, denied: [], status: "select_dice_to_target" };
}

/** Aiming without holding: every pair of dice names its cells at once. */
export function aimAllDice({ diceValues }: Dice, targeted: readonly BoardCell[], boardSize: number): Aim {
  const named = DIE_PAIRS.flatMap(([a, b]) => pairCells(diceValues[a]!, diceValues[b]!, boardSize));
  const open = named.filter(
    (cell, i) => !includesCell(targeted, cell) && named.findIndex((other) => cellsEqual(other, cell)) === i,
  );
  return aimAt(open, []);
}

function aimAt(cells: BoardCell[], denied: BoardCell[]): Aim {
  return { cells, areTargets: true, denied, status: cells.length > 0 ? "select_target" : "no_targets_found" };
}

/** The dice still to be held for a shot, for a player who hesitates; none when no pair names a free cell. */
export function hintDice(
  { diceValues, diceHeld }: Dice,
  targeted: readonly BoardCell[],
  boardSize: number,
): number[] {
  const heldIn = (pair: readonly number[]) => pair.filter((die) => diceHeld[die]).length;
  const pair = [...DIE_PAIRS]
    .sort((a, b) => heldIn(b) - heldIn(a))
    .find(([a, b]) =>
      pairCells(diceValues[a]!, diceValues[b]!, boardSize).some((cell) => !includesCell(targeted, cell)),
    );
  return pair?.filter((die) => !diceHeld[die]) ?? [];
}
