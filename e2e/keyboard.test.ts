/*
 * Plays the tutorial's first two turns with keys only, then compares all that live regions have
 * said since the welcome with the expected script. `press` tabs to a button by its name and hits
 * Enter; where the game should move the focus by itself, the test waits for that instead. The
 * noted speech lives in the page's window and is read once, at the end.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { desktop, openGame } from "./browser";
import { listen } from "./heard";

/** The tutorial takes a press that follows sooner for the second of two. */
const PAUSE_MS = 500;

/** Goes there with the Tab key, and presses Enter. */
async function press(page: Page, name: string): Promise<void> {
  const button = page.getByRole("button", { name, exact: true });
  await button.first().waitFor();
  await page.waitForTimeout(PAUSE_MS);
  const reached = button.and(page.locator(":focus"));
  // Each round counts the named buttons that have the focus. At 0 it presses Tab, which yields
  // nothing and so calls for another round; at 1 it stops without a further Tab. A button two
  // stops away takes two presses and three counts.
  await expect
    .poll(async () => (await reached.count()) || page.keyboard.press("Tab"), {
      message: `"${name}" has the focus`,
      interval: 0,
      timeout: 60_000,
    })
    .toBe(1);
  await page.keyboard.press("Enter");
}

test("a newcomer follows the tutorial through their first turns by keyboard and by ear alone", {
  timeout: 480_000,
}, async () => {
  const { page, errors } = await openGame(desktop);
  // An init script runs only when a page loads, and `openGame` has loaded this one already, hence
  // the reload.
  await listen(page);
  await page.reload();
  // On a busy machine a turn may take a minute.
  page.setDefaultTimeout(0);
  await press(page, "Play");
  // All faces are one stop, and the arrows choose among them.
  await page.getByRole("textbox").focus();
  for (const key of ["Tab", "ArrowRight", "Tab"]) await page.keyboard.press(key);
  // Two Tabs have led from the name past all faces, which shows that they are a single stop.
  await page.locator("button:focus", { hasText: "Continue" }).waitFor();
  await press(page, "Continue");
  await page.getByText("Welcome to Vennmoor!").waitFor();
  for (const name of ["Continue", "Deploy Your Fleet", "Auto-Place", "Save & Play"]) await press(page, name);
  for (const name of ["ROLL", "Continue", "Die: 2", "Die: 1", "Row 2, column 1"]) await press(page, name);
  await page.getByText("Your turn again!").waitFor();

  // The focus comes by itself to where the next press belongs.
  await page.locator("button:focus", { hasText: "ROLL" }).waitFor();
  // Not by `press`, which would tab its way to the button and hide a focus that never came.
  await page.keyboard.press("Enter");
  await page.getByText("A ship lies above, below or beside this cell").waitFor();
  for (const name of ["Continue", "Die: 3", "Die: 1", "Row 3, column 1"]) await press(page, name);
  await page.getByText("A hit!").waitFor();
  const heard = await page.evaluate(() => window.heard);
  // Order and number must match too. The opponent's shots may land on any cell, so they are
  // matched by pattern only.
  expect(heard.slice(heard.findIndex((text) => text.startsWith("Welcome")))).toEqual([
    "Welcome to Vennmoor! Let's place your fleet.Continue",
    "Tap here to deploy your ships.",
    "Drag your ships onto the grid, or tap Auto-Place.",
    "Sink all 4 enemy ships to win. Tap ROLL!",
    "Two dice name one cell: a row and a column.Continue",
    "Tap these two dice to take aim. Die: 2, Die: 1",
    "Target in sight! Tap the cell to fire.",
    "Near miss! Row 2, column 1",
    "Now it's your opponent's turn. Hold tight!",
    expect.stringMatching(/^Miss! Row \d, column \d$/),
    "Your turn again! Roll the dice.",
    "Near miss! A ship lies above, below or beside this cell. Around a plain miss there's none.Continue",
    "Pick these two dice. Die: 3, Die: 1",
    "Ready, aim... fire!",
    "Hit! Row 3, column 1",
    "Now it's your opponent's turn. Hold tight!",
    expect.stringMatching(/^Near miss! Row \d, column \d$/),
    "A hit! Keep firing until the whole ship is down.",
  ]);
  expect(errors).toEqual([]);
});
