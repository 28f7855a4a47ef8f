import type { TurnProgressChestState, TurnProgressChestTuning } from "../../schema/generated/game_pb";

/** How the daily chest stands, as the bar and the help dialog show it. */
interface TurnChestView {
  chestType: string;
  progress: number;
  threshold: number;
}

/** Leave out a state of an earlier day; a day is capped when its last chest is open. */
export function viewTurnChest(
  tiers: readonly TurnProgressChestTuning[],
  state: TurnProgressChestState | undefined,
  isCapped: boolean,
): TurnChestView {
  if (!state) return atTier(tiers[0], 0);
  const last = tiers.at(-1);
  if (isCapped) return atTier(last, last?.goal ?? 1);

  const { currentChestIndex, currentProgress, currentThreshold } = state;
  const next = tiers[currentChestIndex + 1];
  if (currentProgress >= currentThreshold && next) return atTier(next, 0);
  return { ...atTier(tiers[currentChestIndex], currentProgress), threshold: currentThreshold };
}

function atTier(tier: TurnProgressChestTuning | undefined, progress: number): TurnChestView {
  return { chestType: tier?.chestType ?? "wood", progress, threshold: tier?.goal ?? 1 };
}
