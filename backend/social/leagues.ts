/*
 * Runs weekly leagues in which a player competes against a group of bots that is computed, not
 * stored. The standing keeps the player's tier, points and past results; the live leaderboard is
 * worked out afresh from the bots' wins. rollOverSeason has to run before an action, so that the
 * action sees the current season, and it shares finishSeason with the developer action that ends a
 * season early.
 */
import { numberOf, Refusal, textOf } from "../service";
import { secondsOf } from "../world";
import { BOTS, type Bot, winsBetween } from "./bots";
import { GROUP_SIZE, LEAGUE_CONFIGURATION, POINTS_PER_WIN, TIERS } from "./leagueRules";
import {
  isRepeatedRequest,
  type LeagueStanding,
  ownProfileOf,
  type Player,
  type SocialAction,
} from "./player";
import { sample, seededRandom } from "./seededRandom";
import { type Leaderboard, rank } from "./standings";
import { startOfWeek, weekAt } from "./weeks";

const KEPT_RESULTS = 5;

/** Seasons are the weeks, counted from 1. */
const seasonAt = (time: number): number => weekAt(time) + 1;
const startOfSeason = (season: number): number => startOfWeek(season - 1);

export const leagueActions: Record<string, SocialAction> = {
  "League/Register"(player, _body, world) {
    const now = secondsOf(world);
    // An existing standing is kept, so registering twice changes nothing. A newcomer's since is
    // now, not the week's start, so bots' wins from before that moment don't count against them.
    player.league ??= { tier: TIERS[0]!.Id, season: seasonAt(now), points: 0, since: now, results: [] };
    return { Player: ownProfileOf(player) };
  },

  "League/Refresh"(player, _body, world) {
    return {
      Leaderboard: groupStandings(player, requireLeague(player), secondsOf(world)),
      Player: ownProfileOf(player),
    };
  },

  "League/IncrementScore"(player, body) {
    const league = requireLeague(player);
    const amount = numberOf(body, "Amount");
    if (amount <= 0) throw new Refusal();
    // The token is noted even when the amount rounds to nothing: 0.1 passes the check above but
    // adds 0 points.
    if (!isRepeatedRequest(player, textOf(body, "AdToken"))) league.points += Math.round(amount);
    return { Player: ownProfileOf(player) };
  },

  "League/ClaimRewards"(player, body) {
    const season = numberOf(body, "Season");
    const token = textOf(body, "AdToken");
    const league = requireLeague(player);
    const result = league.results.find((candidate) => candidate.Season === season);
    league.claims ??= {};
    // A first claim passes with any token. Once claimed, only the same token gets the grants
    // again, and a season without a kept result is refused.
    if (!result || (result.Claimed && league.claims[season] !== token)) throw new Refusal();
    result.Claimed = true;
    league.claims[season] = token;
    return { Grants: rewardsFor(result.CompletedLeague, result.Position), Player: ownProfileOf(player) };
  },

  /** For the developer tools of the game. */
  "League/AdminAction"(player, body, world) {
    const league = requireLeague(player);
    switch (textOf(body, "AdminActionType")) {
      case "FillLeagueWithBots":
        break; // every group is full from its start
      case "SimulateEnd":
        finishSeason(player, league, secondsOf(world), secondsOf(world));
        break;
      case "AddLeagueTier":
        league.tier = tierBeside(league.tier, 1);
        break;
      case "SubLeagueTier":
        league.tier = tierBeside(league.tier, -1);
        break;
      default:
        throw new Refusal();
    }
    return { Player: ownProfileOf(player) };
  },
};

export function describeLeague(player: Player, now: number): object {
  if (!player.league) return { League: LEAGUE_CONFIGURATION };
  return { League: LEAGUE_CONFIGURATION, LeagueLeaderboard: groupStandings(player, player.league, now) };
}

/** Settles the player's last season once it is over. Seasons missed altogether give no result of their own. */
export function rollOverSeason(player: Player, now: number): void {
  const { league } = player;
  if (!league || league.season >= seasonAt(now)) return;
  // Bots' wins stop at the end of the player's own season, while the new standing starts with the
  // current week. Someone last seen in season 107 who returns in 110 gets a result for 107,
  // measured up to the start of 108. The season is raised only afterwards, because finishSeason
  // still reads the old one.
  finishSeason(player, league, startOfSeason(league.season + 1), startOfSeason(seasonAt(now)));
  league.season = seasonAt(now);
}

function finishSeason(player: Player, league: LeagueStanding, endedOn: number, nextSince: number): void {
  const tier = TIERS.find((candidate) => candidate.Id === league.tier)!;
  const standings = groupStandings(player, league, endedOn);
  const position = standings.MyPosition;
  // Positions count from 0: with 5 up and 5 down, 0 to 4 promote, 15 to 19 demote and the rest
  // stay.
  const step = position < tier.PromotionCount ? 1 : position >= GROUP_SIZE - tier.DemotionCount ? -1 : 0;
  const result = {
    Claimed: false,
    Season: league.season,
    Position: position,
    CompletedLeague: league.tier,
    NewLeague: tierBeside(league.tier, step),
    DidPromote: step > 0,
    DidDemote: step < 0,
    FinalLeaderboard: standings,
  };
  // SimulateEnd can end a season that is still running, so a later result for the same season
  // replaces the earlier one.
  const others = league.results.filter((candidate) => candidate.Season !== league.season);
  league.results = [...others, result].slice(-KEPT_RESULTS);
  league.tier = result.NewLeague;
  league.points = 0;
  league.since = nextSince;
}

function groupStandings(player: Player, league: LeagueStanding, now: number): Leaderboard {
  const step = TIERS.findIndex((tier) => tier.Id === league.tier);
  const rows = groupBots(player, league, step).map((bot) => ({
    PlayerId: bot.id,
    Score: POINTS_PER_WIN * winsBetween(bot, league.since, now),
  }));
  return rank(
    league.season * 100 + step,
    [...rows, { PlayerId: player.id, Score: league.points }],
    player.id,
  );
}

/** The higher the tier, the more its bots play. */
function groupBots(player: Player, league: LeagueStanding, step: number): Bot[] {
  const pool = 26;
  // The pool slides along the bots sorted by wins: the lowest tier takes the 26 with the fewest,
  // the highest the 26 with the most.
  const first = Math.round((step / (TIERS.length - 1)) * (BOTS.length - pool));
  const candidates = BOTS.toSorted((a, b) => a.wins - b.wins).slice(first, first + pool);
  // Seeded by player and season, so refreshing within a tier draws the same 19 opponents again.
  return sample(candidates, GROUP_SIZE - 1, seededRandom("group", player.id, league.season));
}

function requireLeague(player: Player): LeagueStanding {
  if (!player.league) throw new Refusal();
  return player.league;
}

function tierBeside(id: string, step: number): string {
  const index = TIERS.findIndex((tier) => tier.Id === id) + step;
  // Held within the ladder: a step up from Champion stays at Champion.
  return TIERS[Math.min(Math.max(index, 0), TIERS.length - 1)]!.Id;
}

function rewardsFor(tierId: string, position: number): object[] {
  const bands = TIERS.find((tier) => tier.Id === tierId)!.Rewards.Tiers;
  const band = bands.find(
    ({ StartThreshold, EndThreshold }) => StartThreshold <= position && position <= EndThreshold,
  );
  // Positions from 10 on fall in no band and get an empty list.
  return band?.Rewards.Grants ?? [];
}
