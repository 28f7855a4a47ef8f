/*
 * Follows claims of achievements through the dialogs they set off. growPlayer brings a player of
 * one week to the brink of each reward and returns the save, which the page takes over. The test
 * then claims once for a new level, once for a chest that completes dice, and once more to see
 * that claiming still works afterwards.
 */
import type { Locator } from "playwright-core";
import { expect, test } from "vitest";
import { services } from "../src/core/services";
import { closeDialogs, openGame, phone } from "./browser";
import { playForAWeek, playOnAs } from "./savedPlayer";

/** A player who has reached all their goals, lacks one card of each of their next dice, and is about to get a new level. */
async function growPlayer(): Promise<string> {
  const player = await playForAWeek();
  const { proto, cosmeticsState } = player;
  const { content, levels, achievements } = services;
  // Goals for which the player has no state yet are passed over.
  for (const { etid } of achievements.getActiveRegularAchievements()) {
    const state = proto.achievementStates[etid];
    if (state) state.score = achievements.getGoalScore(etid);
  }
  const { tilePartsByTileEtid } = cosmeticsState!;
  for (const etid of Object.keys(tilePartsByTileEtid).map(Number)) {
    const needed = content.getTemplateById(etid)!.components.tileStyle!.numTileParts;
    // With 3 of 10 parts a style goes to 9; one that has 10 or more stays as it is.
    if (tilePartsByTileEtid[etid]! < needed) tilePartsByTileEtid[etid] = needed - 1;
  }
  proto.levelState[levels.defaultConfigEtid!]!.xpInLevel = levels.getNextLevelThreshold() - 1;
  return player.toJson();
}

/** Presses again until something comes of it: one claim at a time is heard. */
async function press(what: Locator, result: Locator): Promise<void> {
  // Both timeouts are swallowed, so a click that is blocked or ignored is simply tried again. Only
  // the visible result ends the loop, or else the test's own timeout.
  while (!(await result.isVisible())) {
    await what.click({ timeout: 1000 }).catch(() => {});
    await result.waitFor({ timeout: 500 }).catch(() => {});
  }
}

test("a claim leads through chest, new dice and new level, and back to the next claim", async () => {
  const save = await growPlayer();
  const { page, errors } = await openGame(phone);
  await playOnAs(page, save);
  const button = (name: string) => page.getByRole("button", { name, exact: true }).first();
  const dialog = (name: string) => page.getByRole("dialog", { name });
  // Finds a button by what directly follows it as its next sibling.
  const claimFor = (reward: string) => page.locator(`main button:has(+ ${reward})`).first();
  await page.getByRole("button", { name: /^Achievements/ }).click();
  await press(claimFor("div"), dialog("Level Up"));
  await button("Collect").click();

  // A locator is looked up anew at each use, so this one also serves for the claim after the
  // dialogs are closed.
  const chest = claimFor("img[src*=chest]");
  await press(chest, dialog("Chest Reward"));
  await press(dialog("Chest Reward"), dialog("Collection Level"));
  await closeDialogs(page);
  await press(chest, dialog("Chest Reward"));
  expect(errors).toEqual([]);
});
