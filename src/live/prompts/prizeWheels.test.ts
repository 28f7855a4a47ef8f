/*
 * Checks which prize wheel opens under which experiments, and when the two wheels with cooldowns
 * may come again. `startWheels` sets up a player installed twelve hours ago, with chosen
 * experiment variants and video quality. The tests read the requests from the dialog stores and
 * answer them in the player's place where the flow has to go on.
 */
import { expect, test } from "vitest";
import { HOUR_MS } from "../../core/timeUnits";
import { KnownETs } from "../../schema/knownTemplates";
import { timestampFromMs } from "../../schema/timestamp";
import { gameState } from "../../simulation/gameState";
import { NOW, startTestGame } from "../../simulation/handlers/testGame";
import { iapPrizeWheelStore, infinitePrizeWheelStore, prizeWheelStore } from "../dialogRequests";
import * as prizeWheels from "./prizeWheels";

/**
 * Experiments that aren't named count as variant 0. `paysWell` decides only about the well-paid
 * video; an ordinary one is always ready.
 */
function startWheels(variants: Record<string, number>, paysWell = false) {
  return startTestGame(
    { player: { installDate: timestampFromMs(NOW - 12 * HOUR_MS) } },
    {
      experiments: { getVariant: (key: string) => variants[key] ?? 0 },
      adMediation: { isHighCpmRewardedReady: () => paysWell, isDefaultRewardedReady: () => true },
    },
  );
}

// The second row shows that the deluxe experiment has no effect without a good video, the fourth
// that a good video isn't enough without the experiment. In the last row the infinite wheel wins
// over the deluxe one; it has no variant, hence undefined.
test.each([
  ["DefaultPrizeWheel", "standard", {}, false],
  ["PrizeWheelVariantNormal", "standard", { improve_prize_wheel: 1, deluxe_cpm: 1 }, false],
  ["FeaturePrizeWheel", "deluxe", { deluxe_cpm: 1 }, true],
  ["PrizeWheelVariantHighCpm", "standard", { improve_prize_wheel: 1 }, true],
  ["FeaturePrizeWheel", undefined, { roulette_v2: 1, deluxe_cpm: 1 }, true],
] as const)("the wheel is %s, %s, with %o and a good video: %s", (name, variant, variants, paysWell) => {
  startWheels(variants, paysWell);
  prizeWheels.display(true);
  const common = { etid: KnownETs[name], shouldShowAbandonWarning: paysWell, isShopWheel: true };
  expect((variant ? prizeWheelStore : infinitePrizeWheelStore).get()).toMatchObject(
    variant ? { ...common, variant, source: "prize_wheel" } : common,
  );
});

test("whoever declines the video may buy a spin, but not twice within two hours", async () => {
  const { player, pass } = startWheels({ iap_prize_wheel: 1 });
  async function decline() {
    const answer = prizeWheels.beginDisplay();
    prizeWheelStore.get()!.resolve(false);
    // Gives `beginDisplay` a turn to go on after the refusal, which is when the paid wheel is
    // requested or held back. Read straight after `resolve`, the store would still be empty.
    await Promise.resolve();
    const offered = iapPrizeWheelStore.get();
    iapPrizeWheelStore.clear();
    offered?.resolve(true);
    return [await answer, offered?.etid];
  }
  expect(await decline()).toEqual([true, KnownETs.PrizeWheelIapNonPayer]);
  // One millisecond short of the cooldown. The refused attempt doesn't start it anew, so one more
  // millisecond makes exactly two hours, and that is enough.
  pass(2 * HOUR_MS - 1);
  expect(await decline()).toEqual([false, undefined]);
  pass(1);
  // A single cent of lifetime spending turns the player into a payer, who is offered the other
  // wheel.
  player.proto.lifetimeSpendSubscriptionCents = 1;
  expect(await decline()).toEqual([true, KnownETs.PrizeWheelIapPayer]);
});

test("the wheel after a match is for players of some hours, and comes every four", () => {
  const { pass } = startWheels({ game_finished_roulette: 1 });
  // The player is exactly twelve hours old here, which is just enough.
  expect(prizeWheels.shouldShowGameFinishedWheel()).toBe(true);
  prizeWheels.displayGameFinishedWheel();
  pass(4 * HOUR_MS - 1);
  expect(prizeWheels.shouldShowGameFinishedWheel()).toBe(false);
  pass(1);
  expect(prizeWheels.shouldShowGameFinishedWheel()).toBe(true);
  // Four hours have passed since `NOW`, so this player is four hours old. The cooldown is over,
  // and only the age of the install blocks the wheel.
  gameState.player.proto.installDate = timestampFromMs(NOW);
  expect(prizeWheels.shouldShowGameFinishedWheel()).toBe(false);
});
