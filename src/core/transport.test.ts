/*
 * Runs the real service calls and discovery on a fake `http` that records each request and then
 * returns or throws whatever `answer` holds. A test sets `answer` first, makes its call, and then
 * checks the result, the recorded requests and the warnings. Before each test the record is
 * emptied and `Log.Warn` is spied on; afterwards the real `http` and log come back.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type HttpRequest, http } from "../platform/http";
import { replaceService } from "../platform/replaceService";
import { DiscoveryManager } from "./discoveryManager";
import { Log } from "./log";
import { postServiceCommand, type ServiceAnswer, truncateForLog } from "./transport";

let answer: { status: number; data: unknown } | Error;
let asked: HttpRequest[];
let restore: () => void;

beforeEach(() => {
  asked = [];
  vi.spyOn(Log, "Warn");
  restore = replaceService(http, {
    request: async (request) => {
      asked.push(request);
      // An Error stands for a request that got no answer at all; any status, even 503, is returned
      // as an answer.
      if (answer instanceof Error) throw answer;
      return answer;
    },
  });
});
afterEach(() => {
  restore();
  vi.restoreAllMocks();
});

const codes = { requestTimedOut: 1001, responseParseError: 1003 };
const login = {
  actionName: "Login",
  postBody: { a: 1 },
  parseResponse(body: unknown): ServiceAnswer {
    const { Successful, ErrorCode } = body as { Successful?: boolean; ErrorCode: number };
    // Lets an answer that is a proper object still fail in the parser, which is a different path
    // from text that is no object.
    if (Successful === undefined) throw new Error("no verdict");
    return { successful: Successful, errorCode: ErrorCode };
  },
};
const call = (options = {}) => postServiceCommand("http://x/Identity", login, codes, "[T]", options);

test("an action goes out with its query, its headers and the very text that was signed", async () => {
  // The byte order mark and blanks must be trimmed before parsing, or `JSON.parse` would reject
  // the text and the call would end as a non-object response.
  answer = { status: 200, data: '\uFEFF {"Successful":true,"ErrorCode":0} ' };
  const result = await call({
    query: [["X-Y", "a b"]],
    // The body {"a":1} has 7 characters, so a Signature of "7" shows that the header was made from
    // the same string that is sent.
    headers: (body: string) => ({ Signature: `${body.length}` }),
  });
  expect(result).toEqual({ successful: true, errorCode: 0, response: { successful: true, errorCode: 0 } });
  expect(asked).toEqual([
    {
      url: "http://x/Identity?Action=Login&X-Y=a%20b",
      method: "POST",
      headers: { "Content-Type": "application/json", Signature: "7" },
      data: '{"a":1}',
      timeoutMs: 20_000,
    },
  ]);
});

// A failing status outweighs a body that claims success. The half document stays text because it
// can't be parsed, and its token is masked although the closing quote is missing. The refusal
// keeps the service's own code, 1108, where the other rows get one of the two codes passed in.
test.each([
  ["no answer", new Error("gone"), 1001, "[T] request failed for Login: Error: gone"],
  ["an HTTP failure", { status: 500, data: '{"Successful":true}' }, 1001, "[T] HTTP 500 for Login"],
  ["a text", { status: 200, data: "ok" }, 1003, "[T] non-object response for Login: ok"],
  [
    "half a document",
    { status: 200, data: '{"Account":{"sessionToken":"secr' },
    1003,
    '[T] non-object response for Login: {"Account":{"sessionToken":"***"',
  ],
  [
    "an unreadable answer",
    { status: 200, data: { Account: { sessionToken: "secret" } } },
    1003,
    '[T] failed to parse response for Login: Error: no verdict; server payload: {"Account":{"sessionToken":"***"}}',
  ],
  [
    "a refusal",
    { status: 200, data: { Successful: false, ErrorCode: 1108, Urls: [{ FullUrl: "secret" }] } },
    1108,
    '[T] Login unsuccessful (code 1108); server payload: {"Successful":false,"ErrorCode":1108,"Urls":[{"FullUrl":"***"}]}',
  ],
])("%s ends as a result and one warning", async (_, given, errorCode, warning) => {
  answer = given;
  // Matched in part, because a refusal also carries its parsed response while the other failures
  // have none.
  expect(await call()).toMatchObject({ successful: false, errorCode });
  expect(vi.mocked(Log.Warn).mock.calls).toEqual([[warning]]);
});

const refusal = (ErrorCode?: number) => ({ status: 200, data: { Successful: false, ErrorCode } });

// A repeat needs both `mayRepeat` and an answer that settles nothing. Code 1000 is not above the
// limit for unknown errors, so it is asked twice; 1108 is above it and ends the matter at once.
test.each<[string, typeof answer, boolean, number]>([
  ["lost", new Error("gone"), true, 2],
  ["lost, and asking again may do harm", new Error("gone"), false, 1],
  ["that of a service that is busy", { status: 503, data: "" }, true, 2],
  ["half a document", { status: 200, data: '{"Successful":true,' }, true, 2],
  ["a refusal for an unknown reason", refusal(1000), true, 2],
  ["a refusal without any", refusal(), true, 2],
  ["a refusal for a reason", refusal(1108), true, 1],
])("where the answer is %s, an action is asked for so often", async (_, given, mayRepeat, times) => {
  vi.useFakeTimers();
  answer = given;
  const calling = postServiceCommand("http://x/Identity", { ...login, mayRepeat }, codes, "[T]");
  // The timers must run before the call is awaited: under fake timers a pause between two tries
  // would not end by itself.
  await vi.runAllTimersAsync();
  expect((await calling).successful).toBe(false);
  expect(asked).toHaveLength(times);
  vi.useRealTimers();
});

test("long texts are cut for the log", () => {
  // The limit is inclusive: 400 characters stay whole, and from 401 on the text is cut to 400 and
  // its full length added.
  expect(truncateForLog("x".repeat(400))).toHaveLength(400);
  expect(truncateForLog("x".repeat(401))).toBe(`${"x".repeat(400)}…(401 chars)`);
});

async function discover(given: typeof answer) {
  answer = given;
  const discovery = new DiscoveryManager();
  await discovery.init(0);
  return discovery;
}

test("discovery asks for everything and reads what came", async () => {
  const discovery = await discover({
    status: 200,
    data: {
      appDetails: { productId: "5" },
      fullCatalog: { products: { 5: { name: "five" }, 6: { name: "six" } } },
      remoteConfig: { b: 1, a: 2 },
    },
  });
  // The pattern is tied to the end of the address, so the host may vary but the parameters and
  // their order may not.
  expect(asked[0]!.url).toMatch(
    /\/Discover\?Action=Discover&AppId=0&IncludeCatalog=true&IncludeInstruments=true&IncludeAds=true&IncludeAdsPlatform=true&IncludeMOTDs=true&IncludeXPromos=true&IncludeRC=true&IncludeUGC=true$/,
  );
  expect(discovery.currentProduct).toEqual({ name: "five" });
  expect([discovery.getProductById(6), discovery.getProductById(7)]).toEqual([{ name: "six" }, null]);
  // The keys keep the order in which the service sent them, here "b" before "a".
  expect([...discovery.remoteConfig.keys()]).toEqual(["b", "a"]);
  expect(discovery.experiments.size).toBe(0);
});

test.each([
  ["a failing service", { status: 503, data: "" }, "[DiscoveryManager] HTTP 503 from discovery API"],
  ["an empty answer", { status: 200, data: "" }, "[DiscoveryManager] discovery failed: Error: empty answer"],
])("discovery survives %s", async (_, given, warning) => {
  const discovery = await discover(given);
  // Discovery counts as initialized even after a failure, so callers must look at `appDetails` to
  // know whether anything came.
  expect([discovery.initialized, discovery.appDetails]).toEqual([true, null]);
  // Two warnings in this order: first the cause, then that initializing went on without an answer.
  expect(vi.mocked(Log.Warn).mock.calls).toEqual([
    [warning],
    ["[DiscoveryManager] initialized but discovery call failed"],
  ]);
});
