/*
 * Commits a placed fleet in two steps that don't depend on each other. Commands for the simulation
 * are enqueued first and not awaited, and the deployment is counted. Then the session's
 * boardsReady promise decides when the placements go out as a match event.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { getMatchProperties } from "../../live/matches/matchProperties";
import {
  createIncrementKorvaneStatsCommand,
  createSetLastShipLayoutCommand,
} from "../../simulation/commands";
import { emitMatchEvent } from "../events";
import type { MatchSession } from "../page/matchSession";
import type { MatchShipPlacement } from "../rules/fleet";
import type { DeployMethod } from "./fleetBuilder";

/** The fleet is kept for the next match, and sails as soon as the boards are ready. */
export async function commitFleetLayout(
  { matchId, isFtueMatch, boardsReady }: MatchSession,
  placements: MatchShipPlacement[],
  method: DeployMethod,
): Promise<void> {
  const { simulation } = services;
  // Nothing of such a match is stored, neither layout nor method, but it is still counted below.
  if (!isFtueMatch) {
    simulation
      .enqueue(createSetLastShipLayoutCommand(placements))
      .catch((error) => Log.Warn(`[GameBody] SetLastShipLayout failed: ${error}`));
    simulation.enqueue(createIncrementKorvaneStatsCommand({ lastDeployMethod: method })).catch(() => {});
  }
  Stats.Count(StatsAction.fleet_deployed, {
    ...getMatchProperties(matchId),
    [StatsProp.deploy_method]: method,
  });
  // Even if the promise is settled already, the event goes out after the caller has regained
  // control. If it rejects, no event is sent and the caller gets the error.
  await boardsReady;
  emitMatchEvent("commitFleetClick", { placements });
}
