/*
 * Books a finished match: it updates the player's statistics, drops the saved turn, reports
 * milestones and then applies the rewards of the match tuning. The statistics share one object and
 * are updated in a fixed order, because the average relies on the new number of games. The rewards
 * go back as a model event that tells for each grant what amount to show and whether it was
 * applied.
 */
import { Log } from "../../core/log";
import { isProvided, services } from "../../core/services";
import {
  type Grant,
  GrantType,
  type PlayerStatistics,
  type ResolvedMatchCommand,
} from "../../schema/generated/game_pb";
import { type CommandHandler, refuse } from "../commandHandler";
import { applyGrant } from "../grants";
import { reportMatchMilestones } from "../milestones";

/** A match is over: it goes into the statistics, and its rewards to the player. */
export const resolvedMatch: CommandHandler<"resolvedMatch"> = (match, { player, currentTime }) => {
  const { playerPerformance, isFtue, matchId, matchTuningEtid } = match;
  // Refused before anything is counted, so a match without a performance leaves no trace in the
  // statistics.
  if (!playerPerformance) return refuse("ResolvedMatch player_performance missing");
  const { didWin, totalPointsWon } = playerPerformance;
  const stats = player.playerStats;
  // Has to run before countPoints and the milestones, which both expect gamesPlayed to include
  // this match.
  countResult(stats, didWin);
  countOpponent(stats, match, didWin);
  countPoints(stats, totalPointsWon);
  if (isFtue) player.proto.ftueMatchesPlayed++;
  // The match is over, so there is no turn left to come back to.
  delete player.proto.playerTurnStates[matchId];
  reportMatchMilestones(stats.gamesPlayed);

  const rewards = rewardsOf(matchTuningEtid, didWin).map((grant) => ({
    grantType: grant.grantType,
    grantSubjectId: grant.grantSubjectId,
    amount: shownAmount(grant),
    wasApplied: applyGrant(player, grant, currentTime, "League"),
  }));
  Log.Info(
    `[resolvedMatchHandler] Processed ${rewards.length} match rewards (tuning=${matchTuningEtid}, win=${didWin})`,
  );
  return { modelEvents: [{ ModelEventType: { case: "matchRewardsGranted", value: { rewards } } }] };
};

/** Whoever didn't win has lost: no match ends in a draw. */
function countResult(stats: PlayerStatistics, didWin: boolean): void {
  stats.gamesPlayed++;
  if (didWin) {
    stats.gamesWon++;
    stats.currentWinStreak++;
    // Compared after the increment, so that the current win counts towards the record.
    stats.highestWinStreak = Math.max(stats.highestWinStreak, stats.currentWinStreak);
  } else {
    stats.gamesLost++;
    // Losing after 3 wins stores 3 here. A second loss in a row overwrites it with 0.
    stats.prevWinStreak = stats.currentWinStreak;
    stats.currentWinStreak = 0;
  }
}

function countOpponent(
  stats: PlayerStatistics,
  { isBotMatch, opponentPlayerId }: ResolvedMatchCommand,
  didWin: boolean,
): void {
  if (isBotMatch) {
    stats.botGamesPlayed++;
    if (didWin) stats.botGamesWon++;
  } else if (opponentPlayerId !== 0n) {
    // Results are kept per opponent, under the id as text. An opponent id of 0 is left out, though
    // the match still counts in the totals.
    const results = didWin ? stats.opponentWins : stats.opponentLosses;
    const opponent = String(opponentPlayerId);
    results[opponent] = (results[opponent] ?? 0) + 1;
  }
}

function countPoints(stats: PlayerStatistics, points: number): void {
  const { gamesPlayed, averageScore } = stats;
  stats.highestScore = Math.max(stats.highestScore, points);
  // Rebuilds the old total from the average. With an average of 10 over 2 games, 15 points give
  // (10 * 2 + 15) / 3 = 11.67, stored as 11. In the first match the old average has weight 0, and
  // gamesPlayed is already 1, so nothing is divided by zero.
  stats.averageScore = Math.trunc((averageScore * (gamesPlayed - 1) + points) / gamesPlayed);
}

function rewardsOf(matchTuningEtid: number, didWin: boolean): Grant[] {
  // An etid of 0 gives no rewards without a warning, while an unknown one gives none and is
  // logged.
  if (matchTuningEtid === 0) return [];
  const tuning = services.content.getTemplateById(matchTuningEtid)?.components.matchTuning;
  if (!tuning) Log.Warn(`[resolvedMatchHandler] Match tuning not found for etid=${matchTuningEtid}`);
  return (didWin ? tuning?.winRewards : tuning?.loseRewards) ?? [];
}

/** The league itself knows how many points an action is worth. */
function shownAmount({ grantType, grantSubject, grantAmount }: Grant): number {
  // This affects just the amount in the event; applyGrant receives the grant unchanged. Without a
  // league service the grant's own amount is shown.
  return grantType === GrantType.LeagueScoreGrant && grantSubject && isProvided("league")
    ? services.league.calculatePoints(grantSubject, 1)
    : grantAmount;
}
