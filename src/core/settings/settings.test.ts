/*
 * Tests settings files from the parsing of lines up to the values read from them, and also
 * addresses and version numbers. Before each test the runtime gets a clock that stands still and a
 * `fetch` that answers with `file`. A test therefore sets `file` first and calls `init`
 * afterwards; `constants` does both for GameConstants.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import { ApplicationVersion } from "../applicationVersion";
import { Log } from "../log";
import { withScheme } from "./buildSettings";
import { Environment } from "./environment";
import { GameConstants } from "./gameConstants";
import { parseSettings } from "./settingsFile";

/**
 * Null stands for a file that isn't there and is answered with 404.
 */
let file: string | null;
let restore: () => void;

beforeEach(() => {
  vi.spyOn(Log, "Warn");
  restore = replaceService(runtime, {
    now: () => Date.parse("2025-01-03T00:00:00Z"),
    // `file` is read when the request comes, not when the replacement is made, so each test can
    // still choose it.
    fetch: async () => new Response(file, { status: file === null ? 404 : 200 }),
  });
});
afterEach(() => {
  restore();
  vi.restoreAllMocks();
});

async function constants(text: string | null) {
  file = text;
  const loaded = new GameConstants();
  await loaded.init();
  return loaded;
}

test("lines of a settings file", () => {
  // "=x" has nothing before its sign and the bare "VERSION" has no sign, so both are skipped.
  // "A=b=c" is split at the first sign only, and of two equal keys the later wins.
  const text = "VERSION = 1.2.3 \r\n=x\nVERSION\nA=b=c\nTWICE=1\nTWICE=2";
  expect([...parseSettings(text)]).toEqual([
    ["VERSION", "1.2.3"],
    ["A", "b=c"],
    ["TWICE", "2"],
  ]);
});

test.each([
  ["GAME_DATA_VERSION=0", "gameDataVersion", 11],
  ["GAME_DATA_VERSION=abc", "gameDataVersion", 11],
  ["GAME_DATA_VERSION=12x", "gameDataVersion", 12],
  ["IS_RELEASE_BUILD=TRUE", "isReleaseBuild", true],
  ["IS_RELEASE_BUILD=yes", "isReleaseBuild", false],
  ["ENV_NAME=Prod", "appEnvironment", "prod"],
  ["ENV_NAME=Prod", "doSimulatedAds", false],
  ["ENV_NAME=staging", "doSimulatedAds", true],
  ["", "appEnvironment", "dev"],
] as const)("constants: %s gives %s = %s", async (text, name, value) => {
  expect((await constants(text))[name]).toBe(value);
});

// A 404 becomes an empty text, not an error, so the branch of `loadSettings` that warns is never
// reached.
test("a missing file leaves the defaults, without a warning", async () => {
  expect((await constants(null)).appId).toBe(0);
  expect(Log.Warn).not.toHaveBeenCalled();
});

// Three ways to lose an answer: no connection, a status of 500 or more, and a body that neither
// delivers nor closes, which only a time limit can end.
test.each([
  ["gets lost", async () => Promise.reject(new Error("offline"))],
  ["comes from a server that is busy", async () => new Response("busy", { status: 503 })],
  ["never ends", async () => new Response(new ReadableStream())],
])("a file whose first answer %s is asked for again", async (_, loseFirst) => {
  // Must come before the loading starts, or its timers would be real ones and the test would have
  // to wait for them.
  vi.useFakeTimers();
  // Only the first call is lost. Each later one makes a new Response, because a body can be read
  // only once.
  const fetch = vi.fn(async () => new Response("APP_ID=7")).mockImplementationOnce(loseFirst);
  runtime.fetch = fetch;
  const loading = constants("");
  await vi.runAllTimersAsync();
  expect((await loading).appId).toBe(7);
  expect(fetch).toHaveBeenCalledTimes(2);
  // "reload" makes the browser ask the server again instead of answering from its cache.
  expect(fetch).toHaveBeenLastCalledWith("/gameconstants.txt", expect.objectContaining({ cache: "reload" }));
  vi.useRealTimers();
});

// Measured against the fixed clock: 90 seconds are cut to 1 minute, and 49 hours to 2 days.
test.each([
  ["2025-01-02T23:59:59Z", "(1 Seconds Ago)"],
  ["2025-01-02T23:58:30Z", "(1 Minute Ago)"],
  ["2025-01-02T22:00:00Z", "(2 Hours Ago)"],
  ["2024-12-31T23:00:00Z", "(2 Days Ago)"],
])("a build of %s says %s", async (builtOn, age) => {
  file = `VERSION=1.0.107\nBUILT_ON=${builtOn}`;
  const environment = new Environment();
  await environment.init();
  // Only the beginning and the end are compared, for the date between them follows the language
  // and time zone of the machine.
  expect(environment.versionText).toMatch(/^1\.0\.107 - Built /);
  expect(environment.versionText.endsWith(age)).toBe(true);
});

test.each([
  ["play.example.com", "https://play.example.com"],
  ["play.example.com/", "https://play.example.com"],
  ["http://localhost:4170/game//", "http://localhost:4170/game"],
])("the address %s leads to %s", (given, address) => {
  expect(withScheme(given)).toBe(address);
});

// Leading zeros and what follows the third number are dropped. A text that can't be read gives
// 0.0.0 and exactly one warning.
test.each([
  ["1.0.107", "1.0.107", true],
  ["01.002.3", "1.2.3", true],
  [" 1.2.3-rc.4", "1.2.3", true],
  ["unknown", "0.0.0", false],
  ["1.x.3", "0.0.0", false],
  ["", "0.0.0", false],
])("version %j reads as %s", (text, shown, isValid) => {
  const version = ApplicationVersion.parse(text);
  expect([version.toVersionString(), version.isValid]).toEqual([shown, isValid]);
  expect(Log.Warn).toHaveBeenCalledTimes(isValid ? 0 : 1);
});

// As text, "1.10.0" would come before "1.9.9". The last two checks compare a version with itself:
// it is at least itself, but not after itself.
test("versions are ordered by number, not by text", () => {
  const [nine, ten] = ["1.9.9", "1.10.0"].map(ApplicationVersion.parse) as [
    ApplicationVersion,
    ApplicationVersion,
  ];
  expect([ten.isAfter(nine), nine.isAtLeast(ten), ten.isAfter(ten), ten.isAtLeast(ten)]).toEqual([
    true,
    false,
    false,
    true,
  ]);
});
