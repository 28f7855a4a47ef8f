/*
 * Pins down the random generator, its saved streams, the rolling of loot tables and the grants
 * that come out of it. Apart from the generator test, each test starts a world of its own, and the
 * code under test finds its services there. Some tests look at the list that a roll returns,
 * others at the wallet, because rolling and giving are separate steps.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test, vi } from "vitest";
import { provide, services, withdraw } from "../core/services";
import {
  GrantSchema,
  GrantType,
  LootTableComponentSchema,
  LootTableRollType,
  RequirementType,
} from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import { plainGrant } from "./grantRecord";
import { applyGrant, giveGrant, rollLootTableWithReport } from "./grants";
import { rollLootTable } from "./lootTables";
import type { Player } from "./player";
import { Xorshift } from "./random";
import { startTestWorld } from "./testWorld";

const COINS = KnownETs.TileUpgrade;
/**
 * Serves both as input for a grant and as the expected shape in `toMatchObject`.
 */
const resource = (grantSubjectId: number, grantAmount: number) => ({
  grantType: GrantType.ResourceGrant,
  grantSubjectId,
  grantAmount,
});
/**
 * Rolls and outcomes take this whole as their requirement set; a grant takes just the `unlock`
 * list.
 */
const never = { unlock: [{ requirementType: RequirementType.Unachieveable }] };
const now = new Date(1_750_000_000_000);

test("the generator gives the same numbers everywhere", () => {
  const draw = (generator: Xorshift) => [1, 2, 3].map(() => generator.generate());
  // These exact numbers matter: players' saved states go on from them, so another algorithm would
  // change what they draw next.
  expect(draw(new Xorshift())).toEqual([723471715, 2497366906, 2064144800]);
  expect(draw(new Xorshift(1))).toEqual([270369, 67634689, 2647435461]);
  // Seeds are cut to 32 bits: 2 ** 32 + 5 becomes 5, and 2 ** 32 becomes 0. A xorshift generator
  // at 0 would give nothing but zeros, hence the error.
  expect(new Xorshift(2 ** 32 + 5).generate()).toBe(new Xorshift(5).generate());
  expect(() => new Xorshift(2 ** 32)).toThrow("RNG seed may not be zero");
});

test("a stream goes on after a reload where it stopped", () => {
  const { proto } = startTestWorld({ player: { globalRngSeed: 1 } });
  const rolls = () => Array.from({ length: 5 }, () => services.random.rollInclusive("LootTables", 1, 1000));
  // A stream has no state until something is drawn from it.
  expect(proto.rngState).toEqual({});
  const first = rolls();
  // Five rolls moved the global seed a single step, from 1 to 270369: it is used to start the
  // stream, not for each roll.
  expect(proto.globalRngSeed).toBe(270369);
  // Copied before the second batch, because further rolls move the state on.
  const saved = structuredClone(proto.rngState);
  const second = rolls();

  // The new world takes over the services, so `rolls` now draws from the reloaded player.
  const reloaded = startTestWorld({ player: { globalRngSeed: 270369, rngState: saved } });
  expect(rolls()).toEqual(second);
  // A stream with a saved state takes no new seed from the global one.
  expect(reloaded.proto.globalRngSeed).toBe(270369);
  expect(first).not.toEqual(second);
  expect(services.random.rollInclusive(3, 3)).toBe(3);
});

test("a stream that was saved without a state can still be drawn from", () => {
  startTestWorld({ player: { rngState: { LootTables: 0 } } });
  // The same number that seed 1 gives first in the generator test, so the saved 0 was not used as
  // it stood.
  expect(services.random.rollRaw("LootTables")).toBe(270369);
});

/**
 * Fixes the random number at `draw` and returns the ids of the outcomes that were chosen. Ids
 * count from 1 in the order of `weights`, so id 3 is the third outcome.
 */
function rollOf(player: Player, rollType: LootTableRollType, weights: number[], draw: number): number[] {
  const rollExclusive = vi.spyOn(services.random, "rollExclusive").mockReturnValue(draw);
  const outcomes = weights.map((weight, index) => ({ weight, grants: [resource(index + 1, 1)] }));
  const table = create(LootTableComponentSchema, { rolls: [{ rollType, outcomes }] });
  const ids = rollLootTable(player, table).resourceGrants.map(({ grantSubjectId }) => grantSubjectId);
  // The 4 is the sum for the weights 0, -3 and 2, counted as 1 + 1 + 2. A weighted call with
  // another sum would fail here.
  if (rollType === LootTableRollType.Weighted) expect(rollExclusive).toHaveBeenCalledWith("LootTables", 0, 4);
  return ids;
}

test("weights decide which outcome is drawn; weights below 1 count as 1", () => {
  const player = startTestWorld();
  const drawn = (type: LootTableRollType) =>
    [0, 1, 2, 3].map((draw) => rollOf(player, type, [0, -3, 2], draw));
  // The running sums are 1, 2 and 4. Draw 0 stays below the first and draw 1 below the second,
  // while 2 and 3 both fall to the third outcome.
  expect(drawn(LootTableRollType.Weighted)).toEqual([[1], [2], [3], [3]]);
  // With equal weights the sum is 3, so a draw of 3 lies outside the range and is cut off.
  expect(drawn(LootTableRollType.Uniform).slice(0, 3)).toEqual([[1], [2], [3]]);
  expect(rollOf(player, LootTableRollType.All, [1, 1, 1], 0)).toEqual([1, 2, 3]);
});

test("what is not open to the player is neither drawn nor costs a draw", () => {
  const player = startTestWorld();
  const outcomes = [{ requirements: never, grants: [resource(1, 1)] }];
  const table = create(LootTableComponentSchema, {
    rolls: [{ outcomes }, { requirements: never, outcomes: [{ grants: [resource(2, 1)] }] }],
  });
  expect(rollLootTable(player, table).resourceGrants).toEqual([]);
  // An empty state proves that no random number was used, neither for the roll without eligible
  // outcomes nor for the closed one.
  expect(player.proto.rngState).toEqual({});
});

test("nested tables are rolled as often as they are granted, and sums are reported", () => {
  const nested = { rolls: [{ rollCount: 2, outcomes: [{ grants: [resource(COINS, 5)] }] }] };
  const player = startTestWorld({ templates: { 50: { lootTable: nested }, [COINS]: { resource: {} } } });
  const counter = { grantType: GrantType.CounterGrant, grantSubject: "chests", grantAmount: 2 };
  const table = create(LootTableComponentSchema, {
    rolls: [
      {
        rollType: LootTableRollType.All,
        outcomes: [
          { grants: [{ grantType: GrantType.LootTableGrant, grantSubjectId: 50, grantAmount: 3 }] },
          { grants: [{ grantType: GrantType.LootGrant, loot: nested }, counter, resource(1, 1)] },
        ],
      },
    ],
  });
  const report = rollLootTableWithReport(player, table, 1, now, "LootTable");
  // Template 50 is rolled 3 times with 2 draws of 5 coins, which makes 30. The embedded table has
  // no amount and is rolled once, for 10 more.
  expect(report).toMatchObject([resource(COINS, 40), resource(1, 1), counter]);
  expect(player.getWalletBalance(COINS)).toBe(40);
  expect(player.getCounter("chests")).toBe(2);
});

test("a table that contains itself ends", () => {
  const itself = { grantType: GrantType.LootTableGrant, grantSubjectId: 50 };
  const lootTable = { rolls: [{ outcomes: [{ grants: [resource(1, 1), itself] }] }] };
  const player = startTestWorld({ templates: { 50: { lootTable } } });
  expect(applyGrant(player, itself, now)).toBe(true);
  // One unit comes from each depth from 0 to 16, then the limit stops the circle.
  expect(player.getWalletBalance(1)).toBe(17);
});

// Equal bounds make no range, just like missing ones, so the grant's own amount of 7 is given.
test.each([
  ["ranges", { minAmount: 1, maxAmount: 3 }, [1, 2, 3]],
  ["no range", { minAmount: 5, maxAmount: 5 }, [7]],
  ["nothing", {}, [7]],
])("a random amount with %s", (_, bounds, possible) => {
  const player = startTestWorld();
  const grant = { ...resource(1, 7), grantType: GrantType.RandomResourceGrant, ...bounds };
  // Thirty draws make it all but certain that each of three amounts turns up.
  const amounts = Array.from({ length: 30 }, () => {
    const before = player.getWalletBalance(1);
    applyGrant(player, grant, now);
    return player.getWalletBalance(1) - before;
  });
  expect([...new Set(amounts)].sort()).toEqual(possible);
});

test("dice parts are delivered once, granted directly or by a loot table", () => {
  const player = startTestWorld({ templates: { [COINS]: { resource: {} } } });
  const parts = { grantType: GrantType.TilePartGrant, grantAmount: 2 };
  // The mock adds coins next to the part, as a finished collection step might. They must reach the
  // player, yet the part must not be processed again.
  const processTilePartGrant = vi.fn((_player, grant, _time, result) => {
    result.otherGrants.push(grant, resource(COINS, 10));
  });
  provide("collectionLevel", { processTilePartGrant } as never);
  expect(applyGrant(player, parts, now)).toBe(true);
  const table = create(LootTableComponentSchema, { rolls: [{ outcomes: [{ grants: [parts] }] }] });
  rollLootTableWithReport(player, table, 1, now, "LootTable");
  // Taken away before the checks, so that the mock does not outlast the test.
  withdraw("collectionLevel");
  expect(processTilePartGrant).toHaveBeenCalledTimes(2);
  // 10 coins from the direct grant and 10 from the loot table.
  expect(player.getWalletBalance(COINS)).toBe(20);
});

test("a grant may bring its loot table with it, and tells what was drawn", () => {
  const player = startTestWorld();
  const loot = { rolls: [{ outcomes: [{ grants: [resource(1, 5)] }] }] };
  // All three types have to find the embedded table, even the unknown one.
  for (const grantType of [GrantType.LootGrant, GrantType.LootTableGrant, GrantType.UnknownGrant]) {
    // The table has to survive `plainGrant`, or there would be nothing left to roll.
    const promised = plainGrant(create(GrantSchema, { grantType, loot }));
    expect(giveGrant(player, promised, now)).toMatchObject([resource(1, 5)]);
  }
  expect(player.getWalletBalance(1)).toBe(15);
});

test("ad-free time is added to what is left of it", () => {
  // One second after the start of 1970, so long over. The first hour must count from now and not
  // from this date; the second is added to the first.
  const player = startTestWorld({ player: { adFreeDate: { seconds: 1n } } });
  const grant = { grantType: GrantType.ExtendAdFreeGrant, grantAmount: 60 };
  const minutesLeft = () => (player.adFreeUntilMs - now.getTime()) / 60_000;
  applyGrant(player, grant, now);
  expect(minutesLeft()).toBe(60);
  applyGrant(player, grant, now);
  expect(minutesLeft()).toBe(120);
});

test("a grant whose requirements fail, or that names no table, gives nothing and says so", () => {
  const player = startTestWorld();
  expect(applyGrant(player, { ...resource(1, 5), requirements: never.unlock }, now)).toBe(false);
  // No template has the id 1 in this world, and the grant brings no table.
  expect(applyGrant(player, { grantType: GrantType.LootTableGrant, grantSubjectId: 1 }, now)).toBe(false);
  expect(applyGrant(player, { grantType: GrantType.UnknownGrant }, now)).toBe(false);
  expect(player.proto.wallet).toEqual({});
});
