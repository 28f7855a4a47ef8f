/** What the Cordova plugin `cordova-plugin-applovin-max` puts on the page of a phone build. */
interface AdPlugin {
  VERSION: string;
  initialized: boolean;
  /** By ad unit id. */
  isAdReadyValues: Record<string, boolean>;
  initialize(sdkKey: string, started: (configuration: Record<string, unknown>) => void): void;
  isInterstitialReady(adUnitId: string): boolean;
  isRewardedAdReady(adUnitId: string): boolean;
  loadInterstitial(adUnitId: string): void;
  loadRewardedAd(adUnitId: string): void;
  showInterstitial(adUnitId: string): void;
  showRewardedAd(adUnitId: string): void;
  // Older plugins lack these two.
  setInterstitialExtraParameter?(adUnitId: string, key: string, value: string): void;
  setRewardedAdExtraParameter?(adUnitId: string, key: string, value: string): void;
  showMediationDebugger(): void;
  setUserId(userId: string): void;
  setMuted(muted: boolean): void;
  trackEvent(name: string, parameters?: Record<string, string>): void;
  setHasUserConsent(hasConsent: boolean): void;
  setDoNotSell(doNotSell: boolean): void;
}

/** What the plugin tells of an ad. Each event has only some of it. */
export interface AdEvent {
  adUnitId?: string;
  networkName?: string;
  /** US dollars for one impression. */
  revenue?: number | string;
  errorCode?: number | string;
  errorMessage?: string;
  adLoadFailureInfo?: string;
  mediatedNetworkErrorMessage?: string;
  mediatedNetworkErrorCode?: string;
  networkPlacement?: string;
  placement?: string;
  creativeIdentifier?: string;
  creativeId?: string;
}

interface AdGlobals {
  applovin?: AdPlugin;
  cordova?: { exec?: unknown; fireWindowEvent?: unknown };
  Capacitor?: { createEvent?: unknown };
}

const page = globalThis as AdGlobals;

/** The ad network's kit. Only phone builds have it. */
export const adKit = {
  getPlugin: (): AdPlugin | undefined => page.applovin,
  /** Returns the way to end it. */
  on(name: string, listener: (event: AdEvent) => void): () => void {
    const heard = (event: Event) => listener(event as AdEvent);
    addEventListener(name, heard);
    return () => removeEventListener(name, heard);
  },
  /** The parts of the phone's bridge that the plugin needs to be heard. */
  describeBridge: () => ({
    cordova: page.cordova !== undefined,
    exec: page.cordova?.exec !== undefined,
    fireWindowEvent: page.cordova?.fireWindowEvent !== undefined,
    createEvent: page.Capacitor?.createEvent !== undefined,
  }),
};
