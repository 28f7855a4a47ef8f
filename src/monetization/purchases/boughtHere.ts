import { KeptMap } from "../../core/keptMap";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { createApplyTrustedPurchaseCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";

/**
 * Template ids by transaction, of all that this device has sold to the player. The store forgets what it has delivered,
 * but another device on which the game was left open may yet save the player without it.
 */
function openBook(): KeptMap<string, number> {
  const book = new KeptMap<string, number>();
  book.open(`__player_${gameState.player.id}_bought`);
  return book;
}

export const wasBoughtHere = (transactionId: string): boolean => openBook().has(transactionId);

/**
 * Once it is verified. It stands in the book before the player has it, so a page that dies in between loses nothing.
 * What is given again comes without a receipt: it was counted the first time.
 */
export function givePurchase(etid: number, transactionId: string, receipt = "") {
  openBook().set(transactionId, etid);
  const command = createApplyTrustedPurchaseCommand(etid, receipt, transactionId);
  return services.simulation.enqueue(command, transactionId);
}

/** At the start of the game. */
export async function giveMissingPurchases(): Promise<void> {
  for (const [id, etid] of openBook()) {
    if (gameState.player.hasReceived(id)) continue;
    Log.Warn(`[Purchases] the player lacks ${id} and gets it again`);
    await givePurchase(etid, id);
  }
}
