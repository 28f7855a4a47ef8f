/*
 * Saves and loads turns without awaiting anything, so the enqueued command has to take effect at
 * once.
 */
import { expect, it, vi } from "vitest";
import { services } from "../../core/services";
import { startTestGame } from "../../simulation/handlers/testGame";
import { loadTurnState, saveTurnState } from "./turnStates";

it("has each turn at hand at once, and doesn't save one again that hasn't changed", () => {
  startTestGame();
  const enqueue = vi.spyOn(services.simulation, "enqueue");
  for (const turn of ["one", "one", "two"]) {
    saveTurnState("m1", turn);
    expect(loadTurnState("m1")).toBe(turn);
  }
  // Three saves make two commands, because the second "one" equals what is already loaded.
  expect(enqueue).toHaveBeenCalledTimes(2);
});
