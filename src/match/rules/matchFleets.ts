/** The two fleets of a match: committing them, their damage and their end. */

import {
  type BoardCell,
  cellsEqual,
  getShipCells,
  includesCell,
  isShipFullySunk,
  type MatchShipPlacement,
  validateShipLayout,
} from "./fleet";
import type { MatchConfig } from "./matchConfig";
import { getOpponentOf, getPlayer, type MatchGameState } from "./matchState";

/** False, and nothing changes, when the fleet is not allowed. The match starts with the second fleet. */
export function commitFleet(
  state: MatchGameState,
  playerId: number,
  ships: readonly MatchShipPlacement[],
  config: MatchConfig,
): boolean {
  // Both checks come before the first write, so a refused fleet leaves the state as it was.
  const player = getPlayer(state, playerId);
  if (!player || !validateShipLayout(ships, config)) return false;
  // Copies just these four fields, so later changes to the caller's ships don't reach the state
  // and extra properties don't get into its stored text.
  player.shipPlacements = ships.map(({ size, row, col, orientation }) => ({ size, row, col, orientation }));
  player.hasCommittedFleet = true;
  // Only "setup" can turn into "play"; a commit in a later phase leaves the phase alone.
  if (state.phase === "setup" && state.players.every((each) => each.hasCommittedFleet)) state.phase = "play";
  return true;
}

export function getShipPlacements(state: MatchGameState, playerId: number): MatchShipPlacement[] {
  return getPlayer(state, playerId)?.shipPlacements ?? [];
}

/**
 * For a known player this is the state's own array, not a copy, and addDamagedCell relies on that.
 * An unknown player gets a new empty array, so whatever is pushed to it is lost.
 */
export function getDamagedCells(state: MatchGameState, playerId: number): BoardCell[] {
  return getPlayer(state, playerId)?.damagedCells ?? [];
}

export function addDamagedCell(state: MatchGameState, playerId: number, cell: BoardCell): void {
  const damaged = getDamagedCells(state, playerId);
  // A cell hit twice is listed once.
  if (!includesCell(damaged, cell)) damaged.push(cell);
}

export function removeDamagedCell(state: MatchGameState, playerId: number, cell: BoardCell): void {
  const player = getPlayer(state, playerId);
  // Puts a new array in place of the old one, so a list fetched earlier through getDamagedCells no
  // longer follows the state. Fetch it again after a repair.
  if (player) player.damagedCells = player.damagedCells.filter((damaged) => !cellsEqual(damaged, cell));
}

export function getSunkShips(state: MatchGameState, playerId: number): MatchShipPlacement[] {
  const damaged = getDamagedCells(state, playerId);
  return getShipPlacements(state, playerId).filter((ship) => isShipFullySunk(ship, damaged));
}

export function getRemainingOwnShipCells(state: MatchGameState, playerId: number): BoardCell[] {
  const damaged = getDamagedCells(state, playerId);
  return getShipPlacements(state, playerId)
    .flatMap(getShipCells)
    .filter((cell) => !includesCell(damaged, cell));
}

/** Damage on ships that are still afloat. */
export function getRepairableDamagedCells(state: MatchGameState, playerId: number): BoardCell[] {
  // Filtering the damage, not the ship cells, keeps the order of the hits. With one hit on a ship
  // of three and one on a ship of one, only the first is returned, as the second ship has sunk.
  const damaged = getDamagedCells(state, playerId);
  const afloat = getShipPlacements(state, playerId)
    .filter((ship) => !isShipFullySunk(ship, damaged))
    .flatMap(getShipCells);
  return damaged.filter((cell) => includesCell(afloat, cell));
}

export function isPlayerDefeated(state: MatchGameState, playerId: number): boolean {
  const ships = getShipPlacements(state, playerId);
  const damaged = getDamagedCells(state, playerId);
  // `every` is true for an empty list, so without the length check a player who has not yet
  // committed a fleet would count as defeated.
  return ships.length > 0 && ships.every((ship) => isShipFullySunk(ship, damaged));
}

/**
 * The row of the first cell of the opponent's first listed ship, whatever its damage; null without
 * an opponent or before that fleet is committed.
 */
export function findRowWithEnemyShip(state: MatchGameState, playerId: number): number | null {
  return getOpponentOf(state, playerId)?.shipPlacements[0]?.row ?? null;
}
