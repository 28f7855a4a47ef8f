/*
 * Tests the plugin inside Vite itself. The first test only resolves a development configuration
 * and asks what may be served; the others start a preview server on a temporary data folder and
 * send it requests.
 */
import { createHash } from "node:crypto";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type InlineConfig, isFileServingAllowed, preview, resolveConfig } from "vite";
import { expect, onTestFinished, test, vi } from "vitest";
import { localBackend } from "./vitePlugin";

// The row for `.env.local` shows that Vite's own list is still in force beside the plugin's
// pattern, which covers the lock file as well.
test.each([
  [".data/world.mdb", false],
  [".data/world.mdb-lock", false],
  [".env.local", false],
  ["src/main.tsx", true],
])("in development %s is served: %s", async (path, isServed) => {
  // The space and the brackets have a meaning in URLs or file patterns and mustn't change the
  // result.
  const root = "/games/vennmoor (2)";
  const config = await resolveConfig({ configFile: false, root, plugins: [localBackend()] }, "serve");
  expect(isFileServingAllowed(config, `/@fs${root}/${path}`)).toBe(isServed);
});

/** Answers with the server's address. */
async function serve(options: InlineConfig = {}): Promise<string> {
  const dataDir = mkdtempSync(join(tmpdir(), "backend-"));
  // Has to come before `localBackend()`, which reads the variable when it is called.
  vi.stubEnv("VENNMOOR_DATA", dataDir);
  const server = await preview({
    configFile: false,
    plugins: [localBackend()],
    preview: { port: 0, host: "127.0.0.1" },
    logLevel: "error",
    ...options,
  });
  // The server closes first, since its backend works in the folder that is then deleted.
  onTestFinished(async () => {
    await server.close();
    vi.unstubAllEnvs();
    rmSync(dataDir, { recursive: true });
  });
  return server.resolvedUrls!.local[0]!;
}

test("pages of the apps may read from the backend, and strangers' may not", async () => {
  const address = await serve();
  const allowed = async (origin: string) => {
    const answer = await fetch(`${address}Discover`, { headers: { Origin: origin } });
    return answer.headers.get("Access-Control-Allow-Origin");
  };
  expect(await allowed("https://localhost")).toBe("https://localhost");
  expect(await allowed("capacitor://localhost")).toBe("capacitor://localhost");
  // Without the header a browser keeps the answer from the page.
  expect(await allowed("https://example.com")).toBeNull();
});

test("the backend of a release accepts what the release has signed", async () => {
  const root = mkdtempSync(join(tmpdir(), "release-"));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const secret = "0123456789abcdef0123456789abcdef";
  writeFileSync(join(root, ".env.release"), `VITE_SOCIAL_SIGNING_CONSTANT=${secret}`);
  // A variable that is already set would win over the one in `.env.release`. The plugin copies the
  // file's value into `process.env`, and the cleanup in `serve` restores what was there before.
  vi.stubEnv("VITE_SOCIAL_SIGNING_CONSTANT", undefined);
  const address = await serve({ root, mode: "release" });
  const post = async (path: string, content: object) => {
    const body = JSON.stringify(content);
    const signature = createHash("md5").update(`${body}:${secret}`).digest("hex").toUpperCase();
    const request = { method: "POST", body, headers: { "Session-Id": signature } };
    return (await fetch(address + path, request)).json();
  };
  const credentials = [{ credentialType: 1, credentialKey: "phone" }];
  const { Account } = await post("Identity?Action=CreateAccount", { appId: 417, credentials });
  const GameSessionToken = Account.gameAccounts[0].sessionToken;
  expect(await post("SocialCompressed?Action=Init", { GameSessionToken })).toMatchObject({
    Successful: true,
  });
});
