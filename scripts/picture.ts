// npm run picture: takes the README's picture anew: a match and the lobby, as they look today.
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "playwright-core";
import { build, preview } from "vite";
import { playForAWeek, playOnAs } from "../e2e/savedPlayer";
import { DAY_MS } from "../src/core/timeUnits";
import { timestampFromMs } from "../src/schema/timestamp";
import { findBrowser } from "./browser";

const FILE = "docs/vennmoor.jpg";
const TURNS = 8;

/**
 * The build and the players' data go into a folder of their own, which is removed at the end.
 */
const folder = mkdtempSync(join(tmpdir(), "vennmoor-"));
process.env.VENNMOOR_DATA = join(folder, "players");
const outDir = join(folder, "game");
await build({ build: { outDir }, logLevel: "error" });
/**
 * Port 0 lets the system choose a free one, so the address is asked of the server afterwards.
 */
const server = await preview({ build: { outDir }, preview: { port: 0 }, logLevel: "error" });
const browser = await chromium.launch({
  executablePath: findBrowser(),
  args: ["--enable-unsafe-swiftshader", "--mute-audio"],
});
try {
  const device = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2 };
  const page = await (await browser.newContext(device)).newPage();
  page.setDefaultTimeout(120_000);
  await page.goto(server.resolvedUrls!.local[0]!);
  const player = await playForAWeek();
  // A day ahead, so that the date is still to come for as long as this runs.
  player.proto.adFreeDate = timestampFromMs(Date.now() + DAY_MS);
  await playOnAs(page, player.toJson());
  const match = await playSomeTurns(page);
  await page.reload();
  await button(page, "Play").waitFor();
  await page.waitForTimeout(2000);
  const lobby = await page.screenshot();
  // The same page now serves as the canvas for both pictures. Each is 330 wide with borders of 8,
  // so they take 346 + 40 + 346 = 732 of the 830. At the device's scale of 2 the file becomes 1660
  // by 1560 pixels.
  await page.setViewportSize({ width: 830, height: 780 });
  await page.setContent(frame([match, lobby]));
  await page.screenshot({ path: FILE, type: "jpeg", quality: 70 });
  console.log(FILE);
} finally {
  // The server goes before the folder, since it serves the game from there.
  await browser.close();
  await server.close();
  rmSync(folder, { recursive: true });
}
// Ends the process even if something still keeps it open. After an error this isn't reached, and
// the error itself ends it.
process.exit();

function button(page: Page, name: string | RegExp) {
  return page.getByRole("button", { name, exact: true }).first();
}

/** As screen readers do it, until the player is offered something else. Shows the last dice. */
async function playSomeTurns(page: Page): Promise<Buffer> {
  await button(page, /^new game$/i).click();
  for (const name of ["Deploy Your Fleet", "Auto-Place", "Save & Play"]) await button(page, name).click();
  // A locator looks anew whenever it is used, so this can be made before there is any dialog.
  const offer = page.getByRole("dialog").first();
  for (let turn = 1; ; turn++) {
    await button(page, "ROLL").click();
    await page.getByText("Select dice to target").waitFor();
    await page.waitForTimeout(1500);
    // Taken in every turn before the shot, so that when a dialog ends the loop early, there is a
    // picture without it. In turn 8 it is returned at once, with the dice rolled but not yet used.
    const picture = await page.screenshot();
    if (turn === TURNS) return picture;
    for (const die of [0, 1])
      await page
        .getByRole("button", { name: /^Die: / })
        .nth(die)
        .press("Enter");
    // The name must match from start to end, so a cell whose name says more than its row and
    // column is passed over.
    await page
      .getByRole("button", { name: /^Row \d, column \d$/ })
      .first()
      .press("Enter");
    // Waits for whichever comes first, the next roll or a dialog; waiting for the button alone
    // would run into the timeout when a dialog takes its place.
    await button(page, "ROLL").or(offer).first().waitFor();
    if (await offer.isVisible()) return picture;
  }
}

function frame(pictures: Buffer[]): string {
  return `
  <style>
    body { margin: 0; height: 100vh; display: flex; justify-content: center; align-items: center; gap: 40px;
      background: linear-gradient(#8fd8f7, #2b79bb); }
    img { width: 330px; border-radius: 32px; border: 8px solid #14324a; box-shadow: 0 16px 32px #14324a66; }
  </style>
  ${pictures.map((picture) => `<img src="data:image/png;base64,${picture.toString("base64")}">`).join("")}`;
}
