/*
 * Turns the JSON of a journey event into a typed configuration, or refuses it with a reason. Small
 * record readers name the key and fallback of a field, and the exported types are derived from
 * them, so a change to a reader changes the type too. Single entries that can't be used are
 * filtered out, while missing Levels or Boards, or no usable level option, refuse the whole
 * configuration.
 */
import {
  type Json,
  recordReader,
  rejected,
  safeDict,
  safeDictList,
  safeList,
  safeNumber,
  safeString,
} from "../../core/records";

const refuse = (reason: string) => rejected("DuelJourneyConfiguration", reason);

/** How a journey event makes its ladder of matches. All chances are percent. */
export interface DuelJourneyConfiguration {
  /**
   * Null leaves the choice of boss to the event's id.
   */
  bossConfig: BossRotation | null;
  levels: LevelOption[];
  boards: BoardBand[];
  reviveCosts: ReviveCostBand[];
  overrideConfigs: OverrideConfiguration[];
}

/** Each journey has the next boss. */
interface BossRotation {
  firstEvent: Date;
  recurSeconds: number;
  indexOffset: number;
}

export type LevelOption = ReturnType<typeof readLevelOption>;
type BoardBand = ReturnType<typeof readBoardBand>;
type ReviveCostBand = ReturnType<typeof readReviveCost>;
type OverrideConfiguration = ReturnType<typeof readOverride>;

/** What is missing or can't be read is below 0, and drops its entry. */
const given = (number: number) => number >= 0;

/**
 * Both spellings are accepted: "bot_difficulty_default" becomes "e_bot_difficulty_default". An
 * empty name stays empty, so that the filter on difficulty bands can still drop it.
 */
function templateName(record: Json, key: string): string {
  const name = safeString(record, key);
  return name && !name.startsWith("e_") ? `e_${name}` : name;
}

const readDifficultyBand = recordReader({
  minLevel: [safeNumber, "MinLevel"],
  /** 0 has no upper end; so in all bands. */
  maxLevel: [safeNumber, "MaxLevel"],
  /** A template's name: the content may not be there yet when events are read. */
  botDifficulty: [templateName, "BotDifficultyEtid"],
});

/**
 * The fallback of -1 tells a missing number from a real 0: an option with a PickChance of 0 is
 * kept.
 */
const readLevelOption = recordReader({
  pickChance: [safeNumber, "PickChance", -1],
  numLevels: [safeNumber, "NumLevels", -1],
  botDifficulties: [
    (record, key) =>
      safeDictList(record, key)
        .map(readDifficultyBand)
        .filter(({ botDifficulty }) => botDifficulty !== ""),
    "BotDifficulties",
  ],
});

/**
 * Shared by the usual levels and those of the overrides, so both drop the same entries.
 */
const readLevelOptions = (record: Json, key: string) =>
  safeDictList(record, key)
    .map(readLevelOption)
    .filter(({ pickChance, numLevels }) => given(pickChance) && given(numLevels));

const readBoardDifficulty = recordReader({
  pickChance: [safeNumber, "PickChance", -1],
  difficulty: [safeString, "Difficulty"],
});

/**
 * A band stays even when none of its difficulties can be used.
 */
const readBoardBand = recordReader({
  minLevel: [safeNumber, "MinLevel"],
  maxLevel: [safeNumber, "MaxLevel"],
  boardDifficulties: [
    (record, key) =>
      safeDictList(record, key)
        .map(readBoardDifficulty)
        .filter(({ pickChance, difficulty }) => given(pickChance) && difficulty !== ""),
    "BoardDifficulties",
  ],
});

const readBoards = (record: Json, key: string) => safeDictList(record, key).map(readBoardBand);

/**
 * A CoinCost of 0 is kept as a price; a missing one becomes -1 and is dropped by the parser below.
 */
const readReviveCost = recordReader({
  minLevelLeft: [safeNumber, "MinLevelsLeft"],
  maxLevelLeft: [safeNumber, "MaxLevelsLeft"],
  coinCost: [safeNumber, "CoinCost", -1],
});

/** For players who meet the requirements, which come as JSON. */
const readOverride = recordReader({
  requirements: [safeDictList, "Requirements"],
  levels: [readLevelOptions, "Levels"],
  boards: [readBoards, "Boards"],
});

/** Null when it can't make a ladder. */
export function parseDuelJourneyConfiguration(record: Json): DuelJourneyConfiguration | null {
  const levels = readLevelOptions(record, "Levels");
  // Looks at the raw list, as the reader above gives an empty one in either case; this keeps the
  // two reasons apart.
  if (!safeList(record, "Levels")) return refuse("missing Levels");
  if (levels.length === 0) return refuse("empty Levels");
  // Only the list itself is required; it may be empty.
  if (!safeList(record, "Boards")) return refuse("missing Boards");
  return {
    bossConfig: readBossRotation(safeDict(record, "BossConfig")),
    levels,
    boards: readBoards(record, "Boards"),
    reviveCosts: safeDictList(record, "ReviveCosts")
      .map(readReviveCost)
      .filter(({ coinCost }) => given(coinCost)),
    overrideConfigs: safeDictList(record, "OverrideConfigs").map(readOverride),
  };
}

/**
 * A refusal here costs only the rotation: the configuration is still accepted, with bossConfig
 * null.
 */
function readBossRotation(record: Json | null): BossRotation | null {
  if (!record) return null;
  const firstEvent = safeNumber(record, "FirstEvent");
  const recurSeconds = safeNumber(record, "RecurSeconds", -1);
  // FirstEvent is in seconds, while Date wants milliseconds, hence the factor of 1000 below.
  if (firstEvent === 0) return refuse("missing FirstEvent in BossConfig");
  if (!given(recurSeconds)) return refuse("missing RecurSeconds");
  return {
    firstEvent: new Date(firstEvent * 1000),
    recurSeconds,
    indexOffset: safeNumber(record, "IndexOffset"),
  };
}
