/*
 * Derives a bid floor from up to five past prices in the request, and sorts devices into tiers by
 * memory. Nothing is stored, so equal requests get equal answers.
 */
import { type Body, type Service, serviceOf } from "./service";

const FIRST_FLOORS: Record<string, { default: number; high: number }> = {
  interstitial: { default: 1.5, high: 6 },
  rewarded: { default: 3, high: 12 },
};

/** Asks for a little less than what the last ads of the same kind paid. */
export function bidFloorService(): Service {
  return serviceOf({
    BidFloor(body) {
      const kind = body.is_high_request === 1 ? "high" : "default";
      const prices = [1, 2, 3, 4, 5].map((lag) => body[`cpm_lag_${lag}_${kind}`]).filter(isPrice);
      // Prices of 2, 4 and 6 average 4 and give 3.2. Without a usable price the format's first
      // floor applies, or 0 for an unlisted format.
      const floor = prices.length
        ? 0.8 * (prices.reduce((sum, price) => sum + price, 0) / prices.length)
        : (FIRST_FLOORS[String(body.ad_format)]?.[kind] ?? 0);
      return { bid_floor_cpm: Math.round(floor * 100) / 100 };
    },
    AdEvent: (body) => ({ device_tier: deviceTier(body) }),
  });
}

const isPrice = (value: unknown): value is number => typeof value === "number" && value > 0;

function deviceTier({ ram_mb: memory }: Body): number {
  if (typeof memory !== "number") return 2;
  return memory >= 6000 ? 3 : memory >= 3000 ? 2 : 1;
}
