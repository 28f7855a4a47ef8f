/*
 * Checks that presses meant for one thing don't set off another, above all that closing the
 * rewards doesn't buy the pack beneath them again. enterShop gives the player a known number of
 * gems and returns spent, which tells from the balance on the page how much was bought. Two more
 * tests cover keys pressed while the network is away and a tap on a locked tab.
 */
import type { BrowserContextOptions, Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { KnownETs } from "../src/schema/knownTemplates";
import { desktop, openGame, phone } from "./browser";
import { playForAWeek, playOnAs } from "./savedPlayer";

const GEMS = 1000;
const PRICE = 50;

/** Opens the shop with many gems, before what costs some of them. */
async function enterShop(device: BrowserContextOptions) {
  const player = await playForAWeek();
  // Grants only the difference: a player who holds 340 gets 660, and the balance is 1000 either
  // way.
  player.grantResource(KnownETs.PremiumCurrency, GEMS - player.getWalletBalance(KnownETs.PremiumCurrency));
  const { page, errors } = await openGame(device);
  await playOnAs(page, player.toJson());
  await page.getByRole("button", { name: "Shop", exact: true }).last().click();
  // The word boundary keeps a price of 150 from matching, and the dollar sign wants the price at
  // the end of the name.
  const pack = page.getByRole("button", { name: new RegExp(`\\b${PRICE}$`) }).last();
  await pack.scrollIntoViewIfNeeded();
  // Takes the sum spent since the shop was entered, not the last purchase. After one pack it looks
  // for 950; a second one bought by mistake would leave 900, and the wait would time out.
  const spent = async (gems: number) => {
    // Whatever else was bought would show by then.
    await page.waitForTimeout(1000);
    await page
      .getByText(String(GEMS - gems), { exact: true })
      .first()
      .waitFor();
  };
  return { page, errors, pack, spent, rewards: page.getByRole("dialog", { name: "Rewards" }) };
}

/**
 * Presses at coordinates, because a locator's click would wait until nothing covers the place, and
 * here the rewards are meant to cover it.
 */
async function tapTwice(page: Page, place: Locator, isTouch = false): Promise<void> {
  const { x, y, width, height } = (await place.boundingBox())!;
  const { touchscreen, mouse } = page;
  for (let taps = 0; taps < 2; taps++) {
    await (isTouch
      ? touchscreen.tap(x + width / 2, y + height / 2)
      : mouse.click(x + width / 2, y + height / 2));
    await page.waitForTimeout(100);
  }
}

test.each([
  ["by touch", phone],
  ["by mouse", desktop],
])("a double tap on rewards closes them, and buys nothing beneath, %s", async (_, device) => {
  const { page, errors, pack, spent, rewards } = await enterShop(device);
  for (const spentSoFar of [PRICE, 2 * PRICE]) {
    await pack.click();
    await rewards.waitFor();
    // Taps that come before the player can have seen the rewards do nothing.
    while (await rewards.isVisible()) {
      // If the first tap closes the rewards, the second lands where the pack is, 100 ms later.
      await tapTwice(page, pack, device.hasTouch);
      await page.waitForTimeout(1000);
    }
    await spent(spentSoFar);
  }
  expect(errors).toEqual([]);
});

test("keys close rewards each time, and neither a second press nor one that is held buys anything", async () => {
  const { page, errors, pack, spent, rewards } = await enterShop(desktop);
  const { keyboard } = page;
  for (const [key, spentSoFar] of [
    ["Enter", PRICE],
    ["Space", 2 * PRICE],
    ["Escape", 3 * PRICE],
  ] as const) {
    // A trial click makes all of Playwright's checks without pressing, so it waits until nothing
    // covers the pack.
    await pack.click({ trial: true }); // once presses are heard again
    await pack.focus();
    await keyboard.press("Enter");
    await rewards.waitFor();
    while (await rewards.isVisible()) {
      // Going down again without coming up counts as a held key: all but the first arrive marked
      // as repeats. The Enter after it is the second press.
      for (let times = 0; times < 10; times++) await keyboard.down(key);
      await keyboard.up(key);
      await keyboard.press("Enter");
      await page.waitForTimeout(1000);
    }
    await spent(spentSoFar);
    await keyboard.press("Enter");
    await spent(spentSoFar);
  }
  expect(errors).toEqual([]);
});

test("without a network no key reaches the game", async () => {
  const { page, pack, spent } = await enterShop(desktop);
  // With the focus on the pack, an Enter that got through would buy it, and the balance at the end
  // wouldn't be 1000.
  await pack.focus();
  await page.context().setOffline(true);
  await page.getByRole("button", { name: "Retry" }).waitFor();
  for (const key of ["Enter", "Tab", "Enter", "Escape", "Escape", "Tab", "Enter"])
    await page.keyboard.press(key);
  await page.context().setOffline(false);
  await page.getByRole("button", { name: "Retry" }).waitFor({ state: "hidden" });
  await spent(0);
});

test("a locked tab says that it comes later", async () => {
  const player = await playForAWeek();
  // Must be set before toJson. So few matches keep the Leagues tab locked.
  player.playerStats.gamesPlayed = 1;
  const { page } = await openGame(phone);
  await playOnAs(page, player.toJson());
  // It is marked as disabled, and answers all the same.
  await page.getByRole("button", { name: "Leagues", exact: true }).click({ force: true });
  await page.getByText("Coming Soon").waitFor();
});
