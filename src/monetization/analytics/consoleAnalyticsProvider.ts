/*
 * Turns the calls of an analytics provider into lines of the log. Counted events take a path of
 * their own: they are formatted with the time of day and also kept in a list of bounded length,
 * while the other reports pass through one small helper and are not kept. No call depends on an
 * earlier one, so init only announces itself.
 */
import { Log } from "../../core/log";
import { runtime } from "../../platform/runtime";
import type { AdImpression, AnalyticsProvider, EventProperties, PropertyValue } from "./analyticsProvider";

const BUFFER_MAX = 200;

const say = (text: string) => Log.Info(`[STATS] ${text}`);

/** Shows developers what the others send. Nothing of it leaves the device. */
export class ConsoleAnalyticsProvider implements AnalyticsProvider {
  readonly configKey = "Console";
  /** The last events, oldest first. */
  readonly recentEntries: string[] = [];

  init() {
    Log.Info("[ConsoleAnalytics] initialized");
  }

  count(action: string, props: EventProperties) {
    const described = Object.entries(props).map(([name, value]) => `${name}: ${value}`);
    const time = new Date(runtime.now()).toLocaleTimeString();
    const entry = `[STATS] [${time}] ${action} - ${described.join(", ")}`;
    Log.Info(entry);
    this.recentEntries.push(entry);
    // One entry goes in per call, so dropping one is enough: the 201st makes the length 201, and
    // the shift brings it back to 200.
    if (this.recentEntries.length > BUFFER_MAX) this.recentEntries.shift();
  }

  setUserId(id: number) {
    say(`Set User Id ${id}`);
  }

  setPlayerProperty(name: string, value: PropertyValue) {
    say(`Set prop ${name}=${value}`);
  }

  logExperiments(variants: Record<string, unknown>) {
    for (const [name, variant] of Object.entries(variants)) say(`Player is in ${name} variant ${variant}`);
  }

  logRevenue(productId: string, price: number, quantity: number) {
    say(`Logging purchase of ${productId} for ${price} x${quantity}`);
  }

  /**
   * The currency is taken out under an unused name so that the rest holds the other fields. They
   * are printed by value alone, in the order the given object has them.
   */
  logAdImpression({ currency: _, ...shown }: AdImpression) {
    say(`Ad impression ${Object.values(shown).join(" : ")}`);
  }

  logSubscriptionBegin(product: string, pricePennies: number, durationDays: number, trialDays: number) {
    say(`Subscription began ${product} ${pricePennies} pennies, ${durationDays}d, ${trialDays}d free`);
  }

  logDAU() {
    say("DAU");
  }
  logInstall() {
    say("Install");
  }
  onPause() {
    say("On pause");
  }
  onResume() {
    say("On resume");
  }
}
