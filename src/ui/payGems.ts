import { services } from "../core/services";
import { openShopDialog, ShoppingContext } from "../live/dialogRequests";
import { KnownETs } from "../schema/knownTemplates";
import { createGrantResourceCommand } from "../simulation/commands";
import { gameState } from "../simulation/gameState";
import { playerValue } from "../simulation/playerSignals";

/** Without those that expire. */
export const gemBalance = playerValue((player) => player.getWalletBalance(KnownETs.PremiumCurrency));

const allGems = () => gameState.player.getResourceValueWithExpiring(KnownETs.PremiumCurrency);

/** What a player meets who has too few gems. Answers whether they may have enough by then. */
type WhenShort = () => boolean | Promise<boolean>;

const offerGems = async () => (await openShopDialog(ShoppingContext.PremiumCurrency)).didPurchase;

/** Answers whether the player has so many gems, if need be after `whenShort`. */
export async function requireGems(
  price: number,
  whenShort: WhenShort = offerGems,
  held = allGems,
): Promise<boolean> {
  return held() >= price || ((await whenShort()) && held() >= price);
}

/** Answers whether the player has paid. */
export async function payGems(price: number, source: string, whenShort?: WhenShort): Promise<boolean> {
  if (!(await requireGems(price, whenShort))) return false;
  const command = createGrantResourceCommand(KnownETs.PremiumCurrency, -price, source);
  return (await services.simulation.enqueue(command)).successful;
}
