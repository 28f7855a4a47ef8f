/*
 * Turns the service's JSON records into typed events, participant states and standings. A catalog
 * is read entry by entry: the settings of an event pass through parseEventConfiguration, which
 * insists on a score to rank by, then through the readers of scope, prizes and teams. A record
 * without its id is refused with null, and the readers of lists drop those nulls, so that one bad
 * entry doesn't cost the others. Whether an event runs is worked out from services.time at each
 * question, while the age of standings is measured with runtime.now().
 */
import { Log } from "../../core/log";
import {
  type Json,
  jsonIn,
  recordReader,
  rejected,
  safeBool,
  safeDict,
  safeDictList,
  safeList,
  safeNumber,
  safeNumberDict,
  safeString,
} from "../../core/records";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import {
  type DuelJourneyConfiguration,
  parseDuelJourneyConfiguration,
} from "../journey/journeyConfiguration";
import { type Leaderboard, parseLeaderboard } from "../social/leaderboard";
import { type EventRewardTier, parseEventRewardTier } from "./rewardTiers";

/**
 * Writes the names of the top-level keys and leaves the values out, which can be long texts of
 * JSON.
 */
const logKeys = (tag: string, record: Json) => Log.Info(`[${tag}] ${Object.keys(record).join(", ")}`);

// Kinds of event

const eventTypes = [
  "None",
  "Solo",
  "League",
  "Global",
  "Journey",
  "Seasonal",
  "RewardPass",
  "TressimGlobalDaily",
  "SurvivorMode",
  "WackyMode",
  "Draft",
  "TeamEventBest",
  "TeamEventTotal",
] as const;

/**
 * Derived from the list above, so a kind added there is known to the type and to parseEventType at
 * once.
 */
type EventType = (typeof eventTypes)[number];

/**
 * Letter case doesn't matter, and the spelling of the list is returned: "teameventtotal" gives
 * "TeamEventTotal". An empty or unknown text gives the fallback.
 */
const parseEventType = (text: string, fallback: EventType): EventType =>
  eventTypes.find((type) => type.toLowerCase() === text.toLowerCase()) ?? fallback;

/**
 * Must stand before totalScoreEvents, which spreads it while the module loads.
 */
const teamEvents: EventType[] = ["TeamEventBest", "TeamEventTotal"];
const highScoreEvents: EventType[] = ["Solo", "SurvivorMode", "WackyMode", "Draft"];
/**
 * Journey, Seasonal and RewardPass are in neither this list nor highScoreEvents, so both flags are
 * false for them. Don't infer one flag from the absence of the other.
 */
const totalScoreEvents: EventType[] = ["League", "Global", ...teamEvents];

/**
 * The flags are worked out from eventType in scopeOf and nowhere else, which keeps them in
 * agreement with it.
 */
interface EventScopeConfiguration {
  eventType: EventType;
  /** How a journey makes its ladder. */
  djConfig: DuelJourneyConfiguration | null;
  /**
   * True doesn't promise a djConfig: that stays null when the journey's settings can't be read.
   */
  isJourney: boolean;
  isTeamEvent: boolean;
  /** The best single score counts; otherwise their sum. */
  isHighScore: boolean;
  isTotalScore: boolean;
}

/** The first key that is there says what the event is. */
export function parseEventScope(record: Json): EventScopeConfiguration {
  logKeys("EventScope", record);
  const inside = (key: string) => safeDict(record, key);
  const solo = inside("Solo");
  const league = inside("League");
  const global = inside("Global");
  const journey = inside("Journey");
  // An empty record counts as being there, so { League: {}, Solo: {} } is "Solo". The order of
  // these checks is the order of precedence. Solo has no Type of its own; its Ruleset alone can
  // turn it into a draft.
  if (solo) return scopeOf(safeString(solo, "Ruleset") === "DuelsJourneyDraft" ? "Draft" : "Solo");
  // Type may name a kind from outside the leagues: "SurvivorMode" here makes an event whose best
  // score counts.
  if (league) return scopeOf(parseEventType(safeString(league, "Type"), "League"));
  if (global) return scopeOf(parseEventType(safeString(global, "Type"), "Global"));
  if (journey) return scopeOf("Journey", readJourney(journey));
  // A scope with none of the known keys is a league. The default configuration of an EventInstance
  // relies on this, as it is read from an empty record.
  return scopeOf(inside("RewardPass") ? "RewardPass" : "League");
}

const scopeOf = (eventType: EventType, djConfig: DuelJourneyConfiguration | null = null) => ({
  eventType,
  djConfig,
  isJourney: eventType === "Journey",
  isTeamEvent: teamEvents.includes(eventType),
  isHighScore: highScoreEvents.includes(eventType),
  isTotalScore: totalScoreEvents.includes(eventType),
});

function readJourney(journey: Json): DuelJourneyConfiguration | null {
  // The settings come either as JSON text under this key or, when it is empty, as fields of the
  // journey record itself.
  const text = safeString(journey, "GenerationConfig");
  // Broken text such as "{" makes JSON.parse throw. Catching it here keeps the event, still of
  // type "Journey" but with a null djConfig, instead of losing the whole catalog.
  try {
    const settings = parseDuelJourneyConfiguration(text ? JSON.parse(text) : journey);
    Log.Info(`[EventScope] journey settings ${settings ? "read" : "refused"}`);
    return settings;
  } catch (error) {
    return rejected("EventScopeConfiguration", `failed to parse Journey GenerationConfig: ${error}`);
  }
}

// What an event is like

const readRegistration = recordReader({
  allowEarlyRegistration: [safeBool, "AllowEarlyRegistration"],
});

const readPresentation = recordReader({
  // Texts of the sheet "Events".
  fullNameKey: [safeString, "FullNameKey"],
  shortNameKey: [safeString, "ShortNameKey"],
  shortRulesKey: [safeString, "RulesShortKey"],
  splashPrefab: [safeString, "SplashPrefab"],
  hudIconPrefab: [safeString, "HudIconPrefab"],
  scoreIconPrefab: [safeString, "ScoreIconPrefab"],
});

const readScoring = recordReader({
  /** The score that ranks. */
  primaryScoreName: [safeString, "PrimaryScoreName"],
});

const readTeams = recordReader({
  hasInterTeamLeaderboard: [safeBool, "HasInterTeamLeaderboard"],
});

/**
 * Sections that the record lacks are filled with defaults. Just teamConfiguration stays null,
 * which tells an event without team settings from one whose settings are off.
 */
interface EventConfiguration {
  registration: ReturnType<typeof readRegistration>;
  scope: EventScopeConfiguration;
  presentation: ReturnType<typeof readPresentation>;
  scoring: ReturnType<typeof readScoring>;
  rewards: { prizeTiers: EventRewardTier[] };
  teamConfiguration: ReturnType<typeof readTeams> | null;
}

/**
 * Checks nothing, so that it can also build the default configuration from an empty record; the
 * checks are in parseEventConfiguration. Scope is read with jsonIn because it may arrive as text
 * as well as a record.
 */
const readConfiguration = (record: Json): EventConfiguration => {
  const inside = (key: string) => safeDict(record, key) ?? {};
  const teams = safeDict(record, "TeamConfig");
  return {
    registration: readRegistration(inside("Registration")),
    scope: parseEventScope(jsonIn(record, "Scope") ?? {}),
    presentation: readPresentation(inside("Presentation")),
    scoring: readScoring(inside("Scoring")),
    rewards: { prizeTiers: safeDictList(inside("RewardStructure"), "Tiers").map(parseEventRewardTier) },
    teamConfiguration: teams && readTeams(teams),
  };
};

export function parseEventConfiguration(record: Json): EventConfiguration | null {
  logKeys("EventConfig", record);
  // Asked of the raw record, since readConfiguration would put an empty section in its place and
  // the warning would then blame the name.
  if (!safeDict(record, "Scoring")) return rejected("EventConfiguration", "missing Scoring");
  const configuration = readConfiguration(record);
  if (configuration.scoring.primaryScoreName) return configuration;
  return rejected("EventScoringConfiguration", "missing PrimaryScoreName");
}

// When it runs

/** One event, at one time. */
export class EventInstance {
  /**
   * The default for configuration applies when undefined is passed, which parseEventInstance makes
   * use of. It is built anew for each event.
   */
  constructor(
    readonly uniqueId: number,
    readonly startsOn: Date,
    readonly endsOn: Date,
    readonly templateName: string,
    readonly configuration = readConfiguration({}),
  ) {}

  get hasStarted(): boolean {
    return services.time.now >= this.startsOn;
  }
  /**
   * The end is exclusive: at the very moment of endsOn the event has ended, while at startsOn it
   * has already started.
   */
  get hasEnded(): boolean {
    return services.time.now >= this.endsOn;
  }
  /** Until it ends, or before that until it starts. */
  get timeRemainingMs(): number {
    // With a start in 15 hours this gives 15 hours; once that has passed, it counts towards the
    // end. An ended event gives 0, not a negative time.
    const next = this.hasStarted ? this.endsOn : this.startsOn;
    return this.hasEnded ? 0 : next.getTime() - services.time.nowMs;
  }
  get scoreboardName(): string {
    return `${this.uniqueId}-${this.configuration.scoring.primaryScoreName}-Score`;
  }
}

export function parseEventInstance(record: Json): EventInstance | null {
  logKeys("EventInstance", record);
  const id = safeNumber(record, "UniqueId");
  if (id === 0) return rejected("EventInstance", "missing UniqueId");
  const settings = jsonIn(record, "Configuration", () =>
    rejected("EventInstance", `failed to JSON.parse Configuration string for event ${id}`),
  );
  // Undefined and null mean different things here. Settings that are absent or unreadable give
  // undefined, and the event lives on with the default configuration. Settings that were read but
  // refused give null, and the event is dropped.
  const configuration = settings ? parseEventConfiguration(settings) : undefined;
  if (configuration === null) return rejected("EventInstance", `failed to parse config for event ${id}`);
  // The service counts in seconds, Date in milliseconds. A missing time reads as 0, which is 1970,
  // so an event without EndsOn has already ended.
  const dateAt = (key: string) => new Date(safeNumber(record, key) * 1000);
  return new EventInstance(
    id,
    dateAt("StartsOn"),
    dateAt("EndsOn"),
    safeString(record, "TemplateName"),
    configuration,
  );
}

/** By id, in the order of the service. */
export type EventCatalog = ReadonlyMap<number, EventInstance>;

/**
 * If two entries share an id, the later one replaces the earlier but keeps its place in the order.
 */
export const parseEventCatalog = (record: Json): EventCatalog =>
  new Map(
    safeDictList(record, "ActiveEvents")
      .map(parseEventInstance)
      .filter((event) => event !== null)
      .map((event) => [event.uniqueId, event]),
  );

// How the player takes part

const readEventState = recordReader({
  eventId: [safeNumber, "EventId"],
  registeredOn: [safeNumber, "RegisteredOn"],
  scores: [safeNumberDict, "Scores"],
  matches: [
    (record, key) => (safeList(record, key) ?? []).filter((match) => typeof match === "number"),
    "Matches",
  ],
  highestThresholdClaimed: [safeNumber, "HighestThresholdClaimed"],
  /** The prize for the final position. */
  claimed: [safeBool, "Claimed"],
});

/** In one event that they have joined. */
export type EventState = ReturnType<typeof readEventState>;

/**
 * A missing id reads as 0, so 0 can't be the id of an event.
 */
function parseEventState(record: Json): EventState | null {
  const state = readEventState(record);
  return state.eventId === 0 ? rejected("EventState", "missing EventId") : state;
}

const readParticipant = recordReader({
  hasRegistered: [safeBool, "Registered"],
  participantId: [safeNumber, "ParticipantId"],
  playerId: [safeNumber, "PlayerId"],
  matchmakingScores: [safeNumberDict, "MatchmakingScores"],
});

export interface EventParticipant extends ReturnType<typeof readParticipant> {
  /** By event id. */
  activeEventState: ReadonlyMap<number, EventState>;
}

/**
 * A state without an event id is left out and the participant kept; without a participant id, the
 * whole record is refused.
 */
export function parseEventParticipant(record: Json): EventParticipant | null {
  const participant = readParticipant(record);
  if (participant.participantId === 0) return rejected("EventParticipant", "missing ParticipantId");
  const states = safeDictList(record, "ActiveEventState")
    .map(parseEventState)
    .filter((state) => state !== null);
  return { ...participant, activeEventState: new Map(states.map((state) => [state.eventId, state])) };
}

// Standings

export interface EventLeaderboard extends Leaderboard {
  /** Device time. */
  loadedOn: Date;
  /** Asked for after the end of the event. Only these standings say who has won what. */
  isFinal: boolean;
}

const FRESH_MS = 60_000;

/**
 * At exactly 60,000 ms the standings still count as fresh. Both times come from runtime.now(), so
 * moving the game's clock doesn't age them.
 */
export const isStale = (leaderboard: EventLeaderboard): boolean =>
  runtime.now() - leaderboard.loadedOn.getTime() > FRESH_MS;

/**
 * Rows are looked for under Scores, then under Members. An empty Scores list is still a list and
 * wins. The record doesn't say whether it is final: the caller must, and by default it isn't.
 */
export const parseEventLeaderboard = (
  record: Json,
  myPlayerId: number,
  isFinal = false,
): EventLeaderboard => ({
  ...parseLeaderboard(record, safeList(record, "Scores") ?? safeList(record, "Members") ?? [], myPlayerId),
  loadedOn: new Date(runtime.now()),
  isFinal,
});
