/** Shots, and the turns that record them. */

import { type BoardCell, distanceToShip, includesCell, isShipFullySunk } from "./fleet";
import { isTurnOver, type MatchConfig } from "./matchConfig";
import { addDamagedCell, getDamagedCells } from "./matchFleets";
import { getOpponentOf, type MatchGameState, type MatchTurn, type ShotResult } from "./matchState";

/** What a shot at this cell would do; changes nothing. */
export function resolveShot(state: MatchGameState, shooterId: number, { row, col }: BoardCell): ShotResult {
  const cell = { row, col };
  const { shipPlacements = [], damagedCells = [] } = getOpponentOf(state, shooterId) ?? {};
  const ship = shipPlacements.find((candidate) => distanceToShip(candidate, cell) === 0);
  if (ship) {
    const destroyed = isShipFullySunk(ship, [...damagedCells, cell]);
    return { cell, outcome: "impact", ...(destroyed && { shipSizeDestroyed: ship.size }) };
  }
  const isNear = shipPlacements.some((candidate) => distanceToShip(candidate, cell) === 1);
  return { cell, outcome: isNear ? "nearMiss" : "miss" };
}

/** Fires at a cell: the shot goes into the shooter's turn and its damage to the other fleet. */
export function fireShot(
  state: MatchGameState,
  shooterId: number,
  cell: BoardCell,
  config: MatchConfig,
  now: number,
): ShotResult {
  const shot = resolveShot(state, shooterId, cell);
  if (config.chainShotsOnHit) recordOrAppendMultiShot(state, shooterId, shot, Number.POSITIVE_INFINITY, now);
  else if (config.shotsPerTurn > 1) recordOrAppendMultiShot(state, shooterId, shot, config.shotsPerTurn, now);
  else recordTurn(state, shooterId, shot, now);
  damageTarget(state, shooterId, shot);
  return shot;
}

export function damageTarget(state: MatchGameState, shooterId: number, shot: ShotResult): void {
  const target = getOpponentOf(state, shooterId);
  if (target && shot.outcome === "impact") addDamagedCell(state, target.playerId, shot.cell);
}

/** A turn of one shot; without a shot, a turn in which the player fired nothing. */
export function recordTurn(
  state: MatchGameState,
  playerId: number,
  shot: ShotResult | null,
  now: number,
): void {
  state.turns.push(
    shot
      ? { playerId, shot, timestamp: now, turnScore: 0 }
      : { playerId, timestamp: now, turnScore: 0, passed: true },
  );
}

function recordMultiShotTurn(
  state: MatchGameState,
  playerId: number,
  multiShots: ShotResult[],
  now: number,
): void {
  state.turns.push({ playerId, multiShots, timestamp: now, turnScore: 0 });
}

export function recordBombTurn(
  state: MatchGameState,
  playerId: number,
  bombShots: ShotResult[],
  now: number,
): void {
  state.turns.push({ playerId, bombShots, timestamp: now, turnScore: 0 });
}

export function recordOrAppendMultiShot(
  state: MatchGameState,
  playerId: number,
  shot: ShotResult,
  maxShotsPerTurn: number,
  now: number,
): void {
  const last = state.turns.at(-1);
  if (last?.playerId === playerId && last.multiShots && last.multiShots.length < maxShotsPerTurn) {
    last.multiShots.push(shot);
    last.timestamp = now;
  } else {
    recordMultiShotTurn(state, playerId, [shot], now);
  }
}

export function getTurnsOf(state: MatchGameState, playerId: number): MatchTurn[] {
  return state.turns.filter((turn) => turn.playerId === playerId);
}

export function getShotsOfTurn({ shot, multiShots, bombShots }: MatchTurn): ShotResult[] {
  if (shot) return [shot];
  return multiShots?.length ? multiShots : (bombShots ?? []);
}

/** Every shot of a player, oldest first. */
export function getShotsFiredBy(state: MatchGameState, playerId: number): ShotResult[] {
  const shots: ShotResult[] = [];
  for (const turn of state.turns) {
    if (turn.playerId === playerId) shots.push(...getShotsOfTurn(turn));
  }
  return shots;
}

/** What the opponent's shots have left on a player's board: a cell that was repaired shows none. */
export function getShotsTakenBy(state: MatchGameState, playerId: number): ShotResult[] {
  const damaged = getDamagedCells(state, playerId);
  const shots = getShotsFiredBy(state, getOpponentOf(state, playerId)?.playerId ?? 0);
  return shots.filter(({ cell, outcome }) => outcome !== "impact" || includesCell(damaged, cell));
}

export function getCellsTargetedBy(state: MatchGameState, playerId: number): BoardCell[] {
  return getShotsFiredBy(state, playerId).map((shot) => shot.cell);
}

export function didPlayerHaveOnlyImpacts(state: MatchGameState, playerId: number): boolean {
  const shots = getShotsFiredBy(state, playerId);
  return shots.length > 0 && shots.every((shot) => shot.outcome === "impact");
}

/**
 * Whether a match that is opened again goes on with the opponent's turn: the player's is over, and the
 * opponent has not answered yet. `turnStarted` tells whether the player's stored turn has dice on the table.
 */
export function isOpponentDue(
  state: MatchGameState,
  playerId: number,
  config: MatchConfig,
  turnStarted: boolean,
): boolean {
  const last = state.turns.at(-1);
  if (state.phase !== "play" || last?.playerId !== playerId) return false;
  const latest = last.multiShots?.at(-1);
  return !turnStarted || !latest || isTurnOver(config, latest, last.multiShots!.length);
}
