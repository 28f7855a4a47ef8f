/*
 * Plays the queue of achievement toasts against a fake clock. The first tests put made-up toasts
 * in and watch which one shows while celebrations break it off or hold the queue back. The later
 * ones start a game with a real achievement, to see when a reached goal is told and when a claim
 * makes it old news. The queue is one shared object, so a test that adds to it must mind what is
 * still waiting.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { createClaimAchievementTierRewardsCommand, createScoreAchievementCommand } from "../commands";
import { NOW } from "../handlers/testGame";
import { AUTO_DISMISS_MS, achievementNotifications } from "./achievementNotifications";
import { startAchievements, submitTurn, tiers } from "./testAchievements";

beforeEach(async () => {
  // The clock is faked before the game starts, so that timers set during the start run on it too.
  vi.useFakeTimers({ now: NOW });
  await startAchievements({});
  return () => vi.useRealTimers();
});

const shown = () => achievementNotifications.current?.etid;
const toast = (etid: number) => ({
  etid,
  name: "",
  description: "",
  tierIndex: 0,
  groupEtid: 0,
  score: 1,
  goalScore: 2,
});

/** As every layer does. */
function celebrate(): () => void {
  // Breaking off clears the toast on screen, and the hold keeps others from following. The
  // returned function ends the hold.
  achievementNotifications.breakOff();
  return achievementNotifications.holdBack();
}

/** All that is told from now on. */
function listen(): unknown[] {
  const told: unknown[] = [];
  // Twenty seconds in steps of 100 ms, short enough not to miss a toast. The empty gaps aren't
  // recorded, so the same toast twice in a row would count once.
  for (let moments = 0; moments < 200; moments++) {
    vi.advanceTimersByTime(100);
    if (shown() && shown() !== told.at(-1)) told.push(shown());
  }
  return told;
}

// Toast 1 is broken off before any time has passed, so it returns to the front of the line. After
// the chest the queue waits a while longer: 900 ms later nothing shows, not even when toast 4
// arrives, which leaves room for the level-up to follow without a toast flashing up in between.
test("a celebration breaks a toast off, which comes again with the others when all is over", () => {
  for (const etid of [1, 2]) achievementNotifications.enqueueProgress(toast(etid));
  const endChest = celebrate();
  achievementNotifications.enqueueProgress(toast(3));
  vi.advanceTimersByTime(10_000);
  expect(shown()).toBeUndefined();
  endChest();
  vi.advanceTimersByTime(900);
  achievementNotifications.enqueueProgress(toast(4));
  expect(shown()).toBeUndefined();
  const endLevelUp = celebrate();
  vi.advanceTimersByTime(10_000);
  expect(shown()).toBeUndefined();
  endLevelUp();
  expect(listen()).toEqual([1, 2, 3, 4]);
});

// Two seconds on screen count as read, so only the second toast is left.
test("a toast that could be read doesn't come again", () => {
  for (const etid of [1, 2]) achievementNotifications.enqueueProgress(toast(etid));
  vi.advanceTimersByTime(2000);
  celebrate()();
  expect(listen()).toEqual([2]);
});

// A hold without breaking off lets the current toast run on: toast 1 is still there after three
// seconds. During the second hold its time runs out, and toast 2 waits for the release.
test("what comes while a shot lands is told when it was seen; what is told already stays", () => {
  achievementNotifications.enqueueProgress(toast(1));
  const endFirstShot = achievementNotifications.holdBack();
  achievementNotifications.enqueueProgress(toast(2));
  vi.advanceTimersByTime(1500);
  endFirstShot();
  vi.advanceTimersByTime(1500);
  expect(shown()).toBe(1);
  const endShot = achievementNotifications.holdBack();
  vi.advanceTimersByTime(10_000);
  expect(shown()).toBeUndefined();
  endShot();
  expect(listen()).toEqual([2]);
});

test("toasts come one after the other, each for its full time", () => {
  for (const etid of [1, 2, 3]) achievementNotifications.enqueueProgress(toast(etid));
  const seen: unknown[] = [];
  // The toast leaves exactly at AUTO_DISMISS_MS, and the next one comes 300 ms later, not a
  // millisecond sooner.
  for (const ms of [AUTO_DISMISS_MS - 1, 1, 299, 1]) {
    vi.advanceTimersByTime(ms);
    seen.push(shown());
  }
  expect(seen).toEqual([1, undefined, undefined, 2]);

  vi.advanceTimersByTime(1000);
  // After a dismissal by hand toast 3 is up within 100 ms, without the usual gap, and its full
  // time counts from there.
  achievementNotifications.dismiss();
  vi.advanceTimersByTime(100);
  achievementNotifications.enqueueProgress(toast(4));
  expect(shown()).toBe(3);
  vi.advanceTimersByTime(AUTO_DISMISS_MS - 1);
  expect(shown()).toBe(3);
  vi.advanceTimersByTime(301);
  expect(shown()).toBe(4);
  vi.advanceTimersByTime(AUTO_DISMISS_MS + 300);
  expect(shown()).toBeUndefined();
});

test("nobody hears of a goal that they have claimed before", async () => {
  // One point reaches the first goal and leaves the second open, so the achievement itself isn't
  // finished.
  const { manager, run } = await startAchievements({ 10: { tiers: tiers(1, 9), showNotification: true } });
  await run(createScoreAchievementCommand(10, 1));
  expect(manager.getNotifications()).toHaveLength(1);
  await run(createClaimAchievementTierRewardsCommand(10));
  expect(manager.getNotifications()).toEqual([]);
});

test("the player hears once of a goal that they have reached", async () => {
  const { stateOf } = await startAchievements({ 10: { tiers: tiers(1, 9), showNotification: true } });
  await submitTurn();
  expect(achievementNotifications.current).toMatchObject({ etid: 10, score: 1, goalScore: 1 });
  // The tier is marked as told only after its toast has had its time. Until then a second check
  // must not queue it again.
  expect(stateOf(10)?.notifTierIndex).toBe(-1);
  achievementNotifications.checkAndEnqueue();
  // The async version also lets promises settle between timers, so the mark is written before it
  // is read.
  await vi.advanceTimersByTimeAsync(AUTO_DISMISS_MS + 300);
  expect([shown(), stateOf(10)?.notifTierIndex]).toEqual([undefined, 0]);
  achievementNotifications.checkAndEnqueue();
  expect(shown()).toBeUndefined();
});

test("a toast that a chest broke off stays away when its reward was in there", async () => {
  const { run } = await startAchievements({ 10: { tiers: tiers(1, 9), showNotification: true } });
  await submitTurn();
  expect(shown()).toBe(10);
  // The claim comes while the toast is still unread. It would otherwise return after the
  // celebration, as in the first test.
  await run(createClaimAchievementTierRewardsCommand(10));
  celebrate()();
  expect(listen()).toEqual([]);
});
