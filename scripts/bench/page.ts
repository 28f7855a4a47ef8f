import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { type Browser, chromium, type Page } from "playwright-core";
import { build, preview } from "vite";
import { playOnAs } from "../../e2e/savedPlayer";
import { countTextures } from "../../e2e/textures";
import { gameState } from "../../src/simulation/gameState";
import { findBrowser } from "../browser";
import { live } from "../economy/life";
import { lastingFiles } from "../lastingFiles";
import { type MatchStart, startTwoMatches } from "./match";

const LOADS = 25;
const MATCHES = 5;
/** How much longer than this machine a cheap phone takes. */
const SLOWNESS = 4;
/** Otherwise the page would read every canvas back from the graphics card. */
const COMPOSE_AS_PHONES_DO = [
  "--use-gl=angle",
  "--use-angle=swiftshader",
  "--enable-unsafe-swiftshader",
  "--ignore-gpu-blocklist",
];

/**
 * Builds the game and opens it as a player who returns, beside a page that has nothing but what the game is built on.
 * Sizes are KB of compressed script and style; times are milliseconds until a tap is answered, sorted.
 */
export async function measurePage() {
  const folder = mkdtempSync(join(tmpdir(), "vennmoor-bench-"));
  process.env.VENNMOOR_DATA = join(folder, "players");
  const outDir = join(folder, "game");
  const weigh = (files: Iterable<string>) => {
    const sizes = [...files].map((file) => gzipSync(readFileSync(join(outDir, file))).length);
    return sizes.reduce((sum, size) => sum + size, 0) / 1024;
  };

  const game = await serve({ build: { outDir } });
  const bare = await serve({
    root: "scripts/bench/barePage",
    configFile: false,
    plugins: [lastingFiles()],
    build: { outDir: join(folder, "bare") },
  });
  const browser = await chromium.launch({
    executablePath: findBrowser(),
    args: ["--mute-audio", ...COMPOSE_AS_PHONES_DO],
  });
  try {
    const html = readFileSync(join(outDir, "index.html"), "utf8");
    const named = (tag: RegExp) => [...html.matchAll(tag)].map(([, file]) => file!);
    const ofMatch = named(/rel="prefetch" href="([^"]+)"/g);
    const lobby = await openAsReturningPlayer(browser, game.address);
    const fetched = noteFetches(lobby);
    const [toLobby, toBarePage] = await timeLoads([
      { page: lobby, address: game.address },
      { page: await browser.newPage(), address: bare.address },
    ]);
    const matchStarts: MatchStart[][] = [];
    while (matchStarts.length < MATCHES) {
      await lobby.goto(game.address);
      matchStarts.push(await startTwoMatches(lobby));
    }
    return {
      matchStarts,
      firstPaint: weigh(named(/<(?:script|link rel="stylesheet").*?"(\/assets\/[^"]+)"/g)),
      lobby: weigh([...fetched].filter((file) => !ofMatch.includes(file))),
      match: weigh(ofMatch),
      toLobby: toLobby!,
      toBarePage: toBarePage!,
    };
  } finally {
    await browser.close();
    await game.close();
    await bare.close();
    rmSync(folder, { recursive: true });
  }
}

async function serve(config: Parameters<typeof build>[0]) {
  await build({ ...config, logLevel: "error" });
  const server = await preview({ ...config, preview: { port: 0 }, logLevel: "error" });
  return { address: server.resolvedUrls!.local[0]!, close: () => server.close() };
}

async function openAsReturningPlayer(browser: Browser, address: string): Promise<Page> {
  const page = await browser.newPage();
  // The compiler of this script has every function named by one of its own.
  await page.addInitScript("globalThis.__name = (named) => named");
  await countTextures(page);
  for await (const _ of live(1, "first hour", { end: new Date() }));
  await page.goto(address);
  await playOnAs(page, gameState.player.toJson());
  await homeButton(page).waitFor();
  return page;
}

const homeButton = (page: Page) => page.locator("[aria-label=Home]");

/** Gathers the script and style that a page asks for, without what it only fetches ahead. */
function noteFetches(page: Page): Set<string> {
  const fetched = new Set<string>();
  page.on("request", (request) => {
    const { pathname } = new URL(request.url());
    const isAhead = request.headers()["sec-purpose"] === "prefetch";
    if (/\.(js|css)$/.test(pathname) && !isAhead) fetched.add(pathname);
  });
  return fetched;
}

/** In turns, so that whatever else the machine does slows all of them. */
async function timeLoads(subjects: { page: Page; address: string }[]): Promise<number[][]> {
  for (const { page } of subjects) {
    await page.addInitScript(markAnsweredTap);
    const devtools = await page.context().newCDPSession(page);
    await devtools.send("Emulation.setCPUThrottlingRate", { rate: SLOWNESS });
  }
  const times = subjects.map((): number[] => []);
  for (let load = 0; load < LOADS; load++) {
    for (const [index, { page, address }] of subjects.entries()) {
      await page.bringToFront();
      await page.goto(address, { waitUntil: "commit" });
      // Looking more often would hold the page up.
      const tap = await page.waitForFunction(() => performance.getEntriesByName("tap")[0], null, {
        polling: 300,
      });
      times[index]!.push(await tap.evaluate((mark) => mark!.startTime));
      await page.goto("about:blank");
      // Until that one has cleaned up behind itself.
      await page.waitForTimeout(300);
    }
  }
  return times.map((each) => each.sort((a, b) => a - b));
}

/** Runs in the page, and taps the button as soon as it is drawn: from outside, a tap comes some frames late. */
function markAnsweredTap(): void {
  // Each line costs a page a millisecond while somebody looks on.
  console.log = console.warn = () => {};
  new MutationObserver((_, observer) => {
    const button = document.querySelector<HTMLElement>("[aria-label=Home]");
    if (!button) return;
    observer.disconnect();
    requestAnimationFrame(() =>
      setTimeout(() => {
        button.click();
        performance.mark("tap");
      }),
    );
  }).observe(document, { childList: true, subtree: true });
}
