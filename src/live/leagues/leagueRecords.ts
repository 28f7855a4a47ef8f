/*
 * Turns the service's league records into typed values and tells which zone a position falls in.
 * Fields are read first and checked after: rules with an unreadable tier or action are refused
 * whole, while a season's result is kept even when its final standings can't be read. A refused
 * record comes back as null, so callers must check for that. Positions count from 0, in reward
 * bands as in zones.
 */
import {
  isJson,
  type Json,
  recordReader,
  rejected,
  safeBool,
  safeDict,
  safeDictList,
  safeList,
  safeNumber,
  safeString,
} from "../../core/records";
import { type Leaderboard, parseLeaderboard } from "../social/leaderboard";

/** From lowest to highest. */
export const LEAGUE_TIER_ORDER = [
  "Beginner1",
  "Beginner2",
  "Beginner3",
  "Rookie1",
  "Rookie2",
  "Rookie3",
  "Pro1",
  "Pro2",
  "Pro3",
  "Genius1",
  "Genius2",
  "Genius3",
  "Champion",
];

// Ways to earn points

const readScoringAction = recordReader({
  scoringName: [safeString, "ScoringName"],
  scoringAmount: [safeNumber, "ScoringAmount"],
  iconName: [safeString, "IconName"],
  hideInActionList: [safeBool, "HideInActionList"],
});

export type LeagueScoringAction = ReturnType<typeof readScoringAction>;

function parseLeagueScoringAction(record: Json): LeagueScoringAction | null {
  const action = readScoringAction(record);
  if (!action.scoringName) return rejected("LeagueScoringAction", "missing ScoringName");
  if (action.scoringAmount <= 0) return rejected("LeagueScoringAction", "invalid ScoringAmount");
  return action;
}

// Tiers

/** The subject is a template's name. */
export interface SeasonGrant {
  grantSubjectId: string;
  grantAmount: number;
}

/** What the final positions from `start` to `end` get, both counted from 0. */
export interface RewardBand {
  start: number;
  end: number;
  grants: SeasonGrant[];
}

/**
 * Takes only real numbers: the text "5" gives the fallback, while the `RecurSeconds` of the rules
 * may also come as text.
 */
const strictNumber = (value: unknown, fallback: number) => (typeof value === "number" ? value : fallback);

function rewardBands(record: Json, key: string): RewardBand[] {
  const structure = safeDict(record, key);
  // A missing end becomes -1, and as positions start at 0, the band then matches none. A band from
  // 0 to 4 pays the first five.
  return safeDictList(structure ?? {}, "Tiers").map((band) => ({
    start: strictNumber(band.StartThreshold, -1),
    end: strictNumber(band.EndThreshold, -1),
    grants: (safeList(safeDict(band, "Rewards") ?? {}, "Grants") ?? []).map((entry) => {
      const { grantSubjectId, grantAmount } = isJson(entry) ? entry : {};
      return { grantSubjectId: String(grantSubjectId ?? ""), grantAmount: strictNumber(grantAmount, 0) };
    }),
  }));
}

const readTier = recordReader({
  id: [safeString, "Id"],
  // Places in a group.
  stayCount: [safeNumber, "StayCount"],
  promotionCount: [safeNumber, "PromotionCount"],
  demotionCount: [safeNumber, "DemotionCount"],
  bonusRewardPercentage: [safeNumber, "BonusRewardPercentage"],
  tintColor: [safeString, "TintColor"],
  rewardStructure: [rewardBands, "Rewards"],
});

export interface LeagueTier extends ReturnType<typeof readTier> {
  totalSize: number;
}

function parseLeagueTier(record: Json): LeagueTier | null {
  const tier = readTier(record);
  // Counts that the record leaves out are 0: a tier with only a `StayCount` of 5 has the size 5,
  // and one without any counts is refused below.
  const totalSize = tier.stayCount + tier.promotionCount + tier.demotionCount;
  if (!tier.id) return rejected("LeagueTier", "missing Id");
  if (totalSize <= 0) return rejected("LeagueTier", "zero total size");
  return { ...tier, totalSize };
}

export type LeagueZone = "promote" | "stay" | "demote";

/** Where a position, counted from 0, leads at the end of the season. */
export function getLeagueZone(rank: number, tier: LeagueTier | null): LeagueZone {
  // Promotion is asked first and so wins where zones overlap. With 3 up, 5 staying and 2 down the
  // size is 10: ranks 0 to 2 promote, 3 to 7 stay, and from 10 - 2 = 8 on they demote.
  if (!tier) return "stay";
  if (rank < tier.promotionCount) return "promote";
  return rank >= tier.totalSize - tier.demotionCount ? "demote" : "stay";
}

// The rules

export interface LeagueConfiguration {
  enabled: boolean;
  /** How long a season takes. */
  recurSeconds: number;
  /** When the first one began, in seconds since 1970. */
  recurBaseTime: number;
  tiers: LeagueTier[];
  scoringActions: LeagueScoringAction[];
}

/** One tier or action that can't be read spoils them all. */
export function parseLeagueConfiguration(record: Json): LeagueConfiguration | null {
  const refuse = (reason: string) => rejected("LeagueConfiguration", reason);
  const recurSeconds = safeNumber(record, "RecurSeconds");
  const recurBaseTime = safeNumber(record, "RecurBaseTime");
  // The manager divides by this length to find the current season, so 0 must not pass.
  if (recurSeconds <= 0) return refuse("invalid RecurSeconds");
  if (recurBaseTime <= 0) return refuse("invalid RecurBaseTime");
  // Emptiness has to be caught here: `parseAll` makes an empty array of an empty list, which isn't
  // null and would pass the check after it.
  if (!safeList(record, "Tiers")?.length) return refuse("no tiers");
  const tiers = parseAll(safeDictList(record, "Tiers"), parseLeagueTier);
  if (!tiers) return refuse("failed to parse a tier");
  if (!safeList(record, "Actions")?.length) return refuse("no scoring actions");
  const scoringActions = parseAll(safeDictList(record, "Actions"), parseLeagueScoringAction);
  if (!scoringActions) return refuse("failed to parse a scoring action");
  return { enabled: safeBool(record, "Enabled"), recurSeconds, recurBaseTime, tiers, scoringActions };
}

/**
 * The first record that can't be parsed ends the loop, and what was parsed before it is dropped.
 */
function parseAll<T>(records: Json[], parse: (record: Json) => T | null): T[] | null {
  const parsed: T[] = [];
  for (const record of records) {
    const value = parse(record);
    if (!value) return null;
    parsed.push(value);
  }
  return parsed;
}

// Standings and results

export type LeagueLeaderboard = Leaderboard;

export function parseLeagueLeaderboard(record: Json, myPlayerId: number): LeagueLeaderboard | null {
  const scores = safeList(record, "Scores");
  // The fallback of -1 tells a missing id from an id of 0, which is accepted.
  if (safeNumber(record, "EventId", -1) < 0) return rejected("LeagueLeaderboard", "missing EventId");
  if (!scores) return rejected("LeagueLeaderboard", "missing Scores");
  return parseLeaderboard(record, scores, myPlayerId);
}

const readReward = recordReader({
  claimed: [safeBool, "Claimed"],
  season: [safeNumber, "Season"],
  /** Counted from 0. */
  position: [safeNumber, "Position"],
  completedLeague: [safeString, "CompletedLeague"],
  newLeague: [safeString, "NewLeague"],
  didPromote: [safeBool, "DidPromote"],
  didDemote: [safeBool, "DidDemote"],
  note: [safeString, "Note"],
  /** As the service lists them. */
  rewardGrants: [(record, key) => safeList(record, key) ?? [], "Grants"],
});

/** How a finished season ended for the player. */
export interface LeagueReward extends ReturnType<typeof readReward> {
  finalLeaderboard: LeagueLeaderboard | null;
}

/**
 * Missing or refused standings only leave `finalLeaderboard` null. The other fields stay, so the
 * season can still be claimed.
 */
export function parseLeagueReward(record: Json, myPlayerId: number): LeagueReward {
  const standings = safeDict(record, "FinalLeaderboard");
  return {
    ...readReward(record),
    finalLeaderboard: standings && parseLeagueLeaderboard(standings, myPlayerId),
  };
}
