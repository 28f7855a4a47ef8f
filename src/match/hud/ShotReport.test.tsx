// @vitest-environment happy-dom
import { act, cleanup, render, screen } from "@testing-library/preact";
import { afterEach, expect, it } from "vitest";
import { Loc } from "../../core/texts/loc";
import { emitMatchEvent } from "../events";
import type { ShotResult } from "../rules/matchState";
import { ShotReport } from "./ShotReport";

await Loc.load();
// Each case renders its own report, and `getByRole` fails if it finds the status of an earlier one
// as well.
afterEach(cleanup);

const miss: ShotResult = { cell: { row: 1, col: 1 }, outcome: "miss" };
const nearMiss: ShotResult = { cell: { row: 1, col: 2 }, outcome: "nearMiss" };
const hit: ShotResult = { cell: { row: 2, col: 1 }, outcome: "impact" };
/**
 * The outcome is still "impact"; the size of the destroyed ship is what makes it read as sunk.
 */
const lastHit: ShotResult = { cell: { row: 2, col: 2 }, outcome: "impact", shipSizeDestroyed: 2 };

// The first case also shows that misses go unmentioned beside hits, and the second that a near
// miss outweighs a miss.
it.each<[string, ShotResult[], string]>([
  ["its hits", [miss, nearMiss, hit, lastHit], "Hit! Row 2, column 1. Ship Sunk! Row 2, column 2"],
  ["how near it came", [miss, nearMiss], "Near miss!"],
  ["that nothing is near", [miss, miss], "Miss!"],
])("says of a bomb %s", async (_, bombShots, report) => {
  // The component subscribes when it is mounted, so an event sent before this would go unheard.
  render(<ShotReport />);
  await act(() => emitMatchEvent("bombResult", { anchorRow: 1, anchorCol: 1, bombShots }));
  expect(screen.getByRole("status").textContent).toBe(report);
});
