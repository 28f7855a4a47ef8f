// @vitest-environment happy-dom
import { expect, it, vi } from "vitest";
import { provide } from "../../core/services";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { DUEL_JOURNEY_MATCH_ID } from "../../simulation/duelJourney";
import { gameState } from "../../simulation/gameState";
import { getRemainingOwnShipCells } from "../rules/matchFleets";
import { fireShot } from "../rules/shots";
import { BOT, config, ME, startMatch } from "../rules/testMatch";
import { concedeJourneyMatch, finishMatch } from "./finishMatch";
import { startTestSession } from "./testSession";

const XP = { grantType: GrantType.ResourceGrant, grantSubjectId: KnownETs.Xp, grantAmount: 25 };
/** Never given: the player is in no league. */
const POINTS = { grantType: GrantType.LeagueScoreGrant, grantAmount: 10 };
/**
 * Used twice in the setup: as the key of the template and inside the id that the match holds for
 * its bot.
 */
const DIFFICULTY = 900_001;

/**
 * Builds a session whose match the given side has already won, with a streak of 3 before it. A
 * victory is tuned to pay, a defeat pays nothing. Without a matchId the match has no id to be
 * reported under.
 */
function play(winner: typeof ME | typeof BOT, matchId?: string) {
  const gamesAtEnd: number[] = [];
  // Notes how many games were counted at the moment the match was reported, which lets a test
  // check the order of the two.
  const completeMatch = vi.fn(async () => void gamesAtEnd.push(gameState.player.playerStats.gamesPlayed));
  const game = startTestSession(
    {
      matchId,
      templates: {
        [KnownETs.MatchTuningClassic]: { matchTuning: { winRewards: [XP, POINTS], loseRewards: [] } },
        [DIFFICULTY]: { botDifficulty: {} },
      },
      player: { playerStats: { currentWinStreak: 3 } },
    },
    { match: { completeMatch, allMatches: new Map() } },
  );
  const state = startMatch();
  // The loser's ship cells are listed once, before the first shot, and each is then hit. The
  // winner never misses, which the perfect match and first strike counts rely on.
  for (const cell of getRemainingOwnShipCells(state, winner === ME ? BOT : ME)) {
    fireShot(state, winner, cell, config, 0);
  }
  game.match.state.value = state;
  game.match.botDifficulty = `template_${DIFFICULTY}`;
  return { ...game, completeMatch, gamesAtEnd };
}

it("pays a victory once, and shows what the player really got", async () => {
  const { match, player, completeMatch, gamesAtEnd } = play(ME, "m1");
  const recorded = finishMatch(match, "player");
  // Checked before anything is awaited: the end must be visible at once, with the rewards still
  // pending. The streak shown is the 3 from before this victory, though the stats go on to 4.
  expect(match.end.value).toMatchObject({ winner: "player", playerStreak: 3, rewardsResolved: false });
  // The second call comes while the first is still running, and must neither pay nor count again.
  await Promise.all([recorded, finishMatch(match, "player")]);
  // Arrays are matched with their length, so an entry for the league points would fail the test.
  const rewards = [{ grantSubjectId: KnownETs.Xp, amount: 25 }];
  expect(match.end.value).toMatchObject({ rewards, rewardsResolved: true });
  expect(player.playerStats).toMatchObject({ gamesWon: 1, botGamesWon: 1, currentWinStreak: 4 });
  expect(player.playerStats).toMatchObject({ perfectMatchCount: 1, firstStrikeCount: 1 });
  expect(completeMatch).toHaveBeenCalledExactlyOnceWith("m1", ME, expect.stringContaining('"m1"'));
  // One entry means one report, and its 1 means that the game was counted before the report went
  // out.
  expect(gamesAtEnd).toEqual([1]);
});

it("tells a defeat as such", async () => {
  const { match, player, completeMatch } = play(BOT, "m1");
  await finishMatch(match, "opponent");
  expect(match.end.value).toMatchObject({ playerStreak: 3, rewards: [], rewardsResolved: true });
  // The lost streak of 3 moves to prevWinStreak, while the end screen above still gets it as
  // playerStreak.
  expect(player.playerStats).toMatchObject({ gamesLost: 1, currentWinStreak: 0, prevWinStreak: 3 });
  // A defeat is reported with -1 in the place where a victory has the player's id.
  expect(completeMatch).toHaveBeenCalledWith("m1", -1, expect.anything());
});

it.each([
  ["the player gives up while the bot wins", [finishMatch, concedeJourneyMatch]],
  ["the bot wins while the player gives up", [concedeJourneyMatch, finishMatch]],
  ["the player gives up twice", [concedeJourneyMatch, concedeJourneyMatch]],
])("a match of the duel journey costs one life when %s", async (_, ends) => {
  const { match } = play(BOT, DUEL_JOURNEY_MATCH_ID);
  const handleMatchComplete = vi.fn(async () => {});
  provide("duelJourney", { handleMatchComplete } as never);
  // Both ends start in the listed order without waiting for each other, so the second meets a
  // match that is already ending.
  await Promise.all(ends.map((end) => end(match, "opponent")));
  expect(handleMatchComplete).toHaveBeenCalledExactlyOnceWith(false, false);
});

// Even a won match with tuned rewards pays and counts nothing without an id, yet rewardsResolved
// must become true.
it("lets the player go on from a match that is known nowhere", async () => {
  const { match, player } = play(ME);
  await finishMatch(match, "player");
  expect(match.end.value).toMatchObject({ rewards: [], rewardsResolved: true });
  expect(player.playerStats.gamesPlayed).toBe(0);
});
