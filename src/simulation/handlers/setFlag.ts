/*
 * Sets a named flag on the player and refuses an empty name.
 */
import { type CommandHandler, refuse } from "../commandHandler";

export const setFlag: CommandHandler<"setFlag"> = ({ flagName, flagValue }, { player }) => {
  if (!flagName) return refuse("Flag name is required");
  player.setFlag(flagName, flagValue);
};
