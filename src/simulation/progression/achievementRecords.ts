/*
 * Turns the content templates tagged as achievements and as groups into records that pair a
 * template's ids with its component. Achievements are read first, because a group finds its
 * members through the group id that each achievement carries. The readers build fresh arrays on
 * each call and keep nothing.
 */
import type { ContentTemplate } from "../../core/content/contentManager";
import { services } from "../../core/services";
import type { AchievementComponent, AchievementGroupComponent } from "../../schema/generated/game_pb";

interface Info<Component> {
  etid: number;
  /**
   * The template's own id as text, not the name that players see.
   */
  name: string;
  template: ContentTemplate;
  component: Component;
}

export interface AchievementInfo extends Info<AchievementComponent> {
  /** The group that deals it out; 0 for an achievement that the player always has. */
  groupEtid: number;
}

export interface AchievementGroupInfo extends Info<AchievementGroupComponent> {
  /**
   * The pool that a refresh picks from, not what is dealt out now; empty when no achievement
   * points to the group.
   */
  memberEtids: number[];
}

const infoOf = <Component>(template: ContentTemplate, component: Component): Info<Component> => ({
  etid: template.proto.entityTemplateId,
  name: template.entityTemplateId,
  template,
  component,
});

export const readAchievements = (): AchievementInfo[] =>
  services.content.getTemplatesByTag("Achievement").flatMap((template) => {
    const { achievement } = template.components;
    // The tag alone isn't enough: without the component there would be nothing to score or claim.
    if (!achievement) return [];
    return [{ ...infoOf(template, achievement), groupEtid: achievement.achievementGroupEtid }];
  });

export const readGroups = (achievements: readonly AchievementInfo[]): AchievementGroupInfo[] =>
  services.content.getTemplatesByTag("AchievementGroup").flatMap((template) => {
    const { achievementGroup } = template.components;
    if (!achievementGroup) return [];
    const info = infoOf(template, achievementGroup);
    const members = achievements.filter(({ groupEtid }) => groupEtid === info.etid);
    return [{ ...info, memberEtids: members.map(({ etid }) => etid) }];
  });

export const isRegular = ({ groupEtid, template }: AchievementInfo): boolean =>
  groupEtid === 0 && !template.components.seasonalAchievement;

/** Under it stands the factor for the goals of an achievement that follows how much the player plays. */
export function engagementKeyOf({ template }: AchievementInfo): string | undefined {
  const { engagementMod } = template.components;
  // An empty key also falls back to "ach", which `??` would not do.
  return engagementMod && (engagementMod.key || "ach");
}
