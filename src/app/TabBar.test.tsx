// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { provide } from "../core/services";
import { Loc } from "../core/texts/loc";
import { FtueEventBus } from "../match/tutorial/eventBus";
import { startTestGame } from "../simulation/handlers/testGame";
import { place } from "./navigation";
import { TabBar } from "./TabBar";

/**
 * The achievements service below reads this at each call, so a test may set it after the setup and
 * before it renders.
 */
let claimable: number;

beforeAll(() => Loc.load());
beforeEach(() => {
  vi.useFakeTimers();
  startTestGame();
  claimable = 0;
  // The place is shared by the whole module, so a tab opened by one test would otherwise still be
  // open in the next.
  place.tab.value = "home";
  provide("ftueEvents", new FtueEventBus());
  provide("collectionLevel", { getClaimableCount: () => 0 } as never);
  provide("achievements", { isFeatureUnlocked: () => true, getAllClaimableCount: () => claimable } as never);
  provide("events", { enabled: false } as never);
  provide("league", { enabled: false } as never);
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * A string has to match the whole accessible name, so the count in brackets is part of what is
 * looked up.
 */
const tab = (name: string) => screen.getByRole("button", { name });
const pass = (ms: number) =>
  act(() => {
    vi.advanceTimersByTime(ms);
  });

it("explains a locked tab for two seconds, however often it is pressed, and stays where the player is", () => {
  render(<TabBar />);
  fireEvent.click(tab("Leagues"));
  // The second press comes at 1500 ms and doesn't start the two seconds again: 500 ms later, at
  // 2000, the text is gone.
  pass(1500);
  fireEvent.click(tab("Leagues"));
  expect(screen.getByText("Coming Soon")).toBeTruthy();
  pass(500);
  expect(screen.queryByText("Coming Soon")).toBeNull();
  expect(place.tab.value).toBe("home");
});

it("counts what waits behind a tab until the player is there", () => {
  claimable = 150;
  render(<TabBar />);
  // The bubble stops at 99+, while the label tells the full number.
  expect(tab("Achievements (150)").textContent).toBe("99+");
  fireEvent.click(tab("Achievements (150)"));
  expect(place.tab.value).toBe("achievements");
  expect(tab("Achievements").textContent).toBe("");
});
