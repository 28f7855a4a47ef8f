import { expect, it, vi } from "vitest";
import { Stats } from "../core/stats/stats";
import { runtime } from "../platform/runtime";
import { reportGlobalPanic } from "./panics";

it("counts an error once in ten seconds, by its whole text", () => {
  let now = 0;
  vi.spyOn(runtime, "now").mockImplementation(() => now);
  const counted = vi.spyOn(Stats, "Count");
  const long = "x".repeat(800);
  for (const message of ["", long, `${long}!`, long]) reportGlobalPanic(message);
  now = 9999;
  reportGlobalPanic(long);
  expect(counted).toHaveBeenCalledTimes(2);
  now = 10_000;
  reportGlobalPanic(long);
  expect(counted.mock.calls.map(([, props]) => String(props?.message).length)).toEqual([500, 500, 500]);
});
