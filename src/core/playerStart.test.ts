/*
 * Runs the start of the game from discovery to the save, with real managers against a backend that
 * all tests here share. Each test gets an empty disk, a log of its requests and a hook that can
 * answer in the backend's place. Every call of `identify` builds a new account manager and so
 * counts as another start: only the disk and the backend carry anything over. Clock and randomness
 * come from the test as well, so months can pass at once. As the backend keeps its accounts from
 * test to test, ids are compared with those a test got itself, not with fixed numbers.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { zipSync } from "fflate";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from "vitest";
import { TestBackend } from "../../backend/testBackend";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import { storageOn } from "../platform/testStorage";
import { webStorage } from "../platform/webStorage";
import { ContentSetSchema } from "../schema/generated/game_pb";
import { AssetManifestSchema } from "../schema/generated/manifest_pb";
import { ApplicationVersion } from "./applicationVersion";
import { ContentManager } from "./content/contentManager";
import { ManifestManager } from "./content/manifestManager";
import { DiscoveryManager } from "./discoveryManager";
import { CredentialType } from "./identity/accounts";
import { UserAccountErrorCodes } from "./identity/identityRequests";
import { UserAccountManager } from "./identity/userAccountManager";
import { buildSettings } from "./settings/buildSettings";
import { StorageManager } from "./storage/storageManager";
import { TimeManager } from "./timeManager";
import { DAY_MS } from "./timeUnits";

// The game's start against the local backend, as far as it concerns who plays and with what.

const APP_ID = 417;
const VERSION = "1.0.107";
const BLOB = "PlayerState-11";

const contentDir = mkdtempSync(join(tmpdir(), "content-"));
const world = new TestBackend(contentDir);
/**
 * What the device has stored. Clearing it within a test makes another device, and putting old
 * entries back makes one that missed what happened since.
 */
const disk = new Map<string, string>();
let requests: string[];
/** Stands between the game and its backend; undefined lets the request through. */
let interfere: (url: string, method: string) => Response | Error | undefined;
/**
 * Ways back from each replaced service. Tests add their own, and `afterEach` runs them all.
 */
const undo: (() => void)[] = [];

/**
 * The archive and the entry in it carry the same name and version. The version has to agree with
 * the one the manifest gives for the content set below, since the content is asked for by that.
 */
function writeAsset<Type extends DescMessage>(name: string, schema: Type, content: MessageInitShape<Type>) {
  const folder = join(contentDir, "Assets/dev/android");
  mkdirSync(folder, { recursive: true });
  const archive = zipSync({ [`${name}-1.0.0.bytes`]: toBinary(schema, create(schema, content)) });
  writeFileSync(join(folder, `${name}-1.0.0.zip`), archive);
}

beforeAll(async () => {
  writeAsset("Manifest", AssetManifestSchema, { contents: { "/ContentSet": { version: "1.0.0" } } });
  writeAsset("ContentSet", ContentSetSchema, {
    entityTemplates: { 7: { components: { resource: { maxValue: 5 } } } },
    index: { entityIdToName: { 7: "e_resource_coin" } },
  });
  await world.start();
});
afterAll(() => {
  world.close();
  rmSync(contentDir, { recursive: true });
});

beforeEach(() => {
  disk.clear();
  requests = [];
  interfere = () => undefined;
  // Taken before the replacement: read inside the new `fetch`, it would be that function itself
  // and call itself without end.
  const fetchFromBackend = runtime.fetch;
  undo.push(
    replaceService(buildSettings, { baseEndpoint: world.origin }),
    replaceService(webStorage, storageOn(disk)),
    replaceService(runtime, {
      // Read at each call, so the game's clocks move along when a test lets days pass. A test that
      // needs a wrong clock lays another replacement over this one.
      now: () => world.time,
      monotonic: () => world.time,
      random: () => 0,
      fetch: async (url, options) => {
        const { pathname, searchParams } = new URL(url);
        // Noted before `interfere` has its say, so requests that fail or get a made-up answer are
        // in the log too. Calls to the services appear by their action, such as "RefreshAccount",
        // others by their path, such as "/blobs".
        requests.push(searchParams.get("Action") ?? pathname);
        const answer = interfere(url, options?.method ?? "GET");
        // A thrown error is what a broken connection looks like to the caller, unlike a response
        // with a bad status.
        if (answer instanceof Error) throw answer;
        return answer ?? fetchFromBackend(url, options);
      },
    }),
  );
});
afterEach(() => {
  // Last one first, because a test may have replaced `runtime` a second time: the first
  // replacement must be back in place before it is undone itself. `splice` empties the list for
  // the next test.
  for (const restore of undo.splice(0).reverse()) restore();
});

async function identify() {
  const accounts = new UserAccountManager();
  await accounts.init(APP_ID, VERSION, "");
  const result = await accounts.identify(APP_ID, true);
  return { accounts, result, gameId: result.activeGameAccount?.gameAccountId };
}

/**
 * Needs accounts that were identified with success, as the session tokens are taken for granted.
 * It builds new managers each time, so nothing read through it comes from an earlier one's memory.
 */
async function openSaves(accounts: UserAccountManager) {
  const time = new TimeManager();
  // Six more zeros turn the world's milliseconds into nanoseconds.
  time.synchronize(`${world.time}000000`);
  const storage = new StorageManager();
  const { gameSessionToken, userSessionToken, deviceId, platform } = accounts;
  storage.init({
    appId: APP_ID,
    gameSessionToken: gameSessionToken!,
    userSessionToken: userSessionToken!,
    appVersion: VERSION,
    deviceId,
    platform,
  });
  expect(await storage.initSaveStateManager(time, [BLOB])).toBe(true);
  return storage.saveState;
}

const bytes = (text: string) => new TextEncoder().encode(text);
/**
 * Undefined when the fetch succeeds but there is no save yet. A failed fetch ends the test
 * instead, so the two can't be mixed up.
 */
const savedText = async (accounts: UserAccountManager) => {
  const { successful, state } = await (await openSaves(accounts)).fetch(BLOB);
  expect(successful).toBe(true);
  return state && new TextDecoder().decode(state.payLoad);
};

// Both rounds share one disk and one request log, but no manager. Of the two starts only the first
// asks for the manifest, while the content set is requested in both.
test("content is found through discovery and the manifest, which is downloaded once", async () => {
  for (let start = 0; start < 2; start++) {
    const discovery = new DiscoveryManager();
    await discovery.init(APP_ID);
    const { appConfiguration, environmentName } = discovery.appDetails!;
    const manifest = new ManifestManager();
    await manifest.init(appConfiguration!, ApplicationVersion.parse(VERSION), environmentName!);
    const content = new ContentManager();
    await content.initFromCdn(
      appConfiguration!,
      environmentName!,
      manifest.getRequiredVersion("ContentSet")!,
    );
    expect(content.getTemplateById(7)?.components.resource?.maxValue).toBe(5);
  }
  expect(requests.filter((path) => path.includes("Manifest"))).toHaveLength(1);
  expect(requests.filter((path) => path.includes("ContentSet"))).toHaveLength(2);
});

test("a newcomer gets an account, and finds their save when they come back", async () => {
  const first = await identify();
  expect(first.result).toMatchObject({ resultCode: "NewInstall", errorCode: 0 });
  const saves = await openSaves(first.accounts);
  expect(await saves.fetch(BLOB)).toEqual({ successful: true });
  expect(await saves.save(BLOB, bytes("level 3"))).toBe(true);
  // Archived after the save and with an older text, to show that an archive doesn't take the place
  // of the current save: "level 3" is what comes back.
  expect(await saves.archive(BLOB, bytes("level 2"))).toBe(true);

  requests = [];
  const second = await identify();
  expect(requests).toEqual(["RefreshAccount"]);
  expect(second.result).toMatchObject({ resultCode: "ActiveAccount", errorCode: 0 });
  expect(second.gameId).toBe(first.gameId);
  expect(second.accounts.deviceId).toBe(first.accounts.deviceId);
  expect(await savedText(second.accounts)).toBe("level 3");
});

// With a right clock the device sees that 90 days went by and logs in at once. With one 90 days
// behind it reads the same time as before, so it first tries a refresh and logs in only after
// that.
test.each([
  ["", 0, ["Login", "RefreshAccount"]],
  [", also with a clock that stood still", 90, ["RefreshAccount", "Login", "RefreshAccount"]],
])("after months away the key of the device opens the account again%s", async (_, daysBehind, expected) => {
  const first = await identify();
  world.passDays(90);
  undo.push(replaceService(runtime, { now: () => world.time - daysBehind * DAY_MS }));
  requests = [];
  const second = await identify();
  expect(requests).toEqual(expected);
  expect(second.gameId).toBe(first.gameId);
});

test("two pages that open at the first visit play as one and the same", async () => {
  const [one, other] = await Promise.all([identify(), identify()]);
  // Without this, two starts that both failed would pass as equal, each with an undefined id. The
  // third start below shows that the disk holds the same account too.
  expect(one.gameId).toBeGreaterThan(0);
  expect([other.gameId, (await identify()).gameId]).toEqual([one.gameId, one.gameId]);
});

test("signing up keeps a guest's account, and opens it on another device", async () => {
  const guest = await identify();
  await (await openSaves(guest.accounts)).save(BLOB, bytes("guest's fleet"));
  const signUp = await guest.accounts.createUserAccount(APP_ID, "ann@example.org", "secret");
  expect(signUp.successful).toBe(true);
  expect(guest.accounts.activeGameAccount?.gameAccountId).toBe(guest.gameId);
  expect((await identify()).accounts.hasNonDeviceAuth).toBe(true);

  // From here on it is another device. Its first start makes a guest of its own, which is why the
  // right password then reports a switch of accounts.
  disk.clear();
  const elsewhere = (await identify()).accounts;
  expect(elsewhere.hasNonDeviceAuth).toBe(false);
  const refused = await elsewhere.loginToUserAccount("ann@example.org", "guess");
  expect(refused).toMatchObject({ successful: false, errorCode: 1104, didSwitchAccounts: false });
  expect(await elsewhere.loginToUserAccount("ann@example.org", "secret")).toMatchObject({
    successful: true,
    didSwitchAccounts: true,
  });
  // Read after one more start, so the switch must have been stored and not just made in memory.
  expect(await savedText((await identify()).accounts)).toBe("guest's fleet");
});

test("an account is forgotten only when the service has deleted it", async () => {
  const { accounts, gameId } = await identify();
  interfere = () => new Error("offline");
  // The same manager is used again for the deletion that works, so the failed try must leave it
  // able to repeat the request.
  expect(await accounts.deleteUserAccount()).toMatchObject({ successful: false, errorCode: 1001 });
  interfere = () => undefined;
  expect((await identify()).gameId).toBe(gameId);

  expect((await accounts.deleteUserAccount()).successful).toBe(true);
  const next = await identify();
  expect(next.result.resultCode).toBe("NewInstall");
  expect(next.gameId).not.toBe(gameId);
});

test("an answer about somebody else's account is none, and changes nothing", async () => {
  const { accounts, gameId } = await identify();
  const stored = [...disk];
  const gameAccounts = [{ GameAccountId: 6, AppId: APP_ID, sessionToken: "game" }];
  const stranger = { AccountId: 5, sessionToken: "user", gameAccounts };
  // Gives a function, since the body of a response can be read only once and several requests may
  // need one.
  const answerWith = (Account: object) => () => Response.json({ Successful: true, ErrorCode: 0, Account });
  const { ResponseParseError } = UserAccountErrorCodes;

  interfere = answerWith(stranger);
  expect((await identify()).result.errorCode).toBe(ResponseParseError);
  expect((await accounts.createUserAccount(APP_ID, "ann@example.org", "secret")).errorCode).toBe(
    ResponseParseError,
  );
  // After so long the start goes by way of the log-in, so the stranger's answer is tried on that
  // path as well.
  world.passDays(90);
  expect((await identify()).result.errorCode).toBe(ResponseParseError);

  // Here the log-in names account 7 and whatever is asked next is answered with account 5, so the
  // two answers contradict each other.
  const newHere = { AccountId: 7, sessionToken: "user" };
  interfere = (url) => answerWith(url.includes("=Login") ? newHere : stranger)();
  expect((await accounts.loginToUserAccount("bob@example.org", "secret")).errorCode).toBe(ResponseParseError);
  expect([...disk]).toEqual(stored);
  interfere = () => undefined;
  expect((await identify()).gameId).toBe(gameId);
});

test("an account that only a log-in opens again makes room for it, and no guest's key is lost", async () => {
  const { accounts: guest } = await identify();
  const credentials = [{ credentialId: 1, credentialType: CredentialType.Email, credentialKey: "a@b.c" }];
  const gameAccounts = [{ GameAccountId: 6, AppId: APP_ID, sessionToken: "game" }];
  const Account = { AccountId: 5, sessionToken: "user", gameAccounts, credentials };
  // The backend has never heard of account 5. Once `interfere` lets requests through again, the
  // device holds an account that the backend can't reopen.
  interfere = () => Response.json({ Successful: true, ErrorCode: 0, Account });
  await guest.loginToUserAccount("a@b.c", "secret");
  interfere = () => undefined;

  expect((await identify()).result.errorCode).toBe(UserAccountErrorCodes.AccountRecoveryFailed);
  const { result, accounts } = await identify();
  expect(result).toMatchObject({ resultCode: "NewInstall", errorCode: 0 });
  expect(accounts.hasNonDeviceAuth).toBe(false);
  // Three are known: the first guest, account 5 and the newcomer. The failed start removed none of
  // them.
  expect((await identify()).result.localAccountState?.knownUserAccounts.size).toBe(3);
});

test("an account that was deleted elsewhere ends one start, and the next one is a newcomer's", async () => {
  const { accounts } = await identify();
  const stored = [...disk];
  await accounts.deleteUserAccount();
  // The device is put back to what it held before the deletion, as if that had been done on
  // another one.
  for (const [key, text] of stored) disk.set(key, text);
  expect((await identify()).result.errorCode).toBe(UserAccountErrorCodes.AccountDeleted);
  expect((await identify()).result).toMatchObject({ resultCode: "NewInstall", errorCode: 0 });
});

// Functions, not responses, as each answer serves several requests. Every fault is met twice: by a
// newcomer, who must not end up with an account, and by a player who has one and must find it
// again afterwards.
test.each([
  ["an HTTP failure", () => new Response("", { status: 502 }), 1001],
  ["half an answer", () => new Response('{"Successful":true,"Acc'), 1003],
  ["a success without an account", () => Response.json({ Successful: true, ErrorCode: 0 }), 1003],
])("%s makes no account, and costs an existing one nothing", async (_case, answer, errorCode) => {
  interfere = answer;
  expect((await identify()).result).toMatchObject({ errorCode, activeAccount: null });
  interfere = () => undefined;
  const { gameId } = await identify();
  interfere = answer;
  expect((await identify()).result).toMatchObject({ errorCode, activeAccount: null });
  interfere = () => undefined;
  expect((await identify()).gameId).toBe(gameId);
});

test("a save gets through to a store that is busy at first", async () => {
  const { accounts } = await identify();
  const saves = await openSaves(accounts);
  const answers = [new Response("busy", { status: 503 }), new Response("busy", { status: 503 })];
  // Only writes are held up. After two refusals `shift` gives undefined, so the third attempt
  // reaches the backend; the empty list below proves that both refusals were used.
  interfere = (_url, method) => (method === "PUT" ? answers.shift() : undefined);
  expect(await saves.save(BLOB, bytes("at last"))).toBe(true);
  expect(answers).toHaveLength(0);
  expect(await savedText(accounts)).toBe("at last");
});

test("a game that stays open for days gets new addresses for its saves, though its clock slept with the device", async () => {
  const { accounts } = await identify();
  const saves = await openSaves(accounts);
  // Kept as a number, because `world.time` read later would move on with the three days. Only the
  // monotonic clock stands still; `now` still follows the world.
  const fellAsleep = world.time;
  undo.push(replaceService(runtime, { monotonic: () => fellAsleep }));
  world.passDays(3);
  requests = [];
  expect(await saves.save(BLOB, bytes("still here"))).toBe(true);
  // The first write goes to the old address, and its failure is what makes the game ask for a new
  // one and write again. The stopped clock gave no hint beforehand.
  expect(requests).toEqual(["/blobs", "GenerateSignedUrl", "/blobs"]);
  expect(await savedText(accounts)).toBe("still here");
});
