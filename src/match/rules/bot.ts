/** The bot of a match: how well it is to play, and its turn. */

import type {
  BotDifficultyComponent,
  BotDifficultyTuning,
  BotTuningTurnsComponent,
  Requirement,
} from "../../schema/generated/game_pb";
import { type BotStrategy, type OpenCells, StreakBotStrategy, TurnTargetBotStrategy } from "./botStrategies";
import type { Random } from "./chance";
import { type BoardCell, boardCells, cellsEqual, includesCell } from "./fleet";
import { isTurnOver, type MatchConfig } from "./matchConfig";
import { getRemainingOwnShipCells, isPlayerDefeated } from "./matchFleets";
import type { MatchGameState, ShotOutcome, ShotResult } from "./matchState";
import { fireShot, getCellsTargetedBy, getTurnsOf, recordTurn, resolveShot } from "./shots";

export const DEFAULT_BOT_DIFFICULTY = "e_bot_difficulty_default";

const BOT_DEFAULT_MAX_CONSECUTIVE_IMPACTS = 4;
const BOT_DEFAULT_MAX_CONSECUTIVE_MISSES = 4;
const BOT_DEFAULT_NEAR_MISS_CHANCE = 30;
/** The default difficulty stops a run of impacts earlier, whatever its tuning says. */
const MAX_IMPACTS_AT_DEFAULT_DIFFICULTY = 3;

const OUTCOME_OF_RESULT: Record<string, ShotOutcome> = { hit: "impact", nearMiss: "nearMiss", miss: "miss" };

export interface BotSetup {
  playerId: number;
  /** The player that the bot plays against. */
  targetId: number;
  random: Random;
  difficultyName?: string;
  difficulty?: BotDifficultyComponent;
  /** Of the difficulty, for this player: see `getBotTargetWinRate`. */
  targetWinRate?: number | null;
  wantsToWin?: boolean;
  /** Given when the bot is to pace the match instead of hitting at a steady rate. */
  turnTarget?: { tuning?: BotTuningTurnsComponent; matchNumber: number };
  /** In a scripted match: "hit", "nearMiss" or "miss" for each of the bot's turns. Such a bot never wins. */
  curatedResults?: readonly string[];
}

export interface Bot extends Pick<BotSetup, "playerId" | "targetId" | "curatedResults"> {
  strategy: BotStrategy;
  /** Never fires at the last cell that keeps the player in the match. */
  neverWins: boolean;
  /** In a chain of shots, the run of impacts after which the bot aims beside the ships. */
  maxConsecutiveImpacts: number;
}

export function createBot(setup: BotSetup): Bot {
  const { difficulty, difficultyName = DEFAULT_BOT_DIFFICULTY, turnTarget, random } = setup;
  const maxConsecutiveImpacts = difficulty?.maxConsecutiveImpacts || BOT_DEFAULT_MAX_CONSECUTIVE_IMPACTS;
  const isDefault = difficultyName === DEFAULT_BOT_DIFFICULTY;
  const limits = {
    maxConsecutiveImpacts: isDefault
      ? Math.min(maxConsecutiveImpacts, MAX_IMPACTS_AT_DEFAULT_DIFFICULTY)
      : maxConsecutiveImpacts,
    maxConsecutiveMisses: difficulty?.maxConsecutiveMisses || BOT_DEFAULT_MAX_CONSECUTIVE_MISSES,
    nearMissChanceWhenMissing: difficulty?.nearMissChanceWhenMissing || BOT_DEFAULT_NEAR_MISS_CHANCE,
  };
  return {
    playerId: setup.playerId,
    targetId: setup.targetId,
    curatedResults: setup.curatedResults,
    neverWins: setup.curatedResults !== undefined || setup.targetWinRate === 100,
    maxConsecutiveImpacts,
    strategy: turnTarget
      ? new TurnTargetBotStrategy(turnTarget.tuning, turnTarget.matchNumber, random)
      : new StreakBotStrategy(limits, setup.wantsToWin ?? false, random),
  };
}

/** The share of matches, in percent, that this player is to win; null when the difficulty sets none. */
export function getBotTargetWinRate(
  difficulty: BotDifficultyComponent | undefined,
  isMet: (requirements: Requirement[]) => boolean,
): number | null {
  const tuning: BotDifficultyTuning[] = difficulty?.tuning ?? [];
  const entry = tuning.find(({ requirements }) => requirements.length === 0 || isMet(requirements));
  return (entry ?? tuning[0])?.playerWinRate ?? null;
}

/** A bot plays to win while the player has won more than the target. */
export function botWantsToWin(targetWinRate: number | null, gamesPlayed: number, gamesWon: number): boolean {
  return targetWinRate !== null && gamesPlayed > 0 && (gamesWon / gamesPlayed) * 100 > targetWinRate;
}

/**
 * Plays the bot's turn, one shot at a time: each is recorded when it is given, and the next is chosen only when
 * it is asked for. Gives null when the bot fires nothing and the turn is recorded as passed.
 */
export function* playBotTurn(
  state: MatchGameState,
  bot: Bot,
  config: MatchConfig,
  clock: () => number,
): Generator<ShotResult | null, void> {
  const curatedResult = bot.curatedResults?.[getTurnsOf(state, bot.playerId).length];
  let sparesShips = false;
  for (let fired = 1; ; fired++) {
    const open = findOpenCells(state, bot, config.boardSize);
    const cell = sparesShips ? pickNonImpactCell(open) : pickCell(state, bot, open, curatedResult);
    if (!cell) {
      if (fired > 1) return;
      recordTurn(state, bot.playerId, null, clock());
      yield null;
      return;
    }
    const shot = fireShot(state, bot.playerId, cell, config, clock());
    updateBotStreaks(state, shot.outcome);
    yield shot;
    if (isPlayerDefeated(state, bot.targetId) || isTurnOver(config, shot, fired)) return;
    if (config.chainShotsOnHit) {
      sparesShips ||= bot.neverWins || state.botHitStreak >= bot.maxConsecutiveImpacts;
    }
  }
}

/** Those that the bot has not fired at yet; when none is left, those that the player has repaired since. */
function findOpenCells(state: MatchGameState, bot: Bot, boardSize: number): OpenCells {
  const targeted = getCellsTargetedBy(state, bot.playerId);
  const afloat = getRemainingOwnShipCells(state, bot.targetId);
  const winningCell = bot.neverWins && afloat.length === 1 ? afloat[0]! : undefined;
  const isAllowed = (cell: BoardCell) => !winningCell || !cellsEqual(winningCell, cell);
  const untouched = boardCells(boardSize).filter((cell) => !includesCell(targeted, cell) && isAllowed(cell));

  const open: OpenCells = { impact: [], nearMiss: [], miss: [] };
  for (const cell of untouched.length > 0 ? untouched : afloat.filter(isAllowed)) {
    open[resolveShot(state, bot.playerId, cell).outcome].push(cell);
  }
  return open;
}

function pickCell(
  state: MatchGameState,
  bot: Bot,
  open: OpenCells,
  curatedResult: string | undefined,
): BoardCell | null {
  if (curatedResult === undefined) return bot.strategy.pickAction(state, bot.playerId, open);
  const outcome = OUTCOME_OF_RESULT[curatedResult];
  return (outcome && open[outcome][0]) ?? null;
}

function pickNonImpactCell(open: OpenCells): BoardCell | null {
  return open.miss[0] ?? open.nearMiss[0] ?? null;
}

function updateBotStreaks(state: MatchGameState, outcome: ShotOutcome): void {
  const isImpact = outcome === "impact";
  state.botHitStreak = isImpact ? state.botHitStreak + 1 : 0;
  state.botMissStreak = isImpact ? 0 : state.botMissStreak + 1;
}
