// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { provide } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { achievementNotifications } from "../../simulation/progression/achievementNotifications";
import { AchievementToaster } from "./AchievementToaster";

beforeAll(() => Loc.load());
beforeEach(() => {
  vi.useFakeTimers();
  provide("achievements", { getAchievementState: () => undefined } as never);
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Wrapped in `act` so that what the timers change is on the page before the next expectation.
 */
const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
const tap = () => act(() => void fireEvent.click(screen.getByRole("button")));
/** Screen readers say what changes in a place that is there already. */
const shown = () => screen.getByRole("status").textContent;

test("a tap sends the toast away, and never the one after it", () => {
  render(<AchievementToaster />);
  expect(shown()).toBe("");
  const toast = { etid: 1, tierIndex: 0, groupEtid: 0, score: 7, goalScore: 10, description: "" };
  act(() => {
    for (const name of ["One", "Two", "Three"]) achievementNotifications.enqueueProgress({ ...toast, name });
  });
  expect(shown()).toBe("Achievement Progress!One7/10");
  tap();
  // The toast is already leaving, so this tap starts no second timer and only one dismissal
  // follows.
  tap();
  pass(300);
  expect(shown()).toBe("");
  // The next toast doesn't follow at once: the place is empty first, and Two is there after
  // another 300 ms.
  pass(300);
  expect(shown()).toContain("Two");
  // The queue takes the toast back while it is still on its way out.
  pass(3900);
  tap();
  // The tap's own timer needs 300 ms, but the toast is gone sooner. Its cleanup must cancel that
  // timer, or a late dismissal could hit the wrong toast.
  pass(100);
  pass(350);
  expect(shown()).toContain("Three");
  pass(3000);
  expect(shown()).toContain("Three");
});
