import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../core/log";
import { provide } from "../core/services";
import { Stats } from "../core/stats/stats";
import { TimeManager } from "../core/timeManager";
import { appState } from "../platform/appState";
import { pageVisibility } from "../platform/pageVisibility";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import type { PlayerCommand } from "../schema/generated/game_pb";
import { SessionManager } from "./sessionManager";
import { FpsTracker } from "./startUp/fpsTracker";

const MINUTE = 60_000;
const undo: (() => void)[] = [];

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

test("play time is banked each minute and on leaving, and a long absence starts the game anew", async () => {
  const done: string[] = [];
  const doing = (what: string) => () => void done.push(what);
  const since = () => done.splice(0);
  const gameState = { isPlayerLoaded: false };
  const localNotifications = { initialized: true, doFullSchedule: () => Promise.reject("no plugin") };
  provide("gameState", gameState as never);
  const time = new TimeManager();
  time.synchronize(`${Date.now()}000000`);
  provide("time", time);
  provide("localNotifications", localNotifications as never);
  provide("pushNotifications", { clearBadge: doing("clear badge") } as never);
  provide("simulation", {
    enqueue: async ({ PlayerCommandInternal: { case: name } }: PlayerCommand) =>
      void done.push(name === "startSession" ? "start" : "bank"),
    forceSaveNow: async () => void done.push("save"),
  } as never);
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
  leave();
  expect(since()).toEqual(["save"]);

  gameState.isPlayerLoaded = true;
  comeBack();
  expect(since()).toEqual(["start", "clear badge"]);
  vi.advanceTimersByTime(2 * MINUTE + 20_000);
  leave();
  expect(since()).toEqual(["bank", "bank", "bank", "save"]);
  await vi.advanceTimersByTimeAsync(15 * MINUTE - 1);
  expect(Log.Warn).toHaveBeenCalledWith("[SessionManager] doFullSchedule on suspend failed: no plugin");
  leave();
  expect(since()).toEqual(["save"]);
  vi.advanceTimersByTime(15 * MINUTE - 1);
  comeBack();
  expect(since()).toEqual(["start", "clear badge"]);
  leave();
  vi.setSystemTime(Date.now() + 10 * MINUTE); // asleep, and all else with it
  comeBack();
  expect(time.nowMs).toBe(Date.now());
  since();
  leave();
  vi.advanceTimersByTime(15 * MINUTE);
  vi.setSystemTime(1_700_000_000_000);
  comeBack();
  expect(since()).toEqual(["bank", "save", "restart"]);

  comeBack();
  session.dispose();
  vi.advanceTimersByTime(5 * MINUTE);
  expect(since()).toEqual(["start", "clear badge", "bank", "ended", "ended"]);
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
  expect(counted).not.toHaveBeenCalled();

  draw(40, 50);
  draw(10.5, 20);
  expect(counted.mock.calls).toEqual([["fps", { average: 44, min: 20 }]]);
});
