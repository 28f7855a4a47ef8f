import { Log } from "../../core/log";
import { type CommandHandler, refuse } from "../commandHandler";
import { grantContextFromProto } from "../grantRecord";
import { giveGrant, reportGrants } from "../grants";

/** Gives what a screen has just shown to the player, such as the prize of a wheel. */
export const rewardGrants: CommandHandler<"rewardGrants"> = (
  { rewards, grantContextType },
  { player, currentTime },
) => {
  if (rewards.length === 0) return refuse("RewardGrants has no rewards");
  const context = grantContextFromProto(grantContextType);
  const given = rewards.flatMap((grant) => giveGrant(player, grant, currentTime, context) ?? []);
  Log.Info(`[RewardGrants] Applied ${rewards.length} grants (context=${context})`);
  return reportGrants(given);
};
