/*
 * Checks the list of shop items against the game itself. The first test buys each item except the
 * chests through the simulation's commands and compares the wallet with the card. The second
 * builds a small shop of its own to show the order of shelves, the hiding of what a player can't
 * get, and what stands in for absent texts and products.
 */
import { beforeAll, expect, test } from "vitest";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { type Grant, GrantType, RequirementType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { createApplyTrustedPurchaseCommand, createPurchaseShopItemCommand } from "../../simulation/commands";
import { startTestGame } from "../../simulation/handlers/testGame";
import { loadFlatShopItems } from "./catalogue";
import { openTestShop } from "./testShop";

const GEMS = KnownETs.PremiumCurrency;

beforeAll(() => Loc.load());

test("each item of the game's shop costs what its card says, and gives what it shows", async () => {
  const { player, run } = openTestShop(0);
  const resources = (grants: Grant[]) =>
    grants.filter(({ grantType }) => grantType === GrantType.ResourceGrant);
  for (const { itemId, grants, coinCost, iapTemplateName, priceLabel } of loadFlatShopItems()) {
    if (itemId === "chests") continue;
    // The wallet holds exactly the price, so one gem too many or too few charged would show.
    player.proto.wallet = { [GEMS]: coinCost };
    // An item without a product has no id here, and that decides which of the two commands buys
    // it.
    const product = services.content.resolveEntityId(iapTemplateName);
    await run(
      product
        ? createApplyTrustedPurchaseCommand(product, "receipt", itemId)
        : createPurchaseShopItemCommand(itemId, KnownETs.ShopMain),
    );
    expect(Boolean(priceLabel)).toBe(product !== undefined);
    // The zero stands first so that a grant of gems replaces it: an item that costs nothing and
    // gives 100 gems must leave 100. The item's id is there to name the one that fails.
    expect(player.proto.wallet, itemId).toEqual({
      [GEMS]: 0,
      ...Object.fromEntries(
        resources(grants).map(({ grantSubjectId, grantAmount }) => [grantSubjectId, grantAmount]),
      ),
    });
  }
});

test("shelves stand by their priority, and nobody sees what isn't meant for them", () => {
  // A requirement that can't be met, used below on a whole item and on a single grant.
  const never = [{ requirementType: RequirementType.Unachieveable }];
  const gems = (grantAmount: number, more = {}) => ({
    grantType: GrantType.ResourceGrant,
    grantSubjectId: GEMS,
    grantAmount,
    ...more,
  });
  const shelf = (priority: number, entityTemplateId: number) => ({
    priority,
    dataSources: [{ ShopDataSourceImpl: { case: "static" as const, value: { entityTemplateId } } }],
  });
  // Shelf b has priority 10 and so comes before a with 5, though it is listed later. Shelf c
  // points to a template that doesn't exist and must add nothing.
  startTestGame(
    {
      templates: {
        [KnownETs.ShopMain]: {
          shop: { shelves: { a: shelf(5, 1), b: shelf(10, 2), c: shelf(7, 404) } },
        },
        1: {
          shopCatalog: {
            contents: [
              { itemId: "secret", requirements: { unlock: never } },
              { itemId: "gem_pack_2nd", iapEntityTemplateId: 3, priority: 1 },
              { itemId: "gone", iapEntityTemplateId: 404 },
            ],
          },
        },
        2: { shopCatalog: { contents: [{ itemId: "gift", contents: [gems(1)] }] } },
        3: {
          iap: {
            msrpPennies: 5,
            locKeys: { title: "no_such_text" },
            grants: [gems(7), gems(8, { requirements: never })],
          },
        },
      },
    },
    { iap: { getProduct: () => undefined } },
  );
  // What the cards have in common: no price in gems, and no price label unless a row below sets
  // one.
  const card = { coinCost: 0, priceLabel: "" };
  // The list must have exactly these three, so "secret" is out, and so is the grant of 8. Names
  // come from the item ids, as with "gem_pack_2nd", whose title has no text. With no store
  // product, 5 pennies become $0.05. An item whose product is unknown stays, without grants.
  expect(loadFlatShopItems()).toMatchObject([
    { ...card, itemId: "gift", name: "Gift", grants: [gems(1)] },
    { ...card, name: "Gem Pack 2nd", priceLabel: "$0.05", grants: [gems(7)] },
    { ...card, itemId: "gone", grants: [] },
  ]);
});
