// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, expect, it, vi } from "vitest";
import { Loc } from "../../core/texts/loc";
import { shopStore } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import type { MatchEvents, PlayButtons } from "../events";
import { GamePageContext } from "../page/matchSession";
import { startTestSession } from "../page/testSession";
import { ActionRow } from "./ActionRow";

// The buttons are matched by their texts, which must be loaded first.
await Loc.load();
afterEach(cleanup);

/**
 * The buttons after a first roll, with a re-roll that costs nothing; each case overrides what it
 * needs.
 */
const afterRoll: PlayButtons = {
  phase: "play",
  roll: false,
  reroll: true,
  pass: true,
  cost: 0,
  opponent: false,
};
const HOUR = 3_600_000;

// The last column is the match event that the press should send, or null where the shop should
// open instead. In the first row the swaps stay untouched because the cost is 0; in the last, 19
// gems fall one short of 20.
it.each<[string, Partial<PlayButtons>, gems: number, RegExp, keyof MatchEvents | null]>([
  ["for nothing while that is possible", { swaps: 2 }, 0, /RE-ROLL ?FREE/, "rerollClick"],
  ["from stock before gems", { cost: 20, swaps: 2 }, 50, /RE-ROLL ?Swaps 2/, "swapClick"],
  [
    "from stock that runs out",
    { cost: 20, swaps: 3, swapExpiry: HOUR },
    0,
    /3 ROLLS ?Swaps 60:00/,
    "swapClick",
  ],
  ["for gems", { cost: 20, swaps: 0 }, 20, /RE-ROLL ?Gems 20/, "rerollClick"],
  ["only after a visit to the shop", { cost: 20 }, 19, /RE-ROLL ?Gems 20/, null],
])("rolls again %s", async (_, buttons, gems, label, event) => {
  // With the clock at 0, an expiry of one HOUR reads as 60:00 on the button.
  const { match, player } = startTestSession({ now: 0 });
  player.grantResource(KnownETs.PremiumCurrency, gems);
  // The store outlives a case, so a request left over from another one would spoil the last check.
  shopStore.clear();
  const heard = vi.fn();
  // Listens for both events, so that the wrong one is noticed too.
  for (const name of ["rerollClick", "swapClick"] as const) match.on(name, () => heard(name));
  render(
    <GamePageContext.Provider value={match}>
      <ActionRow buttons={{ ...afterRoll, ...buttons }} />
    </GamePageContext.Provider>,
  );
  await act(async () => void fireEvent.click(screen.getByRole("button", { name: label })));
  expect(heard.mock.calls).toEqual(event ? [[event]] : []);
  expect(shopStore.get() !== null).toBe(event === null);
});
