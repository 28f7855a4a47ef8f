// @vitest-environment happy-dom
import { signal } from "@preact/signals";
import { cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, expect, it, vi } from "vitest";
import { Loc } from "../../core/texts/loc";
import { shopStore } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestSession } from "../page/testSession";
import { KeepStreakDialog } from "./KeepStreakDialog";

// The cases find their buttons by the visible words, so the texts have to be there before the
// first render.
await Loc.load();
afterEach(cleanup);

/**
 * Serves as both the cost and the limit for videos, so the gem button and the video button are on
 * offer together.
 */
const PRICE = 25;
const keepStreakTuning = { maxCoinsForRv: PRICE, costs: [{ minStreak: 1, coinCost: PRICE }] };

/**
 * What the player brings: gems at the start, buys as the gems gained during a visit to the shop,
 * and watches for whether the video earns its reward.
 */
interface Purse {
  gems: number;
  buys?: number;
  watches?: boolean;
}

// An answer of null means that the dialog is still open and has reported nothing. In the second
// row 0 + 40 - 25 leaves 15; in the third, 20 + 4 = 24 is one short of the price, so nothing is
// spent.
it.each<[string, button: string, Purse, answer: boolean | null, gemsLeft: number]>([
  ["comes back for gems", "Gems 25", { gems: 30 }, true, 5],
  ["comes back for gems that are bought for it", "Gems 25", { gems: 0, buys: 40 }, true, 15],
  ["waits for enough gems", "Gems 25", { gems: 20, buys: 4 }, null, 24],
  ["comes back for a video", "Watch FREE", { gems: 0, watches: true }, true, 0],
  ["waits for the whole video", "Watch FREE", { gems: 0 }, null, 0],
  ["stays lost if the player likes", "Start from zero", { gems: 30 }, false, 30],
])("a lost streak %s", async (_, button, { gems, buys = 0, watches = false }, answer, gemsLeft) => {
  const { player } = startTestSession(
    {
      templates: { [KnownETs.GlobalTuning]: { globalTuning: { keepStreakTuning } } },
      player: { playerStats: { currentWinStreak: 0, prevWinStreak: 6 } },
    },
    { adMediation: { showRewardedAsync: async () => ({ shouldReward: watches }) } },
  );
  player.grantResource(KnownETs.PremiumCurrency, gems);
  const open = signal(true);
  const onDone = vi.fn();
  render(<KeepStreakDialog prevWinStreak={6} open={open} onDone={onDone} />);
  const press = async () => {
    fireEvent.click(screen.getByRole("button", { name: button }));
    // A timeout without delay lets the promises started by the click settle before anything is
    // checked.
    await new Promise((resolve) => setTimeout(resolve));
  };
  // Tells whether a shop had been asked for. It answers that request without a purchase, as the
  // gems are granted by hand below.
  const leaveShop = () => {
    const shop = shopStore.get();
    shopStore.clear();
    shop?.resolve({ didPurchase: false });
    return shop !== null;
  };
  await press();
  // The second press happens only if the first one led to the shop; the other cases are finished
  // after one.
  if (leaveShop()) {
    player.grantResource(KnownETs.PremiumCurrency, buys);
    await press();
    leaveShop();
  }

  // Compares the whole list of calls, so a second report would fail as well as a wrong one.
  expect(onDone.mock.calls).toEqual(answer === null ? [] : [[answer]]);
  expect(open.value).toBe(answer === null);
  expect(player.playerStats.currentWinStreak).toBe(answer ? 6 : 0);
  expect(player.getWalletBalance(KnownETs.PremiumCurrency)).toBe(gemsLeft);
});
