/*
 * Takes one account through two devices, each a browser context with storage of its own. The first
 * signs up with a week's progress and saves it, the second logs in, must show the same gems, and
 * deletes the account: once with the request cut off, once for real. Then the first must learn of
 * it and drop its saves.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { KnownETs } from "../src/schema/knownTemplates";
import { openGame, phone } from "./browser";
import { playForAWeek, playOnAs } from "./savedPlayer";

const email = "ann@example.com";
const password = "seven seas";

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last().click();

/** Devices save when they are laid aside. */
async function layAside(page: Page): Promise<void> {
  // Waiting starts before the page is hidden, or a quick answer could slip by unseen.
  const saved = page.waitForResponse((answer) => answer.request().method() === "PUT" && answer.ok());
  await page.evaluate(() => {
    // The property is read-only on the prototype, so one on the document itself covers it, and
    // stays until a reload brings a new document.
    Object.defineProperty(document, "visibilityState", { value: "hidden" });
    document.dispatchEvent(new Event("visibilitychange"));
  });
  await saved;
}

async function deleteAccount(page: Page): Promise<void> {
  await press(page, "Settings");
  await press(page, "Delete Account");
  await press(page, "Delete Account");
  await page.getByPlaceholder("tap to type").fill("Delete");
  await press(page, "Delete Account");
}

test("a guest signs up, finds all they have on another device, and is only forgotten once the service agrees", async () => {
  const player = await playForAWeek();
  // Looked for as a whole text on the second device, so 50 wouldn't be found in 150.
  const gems = String(player.getWalletBalance(KnownETs.PremiumCurrency));
  const { page: first } = await openGame(phone);
  await playOnAs(first, player.toJson());
  await press(first, "Settings");
  await press(first, "Already signed up?");
  await first.getByText("you leave behind all you've played").waitFor();
  await press(first, "Create Account");
  await first.getByLabel("Email").fill(email);
  for (const label of ["Password", "Confirm Password"]) {
    await first.getByLabel(label, { exact: true }).fill(password);
  }
  await press(first, "Create Account");
  await press(first, "Settings");
  await first.getByText(`Logged in with ${email}`).waitFor();
  await layAside(first);

  const { page: second } = await openGame(phone);
  await press(second, "Developer settings");
  await press(second, "Already signed up?");
  await second.getByLabel("Email").fill(email);
  await second.getByLabel("Password").fill(password);
  await press(second, "Log In");
  const wallet = second.getByText(gems, { exact: true }).first();
  await wallet.waitFor();

  // With no answer from the service the player must stay logged in, and the wallet must still be
  // there after a reload.
  await second.route(/DeleteAccount/, (route) => route.abort());
  await deleteAccount(second);
  await second.getByText("No confirmation came").waitFor();
  await second.reload();
  await wallet.waitFor();

  await second.unroute(/DeleteAccount/);
  await deleteAccount(second);
  await second.getByRole("button", { name: "Sign Up With Email" }).waitFor();

  await first.reload();
  await first.getByText("Your account has been deleted").waitFor();
  // Runs in the page, so it can use nothing from the test around it.
  const saves = () => Object.keys(localStorage).filter((key) => key.startsWith("__player_"));
  expect(await first.evaluate(saves)).toEqual([]);
});
