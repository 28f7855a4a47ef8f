import type { Page } from "playwright-core";

/** Milliseconds since "New Game" was tapped, but for the textures. */
export interface MatchStart {
  /** The button that begins the deployment is drawn. */
  answered: number;
  /** The fleet can be placed. */
  fleet: number;
  /** The boards stand, and the fleet may sail. */
  boards: number;
  /** The longest time that a tap would have waited until then. */
  longestTask: number;
  /** What went to the graphics card until then. */
  textureMegabytes: number;
}

/** Must run before the page has any script of its own. */
export async function watchTextures(page: Page): Promise<void> {
  await page.addInitScript(countTextures);
}

/** Taps "New Game" in the lobby, then "Deploy Your Fleet" as soon as it is drawn. */
export const startMatch = (page: Page): Promise<MatchStart> => page.evaluate(startInPage);

declare global {
  interface Window {
    textureBytes: number;
  }
}

/** Runs in the page. Whatever makes room for a texture or fills it anew counts with all its pixels. */
function countTextures(): void {
  window.textureBytes = 0;
  for (const { prototype } of [WebGLRenderingContext, WebGL2RenderingContext]) {
    const wrap = (name: "texImage2D" | "texStorage2D", sizeOf: (args: never[]) => number) => {
      const original = Reflect.get(prototype, name) as ((...args: never[]) => void) | undefined;
      if (!original) return;
      Reflect.set(prototype, name, function (this: WebGLRenderingContext, ...args: never[]) {
        window.textureBytes += 4 * sizeOf(args);
        return original.apply(this, args);
      });
    };
    wrap("texImage2D", (args) => {
      const source = args.at(-1) as unknown as { width: number; height: number } | null;
      return args.length > 6 ? args[3]! * args[4]! : (source?.width ?? 0) * (source?.height ?? 0);
    });
    wrap("texStorage2D", (args) => args[3]! * args[4]!);
  }
}

/** Runs in the page, and taps there: from outside, a tap comes some frames late. */
async function startInPage(): Promise<MatchStart> {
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
  const texturesBefore = window.textureBytes;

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
  return {
    answered: answered - begun,
    fleet: fleet - begun,
    boards: boards - begun,
    longestTask,
    textureMegabytes: (window.textureBytes - texturesBefore) / 2 ** 20,
  };
}
