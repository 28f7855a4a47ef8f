import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { chromium, type Page } from "playwright-core";
import { build, preview } from "vite";
import { playOnAs } from "../../e2e/savedPlayer";
import { gameState } from "../../src/simulation/gameState";
import { findBrowser } from "../browser";
import { live } from "../economy/life";

const LOADS = 9;

/** Builds the game and opens it as a player who returns. Sizes are KB of compressed script and style. */
export async function measurePage() {
  const folder = mkdtempSync(join(tmpdir(), "vennmoor-bench-"));
  process.env.VENNMOOR_DATA = join(folder, "players");
  const outDir = join(folder, "game");
  const weigh = (files: Iterable<string>) => {
    const sizes = [...files].map((file) => gzipSync(readFileSync(join(outDir, file))).length);
    return sizes.reduce((sum, size) => sum + size, 0) / 1024;
  };

  await build({ build: { outDir }, logLevel: "error" });
  const server = await preview({ build: { outDir }, preview: { port: 0 }, logLevel: "error" });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ["--mute-audio"] });
  try {
    const html = readFileSync(join(outDir, "index.html"), "utf8");
    const named = (tag: RegExp) => [...html.matchAll(tag)].map(([, file]) => file!);
    const { fetched, times } = await openAgainAndAgain(browser.newPage(), server.resolvedUrls!.local[0]!);
    return {
      firstPaint: weigh(named(/<(?:script|link rel="stylesheet").*?"(\/assets\/[^"]+)"/g)),
      lobby: weigh(fetched),
      match: weigh(named(/rel="prefetch" href="([^"]+)"/g)),
      /** Milliseconds until the lobby answers taps, sorted. */
      toLobby: times,
    };
  } finally {
    await browser.close();
    await server.close();
    rmSync(folder, { recursive: true });
  }
}

async function openAgainAndAgain(opening: Promise<Page>, address: string) {
  const page = await opening;
  for await (const _ of live(1, "first hour", { end: new Date() }));
  await page.goto(address);
  await playOnAs(page, gameState.player.toJson());
  const home = page.getByRole("button", { name: "Home", exact: true });
  await home.waitFor();

  const fetched = new Set<string>();
  page.on("request", (request) => {
    const { pathname } = new URL(request.url());
    const isAhead = request.headers()["sec-purpose"] === "prefetch";
    if (/\.(js|css)$/.test(pathname) && !isAhead) fetched.add(pathname);
  });
  const times: number[] = [];
  for (let load = 0; load < LOADS; load++) {
    await page.goto(address);
    await home.click();
    times.push(await page.evaluate(() => performance.now()));
  }
  return { fetched, times: times.sort((a, b) => a - b) };
}
