/*
 * Checks which cells and hints follow from given dice on a board of size 6.
 */
import { describe, expect, it } from "vitest";
import { aimAllDice, aimHeldDice, hintDice } from "./aiming";

/**
 * The held numbers are positions of dice, not their values: dice([2, 5, 4], 2) holds the die that
 * shows 4.
 */
const dice = (diceValues: number[], ...held: number[]) => ({
  diceValues,
  diceHeld: [0, 1, 2].map((die) => held.includes(die)),
});
const cell = (row: number, col: number) => ({ row, col });

describe("held dice", () => {
  it("name the two cells of their values, and deny those shot at before", () => {
    expect(aimHeldDice(dice([2, 5, 4], 0, 1), [cell(5, 2)], 6)).toEqual({
      cells: [cell(2, 5)],
      areTargets: true,
      denied: [cell(5, 2)],
      status: "select_target",
    });
    expect(aimHeldDice(dice([3, 3, 4], 0, 1), [cell(3, 3)], 6)).toMatchObject({
      cells: [],
      denied: [cell(3, 3)],
      status: "no_targets_found",
    });
  });

  it("light up a row and a column while there is only one", () => {
    const aim = aimHeldDice(dice([2, 5, 4], 2), [], 6);
    expect(aim).toMatchObject({ areTargets: false, status: "select_dice_to_target" });
    // Row 4 and column 4 have six cells each and share one: 6 + 6 - 1 = 11.
    expect(aim.cells).toHaveLength(11);
    expect(aimHeldDice(dice([2, 5, 4]), [], 6).cells).toEqual([]);
  });
});

it("all dice together name each cell once", () => {
  // The pairs 3-5 and 3-5 name the same two cells; one was shot at, the other is kept once.
  expect(aimAllDice(dice([3, 3, 5]), [cell(5, 3)], 6).cells).toEqual([cell(3, 3), cell(3, 5)]);
});

describe("the hint", () => {
  it("completes the pair of a held die, as long as that names a free cell", () => {
    expect(hintDice(dice([1, 2, 3], 2), [], 6)).toEqual([0]);
    // Both cells of 1 and 3 are taken, so the other pair with the held die is completed, by die 1.
    expect(hintDice(dice([1, 2, 3], 2), [cell(1, 3), cell(3, 1)], 6)).toEqual([1]);
    expect(hintDice(dice([1, 1, 1]), [cell(1, 1)], 6)).toEqual([]);
  });
});
