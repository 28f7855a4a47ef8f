/*
 * Serves callers that name an ad unit themselves. Each call first passes through `resolve`, which
 * yields the unit to use or none, and then goes to the loader, the readiness check or the shows.
 * No choice is remembered between calls, so loading and showing are resolved separately.
 */
import { type AdFormat, adFormats, isSwitchedOff } from "./adFormats";
import type { AdLoader } from "./adLoader";
import type { AdPlacements } from "./adPlacements";
import { newAdView } from "./adRevenue";
import type { AdShows } from "./adShows";

/** Loads and shows the very ad units that are named, or those that remote configuration has put in their place. */
export class SingleAdUnits {
  constructor(
    private readonly placements: AdPlacements,
    private readonly loader: AdLoader,
    private readonly shows: AdShows,
  ) {}

  load(format: AdFormat, adUnitId: string): void {
    const unit = this.resolve(format, adUnitId);
    if (unit) this.loader.attempt(unit, format);
  }

  isReady(format: AdFormat, adUnitId: string): boolean {
    const unit = this.resolve(format, adUnitId);
    return unit !== undefined && adFormats[format].isReady(unit);
  }

  show(format: AdFormat, adUnitId: string, trigger: string): void {
    const unit = this.resolve(format, adUnitId);
    if (unit) this.shows.show(format, unit, newAdView(trigger));
  }

  /**
   * Undefined means that the format is switched off or that no unit was found; callers then do
   * nothing or answer false.
   */
  private resolve(format: AdFormat, adUnitId: string): string | undefined {
    return isSwitchedOff(adFormats[format].killSwitch)
      ? undefined
      : this.placements.resolveAdUnitId(adUnitId);
  }
}
