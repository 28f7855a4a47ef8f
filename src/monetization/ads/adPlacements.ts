/*
 * Keeps the configured ad units in named groups and answers which unit to use for a format, how a
 * unit is counted, and which unit replaces another. Lookups by name take the first enabled entry
 * of a group, so the order inside a group decides which unit is used; lookups by id search all
 * groups. Remote overrides are written back into the same groups, so a replacement is then found
 * both by name and by id.
 */
import { Log } from "../../core/log";
import { isProvided, services } from "../../core/services";
import { device } from "../../platform/device";
import { type AdFormat, adFormats } from "./adFormats";
import { TAG } from "./adLog";
import type { AdPlacement } from "./adSettings";

/** Which ad units the game has, and what each is for. */
export class AdPlacements {
  /** Empty until the settings are known. */
  groups = new Map<string, AdPlacement[]>();

  /**
   * An unknown name gives an empty array. With enabledOnly false the stored array itself is handed
   * out, so changing it changes the group.
   */
  getPlacementsForName(name: string, enabledOnly = true): AdPlacement[] {
    const group = this.groups.get(name) ?? [];
    return enabledOnly ? group.filter(({ enabled }) => enabled) : group;
  }

  getFirstEnabledPlacement(name: string): AdPlacement | undefined {
    return this.getPlacementsForName(name)[0];
  }

  getDefaultId(format: AdFormat): string | undefined {
    return this.getFirstEnabledPlacement(adFormats[format].defaultPlacement)?.adUnitId;
  }

  /** Of the unit that is asked for ads that pay well. */
  getHighCpmId(format: AdFormat): string | undefined {
    return this.getFirstEnabledPlacement(adFormats[format].highCpmPlacement)?.adUnitId;
  }

  getAllPlacements(): AdPlacement[] {
    return [...this.groups.values()].flat();
  }

  /**
   * An id that is in no group is counted under the id itself.
   */
  getStatsNameForAdUnit(adUnitId: string): string {
    return this.find(adUnitId)?.statsName ?? adUnitId;
  }

  isHighCpmAdUnit(adUnitId: string): boolean {
    return this.find(adUnitId)?.statsName.toLowerCase() === "highcpm";
  }

  /** Remote configuration can put another unit in the place of one. */
  resolveAdUnitId(adUnitId: string): string {
    // For a unit "abc" the key is "abc_override". Without the service, or with an empty answer,
    // the id stays as it is.
    const override = isProvided("remoteConfig") && services.remoteConfig.getString(`${adUnitId}_override`);
    if (!override) return adUnitId;
    this.assertOverrideExists(adUnitId, override);
    Log.Info(`${TAG} override ${adUnitId} → ${override}`);
    return override;
  }

  logPlacementSummary(): void {
    const placements = this.getAllPlacements();
    if (placements.length === 0) {
      Log.Warn(`${TAG} ⚠️ NO placements configured — check ad_configuration.json`);
      return;
    }
    const lines = placements.map(
      ({ enabled, friendlyName, adUnitId, tier }) =>
        `  ${enabled ? "✅" : "❌"} ${friendlyName} → ${adUnitId}${tier && ` (${tier})`}`,
    );
    const { iosBundleName, androidBundleName } = services.gameConstants;
    const packageId = device.platform === "ios" ? iosBundleName : androidBundleName;
    const heading = `placements — the mediation dashboard must list these ids for ${packageId}:`;
    Log.Info([`${TAG} ${heading}`, ...lines].join("\n"));
  }

  private find(adUnitId: string): AdPlacement | undefined {
    return this.getAllPlacements().find((placement) => placement.adUnitId === adUnitId);
  }

  /** The new unit stands for whatever the old one stood for last. */
  private assertOverrideExists(adUnitId: string, override: string): void {
    // Before the settings are known there is no group to join. A unit that already has a placement
    // is left alone, so resolving the same id again doesn't add it twice.
    if (this.groups.size === 0 || this.find(override)) return;
    const original = this.getAllPlacements().findLast((placement) => placement.adUnitId === adUnitId);
    if (!original) {
      Log.Warn(`${TAG} override: can't find original placement for ${adUnitId}`);
      return;
    }
    const group = this.groups.get(original.friendlyName)!;
    // Put at the front, so that getFirstEnabledPlacement finds it ahead of the original. The copy
    // keeps statsName and tier, so the new unit is counted under the old name.
    group.unshift({ ...original, adUnitId: override, enabled: true });
    Log.Info(`${TAG} registered override placement ${adUnitId} → ${override}`);
  }
}
