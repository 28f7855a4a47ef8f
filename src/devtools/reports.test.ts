/*
 * Checks the pure helpers behind the developer dialogs: how times, averages, overrides, start-up
 * steps and ad reports are worked out and worded. The last test differs, for it starts a test
 * world and runs the whole list of requirements on its player.
 */
import { expect, test, vi } from "vitest";
import { Log } from "../core/log";
import { provide } from "../core/services";
import { startTestWorld } from "../simulation/testWorld";
import { describeAdEvent, describeAdUnit } from "./adReports";
import { averageOfTwoDays, bucketOf } from "./dialogs/DeveloperEngagementModDialog";
import { readTimings } from "./dialogs/InitTimingDialog";
import { readOverrides } from "./dialogs/RemoteConfigOverrideDialog";
import { runRequirementCases } from "./dialogs/RequirementsTestDialog";
import { formatOffset } from "./dialogs/TimeOffsetDialog";
import { formatUnits } from "./kit";

test.each([
  [0, "0s"],
  [59, "59s"],
  [3661, "1h 1m 1s"],
  [86_400, "1d"],
])("%d seconds of play are told as %s", (seconds, text) => {
  expect(formatUnits(seconds, "s")).toBe(text);
});

// Only exactly 0 is "None"; 59,999 ms is less than a minute but keeps its sign. 90,000,000 ms are
// 90,000 s, which is 86,400 + 3,600, so a day and an hour.
test.each([
  [0, "None"],
  [59_999, "+0m"],
  [90_000_000, "+1d 1h"],
  [-600_000, "-10m"],
  [-86_400_000, "-1d"],
])("a clock that is off by %d ms shows %s", (ms, text) => {
  expect(formatOffset(ms)).toBe(text);
});

// The average is rounded down, 20.5 to 20, and a single day stands for itself. Of three days the
// last two count: (30 + 60) / 2 is 45. The rows also pin the borders: 20 and 21 part A from B, 100
// is C and 101 is D.
test.each([
  [[], 0, "A"],
  [[20, 21], 20, "A"],
  [[21], 21, "B"],
  [[5, 30, 60], 45, "B"],
  [[100, 100], 100, "C"],
  [[101, 101], 101, "D"],
])("days with %j turns make an average of %d, in bucket %s", (days, average, bucket) => {
  expect(averageOfTwoDays(days)).toBe(average);
  expect(bucketOf(average)).toBe(bucket);
});

test("overrides are whole numbers that the player's state can hold", () => {
  const stored = { kept: 1, broken: 2, tooLarge: 3, removed: 4 };
  // 2147483648 is one more than a signed 32-bit number can hold. Unusable texts leave the stored
  // value as it was, or add nothing if there is none; a blank removes the entry.
  const inputs = {
    kept: "1",
    broken: "1.5",
    tooLarge: "2147483648",
    removed: " ",
    added: "-7",
    nonsense: "x",
  };
  expect(readOverrides(inputs, stored)).toEqual({ kept: 1, broken: 2, tooLarge: 3, added: -7 });
});

// Starts are counted from the earliest one, so 1300 becomes 300 after 1000. A step that never
// ended is left out.
test("start-up steps stand in the order in which they began", () => {
  const steps = [
    { id: "second", startTime: 1300, completeTime: 1310 },
    { id: "first", startTime: 1000, completeTime: 2000 },
    { id: "never ended", startTime: 1000 },
  ];
  expect(readTimings(steps)).toEqual([
    { id: "first", start: 0, duration: 1000 },
    { id: "second", start: 300, duration: 10 },
  ]);
});

const unit = { adUnitId: "ad1", friendlyName: "RewardedVideo", loadAttempts: 2, loaded: false };

// The clock stands at 100,000 ms: an error at 30,000 is 70 s old, told as 1m10s. The 59.2 s until
// the retry are rounded up to 60, and a retry time already past gives 0s.
test.each([
  [{ cpm: 5 }, "⏳ RewardedVideo\n   loads: 2\n   ad1"],
  [{ loaded: true, cpm: 12.345 }, "✅ RewardedVideo — $12.35 eCPM\n   loads: 2\n   ad1"],
  [
    { lastError: "-5001", lastErrorTime: 30_000, nextRetryAt: 159_200 },
    "❌ RewardedVideo\n   loads: 2 · err -5001 (No network connectivity) 1m10s ago · retry in 60s\n   ad1",
  ],
  [
    { lastError: "7", lastErrorTime: 99_000, nextRetryAt: 99_000 },
    "❌ RewardedVideo\n   loads: 2 · err 7 (Unknown (7)) 1s ago · retry in 0s\n   ad1",
  ],
])("an ad unit with %j is described", (state, text) => {
  const status = { lastError: undefined, lastErrorTime: undefined, nextRetryAt: undefined, cpm: undefined };
  // Later spreads win, so a row's own state overrides the shared unit, as `loaded: true` does.
  expect(describeAdUnit({ ...status, ...unit, ...state }, 100_000)).toBe(text);
});

test("an ad's event is told with all that it brings", () => {
  const event = { adUnitId: "ad1", errorCode: 204, networkName: "Sea" };
  expect(describeAdEvent("OnInterstitialLoadFailedEvent", event)).toBe(
    "InterstitialLoadFailed\nad1\nerror 204 (No fill (no ad available))\nnetwork: Sea",
  );
});

test("a hundred requirements are tried on the player", () => {
  vi.spyOn(Log, "Info").mockImplementation(() => {});
  const warnings = vi.spyOn(Log, "Warn").mockImplementation(() => {}).mock.calls;
  // A fixed time and install date keep the results the same on whatever day the test runs.
  startTestWorld({ now: 1_800_000_000_000, player: { installDate: { seconds: 1_750_000_000n } } });
  provide("gameConstants", { isReleaseBuild: false } as never);
  const results = runRequirementCases();
  // Gives positions counted from 1, so a case inserted in the middle of the list shifts the
  // numbers expected below.
  const rows = (outcome: string) =>
    results.flatMap((result, index) => (result.outcome === outcome ? index + 1 : []));
  expect(results).toHaveLength(100);
  expect(new Set(results.map(({ label }) => label)).size).toBe(100);
  expect(rows("err")).toEqual([]);
  // These rows must be among the true ones; more may be, so the other cases are not tied to an
  // outcome here.
  expect(rows("true")).toEqual(expect.arrayContaining([1, 2, 39, 40, 73, 75, 77, 80, 81, 82]));
  expect(rows("false")).toEqual(expect.arrayContaining([3, 5, 47, 74, 76, 78, 83, 84]));
  // A requirement that is merely warned about as unknown would not show up as an error, so the
  // collected warnings are searched too.
  expect(warnings.flat().filter((text) => text.includes("unknown"))).toEqual([]);
});
