import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { formatPrice } from "../../monetization/purchases/iapManager";
import type { Grant, IAPComponent, ShopItem, ShopItemViewType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { isOpenNow } from "../../simulation/featureGate";
import { gemPrice } from "../../simulation/gemPrice";
import { humanize } from "../../ui/humanize";
import { findProduct, getProductGrants } from "./products";

/** Something for sale, as its card shows it. */
export interface ShopItemVM {
  itemId: string;
  viewType: ShopItemViewType;
  name: string;
  /** Empty where the picture of what it gives will do. */
  iconPath: string;
  grants: Grant[];
  /** What the device's store sells; empty for what costs gems. */
  iapTemplateName: string;
  /** The product's list price in US cents. */
  pricePennies: number;
  /** What the store takes for it. */
  priceLabel: string;
  /** In gems. */
  coinCost: number;
  isBestValue: boolean;
  isMostPopular: boolean;
  bonusPercentage: number;
  valueMultiplier: number;
}

interface ShopShelfVM {
  priority: number;
  items: ShopItemVM[];
}

/** For pictures of the game and for those who review it. The conditions of their items say who sees them. */
const EXTRA_CATALOGS = ["e_shop_catalog_screenshot", "e_shop_catalog_ios_review"];

/** What this player can see, shelf after shelf. */
export function loadFlatShopItems(): ShopItemVM[] {
  const items = loadShopData().flatMap((shelf) => shelf.items);
  Log.Info(`[ShopDataProvider] V3 flat list: ${items.length} items`);
  return items;
}

function loadShopData(): ShopShelfVM[] {
  const template = services.content.getTemplateById(KnownETs.ShopMain);
  const shop = template?.components.shop;
  if (!shop) {
    Log.Warn(`[ShopDataProvider] ${template ? "no ShopComponent on template" : "shop template not found"}`);
    return [];
  }
  const shelves = Object.keys(shop.shelves)
    .sort()
    .map((key): ShopShelfVM => {
      const { priority, dataSources } = shop.shelves[key]!;
      const items = dataSources.flatMap(({ ShopDataSourceImpl: source }) =>
        source.case === "static" ? readCatalog(source.value.entityTemplateId) : [],
      );
      return { priority, items };
    });
  for (const name of EXTRA_CATALOGS) {
    const id = services.content.resolveEntityId(name);
    if (id) shelves[0]?.items.push(...readCatalog(id));
  }
  const count = shelves.reduce((sum, { items }) => sum + items.length, 0);
  Log.Info(`[ShopDataProvider] loaded ${shelves.length} shelves, ${count} items`);
  return shelves.sort((a, b) => b.priority - a.priority);
}

function readCatalog(templateId: number): ShopItemVM[] {
  const template = services.content.getTemplateById(templateId);
  if (!template) Log.Warn(`[ShopDataProvider] catalog ${templateId} not found`);
  return (template?.components.shopCatalog?.contents ?? [])
    .filter(({ requirements }) => isOpenNow(requirements))
    .map(resolveItem);
}

function resolveItem(item: ShopItem): ShopItemVM {
  const { iapEntityTemplateId, contents } = item;
  const product = services.content.getTemplateById(iapEntityTemplateId);
  const iapTemplateName = product?.entityTemplateId ?? "";
  const pricePennies = product?.components.iap?.msrpPennies ?? 0;
  return {
    itemId: item.itemId,
    viewType: item.viewType,
    name: titleOf(product?.components.iap) || humanize(item.itemId),
    iconPath: item.presentation?.icon?.path ?? "",
    // Each till gives what stands with it: the store's the product, the one for gems the item.
    grants: iapEntityTemplateId ? getProductGrants(iapTemplateName) : contents,
    iapTemplateName,
    pricePennies,
    priceLabel:
      findProduct(iapTemplateName)?.localizedPrice ?? (pricePennies ? formatPrice(pricePennies) : ""),
    coinCost: iapEntityTemplateId ? 0 : gemPrice(contents),
    isBestValue: item.isBestValue,
    isMostPopular: item.isMostPopular,
    bonusPercentage: item.bonusPercentage,
    valueMultiplier: item.valueMultiplier,
  };
}

function titleOf(iap: IAPComponent | undefined): string {
  const key = iap?.locKeys?.title;
  return key && Loc.has("Shop", key) ? Loc.get("Shop", key) : "";
}
