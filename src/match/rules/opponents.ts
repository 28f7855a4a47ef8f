/** The bots as the player knows them: their faces, and their runs of victories. */

import { pickRandom, type Random } from "./chance";

export interface OpponentInfo {
  name: string;
  initials: string;
  color: string;
  /** Number of a canned avatar. */
  avatar: number;
  avatarUrl?: string;
  customAvatarUrl?: string;
  playerId: number;
}

export const OPPONENTS: readonly OpponentInfo[] = [
  { name: "Alice", initials: "AL", color: "#ff9500", avatar: 2, playerId: 90001 },
  { name: "Bob", initials: "BO", color: "#4a90d9", avatar: 3, playerId: 90002 },
  { name: "Charlie", initials: "CH", color: "#9b59b6", avatar: 4, playerId: 90003 },
  { name: "Diana", initials: "DI", color: "#e74c3c", avatar: 5, playerId: 90004 },
  { name: "Eve", initials: "EV", color: "#2ecc71", avatar: 6, playerId: 90005 },
  { name: "Frank", initials: "FR", color: "#f39c12", avatar: 7, playerId: 90006 },
  { name: "Grace", initials: "GR", color: "#1abc9c", avatar: 8, playerId: 90007 },
  { name: "Hank", initials: "HA", color: "#e67e22", avatar: 9, playerId: 90008 },
  { name: "Ivy", initials: "IV", color: "#3498db", avatar: 10, playerId: 90009 },
  { name: "Judy", initials: "JU", color: "#e91e63", avatar: 11, playerId: 90010 },
];

export const pickRandomOpponent = (random: Random): OpponentInfo => pickRandom(OPPONENTS, random)!;

/** Bot win streaks by player id. They are for show: each begins at a number made from the id, and none is saved. */
const botStreakMap = new Map<number, number>();

export function seedBotStreak(playerId: number): number {
  return ((Math.abs(playerId) * 2654435761) >>> 0) % 9;
}

export function getBotWinStreak(playerId: number): number {
  const streak = botStreakMap.get(playerId) ?? seedBotStreak(playerId);
  botStreakMap.set(playerId, streak);
  return streak;
}

export function updateBotStreakAfterMatch(playerId: number, botWon: boolean): void {
  botStreakMap.set(playerId, botWon ? getBotWinStreak(playerId) + 1 : 0);
}
