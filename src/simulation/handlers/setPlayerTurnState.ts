import { type CommandHandler, refuse } from "../commandHandler";

/** Keeps the turn that the player is in, so that they come back to it; without a text it is over. */
export const setPlayerTurnState: CommandHandler<"setPlayerTurnState"> = (
  { matchId, serializedState },
  { player: { proto } },
) => {
  if (!matchId) return refuse("match_id is required");
  if (serializedState) proto.playerTurnStates[matchId] = serializedState;
  else delete proto.playerTurnStates[matchId];
};
