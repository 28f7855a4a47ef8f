import { services } from "../services";

export { StatsAction, StatsProp, StatsUserProp } from "./names";

export type StatsProps = Record<string, string | number | boolean | null>;

/** Who hears of it. The manager, on a later floor, adds the rest of its members. */
export interface Analytics {
  count(action: string, props?: StatsProps): void;
  refreshLtvUserProperties(): void;
}

declare module "../services" {
  interface Services {
    analytics: Analytics;
  }
}

/** Counts events from anywhere. What happens before analytics have started is not counted. */
export const Stats = {
  Count(action: string, props?: StatsProps): void {
    if (services.analyticsReady) services.analytics.count(action, props);
  },
};
