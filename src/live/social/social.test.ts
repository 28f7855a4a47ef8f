/*
 * Runs a real SocialManager, and the readers of profiles and records, against a replaced `http`
 * service. The fake service answers from the shared variable `answer` and notes what it was sent
 * in `asked`. A test that sends requests therefore sets `answer` before the call it is meant for,
 * and may change it between two calls. `answer` isn't reset between tests, while `asked` starts
 * empty in each.
 */
import { createHash } from "node:crypto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type Json, safeBool, safeNumber, safeNumberList } from "../../core/records";
import { buildSettings } from "../../core/settings/buildSettings";
import { type HttpAnswer, type HttpRequest, http } from "../../platform/http";
import { replaceService } from "../../platform/replaceService";
import { gameState } from "../../simulation/gameState";
import { parsePlayerProfile } from "./playerProfile";
import { SocialManager } from "./socialManager";

/**
 * An Error is thrown like a lost connection, a value with a `status` key is the whole HTTP answer,
 * and anything else becomes the body of a 200.
 */
let answer: Json | HttpAnswer | Error;
let asked: HttpRequest[];
let restore: () => void;

beforeEach(() => {
  asked = [];
  restore = replaceService(http, {
    request: async (request) => {
      asked.push(request);
      if (answer instanceof Error) throw answer;
      // The key alone decides, so a body that has a `status` of its own can't be given in the
      // short form.
      return "status" in answer ? (answer as HttpAnswer) : { status: 200, data: answer };
    },
  });
});
afterEach(() => {
  restore();
  // Done here so that the real clock returns even when a test with fake timers fails halfway.
  vi.useRealTimers();
});

/**
 * A complete profile. Tests spread it and override single keys to spoil or change just one thing.
 */
const ann = { PlayerId: 7, AppId: 417, ScreenName: "Ann#12", AvatarUrl: "Avatar: 3" };
const settings = {
  appId: 417,
  gameSessionToken: "game",
  userSessionToken: "user",
  appVersion: "1.0.0",
  deviceId: "device",
  deviceLanguage: "de",
  platform: "web",
  clientMeta: "",
  level: 3,
};

test("a request names its sender first, and is signed as it is sent", async () => {
  answer = { Successful: true, CurrentPlayer: ann };
  const social = new SocialManager();
  await social.init(settings);
  await social.updateScreenName("Änn");
  // The request at index 0 is the one from `init`; the change of name is the second.
  const { url, data, headers } = asked[1]!;
  expect(url).toMatch(/\/SocialCompressed\?Action=UpdateScreenName$/);
  // Compared as text and not as a parsed object, because the signature covers the exact
  // characters: the order of the keys counts, and so does the "Ä", which goes out unescaped.
  expect(data).toBe(
    '{"DeviceId":"device","Platform":"web","AppId":417,"GameSessionToken":"game","UserSessionToken":"user","AppVersion":"1.0.0","Language":"de","NewScreenName":"Änn"}',
  );
  // Node hashes a string as UTF-8, so "Ä" counts as two bytes here. The manager has to encode it
  // likewise, or the two signatures differ.
  const signature = createHash("md5").update(`${data}:${buildSettings.socialSigningConstant}`).digest("hex");
  expect(headers).toMatchObject({ "Session-Id": signature.toUpperCase() });
});

// What lets the player in is a usable profile, not the `Successful` flag: the first row says false
// with code 5 and still gets in, the second says true without a profile and ends with 9100. Status
// 500 and a thrown error both come out as 1001, a body that is no object as 1003.
test.each<[string, typeof answer, object]>([
  [
    "a profile lets the player in, whatever the verdict",
    { Successful: false, ErrorCode: 5, CurrentPlayer: ann },
    { successful: true, errorCode: 5 },
  ],
  ["no profile keeps them out", { Successful: true }, { successful: false, errorCode: 9100 }],
  [
    "half a profile does too",
    { CurrentPlayer: { ...ann, AvatarUrl: "" } },
    { successful: false, errorCode: 9101 },
  ],
  ["a failing service", { status: 500, data: "" }, { successful: false, errorCode: 1001, bots: [] }],
  ["a text", { status: 200, data: "hello" }, { successful: false, errorCode: 1003 }],
  ["no connection", new Error("offline"), { successful: false, errorCode: 1001 }],
])("at the start, %s", async (_, given, expected) => {
  // The call is started first and awaited last, so that timers set on the way to an answer can be
  // run through in between without real waiting.
  vi.useFakeTimers();
  answer = given;
  const social = new SocialManager();
  const entering = social.init(settings);
  await vi.runAllTimersAsync();
  const result = await entering;
  expect(result).toMatchObject(expected);
  // The manager has to agree with the answer it gave: after a failed start it isn't initialized,
  // and both profiles are null.
  expect([social.initialized, social.currentProfile]).toEqual([result.successful, result.me]);
});

test("a new name is the player's at once, and a refused one leaves them the old", async () => {
  answer = { Successful: true, CurrentPlayer: ann };
  const social = new SocialManager();
  await social.init(settings);
  answer = { Successful: true, ErrorCode: 0, CurrentPlayer: { ...ann, ScreenName: "Bea#12" } };
  await social.updateScreenName("Bea", "Avatar: 4");
  // A refusal without a profile, followed by a success with an empty one, which counts as
  // unreadable (1003). Neither may replace "Bea".
  answer = { Successful: false, ErrorCode: 9003 };
  expect(await social.updateScreenName("Cleo")).toEqual({ successful: false, errorCode: 9003, me: null });
  answer = { Successful: true, ErrorCode: 0, CurrentPlayer: {} };
  expect((await social.updateScreenName("Cleo")).errorCode).toBe(1003);
  expect(social.currentProfile?.screenNameWithoutSuffix).toBe("Bea");
  // `toBe` asks for the very same object, not just an equal one.
  expect(gameState.playerProfile).toBe(social.currentProfile);
});

test("profiles are asked for only when there is somebody to ask for", async () => {
  const social = new SocialManager();
  expect((await social.resolveProfiles([])).size).toBe(0);
  expect(asked).toEqual([]);
  // Of these four, 7 is complete, 8 is unknown and 9 lacks most of its keys, so 8 and 9 both come
  // out as null. The key "x" is no number and is dropped.
  answer = { Successful: true, ErrorCode: 0, Results: { 7: ann, 8: null, 9: { PlayerId: 9 }, x: ann } };
  const profiles = await social.resolveProfiles([7, 8, 9]);
  expect([...profiles].map(([id, profile]) => [id, profile?.screenName])).toEqual([
    [7, "Ann#12"],
    [8, undefined],
    [9, undefined],
  ]);
  // A list in place of an object keyed by id gives an empty map, not an error.
  answer = { Successful: true, ErrorCode: 0, Results: [ann] };
  expect((await social.resolveProfiles([7])).size).toBe(0);
});

test("a profile is read from whatever the service makes of its types", () => {
  const profile = parsePlayerProfile({
    ...ann,
    PlayerId: "42",
    Level: "high",
    Country: "BOT",
    HasCustomScreenName: "true",
    IsDeleted: 1,
    FollowerPlayerIds: [3, "3", 4, "x", null],
  });
  // The text "42" is read as a number, while "high" falls back to -1. The number 1 doesn't count
  // as a true flag. Among the followers the 3 sent twice appears once, and "x" and null together
  // leave a single 0.
  expect(profile).toMatchObject({
    playerId: 42,
    level: -1,
    isBot: true,
    hasCustomScreenName: true,
    isDeleted: false,
    isValid: true,
    followerPlayerIds: [3, 4, 0],
    cannedAvatarIcon: "3",
  });
  const gone = parsePlayerProfile({ ...ann, IsDeleted: true, AvatarUrl: "profile_picture" });
  expect(gone).toMatchObject({
    screenName: "Deleted User",
    isValid: true,
    isUsingUploadedProfilePicture: true,
  });
});

test("numbers and flags are taken from texts only where they are meant", () => {
  const record = { hex: " 0x1F ", blank: " ", endless: "Infinity", flag: "true", list: [3, "3", true, {}] };
  // Spaces around a number are ignored and hex is understood, so " 0x1F " gives 31. A blank text
  // is 0, but "Infinity", "true" and a missing key give the fallback.
  expect(["hex", "blank", "endless", "flag", "none"].map((key) => safeNumber(record, key, -1))).toEqual([
    31, 0, -1, -1, -1,
  ]);
  // The text "true" is no flag here. In a list, true becomes 1, the object is left out and
  // duplicates stay; a value that is no list gives null.
  expect([safeBool(record, "flag"), safeNumberList(record, "list"), safeNumberList(record, "flag")]).toEqual([
    false,
    [3, 3, 1],
    null,
  ]);
});
