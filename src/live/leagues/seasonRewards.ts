/*
 * Turns the outcome of a league season into names for attribution and into records of what was
 * won. One path compares the player's place and leagues with the table below and hands the
 * matching names to `reportOnce`. The other looks up each granted subject through the content
 * service and builds a list for commands and dialogs. The two share no state and can run in either
 * order.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { GrantType } from "../../schema/generated/game_pb";
import { reportOnce } from "../../simulation/milestones";
import type { LeagueReward, SeasonGrant } from "./leagueRecords";

/** What attribution learns of a player who reaches a tier, or ends a season in it among the first five. */
const milestones: Record<string, { reached?: string; topFive: string } | undefined> = {
  Beginner1: { topFive: "top_5_beginner_1" },
  Beginner2: { reached: "league_beginner2", topFive: "top_5_beginner_2" },
  Beginner3: { reached: "league_beginner3", topFive: "top_5_beginner_3" },
  Rookie1: { reached: "league_rookie1", topFive: "top_5_rookie_1" },
  Rookie2: { reached: "league_rookie2", topFive: "top_5_rookie_2" },
  Rookie3: { reached: "league_rookie3", topFive: "top_5_rookie_3" },
  Pro1: { reached: "league_pro1", topFive: "top_5_professional_1" },
  Pro2: { reached: "league_pro2", topFive: "top_5_professional_2" },
  Pro3: { reached: "league_pro3", topFive: "top_5_professional_3" },
  Genius1: { reached: "league_genius1", topFive: "top_5_genius_1" },
  Genius2: { reached: "league_genius2", topFive: "top_5_genius_2" },
  Genius3: { reached: "league_genius3", topFive: "top_5_genius_3" },
  Champion: { reached: "league_champion", topFive: "top_5_champion" },
};

export function reportLeagueRankClaim({
  didPromote,
  newLeague,
  completedLeague,
  position,
}: LeagueReward): void {
  // Promotion goes by the new league, placement by the completed one. Positions count from 0, so 4
  // is still among the first five and a negative one earns nothing. First place in Champion
  // without promotion gives `top_5_champion` and `top_1_champion`.
  const events = [
    didPromote && milestones[newLeague]?.reached,
    position >= 0 && position < 5 && milestones[completedLeague]?.topFive,
    position === 0 && completedLeague === "Champion" && "top_1_champion",
  ];
  // Conditions that failed left `false` here, and leagues without an entry left `undefined`.
  for (const event of events) if (event) reportOnce(event);
}

export type SeasonGrants = ReturnType<typeof seasonGrantRecords>;

/** The rewards of a season as commands take them and dialogs show them. */
export const seasonGrantRecords = (grants: SeasonGrant[]) =>
  grants.flatMap(({ grantSubjectId: name, grantAmount }) => {
    const grantSubjectId = services.content.resolveEntityId(name);
    // Compared with `undefined`, so that an id of 0 would still count as found.
    if (grantSubjectId !== undefined)
      return [{ grantType: GrantType.ResourceGrant, grantSubjectId, grantAmount }];
    Log.Warn(`[LeagueManager] unknown grant subject '${name}' — skipped`);
    return [];
  });
