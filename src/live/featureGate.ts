import { services } from "../core/services";
import { gameState } from "../simulation/gameState";

/** Whether a feature is there for the player. One that the content lacks, or that can't be asked about yet, isn't. */
export function isFeatureOpen(templateId: number): boolean {
  try {
    const template = services.content.getTemplateById(templateId);
    if (!template) return false;
    const { requirements } = template.components.feature ?? {};
    return services.requirements.checkVisibleAndUnlocked(requirements, gameState.player, services.time.now)
      .success;
  } catch {
    return false;
  }
}
