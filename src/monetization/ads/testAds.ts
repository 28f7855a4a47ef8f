/*
 * Runs a test game with live ads against an ad network held in memory. `startAds` replaces the
 * platform services, keeps their restorers in `undo`, starts the game and then builds the ad
 * manager. Calls to the plugin are noted in `told`, and a test answers them by firing events with
 * `say` or `load`. `endAds` has to follow, or the replacements stay for the next test.
 */
import { readFile } from "node:fs/promises";
import { vi } from "vitest";
import { provide, services } from "../../core/services";
import { type AdEvent, adKit } from "../../platform/adKit";
import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import { startTestGame } from "../../simulation/handlers/testGame";
import { AdMediationManager } from "./adMediationManager";
import { RtbfManager } from "./bidFloors/rtbfManager";

/** The units of the shipped settings. */
export const unit = {
  rewarded: "00000000000000a1",
  highRewarded: "00000000000000a2",
  interstitial: "00000000000000b1",
  highInterstitial: "00000000000000b2",
};

/** Stands for the kit of the ad network: notes what it is told, and says what the test lets it say. */
class TestAdNetwork {
  /**
   * By ad unit id. `load` sets true and nothing here sets it back, so that is up to the test.
   */
  readonly ready: Record<string, boolean> = {};
  readonly told: string[] = [];
  private readonly listeners: { name: string; hear(event: AdEvent): void }[] = [];

  readonly plugin = new Proxy({ initialized: false } as Record<string, unknown>, {
    // A name without a member becomes a function that hands its call to `answer`. `initialized` is
    // found even while false, as `??` passes over only null and undefined.
    get: (members, name: string) => members[name] ?? ((...given: unknown[]) => this.answer(name, given)),
  });

  private answer(name: string, given: unknown[]): unknown {
    if (name.endsWith("Ready")) return this.ready[given[0] as string] ?? false;
    if (name === "initialize") {
      this.plugin.initialized = true;
      // The callback is the last argument. As a microtask it runs after the code that called
      // `initialize` has finished its own step.
      queueMicrotask(() => (given.pop() as (configuration: object) => void)({}));
    }
    this.told.push([name, ...given.slice(0, 3)].filter((part) => typeof part !== "function").join(" "));
  }

  /**
   * An arrow function, because `startAds` hands `on` over by itself and `this` must still be the
   * network.
   */
  on = (name: string, hear: (event: AdEvent) => void) => {
    const listener = { name, hear };
    this.listeners.push(listener);
    return () => void this.listeners.splice(this.listeners.indexOf(listener), 1);
  };

  /** `name` without "On" and "Event". */
  say(name: string, adUnitId: string, event: AdEvent = {}): void {
    // Goes over a copy, since a listener may take itself off while it is called.
    for (const listener of [...this.listeners]) {
      if (listener.name === `On${name}Event`) listener.hear({ adUnitId, ...event });
    }
  }

  /**
   * Ready is set before the event, so a listener that asks at once hears yes.
   */
  load(format: "Interstitial" | "RewardedAd", adUnitId: string, revenue: number | string): void {
    this.ready[adUnitId] = true;
    this.say(`${format}Loaded`, adUnitId, { revenue, networkName: "net" });
  }

  /** The loads asked for since the last call. */
  takeLoads(): string[] {
    // The second word of a note is the unit id. The next line drops all notes, not only the loads,
    // so look at other orders first.
    const loads = this.told.filter((order) => order.startsWith("load"));
    this.told.length = 0;
    return loads.map((order) => order.split(" ")[1]!);
  }
}

export const undo: (() => void)[] = [];

/** The live game on a phone whose player has agreed to everything. */
export function startAds(stands: Parameters<typeof startTestGame>[1] = {}) {
  const network = new TestAdNetwork();
  undo.push(
    replaceService(runtime, {
      // A file that cannot be read answers with the text "missing" and status 200, not with a
      // failure.
      fetch: async (path) => new Response(await readFile(`public${path}`).catch(() => "missing")),
    }),
    replaceService(device, { platform: "android", isNative: true }),
    replaceService(adKit, { getPlugin: () => network.plugin as never, on: network.on }),
    replaceService(keyValueStore, { get: async () => null, set: async () => {} }),
  );
  const adjust = {
    configureThirdPartySharing: vi.fn(),
    trackAdRevenue: vi.fn(),
    trackEvent: () => {},
    trackEventOnce: () => {},
    installNetwork: "",
    installCampaign: "Spring",
  };
  const remoteConfig = {
    values: {} as Record<string, string>,
    getInt: (key: string) => Number(remoteConfig.values[key] ?? 0),
    getFloat: (key: string, fallback: number) => Number(remoteConfig.values[key] ?? fallback),
    getString: (key: string) => remoteConfig.values[key] ?? "",
  };
  const variants: Record<string, number> = {};
  // `stands` is spread last and replaces whole services, it does not merge into them.
  const game = startTestGame(
    {},
    {
      compliance: { init: async () => {}, canRequestAdsImmediate: () => "True" },
      idfa: { status: "not_applicable" },
      discovery: { adsPlatformConfig: "", geoIp: { countryIso: "DE" } },
      userAccount: { userId: "77", gameSessionToken: "game", userSessionToken: "user" },
      sounds: { isDeviceMuted: async () => true },
      gameConstants: { doSimulatedAds: false, genre: "Puzzle" },
      achievements: { isFeatureUnlocked: () => false },
      experiments: { getVariant: (key: string) => variants[key] ?? 0 },
      rtbf: new RtbfManager(),
      adjust,
      remoteConfig,
      ...stands,
    },
  );
  provide("adMediation", new AdMediationManager());
  return { ...game, network, adjust, remoteConfig, variants, ads: services.adMediation };
}

export function endAds(): void {
  // Last replaced, first restored. `splice(0)` also empties the list for the next test.
  for (const restore of undo.splice(0).reverse()) restore();
  vi.useRealTimers();
  vi.restoreAllMocks();
}
