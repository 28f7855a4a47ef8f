/*
 * Checks the wallet through the player's own methods, each time in a fresh world with made-up
 * templates. Most tests grant or spend something, then compare balances, what listeners heard or
 * what was counted. Listeners are kept per module and not per player, so they outlive the world in
 * which they were added. Dice skins and ad revenue are checked here too.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import { provide, withdraw } from "../core/services";
import { Stats } from "../core/stats/stats";
import { KnownETs } from "../schema/knownTemplates";
import { startTestWorld } from "./testWorld";
import { onExpiringResourceChanged, onResourceChanged, setInitialResources } from "./wallet";

const GEMS = KnownETs.PremiumCurrency;
const CAPPED = 5;
const NO_RESOURCE = 6;
const UNKNOWN = 404;
/**
 * GEMS sets no bounds of its own, so the defaults hold. NO_RESOURCE has a template that is no
 * resource, while UNKNOWN has no template at all; the wallet treats these two differently.
 */
const templates = {
  [GEMS]: { resource: {} },
  [CAPPED]: { resource: { maxValue: 30, minValue: 2 } },
  [NO_RESOURCE]: {},
};
const now = 1_750_000_000_000;
const later = (seconds: number) => new Date(now + seconds * 1000);

// Without this, the spy on Stats.Count would stay in place for the tests after it.
beforeEach(() => {
  vi.restoreAllMocks();
});

// The player has 10 permanent gems and 3 units. Spending 2 leaves 10 + 1 = 11; spending 5 uses up
// the 3 units and takes the other 2 from the 10, which leaves 8.
test.each([
  { spend: 2, left: 10, units: 1, announced: 11 },
  { spend: 3, left: 10, units: 0, announced: 10 },
  { spend: 5, left: 8, units: 0, announced: 8 },
])("spending $spend takes expiring units first", ({ spend, left, units, announced }) => {
  const player = startTestWorld({ now, templates, player: { wallet: { [GEMS]: 10 } } });
  player.grantExpiringResource(GEMS, 3, later(0), 60);
  // Added after the units were granted, so that the spending is the one change it hears of.
  const listener = vi.fn();
  const stop = onResourceChanged(GEMS, listener);
  player.grantResource(GEMS, -spend);
  expect(listener.mock.calls).toEqual([[GEMS, announced]]);
  expect(player.getPermanentResourceValue(GEMS)).toBe(left);
  expect(player.getExpiringResourceValue(GEMS, later(0)).count).toBe(units);
  stop();
  player.grantResource(GEMS, 1);
  expect(listener).toHaveBeenCalledOnce();
});

test("units are spent in the order in which they expire, and expired ones not at all", () => {
  const player = startTestWorld({ now, templates });
  const listener = vi.fn();
  onExpiringResourceChanged(GEMS, listener);
  // Granted out of order on purpose: the listener must still get 10 as the first expiration and
  // 300 as the last.
  for (const seconds of [300, 10, 100]) player.grantExpiringResource(GEMS, 1, later(0), seconds);
  expect(listener).toHaveBeenLastCalledWith(GEMS, 3, later(10), later(300));
  // At 50 seconds the unit of 10 has expired and is dropped, so the one of 100 is spent and the
  // one of 300 remains.
  expect(player.consumeExpiringResource(GEMS, later(50))).toBe(true);
  expect(player.getExpiringResourceValue(GEMS, later(50))).toEqual({
    count: 1,
    firstExpiration: later(300),
    lastExpiration: later(300),
  });
  // A unit is gone at the very moment of its expiration, not just after it.
  expect(player.consumeExpiringResource(GEMS, later(300))).toBe(false);
});

test("a player starts with what well-known resources say, whatever else the content lacks", () => {
  const player = startTestWorld({
    templates: {
      [GEMS]: { resource: { initialValue: 50 } },
      [KnownETs.Star]: {},
      [KnownETs.TileUpgrade]: { resource: { initialValue: 200 } },
      [KnownETs.Swap]: { resource: { initialValue: 3 } },
    },
    player: { wallet: { [KnownETs.Swap]: 0 } },
  });
  setInitialResources(player.proto);
  // Star is missing because its template is no resource. Swap stays at 0 because an entry in the
  // wallet counts as had, whatever its amount.
  const expected = { [GEMS]: 50, [KnownETs.TileUpgrade]: 200, [KnownETs.Swap]: 0 };
  expect(player.proto.wallet).toEqual(expected);
});

// The maximum of 30 and the minimum of 2 cut 50 and -50. Without a template there are no bounds,
// so -5 is stored as it is.
test.each([
  [CAPPED, 50, 30],
  [CAPPED, -50, 2],
  [GEMS, 2e9, 100_000_000],
  [GEMS, -1, 0],
  [NO_RESOURCE, 5, 0],
  [UNKNOWN, -5, -5],
])("a balance of template %i keeps its bounds: %i gives %i", (id, amount, balance) => {
  const player = startTestWorld({ templates });
  player.grantResource(id, amount);
  expect(player.getWalletBalance(id)).toBe(balance);
});

test("a listener that throws neither undoes the change nor keeps others from hearing of it", () => {
  const player = startTestWorld({ templates });
  const listener = vi.fn();
  // Added first, and listeners are called in the order in which they were added, so the second one
  // is reached only if the error is caught.
  onResourceChanged(GEMS, () => {
    throw new Error("screen is gone");
  });
  onResourceChanged(GEMS, listener);
  player.grantResource(GEMS, 4);
  expect(listener).toHaveBeenCalledWith(GEMS, 4);
});

test("experience gained reaches the levels, experience spent doesn't", () => {
  const onResourceAdded = vi.fn();
  // Has to say isInit, or the wallet passes it by.
  provide("levels", { isInit: true, onResourceAdded } as never);
  const player = startTestWorld({ templates });
  player.grantResource(GEMS, 10);
  player.grantResource(GEMS, -5);
  // Comes before the expectation, so that a failure there doesn't leave the fake to later tests.
  withdraw("levels");
  expect(onResourceAdded.mock.calls).toEqual([[GEMS, 10]]);
});

test("gems and stars are counted with their source and balance, coins are not", () => {
  const count = vi.spyOn(Stats, "Count");
  const player = startTestWorld({
    now,
    templates: { ...templates, [KnownETs.TileUpgrade]: { resource: {} } },
  });
  player.grantResource(GEMS, 50, later(0), "LootTable");
  player.grantResource(KnownETs.TileUpgrade, 5);
  // Granting these units is not counted, but their expiring is: that is reported for every
  // resource.
  player.grantExpiringResource(KnownETs.TileUpgrade, 2, later(0), 1);
  player.flushAndSortExpiringWallet(later(2));
  const name = "entity_template_name";
  // The new_value of 0 is the number of units left, not the balance, which still has its 5
  // permanent ones.
  expect(count.mock.calls).toEqual([
    [
      "econ_resource_earned",
      { [name]: "e_resource_premium_currency", source: "LootTable", quantity: 50, new_value: 50 },
    ],
    [
      "econ_resource_spent",
      { [name]: "e_resource_tile_upgrade", source: "ExpiredResource", quantity: 2, new_value: 0 },
    ],
  ]);
});

describe("dice skins", () => {
  const SKIN = 9;
  const world = {
    ...templates,
    [KnownETs.CollectionLevel]: { resource: {} },
    [SKIN]: { tileStyle: { numTileParts: 4 } },
  };

  test("are completed by their last part, which raises the collection level and marks its rewards", () => {
    const reward = (tileSetUnlockEtid: number) => ({
      tileSetUnlockEtid,
      grant: { grantSubject: "collection_set_unlocked", grantAmount: 1 },
    });
    // The level goes from 3 to 6, so the rewards at 4 and 6 are reached and the one at 9 is not.
    const collectionLevelUnlocksByLevel = new Map([
      [4, reward(0)],
      [6, reward(99)],
      [9, reward(0)],
    ]);
    provide("collectionLevel", { collectionLevelUnlocksByLevel } as never);
    const player = startTestWorld({
      templates: world,
      player: { wallet: { [KnownETs.CollectionLevel]: 3 } },
    });
    // The skin needs 4 parts: 3 are too few, and 1 more completes it.
    expect([3, 1].map((parts) => player.grantTilePart(SKIN, parts, 3))).toEqual([false, true]);
    withdraw("collectionLevel");
    expect(player.proto.collectionLevelThresholdsUncollected).toEqual({ 4: true, 6: true });
    // Two rewards were reached but one is counted; they differ in tileSetUnlockEtid, 0 at level 4
    // and 99 at level 6.
    expect(player.getCounter("collection_set_unlocked")).toBe(1);
  });

  test("keep their level when more parts come", () => {
    const player = startTestWorld({
      templates: world,
      player: { cosmeticsState: { tileStates: { [SKIN]: { level: 5 } } } },
    });
    // The 4 parts would be enough, but the skin is owned already, so the collection level must
    // stay at 0 as well.
    expect(player.grantTilePart(SKIN, 4, 3)).toBe(false);
    expect(player.cosmeticsState).toMatchObject({
      tileStates: { [SKIN]: { level: 5 } },
      tilePartsByTileEtid: { [SKIN]: 4 },
    });
    expect(player.getWalletBalance(KnownETs.CollectionLevel)).toBe(0);
  });
});

test("ad revenue keeps the last 50 impressions of a kind and averages the oldest of them", () => {
  const player = startTestWorld();
  // The last argument files an impression under "interstitial_high" besides its own kind.
  for (let cpm = 1; cpm <= 60; cpm++) player.recordAdRevenue("interstitial", cpm, later(0), true);
  player.recordAdRevenue("banner", 500, later(0), false);
  expect(Object.keys(player.proto.adRevenueRecords).sort()).toEqual([
    "banner",
    "interstitial",
    "interstitial_high",
  ]);
  // Of 1 to 60 the last 50 are 11 to 60, and 13 is the mean of 11 to 15, the five oldest.
  expect(player.getAverageCPM("interstitial")).toBe(13);
  // 1 to 60 add up to 1830, and 500 more make 2330 per thousand impressions, hence 2.33. An
  // impression filed under two kinds is added once.
  expect(player.lifetimeAdsRevDollars).toBeCloseTo(2.33);
});
