/*
 * Simulates a week of play, hands that player to the page and looks there for the same number of
 * gems.
 */
import { expect, test } from "vitest";
import { live } from "../scripts/economy/life";
import { gameState } from "../src/simulation/gameState";
import { openGame, phone } from "./browser";
import { playOnAs } from "./savedPlayer";

test("a player of one week goes on from what he has", async () => {
  let gems = 0;
  // Each round overwrites gems, so the last one counts.
  for await (const { holdings } of live(1, "first week", { end: new Date() })) gems = holdings.gems;
  const { page, errors } = await openGame(phone);
  await playOnAs(page, gameState.player.toJson());
  await page.getByText(String(gems), { exact: true }).first().waitFor();
  expect(errors).toEqual([]);
});
