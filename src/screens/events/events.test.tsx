// @vitest-environment happy-dom
// @vitest-environment-options {"settings":{"fetch":{"disableSameOriginPolicy":true}}}
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { DAY_MS } from "../../core/timeUnits";
import { chestOverlayQueue } from "../../live/dialogRequests";
import { LiveWorld } from "../../live/testLiveWorld";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { EventsPage } from "./EventsPage";

/**
 * One world serves the whole file: started once before the tests and closed after them.
 */
const world = new LiveWorld();

beforeAll(async () => {
  for (const level of ["Info", "Warn"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  // The detail scrolls when standings arrive. Nothing needs to move in a test, so the call does
  // nothing.
  Element.prototype.scrollIntoView = () => {};
  await Loc.load();
  await world.start();
});
afterAll(() => world.close());

const press = async (name: string) => {
  // Waits for the button to appear, and fails if two buttons share the name.
  const button = await screen.findByRole("button", { name });
  await act(async () => void fireEvent.click(button));
};
const open = () => act(async () => void render(<EventsPage />));

test("a player joins an event, wins it, and finds their prize when it is over", async () => {
  world.backend.time = Date.parse("2026-01-05T09:00:00Z"); // a Monday
  await world.newPlayer();
  // A locked journey is enough for the list to leave out its card, so the stub needs no other
  // method.
  provide("duelJourney", { isUnlocked: () => false } as never);
  provide("levels", { defaultConfigEtid: undefined } as never);
  provide("collectionLevel", {} as never);
  provide("sounds", { playSfx() {} } as never);
  provide("haptics", { impact() {} } as never);
  await open();
  // The same filter as the page uses, so the score goes to an event that the list shows.
  const [event] = services.events
    .getActiveEvents()
    .filter(({ configuration }) => !configuration.scope.isJourney);
  await press("Join Event");
  await screen.findByText("Joined");
  await services.events.incrementScore(event!.uniqueId, "WinMatch", 1000);
  // The backend's clock and the game's own are moved by the same seven days, so that both agree
  // that the event is over.
  world.backend.passDays(7);
  services.time.setTimeOffset(7 * DAY_MS);
  // The page that is already open has to notice the end by itself, hence a wait longer than
  // Testing Library's usual second.
  await screen.findByRole("heading", { name: "Ended" }, { timeout: 2000 });
  cleanup();

  await world.enter();
  await open();
  const ended = screen.getByRole("heading", { name: "Ended" }).parentElement!;
  // The card draws its covering button ahead of the event's head, so the first button found is the
  // one that opens the detail.
  await act(async () => void fireEvent.click(ended.querySelector("button")!));
  expect((await screen.findByText("1,000 pts")).parentElement?.textContent).toContain("#1You");
  await press("Claim Reward");
  await vi.waitUntil(() => !chestOverlayQueue.isEmpty);
  const chest = chestOverlayQueue.take()!;
  // The gems are in the wallet before the chest is opened: showing it pays nothing.
  expect([chest.chestType, gameState.player.getWalletBalance(KnownETs.PremiumCurrency)]).toEqual([
    "gold",
    100,
  ]);
  // The claim waits for the chest, so the button's work ends after this.
  await act(async () => chest.resolve());
  expect(screen.queryByRole("button", { name: "Claim Reward" })).toBeNull();
  await press("Back");
  // The prize was all that kept the event in the list of ended ones.
  expect(screen.queryByRole("heading", { name: "Ended" })).toBeNull();
});
