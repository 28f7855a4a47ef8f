/*
 * Defines the league's rules as constant data: a ladder of tiers from which TIERS is built once at
 * load, and the configuration that carries them together with the season's length and the points
 * for a win. A tier's place in the ladder, counted from 0, drives its rewards, so reordering
 * LADDER changes payouts as well as promotion.
 */
import type { TemplateName } from "../../content/ids";
import { FIRST_MONDAY, WEEK } from "./weeks";

export const GROUP_SIZE = 20;
export const POINTS_PER_WIN = 10;

export interface Tier {
  Id: string;
  PromotionCount: number;
  StayCount: number;
  DemotionCount: number;
  BonusRewardPercentage: number;
  TintColor: string;
  Rewards: { Tiers: RewardBand[] };
}

interface RewardBand {
  StartThreshold: number;
  EndThreshold: number;
  Rewards: { Grants: { grantSubjectId: TemplateName; grantAmount: number }[] };
}

const TINTS = {
  Beginner: "#7fb069",
  Rookie: "#4a90d9",
  Pro: "#9b59b6",
  Genius: "#e67e22",
  Champion: "#e0b020",
};

/** From lowest to highest, with the players that move up and down at the end of a season. */
const LADDER: [id: string, division: keyof typeof TINTS, up: number, down: number][] = [
  ["Beginner1", "Beginner", 5, 0],
  ["Beginner2", "Beginner", 5, 5],
  ["Beginner3", "Beginner", 5, 5],
  ["Rookie1", "Rookie", 5, 5],
  ["Rookie2", "Rookie", 5, 5],
  ["Rookie3", "Rookie", 5, 5],
  ["Pro1", "Pro", 5, 5],
  ["Pro2", "Pro", 5, 5],
  ["Pro3", "Pro", 5, 5],
  ["Genius1", "Genius", 5, 5],
  ["Genius2", "Genius", 5, 5],
  ["Genius3", "Genius", 5, 5],
  ["Champion", "Champion", 0, 5],
];

/**
 * The three counts add up to GROUP_SIZE: Beginner1 moves 5 up and none down, so 15 stay, and a
 * middle tier keeps 10. Rewards grow with step: at step 2 the first place gets 30 + 20 = 50 gems
 * and 100 + 100 = 200 coins.
 */
export const TIERS: Tier[] = LADDER.map(([id, division, up, down], step) => ({
  Id: id,
  PromotionCount: up,
  StayCount: GROUP_SIZE - up - down,
  DemotionCount: down,
  BonusRewardPercentage: 0,
  TintColor: TINTS[division],
  Rewards: {
    Tiers: [
      rewardBand(0, 0, 30 + 10 * step, 100 + 50 * step),
      rewardBand(1, 4, 10 + 5 * step, 50 + 25 * step),
      rewardBand(5, 9, 5, 25 + 10 * step),
    ],
  },
}));

/**
 * Both ends are included and count positions from 0, so 1 to 4 covers second to fifth place. It
 * has to stay a function declaration, because TIERS calls it from above while the module loads.
 */
function rewardBand(first: number, last: number, gems: number, coins: number): RewardBand {
  return {
    StartThreshold: first,
    EndThreshold: last,
    Rewards: {
      Grants: [
        { grantSubjectId: "e_resource_premium_currency", grantAmount: gems },
        { grantSubjectId: "e_resource_tile_upgrade", grantAmount: coins },
      ],
    },
  };
}

export const LEAGUE_CONFIGURATION = {
  Enabled: true,
  RecurSeconds: WEEK,
  RecurBaseTime: FIRST_MONDAY,
  Tiers: TIERS,
  Actions: [
    { ScoringName: "WinMatch", ScoringAmount: POINTS_PER_WIN, IconName: "", HideInActionList: false },
    { ScoringName: "WinMatchDJ", ScoringAmount: 15, IconName: "", HideInActionList: false },
  ],
};
