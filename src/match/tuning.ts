/** What the rules ask for, from the content, the experiments and the player's record as they stand now. */

import { services } from "../core/services";
import { runtime } from "../platform/runtime";
import type { KeepStreakTuning, PowerupComponent } from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import { ExperimentNames } from "../simulation/experiments/experimentNames";
import { isFeatureOpen } from "../simulation/featureGate";
import { gameState } from "../simulation/gameState";
import { type Bot, type BotSetup, botWantsToWin, createBot, getBotTargetWinRate } from "./rules/bot";
import { getMatchConfig, type MatchConfig } from "./rules/matchConfig";
import { POWERUPS, type PowerupKind } from "./rules/powerups";

/** 0, the game as everybody knows it, when experiments can't be asked. */
function readVariant(experiment: string): number {
  try {
    return services.experiments.getVariant(experiment, 0);
  } catch {
    return 0;
  }
}

const componentsOf = (id: number) => services.content.getTemplateById(id)?.components;

const readDifficulty = (name: string) => services.content.getTemplateByName(name)?.components.botDifficulty;

export function readMatchConfig(): MatchConfig {
  const tuning = componentsOf(KnownETs.MatchTuningMain)?.matchTuning;
  return getMatchConfig(tuning, readVariant(ExperimentNames.ShotsPerTurn));
}

/** Whether every pair of dice aims at once, without holding any. */
export const readIsShotDirect = (): boolean => readVariant(ExperimentNames.ShotDirect) === 1;

export function readPowerupTuning(kind: PowerupKind): PowerupComponent | undefined {
  return services.content.getTemplateByName(POWERUPS[kind].feature)?.components.powerup;
}

const powerupKinds = Object.keys(POWERUPS) as PowerupKind[];

export const readUnlockedPowerups = (): PowerupKind[] =>
  powerupKinds.filter((kind) => isFeatureOpen(services.content.resolveEntityId(POWERUPS[kind].feature) ?? 0));

/** Those that the player has never used. */
export const readFreePowerups = (): PowerupKind[] =>
  powerupKinds.filter((kind) => !gameState.player.checkFlag(POWERUPS[kind].firstUseFlag));

export function readKeepStreakTuning(): KeepStreakTuning | undefined {
  return componentsOf(KnownETs.GlobalTuning)?.globalTuning?.keepStreakTuning;
}

/** The share of matches, in percent, that this player is to win at a difficulty; null when it sets none. */
export function readBotTargetWinRate(difficultyName: string): number | null {
  const { player } = gameState;
  return getBotTargetWinRate(
    readDifficulty(difficultyName),
    (requirements) =>
      services.requirements.checkRequirements(requirements, player, services.time.now).success,
  );
}

export const createMatchBot = (
  difficultyName: string,
  config: MatchConfig,
  who: Pick<BotSetup, "playerId" | "targetId" | "curatedResults">,
): Bot => createBot({ ...who, ...readBotSetup(difficultyName, config), random: runtime.random });

/** How a bot is to play against this player. */
export function readBotSetup(difficultyName: string, config: MatchConfig) {
  const { player } = gameState;
  const targetWinRate = readBotTargetWinRate(difficultyName);
  const [played, won] =
    targetWinRate === null
      ? [0, 0]
      : [player.getBotGamesPlayed(targetWinRate), player.getBotGamesWon(targetWinRate)];
  return {
    difficultyName,
    difficulty: readDifficulty(difficultyName),
    targetWinRate,
    wantsToWin: botWantsToWin(targetWinRate, played, won),
    turnTarget:
      readVariant(ExperimentNames.BotStrategy) === 1
        ? { tuning: readTurnPlan(config), matchNumber: player.playerStats.gamesPlayed + 1 }
        : undefined,
  } satisfies Partial<BotSetup>;
}

function readTurnPlan({ chainShotsOnHit, shotsPerTurn }: MatchConfig) {
  const plan = chainShotsOnHit
    ? KnownETs.BotTuningTurnsVariant1ShotsChain
    : shotsPerTurn > 1
      ? KnownETs.BotTuningTurnsVariant1Shots2
      : KnownETs.BotTuningTurnsVariant1;
  return componentsOf(plan)?.botTuningTurns;
}
