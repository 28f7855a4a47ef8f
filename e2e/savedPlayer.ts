import { base64Encode } from "@bufbuild/protobuf/wire";
import type { Page } from "playwright-core";
import { live } from "../scripts/economy/life";
import { gameState } from "../src/simulation/gameState";
import type { Player } from "../src/simulation/player";
import { encrypt } from "../src/simulation/saves/saveFormat";

/** One who has played for a week, until now. */
export async function playForAWeek(): Promise<Player> {
  for await (const _ of live(1, "first week", { end: new Date() }));
  return gameState.player;
}

/** A device keeps its player under this name. */
export const deviceCopy = String.raw`^__player_(\d+)_PlayerState-\d+$`;

/** What a device would keep under this name of its own if its player were this one. */
export function copyFor(name: string, save: string): string {
  const [, id] = new RegExp(deviceCopy).exec(name)!;
  return base64Encode(encrypt(JSON.stringify({ ...JSON.parse(save), id })));
}

/**
 * Opens the game anew with the state of another player, such as those that `npm run economy` writes. The page must have
 * started once before.
 */
export async function playOnAs(page: Page, save: string): Promise<void> {
  const found = await page.waitForFunction(
    (pattern) => Object.keys(localStorage).find((key) => new RegExp(pattern).test(key)),
    deviceCopy,
  );
  const name = (await found.jsonValue())!;
  // The page saves its player as it closes, so the other one comes in when it opens again.
  await page.addInitScript(
    ([name, copy]) => {
      if (sessionStorage.getItem(name)) return;
      sessionStorage.setItem(name, "taken over");
      localStorage.setItem(name, copy);
    },
    [name, copyFor(name, save)] as const,
  );
  await page.reload();
}
