/*
 * Follows the weekly duel journey from its first match to its rewards. The first two tests run in
 * a LiveWorld with a backend and enter it again after days away. The others call startJourneys,
 * which sets up a small game at noon with journeys at chosen hours and moves them between
 * upcoming, active and ended as its clock passes. Both ways leave the current manager in the
 * shared variable journey, which the assertions then ask.
 */
import { beforeAll, expect, onTestFinished, test } from "vitest";
import { encodeContent } from "../../../content/archive";
import { readEntries } from "../../../content/entries";
import { sources } from "../../../content/sources";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { HOUR_MS } from "../../core/timeUnits";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { startTestGame } from "../../simulation/handlers/testGame";
import { CollectionLevelManager } from "../../simulation/progression/collectionLevelManager";
import { EventInstance, parseEventConfiguration } from "../events/eventRecords";
import { LiveWorld } from "../testLiveWorld";
import { DuelJourneyManager } from "./duelJourneyManager";

/**
 * Replaced by enter and startJourneys, and once within a test, so a value read from it belongs to
 * the latest manager.
 */
let journey: DuelJourneyManager;

beforeAll(async () => {
  await Loc.load();
});

/**
 * The first call makes the player, later calls bring the same one back. The managers are built
 * after that, because the collection level is set up with the player of this session.
 */
async function enter(world: LiveWorld) {
  await (world.guest ? world.enter() : world.newPlayer());
  journey = new DuelJourneyManager();
  provide("duelJourney", journey);
  provide("collectionLevel", new CollectionLevelManager());
  services.collectionLevel.setup(gameState.player);
}

/**
 * Begins at the level where the player stands, so repeated wins climb the ladder one by one.
 */
async function play(won: boolean) {
  await journey.beginMatch(journey.getState()!.progress);
  await journey.handleMatchComplete(won, false);
}

test("a journey is climbed, lost, revived and won, and a week later the next boss waits", async () => {
  const world = new LiveWorld();
  onTestFinished(() => world.close());
  await world.start();
  await enter(world);
  const { player } = gameState;
  const boss = journey.getBossCharacter()!;
  const levels = journey.getLevels()!;
  expect(levels.at(-1)?.opponentName).toBe(boss.name);
  expect(journey.seenCurrentEvent()).toBe(false);
  await journey.setSeenCurrentEvent();
  expect(journey.seenCurrentEvent()).toBe(true);
  // The boss is entered with a count of 0 before being beaten; the win at the end makes it 1.
  expect(player.proto.duelJourneyBossCounts).toEqual({ [boss.id]: 0 });

  await play(true);
  // One win leads to level 1, then five losses use up the five lives. Progress is kept at 1.
  for (let life = 5; life > 0; life--) await play(false);
  expect(journey.getState()).toMatchObject({ progress: 1, livesLeft: 0, livesTotal: 5 });
  expect(journey.getReviveCost()).toBe(10);
  await journey.revive();
  // Stops with the last level still to play, so the price of a revival and the refused claim are
  // checked just short of victory.
  while (journey.getState()!.progress < levels.length - 1) await play(true);
  expect(journey.getReviveCost()).toBe(15);
  expect(await journey.claimRewards()).toBeNull();
  await play(true);
  expect(player.proto.duelJourneyBossCounts).toEqual({ [boss.id]: 1 });

  // The journey is over and the next hasn't begun. The ladder must still be there, or the rewards
  // couldn't be claimed.
  world.backend.passDays(6);
  await enter(world);
  expect(journey.getCurDuelJourneyEvent()).toBeNull();
  expect(journey.getLevels()).toEqual(levels);
  // Taken just before the claim, so that the 50 gems are measured apart from whatever the matches
  // paid.
  const gems = player.getWalletBalance(KnownETs.PremiumCurrency);
  expect((await journey.claimRewards())?.successful).toBe(true);
  expect(player.getWalletBalance(KnownETs.PremiumCurrency)).toBe(gems + 50);
  expect(await journey.claimRewards()).toBeNull();

  // A day later the next journey runs. With the rewards claimed, the old state gives way to a
  // fresh one with another boss.
  world.backend.passDays(1);
  expect(journey.getBossCharacter()).not.toEqual(boss);
  expect(journey.getState()).toMatchObject({ progress: 0, livesLeft: 5, rewardsClaimed: false });
});

test("a journey that was won pays however long the player is away, and once", async () => {
  const world = new LiveWorld();
  onTestFinished(() => world.close());
  await world.start();
  await enter(world);
  const eventId = journey.getEventInstanceId();
  while (!journey.isCurDuelJourneyComplete()) await play(true);
  const { player } = gameState;
  const gems = player.getWalletBalance(KnownETs.PremiumCurrency);

  // The absences add up: the second visit comes 90 days after the win. Entering again without
  // claiming must not lose the journey.
  for (const days of [30, 60]) {
    world.backend.passDays(days);
    await enter(world);
    expect([journey.getEventInstanceId(), journey.canClaimRewards()]).toEqual([eventId, true]);
  }
  expect((await journey.claimRewards())?.successful).toBe(true);
  expect(player.getWalletBalance(KnownETs.PremiumCurrency)).toBe(gems + 50);
  // Once paid, the event is no longer held on to, and the next entry doesn't find it.
  await enter(world);
  expect(services.events.getEventById(eventId)).toBeNull();
  expect(journey.canClaimRewards()).toBe(false);
});

/**
 * Encoded once for the file, since each call of startJourneys loads it into a new game.
 */
const content = encodeContent(readEntries(sources), 0);
/**
 * Noon in local time, so the hours that the reminders are checked by come out the same in any time
 * zone.
 */
const NOON = new Date(2026, 0, 5, 12).getTime();
/**
 * The first journey lies three weeks before noon, in seconds. With the offset of 2, a journey that
 * starts at noon is number 3 + 2 = 5 in the rotation.
 */
const weekly = { FirstEvent: NOON / 1000 - 3 * 7 * 86_400, RecurSeconds: 7 * 86_400, IndexOffset: 2 };

/** A game with one journey for each pair of hours, counted from noon, at which it begins and ends. */
function startJourneys(settings: object, ...times: [start: number, end: number][]) {
  // The given settings are spread last, so a test can replace the default ladder of three levels.
  const configuration = parseEventConfiguration({
    Scoring: { PrimaryScoreName: "Wins" },
    Scope: { Journey: { Levels: [{ PickChance: 100, NumLevels: 3 }], Boards: [], ...settings } },
  })!;
  const at = (hours: number) => new Date(NOON + hours * HOUR_MS);
  // Ids count up from 13: the first pair of hours is event 13, the second 14.
  const events = times.map(
    ([start, end], index) => new EventInstance(index + 13, at(start), at(end), "", configuration),
  );
  const game = startTestGame(
    { now: NOON, player: { playerStats: { gamesPlayed: 20 } } },
    {
      events: {
        // These lists are filtered at each call, so passing time moves an event from one to the
        // next without further setup.
        getActiveEvents: () => events.filter((event) => event.hasStarted && !event.hasEnded),
        getUpcomingEvents: () => events.filter((event) => !event.hasStarted),
        getEndedEvents: () => events.filter((event) => event.hasEnded),
        keep: () => {},
      },
    },
  );
  // Comes after startTestGame, so the content goes into the services of the new game, and before
  // the manager that reads it.
  services.content.deserializeContentSet(content);
  journey = new DuelJourneyManager();
  provide("duelJourney", journey);
  return game;
}

test("a match counts for the journey in which it began", async () => {
  // The first journey runs from 11:00 to 13:00, the second from 14:00 to 21:00. Three hours after
  // noon the match ends within the second.
  const { player, pass } = startJourneys({}, [-1, 1], [2, 9]);
  await journey.beginMatch(0);
  pass(3 * HOUR_MS);
  await journey.handleMatchComplete(true, false);
  // The win is stored under 13, where the match began, while the state asked for now is an
  // untouched one for 14.
  expect(player.proto.duelJourneyLocalState).toMatchObject({ eventId: 13n, progress: 1 });
  expect(journey.getState()).toMatchObject({ eventId: 14n, progress: 0 });
});

test("a journey that was won waits for its rewards to be claimed, though the next has begun", async () => {
  const { pass } = startJourneys({}, [-1, 1], [2, 9]);
  for (let level = 0; level < 3; level++) await journey.handleMatchComplete(true, false);
  pass(3 * HOUR_MS);
  // At 15:00 journey 14 is already running, but the unclaimed 13 stays current. Claiming it is
  // what lets 14 take over.
  expect([journey.getEventInstanceId(), journey.canClaimRewards()]).toEqual([13, true]);
  expect((await journey.claimRewards())?.successful).toBe(true);
  expect([journey.getEventInstanceId(), journey.canClaimRewards()]).toEqual([14, false]);
});

test("a journey whose rules can't be read is none, and nobody gets a ladder without levels", () => {
  // An empty ladder makes the settings unreadable, so the events exist but neither is offered as a
  // journey.
  startJourneys({ Levels: [] }, [-1, 1], [2, 9]);
  expect([journey.getEventInstance(), journey.getNextDuelJourneyEvent()]).toEqual([null, null]);
  // This override has no requirements to fail, yet its empty ladder is passed over for the default
  // one of three levels.
  startJourneys({ OverrideConfigs: [{ Requirements: [], Levels: [] }] }, [-1, 1]);
  expect(journey.getLevels()).toHaveLength(3);
});

test("a draw costs nothing, and giving up begins anew", async () => {
  startJourneys({}, [-1, 1]);
  await journey.handleMatchComplete(true, false);
  // The second argument marks a draw. Although won is false, no life is lost and progress stays.
  await journey.handleMatchComplete(false, true);
  expect(journey.getState()).toMatchObject({ progress: 1, livesLeft: 5 });
  await journey.resetState();
  expect(journey.getState()).toMatchObject({ progress: 0, livesLeft: 5 });
});

test("the ladder for a special player stays theirs to the end", async () => {
  const override = (checkSubject: string, NumLevels: number) => ({
    Requirements: [{ requirementType: "FlagRequirement", checkSubject, checkAmount: 1 }],
    Levels: [{ PickChance: 100, NumLevels }],
  });
  // Three ladders can be told apart by length: 3 by default, 9 for "old" and 5 for "new".
  const { player, counted } = startJourneys(
    { OverrideConfigs: [override("old", 9), override("new", 5)] },
    [-1, 1],
  );
  player.setFlag("new");
  expect(journey.getLevels()).toHaveLength(5);
  await journey.handleMatchComplete(true, false);
  // Setting the flag to 0 takes it away. Chosen afresh, the ladder would now be the one with 9
  // levels.
  player.setFlag("new", 0);
  player.setFlag("old");
  // A new manager has nothing in memory, so the 5 levels must come from what was saved with the
  // player.
  journey = new DuelJourneyManager();
  expect(journey.getLevels()).toHaveLength(5);
  journey.logDuelJourneyEnter("");
  const boss = journey.getBossCharacter()?.name;
  // One level of five is 0.2. The variant counts overrides from 1, so the second is 2, and an
  // empty source is logged as "none".
  expect(counted).toEqual([["duel_journey_enter", { boss, progress: 0.2, variant: 2, source: "none" }]]);
});

test.each([
  ["the fifth from that of the first journey", { BossConfig: weekly }, 5],
  ["by the event's id", {}, 13],
  ["nobody when the rotation stands still", { BossConfig: { ...weekly, RecurSeconds: 0 } }, Number.NaN],
])("the boss is %s", (_, settings, place) => {
  startJourneys(settings, [0, 1]);
  const { bossCharacters } = journey.getTuningComponent()!;
  // The place wraps around the list of bosses. NaN stays NaN after the remainder and finds no
  // entry, so null is expected.
  expect(journey.getBossCharacter()).toBe(bossCharacters[place % bossCharacters.length] ?? null);
});

test.each([
  ["at 23:00", 11, "18:00"],
  ["in the morning at 9:00", 21, "8:00"],
  ["early at 7:00", 19, undefined],
])("a player on their way is reminded of an end %s", async (_, end, time) => {
  // The end is given in hours from noon: 11 is 23:00, 21 is 9:00 and 19 is 7:00 the next morning.
  // The next journey starts 12 hours after it.
  startJourneys({}, [-1, end], [end + 12, 99]);
  // One win puts the player on their way, which the reminder of the end is about.
  await journey.handleMatchComplete(true, false);
  const reminders: string[] = [];
  provide("localNotifications", {
    scheduleNotificationAt: async (moment: Date, body: string) => {
      reminders.push(`${moment.getHours()}:00 ${body}`);
    },
  } as never);
  await journey.scheduleLocalNotifs();
  const name = journey.getBossCharacter()?.name;
  const ending = `${time} Your Duel Journey against ${name} is ending soon!`;
  // The last reminder announces the next journey, so what comes before it is the reminder of the
  // end, or nothing for an end at 7:00.
  expect(reminders.slice(0, -1)).toEqual(time ? [ending] : []);
  expect(reminders.at(-1)).toContain("has started!");
});
