/*
 * Works out the weekly events from the clock alone, with nothing stored. Each kind has one event a
 * week, whose id is the kind's first id plus the week number, so an event can be built again from
 * its id long after it ended. The start and length follow from the week too, and the kind's build
 * function adds the rest. Changing a build function therefore also changes past events that
 * players have yet to claim.
 */
import type { TemplateName } from "../../content/ids";
import { DAY } from "../world";
import { FIRST_MONDAY, startOfWeek, WEEK, weekAt } from "./weeks";

/**
 * Answers carry this object as it is, so its field names are part of what the game reads. StartsOn
 * belongs to the event, EndsOn no longer does.
 */
export interface EventInstance {
  UniqueId: number;
  StartsOn: number;
  EndsOn: number;
  TemplateName: string;
  Configuration: {
    Registration: { AllowEarlyRegistration: boolean };
    Scope: object;
    Presentation: object;
    Scoring: { PrimaryScoreName: string };
    RewardStructure: { Tiers: PrizeTier[] };
  };
}

/**
 * Both thresholds are included when a prize is looked up: 3 to 9 covers seven positions.
 */
interface PrizeTier {
  TierNum: number;
  StartThreshold: number;
  EndThreshold: number;
  Rewards: { ChestType: string; Grants: object[] };
}

/**
 * Ids grow by one each week from firstId. First ids that lie 10,000 apart leave each kind 10,000
 * weeks before it runs into the next.
 */
interface EventKind {
  firstId: number;
  days: number;
  build: (week: number) => Pick<EventInstance, "TemplateName" | "Configuration">;
}

const gems = (amount: number) => ({
  grantType: "ResourceGrant",
  grantSubjectId: "e_resource_premium_currency" satisfies TemplateName,
  grantAmount: amount,
});

/**
 * The satisfies check lets only ids from the content compile, for each of the three difficulties.
 */
const band = (minimum: number, maximum: number, difficulty: "easy" | "medium" | "hard") => ({
  MinLevel: minimum,
  MaxLevel: maximum,
  BotDifficultyEtid: `e_bot_difficulty_dj_${difficulty}` satisfies TemplateName,
});

/** A ladder of five or seven levels, with another boss each week. */
const LADDER = {
  SeedSource: "EventId",
  BossConfig: { FirstEvent: FIRST_MONDAY, RecurSeconds: WEEK, IndexOffset: 0 },
  Levels: [
    { PickChance: 60, NumLevels: 5, BotDifficulties: [band(1, 2, "easy"), band(3, 0, "medium")] },
    {
      PickChance: 40,
      NumLevels: 7,
      BotDifficulties: [band(1, 3, "easy"), band(4, 5, "medium"), band(6, 0, "hard")],
    },
  ],
  Boards: [],
  ReviveCosts: [
    { MinLevelsLeft: 1, MaxLevelsLeft: 2, CoinCost: 15 },
    { MinLevelsLeft: 3, MaxLevelsLeft: 0, CoinCost: 10 },
  ],
  OverrideConfigs: [],
};

const JOURNEY: EventKind = {
  firstId: 10_000,
  // On the free day a finished journey can be claimed before the next one takes its place.
  days: 6,
  // The week is not used: only the id and the times differ between journeys. "WinMatchDJ" keeps
  // ordinary match wins out of this score, which grows through IncrementScore instead.
  build: () => ({
    TemplateName: "Duel Journey",
    Configuration: {
      Registration: { AllowEarlyRegistration: false },
      Scope: { Journey: { GenerationConfig: JSON.stringify(LADDER) } },
      Presentation: { FullNameKey: "duel_journey_title" },
      Scoring: { PrimaryScoreName: "WinMatchDJ" },
      RewardStructure: {
        Tiers: [
          {
            TierNum: 1,
            StartThreshold: 0,
            EndThreshold: 0,
            Rewards: {
              ChestType: "gold",
              Grants: [gems(50), { grantType: "TilePartGrant", grantAmount: 3 }],
            },
          },
        ],
      },
    },
  }),
};

const TOURNAMENT: EventKind = {
  firstId: 20_000,
  days: 7,
  build: (week) => {
    // Even weeks give one name, odd weeks the other. The name is also the start of the text keys
    // below.
    const name = week % 2 === 0 ? "WeeklyTournament" : "TreasureHunt";
    return {
      TemplateName: name === "WeeklyTournament" ? "Weekly Tournament" : "Treasure Hunt",
      Configuration: {
        Registration: { AllowEarlyRegistration: false },
        Scope: { Global: { Type: "Global" } },
        Presentation: {
          FullNameKey: `${name}_FullName`,
          ShortNameKey: `${name}_ShortName`,
          RulesShortKey: `${name}_ShortRules`,
        },
        Scoring: { PrimaryScoreName: "WinMatch" },
        RewardStructure: {
          Tiers: [
            {
              TierNum: 1,
              StartThreshold: 0,
              EndThreshold: 0,
              Rewards: { ChestType: "gold", Grants: [gems(100)] },
            },
            {
              TierNum: 2,
              StartThreshold: 1,
              EndThreshold: 2,
              Rewards: { ChestType: "silver", Grants: [gems(50)] },
            },
            {
              TierNum: 3,
              StartThreshold: 3,
              EndThreshold: 9,
              Rewards: { ChestType: "wood", Grants: [gems(20)] },
            },
          ],
        },
      },
    };
  },
};

/**
 * Keep these in ascending order of firstId, as eventWithId takes the last one that fits.
 */
const KINDS = [JOURNEY, TOURNAMENT];

export const hasEnded = (event: EventInstance, now: number): boolean => event.EndsOn <= now;
export const isRunning = (event: EventInstance, now: number): boolean =>
  event.StartsOn <= now && !hasEnded(event, now);

/** Of each kind the last that ended, the running and the next one. The game looks at the first of each. */
export function eventsAround(now: number): EventInstance[] {
  const week = weekAt(now);
  return KINDS.flatMap((kind) => {
    const events = [week - 1, week, week + 1].map((number) => eventIn(kind, number));
    // An ended event stays only until the one after it has ended too. On a journey's free day last
    // week's is dropped and this week's stays. Next week's has not ended, so the first test
    // settles it and the index never runs past the list.
    return events.filter((event, index) => !hasEnded(event, now) || !hasEnded(events[index + 1]!, now));
  });
}

/** Any that ever was in the calendar. */
export function eventWithId(id: number): EventInstance {
  // 20,005 fits both kinds, and the last is the tournament, in week 5; 10,005 fits only the
  // journey. An id below 10,000 would find no kind and throw.
  const kind = KINDS.findLast(({ firstId }) => firstId <= id)!;
  return eventIn(kind, id - kind.firstId);
}

function eventIn(kind: EventKind, week: number): EventInstance {
  const start = startOfWeek(week);
  return {
    UniqueId: kind.firstId + week,
    StartsOn: start,
    EndsOn: start + kind.days * DAY,
    ...kind.build(week),
  };
}
