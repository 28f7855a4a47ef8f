/*
 * Buys shop items for gems or for money, and reports what the player does in the shop. Gem
 * purchases go to the simulation as a command, money purchases through `buyProduct` to the
 * device's store. Both answer with the grants to show, or with undefined on failure, which is
 * logged and not thrown. Each purchase is counted as begun before its outcome is known.
 */
import { Log } from "../../core/log";
import { within } from "../../core/pause";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import type { Grant } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { createPurchaseShopItemCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import type { ShopItemVM } from "./catalogue";
import { buyProduct, findProduct } from "./products";

/** What can be bought for money, be it an item of the shop or an offer. */
export type ForMoney = Pick<ShopItemVM, "itemId" | "iapTemplateName" | "pricePennies"> & {
  offerEtid?: number;
};

const TIMEOUT_MS = 10_000;

/** The player has come into the shop. */
export function reportVisit(items: ShopItemVM[]): void {
  services.adMediation.axon.trackAxonGameShopEnter();
  services.adjust.trackEvent("enter_shop");
  Stats.Count(StatsAction.view_shop, {
    [StatsProp.premium_currency]: gameState.player.getWalletBalance(KnownETs.PremiumCurrency),
  });
  for (const item of items) {
    const { itemId, iapTemplateName } = item;
    Stats.Count(StatsAction.shop_item_impression, describe(item));
    // Items for gems have no product, so they are not checked. A product counts as not loaded when
    // the store doesn't know it, or when no store is provided at all.
    if (!iapTemplateName || findProduct(iapTemplateName)) continue;
    Stats.Count(StatsAction.shop_iap_not_loaded, {
      [StatsProp.entity_template_name]: itemId,
      [StatsProp.product_id]: iapTemplateName,
    });
  }
}

export const reportTap = (item: ForMoney, trigger: "iap" | "currency") =>
  Stats.Count(StatsAction.shop_item_tapped, { ...describe(item), [StatsProp.trigger]: trigger });

/** Returns what the player got, here and below; nothing when they didn't buy. */
export async function buyForGems({ itemId, coinCost, grants }: ShopItemVM): Promise<Grant[] | undefined> {
  Stats.Count(StatsAction.shop_begin_currency_purchase, {
    [StatsProp.entity_template_name]: itemId,
    [StatsProp.quantity]: coinCost,
  });
  const command = createPurchaseShopItemCommand(itemId, KnownETs.ShopMain);
  try {
    const result = await within(TIMEOUT_MS, services.simulation.enqueue(command));
    // The grants are those of the card, not of the command's result. No result counts as timed
    // out.
    if (result?.successful) return grants;
    Log.Warn(`[ShopContent] purchase ${result ? `failed: ${result.errorMessage}` : "timed out"}`);
  } catch (error) {
    Log.Warn(`[ShopContent] purchase error: ${error}`);
  }
}

export async function buyForMoney(item: ForMoney): Promise<Grant[] | undefined> {
  const { iapTemplateName, pricePennies, offerEtid } = item;
  Stats.Count(StatsAction.shop_begin_iap_purchase, describe(item));
  // A rejection ends like a failed purchase, without grants. An empty list is truthy, so a product
  // that gives nothing now still counts as bought.
  const grants = await buyProduct(iapTemplateName, "shop", "ShopContent", offerEtid).catch((error) =>
    Log.Warn(`[ShopContent] doNativePurchase unhandled: ${error}`),
  );
  if (!grants) return;
  services.adMediation.axon.trackAxonPurchase(iapTemplateName, String(pricePennies / 100), "USD");
  return grants;
}

/**
 * Cents become dollars: 499 is reported as 4.99. An empty product name spreads to nothing, which
 * leaves `product_id` out for gem items.
 */
const describe = ({ itemId, iapTemplateName, pricePennies }: ForMoney) => ({
  [StatsProp.entity_template_name]: itemId,
  ...(iapTemplateName && { [StatsProp.product_id]: iapTemplateName }),
  [StatsProp.msrp]: pricePennies / 100,
});
