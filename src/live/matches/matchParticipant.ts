/*
 * Reads the service's record of a player's standing in matches into typed objects, leaving out
 * what can't be used. A reader built from a table of fields and keys does the plain conversion,
 * and a parse function on top of it refuses a record without its essentials. The nested lists go
 * through the same pair of steps inside the participant's own reader, so a bad entry is dropped by
 * itself and the participant survives it.
 */
import {
  type Json,
  numbersIn,
  readNumbered,
  recordReader,
  rejected,
  safeDict,
  safeDictList,
  safeNumber,
  safeNumberDict,
  safeString,
  textsIn,
} from "../../core/records";

/**
 * The default of -1 tells an absent number from a real 0. A match with FiresOn 0 is kept, while
 * one without an Opponent reads as -1 and is refused below.
 */
const readScheduledBotMatch = recordReader({
  uniqueId: [safeString, "UniqueId"],
  /** Seconds since 1970 by the service's clock. */
  firesOn: [safeNumber, "FiresOn", -1],
  opponentId: [safeNumber, "Opponent", -1],
});

/** A match that can be activated once its time has come. */
type ScheduledBotMatch = ReturnType<typeof readScheduledBotMatch>;

function parseScheduledBotMatch(record: Json): ScheduledBotMatch | null {
  const match = readScheduledBotMatch(record);
  if (!match.uniqueId) return rejected("ScheduledBotMatch", "missing UniqueId");
  if (match.firesOn < 0) return rejected("ScheduledBotMatch", "missing FiresOn");
  if (match.opponentId < 0) return rejected("ScheduledBotMatch", "missing Opponent");
  return match;
}

const readPendingInvitation = recordReader({
  uniqueId: [safeString, "UniqueId"],
  sentOn: [safeNumber, "SentOn", -1],
  fromPlayer: [safeNumber, "FromPlayer", -1],
});

type PendingInvitation = ReturnType<typeof readPendingInvitation>;

function parsePendingInvitation(record: Json): PendingInvitation | null {
  const invitation = readPendingInvitation(record);
  if (!invitation.uniqueId) return rejected("PendingInvitation", "missing UniqueId");
  if (invitation.sentOn < 0) return rejected("PendingInvitation", "missing SentOn");
  if (invitation.fromPlayer < 0) return rejected("PendingInvitation", "missing FromPlayer");
  return invitation;
}

/**
 * Turns a parser of one record into a field reader that fits the tables here. A parser answers
 * null for an entry it refuses, and the filter takes those out, so the list may be shorter than
 * the one sent but holds no gaps.
 */
const parsedList =
  <T>(parse: (record: Json) => T | null) =>
  (record: Json, key: string): T[] =>
    safeDictList(record, key)
      .map(parse)
      .filter((entry) => entry !== null);

const scheduledMatches = parsedList(parseScheduledBotMatch);

/**
 * The ids are the keys of the dictionary and the values don't matter, hence the callback that
 * accepts each of them. Keys that aren't numbers fall away: { 9: {}, x: {} } gives [9].
 */
const playerIds = (record: Json, key: string) =>
  Object.keys(readNumbered(safeDict(record, key), () => true)).map(Number);

const readParticipant = recordReader({
  playerId: [safeNumber, "PlayerId"],
  activeMatches: [textsIn, "ActiveMatches"],
  recentLevels: [textsIn, "RecentLevels"],
  /** Of running and scheduled matches together. */
  matchLimit: [safeNumber, "MatchLimit"],
  scores: [safeNumberDict, "Scores"],
  blockedPlayers: [playerIds, "BlockList"],
  scheduledBotMatches: [scheduledMatches, "ScheduledBotMatches"],
  previouslyScheduledBotMatches: [scheduledMatches, "PreviouslyScheduledBotMatches"],
  inviteStrikes: [safeNumber, "InviteStrikes"],
  invitesSinceSeen: [safeNumber, "InvitesSinceSeen"],
  inviteAcceptStrikes: [safeNumber, "InviteAcceptStrikes"],
  lastInviteSent: [safeNumber, "LastInviteSent"],
  lastInviteReceived: [safeNumber, "LastInviteReceived"],
  lastQueuedForInvites: [safeNumber, "LastQueuedForInvites"],
  recentPlayerActivity: [numbersIn, "RecentPlayerActivity"],
  pendingInvitations: [parsedList(parsePendingInvitation), "PendingInvitations"],
});

export type MatchParticipant = ReturnType<typeof readParticipant>;

/**
 * A record without PlayerId is accepted with the id 0; only a negative id is refused. Code that
 * needs a real player has to check for 0 itself.
 */
export function parseMatchParticipant(record: Json): MatchParticipant | null {
  const participant = readParticipant(record);
  return participant.playerId < 0 ? rejected("MatchParticipant", "bad PlayerId") : participant;
}

export const isBlocked = (participant: MatchParticipant, playerId: number): boolean =>
  participant.blockedPlayers.includes(playerId);
