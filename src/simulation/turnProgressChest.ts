import { create } from "@bufbuild/protobuf";
import { isProvided, services } from "../core/services";
import { type Grant, TurnProgressChestStateSchema } from "../schema/generated/game_pb";
import type { Player } from "./player";

export interface TurnProgressChestResult {
  chestUnlocked: boolean;
  /** The chest just unlocked, else the one that is being filled. */
  chestType: string;
  /** What the unlocked chest holds. It is still to be given. */
  chestGrants: Grant[];
  /** Where the bar stood before. */
  previousProgress: number;
  previousThreshold: number;
}

/**
 * Fills the day's chests, one after the other. Nothing comes of it when the last one of the day is open, or when
 * the player has no chests yet.
 */
export function handleTurnProgressChest(
  player: Player,
  increment: number,
): TurnProgressChestResult | undefined {
  if (!isProvided("turnProgressChest") || !services.turnProgressChest.isFeatureUnlocked()) return;
  const { turnProgressChest } = services;
  const tiers = turnProgressChest.tuningList;
  if (tiers.length === 0) return;
  const isNewDay = turnProgressChest.isStateExpired(player);
  if (!isNewDay && turnProgressChest.isStateCapped(player)) return;
  player.proto.turnProgressChestState ??= create(TurnProgressChestStateSchema);
  const state = player.proto.turnProgressChestState;
  const enter = (index: number, progress: number) => {
    state.currentChestIndex = index;
    state.currentProgress = progress;
    state.currentThreshold = tiers[index]!.goal;
    state.currentRewards = [];
    state.currentDayIndex = turnProgressChest.getCurrentDailyIndex();
  };

  if (isNewDay) enter(0, 0);
  const { currentProgress: previousProgress, currentThreshold: previousThreshold } = state;
  if (state.currentRewards.length > 0)
    enter(state.currentChestIndex + 1, previousProgress - previousThreshold);
  const tier = tiers[state.currentChestIndex]!;
  state.currentProgress += increment;
  const chestUnlocked = state.currentProgress >= state.currentThreshold;
  if (chestUnlocked) state.currentRewards = [...tier.grants];
  return {
    chestUnlocked,
    chestType: tier.chestType,
    chestGrants: chestUnlocked ? tier.grants : [],
    previousProgress,
    previousThreshold,
  };
}
