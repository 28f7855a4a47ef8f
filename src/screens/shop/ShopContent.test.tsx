// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { DAY_MS } from "../../core/timeUnits";
import { chestOverlayQueue } from "../../live/dialogRequests";
import { genericRewardsStore } from "../../monetization/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { timestampFromMs } from "../../schema/timestamp";
import { changeAsOne } from "../../simulation/playerChanges";
import { after } from "../../ui/testActions";
import { ShopContent } from "./ShopContent";
import { openTestShop } from "./testShop";

beforeAll(async () => {
  await Loc.load();
  // The test's browser has none.
  Object.defineProperty(document, "fonts", { value: new EventTarget() });
});
beforeEach(() => {
  // Only these two are faked, so that a test can skip a long wait while promises and dates go on
  // as usual.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  // The store outlives a test, so rewards left open by one would look like those of the next.
  genericRewardsStore.clear();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * The last button of that name is pressed, and it is looked up only at the moment of the press,
 * when the page is drawn.
 */
const press = (name: string) => after(() => fireEvent.click(screen.getAllByRole("button", { name }).at(-1)!));
const isWaiting = () => screen.queryByText(/Processing/) !== null;
/**
 * Gives undefined when no rewards are on show, which is how the tests tell that nothing was
 * delivered.
 */
const shown = () => genericRewardsStore.get()?.grants.map(({ grantAmount }) => grantAmount);

test("what was bought for gems is shown, and what is too dear only asked about", async () => {
  const { player, counted } = openTestShop(60);
  render(<ShopContent />);
  await press("Gems 50");
  expect(shown()).toEqual([400]);
  // 60 gems less the price of 50 leave 10, and the 400 that were shown are really in the wallet.
  expect(player.proto.wallet).toEqual({ [KnownETs.PremiumCurrency]: 10, [KnownETs.TileUpgrade]: 400 });

  // Answers the open rewards as the player would, so that the first purchase comes to its end,
  // then empties the store so that the next check starts from nothing.
  genericRewardsStore.get()!.resolve();
  genericRewardsStore.clear();
  // 30 is more than the 10 gems left, so the question must open and no purchase may begin.
  await press("Gems 30");
  screen.getByRole("dialog", { name: "Out of Gems!" });
  expect(shown()).toBeUndefined();
  const actions = counted.map(([action]) => action);
  // Both taps are reported, also the one that couldn't be paid for; only the affordable one begins
  // a purchase.
  expect(actions.filter((action) => action === "shop_item_tapped")).toHaveLength(2);
  expect(actions.filter((action) => action === "shop_begin_currency_purchase")).toHaveLength(1);
});

test.each<[string, () => Promise<unknown>]>([
  ["refused", async () => ({ successful: false, errorMessage: "Not enough gems" })],
  ["broken down", () => Promise.reject(new Error("stopped"))],
  ["never answered", () => new Promise(() => {})],
])("a purchase that is %s shows no rewards, and lets the player go on", async (_, answer) => {
  // 60 gems cover the price, so that it is the answer of the simulation that stops the purchase
  // and not a lack of gems.
  openTestShop(60);
  vi.spyOn(services.simulation, "enqueue").mockImplementation(answer as never);
  render(<ShopContent />);
  await press("Gems 50");
  // For the row that is never answered, ten seconds are the time within which the page must give
  // up waiting. They pass on the fake clock.
  await act(async () => void (await vi.advanceTimersByTimeAsync(10_000)));
  expect([shown(), isWaiting()]).toEqual([undefined, false]);
});

test("the page waits while the store is open; who buys gets what the card shows, who doesn't gets nothing", async () => {
  const { purchaseConsumable } = openTestShop(0);
  render(<ShopContent />);
  let close!: (result: { successful: boolean; errorReason: string }) => void;
  // A promise runs its function at once, so close is already set when the button is pressed, and
  // the test decides when the store closes.
  purchaseConsumable.mockReturnValueOnce(new Promise((resolve) => (close = resolve)));
  await press("$1.99");
  expect(isWaiting()).toBe(true);
  await after(() => close({ successful: false, errorReason: "cancelled" }));
  expect([shown(), isWaiting()]).toEqual([undefined, false]);
  // A store that throws must end like one that was cancelled: no rewards, and no overlay left
  // behind.
  purchaseConsumable.mockRejectedValueOnce(new Error("no store"));
  await press("$1.99");
  expect([shown(), isWaiting()]).toEqual([undefined, false]);
  // Both single answers are used up by now, so this press gets the usual answer of the test shop,
  // and the purchase goes through.
  await press("$1.99");
  expect(purchaseConsumable).toHaveBeenLastCalledWith("e_iap_gems_01", "shop");
  expect(shown()).toEqual([100]);
});

test.each([
  ["gems", "Watch FREE", "shop_gem_rv", "4:00:00", () => genericRewardsStore.get()],
  ["a chest", "Watch Open", "shop_chest", "12:00:00", () => chestOverlayQueue.take()],
])("%s for a video: only for one that was seen to its end, and then not again for hours", async (...row) => {
  // The first entry only names the row in the title of the test.
  const [, button, placement, pause, shownReward] = row;
  openTestShop(0);
  provide("collectionLevel", { processTilePartGrant() {} } as never);
  // By default the video finishes well but earns nothing, so a shop that looked at
  // finishedSuccessfully alone would wrongly pay out here.
  const showRewardedAsync = vi.fn(async () => ({ shouldReward: false, finishedSuccessfully: true }));
  const adMediation = {
    axon: { trackAxonGameShopEnter() {} },
    isHighCpmRewardedReady: () => true,
    showRewardedAsync,
  };
  provide("adMediation", adMediation as never);
  render(<ShopContent />);
  await press(button);
  expect(shownReward()).toBeNull();

  // Holds for one video only. The same button still works because the unrewarded video started no
  // pause.
  showRewardedAsync.mockResolvedValueOnce({ shouldReward: true, finishedSuccessfully: true });
  await press(button);
  expect(showRewardedAsync).toHaveBeenLastCalledWith(placement);
  expect(shownReward()?.grants).not.toEqual([]);
  // The clock stands where the button was, showing the full pause.
  screen.getByText(pause);
});

test("who has bought a game without ads for ever isn't offered it again", async () => {
  const { player, purchaseConsumable } = openTestShop(0);
  render(<ShopContent />);
  // Stands in for a purchase that changes the player before it answers. The change goes through
  // changeAsOne so that the shop hears of it and builds its items anew.
  purchaseConsumable.mockImplementationOnce(async () => {
    changeAsOne(() => {
      player.proto.adFreeDate = timestampFromMs(services.time.nowMs + 100 * 365 * DAY_MS);
    });
    return { successful: true, errorReason: "" };
  });
  // ShopCard writes the template name to this attribute, which finds the card whatever its text
  // is.
  const card = "[data-iap-template=e_iap_remove_ads_03]";
  await after(() => fireEvent.click(document.querySelector(`${card} button`)!));
  // The reward is shown although the card it came from has gone.
  expect([shown()?.length, document.querySelector(card)]).toEqual([1, null]);
});
