import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { Outbox } from "../../core/outbox";
import { type Json, safeDict, safeDictList, safeList } from "../../core/records";
import { services } from "../../core/services";
import { randomUuid } from "../../platform/runtime";
import { createRewardGrantsCommand } from "../../simulation/commands";
import { resolveMembers } from "../social/leaderboard";
import type { PlayerProfile } from "../social/playerProfile";
import type { BaseSocialCommand } from "../social/socialCommand";
import type { SocialManager } from "../social/socialManager";
import {
  type ClaimLeagueRewardsAnswer,
  ClaimLeagueRewardsCommand,
  IncrementLeagueScoreCommand,
  LeagueAdminCommand,
  type LeagueAnswer,
  RefreshLeagueCommand,
  RegisterLeagueCommand,
} from "./leagueCommands";
import {
  type LeagueConfiguration,
  type LeagueLeaderboard,
  type LeagueReward,
  type LeagueScoringAction,
  type LeagueTier,
  parseLeagueConfiguration,
  parseLeagueLeaderboard,
  parseLeagueReward,
  type SeasonGrant,
} from "./leagueRecords";
import { reportLeagueRankClaim, type SeasonGrants, seasonGrantRecords } from "./seasonRewards";

declare module "../../simulation/outside" {
  interface League extends LeagueManager {}
}

/** With what the season pays. A service may no longer name a season that was claimed. */
interface SeasonClaim extends ClaimLeagueRewardsAnswer {
  won: SeasonGrants;
}

/** The player among their rivals of the season. The service counts and ranks; this keeps what it says. */
export class LeagueManager {
  private readonly standings = signal<LeagueLeaderboard | null>(null);
  private readonly results = signal<LeagueReward[]>([]);
  private readonly rules = signal<LeagueConfiguration | null>(null);
  /** By season. The service knows by the noted token a claim that it gets again. */
  private readonly claims = new Outbox<number, string, SeasonClaim>({
    ask: async (season, token) => {
      const won = this.grantsOf(season);
      const answer = await this.postLeagueCommand(new ClaimLeagueRewardsCommand(season, token));
      return answer && { ...answer, won };
    },
    settle: async (claim, season, token) => {
      if (!claim.successful || claim.won.length === 0) return claim;
      const command = createRewardGrantsCommand(claim.won);
      return (await services.simulation.payDebt(`season_${season}_${token}`, command)) && claim;
    },
  });
  /** Points of which the service may not know, by the tokens of their requests. The next run tells it again. */
  private readonly points = new Outbox<string, number, LeagueAnswer>({
    ask: (token, amount) => this.postLeagueCommand(new IncrementLeagueScoreCommand(amount, token)),
    settle: (answer) => {
      this.loadRewardsFromProfile(answer.rawData); // it may be the first to tell that a season has ended
      return answer;
    },
  });
  private social?: SocialManager;

  /** The player has seen their end in this run. What they couldn't claim then waits on the league's page. */
  readonly celebratedSeasons = new Set<number>();

  /** Told when the names of a leaderboard have come. */
  onLeaderboardUpdated?: ((leaderboard: LeagueLeaderboard) => void) | null;

  get enabled(): boolean {
    return this.rules.value !== null;
  }
  get configuration(): LeagueConfiguration | null {
    return this.rules.value;
  }
  get leaderboard(): LeagueLeaderboard | null {
    return this.standings.value;
  }
  /** Of finished seasons. */
  get rewards(): LeagueReward[] {
    return this.results.value;
  }
  get profile(): PlayerProfile | null {
    return this.social?.currentProfile ?? null;
  }
  get isRegistered(): boolean {
    return this.currentLeague !== "";
  }
  get currentLeague(): string {
    return this.profile?.currentLeague ?? "";
  }
  get leaguePoints(): number {
    return this.profile?.leaguePoints ?? 0;
  }
  get playerSeason(): number {
    return this.profile?.leagueSeason ?? 0;
  }
  get currentTier(): LeagueTier | null {
    return this.getTierByName(this.currentLeague);
  }
  get scoringActions(): LeagueScoringAction[] {
    return this.configuration?.scoringActions ?? [];
  }

  /** Seasons count from 1. */
  get currentSeason(): number {
    if (!this.configuration) return -1;
    const { recurBaseTime, recurSeconds } = this.configuration;
    return Math.floor((services.time.nowSeconds - recurBaseTime) / recurSeconds) + 1;
  }
  /** In seconds. */
  get timeTillNextSeason(): number {
    if (!this.configuration) return 0;
    const { recurBaseTime, recurSeconds } = this.configuration;
    return Math.max(0, recurBaseTime + this.currentSeason * recurSeconds - services.time.nowSeconds);
  }
  get needsSeasonTransition(): boolean {
    return this.isRegistered && this.playerSeason < this.currentSeason;
  }

  async init(social: SocialManager, answer: Json): Promise<boolean> {
    this.social = social;
    const me = this.profile?.playerId ?? 0;
    this.claims.open(`__player_${me}_season_claims`);
    this.points.open(`__player_${me}_league_points`);
    const league = safeDict(answer, "League");
    if (!league) {
      Log.Info("[LeagueManager] no League in init response — disabled");
      return false;
    }
    this.rules.value = parseLeagueConfiguration(league);
    if (!this.enabled) {
      Log.Warn("[LeagueManager] failed to parse LeagueConfiguration");
      return false;
    }
    const leaderboard = safeDict(answer, "LeagueLeaderboard");
    if (leaderboard) this.loadLeaderboard(leaderboard);
    this.loadRewardsFromProfile(answer);
    this.confirmPoints();
    Log.Info(
      `[LeagueManager] initialized — currentSeason=${this.currentSeason}, playerSeason=${this.playerSeason}, tier=${this.currentLeague}`,
    );
    return true;
  }

  loadLeaderboard(record: Json): void {
    const leaderboard = parseLeagueLeaderboard(record, this.profile?.playerId ?? -1);
    if (!leaderboard) {
      Log.Warn("[LeagueManager] failed to parse leaderboard");
      return;
    }
    this.standings.value = leaderboard;
    this.resolveLeaderboardProfiles(leaderboard);
  }

  /** The members are changed in place, and whoever draws the current leaderboard draws it anew. */
  async resolveLeaderboardProfiles(leaderboard: LeagueLeaderboard): Promise<void> {
    if (!this.social || leaderboard.members.length === 0) return;
    await resolveMembers(this.social, leaderboard, "[LeagueManager]");
    this.standings.value = this.standings.value && { ...this.standings.value };
    this.onLeaderboardUpdated?.(leaderboard);
  }

  /** From an answer that holds the player's own record. What was claimed since it was asked for stays claimed. */
  loadRewardsFromProfile(answer: Json): void {
    const player = safeDict(answer, "Player") ?? safeDict(answer, "Me") ?? safeDict(answer, "CurrentPlayer");
    if (!player || !safeList(player, "LeagueRewards")) {
      const missing = player ? "LeagueRewards in player data" : "Player/Me/CurrentPlayer key";
      Log.Info(`[LeagueManager] loadRewardsFromProfile — no ${missing}`);
      return;
    }
    const me = this.profile?.playerId ?? -1;
    const claimed = new Set(this.rewards.filter((reward) => reward.claimed).map(({ season }) => season));
    this.results.value = safeDictList(player, "LeagueRewards")
      .map((record) => parseLeagueReward(record, me))
      .map((reward) => ({ ...reward, claimed: reward.claimed || claimed.has(reward.season) }));
    Log.Info(
      `[LeagueManager] loaded ${this.rewards.length} reward(s), unclaimed=${this.unclaimedRewards.length}`,
    );
  }

  getTierByName(id: string): LeagueTier | null {
    return this.configuration?.tiers.find((tier) => tier.id === id) ?? null;
  }

  getFirstUnclaimedReward(): LeagueReward | null {
    return this.unclaimedRewards[0] ?? null;
  }

  /** Also those that the service has paid without the player hearing of it. */
  private get unclaimedRewards(): LeagueReward[] {
    return this.rewards.filter(({ season, claimed }) => !claimed || this.claims.has(season));
  }

  /** What the season pays. Whoever claims it gives this to the player. */
  getExpectedGrants({ completedLeague, position }: LeagueReward): SeasonGrant[] {
    const bands = this.getTierByName(completedLeague)?.rewardStructure ?? [];
    return bands.find(({ start, end }) => start <= position && position <= end)?.grants ?? [];
  }

  /** The same, as commands take it and dialogs show it. */
  private grantsOf(season: number): SeasonGrants {
    const reward = this.rewards.find((candidate) => candidate.season === season);
    return reward ? seasonGrantRecords(this.getExpectedGrants(reward)) : [];
  }

  calculatePoints(scoringName: string, multiplier = 1): number {
    const action = this.scoringActions.find((candidate) => candidate.scoringName === scoringName);
    return (action?.scoringAmount ?? 0) * multiplier;
  }

  async register(): Promise<boolean> {
    Log.Info("[LeagueManager] registering for leagues");
    const answer = await this.postLeagueCommand(new RegisterLeagueCommand());
    return answer?.successful ?? false;
  }

  async refreshLeaderboard(): Promise<boolean> {
    Log.Info("[LeagueManager] refreshing leaderboard");
    await this.points.sendAll();
    const answer = await this.postLeagueCommand(new RefreshLeagueCommand(this.profile?.playerId ?? 0));
    if (answer) this.loadRewardsFromProfile(answer.rawData);
    if (answer?.leaderboard) {
      this.standings.value = answer.leaderboard;
      await this.resolveLeaderboardProfiles(answer.leaderboard);
    }
    return answer?.successful ?? false;
  }

  async incrementScore(amount: number): Promise<boolean> {
    if (amount <= 0) return false;
    Log.Info(`[LeagueManager] incrementing score by ${amount}`);
    const isCounted = (await this.points.send(randomUuid(), amount))?.successful ?? false;
    if (isCounted) this.addToOwnScore(amount);
    return isCounted;
  }

  /** Some of them may be in the standings already, so these are asked for anew. */
  private async confirmPoints(): Promise<void> {
    if ((await this.points.sendAll()) > 0) await this.refreshLeaderboard();
  }

  /** The service tells the new standings only with the next refresh. */
  private addToOwnScore(amount: number): void {
    const { leaderboard } = this;
    const mine = leaderboard?.members.find((member) => member.playerId === this.profile?.playerId);
    if (!leaderboard || !mine) return;
    mine.score += amount;
    const members = leaderboard.members.toSorted((a, b) => b.score - a.score);
    members.forEach((member, rank) => {
      member.rank = rank;
    });
    this.standings.value = { ...leaderboard, members, myRank: mine.rank };
  }

  async claimReward(season: number): Promise<{ success: boolean; grants: SeasonGrants }> {
    Log.Info(`[LeagueManager] claiming reward for season ${season}`);
    const reward = this.rewards.find((candidate) => candidate.season === season);
    const grants = reward && (await this.settle(season));
    if (!grants) return { success: false, grants: [] };
    reportLeagueRankClaim(reward);
    Log.Info(`[LeagueManager] claimed season ${season} — ${grants.length} grant(s)`);
    return { success: true, grants };
  }

  /** Settles the seasons of a player who has not met the leagues yet: they get what they pay without a ceremony. */
  async claimStaleRewardsSilently(): Promise<void> {
    const stale = this.unclaimedRewards;
    if (stale.length === 0) return;
    let claimed = 0;
    for (const { season } of stale) {
      try {
        if (await this.settle(season)) claimed++;
      } catch (error) {
        Log.Warn(`[LeagueManager] silent claim failed for season ${season}: ${error}`);
      }
    }
    Log.Info(`[LeagueManager] silently claimed ${claimed} stale reward(s)`);
  }

  /** Answers with what the season paid, once the player has it. A refused one was claimed on another device. */
  private async settle(season: number): Promise<SeasonGrants | null> {
    const claim = await this.claims.send(season, this.claims.get(season) ?? randomUuid());
    if (!claim) return null;
    this.results.value = this.rewards.map((result) =>
      result.season === season ? { ...result, claimed: true, rewardGrants: claim.grants } : result,
    );
    return claim.successful ? claim.won : null;
  }

  async adminAction(type: string): Promise<boolean> {
    Log.Info(`[LeagueManager] admin action: ${type}`);
    const answer = await this.postLeagueCommand(new LeagueAdminCommand(type));
    if (!answer?.successful) return false;
    this.results.value = []; // a season that was claimed may have ended once more
    this.loadRewardsFromProfile(answer.rawData);
    Log.Info(`[LeagueManager] after admin '${type}' — ${this.rewards.length} reward(s)`);
    return true;
  }

  /** A profile that an answer brings becomes the player's own, if it is whole. */
  async postLeagueCommand<Answer extends LeagueAnswer>(
    command: BaseSocialCommand<Answer>,
  ): Promise<Answer | null> {
    if (!this.social) {
      Log.Warn("[LeagueManager] not initialized");
      return null;
    }
    const { response } = await this.social.postCommand(command);
    const profile = response?.updatedProfile;
    if (profile?.isValid) this.social.setOwnProfile(profile);
    return response ?? null;
  }
}
