// @vitest-environment happy-dom
// @vitest-environment-options {"settings":{"fetch":{"disableSameOriginPolicy":true}}}
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { chestOverlayQueue, shopStore } from "../../live/dialogRequests";
import { DuelJourneyManager } from "../../live/journey/duelJourneyManager";
import { LiveWorld } from "../../live/testLiveWorld";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { markPlayerChanged } from "../../simulation/playerChanges";
import { CollectionLevelManager } from "../../simulation/progression/collectionLevelManager";
import { DuelJourneyEventCard } from "./DuelJourneyEventCard";
import { DuelJourneyPage } from "./DuelJourneyPage";

const world = new LiveWorld();
/**
 * Shared by the tests and not reset, which is why they look at its last call.
 */
const onStartGame = vi.fn();

beforeAll(async () => {
  for (const level of ["Info", "Warn"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  Element.prototype.scrollIntoView = () => {};
  await Loc.load();
  await world.start();
});
afterAll(() => world.close());
// The player comes first, because the collection level is set up on that player. The journey
// manager is made anew as well, so a method that one test replaces on it is whole again in the
// next.
beforeEach(async () => {
  await world.newPlayer();
  provide("duelJourney", new DuelJourneyManager());
  provide("collectionLevel", new CollectionLevelManager());
  services.collectionLevel.setup(gameState.player);
  provide("adMediation", { isDefaultRewardedReady: () => false } as never);
  provide("sounds", { playSfx() {} } as never);
  provide("haptics", { impact() {}, notification() {} } as never);
  provide("levels", { defaultConfigEtid: undefined } as never);
});
// Takes the page of one test out of the document before the next looks for its buttons.
afterEach(cleanup);

const gems = () => gameState.player.getWalletBalance(KnownETs.PremiumCurrency);
/** The last one lies on top. */
const press = async (name: string | RegExp) => {
  const buttons = await screen.findAllByRole("button", { name });
  await act(async () => void fireEvent.click(buttons.at(-1)!));
};
/**
 * Plays matches through the manager without drawing a page. They are awaited in turn, since each
 * result builds on the state the last one left: playJourney(true, false) is a win and then a loss.
 */
const playJourney = async (...wins: boolean[]) => {
  for (const won of wins) {
    await services.duelJourney.beginMatch(0);
    await services.duelJourney.handleMatchComplete(won, false);
  }
};
const open = () =>
  act(async () => void render(<DuelJourneyPage onBack={() => {}} onStartGame={onStartGame} />));

test("the player meets the opponent at whom they stand, the boss last", async () => {
  const { duelJourney } = services;
  const levels = duelJourney.getLevels()!;
  // One win puts the player at index 1, hence levels[1] below.
  await playJourney(true);
  await open();
  await press("Play");
  expect(onStartGame).toHaveBeenLastCalledWith(
    expect.objectContaining({ name: levels[1]!.opponentName, avatar: levels[1]!.opponentAvatar }),
    "duel_journey",
    "e_bot_difficulty_dj_easy",
  );
  cleanup();
  // Together with the first win this leaves just the last level: in a ladder of ten, 1 + 8 wins
  // lead to index 9, the boss.
  await playJourney(...levels.slice(2).map(() => true));
  await open();
  await press("Play");
  const { name, botIcon } = duelJourney.getBossCharacter()!;
  expect(onStartGame).toHaveBeenLastCalledWith(
    expect.objectContaining({ name, avatarUrl: `/assets/duel-journey/${botIcon}.png` }),
    "duel_journey",
    "e_bot_difficulty_dj_very_hard",
  );
});

test("lives are bought with gems, with a video or not at all", async () => {
  const { duelJourney, time } = services;
  const livesLeft = () => duelJourney.getState()!.livesLeft;
  // Loses as many matches as there are lives, however many that is at the moment of the call.
  const lose = () => playJourney(...Array<boolean>(livesLeft()).fill(false));
  let isVideoSeen = false;
  // The variable is read when the video is shown, so the same stub first refuses the reward and
  // later grants it.
  provide("adMediation", { showRewardedAsync: async () => ({ shouldReward: isVideoSeen }) } as never);
  // A win before the losses tells the two outcomes apart: a revival keeps progress at 1, a restart
  // sets it to 0.
  await playJourney(true);
  await lose();
  await open();

  // Too few gems: the shop opens, and nothing is bought there.
  await press(/^PLAY Gems 10/);
  // The shop is closed without a purchase, so the payment fails and the dialog is still there for
  // the next button.
  await act(async () => shopStore.get()!.resolve({ didPurchase: false }));
  await press("Watch PLAY");
  // Neither the shop left empty-handed nor the video without a reward has given a life.
  expect([livesLeft(), gems()]).toEqual([0, 0]);
  isVideoSeen = true;
  await press("Watch PLAY");
  expect(livesLeft()).toBe(5);

  cleanup();
  await lose();
  // Exactly the price, so a balance of 0 afterwards shows that it was charged once.
  gameState.player.grantResource(KnownETs.PremiumCurrency, 10, time.now, "Admin");
  await open();
  await press(/^PLAY Gems 10/);
  expect([livesLeft(), gems(), duelJourney.getState()!.progress]).toEqual([5, 0, 1]);

  cleanup();
  await lose();
  await open();
  await press("Give up and start over");
  // Starting over gives all five lives back as well, but takes the win.
  expect([livesLeft(), duelJourney.getState()!.progress]).toEqual([5, 0]);
});

test("no lives are sold for a journey that is over", async () => {
  const { duelJourney, time } = services;
  gameState.player.grantResource(KnownETs.PremiumCurrency, 10, time.now, "Admin");
  await playJourney(...Array<boolean>(duelJourney.getState()!.livesLeft).fill(false));
  await open();
  // The journey ends behind the page's back: the dialog is already drawn, and its button has to
  // find out for itself before it charges.
  duelJourney.getCurDuelJourneyEvent = () => null;
  await press(/^PLAY Gems 10/);
  expect(gems()).toBe(10);
  // Makes the page draw again, and that render no longer finds the journey out of lives, which
  // closes the dialog.
  await act(async () => markPlayerChanged());
  await vi.waitUntil(() => !screen.queryByRole("dialog"));
});

test.each([
  ["celebrated the first time", 1, "Boss Defeated!"],
  ["no news the second time", 2, null],
])("a boss who falls is %s, and pays", async (_, victories, title) => {
  const { duelJourney } = services;
  await playJourney(...duelJourney.getLevels()!.map(() => true));
  // The count is set by hand after the wins, so that both cases play the same matches and differ
  // in this number alone. At 1 the victory is the first and the dialog opens; at 2 the claim
  // button on the ladder does the work.
  gameState.player.proto.duelJourneyBossCounts[duelJourney.getBossCharacter()!.id] = victories;
  await open();
  // With no dialog the lookup gives undefined, which is turned into the null of the second case.
  expect(screen.queryByRole("dialog")?.getAttribute("aria-label") ?? null).toBe(title);
  await press("Claim");
  await vi.waitUntil(() => !chestOverlayQueue.isEmpty);
  const chest = chestOverlayQueue.take()!;
  // The reward is booked before the chest is opened.
  expect([chest.chestType, gems()]).toEqual(["gold", 50]);
  await act(async () => chest.resolve());
  // The button to go on belongs to the dialog, so the second case has none to press.
  if (title) await press("Continue");
  expect(screen.queryByRole("button", { name: "Claim" })).toBeNull();
});

test("the chest of a journey opens among the events too", async () => {
  await playJourney(...services.duelJourney.getLevels()!.map(() => true));
  render(<DuelJourneyEventCard onGoClicked={() => {}} />);
  await press("Claim");
  await vi.waitUntil(() => !chestOverlayQueue.isEmpty);
  await act(async () => chestOverlayQueue.take()!.resolve());
  // A journey that is finished and paid leaves the card with neither a claim button nor a go
  // button.
  expect([gems(), screen.queryByRole("button")]).toEqual([50, null]);
});
