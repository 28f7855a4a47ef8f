/*
 * Tests `AnalyticsManager` together with its own providers, while the Amplitude and Firebase kits
 * are replaced by recorders. Each test calls `startAnalytics` itself, after setting whatever must
 * differ from the start. Two things decide whether calls pass: `answer`, the word of the consent
 * platform, and the "AnalyticsOptOut" preference. Calls travel through promises, so `settle` has
 * to come before the records in `amplitude` and `firebase` are read.
 */
import { type Signal, signal } from "@preact/signals";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { CredentialType } from "../../core/identity/accounts";
import { Log } from "../../core/log";
import { Preferences } from "../../core/preferences";
import { provide, withdraw } from "../../core/services";
import { Stats } from "../../core/stats/stats";
import { DAY_MS } from "../../core/timeUnits";
import { amplitudeKit } from "../../platform/amplitudeKit";
import { firebaseAnalytics } from "../../platform/firebaseAnalytics";
import { keyValueStore } from "../../platform/keyValueStore";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import { timestampFromMs } from "../../schema/timestamp";
import { startTestWorld } from "../../simulation/testWorld";
import { AnalyticsManager } from "./analyticsManager";

const NOW = 1_750_000_000_000;

const undo: (() => void)[] = [];
/** What reached each service, in order. */
let amplitude: unknown[][];
let firebase: unknown[][];
let preferences: Preferences;
let manager: AnalyticsManager;
/** What the consent platform says. */
let answer: Signal<string>;

/**
 * Takes a function and not the array itself: tests put a new array into `amplitude` midway, and
 * later calls must land in that one.
 */
const record = (calls: () => unknown[][], name: string) =>
  vi.fn(async (...values: unknown[]) => void calls().push([name, ...values]));
/**
 * A timeout fires only after the waiting microtasks are done, so chains of promises that need no
 * timer have run to their end.
 */
const settle = () => vi.waitFor(() => new Promise((resolve) => setTimeout(resolve)));
const named = (calls: unknown[][], name: string) => calls.filter(([called]) => called === name);

/**
 * The order counts. `compliance` borrows the `init` of the preferences, and the gate calls it
 * while it is being built, which happens inside `manager.init`. So the player's choice counts as
 * known once the stored settings are read.
 */
function startAnalytics({ apiKey = "key", settings = "{}" } = {}) {
  undo.push(replaceService(keyValueStore, { get: async () => settings, set: async () => {} }));
  preferences = new Preferences();
  provide("preferences", preferences);
  provide("compliance", { init: preferences.init, canRequestAdsImmediate: () => answer.value } as never);
  manager = new AnalyticsManager();
  manager.init(apiKey);
  provide("analytics", manager);
}

beforeEach(() => {
  answer = signal("True");
  amplitude = [];
  firebase = [];
  // Silences the log and also lets tests check what was written to it.
  for (const level of ["Info", "Warn", "Error"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  undo.push(
    replaceService(runtime, {}),
    replaceService(amplitudeKit, {
      start: record(() => amplitude, "start"),
      setOptOut: record(() => amplitude, "setOptOut"),
      track: record(() => amplitude, "track"),
      setUserId: record(() => amplitude, "setUserId"),
      setUserProperty: record(() => amplitude, "setUserProperty"),
    }),
    replaceService(firebaseAnalytics, {
      isAvailable: () => true,
      setEnabled: record(() => firebase, "setEnabled"),
      logEvent: record(() => firebase, "logEvent"),
      setUserId: record(() => firebase, "setUserId"),
      setUserProperty: record(() => firebase, "setUserProperty"),
    }),
  );
  startTestWorld({ now: NOW });
});
afterEach(() => {
  for (const restore of undo.splice(0)) restore();
  withdraw("analytics", "preferences", "compliance", "pushNotifications", "userAccount");
  vi.restoreAllMocks();
});

describe("an event", () => {
  test("reaches every service with the values that services take, and names its main source", async () => {
    startAnalytics();
    // One value of each kind: the 0 must survive, the null is dropped with a note, and the array
    // is dropped with an error, since its `typeof` is "object".
    const props = {
      source: "shop",
      additional_source: "offer",
      quantity: 0,
      name: null,
      level: [3] as never,
    };
    // Compared at the end: the manager adds `primary_source` to a copy, and the caller's map must
    // stay as it was.
    const before = { ...props };
    Stats.Count("econ_resource_earned", props);
    await settle();
    // `additional_source` wins over `source`, so the main source is "offer". No sampling rules are
    // loaded, which leaves the rate at 100.
    const sent = {
      source: "shop",
      additional_source: "offer",
      quantity: 0,
      primary_source: "offer",
      sample: 100,
    };
    expect(named(amplitude, "track")).toEqual([["track", "econ_resource_earned", sent]]);
    expect(named(firebase, "logEvent")).toEqual([["logEvent", "econ_resource_earned", sent]]);
    expect(Log.Info).toHaveBeenCalledWith(
      expect.stringMatching(
        /^\[STATS\] \[.+\] econ_resource_earned - source: shop, .*quantity: 0, .*sample: 100$/,
      ),
    );
    expect(props).toEqual(before);
    expect(Log.Error).toHaveBeenCalledWith(
      "[Analytics] stat contains invalid property type, culling prop: stat: econ_resource_earned property: level type: object",
    );
  });

  test("keeps within what the phone's analytics accept", async () => {
    startAnalytics();
    manager.count("subscription_transaction_failed_no_mapping", {
      publisher_custom_purposes_legitimate_interest_count: 3,
      accepted: true,
      message: "m".repeat(120),
    });
    manager.setPlayerProperty("cmp_privacy_options_requirement_status", 12.5);
    await settle();
    // Names of events and their properties end at 40 characters, so this event of 42 loses its
    // last two. Texts end at 100, and true becomes 1.
    expect(named(firebase, "logEvent")).toEqual([
      [
        "logEvent",
        "subscription_transaction_failed_no_mappi",
        { publisher_custom_purposes_legitimate_int: 3, accepted: 1, message: "m".repeat(100), sample: 100 },
      ],
    ]);
    // Names of player properties end sooner, at 24 characters, and the number goes out as text.
    // Amplitude gets both unchanged.
    expect(firebase).toContainEqual(["setUserProperty", "cmp_privacy_options_requ", "12.5"]);
    expect(amplitude).toContainEqual(["setUserProperty", "cmp_privacy_options_requirement_status", 12.5]);
  });

  test("left out of the sample still reaches the other services", async () => {
    startAnalytics();
    // Sample values start at 0 and none is below a rate of 0, so "fps" is left out for each
    // player. "dau" has no rule and falls back to the base rate of 100. The rules name only
    // Amplitude, so Firebase still gets both.
    manager.loadInstrumentationConfig(
      JSON.stringify({ Analytics: { Amplitude: { Samplers: [{ Action: "fps", Rate: 0 }] } } }),
    );
    manager.count("fps");
    manager.count("dau");
    await settle();
    expect(named(amplitude, "track").map(([, event]) => event)).toEqual(["dau"]);
    expect(named(firebase, "logEvent").map(([, event]) => event)).toEqual(["fps", "dau"]);
  });

  test("never fails, whatever a service does", async () => {
    startAnalytics();
    const broken = () => {
      throw new Error("broken");
    };
    // Its sampler throws as well, so the manager has to catch a failure that comes before the
    // provider is even asked.
    manager.addProvider(
      {
        configKey: "Broken",
        init: () => {},
        count: broken,
        setUserId: broken,
        setPlayerProperty: broken,
        logExperiments: broken,
        logRevenue: broken,
      },
      { shouldFireCount: broken, getGlobalSampleRate: broken, isGloballySampled: broken },
    );
    // Fails as a rejected promise, which the `try` in the manager cannot catch because nothing
    // there waits for it.
    firebaseAnalytics.logEvent = async () => broken();
    manager.count("dau");
    manager.count("fps");
    await settle();
    expect(named(amplitude, "track")).toHaveLength(2);
  });
});

describe("what services know of the player", () => {
  test("is complete as far as it can be told, and only changes are sent", async () => {
    startAnalytics();
    const player = startTestWorld({
      now: NOW,
      player: {
        lifetimeSpendCents: 499,
        lifetimeAdsRevDollars: 0.25,
        counters: { purchased_a: 2, purchased_b: 1, other: 9 },
        installDate: timestampFromMs(NOW - 3.5 * DAY_MS),
        adFreeDate: timestampFromMs(NOW + 1.2 * DAY_MS),
        playerStats: { shipsSunkSize1: 1, shipsSunkSize4: 2 },
      },
    });
    const credentials = [CredentialType.Device, CredentialType.Facebook, CredentialType.Apple];
    // Keyed by place in the list: 0 for the device, 1 for Facebook, 2 for Apple.
    const accountCredentials = new Map(credentials.map((credentialType, id) => [id, { credentialType }]));
    provide("userAccount", { activeAccount: { accountCredentials } } as never);
    // Any counted event first sends what has changed about the player, so one is enough to get all
    // properties told.
    manager.count("dau");
    await settle();
    const told = Object.fromEntries(
      named(amplitude, "setUserProperty").map(([, name, value]) => [name, value]),
    );
    // Worked from the player above: 499 cents are 4.99 dollars, and 0.25 from ads makes 5.24.
    // Purchases are 2 + 1, without the counter `other`. The 3.5 days since install round down to
    // 3, the 1.2 days left without ads round up to 2. Ships of all sizes add up to 3.
    expect(told).toMatchObject({
      iap_spent: 4.99,
      ltv: 5.24,
      iap_count: 3,
      days_since_install: 3,
      ad_free: true,
      ad_free_type: "ad_free_time",
      ad_free_days_left: 2,
      ships_sunk_lifetime: 3,
      last_deploy_method: "",
      login: "Facebook",
      is_globally_sampled: true,
    });
    // Their managers have not started.
    expect(told).not.toHaveProperty("xp_level");
    expect(told).not.toHaveProperty("push_notifs_on");

    amplitude = [];
    player.proto.turnsCompleted = 8;
    manager.count("dau");
    await settle();
    // The last entry is the event itself. Before it stands just the one property that changed,
    // though all were read again.
    expect(amplitude.slice(0, -1)).toEqual([["setUserProperty", "total_turns", 8]]);
  });
});

describe("a player who wants no analytics", () => {
  test("is left alone from the first moment, though their settings are read later", async () => {
    // The two calls below are made before the stored settings are read. The gate holds them until
    // then, finds analytics refused and lets neither pass.
    startAnalytics({ settings: '{"AnalyticsOptOut":true}' });
    manager.setUserId(7);
    manager.count("application_start");
    await settle();
    // Not even "start" is there, as a kit that has not started needs no opt-out.
    expect(amplitude).toEqual([]);
    // The phone remembers whether it sends by itself.
    expect(firebase).toEqual([["setEnabled", false]]);
  });

  test("can change their mind at any time, and is known again afterwards", async () => {
    startAnalytics();
    manager.setUserId(7);
    await settle();
    preferences.SetBool("AnalyticsOptOut", true);
    // The event is lost for good, while the property set next is kept by the gate as a fact and
    // told later.
    manager.count("popup_closed");
    manager.setPlayerProperty("att_status", "denied");
    await settle();
    expect(amplitude.at(-1)).toEqual(["setOptOut", true]);
    expect(firebase.at(-1)).toEqual(["setEnabled", false]);

    amplitude = [];
    preferences.SetBool("AnalyticsOptOut", false);
    manager.count("popup_opened");
    await settle();
    // Opting in has to come first, as the facts told again after it would otherwise meet a kit
    // that is still off.
    expect(amplitude[0]).toEqual(["setOptOut", false]);
    expect(amplitude).toContainEqual(["setUserId", "7"]);
    expect(amplitude).toContainEqual(["setUserProperty", "att_status", "denied"]);
    expect(named(amplitude, "track").map(([, event]) => event)).toEqual(["popup_opened"]);
  });
});

test("a player who could not be asked is left alone until they were", async () => {
  // Set before the start, because the gate looks at the answer as soon as the settings are read.
  answer.value = "False";
  startAnalytics();
  manager.setUserId(7);
  manager.count("application_start");
  await settle();
  expect(amplitude).toEqual([]);
  answer.value = "True";
  manager.count("dau");
  await settle();
  // The kit starts only now. The third value is the plugin that adds the advertising ids.
  expect(amplitude[0]).toEqual(["start", "key", expect.anything()]);
  expect(amplitude).toContainEqual(["setUserId", "7"]);
  // The user id was told again, but "application_start" fell into the time without an answer and
  // stays lost.
  expect(named(amplitude, "track").map(([, event]) => event)).toEqual(["dau"]);
});

test("a build without a key fetches no kit, and one without the plugin calls none", async () => {
  firebaseAnalytics.isAvailable = () => false;
  startAnalytics({ apiKey: "" });
  manager.count("dau");
  await settle();
  // Player properties are absent too, not just the event.
  expect([amplitude, firebase]).toEqual([[], []]);
});
