import { Log } from "../../core/log";
import {
  type Json,
  numbersIn,
  readNumbered,
  recordReader,
  safeDict,
  safeDictList,
  safeNumber,
  safeNumberDict,
  safeString,
  textsIn,
} from "../records";

const readScheduledBotMatch = recordReader({
  uniqueId: [safeString, "UniqueId"],
  /** Seconds since 1970 by the service's clock. */
  firesOn: [safeNumber, "FiresOn", -1],
  opponentId: [safeNumber, "Opponent", -1],
});

/** A match that can be activated once its time has come. */
export type ScheduledBotMatch = ReturnType<typeof readScheduledBotMatch>;

export function parseScheduledBotMatch(record: Json): ScheduledBotMatch | null {
  const match = readScheduledBotMatch(record);
  if (!match.uniqueId) return missing("ScheduledBotMatch", "UniqueId");
  if (match.firesOn < 0) return missing("ScheduledBotMatch", "FiresOn");
  if (match.opponentId < 0) return missing("ScheduledBotMatch", "Opponent");
  return match;
}

const readPendingInvitation = recordReader({
  uniqueId: [safeString, "UniqueId"],
  sentOn: [safeNumber, "SentOn", -1],
  fromPlayer: [safeNumber, "FromPlayer", -1],
});

export type PendingInvitation = ReturnType<typeof readPendingInvitation>;

export function parsePendingInvitation(record: Json): PendingInvitation | null {
  const invitation = readPendingInvitation(record);
  if (!invitation.uniqueId) return missing("PendingInvitation", "UniqueId");
  if (invitation.sentOn < 0) return missing("PendingInvitation", "SentOn");
  if (invitation.fromPlayer < 0) return missing("PendingInvitation", "FromPlayer");
  return invitation;
}

function missing(kind: string, key: string): null {
  Log.Warn(`[${kind}] missing ${key}`);
  return null;
}

const parsedList =
  <T>(parse: (record: Json) => T | null) =>
  (record: Json, key: string): T[] =>
    safeDictList(record, key)
      .map(parse)
      .filter((entry) => entry !== null);

const scheduledMatches = parsedList(parseScheduledBotMatch);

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

export function parseMatchParticipant(record: Json): MatchParticipant | null {
  const participant = readParticipant(record);
  if (participant.playerId >= 0) return participant;
  Log.Warn("[MatchParticipant] bad PlayerId");
  return null;
}

export const isBlocked = (participant: MatchParticipant, playerId: number): boolean =>
  participant.blockedPlayers.includes(playerId);
