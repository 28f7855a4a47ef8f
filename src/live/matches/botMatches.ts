import { runtime } from "../../platform/runtime";
import type { MatchParticipant } from "./matchParticipant";
import { type Match, MatchStatus } from "./matchRecords";

// Opponents challenge the player at all hours. The service keeps these matches until their time has come; the game
// sees to it that there always are some.

const HOUR = 3600;
/** With so many scheduled matches, nothing more is done. */
export const MAX_SCHEDULED_BOTS = 25;
const WANTED_WAITING = 3;
const AT_ONCE = -10;

/** Within how many seconds each kind of match should be due, and the delays between which a new one is drawn. */
const windows = {
  early: { from: 0, until: 4 * HOUR, delays: [HOUR, 4 * HOUR] },
  day: { from: 0, until: 24 * HOUR, delays: [13 * HOUR, 24 * HOUR] },
  secondDay: { from: 24 * HOUR, until: 48 * HOUR, delays: [25 * HOUR, 48 * HOUR] },
} as const;

type Window = (typeof windows)[keyof typeof windows];

interface BotMatchPlan {
  /** In seconds, for each match that is to be scheduled. */
  delays: number[];
  /** The one match of a newcomer's first hours is among what was chosen. */
  includesEarlyMatch: boolean;
}

/** `now` in seconds since 1970. */
export function planBotMatches(
  participant: MatchParticipant,
  matches: Iterable<Match>,
  now: number,
  { hadEarlyMatch, gamesStarted }: { hadEarlyMatch: boolean; gamesStarted: number },
): BotMatchPlan {
  const isMissing = ({ from, until }: Window) =>
    !participant.scheduledBotMatches.some(({ firesOn }) => firesOn - now >= from && firesOn - now < until);
  const includesEarlyMatch = !hadEarlyMatch && isMissing(windows.early);
  const wanted = [
    ...(includesEarlyMatch ? [windows.early] : []),
    ...[windows.day, windows.secondDay].filter(isMissing),
  ];

  const running = [...matches].filter((match) => match.status === MatchStatus.InProgress);
  const isBusy = running.length >= 3 || running.filter((match) => match.isBotMatch).length > 1;
  const later = isBusy ? [] : wanted.map(({ delays: [min, max] }) => randomIntInRange(min, max));

  const waiting = running.filter((match) => match.activePlayer === participant.playerId).length;
  let atOnce = gamesStarted >= 2 ? Math.max(0, WANTED_WAITING - waiting) : 0;
  if (running.length === 0) atOnce = Math.max(1, atOnce);
  return { delays: [...Array<number>(atOnce).fill(AT_ONCE), ...later], includesEarlyMatch };
}

/** `max` itself never comes. */
const randomIntInRange = (min: number, max: number) => min + Math.floor(runtime.random() * (max - min));
