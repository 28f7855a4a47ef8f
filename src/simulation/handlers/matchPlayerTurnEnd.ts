import { isProvided, services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { takeTurnSeconds } from "../../match/page/turnTimer";
import type { CommandHandler } from "../commandHandler";

export const matchPlayerTurnEnd: CommandHandler<"matchPlayerTurnEnd"> = (
  { matchId },
  { player: { proto } },
) => {
  proto.turnsCompleted++;
  proto.dailyTurnsCompleted++;
  const seconds = takeTurnSeconds();
  Stats.Count(StatsAction.turn_finished, {
    ...(isProvided("match") && services.match.getMatchProperties(matchId)),
    [StatsProp.turns_played]: proto.turnsCompleted,
    ...(seconds !== undefined && { [StatsProp.turn_duration_seconds]: seconds }),
  });
};
