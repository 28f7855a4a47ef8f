/** How a bot chooses its next cell. A bot sees the fleet that it shoots at: it decides how well to play. */

import type { BotTuningTurnsComponent } from "../../schema/generated/game_pb";
import { pickRandom, type Random, randomWhole } from "./chance";
import type { BoardCell } from "./fleet";
import type { MatchGameState, ShotOutcome } from "./matchState";
import { getTurnsOf } from "./shots";

/** The cells a bot may still shoot at, by what a shot would do there, each list row by row. */
export type OpenCells = Record<ShotOutcome, BoardCell[]>;

export interface BotStrategy {
  /** The cell to fire at, or null to fire nothing. */
  pickAction(state: MatchGameState, botId: number, open: OpenCells): BoardCell | null;
}

interface BotLimits {
  maxConsecutiveImpacts: number;
  maxConsecutiveMisses: number;
  /** In percent. */
  nearMissChanceWhenMissing: number;
}

const FALLBACK_ORDER: Record<ShotOutcome, ShotOutcome[]> = {
  impact: ["impact", "nearMiss", "miss"],
  nearMiss: ["nearMiss", "miss", "impact"],
  miss: ["miss", "nearMiss", "impact"],
};

function pickWithFallback(wanted: ShotOutcome, open: OpenCells, random: Random): BoardCell | null {
  const outcome = FALLBACK_ORDER[wanted].find((candidate) => open[candidate].length > 0);
  return outcome ? pickRandom(open[outcome], random) : null;
}

/** Hits at a steady rate, and lets no run of hits or misses grow too long. */
export class StreakBotStrategy implements BotStrategy {
  constructor(
    private readonly limits: BotLimits,
    private readonly wantsToWin: boolean,
    private readonly random: Random,
  ) {}

  pickAction(state: MatchGameState, _botId: number, open: OpenCells): BoardCell | null {
    return pickWithFallback(this.chooseDesiredOutcome(state), open, this.random);
  }

  private chooseDesiredOutcome({ botHitStreak, botMissStreak }: MatchGameState): ShotOutcome {
    if (botHitStreak >= this.limits.maxConsecutiveImpacts) return this.missOrNearMiss();
    if (botMissStreak >= this.limits.maxConsecutiveMisses) return "impact";
    const draw = this.random();
    if (this.wantsToWin) return draw < 0.55 ? "impact" : draw < 0.8 ? "nearMiss" : "miss";
    return draw < 0.28 ? "impact" : draw < 0.6 ? "nearMiss" : this.missOrNearMiss();
  }

  private missOrNearMiss(): ShotOutcome {
    return this.random() * 100 < this.limits.nearMissChanceWhenMissing ? "nearMiss" : "miss";
  }
}

/** Paces its hits so that the match takes about as many bot turns as the tuning wants. */
export class TurnTargetBotStrategy implements BotStrategy {
  constructor(
    private readonly tuning: BotTuningTurnsComponent | undefined,
    private readonly matchNumber: number,
    private readonly random: Random,
  ) {}

  pickAction(state: MatchGameState, botId: number, open: OpenCells): BoardCell | null {
    if (!this.tuning) return null;
    const [min, max] = resolveTargetRange(this.tuning, this.matchNumber);
    const turnsLeft = Math.max(1, randomWhole(min, max, this.random) - getTurnsOf(state, botId).length);
    const impacts = open.impact.length;

    const isTurnStart = state.turns.at(-1)?.playerId !== botId;
    const spareTurns = turnsLeft - impacts - open.nearMiss.length - open.miss.length;
    if (isTurnStart && this.random() < spareTurns / turnsLeft) return null;

    return pickWithFallback(this.random() < impacts / turnsLeft ? "impact" : "miss", open, this.random);
  }
}

/** The fewest and the most turns that a match of this number is to take. */
export function resolveTargetRange(tuning: BotTuningTurnsComponent, matchNumber: number): [number, number] {
  const covering = tuning.matches.find(
    (each) => each.matchMin <= matchNumber && matchNumber <= each.matchMax,
  );
  if (covering) return [covering.turnsMin, covering.turnsMax];

  const loopLength = tuning.loopBaseDuration + tuning.loopHardDuration;
  if (tuning.loopStartMatch > 0 && loopLength > 0 && matchNumber >= tuning.loopStartMatch) {
    return (matchNumber - tuning.loopStartMatch) % loopLength < tuning.loopBaseDuration
      ? [tuning.loopBaseTurnsMin, tuning.loopBaseTurnsMax]
      : [tuning.loopHardTurnsMin, tuning.loopHardTurnsMax];
  }
  const last = tuning.matches.at(-1);
  return last ? [last.turnsMin, last.turnsMax] : [0, 0];
}
