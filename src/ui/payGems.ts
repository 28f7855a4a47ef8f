import { services } from "../core/services";
import { openShopDialog, ShoppingContext } from "../live/dialogRequests";
import { KnownETs } from "../schema/knownTemplates";
import { createGrantResourceCommand } from "../simulation/commands";
import { gameState } from "../simulation/gameState";

const isShortOf = (cost: number) =>
  gameState.player.getResourceValueWithExpiring(KnownETs.PremiumCurrency) < cost;

/** Answers whether the player has paid. Who has too few gems can buy some first. */
export async function payGems(cost: number, source: string): Promise<boolean> {
  if (isShortOf(cost)) {
    const { didPurchase } = await openShopDialog(ShoppingContext.PremiumCurrency);
    if (!didPurchase || isShortOf(cost)) return false;
  }
  const command = createGrantResourceCommand(KnownETs.PremiumCurrency, -cost, source);
  return (await services.simulation.enqueue(command)).successful;
}
