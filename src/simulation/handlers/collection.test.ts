/*
 * Tests the purchase, upgrade and equipping of dice, the claiming of collection level rewards, and
 * the state kept for bot tiles and badges. The tests share one set of templates and drive a test
 * game through commands; run carries a command out and refusal returns the reason why it was
 * turned down. Each test starts its own game, so wallets and levels don't carry over between them.
 */
import { expect, test } from "vitest";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import * as commands from "../commands";
import { NOW, startTestGame } from "./testGame";

const { CollectionLevel, TileUpgrade: COINS, PremiumCurrency: GEMS } = KnownETs;
const SET = 1;
const DICE = 2;
const TROPHY = 3;
const TOKENS = 4;
const TABLE = 5;
/**
 * The first purchase takes unlockCost; these are the costs of the two upgrades after it, so the
 * dice end at level 3.
 */
const upgradeLevels = [100, 300].map((tileUpgradeCurrencyCost) => ({ tileUpgradeCurrencyCost }));
/**
 * Template 6 names a tile set that doesn't exist, for the refusal of a bad set id. TROPHY's
 * overrideTileCurrency makes it cost tokens instead of the set's gems.
 */
const templates = {
  [KnownETs.CollectionLevelTuning]: { collectionLevelTuning: { collectionLevelIncreases: [3, 1] } },
  [CollectionLevel]: { resource: {} },
  [COINS]: { resource: {} },
  [GEMS]: { resource: {} },
  [TOKENS]: { resource: {} },
  [SET]: { tileSet: { tileSetCurrencyEtid: GEMS } },
  [DICE]: { tileStyle: { tileSetEtid: SET, unlockCost: 20, upgradeLevels } },
  [TROPHY]: { tileStyle: { tileSetEtid: SET, unlockCost: 5, overrideTileCurrency: TOKENS } },
  [TABLE]: { lootTable: { rolls: [{ outcomes: [{ grants: [coins(7)] }] }] } },
  6: { tileStyle: { tileSetEtid: 404 } },
};

function coins(grantAmount: number) {
  return { grantType: GrantType.ResourceGrant, grantSubjectId: COINS, grantAmount };
}

test("dice are bought, then upgraded, and raise the collection level", async () => {
  const { player, run, refusal, counted } = startTestGame({
    templates,
    player: { wallet: { [GEMS]: 20, [COINS]: 399, [TOKENS]: 5 } },
  });
  // With 399 coins in the wallet, this expiring one makes up the 400 that the upgrades cost, 100
  // and 300, so expiring coins must count too.
  player.grantExpiringResource(COINS, 1, new Date(NOW), 60);
  const buy = commands.createBuyOrUpgradeTileCommand;
  const increases: unknown[] = [];
  for (let level = 1; level <= 3; level++) {
    const { PlayerCommandResultInternal: result } = await run(buy(DICE));
    if (result.case === "buyOrUpgradeTileResult") increases.push(result.value.collectionLevelIncrease);
    expect(player.cosmeticsState?.tileStates[DICE]?.level).toBe(level);
  }
  // The tuning lists increases for two levels only, so the third raises nothing and sends no
  // statistic.
  expect(increases).toEqual([3, 1, 0]);
  expect(player.proto.wallet).toMatchObject({ [GEMS]: 0, [COINS]: 0, [CollectionLevel]: 4 });
  expect(counted.filter(([action]) => action === "collection_level_increase")).toEqual([
    ["collection_level_increase", { collection_level: 3, quantity: 3 }],
    ["collection_level_increase", { collection_level: 4, quantity: 1 }],
  ]);
  expect(await refusal(buy(DICE))).toBe("max upgrade level");
  await run(buy(TROPHY));
  expect(player.getWalletBalance(TOKENS)).toBe(0);
});

// In the third case one gem is missing; in the last there are no coins at all, so the upgrade cost
// of 100 can't be met.
test.each([
  [404, {}, "bad tile id"],
  [6, {}, "bad tile set id"],
  [DICE, { wallet: { [GEMS]: 19 } }, "cant afford tile unlock"],
  [DICE, { cosmeticsState: { tileStates: { [DICE]: { level: 1 } } } }, "cant afford tile upgrade"],
])("dice %i for a player with %j", async (dice, player, reason) => {
  const { refusal } = startTestGame({ templates, player });
  expect(await refusal(commands.createBuyOrUpgradeTileCommand(dice))).toBe(reason);
});

test("only the player's own dice can be put on", async () => {
  const player = { cosmeticsState: { tileStates: { [DICE]: { level: 1 } } } };
  const game = startTestGame({ templates, player });
  await game.run(commands.createEquipTileCommand(DICE));
  expect(await game.refusal(commands.createEquipTileCommand(TROPHY))).toBe("Player does not own tile 3");
  expect(game.player.cosmeticsState?.equippedTileEtid).toBe(DICE);
  // Zero stands for no dice, so there is nothing to own.
  await game.run(commands.createEquipTileCommand(0));
  expect(game.player.cosmeticsState?.equippedTileEtid).toBe(0);
});

test("each reward of the collection level is claimed once", async () => {
  const reward = (grantSubjectId: number, tileSetUnlockEtid = 0) => ({
    grant: { grantSubjectId },
    tileSetUnlockEtid,
  });
  const collectionLevelUnlocksByLevel = new Map([
    [3, reward(TABLE)],
    [5, reward(0, SET)],
    [8, reward(TABLE)],
  ]);
  const { player, run, refusal } = startTestGame(
    { templates, player: { collectionLevelThresholdsUncollected: { 3: true, 5: true, 6: true } } },
    { collectionLevel: { collectionLevelUnlocksByLevel } },
  );
  const claim = commands.createClaimCollectionLevelCommand;
  const { PlayerCommandResultInternal: shown } = await run(claim(3));
  expect(shown).toMatchObject({ case: "genericGrantsCommandResult", value: { grants: [coins(7)] } });
  // A level that unlocks a tile set gives nothing at claim time, so there is no result to show.
  expect((await run(claim(5))).PlayerCommandResultInternal.case).toBeUndefined();
  expect(player.getWalletBalance(COINS)).toBe(7);
  expect(await refusal(claim(3))).toBe("Collection level 3 not available to claim");
  // Level 8 has a reward but isn't among the uncollected levels, level 6 the reverse: a claim
  // needs both.
  expect(await refusal(claim(8))).toBe("Collection level 8 not available to claim");
  expect(await refusal(claim(6))).toBe("No reward found for collection level 6");
});

test("the dice of bots and the badges of sets are replaced, not added to", async () => {
  // The extra 999 milliseconds show that stored times are cut to whole seconds.
  const { player, run } = startTestGame({ now: NOW + 999 });
  await run(commands.createSetBotTilesCommand({ 7: { tileId: DICE, tileLevel: 1 } }));
  await run(commands.createSetBotTilesCommand({ 8: { tileId: TROPHY, tileLevel: 2 } }));
  const tomorrow = { seconds: BigInt(NOW / 1000 + 86_400), nanos: 0 };
  expect(player.proto.botTilesState).toMatchObject({ expiry: tomorrow, botTiles: { 8: { tileId: TROPHY } } });
  expect(player.proto.botTilesState?.botTiles).not.toHaveProperty("7");

  await run(commands.createClearTilesBadgeCommand());
  // Clearing a badge must not create a cosmetics state where the player has none.
  expect(player.cosmeticsState).toBeNull();
  await run(commands.createSetTilesBadgeCommand(GEMS));
  expect(player.cosmeticsState?.badgesActive).toEqual({ [GEMS]: true });
  await run(commands.createClearTilesBadgeCommand());
  expect(player.cosmeticsState?.badgesActive).toEqual({});
  expect(player.proto.clientTimers).toEqual({ clear_tiles_badge: BigInt(NOW / 1000) });
});
