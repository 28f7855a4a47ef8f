/*
 * Runs AdjustManager against a fake kit placed in the globals, so that whatever the manager hands
 * over can be read back from mocks. Each test gets a fresh world, fresh preferences and a fresh
 * manager on a pretended Android phone, then mixes init, reports and changes of preferences in the
 * order it is about. Where a report or an id comes through a promise, the test waits before it
 * looks. Replaced services, globals and spies are put back after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import { Preferences } from "../../core/preferences";
import { provide, withdraw } from "../../core/services";
import { RemoteConfigManager } from "../../core/settings/remoteConfigManager";
import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import type { Player } from "../../simulation/player";
import { startTestWorld } from "../../simulation/testWorld";
import { AdjustManager } from "./adjustManager";
import { AdjustEventTokensAndroid, AdjustEventTokensIos } from "./eventTokens";

/** Stands for each class of the kit: what it was made with, and by each setter's name what it was given. */
class Recorded {
  [setter: string]: unknown;
  constructor(...made: unknown[]) {
    this.made = made;
    // biome-ignore lint/correctness/noConstructorReturn: the kit's classes have more setters than matter here
    return new Proxy(this, {
      // A name not yet set gives a function that records its arguments; a name already set gives
      // the recorded arguments, which the expectations compare. So each setter can be called only
      // once per object: after that, the name holds a list.
      get: (values, setter: string) =>
        values[setter] ?? ((...given: unknown[]) => Object.assign(values, { [setter]: given })),
    });
  }
}

/**
 * Functions that put back what beforeEach replaced. The splice in afterEach empties the list, so
 * nothing is restored twice.
 */
const undo: (() => void)[] = [];
const kit = {
  initSdk: vi.fn(),
  enable: vi.fn(),
  disable: vi.fn(),
  trackEvent: vi.fn(),
  trackThirdPartySharing: vi.fn(),
  getAdid: (answer: (id: string) => void) => answer("device-1"),
  getGoogleAdId: (answer: (id: string) => void) => answer("ad-1"),
  // Throws, and still the test of the advertising ids expects an empty text from getIdfv, not an
  // error.
  getIdfv: () => {
    throw new Error("not here");
  },
};
const enqueue = vi.fn(async () => {});
let preferences: Preferences;
let player: Player;
let manager: AdjustManager;

/**
 * Events are recorded by token, so the names are found again by searching the Android table, the
 * one the manager uses under the pretended platform.
 */
const sentEvents = () =>
  kit.trackEvent.mock.calls.map(([{ made }]) =>
    Object.keys(AdjustEventTokensAndroid).find((event) => AdjustEventTokensAndroid[event] === made[0]),
  );

beforeEach(() => {
  vi.clearAllMocks();
  for (const level of ["Info", "Warn"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  undo.push(
    replaceService(device, { platform: "android", isNative: true }),
    replaceService(runtime, {}),
    replaceService(keyValueStore, { get: async () => null, set: async () => {} }),
  );
  vi.stubGlobal("Adjust", kit);
  for (const name of ["AdjustConfig", "AdjustEvent", "AdjustThirdPartySharing"])
    vi.stubGlobal(name, Recorded);
  player = startTestWorld();
  preferences = new Preferences();
  provide("preferences", preferences);
  provide("simulation", { enqueue } as never);
  // The answer about ads is fixed, which leaves the preferences as the one thing that the tests
  // vary.
  provide("compliance", { init: preferences.init, canRequestAdsImmediate: () => "True" } as never);
  // Must come after the device is replaced, for the manager picks its table of tokens from the
  // platform when it is constructed.
  manager = new AdjustManager();
});
afterEach(() => {
  for (const restore of undo.splice(0)) restore();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  // Only one test provides remoteConfig, but its list of networks would change the answers of
  // later tests if it stayed.
  withdraw("preferences", "simulation", "remoteConfig", "compliance");
});

test("every event has a token of its own on each platform, but one that is never sent", () => {
  const tokens = [AdjustEventTokensIos, AdjustEventTokensAndroid].flatMap(Object.values);
  // A set drops repeats, so a token shared by two events or by both platforms would lower the
  // count.
  expect(new Set(tokens).size).toBe(2 * 103 + 1);
  expect(tokens.filter((token) => !/^[a-z0-9]{6}$/.test(token))).toEqual(["", ""]);
});

test("milestones are sent by their tokens, some only once in a player's life", async () => {
  manager.init("", "token");
  manager.trackEventOnce("match_complete_1");
  manager.trackEventOnce("match_complete_1");
  manager.trackEvent("started_match");
  expect(Log.Warn).not.toHaveBeenCalled();
  manager.trackEvent("no_such_event");
  expect(Log.Warn).toHaveBeenCalledWith("[AdjustManager] unknown event name: no_such_event");
  // The start of the kit sends load_start by itself. The event started_match is absent though it
  // raised no warning: the manager warns only of names that its table lacks.
  await vi.waitFor(() => expect(sentEvents()).toEqual(["load_start", "match_complete_1"]));
  expect(player.checkFlag("Adjust_match_complete_1")).toBe(true);
  // The second call found the flag already set, so only one command went to the simulation.
  expect(enqueue).toHaveBeenCalledTimes(1);

  manager.trackRevenue("purchase", 4.99, "USD", "transaction-1");
  await vi.waitFor(() => expect(manager.adId).toBe("device-1"));
  expect(kit.trackEvent.mock.lastCall![0]).toMatchObject({
    setRevenue: [4.99, "USD"],
    setTransactionId: ["transaction-1"],
  });
});

test.each([
  ["agrees", false, ["load_start", "match_complete_1", "purchase"]],
  ["refuses", true, []],
])("what happens before the player %s is told by their choice", async (_, refuses, told) => {
  // These calls come before init, so the manager holds them and runs them in order once init has
  // dealt with the kit. That is why load_start still leads the list.
  manager.trackEventOnce("match_complete_1");
  manager.trackEventOnce("match_complete_1");
  manager.trackRevenue("purchase", 4.99, "USD", "transaction-1");
  preferences.SetBool("AnalyticsOptOut", refuses);
  manager.init("", "token");
  // A timer fires after the pending promises. Waiting for the expected list would not do here,
  // since an empty list matches at once, before a wrong report could arrive.
  await new Promise((resolve) => setTimeout(resolve));
  expect(sentEvents()).toEqual(told);
  // A refusal must not use up the milestone, or it could never be sent after a change of mind.
  expect(player.checkFlag("Adjust_match_complete_1")).toBe(!refuses);
});

test("a player who wants no analytics is left alone until they change their mind", async () => {
  preferences.SetBool("AnalyticsOptOut", true);
  manager.init("", "token");
  manager.configureThirdPartySharing(false);
  manager.trackEventOnce("match_complete_1");
  expect(kit.initSdk).not.toHaveBeenCalled();

  // The change runs the manager's effect, which starts the kit and then passes on the sharing
  // choice made while it was off.
  preferences.SetBool("AnalyticsOptOut", false);
  expect(kit.trackThirdPartySharing.mock.lastCall![0]).toMatchObject({ made: [false] });
  manager.trackEventOnce("match_complete_1");
  await vi.waitFor(() => expect(sentEvents()).toEqual(["load_start", "match_complete_1"]));

  preferences.SetBool("AnalyticsOptOut", true);
  expect(kit.disable).toHaveBeenCalledTimes(1);
  manager.trackRevenue("purchase", 4.99, "USD", "transaction-1");
  preferences.SetBool("AnalyticsOptOut", false);
  preferences.SetBool("SFXMuted", true); // is no news for it
  // Once for the first agreement and once for the second. The unrelated switch adds none, because
  // the effect follows a computed value that stayed the same.
  expect(kit.enable).toHaveBeenCalledTimes(2);
  expect(kit.initSdk).toHaveBeenCalledTimes(1);
});

test.each([
  ["a browser", undefined, "token"],
  ["a build without a key", kit, ""],
])("%s sends nothing and forgets nothing", async (_, globalKit, appToken) => {
  vi.stubGlobal("Adjust", globalKit);
  manager.init("ios", appToken);
  manager.trackEvent("load_complete");
  manager.trackEventOnce("match_complete_1");
  manager.configureThirdPartySharing(false);
  expect(kit.trackEvent).not.toHaveBeenCalled();
  // Nothing could be sent, so the flag stays unset and the milestone remains open.
  expect(player.checkFlag("Adjust_match_complete_1")).toBe(false);
  expect([manager.adId, await manager.getAdjustId()]).toEqual(["Unknown", ""]);
});

test("advertising ids are the player's own once they want no personalized ads", async () => {
  manager.init("", "token");
  expect([await manager.getGoogleAdId(), await manager.getIdfa(), await manager.getIdfv()]).toEqual([
    "ad-1",
    "",
    "",
  ]);
  // Only advertising ids depend on this switch; the attribution service's own id is read without
  // asking it.
  preferences.SetBool("PersonalizedAdsOptOut", true);
  expect([await manager.getGoogleAdId(), await manager.getAdjustId()]).toEqual(["", "device-1"]);
});

test("partners are told both of a refusal and of its end", () => {
  manager.init("", "token");
  manager.configureThirdPartySharing(false);
  manager.configureThirdPartySharing(true);
  expect(kit.trackThirdPartySharing.mock.calls.map(([{ made }]) => made)).toEqual([[false], [true]]);
});

test("a network that pays players is known by part of its name, until another brings the player", () => {
  manager.init("", "token");
  // Plays the service's part by calling the callback that the manager gave to the kit at its
  // start.
  const attribute = (network: string | null) =>
    kit.initSdk.mock.lastCall![0].setAttributionCallback[0]({ network, campaign: "c" });
  attribute("RAIN");
  // The built-in list holds "RA", which is part of "RAIN". Upper and lower case count.
  expect(manager.isIncentivized).toBe(true);
  const remoteConfig = new RemoteConfigManager();
  remoteConfig.init(new Map([["incent_networks", { stringVal: "Mistplay,,Tapjoy" }]]));
  provide("remoteConfig", remoteConfig);
  // The new list has no effect yet: the answer from the read before is kept until the next
  // attribution.
  expect(manager.isIncentivized).toBe(true);
  attribute("RAIN");
  // The same network reported again clears the kept answer, and neither Mistplay nor Tapjoy is
  // part of "RAIN". The gap between the two commas must be skipped, since an empty piece is found
  // in every name.
  expect(manager.isIncentivized).toBe(false);
  attribute("Tapjoy Offerwall");
  expect(manager.isIncentivized).toBe(true);
  attribute(null);
  expect([manager.isIncentivized, manager.installNetwork, manager.installCampaign]).toEqual([false, "", "c"]);
});
