/*
 * Checks SecureStorageDriver, and beneath it the envelope and sibling code, against fakes of the
 * key store, the preferences, the clock and the bridge to sibling apps. The fakes are rebuilt
 * before each test and work on variables that the tests change directly, so a test can lock the
 * key store, move the time or put another app's envelope in place. Each load and save goes through
 * a new driver, as after an app start, so what a test reads back has come through the stores and
 * not from a driver's memory.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { appInfo } from "../../platform/appInfo";
import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import { secureStore } from "../../platform/secureStore";
import { type IdentityEnvelope, siblingApps } from "../../platform/siblingApps";
import { DAY_MS } from "../timeUnits";
import { CredentialType, parseLocalState, serializeLocalState } from "./accounts";
import { SecureStorageDriver } from "./identityStorage";

/**
 * The one known account is also the active one, and unless a test says otherwise its sole
 * credential is that of the device.
 */
const stateOf = (userAccountId: number, credentialType = CredentialType.Device) =>
  parseLocalState({
    KnownUserAccounts: [
      { AccountId: userAccountId, sessionToken: "t", credentials: [{ credentialId: 1, credentialType }] },
    ],
    ActiveUserAccount: userAccountId,
  });
const textOf = (userAccountId: number) => JSON.stringify(serializeLocalState(stateOf(userAccountId)));

let keyStore: Map<string, unknown>;
let isKeyStoreOpen: boolean;
let preferences: Map<string, string>;
let published: IdentityEnvelope[];
let now: number;
/**
 * Works as a stack: a test can replace the same service a second time, so the latest replacement
 * has to be undone first.
 */
const undo: (() => void)[] = [];

beforeEach(() => {
  keyStore = new Map();
  isKeyStoreOpen = true;
  preferences = new Map();
  published = [];
  now = 1000;
  const ownPackage = "com.example.vennmoor";
  const withdraw = () => {
    published = published.filter(({ sourcePackage }) => sourcePackage !== ownPackage);
  };
  undo.push(
    replaceService(runtime, { now: () => now }),
    replaceService(appInfo, { packageId: async () => ownPackage }),
    replaceService(secureStore, {
      get: async (key) => keyStore.get(key) ?? null,
      set: async (key, text) => {
        // Only writes are refused. Reads go on, so an old value in here can stand next to a newer
        // copy in the preferences.
        if (!isKeyStoreOpen) throw new Error("locked");
        keyStore.set(key, text);
      },
      remove: async (key) => void keyStore.delete(key),
      allowAfterFirstUnlock: async () => {},
    }),
    replaceService(keyValueStore, {
      get: async (key) => preferences.get(key) ?? null,
      set: async (key, text) => void preferences.set(key, text),
      remove: async (key) => void preferences.delete(key),
    }),
    replaceService(siblingApps, {
      isAvailable: () => true,
      // siblings.ts connects once and keeps the bridge for later tests too. That works because
      // these methods look up `published` at each call instead of holding one test's array.
      connect: () => ({
        queryAllSiblings: async () => ({ candidates: published }),
        publish: async (envelope) => {
          withdraw();
          // The package name comes last so that it replaces the one in the envelope: an identity
          // adopted from a sibling still carries the sibling's name.
          published.push({ ...envelope, sourcePackage: ownPackage });
        },
        clearPublished: async () => withdraw(),
      }),
    }),
  );
});
afterEach(() => {
  for (const restore of undo.splice(0).reverse()) restore();
});

function startOn(platform: "ios" | "android") {
  // Has to come before the constructor, which reads the platform once to decide whether the state
  // is shared with siblings.
  undo.push(replaceService(device, { platform }));
  return new SecureStorageDriver();
}
const load = async (platform: "ios" | "android") =>
  (await startOn(platform).loadUserAccount())?.activeUserAccount;

describe("the key store", () => {
  test("while it refuses, a copy outside it counts; the next good save removes that copy", async () => {
    await startOn("ios").saveUserAccount(stateOf(1));
    isKeyStoreOpen = false;
    // The key store still holds account 1, saved at 1000. The copy saved at 1001 is the later one,
    // so account 2 is expected.
    now = 1001;
    expect(await startOn("ios").saveUserAccount(stateOf(2))).toBe(true);
    expect(await load("ios")).toBe(2);

    isKeyStoreOpen = true;
    await startOn("ios").saveUserAccount(stateOf(3));
    expect(preferences.has("__identity_fallback")).toBe(false);
    expect(await load("ios")).toBe(3);
  });

  // The last row carries the time 9999, later than the good copy's 1000: it would win if times
  // were compared before the blob is read.
  test.each([
    ["is no text", 5],
    ["is no document", "{"],
    ["holds an unreadable state", '{"blob":"{","lastActiveAt":9999}'],
  ])("a value that %s counts as missing", async (_case, value) => {
    isKeyStoreOpen = false;
    await startOn("ios").saveUserAccount(stateOf(1));
    keyStore.set("__identity", value);
    expect(await load("ios")).toBe(1);
  });

  test("takes over the state of an earlier version, and drops it there once it is safe", async () => {
    preferences.set("__identity", textOf(4));
    isKeyStoreOpen = false;
    // Now neither store takes a write, so the old entry is the sole copy and has to outlive the
    // first load.
    undo.push(
      replaceService(keyValueStore, {
        set: async () => {
          throw new Error("full");
        },
      }),
    );
    expect(await load("ios")).toBe(4);
    expect(preferences.has("__identity")).toBe(true);
    isKeyStoreOpen = true;
    expect(await load("ios")).toBe(4);
    expect(preferences.has("__identity")).toBe(false);
    expect(await load("ios")).toBe(4);
  });
});

describe("a key store that can't be read", () => {
  // How many of the next reads fail. Infinity stays Infinity when it is counted down, so every
  // read fails until a test sets another number.
  let failures: number;
  beforeEach(() => {
    // Taken before the replacement below, so that it is the plain fake's read and not the failing
    // one calling itself.
    const { get } = secureStore;
    undo.push(
      replaceService(secureStore, {
        get: async (key) => {
          if (failures-- > 0) throw new Error("busy");
          return get(key);
        },
      }),
    );
    vi.useFakeTimers({ toFake: ["setTimeout"] });
  });
  afterEach(() => {
    vi.useRealTimers();
  });
  const start = async () => {
    // The catch is attached before the timers run, so a load that fails meanwhile is not reported
    // as an unhandled rejection.
    const loading = load("ios").catch(() => "failed");
    await vi.runAllTimersAsync();
    return loading;
  };

  // One failed read is made good within the same load. When all reads fail, the load has to
  // reject: an empty answer would let the caller make a new account. The good read in between
  // matters for the last step, where two more days have passed and the load still rejects.
  test("makes nobody a newcomer who has an account in it", async () => {
    failures = 0;
    await startOn("ios").saveUserAccount(stateOf(1));
    preferences.clear(); // as an earlier version left them
    failures = 1;
    expect(await start()).toBe(1);
    failures = Number.POSITIVE_INFINITY;
    expect(await start()).toBe("failed");
    now += DAY_MS - 1;
    expect(await start()).toBe("failed");
    failures = 0;
    expect(await start()).toBe(1);
    // Busy again, days later: it was open meanwhile.
    now += 2 * DAY_MS;
    failures = Number.POSITIVE_INFINITY;
    expect(await start()).toBe("failed");
  });

  test("that is busy today and tomorrow costs nobody their account", async () => {
    failures = 0;
    await startOn("ios").saveUserAccount(stateOf(1));
    failures = Number.POSITIVE_INFINITY;
    expect(await start()).toBe("failed");
    now += DAY_MS;
    expect(await start()).toBe("failed");
    failures = 0;
    expect(await start()).toBe(1);
  });

  // With nothing saved yet, an unreadable key store gives an empty answer at once. After a save it
  // gives an error twice, and an empty answer again one DAY_MS later.
  test("keeps nobody from playing for good", async () => {
    failures = Number.POSITIVE_INFINITY;
    expect(await start()).toBeUndefined();
    await startOn("ios").saveUserAccount(stateOf(1));
    expect([await start(), await start()]).toEqual(["failed", "failed"]);
    now += DAY_MS;
    expect(await start()).toBeUndefined();
  });
});

describe("apps of the same maker", () => {
  // Replaces the whole list, this app's own envelope included, so the driver has to get its own
  // identity from local storage.
  const siblings = (...envelopes: [userAccountId: number, time: number, isLinked: boolean][]) => {
    published = envelopes.map(([userAccountId, lastActiveAt, hasLinkedCredential], index) => ({
      blob: textOf(userAccountId),
      lastActiveAt,
      hasLinkedCredential,
      sourcePackage: `com.example.sibling${index}`,
    }));
  };

  // Account 4 is the newest, from 2000, but a guest. Accounts 2 and 3 are both linked and both
  // from 500, so the package name decides: sibling0 comes before sibling1.
  test("an account that a person can sign in to beats a newer guest, and is kept here and published", async () => {
    await startOn("android").saveUserAccount(stateOf(1));
    siblings([2, 500, true], [3, 500, true], [4, 2000, false]);
    expect(await load("android")).toBe(2);
    published = [];
    expect(await load("android")).toBe(2);
  });

  // The sibling's 999 loses to the 1000 of the save. The list is set first because setting it
  // afterwards would drop what the save publishes.
  test("among guests the one who played last stays", async () => {
    siblings([2, 999, false]);
    await startOn("android").saveUserAccount(stateOf(1));
    expect(await load("android")).toBe(1);
  });

  test("an unreadable identity never replaces a good one", async () => {
    await startOn("android").saveUserAccount(stateOf(1));
    siblings([2, 5000, true]);
    // Linked and from 5000, this envelope would win on both counts, so it has to be dropped before
    // the ranking.
    published[0]!.blob = "{";
    expect(await load("android")).toBe(1);
  });

  test("a deleted account does not come back from a sibling that still has it", async () => {
    siblings([2, 500, true]);
    expect(await load("android")).toBe(2);
    // Removes this app's envelope but not the sibling's, so only the remembered id keeps account 2
    // away from the next load.
    await startOn("android").deleteLocalState(2);
    expect(await load("android")).toBeUndefined();
    await startOn("android").saveUserAccount(stateOf(5));
    expect(await load("android")).toBe(5);
  });

  test("nor does one that was closed here, though it stays known", async () => {
    siblings([2, 500, true]);
    const closed = await startOn("android").loadUserAccount();
    await startOn("android").closeActiveAccount(closed!);
    const state = await startOn("android").loadUserAccount();
    expect([state?.activeUserAccount, state?.knownUserAccounts.size]).toEqual([-1, 1]);
    // The one left is the sibling's. The closed state is read from local storage and is not
    // published.
    expect(published).toHaveLength(1);
  });
});
