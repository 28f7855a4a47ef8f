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
  { proto }: Player,
  increment: number,
): TurnProgressChestResult | undefined {
  if (!isProvided("turnProgressChest") || !services.turnProgressChest.isFeatureUnlocked()) return;
  const tiers = services.turnProgressChest.tuningList;
  if (tiers.length === 0) return;
  const today = services.turnProgressChest.getCurrentDailyIndex();
  const isNewDay = proto.turnProgressChestState?.currentDayIndex !== today;
  proto.turnProgressChestState ??= create(TurnProgressChestStateSchema);
  const state = proto.turnProgressChestState;
  const enter = (index: number, progress: number) => {
    state.currentChestIndex = index;
    state.currentProgress = progress;
    state.currentThreshold = tiers[index]!.goal;
    state.currentRewards = [];
    state.currentDayIndex = today;
  };

  if (isNewDay) enter(0, 0);
  const { currentProgress: previousProgress, currentThreshold: previousThreshold } = state;
  if (previousThreshold > 0 && previousProgress >= previousThreshold) {
    const next = state.currentChestIndex + 1;
    if (next >= tiers.length) return;
    enter(next, previousProgress - previousThreshold);
  }
  const tier = tiers[state.currentChestIndex];
  if (!tier) return;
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
