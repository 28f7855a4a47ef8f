/*
 * Runs a whole backend on a temporary content folder and talks to it over HTTP, much as the game
 * would. The tests share that one backend and its clock, which some of them move forward by days,
 * so each makes the guests it needs and must not count on a fixed time. They follow a player from
 * discovery through accounts to saves and purchases, and end with requests that have to be
 * refused. Error codes are written as plain numbers, because they are what the game receives.
 */
import { mkdirSync, mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { TestBackend } from "./testBackend";

const contentDir = mkdtempSync(join(tmpdir(), "content-"));
const world = new TestBackend(contentDir);
// `void` drops the result of the start, since vitest would take a function returned from beforeAll
// for a clean-up.
beforeAll(async () => void (await world.start()));
afterAll(() => world.close());

const email = (address: string, password: string) => ({
  credentialType: 2,
  credentialKey: address,
  credentialValue: password,
});

describe("discovery and content", () => {
  test("leads to the content archive under the address that the caller used", async () => {
    const folder = join(contentDir, "Assets/dev/android");
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, "ContentSet-1.0.0.zip"), "archive");
    // This file really exists three folders above the archive, so the 404 below comes from a
    // refusal and not from a missing file. The slashes are written %2f there because fetch would
    // otherwise resolve the dots itself before sending.
    writeFileSync(join(contentDir, "private.zip"), "private");

    const found = await (await fetch(`${world.origin}/Discover?Action=Discover&AppId=417`)).json();
    // Nanoseconds since 1970 are far beyond 2 ** 53, where ordinary numbers lose their last
    // digits, hence BigInt on both sides.
    expect(BigInt(found.currentTimeNano)).toBe(BigInt(world.time) * 1_000_000n);
    const { appConfiguration, environmentName } = found.appDetails;
    const assets = `${appConfiguration.cdnUrl}/Assets/${environmentName}`;
    expect(await (await fetch(`${assets}/android/ContentSet-1.0.0.zip`)).text()).toBe("archive");
    expect((await fetch(`${assets}/android/..%2f..%2f..%2fprivate.zip`)).status).toBe(404);
    expect((await fetch(`${assets}/ios/ContentSet-1.0.0.zip`)).status).toBe(404);
  });

  test("behind proxies all addresses are those that the first of them was called by", async () => {
    // Each proxy may add its own protocol to the list, so the first entry, https, is the one the
    // caller used.
    const headers = { "X-Forwarded-Host": "play.example.com", "X-Forwarded-Proto": "https, http" };
    const found = await (await fetch(`${world.origin}/Discover`, { headers })).json();
    expect(found.appDetails.appConfiguration.cdnUrl).toBe("https://play.example.com");
  });
});

describe("accounts", () => {
  test("a guest comes back with its token, and after its end with the key of its device", async () => {
    const guest = await world.newGuest();
    const refreshed = await world.identity("RefreshAccount", { sessionToken: guest.userToken });
    expect(refreshed.Account.gameAccounts[0].GameAccountId).toBe(guest.id);

    // One day more than the 30 for which a user session lasts. The code has to be 1112 then, as
    // that is what makes the game try the key of its device.
    world.passDays(31);
    await world.restart();
    expect(await world.identity("RefreshAccount", { sessionToken: guest.userToken })).toMatchObject({
      Successful: false,
      ErrorCode: 1112,
    });
    const device = { credentialType: 1, credentialKey: guest.account.credentials[0].credentialKey };
    const recovered = await world.identity("Login", { credentials: device });
    expect(recovered.Account.AccountId).toBe(guest.account.AccountId);
    // The token's end is given in seconds, the clock of the test in milliseconds.
    expect(recovered.Account.sessionTokenExpires * 1000).toBeGreaterThan(world.time);
  });

  test("an e-mail address put on a guest's account opens that account elsewhere", async () => {
    const guest = await world.newGuest();
    const attach = (credentials: object, sessionToken = guest.userToken) =>
      world.identity("AttachCredentials", { sessionToken, credentials });
    const logIn = (credentials: object) => world.identity("Login", { credentials });

    expect((await attach(email("no address", "secret"))).ErrorCode).toBe(1105);
    expect((await attach(email("ann@example.org", "secret"))).Successful).toBe(true);
    // Putting the same address on the same account again succeeds and adds nothing: the two
    // credentials are the device and the address.
    expect((await attach(email("ann@example.org", "secret"))).Account.credentials).toHaveLength(2);

    // Capital letters in an address make no difference at login.
    const opened = await logIn(email("Ann@Example.org", "secret"));
    expect(opened.Account.AccountId).toBe(guest.account.AccountId);
    expect((await logIn(email("ann@example.org", "guess"))).ErrorCode).toBe(1104);
    expect((await logIn(email("bob@example.org", "secret"))).ErrorCode).toBe(1108);

    const other = await world.newGuest();
    expect((await attach(email("ann@example.org", "secret"), other.userToken)).ErrorCode).toBe(1100);
  });

  test("a deleted account is gone with all it held", async () => {
    const guest = await world.newGuest();
    const url = await guest.savedUrl("Post");
    // The save is written first and its address used again after the deletion. Time has not moved
    // on, so the 401 at the end is due to the deletion and not to an expired address.
    await fetch(url, { method: "PUT", body: "state" });
    await world.identity("AttachCredentials", {
      sessionToken: guest.userToken,
      credentials: email("gone@example.org", "secret"),
    });

    expect((await world.identity("DeleteAccount", { userSessionToken: guest.userToken })).Successful).toBe(
      true,
    );
    const device = { credentialType: 1, credentialKey: guest.deviceKey };
    // Token and device key still lead to the account, which is marked as deleted, and so give
    // 1114. The e-mail address leads nowhere any more and gives 1108, as if it had never been
    // used.
    expect((await world.identity("RefreshAccount", { sessionToken: guest.userToken })).ErrorCode).toBe(1114);
    expect((await world.identity("Login", { credentials: device })).ErrorCode).toBe(1114);
    expect(
      (await world.identity("Login", { credentials: email("gone@example.org", "secret") })).ErrorCode,
    ).toBe(1108);
    expect((await guest.social("Init")).Successful).toBe(false);
    expect((await fetch(url, { method: "PUT", body: "late" })).status).toBe(401);
  });
});

test("a device of another data folder starts anew on this machine, and elsewhere keeps its account", async () => {
  // A random key that this backend has never seen, as a device would bring from another data
  // folder.
  const credentials = { credentialType: 1, credentialKey: crypto.randomUUID() };
  const askAs = (host: string) =>
    world.post("/Identity?Action=Login", { appId: 417, credentials }, { "X-Forwarded-Host": host });
  expect((await world.identity("RefreshAccount", { sessionToken: "sealed elsewhere" })).ErrorCode).toBe(1112);
  // The same unknown device gets 1114 when the backend was called as localhost and 1112 under
  // other names. The last host only begins with localhost and must not count as this machine.
  expect((await askAs("localhost:4170")).ErrorCode).toBe(1114);
  expect((await askAs("play.example.com")).ErrorCode).toBe(1112);
  expect((await askAs("localhost.example.com")).ErrorCode).toBe(1112);
});

describe("saves", () => {
  test("are kept for their owner, under whatever name", async () => {
    const [ann, bob] = [await world.newGuest(), await world.newGuest()];
    // The name tries to climb out of its folder and is longer than the 255 bytes that common file
    // systems allow, so it cannot serve as a file name as it stands.
    const strangeName = `../${"x".repeat(300)}`;
    for (const name of ["PlayerState-11", strangeName]) {
      const empty = await fetch(await ann.savedUrl("Get", name));
      expect([empty.status, await empty.text()]).toEqual([200, ""]);
      // The name itself is the content, so a mix-up of two saves would show. Bob asks for the same
      // name and must still find nothing.
      expect((await fetch(await ann.savedUrl("Post", name), { method: "PUT", body: name })).status).toBe(200);
      await world.restart();
      expect(await (await fetch(await ann.savedUrl("Get", name))).text()).toBe(name);
      expect(await (await fetch(await bob.savedUrl("Get", name))).text()).toBe("");
    }
  });

  test("are closed to forged, expired and misused addresses", async () => {
    const guest = await world.newGuest();
    const [read, write] = [await guest.savedUrl("Get"), await guest.savedUrl("Post")];
    const put = async (url: string, body = "bad") => (await fetch(url, { method: "PUT", body })).status;
    expect(await put(write, "good")).toBe(200);

    // Three ways to misuse something genuine: an address for reading, one with a character too
    // many, and a game token in place of a grant.
    expect(await put(read)).toBe(401);
    expect(await put(`${write}x`)).toBe(401);
    expect(await put(`${world.origin}/blobs?grant=${guest.gameToken}`)).toBe(401);
    // An empty body is refused, so it cannot wipe out the save.
    expect(await put(write, "")).toBe(400);
    world.passDays(1);
    expect(await put(write)).toBe(401);
    // 403 would tell the game that there is no save, and a new one would replace it.
    expect((await fetch(read)).status).toBe(401);
    // The game session lasts longer than the address did, so it can ask for a new one. Finding
    // "good" there proves that none of the refused writes got through.
    const anew = await guest.savedUrl("Get");
    expect(await (await fetch(anew)).text()).toBe("good");
    expect(await (await fetch(anew, { headers: { Range: "bytes=2-" } })).text()).toBe("od");
  });
});

describe("money", () => {
  test("only simulated receipts are accepted", async () => {
    const guest = await world.newGuest();
    const verify = (ReceiptData: string) =>
      world.post("/Orders?Action=VerifyPurchase", {
        GameSessionToken: guest.gameToken,
        ContentId: "e_iap_gems_01",
        TransactionId: "web-1",
        ReceiptData,
      });
    expect(await verify("web-simulated-receipt")).toMatchObject({
      Successful: true,
      ReceiptContents: expect.stringMatching(/./),
      ReceiptSignature: expect.stringMatching(/./),
    });
    // Any other code would end the purchase.
    expect(await verify('{"Store":"GooglePlay"}')).toMatchObject({ Successful: false, ErrorCode: 1000 });
  });

  test("a bid floor follows the last prices of its kind", async () => {
    // The two prices differ, so the answer tells them apart: 2 is the first, neither the second
    // nor the mean of 2.5.
    const request = { ad_format: "rewarded", is_high_request: 0, cpm_lag_1_default: 2, cpm_lag_2_default: 3 };
    expect((await world.post("/RTBF?Action=BidFloor", request)).bid_floor_cpm).toBe(2);
  });
});

describe("requests that are no business of ours", () => {
  // The name "constructor" is found on any plain object, so a careless lookup of the action would
  // take it for a known one.
  test.each([
    ["no JSON", "/Identity?Action=CreateAccount", "{"],
    ["no object", "/Identity?Action=CreateAccount", "[]"],
    ["missing members", "/Identity?Action=CreateAccount", "{}"],
    ["an unknown action", "/Identity?Action=constructor", "{}"],
    ["no action", "/Storage", "{}"],
    [
      "a foreign token",
      "/Storage?Action=GenerateSignedUrl",
      '{"GameSessionToken":"abc.def","RequestedUrls":[]}',
    ],
    ["an unsigned social request", "/SocialCompressed?Action=Init", "{}"],
  ])("%s: refused in the services' own form", async (_case, path, body) => {
    expect(await world.post(path, body)).toEqual({ Successful: false, ErrorCode: 1000 });
  });

  test("a user session token does not serve as a game session token", async () => {
    const guest = await world.newGuest();
    // The token is valid and the list is empty, so its kind is the only thing left to refuse.
    const body = { GameSessionToken: guest.userToken, RequestedUrls: [] };
    expect((await world.post("/Storage?Action=GenerateSignedUrl", body)).Successful).toBe(false);
  });

  test("other paths are left to the next handler", async () => {
    expect((await fetch(`${world.origin}/index.html`)).status).toBe(404);
  });
});
