// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { showInfinitePrizeWheelDialog, showPrizeWheelDialog } from "../../live/dialogRequests";
import { InterstitialPlanner } from "../../live/prompts/interstitialPlanner";
import { getPaidSpin } from "../../live/prompts/paidSpin";
import { genericRewardsStore } from "../../monetization/dialogRequests";
import { runtime } from "../../platform/runtime";
import type { Grant } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { Player } from "../../simulation/player";
import { after } from "../../ui/testActions";
import { openTestShop } from "../shop/testShop";
import { InfinitePrizeWheelDialog } from "./InfinitePrizeWheelDialog";
import { PrizeWheelDialog } from "./PrizeWheelDialog";

const { PremiumCurrency: GEMS, DefaultPrizeWheel: etid } = KnownETs;
/**
 * Stands in for the showing of a video; each test queues what the next video reports.
 */
const watch = vi.fn();
const answer = vi.fn();

beforeAll(() => Loc.load());
beforeEach(() => {
  // The clock moves just when a frame is asked for, and by more than the 3500 ms of a turn.
  let now = 0;
  vi.spyOn(runtime, "monotonic").mockImplementation(() => now);
  // A wheel turns within one frame.
  vi.stubGlobal("requestAnimationFrame", (draw: () => void) => {
    now += 10_000;
    queueMicrotask(draw);
  });
  // Also drops results that a test queued but didn't use, so they can't reach the next one.
  watch.mockReset();
  answer.mockReset();
});
afterEach(() => {
  cleanup();
  genericRewardsStore.clear();
  vi.unstubAllGlobals();
});

/**
 * getByRole throws unless exactly one button has this full name, so each press also checks the
 * label and the price on it.
 */
const press = (name: string) => after(() => fireEvent.click(screen.getByRole("button", { name })));

function start(gems: number) {
  const game = openTestShop(gems);
  provide("adMediation", { showRewardedAsync: watch, isDefaultRewardedReady: () => false } as never);
  return game;
}

test("a wheel turns for one video until its prize is given, and shows no other", async () => {
  const { player, counted } = start(0);
  render(<PrizeWheelDialog />);
  await after(() => showPrizeWheelDialog({ etid, variant: "standard" }).then(answer));
  // A video that earns nothing must not spin the wheel: the counter stays at 0 and the same button
  // is there for another try.
  watch.mockResolvedValueOnce({ shouldReward: false, finishedSuccessfully: false });
  await press("Watch Free Spin");
  expect(player.getCounter("e_prize_wheel_default_spins")).toBe(0);

  watch.mockResolvedValueOnce({ shouldReward: true, finishedSuccessfully: true });
  const { simulation } = services;
  // Bound before the spy takes its place, so that every command but rewardGrants still reaches the
  // real simulation.
  const send = simulation.enqueue.bind(simulation);
  const refusal = vi
    .spyOn(simulation, "enqueue")
    .mockImplementation(async (command) =>
      command.PlayerCommandInternal.case === "rewardGrants"
        ? ({ successful: false } as never)
        : send(command),
    );
  await press("Watch Free Spin");
  // The spin itself went through and is counted; only the delivery of the prize was refused, so no
  // reward is shown.
  expect(player.getCounter("e_prize_wheel_default_spins")).toBe(1);
  expect(genericRewardsStore.get()).toBeNull();

  refusal.mockRestore();
  await press("Watch Free Spin");
  // Three presses but two videos: the second video still pays for the press after the refused
  // delivery.
  expect(watch).toHaveBeenCalledTimes(2);
  await vi.waitFor(() => expect(genericRewardsStore.get()).not.toBeNull(), 5000);
  const [prize] = genericRewardsStore.get()!.grants;
  expect(player.getWalletBalance(prize!.grantSubjectId)).toBe(prize!.grantAmount);
  await after(() => genericRewardsStore.get()!.resolve());
  expect(answer).toHaveBeenCalledExactlyOnceWith(true);
  // Neither the failed video nor the refused delivery closed the dialog, so the popup is counted
  // once, at the end.
  expect(counted.filter(([action]) => action === "view_roulette_popup")).toEqual([
    ["view_roulette_popup", { type: "default", accepted: true }],
  ]);
});

test("after the free spin each step costs; who leaves without claiming gets nothing", async () => {
  const { player } = start(20);
  render(<InfinitePrizeWheelDialog />);
  await after(() => showInfinitePrizeWheelDialog({ etid }).then(answer));
  await press("Free Spin");
  expect(player.getWalletBalance(GEMS)).toBe(20);
  await press("Spin Again (20 Gems)");
  expect(player.getWalletBalance(GEMS)).toBe(0);
  // The wallet is empty now, so neither this press nor the claim may do anything: the count stays
  // at 2 and no prize arrives.
  await press("Spin Again (20 Gems)");
  await press("Claim (20 Gems)");
  expect(player.getCounter("e_prize_wheel_default_spins")).toBe(2);
  await press("Close");
  expect(answer).toHaveBeenCalledExactlyOnceWith(true);
  expect(player.proto.wallet).toEqual({ [GEMS]: 0 });
});

test("a paid spin waits for a player whose page died, and is not drawn anew", async () => {
  // Lives outside the reopened games and gathers the winning grant of each spin from the command's
  // event, whatever the wheel shows.
  const drawn: (Grant | undefined)[] = [];
  function open(gems: number) {
    start(gems);
    const { simulation } = services;
    const send = simulation.enqueue.bind(simulation);
    vi.spyOn(simulation, "enqueue").mockImplementation(async (command) => {
      const result = await send(command);
      const event = result.modelEvents[0]?.ModelEventType;
      if (event?.case === "prizeWheelRewardGranted")
        drawn.push(event.value.prizes[event.value.prizeIndex]?.grant);
      return result;
    });
    render(<InfinitePrizeWheelDialog />);
  }
  // Leaves the page in the middle of a turn. The command has run by then, for the wheel turns only
  // after it, so the save returned holds the spin that the player never saw end.
  async function dieAfter(button: string) {
    // This is the stub from beforeEach, not the real function; it must be back before cleanup.
    const draw = requestAnimationFrame;
    vi.stubGlobal("requestAnimationFrame", () => {}); // the wheel turns for ever
    await press(button);
    vi.stubGlobal("requestAnimationFrame", draw); // Preact ends its effects in a frame
    cleanup();
    return gameState.player.toJson();
  }
  // Starts a new game and then puts the saved player in it, so the 0 gems of the start don't
  // count. The wheel must come back by itself, as the lobby prompt of a new planner.
  async function comeBack(save: string) {
    open(0);
    gameState.player = Player.fromJson(save);
    provide("ftue", { isScriptActive: false } as never);
    const planner = new InterstitialPlanner();
    await after(() => void planner.display(planner.getLobbyPrompt()!));
  }

  // Enough for two payments of 20: one for the spin, one for the claim.
  open(40);
  await after(() => void showInfinitePrizeWheelDialog({ etid }));
  await press("Free Spin");
  let save = await dieAfter("Spin Again (20 Gems)");
  for (let deaths = 0; deaths < 5; deaths++) {
    await comeBack(save);
    // The button says "Free Spin" again because the spin that it repeats is already paid for.
    save = await dieAfter("Free Spin");
  }
  await comeBack(save);
  await press("Free Spin");
  // The first draw is the free spin and the second the paid one. Five deaths and the last return
  // make the six repeats, each with the same grant.
  const [, paid, ...seenAgain] = drawn;
  expect(seenAgain).toEqual(Array(6).fill(paid));

  const { player } = gameState;
  // 40 less one payment of 20: the repeats took nothing more.
  expect(player.getWalletBalance(GEMS)).toBe(20);
  await press("Claim (20 Gems)");
  expect(player.getWalletBalance(paid!.grantSubjectId)).toBe(paid!.grantAmount);
  // The claim settles the paid spin, so the next visit has nothing to bring back.
  expect(getPaidSpin()).toBeUndefined();
});
