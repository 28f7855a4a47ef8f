/*
 * Checks which chest, progress and goal the daily chest shows as the player moves through two
 * tiers.
 */
import { create } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { TurnProgressChestStateSchema, TurnProgressChestTuningSchema } from "../../schema/generated/game_pb";
import { viewTurnChest } from "./turnChest";

const tiers = [
  create(TurnProgressChestTuningSchema, { chestType: "wood", goal: 3 }),
  create(TurnProgressChestTuningSchema, { chestType: "silver", goal: 5 }),
];
const state = (currentChestIndex: number, currentProgress: number, currentThreshold: number) =>
  create(TurnProgressChestStateSchema, { currentChestIndex, currentProgress, currentThreshold });

// A full chest gives way to the next one at 0, so the surplus of 4 over 3 is not carried on. Once
// capped, the last chest shows its goal as progress, 5 of 5, though 6 is stored.
it.each([
  ["a new day", undefined, false, ["wood", 0, 3]],
  ["the first chest in progress", state(0, 2, 3), false, ["wood", 2, 3]],
  ["the first chest open", state(0, 4, 3), false, ["silver", 0, 5]],
  ["every chest open", state(1, 6, 5), true, ["silver", 5, 5]],
] as const)("on %s", (_, current, isCapped, [chestType, progress, threshold]) => {
  expect(viewTurnChest(tiers, current, isCapped)).toEqual({ chestType, progress, threshold });
});
