// @vitest-environment happy-dom
import { signal } from "@preact/signals";
import { expect, it, vi } from "vitest";
import { emitMatchEvent } from "../events";
import { startTestSession } from "../page/testSession";
import type { MatchGameState } from "../rules/matchState";
import { applyBomb } from "../rules/powerups";
import { fireShot } from "../rules/shots";
import { config, ME, startMatch } from "../rules/testMatch";
import { followSunkShips, type SunkShips } from "./sunkShips";

// Fake timers drive both delays. The shot's ship, of size 1, must stay hidden until the landing
// event plus the reveal delay.
it("counts a ship as sunk when the shot has landed, and at once after a bomb", () => {
  vi.useFakeTimers();
  const { match } = startTestSession();
  const shown = signal<SunkShips>({ own: new Set(), enemy: new Set() });
  const stop = followSunkShips(match, shown);
  const state = startMatch();
  const tell = (change: (state: MatchGameState) => void) => {
    change(state);
    // The rules change the state in place, and a signal tells its followers only of a new value,
    // hence the clone.
    match.state.value = structuredClone(state);
  };
  const sunk = () => [...shown.value.enemy];

  // Gives the follower a first shot count to compare with; without it the next shot would count as
  // old and show at once.
  tell(() => {});
  tell(() => fireShot(state, ME, { row: 6, col: 1 }, config, 0));
  vi.advanceTimersByTime(3000);
  expect(sunk()).toEqual([]);
  emitMatchEvent("shotResolved", { attackerId: ME, cell: { row: 6, col: 1 }, outcome: "impact" });
  vi.advanceTimersByTime(500);
  expect(sunk()).toEqual([1]);
  tell(() => applyBomb(state, ME, 4, 1, 0));
  expect(sunk()).toEqual([1, 2]);
  stop();
});
