import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { type Grant, GrantSchema, GrantType } from "../../schema/generated/game_pb";
import { type CommandHandler, refuse } from "../commandHandler";
import { journeyOf } from "../duelJourney";
import { plainGrant } from "../grantRecord";
import { applyGrant, giveTileParts, reportGrants, rollLootTableWithReport } from "../grants";
import { drawAmount, resolveLootTableByEtid } from "../lootTables";
import type { Player } from "../player";
import { refuseWithoutJourney } from "./duelJourney";

export const claimDuelJourneyRewards: CommandHandler<"claimDuelJourneyRewards"> = (
  { eventId, rewards },
  { player, currentTime },
) => {
  const journey = journeyOf(player, eventId);
  if (!journey) return refuseWithoutJourney(eventId);
  if (journey.rewardsClaimed) return refuse(`Rewards of event ${eventId} already claimed`);
  journey.rewardsClaimed = true;
  const given = rewards.flatMap((grant) => give(player, grant, currentTime));
  Log.Info(`[claimDuelJourneyRewards] Processed ${given.length} grants for event ${eventId}`);
  return reportGrants(given);
};

/** Returns what the player is shown. */
function give(player: Player, grant: Grant, time: Date): Grant[] {
  switch (grant.grantType) {
    case GrantType.LootTableGrant:
    case GrantType.LootGrant: {
      const table = grant.loot ?? resolveLootTableByEtid(grant.grantSubjectId);
      if (table) return rollLootTableWithReport(player, table, 1, time, "DuelJourney");
      Log.Warn(
        `[claimDuelJourneyRewards] Could not resolve loot table for grant subjectId=${grant.grantSubjectId}`,
      );
      return [];
    }
    case GrantType.TilePartGrant:
      return giveTileParts(player, grant, time, "DuelJourney");
    case GrantType.RandomResourceGrant:
      return give(player, withDrawnAmount(grant), time);
    default: {
      const plain = plainGrant(grant);
      applyGrant(player, plain, time, "DuelJourney");
      return [plain];
    }
  }
}

/** The event's bounds may come in either order, and its plain amount doesn't count. */
function withDrawnAmount({ minAmount, maxAmount, grantSubjectId }: Grant): Grant {
  const low = Math.min(minAmount, maxAmount);
  const high = Math.max(minAmount, maxAmount);
  return create(GrantSchema, {
    grantType: GrantType.ResourceGrant,
    grantSubjectId,
    grantAmount: drawAmount({ minAmount: low, maxAmount: high }) ?? low,
  });
}
