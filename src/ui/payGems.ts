import { services } from "../core/services";
import { openShopDialog, ShoppingContext } from "../live/dialogRequests";
import { KnownETs } from "../schema/knownTemplates";
import { createGrantResourceCommand } from "../simulation/commands";
import { playerValue } from "../simulation/playerSignals";

export const gemBalance = playerValue((player) => player.getWalletBalance(KnownETs.PremiumCurrency));

const offerGems = async () => (await openShopDialog(ShoppingContext.PremiumCurrency)).didPurchase;

/** Answers whether the player has so many gems. Who hasn't meets `whenShort`; if that answers true, they may have by then. */
export async function hasGems(price: number, whenShort: () => unknown = offerGems): Promise<boolean> {
  if (gemBalance.peek() >= price) return true;
  return (await whenShort()) === true && gemBalance.peek() >= price;
}

/** Answers whether the player has paid. */
export async function payGems(price: number, source: string, whenShort?: () => unknown): Promise<boolean> {
  if (!(await hasGems(price, whenShort))) return false;
  const command = createGrantResourceCommand(KnownETs.PremiumCurrency, -price, source);
  return (await services.simulation.enqueue(command)).successful;
}
