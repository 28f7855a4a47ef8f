import { services } from "../../core/services";
import { type Grant, GrantType } from "../../schema/generated/game_pb";
import type { AchievementInfo } from "../../simulation/progression/achievementRecords";

/** An achievement as its row shows it. */
export interface AchievementVM {
  etid: number;
  name: string;
  description: string;
  score: number;
  goalScore: number;
  /** From 0 to 1. */
  progress: number;
  isComplete: boolean;
  isClaimable: boolean;
  displayOrder: number;
  /** Of the tier that the player is at; of the last one when they are through. */
  rewards: { resourceEtid: number; amount: number }[];
  /** The tier pays a chest, which stands for all it pays. */
  chestType?: string;
}

export function buildAchievementVM({ etid, component }: AchievementInfo): AchievementVM {
  const { achievements } = services;
  const { tiers, presentation } = component;
  const { score = 0, tierIndex = 0 } = achievements.getAchievementState(etid) ?? {};
  const goalScore = achievements.getGoalScore(etid);
  const grants = (tiers[tierIndex] ?? tiers.at(-1))?.goals[0]?.rewards ?? [];
  return {
    etid,
    name: achievements.getAchievementName(etid) || "Daily Goal Title",
    description: achievements.getAchievementDescription(etid) || "Daily Goal Desc",
    score,
    goalScore,
    progress: goalScore > 0 ? Math.min(1, score / goalScore) : 0,
    isComplete: achievements.isComplete(etid),
    isClaimable: achievements.isTierClaimable(etid),
    displayOrder: presentation?.displayOrder ?? 0,
    rewards: grants
      .filter(({ grantType }) => grantType === GrantType.ResourceGrant)
      .map(({ grantSubjectId, grantAmount }) => ({ resourceEtid: grantSubjectId, amount: grantAmount })),
    chestType: grants
      .filter(({ grantType }) => grantType === GrantType.LootTableGrant)
      .map(chestTypeOf)
      .at(-1),
  };
}

/** The name of its loot table tells it. */
function chestTypeOf({ grantSubjectId }: Grant): string {
  const name = services.content.resolveEntityName(grantSubjectId) ?? "";
  return ["wood", "silver", "gold"].find((type) => name.includes(`chest_${type}`)) ?? "wood";
}

/** What can be claimed comes first, then what is nearly reached. */
export const sortAchievementVMs = (list: readonly AchievementVM[]): AchievementVM[] =>
  [...list].sort(
    (a, b) =>
      Number(b.isClaimable) - Number(a.isClaimable) ||
      Number(a.isComplete) - Number(b.isComplete) ||
      b.progress - a.progress ||
      a.displayOrder - b.displayOrder,
  );

/** As in "1.5k". */
export function formatAmount(amount: number): string {
  if (amount < 1000) return String(amount);
  return `${amount % 1000 === 0 ? amount / 1000 : (Math.round(amount / 100) / 10).toFixed(1)}k`;
}
