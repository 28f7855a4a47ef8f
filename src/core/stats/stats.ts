import { services } from "../services";

export { StatsAction, StatsProp, StatsUserProp } from "./names";

export type StatsProps = Record<string, string | number | boolean | null>;

/** Counts events from anywhere. What happens before analytics have started is not counted. */
export const Stats = {
  Count(action: string, props?: StatsProps): void {
    if (services.analyticsReady) services.analytics.count(action, props);
  },
};
