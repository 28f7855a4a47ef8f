/**
 * The record of one match. Its text form is stored with the match and read back by later versions: names and
 * meaning of the fields stay as they are.
 */

import type { BoardCell, MatchShipPlacement } from "./fleet";

export type ShotOutcome = "impact" | "nearMiss" | "miss";
export type ScanDirection = "row" | "col";
export type MatchPhase = "setup" | "play" | "gameOver";

export interface ShotResult {
  cell: BoardCell;
  outcome: ShotOutcome;
  /** The size of the ship that this impact completed. */
  shipSizeDestroyed?: number;
}

export interface ScanResult {
  direction: ScanDirection;
  index: number;
  detectedCells: BoardCell[];
}

/** Holds one of `shot`, `multiShots` and `bombShots`, or none of them when the player passed. */
export interface MatchTurn {
  playerId: number;
  shot?: ShotResult;
  multiShots?: ShotResult[];
  bombShots?: ShotResult[];
  timestamp: number;
  turnScore: number;
  passed?: true;
}

interface MatchPlayerState {
  playerId: number;
  score: number;
  shipPlacements: MatchShipPlacement[];
  hasCommittedFleet: boolean;
  scans: ScanResult[];
  /** Own ship cells that were hit and not repaired, in the order of the hits. */
  damagedCells: BoardCell[];
  /** Uses in this match, by the name of the power-up's feature template. */
  powerupUsesByFeature: Record<string, number>;
}

export interface MatchGameState {
  matchId: string;
  phase: MatchPhase;
  players: MatchPlayerState[];
  turns: MatchTurn[];
  /** Name of the difficulty template; the tutorial match has none. */
  botDifficultyEtid?: string;
  botHitStreak: number;
  botMissStreak: number;
}

function createPlayerState(playerId: number): MatchPlayerState {
  return {
    playerId,
    score: 0,
    shipPlacements: [],
    hasCommittedFleet: false,
    scans: [],
    damagedCells: [],
    powerupUsesByFeature: {},
  };
}

export function createMatchGameState(
  matchId: string,
  firstPlayerId: number,
  secondPlayerId: number,
  botDifficultyEtid?: string,
): MatchGameState {
  return {
    matchId,
    phase: "setup",
    players: [createPlayerState(firstPlayerId), createPlayerState(secondPlayerId)],
    turns: [],
    botDifficultyEtid,
    botHitStreak: 0,
    botMissStreak: 0,
  };
}

export function serializeMatchGameState(state: MatchGameState): string {
  return JSON.stringify(state);
}

/** Null when the text holds no match. */
export function deserializeMatchGameState(text: string): MatchGameState | null {
  try {
    const state = JSON.parse(text) as MatchGameState;
    const complete =
      typeof state.matchId === "string" &&
      typeof state.phase === "string" &&
      Array.isArray(state.players) &&
      Array.isArray(state.turns) &&
      typeof state.botHitStreak === "number" &&
      typeof state.botMissStreak === "number";
    if (!complete) return null;
    for (const player of state.players) {
      if (!Array.isArray(player.scans)) player.scans = [];
      if (!Array.isArray(player.damagedCells)) player.damagedCells = [];
      if (!player.powerupUsesByFeature || typeof player.powerupUsesByFeature !== "object") {
        player.powerupUsesByFeature = {};
      }
    }
    return state;
  } catch {
    return null;
  }
}

export function getPlayer(state: MatchGameState, playerId: number): MatchPlayerState | undefined {
  return state.players.find((player) => player.playerId === playerId);
}

export function getOpponentOf(state: MatchGameState, playerId: number): MatchPlayerState | undefined {
  return state.players.find((player) => player.playerId !== playerId);
}
