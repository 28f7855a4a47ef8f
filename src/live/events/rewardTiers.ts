import { create } from "@bufbuild/protobuf";
import {
  type Json,
  jsonIn,
  recordReader,
  rejected,
  safeDict,
  safeDictList,
  safeNumber,
  safeString,
} from "../../core/records";
import { services } from "../../core/services";
import { type Grant, GrantSchema, GrantType } from "../../schema/generated/game_pb";

const refuse = (reason: string) => rejected("EventRewardTier", reason);

const readTier = recordReader({
  tierNum: [safeNumber, "TierNum"],
  thresholdType: [safeNumber, "ThresholdType"],
  // Final positions, counted from 0; both belong to the tier.
  startThreshold: [safeNumber, "StartThreshold"],
  endThreshold: [safeNumber, "EndThreshold"],
  startPercentThreshold: [safeNumber, "StartPercentThreshold"],
  endPercentThreshold: [safeNumber, "EndPercentThreshold"],
});

/** What the players in a range of final positions win. */
export interface EventRewardTier extends ReturnType<typeof readTier> {
  /** As the service sent them. */
  rewards: Json | null;
  chestType: string;
  /** Whoever claims the tier gives these to the player. They name content, which must be loaded. */
  getGrantProtos(): Grant[];
}

export function parseEventRewardTier(record: Json): EventRewardTier {
  const rewards = jsonIn(record, "Rewards", () => refuse("failed to parse Rewards JSON string"));
  return {
    ...readTier(record),
    rewards,
    chestType: safeString(rewards ?? {}, "ChestType") || "wood",
    getGrantProtos: () =>
      safeDictList(rewards ?? {}, "Grants")
        .map(toGrant)
        .filter((grant) => grant !== null),
  };
}

/** A reward that can't be given as it is meant is not given at all. */
function toGrant(entry: Json): Grant | null {
  const typeName = safeString(entry, "grantType");
  if (!typeName) return refuse("grant missing grantType");
  const grantType = GrantType[typeName as keyof typeof GrantType];
  if (typeof grantType !== "number" || grantType === GrantType.UnknownGrant) {
    return refuse(`unknown grantType: ${typeName}`);
  }
  const subjectName = safeString(entry, "grantSubjectId");
  const subject = subjectName ? services.content.getTemplateByName(subjectName) : undefined;
  if (subjectName && !subject) return refuse(`could not resolve entity: ${subjectName}`);

  const atLeast0 = (key: string) => Math.max(0, safeNumber(entry, key));
  const loot = safeDict(entry, "loot");
  const lootName = loot && (safeString(loot, "entityTemplate") || subjectName);
  return create(GrantSchema, {
    grantType,
    grantAmount: safeNumber(entry, "grantAmount"),
    grantSubjectId: subject?.proto.entityTemplateId,
    grantSubject: safeString(entry, "grantSubject"),
    expiringSeconds: atLeast0("expiringSeconds"),
    minAmount: atLeast0("minAmount"),
    maxAmount: atLeast0("maxAmount"),
    loot: lootName ? services.content.getTemplateByName(lootName)?.components.lootTable : undefined,
  });
}

/** By final position, counted from 0. */
export const getRewardForPosition = (tiers: EventRewardTier[], position: number): EventRewardTier | null =>
  tiers.find((tier) => tier.startThreshold <= position && position <= tier.endThreshold) ?? null;
