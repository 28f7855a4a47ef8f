import { signal } from "@preact/signals";
import { Outbox } from "../../core/outbox";
import { services } from "../../core/services";
import { randomUuid } from "../../platform/runtime";
import { createRewardGrantsCommand } from "../../simulation/commands";
import { ClaimLeagueRewardsCommand } from "./leagueCommands";
import type { LeagueReward } from "./leagueRecords";
import type { SeasonGrants } from "./seasonRewards";

type Answer = ReturnType<ClaimLeagueRewardsCommand["parseResponse"]>;

/** Claims what seasons pay and gives it to the player: once, however often it is asked for. */
export class SeasonClaims {
  /** By season. The service knows by the noted token a claim that it gets again. */
  private readonly claims = new Outbox<number, string, Answer>({
    ask: (season, token) => this.ask(new ClaimLeagueRewardsCommand(season, token)),
    settle: async (answer, season, token) => {
      const grants = this.grantsFor(season);
      if (!answer.successful) this.refused.value = new Set(this.refused.value).add(season);
      if (!answer.successful || grants.length === 0) return answer;
      const command = createRewardGrantsCommand(grants);
      return (await services.simulation.payDebt(`season_${season}_${token}`, command)) && answer;
    },
  });
  /** Claimed on another device since this one started. */
  private readonly refused = signal<ReadonlySet<number>>(new Set());

  constructor(
    private readonly ask: (command: ClaimLeagueRewardsCommand) => Promise<Answer | null>,
    private readonly grantsFor: (season: number) => SeasonGrants,
  ) {}

  open(playerId: number): void {
    this.claims.open(`__player_${playerId}_season_claims`);
  }

  /** Whether the player can still get something for it, also where the service has paid without their hearing of it. */
  isOpen({ season, claimed }: LeagueReward): boolean {
    return !this.refused.value.has(season) && (!claimed || this.claims.has(season));
  }

  /** Answers with what the service names as paid, once the player has it. */
  async settle(season: number): Promise<unknown[] | null> {
    const answer = await this.claims.send(season, this.claims.get(season) ?? randomUuid());
    return answer?.successful ? answer.grants : null;
  }
}
