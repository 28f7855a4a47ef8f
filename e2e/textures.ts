import type { Page } from "playwright-core";

declare global {
  interface Window {
    textureBytes: number;
  }
}

/** Counts what the page sends to the graphics card. It must be asked for before the page opens. */
export const countTextures = (page: Page) => page.addInitScript(countInPage);

/** Since the page opened. */
export const textureMegabytes = async (page: Page) =>
  (await page.evaluate(() => window.textureBytes)) / 2 ** 20;

/** Whatever makes room for a texture, or fills it anew, counts with all its pixels. */
function countInPage(): void {
  window.textureBytes = 0;
  const sizes: [call: "texImage2D" | "texStorage2D", sizeOf: (given: number[]) => number][] = [
    [
      "texImage2D",
      (given) => {
        const source = given.at(-1) as unknown as ImageData | null;
        return given.length > 6 ? given[3]! * given[4]! : source!.width * source!.height;
      },
    ],
    ["texStorage2D", (given) => given[3]! * given[4]!],
  ];
  for (const { prototype } of [WebGLRenderingContext, WebGL2RenderingContext]) {
    for (const [call, sizeOf] of sizes) {
      const original = Reflect.get(prototype, call);
      if (!original) continue;
      Reflect.set(prototype, call, function (this: unknown, ...given: number[]) {
        window.textureBytes += 4 * sizeOf(given);
        return original.apply(this, given);
      });
    }
  }
}
