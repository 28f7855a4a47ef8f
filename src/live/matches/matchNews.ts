import {
  type BaseMatchCommand,
  CompleteMatchCommand,
  ConcedeMatchCommand,
  UpdateMatchStateCommand,
} from "./matchCommands";

/** The last that happened to a match on this device. */
export type MatchNews =
  | { kind: "move"; state: string }
  /** `winner` is -1 when the player lost, and 0 when nobody won. */
  | { kind: "end"; state: string; winner: number }
  | { kind: "concession"; isEarly: boolean };

export function commandFor(matchId: string, news: MatchNews): BaseMatchCommand {
  switch (news.kind) {
    case "move":
      return new UpdateMatchStateCommand(matchId, news.state);
    case "end":
      return new CompleteMatchCommand(matchId, news.winner, news.state);
    case "concession":
      return new ConcedeMatchCommand(matchId, news.isEarly);
  }
}

/** Whether the player has moved on elsewhere since: then this move is history. */
export const isOvertaken = (news: MatchNews, { serializedGameState }: { serializedGameState: string }) =>
  news.kind === "move" && turnsIn(serializedGameState) > turnsIn(news.state);

/** A state that can't be read has none. */
export function turnsIn(state: string): number {
  try {
    return JSON.parse(state).turns.length;
  } catch {
    return 0;
  }
}
