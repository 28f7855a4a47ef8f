/*
 * Starts a backend on this machine, runs phone/phone.mjs once for each platform with settings that
 * point at it, and provides the tests with the project folder and the browser's path. The backend
 * must listen first, because its port is part of the address given to the script. The function
 * returned at the end stops the server and deletes its data, but leaves the projects in
 * phone/tried.
 */
import { spawnSync } from "node:child_process";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import type { TestProject } from "vitest/node";
import { createBackend } from "../../backend";
import { findBrowser } from "../../scripts/browser";
import { buildSettings } from "../../src/core/settings/buildSettings";

/**
 * Merges with the declaration in e2e/server.ts, where browserPath gets its type.
 */
declare module "vitest" {
  interface ProvidedContext {
    phoneFolder: string;
  }
}

/** Makes both projects as an operator would, for a backend that lives elsewhere and lets the app in. */
export default async function setUp(project: TestProject) {
  const dataDir = mkdtempSync(join(tmpdir(), "vennmoor-"));
  const backend = createBackend({ dataDir });
  // The headers are set before the branch, so preflights and real answers both carry them. A
  // preflight ends here and doesn't reach the backend. POST needs no mention, since CORS allows it
  // without.
  const server = createServer((request, response) => {
    response.setHeader("Access-Control-Allow-Origin", "https://localhost");
    response.setHeader("Access-Control-Allow-Methods", "GET, PUT");
    response.setHeader("Access-Control-Allow-Headers", "*");
    if (request.method === "OPTIONS") response.end();
    else backend(request, response);
  });
  // Port 0 lets the system pick a free one, which can be read only once the server listens.
  await new Promise<void>((listening) => server.listen(0, "127.0.0.1", listening));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const folder = resolve("phone/tried");
  mkdirSync(folder, { recursive: true });
  for (const file of ["google-services.json", "GoogleService-Info.plist"])
    writeFileSync(join(folder, file), "");
  const settings = {
    PHONE_FOLDER: folder,
    VITE_BASE_ENDPOINT: address,
    VITE_SOCIAL_SIGNING_CONSTANT: buildSettings.socialSigningConstant,
    VITE_SAVE_PASS_PHRASE: buildSettings.savePassPhrase,
    VITE_SAVE_SALT: buildSettings.saveSalt,
    VITE_TERMS_ADDRESS: "https://example.com/terms",
    VITE_PRIVACY_ADDRESS: "https://example.com/privacy",
    SUPPORT_EMAIL: "support@example.com",
    ANDROID_BUNDLE_NAME: "com.example.vennmoor",
    IOS_BUNDLE_NAME: "com.example.vennmoor",
    ENV_NAME: "prod",
    ADJUST_ANDROID_KEY: "adjust",
    ADJUST_IOS_KEY: "adjust",
    FACEBOOK_APP_ID: "1234567890",
    FB_CLIENT_TOKEN: "token",
  };
  for (const platform of ["ios", "android"]) {
    // Later keys win, so these settings override the caller's environment, while the rest of it,
    // such as PATH, gets through.
    const env = { ...process.env, ...settings };
    const made = spawnSync(process.execPath, ["phone/phone.mjs", platform], { env, encoding: "utf8" });
    // The status is null when the process was killed or couldn't start, and that counts as failure
    // too.
    if (made.status !== 0) throw new Error(`${made.stdout}\n${made.stderr}`);
  }
  project.provide("phoneFolder", folder);
  project.provide("browserPath", findBrowser());
  return () => {
    server.close();
    rmSync(dataDir, { recursive: true, force: true });
  };
}
