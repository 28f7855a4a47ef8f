/*
 * Checks what players pay and receive across real purchases, gem purchases, shop chests, free gems
 * and screen rewards. The tests share one set of templates and compare the wallet after each step.
 * Refusals are checked together with later balances, which shows that a refused command took
 * nothing.
 */
import { expect, test } from "vitest";
import { services } from "../../core/services";
import { GrantType, RequirementType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import * as commands from "../commands";
import type { GrantRecord } from "../grantRecord";
import { NOW, startTestGame } from "./testGame";

const { PremiumCurrency: GEMS, TileUpgrade: COINS } = KnownETs;
const PACK = 1;
const CATALOG = 2;
const OTHER_CATALOG = 3;
const CHEST = 4;
const CHEAP = 5;
const resource = (grantSubjectId: number, grantAmount: number) =>
  ({ grantType: GrantType.ResourceGrant, grantSubjectId, grantAmount }) satisfies GrantRecord;
/**
 * A requirement that can't be met. It shows which commands heed the conditions of a grant and
 * which ignore them.
 */
const never = [{ requirementType: RequirementType.Unachieveable }];
const lootTable = (grantSubjectId: number) => ({ grantType: GrantType.LootTableGrant, grantSubjectId });
const shelf = (entityTemplateId: number) => ({
  dataSources: [{ ShopDataSourceImpl: { case: "static" as const, value: { entityTemplateId } } }],
});
/**
 * The price in gems is the amount times the multiplier, but no less than the floor: at 0.125 and
 * 5, 80 units cost 10 and 8 units cost 5.
 */
const forGems = (conversionMultiplier: number, conversionFloor: number) => ({
  resource: { conversionOptions: [{ entityTemplateId: GEMS, conversionMultiplier, conversionFloor }] },
});
/**
 * Both catalogs hold an item "coins", and the shelves are listed in reverse, so that the choice
 * between the two can be tested. No template has the id 404, which serves as the missing one.
 */
const templates = {
  [GEMS]: { resource: {} },
  [COINS]: forGems(0.125, 5),
  [CHEAP]: forGems(0.125, 5),
  [CHEST]: { lootTable: { rolls: [{ outcomes: [{ grants: [resource(COINS, 7)] }] }] } },
  [PACK]: {
    iap: {
      msrpPennies: 499,
      grants: [resource(GEMS, 100), resource(COINS, 500), { ...resource(COINS, 1), requirements: never }],
    },
  },
  [KnownETs.ShopMain]: { shop: { shelves: { "2": shelf(OTHER_CATALOG), "1": shelf(CATALOG) } } },
  [CATALOG]: {
    shopCatalog: {
      contents: [
        {
          itemId: "coins",
          contents: [{ ...resource(COINS, 80), requirements: never }, resource(CHEAP, 8), resource(GEMS, 3)],
        },
        { itemId: "gift", contents: [resource(GEMS, 3)] },
        { itemId: "bundle", contents: [resource(COINS, 80), lootTable(CHEST)] },
        { itemId: "broken", contents: [resource(COINS, 80), lootTable(404)] },
      ],
    },
  },
  [OTHER_CATALOG]: { shopCatalog: { contents: [{ itemId: "coins", contents: [resource(COINS, 1)] }] } },
};

test("a purchase is delivered, and the first one is told apart", async () => {
  const { player, run, refusal, counted } = startTestGame({ templates });
  services.initialized = true;
  const buy = (id: number) => commands.createApplyTrustedPurchaseCommand(id, "receipt", "signature");
  await run(buy(PACK));
  await run(buy(PACK));
  // Two packs of 100 gems and 500 coins. The extra coin with the unmet requirement is withheld
  // both times.
  expect(player.proto.wallet).toEqual({ [GEMS]: 200, [COINS]: 1000 });
  // 2 * 499 cents.
  expect(player.proto).toMatchObject({ lifetimeSpendCents: 998, counters: { purchased_template_1: 2 } });
  // The second purchase sends no further first_purchase event, and the price is given as 4.99
  // rather than in pennies.
  expect(counted.filter(([action]) => action === "first_purchase")).toEqual([
    ["first_purchase", { entity_template_name: "template_1", msrp: 4.99 }],
  ]);
  expect(await refusal(buy(404))).toBe("Unknown entity template: 404");
  expect(await refusal(buy(GEMS))).toBe("Template e_resource_premium_currency has no IAP component");
});

test("what is paid for in gems is given whole", async () => {
  const { player, run, refusal } = startTestGame({ templates, player: { wallet: { [GEMS]: 25 } } });
  const buy = (itemId: string) => commands.createPurchaseShopItemCommand(itemId, 0);
  await run(buy("coins"));
  // 80 coins cost 10, the 8 cheap units cost the floor of 5, and the 3 gems add nothing to the
  // price. The 80 coins arrive despite their unmet requirement, and they show that shelf "1" was
  // searched before shelf "2", whose item holds 1 coin.
  expect(player.proto.wallet).toEqual({ [GEMS]: 25 - 10 - 5 + 3, [COINS]: 80, [CHEAP]: 8 });
  // The 13 gems left would cover the price of 10, so the missing loot table alone is the reason.
  expect(await refusal(buy("broken"))).toBe("Loot table not found for grant subject 404");
  await run(buy("bundle"));
  // 13 - 10 gems, which also proves that the refused item cost nothing. The chest has no price of
  // its own and brings 7 coins: 80 + 80 + 7.
  expect(player.proto.wallet).toMatchObject({ [GEMS]: 3, [COINS]: 167 });
  expect(await refusal(buy("coins"))).toBe("Not enough gems (have 3, need 15)");
  // It holds nothing but gems, which have no conversion, so its price is 0.
  expect(await refusal(buy("gift"))).toBe('No gem conversion for "gift"');
  expect(await refusal(buy("nothing"))).toBe('Shop item "nothing" not found');
});

test("a chest of the shop is opened for gems or a video, but never paid for in vain", async () => {
  const chest = { grants: [lootTable(CHEST)], shopCost: 40 };
  // Both entries point to the same chest object, so a change to its grants reaches both. The cast
  // allows the video chest to be removed later.
  const turnProgressChest = {
    component: { shopPaidChest: chest, shopRvChest: chest as typeof chest | undefined },
  };
  const { player, run, refusal } = startTestGame(
    { templates, player: { wallet: { [GEMS]: 40 } } },
    { turnProgressChest },
  );
  const { PlayerCommandResultInternal: shown } = await run(commands.createShopChestCommand(false));
  expect(shown).toMatchObject({ value: { grants: [resource(COINS, 7)] } });
  expect(player.proto.wallet).toEqual({ [GEMS]: 0, [COINS]: 7 });
  expect(await refusal(commands.createShopChestCommand(false))).toBe("Cannot afford chest");
  await run(commands.createShopChestCommand(true));
  // The video chest opens with no gems in the wallet and brings another 7 coins.
  expect(player.proto.wallet).toEqual({ [GEMS]: 0, [COINS]: 14 });
  expect(player.cosmeticsState?.lastShopChestRv).toMatchObject({ seconds: BigInt(NOW / 1000) });

  // Enough for the chest again, so that the refusal can't come from a lack of gems.
  player.setResourceValue(GEMS, 40);
  chest.grants = [lootTable(404)];
  const missing = "Loot table not found for grant subject 404";
  expect(await refusal(commands.createShopChestCommand(false))).toBe(missing);
  turnProgressChest.component.shopRvChest = undefined;
  expect(await refusal(commands.createShopChestCommand(true))).toBe("No RV chest tuning found");
});

test("free gems come back when they have rested", async () => {
  // The normal grant names just an amount and still comes out as a resource grant of gems. The
  // other has a range, which takes the place of its grantAmount of 1.
  const shopGemRv = {
    normalRvGrant: { grantAmount: 5 },
    highCpmRvGrant: { ...resource(COINS, 1), minAmount: 20, maxAmount: 22 },
    cooldownSeconds: 60,
  };
  const { player, run, refusal, pass } = startTestGame({
    templates: { ...templates, [KnownETs.FeatureShopGemRv]: { shopGemRv } },
  });
  const { PlayerCommandResultInternal: shown } = await run(commands.createShopGemRvCommand(false));
  expect(shown).toMatchObject({ value: { grants: [resource(GEMS, 5)] } });
  // One millisecond short of the 60 seconds; the next pass reaches them exactly, and that is
  // enough.
  pass(59_999);
  expect(await refusal(commands.createShopGemRvCommand(true))).toBe("ShopGemRv on cooldown");
  pass(1);
  await run(commands.createShopGemRvCommand(true));
  // Still the 5 from the first video, since the second one paid in coins.
  expect(player.getWalletBalance(GEMS)).toBe(5);
  // The amount is drawn at random, and both ends of the range are possible.
  expect([20, 21, 22]).toContain(player.getWalletBalance(COINS));
});

test("a screen's rewards are given for its own reason", async () => {
  const { player, run, refusal, counted } = startTestGame({ templates });
  const rewards = [resource(GEMS, 5), { ...resource(COINS, 5), requirements: never }];
  await run(commands.createRewardGrantsCommand(rewards, "Achievements"));
  // Unlike a purchase for gems, this heeds requirements, so the coins are withheld and no event is
  // sent for them.
  expect(player.proto.wallet).toEqual({ [GEMS]: 5 });
  expect(counted).toMatchObject([["econ_resource_earned", { source: "Achievements" }]]);
  expect(await refusal(commands.createRewardGrantsCommand([]))).toBe("RewardGrants has no rewards");
});
