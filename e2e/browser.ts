import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, inject } from "vitest";

export const phone: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
};
export const desktop: BrowserContextOptions = { viewport: { width: 1280, height: 800 } };

let browser: Browser;

beforeAll(async () => {
  browser = await chromium.launch({
    executablePath: inject("browserPath"),
    args: ["--enable-unsafe-swiftshader", "--disable-background-networking", "--mute-audio"],
  });
});
afterAll(() => browser?.close());

/** Nobody has played on it yet. */
export const newDevice = (device: BrowserContextOptions) => browser.newContext(device);

/** Opens the game as a new player on a device of their own. `errors` gathers what the page complains of. */
export async function openGame(device: BrowserContextOptions): Promise<{ page: Page; errors: string[] }> {
  const context = await newDevice(device);
  const page = await context.newPage();
  const errors: string[] = [];
  page.on("pageerror", (error) => errors.push(String(error)));
  page.on("console", (message) => {
    if (message.type() === "error") errors.push(message.text());
  });
  await page.goto(inject("gameAddress"));
  return { page, errors };
}

/** What has just come up takes no keys yet. */
export async function closeDialogs(page: Page): Promise<void> {
  while (await page.getByRole("dialog").last().isVisible()) {
    await page.keyboard.press("Escape");
    await page.waitForTimeout(500);
  }
}
