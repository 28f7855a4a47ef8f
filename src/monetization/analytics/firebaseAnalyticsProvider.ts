/*
 * Passes analytics calls on to Firebase, cutting names and texts to fixed lengths on the way.
 * Every report goes through a gate that exists only once init has found the plugin; until then the
 * optional calls on it do nothing, so what is reported earlier is dropped, not kept. Events use
 * the gate's send, while the user id and the properties use its tell with a key.
 */
import { Log } from "../../core/log";
import { firebaseAnalytics } from "../../platform/firebaseAnalytics";
import { AnalyticsGate } from "./analyticsGate";
import {
  type AdImpression,
  type AnalyticsProvider,
  describeExperiments,
  type EventProperties,
  type PropertyValue,
} from "./analyticsProvider";

/** Longer texts are refused by the service. */
const MAX_NAME = 40;
const MAX_TEXT = 100;
const MAX_USER_PROPERTY_NAME = 24;
const MAX_USER_PROPERTY = 36;

/** The analytics of the phone's system. In a browser there is none. */
export class FirebaseAnalyticsProvider implements AnalyticsProvider {
  readonly configKey = "Firebase";
  private gate?: AnalyticsGate;

  init() {
    if (firebaseAnalytics.isAvailable()) {
      this.gate = new AnalyticsGate("FirebaseAnalytics", turn);
      Log.Info("[FirebaseAnalytics] initialized");
    } else {
      Log.Warn(
        "[FirebaseAnalytics] native plugin NOT registered on this build — iOS analytics disabled (rebuild required)",
      );
    }
  }

  count(action: string, props: EventProperties) {
    // The cut can make two names equal, and then the value of the later one stays.
    const params = Object.fromEntries(
      Object.entries(props).map(([name, value]) => [name.slice(0, MAX_NAME), parameterOf(value)]),
    );
    this.gate?.send("logEvent", () => firebaseAnalytics.logEvent(action.slice(0, MAX_NAME), params));
  }

  setUserId(id: number) {
    this.gate?.tell("user id", "setUserId", () => firebaseAnalytics.setUserId(String(id)));
  }

  setPlayerProperty(name: string, value: PropertyValue) {
    this.tellProperty(name, String(value), "setUserProperty");
  }

  logExperiments(variants: Record<string, unknown>) {
    this.tellProperty("fx_experiments", describeExperiments(variants), "logExperiments");
  }

  private tellProperty(name: string, value: string, what: string) {
    // The shortened name serves the gate as well as the plugin, so two names alike in their first
    // 24 characters share one key.
    const key = name.slice(0, MAX_USER_PROPERTY_NAME);
    this.gate?.tell(key, what, () =>
      firebaseAnalytics.setUserProperty(key, value.slice(0, MAX_USER_PROPERTY)),
    );
  }

  logRevenue(productId: string, price: number, quantity: number) {
    const params = { item_id: productId, value: price, quantity, currency: "USD" };
    this.gate?.send("logRevenue", () => firebaseAnalytics.logEvent("purchase", params));
  }

  logAdImpression({ adUnitId, networkName, revenue, currency }: AdImpression) {
    const params = {
      ad_source: networkName,
      ad_unit_name: adUnitId,
      ad_platform: "appLovinMax",
      value: revenue,
      currency,
    };
    this.gate?.send("logAdImpression", () => firebaseAnalytics.logEvent("ad_impression", params));
  }
}

/**
 * Handed to the gate as its switch. A failure ends here in a warning, so the gate sees a resolved
 * promise even when nothing was switched.
 */
async function turn(on: boolean): Promise<void> {
  try {
    await firebaseAnalytics.setEnabled(on);
  } catch (error) {
    Log.Warn(`[FirebaseAnalytics] failed to enable: ${error}`);
  }
}

function parameterOf(value: PropertyValue): string | number {
  // Whatever is not a string becomes a number: true would go out as 1, false as 0.
  return typeof value === "string" ? value.slice(0, MAX_TEXT) : Number(value);
}
