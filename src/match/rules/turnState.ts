/** The player's turn in progress. Its text is stored for each match, so that a match resumes in mid-turn. */

import type { MatchConfig } from "./matchConfig";

export const DICE_COUNT = 3;
/** In premium currency, for each re-roll beyond the free ones of a turn. */
const REROLL_GEM_COST = 20;

export interface PlayerTurnState {
  /** Faces in tray order; 0 before the first roll of the turn. */
  diceValues: number[];
  diceHeld: boolean[];
  rerollsUsed: number;
  /** Rolls of the whole match, re-rolls included. */
  rollCount: number;
  turnStarted: boolean;
  hasUsedRv: boolean;
  shotsFiredThisTurn: number;
}

export function createPlayerTurnState(rollCount = 0): PlayerTurnState {
  return {
    diceValues: Array(DICE_COUNT).fill(0),
    diceHeld: Array(DICE_COUNT).fill(false),
    rerollsUsed: 0,
    rollCount,
    turnStarted: false,
    hasUsedRv: false,
    shotsFiredThisTurn: 0,
  };
}

/** Holds are not kept: a resumed turn begins with every die released. */
export function serializePlayerTurnState(turn: PlayerTurnState): string {
  return JSON.stringify({ ...turn, diceHeld: Array(DICE_COUNT).fill(false) });
}

/** Null when the text holds no turn. */
export function parsePlayerTurnState(text: string): PlayerTurnState | null {
  let turn: PlayerTurnState | null;
  try {
    turn = JSON.parse(text);
  } catch {
    return null;
  }
  const complete =
    isOnePerDie(turn?.diceValues) &&
    isOnePerDie(turn?.diceHeld) &&
    typeof turn?.rerollsUsed === "number" &&
    typeof turn.turnStarted === "boolean" &&
    typeof turn.rollCount === "number" &&
    typeof turn.hasUsedRv === "boolean";
  if (!turn || !complete) return null;
  if (typeof turn.shotsFiredThisTurn !== "number") turn.shotsFiredThisTurn = 0;
  return turn;
}

const isOnePerDie = (list: unknown) => Array.isArray(list) && list.length === DICE_COUNT;

export function getRerollCost(turn: PlayerTurnState, config: MatchConfig): number {
  return turn.rerollsUsed < config.freeRerollsPerTurn ? 0 : REROLL_GEM_COST;
}
