/*
 * Spreads events, revenue and player properties over the console, Amplitude and Firebase. `init`
 * fills the list of strategies, each a provider with the sampler that thins its events, and must
 * run before anything is counted. An event first brings the player's properties up to date, is
 * then cleaned of values that services cannot take, and goes to each provider whose sampler
 * agrees. Only counted events are sampled; revenue, ad impressions and properties go to all
 * providers that take them.
 */
import { untracked } from "@preact/signals";
import { Log } from "../../core/log";
import { StatsProp, type StatsProps, StatsUserProp } from "../../core/stats/stats";
import { AmplitudeAnalyticsProvider } from "./amplitudeAnalyticsProvider";
import type { AnalyticsProvider, EventProperties, PropertyValue } from "./analyticsProvider";
import {
  type AnalyticsSampler,
  PermissiveAnalyticsSampler,
  UserPercentageAnalyticsSampler,
} from "./analyticsSamplers";
import { ConsoleAnalyticsProvider } from "./consoleAnalyticsProvider";
import { FirebaseAnalyticsProvider } from "./firebaseAnalyticsProvider";
import { readPlayerProperties } from "./playerProperties";

declare module "../../core/stats/stats" {
  // Merges the members of this class into the `Analytics` type of the stats module, which can then
  // use them without importing this one.
  interface Analytics extends AnalyticsManager {}
}

interface Strategy {
  provider: AnalyticsProvider;
  sampler: AnalyticsSampler;
}

/**
 * Goes by type alone, so NaN and infinite numbers pass as well.
 */
const isValidPropertyValue = (value: unknown): value is PropertyValue =>
  ["string", "number", "boolean"].includes(typeof value);

/**
 * Hands everything that is counted to each analytics service, and keeps them told of what the player is like.
 * Commands count from their midst: no failure of a service reaches a caller.
 */
export class AnalyticsManager {
  private strategies: Strategy[] = [];
  /**
   * Kept as a field because two places need the same one: it thins the events for Amplitude, and
   * `updateAllPlayerProperties` reads from it whether the player is in the sample.
   */
  private readonly userSampler = new UserPercentageAnalyticsSampler();
  /**
   * One record for all providers together. A provider added later does not hear of a value noted
   * here until that value changes, so add providers before the first property is set.
   */
  private readonly lastSet = new Map<string, PropertyValue>();

  init(apiKey: string): void {
    // Emptied first, so a second `init` does not send each event twice.
    this.strategies = [];
    this.addProvider(new ConsoleAnalyticsProvider(), new PermissiveAnalyticsSampler());
    this.addProvider(new AmplitudeAnalyticsProvider(apiKey), this.userSampler);
    this.addProvider(new FirebaseAnalyticsProvider(), new PermissiveAnalyticsSampler());
    Log.Info(`[AnalyticsManager] initialized with ${this.strategies.length} provider(s)`);
  }

  addProvider(provider: AnalyticsProvider, sampler: AnalyticsSampler): void {
    this.strategies.push({ provider, sampler });
    provider.init();
  }

  loadInstrumentationConfig(text: string): void {
    // An empty text keeps the rules as they are.
    if (!text) return;
    try {
      // Expected shape: {"Analytics": {"Amplitude": {"Samplers": [{"Action": "fps", "Rate":
      // 0}]}}}. The `?.` covers the text "null", which parses without an error.
      const rules = JSON.parse(text)?.Analytics;
      if (!rules) {
        Log.Info("[AnalyticsManager] no Analytics key in instrumentation config");
        return;
      }
      for (const { provider, sampler } of this.strategies) {
        // A provider without a part of its own keeps the rules it has.
        if (!rules[provider.configKey]) continue;
        sampler.loadInstrumentConfig?.(rules[provider.configKey]);
        Log.Info(`[AnalyticsManager] loaded instrumentation config for ${provider.configKey}`);
      }
    } catch (error) {
      Log.Warn(`[AnalyticsManager] failed to parse instrumentation config: ${error}`);
    }
  }

  count(action: string, props?: StatsProps): void {
    this.countRaw(action, props);
  }

  /** For events without an entry in the table of names. */
  countRaw(action: string, props?: StatsProps): void {
    // Comes before the event, so that services already know the player's present state when the
    // event arrives.
    this.updateAllPlayerProperties();
    // The spread makes a copy, as the next function writes into its map. Culling comes second, so
    // the added `primary_source` is checked like the rest.
    const counted = cullInvalidProperties(action, injectGeneratedProperties({ ...props }));
    this.each(({ provider, sampler }) => {
      const { shouldFire, sampleRate } = sampler.shouldFireCount(action);
      // Each provider gets its own map with its own rate. `sample` is set last and replaces one
      // that the caller may have given.
      if (shouldFire) provider.count(action, { ...counted, [StatsProp.sample]: sampleRate });
    });
  }

  /** `price` in US dollars. */
  logRevenue(productId: string, price: number, quantity = 1): void {
    this.updateAllPlayerProperties();
    this.each(({ provider }) => provider.logRevenue(productId, price, quantity));
  }

  logSubscriptionBegin(product: string, pricePennies: number, durationDays: number, trialDays: number): void {
    this.updateAllPlayerProperties();
    this.each(({ provider }) =>
      provider.logSubscriptionBegin?.(product, pricePennies, durationDays, trialDays),
    );
  }

  logAdImpression(
    adFormat: string,
    adUnitId: string,
    networkName: string,
    spare1: string,
    networkPlacement: string,
    placement: string,
    creativeId: string,
    revenue: number,
    spare2: string,
    currency = "USD",
  ): void {
    const impression = {
      adFormat,
      adUnitId,
      networkName,
      spare1,
      networkPlacement,
      placement,
      creativeId,
      revenue,
      spare2,
      currency,
    };
    this.updateAllPlayerProperties();
    // A provider without this operation is passed over, and the same goes for the other optional
    // ones below.
    this.each(({ provider }) => provider.logAdImpression?.(impression));
  }

  logDAU(): void {
    this.updateAllPlayerProperties();
    this.each(({ provider }) => provider.logDAU?.());
  }

  logInstall(): void {
    this.updateAllPlayerProperties();
    this.each(({ provider }) => provider.logInstall?.());
  }

  logExperiments(variants: Record<string, unknown>): void {
    this.each(({ provider }) => provider.logExperiments(variants));
  }

  /** The id of the game account. */
  setUserId(id: number): void {
    // From here the id and no longer chance decides the player's share. For 1207 the sample value
    // is 7.21: inside a rate of 10, outside a rate of 5.
    this.each(({ provider, sampler }) => {
      provider.setUserId(id);
      sampler.setUserId?.(id);
    });
  }

  /** Only changes go out. */
  setPlayerProperty(name: string, value: PropertyValue): void {
    if (this.lastSet.get(name) === value) return;
    this.lastSet.set(name, value);
    this.each(({ provider }) => provider.setPlayerProperty(name, value));
  }

  setIfValid(name: string, value: PropertyValue | null | undefined): void {
    // Only null and undefined mean "not known". 0, false and an empty text are values and go out.
    if (value !== null && value !== undefined) this.setPlayerProperty(name, value);
  }

  setCMPUserProperties(
    canRequestAds: boolean,
    consentStatus: string,
    privacyOptionsStatus: string,
    consents: number,
    legitimateInterests: number,
  ): void {
    this.setPlayerProperty(StatsUserProp.cmp_can_request_ads, canRequestAds);
    this.setPlayerProperty(StatsUserProp.cmp_consent_status, consentStatus);
    this.setPlayerProperty(StatsUserProp.cmp_privacy_options_requirement_status, privacyOptionsStatus);
    this.setPlayerProperty(StatsUserProp.cmp_total_consent_count, consents);
    this.setPlayerProperty(StatsUserProp.cmp_total_legitimate_interest_count, legitimateInterests);
  }

  refreshLtvUserProperties(): void {
    this.updateAllPlayerProperties();
  }

  updateAllPlayerProperties(): void {
    // Screens count while they are drawn. What is read here must not make them follow it.
    const properties = untracked(() => readPlayerProperties(this.userSampler));
    for (const [name, value] of Object.entries(properties)) this.setIfValid(name, value);
  }

  update(): void {
    this.each(({ provider }) => provider.update?.());
  }

  onPause(): void {
    this.each(({ provider }) => provider.onPause?.());
  }

  onResume(): void {
    this.each(({ provider }) => provider.onResume?.());
  }

  /**
   * The `try` stands inside the loop, so after one provider or its sampler throws, the next ones
   * still get the call. It catches only what is thrown at once; a promise that fails later is the
   * provider's own to handle.
   */
  private each(call: (strategy: Strategy) => void): void {
    for (const strategy of this.strategies) {
      try {
        call(strategy);
      } catch (error) {
        Log.Warn(`[AnalyticsManager] ${strategy.provider.configKey} failed: ${error}`);
      }
    }
  }
}

/** Changes the given map. */
function injectGeneratedProperties(props: StatsProps): StatsProps {
  // The first name present wins: `source` "shop" with `additional_source` "offer" gives "offer",
  // `source` alone gives "shop". With neither, nothing is added.
  const source = [StatsProp.additional_source, StatsProp.source].find((name) => name in props);
  if (source) props[StatsProp.primary_source] = props[source];
  return props;
}

/** Analytics services take texts, numbers and booleans. */
function cullInvalidProperties(action: string, props: StatsProps): EventProperties {
  const valid: EventProperties = {};
  for (const [name, value] of Object.entries(props)) {
    if (isValidPropertyValue(value)) {
      valid[name] = value;
    } else if (value === null || value === undefined) {
      // A missing value is ordinary and only noted. Any other type, such as an array or an object,
      // is a mistake at the place that counts, hence the error below. Either way just this
      // property is dropped and the event still goes out.
      Log.Info(
        `[Analytics] stat contains null property value, culling prop: stat: ${action} property: ${name}`,
      );
    } else {
      Log.Error(
        `[Analytics] stat contains invalid property type, culling prop: stat: ${action} property: ${name} type: ${typeof value}`,
      );
    }
  }
  return valid;
}
