import { services } from "../core/services";
import { openShopDialog, ShoppingContext } from "../live/dialogRequests";
import { KnownETs } from "../schema/knownTemplates";
import { createGrantResourceCommand } from "../simulation/commands";
import { gameState } from "../simulation/gameState";
import { playerValue } from "../simulation/playerSignals";

/** Without those that expire. */
export const gemBalance = playerValue((player) => player.getWalletBalance(KnownETs.PremiumCurrency));

const allGems = () => gameState.player.getResourceValueWithExpiring(KnownETs.PremiumCurrency);

const offerGems = () => openShopDialog(ShoppingContext.PremiumCurrency);

/** Answers whether the player has so many gems. Who has too few meets `whenShort`, and may press again afterwards. */
export function requireGems(price: number, whenShort: () => unknown = offerGems, held = allGems): boolean {
  if (held() >= price) return true;
  whenShort();
  return false;
}

/** Answers whether the player has paid. */
export async function payGems(price: number, source: string, whenShort?: () => unknown): Promise<boolean> {
  if (!requireGems(price, whenShort)) return false;
  const command = createGrantResourceCommand(KnownETs.PremiumCurrency, -price, source);
  return (await services.simulation.enqueue(command)).successful;
}
