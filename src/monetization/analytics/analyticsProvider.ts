export type PropertyValue = string | number | boolean;
export type EventProperties = Record<string, PropertyValue>;

/** One place that events go to. Where it has no use for something, it has no operation for it. */
export interface AnalyticsProvider {
  /** Names its part of the sampling rules. */
  readonly configKey: string;
  init(): void;
  count(action: string, props: EventProperties): void;
  setUserId(id: number): void;
  setPlayerProperty(name: string, value: PropertyValue): void;
  logExperiments(variants: Record<string, unknown>): void;
  /** `price` in US dollars. */
  logRevenue(productId: string, price: number, quantity: number): void;
  logAdImpression?(impression: AdImpression): void;
  logSubscriptionBegin?(product: string, pricePennies: number, durationDays: number, trialDays: number): void;
  logDAU?(): void;
  logInstall?(): void;
  update?(): void;
  onPause?(): void;
  onResume?(): void;
}

/** In the order in which they are shown. Nothing fills the spare texts. */
export interface AdImpression {
  adFormat: string;
  adUnitId: string;
  networkName: string;
  spare1: string;
  networkPlacement: string;
  placement: string;
  creativeId: string;
  /** In `currency`. */
  revenue: number;
  spare2: string;
  currency: string;
}

/** What analytics services keep with a player as their "fx_experiments". */
export const describeExperiments = (variants: Record<string, unknown>): string =>
  Object.entries(variants)
    .map(([name, variant]) => `${name}_${variant}`)
    .join(",");
