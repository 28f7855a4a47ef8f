/*
 * Gives the rewards listed in the command for a duel journey, once per journey, and reports all
 * that was given. Random resource grants are first turned into plain resource grants with a drawn
 * amount; the others go on with their type unchanged.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { type Grant, GrantSchema, GrantType } from "../../schema/generated/game_pb";
import { type CommandHandler, refuse } from "../commandHandler";
import { journeyOf } from "../duelJourney";
import { plainGrant } from "../grantRecord";
import { giveGrant, reportGrants } from "../grants";
import { drawAmount } from "../lootTables";
import { refuseWithoutJourney } from "./duelJourney";

export const claimDuelJourneyRewards: CommandHandler<"claimDuelJourneyRewards"> = (
  { eventId, rewards },
  { player, currentTime },
) => {
  const journey = journeyOf(player, eventId);
  if (!journey) return refuseWithoutJourney(eventId);
  if (journey.rewardsClaimed) return refuse(`Rewards of event ${eventId} already claimed`);
  journey.rewardsClaimed = true;
  const given = rewards.flatMap((reward) => {
    const grant = reward.grantType === GrantType.RandomResourceGrant ? withDrawnAmount(reward) : reward;
    // A reward that yields nothing adds no entry, so the count logged below covers only grants
    // that were given.
    return giveGrant(player, plainGrant(grant), currentTime, "DuelJourney") ?? [];
  });
  Log.Info(`[claimDuelJourneyRewards] Processed ${given.length} grants for event ${eventId}`);
  return reportGrants(given);
};

/** The event's bounds may come in either order, and its plain amount doesn't count. */
function withDrawnAmount({ minAmount, maxAmount, grantSubjectId }: Grant): Grant {
  // Bounds of 50 and 20 become 20 to 50; if nothing is drawn, the lower bound is the amount.
  const low = Math.min(minAmount, maxAmount);
  const high = Math.max(minAmount, maxAmount);
  return create(GrantSchema, {
    grantType: GrantType.ResourceGrant,
    grantSubjectId,
    grantAmount: drawAmount({ minAmount: low, maxAmount: high }) ?? low,
  });
}
