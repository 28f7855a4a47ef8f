/*
 * Checks when `twice` asks again, whose answer counts and when the loser is aborted. `comes` and
 * `fails` build requests that settle after a set time on fake timers, so each case can compare the
 * outcome and the exact milliseconds it took.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { pause, twice } from "./pause";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const NEVER = 1e9;
const comes = (after: number, answer: string) => () => pause(after).then(() => answer);
const fails = (after: number, why: string) => () => pause(after).then(() => Promise.reject(why));

// 1200 is 100 until the first proves useless, 1000 of pause and 100 for the second; 7100 is 7000
// of patience and 100. For 10_000 the second leaves at 7000 and fails 3000 later.
test.each<[string, (() => Promise<string>)[], string, number]>([
  ["an answer is enough", [comes(100, "first")], "first", 100],
  ["one that got lost is asked for again", [fails(100, "lost"), comes(100, "second")], "second", 1200],
  ["so is one that is as good as none", [comes(100, "none"), comes(100, "second")], "second", 1200],
  ["one that never comes is not waited for", [comes(NEVER, ""), comes(100, "second")], "second", 7100],
  ["one that is only late still counts", [comes(8000, "first"), comes(8000, "second")], "first", 8000],
  ["also when the second gets lost", [comes(8000, "first"), fails(100, "lost")], "first", 8000],
  ["where none comes, the first says why", [fails(8000, "first"), fails(3000, "second")], "first", 10_000],
  ["one as good as none is better than none", [comes(100, "none"), fails(100, "lost")], "none", 1200],
])("%s", async (_, requests, expected, after) => {
  const begun = Date.now();
  const asked = twice(
    () => requests.shift()!(),
    (answer) => answer !== "none",
  );
  // Caught before the timers run, so a rejection is compared like an answer. The time is read on
  // settling, not after the 20 seconds.
  const end = asked.catch((error) => error).then((answer) => [answer, Date.now() - begun]);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await end).toEqual([expected, after]);
});

test("a request that nobody waits for any more is given up", async () => {
  const signals: (AbortSignal | null | undefined)[] = [];
  const requests = [comes(NEVER, ""), comes(100, "second")];
  const asked = twice((options) => {
    signals.push(options?.signal);
    return requests.shift()!();
  });
  // The second request left at 7000 and answers at 7100, so at 7050 both are still open.
  await vi.advanceTimersByTimeAsync(7050);
  expect(signals.map((signal) => signal?.aborted)).toEqual([false, false]);
  await vi.advanceTimersByTimeAsync(50);
  expect([await asked, signals[0]?.aborted]).toEqual(["second", true]);
});
