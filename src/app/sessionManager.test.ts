/*
 * Runs the session manager and the frame rate tracker on clocks that the tests move by hand.
 * startSession() provides the services, catches the listeners for leaving and coming back, and
 * writes down what the manager sets off as short words. A test then leaves, sleeps or comes back
 * and compares the words that since() hands out, which empties the list each time. Device clock
 * and monotonic clock can be moved apart, as on a device that sleeps or whose clock is set by the
 * player.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../core/log";
import { provide, type Services } from "../core/services";
import { Stats } from "../core/stats/stats";
import { TimeManager } from "../core/timeManager";
import { DAY_MS, HOUR_MS } from "../core/timeUnits";
import { appState } from "../platform/appState";
import { pageVisibility } from "../platform/pageVisibility";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import type { PlayerCommand } from "../schema/generated/game_pb";
import { gameState } from "../simulation/gameState";
import { markPlayerChanged } from "../simulation/playerChanges";
import { SessionManager } from "./sessionManager";
import { FpsTracker } from "./startUp/fpsTracker";

const MINUTE = 60_000;
/**
 * Read through a getter each time the manager asks, so a change takes effect in the middle of a
 * test. It outlives a test and has to be put back to null.
 */
let stopped: string | null = null;
const undo: (() => void)[] = [];
type Stands = { [Name in keyof Services]?: unknown };

beforeEach(() => {
  vi.useFakeTimers({ now: 1_750_000_000_000 });
  vi.spyOn(Log, "Info");
  vi.spyOn(Log, "Warn");
});
afterEach(() => {
  for (const restore of undo.splice(0)) restore();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** A game on a device whose clocks are those of the test. */
async function startSession(stands: Stands = {}) {
  const done: string[] = [];
  const doing = (what: string) => () => void done.push(what);
  const time = new TimeManager();
  // The time is given in nanoseconds, as text: six zeros turn milliseconds into them.
  time.synchronize(`${Date.now()}000000`);
  const all: Stands = {
    time,
    localNotifications: { initialized: true, doFullSchedule: () => Promise.reject("no plugin") },
    network: { isOnline: false },
    pushNotifications: { clearBadge: doing("clear badge") },
    simulation: {
      enqueue: async ({ PlayerCommandInternal: { case: name } }: PlayerCommand) =>
        void done.push(name === "startSession" ? "start" : "bank"),
      forceSaveNow: async () => void done.push("save"),
      findOutWhoPlays: async () => void done.push("look"),
      get stopped() {
        return stopped;
      },
    },
    ...stands,
  };
  for (const [name, stand] of Object.entries(all)) provide(name as keyof Services, stand as never);
  let leave = () => {};
  let comeBack = () => {};
  undo.push(
    replaceService(appState, {
      onSuspend: async (listener) => {
        leave = listener;
        return doing("ended");
      },
      onResume: async (listener) => {
        comeBack = listener;
        return doing("ended");
      },
      restart: doing("restart"),
    }),
  );
  const session = new SessionManager();
  await session.init();
  // The listeners are handed out as they are at this moment, so this has to come after init(),
  // which puts them in.
  return { session, time, leave, comeBack, since: () => done.splice(0) };
}

test("play time is banked each minute in which somebody plays and on leaving, and a long absence starts the game anew", async () => {
  const isLoaded = vi.spyOn(gameState, "isPlayerLoaded", "get").mockReturnValue(false);
  const { session, leave, comeBack, since } = await startSession({});
  leave();
  expect(since()).toEqual(["save"]);

  isLoaded.mockReturnValue(true);
  comeBack();
  expect(since()).toEqual(["start", "save", "clear badge"]);
  markPlayerChanged();
  vi.advanceTimersByTime(2 * MINUTE + 20_000);
  leave();
  // The change falls into the first minute, which is banked. Nothing happens in the second, so
  // other devices are looked for instead. Leaving banks the remaining 20 seconds.
  expect(since()).toEqual(["bank", "look", "bank", "save"]);
  await vi.advanceTimersByTimeAsync(15 * MINUTE - 1);
  expect(Log.Warn).toHaveBeenCalledWith("[SessionManager] doFullSchedule on suspend failed: no plugin");
  // Leaving a second time sets the start of the absence anew and banks nothing. Nearly 30 minutes
  // have passed when the player is back, but only 15 minutes less 1 ms count, so the session just
  // goes on.
  leave();
  expect(since()).toEqual(["save"]);
  vi.advanceTimersByTime(15 * MINUTE - 1);
  comeBack();
  expect(since()).toEqual(["start", "save", "clear badge"]);
  leave();
  vi.advanceTimersByTime(15 * MINUTE);
  // The device's clock now shows a time long before the player left. The monotonic clock still
  // tells of 15 minutes, and the longer of the two decides.
  vi.setSystemTime(1_700_000_000_000);
  comeBack();
  expect(since()).toEqual(["bank", "save", "restart"]);

  // The restart here is only written down, so the manager lives on. After dispose() five minutes
  // bring neither banking nor a look for other devices.
  comeBack();
  session.dispose();
  vi.advanceTimersByTime(5 * MINUTE);
  expect(since()).toEqual(["start", "save", "clear badge", "bank", "ended", "ended"]);
});

test("a page that was open for a day starts anew in the lobby, where it can", async () => {
  const network = { isOnline: true };
  vi.spyOn(gameState, "isPlayerLoaded", "get").mockReturnValue(true);
  const discovery = { discover: async () => ({ loadedSuccessfully: isReached }) };
  const { session, since } = await startSession({ network, discovery, gameConstants: { appId: 1 } });
  let isReached = true;
  const age = vi.spyOn(performance, "now");
  const tries: unknown[] = [];
  // Each state but the last fails one condition: the page's age, the network, the backend's
  // answer, the device in use or the place in the lobby. Only "old" meets them all, so it alone
  // banks and restarts.
  for (const state of ["young", "offline", "out of reach", "elsewhere", "gone on", "old"]) {
    age.mockReturnValue(state === "young" ? DAY_MS - 1 : DAY_MS);
    network.isOnline = state !== "offline";
    stopped = state === "elsewhere" ? state : null;
    isReached = state !== "out of reach";
    since();
    tries.push([await session.startAnewDaily(() => state !== "gone on"), since()]);
  }
  stopped = null;
  expect(tries).toEqual([...Array(5).fill([false, []]), [true, ["bank", "restart"]]]);
});

test("the game's time is right soon after each sleep, and the player's clock doesn't count", async () => {
  // What has to be added to the monotonic clock to get the real time. A sleep adds to it, since
  // that clock stands meanwhile; setting the device's clock leaves it alone.
  let asleep = Date.now() - performance.now();
  const realTime = () => asleep + performance.now();
  const setClock = (ms: number) => vi.setSystemTime(Date.now() + ms);
  const sleep = (ms: number) => {
    asleep += ms;
    setClock(ms);
  };
  const live = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  const player = { setSessionTime: vi.fn() };
  gameState.player = player as never;
  const network = { isOnline: true };
  const discover = vi.fn(async () => ({ currentTimeNano: `${realTime()}000000` }));
  const { time, leave, comeBack, since } = await startSession({
    gameConstants: { appId: 1 },
    discovery: { discover },
    network,
  });

  sleep(14 * MINUTE);
  await live(5000);
  expect(time.nowMs).toBe(realTime());
  // The clock is checked every 3 seconds, so the time was put right 2 seconds before the 5 that
  // have passed here. 14 minutes are still too short for a restart.
  expect(player.setSessionTime).toHaveBeenCalledExactlyOnceWith(new Date(realTime() - 2000));

  leave();
  sleep(10 * MINUTE);
  comeBack();
  await live(0);
  expect(time.nowMs).toBe(realTime());

  leave();
  setClock(14 * MINUTE);
  comeBack();
  // Right even before the backend has answered: a changed device clock doesn't move the game's
  // time.
  expect(time.nowMs).toBe(realTime());
  await live(0);
  setClock(-DAY_MS);
  await live(MINUTE);
  expect(time.nowMs).toBe(realTime());
  // One question for each of the four jumps, two by sleep and two by the clock.
  expect(discover).toHaveBeenCalledTimes(4);

  since();
  stopped = "elsewhere";
  sleep(8 * HOUR_MS);
  comeBack();
  await live(5000);
  expect(since()).toEqual([]);
  stopped = null;
  network.isOnline = false;
  sleep(8 * HOUR_MS);
  await live(5000);
  expect(since()).toEqual([]);
  network.isOnline = true;
  await live(5000);
  // Offline, nothing was asked. Once the network is back, play time is banked before the clock is
  // put right, so that the sleep isn't counted, and then it is looked up who plays before the
  // restart.
  expect(since()).toEqual(["bank", "look", "restart"]);
});

test("the frame rate is reported once a minute, without the time in which nobody looked", () => {
  let now = 0;
  let nextFrame = () => {};
  let show: (visible: boolean) => void = () => {};
  const counted = vi.spyOn(Stats, "Count");
  const draw = (seconds: number, rate: number) => {
    for (let frame = 0; frame < seconds * rate; frame++) {
      now += 1000 / rate;
      nextFrame();
    }
  };
  undo.push(
    replaceService(runtime, { monotonic: () => now }),
    replaceService(pageVisibility, {
      onChange: (listener) => {
        show = listener;
        return () => {};
      },
    }),
  );

  const tracker = new FpsTracker();
  tracker.start();
  expect(Log.Info).not.toHaveBeenCalled();
  vi.stubGlobal("requestAnimationFrame", (callback: () => void) => {
    nextFrame = callback;
    return 1;
  });
  tracker.start();
  draw(50, 50);
  show(false);
  now += 10_000;
  show(true);
  // With the 10 hidden seconds the minute would be full, and there would be a report by now.
  expect(counted).not.toHaveBeenCalled();

  draw(40, 50);
  draw(10.5, 20);
  // 40 seconds at 50 and 10 at 20 give (2000 + 200) / 50 = 44. With the 50 seconds from before the
  // pause it would be 47.
  expect(counted.mock.calls).toEqual([["fps", { average: 44, min: 20 }]]);
});
