/*
 * Carries out what follows from a completed turn of the player and then emits turnProgressDone,
 * unless the match has been closed. The handler waits in turn for the recorded turn, a running
 * introduction and the shots; if the game goes on, also for chests and a prompt. Sunk ships are
 * recorded on a separate path that meets this one in match.chestsOpened: each call replaces that
 * promise with one chained to the former. A ship therefore has to be recorded before the handler
 * reads the promise.
 */
import { Log } from "../../core/log";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { getMatchProperties } from "../../live/matches/matchProperties";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import {
  AchievementScoreActionType as Action,
  type Grant,
  type PlayerCommandResult,
} from "../../schema/generated/game_pb";
import {
  createIncrementKorvaneStatsCommand,
  createMatchPlayerTurnEndCommand,
  type KorvaneStatsDeltas,
} from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { rollLootTableWithReport } from "../../simulation/grants";
import { turnProgressChestResultOf } from "../../simulation/handlers/incrementKorvaneStats";
import { lootTableOf } from "../../simulation/lootTables";
import { changeAsOne } from "../../simulation/playerChanges";
import { scoreAchievements } from "../../simulation/progression/scoreAchievements";
import type { TurnProgressChestResult } from "../../simulation/turnProgressChest";
import { presentChest } from "../../ui/presentChest";
import { emitMatchEvent } from "../events";
import { isPlayerDefeated } from "../rules/matchFleets";
import { getOpponentOf } from "../rules/matchState";
import type { MatchSession } from "./matchSession";
import { takeTurnSeconds } from "./turnTimer";

/** What else the end of a turn waits for in a scripted match. */
const SCRIPTED_PAUSE_MS = 1200;

/** These explain a power-up while the turn that brought it is being submitted. */
const INTRODUCTIONS = ["e_ftue_repair_intro", "e_ftue_bomb_intro"];

/**
 * A chest type that isn't listed gives undefined, and its opening then scores nothing.
 */
const CHEST_ACTIONS: { [type: string]: Action | undefined } = {
  wood: Action.OpenScoreChestWood,
  silver: Action.OpenScoreChestSilver,
  gold: Action.OpenScoreChestGold,
};

/**
 * The callers don't await this, so a rejection has to be swallowed here.
 */
const score = (action: Action) => scoreAchievements(action).catch(() => {});

/** Ends each turn of the player: the opponent waits until everything that follows from it has been seen. */
export function submitTurns(match: MatchSession): void {
  match.on("playerTurnComplete", async ({ gameOver }) => {
    score(Action.SubmitTurn);
    try {
      await recordTurn(match);
      await introductionIsOver();
      await match.shotsSeen;
      // The promise is read only now, so ships recorded during the waits above are included. Once
      // the game is over, the chest of a winning shot waits for the claim, and waiting for it here
      // would hold back the result.
      if (!gameOver) await match.chestsOpened;
      if (!gameOver && !match.isFtueMatch && !match.isClosed) await showTurnPrompt();
    } catch (error) {
      Log.Warn(`[GameBody] turn submission error: ${error}`);
    }
    // This is reached after an error too, since the catch only logs; otherwise the opponent would
    // keep waiting. isClosed is asked again because the match may have closed while the prompt was
    // shown.
    if (!match.isClosed) emitMatchEvent("turnProgressDone");
  });
}

/**
 * A scripted match only pauses: it sends no turn command and counts no statistics. Without a match
 * id neither happens.
 */
async function recordTurn({ isFtueMatch, matchId }: MatchSession): Promise<void> {
  gameState.turnSubmittedSinceLastAd = true;
  if (isFtueMatch) await pause(SCRIPTED_PAUSE_MS);
  else if (matchId) {
    // Taken before the command is awaited, so that the time the command needs isn't part of the
    // turn.
    const seconds = takeTurnSeconds();
    const command = createMatchPlayerTurnEndCommand(matchId);
    // A rejected command becomes undefined and is treated like an unsuccessful one: the turn isn't
    // counted in the statistics, but submitTurns goes on.
    const result = await services.simulation.enqueue(command).catch(() => undefined);
    if (!result?.successful) return;
    Stats.Count(StatsAction.turn_finished, {
      ...getMatchProperties(matchId),
      [StatsProp.turns_played]: gameState.player.turnsCompleted,
      ...(seconds !== undefined && { [StatsProp.turn_duration_seconds]: seconds }),
    });
  }
}

/** They fill the daily chest. */
export function recordShipsSunk(match: MatchSession, counts: KorvaneStatsDeltas): void {
  const counted = services.simulation.enqueue(createIncrementKorvaneStatsCommand(counts));
  // The former chestsOpened has to be read before the next statement replaces it. Read later,
  // inside openTurnProgressChest, it would be that call's own promise, which would wait for
  // itself.
  const earlier = Promise.all([match.lookAtShot(), match.chestsOpened]);
  // Errors are caught here so that a chest that fails doesn't make the waiting submitTurns skip
  // its prompt.
  match.chestsOpened = openTurnProgressChest(match, counted, earlier).catch((error) =>
    Log.Warn(`[GameBody] Turn progress chest UI error: ${error}`),
  );
}

/**
 * What an opened chest holds is the player's at once. It is shown when all before it has been seen, and that of the winning
 * shot when the player claims the rewards of the match.
 */
async function openTurnProgressChest(
  match: MatchSession,
  counted: Promise<PlayerCommandResult>,
  earlier: Promise<unknown>,
): Promise<void> {
  const chest = turnProgressChestResultOf(await counted);
  // Even without a chest to show, this promise has taken the place of the former one, so it must
  // last at least as long.
  if (!chest || match.isFtueMatch) {
    await earlier;
    return;
  }
  // The loot is given before any wait for the screen, so it doesn't depend on the player staying
  // to see the chest.
  const loot = giveLoot(chest);
  // In a match that goes on, the animation starts now, alongside the earlier waits. For a closed
  // match this is false, which Promise.all accepts as already settled.
  const moment = isWon(match) ? match.claimed : !match.isClosed && match.chest.animateTurnProgress();
  await Promise.all([earlier, moment]);
  if (loot.length > 0) {
    await presentChest(chest.chestType, loot);
    const action = CHEST_ACTIONS[chest.chestType];
    if (action !== undefined) score(action);
    await checkAndShowLevelUp();
  }
  match.chest.refresh();
}

/**
 * A match without a state or an opponent counts as not won.
 */
function isWon({ state, myId }: MatchSession): boolean {
  const opponent = state.peek() && getOpponentOf(state.peek()!, myId);
  return Boolean(opponent && isPlayerDefeated(state.peek()!, opponent.playerId));
}

/**
 * Only the first grant of the chest is rolled. If there is none, or it has no loot table, the list
 * is empty and no chest is presented.
 */
function giveLoot({ chestGrants: [grant] }: TurnProgressChestResult): Grant[] {
  const table = grant && lootTableOf(grant);
  if (!table) return [];
  const { player } = gameState;
  const loot = changeAsOne(() => rollLootTableWithReport(player, table, 1, services.time.now, "LootTable"));
  // The save isn't awaited, and its failure doesn't keep the loot from being shown.
  services.simulation.forceSaveNow().catch(() => {});
  return loot;
}

/** Whoever is told of a new power-up hears it to the end. */
function introductionIsOver(): Promise<void> {
  const driver = services.ftue.activeDriver;
  if (!driver?.isActive || !INTRODUCTIONS.includes(driver.scriptEtid)) return Promise.resolve();
  // The driver has a single callback, so the one already set is kept and called from the new one.
  // Resolving comes first, so an error in the old callback can't leave the turn waiting.
  const { onComplete } = driver;
  return new Promise((resolve) => {
    driver.onComplete = () => {
      resolve();
      onComplete?.();
    };
  });
}

async function showTurnPrompt(): Promise<void> {
  const prompt = services.interstitialPlanner.getTurnPrompt();
  if (prompt) await services.interstitialPlanner.display(prompt);
}
