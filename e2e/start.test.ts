/*
 * Starts the built game as a newcomer would, first through two whole matches and then under all
 * kinds of trouble, from lost answers to a browser without WebGL. Most of the troubled starts
 * follow one pattern: a route or an init script spoils something, a message appears, and a button
 * leads back into the game once the obstacle is gone. openGame supplies a page that has already
 * loaded, so those tests reload it or go on to a match; where the very first load is to be
 * spoiled, the test makes its own page and sets the route before goto.
 */
import type { Page } from "playwright-core";
import { expect, inject, test } from "vitest";
import { newDevice, openGame, phone } from "./browser";
import { followTutorial } from "./tutorial";

/**
 * Without first() strict mode fails when several buttons match, so callers that expect more than
 * one, as with Claim, add it themselves.
 */
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const rollButton = (page: Page) => page.getByRole("button", { name: /^roll$/i });

/** As developers do, who have seen enough matches. */
async function winMatch(page: Page): Promise<void> {
  // The match has to be on screen before the page is told to finish it.
  await rollButton(page).waitFor();
  await page.evaluate(() => window.__devQuickFinishMatch!("win"));
  await page
    .getByLabel("Victory!")
    .getByRole("button", { name: /Continue|Claim/ })
    .click();
}

test("a newcomer gets from the page to their second match and its rewards, and finds their matches when they return", {
  timeout: 240_000,
}, async () => {
  const { page, errors } = await openGame(phone);
  await button(page, "Play").click();
  await page.getByRole("radio", { name: "Avatar 12" }).click();
  await button(page, "Continue").click();
  await followTutorial(page, rollButton(page));
  await winMatch(page);
  await button(page, "New Game").click();
  await followTutorial(page, button(page, "Auto-Place"));
  await button(page, "Auto-Place").click();
  await followTutorial(page, button(page, "Got It!"));
  await button(page, "Got It!").click();
  await winMatch(page);

  // Home, and from there to the first reward.
  await followTutorial(page, button(page, "Claim").first());
  const { y } = (await button(page, "Claim").first().boundingBox())!;
  expect(y).toBeGreaterThan(0);
  // The top edge of the first claim must lie in the upper four fifths of the screen: above 640 if
  // the viewport is 800 high.
  expect(y).toBeLessThan(phone.viewport!.height * 0.8);
  await page.reload();
  await page.getByText("Your Turn", { exact: true }).waitFor();
  expect(errors).toEqual([]);
});

test.each([
  ["the backend is dead", /Discover|Identity|Social|Storage/],
  ["the archive is broken", /ContentSet/],
  ["the game itself doesn't arrive", /game-.*js/],
])("who finds that %s can start again", async (_, broken) => {
  const { page } = await openGame(phone);
  // The answer arrives with status 200 and a useless body, so the game has to notice by the
  // content that something is wrong.
  await page.route(broken, (route) => route.fulfill({ body: "broken" }));
  await page.reload();
  await page.getByText("Loading failed. Please restart.").waitFor();
  // Has to come before Restart, which would otherwise meet the same broken answers.
  await page.unroute(broken);
  await button(page, "Restart").click();
  await button(page, "Play").waitFor();
});

test("a newcomer's start gets by when the first answer from each address is lost", async () => {
  const page = await (await newDevice(phone)).newPage();
  const lost = new Set<string>();
  await page.route(/constants|Discover|Assets|Identity|Storage|blobs|Social|en-.*js/, async (route) => {
    const { pathname } = new URL(route.request().url());
    // The path alone decides, without its query, so a second request to the same path goes
    // through.
    if (lost.has(pathname)) return route.continue();
    lost.add(pathname);
    // The server really handles the request, and only its answer is lost. The repeated request
    // therefore meets a backend that has already done the work once.
    await route.fetch();
    await route.abort();
  });
  await page.goto(inject("gameAddress"));
  await button(page, "Play").waitFor();
  // The number has to change with the start itself, whenever it asks for more or fewer addresses
  // that the pattern matches.
  expect([...lost], "settings, texts, manifest, content and five services").toHaveLength(9);
});

test.each([
  ["its first script", /index-.*js/],
  ["its first style sheet", /index-.*css/],
  ["the game's style sheet", /game-.*css/],
])("a start gets by when %s is lost once", async (_, part) => {
  const page = await (await newDevice(phone)).newPage();
  // The route serves once and then steps aside, so a second attempt gets the real file.
  await page.route(part, (route) => route.abort(), { times: 1 });
  await page.goto(inject("gameAddress"));
  // Without style the lobby would come too, with the margin that browsers give a page.
  await page.waitForFunction(() => getComputedStyle(document.body).margin === "0px");
  await button(page, "Play").waitFor();
});

test("the game goes on in the page that was opened last, and in the other one again when it is asked for", async () => {
  const { page: first } = await openGame(phone);
  await button(first, "Play").waitFor();
  // Pages of one context share their storage, so both play as the same player.
  const second = await first.context().newPage();
  await second.goto(first.url());
  await button(second, "Play").waitFor();
  // Taking the game back in the first page must also stop the second, which then offers Resume in
  // its turn.
  await button(first, "Resume").click();
  await button(first, "Play").waitFor();
  await button(second, "Resume").waitFor();
});

test("whose account was deleted can begin anew", async () => {
  const { page } = await openGame(phone);
  await button(page, "Play").waitFor();
  await page.route(/Identity/, (route) => route.fulfill({ json: { Successful: false, ErrorCode: 1114 } }));
  await page.reload();
  await page.getByText("Your account has been deleted").waitFor();
  // Starting over needs the real service again.
  await page.unroute(/Identity/);
  await button(page, "Start Over").click();
  await button(page, "Play").waitFor();
});

test.each([
  ["code", /MatchPage.*js/],
  ["dice", /dice\.glb/],
])("a match whose %s can't be fetched is asked for anew", async (_, missing) => {
  const { page } = await openGame(phone);
  // Every attempt fails until the route is lifted, so retries that the page makes by itself don't
  // help it.
  await page.route(missing, (route) => route.abort());
  await button(page, "Play").click();
  await button(page, "Continue").click();
  await page.getByText("Something went wrong.").waitFor();
  await page.unroute(missing);
  await button(page, "Tap to Reload").click();
  await button(page, "Deploy Your Fleet").waitFor();
});

test("who can't be shown a match is told so before their first one, and finds the lobby behind it", async () => {
  const { page, errors } = await openGame(phone);
  await page.addInitScript(() => {
    // The original is kept before it is replaced. Both "webgl" and "webgl2" get null, as in a
    // browser that lacks them, while other kinds such as "2d" go on to the original with their
    // canvas as this.
    const { getContext } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string) {
      return kind.includes("webgl") ? null : getContext.call(this, kind);
    } as typeof getContext;
  });
  // An init script takes effect only in pages loaded after it was added.
  await page.reload();
  const closeMessage = async () => {
    await page.getByText("WebGL").waitFor();
    await button(page, "Close").click();
    // Waits until the message is gone, so that the next call can't mistake the old one for a new
    // one.
    await page.getByText("WebGL").waitFor({ state: "detached" });
  };
  await closeMessage();
  await button(page, "Play").click();
  await button(page, "Continue").click();
  await closeMessage();
  await button(page, "New Game").click();
  await closeMessage();
  expect(errors).toEqual([]);
});

test("a start without network is made again when the network returns", async () => {
  const { page } = await openGame(phone);
  await button(page, "Play").waitFor();
  // The page itself still comes, as it does in the app.
  await page.addInitScript(() => {
    // Runs at each load. Session storage outlives a reload, so the page counts as offline until
    // the flag is set, and as online in every load after that.
    const isBack = sessionStorage.getItem("isBack");
    Object.defineProperty(navigator, "onLine", { configurable: true, get: () => isBack !== null });
  });
  await page.reload();
  await page.getByText("No Internet Connection").waitFor();
  await page.evaluate(() => {
    sessionStorage.setItem("isBack", "yes");
    // The getter above read the flag when the page loaded, so the open page needs a new one. That
    // works only because the property was made configurable; otherwise this would throw.
    Object.defineProperty(navigator, "onLine", { get: () => true });
  });
  await page.waitForTimeout(500); // what has just come up takes no presses yet
  await button(page, "Retry").click();
  await button(page, "Play").waitFor();
});
