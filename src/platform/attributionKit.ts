/** What the Cordova plugin `com.adjust.sdk` puts on the page of a phone build. Older ones lack some of it. */
interface AdjustGlobals {
  /**
   * Absent where the plugin isn't on the page. The optional members inside are those that callers
   * must check even when the kit itself is there.
   */
  Adjust?: {
    initSdk(config: AdjustConfig): void;
    enable(): void;
    disable(): void;
    trackEvent(event: AdjustEvent): void;
    trackAdRevenue?(revenue: AdjustAdRevenue): void;
    trackThirdPartySharing?(sharing: object): void;
    getAdid?: Query<string>;
    getIdfa?: Query<string>;
    getIdfv?: Query<string>;
    getGoogleAdId?: Query<string>;
    requestAppTrackingAuthorization?: Query<number>;
    getAppTrackingAuthorizationStatus?: Query<number>;
  };
  AdjustConfig: {
    new (appToken: string, environment: string): AdjustConfig;
    EnvironmentProduction: string;
    LogLevelError: string;
  };
  AdjustEvent: new (token: string) => AdjustEvent;
  AdjustAdRevenue?: new (source: string) => AdjustAdRevenue;
  AdjustThirdPartySharing?: new (isEnabled: boolean) => object;
}

/**
 * The kit answers through a callback and may give null; `ask` turns this into a promise.
 */
type Query<T> = (answer: (value: T | null) => void) => void;

interface AdjustConfig {
  setLogLevel(level: string): void;
  enableSendingInBackground(): void;
  setAttributionCallback(listener: (attribution: Attribution) => void): void;
}

interface AdjustEvent {
  setRevenue(amount: number, currency: string): void;
  setTransactionId(id: string): void;
}

interface AdjustAdRevenue {
  setRevenue(amount: number, currency: string): void;
  setAdRevenueNetwork(network: string): void;
  setAdRevenueUnit(unit: string): void;
  setAdRevenuePlacement(placement: string): void;
}

/** Who brought the player. */
export interface Attribution {
  network?: string | null;
  campaign?: string | null;
}

export interface EventRevenue {
  amount: number;
  currency: string;
  /**
   * May be empty: `trackEvent` then sends the revenue without an id.
   */
  transactionId: string;
}

export interface AdRevenue {
  network: string;
  unit: string;
  placement: string;
  dollars: number;
}

/**
 * The cast goes through `unknown` because the interface requires classes that the type of
 * `globalThis` doesn't declare.
 */
const page = globalThis as unknown as AdjustGlobals;

/**
 * `as const` keeps the method names as literal types, so that `getId` can index the kit with them.
 * `DeviceIdKind` follows from the keys, so a new entry here extends it too.
 */
const idQueries = {
  attributionId: "getAdid",
  idfa: "getIdfa",
  idfv: "getIdfv",
  googleAdId: "getGoogleAdId",
} as const;

export type DeviceIdKind = keyof typeof idQueries;

/** Undefined where the kit can't be asked. */
function ask<T>(query: Query<T> | undefined): Promise<T | null | undefined> {
  // `call` restores the kit as `this`, which the method lost when it was passed as a plain value.
  // The promise stays pending if the kit never answers.
  return query ? new Promise((resolve) => query.call(page.Adjust, resolve)) : Promise.resolve(undefined);
}

/** Adjust's kit, which tells where players come from. Only phone builds have it. */
export const attributionKit = {
  // Ask this before `start`, `setEnabled` or `trackEvent`, which throw without the kit. The id and
  // tracking queries can do without it: they give an empty string or undefined.
  isAvailable: () => page.Adjust !== undefined,
  start(appToken: string, onAttribution: (attribution: Attribution) => void): void {
    const config = new page.AdjustConfig(appToken, page.AdjustConfig.EnvironmentProduction);
    config.setLogLevel(page.AdjustConfig.LogLevelError);
    config.enableSendingInBackground();
    // Registered before `initSdk` receives the configuration, so the listener is in place when the
    // kit starts.
    config.setAttributionCallback(onAttribution);
    page.Adjust!.initSdk(config);
  },
  /** What it does by itself, such as telling of each session. The phone remembers it. */
  setEnabled: (isEnabled: boolean) => (isEnabled ? page.Adjust!.enable() : page.Adjust!.disable()),
  trackEvent(token: string, revenue?: EventRevenue): void {
    const event = new page.AdjustEvent(token);
    if (revenue) {
      event.setRevenue(revenue.amount, revenue.currency);
      if (revenue.transactionId) event.setTransactionId(revenue.transactionId);
    }
    page.Adjust!.trackEvent(event);
  },
  trackAdRevenue({ network, unit, placement, dollars }: AdRevenue): void {
    // A kit without this class drops the report silently, and so does one that has the class but
    // lacks the method called at the end.
    if (!page.AdjustAdRevenue) return;
    const revenue = new page.AdjustAdRevenue("applovin_max_sdk");
    revenue.setRevenue(dollars, "USD");
    revenue.setAdRevenueNetwork(network);
    revenue.setAdRevenueUnit(unit);
    revenue.setAdRevenuePlacement(placement);
    page.Adjust!.trackAdRevenue?.(revenue);
  },
  setPartnerSharing(allowed: boolean): void {
    // Both the class and the method are checked, so a kit lacking either leaves the choice unsent,
    // and the caller isn't told.
    if (page.AdjustThirdPartySharing) {
      page.Adjust!.trackThirdPartySharing?.(new page.AdjustThirdPartySharing(allowed));
    }
  },
  // A missing kit, a missing query and a null answer all become an empty string, so callers can't
  // tell them apart.
  getId: async (kind: DeviceIdKind): Promise<string> => (await ask(page.Adjust?.[idQueries[kind]])) || "",
  /** The tracking question of iOS, answered by the system's own numbers. */
  requestTrackingAuthorization: () => ask(page.Adjust?.requestAppTrackingAuthorization),
  // Reads the present status through a separate query from the request above. The result is
  // undefined where the kit can't be asked, and may be null.
  getTrackingAuthorization: () => ask(page.Adjust?.getAppTrackingAuthorizationStatus),
};
