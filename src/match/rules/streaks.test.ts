/*
 * Covers the price and badge for keeping the player's streak, and the streaks that bots are given.
 */
import { create } from "@bufbuild/protobuf";
import { describe, expect, it } from "vitest";
import { KeepStreakTuningSchema } from "../../schema/generated/game_pb";
import { getBotWinStreak, seedBotStreak, updateBotStreakAfterMatch } from "./opponents";
import { getKeepStreakCost, getStreakTier, isRvOptionAvailable, shouldShowKeepStreak } from "./streakOffer";

describe("keeping a streak", () => {
  // The second row sets no maxStreak, which protobuf reads as 0 and the rules as no upper end.
  // Streaks of 5 to 9 therefore match both rows.
  const overlapping = create(KeepStreakTuningSchema, {
    maxCoinsForRv: 20,
    costs: [
      { minStreak: 1, maxStreak: 9, coinCost: 10, streakStateSwitch: "wood" },
      { minStreak: 5, coinCost: 40, streakStateSwitch: "gold" },
    ],
  });

  // At 6 both rows match: the last names the tier, gold, and the first sets the price, 10. At 0 no
  // row matches, so the default price of 15 applies.
  it.each([
    [0, "empty", 0, 15],
    [4, "wood", 1, 10],
    [6, "gold", 4, 10],
    [10, "gold", 4, 40],
  ])("of %i shows %s and costs its price", (streak, state, index, gemCost) => {
    const image = `/assets/win-streak/Streak_${index}.png`;
    expect(getKeepStreakCost(streak, overlapping)).toEqual({ state, image, gemCost });
  });

  it("has a price, but no video, without tuning", () => {
    expect(getStreakTier(7, undefined).state).toBe("wood");
    expect(getKeepStreakCost(7, undefined).gemCost).toBe(15);
    // The limit itself, 20, still allows the video.
    const offers = [isRvOptionAvailable(20, overlapping), isRvOptionAvailable(21, overlapping)];
    expect([...offers, isRvOptionAvailable(1, undefined)]).toEqual([true, false, false]);
  });

  it("is offered for two victories or more", () => {
    expect([shouldShowKeepStreak(2, 0), shouldShowKeepStreak(1, 0), shouldShowKeepStreak(5, 6)]).toEqual([
      true,
      false,
      false,
    ]);
  });
});

describe("a bot's streak", () => {
  it("begins at a number of its own", () => {
    const ids = [0, 1, 2, 3, -5, 90001, 90006, 99999, 123456789];
    expect(ids.map(seedBotStreak)).toEqual([0, 7, 1, 8, 5, 4, 0, 4, 1]);
  });

  it("grows with each victory and ends with a defeat", () => {
    // Bot 90001 is seeded with 4, so one victory gives 5. This holds as long as no earlier test
    // records a match for the same bot.
    updateBotStreakAfterMatch(90001, true);
    expect(getBotWinStreak(90001)).toBe(5);
    // After a defeat the streak must read 0 and not fall back to the seed.
    updateBotStreakAfterMatch(90001, false);
    expect(getBotWinStreak(90001)).toBe(0);
  });
});
