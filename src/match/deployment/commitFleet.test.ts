// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { emitMatchEvent, onMatchEvent } from "../events";
import { startTestSession } from "../page/testSession";
import { fleet } from "../rules/testMatch";
import { commitFleetLayout } from "./commitFleet";

/**
 * The listener is registered once for the whole test file, so it counts sailings from both
 * matches.
 */
const sails = vi.fn();
onMatchEvent("commitFleetClick", sails);
/**
 * A timer callback runs after the promise callbacks already queued, so whatever the commit awaits
 * has had its chance to go on.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

test("the fleet waits for the boards, and never sails into a later match", async () => {
  const left = startTestSession({ matchId: "left" });
  commitFleetLayout(left.match, fleet, "auto");
  const { match, player } = startTestSession({ matchId: "played" });
  commitFleetLayout(match, fleet, "tap");
  await settle();
  expect(player.proto.lastShipLayout).toHaveLength(fleet.length);
  expect(sails).not.toHaveBeenCalled();
  // This reaches the whole window while both commits are still waiting. Exactly one call with the
  // second fleet shows that the commit of the first match stayed behind.
  emitMatchEvent("gameReady");
  await settle();
  expect(sails).toHaveBeenCalledExactlyOnceWith({ placements: fleet });
});
