/**
 * Where things lie while a fleet is placed, from the corner of the grid, or from that of the tray. Styles say where the
 * tray is, and how long a unit.
 */

import type { Rect } from "../events";
import type { BoardCell, Orientation } from "../rules/fleet";

export interface Point {
  x: number;
  y: number;
}

export const CELL = 50;
const GAP = 2;
const PITCH = CELL + GAP;
const PADDING = 6;

const SLOT_MARGIN = 4;
const SLOT_GAP = 8;
/** Ship sizes, as they lie in the rows of the tray. */
const TRAY = [
  [3, 2],
  [4, 1],
];

/** A length in units for a style. */
export const units = (count: number) => `calc(var(--unit) * ${count})`;

export const placeInUnits = ({ x, y, width, height }: Rect) => ({
  left: units(x),
  top: units(y),
  width: units(width),
  height: units(height),
});

const lengthOf = (size: number) => size * PITCH - GAP;

export const gridSide = (boardSize: number) => lengthOf(boardSize) + 2 * PADDING;

/** What a ship covers. */
export function shipFootprint(size: number, orientation: Orientation) {
  const length = lengthOf(size);
  return orientation === "horizontal" ? { width: length, height: CELL } : { width: CELL, height: length };
}

export const cellOffset = ({ row, col }: BoardCell): Point => ({
  x: PADDING + (col - 1) * PITCH,
  y: PADDING + (row - 1) * PITCH,
});

/** Each ship's place in the tray, where it lies down. */
export const traySlots = (boardSize: number) =>
  TRAY.flatMap((sizes, row) => {
    const widths = sizes.map((size) => lengthOf(size) + 2 * SLOT_MARGIN);
    let x = (gridSide(boardSize) - widths.reduce((sum, width) => sum + width + SLOT_GAP, -SLOT_GAP)) / 2;
    return sizes.map((size, i) => {
      const slot = {
        size,
        x,
        y: row * (CELL + 2 * SLOT_MARGIN + SLOT_GAP),
        width: widths[i]!,
        height: CELL + 2 * SLOT_MARGIN,
      };
      x += widths[i]! + SLOT_GAP;
      return slot;
    });
  });

/** A ship's corner while it lies in the tray. */
export function trayPlace(size: number, boardSize: number): Point {
  const { x, y } = traySlots(boardSize).find((slot) => slot.size === size)!;
  return { x: x + SLOT_MARGIN, y: y + SLOT_MARGIN };
}

/** The cell whose middle is nearest; none from more than half a cell outside of the grid. */
export function gridCellAtPointer({ x, y }: Point, boardSize: number): BoardCell | null {
  const dx = x - PADDING;
  const dy = y - PADDING;
  const [first, last] = [-CELL / 2, lengthOf(boardSize) + CELL / 2];
  if (Math.min(dx, dy) < first || Math.max(dx, dy) > last) return null;
  const nearest = (distance: number) =>
    Math.min(Math.max(Math.round((distance - CELL / 2) / PITCH) + 1, 1), boardSize);
  return { row: nearest(dy), col: nearest(dx) };
}
