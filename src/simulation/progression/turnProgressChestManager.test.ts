/*
 * Checks the life of the daily chests, and which list of them a player gets. `startChests` sets up
 * two lists: the plain one, whose feature needs the flag "open", and another that asks for the
 * flag "two_shots". The tests change progress, flags and time through the game and read the
 * manager again after each step.
 */
import { expect, test } from "vitest";
import { DAY_MS } from "../../core/timeUnits";
import { GrantType, RequirementCheckType, RequirementType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { createIncrementKorvaneStatsCommand, createSetFlagCommand } from "../commands";
import { startTestGame } from "../handlers/testGame";
import { TurnProgressChestManager } from "./turnProgressChestManager";

const { FeatureTurnProgressChest: PLAIN, FeatureTurnProgressChestShots2: SHOTS } = KnownETs;

/**
 * The flag has to equal 1, so setting it to 0 takes the condition away again.
 */
const flag = (checkSubject: string) => ({
  requirementType: RequirementType.FlagRequirement,
  checkSubject,
  checkAmount: 1,
  checkType: RequirementCheckType.EqualTo,
});
/**
 * The goals differ from tier to tier, so they are enough to tell in a test which list is in use.
 */
const tier = (goal: number) => ({ goal, grants: [{ grantType: GrantType.LootTableGrant }] });

function startChests() {
  const chests = new TurnProgressChestManager();
  const game = startTestGame(
    {
      templates: {
        [PLAIN]: {
          turnProgressChest: { tuning: [tier(1), tier(2)] },
          feature: { requirements: { unlock: [flag("open")] } },
        },
        [SHOTS]: { turnProgressChest: { tuning: [tier(9)], tuningRequirements: [flag("two_shots")] } },
      },
      player: { flags: { open: 1 } },
    },
    { turnProgressChest: chests },
  );
  return {
    ...game,
    chests,
    sink: () => game.run(createIncrementKorvaneStatsCommand({ size1: 1, size2: 1 })),
  };
}

test("the day's chests fill until the last is open, and begin anew at the player's midnight", async () => {
  const { player, chests, sink, pass } = startChests();
  // Before the first progress the state already counts as expired, but not as capped.
  expect([chests.isStateExpired(player), chests.isStateCapped(player)]).toEqual([true, false]);
  await sink();
  expect([chests.isStateExpired(player), chests.isStateCapped(player)]).toEqual([false, false]);
  await sink();
  expect(chests.isStateCapped(player)).toBe(true);

  const midnight = chests.getNextResetTime(player);
  // Months count from 0, so this is April 16 at local midnight; a remainder of 0 puts the reset at
  // a whole number of days from it. `toBe` tells 0 from -0, so the difference must not be
  // negative.
  expect((midnight.getTime() - new Date(2023, 3, 16).getTime()) % DAY_MS).toBe(0);
  // The border belongs to the new day: a millisecond earlier the state still holds.
  expect(chests.isStateExpired(player, new Date(midnight.getTime() - 1))).toBe(false);
  expect(chests.isStateExpired(player, midnight)).toBe(true);
  pass(DAY_MS);
  await sink();
  // The state begins at the first chest again, and the 2 come from this one call alone, 1 and 1.
  expect(player.proto.turnProgressChestState).toMatchObject({ currentChestIndex: 0, currentProgress: 2 });
});

test("the chests meant for a player change with them, and are closed as long as the feature is", async () => {
  const { chests, run } = startChests();
  // A function, because both values have to be read anew after each command.
  const seen = () => [chests.isFeatureUnlocked(), chests.tuningList.map(({ goal }) => goal)];
  expect(seen()).toEqual([true, [1, 2]]);
  await run(createSetFlagCommand("open", 0));
  // Without "open" the feature closes, but the plain list stays the chosen one.
  expect(seen()).toEqual([false, [1, 2]]);
  await run(createSetFlagCommand("two_shots"));
  // The other list names no requirements for a feature, so it is open although "open" is still 0.
  expect(seen()).toEqual([true, [9]]);
});
