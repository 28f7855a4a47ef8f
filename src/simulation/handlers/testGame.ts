import { expect, vi } from "vitest";
import { Log } from "../../core/log";
import { provide, type Services, withdraw } from "../../core/services";
import { Stats } from "../../core/stats/stats";
import { runtime } from "../../platform/runtime";
import type { PlayerCommand } from "../../schema/generated/game_pb";
import { SimulationManager } from "../simulationManager";
import { startTestWorld } from "../testWorld";

export const NOW = 1_750_000_000_000; // a Sunday

type Stands = { [Name in keyof Services]?: unknown };

/** For tests: a game whose commands run through the queue. Managers that it lacks are `stands`. */
export function startTestGame(world: Parameters<typeof startTestWorld>[0] = {}, stands: Stands = {}) {
  for (const level of ["Info", "Warn", "Error"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  const player = startTestWorld({ now: NOW, ...world });
  withdraw("turnProgressChest", "duelJourney", "league", "ftue", "levels", "adjust");
  provide("collectionLevel", { collectionLevelUnlocksByLevel: new Map() } as never);
  for (const [name, stand] of Object.entries(stands)) provide(name as keyof Services, stand as never);
  const simulation = new SimulationManager();
  simulation.persistenceEnabled = false;
  vi.spyOn(simulation, "forceSaveNow").mockResolvedValue(true);
  provide("simulation", simulation);

  return {
    player,
    /** The events counted from now on, with their properties. */
    counted: vi.spyOn(Stats, "Count").mockClear().mock.calls,
    async run(command: PlayerCommand) {
      const result = await simulation.enqueue(command);
      expect(result.errorMessage).toBe("");
      return result;
    },
    /** Why the command was refused. It must have left the player as they were. */
    async refusal(command: PlayerCommand) {
      const before = player.toJson();
      const { successful, errorMessage } = await simulation.enqueue(command);
      expect(successful).toBe(false);
      expect(player.toJson()).toBe(before);
      return errorMessage;
    },
    pass(ms: number) {
      const now = runtime.now() + ms;
      runtime.now = () => now;
    },
  };
}
