import { DAY } from "../world";
import type { Player } from "./player";
import { seededRandom } from "./seededRandom";
import { startOfWeek, weekAt } from "./weeks";

export interface Bot {
  id: number;
  name: string;
  avatar: number;
  language: string;
  /** Hours ahead of UTC: people play in their own day. */
  utcOffset: number;
  /** In a usual week. */
  wins: number;
}

const HOMES = {
  AU: { language: "en", utcOffset: 10 },
  BR: { language: "pt", utcOffset: -3 },
  CA: { language: "en", utcOffset: -5 },
  DE: { language: "de", utcOffset: 1 },
  ES: { language: "es", utcOffset: 1 },
  FI: { language: "fi", utcOffset: 2 },
  FR: { language: "fr", utcOffset: 1 },
  GB: { language: "en", utcOffset: 0 },
  IT: { language: "it", utcOffset: 1 },
  JP: { language: "ja", utcOffset: 9 },
  KR: { language: "ko", utcOffset: 9 },
  MX: { language: "es", utcOffset: -6 },
  NL: { language: "nl", utcOffset: 1 },
  PL: { language: "pl", utcOffset: 1 },
  SE: { language: "sv", utcOffset: 1 },
  TR: { language: "tr", utcOffset: 3 },
  US: { language: "en", utcOffset: -6 },
};

/** Name, country and wins in a usual week. The game itself knows the first ten by these ids and avatars. */
const ROSTER: [string, keyof typeof HOMES, number][] = [
  ["Alice", "US", 10],
  ["Bob", "GB", 16],
  ["Charlie", "AU", 10],
  ["Diana", "ES", 29],
  ["Eve", "SE", 6],
  ["Frank", "DE", 40],
  ["Grace", "US", 31],
  ["Hank", "NL", 39],
  ["Ivy", "CA", 13],
  ["Judy", "GB", 35],
  ["Mareike", "DE", 7],
  ["Tidepool", "US", 9],
  ["Okan", "TR", 34],
  ["Yuki", "JP", 11],
  ["Captain Crumb", "GB", 20],
  ["Léa", "FR", 8],
  ["Bruno", "BR", 32],
  ["Saltbeard", "US", 14],
  ["Anneke", "NL", 8],
  ["Mateo", "MX", 51],
  ["Foghorn Fred", "CA", 9],
  ["Giulia", "IT", 11],
  ["Hyun-woo", "KR", 22],
  ["Petra", "PL", 8],
  ["Jonas", "SE", 12],
  ["Barnacle Bea", "AU", 18],
  ["Rafael", "BR", 26],
  ["Nadia", "FR", 5],
  ["Driftwood", "US", 53],
  ["Sanna", "FI", 28],
  ["Kelp Kate", "CA", 4],
  ["Takumi", "JP", 5],
  ["Old Gull", "GB", 5],
  ["Lucía", "ES", 4],
  ["Wiktor", "PL", 6],
  ["Marlin Mo", "US", 27],
  ["Elif", "TR", 12],
  ["Fritz", "DE", 4],
  ["Isla", "GB", 19],
  ["Pedro", "MX", 5],
  ["Starboard Sue", "US", 6],
  ["Chiara", "IT", 9],
  ["Minji", "KR", 44],
  ["Sven", "SE", 5],
  ["Seven Seas Sam", "AU", 55],
  ["Camille", "FR", 23],
  ["Deckhand Dee", "US", 25],
  ["Joost", "NL", 16],
  ["Beatriz", "BR", 42],
  ["Ahti", "FI", 7],
  ["Compass Carl", "DE", 7],
  ["Haruka", "JP", 21],
  ["Rogue Wave", "CA", 17],
  ["Zofia", "PL", 58],
  ["Paolo", "IT", 15],
  ["Admiral Ann", "GB", 37],
  ["Inês", "BR", 46],
  ["Emre", "TR", 20],
  ["Ballast Ben", "US", 48],
  ["Noor", "NL", 14],
];

const FIRST_ID = 90_001;
const AVATARS = 30;

export const BOTS: Bot[] = ROSTER.map(([name, country, wins], index) => ({
  id: FIRST_ID + index,
  name,
  avatar: ((index + 1) % AVATARS) + 1,
  wins,
  ...HOMES[country],
}));

export const findBot = (id: number): Bot | undefined => BOTS[id - FIRST_ID];

/** Half of the bots show an uploaded picture, which new players are to meet first. */
export const hasOwnPicture = (bot: Bot): boolean => bot.id % 2 === 0;

/** As this player sees the bot: never with the player's own face. */
export function botProfile(bot: Bot, { appId, avatarUrl }: Player, now: number): object {
  const avatar = avatarUrl === `Avatar: ${bot.avatar}` ? (bot.avatar % AVATARS) + 1 : bot.avatar;
  return {
    PlayerId: bot.id,
    AppId: appId,
    ScreenName: `${bot.name}#${bot.id % 10_000}`,
    AvatarUrl: hasOwnPicture(bot)
      ? `/assets/avatars/avatar_${String(avatar).padStart(2, "0")}.png`
      : `Avatar: ${avatar}`,
    FriendCode: `F${bot.id}`,
    Level: bot.wins,
    Country: "BOT",
    Language: bot.language,
    HasCustomScreenName: true,
    LastSeenTimestamp: now - (bot.id % 12) * 600,
  };
}

/**
 * How many matches a bot has won between two moments of one week. The wins of a week are drawn once, from
 * the bot and the week, so the count only ever grows, in the bot's waking hours, and needs no timer.
 */
export function winsBetween(bot: Bot, from: number, to: number): number {
  const week = weekAt(from);
  const random = seededRandom("wins", bot.id, week);
  const form = 0.5 + random();
  let wins = 0;
  for (let left = Math.round(bot.wins * form); left > 0; left--) {
    const day = Math.floor(random() * 7);
    const localHour = 8 + 15 * Math.sqrt(random());
    const hour = (localHour - bot.utcOffset + 24) % 24;
    const wonAt = startOfWeek(week) + day * DAY + hour * 3600;
    if (from <= wonAt && wonAt < to) wins++;
  }
  return wins;
}
