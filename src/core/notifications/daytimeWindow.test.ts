/*
 * Pins the window's edges: 21:59:59 stays, 22:00 rolls over the month's end, 07:30 waits until
 * 08:00.
 */
import { expect, test } from "vitest";
import { nextWindowMomentAtOrAfter } from "./daytimeWindow";

test.each([
  ["2026-01-31T21:59:59", "2026-01-31T21:59:59"],
  ["2026-01-31T22:00:00", "2026-02-01T08:00:00"],
  ["2026-01-31T07:30:00", "2026-01-31T08:00:00"],
])("a reminder for %s comes at %s", (wanted, moment) => {
  expect(nextWindowMomentAtOrAfter(new Date(wanted))).toEqual(new Date(moment));
});
