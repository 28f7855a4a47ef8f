/** The three power-ups of a match: scan, repair and bomb. */

import type { PowerupComponent } from "../../schema/generated/game_pb";
import { type BoardCell, getShipCells, includesCell, isInBounds } from "./fleet";
import {
  getOpponentOf,
  getPlayer,
  type MatchGameState,
  type ScanDirection,
  type ScanResult,
  type ShotResult,
} from "./matchState";
import { damageTarget, getCellsTargetedBy, recordBombTurn, resolveShot } from "./shots";

export type PowerupKind = "scan" | "repair" | "bomb";

/** The first use of a power-up is free, until the player has its flag. */
export const POWERUPS: Record<PowerupKind, { feature: string; firstUseFlag: string }> = {
  scan: { feature: "e_feature_powerup_scan", firstUseFlag: "korvane_ftue_scan_complete" },
  repair: { feature: "e_feature_powerup_repair", firstUseFlag: "korvane_ftue_repair_complete" },
  bomb: { feature: "e_feature_powerup_bomb", firstUseFlag: "korvane_ftue_bomb_complete" },
};

export function getPowerupCost(tuning: PowerupComponent | undefined, isFirstUse: boolean) {
  return {
    costEtid: tuning?.costEtid || "e_resource_premium_currency",
    costAmount: isFirstUse ? 0 : (tuning?.costAmount ?? 0),
  };
}

/** Infinity when the tuning sets no limit. */
export function getPowerupUsesRemaining(
  state: MatchGameState,
  playerId: number,
  featureName: string,
  tuning: PowerupComponent | undefined,
): number {
  const maxUses = tuning?.maxUsesPerMatch ?? 0;
  if (maxUses <= 0) return Number.POSITIVE_INFINITY;
  return Math.max(0, maxUses - (getPlayer(state, playerId)?.powerupUsesByFeature[featureName] ?? 0));
}

export function recordPowerupUse(state: MatchGameState, playerId: number, featureName: string): void {
  const uses = getPlayer(state, playerId)?.powerupUsesByFeature;
  if (uses) uses[featureName] = (uses[featureName] ?? 0) + 1;
}

/** What a scan of this line would find; changes nothing. */
export function resolveScan(
  state: MatchGameState,
  scannerId: number,
  direction: ScanDirection,
  index: number,
): ScanResult {
  const ships = getOpponentOf(state, scannerId)?.shipPlacements ?? [];
  const detectedCells = ships.flatMap(getShipCells).filter((cell) => cell[direction] === index);
  return { direction, index, detectedCells };
}

export function applyScan(state: MatchGameState, playerId: number, scan: ScanResult): void {
  getPlayer(state, playerId)?.scans.push(scan);
}

/** Every cell that the player's scans have found, once. */
export function getScannedDetectedCells(state: MatchGameState, playerId: number): BoardCell[] {
  const found: BoardCell[] = [];
  for (const cell of getPlayer(state, playerId)?.scans.flatMap((scan) => scan.detectedCells) ?? []) {
    if (!includesCell(found, cell)) found.push(cell);
  }
  return found;
}

/** A bomb is named by the top left of the four cells that it strikes. */
export function isValidBombAnchor(row: number, col: number, boardSize: number): boolean {
  return isInBounds({ row, col }, boardSize - 1);
}

/** The anchor of a bomb dropped on this cell: at the last row and column the block is moved in. */
export function bombAnchorAt({ row, col }: BoardCell, boardSize: number): BoardCell {
  return { row: Math.min(row, boardSize - 1), col: Math.min(col, boardSize - 1) };
}

function getBombCells({ row, col }: BoardCell): BoardCell[] {
  return [
    { row, col },
    { row, col: col + 1 },
    { row: row + 1, col },
    { row: row + 1, col: col + 1 },
  ];
}

/** Strikes the block's cells that this player has not shot at yet, and records them as a turn. */
export function applyBomb(
  state: MatchGameState,
  bomberId: number,
  row: number,
  col: number,
  now: number,
): ShotResult[] {
  const targeted = getCellsTargetedBy(state, bomberId);
  const shots: ShotResult[] = [];
  for (const cell of getBombCells({ row, col })) {
    if (includesCell(targeted, cell)) continue;
    const shot = resolveShot(state, bomberId, cell);
    damageTarget(state, bomberId, shot);
    shots.push(shot);
  }
  recordBombTurn(state, bomberId, shots, now);
  return shots;
}
