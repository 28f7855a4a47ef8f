/*
 * Tests the social service from outside: guests of a TestBackend send requests by action name, and
 * the checks read the answers. One backend serves the whole file, so tests take new guests to
 * start from an unknown player. The clock, world.time in milliseconds, is moved by the tests
 * themselves, and a restart in between shows what was really stored. Only the last test skips the
 * requests and calls winsBetween directly.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from "vitest";
import { type Answer, type Guest, TestBackend } from "../testBackend";
import { DAY } from "../world";
import { BOTS, winsBetween } from "./bots";
import { TIERS } from "./leagueRules";

const world = new TestBackend();
// The void keeps the hook from returning a value, since Vitest would run a returned function as
// cleanup.
beforeAll(async () => void (await world.start()));
afterAll(() => world.close());

/**
 * The server looks only at the number of turns, so empty objects will do.
 */
const stateOfTurns = (count: number) => JSON.stringify({ phase: "play", turns: Array(count).fill({}) });

async function winMatch(guest: Guest): Promise<Answer> {
  const found = await guest.social("Match/FindMatch", { RequireNotCanned: true });
  const MatchId = found.NewMatch.UniqueId;
  return guest.social("Match/CompleteMatch", {
    MatchId,
    WinningPlayer: guest.id,
    SerializedGameState: stateOfTurns(12),
  });
}

describe("a new player", () => {
  test("meets a whole world at the first Init, and is known at the second", async () => {
    const guest = await world.newGuest();
    const first = await guest.social("Init", { Level: 3 });
    expect(first).toMatchObject({ Successful: true, ErrorCode: 0, IsNew: true });
    expect(first.CurrentPlayer).toMatchObject({ PlayerId: guest.id, Level: 3, CurrentLeague: "" });
    expect(first.MatchState.MatchParticipant.MatchLimit).toBeGreaterThan(0);
    expect((await guest.social("Init")).IsNew).toBe(false);

    // A list of 301 ids is refused as a whole, even though it repeats a single number.
    expect((await guest.social("ResolveProfiles", { PlayerIds: Array(301).fill(5) })).Successful).toBe(false);
    const { Results } = await guest.social("ResolveProfiles", { PlayerIds: [...first.Bots, guest.id, 5] });
    for (const id of first.Bots) expect(Results[id]).toMatchObject({ PlayerId: id, Country: "BOT" });
    expect(Results[guest.id].ScreenName).toBe(first.CurrentPlayer.ScreenName);
    expect(Results[5]).toBeNull();
  });

  // Spaces around a name don't count: the first has 2 letters left, below the minimum of 3, and
  // the last has exactly 3. The 31 letters in between are one more than allowed.
  test.each([
    ["  Al  ", 9001],
    ["x".repeat(31), 9005],
    ["  Ann  ", 0],
  ])("choosing the name %j gives code %d", async (NewScreenName, ErrorCode) => {
    const guest = await world.newGuest();
    const answer = await guest.social("UpdateScreenName", { NewScreenName, AvatarUrl: "Avatar: 7" });
    expect(answer.ErrorCode).toBe(ErrorCode);
    const { CurrentPlayer } = await guest.social("Init");
    // After a refusal the name must still be the default. The part behind # comes from the
    // player's id and is cut off.
    expect(CurrentPlayer.ScreenName.split("#")[0]).toBe(ErrorCode ? "Player" : "Ann");
  });

  test("never meets a face like their own", async () => {
    const guest = await world.newGuest();
    const facesFor = async (own: number) => {
      await guest.social("UpdateScreenName", { NewScreenName: "Ann", AvatarUrl: `Avatar: ${own}` });
      const { Results } = await guest.social("ResolveProfiles", { PlayerIds: BOTS.map(({ id }) => id) });
      // The match is a list with the first run of digits, which Number turns into that number:
      // "Avatar: 7" becomes 7.
      return Object.values<Answer>(Results).map(({ AvatarUrl }) => Number(/\d+/.exec(AvatarUrl)));
    };
    // Shows that some bot wears face 7 at all; without this the next check could pass for no
    // reason.
    expect(await facesFor(8)).toContain(7);
    expect(await facesFor(7)).not.toContain(7);
  });
});

describe("matches", () => {
  test("keep their state through a restart and are finished once", async () => {
    const guest = await world.newGuest();
    const found = await guest.social("Match/FindMatch", { RequireNotCanned: true });
    const match = found.NewMatch;
    const bot = match.Players[1];
    expect(match).toMatchObject({ Status: "InProgress", ActivePlayer: guest.id, SerializedGameState: "" });
    expect(match.Difficulty).toBe("e_bot_difficulty_default");
    // RequireNotCanned asks for a bot with its own picture, so the URL must not be one of the
    // numbered avatars.
    expect(found.MatchProfiles[bot].AvatarUrl).not.toContain("Avatar:");

    const MatchId = match.UniqueId;
    world.time += 60_000;
    await guest.social("Match/UpdateMatchState", { MatchId, SerializedGameState: stateOfTurns(2) });
    await world.restart();
    const { MatchState } = await guest.social("Match/RefreshMatches");
    expect(MatchState.MatchData[MatchId]).toMatchObject({
      TurnCount: 2,
      LastMoveOn: world.time,
      SerializedGameState: stateOfTurns(2),
    });

    const lost = { MatchId, WinningPlayer: -1, SerializedGameState: stateOfTurns(3) };
    // 5 is neither the player nor 0 or -1. The refusal leaves the match open, so that the next
    // call can finish it as lost.
    expect((await guest.social("Match/CompleteMatch", { ...lost, WinningPlayer: 5 })).Successful).toBe(false);
    const { NewMatch, MyState } = await guest.social("Match/CompleteMatch", lost);
    expect(NewMatch).toMatchObject({ Status: "Complete", WinningPlayers: [bot], TurnCount: 3 });
    expect(NewMatch.SerializedGameState).toBe("");
    expect(MyState.ActiveMatches).toEqual([]);

    // Both calls come too late: nine turns and a win for the guest change neither the count of 3
    // nor the winner.
    await guest.social("Match/UpdateMatchState", { MatchId, SerializedGameState: stateOfTurns(9) });
    const again = await guest.social("Match/CompleteMatch", { ...lost, WinningPlayer: guest.id });
    expect(again.NewMatch).toEqual(NewMatch);
  });

  test("of others are out of reach", async () => {
    const [ann, bob] = [await world.newGuest(), await world.newGuest()];
    const { NewMatch } = await ann.social("Match/FindMatch");
    const body = { MatchId: NewMatch.UniqueId, SerializedGameState: stateOfTurns(1) };
    expect((await bob.social("Match/UpdateMatchState", body)).Successful).toBe(false);
    // Conceding a match one doesn't have is no error, so this answer isn't checked; the owner's
    // view below shows that nothing happened.
    await bob.social("Match/ConcedeMatch", body);
    const { MatchState } = await ann.social("Match/RefreshMatches");
    expect(MatchState.MatchData[NewMatch.UniqueId]).toMatchObject({ Status: "InProgress", TurnCount: 0 });
  });

  test("scheduled for later become real ones", async () => {
    const guest = await world.newGuest();
    const schedule = (SecondDelay: number) =>
      guest.social("Match/ScheduleBotMatch", { SecondDelay, RequireNotCanned: false, RequiredBotId: -1 });
    // Due ten seconds ago. No bot has the id -1, so a free one is picked.
    await schedule(-10);
    const { MyState } = await schedule(3600);
    const [ripe, later] = MyState.ScheduledBotMatches;
    expect([ripe.FiresOn, later.FiresOn]).toEqual([world.time / 1000 - 10, world.time / 1000 + 3600]);

    const activated = await guest.social("Match/ActivateBotMatch", { PendingBotMatchId: ripe.UniqueId });
    expect(activated.NewMatch.Players).toEqual([guest.id, ripe.Opponent]);
    expect(activated.MyState.ScheduledBotMatches).toEqual([later]);
    // The refusal still brings the player's state, from which the game can see that the scheduled
    // match is gone.
    const twice = await guest.social("Match/ActivateBotMatch", { PendingBotMatchId: ripe.UniqueId });
    expect(twice).toMatchObject({ Successful: false, MyState: { ScheduledBotMatches: [later] } });
  });

  test("can be cancelled, conceded, played again and cleared", async () => {
    const guest = await world.newGuest();
    const first = (await guest.social("Match/FindMatch")).NewMatch;
    const second = (await guest.social("Match/FindMatch")).NewMatch;
    await guest.social("Match/ConcedeMatch", { MatchId: first.UniqueId, IsEarlyConcede: true });
    await guest.social("Match/ConcedeMatch", { MatchId: second.UniqueId, IsEarlyConcede: false });
    let matches = (await guest.social("Match/RefreshMatches")).MatchState.MatchData;
    expect(Object.keys(matches)).toEqual([second.UniqueId]);
    expect(matches[second.UniqueId]).toMatchObject({ Conceded: true, WinningPlayers: [second.Players[1]] });

    const rematch = await guest.social("Match/CreateCustomMatch", {
      OpponentPlayerId: second.Players[1],
      RematchId: second.UniqueId,
      Source: "rematch",
    });
    expect(rematch.NewMatch).toMatchObject({ IsRematch: true, Source: "rematch", Players: second.Players });
    await guest.social("Match/ClearRecentMatches");
    matches = (await guest.social("Match/RefreshMatches")).MatchState.MatchData;
    expect(Object.keys(matches)).toEqual([rematch.NewMatch.UniqueId]);
  });
});

describe("weeks of play", () => {
  const MONDAY = Date.parse("2026-01-05T00:00:00Z");
  // Tests share the clock, so it is set back to the same Monday each time.
  beforeEach(() => {
    world.time = MONDAY;
  });

  test("no two players of a league have the same face", async () => {
    const guest = await world.newGuest();
    await guest.social("UpdateScreenName", { NewScreenName: "Ann", AvatarUrl: "Avatar: 7" });
    await guest.social("League/Register");
    // Each round checks one tier and then moves up, so the guest passes through the whole ladder;
    // after the last round the step has no effect.
    for (const _tier of TIERS) {
      const { Leaderboard } = await guest.social("League/Refresh");
      const PlayerIds = Leaderboard.Scores.map(({ PlayerId }: Answer) => PlayerId);
      const { Results } = await guest.social("ResolveProfiles", { PlayerIds });
      const faces = Object.values<Answer>(Results).map(({ AvatarUrl }) => Number(/\d+/.exec(AvatarUrl)));
      // A set drops repeats, so equal sizes mean that all faces differ, the guest's included.
      expect(new Set(faces).size).toBe(PlayerIds.length);
      await guest.social("League/AdminAction", { AdminActionType: "AddLeagueTier" });
    }
  });

  test("seasons rank, promote, pay once and begin anew", async () => {
    const guest = await world.newGuest();
    const score = (Amount: number, AdToken: string = crypto.randomUUID()) =>
      guest.social("League/IncrementScore", { Amount, AdToken });
    await guest.social("Init");
    const { Player } = await guest.social("League/Register");
    expect(Player).toMatchObject({ CurrentLeague: "Beginner1", LeaguePoints: 0, LeagueSeason: 106 });

    await score(150, "token");
    // The repeated token isn't counted, so 150 stays 150; the next score has a fresh token and
    // brings 300.
    expect((await score(150, "token")).Player.LeaguePoints).toBe(150);
    await score(150);
    world.passDays(3);
    const { Leaderboard } = await guest.social("League/Refresh", { AdToken: "" });
    expect(Leaderboard.Scores).toHaveLength(20);
    expect(Leaderboard.Scores[0]).toEqual({ PlayerId: guest.id, Score: 300 });
    expect(Leaderboard.Scores[1].Score).toBeGreaterThan(0);

    // Three days and four make a full week, so the season is over and the next Init settles it.
    world.passDays(4);
    await world.restart();
    const { CurrentPlayer, League } = await guest.social("Init");
    expect(CurrentPlayer).toMatchObject({ CurrentLeague: "Beginner2", LeaguePoints: 0, LeagueSeason: 107 });
    const [result] = CurrentPlayer.LeagueRewards;
    expect(result).toMatchObject({ Season: 106, Position: 0, DidPromote: true, Claimed: false });

    const claim = (Season: number, AdToken: string = crypto.randomUUID()) =>
      guest.social("League/ClaimRewards", { Season, AdToken });
    const { Grants } = League.Tiers[0].Rewards.Tiers[0].Rewards;
    // Paid by the tier in which the season was played, Beginner1, not by the one reached.
    expect((await claim(106, "claim")).Grants).toEqual(Grants);
    // Each 0.1 is rounded to no points but leaves its token behind. The claim can still be
    // repeated, because claim tokens are kept apart from score tokens, and a score token doesn't
    // pass for one.
    for (let match = 0; match < 30; match++) await score(0.1, `match ${match}`);
    expect((await claim(106, "claim")).Grants).toEqual(Grants);
    expect((await claim(106)).Successful).toBe(false);
    expect((await claim(106, "match 29")).Successful).toBe(false);
    expect((await claim(107)).Successful).toBe(false);

    // Three weeks away cost one place in the ladder, not three.
    world.passDays(21);
    const back = (await guest.social("Init")).CurrentPlayer;
    expect(back).toMatchObject({ CurrentLeague: "Beginner1", LeagueSeason: 110 });
    expect(back.LeagueRewards).toHaveLength(2);
    // With no points the guest ends last, at position 19 counted from 0, and drops from Beginner2.
    // Seasons 108 and 109 left no result, hence two in all.
    expect(back.LeagueRewards[1]).toMatchObject({ Season: 107, Position: 19, DidDemote: true });
  });

  test("a tournament counts the wins of who joined it, and pays once it is over", async () => {
    const guest = await world.newGuest();
    const EventId = 20_105;
    const claim = () => guest.social("Event/ClaimRewards", { EventId });
    await guest.social("Init");
    // Won before joining, so it must not show in the score of 70 below.
    await winMatch(guest);
    expect((await guest.social("Event/GlobalRegister")).UpdatedState.Registered).toBe(true);
    await guest.social("Event/EventRegister", { EventId });
    // Each match is finished before the next is found, so the limit on active ones isn't reached.
    for (let i = 0; i < 70; i++) await winMatch(guest);

    world.passDays(6);
    expect((await claim()).Successful).toBe(false);
    const { UpdatedLeaderboard } = await guest.social("Event/RefreshEventLeaderboard", { EventId });
    expect(UpdatedLeaderboard.Scores).toHaveLength(30);
    expect(UpdatedLeaderboard.Scores[0]).toEqual({ PlayerId: guest.id, Score: 70 });

    // The prize waits, however long they are away.
    world.passDays(22);
    await winMatch(guest);
    const { EventInit, MatchState } = await guest.social("Init");
    const ended = EventInit.Catalog.ActiveEvents.find((event: Answer) => event.UniqueId === EventId);
    const claimed = await claim();
    expect(claimed).toMatchObject({ Successful: true, Rank: 0, FullConfiguration: ended });
    expect(claimed.PrizeTier).toEqual(ended.Configuration.RewardStructure.Tiers[0]);
    expect((await claim()).Successful).toBe(false);

    // However much is played, only the latest finished matches are kept.
    expect(Object.keys(MatchState.MatchData)).toHaveLength(20);
  });

  test("a journey runs from Monday to Saturday and stays in sight until the next", async () => {
    const guest = await world.newGuest();
    const journeys = async (day: string) => {
      world.time = Date.parse(`${day}T12:00:00Z`);
      const { Catalog } = (await guest.social("Init")).EventInit;
      // The end is tested first, because an ended event has also started. Times of events are in
      // seconds, the clock in milliseconds.
      return Catalog.ActiveEvents.filter((event: Answer) => event.Configuration.Scope.Journey).map(
        (event: Answer) => [
          event.UniqueId,
          event.EndsOn * 1000 <= world.time
            ? "ended"
            : event.StartsOn * 1000 <= world.time
              ? "running"
              : "next",
        ],
      );
    };
    // On Monday the previous journey still shows next to the new one and the one to come; by
    // Sunday the running one has ended and the older one is gone.
    expect(await journeys("2026-03-02")).toEqual([
      [10_112, "ended"],
      [10_113, "running"],
      [10_114, "next"],
    ]);
    expect(await journeys("2026-03-08")).toEqual([
      [10_113, "ended"],
      [10_114, "next"],
    ]);
  });

  test("bots win about their usual number of matches, day by day", () => {
    const monday = MONDAY / 1000;
    // Cumulative: each entry counts the wins of all bots from Monday up to the end of that day.
    const byDay = [1, 2, 3, 4, 5, 6, 7].map((day) =>
      BOTS.reduce((sum, bot) => sum + winsBetween(bot, monday, monday + day * DAY), 0),
    );
    const usual = BOTS.reduce((sum, bot) => sum + bot.wins, 0);
    byDay.forEach((wins, index) => {
      // Compares the share of a week's wins with the share of the week gone by. After three days 3
      // / 7 is about 0.43, so 0.28 to 0.58 passes. The sum over all bots is tested, not each bot.
      expect(Math.abs(wins / usual - (index + 1) / 7)).toBeLessThan(0.15);
    });
  });
});
