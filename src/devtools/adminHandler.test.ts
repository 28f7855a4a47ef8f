/*
 * Runs admin commands against a small in-memory game and checks what they leave on the player.
 * Each test builds its own game with `start`, so balances, stats and tiles never carry over
 * between tests. Commands that should succeed go through `run`, and those whose reason matters go
 * through `refusal`, which yields the text. The one thing shared between tests is
 * `lastTestLootResult`, a module variable of the handler that outlives a single game.
 */
import { expect, test } from "vitest";
import { services } from "../core/services";
import { AdminActionType, LootTableRollType } from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import {
  createAdminDevActionCommand,
  createAdminGrantResourceCommand,
  createAdminSetResourceCommand,
} from "../simulation/commands";
import { startTestGame } from "../simulation/handlers/testGame";
import { createCommand } from "../simulation/playerCommand";
import { lastTestLootResult } from "./adminHandler";

const GEMS = KnownETs.PremiumCurrency;
/**
 * The tile set in `start` lists these ids plus 999, which has no template, so that unlocking meets
 * an owned tile, a locked one, a default one and an unknown one.
 */
const [SET, OWNED, LOCKED, DEFAULT] = [900, 901, 902, 903];

/**
 * One roll with one outcome, so opening the chest gives 5 of the resource whatever the dice say.
 */
const gold = (resource: number) => ({
  rolls: [
    {
      rollType: LootTableRollType.All,
      outcomes: [{ grants: [{ grantType: 1, grantSubjectId: resource, grantAmount: 5 }] }],
    },
  ],
});

/**
 * Later tests count from these numbers: a balance of 7 with a ceiling of 1000, 4 daily turns and
 * two tuning entries.
 */
const start = ({ isReleaseBuild = false, chest = GEMS } = {}) =>
  startTestGame(
    {
      templates: {
        [GEMS]: { resource: { maxValue: 1000 } },
        [KnownETs.FeatureEvents]: { feature: {} },
        [KnownETs.GlobalTuning]: { globalTuning: { ftueTuning: [{}, {}] } },
        [KnownETs.LootTurnsChestGold]: { lootTable: gold(chest) },
        [SET]: { tileSet: { tileStyleEtids: [OWNED, LOCKED, DEFAULT, 999] } },
        [OWNED]: { tileStyle: {} },
        [LOCKED]: { tileStyle: {} },
        [DEFAULT]: { tileStyle: { isDefaultTile: true } },
      },
      tags: { TileSet: [SET] },
      player: {
        wallet: { [GEMS]: 7 },
        cosmeticsState: { tileStates: { [OWNED]: { level: 3 } } },
        engagementModValues: { ach: 2 },
        recentDaysTurnsPlayed: [1, 2, 3],
        dailyTurnsCompleted: 4,
      },
    },
    { gameConstants: { isReleaseBuild } },
  );

// Setting ignores the starting 7 and is held between 0 and 1000. Granting counts from it: 7 + 100
// = 107 and 7 - 1 = 6.
test.each([
  ["set", createAdminSetResourceCommand, 20, 20],
  ["set below its minimum", createAdminSetResourceCommand, -5, 0],
  ["set above its maximum", createAdminSetResourceCommand, 5000, 1000],
  ["raised", createAdminGrantResourceCommand, 100, 107],
  ["lowered", createAdminGrantResourceCommand, -1, 6],
])("a balance can be %s", async (_, command, amount, balance) => {
  const { player, run } = start();
  await run(command(GEMS, amount));
  expect(player.getWalletBalance(GEMS)).toBe(balance);
});

test("a step leaves units that expire out of the permanent balance", async () => {
  const { player, run } = start();
  player.grantExpiringResource(GEMS, 2, services.time.now, 300);
  // The step must start from the permanent 7 and end at 8. Starting from the 9 that includes the
  // expiring units would make those 2 permanent.
  await run(createAdminGrantResourceCommand(GEMS, 1));
  expect(player.getWalletBalance(GEMS)).toBe(8);
  expect(player.getResourceValueWithExpiring(GEMS)).toBe(10);
});

test("dev actions change what their names say", async () => {
  const { player, run } = start();
  const { proto } = player;
  for (const action of [
    "IncrementGameComplete",
    "IncrementTurnsPlayed",
    "SkipFtueMatches",
    "UnlockAllTiles",
  ]) {
    await run(createAdminDevActionCommand(action));
  }
  expect(player.playerStats).toMatchObject({ gamesPlayed: 1, gamesStarted: 1, gamesWon: 1 });
  // The 5 is the starting 4 plus one turn, and the 2 is the number of tuning entries in `start`.
  expect(proto).toMatchObject({ turnsCompleted: 1, dailyTurnsCompleted: 5, ftueMatchesPlayed: 2 });
  expect(proto.cosmeticsState?.tileStates).toMatchObject({ [OWNED]: { level: 3 }, [LOCKED]: { level: 1 } });
  // Matching alone would let extra tiles through. The count proves that the default tile and 999
  // got no state.
  expect(Object.keys(proto.cosmeticsState!.tileStates)).toHaveLength(2);

  await run(createAdminDevActionCommand("SetEngagementBucket", 35));
  expect(proto).toMatchObject({
    recentDaysTurnsPlayed: [35, 35],
    dailyTurnsCompleted: 0,
    engagementModValues: {},
  });
});

test("a free chest is for looking at, and the newest one stays", async () => {
  const { player, run } = start();
  await run(createAdminDevActionCommand("FreeChest"));
  // The import is a live binding that the next chest reassigns, so the first result has to be held
  // in a constant.
  const first = lastTestLootResult;
  expect(first?.flattenedResourceGrants).toMatchObject([{ grantSubjectId: GEMS, grantAmount: 5 }]);
  expect(player.getWalletBalance(GEMS)).toBe(7);
  await run(createAdminDevActionCommand("FreeChest"));
  // Both rolls have equal contents, so only comparing identity can show that the second replaced
  // the first.
  expect(lastTestLootResult).not.toBe(first);
});

// "constructor" is a name that every plain object inherits, so this case fails if the actions are
// ever looked up in one instead of a `Map`.
test.each([
  [
    "a resource that content lacks",
    () => createAdminSetResourceCommand(12, 1),
    "Template not found for ETID: 12",
  ],
  ["an unknown action", () => createAdminDevActionCommand("constructor"), "Unknown dev action: constructor"],
  [
    "an action type without meaning",
    () => createCommand("admin", { actionType: AdminActionType.AdminActionTypeSetCounter }),
    "Unknown admin action type: 3",
  ],
])("refuses %s", async (_, command, why) => {
  const { refusal } = start();
  expect(await refusal(command())).toBe(why);
});

test("a release build refuses them all", async () => {
  // The resource exists and the amount is fine, which leaves the build flag as the cause of the
  // refusal.
  const { refusal } = start({ isReleaseBuild: true });
  expect(await refusal(createAdminGrantResourceCommand(GEMS, 100))).toMatch("Release builds");
});
