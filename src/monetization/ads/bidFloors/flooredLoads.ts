import { Log } from "../../../core/log";
import { services } from "../../../core/services";
import { type ExperimentName, ExperimentNames } from "../../../simulation/experiments/experimentNames";
import { TAG } from "../adLog";
import type { AdPlacements } from "../adPlacements";
import { type AdFormat, setAdExtraParameter } from "../appLovinService";
import type { BidFloorSnapshot } from "./rtbfManager";

/** How the ad network's kit knows the lowest price for a unit. It keeps it until told otherwise. */
const FLOOR_PARAMETER = "bid_floor";

function isOn(experiment: ExperimentName): boolean {
  try {
    return services.experiments.getVariant(experiment) === 1;
  } catch {
    return false;
  }
}

export const isRtbfBidFloorEnabled = (): boolean => isOn(ExperimentNames.RtbfBidFloor);
const isRtbfLoggingEnabled = (): boolean => isOn(ExperimentNames.RtbfAdEventLogging);

/** Gives loads their lowest price, and reports what became of them. */
export class FlooredLoads {
  /** What was known when the load began, by ad unit id. */
  private readonly pending = new Map<string, { isHigh: boolean; snapshot: BidFloorSnapshot }>();

  constructor(private readonly placements: AdPlacements) {}

  /** Never fails: a load without a floor is better than none. */
  async applyRtbfBidFloor(adUnitId: string, format: AdFormat): Promise<void> {
    if (!isRtbfBidFloorEnabled()) return;
    try {
      const isHigh = this.placements.isHighCpmAdUnit(adUnitId);
      const { bidFloorCpm, snapshot } = await services.rtbf.requestBidFloor(isHigh, format);
      this.pending.set(adUnitId, { isHigh, snapshot });
      if (bidFloorCpm > 0) setAdExtraParameter(format, adUnitId, FLOOR_PARAMETER, String(bidFloorCpm));
    } catch (error) {
      Log.Warn(`${TAG} RTBF bid-floor apply failed for ${adUnitId}: ${error}`);
    }
  }

  removeBidFloor(adUnitId: string, format: AdFormat): void {
    setAdExtraParameter(format, adUnitId, FLOOR_PARAMETER, "");
  }

  /** `revenue`: US dollars for the one impression, or null without an ad. */
  reportRtbfAdEvent(adUnitId: string, format: AdFormat, revenue: number | null): void {
    const load = this.pending.get(adUnitId);
    this.pending.delete(adUnitId);
    if (!isRtbfLoggingEnabled()) return;
    services.rtbf.reportAdEvent({
      isHighRequest: load?.isHigh ?? this.placements.isHighCpmAdUnit(adUnitId),
      adFormat: format,
      adUnitId,
      didFill: revenue !== null,
      winningBidCpm: revenue,
      snapshot: load?.snapshot ?? services.rtbf.captureSnapshot(format),
    });
  }
}
