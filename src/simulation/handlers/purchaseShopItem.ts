/*
 * Looks an item up in the shop's static catalogs, prices its contents in gems, takes the price and
 * hands the contents over. Every refusal comes before the charge, so a failed purchase leaves the
 * wallet as it was.
 */
import { services } from "../../core/services";
import { type Grant, GrantType, type ShopComponent, type ShopItem } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { type CommandHandler, refuse } from "../commandHandler";
import { gemPrice } from "../gemPrice";
import { plainGrant } from "../grantRecord";
import { applyGrant } from "../grants";
import { lootTableOf } from "../lootTables";

/** Buys for gems. */
export const purchaseShopItem: CommandHandler<"purchaseShopItem"> = (
  { shopItemId },
  { player, currentTime },
) => {
  const template = services.content.getTemplateById(KnownETs.ShopMain);
  if (!template) return refuse("Shop template not found");
  const { shop } = template.components;
  if (!shop) return refuse("No ShopComponent on template");
  const item = findItem(shop, shopItemId);
  if (!item) return refuse(`Shop item "${shopItemId}" not found`);
  const price = gemPrice(item.contents);
  // A price of zero is refused too, so an item without a gem price can't be had for free.
  if (price <= 0) return refuse(`No gem conversion for "${shopItemId}"`);
  const gems = player.getWalletBalance(KnownETs.PremiumCurrency);
  if (gems < price) return refuse(`Not enough gems (have ${gems}, need ${price})`);
  // This has to be settled before the gems are taken, since a missing loot table would leave the
  // player with less than was paid for.
  const undeliverable = item.contents.find(lacksLootTable);
  if (undeliverable) return refuse(`Loot table not found for grant subject ${undeliverable.grantSubjectId}`);

  player.grantResource(KnownETs.PremiumCurrency, -price, currentTime, "Shop");
  // The player has paid for all of it: no conditions any more.
  for (const grant of item.contents) applyGrant(player, plainGrant(grant), currentTime, "Shop");
};

function findItem({ shelves }: ShopComponent, itemId: string): ShopItem | undefined {
  // The keys are sorted as text, so "10" comes before "2". If an itemId occurs twice, the first
  // one in this order is sold.
  return Object.keys(shelves)
    .sort()
    .flatMap((key) => shelves[key]!.dataSources)
    .flatMap(({ ShopDataSourceImpl: source }) => {
      // Sources of another kind add no items, and neither does a missing catalog.
      if (source.case !== "static") return [];
      const catalog = services.content.getTemplateById(source.value.entityTemplateId);
      return catalog?.components.shopCatalog?.contents ?? [];
    })
    .find((item) => item.itemId === itemId);
}

const lacksLootTable = (grant: Grant): boolean =>
  (grant.grantType === GrantType.LootTableGrant || grant.grantType === GrantType.LootGrant) &&
  !lootTableOf(grant);
