/** The player's win streak: its badge, and what keeping a broken one costs. */

import type { KeepStreakCost, KeepStreakTuning } from "../../schema/generated/game_pb";

/** In premium currency, where the tuning names no price. */
const DEFAULT_GEM_COST = 15;

const stateToImageIndex: Record<string, number> = {
  empty: 0,
  wood: 1,
  bronze: 2,
  silver: 3,
  gold: 4,
  platinum: 5,
};

interface StreakTier {
  state: string;
  image: string;
}

const getStreakImagePath = (index: number) => `/assets/win-streak/Streak_${index}.png`;

function rowsFor(streak: number, tuning: KeepStreakTuning | undefined): KeepStreakCost[] {
  const rows = tuning?.costs ?? [];
  return rows.filter((row) => row.minStreak <= streak && (row.maxStreak === 0 || streak <= row.maxStreak));
}

/** Where rows overlap, the last one names the tier. */
export function getStreakTier(streak: number, tuning: KeepStreakTuning | undefined): StreakTier {
  const state = streak <= 0 ? "empty" : (rowsFor(streak, tuning).at(-1)?.streakStateSwitch ?? "wood");
  return { state, image: getStreakImagePath(stateToImageIndex[state] ?? 0) };
}

/** Where rows overlap, the first one sets the price. */
export function getKeepStreakCost(streak: number, tuning: KeepStreakTuning | undefined) {
  const gemCost = rowsFor(streak, tuning)[0]?.coinCost ?? DEFAULT_GEM_COST;
  return { ...getStreakTier(streak, tuning), gemCost };
}

export function shouldShowKeepStreak(preMatchStreak: number, postMatchStreak: number): boolean {
  return preMatchStreak > 1 && postMatchStreak === 0;
}

/** Whether a video may pay instead. */
export function isRvOptionAvailable(gemCost: number, tuning: KeepStreakTuning | undefined): boolean {
  return tuning !== undefined && gemCost <= tuning.maxCoinsForRv;
}
