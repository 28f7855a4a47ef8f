/*
 * Tests SoundManager together with the phone's engine, on a native audio that is played by the
 * test. Names put into `broken` make loading fail, or "engine" the configuring, and `played`
 * gathers what really came to sound. `comeBack` holds the listener for the app's return, so a test
 * can resume the app by calling it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appState } from "../../platform/appState";
import { device } from "../../platform/device";
import { nativeAudio } from "../../platform/nativeAudio";
import { replaceService } from "../../platform/replaceService";
import { Log } from "../log";
import { SfxId } from "./sfxId";
import { SoundManager } from "./soundManager";

const broken = new Set<string>();
const played: string[] = [];
const undo: (() => void)[] = [];
/**
 * A timer runs only after the promise steps already waiting, so by then a sound has been loaded
 * and played.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
const errors = () => vi.mocked(Log.Error).mock.calls.flat();
let comeBack: () => void = () => {};
let sounds: SoundManager;

beforeEach(() => {
  broken.clear();
  played.length = 0;
  vi.spyOn(Log, "Error");
  undo.push(
    replaceService(device, { isNative: true }),
    replaceService(appState, {
      onResume: async (listener) => {
        comeBack = listener;
        return () => {};
      },
    }),
    replaceService(nativeAudio, {
      configure: async () => {
        if (broken.has("engine")) throw new Error("busy");
      },
      preload: async (id) => {
        // This refusal must count as loaded: with two other sounds broken, 57 of 59 are ready, not
        // 56.
        if (id === SfxId.Win) throw new Error("Audio Asset already exists");
        if (broken.has(id)) throw new Error("no such file");
      },
      play: async (id) => void played.push(id),
    }),
  );
  // Made after the replacements, because the manager chooses its engine from `device.isNative`
  // while it is constructed.
  sounds = new SoundManager();
});
afterEach(() => {
  for (const restore of undo.splice(0)) restore();
  vi.restoreAllMocks();
});

test("a sound that failed to load is tried again when it is needed, and when the player returns", async () => {
  broken.add(SfxId.ChestOpen).add(SfxId.Lose);
  await sounds.initNativeAudio();
  expect(errors().at(-1)).toBe("[SoundManager] Native audio partial — 57/59 assets preloaded (2 failed)");
  sounds.playSfx(SfxId.ChestOpen);
  await settled();
  expect(played).toEqual([]);

  broken.clear();
  sounds.playSfx(SfxId.ChestOpen);
  await settled();
  comeBack();
  await settled();
  // Broken again on purpose: Lose can only sound now if the return, not this request, has loaded
  // it.
  broken.add(SfxId.Lose);
  sounds.playSfx(SfxId.Lose);
  await settled();
  expect(played).toEqual([SfxId.ChestOpen, SfxId.Lose]);
});

test("without the engine nothing sounds; the next sound starts it again", async () => {
  broken.add("engine");
  await sounds.initNativeAudio();
  expect(errors()).toEqual(["[SoundManager] Native audio configure failed: Error: busy"]);
  broken.clear();
  // The engine isn't configured yet, so this request first runs the whole preparation.
  sounds.playSfx(SfxId.Win);
  await settled();
  expect(played).toEqual([SfxId.Win]);
});

test("muting also silences the sound that is still loading", async () => {
  sounds.playSfx(SfxId.Win);
  // Falls while Win is still loading, so the second look at the mute, after the load, has to stop
  // it. Lose is turned away at once.
  sounds.sfxMuted = true;
  sounds.playSfx(SfxId.Lose);
  await settled();
  expect(played).toEqual([]);
});
