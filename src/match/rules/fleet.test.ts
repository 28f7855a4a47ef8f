/*
 * Checks the placement rules of a fleet on a small board: judging a finished layout, filling up a
 * partial one, turning a ship and taking back a stored one. Random placements are passed through
 * validateShipLayout, so the first table of cases backs the later tests. Ships start at a row and
 * column counted from 1 and lie to the right unless "vertical" is given.
 */
import { describe, expect, it } from "vitest";
import {
  autoPlaceFleet,
  autoPlaceRemainingShips,
  getShipCells,
  isPlacementFree,
  layoutFromStored,
  type MatchShipPlacement,
  turnShip,
  validateShipLayout,
} from "./fleet";
import { config, fleet, seededRandom, ship } from "./testMatch";

describe("a fleet", () => {
  // Ships may touch, since only shared cells count as a clash. The ship over the edge would cover
  // columns 4 to 7 of 6, and the upright one meets the largest ship on row 1, column 4.
  it.each([
    ["ships side by side", fleet, true],
    ["a ship too many", [...fleet, ship(1, 6, 6)], false],
    ["two ships of one size", fleet.with(3, ship(2, 6, 1)), false],
    ["a ship over the edge", fleet.with(0, ship(4, 1, 4)), false],
    ["two ships on one cell", fleet.with(1, ship(3, 1, 4, "vertical")), false],
  ])("with %s is judged", (_, ships, isLegal) => {
    expect(validateShipLayout(ships, config)).toBe(isLegal);
  });

  it("placed at random is legal, the largest ship first", () => {
    // Made once outside the loop, so the rounds go on drawing from one sequence instead of
    // repeating the first fleet.
    const random = seededRandom(1);
    for (let i = 0; i < 500; i++) {
      const ships = autoPlaceFleet(config, random);
      expect(ships.map(({ size }) => size)).toEqual([4, 3, 2, 1]);
      expect(validateShipLayout(ships, config)).toBe(true);
    }
  });
});

describe("a layout in the making", () => {
  it("keeps the ships that stand well and fills up the rest", () => {
    const standing = ship(3, 2, 2, "vertical");
    // Covers columns 1 and 2 of row 2, and so shares row 2, column 2 with the standing ship.
    const clashing = ship(2, 2, 1);
    const layout = autoPlaceRemainingShips([null, clashing, standing, null], config, seededRandom(2))!;
    // The earlier ship of a clash gives way.
    expect(layout[2]).toEqual(standing);
    // Entries follow the order of shipSizes, although the missing ships are placed largest first.
    expect(layout.map((each) => each?.size)).toEqual([1, 2, 3, 4]);
    expect(validateShipLayout(layout as MatchShipPlacement[], config)).toBe(true);
  });

  it("is left alone when the rest finds no room", () => {
    // The ship of one cell leaves three of the four cells, too few for two ships of two.
    const small = { boardSize: 2, shipSizes: [1, 2, 2] };
    expect(autoPlaceRemainingShips([ship(1, 1, 1), null, null], small, seededRandom(3))).toBeNull();
  });

  it("turns a ship where it stands, or moves it to the nearest place where it fits", () => {
    // Lying down, this ship would reach column 8; only the turned ship has to fit.
    expect(turnShip(ship(4, 2, 5), [], 6)).toEqual(ship(4, 2, 5, "vertical"));
    // Upright from row 4 it would end on row 7, so it moves up one row.
    expect(turnShip(ship(4, 4, 2), [], 6)).toEqual(ship(4, 3, 2, "vertical"));
    expect(turnShip(ship(2, 1, 1), [ship(2, 2, 1)], 2)).toBeNull();
  });

  it("takes an earlier fleet back in the order of the match, only if it suits it", () => {
    const stored = fleet.map(({ size, row, col }) => ({ shipSize: size, row, col, orientation: 0 }));
    expect(layoutFromStored(stored, config)).toEqual([...fleet].reverse());
    expect(layoutFromStored(stored.slice(1), config)).toBeNull();

    // With equal sizes, each match must be taken out of the list once found, or the first twin
    // would fill both entries.
    const twins = [ship(2, 1, 1), ship(2, 2, 1)];
    const storedTwins = twins.map(({ size, row, col }) => ({ shipSize: size, row, col, orientation: 0 }));
    expect(layoutFromStored(storedTwins, { boardSize: 6, shipSizes: [2, 2] })).toEqual(twins);
  });

  it("finds a cell free exactly when no ship covers it", () => {
    const standing = ship(3, 2, 4, "vertical");
    for (let row = 1; row <= 6; row++) {
      for (let col = 1; col <= 6; col++) {
        const isCovered = getShipCells(standing).some((cell) => cell.row === row && cell.col === col);
        expect(isPlacementFree(ship(1, row, col), [standing], 6)).toBe(!isCovered);
      }
    }
  });
});
