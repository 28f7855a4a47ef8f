import { Builder, By, type WebDriver, type WebElement } from "selenium-webdriver";
import { DriverService } from "selenium-webdriver/remote";
import type { Plugin } from "vite";
import { afterAll, beforeAll, expect, test } from "vitest";
import { DAY_MS } from "../../src/core/timeUnits";
import { timestampFromMs } from "../../src/schema/timestamp";
import { copyFor, deviceCopy, playForAWeek } from "../savedPlayer";
import { serveGame } from "../server";

/** A busy machine draws slowly. */
const PATIENCE_MS = 60_000;
/** As narrow as it gets. */
const WINDOW = { x: 0, y: 0, width: 447, height: 900 };

/** This engine runs the first script before the first style sheet is there. */
const lateStyle: Plugin = {
  name: "late-style",
  configurePreviewServer({ middlewares }) {
    middlewares.use(({ url }, _, next) => {
      setTimeout(next, /index-.*css/.test(url!) ? 300 : 0);
    });
  },
};

const toClose: (() => unknown)[] = [];
let driver: WebDriver;
let address: string;

beforeAll(async () => {
  const game = await serveGame(lateStyle);
  toClose.push(game.close);
  address = game.address;
  const service = new DriverService.Builder("WebKitWebDriver").setLoopback(true).build();
  toClose.push(() => service.kill());
  const server = await service.start();
  driver = await new Builder().usingServer(server).withCapabilities({ browserName: "MiniBrowser" }).build();
  toClose.push(() => driver.quit());
  await driver.manage().window().setRect(WINDOW);
});
afterAll(async () => {
  for (const close of toClose.reverse()) await close();
});

const untilTrue = (attempt: () => Promise<boolean>, what: string) => driver.wait(attempt, PATIENCE_MS, what);

/** Whether one of these buttons lets it be done. */
async function isDone(buttons: string, act: (button: WebElement) => Promise<unknown>): Promise<boolean> {
  for (const button of await driver.findElements(By.xpath(`${buttons}[not(@disabled)]`))) {
    const answer = act(button).then(() => true);
    if (await answer.catch(() => false)) return true;
  }
  return false;
}

const isPressed = (name: string) =>
  isDone(`//button[normalize-space()="${name}"]`, (button) => button.click());

const press = (name: string) => untilTrue(() => isPressed(name), name);

/** Where an opponent can't be found in time, the lobby's button is there again. */
const startMatch = () =>
  untilTrue(async () => {
    if (await isPressed("Auto-Place")) return true;
    await isPressed("New Game");
    return false;
  }, "a match");

/** Taps the canvas where a button for those who can't see it lies over a die or a cell. */
const tap = (button: string) => untilTrue(() => isDone(button, tapMiddle), button);

async function tapMiddle(button: WebElement): Promise<void> {
  const middle = await driver.executeScript<{ x: number; y: number }>(findMiddle, button);
  await driver.actions().move(middle).click().perform();
}

const findMiddle = `
  const { x, y, width, height } = arguments[0].getBoundingClientRect();
  return { x: Math.round(x + width / 2), y: Math.round(y + height / 2) };
`;

const findCopy = "return Object.keys(localStorage).find((key) => key.match(arguments[0]))";

/** The page saves its player as it closes, so the other one comes in while none is open. */
async function playOnAs(save: string): Promise<void> {
  await driver.get(address);
  const name = await driver.wait(() => driver.executeScript<string>(findCopy, deviceCopy), PATIENCE_MS);
  await driver.get(`${address}environment.txt`);
  await driver.executeScript("localStorage.setItem(...arguments)", name, copyFor(name, save));
  await driver.get(address);
}

test("a start goes on while its style is still on the way", async () => {
  await driver.get(address);
  await press("Play");
  const getVisit = "return performance.getEntriesByType('navigation')[0].type";
  expect(await driver.executeScript(getVisit)).toBe("navigate");
});

test("a match is played in the engine of all iPhones", async () => {
  const player = await playForAWeek();
  player.proto.adFreeDate = timestampFromMs(Date.now() + DAY_MS);
  await playOnAs(player.toJson());
  await startMatch();
  await press("ROLL");
  const [dice, cells] = ["Die: ", "Row "].map((name) => `//button[starts-with(@aria-label, "${name}")]`);
  for (const target of [`(${dice})[1]`, `(${dice})[last()]`, `(${cells})[1]`]) await tap(target);
  await press("ROLL");
  await driver.executeScript("__devQuickFinishMatch('win')");
  await press("Claim");
});
