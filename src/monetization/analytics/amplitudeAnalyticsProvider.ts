/*
 * Sends events, revenue and facts about the player to Amplitude, all through one `AnalyticsGate`.
 * `init` builds the gate, which calls `turn` when the player's choice is known or changes, and
 * lets calls pass only while analytics are allowed. Without a key there is no gate, and each `?.`
 * drops its call.
 */
import { Log } from "../../core/log";
import { StatsUserProp } from "../../core/stats/stats";
import { amplitudeKit, type EnrichmentPlugin } from "../../platform/amplitudeKit";
import { getAdConsent } from "../consent/privacyChoices";
import { AnalyticsGate } from "./analyticsGate";
import {
  type AnalyticsProvider,
  describeExperiments,
  type EventProperties,
  type PropertyValue,
} from "./analyticsProvider";

interface AdvertisingIds {
  idfv?: string;
  idfa?: string;
  adid?: string;
}

/**
 * Shared by the module, so ids may be set before or after the kit starts. The plugin reads them
 * anew for each event.
 */
const advertisingIds: AdvertisingIds = {};

/** From now on each event carries them. An empty id changes nothing. */
export function setAmplitudeAdvertisingIds(ids: AdvertisingIds): void {
  for (const kind of ["idfv", "idfa", "adid"] as const)
    advertisingIds[kind] = ids[kind] || advertisingIds[kind];
}

/** The player may have taken their consent back since the ids were set. */
const advertisingIdPlugin = (): EnrichmentPlugin => ({
  name: "advertising-id-enrichment",
  type: "enrichment",
  // Only a known consent with `doNotSell` false adds the ids. While no consent is known the event
  // goes out without them.
  execute: async (event) => (getAdConsent()?.doNotSell === false ? { ...event, ...advertisingIds } : event),
});

/** Product analytics. Without a key nothing is fetched and nothing sent. */
export class AmplitudeAnalyticsProvider implements AnalyticsProvider {
  readonly configKey = "Amplitude";
  private gate?: AnalyticsGate;
  private started = false;

  constructor(private readonly apiKey: string) {}

  init() {
    if (this.apiKey) this.gate = new AnalyticsGate("AmplitudeAnalytics", (on) => this.turn(on));
    else Log.Warn("[AmplitudeAnalytics] no API key — skipping init");
  }

  private async turn(on: boolean): Promise<void> {
    // The kit starts at the first yes, and a no before that has nothing to turn off. `started` is
    // set after the wait, so a failed start is tried again when the choice next turns to yes.
    if (this.started) {
      amplitudeKit.setOptOut(!on);
    } else if (on) {
      await amplitudeKit.start(this.apiKey, advertisingIdPlugin());
      this.started = true;
      Log.Info("[AmplitudeAnalytics] initialized");
    }
  }

  /**
   * `send`, not `tell`: what is counted while analytics are off is dropped and not made up for
   * later.
   */
  count(action: string, props: EventProperties) {
    this.gate?.send("count", () => amplitudeKit.track(action, props));
  }

  setUserId(id: number) {
    this.gate?.tell("user id", "setUserId", () => amplitudeKit.setUserId(String(id)));
    this.setPlayerProperty(StatsUserProp.customUserId, String(id));
  }

  /**
   * The gate keeps one call for each name, so after a time without analytics only the latest value
   * is told again.
   */
  setPlayerProperty(name: string, value: PropertyValue) {
    this.gate?.tell(name, "setPlayerProperty", () => amplitudeKit.setUserProperty(name, value));
  }

  logExperiments(variants: Record<string, unknown>) {
    this.setPlayerProperty("fx_experiments", describeExperiments(variants));
  }

  logRevenue(productId: string, price: number, quantity: number) {
    this.gate?.send("logRevenue", () => amplitudeKit.logRevenue(productId, price, quantity));
  }
}
