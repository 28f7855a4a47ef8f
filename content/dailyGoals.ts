import type { AchievementScoreAction } from "../src/schema/generated/game_pb";
import { chest, coins, type Grant, gems, xp } from "./grants";
import { id, type TemplateName } from "./ids";
import { featureOpen, gamesPlayed, journeyRuns, onPhones, type Requirement } from "./requirements";
import { Action, exactly, Fact, on, victory } from "./scoring";
import type { Components, Data, Templates } from "./templates";
import { text } from "./texts";

export const dailyTasksAreOpen = gamesPlayed(36);

const everyDay = {
  // Local midnight.
  altStartTime: { year: 2024, month: 1, day: 1 },
  groupDuration: 24 * 3600,
  allowRepeats: true,
};

/**
 * Goals follow how much somebody plays: by the average number of turns on the last days. A match has some 26, and sinks
 * three or four ships: on a usual day everybody gets there.
 */
const engagement = {
  engagementMod: {
    key: "ach",
    calcMethod: { case: "dailyTurnsAvg" as const, value: { minDays: 3, avgDays: 7 } },
    modValues: [
      // One match a day, two, and three.
      { minThreshold: 1, maxThreshold: 40, value: 1 / 3 },
      { minThreshold: 1, maxThreshold: 67, value: 1 / 2 },
      { minThreshold: 1, maxThreshold: 95, value: 2 / 3 },
      // Also for newcomers, whose days don't count yet.
      { minThreshold: 0, maxThreshold: 135, value: 1 },
      { minThreshold: 135, maxThreshold: 190, value: 1.5 },
      { minThreshold: 190, value: 2 },
    ],
  },
};

interface MemberOptions {
  active?: Requirement[];
  name?: ReturnType<typeof text>;
}

const memberOf =
  (group: TemplateName, rewards: Grant[]) =>
  (
    texts: string,
    scoreAction: Data<AchievementScoreAction>,
    score: number,
    { active, name = text("Achievements", `${texts}_name`) }: MemberOptions = {},
  ): Components => ({
    achievement: {
      achievementGroupEtid: id(group),
      scoreAction,
      requirements: active,
      tiers: [{ goals: [{ score, rewards }] }],
      presentation: {
        name,
        description: text("Achievements", `${texts}_desc`),
      },
      showNotification: true,
    },
  });

/** The card of a goal shows a chest and nothing else. */
const goal = memberOf("e_achievement_group_daily_goals", [chest("e_loot_turns_chest_wood")]);
const task = memberOf("e_achievement_group_daily_tasks", [xp(15), coins(20)]);

export const dailyGoals: Templates = {
  e_engagement_mod_daily_goals: engagement,

  // Up to two achievements make a group of goals, more a list of tasks with a reward for all of them.
  e_achievement_group_daily_goals: { achievementGroup: { ...everyDay, numAchievements: 2 } },
  e_achievement_group_daily_tasks: {
    achievementGroup: {
      ...everyDay,
      requirements: [dailyTasksAreOpen],
      numAchievements: 5,
      groupCompleteRewards: [gems(10)],
      // A finished list stays until its reward is claimed. (Goals have no such reward, so theirs would stay for ever.)
      skipRefreshIfClaimable: true,
    },
  },

  e_achievement_korvane_daily_direct_hit: {
    ...goal("daily_direct_hit", on(Action.CannonFiredImpact), 30),
    ...engagement,
  },
  e_achievement_korvane_daily_sink_ships: {
    ...goal("daily_sink_ships", on(Action.ShipDestroyed), 12),
    ...engagement,
  },
  e_achievement_daily_start_matches: {
    ...goal("daily_01_start_matches", on(Action.StartMatch), 3),
    ...engagement,
  },

  e_achievement_korvane_daily_first_strike: task("daily_first_strike", on(Action.FirstStrike), 1),
  // It gives back what the cheapest power-up costs.
  e_achievement_daily_powerups: memberOf("e_achievement_group_daily_tasks", [xp(15), gems(10)])(
    "daily_powerup_used",
    on(Action.PowerupUsed),
    1,
  ),
  e_achievement_daily_second_try: task("daily_hit_after_near_miss", on(Action.HitAfterNearMiss), 2),
  e_achievement_daily_three_hits: task(
    "daily_three_hits_streak",
    on(Action.ConsecutiveHits, exactly(Fact.ConsecutiveHitCount, 3)),
    1,
  ),
  e_achievement_daily_journey: task("daily_08_duels_journey", on(Action.DuelJourneyMatchWin), 2, {
    active: [featureOpen("e_feature_duel_journey"), journeyRuns],
    name: text("Events", "duel_journey_title"),
  }),
  e_achievement_daily_win: task("03_game_win", on(Action.CompleteMatch, victory), 2),
  e_achievement_daily_silver_chest: task("17_turn_chest_silver", on(Action.OpenScoreChestSilver), 1),
  e_achievement_daily_video: task("13_rv_total", on(Action.WatchRV), 1, { active: [onPhones] }),
};
