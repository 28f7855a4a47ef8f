import { isProvided, services } from "../../core/services";
import { StatsProp, type StatsProps } from "../../core/stats/stats";
import type { Match } from "./matchRecords";

/** What analytics should know with everything that happens in a match; only what is known. */
export function getMatchProperties(matchOrId: Match | string | null | undefined): StatsProps {
  const match = typeof matchOrId === "string" ? findMatch(matchOrId) : matchOrId;
  const gameId = typeof matchOrId === "string" ? matchOrId : "";
  const known = {
    [StatsProp.game_id]: gameId,
    [StatsProp.level]: playerLevel(),
    ...(match && propertiesOf(match)),
  };
  return Object.fromEntries(Object.entries(known).filter(([, value]) => value));
}

function propertiesOf(match: Match): StatsProps {
  const { createdOn, finishedOn, players, winningPlayers } = match;
  const me = isProvided("social") ? services.social.currentProfile?.playerId : undefined;
  const outcome =
    winningPlayers.length === 0 ? finishedOn && "draw" : winningPlayers.includes(me!) ? "won" : "lost";
  return {
    [StatsProp.game_id]: match.uniqueId,
    [StatsProp.game_mode]: match.formatName,
    [StatsProp.match_source]: match.source,
    [StatsProp.status]: match.status,
    [StatsProp.turns_played]: match.turnCount,
    [StatsProp.opponent_type]: match.isBotMatch ? "bot" : "pvp_random",
    [StatsProp.opponent]: me !== undefined && players.find((player) => player !== me),
    [StatsProp.disposition]: match.conceded
      ? "conceded"
      : match.timedOut
        ? "timed_out"
        : finishedOn && "completed",
    [StatsProp.match_duration_seconds]:
      createdOn && finishedOn > createdOn && Math.round((finishedOn - createdOn) / 1000),
    [StatsProp.result]: me !== undefined && outcome,
  };
}

const findMatch = (id: string) => (isProvided("match") ? services.match.allMatches.get(id) : undefined);

function playerLevel(): number {
  try {
    return services.levels.getPlayerLevel();
  } catch {
    return 0;
  }
}
