/*
 * Ends a match once, by a result or by a concession, and tells everybody who keeps count.
 * `finishMatch` publishes the winner and both streaks on the session's `end` signal, has
 * `resolveMatch` do the counting, and publishes again when the rewards are known. `end` and
 * `isConceded` shut each other out: whichever is set first turns the other away. Commands go
 * through `send`, which swallows a rejection, so a failed command means no rewards and the match
 * still ends.
 */
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { getMatchProperties } from "../../live/matches/matchProperties";
import { runtime } from "../../platform/runtime";
import { AchievementScoreActionType as Action, type PlayerCommand } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import {
  createIncrementBotStatsCommand,
  createIncrementKorvaneStatsCommand,
  createResolvedMatchCommand,
} from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { changeAsOne } from "../../simulation/playerChanges";
import { scoreAchievements } from "../../simulation/progression/scoreAchievements";
import { featsOfMatch, type MatchRecord, recordOfMatch } from "../feats";
import { getRemainingOwnShipCells } from "../rules/matchFleets";
import { type MatchGameState, serializeMatchGameState } from "../rules/matchState";
import { getBotWinStreak, updateBotStreakAfterMatch } from "../rules/opponents";
import { computeScoreboard } from "../rules/scoreboard";
import { getTurnsOf } from "../rules/shots";
import { readBotTargetWinRate } from "../tuning";
import type { MatchEnd, MatchSession, Side } from "./matchSession";

const ignore = () => undefined;

/** Everybody who counts matches hears of the end of this one, and the player gets their rewards. */
export async function finishMatch(match: MatchSession, winner: Side): Promise<void> {
  const state = match.state.peek();
  // Checked before anything is awaited, so a second call during the wait finds `end` set and
  // returns.
  if (match.end.peek() || match.isConceded || !state) return;
  // The streaks are read before `resolveMatch` runs, because it updates the bot's streak with this
  // very match.
  const end: MatchEnd = {
    winner,
    playerStreak: gameState.player.playerStats.currentWinStreak,
    opponentStreak: getBotWinStreak(match.opponent.playerId),
    rewards: [],
    rewardsResolved: false,
  };
  match.end.value = end;
  const rewards = await resolveMatch(match, state, end);
  // A new object, since a signal tells its listeners only when it gets a different value.
  match.end.value = { ...end, rewards, rewardsResolved: true };
}

/** Whoever leaves a match of the duel journey has lost it. False when it was over already. */
export async function concedeJourneyMatch(match: MatchSession): Promise<boolean> {
  if (match.end.peek() || match.isConceded) return false;
  // Set before the wait, so a result that arrives meanwhile no longer counts.
  match.isConceded = true;
  await services.duelJourney.handleMatchComplete(false, false).catch(ignore);
  return true;
}

/** A match that exists nowhere else brings nothing. */
async function resolveMatch(
  match: MatchSession,
  state: MatchGameState,
  { winner, playerStreak }: MatchEnd,
): Promise<MatchEnd["rewards"]> {
  const { matchId, storedMatchId, isDuelJourney, myId, opponent, botDifficulty } = match;
  const didWin = winner === "player";
  const { playerScore } = computeScoreboard(state, myId);
  const turns = getTurnsOf(state, myId).length;
  // A scripted match asks for its rewards and returns here, before streaks, backend, play time and
  // feats.
  if (match.isFtueMatch) {
    const options = { isBotMatch: true };
    return rewardsOf(createResolvedMatchCommand("ftue", didWin, playerScore, turns, true, 0, options));
  }
  if (!matchId) return [];

  // Not awaited: the rewards don't wait for the journey.
  if (isDuelJourney) finishJourneyMatch(didWin);
  const targetWinRate = botDifficulty ? readBotTargetWinRate(botDifficulty) : null;
  if (targetWinRate !== null) send(createIncrementBotStatsCommand(targetWinRate, didWin));
  // The streak is the opponent's, so the result is turned round: a win of the player is passed as
  // false.
  if (opponent.playerId) updateBotStreakAfterMatch(opponent.playerId, !didWin);

  // A difficulty that can't be resolved becomes 0, and the match then counts as one against
  // `opponent.playerId`. For a known bot that id is sent as 0.
  const botDifficultyEtid = services.content.resolveEntityId(botDifficulty) ?? 0;
  const isBotMatch = botDifficultyEtid > 0;
  const tuning = isDuelJourney ? KnownETs.MatchTuningDuelJourney : KnownETs.MatchTuningClassic;
  // The command is enqueued now, but its result is awaited only by the caller, so the counting
  // below goes on at once.
  const rewards = rewardsOf(
    createResolvedMatchCommand(matchId, didWin, playerScore, turns, false, tuning, {
      isBotMatch,
      opponentPlayerId: isBotMatch ? 0 : opponent.playerId,
      botDifficultyEtid,
    }),
  );
  if (storedMatchId) {
    // With `myId` 7 a win sends 7; a loss sends -1, and so does a win without a known id.
    services.match
      .completeMatch(storedMatchId, didWin && myId ? myId : -1, serializeMatchGameState(state))
      .catch(ignore);
  }
  changeAsOne(() => {
    // Counted from this opening of the match, in whole seconds: 90,500 ms add 90.
    gameState.player.playerStats.secondsPlayed += Math.floor((runtime.monotonic() - match.openedAt) / 1000);
  });
  const record = recordOfMatch(state, myId, didWin);
  countSpecialMatch(match, state, record);
  for (const feat of featsOfMatch(record, playerStreak)) scoreAchievements(...feat).catch(ignore);
  return rewards;
}

const send = (command: PlayerCommand) => services.simulation.enqueue(command).catch(ignore);

/**
 * Takes the first granted event of the result and keeps the rewards that were applied. A failed
 * command or a missing event gives an empty list.
 */
async function rewardsOf(command: PlayerCommand): Promise<MatchEnd["rewards"]> {
  const result = await send(command);
  const granted = result?.modelEvents
    .map(({ ModelEventType: event }) => event)
    .find((event) => event.case === "matchRewardsGranted");
  return granted?.value.rewards.filter(({ wasApplied }) => wasApplied) ?? [];
}

async function finishJourneyMatch(didWin: boolean): Promise<void> {
  const { duelJourney } = services;
  // Awaited because the question below, whether the journey is complete, has to be asked after
  // this match has been handled.
  await duelJourney.handleMatchComplete(didWin, false).catch(ignore);
  if (!didWin) return;
  scoreAchievements(Action.DuelJourneyMatchWin).catch(ignore);
  if (duelJourney.isCurDuelJourneyComplete()) {
    scoreAchievements(Action.DuelJourneyBossDefeated).catch(ignore);
  }
}

/**
 * Analytics gets one event for each feature of the match, the simulation a single command with a 0
 * or 1 for each of the three.
 */
function countSpecialMatch(
  { matchId, myId }: MatchSession,
  state: MatchGameState,
  record: MatchRecord,
): void {
  const { firstStrike, perfectMatch, pyrrhicVictory } = record;
  const match = getMatchProperties(matchId);
  if (firstStrike) Stats.Count(StatsAction.first_strike, match);
  if (perfectMatch) {
    Stats.Count(StatsAction.perfect_match, {
      ...match,
      [StatsProp.turns_to_win]: getTurnsOf(state, myId).length,
    });
  }
  if (pyrrhicVictory) {
    Stats.Count(StatsAction.pyrrhic_victory, {
      ...match,
      [StatsProp.surviving_ship_cells]: getRemainingOwnShipCells(state, myId).length,
    });
  }
  if (!firstStrike && !perfectMatch && !pyrrhicVictory) return;
  send(
    createIncrementKorvaneStatsCommand({
      firstStrike: Number(firstStrike),
      perfectMatch: Number(perfectMatch),
      pyrrhicVictory: Number(pyrrhicVictory),
    }),
  );
}
