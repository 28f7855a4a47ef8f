import { count, leaguePoints, xp } from "./grants";
import type { TemplateName } from "./ids";
import { counter, counterBelow, fewerGamesThan, gamesPlayed, opens, type Requirement } from "./requirements";
import type { Templates } from "./templates";
import { text } from "./texts";

/**
 * The match shows one of repair and bomb, and repair if both are open. So they take turns: after a victory the player
 * sails with a bomb, after a defeat with a repair kit.
 */
const bombAboard = "bomb_aboard";

const results = (action: "WinMatch" | "WinMatchDJ") => ({
  winRewards: [
    xp(25),
    leaguePoints(action),
    { ...count(bombAboard, 1), requirements: [counterBelow(bombAboard, 1)] },
  ],
  loseRewards: [xp(10), { ...count(bombAboard, -1), requirements: [counter(bombAboard, 1)] }],
});

const powerup = (costAmount: number, maxUsesPerMatch: number, ...unlock: Requirement[]) => ({
  feature: opens(...unlock),
  powerup: { costEtid: "e_resource_premium_currency" satisfies TemplateName, costAmount, maxUsesPerMatch },
});

/** The most hits in a row, and the most shots without one. */
interface Runs {
  hits: number;
  misses: number;
}

const bot = (most: Runs, name?: "easy" | "medium" | "hard" | "very_hard") => ({
  maxConsecutiveImpacts: most.hits,
  maxConsecutiveMisses: most.misses,
  nearMissChanceWhenMissing: 30,
  name: name && text("Events", `bot_difficulty_${name}`),
});

type Turns = [from: number, to: number];

/**
 * After how many of its turns a bot means to win, or sooner where a turn has more shots: in the first three matches, in
 * the next seven, and from then on in three matches of four and in the fourth. A practised player wins about 85, 67, 57
 * and 25 of 100 of them.
 */
const botPlan = (first: Turns, next: Turns, usual: Turns, hard: Turns) => ({
  botTuningTurns: {
    matches: [
      { matchMin: 1, matchMax: 3, turnsMin: first[0], turnsMax: first[1] },
      { matchMin: 4, matchMax: 10, turnsMin: next[0], turnsMax: next[1] },
    ],
    loopStartMatch: 11,
    loopBaseDuration: 3,
    loopBaseTurnsMin: usual[0],
    loopBaseTurnsMax: usual[1],
    loopHardDuration: 1,
    loopHardTurnsMin: hard[0],
    loopHardTurnsMax: hard[1],
  },
});

export const matches: Templates = {
  e_match_tuning_main: {
    matchTuning: {
      // Three dice reach six rows and columns, and saved fleets have these four ships: both are fixed.
      boardSize: 6,
      ships: [{ size: 1 }, { size: 2 }, { size: 3 }, { size: 4 }],
      freeRerollsPerTurn: 1,
    },
  },
  e_match_tuning_classic: { matchTuning: results("WinMatch") },
  e_match_tuning_duel_journey: { matchTuning: results("WinMatchDJ") },

  // The first use ever of each is free.
  e_feature_powerup_scan: powerup(10, 3, gamesPlayed(2)),
  e_feature_powerup_repair: powerup(25, 1, gamesPlayed(3), counterBelow(bombAboard, 1)),
  e_feature_powerup_bomb: powerup(25, 1, gamesPlayed(3), counter(bombAboard, 1)),

  e_bot_difficulty_default: {
    botDifficulty: {
      ...bot({ hits: 3, misses: 5 }),
      tuning: [
        // Against 100 the bot never takes the shot that would win: newcomers win their first matches.
        { requirements: [fewerGamesThan(3)], playerWinRate: 100 },
        // Whoever has won more than this share gets the bot's best, which few can beat. Nobody ever has.
        { playerWinRate: 101 },
      ],
    },
  },
  e_bot_difficulty_dj_easy: { botDifficulty: bot({ hits: 2, misses: 12 }, "easy") },
  e_bot_difficulty_dj_medium: { botDifficulty: bot({ hits: 2, misses: 5 }, "medium") },
  e_bot_difficulty_dj_hard: { botDifficulty: bot({ hits: 2, misses: 4 }, "hard") },
  e_bot_difficulty_dj_very_hard: { botDifficulty: bot({ hits: 2, misses: 3 }, "very_hard") },

  // For the experiment with bots that keep to a plan.
  e_bot_tuning_turns_variant1: botPlan([34, 40], [30, 35], [28, 34], [23, 27]),
  e_bot_tuning_turns_variant1_shots2: botPlan([30, 36], [24, 27], [22, 26], [17, 20]),
  e_bot_tuning_turns_variant1_shots_chain: botPlan([32, 37], [26, 30], [24, 28], [18, 21]),
};
