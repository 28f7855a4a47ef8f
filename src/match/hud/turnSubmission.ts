import { Log } from "../../core/log";
import { services } from "../../core/services";
import { scoreAchievements } from "../../live/progression/scoreAchievements";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import {
  AchievementScoreActionType as Action,
  type Grant,
  type PlayerCommandResult,
} from "../../schema/generated/game_pb";
import { presentChest } from "../../screens/common/dice/tileParts";
import {
  createIncrementKorvaneStatsCommand,
  createMatchPlayerTurnEndCommand,
  type KorvaneStatsDeltas,
} from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { rollLootTableWithReport } from "../../simulation/grants";
import { turnProgressChestResultOf } from "../../simulation/handlers/incrementKorvaneStats";
import { resolveLootTableByEtid } from "../../simulation/lootTables";
import { changeAsOne } from "../../simulation/playerChanges";
import type { TurnProgressChestResult } from "../../simulation/turnProgressChest";
import { emitMatchEvent } from "../events";
import type { MatchSession } from "../page/matchSession";

/** What else the end of a turn waits for in a scripted match. */
const SCRIPTED_PAUSE_MS = 1200;

/** These explain a power-up while the turn that brought it is being submitted. */
const INTRODUCTIONS = ["e_ftue_repair_intro", "e_ftue_bomb_intro"];

const CHEST_ACTIONS: { [type: string]: Action | undefined } = {
  wood: Action.OpenScoreChestWood,
  silver: Action.OpenScoreChestSilver,
  gold: Action.OpenScoreChestGold,
};

const score = (action: Action) => scoreAchievements(action).catch(() => {});

/** Ends each turn of the player: the opponent waits until everything that follows from it has been seen. */
export class TurnSubmission {
  /** Settles when nothing is left to show of the ships that were sunk. */
  private chests: Promise<void> = Promise.resolve();

  constructor(private readonly match: MatchSession) {
    match.on("playerTurnComplete", ({ gameOver }) => this.submit(gameOver));
  }

  private async submit(gameOver: boolean): Promise<void> {
    const { match } = this;
    score(Action.SubmitTurn);
    try {
      await this.record();
      await introductionIsOver();
      await this.chests;
      if (!gameOver && !match.isFtueMatch && !match.isClosed) await showTurnPrompt();
    } catch (error) {
      Log.Warn(`[GameBody] turn submission error: ${error}`);
    }
    if (!match.isClosed) emitMatchEvent("turnProgressDone");
  }

  private async record(): Promise<void> {
    const { isFtueMatch, matchId } = this.match;
    gameState.turnSubmittedSinceLastAd = true;
    if (isFtueMatch) await new Promise((resolve) => setTimeout(resolve, SCRIPTED_PAUSE_MS));
    else if (matchId) await services.simulation.enqueue(createMatchPlayerTurnEndCommand(matchId));
  }

  /** They fill the daily chest. */
  recordShipsSunk(counts: KorvaneStatsDeltas): void {
    const counted = services.simulation.enqueue(createIncrementKorvaneStatsCommand(counts));
    this.chests = this.openTurnProgressChest(counted, this.chests).catch((error) =>
      Log.Warn(`[GameBody] Turn progress chest UI error: ${error}`),
    );
  }

  /** What an opened chest holds is the player's at once. It is shown when the one before it has been seen. */
  private async openTurnProgressChest(
    counted: Promise<PlayerCommandResult>,
    earlier: Promise<void>,
  ): Promise<void> {
    const { isFtueMatch, chest: bar } = this.match;
    const chest = turnProgressChestResultOf(await counted);
    const loot = chest && !isFtueMatch ? giveLoot(chest) : [];
    await earlier;
    if (!chest || isFtueMatch) return;
    if (!this.match.isClosed) await bar.animateTurnProgress();
    if (loot.length > 0) {
      await presentChest(chest.chestType, loot);
      const action = CHEST_ACTIONS[chest.chestType];
      if (action !== undefined) score(action);
      await checkAndShowLevelUp();
    }
    bar.refresh();
  }
}

function giveLoot({ chestGrants: [grant] }: TurnProgressChestResult): Grant[] {
  const table = grant && resolveLootTableByEtid(grant.grantSubjectId);
  if (!table) return [];
  const { player } = gameState;
  const loot = changeAsOne(() => rollLootTableWithReport(player, table, 1, services.time.now, "LootTable"));
  services.simulation.forceSaveNow().catch(() => {});
  return loot;
}

/** Whoever is told of a new power-up hears it to the end. */
function introductionIsOver(): Promise<void> {
  const driver = services.ftue.activeDriver;
  if (!driver?.isActive || !INTRODUCTIONS.includes(driver.scriptEtid)) return Promise.resolve();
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
