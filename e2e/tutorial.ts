import type { Locator, Page } from "playwright-core";

/** The tutorial pauses between two of its steps, but not for so long. */
const SILENCE_MS = 3000;
const LOOK_MS = 250;

/** Where nothing is ever to be tapped. */
const BESIDE = [4, 420] as const;

/** Half an arrow's length, its distance from what it points at, and a little more. */
const REACH = 84;

/** Does what the tutorial asks for, as a clumsy newcomer would, until it has nothing more to say and `next` is there. */
export async function followTutorial(page: Page, next: Locator): Promise<void> {
  for (let silence = 0; silence < SILENCE_MS || !(await next.isVisible()); silence += LOOK_MS) {
    const targets = await page.evaluate(findTargets, REACH);
    if (targets) silence = 0;
    for (const [x, y] of targets ?? []) {
      await page.touchscreen.tap(...BESIDE);
      await page.touchscreen.tap(x, y);
      await page.waitForTimeout(100);
    }
    await page.waitForTimeout(LOOK_MS);
  }
}

/** The button in the speech bubble, or else what the arrows point at. Runs in the page. */
function findTargets(reach: number): [x: number, y: number][] | null {
  const speech = document.querySelector('[class*="_speech_"]:not([class*="_leaving_"])');
  const next = speech?.querySelector("button");
  if (next) {
    const { x, y, width, height } = next.getBoundingClientRect();
    return [[x + width / 2, y + height / 2]];
  }
  const arrows = [...document.querySelectorAll<HTMLElement>('[class*="_arrows_"] > *')];
  if (!speech && arrows.length === 0) return null;
  return arrows.map(({ style, firstElementChild }) => {
    const { width, height } = firstElementChild as HTMLImageElement;
    const angle = (Number.parseFloat(style.rotate) * Math.PI) / 180;
    return [
      Number.parseFloat(style.left) + width / 2 + reach * Math.cos(angle),
      Number.parseFloat(style.top) + height / 2 + reach * Math.sin(angle),
    ];
  });
}
