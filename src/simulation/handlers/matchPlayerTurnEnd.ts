/*
 * Counts a finished turn in both the lifetime and daily totals.
 */
import type { CommandHandler } from "../commandHandler";

export const matchPlayerTurnEnd: CommandHandler<"matchPlayerTurnEnd"> = (_, { player: { proto } }) => {
  proto.turnsCompleted++;
  proto.dailyTurnsCompleted++;
};
