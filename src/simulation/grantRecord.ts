import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { type Grant, GrantSchema, GrantType } from "../schema/generated/game_pb";

/** A reward as code writes it down. Every `Grant` of the content is one as it stands. */
export type GrantRecord = MessageInitShape<typeof GrantSchema>;

/** What a grant gives, without its conditions and its picture. */
export const plainGrant = (grant: Grant): Grant =>
  create(GrantSchema, {
    grantType: grant.grantType,
    grantSubjectId: grant.grantSubjectId,
    grantSubject: grant.grantSubject,
    grantAmount: grant.grantAmount,
    minAmount: grant.minAmount,
    maxAmount: grant.maxAmount,
    expiringSeconds: grant.expiringSeconds,
    loot: grant.loot,
  });

/** One grant for each resource among them, in the order of their first appearance. */
export function sumByResource(
  grants: readonly Pick<Grant, "grantType" | "grantSubjectId" | "grantAmount">[],
): Grant[] {
  const sums = new Map<number, number>();
  for (const { grantType, grantSubjectId, grantAmount } of grants) {
    if (grantType !== GrantType.ResourceGrant) continue;
    sums.set(grantSubjectId, (sums.get(grantSubjectId) ?? 0) + grantAmount);
  }
  return [...sums].map(([grantSubjectId, grantAmount]) =>
    create(GrantSchema, { grantType: GrantType.ResourceGrant, grantSubjectId, grantAmount }),
  );
}

/** Why something was granted or taken, as analytics reports it. Commands carry the position in this list. */
const labels = [
  "Unknown",
  "Admin",
  "LootTable",
  "SingleTimeReward",
  "FTUE",
  "ResourceConversion",
  "IAP",
  "Subscription",
  "Shop",
  "PromoCode",
  "W2E",
  "AdLadder",
  "SocialRequest",
  "SocialResponse",
  "MOTD",
  "Event",
  "Xpromo",
  "League",
  "Achievements",
  "LevelUp",
  "LevelSyncing",
  "LeagueBooster",
  "WinStakesMatch",
  "DepositTableStakes",
  "RegeneratingResource",
  "SeasonalAchievementContinue",
  "SeasonalLeaderboardReward",
  "DuelJourney",
  "BonusWord",
  "MainWord",
  "ClaimStageReward",
  "CompleteLevel",
  "RevealLetterCommand",
  "RedeemCoin",
  "ProgressiveIAP",
  "ResourceRequirement",
  "ExpiredResource",
  "GrantResourceCommand",
  "ScratchCardClaim",
  "Roulette",
  "InfiniteRoulette",
] as const;

export type GrantContextType = (typeof labels)[number];

/** A screen may also name its own reason, such as "prize_wheel". */
export type GrantContext = GrantContextType | (string & {});

export const grantContextFromProto = (index: number): GrantContextType => labels[index] ?? "Unknown";

export const grantContextToProto = (context: GrantContextType): number => labels.indexOf(context);
