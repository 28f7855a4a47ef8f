/*
 * Builds the templates of all achievements as one table, keyed by template name. An entry hands
 * `achievement` the key of its texts, the action that scores and a rising list of goals; out come
 * tiers with rewards, requirements and presentation. Options delay an entry, restrict it or swap
 * its last reward. All this runs once, when the module loads, and a shared counter numbers the
 * entries from top to bottom, so their order in the table matters.
 */
import type { AchievementScoreAction } from "../src/schema/generated/game_pb";
import { chest, coins, gems, xp } from "./grants";
import type { TemplateName } from "./ids";
import {
  anyOf,
  featureOpen,
  gamesPlayed,
  hasSeenVideo,
  never,
  notVariant,
  onPhones,
  type Requirement,
  variant,
} from "./requirements";
import { Action, atLeast, atMost, exactly, Fact, highest, on, victory } from "./scoring";
import type { Components, Data, Templates } from "./templates";
import { text } from "./texts";

/** What each tier of an achievement pays. */
const tierRewards = [
  [xp(40), coins(30)],
  [xp(40), gems(5)],
  [chest("e_loot_turns_chest_silver")],
  [chest("e_loot_turns_chest_gold")],
];

/**
 * Without options an achievement has no requirements, pays the usual rewards and finds its
 * description under the name's key with the ending "_desc".
 */
interface Options {
  /** Opens after so many matches: each that is open tells of its progress. */
  after?: number;
  /**
   * Added behind the requirement that `after` makes, not in place of it. Where `after` is missing
   * or 0, these are the only requirements.
   */
  active?: Requirement[];
  /** Pays the last tier instead of the usual reward. */
  trophy?: TemplateName;
  /** The key of the description, where it isn't the name's with another ending. */
  description?: string;
}

/**
 * Goes up by one with each call of `achievement`: matches won gets 0, matches completed 1, the win
 * streak 2. An entry put in between moves all later ones back by one.
 */
let displayOrder = 0;

/** Goals are totals: a claimed tier doesn't start the score again. */
const achievement = (
  texts: string,
  scoreAction: Data<AchievementScoreAction>,
  goals: number[],
  { after, active = [], trophy, description = `${texts}_desc` }: Options = {},
): Components => ({
  achievement: {
    scoreAction,
    requirements: after ? [gamesPlayed(after), ...active] : active,
    tiers: goals.map((score, tier) => {
      // The usual reward goes by the tier's place, not by its goal, and there are four of them, so
      // a longer list of goals would need more rewards. A trophy takes the last place however many
      // tiers there are. With the goals 3, 5 and 7 of the win streak, the first two tiers pay 40
      // XP with 30 coins and 40 XP with 5 gems, and the third pays the trophy chest instead of the
      // silver one.
      const isLast = tier === goals.length - 1;
      return { goals: [{ score, rewards: trophy && isLast ? [chest(trophy)] : tierRewards[tier] }] };
    }),
    presentation: {
      name: text("Achievements", `${texts}_name`),
      description: text("Achievements", description),
      displayOrder: displayOrder++,
    },
    showNotification: true,
  },
});

/**
 * Ships are told apart by size alone. The table uses 1 for the speedboat, 2 for the cruiser, 3 for
 * the submarine and 4 for the korvane.
 */
const sinking = (ship: number) => on(Action.ShipDestroyed, exactly(Fact.ShipSize, ship));

/**
 * Sets two conditions on the same sinking, the ship's size and the highest turn number: 1 and 5
 * for the early speedboat, 1 and 3 for its counterpart with two shots.
 */
const sinkingEarly = (ship: number, turns: number) =>
  on(Action.ShipDestroyed, exactly(Fact.ShipSize, ship), atMost(Fact.MatchTurnNumber, turns));

/**
 * This and `twoShotsATurn` take opposite sides of the same variant, so the two entries of a pair
 * are meant for different players. Both must be given the same `after`, or one group would wait
 * longer than the other. A pair shares its name and goals; only the limit of turns and the
 * description differ.
 */
const oneShotATurn = (after: number) => ({ after, active: [notVariant("shots_per_turn", 1)] });
/** The same feat within fewer turns. */
const twoShotsATurn = (after: number, texts: string) => ({
  after,
  active: [variant("shots_per_turn", 1)],
  description: `${texts}_desc_v1`,
});

/**
 * The first argument is a key of the texts and often differs from the template's name:
 * `e_achievement_early_cruiser` takes its texts from "daily_cruiser_under_5". Renaming one doesn't
 * rename the other. Goals rise within an entry and count from the beginning, so after the tier for
 * 20 won matches the one for 60 needs 40 more.
 */
export const achievements: Templates = {
  e_achievement_matches_won: achievement("03_game_win", on(Action.CompleteMatch, victory), [1, 20, 60, 200], {
    trophy: "e_loot_trophy_chest_gold_rainbow",
  }),
  e_achievement_matches_completed: achievement(
    "02_game_complete",
    on(Action.CompleteMatch),
    [12, 50, 150, 500],
    { after: 3 },
  ),
  e_achievement_win_streak: achievement(
    "08_game_win_streak",
    on(Action.CompleteMatch, highest(Fact.MyWinStreak)),
    [3, 5, 7],
    { after: 7, trophy: "e_loot_trophy_chest_gold_gem" },
  ),

  e_achievement_korvane_direct_hit: achievement(
    "direct_hit",
    on(Action.CannonFiredImpact),
    [60, 200, 500, 2500],
    { after: 3 },
  ),
  e_achievement_korvane_first_strike: achievement("first_strike", on(Action.FirstStrike), [1, 12, 50], {
    after: 5,
  }),
  e_achievement_korvane_sink_the_fleet: achievement(
    "sink_the_fleet",
    on(Action.ShipDestroyed),
    [12, 60, 200, 1000],
  ),
  // Most matches bring one of each: they are to reach their goals at different times.
  e_achievement_speedboat_sunk: achievement("speedboat_sunk", sinking(1), [20, 60, 150, 400], { after: 4 }),
  e_achievement_cruiser_sunk: achievement("cruiser_sunk", sinking(2), [20, 60, 150, 400], { after: 5 }),
  e_achievement_submarine_sunk: achievement("submarine_sunk", sinking(3), [20, 60, 150, 400], { after: 6 }),
  e_achievement_korvane_sunk: achievement("korvane_sunk", sinking(4), [20, 60, 150, 400], {
    after: 7,
    trophy: "e_loot_trophy_chest_gold_bear",
  }),

  e_achievement_early_speedboat: achievement(
    "early_speedboat_sink",
    sinkingEarly(1, 5),
    [1, 5, 25],
    oneShotATurn(6),
  ),
  e_achievement_early_speedboat_two_shots: achievement(
    "early_speedboat_sink",
    sinkingEarly(1, 3),
    [1, 5, 25],
    twoShotsATurn(6, "early_speedboat_sink"),
  ),
  e_achievement_early_cruiser: achievement(
    "daily_cruiser_under_5",
    sinkingEarly(2, 5),
    [1, 3, 10],
    oneShotATurn(9),
  ),
  e_achievement_early_cruiser_two_shots: achievement(
    "daily_cruiser_under_5",
    sinkingEarly(2, 3),
    [1, 3, 10],
    twoShotsATurn(9, "daily_cruiser_under_5"),
  ),
  e_achievement_early_korvane: achievement(
    "daily_korvane_under_10",
    sinkingEarly(4, 10),
    [1, 3, 10],
    oneShotATurn(19),
  ),
  e_achievement_early_korvane_two_shots: achievement(
    "daily_korvane_under_10",
    sinkingEarly(4, 7),
    [1, 3, 10],
    twoShotsATurn(19, "daily_korvane_under_10"),
  ),
  e_achievement_three_hits: achievement(
    "daily_three_hits_streak",
    on(Action.ConsecutiveHits, exactly(Fact.ConsecutiveHitCount, 3)),
    [2, 15, 75],
    { after: 5 },
  ),
  e_achievement_eagle_eye: achievement(
    "scan_multi_reveal",
    on(Action.ScanResolved, atLeast(Fact.ScanRevealCount, 2)),
    [1, 12, 50],
    { after: 3 },
  ),

  e_achievement_korvane_pyrrhic_victor: achievement(
    "pyrrhic_victor",
    on(Action.PyrrhicVictory),
    [1, 12, 50],
    { after: 13 },
  ),
  e_achievement_two_ships_unharmed: achievement(
    "daily_win_2_unharmed",
    on(Action.CompleteMatch, victory, atLeast(Fact.OwnShipsUnharmed, 2)),
    [1, 3, 10],
    { after: 30 },
  ),
  e_achievement_fleet_safe: achievement(
    "flawless_fleet",
    on(Action.CompleteMatch, victory, exactly(Fact.OwnShipsSunk, 0)),
    [1, 3, 10],
    { after: 33, trophy: "e_loot_trophy_chest_gold_flower" },
  ),
  // The dice let nobody hit with each shot.
  e_achievement_korvane_flawless_victor: achievement("flawless_victor", on(Action.PerfectMatch), [1], {
    active: [never],
  }),
  e_achievement_boss_defeated: achievement("daily_dj_boss", on(Action.DuelJourneyBossDefeated), [1, 5, 20], {
    active: [featureOpen("e_feature_duel_journey")],
  }),

  e_achievement_wood_chests: achievement("16_turn_chest_wood", on(Action.OpenScoreChestWood), [2, 15, 75], {
    after: 3,
  }),
  e_achievement_silver_chests: achievement(
    "17_turn_chest_silver",
    on(Action.OpenScoreChestSilver),
    [1, 12, 50],
    { after: 3 },
  ),
  e_achievement_gold_chests: achievement("18_turn_chest_gold", on(Action.OpenScoreChestGold), [1, 12, 50], {
    after: 3,
  }),
  e_achievement_dice_unlocked: achievement("14_buy_tile", on(Action.BuyTile), [1, 5, 15, 40]),
  e_achievement_dice_upgraded: achievement("15_upgrade_tile", on(Action.UpgradeTile), [1, 12, 40, 120]),
  e_achievement_days_played: achievement("12_login_total", on(Action.OpenAppNewDay), [2, 7, 30], {
    after: 2,
    trophy: "e_loot_trophy_chest_gold_wool",
  }),
  e_achievement_videos_watched: achievement("13_rv_total", on(Action.WatchRV), [1, 10, 50], {
    after: 3,
    // Whoever has begun on a phone can claim their rewards everywhere.
    active: [anyOf(onPhones, hasSeenVideo)],
  }),
};
