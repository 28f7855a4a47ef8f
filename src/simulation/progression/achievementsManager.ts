import { Log } from "../../core/log";
import { shared, whenTrue } from "../../core/once";
import { services } from "../../core/services";
import { contentText, Loc, locSheetName } from "../../core/texts/loc";
import {
  type AchievementGroupState,
  AchievementScoreActionType,
  type AchievementState,
  type AchievementTierGoal,
} from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { createActivateAchievementGroupCommand, createClearAchievementGroupCommand } from "../commands";
import { isFeatureOpen, meetsAll } from "../featureGate";
import { gameState } from "../gameState";
import { playerChanges } from "../playerChanges";
import { chooseMembers, getCycle } from "./achievementGroups";
import {
  type AchievementGroupInfo,
  type AchievementInfo,
  engagementKeyOf,
  isRegular,
  readAchievements,
  readGroups,
} from "./achievementRecords";
import { scoreAchievements } from "./scoreAchievements";

declare module "../../core/services" {
  interface Services {
    achievements: AchievementsManager;
  }
}

/**
 * What there is to achieve, and how far the player is. Some achievements stand for good; groups, such as the goals of
 * the day, deal out a few at a time. Progress itself changes by commands only.
 */
export class AchievementsManager {
  private readonly achievements = new Map<number, AchievementInfo>();
  private readonly groups = new Map<number, AchievementGroupInfo>();

  async init(): Promise<void> {
    for (const info of readAchievements()) this.achievements.set(info.etid, info);
    for (const info of readGroups(this.getAllAchievements())) this.groups.set(info.etid, info);
    const regular = this.getAllAchievements().filter(isRegular).length;
    Log.Info(
      `[AchievementsManager] loaded ${this.achievements.size} achievements, ${this.groups.size} groups, ${regular} regular`,
    );
    this.scoreOpenAppNewDayIfNeeded().then(() => this.countFirstDay());
    services.time.onOffsetChanged(() => this.followClock());
  }

  isFeatureUnlocked(): boolean {
    return isFeatureOpen(KnownETs.FeatureAchievements);
  }

  // Achievements

  getAchievementInfo(etid: number): AchievementInfo | undefined {
    return this.achievements.get(etid);
  }

  getAllAchievements(): AchievementInfo[] {
    return [...this.achievements.values()];
  }

  getAchievementState(etid: number): AchievementState | undefined {
    return gameState.player.proto.achievementStates[etid];
  }

  isActive(etid: number): boolean {
    const info = this.achievements.get(etid);
    return info !== undefined && meetsAll(info.component.requirements);
  }

  /** Nothing is left to reach. */
  isComplete(etid: number): boolean {
    const { tiers, recycleTiers } = this.achievements.get(etid)?.component ?? {};
    const state = this.getAchievementState(etid);
    return tiers !== undefined && state !== undefined && state.tierIndex >= tiers.length && !recycleTiers;
  }

  getCurrentTierGoal(etid: number): AchievementTierGoal | undefined {
    const { tiers, lockTierGoals } = this.achievements.get(etid)?.component ?? {};
    const state = this.getAchievementState(etid);
    const tier = state?.tierIndex ?? 0;
    const goals = tiers?.[tier]?.goals;
    const lockedIn = lockTierGoals ? state?.lockedInTierGoals[tier] : undefined;
    return goals?.[lockedIn ?? 0] ?? goals?.[0];
  }

  /** What the player's score has to reach. */
  getGoalScore(etid: number): number {
    return this.adaptToPlayer(etid, this.getCurrentTierGoal(etid)?.score);
  }

  /** Groups ask more of who plays much. */
  private adaptToPlayer(etid: number, score = 0): number {
    const info = this.achievements.get(etid);
    if (score === 0 || !info) return 0;
    const key = info.groupEtid > 0 && engagementKeyOf(info);
    return key ? gameState.player.getValueModifiedByEngagement(score, etid, key) : score;
  }

  isTierClaimable(etid: number): boolean {
    const state = this.getAchievementState(etid);
    const goal = this.getGoalScore(etid);
    return state !== undefined && goal > 0 && state.score >= goal;
  }

  /** The last of the tiers that the score reaches at once; the one before the current tier when it reaches none. */
  getMaxClaimableTierIndex(etid: number): number {
    const tiers = this.achievements.get(etid)?.component.tiers;
    const state = this.getAchievementState(etid);
    if (!tiers || !state) return -1;
    const isReached = (tier: number) => {
      const goal = tiers[tier]?.goals[0]?.score ?? 0;
      return goal > 0 && state.score >= goal;
    };
    let next = state.tierIndex;
    while (isReached(next)) next++;
    return next - 1;
  }

  /** Those that no group deals out and that the player can still work on. */
  getActiveRegularAchievements(): AchievementInfo[] {
    return this.getAllAchievements().filter(
      (info) => isRegular(info) && this.isActive(info.etid) && !this.isComplete(info.etid),
    );
  }

  /** Those with a tier to claim of which the player has yet to hear. */
  getNotifications(): AchievementInfo[] {
    return this.getAllAchievements().filter((info) => {
      const state =
        info.component.showNotification && this.isOffered(info) && this.getAchievementState(info.etid);
      const reached = this.getMaxClaimableTierIndex(info.etid);
      return state && reached >= state.tierIndex && reached > state.notifTierIndex;
    });
  }

  getAllClaimableCount(): number {
    return this.getAllAchievements().filter((info) => this.isOffered(info) && this.isTierClaimable(info.etid))
      .length;
  }

  /** A group takes its achievements back with what the player has scored: they can no longer claim it. */
  private isOffered({ etid, groupEtid }: AchievementInfo): boolean {
    if (groupEtid === 0) return this.isActive(etid);
    const group = this.groups.get(groupEtid);
    const isDealtOut = this.getActiveGroupAchievements(groupEtid).some((info) => info.etid === etid);
    return group !== undefined && isDealtOut && !this.findDueChange(group);
  }

  getAchievementName(etid: number): string {
    return contentText(this.achievements.get(etid)?.component.presentation?.name);
  }

  getAchievementDescription(etid: number): string {
    const { presentation, tiers } = this.achievements.get(etid)?.component ?? {};
    if (!presentation?.description?.key) return "";
    const { sheet, key } = presentation.description;
    // A complete achievement still tells its last goal.
    const score = this.getGoalScore(etid) || this.adaptToPlayer(etid, tiers?.at(-1)?.goals[0]?.score);
    const singular = `${key}_singular`;
    const isSingular = score === 1 && Loc.has(locSheetName(sheet), singular);
    return Loc.get(locSheetName(sheet), isSingular ? singular : key, { score });
  }

  // Groups

  getGroupInfo(groupEtid: number): AchievementGroupInfo | undefined {
    return this.groups.get(groupEtid);
  }

  getAllGroups(): AchievementGroupInfo[] {
    return [...this.groups.values()];
  }

  getGroupState(groupEtid: number): AchievementGroupState | undefined {
    return gameState.player.proto.achievementGroupStates[groupEtid];
  }

  areGroupRequirementsMet(groupEtid: number): boolean {
    const group = this.groups.get(groupEtid);
    return group !== undefined && meetsAll(group.component.requirements);
  }

  /** Without those that can't be done any more or not here, as a video on the website, unless they are done. */
  getActiveGroupAchievements(groupEtid: number): AchievementInfo[] {
    const dealtOut = this.getGroupState(groupEtid)?.activeAchievementEtids ?? [];
    return dealtOut
      .flatMap((etid) => this.achievements.get(etid) ?? [])
      .filter(({ etid }) => this.isActive(etid) || this.isDone(etid));
  }

  areAllGroupAchievementsComplete(groupEtid: number): boolean {
    const active = this.getActiveGroupAchievements(groupEtid);
    return active.length > 0 && active.every(({ etid }) => this.isDone(etid));
  }

  private isDone(etid: number): boolean {
    return this.isComplete(etid) || this.isTierClaimable(etid);
  }

  /** Until then the player can score; none while the group rests. */
  getGroupCycleEndTime(groupEtid: number): Date | undefined {
    const group = this.groups.get(groupEtid);
    const now = services.time.nowSeconds;
    const cycle = group && getCycle(group.component, now);
    return cycle && now < cycle.restsFrom ? new Date(cycle.restsFrom * 1000) : undefined;
  }

  /** Deals out new achievements where a cycle has begun, and takes back those of groups that rest. */
  readonly refreshGroups = shared(() => this.refreshEachGroup());

  private async refreshEachGroup(): Promise<void> {
    for (const group of this.getAllGroups()) await this.findDueChange(group)?.();
  }

  /** What the next refresh does to a group; nothing as long as what it has dealt out may stay. */
  private findDueChange({ etid, component }: AchievementGroupInfo): (() => Promise<void>) | undefined {
    const state = this.getGroupState(etid);
    const isDealtOut = state !== undefined && state.activeAchievementEtids.length > 0;
    const clear = (refreshTimestamp: number) =>
      isDealtOut ? () => this.clearGroup(etid, refreshTimestamp) : undefined;
    if (!this.areGroupRequirementsMet(etid)) return clear(0);
    const now = services.time.nowSeconds;
    const cycle = getCycle(component, now);
    if (!cycle) return;
    if (now >= cycle.restsFrom) return clear(cycle.end);
    const isOfThisCycle = isDealtOut && Number(state.refreshTimestamp?.seconds ?? 0) > cycle.start;
    const waitsForClaim =
      component.skipRefreshIfClaimable &&
      this.areAllGroupAchievementsComplete(etid) &&
      (!state?.groupRewardClaimed ||
        this.getActiveGroupAchievements(etid).some((info) => this.isTierClaimable(info.etid)));
    return isOfThisCycle || waitsForClaim ? undefined : () => this.activateGroup(etid, cycle.end);
  }

  /** `refreshTimestamp` in seconds since 1970, here and below: when the next cycle begins. */
  async activateGroup(groupEtid: number, refreshTimestamp: number): Promise<void> {
    const chosen = this.pickAchievementsForGroup(groupEtid);
    if (chosen.length === 0) return;
    await services.simulation.enqueue(
      createActivateAchievementGroupCommand(groupEtid, chosen, refreshTimestamp),
    );
    Log.Info(`[AchievementsManager] activated group ${groupEtid} with ${chosen.length} achievements`);
  }

  async clearGroup(groupEtid: number, refreshTimestamp: number): Promise<void> {
    await services.simulation.enqueue(createClearAchievementGroupCommand(groupEtid, refreshTimestamp));
    Log.Info(`[AchievementsManager] cleared group ${groupEtid}`);
  }

  pickAchievementsForGroup(groupEtid: number): number[] {
    const group = this.groups.get(groupEtid);
    if (!group) return [];
    const members = group.memberEtids
      .filter((etid) => this.isActive(etid))
      .map((etid) => this.achievements.get(etid)!);
    const seen = this.getGroupState(groupEtid)?.lastSeenCounter ?? {};
    const chosen = chooseMembers(group.component, members, seen);
    for (const info of chosen) {
      const key = engagementKeyOf(info);
      if (key) gameState.player.forceRefreshEngagementModValue(info.etid, key);
    }
    return chosen.map(({ etid }) => etid);
  }

  // Time

  /** The first start of a day counts. */
  async scoreOpenAppNewDayIfNeeded(): Promise<void> {
    if (services.time.dayNumber === gameState.player.dauDate) return;
    try {
      await scoreAchievements(AchievementScoreActionType.OpenAppNewDay);
      Log.Info("[AchievementsManager] Scored OPENAPPNEWDAY for new calendar day");
    } catch (error) {
      Log.Warn(`[AchievementsManager] OpenAppNewDay scoring failed: ${error}`);
    }
  }

  /** The player's first day has begun before there was anything to achieve: it counts as soon as days do. */
  private async countFirstDay(): Promise<void> {
    const { OpenAppNewDay } = AchievementScoreActionType;
    const counters = this.getAllAchievements().filter(
      (info) => isRegular(info) && info.component.scoreAction?.type === OpenAppNewDay,
    );
    if (counters.length === 0 || counters.some(({ etid }) => this.getAchievementState(etid))) return;
    await whenTrue(() => {
      playerChanges.value;
      return this.isFeatureUnlocked() && counters.some(({ etid }) => this.isActive(etid));
    });
    await scoreAchievements(OpenAppNewDay).catch(() => {});
  }

  private async followClock(): Promise<void> {
    try {
      await this.refreshGroups();
      globalThis.window?.dispatchEvent(new Event("__achievementsRefreshed"));
    } catch (error) {
      Log.Warn(`[AchievementsManager] groups could not be refreshed: ${error}`);
    }
  }
}
