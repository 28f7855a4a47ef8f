/*
 * Checks how experience climbs two ladders that share one currency, and when the rewards are paid.
 * `startLevels` starts a game with both ladders and runs `init` after that, since `init` reads the
 * templates and the player's stored state. The tests then earn experience through commands and
 * read the result from the manager and the wallet.
 */
import { expect, test } from "vitest";
import { GrantType } from "../../schema/generated/game_pb";
import { createAcknowledgeLevelUpCommand, createGrantResourceCommand } from "../commands";
import { startTestGame } from "../handlers/testGame";
import { LevelManager } from "./levelManager";

const XP = 1;
const COINS = 2;
const CHEST = 3;
const PLAYER_LEVEL = 10;
const SEASON_LEVEL = 11;

const coins = (grantAmount: number) => ({
  grantType: GrantType.ResourceGrant,
  grantSubjectId: COINS,
  grantAmount,
});
const chest = { grantType: GrantType.LootTableGrant, grantSubjectId: CHEST };

async function startLevels(levelState = {}) {
  const levels = new LevelManager();
  // A threshold is the price of one level, not a running total. The first entry is the level a
  // player starts on, so it costs 0 and pays nothing.
  const ladder = (...thresholds: number[]) => ({
    levelConfig: {
      xpCurrencyId: XP,
      levels: thresholds.map((threshold, index) => ({
        threshold,
        rewards: [[], [coins(50)], [coins(30), chest], [chest]][index],
      })),
    },
  });
  const game = startTestGame(
    {
      templates: {
        [XP]: { resource: {} },
        [COINS]: { resource: {} },
        [CHEST]: { lootTable: { rolls: [{ outcomes: [{ grants: [coins(7)] }] }] } },
        [PLAYER_LEVEL]: ladder(0, 100, 150, 200),
        [SEASON_LEVEL]: ladder(0, 1000),
      },
      tags: { LevelConfig: [PLAYER_LEVEL, SEASON_LEVEL] },
      player: { levelState },
    },
    { levels },
  );
  await levels.init();
  const earn = (experience: number) => game.run(createGrantResourceCommand(XP, experience, "test"));
  return { ...game, levels, earn };
}

test("experience becomes levels, whose rewards wait until the player has seen them", async () => {
  const { player, levels, earn, run, refusal } = await startLevels();
  await earn(90);
  expect([levels.getPlayerLevel(), levels.getXpInLevel(), levels.getNextLevelThreshold()]).toEqual([
    1, 90, 100,
  ]);
  // Together 270: 100 and 150 are paid for two levels, and 20 are left towards the 200 of the
  // next.
  await earn(180);
  expect([levels.getPlayerLevel(), levels.getXpInLevel(), levels.getNextLevelThreshold()]).toEqual([
    3, 20, 200,
  ]);
  expect(levels.hasUnseenLevelUp()).toBe(true);
  // The coins of both levels, 50 and 30, are merged into one grant, and the chest stays as it is.
  expect(player.proto.levelState[PLAYER_LEVEL]?.unseenGrants).toMatchObject([coins(80), chest]);
  expect(player.getWalletBalance(COINS)).toBe(0);

  await run(createAcknowledgeLevelUpCommand(PLAYER_LEVEL));
  expect(levels.hasUnseenLevelUp()).toBe(false);
  // The 80 coins that waited and 7 from the chest.
  expect(player.getWalletBalance(COINS)).toBe(87);
  expect(await refusal(createAcknowledgeLevelUpCommand(PLAYER_LEVEL))).toBe(
    "No unseen level-up for config 10",
  );
});

test("experience goes on where levels end, counts on every ladder, and isn't lost when it is spent", async () => {
  const { levels, earn } = await startLevels();
  // The three levels cost 450, so 50 remain on the highest one, where the next threshold reads 0.
  // Spending 300 afterwards changes neither. The season ladder gets the full 500 as well, short of
  // its 1000.
  await earn(500);
  await earn(-300);
  expect([levels.getPlayerLevel(), levels.getXpInLevel(), levels.getNextLevelThreshold()]).toEqual([
    4, 50, 0,
  ]);
  expect([levels.getPlayerLevel(SEASON_LEVEL), levels.getXpInLevel(SEASON_LEVEL)]).toEqual([1, 500]);
});

test("levels that have become cheaper are reached at the next start", async () => {
  // The stored 170 now exceed the price of 150, so `init` alone raises the index from 1 to 2 and
  // leaves 20.
  const { levels } = await startLevels({
    [PLAYER_LEVEL]: { levelIndex: 1, seenLevelIndex: 1, xpInLevel: 170 },
  });
  expect([levels.getPlayerLevel(), levels.getXpInLevel(), levels.hasUnseenLevelUp()]).toEqual([3, 20, true]);
});
