/*
 * Runs the cycles of achievement groups: it deals achievements out, swaps some, clears the group
 * and pays the reward for completing it. The group's state holds the active ids, the claimed flag
 * and the next refresh, while the progress of each achievement lies in `achievementStates` on the
 * same player. Activating or clearing creates a missing group state; swapping and claiming refuse
 * without one.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import {
  type AchievementGroupState,
  AchievementGroupStateSchema,
  AchievementStateSchema,
} from "../../schema/generated/game_pb";
import { timestampFromMs } from "../../schema/timestamp";
import { type CommandContext, type CommandHandler, refuse } from "../commandHandler";
import { plainGrant } from "../grantRecord";
import { giveGrant, reportGrants } from "../grants";
import type { Player } from "../player";

const refuseWithoutState = (groupEtid: number) => refuse(`No group state for ${groupEtid}`);

export const activateAchievementGroup: CommandHandler<"activateAchievementGroup"> = (
  { achievementGroupEtid, achievementEtids, refreshTimestamp },
  context,
) => {
  const group = beginCycle(context.player, achievementGroupEtid, refreshTimestamp);
  // Copied, so that the state doesn't share its list with the command. It is set after
  // `beginCycle`, which empties it.
  group.activeAchievementEtids = [...achievementEtids];
  dealOut(group, achievementEtids, context);
};

export const clearAchievementGroup: CommandHandler<"clearAchievementGroup"> = (
  { achievementGroupEtid, refreshTimestamp },
  { player },
) => {
  beginCycle(player, achievementGroupEtid, refreshTimestamp);
};

export const replaceAchievementsInGroup: CommandHandler<"replaceAchievementsInGroup"> = (
  { achievementGroupEtid, removeAchievementEtids, addAchievementEtids },
  context,
) => {
  const group = context.player.proto.achievementGroupStates[achievementGroupEtid];
  if (!group) return refuseWithoutState(achievementGroupEtid);
  // Achievements that stay keep their progress, for only the added ones are dealt out. From 1, 2,
  // 3, removing 2 and adding 4 leaves 1, 3, 4, and just 4 starts anew.
  const kept = group.activeAchievementEtids.filter((etid) => !removeAchievementEtids.includes(etid));
  group.activeAchievementEtids = [...kept, ...addAchievementEtids];
  dealOut(group, addAchievementEtids, context);
};

/** The reward for all achievements that a group has dealt out. */
export const claimAchievementGroupReward: CommandHandler<"claimAchievementGroupReward"> = (
  { entityTemplateId: groupEtid },
  { player, currentTime },
) => {
  const group = player.proto.achievementGroupStates[groupEtid];
  if (!group) return refuseWithoutState(groupEtid);
  if (group.groupRewardClaimed) return refuse("Group reward already claimed");
  if (!services.achievements.areAllGroupAchievementsComplete(groupEtid)) {
    return refuse("Not all group achievements are complete");
  }
  // Set before the rewards are given, and it is what refuses a second claim. It holds until
  // `beginCycle` clears it.
  group.groupRewardClaimed = true;
  const rewards = services.achievements.getGroupInfo(groupEtid)?.component.groupCompleteRewards ?? [];
  // `plainGrant` drops a reward's own conditions, so these can't withhold it. A reward that can't
  // be given adds nothing to the report.
  const given = rewards.flatMap(
    (reward) => giveGrant(player, plainGrant(reward), currentTime, "Achievements") ?? [],
  );
  Log.Info(`[ClaimAchievementGroupReward] claimed group reward for ${groupEtid}`);
  return reportGrants(given);
};

/** Nothing is dealt out and nothing claimed. The next cycle begins at `refreshTimestamp`; 0 leaves that as it was. */
function beginCycle({ proto }: Player, groupEtid: number, refreshTimestamp: bigint): AchievementGroupState {
  proto.achievementGroupStates[groupEtid] ??= create(AchievementGroupStateSchema);
  const group = proto.achievementGroupStates[groupEtid];
  group.activeAchievementEtids = [];
  group.groupRewardClaimed = false;
  // The command carries seconds as a bigint, and the timestamp is built from milliseconds: 1,000
  // becomes 1,000,000.
  if (refreshTimestamp > 0n) group.refreshTimestamp = timestampFromMs(Number(refreshTimestamp) * 1000);
  return group;
}

/** Each achievement starts anew, whatever the player has scored in it before. */
function dealOut(
  { lastSeenCounter }: AchievementGroupState,
  etids: readonly number[],
  { player: { proto }, currentTime }: CommandContext,
): void {
  for (const etid of etids) {
    // Counts how often the group has dealt out this achievement: 1 the first time, 2 the next.
    // `beginCycle` leaves it alone, so the count runs on across cycles.
    lastSeenCounter[etid] = (lastSeenCounter[etid] ?? 0) + 1;
    // Replaces the whole state, so an old score goes too. The tier indexes start at -1, below the
    // first tier's 0.
    proto.achievementStates[etid] = create(AchievementStateSchema, {
      entityTemplateId: etid,
      notifTierIndex: -1,
      lastClaimedTierIndex: -1,
      createdAt: timestampFromMs(currentTime.getTime()),
    });
  }
}
