import { Log } from "../../core/log";
import { isJson, type Json, safeNumber } from "../../core/records";
import { services } from "../../core/services";
import type { PlayerProfile } from "./playerProfile";
import type { SocialManager } from "./socialManager";

export interface LeaderboardMember {
  playerId: number;
  /** Counted from 0. */
  rank: number;
  score: number;
  // Empty until `resolveMembers` has filled them in.
  screenName: string;
  avatarUrl: string;
  customAvatarUrl: string;
}

export const isMe = ({ playerId }: LeaderboardMember) =>
  playerId === services.social.currentProfile?.playerId;

export interface Leaderboard {
  eventId: number;
  /** In rank order. */
  members: LeaderboardMember[];
  /** Counted from 0; -1 for a player without a place. */
  myRank: number;
}

/** An entry that can't be read leaves a gap in the ranks. */
export function parseLeaderboard(record: Json, scores: unknown[], myPlayerId: number): Leaderboard {
  const members = scores.flatMap((entry, rank) => {
    const playerId = isJson(entry) ? safeNumber(entry, "PlayerId", -1) : -1;
    if (!isJson(entry) || playerId < 0) return [];
    const score = safeNumber(entry, "Score");
    return [{ playerId, rank, score, screenName: "", avatarUrl: "", customAvatarUrl: "" }];
  });
  const mine = members.findLast((member) => member.playerId === myPlayerId);
  return {
    eventId: safeNumber(record, "EventId", -1),
    members,
    myRank: mine?.rank ?? Math.max(-1, safeNumber(record, "MyPosition", -1)),
  };
}

/**
 * Gives the members their names and pictures, by one request at most; until its answer comes, those that were known
 * before. They are changed in place, so everybody who holds the leaderboard sees them.
 */
export async function resolveMembers(
  social: SocialManager,
  { members }: Leaderboard,
  tag: string,
  ofWhat = "",
): Promise<void> {
  const me = social.currentProfile;
  const others = members.filter((member) => member.playerId !== me?.playerId);
  for (const member of members) {
    show(member, member.playerId === me?.playerId ? me : social.knownProfiles.get(member.playerId));
  }
  if (others.length === 0) return;
  try {
    const profiles = await social.resolveProfiles(others.map((member) => member.playerId));
    for (const member of others) show(member, profiles.get(member.playerId));
    Log.Info(`${tag} resolved ${profiles.size} leaderboard profiles${ofWhat}`);
  } catch (error) {
    Log.Warn(`${tag} failed to resolve profiles: ${error}`);
  }
}

function show(member: LeaderboardMember, profile: PlayerProfile | null | undefined): void {
  if (!profile) return;
  member.screenName = profile.screenNameWithoutSuffix;
  member.avatarUrl = profile.avatarUrl;
  member.customAvatarUrl = profile.customAvatarUrl;
}
