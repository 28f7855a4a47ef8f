/*
 * Gathers the properties that describe a match for analytics, from the match itself or from its
 * id. An id is first looked up among the matches at hand, then the match's own properties are laid
 * over the basic ones, and at the end whatever is falsy is removed. The helpers rely on that last
 * step: they may answer false, 0 or undefined for what they don't know.
 */
import { isProvided, services } from "../../core/services";
import { StatsProp, type StatsProps } from "../../core/stats/stats";
import type { Match } from "./matchRecords";

/** What analytics should know with everything that happens in a match; only what is known. */
export function getMatchProperties(matchOrId: Match | string | null | undefined): StatsProps {
  const isId = typeof matchOrId === "string";
  const match = isId ? findMatch(matchOrId) : matchOrId;
  // The spread comes last so that the match's own id replaces the first game_id. For an id that
  // isn't found the spread adds nothing, and the id is still reported.
  const properties = {
    [StatsProp.game_id]: isId && matchOrId,
    [StatsProp.level]: playerLevel(),
    ...(match && propertiesOf(match)),
  };
  // This drops 0 and empty text as well as false and undefined, so a match without turns has no
  // turns_played at all.
  return Object.fromEntries(Object.entries(properties).filter(([, value]) => value));
}

function propertiesOf(match: Match): StatsProps {
  const { conceded, timedOut, createdOn, finishedOn } = match;
  const me = isProvided("social") ? services.social.currentProfile?.playerId : undefined;
  // A match marked both conceded and timed out counts as conceded. The value is used only if the
  // match is over, as "completed" is also what a running match would get here.
  const end = conceded ? "conceded" : timedOut ? "timed_out" : "completed";
  // The duration is turned from milliseconds into whole seconds: from 1000 to 61400 is 60.4
  // seconds, reported as 60. Without a current profile, neither opponent nor result is given.
  return {
    [StatsProp.game_id]: match.uniqueId,
    [StatsProp.game_mode]: match.formatName,
    [StatsProp.match_source]: match.source,
    [StatsProp.status]: match.status,
    [StatsProp.turns_played]: match.turnCount,
    [StatsProp.opponent_type]: match.isBotMatch ? "bot" : "pvp_random",
    [StatsProp.disposition]: (conceded || timedOut || finishedOn > 0) && end,
    [StatsProp.match_duration_seconds]:
      createdOn > 0 && finishedOn > createdOn && Math.round((finishedOn - createdOn) / 1000),
    ...(me !== undefined && {
      [StatsProp.opponent]: match.players.find((player) => player !== me),
      [StatsProp.result]: resultFor(me, match),
    }),
  };
}

/**
 * The order matters: once somebody has won, anyone not among the winners has lost. Without winners
 * it is a draw if the match has an end time, and otherwise there is no result yet.
 */
function resultFor(me: number, { winningPlayers, finishedOn }: Match): string | undefined {
  if (winningPlayers.includes(me)) return "won";
  if (winningPlayers.length > 0) return "lost";
  return finishedOn > 0 ? "draw" : undefined;
}

const findMatch = (id: string) => (isProvided("match") ? services.match.allMatches.get(id) : undefined);

/**
 * Analytics must not fail because the level can't be had. The 0 returned instead is filtered out
 * by the caller, so no level is reported.
 */
function playerLevel(): number {
  try {
    return services.levels.getPlayerLevel();
  } catch {
    return 0;
  }
}
