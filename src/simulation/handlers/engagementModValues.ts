/*
 * Sets, removes or resets the player's engagement mod values, kept by id in player.proto. Both
 * commands that take an id refuse an empty one.
 */
import { type CommandHandler, refuse } from "../commandHandler";

// The factors by which goals follow how much the player plays.

export const setEngagementModValue: CommandHandler<"setEngagementModValue"> = (
  { id, value },
  { player: { proto } },
) => {
  if (!id) return refuse("Engagement mod value id is required");
  proto.engagementModValues[id] = value;
};

export const clearEngagementModValue: CommandHandler<"clearEngagementModValue"> = (
  { id },
  { player: { proto } },
) => {
  if (!id) return refuse("Engagement mod value id is required");
  delete proto.engagementModValues[id];
};

export const forceResetAllEngagementModValues: CommandHandler<"forceResetAllEngagementModValues"> = (
  _,
  { player: { proto } },
) => {
  // Replaces the whole map, so no id has to be known.
  proto.engagementModValues = {};
};
