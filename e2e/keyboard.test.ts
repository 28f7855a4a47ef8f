import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { desktop, openGame } from "./browser";

/** The tutorial takes a press that follows sooner for the second of two. */
const PAUSE_MS = 500;

/** Goes there with the Tab key, and presses Enter. */
async function press(page: Page, name: string): Promise<void> {
  const button = page.getByRole("button", { name, exact: true });
  await button.first().waitFor();
  await page.waitForTimeout(PAUSE_MS);
  const reached = button.and(page.locator(":focus"));
  await expect
    .poll(async () => (await reached.count()) || page.keyboard.press("Tab"), {
      message: `"${name}" has the focus`,
      interval: 0,
      timeout: 60_000,
    })
    .toBe(1);
  await page.keyboard.press("Enter");
}

test("a newcomer follows the tutorial through their first turns by keyboard alone", {
  timeout: 480_000,
}, async () => {
  const { page, errors } = await openGame(desktop);
  // On a busy machine a turn may take a minute.
  page.setDefaultTimeout(0);
  for (const name of ["Play", "Avatar 12", "Continue"]) await press(page, name);
  await page.getByText("Welcome to Vennmoor!").waitFor();
  for (const name of ["Continue", "Deploy Your Fleet", "Auto-Place", "Save & Play"]) await press(page, name);
  for (const name of ["ROLL", "Continue", "Die: 2", "Die: 1", "Row 2, column 1"]) await press(page, name);
  await page.getByText("Row 2, column 1: Near miss!").waitFor();
  await page.getByText("Your turn again!").waitFor();

  // The focus comes by itself to where the next press belongs.
  await page.locator("button:focus", { hasText: "ROLL" }).waitFor();
  await page.keyboard.press("Enter");
  await page.getByText("A ship lies above, below or beside this cell").waitFor();
  for (const name of ["Continue", "Die: 3", "Die: 1", "Row 3, column 1"]) await press(page, name);
  await page.getByText("A hit!").waitFor();
  expect(errors).toEqual([]);
});
