import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openGame, phone } from "./browser";

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

/** By the shortest way from the first page to the lobby. */
async function arrive(page: Page): Promise<void> {
  await button(page, "Play").click();
  await button(page, "Continue").click();
  await button(page, "Home").waitFor();
}

test("a player who returns stands in the lobby at once, with his matches", async () => {
  const { page, errors } = await openGame(phone);
  await arrive(page);
  await page.reload();
  await button(page, "Home").waitFor();
  await page.getByText("Your Turn", { exact: true }).waitFor();
  expect(errors).toEqual([]);
});

test.each([
  ["the backend is dead", /Discover|Identity|Social|Storage/],
  ["the archive is broken", /ContentSet/],
  ["the game itself doesn't arrive", /game-.*js/],
])("who finds that %s can start again", async (_, broken) => {
  const { page } = await openGame(phone);
  await page.route(broken, (route) => route.fulfill({ body: "broken" }));
  await page.reload();
  await page.getByText("Loading failed. Please restart.").waitFor();
  await page.unroute(broken);
  await button(page, "Restart").click();
  await button(page, "Play").waitFor();
});

test("a start without network is made again when the network returns", async () => {
  const { page } = await openGame(phone);
  await button(page, "Play").waitFor();
  // The page itself still comes, as it does in the app.
  await page.addInitScript(() => {
    const isBack = sessionStorage.getItem("isBack");
    Object.defineProperty(navigator, "onLine", { configurable: true, get: () => isBack !== null });
  });
  await page.reload();
  await page.getByText("No Internet Connection").waitFor();
  await page.evaluate(() => {
    sessionStorage.setItem("isBack", "yes");
    Object.defineProperty(navigator, "onLine", { get: () => true });
  });
  await button(page, "Retry").click();
  await button(page, "Play").waitFor();
});
