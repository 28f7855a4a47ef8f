/*
 * Reads the service's records of matches, their formats and their stakes into typed objects.
 * parseMatch does the main work: it converts the plain fields, refuses a record that lacks its
 * essentials, fills the gaps that can be filled, and attaches the rules and the stakes. It needs
 * the known formats beforehand, since a match without rules of its own is refused when its format
 * isn't among them. getOutcome then picks from the stakes of a decided match.
 */
import {
  isJson,
  type Json,
  numbersIn,
  readNumbered,
  recordReader,
  rejected,
  safeBool,
  safeDict,
  safeDictList,
  safeList,
  safeNumber,
  safeString,
} from "../../core/records";

export const MatchStatus = { Init: "Init", InProgress: "InProgress", Complete: "Complete" } as const;

// The rules of a match format

export const parseFormatConfiguration = recordReader({
  formatName: [safeString, "FormatName"],
  botsEnabled: [safeBool, "BotsEnabled"],
  botsDefaulted: [safeBool, "BotsDefaulted"],
  disableELO: [safeBool, "DisableELO"],
  expirySeconds: [safeNumber, "ExpirySeconds"],
  enableExpiry: [safeBool, "EnableExpiry"],
  gracePeriod: [safeNumber, "GracePeriod"],
  expiryReminders: [numbersIn, "ExpiryNotifications"],
});

export type FormatConfiguration = ReturnType<typeof parseFormatConfiguration>;
/** By name. */
export type Formats = ReadonlyMap<string, FormatConfiguration>;

// What is at stake in a match

const parseMatchUserMessage = recordReader({
  body: [safeString, "Body"],
  sentBy: [safeNumber, "SentBy"],
  sentOn: [safeNumber, "SentOn"],
});

/**
 * One possible end of a match. Until the match is decided there may be several of these side by
 * side, one for each player who could win.
 */
export interface MatchOutcome {
  winningPlayer: number;
  /** By player id. */
  results: Record<number, { player: number; baseScore: number; delta: number }>;
}

/** What each player would get, by the id of the player who wins. */
export type MatchStakes = Record<number, MatchOutcome>;

/**
 * The winner's id comes from the key under which the record is stored, not from the record. A
 * result that isn't a record is left out, while one without BaseScore or Delta counts these as 0.
 */
function parseMatchOutcome(record: Json, winningPlayer: number): MatchOutcome | null {
  const results = safeDict(record, "Results");
  if (!results) return rejected("MatchOutcome", "outcome had no results");
  return {
    winningPlayer,
    results: readNumbered(results, (result, player) =>
      isJson(result)
        ? { player, baseScore: safeNumber(result, "BaseScore"), delta: safeNumber(result, "Delta") }
        : null,
    ),
  };
}

/**
 * Outcomes that are refused are left out instead of spoiling the rest, so looking up a player here
 * can find nothing even when the match has stakes.
 */
const parseMatchStakes = (record: Json): MatchStakes =>
  readNumbered(record, (outcome, winner) => (isJson(outcome) ? parseMatchOutcome(outcome, winner) : null));

/**
 * Only positive amounts that are real numbers are kept: { 7: 10, 8: 0, 9: "5" } gives { 7: 10 }. A
 * player without an entry has therefore deposited nothing that counts.
 */
const depositedStakes = (record: Json, key: string) =>
  readNumbered(safeDict(record, key), (amount) => (typeof amount === "number" && amount > 0 ? amount : null));

// Matches

const readMatch = recordReader({
  uniqueId: [safeString, "UniqueId"],
  locale: [safeString, "Locale"],
  players: [numbersIn, "Players"],
  /** Whose turn it is. */
  activePlayer: [safeNumber, "ActivePlayer"],
  lastMoveShortDescription: [safeString, "LastMoveShortDescription"],
  lastMoveMeta: [safeString, "LastMoveMeta"],
  gameMeta: [safeString, "GameMeta"],
  status: [safeString, "Status"],
  // Times are in milliseconds since 1970.
  createdOn: [safeNumber, "CreatedOn"],
  finishedOn: [safeNumber, "FinishedOn"],
  lastMoveOn: [safeNumber, "LastMoveOn"],
  level: [safeString, "Level"],
  playerForfeitsOn: [safeNumber, "PlayerForfeitsOn"],
  botActsOn: [safeNumber, "BotActsOn"],
  messageCount: [safeNumber, "MessageCount"],
  isBotMatch: [safeBool, "IsBotMatch"],
  botMoveRaw: [safeString, "BotNextMoveRaw"],
  /** Where it was made: "rematch", "suggested_lobby" or empty. */
  source: [safeString, "Source"],
  conceded: [safeBool, "Conceded"],
  timedOut: [safeBool, "TimedOut"],
  canBeExpired: [safeBool, "CanBeExpired"],
  isActiveMatch: [safeBool, "IsActiveMatch"],
  queueName: [safeString, "QueueName"],
  hasQueuedForPartner: [safeBool, "HasQueuedForPartner"],
  botNewMoveDescription: [safeString, "BotNewMoveDescription"],
  botNextMovePNTitle: [safeString, "BotNextMovePNTitle"],
  botNextMovePNBody: [safeString, "BotNextMovePNBody"],
  botMatchCompletedText: [safeString, "BotMatchCompletedText"],
  botMatchChatText: [safeString, "BotMatchChatText"],
  botMatchChatSendTime: [safeNumber, "BotMatchChatSendTime"],
  botNextMoveCompleted: [safeBool, "BotNextMoveCompleted"],
  lastBotMoveOn: [safeNumber, "LastBotMoveOn"],
  concededBy: [safeNumber, "ConcededBy"],
  isRematch: [safeBool, "IsRematch"],
  stakesAmount: [safeNumber, "Stakes"],
  /** The template that tunes the bot. */
  difficulty: [safeString, "Difficulty"],
  turnCount: [safeNumber, "TurnCount"],
  winningPlayers: [numbersIn, "WinningPlayers"],
  createdBy: [safeNumber, "CreatedBy"],
  gameEndDescription: [safeString, "GameEndDescription"],
  depositedStakes: [depositedStakes, "DepositedStakes"],
  wasSilentInvite: [safeBool, "WasSilentInvite"],
  invitationId: [safeString, "InvitationId"],
  formatName: [safeString, "FormatName"],
  /** Written and read by the match screen alone; empty until the match was opened. */
  serializedGameState: [safeString, "SerializedGameState"],
});

/** Records are never changed: a newer one takes their place. */
export interface Match extends Readonly<ReturnType<typeof readMatch>> {
  /**
   * The rules sent with the match if there are any, otherwise those of the format named by
   * formatName.
   */
  readonly formatConfiguration: FormatConfiguration;
  /**
   * Null when the record has no MatchStakes. This is independent of isStakesMatch, which looks at
   * the amount alone.
   */
  readonly stakes: MatchStakes | null;
  readonly chatMessages: ReturnType<typeof parseMatchUserMessage>[];
  readonly isStakesMatch: boolean;
  /** Nobody else takes part. */
  readonly isPractice: boolean;
  /**
   * Copied from formatConfiguration.expirySeconds, so it follows the match's own rules where it
   * has them.
   */
  readonly matchExpiresSeconds: number;
}

/**
 * Null means that the match was refused and a warning logged; callers have to leave such a match
 * out.
 */
export function parseMatch(record: Json, formats: Formats): Match | null {
  const match = readMatch(record);
  const id = match.uniqueId;
  const refuse = (reason: string) => rejected("Match", reason);
  if (!id) return refuse("missing UniqueId");
  // One of the two is enough, as each stands in for the other below. This has to be checked before
  // the gaps are filled, which relies on at least one of them being positive.
  if (match.activePlayer <= 0 && match.createdBy <= 0) {
    return refuse(`neither ActivePlayer nor CreatedBy set for ${id}`);
  }
  // Looks at the raw list and not at match.players, from which unusable ids are already gone. A
  // match whose only player can't be read thus passes and becomes a practice match.
  if (!safeList(record, "Players")?.length) return refuse("no players present");
  if (!match.status) return refuse("no status set");

  // With ActivePlayer 7 and CreatedBy 0, player 7 becomes the creator.
  if (match.createdBy <= 0) match.createdBy = match.activePlayer;
  // With players 7 and 8, CreatedBy 8 and ActivePlayer 0, it becomes the turn of player 8. A match
  // with a single player keeps its 0.
  if (match.players.length > 1 && match.activePlayer <= 0) match.activePlayer = match.createdBy;
  // Has to come before the lookup of the format, so that a match without a name finds the rules of
  // "Default".
  match.formatName ||= "Default";
  // Rules in the record win over the shared ones and replace them entirely: a key absent from them
  // isn't taken from the format of the same name.
  const ownRules = safeDict(record, "FormatRules");
  const formatConfiguration = ownRules ? parseFormatConfiguration(ownRules) : formats.get(match.formatName);
  if (!formatConfiguration) return refuse(`unknown format "${match.formatName}" for match ${id}`);
  const stakes = safeDict(record, "MatchStakes");
  // The fields filled in above are copied along with the rest. The derived fields are computed
  // once here, which is enough because a match isn't changed afterwards.
  return {
    ...match,
    formatConfiguration,
    stakes: stakes && parseMatchStakes(stakes),
    chatMessages: safeDictList(record, "ChatMessages").map(parseMatchUserMessage),
    isStakesMatch: match.stakesAmount > 0,
    isPractice: match.players.length <= 1,
    matchExpiresSeconds: formatConfiguration.expirySeconds,
  };
}

/** What a finished match for stakes meant, had this player won it. */
export function getOutcome(match: Match, playerId: number): MatchOutcome | null {
  // A draw has no winners and so no outcome, even when the match is complete.
  const isDecided =
    match.status === MatchStatus.Complete && !match.isPractice && match.winningPlayers.length > 0;
  // The winners only serve to show that the match is decided; playerId isn't compared with them.
  // To learn what really came of the match, pass the id of its winner.
  return (isDecided && match.stakes?.[playerId]) || null;
}
