/*
 * Plays matches for a simulated player and reports them to the simulation. playMatch has the whole
 * bot match decided at once, then walks through its turns and hands the player's own to
 * submitTurn, as if they were being played only now; endMatch closes with the result. All of them
 * act on the shared player in gameState, so each command and score is awaited before the next one
 * begins.
 */
import { services } from "../../src/core/services";
import { type Feat, featsOfMatch, featsOfShot, recordOfMatch } from "../../src/match/feats";
import { DEFAULT_BOT_DIFFICULTY } from "../../src/match/rules/bot";
import type { MatchGameState } from "../../src/match/rules/matchState";
import { playBotMatch } from "../../src/match/rules/playMatch";
import { computeScoreboard } from "../../src/match/rules/scoreboard";
import { getTurnsOf } from "../../src/match/rules/shots";
import { readBotSetup, readMatchConfig } from "../../src/match/tuning";
import { runtime } from "../../src/platform/runtime";
import { AchievementScoreActionType as Action } from "../../src/schema/generated/game_pb";
import { KnownETs } from "../../src/schema/knownTemplates";
import * as commands from "../../src/simulation/commands";
import { gameState } from "../../src/simulation/gameState";
import { turnProgressChestResultOf } from "../../src/simulation/handlers/incrementKorvaneStats";
import { scoreAchievements } from "../../src/simulation/progression/scoreAchievements";
import { run } from "./game";
import { openChest } from "./habits";

const MATCH = "simulated";

async function score(feats: Feat[]): Promise<void> {
  for (const feat of feats) await scoreAchievements(...feat);
}

/** The scripted one, which nobody loses. */
export const playFirstMatch = () => run(commands.createResolvedMatchCommand("ftue", true, 4, 16, true));

/** Against a bot, with everything that the match screen sends while it is played and when it is over. */
export async function playMatch(): Promise<void> {
  const { player } = gameState;
  player.playerStats.gamesStarted++;
  await scoreAchievements(Action.StartMatch);
  const config = readMatchConfig();
  const setup = readBotSetup(DEFAULT_BOT_DIFFICULTY, config);
  const { winner, state } = playBotMatch(runtime.random, config, setup);
  const me = state.players[0]!.playerId;
  for (const [index, { playerId }] of state.turns.entries()) {
    // The match is over by now, so the turns are cut after the one being submitted: for index 4
    // the state holds turns 0 to 4. submitTurn relies on this, for it takes the last turn as the
    // shot just made.
    if (playerId === me) await submitTurn({ ...state, turns: state.turns.slice(0, index + 1) }, me);
  }
  await endMatch(state, me, winner === "player", setup.targetWinRate);
}

async function submitTurn(state: MatchGameState, me: number): Promise<void> {
  await score(featsOfShot(state, me));
  const sunk = state.turns.at(-1)?.shot?.shipSizeDestroyed;
  // A shot that sank nothing has no size here. One that sank a ship of size 3 sends { size3: 1 },
  // and the chest which that may unlock is opened before the turn is ended.
  if (sunk) {
    const result = await run(commands.createIncrementKorvaneStatsCommand({ [`size${sunk}`]: 1 }));
    const chest = turnProgressChestResultOf(result);
    if (chest?.chestUnlocked) await openChest(chest.chestType, chest.chestGrants);
  }
  await scoreAchievements(Action.SubmitTurn);
  await run(commands.createMatchPlayerTurnEndCommand(MATCH));
}

async function endMatch(
  state: MatchGameState,
  me: number,
  didWin: boolean,
  targetWinRate: number | null,
): Promise<void> {
  const record = recordOfMatch(state, me, didWin);
  // The win streak is read before the match command below runs, so the feats are worked out from
  // the streak as it stood until then, though they are scored only at the end.
  const feats = featsOfMatch(record, gameState.player.playerStats.currentWinStreak);
  // Null means that the setup has no win rate to aim for; then nothing is counted for the bot.
  if (targetWinRate !== null) await run(commands.createIncrementBotStatsCommand(targetWinRate, didWin));
  const turns = getTurnsOf(state, me).length;
  const difficulty = services.content.resolveEntityId(DEFAULT_BOT_DIFFICULTY);
  const { playerScore } = computeScoreboard(state, me);
  await run(
    commands.createResolvedMatchCommand(
      MATCH,
      didWin,
      playerScore,
      turns,
      false,
      KnownETs.MatchTuningClassic,
      {
        isBotMatch: true,
        botDifficultyEtid: difficulty,
      },
    ),
  );
  await score(feats);
}
