// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from "vitest";
import { Stats } from "../core/stats/stats";
import { runtime } from "../platform/runtime";
import { reportGlobalPanic, watchForPanics } from "./panics";

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it("counts an error once in ten seconds, by its whole text", () => {
  let now = 0;
  vi.spyOn(runtime, "now").mockImplementation(() => now);
  const counted = vi.spyOn(Stats, "Count");
  const long = "x".repeat(800);
  // Two of the four count: the empty text is dropped and the last repeats the second. The one with
  // "!" differs only after the 500 characters that are sent, so it is the whole text that is
  // compared.
  for (const message of ["", long, `${long}!`, long]) reportGlobalPanic(message);
  now = 9999;
  reportGlobalPanic(long);
  expect(counted).toHaveBeenCalledTimes(2);
  // The limit itself is no longer within the ten seconds: 10,000 - 0 isn't less than 10,000, while
  // 9999 was.
  now = 10_000;
  reportGlobalPanic(long);
  expect(counted.mock.calls.map(([, props]) => String(props?.message).length)).toEqual([500, 500, 500]);
});

it("counts what breaks while the page is being left only if it stays", async () => {
  vi.useFakeTimers();
  const counted = vi.spyOn(Stats, "Count");
  watchForPanics();
  dispatchEvent(new Event("beforeunload"));
  dispatchEvent(new ErrorEvent("error", { message: "NetworkError" }));
  // The report waits to learn whether the page stays, which takes more than 9 and at most 10
  // seconds.
  await vi.advanceTimersByTimeAsync(9000);
  expect(counted).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(counted).toHaveBeenCalledWith("panic", { message: "NetworkError" });
});
