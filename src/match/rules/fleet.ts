/** Ships on a board: their cells, where they fit, and placing them. Rows and columns count from 1. */

import { pickRandom, type Random } from "./chance";

const PLACING_ATTEMPTS = 100;

export interface BoardCell {
  row: number;
  col: number;
}

export type Orientation = "horizontal" | "vertical";

/** `row` and `col` name the ship's first cell: it lies to the right of it, or below it. */
export interface MatchShipPlacement extends BoardCell {
  size: number;
  orientation: Orientation;
}

/** One entry for each ship size of the match, empty until that ship is placed. */
export type FleetLayout = (MatchShipPlacement | null)[];

/** The form in which the player state and the content keep a ship. */
export interface StoredPlacement extends BoardCell {
  shipSize: number;
  orientation: number;
}

const STORED_VERTICAL = 1;

interface FleetRules {
  boardSize: number;
  shipSizes: readonly number[];
}

export function cellsEqual(a: BoardCell, b: BoardCell): boolean {
  return a.row === b.row && a.col === b.col;
}

export function includesCell(cells: readonly BoardCell[], cell: BoardCell): boolean {
  return cells.some((other) => cellsEqual(other, cell));
}

export function manhattan(a: BoardCell, b: BoardCell): number {
  return Math.abs(a.row - b.row) + Math.abs(a.col - b.col);
}

export function isInBounds({ row, col }: BoardCell, boardSize: number): boolean {
  return row >= 1 && row <= boardSize && col >= 1 && col <= boardSize;
}

/** Every cell of a board, row by row. */
export function boardCells(boardSize: number): BoardCell[] {
  const cells: BoardCell[] = [];
  for (let row = 1; row <= boardSize; row++) {
    for (let col = 1; col <= boardSize; col++) cells.push({ row, col });
  }
  return cells;
}

export function getShipCells({ size, row, col, orientation }: MatchShipPlacement): BoardCell[] {
  const cells: BoardCell[] = [];
  for (let i = 0; i < size; i++) {
    cells.push(orientation === "horizontal" ? { row, col: col + i } : { row: row + i, col });
  }
  return cells;
}

/** Steps from a cell to the nearest cell of a ship, along rows and columns; 0 on the ship itself. */
export function distanceToShip({ size, row, col, orientation }: MatchShipPlacement, cell: BoardCell): number {
  const isHorizontal = orientation === "horizontal";
  const lastRow = isHorizontal ? row : row + size - 1;
  const lastCol = isHorizontal ? col + size - 1 : col;
  return Math.max(row - cell.row, cell.row - lastRow, 0) + Math.max(col - cell.col, cell.col - lastCol, 0);
}

export function isShipFullySunk(ship: MatchShipPlacement, damagedCells: readonly BoardCell[]): boolean {
  return getShipCells(ship).every((cell) => includesCell(damagedCells, cell));
}

export function isPlacementFree(
  ship: MatchShipPlacement,
  others: readonly MatchShipPlacement[],
  boardSize: number,
): boolean {
  return getShipCells(ship).every(
    (cell) => isInBounds(cell, boardSize) && others.every((other) => distanceToShip(other, cell) > 0),
  );
}

function freePlacements(
  size: number,
  orientation: Orientation,
  others: readonly MatchShipPlacement[],
  boardSize: number,
): MatchShipPlacement[] {
  return boardCells(boardSize)
    .map((cell) => ({ size, ...cell, orientation }))
    .filter((ship) => isPlacementFree(ship, others, boardSize));
}

/** A free place for a ship that the player only taps: lying down whenever there is room for that. */
export function randomValidPlacement(
  size: number,
  others: readonly MatchShipPlacement[],
  boardSize: number,
  random: Random,
): MatchShipPlacement | null {
  return (
    pickRandom(freePlacements(size, "horizontal", others, boardSize), random) ??
    pickRandom(freePlacements(size, "vertical", others, boardSize), random)
  );
}

/** The free place nearest to the given one, which may be that very place. */
function nearestValidPosition(
  wanted: MatchShipPlacement,
  others: readonly MatchShipPlacement[],
  boardSize: number,
): MatchShipPlacement | null {
  const places = freePlacements(wanted.size, wanted.orientation, others, boardSize);
  return places.reduce<MatchShipPlacement | null>(
    (nearest, place) => (nearest && manhattan(nearest, wanted) <= manhattan(place, wanted) ? nearest : place),
    null,
  );
}

/** The ship turned by a quarter, moved as little as needed to fit; null when it fits nowhere. */
export function turnShip(
  ship: MatchShipPlacement,
  others: readonly MatchShipPlacement[],
  boardSize: number,
): MatchShipPlacement | null {
  const orientation = ship.orientation === "horizontal" ? "vertical" : "horizontal";
  return nearestValidPosition({ ...ship, orientation }, others, boardSize);
}

const ascending = (sizes: readonly number[]) => [...sizes].sort((a, b) => a - b);

export function validateShipLayout(ships: readonly MatchShipPlacement[], rules: FleetRules): boolean {
  const sizes = ascending(ships.map((ship) => ship.size));
  const wanted = ascending(rules.shipSizes);
  return (
    sizes.length === wanted.length &&
    sizes.every((size, i) => size === wanted[i]) &&
    ships.every((ship, i) => isPlacementFree(ship, ships.slice(0, i), rules.boardSize))
  );
}

/** Puts ships of the given sizes beside those that stand already; null when one finds no room. */
function placeAtRandom(
  sizes: readonly number[],
  standing: readonly MatchShipPlacement[],
  boardSize: number,
  random: Random,
): MatchShipPlacement[] | null {
  const placed: MatchShipPlacement[] = [];
  for (const size of sizes) {
    const others = [...standing, ...placed];
    const ship = pickRandom(
      [
        ...freePlacements(size, "horizontal", others, boardSize),
        ...freePlacements(size, "vertical", others, boardSize),
      ],
      random,
    );
    if (!ship) return null;
    placed.push(ship);
  }
  return placed;
}

/**
 * Keeps the ships that stand where they may and places the others at random, the largest first;
 * null when they don't fit around the ships that stand.
 */
export function autoPlaceRemainingShips(
  layout: FleetLayout,
  { boardSize, shipSizes }: FleetRules,
  random: Random,
): FleetLayout | null {
  const kept = [...layout];
  kept.forEach((ship, i) => {
    const others = kept.filter((_, j) => j !== i).filter((other) => other !== null);
    if (ship && !isPlacementFree(ship, others, boardSize)) kept[i] = null;
  });
  const standing = kept.filter((ship) => ship !== null);
  const missing = shipSizes
    .map((size, index) => ({ size, index }))
    .filter(({ index }) => !kept[index])
    .sort((a, b) => b.size - a.size);

  const sizes = missing.map(({ size }) => size);
  for (let attempt = 0; attempt < PLACING_ATTEMPTS; attempt++) {
    const placed = placeAtRandom(sizes, standing, boardSize, random);
    if (!placed) continue;
    missing.forEach(({ index }, i) => {
      kept[index] = placed[i]!;
    });
    return kept;
  }
  return null;
}

/** A random fleet, largest ship first. */
export function autoPlaceFleet(rules: FleetRules, random: Random): MatchShipPlacement[] {
  const shipSizes = ascending(rules.shipSizes).reverse();
  const fleet = autoPlaceRemainingShips(
    shipSizes.map(() => null),
    { ...rules, shipSizes },
    random,
  );
  if (fleet) return fleet as MatchShipPlacement[];
  return shipSizes.map((size, i) => ({ size, row: 1 + 2 * i, col: 1, orientation: "horizontal" }));
}

export function placementFromStored({
  shipSize,
  row,
  col,
  orientation,
}: StoredPlacement): MatchShipPlacement {
  return {
    size: shipSize,
    row,
    col,
    orientation: orientation === STORED_VERTICAL ? "vertical" : "horizontal",
  };
}

/** The layout of an earlier match, or null when it doesn't suit this one. */
export function layoutFromStored(stored: readonly StoredPlacement[], rules: FleetRules): FleetLayout | null {
  const ships = stored.map(placementFromStored);
  if (!validateShipLayout(ships, rules)) return null;
  return rules.shipSizes.map((size) => {
    const index = ships.findIndex((ship) => ship.size === size);
    return ships.splice(index, 1)[0]!;
  });
}
