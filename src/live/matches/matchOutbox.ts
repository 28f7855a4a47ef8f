import { KeptMap } from "../../core/keptMap";
import {
  type BaseMatchCommand,
  CompleteMatchCommand,
  ConcedeMatchCommand,
  type MatchAnswer,
  UpdateMatchStateCommand,
} from "./matchCommands";

/** The last that happened to a match on this device. */
export type MatchNews =
  | { kind: "move"; state: string }
  /** `winner` is -1 when the player lost, and 0 when nobody won. */
  | { kind: "end"; state: string; winner: number }
  | { kind: "concession"; isEarly: boolean };

/**
 * What the service is still to hear about each match: one thing at a time, and of what piles up only the last.
 * News that doesn't get through waits here for the next attempt, also while the game is closed.
 */
export class MatchOutbox {
  private readonly news = new KeptMap<string, MatchNews>();
  private readonly deliveries = new Map<string, Promise<void>>();

  constructor(
    private readonly post: (command: BaseMatchCommand) => Promise<MatchAnswer | undefined>,
    private readonly onHeard: (answer: MatchAnswer) => void,
  ) {}

  /** Takes up what an earlier run could not send for this player. */
  open(playerId: number): void {
    this.news.open(`__player_${playerId}_match_news`);
  }

  get(matchId: string): MatchNews | undefined {
    return this.news.get(matchId);
  }

  /** Done when the service has heard of it, or could not be reached. */
  async send(matchId: string, news: MatchNews): Promise<void> {
    const waiting = this.news.get(matchId);
    if (news.kind === "move" && waiting && waiting.kind !== "move") return; // the end has the last word
    this.news.set(matchId, news);
    await this.deliver(matchId);
  }

  async sendAll(): Promise<void> {
    await Promise.all([...this.news.keys()].map((matchId) => this.deliver(matchId)));
  }

  private deliver(matchId: string): Promise<void> {
    const delivery = this.deliveries.get(matchId) ?? this.deliverLatest(matchId);
    this.deliveries.set(matchId, delivery);
    return delivery;
  }

  private async deliverLatest(matchId: string): Promise<void> {
    let tried: MatchNews | undefined;
    for (let news = this.news.get(matchId); news && news !== tried; news = this.news.get(matchId)) {
      tried = news;
      const answer = await this.post(commandFor(matchId, news));
      if (!answer || this.news.get(matchId) !== news) continue;
      this.news.delete(matchId);
      this.onHeard(answer);
    }
    this.deliveries.delete(matchId);
  }
}

function commandFor(matchId: string, news: MatchNews): BaseMatchCommand {
  switch (news.kind) {
    case "move":
      return new UpdateMatchStateCommand(matchId, news.state);
    case "end":
      return new CompleteMatchCommand(matchId, news.winner, news.state);
    case "concession":
      return new ConcedeMatchCommand(matchId, news.isEarly);
  }
}
