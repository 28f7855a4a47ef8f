/*
 * Works through up to three load steps for a format, one at a time, waiting for the kit to report
 * success or failure before going on. `runs` numbers the runs of each format, so that a run which
 * has been overtaken can notice it after a wait and stop. When no step brings an ad, a timer in
 * `reruns` asks the owner to load again through `loadAgain`.
 */
import { Log } from "../../../core/log";
import { nextAdEvent } from "../adEvents";
import { type AdFormat, adFormats } from "../adFormats";
import type { AdInventory } from "../adInventory";
import { TAG } from "../adLog";
import type { AdPlacements } from "../adPlacements";
import { syncAdMute } from "../appLovinService";
import type { FlooredLoads } from "./flooredLoads";

const RERUN_DELAY_MS = 60_000;

interface Step {
  adUnitId?: string;
  withFloor: boolean;
  label: string;
}

/** Loads one ad of a kind: asks for a good price first, and then for less, until there is one. */
export class AdWaterfall {
  /** The newest run of a kind ends all earlier ones. */
  private readonly runs = { interstitial: 0, rewarded: 0 };
  private readonly reruns: Partial<Record<AdFormat, ReturnType<typeof setTimeout>>> = {};

  constructor(
    private readonly placements: AdPlacements,
    private readonly inventory: AdInventory,
    private readonly floors: FlooredLoads,
    private readonly loadAgain: (format: AdFormat) => void,
  ) {}

  async run(format: AdFormat): Promise<void> {
    const run = ++this.runs[format];
    // A rerun still waiting from an earlier failure would otherwise start a second run on top of
    // this one.
    clearTimeout(this.reruns[format]);
    const high = this.placements.getHighCpmId(format);
    const usual = this.placements.getDefaultId(format);
    Log.Info(
      `${TAG} RTBF waterfall start ${format} gen=${run} (high=${high ?? "none"}, default=${usual ?? "none"})`,
    );
    syncAdMute();
    const steps: Step[] = [
      { adUnitId: high, withFloor: true, label: "high+floor" },
      { adUnitId: usual, withFloor: true, label: "default+floor" },
      { adUnitId: usual, withFloor: false, label: "default-no-floor" },
    ];
    for (const { adUnitId, withFloor, label } of steps) {
      // A placement without a high or a usual unit simply has fewer steps.
      if (!adUnitId) continue;
      Log.Info(`${TAG} RTBF waterfall step (${label}) ${adUnitId}`);
      const filled = await this.load(adUnitId, format, withFloor);
      // Must come straight after the wait: an overtaken run may neither take its next step nor set
      // a rerun timer.
      if (run !== this.runs[format]) return;
      if (filled) {
        Log.Info(`${TAG} RTBF waterfall ${format}: ${label} FILLED — done`);
        return;
      }
    }
    Log.Warn(`${TAG} RTBF waterfall ${format}: all steps failed — retry in 60s`);
    this.reruns[format] = setTimeout(() => this.loadAgain(format), RERUN_DELAY_MS);
  }

  private async load(adUnitId: string, format: AdFormat, withFloor: boolean): Promise<boolean> {
    const { events, load } = adFormats[format];
    // Listening starts before the load is ordered, so that a quick answer isn't missed.
    const outcome = nextAdEvent([events.loaded, events.loadFailed], adUnitId);
    this.inventory.countAttempt(adUnitId);
    if (withFloor) await this.floors.applyRtbfBidFloor(adUnitId, format);
    else this.floors.removeBidFloor(adUnitId, format);
    load(adUnitId);
    return (await outcome) === events.loaded;
  }
}
