/** The player's turn in progress, kept for each match so that it goes on when the match is opened again. */

import { services } from "../../core/services";
import { createSetPlayerTurnStateCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";

/** Turns that the player's record doesn't hold yet, by match. Of each match only the newest waits. */
const unsaved = new Map<string, string>();

/** The text of the turn, or null when the match was never opened. */
export const loadTurnState = (matchId: string): string | null =>
  unsaved.get(matchId) ?? gameState.player.getPlayerTurnState(matchId);

export async function saveTurnState(matchId: string, serialized: string): Promise<void> {
  if (serialized === loadTurnState(matchId)) return;
  const isUnderWay = unsaved.has(matchId);
  unsaved.set(matchId, serialized);
  if (isUnderWay) return;
  let saved: string | undefined;
  for (let next: string | undefined = serialized; next !== saved && next; next = unsaved.get(matchId)) {
    await services.simulation.enqueue(createSetPlayerTurnStateCommand(matchId, next)).catch(() => {});
    saved = next;
  }
  unsaved.delete(matchId);
}

/** The match is over: what still waits would outlive it. */
export function forgetTurnState(matchId: string): void {
  unsaved.delete(matchId);
}
