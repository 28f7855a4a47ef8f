/*
 * Holds the game-wide settings: the match tuning and script series of the tutorial, the prices for
 * keeping a streak, and two gem rewards.
 */
import { gems } from "./grants";
import { id } from "./ids";
import type { Templates } from "./templates";

/** Gems to keep a broken streak, and the badge that shows it. Bands must not overlap. */
const streak = (minStreak: number, maxStreak: number, coinCost: number, streakStateSwitch: string) => ({
  minStreak,
  maxStreak,
  coinCost,
  streakStateSwitch,
});

/**
 * The bands join without a gap, 1-2, 3-4, 5-6 and 7-9; the last starts at 10 and has 0 as
 * `maxStreak`, so that field isn't a plain upper limit there.
 */
export const tuning: Templates = {
  e_global_tuning: {
    globalTuning: {
      ftueTuning: [{ matchTuningEtid: id("e_match_tuning_ftue_01"), uxScriptSeriesId: "intro" }],
      keepStreakTuning: {
        maxCoinsForRv: 20,
        costs: [
          streak(1, 2, 10, "wood"),
          streak(3, 4, 15, "bronze"),
          streak(5, 6, 20, "silver"),
          streak(7, 9, 30, "gold"),
          streak(10, 0, 50, "platinum"),
        ],
      },
      freecashSignUpDialogReward: gems(200),
      freecashSignUpShopReward: gems(200),
    },
  },
};
