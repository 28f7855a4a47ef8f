import { Log } from "../../core/log";
import { type CommandHandler, refuse } from "../commandHandler";
import { plainGrant } from "../grantRecord";
import { applyGrant } from "../grants";

/** Gives the rewards of the levels that the player has reached and now seen. */
export const acknowledgeLevelUp: CommandHandler<"acknowledgeLevelUp"> = (
  { levelConfigId },
  { player, currentTime },
) => {
  const state = player.proto.levelState[levelConfigId];
  if (!state) return refuse(`No level state for config ${levelConfigId}`);
  const { levelIndex, unseenGrants } = state;
  if (state.seenLevelIndex >= levelIndex) return refuse(`No unseen level-up for config ${levelConfigId}`);
  // First, for these rewards may lift the player to the next level.
  state.seenLevelIndex = levelIndex;
  state.unseenGrants = [];
  for (const grant of unseenGrants) applyGrant(player, plainGrant(grant), currentTime);
  Log.Info(`[AcknowledgeLevelUp] acknowledged level ${levelIndex + 1} for config ${levelConfigId}`);
};
