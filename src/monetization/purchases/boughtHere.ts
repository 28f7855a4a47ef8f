import { KeptMap } from "../../core/keptMap";
import { services } from "../../core/services";
import { createApplyTrustedPurchaseCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";

/**
 * Template ids by transaction. The store forgets what it has delivered, but another device on which the game was left
 * open may yet save a player without it.
 */
const bought = new KeptMap<string, number>();

export async function givePurchase(etid: number, receipt: string, transactionId: string) {
  const command = createApplyTrustedPurchaseCommand(etid, receipt, transactionId);
  const result = await services.simulation.enqueue(command, transactionId);
  if (result.successful) bought.set(transactionId, etid);
  return result;
}

/** At the start of the game. */
export async function giveMissingPurchases(): Promise<void> {
  bought.open(`__player_${gameState.player.id}_bought`);
  for (const [id, etid] of [...bought])
    if (!gameState.player.hasReceived(id)) await givePurchase(etid, "", id);
}
