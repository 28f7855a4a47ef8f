/*
 * Drives a real FleetBuilder through drags, taps and bulk placement, and checks the layout and the
 * method that come out. One helper presets the layout, another turns a target corner into the
 * pointer positions of a whole drag. Places are given as pixel offsets from a cell's corner, so
 * the cases probe the rounding and the limits in gridCellAtPointer. The random source is seeded,
 * which keeps the automatic placements the same on each run.
 */
import { expect, it } from "vitest";
import type { MatchShipPlacement } from "../rules/fleet";
import { getMatchConfig } from "../rules/matchConfig";
import { fleet as otherFleet, seededRandom, ship } from "../rules/testMatch";
import { cellOffset, type Point, trayPlace } from "./deployArea";
import { FleetBuilder } from "./fleetBuilder";

const config = getMatchConfig();
/**
 * Ships are addressed by their index in config.shipSizes, not by their size.
 */
const [SIZE_2, SIZE_4] = [1, 3];

function build(...ships: MatchShipPlacement[]): FleetBuilder {
  const fleet = new FleetBuilder(config, seededRandom(1));
  // The layout needs one entry per ship size, in that order, with null for a ship that still lies
  // in the tray.
  fleet.layout.value = config.shipSizes.map((size) => ships.find((placed) => placed.size === size) ?? null);
  return fleet;
}

/** Takes the ship somewhere in its first cell, and carries its corner to the given place. */
function drag(fleet: FleetBuilder, index: number, to: Point) {
  const placed = fleet.layout.value[index];
  const from = placed ? cellOffset(placed) : trayPlace(config.shipSizes[index]!, config.boardSize);
  // Any point within the first cell would do: it is added to both start and target, so it cancels
  // out.
  const grab = { x: 31, y: 12 };
  fleet.startShipDrag(index, { x: from.x + grab.x, y: from.y + grab.y }, from);
  fleet.moveShip({ x: to.x + grab.x, y: to.y + grab.y });
  return fleet.endShipDrag();
}

const near = (row: number, col: number, dx: number, dy: number) => {
  const { x, y } = cellOffset({ row, col });
  return { x: x + dx, y: y + dy };
};

// A cell is 50 wide and repeats every 52, so the snap flips 26 from a corner: 24 stays, 28 moves
// on. To the left, the ship's middle may lie up to 25 outside the grid: an offset of -45 puts it
// at -20, which clamps to column 1, while -60 puts it at -35, which gives no cell.
it.each([
  ["to the cell that it covers most", near(3, 2, 24, -24), ship(4, 3, 2)],
  ["to the next cell beyond the middle", near(3, 2, 28, 0), ship(4, 3, 3)],
  ["into the first column from a little outside", near(5, 1, -45, 0), ship(4, 5, 1)],
  ["back to the tray from far outside", near(5, 1, -60, 0), null],
  ["back to the tray from on top of another ship", near(1, 2, 3, 3), null],
])("a ship that is let go sails %s", (_, place, expected) => {
  const fleet = build(ship(2, 1, 3));
  // For a ship that goes back, expected is null, and so is the result of endShipDrag.
  expect(drag(fleet, SIZE_4, place)).toBe(expected && "manual");
  expect(fleet.layout.value[SIZE_4]).toEqual(expected);
});

// A press without movement counts as a tap just for ships from the tray. This one snaps to its own
// cell, which is free because startShipDrag has lifted it off the layout.
it("leaves a ship in its place that was only touched", () => {
  const upright = ship(4, 2, 6, "vertical");
  const fleet = build(upright);
  expect(drag(fleet, SIZE_4, cellOffset(upright))).toBe("manual");
  expect(fleet.layout.value[SIZE_4]).toEqual(upright);
});

it("finds a place for a ship in the tray that was tapped", () => {
  const fleet = build(ship(4, 1, 1));
  expect(drag(fleet, SIZE_2, trayPlace(2, config.boardSize))).toBe("tap");
  expect(fleet.layout.value[SIZE_2]).toMatchObject({ size: 2, orientation: "horizontal" });
  // Two of the ships are still missing, so the fleet may not sail yet.
  expect(fleet.committableFleet).toBeNull();
});

it("fills up what is missing, and takes up the fleet of the match before", () => {
  const placed = ship(2, 3, 3, "vertical");
  const fleet = build(placed);
  fleet.autoPlaceRemainingShips();
  expect(fleet.layout.value[SIZE_2]).toEqual(placed);
  expect(fleet.committableFleet).toHaveLength(4);

  const stored = otherFleet.map(({ size, row, col }) => ({ shipSize: size, row, col, orientation: 0 }));
  // With one ship missing the stored fleet is refused as a whole, and the present layout stays.
  fleet.applyLastSetup(stored.slice(1));
  expect(fleet.layout.value[SIZE_2]).toEqual(placed);
  fleet.applyLastSetup(stored);
  // The builder keeps the order of shipSizes, which is the reverse of the test fleet's.
  expect(fleet.committableFleet).toEqual(otherFleet.toReversed());
  expect(fleet.method).toBe("last_setup");
});
