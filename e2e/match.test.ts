/*
 * Plays on the real canvas, by touch and by mouse, and checks what only a browser can show: that a
 * turn survives leaving, reloading and turning the screen, that a second match adds hardly any
 * texture memory, and that the boards are drawn again after the graphics process is lost. Buttons
 * are found by role, but dice and cells are tapped at their places on the screen, so the canvas
 * itself has to take the tap.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { DAY_MS } from "../src/core/timeUnits";
import { timestampFromMs } from "../src/schema/timestamp";
import { desktop, openGame, phone } from "./browser";
import { playForAWeek, playOnAs } from "./savedPlayer";
import { countTextures, textureMegabytes } from "./textures";

/** What of a desktop's window shows nothing but cells. */
const BOARD = { x: 300, y: 300, width: 200, height: 200 };

/** Taps two dice and then a cell that they name, where these lie on the canvas. */
async function fire(page: Page, tap: (x: number, y: number) => Promise<void>): Promise<void> {
  const dice = page.getByRole("button", { name: /^Die: / });
  // Locators are looked up when used, so the cell is sought only after both dice have been tapped.
  for (const target of [dice.first(), dice.last(), page.getByRole("button", { name: /^Row / }).first()]) {
    const { x, y, width, height } = (await target.boundingBox())!;
    await tap(x + width / 2, y + height / 2);
  }
}

test.each([
  ["by touch on a phone", phone],
  ["by mouse on a desktop", desktop],
])("a match is played %s, left in the middle of a turn, turned around, and won", async (_, device) => {
  const player = await playForAWeek();
  player.proto.adFreeDate = timestampFromMs(Date.now() + DAY_MS);
  const { page, errors } = await openGame(device);
  await countTextures(page);
  await playOnAs(page, player.toJson());
  const tap = (x: number, y: number) =>
    device.hasTouch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y);
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).first();

  await button(/^new game$/i).click();
  await button("Deploy Your Fleet").click();
  for (const size of [4, 3, 2, 1]) {
    const { x, y } = (await page.getByAltText(`Ship size ${size}`).boundingBox())!;
    await tap(x + 20, y + 20);
  }
  await button("Save & Play").click();
  await button("ROLL").click();
  expect(await textureMegabytes(page)).toBeLessThan(16);
  await page.getByText("Select dice to target").waitFor();
  await button("Back").click();
  // The dice are rolled but nothing is fired yet, so PASS coming back means that the same turn
  // goes on.
  await page.reload();
  await button("Play").click();
  // A trial waits until the button could be clicked but doesn't click, so the turn isn't given
  // away.
  await button("PASS").click({ trial: true });
  const { width, height } = page.viewportSize()!;
  // Turns the phone from 390 × 844 to 844 × 390; the dice and the cell are then measured anew in
  // `fire`.
  await page.setViewportSize({ width: height, height: width });
  await button("PASS").click({ trial: true });
  await fire(page, tap);
  await page.getByText("Opponent's Turn").waitFor();
  await button("ROLL").waitFor();

  await page.evaluate(() => window.__devQuickFinishMatch!("win"));
  await button("Claim").click();
  // The mark for the second match, which may add less than one megabyte to it. Boards kept from
  // the first would show here.
  const textures = await textureMegabytes(page);
  await button("New Game").click();
  await button("Auto-Place").click();
  await button("ROLL").click();
  await fire(page, tap);
  expect(await textureMegabytes(page), "all matches share them").toBeLessThan(textures + 1);
  expect(errors).toEqual([]);
});

test("the boards come back after the browser's graphics process has died", { timeout: 240_000 }, async () => {
  const player = await playForAWeek();
  const { page } = await openGame(desktop);
  await playOnAs(page, player.toJson());
  for (const name of [/^new game$/i, "Auto-Place"]) await page.getByRole("button", { name }).first().click();
  await page.getByRole("button", { name: "ROLL" }).waitFor();
  const look = async () => (await page.screenshot({ clip: BOARD })).toString("base64");
  let board = await look();
  // Goes on until two pictures a second apart are the same: A, B, B ends at the second B. The
  // later comparison is exact, so a board still in motion would never be met again.
  for (let before = ""; before !== board; board = await look()) {
    before = board;
    await page.waitForTimeout(1000);
  }

  // The command belongs to the browser as a whole, so a session with the page alone wouldn't do.
  const browser = await page.context().browser()!.newBrowserCDPSession();
  // Listens before the crash, so that the message can't come too early to be heard.
  const lost = page.waitForEvent("console", (message) => message.text().includes("Context Restored"));
  await browser.send("Browser.crashGpuProcess");
  await lost;
  await expect.poll(async () => (await look()) === board, { timeout: 60_000 }).toBe(true);
});
