/*
 * Checks the game clock, the preferences, the kept notes and the online flag against a platform
 * made of plain variables. One map, `stored`, stands behind both the web storage and the key-value
 * store, so a test can plant a text there before an object starts and read afterwards what it
 * wrote. The setup replaces the platform services before each test and collects the functions that
 * put them back, which the teardown runs.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { keyValueStore } from "../platform/keyValueStore";
import { type NetworkStatus, network } from "../platform/network";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import { storageOn } from "../platform/testStorage";
import { webStorage } from "../platform/webStorage";
import { KeptMap } from "./keptMap";
import { Log } from "./log";
import { NetworkManager } from "./networkManager";
import { Preferences } from "./preferences";
import { buildSettings } from "./settings/buildSettings";
import { TimeManager } from "./timeManager";

const stored = new Map<string, string>();
let device = 0;
let monotonic = 0;
/**
 * A test may add restorers of its own, as the network test does, and the teardown runs them with
 * the rest.
 */
const undo: (() => void)[] = [];

beforeEach(() => {
  stored.clear();
  vi.spyOn(Log, "Info");
  vi.spyOn(Log, "Warn");
  // The clocks are read at each call, so a test moves time just by assigning `device` or
  // `monotonic`.
  undo.push(
    replaceService(runtime, { now: () => device, monotonic: () => monotonic }),
    replaceService(webStorage, storageOn(stored)),
    replaceService(keyValueStore, {
      get: async (key) => stored.get(key) ?? null,
      set: async (key, value) => void stored.set(key, value),
    }),
  );
});
afterEach(() => {
  // `splice(0)` empties the list as it hands it over, so no restorer runs again after a later
  // test.
  for (const restore of undo.splice(0)) restore();
  vi.restoreAllMocks();
});

describe("the game clock", () => {
  test("follows the server once it was told, whatever the player does to their device", () => {
    const time = new TimeManager();
    device = 5;
    time.setTimeOffset(1000);
    // Before the server's time is known the offset doesn't count: 5, not 1005.
    expect(time.nowMs).toBe(5);
    monotonic = 100.5;
    time.synchronize("1750000000123999999");
    monotonic = 1101;
    device = -3_600_000;
    // The nanoseconds are cut to 1750000000123 ms before 1000.5 ms of monotonic time are added.
    // One 1000 is that elapsed time, the other the offset. Cutting only the final sum would give
    // one millisecond more, and the device's jump back by an hour leaves no trace.
    expect(time.nowMs).toBe(1750000000123 + 1000 + 1000);
  });

  test("an offset is kept and announced, but not in a release", () => {
    const time = new TimeManager();
    time.synchronize("0");
    const heard = vi.fn();
    const stop = time.onOffsetChanged(heard);
    time.setTimeOffset(86_400_000);
    stop();
    // Stopping twice must do no harm. The 7 set afterwards is stored but no longer heard.
    stop();
    time.setTimeOffset(7);
    expect(heard).toHaveBeenCalledTimes(1);
    expect(stored.get(buildSettings.clockOffsetKey)).toBe("7");

    const release = new TimeManager();
    release.isReleaseBuild = true;
    release.synchronize("0");
    // The stored 7 is ignored in a release, and the 9 below doesn't replace it.
    expect(release.timeOffsetMs).toBe(0);
    release.setTimeOffset(9);
    expect(stored.get(buildSettings.clockOffsetKey)).toBe("7");
  });

  test("a time that is no number stops the start; a missing one changes nothing", () => {
    const time = new TimeManager();
    expect(() => time.synchronize("soon")).toThrow();
    time.synchronize("");
    expect(time.synchronized).toBe(false);
  });
});

describe("preferences", () => {
  const document = () => JSON.parse(stored.get("player_preferences") ?? "null");

  test("a value set before the stored document was read joins it", async () => {
    stored.set("player_preferences", '{"SFXMuted":true,"Language":"de"}');
    const preferences = new Preferences();
    preferences.SetString("Language", "fr");
    // Nothing is written before `init`, or the one early value would wipe out `SFXMuted`.
    // Afterwards the early "fr" wins over the stored "de".
    expect(document()).toEqual({ SFXMuted: true, Language: "de" });
    await preferences.init();
    expect(document()).toEqual({ SFXMuted: true, Language: "fr" });
    expect(preferences.GetBool("SFXMuted", false)).toBe(true);
    // A stored boolean doesn't count as a number, so the default 4 comes back.
    expect(preferences.GetInt("SFXMuted", 4)).toBe(4);
  });

  test.each(["{", "[1]", "null"])("the document %s starts anew, with a warning", async (text) => {
    stored.set("player_preferences", text);
    const preferences = new Preferences();
    await preferences.init();
    expect(Log.Warn).toHaveBeenCalledTimes(1);
    preferences.SetInt("PlayerAvatar", 3);
    expect(document()).toEqual({ PlayerAvatar: 3 });
  });
});

test("two pages keep their notes in one place, and neither takes the other's away", () => {
  const open = () => {
    const notes = new KeptMap<string, number>();
    notes.open("notes");
    return notes;
  };
  const [one, other] = [open(), open()];
  one.set("a", 1);
  other.set("b", 2);
  one.delete("a");
  expect([...open()]).toEqual([["b", 2]]);
  one.set("b", 2);
  other.set("b", 2);
  // An equal value isn't enough to delete: `other` wrote "b" after `one` did, so the entry stays.
  // A newly opened map has read that later entry and can remove it, and with the last entry the
  // storage key goes too.
  one.delete("b");
  expect([...open()]).toEqual([["b", 2]]);
  open().delete("b");
  expect(stored.size).toBe(0);
});

test("the online flag follows the device and tells only of changes", async () => {
  let report: (status: NetworkStatus) => void = () => {};
  const subscribe = vi.fn(async (listener: typeof report) => {
    // Keeps the manager's listener, so that the test can play the device.
    report = listener;
  });
  undo.push(
    replaceService(network, {
      getStatus: async () => ({ connected: true, connectionType: "wifi" }),
      onChange: subscribe,
    }),
  );
  const manager = new NetworkManager();
  await Promise.all([manager.init(), manager.init()]);
  expect(subscribe).toHaveBeenCalledTimes(1);
  // Going from wifi to cellular leaves the device connected, so it must not be logged; only the
  // loss of connection is.
  report({ connected: true, connectionType: "cellular" });
  report({ connected: false, connectionType: "none" });
  expect(manager.isOnline).toBe(false);
  expect(vi.mocked(Log.Info).mock.calls.flat()).toEqual([
    "[Network] initialized — connected=true type=wifi",
    "[Network] status changed: connected=false type=none",
  ]);
});
