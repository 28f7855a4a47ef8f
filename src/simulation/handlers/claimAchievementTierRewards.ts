/*
 * Lets a player claim the current tier of one achievement: the score is checked against the tier's
 * goal, the state moves on to the next tier, and the goal's rewards are given. The goal and its
 * score are read first, because the lookups take only the achievement's id and the state changes
 * right after. Rewards rolled from loot tables come back as the command's result; others are
 * applied without being shown.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { type Grant, GrantType } from "../../schema/generated/game_pb";
import { type CommandHandler, refuse } from "../commandHandler";
import { plainGrant } from "../grantRecord";
import { applyGrant, reportGrants, rollLootTableWithReport } from "../grants";
import { lootTableOf } from "../lootTables";
import type { Player } from "../player";
import { refuseWithoutState } from "./achievements";

export const claimAchievementTierRewards: CommandHandler<"claimAchievementTierRewards"> = (
  { entityTemplateId: etid },
  { player, currentTime },
) => {
  const { achievements } = services;
  const component = achievements.getAchievementInfo(etid)?.component;
  if (!component) return refuse(`Unknown achievement etid: ${etid}`);
  const state = player.proto.achievementStates[etid];
  if (!state) return refuseWithoutState(etid);
  const { tierIndex: tier, score } = state;
  const { tiers, tierReset, recycleTiers } = component;
  if (tier >= tiers.length) return refuse(`Achievement ${etid} already complete`);
  const goal = achievements.getCurrentTierGoal(etid);
  if (!goal) return refuse(`No goal for tier ${tier}`);
  const goalScore = achievements.getGoalScore(etid);
  if (score < goalScore) return refuse(`Score ${score} < goal ${goalScore}`);

  state.lastClaimedTierIndex = tier;
  // With tierReset the surplus carries over: a score of 130 against a goal of 100 leaves 30 for
  // the next tier.
  if (tierReset) state.score = Math.max(0, score - goalScore);
  // With three tiers, claiming index 2 leads back to 0 if tiers recycle; otherwise it stores 3,
  // which the tiers.length check above refuses next time.
  state.tierIndex = recycleTiers && tier + 1 >= tiers.length ? 0 : tier + 1;
  const shown = goal.rewards.flatMap((reward) => give(player, reward, currentTime));
  Stats.Count(StatsAction.achievements_level_up, { [StatsProp.new_value]: state.tierIndex });
  Log.Info(`[ClaimAchievementTier] claimed tier ${tier} for achievement ${etid}`);
  return shown.length > 0 ? reportGrants(shown) : undefined;
};

/** Returns what a chest held, for the player to see it opened. */
function give(player: Player, reward: Grant, time: Date): Grant[] {
  const { grantType, grantSubjectId, grantAmount } = reward;
  if (grantType !== GrantType.LootTableGrant && grantType !== GrantType.LootGrant) {
    applyGrant(player, plainGrant(reward), time, "Achievements");
    return [];
  }
  const table = lootTableOf(reward);
  // An amount of zero still rolls the table once.
  if (table) return rollLootTableWithReport(player, table, grantAmount || 1, time, "Achievements");
  Log.Warn(`[ClaimAchievementTier] Loot table not found for grant subject ${grantSubjectId}`);
  return [];
}
