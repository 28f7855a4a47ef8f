/*
 * Gives the reward of a collection level that the player has reached but not yet collected, and
 * reports what came out of it.
 */
import { services } from "../../core/services";
import { type CommandHandler, refuse } from "../commandHandler";
import { giveGrant, reportGrants, rollLootTableWithReport } from "../grants";
import { lootTableOf } from "../lootTables";

export const claimCollectionLevel: CommandHandler<"claimCollectionLevel"> = (
  { collectionLevel },
  { player, currentTime },
) => {
  const uncollected = player.proto.collectionLevelThresholdsUncollected;
  if (!(collectionLevel in uncollected)) {
    return refuse(`Collection level ${collectionLevel} not available to claim`);
  }
  const reward = services.collectionLevel.collectionLevelUnlocksByLevel.get(collectionLevel);
  if (!reward) return refuse(`No reward found for collection level ${collectionLevel}`);
  // Removed only once a reward is known, so a level without one stays uncollected; from here on a
  // second claim is refused.
  delete uncollected[collectionLevel];
  // A set of dice opened the moment its level was reached.
  if (reward.tileSetUnlockEtid > 0) return;
  const table = lootTableOf(reward.grant);
  const given = table
    ? rollLootTableWithReport(player, table, 1, currentTime, "SingleTimeReward")
    : giveGrant(player, reward.grant, currentTime, "SingleTimeReward");
  // Undefined from giveGrant passes through, and the command then shows nothing.
  return given && reportGrants(given);
};
