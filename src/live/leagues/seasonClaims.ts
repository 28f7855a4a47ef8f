import { signal } from "@preact/signals";
import { KeptMap } from "../../core/keptMap";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { randomUuid } from "../../platform/runtime";
import { createRewardGrantsCommand } from "../../simulation/commands";
import { ClaimLeagueRewardsCommand } from "./leagueCommands";
import type { LeagueReward } from "./leagueRecords";
import type { SeasonGrants } from "./seasonRewards";

type Ask = (
  command: ClaimLeagueRewardsCommand,
) => Promise<ReturnType<ClaimLeagueRewardsCommand["parseResponse"]> | null>;

/**
 * Claims what seasons pay and gives it to the player. Where only the one or the other succeeds, the next claim does what
 * is left. Nobody gets a season twice, however many ask for it at once.
 */
export class SeasonClaims {
  /** Tokens of claims that the service has not answered, by season. It knows by them a claim that it gets again. */
  private readonly unanswered = new KeptMap<number, string>();
  /** Claimed on another device since this one started. */
  private readonly refused = signal<ReadonlySet<number>>(new Set());
  /** What the service has paid and the player hasn't got yet. */
  private readonly paid = new Map<number, unknown[]>();
  private readonly running = new Map<number, Promise<unknown[] | null>>();

  constructor(private readonly ask: Ask) {}

  open(playerId: number): void {
    this.unanswered.open(`__player_${playerId}_season_claims`);
  }

  /** Whether the player can still get something for it, also where the service has paid without his hearing of it. */
  isOpen({ season, claimed }: LeagueReward): boolean {
    return !this.refused.value.has(season) && (!claimed || this.unanswered.has(season));
  }

  /** Answers with what the service names as paid, once the player has the grants. */
  settle(season: number, grants: SeasonGrants): Promise<unknown[] | null> {
    const running =
      this.running.get(season) ?? this.payOut(season, grants).finally(() => this.running.delete(season));
    this.running.set(season, running);
    return running;
  }

  private async payOut(season: number, grants: SeasonGrants): Promise<unknown[] | null> {
    const paid = this.paid.get(season) ?? (await this.claim(season));
    if (!paid) return null;
    this.paid.set(season, paid);
    if (grants.length > 0) {
      const result = await services.simulation.enqueue(createRewardGrantsCommand(grants));
      if (!result.successful) {
        Log.Warn(`[LeagueManager] RewardGrants failed: ${result.errorMessage}`);
        return null;
      }
    }
    this.paid.delete(season);
    return paid;
  }

  private async claim(season: number): Promise<unknown[] | null> {
    const token = this.unanswered.get(season) ?? randomUuid();
    this.unanswered.set(season, token);
    const answer = await this.ask(new ClaimLeagueRewardsCommand(season, token));
    if (!answer) return null;
    this.unanswered.delete(season);
    if (answer.successful) return answer.grants;
    this.refused.value = new Set(this.refused.value).add(season);
    return null;
  }
}
