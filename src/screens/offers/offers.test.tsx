// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { showFreecash, showLTODialog } from "../../live/dialogRequests";
import type { LimitedTimeOffer } from "../../live/offers/ltoManager";
import { genericRewardsStore } from "../../monetization/dialogRequests";
import { after } from "../../ui/testActions";
import { openTestShop } from "../shop/testShop";
import { FreecashDialog } from "./FreecashDialog";
import { LTOPopupDialog } from "./LTOPopupDialog";

// The tests find buttons by their visible names, such as "Close" and "Start Earning", so the texts
// have to be there first.
beforeAll(() => Loc.load());
afterEach(() => {
  cleanup();
  // The store outlives a test. Rewards left in it would still be there for the next one.
  genericRewardsStore.clear();
});

const press = (name: string) => after(() => fireEvent.click(screen.getByRole("button", { name })));

/**
 * An offer from the real content that ends relative to the game's clock: 60 ends 60,000 ms from
 * now, 0 ends right now and so is already over for the dialog.
 */
function startOffer(secondsLeft: number): LimitedTimeOffer {
  // Taken off their object, both functions lose `this`, hence the `call` with `services.content`
  // below.
  const { resolveEntityId, getTemplateByName } = services.content;
  const etid = resolveEntityId.call(services.content, "e_lto_starter")!;
  const ltoComponent = getTemplateByName.call(services.content, "e_lto_starter")!.components.lto!;
  const expiresOn = new Date(services.time.nowMs + secondsLeft * 1000);
  const offer = {
    etid,
    ltoComponent,
    expiresOn,
    iapEtid: ltoComponent.iapEntityTemplateId,
    skinKey: "Summer",
  };
  return offer as LimitedTimeOffer;
}

test("an offer closed during its purchase has answered; what was bought is shown all the same", async () => {
  const { lto, purchaseConsumable } = openTestShop(0);
  const offer = startOffer(60);
  // Another offer sells the same.
  lto.getActiveLtos = () => [{ ...offer, etid: 1 }, offer] as never[];
  // Keeps the purchase pending until the test calls it, which leaves time to close and reopen the
  // dialog in between.
  let deliver!: (result: { successful: boolean; errorReason: string }) => void;
  purchaseConsumable.mockReturnValueOnce(
    new Promise((resolve) => {
      deliver = resolve;
    }),
  );
  const answers: [string, boolean][] = [];
  const open = (name: string) =>
    after(() => showLTODialog(offer).then((answer) => answers.push([name, answer])));
  render(<LTOPopupDialog />);
  await open("first");
  // The buy button goes by "---" because the product has no localized price here.
  await press("---");
  await press("Close");
  // Closing answers at once and does not wait for the purchase.
  expect(answers).toEqual([["first", false]]);

  // The same offer again, as a new request, while the first purchase is still pending.
  await open("second");
  await after(() => deliver({ successful: true, errorReason: "" }));
  expect(genericRewardsStore.get()?.grants).toHaveLength(3);
  // Another offer with id 1 sells the same product and comes first in the list, so a search by
  // product alone would mark the wrong one.
  expect(lto.markLtoPurchaseComplete).toHaveBeenCalledExactlyOnceWith(offer.etid);
  // The late delivery belongs to the first request, which has its answer. It must not answer the
  // second one, which stays open until it is closed.
  expect(answers).toEqual([["first", false]]);
  await press("Close");
  expect(answers).toEqual([
    ["first", false],
    ["second", false],
  ]);
});

test("an offer whose time is up is no longer sold", async () => {
  openTestShop(0);
  render(<LTOPopupDialog />);
  await after(() => showLTODialog(startOffer(0)));
  screen.getByText("Expired");
  expect(screen.getByRole("button", { name: "---" })).toHaveProperty("disabled", true);
});

// The two outcomes of `beginSignup`: resolving is answered with true, rejecting with false and not
// with an error.
test.each([
  ["opened", vi.fn(async () => {}), true],
  ["could not be opened", vi.fn(async () => Promise.reject(new Error("no browser"))), false],
])("a sign-up that %s is answered so", async (_, beginSignup, expected) => {
  openTestShop(0);
  provide("freecash", { beginSignup } as never);
  render(<FreecashDialog />);
  const answer = vi.fn();
  // The true here is the `fromShop` flag, which has to reach `beginSignup` unchanged.
  await after(() => showFreecash(true).then(answer));
  await press("Start Earning");
  expect(beginSignup).toHaveBeenCalledWith(true);
  expect(answer).toHaveBeenCalledExactlyOnceWith(expected);
});
