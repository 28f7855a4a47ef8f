import { services } from "../core/services";
import type { Requirement, RequirementSet } from "../schema/generated/game_pb";
import { gameState } from "./gameState";

/**
 * Whether a feature is there for the player. One that the content lacks, or that can't be asked about yet, isn't.
 * What the game itself brings up needs `checkUnlock` only: the player need not see a way to it.
 */
export function isFeatureOpen(
  templateId: number,
  check: "checkVisibleAndUnlocked" | "checkUnlock" = "checkVisibleAndUnlocked",
): boolean {
  try {
    const template = services.content.getTemplateById(templateId);
    if (!template) return false;
    const { requirements } = template.components.feature ?? {};
    return services.requirements[check](requirements, gameState.player, services.time.now).success;
  } catch {
    return false;
  }
}

/** Whether the player meets these now. */
export const meetsAll = (requirements: readonly Requirement[] | undefined): boolean =>
  services.requirements.checkRequirements(requirements, gameState.player, services.time.now).success;

/** Whether something with these conditions is there for the player now. */
export const isOpenNow = (conditions: RequirementSet | undefined): boolean =>
  services.requirements.checkVisibleAndUnlocked(conditions, gameState.player, services.time.now).success;
