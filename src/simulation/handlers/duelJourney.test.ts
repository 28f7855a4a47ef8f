/*
 * Tests the duel journey from its first match to the claim of its rewards: lives, progress, boss
 * victories, reset, and refusals for another event. startJourney sets up a game with the tuning of
 * a journey and hands back helpers that finish a match and read the journey's state. No journey
 * exists until a first match is finished, so tests that need one finish a match first.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { GrantSchema, GrantType } from "../../schema/generated/game_pb";
import * as commands from "../commands";
import type { GrantRecord } from "../grantRecord";
import type { LootTableResult } from "../lootTables";
import { startTestGame } from "./testGame";

const EVENT = 12;
const COINS = 1;
const TABLE = 2;

/**
 * The entries of stands come last, so a test can add services or replace the journey's tuning.
 */
function startJourney(lives: number | undefined, world = {}, stands = {}) {
  const duelJourney = {
    livesAtStart: lives,
    levelCount: 2,
    bossId: "salty_sal",
  };
  const game = startTestGame(world, { duelJourney, ...stands });
  const finish = (won: boolean, draw = false, event = EVENT) =>
    game.run(commands.createDuelJourneyMatchFinishedCommand(event, won, draw));
  const journey = () => game.player.proto.duelJourneyLocalState;
  return { ...game, finish, journey };
}

test("a journey costs lives, climbs to the boss and starts over", async () => {
  const { player, run, finish, journey } = startJourney(3, {
    player: { playerTurnStates: { duel_journey: "turn" } },
  });
  await run(commands.createDiscoveredDuelJourneyBossCommand("salty_sal"));
  await finish(false);
  expect(journey()).toMatchObject({
    eventId: 12n,
    livesLeft: 2,
    livesTotal: 3,
    progress: 0,
    configIndex: -1,
  });
  expect(player.proto.playerTurnStates).toEqual({});
  // A draw costs no life and brings no progress, so livesLeft is still 2 further down.
  await finish(false, true);
  await finish(true);
  // One victory of the two in levelCount: the boss is discovered but not yet beaten.
  expect(player.proto.duelJourneyBossCounts).toEqual({ salty_sal: 0 });
  await finish(true);
  expect(player.proto.duelJourneyBossCounts).toEqual({ salty_sal: 1 });
  // Discovering the boss again must keep the count at 1.
  await run(commands.createDiscoveredDuelJourneyBossCommand("salty_sal"));
  await run(commands.createDuelJourneySetConfigIndexCommand(EVENT, 4));
  expect(journey()).toMatchObject({ livesLeft: 2, progress: 2, maxProgress: 2, configIndex: 4 });
  await run(commands.createDuelJourneyReviveCommand(EVENT));
  expect(journey()?.livesLeft).toBe(3);
  // Leaves two lives, so that the reset has something to restore.
  await finish(false);
  await run(commands.createResetDuelJourneyStateCommand(EVENT));
  expect(journey()).toMatchObject({ livesLeft: 3, progress: 0, maxProgress: 0, configIndex: -1 });
  expect(player.proto.duelJourneyBossCounts).toEqual({ salty_sal: 1 });
  await finish(true);
  // The other event starts a new journey: progress is 1, where continuing the old one would give
  // 2.
  await finish(true, false, EVENT + 1);
  expect(journey()).toMatchObject({ eventId: 13n, progress: 1 });
});

test("without tuning there are five lives", async () => {
  const { finish, journey } = startJourney(undefined);
  // The first loss starts the journey with the default of five and takes one at once.
  await finish(false);
  expect(journey()?.livesLeft).toBe(4);
});

test("commands for another event are refused", async () => {
  const { finish, refusal } = startJourney(3);
  await finish(true);
  for (const command of [
    commands.createDuelJourneyReviveCommand(99),
    commands.createDuelJourneySetConfigIndexCommand(99, 1),
    commands.createResetDuelJourneyStateCommand(99),
    commands.createClaimDuelJourneyRewardsCommand(99, []),
  ]) {
    expect(await refusal(command)).toBe("No DJ state for event 99");
  }
});

test("its rewards are given and shown once", async () => {
  const coins = (grantAmount: number) =>
    ({ grantType: GrantType.ResourceGrant, grantSubjectId: COINS, grantAmount }) satisfies GrantRecord;
  const lootTable = { rolls: [{ outcomes: [{ grants: [coins(7)] }] }] };
  // A tile part grant is turned into 10 coins of loot here, which must be both paid and shown.
  const collectionLevel = {
    processTilePartGrant: (_player: unknown, _grant: unknown, _time: unknown, loot: LootTableResult) =>
      loot.otherGrants.push(create(GrantSchema, coins(10))),
  };
  const templates = { [COINS]: { resource: {} }, [TABLE]: { lootTable } };
  const { player, run, refusal, finish } = startJourney(3, { templates }, { collectionLevel });
  await finish(true);
  // The plain amount of 999 must not be used; without bounds this reward comes to 0.
  const random = { ...coins(999), grantType: GrantType.RandomResourceGrant };
  const claim = commands.createClaimDuelJourneyRewardsCommand(EVENT, [
    { grantType: GrantType.LootTableGrant, grantSubjectId: TABLE },
    { grantType: GrantType.LootTableGrant, grantSubjectId: 404 },
    { ...random, minAmount: 50, maxAmount: 20 },
    random,
    { grantType: GrantType.TilePartGrant, grantAmount: 1 },
    { grantType: GrantType.CounterGrant, grantSubject: "journeys", grantAmount: 1 },
  ]);
  const { PlayerCommandResultInternal: shown } = await run(claim);
  if (shown.case !== "genericGrantsCommandResult") throw new Error("nothing is shown");
  const amounts = shown.value.grants.map(({ grantAmount }) => grantAmount);
  const [, drawn] = amounts;
  // In order: the table's 7, the draw between 20 and 50, the random reward without bounds, the
  // tile part's 10 and the counter. The unknown table 404 leaves no entry.
  expect(amounts).toEqual([7, drawn, 0, 10, 1]);
  expect(drawn).toBeGreaterThanOrEqual(20);
  expect(drawn).toBeLessThanOrEqual(50);
  expect(player.getWalletBalance(COINS)).toBe(17 + drawn!);
  expect(player.getCounter("journeys")).toBe(1);
  const again = commands.createClaimDuelJourneyRewardsCommand(EVENT, [coins(5)]);
  expect(await refusal(again)).toBe("Rewards of event 12 already claimed");
});
