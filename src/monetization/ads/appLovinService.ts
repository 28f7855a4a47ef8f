/*
 * Stands between the game and the ad kit's plugin, which is fetched from `adKit` on every call, so
 * nothing here remembers whether it was there before. Questions read the plugin directly and
 * replace a missing answer with a default. Loading and showing go through functions made by
 * `orderFor`, which only pass the order on: what becomes of an ad is not returned here, and
 * callers have to follow the kit's events for it. Consent, mute and user id are handed over at
 * once and are not stored for a plugin that turns up later.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { adKit } from "../../platform/adKit";

// Everything that is asked of the ad network's kit. Where there is none, questions have a harmless answer and
// orders do nothing.

export type AdFormat = "interstitial" | "rewarded";

const TAG = "[AppLovinService]";

/** Resolves with the kit's configuration once it has started. */
export function initialize(sdkKey: string): Promise<Record<string, unknown>> {
  // The promise settles through the kit's callback and has no time limit, so it stays pending for
  // as long as the kit doesn't answer.
  const plugin = adKit.getPlugin();
  if (!plugin) {
    Log.Warn(`${TAG} initialize — plugin not present, skipping`);
    return Promise.resolve({});
  }
  // A second call must not start the kit again. It resolves with an empty object, the same answer
  // as without a plugin, so callers can't read the configuration from a repeated call.
  if (plugin.initialized) {
    Log.Info(`${TAG} initialize — already initialized`);
    return Promise.resolve({});
  }
  Log.Info(`${TAG} initialize — calling native SDK init`);
  return new Promise((resolve) => {
    plugin.initialize(sdkKey, (configuration) => {
      Log.Info(`${TAG} SDK initialized — config keys: ${Object.keys(configuration).join(", ")}`);
      resolve(configuration);
    });
  });
}

export const isPluginPresent = (): boolean => adKit.getPlugin() !== undefined;
/**
 * Stricter than `isPluginPresent`: a plugin that is there but hasn't finished starting still gives
 * false.
 */
export const isAvailable = (): boolean => adKit.getPlugin()?.initialized ?? false;
export const getPluginVersion = (): string => adKit.getPlugin()?.VERSION ?? "n/a";
/** Whether an ad is ready, by ad unit id. */
export const getAdReadyValues = (): Record<string, boolean> => adKit.getPlugin()?.isAdReadyValues ?? {};
/**
 * Counts the units the kit has an entry for, ready or not: `{ a: true, b: false }` gives 2.
 */
export const getMediatedAdUnitCount = (): number => Object.keys(getAdReadyValues()).length;

export const isInterstitialReady = (adUnitId: string): boolean =>
  adKit.getPlugin()?.isInterstitialReady(adUnitId) ?? false;
export const isRewardedAdReady = (adUnitId: string): boolean =>
  adKit.getPlugin()?.isRewardedAdReady(adUnitId) ?? false;

/** The kit, or a warning that `order` is in vain. */
function pluginFor(order: string) {
  const plugin = adKit.getPlugin();
  if (!plugin) Log.Warn(`${TAG} ${order} — SDK not available`);
  return plugin;
}

/**
 * `order` is both the name of the plugin's method and the label in the log, so the two can't drift
 * apart. Adding an order means adding its name to this union. The log line after the call says
 * that the order was handed over, not that an ad was loaded or shown.
 */
const orderFor =
  (order: "loadInterstitial" | "loadRewardedAd" | "showInterstitial" | "showRewardedAd") =>
  (adUnitId: string): void => {
    const plugin = pluginFor(order);
    if (!plugin) return;
    plugin[order](adUnitId);
    Log.Info(`${TAG} ${order} ${adUnitId}`);
  };

export const loadInterstitial = orderFor("loadInterstitial");
export const loadRewardedAd = orderFor("loadRewardedAd");
export const showInterstitial = orderFor("showInterstitial");
export const showRewardedAd = orderFor("showRewardedAd");

/**
 * An empty `value` is passed on like any other; `FlooredLoads.removeBidFloor` relies on this to
 * blank a floor that was set earlier.
 */
export function setAdExtraParameter(format: AdFormat, adUnitId: string, key: string, value: string): void {
  const plugin = adKit.getPlugin();
  if (!plugin) return;
  const setter = format === "rewarded" ? "setRewardedAdExtraParameter" : "setInterstitialExtraParameter";
  // A plugin can be present and still lack these setters, so the method itself is checked before
  // it is called. The parameter is then skipped and the ad can still load without it.
  if (!plugin[setter]) {
    Log.Info(
      `${TAG} setAdExtraParameter — native plugin doesn't expose ${format} extra-parameter API (${key}=${value} skipped)`,
    );
    return;
  }
  plugin[setter](adUnitId, key, value);
  Log.Info(`${TAG} setAdExtraParameter ${format} ${adUnitId} ${key}=${value}`);
}

export function showMediationDebugger(): void {
  const plugin = pluginFor("showMediationDebugger");
  if (!plugin) return;
  plugin.showMediationDebugger();
  Log.Info(`${TAG} showMediationDebugger`);
}

export function trackEvent(name: string, parameters?: Record<string, string>): void {
  const plugin = pluginFor("trackEvent");
  if (!plugin) return;
  plugin.trackEvent(name, parameters);
  Log.Info(`${TAG} trackEvent ${name}`);
}

export const setUserId = (userId: string): void => adKit.getPlugin()?.setUserId(userId);
export const setMuted = (muted: boolean): void => adKit.getPlugin()?.setMuted(muted);

/** Ads keep quiet when the phone is switched to silent. */
export const syncAdMute = (): Promise<void> => services.sounds.isDeviceMuted().then(setMuted);

/**
 * Without a plugin the choice is dropped and not repeated later, so it has to be given again once
 * there is one. The log line is written in both cases.
 */
export function setHasUserConsent(hasConsent: boolean): void {
  adKit.getPlugin()?.setHasUserConsent(hasConsent);
  Log.Info(`${TAG} setHasUserConsent(${hasConsent})`);
}

export function setDoNotSell(doNotSell: boolean): void {
  adKit.getPlugin()?.setDoNotSell(doNotSell);
  Log.Info(`${TAG} setDoNotSell(${doNotSell})`);
}

/** For developers. */
export const diagnose = () => ({
  pluginPresent: isPluginPresent(),
  initialized: isAvailable(),
  version: getPluginVersion(),
  bridge: adKit.describeBridge(),
  isAdReadyValuesKeys: Object.keys(getAdReadyValues()),
});
