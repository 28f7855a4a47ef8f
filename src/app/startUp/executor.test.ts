/*
 * Runs the executor under fake timers and checks the order of steps, timeouts, failures and
 * progress reports. `step` builds an action, `run` feeds a list of them to a new executor and lets
 * simulated time pass, and the tests compare the result and the reports with times worked out by
 * hand. Console output is silenced because the executor logs every completed or failed step.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Stats } from "../../core/stats/stats";
import { DependencyExecutor, type InitAction, type InitProgress } from "./executor";

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ["log", "warn", "error"] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Stands for a step that hangs, which only a timeout can end.
 */
const never = () => new Promise(() => {});
const after = (ms: number) => () => new Promise((resolve) => setTimeout(resolve, ms));
const step = (id: string, execute: () => unknown, options: Partial<InitAction> = {}): InitAction => ({
  id,
  description: "loading_text_ellipsis",
  execute,
  ...options,
});

/** Lets ten minutes go by. */
async function run(steps: InitAction[]) {
  const executor = new DependencyExecutor();
  for (const each of steps) executor.add(each);
  const reports: InitProgress[] = [];
  let ended = false;
  const result = executor.execute((report) => {
    // Steps still under way when a run fails must report nothing afterwards.
    expect(ended).toBe(false);
    reports.push(report);
  });
  result.then(() => {
    ended = true;
  });
  // Time has to move before the result is awaited, for with fake timers no step that needs a timer
  // would ever end by itself.
  await vi.advanceTimersByTimeAsync(600_000);
  return { result: await result, reports };
}

it("starts each step once those before it are complete, side by side", async () => {
  const begun: [string, number][] = [];
  const noted = (id: string, ms: number, dependencies?: string[]) =>
    step(
      id,
      () => {
        begun.push([id, Date.now() - start]);
        return after(ms)();
      },
      { dependencies },
    );
  const start = Date.now();
  const { result, reports } = await run([
    noted("last", 10, ["slow", "quick"]),
    noted("slow", 50),
    noted("quick", 10),
    noted("next", 10, ["quick"]),
  ]);
  // "last" needs both "slow" and "quick", so it waits until 50 and ends at 60, the total time.
  // "next" needs only "quick" and begins at 10.
  expect(begun).toEqual([
    ["slow", 0],
    ["quick", 0],
    ["next", 10],
    ["last", 50],
  ]);
  expect(result).toMatchObject({ succeeded: true, totalTimeMs: 60 });
  expect(result.completedActions.map(({ id }) => id)).toEqual(["quick", "next", "slow", "last"]);
  // A report comes at each start and each end, and one finished step of four is 25 percent. The
  // two zeros are the first starts; the later pairs are an end followed by the start it made
  // possible.
  expect(reports.map(({ percentage }) => percentage)).toEqual([0, 0, 25, 25, 50, 75, 75, 100]);
});

it.each<[string, InitAction, string]>([
  ["fails", step("a", () => Promise.reject("no luck")), "a failed: no luck"],
  ["takes too long", step("a", never, { timeoutMs: 5000 }), "a timed out after 5000ms"],
])("ends when a step %s that the game needs", async (_, action, failureMessage) => {
  // "c" would need 9000 ms and is still running when "a" ends the run after 0 or 5000 ms. It must
  // therefore be missing from the completed steps and from the counted events.
  const counted = vi.spyOn(Stats, "Count");
  const later = vi.fn();
  const { result } = await run([action, step("b", later, { dependencies: ["a"] }), step("c", after(9000))]);
  expect(result).toMatchObject({
    succeeded: false,
    failedAction: action,
    failureMessage,
    completedActions: [],
  });
  expect(later).not.toHaveBeenCalled();
  expect(counted.mock.calls).toEqual([["load_step_failed", { action: "a", message: failureMessage }]]);
});

it("goes on without a step that the game can do without", async () => {
  const counted = vi.spyOn(Stats, "Count");
  const optional = { critical: false };
  // An optional step that fails still counts as complete for those after it. "next" can thus begin
  // once "endless" has used up its default 30 seconds.
  const { result } = await run([
    step("broken", () => Promise.reject("x".repeat(600)), optional),
    step("endless", never, optional),
    step("next", () => {}, { dependencies: ["broken", "endless"] }),
  ]);
  expect(result.succeeded).toBe(true);
  const failure = counted.mock.calls.find(([action]) => action === "load_step_failed")![1]!;
  // The 600 letters and the words around them are cut to the limit for a counted message.
  expect(failure.message).toHaveLength(500);
});

it("gives the player all the time they need to answer", async () => {
  let isFormOpen = true;
  setTimeout(() => {
    isFormOpen = false;
  }, 200_000);
  // The step lasts 201 seconds with a limit of 5, but the first 200 belong to the player, so
  // hardly any of the limit is used.
  const form = step("form", after(201_000), { timeoutMs: 5000, isWaitingForPlayer: () => isFormOpen });
  // Taking seconds from infinity leaves infinity, so this step has no limit at all.
  const prompt = step("prompt", after(500_000), { timeoutMs: Number.POSITIVE_INFINITY });
  expect((await run([form, prompt])).result.succeeded).toBe(true);
});

it("names the steps that wait for something that never comes", async () => {
  const { result } = await run([
    step("a", after(10)),
    step("b", () => {}, { dependencies: ["nobody"] }),
    step("c", () => {}, { dependencies: ["b"] }),
  ]);
  // No step failed by itself, so none is named. "c" is listed too, though it waits only for "b".
  expect(result.failedAction).toBeUndefined();
  expect(result.failureMessage).toBe("Deadlock: unable to execute [b, c] — check dependency wiring");
});

it("is done at once without steps", async () => {
  const { result, reports } = await run([]);
  // With no steps there is no report either, so the percentage is never worked out from zero of
  // zero.
  expect([result, reports]).toEqual([{ succeeded: true, totalTimeMs: 0, completedActions: [] }, []]);
});
