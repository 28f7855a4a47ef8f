import { services } from "../core/services";
import { createSetFlagCommand } from "./commands";
import { gameState } from "./gameState";

/** For everybody to see at once, even while a command runs, and in the cloud soon. */
export function setPlayerFlag(name: string, value = 1): void {
  gameState.player.setFlag(name, value);
  services.simulation.enqueue(createSetFlagCommand(name, value)).catch(() => {});
}
