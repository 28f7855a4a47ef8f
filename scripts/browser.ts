// Finds the browser that plays the game in tests: $BROWSER_PATH, one on the PATH, an installed one, or else it
// installs one.
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { chromium } from "playwright-core";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome", "msedge"];
const usualPlaces = [
  "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
  "/Applications/Chromium.app/Contents/MacOS/Chromium",
  "C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe",
  "C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe",
];

function installedBrowser(): string | undefined {
  const folders = (process.env.PATH ?? "").split(delimiter);
  // Names go first and folders second: chromium in the last folder of the PATH wins over
  // google-chrome in the first.
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name)));
  // The first path that exists is taken. An unset BROWSER_PATH is undefined and is passed over,
  // and so is one where nothing exists.
  return [process.env.BROWSER_PATH, ...onPath, ...usualPlaces, chromium.executablePath()].find(
    (path) => path && existsSync(path),
  );
}

function install() {
  console.log("No Chromium found: installing one ...");
  // Windows has no getuid, so the optional call gives undefined there, which is not 0.
  const onDebianAsRoot = process.getuid?.() === 0 && existsSync("/usr/bin/apt-get");
  const command = onDebianAsRoot
    ? "apt-get update -qq && apt-get install -y -qq chromium"
    : "npx playwright-core install chromium";
  // The exit status is not looked at: a failed install shows when findBrowser searches again and
  // finds nothing. Only stderr reaches the console.
  spawnSync(command, { shell: true, stdio: ["ignore", "ignore", "inherit"] });
}

export function findBrowser(): string {
  const found = installedBrowser();
  if (found) return found;
  install();
  const installed = installedBrowser();
  if (installed) return installed;
  throw new Error(
    "The tests play the game in a real browser, and none could be found or installed. " +
      "Install Chromium or Chrome, or name one in BROWSER_PATH.",
  );
}
