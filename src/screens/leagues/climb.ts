import { services } from "../../core/services";
import { isMe, type LeaderboardMember } from "../../live/social/leaderboard";

export interface Climb {
  before: LeaderboardMember[];
  after: LeaderboardMember[];
  hasImproved: boolean;
}

/** The league before and after a match that brought the player these points. Nothing for who has no place in it. */
export function climbBy(earnedPoints: number): Climb | null {
  const after = (services.league.leaderboard?.members ?? []).map((member) => ({ ...member }));
  const me = after.find(isMe);
  if (!me) return null;
  const before = after
    .map((member) => (member === me ? { ...me, score: Math.max(0, me.score - earnedPoints) } : member))
    .sort((a, b) => b.score - a.score)
    .map((member, rank) => ({ ...member, rank }));
  return { before, after, hasImproved: me.rank < before.find(isMe)!.rank };
}
