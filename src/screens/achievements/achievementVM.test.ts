/*
 * Checks three things: how an achievement's view model follows the player's score and tier, how a
 * list of them is ordered, and how amounts are shortened. The first test drives a started
 * simulation turn by turn and builds the view model again after each change, while the other two
 * hand plain values to pure functions.
 */
import { beforeAll, expect, test } from "vitest";
import { Loc } from "../../core/texts/loc";
import { GrantType } from "../../schema/generated/game_pb";
import {
  CHEST,
  coins,
  startAchievements,
  submitTurn,
  tiers,
} from "../../simulation/progression/testAchievements";
import { type AchievementVM, buildAchievementVM, formatAmount, sortAchievementVMs } from "./achievementVM";

beforeAll(() => Loc.load());

test("an achievement shows the tier that the player is at, and the last one when they are through", async () => {
  const chest = { grantType: GrantType.LootTableGrant, grantSubjectId: CHEST, grantAmount: 1 };
  const last = { goals: [{ score: 4, rewards: [coins(9), chest] }] };
  const { manager, player } = await startAchievements({ 10: { tiers: [...tiers(2), last] }, 11: {} });
  const look = (etid = 10) => buildAchievementVM(manager.getAchievementInfo(etid)!);
  expect(look()).toMatchObject({
    score: 0,
    goalScore: 2,
    progress: 0,
    isClaimable: false,
    rewards: [{ amount: 2 }],
  });
  await submitTurn();
  expect(look()).toMatchObject({ score: 1, progress: 0.5, chestType: undefined });
  await submitTurn();
  expect(look()).toMatchObject({ progress: 1, isClaimable: true });
  // Writing the index straight into the state skips the claim. The rewards of `last`, 9 coins and
  // a chest, must then still be shown, with nothing left to claim.
  player.proto.achievementStates[10]!.tierIndex = 2;
  expect(look()).toMatchObject({
    isComplete: true,
    isClaimable: false,
    chestType: "wood",
    rewards: [{ amount: 9 }],
  });
  expect(look(11)).toMatchObject({
    progress: 0,
    rewards: [],
    chestType: undefined,
    name: "Daily Goal Title",
  });
});

test("what can be claimed comes first, then what is nearly reached", () => {
  const vm = (etid: number, fields: Partial<AchievementVM>) =>
    ({
      etid,
      isClaimable: false,
      isComplete: false,
      progress: 0.9,
      displayOrder: 0,
      ...fields,
    }) as AchievementVM;
  const list = [
    vm(1, { isComplete: true, progress: 1 }),
    vm(2, {}),
    vm(3, { displayOrder: -1 }),
    vm(4, { progress: 0.95 }),
    vm(5, { isClaimable: true, progress: 0.2 }),
    vm(6, {}),
  ];
  // 5 leads despite its 0.2, and 1 comes last although its progress is full. 4 beats the others by
  // 0.95, 3 by its order of -1, and 2 and 6 tie, so they keep their places in the list.
  expect(sortAchievementVMs(list).map(({ etid }) => etid)).toEqual([5, 4, 3, 2, 6, 1]);
});

test.each([
  [999, "999"],
  [1000, "1k"],
  [1250, "1.3k"],
  [12_340, "12.3k"],
  [25_000, "25k"],
])("%i is written as %s", (amount, text) => {
  // 1250 becomes 12.5 hundreds, is rounded to 13 and reads "1.3k"; whole thousands get no decimal.
  expect(formatAmount(amount)).toBe(text);
});
