/*
 * Plays league seasons against a simulated backend whose clock and network the tests control, then
 * checks the standings, the rewards and the wallet. Most cases lose, delay or alter an answer at a
 * chosen moment and expect points and payments to count once all the same. Entering the world
 * again stands for a new start of the game. The last tests check the zones and the parsing of the
 * rules without playing a season.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { provide, services, withdraw } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { goodNetwork, LiveWorld, oneWayNetwork } from "../testLiveWorld";
import { getLeagueZone, type LeagueTier, parseLeagueConfiguration } from "./leagueRecords";

const world = new LiveWorld();
const milestones: string[] = [];
beforeAll(() => world.start());
afterAll(() => world.close());
beforeEach(async () => {
  // Tests swap the network and may leave it so, hence each one starts with a working one.
  world.network = goodNetwork;
  world.backend.time = Date.parse("2026-01-05T09:00:00Z"); // a Monday
  milestones.length = 0;
  provide("adjust", { trackEventOnce: (event: string) => milestones.push(event) } as never);
  for (const name of ["requirements", "random", "collectionLevel"] as const) provide(name, {} as never);
  await world.newPlayer();
});
afterEach(() => {
  withdraw("adjust", "collectionLevel");
});

const gems = () => gameState.player.getWalletBalance(KnownETs.PremiumCurrency);

/**
 * Leaves season 106 ended and its reward unclaimed, with the game started anew.
 */
async function winSeason(): Promise<void> {
  await services.league.register();
  await services.league.incrementScore(500);
  world.backend.passDays(7);
  await world.enter();
}

test("a season runs, ends, promotes and pays", async () => {
  const { league } = services;
  // Seasons count from 1, so 106 means that 105 have ended.
  expect([league.enabled, league.isRegistered, league.currentSeason]).toEqual([true, false, 106]);
  expect(await league.register()).toBe(true);
  expect([league.currentLeague, league.leaguePoints, league.needsSeasonTransition]).toEqual([
    "Beginner1",
    0,
    false,
  ]);

  world.backend.passDays(5);
  await league.refreshLeaderboard();
  const { members, myRank } = league.leaderboard!;
  expect(members).toHaveLength(20);
  expect(members.every(({ screenName }) => screenName && !screenName.includes("#"))).toBe(true);
  const leader = members[0]!;
  // The player must not lead yet, or the rank of 0 below would prove nothing.
  expect(myRank).toBeGreaterThan(0);
  // The player starts from 0 points, so this puts them exactly one won match, 10 points, ahead of
  // the leader. The new ranks come from the manager's own sorting, before any refresh.
  expect(await league.incrementScore(leader.score + league.calculatePoints("WinMatch"))).toBe(true);
  expect(league.leaderboard!.myRank).toBe(0);
  expect(league.leaderboard!.members[0]).toMatchObject({ playerId: world.guest.id, rank: 0 });
  expect(league.leaderboard!.members[1]).toEqual({ ...leader, rank: 1 });
  expect(league.leaguePoints).toBe(leader.score + 10);
  await league.refreshLeaderboard();
  expect(league.leaderboard!.myRank).toBe(0);

  world.backend.passDays(1);
  // Six days after Monday 09:00 it is Sunday 09:00, which leaves 15 hours until midnight.
  expect(league.timeTillNextSeason).toBe(15 * 3600);
  await league.incrementScore(500);
  world.backend.passDays(1);
  // The clock alone shows that the season is over, but its reward is known only once an answer
  // brings it.
  expect([league.needsSeasonTransition, league.getFirstUnclaimedReward()]).toEqual([true, null]);
  await league.refreshLeaderboard();
  expect([league.needsSeasonTransition, league.getFirstUnclaimedReward()?.season]).toEqual([false, 106]);
  await world.enter();
  const reward = services.league.getFirstUnclaimedReward()!;
  expect(reward).toMatchObject({ season: 106, position: 0, didPromote: true, newLeague: "Beginner2" });
  expect(services.league.currentTier?.id).toBe("Beginner2");
  expect(services.league.getExpectedGrants(reward)).toContainEqual({
    grantSubjectId: "e_resource_premium_currency",
    grantAmount: 30,
  });
  expect((await services.league.claimReward(106)).success).toBe(true);
  expect(services.league.getFirstUnclaimedReward()).toBeNull();
  // The settled claim is no longer noted, so this one goes out with a new token and gets no
  // success. The mocked tracker notes each call, so a second report would show in the list below.
  expect((await services.league.claimReward(106)).success).toBe(false);
  expect(milestones).toEqual(["league_beginner2", "top_5_beginner_1"]);
});

test("a claim whose answer got lost pays once, also when the game was closed since", async () => {
  await winSeason();
  world.network = oneWayNetwork;
  await services.league.claimStaleRewardsSilently();
  world.network = goodNetwork;
  await world.enter();
  const { league } = services;
  // The service has paid, but the player has nothing yet. The noted claim keeps the season on
  // offer.
  expect([gems(), league.getFirstUnclaimedReward()?.season]).toEqual([0, 106]);
  // Two claims at once and a third after them must still give 30 gems, not 60 or 90.
  await Promise.all([league.claimStaleRewardsSilently(), league.claimStaleRewardsSilently()]);
  await league.claimStaleRewardsSilently();
  await world.enter();
  expect([gems(), services.league.getFirstUnclaimedReward()]).toEqual([30, null]);
});

test("points that come in after the end of a season tell of its reward", async () => {
  const { league } = services;
  await league.register();
  await league.incrementScore(500);
  world.backend.passDays(7);
  // No refresh follows: the answer to the points themselves carries the player's rewards.
  await league.incrementScore(10);
  expect(league.getFirstUnclaimedReward()?.season).toBe(106);
});

test("a season pays though the service no longer names it when the claim is answered", async () => {
  await winSeason();
  const { league } = services;
  // While the claim is under way, a refresh empties the list of rewards. The claim still pays
  // because the manager looks up the grants before it posts the request.
  world.network = async (action, send) => {
    const answer = await (await send()).json();
    if (action === "League/ClaimRewards") await league.refreshLeaderboard();
    return Response.json({ ...answer, Player: { ...answer.Player, LeagueRewards: [] } });
  };
  const { success, grants } = await league.claimReward(106);
  expect([success, grants.length > 0, gems(), league.rewards]).toEqual([true, true, 30, []]);
});

// The last column is the season still offered after the late answer. A claim made here is
// remembered, while one made elsewhere shows only when the player's own claim is refused.
test.each([
  ["here", () => services.league.claimReward(106), undefined],
  [
    "on another device",
    () => world.guest.social("League/ClaimRewards", { Season: 106, AdToken: "there" }),
    106,
  ],
])("an answer from before a claim %s doesn't offer the season for good", async (_, claim, offered) => {
  await winSeason();
  const { league } = services;
  // The answer is fetched before the claim and delivered after it. The network is reset first, so
  // that the claim doesn't run into this function again.
  world.network = async (_, send) => {
    const answer = await send();
    world.network = goodNetwork;
    await claim();
    return answer;
  };
  await league.refreshLeaderboard();
  expect(league.getFirstUnclaimedReward()?.season).toBe(offered);
  await league.claimReward(106);
  expect(league.getFirstUnclaimedReward()).toBeNull();
});

test("points that were earned on a broken line count once, at the next start", async () => {
  await services.league.register();
  // These 20 points reach the service and only the answer is lost, while the 10 below never
  // arrive. Both are sent again at the next start, and the known token keeps the sum at 30 instead
  // of 50.
  world.network = oneWayNetwork;
  expect(await services.league.incrementScore(20)).toBe(false);
  world.network = () => Promise.reject(new Error("offline"));
  expect(await services.league.incrementScore(10)).toBe(false);
  world.network = goodNetwork;
  world.requests = [];
  await world.enter();
  // Starting the league doesn't wait for the noted points to be sent, so the test has to.
  await vi.waitUntil(() => services.league.leaguePoints === 30);
  const mine = () => services.league.leaderboard?.members.find(({ playerId }) => playerId === world.guest.id);
  await vi.waitFor(() => expect(mine()?.score).toBe(30));
  await world.enter();
  // One request for each noted amount: the second start finds nothing left to send.
  expect(world.requests.filter((request) => request === "League/IncrementScore")).toHaveLength(2);
});

test("what the service has paid and the player didn't get comes with the next try", async () => {
  await winSeason();
  const { league, simulation } = services;
  // A debt that isn't paid leaves the claim noted, though the service has answered it.
  provide("simulation", { payDebt: async () => undefined } as never);
  expect((await league.claimReward(106)).success).toBe(false);
  expect([gems(), league.getFirstUnclaimedReward()?.season]).toEqual([0, 106]);
  provide("simulation", simulation);
  // Both calls succeed, yet the wallet gets the 30 gems once.
  const tries = await Promise.all([league.claimReward(106), league.claimReward(106)]);
  expect(tries.map(({ success }) => success)).toEqual([true, true]);
  expect([gems(), league.getFirstUnclaimedReward()]).toEqual([30, null]);
});

test("an answer with half a profile leaves the player's own as it is", async () => {
  await services.league.register();
  // This profile has only an id, so it isn't valid and the manager doesn't adopt it.
  world.network = async () => Response.json({ Successful: true, ErrorCode: 0, Player: { PlayerId: 5 } });
  await services.league.incrementScore(10);
  expect(services.league.currentLeague).toBe("Beginner1");
  expect(gameState.playerProfile.playerId).toBe(world.guest.id);
});

const tier = (promotionCount: number, stayCount: number, demotionCount: number) =>
  ({
    promotionCount,
    stayCount,
    demotionCount,
    totalSize: promotionCount + stayCount + demotionCount,
  }) as LeagueTier;

// In the second case the size is 2 - 1 + 2 = 3, so demotion would begin at rank 1, but promotion
// still takes ranks 0 and 1. In the third, rank 2 lies past a size of 2 and demotes.
test.each([
  [tier(3, 5, 2), "ppp-----dd"],
  [tier(2, -1, 2), "ppd"],
  [tier(0, 2, 0), "--d"],
  [null, "---"],
])("zones of a tier", (of, zones) => {
  const letters = { promote: "p", stay: "-", demote: "d" };
  expect([...zones].map((_, rank) => letters[getLeagueZone(rank, of)]).join("")).toBe(zones);
});

test("one bad tier or action switches leagues off", () => {
  const rules = {
    RecurSeconds: "604800",
    RecurBaseTime: 1,
    Tiers: [{ Id: "Beginner1", StayCount: 5 }],
    Actions: [{ ScoringName: "WinMatch", ScoringAmount: 10 }],
  };
  expect(parseLeagueConfiguration(rules)).toMatchObject({ recurSeconds: 604800, tiers: [{ totalSize: 5 }] });
  // Each fault replaces one key of the good rules: "Beginner2" has no places, and the last action
  // has no amount.
  for (const fault of [
    { RecurSeconds: "a week" },
    { Tiers: [...rules.Tiers, { Id: "Beginner2" }] },
    { Tiers: [] },
    { Actions: [{ ScoringName: "WinMatch" }] },
  ]) {
    expect(parseLeagueConfiguration({ ...rules, ...fault })).toBeNull();
  }
});
