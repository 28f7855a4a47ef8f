// @vitest-environment happy-dom
import { expect, it, vi } from "vitest";
import { emitMatchEvent, onMatchEvent, takeHandedOver } from "./events";

it("match events meet those that others send to the window", () => {
  const handler = vi.fn();
  const stop = onMatchEvent("opponentTurnComplete", handler);
  emitMatchEvent("opponentTurnComplete", { gameOver: false });
  // Sent without emitMatchEvent, so this pins down the "__" prefix and the use of `detail` that
  // outside senders rely on.
  window.dispatchEvent(new CustomEvent("__opponentTurnComplete", { detail: { gameOver: true } }));
  stop();
  // Comes after stop(), so it must be missing from the recorded calls.
  emitMatchEvent("opponentTurnComplete", { gameOver: false });
  expect(handler.mock.calls).toEqual([[{ gameOver: false }], [{ gameOver: true }]]);
});

it("what is handed to a match is taken once", () => {
  window.__matchId = "m1";
  // The calls run from left to right, and the first one deletes the global.
  expect([takeHandedOver("__matchId"), takeHandedOver("__matchId")]).toEqual(["m1", undefined]);
});
