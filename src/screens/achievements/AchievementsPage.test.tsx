// @vitest-environment happy-dom
import { create } from "@bufbuild/protobuf";
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { chestOverlayQueue, levelUpDialogStore } from "../../live/dialogRequests";
import { genericRewardsStore } from "../../monetization/dialogRequests";
import { GrantType, LevelStateSchema } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { NOW } from "../../simulation/handlers/testGame";
import {
  CHEST,
  COINS,
  coins,
  startAchievements,
  submitTurn,
  tiers,
} from "../../simulation/progression/testAchievements";
import { AchievementsPage } from "./AchievementsPage";

// Turns each icon into the word "flying", which lets flying() count them by their text.
vi.mock("../../ui/XpDooberFlight", () => ({ XpDooberFlight: () => <i>flying</i> }));

/**
 * The number matters only in that defaultConfigEtid and the key in levelState agree.
 */
const LADDER = 99;
const xp = (grantAmount: number) => ({
  grantType: GrantType.ResourceGrant,
  grantSubjectId: KnownETs.Xp,
  grantAmount,
});
const chest = { grantType: GrantType.LootTableGrant, grantSubjectId: CHEST, grantAmount: 1 };
/**
 * One tier with one goal at score 1, so the single turn in openPage is enough to make it
 * claimable.
 */
const paying = (...rewards: object[]) => [{ goals: [{ score: 1, rewards }] }];

beforeAll(() => Loc.load());
// Fake time has to be in place before the page renders, as its pauses and flights are stepped
// through with pass.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms).then(() => {}));
/**
 * pass(0) lets the claim's promises and the timers already due run without moving the clock on.
 * The index picks among buttons of the same name.
 */
const press = async (name: string, index = 0) => {
  fireEvent.click(screen.getAllByRole("button", { name })[index]!);
  await pass(0);
};
const flying = () => screen.queryAllByText("flying").length;
/**
 * The player's bar stands in the page's head, before the bars of the rows, hence the first one.
 */
const xpBar = () => screen.getAllByRole("progressbar")[0]!.textContent;

/** All that one turn can reach is reached. Each level takes 100 experience. */
async function openPage(...[achievements, player, groups]: Parameters<typeof startAchievements>) {
  const game = await startAchievements(achievements, player, groups);
  // Starts 10 short of a new level. A claim of 30 makes 120: level() goes from 0 to 1, the
  // player's level from 1 to 2, and 20 experience remain in the new level.
  let total = 90;
  const level = () => Math.floor(total / 100);
  provide("ftue", { isRunning: () => false } as never);
  provide("levels", {
    isInit: true,
    defaultConfigEtid: LADDER,
    getLevelIndex: level,
    getPlayerLevel: () => level() + 1,
    getXpInLevel: () => total % 100,
    getNextLevelThreshold: () => 100,
    // True from a total of 100 on, and it stays true, since nothing here marks the level-up as
    // seen.
    hasUnseenLevelUp: () => level() > 0,
    onResourceAdded(_: number, amount: number) {
      total += amount;
    },
  } as never);
  provide("sounds", { playSfx() {} } as never);
  provide("haptics", { impact() {}, notification() {} } as never);
  game.player.proto.levelState[LADDER] = create(LevelStateSchema, { unseenGrants: [coins(1)] });
  // The groups are dealt out before the turn, so that it counts for their achievements too, and
  // the page then opens with rewards ready.
  await game.manager.refreshGroups();
  await submitTurn();
  render(<AchievementsPage />);
  await pass(0);
  return game;
}

test("experience flies into the bar, and a new level is celebrated before the next one begins", async () => {
  const { stateOf } = await openPage({ 10: { tiers: paying(xp(30)) }, 11: { tiers: paying(xp(5)) } });
  await press("Claim");
  // The claim has gone through, yet the bar keeps its old reading while the icons are in the air.
  expect([flying(), xpBar()]).toEqual([4, "90/100"]);
  await press("Claim");
  // The second press fell into the running claim and was ignored: achievement 11 is still at its
  // first tier.
  expect([10, 11].map((etid) => stateOf(etid)?.tierIndex)).toEqual([1, 0]);
  await pass(1360);
  // The total is 120 by now, but the bar stops at the full old level and the dialog isn't there
  // yet.
  expect([flying(), xpBar(), levelUpDialogStore.get()]).toEqual([0, "100/100", null]);
  await pass(500);
  expect(levelUpDialogStore.get()).toMatchObject({ newLevel: 2 });
  expect(xpBar()).toBe("100/100");
  // Closing the dialog is what lets the bar go on to the new level, where it reads 120 - 100 = 20.
  levelUpDialogStore.get()?.resolve();
  await pass(50);
  expect(xpBar()).toBe("20/100");
  await pass(500);
  // Shows that claims are accepted again after the celebration.
  await press("Claim");
  expect(flying()).toBe(4);
});

test("a chest is opened, and experience that comes with it doesn't fly", async () => {
  await openPage({ 10: { tiers: paying(chest, xp(5)) } });
  await press("Claim");
  expect([flying(), chestOverlayQueue.take()?.grants.length]).toEqual([0, 1]);
});

test("nothing flies for a claim that gave nothing", async () => {
  await openPage({ 10: { tiers: paying(xp(5)) } });
  // The command is answered without success instead of throwing, so this covers a refused claim
  // and not a broken one.
  vi.spyOn(services.simulation, "enqueue").mockResolvedValue({ successful: false } as never);
  await press("Claim");
  expect([flying(), xpBar()]).toEqual([0, "90/100"]);
});

test("the day has goals and tasks, whose list pays once when all of it is done", async () => {
  // Starts and durations are in seconds: 3725 is one hour, two minutes and five seconds, shown as
  // "1:02:05". BigInt throws on a fraction, so NOW must be a whole number of seconds.
  const day = { startTimestamp: BigInt(NOW / 1000), groupDuration: 3725 };
  const member = (achievementGroupEtid: number) => ({ achievementGroupEtid, tiers: tiers(1) });
  const { player } = await openPage(
    { 10: member(50), 11: member(51), 12: member(51), 13: member(51), 14: member(52) },
    undefined,
    {
      50: { ...day, numAchievements: 2 },
      51: { ...day, numAchievements: 3, groupCompleteRewards: [coins(70)] },
      52: { ...day, numAchievements: 1, groupDuration: 60 },
    },
  );
  // Three groups give two timers. Groups 50 and 52, with two achievements and one, are both goals
  // and share the earlier end, 60 seconds away; group 51 has three and is a task list.
  expect(screen.getAllByRole("timer").map(({ textContent }) => textContent)).toEqual(["1:00", "1:02:05"]);
  // No task has been claimed: being claimable is enough to count as done.
  expect(screen.getByText("3/3")).toBeTruthy();
  await press("Claim Reward");
  expect(player.getWalletBalance(COINS)).toBe(70);
  expect(genericRewardsStore.get()).toMatchObject({ grants: [coins(70)] });
  expect(screen.queryByRole("button", { name: "Claim Reward" })).toBeNull();
  expect(screen.getByText("All tasks complete!")).toBeTruthy();
});

test("whoever wakes on the page after the day's end gets new tasks", async () => {
  // The group has a single achievement, so the next cycle must be allowed to deal out the same one
  // again.
  const day = {
    startTimestamp: BigInt(NOW / 1000),
    groupDuration: 3600,
    numAchievements: 1,
    allowRepeats: true,
  };
  const game = await openPage({ 10: { achievementGroupEtid: 50, tiers: tiers(1) } }, undefined, { 50: day });
  expect(screen.getByText("1/1")).toBeTruthy();
  // 3,700 seconds go past the cycle of 3,600, as if the device had slept through its end.
  game.pass(3_700_000);
  await act(() => game.player.setFlag("woke"));
  // Matches CYCLE_PAUSE_MS in DailySections, after which the groups are refreshed; a longer pause
  // there needs a longer one here.
  await pass(1500);
  expect(screen.getByText("0/1")).toBeTruthy();
});
