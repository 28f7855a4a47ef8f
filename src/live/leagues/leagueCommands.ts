/*
 * Shapes the requests that the league code sends and reads their answers into typed records. Each
 * concrete command hands its action and own fields to one shared base, whose reading of the
 * verdict and profile the refresh and the claim extend with a leaderboard or grants. Score and
 * claim requests take their token from the caller, so that a repeat can carry the same one.
 */
import { type Json, safeDict, safeList } from "../../core/records";
import type { ServiceAnswer } from "../../core/transport";
import { randomUuid } from "../../platform/runtime";
import { type PlayerProfile, parsePlayerProfile } from "../social/playerProfile";
import { BaseSocialCommand, readVerdict } from "../social/socialCommand";
import { type LeagueLeaderboard, parseLeagueLeaderboard } from "./leagueRecords";

export interface LeagueAnswer extends ServiceAnswer {
  updatedProfile: PlayerProfile | null;
  rawData: Json;
}

abstract class BaseLeagueCommand extends BaseSocialCommand<LeagueAnswer> {
  constructor(leagueAction: string, ownBody: Json = {}) {
    super("League", ownBody, [["LeagueAction", leagueAction]]);
  }

  parseResponse(answer: Json): LeagueAnswer {
    const profile = safeDict(answer, "Player");
    // Without a "Player" record the profile is null. The whole answer stays in `rawData`, because
    // the manager reads the season rewards from it.
    return {
      ...readVerdict(answer),
      updatedProfile: profile && parsePlayerProfile(profile),
      rawData: answer,
    };
  }
}

export class RegisterLeagueCommand extends BaseLeagueCommand {
  constructor() {
    super("Register");
  }
}

export class RefreshLeagueCommand extends BaseLeagueCommand {
  constructor(private readonly myPlayerId: number) {
    // Each refresh makes a token of its own, which isn't kept for a repeat.
    super("Refresh", { AdToken: randomUuid() });
  }

  parseResponse(answer: Json): LeagueAnswer & { leaderboard: LeagueLeaderboard | null } {
    const record = safeDict(answer, "Leaderboard");
    return {
      ...super.parseResponse(answer),
      leaderboard: record && parseLeagueLeaderboard(record, this.myPlayerId),
    };
  }
}

// By the token of a request that pays, the service knows it when it comes again.

export class IncrementLeagueScoreCommand extends BaseLeagueCommand {
  constructor(amount: number, token: string) {
    super("IncrementScore", { AdToken: token, Amount: amount });
  }
}

export interface ClaimLeagueRewardsAnswer extends LeagueAnswer {
  /** As the service lists them. */
  grants: unknown[];
}

export class ClaimLeagueRewardsCommand extends BaseLeagueCommand {
  constructor(season: number, token: string) {
    super("ClaimRewards", { AdToken: token, Season: season });
  }

  parseResponse(answer: Json): ClaimLeagueRewardsAnswer {
    // A missing list becomes an empty one, so whoever settles the claim can store it without a
    // check.
    return { ...super.parseResponse(answer), grants: safeList(answer, "Grants") ?? [] };
  }
}

/** For developers: "FillLeagueWithBots", "SimulateEnd", "AddLeagueTier" or "SubLeagueTier". */
export class LeagueAdminCommand extends BaseLeagueCommand {
  constructor(adminActionType: string) {
    super("AdminAction", { AdminActionType: adminActionType });
  }
}
