import type { ContentTemplate } from "../../core/content/contentManager";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { DAY_MS } from "../../core/timeUnits";
import type { TurnProgressChestComponent, TurnProgressChestTuning } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { isFeatureOpen, meetsAll } from "../featureGate";
import type { Player } from "../player";

declare module "../../core/services" {
  interface Services {
    turnProgressChest: TurnProgressChestManager;
  }
}

/** The first one that is meant for this player counts. */
const candidates = [KnownETs.FeatureTurnProgressChestShots2, KnownETs.FeatureTurnProgressChest];

/** The chests of the day, which open one after the other for ships sunk. */
export class TurnProgressChestManager {
  /** Midnight at the player's. All later days begin whole days after it, whatever their clocks do in summer. */
  private readonly firstDay = new Date(2023, 3, 16).getTime();

  init(): void {
    const template = this.getActiveTemplate();
    if (template) {
      Log.Info(
        `[TurnProgressChestManager] "${template.entityTemplateId}" with ${this.tuningList.length} chest tiers`,
      );
    } else Log.Warn("[TurnProgressChestManager] No candidate template resolved at boot");
  }

  /** Asked anew each time: what the player does can change it. */
  getActiveTemplate(): ContentTemplate | undefined {
    return candidates
      .map((id) => services.content.getTemplateById(id))
      .find((template) => template && meetsAll(template.components.turnProgressChest?.tuningRequirements));
  }

  get component(): TurnProgressChestComponent | undefined {
    return this.getActiveTemplate()?.components.turnProgressChest;
  }

  get tuningList(): TurnProgressChestTuning[] {
    return this.component?.tuning ?? [];
  }

  isFeatureUnlocked(): boolean {
    const template = this.getActiveTemplate();
    return template !== undefined && isFeatureOpen(template.proto.entityTemplateId);
  }

  getCurrentDailyIndex(time = services.time.now): number {
    return Math.floor((time.getTime() - this.firstDay) / DAY_MS);
  }

  /** The player's chests are those of an earlier day: they begin again with the first. */
  isStateExpired({ proto }: Player, time?: Date): boolean {
    return proto.turnProgressChestState?.currentDayIndex !== this.getCurrentDailyIndex(time);
  }

  /** The last chest of the day is open. */
  isStateCapped({ proto: { turnProgressChestState: state } }: Player): boolean {
    const { length } = this.tuningList;
    if (!state || length === 0) return false;
    const { currentChestIndex, currentRewards } = state;
    return currentChestIndex >= length || (currentChestIndex === length - 1 && currentRewards.length > 0);
  }

  getNextResetTime({ proto }: Player): Date {
    const day = proto.turnProgressChestState?.currentDayIndex;
    return day === undefined ? services.time.now : new Date(this.firstDay + (day + 1) * DAY_MS);
  }
}
