/*
 * Lays out the shop as a main template with three shelves, each of which points by id to a catalog
 * template further down. Items for money refer to a purchase by id and don't repeat its contents;
 * items for gems carry their contents themselves. The gem shelf is computed from `gemPacks`, so a
 * new pack there appears here without further work.
 */
import { ShopItemViewType as Card, type ShopItem } from "../src/schema/generated/game_pb";
import { coins, type Grant, swaps } from "./grants";
import { id, type TemplateName } from "./ids";
import { gemPacks } from "./purchases";
import { adsAreOn } from "./requirements";
import type { Data, Templates } from "./templates";

/**
 * Every field is optional here, so the compiler doesn't notice an item that lacks its id or its
 * contents.
 */
type Item = Data<ShopItem>;

/** For money. What it gives stands with the purchase, so that the shop can't promise anything else. */
const forMoney = (purchase: TemplateName, viewType: Card, more: Item = {}): Item => ({
  itemId: purchase.replace("e_iap_", ""),
  iapEntityTemplateId: id(purchase),
  viewType,
  ...more,
});

/** For gems, at the price that the resource states. */
const forGems = (itemId: string, contents: Grant, more: Item = {}): Item => ({
  itemId,
  contents: [contents],
  viewType: Card.SHOP_VIEW_SINGLE_ITEM,
  presentation: { icon: { path: `/assets/shop/items/e_shop_${itemId}.png` } },
  ...more,
});

/**
 * Uses the full template name, prefix included, unlike `itemId`: `e_iap_gems_01` gives
 * `e_iap_gems_01.png`.
 */
const picture = (name: TemplateName) => ({
  presentation: { icon: { path: `/assets/shop/items/${name}.png` } },
});

/** How many more gems a dollar buys than in the smallest pack, in percent. */
const bonus = (cents: number, amount: number) => {
  // The first entry is the yardstick, so `gemPacks` must not be empty and must keep its smallest
  // pack in front.
  const [, smallestCents, smallestAmount] = gemPacks[0]!;
  // Rounds down, so the shop never overstates the bonus. For 280 gems at 499 cents the ratio to
  // 100 at 199 is about 1.117, which gives 111 - 100 = 11; the smallest pack itself gets 0.
  return Math.floor((amount / cents / (smallestAmount / smallestCents)) * 100) - 100;
};

/**
 * `as const` keeps the literal type of `case`, by which the compiler picks the matching kind of
 * data source.
 */
const shelf = (priority: number, catalog: TemplateName) => ({
  priority,
  dataSources: [
    { ShopDataSourceImpl: { case: "static" as const, value: { entityTemplateId: id(catalog) } } },
  ],
});

/**
 * The compiler checks only that a shelf's catalog is a known template name, not that it is defined
 * here; rename or remove both together.
 */
export const shop: Templates = {
  e_shop_main: {
    shop: {
      shelves: {
        "1_special": shelf(30, "e_shop_catalog_special"),
        "2_gems": shelf(20, "e_shop_catalog_gems"),
        "3_coins": shelf(10, "e_shop_catalog_coins"),
      },
    },
  },
  e_shop_catalog_special: {
    shopCatalog: {
      contents: [
        { itemId: "chests", viewType: Card.SHOP_VIEW_CHEST },
        forMoney("e_iap_basic_bundle_02", Card.SHOP_VIEW_BUNDLE, {
          ...picture("e_iap_basic_bundle_02"),
          isMostPopular: true,
        }),
        forMoney("e_iap_basic_bundle_01", Card.SHOP_VIEW_THREE_ITEM_BUNDLE),
        forMoney("e_iap_basic_bundle_03", Card.SHOP_VIEW_BUNDLE, {
          ...picture("e_iap_basic_bundle_03"),
          isBestValue: true,
        }),
        forMoney("e_iap_remove_ads_03", Card.SHOP_VIEW_REMOVE_ADS, { requirements: { visible: [adsAreOn] } }),
      ],
    },
  },
  e_shop_catalog_gems: {
    shopCatalog: {
      contents: gemPacks.map(([name, cents, amount], index) =>
        forMoney(name, Card.SHOP_VIEW_SINGLE_ITEM, {
          ...picture(name),
          bonusPercentage: bonus(cents, amount),
          isMostPopular: index === 2,
          isBestValue: index === gemPacks.length - 1,
        }),
      ),
    },
  },
  e_shop_catalog_coins: {
    shopCatalog: {
      contents: [
        forGems("coins_01", coins(400)),
        forGems("coins_02", coins(1200)),
        forGems("coins_03", coins(4000)),
        forGems("swap_01", swaps(3)),
        forGems("swap_02", swaps(10)),
        forGems("swap_03", swaps(25)),
      ],
    },
  },
};
