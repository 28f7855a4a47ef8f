/*
 * Tests how sunk ships fill the chests of the day and how feats enter the player's statistics.
 * startLadder builds a real chest manager whose day, unlocking and list of chests are read from
 * the object chests, so a test can change them between commands. count returns the chest result of
 * one command, and sink shortens it to four values.
 */
import { expect, test } from "vitest";
import type { Grant } from "../../schema/generated/game_pb";
import { createIncrementKorvaneStatsCommand, type KorvaneStatsDeltas } from "../commands";
import { TurnProgressChestManager } from "../progression/turnProgressChestManager";
import { turnProgressChestResultOf } from "./incrementKorvaneStats";
import { startTestGame } from "./testGame";

const grants = (grantSubjectId: number) => [{ grantSubjectId }] as Grant[];
const ladder = [
  { goal: 3, chestType: "wood", grants: grants(1) },
  { goal: 5, chestType: "silver", grants: grants(2) },
];

function startLadder(tuningList = ladder) {
  const chests = { day: 800, isOpen: true, tuningList };
  const manager = new TurnProgressChestManager();
  manager.isFeatureUnlocked = () => chests.isOpen;
  manager.getCurrentDailyIndex = () => chests.day;
  // A getter, so that a list assigned later takes effect.
  Object.defineProperty(manager, "tuningList", { get: () => chests.tuningList });
  const game = startTestGame({}, { turnProgressChest: manager });
  const send = (deltas: KorvaneStatsDeltas) => game.run(createIncrementKorvaneStatsCommand(deltas));
  const count = async (deltas: KorvaneStatsDeltas) => turnProgressChestResultOf(await send(deltas));
  /** Unlocked or not, kind of chest, progress and goal before. */
  const sink = async (deltas: KorvaneStatsDeltas) => {
    const chest = await count(deltas);
    return chest && [chest.chestUnlocked, chest.chestType, chest.previousProgress, chest.previousThreshold];
  };
  return { ...game, chests, send, count, sink };
}

test("sunk ships fill one chest after the other, until the day's last is open", async () => {
  const { player, chests, count, sink } = startLadder();
  expect(await sink({ size1: 1 })).toEqual([false, "wood", 0, 3]);
  // One ship before and three now make 4, one above the goal of 3.
  expect(await count({ size2: 1, size3: 1, size4: 1 })).toMatchObject({
    chestUnlocked: true,
    chestGrants: [{ grantSubjectId: 1 }],
  });
  expect(player.proto.turnProgressChestState).toMatchObject({ currentRewards: [{ grantSubjectId: 1 }] });
  // One ship more than the wooden chest needed counts for the silver one.
  expect(await sink({ size1: 1 })).toEqual([false, "silver", 4, 3]);
  // The move to the silver chest comes with this command, so the values before it are still the
  // wooden chest's 4 of 3; the surplus of 1 and this ship make 2.
  expect(player.proto.turnProgressChestState).toMatchObject({ currentProgress: 2, currentRewards: [] });
  // The 2 so far and 3 ships make exactly 5, which is enough to unlock.
  expect(await sink({ size1: 1, size2: 1, size3: 1 })).toEqual([true, "silver", 2, 5]);
  // Copied, because a comparison with the live state would also pass if it had changed in place.
  const done = { ...player.proto.turnProgressChestState };
  expect(await sink({ size1: 1 })).toBeUndefined();
  expect(player.proto.turnProgressChestState).toEqual(done);
  chests.day++;
  expect(await sink({ size1: 1 })).toEqual([false, "wood", 0, 3]);
});

test("a player beyond the end of today's chests is done for the day", async () => {
  const { player, chests, sink } = startLadder([...ladder, { goal: 8, chestType: "gold", grants: [] }]);
  await sink({ size1: 1 });
  // Index 2 is the gold chest; the shorter list set next ends at index 1.
  Object.assign(player.proto.turnProgressChestState!, { currentChestIndex: 2, currentThreshold: 8 });
  chests.tuningList = ladder;
  expect(await sink({ size1: 1 })).toBeUndefined();
});

test("each command has its own chest, and feats that sink nothing have none", async () => {
  const { player, send } = startLadder();
  // All three are sent before any result is read, so a result kept per player instead of per
  // command would show up here.
  const results = await Promise.all(
    [{ size1: 1 }, { size1: 1 }, { scanned: 2, firstStrike: 1, lastDeployMethod: "auto" }].map(send),
  );
  const progress = results.map((result) => turnProgressChestResultOf(result)?.previousProgress);
  expect(progress).toEqual([0, 1, undefined]);
  expect(player.playerStats).toMatchObject({
    shipsSunkSize1: 2,
    shipsScanned: 2,
    firstStrikeCount: 1,
    lastDeployMethod: "auto",
  });
});

test("ships count also for players who have no chests yet", async () => {
  const { player, chests, sink } = startLadder();
  chests.isOpen = false;
  expect(await sink({ size4: 1 })).toBeUndefined();
  expect(player.playerStats.shipsSunkSize4).toBe(1);
  // Without the feature no chest state is even created.
  expect(player.proto.turnProgressChestState).toBeUndefined();
});
