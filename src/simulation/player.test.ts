/*
 * Checks the parts of `Player` that depend on the clock, on recent play and on change signals.
 * Worlds come from `startTestWorld`, and where a factor is calculated, a mocked queue shows that
 * it is handed on as a command.
 */
import { effect } from "@preact/signals";
import { expect, test, vi } from "vitest";
import { provide } from "../core/services";
import { DAY_MS } from "../core/timeUnits";
import { RequirementType } from "../schema/generated/game_pb";
import { playerValue } from "./playerSignals";
import { startTestWorld } from "./testWorld";

const now = 1_750_000_000_000;

test("ad-free days are counted up: the last moment is still a day", () => {
  const left = (ms: number) => {
    const until = now + ms;
    // Whole seconds and the rest in nanoseconds, so that a single millisecond survives.
    const adFreeDate = { seconds: BigInt(Math.floor(until / 1000)), nanos: (until % 1000) * 1_000_000 };
    const player = startTestWorld({ now, player: { adFreeDate } });
    return [player.getAdFreeDaysRemaining(), player.areAdsCurrentlyDisabled()];
  };
  // One millisecond more than a day already shows 2 days. At 0 the time is over, and a past date
  // does not go below 0.
  expect([1, DAY_MS, DAY_MS + 1, 0, -DAY_MS].map(left)).toEqual([
    [1, true],
    [1, true],
    [2, true],
    [0, false],
    [0, false],
  ]);
});

/**
 * The second range has no upper end. A goal of 10 becomes 5 in the first and 20 in the second.
 */
const modValues = [
  { minThreshold: 0, maxThreshold: 4, value: 0.5 },
  { minThreshold: 5, value: 2 },
];
// Without days, or with fewer than `minDays`, the low factor applies. The last two rows mark the
// border: an average of 5 reaches the second range, while 14 / 3, about 4.67, stays in the first.
test.each([
  { recent: [], average: {}, goal: 5 },
  { recent: [9, 9], average: { minDays: 3 }, goal: 5 },
  { recent: [1, 9, 9], average: { avgDays: 2 }, goal: 20 },
  { recent: [1, 5, 9], average: {}, goal: 20 },
  { recent: [1, 4, 9], average: {}, goal: 5 },
])("who played $recent turns of late gets a goal of $goal instead of 10", ({ recent, average, goal }) => {
  const enqueue = vi.fn(async () => ({}));
  provide("simulation", { enqueue } as never);
  const calcMethod = { case: "dailyTurnsAvg", value: average } as const;
  const player = startTestWorld({
    templates: { 1: { engagementMod: { modValues, calcMethod } } },
    player: { recentDaysTurnsPlayed: recent },
  });
  expect(player.getValueModifiedByEngagement(10, 1, "ach")).toBe(goal);
  expect(enqueue).toHaveBeenCalledOnce();
  // The mocked queue stores nothing, so the factor is set by hand. The stored 3 then wins over
  // what the turns would give.
  player.proto.engagementModValues.ach = 3;
  expect(player.getValueModifiedByEngagement(10, 1, "ach")).toBe(30);
});

test("a goal stays as it is for a player whom its scaling does not concern", () => {
  const requirements = [{ requirementType: RequirementType.Unachieveable }];
  const player = startTestWorld({ templates: { 1: { engagementMod: { modValues, requirements } } } });
  // First the requirements fail, then the template does not exist.
  expect(player.getValueModifiedByEngagement(10, 1)).toBe(10);
  expect(player.getValueModifiedByEngagement(10, 404)).toBe(10);
});

test("what shows a value is drawn again when that value changes, and only then", () => {
  const player = startTestWorld({ templates: { 1: { resource: {} } } });
  const balance = playerValue((current) => current.getResourceValueWithExpiring(1));
  const draw = vi.fn();
  // An effect runs once when it is created, which explains the first 0.
  effect(() => draw(balance.value));
  player.setFlag("seen");
  player.incrementCounter("wins");
  // Neither a flag, nor a counter, nor a grant of nothing changes the balance, so none of them may
  // cause a redraw.
  player.grantResource(1, 0);
  expect(draw.mock.calls).toEqual([[0]]);
  player.grantResource(1, 5);
  expect(draw.mock.calls).toEqual([[0], [5]]);
});
