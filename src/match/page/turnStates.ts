/** The player's turn in progress, kept for each match so that it goes on when the match is opened again. */

import { services } from "../../core/services";
import { createSetPlayerTurnStateCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";

/** The text of the turn, or null when the match was never opened. */
export const loadTurnState = (matchId: string): string | null => gameState.player.getPlayerTurnState(matchId);

export function saveTurnState(matchId: string, serialized: string): void {
  if (serialized === loadTurnState(matchId)) return;
  services.simulation.enqueue(createSetPlayerTurnStateCommand(matchId, serialized)).catch(() => {});
}
