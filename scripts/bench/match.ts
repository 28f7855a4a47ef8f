import type { Page } from "playwright-core";
import { textureMegabytes } from "../../e2e/textures";

/** Milliseconds from the tap on "New Game", without those for which the service was asked for a match. */
export interface MatchStart {
  /** The button that begins the deployment is drawn. */
  answered: number;
  /** The fleet can be placed. */
  fleet: number;
  /** The boards stand, and the fleet may sail. */
  boards: number;
  /** The longest that another tap would have waited until then. */
  longestTask: number;
  /** What has gone to the graphics card since the page opened. */
  textureMegabytes: number;
}

const IDLE_MS = 5000;

/** Begins two matches, one after the other, as a player who looks around in the lobby before each. */
export async function startTwoMatches(page: Page): Promise<MatchStart[]> {
  const matches: MatchStart[] = [];
  for (const _ of ["first", "second"]) {
    await page.locator("[aria-label=Home]").waitFor();
    await page.waitForTimeout(IDLE_MS);
    const times = await page.evaluate(startInPage);
    matches.push({ ...times, textureMegabytes: await textureMegabytes(page) });
    await page.evaluate(() => document.querySelector<HTMLElement>("[aria-label=Back]")!.click());
  }
  return matches;
}

/** Runs in the page: from outside, a tap comes some frames late. It taps each button as soon as it is drawn. */
async function startInPage() {
  // Each line costs a page a millisecond while somebody looks on.
  console.log = console.warn = () => {};
  const find = (selector: string, text: RegExp) =>
    [...document.querySelectorAll<HTMLElement>(selector)].find((element) =>
      text.test(element.textContent || element.getAttribute("alt") || ""),
    );
  const drawn = (selector: string, text: RegExp) =>
    new Promise<HTMLElement>((resolve) => {
      const look = () => {
        const element = find(selector, text);
        if (!element) return;
        observer.disconnect();
        requestAnimationFrame(() => setTimeout(() => resolve(element)));
      };
      const observer = new MutationObserver(look);
      observer.observe(document, { childList: true, subtree: true });
      look();
    });
  const boardsReady = new Promise<number>((resolve) => {
    window.addEventListener("__gameReady", () => resolve(performance.now()), { once: true });
  });
  let longestTask = 0;
  new PerformanceObserver((list) => {
    longestTask = Math.max(longestTask, ...list.getEntries().map(({ duration }) => duration));
  }).observe({ type: "longtask" });

  const begun = performance.now();
  find("button", /^new game$/i)!.click();
  const deploy = await drawn("button", /^deploy your fleet$/i);
  const answered = performance.now();
  deploy.click();
  await drawn("img", /^ship size 4$/i);
  const fleet = performance.now();
  const boards = await boardsReady;
  // The last task is told of when it is over.
  await new Promise((resolve) => setTimeout(resolve, 200));
  const requests = performance.getEntriesByType("resource");
  const search = requests.find(({ name, startTime }) => startTime >= begun && name.includes("Action=Match"));
  const since = (time: number) => time - begun - (search?.duration ?? 0);
  return { answered: since(answered), fleet: since(fleet), boards: since(boards), longestTask };
}
