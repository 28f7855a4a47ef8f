import { Log } from "../../core/log";
import { isProvided, services } from "../../core/services";
import type { LimitedTimeOffer } from "../../live/offers/ltoManager";
import type { IapProduct } from "../../monetization/purchases/iapManager";
import type { Grant } from "../../schema/generated/game_pb";
import { meetsAll } from "../../simulation/featureGate";

// What the device's store sells, in the shop and in offers.

/** Nothing while the store doesn't know it. */
export const findProduct = (templateName: string): IapProduct | undefined =>
  isProvided("iap") ? services.iap.getProduct(templateName) : undefined;

/** What it gives this player now. */
export function getProductGrants(templateName: string): Grant[] {
  const grants = services.content.getTemplateByName(templateName)?.components.iap?.grants ?? [];
  return grants.filter(({ requirements }) => meetsAll(requirements));
}

/**
 * Returns what the player gets for their money; nothing when they didn't buy. `seller` is for the log, `shownOffer` the
 * offer that the player took up.
 */
export async function buyProduct(
  templateName: string,
  trigger: string,
  seller: string,
  shownOffer?: number,
): Promise<Grant[] | undefined> {
  const grants = getProductGrants(templateName);
  // Whoever buys what an offer sells has used the offer, wherever they buy it and however long the store takes.
  const sellsIt = ({ iapEtid }: LimitedTimeOffer) =>
    services.content.resolveEntityName(iapEtid) === templateName;
  const offer = shownOffer ?? services.lto.getActiveLtos().find(sellsIt)?.etid;
  const { successful, errorReason } = await services.iap.purchaseConsumable(templateName, trigger);
  if (!successful) {
    Log.Warn(`[${seller}] IAP purchase failed: ${errorReason}`);
    return;
  }
  services.haptics.notification();
  if (offer !== undefined) {
    await services.lto.markLtoPurchaseComplete(offer);
    Log.Info(`[${seller}] marked LTO complete after IAP purchase: etid=${offer}`);
  }
  return grants;
}
