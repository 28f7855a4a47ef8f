/*
 * Checks a ship layout and stores it on the player. A layout passes if it has one ship of each
 * size from 1 to 4, all within the board and none overlapping.
 */
import type { ShipPlacement } from "../../schema/generated/game_pb";
import { type CommandHandler, refuse } from "../commandHandler";

const FLEET = "1,2,3,4";
const BOARD_SIZE = 6;

/** Keeps the fleet as the player placed it, for the next match. */
export const setLastShipLayout: CommandHandler<"setLastShipLayout"> = (
  { placements },
  { player: { proto } },
) => {
  if (!isValid(placements)) return refuse("SetLastShipLayout: invalid layout");
  proto.lastShipLayout = placements;
};

function isValid(placements: ShipPlacement[]): boolean {
  // The sort works on the new array from map, so the placements keep their order.
  const sizes = placements.map(({ shipSize }) => shipSize).sort();
  if (String(sizes) !== FLEET) return false;
  const cells = placements.flatMap(cellsOf);
  return (
    placements.every(({ orientation }) => orientation === 0 || orientation === 1) &&
    cells.flat().every((line) => line >= 1 && line <= BOARD_SIZE) &&
    new Set(cells.map(String)).size === cells.length
  );
}

/**
 * Rows and columns count from 1. Size 3 at row 2, column 4 with orientation 0 covers columns 4 to
 * 6; from column 5 it would reach 7 and be refused.
 */
const cellsOf = ({ shipSize, row, col, orientation }: ShipPlacement) =>
  Array.from({ length: shipSize }, (_, step) => (orientation === 0 ? [row, col + step] : [row + step, col]));
