/*
 * Plays whole spins on a test game and compares the slot under the pointer with the prize that
 * spin returns. The random roll is fixed where the outcome matters, and the clock moves with the
 * frames, so no test waits for a real turn.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { id, type TemplateName } from "../../../content/ids";
import { wheels } from "../../../content/wheels";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestGame } from "../../simulation/handlers/testGame";
import { SpinningWheel } from "./spinningWheel";

/**
 * Any property read from it is a function that does nothing, which serves every sound and haptic
 * call.
 */
const feedback = new Proxy({}, { get: () => () => {} });

/** A game with these wheels in it. Each turn of a wheel takes two frames. */
function startWith(templates: NonNullable<Parameters<typeof startTestGame>[0]>["templates"]) {
  const game = startTestGame({ templates }, { sounds: feedback, haptics: feedback });
  // Of the 3500 ms that a turn lasts, the first frame passes 2000 and the second reaches the end.
  let now = 0;
  runtime.monotonic = () => now;
  vi.stubGlobal("requestAnimationFrame", (draw: () => void) => {
    now += 2000;
    queueMicrotask(draw);
  });
  return game;
}

/**
 * startWith assigns the clock directly, which restoreAllMocks doesn't undo, so the real one is
 * kept here and put back after each test.
 */
const { monotonic } = runtime;
beforeEach(() => vi.restoreAllMocks());
afterEach(() => {
  runtime.monotonic = monotonic;
  vi.unstubAllGlobals();
});

const names = Object.keys(wheels) as TemplateName[];

test.each(names)("%s stops on each of its slots, where the prize is that was drawn", async (name) => {
  const { player } = startWith({ [id(name)]: wheels[name]! });
  // A wheel not yet spun can land on its firstSpinReward item, as the last test shows; one counted
  // spin puts that behind.
  player.incrementCounter(`${services.content.resolveEntityName(id(name))}_spins`);
  const wheel = new SpinningWheel(id(name), true);
  const slots = wheel.slots.peek();
  expect(slots).toHaveLength(8);
  expect(slots[0]?.grant?.grantSubjectId).toBe(KnownETs.PremiumCurrency);
  const draw = vi.spyOn(services.random, "rollExclusive");
  const seen = new Set<number>();
  // Sixty-fourths, as the content gives the chances.
  for (let part = 0; part < 64; part++) {
    // Takes the middle of each sixty-fourth, from 0.5/64 to 63.5/64 of the range, so no roll falls
    // on the border between two chances.
    draw.mockReturnValue(((part + 0.5) / 64) * (2 ** 31 - 1));
    const won = await wheel.spin();
    const angle = wheel.angle.peek();
    expect(angle).toBeGreaterThanOrEqual(4 * 360);
    // Eight slots take 45 degrees each: 1530 leaves 90 after the full turns, which is slot 2.
    const slot = (angle % 360) / 45;
    expect(wheel.slots.peek()[slot]).toBe(won);
    expect(won?.grant).toEqual(slots[slot]?.grant);
    seen.add(slot);
  }
  expect(seen.size).toBe(8);
});

test("the jackpot moves to the top, and is won as rarely as before", async () => {
  const slot = (grantAmount: number, chance: number) => ({
    chance,
    grant: { grantType: GrantType.ResourceGrant, grantSubjectId: KnownETs.PremiumCurrency, grantAmount },
  });
  const items = [slot(5, 0.75), slot(100, 0.25)];
  startWith({ 1: { prizeWheel: { picks: 2, pickAllInOrder: true, tables: [{ items }] } } });
  const wheel = new SpinningWheel(1, true);
  expect(wheel.slots.peek().map(({ grant }) => grant?.grantAmount)).toEqual([100, 5]);
  // About half of the range, within the 0.75 of the 5 gems. Had the jackpot taken over the chance
  // of the first place, it would win here.
  vi.spyOn(services.random, "rollExclusive").mockReturnValue(2 ** 30);
  expect((await wheel.spin())?.grant?.grantAmount).toBe(5);
  expect(wheel.angle.peek() % 360).toBe(180);
});

test("a wheel whose spin is refused stays where it is and can be spun again", async () => {
  startWith({ [id("e_prize_wheel_default")]: wheels.e_prize_wheel_default! });
  const wheel = new SpinningWheel(id("e_prize_wheel_default"));
  const enqueue = vi.spyOn(services.simulation, "enqueue");
  enqueue.mockResolvedValueOnce({ successful: false, modelEvents: [] } as never);
  expect(await wheel.spin()).toBeUndefined();
  expect([wheel.angle.peek(), wheel.isSpinning.peek()]).toEqual([0, false]);
  // The first call sets isSpinning before it awaits anything, so the second finds the wheel busy.
  const [first, second] = await Promise.all([wheel.spin(), wheel.spin()]);
  expect(first?.firstSpinReward).toBe(true);
  expect(second).toBeUndefined();
});
