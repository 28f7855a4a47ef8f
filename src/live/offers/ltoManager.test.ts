/*
 * Tests how offers start, end and return, along with the calendar window and the price before a
 * discount. Two clocks are at work: vitest fakes the interval that drives the manager's updates,
 * while the test game's pass moves the time by which offers expire. The offer helper builds a game
 * with a fresh manager, and the after function it returns moves both clocks and gives the ids that
 * then run. The manager sits in a shared variable, so its timer has to be stopped after a test.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { afterEach, expect, test, vi } from "vitest";
import { services } from "../../core/services";
import {
  DateSchema,
  type LimitedTimeOfferComponentSchema,
  RequirementType,
} from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { startTestGame } from "../../simulation/handlers/testGame";
import { isWithinCalendarWindow } from "./calendarWindow";
import { LTOManager } from "./ltoManager";
import { computeOriginalFromDiscount } from "./originalPrice";

type Offer = MessageInitShape<typeof LimitedTimeOfferComponentSchema>;

const auto: Offer = { autoStart: true, durationSeconds: 60 };
const day = 86_400;
const flag = (checkSubject: string) => ({
  unlock: [{ requirementType: RequirementType.FlagRequirement, checkSubject, checkAmount: 1 }],
});

let lto: LTOManager;

/** A game with these offers, numbered from 1. `after` lets time go by and returns the offers that then run. */
async function offer(...offers: Offer[]) {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const ids = offers.map((_, index) => index + 1);
  lto = new LTOManager();
  const { player, pass } = startTestGame({
    templates: {
      [KnownETs.FeatureLto]: {},
      ...Object.fromEntries(offers.map((component, index) => [index + 1, { lto: component }])),
    },
    tags: { LTO: ids },
  });
  await lto.init();
  const after = async (seconds: number) => {
    pass(seconds * 1000);
    // Four updates, because one change can take several: one update ends an offer, the answer
    // arrives between the ticks, and a later update starts the next. The async form lets promises
    // settle in between.
    for (let update = 0; update < 4; update++) await vi.advanceTimersByTimeAsync(500);
    return lto.getActiveLtos().map(({ etid }) => etid);
  };
  return { player, after };
}

afterEach(() => {
  lto.destroy();
  vi.useRealTimers();
});

test("offers of one group take turns, in the order of their priority", async () => {
  const { after } = await offer(
    { ...auto, groupId: "a", displayPriority: 3 },
    { ...auto, groupId: "a", displayPriority: 1, autoStartOnce: true },
    { ...auto, displayPriority: 2 },
  );
  // By priority the order is 2, 3, 1. Offer 2 starts first and keeps 1 out, as both are in group
  // a; 3 has no group and waits for nobody.
  expect(await after(0)).toEqual([2, 3]);
  await lto.markLtoPurchaseComplete(2);
  expect(await after(0)).toEqual([3, 1]);
  // After 60 seconds 3 and 1 run out and start again, since nobody bought them. Offer 2 was bought
  // and stays away, so 1 finds its group free.
  expect(await after(60)).toEqual([3, 1]);
});

test("whoever doesn't buy gets the follow-up, and so does whoever buys", async () => {
  const { after } = await offer(
    { ...auto, startLtoOnExpire: 2, requirements: flag("newcomer") },
    { durationSeconds: 60, startLtoOnPurchase: 3 },
    { durationSeconds: 60 },
  );
  gameState.player.setFlag("newcomer");
  expect(await after(0)).toEqual([1]);
  // Without the flag the requirements fail, which ends offer 1 the same way as its time running
  // out. Its follow-up starts although no time has passed.
  gameState.player.setFlag("newcomer", 0);
  expect(await after(0)).toEqual([2]);
  await lto.markLtoPurchaseComplete(2);
  expect(await after(0)).toEqual([3]);
  expect(await after(60)).toEqual([]);
});

test("an offer that was bought returns only when it may, and after its pause", async () => {
  const recurring = { ...auto, canRecur: true, recurFrequencySeconds: day };
  const { after } = await offer(auto, recurring, { ...recurring, canRecurSuccess: true });
  for (const etid of await after(0)) await lto.markLtoPurchaseComplete(etid);
  expect(await after(day - 1)).toEqual([]);
  // Exactly one day after the purchase only 3 is back: 1 has no canRecur, and 2 lacks
  // canRecurSuccess.
  expect(await after(1)).toEqual([3]);
});

test("an offer that can't start is tried once", async () => {
  const { after } = await offer({ autoStart: true });
  // The one attempt was already made during init, before the spy is in place, so the spy would see
  // only repeats.
  const sent = vi.spyOn(services.simulation, "enqueue");
  expect(await after(0)).toEqual([]);
  expect(await after(60)).toEqual([]);
  expect(sent).not.toHaveBeenCalled();
});

test.each([
  ["12-20", "1-5", "2025-12-31", true],
  ["12-20", "1-5", "2026-01-02", true],
  ["12-20", "1-5", "2026-01-06", false],
  ["3-1", "3-4", "2026-03-04", true],
  ["3-1", "3-4", "2026-03-05", false],
  ["0-0", "3-4", "2026-01-01", true],
  ["3-1", "0-0", "2026-01-01", false],
  ["2024-12-20", "2024-1-5", "2025-01-02", true],
  ["2024-12-20", "2024-1-5", "2026-06-01", false],
])("an offer from %s to %s on %s", (start, end, date, isOpen) => {
  const dateOf = (text: string) => {
    // Reversed, so that a missing year comes out undefined and day and month still fall into
    // place: "12-20" gives day 20 and month 12.
    const [day, month, year] = text.split("-").map(Number).reverse();
    return create(DateSchema, { year, month, day });
  };
  const window = { startCalendarDate: dateOf(start), endCalendarDate: dateOf(end) };
  // Without a zone the text means local midnight, as do the window's own dates. A window up to 3-4
  // is therefore still open at that day's first moment and closed on 3-5.
  expect(isWithinCalendarWindow(window, new Date(`${date}T00:00`))).toBe(isOpen);
});

test.each([
  ["4,99 €", 0.8, "25 €"],
  ["USD 4.99", 0.5, "USD 10"],
  ["USD 1,299.00", 0.35, "USD 1999"],
  ["1\u00a0290,00 Ft", 0.5, "2580 Ft"],
  ["₩7,000", 0.3, "₩10000"],
  ["7 €", 0.3, "10 €"],
  ["Free", 0.5, ""],
  ["4,99 €", 1, ""],
])("%s at a discount of %d was %s", (price, discount, original) => {
  // Single precision turns 0.3 into about 0.30000001. Unrounded, that would make 7000 / 0.7
  // slightly more than 10000, and rounding up would give 10001.
  expect(computeOriginalFromDiscount(price, Math.fround(discount))).toBe(original);
});
