/*
 * Walks one page through the game with axe-core, from the welcome screen over a saved player's
 * lobby, dialogs and tabs to a won match. What is found gathers in one record by place and is
 * compared with an empty one only at the end, so one run can report several screens. The order
 * matters: a step leaves the page where the next one finds its button.
 */
import axe, { type AxeResults } from "axe-core";
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { DAY_MS } from "../src/core/timeUnits";
import { timestampFromMs } from "../src/schema/timestamp";
import { closeDialogs, openGame, phone } from "./browser";
import { playForAWeek, playOnAs } from "./savedPlayer";

/** What is wrong with the page as it is now, for those who hear it or play it by keyboard. */
async function findBarriers(page: Page): Promise<string[]> {
  // Sent as text, since axe has to be defined in the page before it can run there; `evaluate`
  // waits for the promise. Only the violations travel back.
  const { violations } = await page.evaluate<AxeResults>(
    `${axe.source}; axe.run({ resultTypes: ["violations"] }).then(({ violations }) => ({ violations }))`,
  );
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 200)}`));
}

test("no screen shuts anybody out", async () => {
  const player = await playForAWeek();
  player.proto.adFreeDate = timestampFromMs(Date.now() + DAY_MS);
  // What moves is half transparent on its way.
  const { page } = await openGame({ ...phone, reducedMotion: "reduce" });
  // Without `exact` a string also matches part of a name, in either case. Of several matches the
  // last in the document counts.
  const button = (name: string | RegExp) => page.getByRole("button", { name }).last();
  const barriers: Record<string, string[]> = {};
  /** What is wrong for a moment only, while a page still comes in, shuts nobody out. */
  const look = async (place: string) => {
    // Five looks, 250 ms apart: the first clean one ends the matter, and only what is still there
    // at the fifth, after 1.25 seconds or more, is written down.
    for (let looks = 0; looks < 5; looks++) {
      await page.waitForTimeout(250);
      const found = await findBarriers(page);
      if (found.length === 0) return;
      if (looks === 4) barriers[place] = found;
    }
  };
  const visit = async (name: string | RegExp) => {
    await button(name).click();
    await look(String(name));
  };
  const leave = () => closeDialogs(page);

  await button("Play").waitFor();
  await look("welcome");
  await visit("Sign Up With Email");
  await button("Back").click();
  await visit("Play");

  await playOnAs(page, player.toJson());
  await button("New Game").waitFor();
  await look("lobby");
  for (const dialog of ["Edit profile", "Stats", "Settings"]) {
    await visit(dialog);
    await leave();
  }
  await visit("Events");
  await visit("Go!");
  await button("Back").click();
  for (const tab of ["Achievements", "Leagues", "Shop", "Collection"]) await visit(tab);
  await visit("Blue");
  await leave();
  await visit("Collection Level");
  await leave();

  await button("Home").click();
  await button("New Game").click();
  await visit("Deploy Your Fleet");
  await button("Auto-Place").click();
  await button("Save & Play").click();
  await button("ROLL").waitFor();
  await look("turn");
  await page.evaluate(() => window.__devQuickFinishMatch!("win"));
  await button("Claim").waitFor();
  await look("victory");
  expect(barriers).toEqual({});
});
