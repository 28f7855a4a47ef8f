import { services } from "../../core/services";
import { createSetFlagCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";

/** Sets a player flag for everybody to see at once, and has it saved. */
export function setPlayerFlag(name: string, value = 1): void {
  gameState.player.setFlag(name, value);
  services.simulation.enqueue(createSetFlagCommand(name, value)).catch(() => {});
}

export const completionFlag = (scriptEtid: string) => `ftue_complete_${scriptEtid}`;
