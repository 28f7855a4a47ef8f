/*
 * Runs commands against a test game and checks the state, refusals and events that they leave
 * behind. Each test starts its own game, so nothing carries over from one to the next. The clock
 * stands at NOW until a test moves it with pass, which is why timestamps can be compared exactly.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { DAY_MS } from "../../core/timeUnits";
import { GrantSchema, GrantType } from "../../schema/generated/game_pb";
import { timestampToMs } from "../../schema/timestamp";
import * as commands from "../commands";
import { reportMatchMilestones, reportTurnChestUnlocked } from "../milestones";
import { NOW, startTestGame } from "./testGame";

const COINS = 1;

/** Tells of the events sent to the attribution service; those that it wants once are marked. */
function watchAttribution() {
  const sent: string[] = [];
  const adjust = {
    trackEvent: (event: string) => sent.push(event),
    trackEventOnce: (event: string) => sent.push(`${event}!`),
  };
  return { adjust, sent };
}

test("each half dollar of ad revenue is counted when it is passed", async () => {
  const { adjust, sent } = watchAttribution();
  const { player, run, counted } = startTestGame({ player: { lifetimeAdsRevDollars: 0.4 } }, { adjust });
  const earn = async (dollars: number) => {
    // Both lists are emptied in place, because the recorders go on pushing into the same arrays.
    // Each call then returns just its own events.
    counted.length = sent.length = 0;
    await run(commands.createLogAdRevenueCommand("rewarded", dollars * 1000, false));
    return [...counted.map(([action]) => action), ...sent];
  };
  expect(await earn(0.05)).toEqual([]);
  const [first, step] = ["ad_rev_50_cents_unique", "ad_rev_milestone"];
  // The total goes from 0.45 to 0.6 and passes 0.5, the first half dollar.
  expect(await earn(0.15)).toEqual([first, step, step, `${first}!`]);
  // From 0.6 to 1.6 it passes 1.0 and 1.5, hence twice as many step events. The first-time event
  // is handed to trackEventOnce again, but no longer appears among the counted ones.
  expect(await earn(1)).toEqual([step, step, step, step, `${first}!`]);
  expect(player.lifetimeAdsRevDollars).toBeCloseTo(1.6);
});

test("ads are counted by their kind", async () => {
  const { player, run } = startTestGame();
  await run(commands.createLogHighCpmCommand(true));
  await run(commands.createLogHighCpmCommand(false));
  await run(commands.createLogHighCpmCommand(false));
  await run(commands.createLogRewardedVideoSeenCommand("shop_chest", "v"));
  await run(commands.createRecordForcedInterstitialViewedCommand("turn", 0, 3));
  // True raises one load count and false the other. BigInt throws on a fraction, so NOW has to be
  // a whole number of seconds.
  expect(player.proto).toMatchObject({
    highCpmRvLoadCount: 1,
    highCpmIttLoadCount: 2,
    playerHistory: { rvsSeen: 1, forcedInterstitialsSeen: 1 },
    adsDailyInterstitialCount: 1,
    adsLastForcedStepCount: 3,
    adsLastForcedTimestamp: { seconds: BigInt(NOW / 1000) },
  });
});

// Wednesday is three days off, so NOW falls on a Sunday, and an offer until Sunday lasts a full
// week rather than no time at all. Upper or lower case makes no difference. An unknown or empty
// day falls back to durationSeconds.
test.each([
  ["Wednesday", 0, 3 * DAY_MS],
  ["sunday", 0, 7 * DAY_MS],
  ["someday", 60, 60_000],
  ["", 60, 60_000],
])('an offer until "%s" that lasts %i s', async (endTimeDayOfWeek, durationSeconds, lasts) => {
  const { player, run } = startTestGame({ templates: { 1: { lto: { endTimeDayOfWeek, durationSeconds } } } });
  await run(commands.createStartLTOCommand(1));
  expect(timestampToMs(player.proto.ltoState[1]?.expiresOn)).toBe(NOW + lasts);
});

test("an offer remembers how often it was bought", async () => {
  const { player, run, refusal } = startTestGame({
    templates: {
      1: { lto: { durationSeconds: 60 } },
      2: { lto: {} },
      3: {},
      4: { lto: { endTimeDayOfWeek: "Wensday" } },
    },
  });
  const complete = commands.createMarkLTOCompleteCommand;
  expect(await refusal(complete(1))).toBe("No LTO state found for etid=1");
  expect(await refusal(commands.createStartLTOCommand(2))).toBe("LTO 2 has invalid duration: 0");
  // The misspelt day counts for nothing, and without durationSeconds to fall back on the duration
  // is 0.
  expect(await refusal(commands.createStartLTOCommand(4))).toBe("LTO 4 has invalid duration: 0");
  expect(await refusal(commands.createStartLTOCommand(3))).toBe("Template 3 has no LTO component");
  await run(commands.createStartLTOCommand(1));
  await run(complete(1, true));
  const bought = { completionCount: 1, currentIsCompleted: true, markedFinished: true };
  expect(player.proto.ltoState[1]).toMatchObject({
    ...bought,
    lastCompletedOn: { seconds: BigInt(NOW / 1000) },
  });
  // A new start clears both finished marks but keeps completionCount.
  await run(commands.createStartLTOCommand(1));
  const running = { completionCount: 1, currentIsCompleted: false, markedFinished: false };
  expect(player.proto.ltoState[1]).toMatchObject(running);
  // Two starts of offer 1 succeeded. The exact match also shows that the refused starts of 2, 3
  // and 4 left no flag.
  expect(player.proto.flags).toEqual({ template_1_offered: 2 });
  // Without the second argument the offer is finished but not bought, so completionCount stays at
  // 1.
  await run(complete(1));
  expect(player.proto.ltoState[1]).toMatchObject({ ...running, markedFinished: true });
});

test("play time is banked in whole seconds, and a clock set back costs nothing", async () => {
  const { player, run, pass } = startTestGame({ player: { sessionSeconds: 10n } });
  await run(commands.createBankSessionTimeCommand());
  // Banking before a session has begun neither fails nor begins one.
  expect(player.getSessionTime()).toBeNull();
  await run(commands.createStartSessionCommand());
  pass(90_700);
  await run(commands.createBankSessionTimeCommand());
  // 90.7 seconds bank as 90 on top of the initial 10.
  expect(player.sessionSeconds).toBe(100);
  // The clock is now 5 seconds before the last bank. That attempt adds nothing and leaves the
  // session time alone, so 6 seconds later just 1 second is new: 101.
  pass(-5000);
  await run(commands.createBankSessionTimeCommand());
  pass(6000);
  await run(commands.createBankSessionTimeCommand());
  expect(player.sessionSeconds).toBe(101);
  expect(player.playerHistory.sessionCount).toBe(1);
});

test("a new day closes the last one's turns, and thirty days are remembered", async () => {
  const { adjust, sent } = watchAttribution();
  const { player, run, counted } = startTestGame({ player: { dailyTurnsCompleted: 12 } }, { adjust });
  await run(commands.createLogDAUCommand(100));
  // The first login resets the 12 turns without recording them, as there is no earlier day to
  // close.
  expect(player.proto).toMatchObject({ recentDaysTurnsPlayed: [], dailyTurnsCompleted: 0, dauCount: 1 });
  expect(sent).toEqual(["daily_login"]);
  // The login on day 100 + n closes a day of n turns. The 31 values from 1 to 31 go into a list of
  // 30, so the 1 drops out and the list begins with 2.
  for (let day = 1; day <= 31; day++) {
    player.proto.dailyTurnsCompleted = day;
    await run(commands.createLogDAUCommand(100 + day));
  }
  expect(player.proto.recentDaysTurnsPlayed).toHaveLength(30);
  expect(player.proto.recentDaysTurnsPlayed[0]).toBe(2);
  expect(player.proto).toMatchObject({ dauDate: 131, dauCount: 32 });
  // Apart from the two events filtered out, 32 logins in a row send a single milestone.
  expect(sent.filter((event) => event !== "daily_login" && event !== "turn_played_d7!")).toEqual([
    "daily_login_5!",
  ]);
  expect(counted).toContainEqual(["dau", { coins: 0, premium_currency: 0 }]);
});

test("a level-up is rewarded once, and the rewards of a level that they lead to stay for the next", async () => {
  const coins = (grantAmount: number) => ({
    grantType: GrantType.ResourceGrant,
    grantSubjectId: COINS,
    grantAmount,
  });
  const levels = {
    isInit: true,
    onResourceAdded(_: number, amount: number) {
      // Just the grant of 50 leads to another level. Without this check the 1 and the 7 would
      // queue rewards as well, and the refusal below would never be reached.
      if (amount !== 50) return;
      // The constant level is declared further down, which works because this runs only once a
      // command is under way.
      level.levelIndex++;
      level.unseenGrants.push(create(GrantSchema, coins(7)));
    },
  };
  const { player, run, refusal } = startTestGame(
    {
      templates: { [COINS]: { resource: {} } },
      player: { levelState: { 9: { levelIndex: 2, unseenGrants: [coins(50), coins(1)] } } },
    },
    { levels },
  );
  const level = player.proto.levelState[9]!;
  const acknowledge = commands.createAcknowledgeLevelUpCommand;
  await run(acknowledge(9));
  // 50 + 1. The 7 was queued while these were being given, and it waits for the next
  // acknowledgement.
  expect(player.getWalletBalance(COINS)).toBe(51);
  await run(acknowledge(9));
  expect(player.getWalletBalance(COINS)).toBe(58);
  expect(await refusal(acknowledge(9))).toBe("No unseen level-up for config 9");
  expect(await refusal(acknowledge(8))).toBe("No level state for config 8");
});

test("attribution learns of some matches, and of the first five chests of a kind", () => {
  const { adjust, sent } = watchAttribution();
  const { player } = startTestGame({}, { adjust });
  // These reports are called directly, without a command. The game has to be started first, since
  // that is what puts adjust in their reach.
  for (const games of [1, 2, 5]) reportMatchMilestones(games);
  expect(sent.filter((event) => event.endsWith("!"))).toEqual(["match_complete_1!", "match_complete_5!"]);
  // Two of the eight are the marked ones above, which leaves six plain events for the three
  // matches.
  expect(sent).toHaveLength(8);
  sent.length = 0;
  for (let chest = 1; chest <= 6; chest++) reportTurnChestUnlocked(player, "gold");
  reportTurnChestUnlocked(player, "paper");
  // The sixth gold chest sends nothing and leaves the counter at 5. The paper chest is neither
  // sent nor counted.
  expect(sent).toEqual([1, 2, 3, 4, 5].map((chest) => `golden_turn_chest_${chest}`));
  expect(player.proto.counters).toEqual({ chest_opened_gold: 5 });
});

test("engagement values are set, cleared and forgotten", async () => {
  const { player, run, refusal } = startTestGame();
  for (const key of ["a", "b", "c"]) await run(commands.createSetEngagementModValueCommand(key, 0.5));
  await run(commands.createClearEngagementModValueCommand("a"));
  // Clearing removes the key; a value left at 0 would fail this comparison.
  expect(player.proto.engagementModValues).toEqual({ b: 0.5, c: 0.5 });
  expect(await refusal(commands.createClearEngagementModValueCommand(""))).toBe(
    "Engagement mod value id is required",
  );
  await run(commands.createForceResetAllEngagementModValuesCommand());
  expect(player.proto.engagementModValues).toEqual({});
});
