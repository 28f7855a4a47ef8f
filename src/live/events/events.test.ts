/*
 * Plays events through a LiveWorld with a backend, a network and a clock that the tests control,
 * then feeds the parsers records by hand. The world is shared, but a new player, a working network
 * and the same Monday morning are set before each test. The usual path is to join, score, move the
 * clock past the end with passDays and claim. Ranks are counted from 0, so 0 is the winner. After
 * world.enter() the manager is looked up through services again.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import type { Json } from "../../core/records";
import { provide, services } from "../../core/services";
import { DAY_MS, HOUR_MS } from "../../core/timeUnits";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { goodNetwork, LiveWorld, oneWayNetwork } from "../testLiveWorld";
import { parseEventInstance, parseEventLeaderboard, parseEventScope } from "./eventRecords";
import { getRewardForPosition, parseEventRewardTier } from "./rewardTiers";

const world = new LiveWorld();
/**
 * Filled in place of the log, so that the last test can count how many rewards were refused.
 */
let warnings: string[];
beforeAll(() => world.start());
afterAll(() => world.close());
// The network and clock are put back before the player is made, because tests move time on by
// weeks and one that fails midway may leave the network losing answers.
beforeEach(async () => {
  warnings = [];
  vi.spyOn(Log, "Warn").mockImplementation((text) => void warnings.push(text));
  world.network = goodNetwork;
  world.backend.time = Date.parse("2026-01-05T09:00:00Z"); // a Monday
  provide("collectionLevel", {} as never);
  await world.newPlayer();
});
afterEach(() => vi.restoreAllMocks());

/**
 * Asks the manager anew at each call, so it finds the tournament that runs at the current time of
 * the backend.
 */
const findTournament = () =>
  services.events.getActiveEvents().find(({ configuration }) => !configuration.scope.isJourney)!;

/**
 * One match after another: each is completed under the id that findMatch gave it before the next
 * is sought.
 */
async function winMatches(count: number) {
  for (let i = 0; i < count; i++) {
    const { newMatch } = (await services.match.findMatch({ isBotMatch: true }))!;
    await services.match.completeMatch(newMatch!.uniqueId, world.guest.id, '{"turns":[]}');
  }
}

test("a tournament is joined, scored and claimed", async () => {
  const { events } = services;
  // The entries are evaluated from left to right, so hasRegistered is read before globalRegister
  // changes it.
  expect([events.enabled, events.hasRegistered, await events.globalRegister()]).toEqual([true, false, true]);
  const event = findTournament();
  const { uniqueId } = event;
  expect(events.isRegisteredForEvent(uniqueId)).toBe(false);
  expect(await events.registerForEvent(uniqueId)).toBe(true);
  await winMatches(2);
  // An increment of 0 is refused and leaves the score alone.
  expect(await events.incrementScore(uniqueId, "WinMatch", 0)).toBe(false);
  expect(await events.incrementScore(uniqueId, "WinMatch", 200)).toBe(true);
  // The two matches won count 1 each, and the increment adds 200: 202.
  expect(events.getEventState(uniqueId)?.scores).toEqual({ WinMatch: 202 });
  await events.refreshLeaderboard(uniqueId);
  expect(events.getLeaderboard(uniqueId)).toMatchObject({ eventId: uniqueId, myRank: 0 });
  expect(events.getLeaderboard(uniqueId)!.members.every(({ screenName }) => screenName !== "")).toBe(true);
  // The player leads, but there is nothing to claim while the event still runs.
  expect((await events.claimEventReward(uniqueId)).success).toBe(false);

  world.backend.passDays(7);
  // Compares by identity: the ended event is the same object that was active before, not one read
  // afresh.
  expect(events.getEndedEvents()).toContain(event);
  await world.enter();
  const claim = await services.events.claimEventReward(uniqueId);
  expect(claim).toMatchObject({ success: true, rank: 0, eventInfo: { uniqueId } });
  expect(claim.grants).toMatchObject([
    { grantType: GrantType.ResourceGrant, grantSubjectId: KnownETs.PremiumCurrency, grantAmount: 100 },
  ]);
  // The prize has been paid, so a second claim fails.
  expect((await services.events.claimEventReward(uniqueId)).success).toBe(false);
});

test.each([
  ["at the next try", false, 7],
  ["after the next start", true, 7],
  ["after weeks away", true, 28],
])("a prize whose answer got lost comes %s, and once", async (_, isRestarted, days) => {
  const event = findTournament();
  const { uniqueId } = event;
  // Gives undefined when the claim brings no prize, which lets one value stand for both outcomes
  // below.
  const claim = async () => (await services.events.claimEventReward(uniqueId)).rewardTier?.chestType;
  const isWaiting = () => services.events.hasUnclaimedPrize(event);
  await services.events.registerForEvent(uniqueId);
  await services.events.incrementScore(uniqueId, "WinMatch", 1000);
  world.backend.passDays(days);
  await world.enter();
  // The claim reaches the backend but its answer doesn't come back. The player has seen nothing
  // yet, so the prize must still be waiting.
  world.network = oneWayNetwork;
  expect(await claim()).toBeUndefined();
  world.network = goodNetwork;
  if (isRestarted) await world.enter();
  expect(isWaiting()).toBe(true);
  // Order matters, as each entry is awaited before the next: the first claim brings the chest,
  // then nothing waits, and another claim brings nothing.
  expect([await claim(), isWaiting(), await claim()]).toEqual(["gold", false, undefined]);
});

test.each([
  ["the first time", goodNetwork],
  ["when the answer got lost", oneWayNetwork],
])("a prize that was won in the last hour is that of the final place, %s", async (_, network) => {
  const { events } = services;
  const event = findTournament();
  await events.registerForEvent(event.uniqueId);
  // Loads standings in which the player is still last, at 29. The score added below makes these
  // out of date, and the claim must not rest on them.
  await events.refreshLeaderboard(event.uniqueId);
  expect(events.getLeaderboard(event.uniqueId)?.myRank).toBe(29);
  await events.incrementScore(event.uniqueId, "WinMatch", 1000);
  world.backend.passDays(7);
  // True although the standings loaded earlier say 29, a place that wins nothing.
  expect(events.hasUnclaimedPrize(event)).toBe(true);
  world.network = network;
  const first = await events.claimEventReward(event.uniqueId);
  world.network = goodNetwork;
  const second = await events.claimEventReward(event.uniqueId);
  // Depending on the network, the chest comes with the first claim or the second. Filtering out
  // the empty one shows that it came exactly once.
  expect([first, second].map(({ rewardTier }) => rewardTier?.chestType).filter(Boolean)).toEqual(["gold"]);
});

test("who claims a prize again while the answer is on its way opens it once", async () => {
  const { events } = services;
  const { uniqueId } = findTournament();
  await events.registerForEvent(uniqueId);
  await events.incrementScore(uniqueId, "WinMatch", 1000);
  world.backend.passDays(7);
  // Both calls start before either has an answer. The first gets the grant and the second an empty
  // list, so a double tap can't pay twice.
  const claims = await Promise.all([events.claimEventReward(uniqueId), events.claimEventReward(uniqueId)]);
  expect(claims.map(({ grants }) => grants.length)).toEqual([1, 0]);
});

test("who comes in last has nothing to claim", async () => {
  const { events } = services;
  const event = findTournament();
  await events.registerForEvent(event.uniqueId);
  // Without a single point the player stays at 29. Entering after the end brings the standings
  // that settle this.
  world.backend.passDays(7);
  await world.enter();
  expect(services.events.getLeaderboard(event.uniqueId)?.myRank).toBe(29);
  expect(services.events.hasUnclaimedPrize(event)).toBe(false);
});

test("events begin and end by the game's clock", () => {
  const { events } = services;
  const journey = events.getActiveEvents().find(({ configuration }) => configuration.scope.isJourney)!;
  expect(journey.configuration.scope.djConfig?.levels).toHaveLength(2);
  // From Monday 09:00 UTC, 5 days and 15 hours lead to midnight at the start of Sunday.
  expect(journey.timeRemainingMs).toBe(5 * DAY_MS + 15 * HOUR_MS);
  // Now it is Sunday 09:00, nine hours past that end. The next journey starts at midnight, 15
  // hours on.
  world.backend.passDays(6);
  expect([journey.hasEnded, journey.timeRemainingMs]).toEqual([true, 0]);
  const next = events.getUpcomingEvents().find(({ configuration }) => configuration.scope.isJourney)!;
  expect(next.timeRemainingMs).toBe(15 * HOUR_MS);

  events.injectTestEvent();
  // Injecting the event again replaces it under its id instead of adding a second.
  events.injectTestEvent();
  expect(events.getActiveEvents().filter(({ uniqueId }) => uniqueId === 99_999)).toHaveLength(1);
});

test.each<[Json, string]>([
  [{ League: {}, Solo: {} }, "Solo"],
  [{ Solo: { Ruleset: "DuelsJourneyDraft" } }, "Draft"],
  [{ League: { Type: "teameventtotal" } }, "TeamEventTotal"],
  [{ League: { Type: "Unheard" } }, "League"],
  [{ Global: {} }, "Global"],
  [{ Journey: { GenerationConfig: "{" } }, "Journey"],
  [{ RewardPass: {} }, "RewardPass"],
  [{}, "League"],
])("the scope %j makes an event of type %s", (scope, eventType) => {
  // Even the journey has a null djConfig, since its GenerationConfig is broken text; its type
  // survives.
  expect(parseEventScope(scope)).toMatchObject({ eventType, djConfig: null });
});

test("an event's settings may come as text, and without a score to rank by there is no event", () => {
  // Scope is text inside text: it is encoded once here and again with the settings around it.
  const settings = { Scoring: { PrimaryScoreName: "WinMatch" }, Scope: '{"Solo":{}}' };
  const event = parseEventInstance({ UniqueId: 42, Configuration: JSON.stringify(settings) })!;
  expect(event.scoreboardName).toBe("42-WinMatch-Score");
  expect(event.configuration.scope.isHighScore).toBe(true);
  expect(parseEventInstance({ UniqueId: 42, Configuration: { Scoring: {} } })).toBeNull();
  // Unreadable settings keep the event with defaults, whereas the readable ones above, which lack
  // a score name, lose it.
  expect(parseEventInstance({ UniqueId: 42, Configuration: "{" })?.configuration.scope.eventType).toBe(
    "League",
  );
  expect(parseEventInstance({})).toBeNull();
});

test("members that can't be read leave gaps in the ranks", () => {
  // The "?" is dropped but still takes up index 1, so player 7 is ranked 2. The score "4" is text
  // and is read as a number.
  const Members = [{ PlayerId: 5, Score: 10 }, "?", { PlayerId: 7, Score: "4" }];
  const { members, myRank, eventId } = parseEventLeaderboard({ Members, MyPosition: 9 }, 7);
  expect(members.map(({ playerId, rank, score }) => [playerId, rank, score])).toEqual([
    [5, 0, 10],
    [7, 2, 4],
  ]);
  // Player 7 is in the list, so the rank found there beats MyPosition. Player 8 isn't, so
  // MyPosition is used.
  expect([myRank, eventId, parseEventLeaderboard({ Members, MyPosition: 9 }, 8).myRank]).toEqual([2, -1, 9]);
});

test("of a tier's rewards, those that can't be given are left out", () => {
  const gems = {
    grantType: "ResourceGrant",
    grantSubjectId: "e_resource_premium_currency",
    grantAmount: "5",
  };
  const tier = parseEventRewardTier({
    StartThreshold: 1,
    EndThreshold: 4,
    Rewards: JSON.stringify({
      ChestType: "gold",
      Grants: [
        { ...gems, expiringSeconds: -1, minAmount: 2 },
        { ...gems, grantType: "resourceGrant" },
        { ...gems, grantType: "1" },
        { ...gems, grantSubjectId: "e_unheard" },
        { grantAmount: 1 },
        "gems",
        { grantType: "LeagueScoreGrant", grantSubject: "WinMatch" },
        { grantType: "LootGrant", loot: { entityTemplate: "e_loot_turns_chest_gold" } },
      ],
    }),
  });
  // Three of the eight entries survive, in their order. The type in the wrong case, the type "1",
  // the unknown entity and the entry without a type are refused.
  const [resource, score, loot, ...more] = tier.getGrantProtos();
  expect(resource).toMatchObject({ grantAmount: 5, minAmount: 2, expiringSeconds: 0 });
  expect(score).toMatchObject({
    grantType: 1000,
    grantSubject: "WinMatch",
    grantSubjectId: 0,
    grantAmount: 0,
  });
  expect(loot!.loot?.rolls.length).toBeGreaterThan(0);
  // Four warnings for five entries left out, because "gems" is no record and is skipped without
  // one. This is checked before the broken Rewards below can add another.
  expect([tier.chestType, more, warnings.length]).toEqual(["gold", [], 4]);
  expect(parseEventRewardTier({ Rewards: "{" })).toMatchObject({ rewards: null, chestType: "wood" });
  // Both thresholds belong to the tier: 1 and 4 are inside, 0 and 5 outside.
  expect([0, 1, 4, 5].map((position) => getRewardForPosition([tier], position) === tier)).toEqual([
    false,
    true,
    true,
    false,
  ]);
});
