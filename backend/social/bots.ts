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

/**
 * Name, country, wins in a usual week, and avatar. Who may meet in a league differ in it. The game itself knows the
 * first ten by these ids and avatars.
 */
const ROSTER: [string, keyof typeof HOMES, number, number][] = [
  ["Alice", "US", 10, 2],
  ["Bob", "GB", 16, 3],
  ["Charlie", "AU", 10, 4],
  ["Diana", "ES", 29, 5],
  ["Eve", "SE", 6, 6],
  ["Frank", "DE", 40, 7],
  ["Grace", "US", 31, 8],
  ["Hank", "NL", 39, 9],
  ["Ivy", "CA", 13, 10],
  ["Judy", "GB", 35, 11],
  ["Mareike", "DE", 7, 20],
  ["Tidepool", "US", 9, 5],
  ["Okan", "TR", 34, 14],
  ["Yuki", "JP", 11, 7],
  ["Captain Crumb", "GB", 20, 18],
  ["Léa", "FR", 8, 17],
  ["Bruno", "BR", 32, 2],
  ["Saltbeard", "US", 14, 13],
  ["Anneke", "NL", 8, 14],
  ["Mateo", "MX", 51, 21],
  ["Foghorn Fred", "CA", 9, 26],
  ["Giulia", "IT", 11, 9],
  ["Hyun-woo", "KR", 22, 15],
  ["Petra", "PL", 8, 11],
  ["Jonas", "SE", 12, 22],
  ["Barnacle Bea", "AU", 18, 28],
  ["Rafael", "BR", 26, 16],
  ["Nadia", "FR", 5, 29],
  ["Driftwood", "US", 53, 19],
  ["Sanna", "FI", 28, 24],
  ["Kelp Kate", "CA", 4, 19],
  ["Takumi", "JP", 5, 3],
  ["Old Gull", "GB", 5, 28],
  ["Lucía", "ES", 4, 13],
  ["Wiktor", "PL", 6, 18],
  ["Marlin Mo", "US", 27, 17],
  ["Elif", "TR", 12, 30],
  ["Fritz", "DE", 4, 27],
  ["Isla", "GB", 19, 27],
  ["Pedro", "MX", 5, 23],
  ["Starboard Sue", "US", 6, 12],
  ["Chiara", "IT", 9, 8],
  ["Minji", "KR", 44, 13],
  ["Sven", "SE", 5, 15],
  ["Seven Seas Sam", "AU", 55, 26],
  ["Camille", "FR", 23, 12],
  ["Deckhand Dee", "US", 25, 29],
  ["Joost", "NL", 16, 19],
  ["Beatriz", "BR", 42, 22],
  ["Ahti", "FI", 7, 16],
  ["Compass Carl", "DE", 7, 24],
  ["Haruka", "JP", 21, 20],
  ["Rogue Wave", "CA", 17, 23],
  ["Zofia", "PL", 58, 25],
  ["Paolo", "IT", 15, 25],
  ["Admiral Ann", "GB", 37, 4],
  ["Inês", "BR", 46, 10],
  ["Emre", "TR", 20, 6],
  ["Ballast Ben", "US", 48, 30],
  ["Noor", "NL", 14, 21],
];

const FIRST_ID = 90_001;

export const BOTS: Bot[] = ROSTER.map(([name, country, wins, avatar], index) => ({
  id: FIRST_ID + index,
  name,
  avatar,
  wins,
  ...HOMES[country],
}));

export const findBot = (id: number): Bot | undefined => BOTS[id - FIRST_ID];

/** Half of the bots show an uploaded picture, which new players are to meet first. */
export const hasOwnPicture = (bot: Bot): boolean => bot.id % 2 === 0;

/** No bot's own: who has the player's face shows this one to them. */
const SPARE_AVATAR = 1;

/** As this player sees the bot: never with the player's own face. */
export function botProfile(bot: Bot, { appId, avatarUrl }: Player, now: number): object {
  const avatar = avatarUrl === `Avatar: ${bot.avatar}` ? SPARE_AVATAR : bot.avatar;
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
