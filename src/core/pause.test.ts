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

test.each<[string, (() => Promise<string>)[], string, number]>([
  ["an answer is enough", [comes(100, "first")], "first", 100],
  ["one that got lost is asked for again", [fails(100, "lost"), comes(100, "second")], "second", 1200],
  ["so is one that is as good as none", [comes(100, "none"), comes(100, "second")], "second", 1200],
  ["one that never comes is not waited for", [comes(NEVER, ""), comes(100, "second")], "second", 7100],
  ["one that is only late still counts", [comes(8000, "first"), comes(8000, "second")], "first", 8000],
  ["also when the second gets lost", [comes(8000, "first"), fails(100, "lost")], "first", 8000],
  ["where none comes, the last says why", [fails(8000, "first"), fails(3000, "second")], "second", 10_000],
])("%s", async (_, requests, expected, after) => {
  const begun = Date.now();
  const asked = twice(
    () => requests.shift()!(),
    (answer) => answer !== "none",
  );
  const end = asked.catch((error) => error).then((answer) => [answer, Date.now() - begun]);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await end).toEqual([expected, after]);
});
