/*
 * Checks how level-ups are gathered into one celebration. Experience is added in two portions,
 * first for a level without rewards and then for two with rewards, and the dialog's request is
 * answered by hand. Calls made while the dialog is open have to share its outcome.
 */
import { expect, test } from "vitest";
import { GrantType } from "../../schema/generated/game_pb";
import { createAcknowledgeLevelUpCommand } from "../../simulation/commands";
import { startTestGame } from "../../simulation/handlers/testGame";
import { LevelManager } from "../../simulation/progression/levelManager";
import { levelUpDialogStore } from "../dialogRequests";
import { checkAndShowLevelUp } from "./levelUp";

test("several levels are celebrated at once, and those that pay nothing with the next that does", async () => {
  const levels = new LevelManager();
  const coins = { grantType: GrantType.ResourceGrant, grantSubjectId: 1, grantAmount: 5 };
  // Each threshold counts from the level before. The first entry is level 1, so 10 points reach
  // level 2, which pays nothing, and 20 more reach level 4 with two rewards of 5 coins, celebrated
  // as one grant of 10.
  const thresholds = [
    {},
    { threshold: 10 },
    { threshold: 10, rewards: [coins] },
    { threshold: 10, rewards: [coins] },
  ];
  const { player, run } = startTestGame(
    {
      templates: { 1: { resource: {} }, 2: { levelConfig: { xpCurrencyId: 3, levels: thresholds } } },
      tags: { LevelConfig: [2] },
    },
    { levels },
  );
  await levels.init();
  levels.onResourceAdded(3, 10);
  expect(await checkAndShowLevelUp()).toBe(false);

  levels.onResourceAdded(3, 20);
  const shown = checkAndShowLevelUp();
  const request = levelUpDialogStore.get()!;
  // Made while the first call still waits for the dialog. They get its answer, and the store is
  // empty afterwards, so no further dialogs have queued up.
  const others = [checkAndShowLevelUp(), checkAndShowLevelUp()];
  levelUpDialogStore.clear();
  await run(createAcknowledgeLevelUpCommand(request.levelConfigEtid));
  request.resolve();
  expect(await Promise.all([shown, ...others])).toEqual([true, true, true]);
  expect(levelUpDialogStore.get()).toBeNull();
  expect(request).toMatchObject({ newLevel: 4, grants: [{ ...coins, grantAmount: 10 }] });
  expect(player.getWalletBalance(1)).toBe(10);
  expect(await checkAndShowLevelUp()).toBe(false);
});
