import { Log } from "../log";
import { type Json, safeNumber } from "../records";
import { services } from "../services";

declare module "../services" {
  interface Services {
    ugc: UniversalGameConfig;
  }
}

/** How soon ads begin and how often they come, and what counts as busy play. Remote settings come before discovery. */
export class UniversalGameConfig {
  private discovered: Json = {};

  /** Takes discovery's own text; empty when there is none. */
  init(text: string): void {
    this.discovered = {};
    if (!text) {
      Log.Info("[UniversalGameConfig] no discovery config — using hardcoded defaults");
      return;
    }
    try {
      this.discovered = Object(JSON.parse(text));
      const seconds = (what: string) => `${safeNumber(this.discovered, `UGC_${what}Seconds`)}s`;
      Log.Info(
        `[UniversalGameConfig] parsed — ITT unlock=${seconds("IttUnlock")} freq=${seconds("IttFrequency")} banner=${seconds("BannerUnlock")}`,
      );
    } catch {
      Log.Warn("[UniversalGameConfig] failed to parse UGC JSON — using defaults");
    }
  }

  /** After the install. */
  get ittUnlockSeconds() {
    return this.resolve("UGC_IttUnlockSeconds", 900);
  }
  get ittFrequencySeconds() {
    return this.resolve("UGC_IttFrequencySeconds", 120);
  }
  get bannerUnlockSeconds() {
    return this.resolve("UGC_BannerUnlockSeconds", 600);
  }
  get rvUnlockSeconds() {
    return this.resolve("UGC_RvUnlockSeconds", 0);
  }
  get engagementThresholdMedium() {
    return this.resolve("engagement_threshold_medium", 3);
  }
  get engagementThresholdHigh() {
    return this.resolve("engagement_threshold_high", 10);
  }

  /** 0 counts as not set. */
  private resolve(key: string, usual: number): number {
    const settings = [services.remoteConfig.getInt(key), safeNumber(this.discovered, key)];
    return settings.find((value) => value > 0) ?? usual;
  }
}
