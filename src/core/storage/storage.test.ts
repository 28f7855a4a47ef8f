import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type HttpRequest, http } from "../../platform/http";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import { Log } from "../log";
import { Stats } from "../stats/stats";
import { TimeManager } from "../timeManager";
import { StorageManager } from "./storageManager";

type Json = Record<string, unknown>;

/**
 * The `==` at the end is escaped by `encodeURIComponent`, so the address holds a different
 * spelling from the one that the store echoes in its error.
 */
const SIGNATURE = "c2lnbmF0dXJlIG9mIHRoZSBzdG9yZQ==";
const payload = new Uint8Array([1, 2, 3]);
let signed: HttpRequest[];
/**
 * Sent as text, in seconds, while `now` counts milliseconds.
 */
let expiresOn: string;
/** What the service says, made from one good record for each request. */
let answer: (urls: Json[]) => Json;
let store: (options?: RequestInit) => Response | Error;
let puts: RequestInit[];
let now: number;
const undo: (() => void)[] = [];

beforeEach(() => {
  // Only `setTimeout` is faked. Promises run on as usual, but a pause between attempts lasts until
  // `settle` runs the timers.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  vi.spyOn(Log, "Warn");
  vi.spyOn(Stats, "Count").mockImplementation(() => {});
  signed = [];
  expiresOn = "4102444800";
  puts = [];
  // Month 2 is March, and the time is local noon, which gives the `2025-3-7` in the archive's
  // name.
  now = new Date(2025, 2, 7, 12).getTime();
  answer = (Urls) => ({ Successful: true, Urls });
  undo.push(
    replaceService(runtime, {
      now: () => now,
      random: () => 0.5,
      fetch: async (_url, options) => {
        // Recorded before `store` is asked, so during the first upload `puts.length` is already 1.
        if (options?.method === "PUT") puts.push(options);
        const result = store(options);
        if (result instanceof Error) throw result;
        return result;
      },
    }),
    replaceService(http, {
      request: async (request) => {
        signed.push(request);
        const { RequestedUrls } = JSON.parse(request.data!) as { RequestedUrls: Json[] };
        // The wish is echoed with its `UrlRequestId`, without which the answer would be refused.
        // `MetaData` comes after the spread and so replaces what was sent.
        const urls = RequestedUrls.map((wanted) => ({
          ...wanted,
          FullUrl: `https://store.example/blob?id=7&sig=${encodeURIComponent(SIGNATURE)}`,
          ExpiresOn: expiresOn,
          MetaData: { "x-blob-type": "Block", size: 3 },
        }));
        return { status: 200, data: answer(urls) };
      },
    }),
  );
});
afterEach(() => {
  for (const restore of undo.splice(0)) restore();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * `init` has to come first, because `initSaveStateManager` reads the session. What the service
 * answers must be arranged before this call.
 */
async function open() {
  const storage = new StorageManager();
  storage.init({
    appId: 417,
    gameSessionToken: "game",
    userSessionToken: "user",
    appVersion: "1.0.107",
    deviceId: "device",
    platform: "web",
  });
  return { storage, isOpen: await storage.initSaveStateManager(new TimeManager(), ["PlayerState-11"]) };
}

/**
 * For saves that pause between attempts: awaited directly, they would hang on the faked timers.
 */
async function settle<T>(upload: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync();
  return upload;
}

test("asks once for all addresses of a blob, its archive named by the day", async () => {
  const { storage } = await open();
  expect(signed).toHaveLength(1);
  const { RequestedUrls, ...session } = JSON.parse(signed[0]!.data!);
  expect(Object.keys(session).join()).toBe(
    "DeviceId,Platform,AppId,GameSessionToken,UserSessionToken,AppVersion,DeviceModel",
  );
  expect(RequestedUrls.map((url: Json) => [url.BlobName, url.Action, url.BlobId])).toEqual([
    ["GameSave", "Get", "PlayerState-11"],
    ["GameSave", "Post", "PlayerState-11"],
    ["GameSave", "Post", "PlayerState-11-Archive-2025-3-7"],
  ]);
  expect(await storage.saveState.archive("Other", payload)).toBe(false);
  expect(Log.Warn).toHaveBeenCalledWith(
    "[SaveState] no archive url for blob: Other (available: PlayerState-11)",
  );
});

// The foreign and the empty address need no `Successful`, since parsing stops before it is read.
// The last case has all its addresses, so the service's own 1112 comes through.
test.each<[string, typeof answer, string]>([
  ["one address too few", (urls) => ({ Successful: true, Urls: urls.slice(1) }), "2002"],
  ["no addresses", () => ({ Successful: true }), "2002"],
  ["a foreign address", ([url, ...urls]) => ({ Urls: [{ ...url, UrlRequestId: "x" }, ...urls] }), "2001"],
  ["an empty address", ([url, ...urls]) => ({ Urls: [{ ...url, FullUrl: "" }, ...urls] }), "1003"],
  ["a refusal", (Urls) => ({ Successful: false, ErrorCode: 1112, Urls }), "1112"],
])("%s opens nothing", async (_case, given, code) => {
  answer = given;
  expect((await open()).isOpen).toBe(false);
  expect(Log.Warn).toHaveBeenLastCalledWith(`[SaveState] failed to fetch signed urls: ${code}`);
});

// An empty 403 and an empty blob both count as a successful read, while a 404 is a failure.
test.each<[string, () => Response | Error, object]>([
  ["nothing saved yet", () => new Response("", { status: 403 }), { successful: true }],
  ["an empty blob", () => new Response(""), { successful: true }],
  ["a missing blob", () => new Response("", { status: 404 }), { successful: false }],
  ["something else", () => new Response("<html>"), { successful: false }],
  ["no answer", () => new Error("offline"), { successful: false }],
])("reading %s", async (_case, given, expected) => {
  store = given;
  const { storage } = await open();
  expect(await storage.saveState.fetch("PlayerState-11")).toMatchObject(expected);
});

test.each<[string, () => Response | Error]>([
  ["in words", () => new Response("expired", { status: 403 })],
  ["in a way that the page can't read", () => new Error("Failed to fetch")],
])("an expired address that is refused %s is renewed", async (_case, refusal) => {
  // Long before `now`, yet above zero, so parsing accepts the address and it is the upload that
  // meets the refusal.
  expiresOn = "1000000000";
  const { storage } = await open();
  // Changed only after opening, so that the second signing yields an address that is still valid.
  expiresOn = "4102444800";
  // The first upload is refused and the second accepted, which makes two uploads and two signing
  // requests.
  store = () => (puts.length <= 1 ? refusal() : new Response());
  expect(await settle(storage.saveState.save("PlayerState-11", payload))).toBe(true);
  expect([puts.length, signed.length]).toEqual([2, 2]);
});

/** A store that holds what was put last, and answers to reads with `give`. */
function keepSaves(give: (held: Uint8Array<ArrayBuffer>, start?: number) => Response | Error) {
  const kept = { held: new Uint8Array(), reads: [] as string[] };
  store = (options) => {
    if (options?.method === "PUT") {
      kept.held = options.body as Uint8Array<ArrayBuffer>;
      return new Response();
    }
    // Takes the first number of the header: `bytes=84-` gives "84". Without a `Range` header it is
    // undefined, and the read counts as whole.
    const start = /\d+/.exec(new Headers(options?.headers).get("Range") ?? "")?.[0];
    kept.reads.push(start ? "end" : "whole");
    return give(kept.held, start === undefined ? undefined : Number(start));
  };
  return kept;
}

/**
 * Filled with one value, so a single number tells two saves apart.
 */
const saveOf = (byte: number) => new Uint8Array(100).fill(byte);

test("of what was uploaded last the end alone is read again, and anything else as a whole", async () => {
  const given: number[] = [];
  const kept = keepSaves((held, start) => {
    const part = held.slice(start);
    given.push(part.length);
    return new Response(part);
  });
  const { saveState } = (await open()).storage;
  const read = async () => (await saveState.fetch("PlayerState-11")).state?.payLoad;
  await saveState.save("PlayerState-11", saveOf(1));
  expect(await read()).toEqual(saveOf(1));
  // Plays a save from elsewhere: the last 100 bytes are the payload and become 2, while what
  // stands before them stays.
  kept.held = kept.held.map((byte, index) => (index < kept.held.length - 100 ? byte : 2));
  expect(await read()).toEqual(saveOf(2));
  // The first read compares 16 bytes and is done. The second finds 16 different bytes and so
  // fetches the whole blob.
  expect(given).toEqual([16, 16, kept.held.length]);
});

// The last column lists the reads of the two later saves. "end whole whole" means that the first
// tried the end in vain and then read everything, and the second went straight to the whole.
test.each<[string, (held: Uint8Array<ArrayBuffer>) => Response | Error, string]>([
  ["gives the whole instead", (held) => new Response(held), "end end"],
  ["refuses", () => new Response("", { status: 416 }), "end whole whole"],
  ["gives something else", () => new Response(saveOf(9), { status: 206 }), "end whole whole"],
  ["doesn't let the page ask", () => new TypeError("Failed to fetch"), "end whole whole"],
])("a store that %s is not asked in vain for the end of each save", async (_case, giveEnd, expected) => {
  const kept = keepSaves((held, start) => (start === undefined ? new Response(held) : giveEnd(held)));
  const { saveState } = (await open()).storage;
  // Has no `mayReplace`, so it reads nothing and adds nothing to `kept.reads`.
  await saveState.save("PlayerState-11", saveOf(1));
  for (const byte of [2, 3]) {
    const mayReplace = vi.fn(() => true);
    expect(await saveState.save("PlayerState-11", saveOf(byte), mayReplace)).toBe(true);
    // The callback sees what the store held before this save: 1 when 2 is saved, then 2 when 3 is
    // saved.
    expect(mayReplace).toHaveBeenCalledWith(expect.objectContaining({ payLoad: saveOf(byte - 1) }));
  }
  expect(kept.reads.join(" ")).toBe(expected);
});

test("a save replaces only what it may, which it asks before each attempt", async () => {
  const kept = keepSaves(() => new Response("", { status: 403 }));
  const { saveState } = (await open()).storage;
  // Reads still go to the store made by `keepSaves`, so that they are counted; only uploads are
  // answered as busy.
  const busy = store;
  store = (options) => (options?.method === "PUT" ? new Response("busy", { status: 503 }) : busy(options));
  // The callback agrees at 0 and at 1 uploads and declines at 2, hence two uploads but three
  // reads.
  expect(await settle(saveState.save("PlayerState-11", payload, () => puts.length < 2))).toBe(false);
  expect([puts.length, kept.reads.length]).toEqual([2, 3]);
  // A save that may not replace what is there isn't counted as a failed one.
  expect(Stats.Count).not.toHaveBeenCalled();
});

test.each<[string, () => Response | Error]>([
  ["got lost", () => new Error("offline")],
  [
    "was held up while the device slept",
    () => {
      // The clock jumps a minute while the read is under way. The 403 that would mean "nothing
      // saved" is then too old to rely on, and the store is read again.
      now += 60_000;
      return new Response("", { status: 403 });
    },
  ],
])("a save looks again when the answer %s", async (_case, failure) => {
  const answers = [failure, () => new Response("", { status: 403 })];
  // Only reads take from `answers`; uploads are handled by `keepSaves` itself.
  keepSaves(() => answers.shift()!());
  const { saveState } = (await open()).storage;
  expect(await settle(saveState.save("PlayerState-11", payload, () => true))).toBe(true);
  expect([answers.length, puts.length]).toEqual([0, 1]);
});

test("what arrived though its answer got lost isn't sent again", async () => {
  keepSaves((held) => (held.length ? new Response(held) : new Response("", { status: 403 })));
  const { saveState } = (await open()).storage;
  const keep = store;
  store = (options) => {
    // Runs before the error is returned, so the bytes are stored although the upload looks lost.
    // The next look finds them there, and one upload is enough.
    const answer = keep(options);
    return options?.method === "PUT" ? new Error("offline") : answer;
  };
  expect(await settle(saveState.save("PlayerState-11", payload, () => true))).toBe(true);
  expect(puts).toHaveLength(1);
});

test("a refused upload is given up at once, and nobody learns the signature", async () => {
  store = () => new Response(`<Error><Given>${SIGNATURE}</Given></Error>`, { status: 400 });
  const { storage } = await open();
  // Awaited without `settle`: a pause before another attempt would hang the test.
  expect(await storage.saveState.save("PlayerState-11", payload)).toBe(false);
  expect(puts).toHaveLength(1);
  // The blob type comes from the signed record's metadata, whose numeric `size` was dropped in
  // parsing.
  expect(puts[0]!.headers).toEqual({ "Content-Type": "application/binary", "x-blob-type": "Block" });
  expect(Stats.Count).toHaveBeenCalledExactlyOnceWith("save_state_failed", {
    name: "PlayerState-11",
    status: 400,
    failure_kind: "http",
    message: "<Error><Given>***</Given></Error>",
  });
  expect(JSON.stringify(vi.mocked(Log.Warn).mock.calls)).not.toContain(SIGNATURE);
});

// Both failures are worth another attempt, unlike the 400 above. The count comes once, after the
// last attempt, not after each.
test.each([
  [
    "a store that stays busy",
    () => new Response("wait", { status: 429 }),
    { status: 429, failure_kind: "http" },
  ],
  ["a store out of reach", () => new Error("offline"), { failure_kind: "network" }],
])("%s is tried three times, and counted once", async (_case, given, expected) => {
  store = given;
  const { storage } = await open();
  expect(await settle(storage.saveState.save("PlayerState-11", payload))).toBe(false);
  expect(puts).toHaveLength(3);
  expect(Stats.Count).toHaveBeenCalledExactlyOnceWith("save_state_failed", expect.objectContaining(expected));
});
