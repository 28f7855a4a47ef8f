import type { CommandHandler } from "../commandHandler";

/** Bots play by how often the player has won against those that should let them win that often. */
export const incrementBotStats: CommandHandler<"incrementBotStats"> = (
  { desiredWinRate, didWin },
  { player },
) => {
  const { gamesPlayedByBotWinRate, gamesWonByBotWinRate } = player.proto;
  gamesPlayedByBotWinRate[desiredWinRate] = player.getBotGamesPlayed(desiredWinRate) + 1;
  if (didWin) gamesWonByBotWinRate[desiredWinRate] = player.getBotGamesWon(desiredWinRate) + 1;
};
