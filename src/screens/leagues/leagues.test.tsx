// @vitest-environment happy-dom
// @vitest-environment-options {"settings":{"fetch":{"disableSameOriginPolicy":true}}}
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { DAY_MS } from "../../core/timeUnits";
import { showLeagueSeasonEnd } from "../../live/dialogRequests";
import { goodNetwork, LiveWorld } from "../../live/testLiveWorld";
import { genericRewardsStore } from "../../monetization/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { climbBy } from "./climb";
import { LeagueSeasonEndSequence } from "./LeagueSeasonEndSequence";
import { LeaguesPage } from "./LeaguesPage";

/**
 * One world serves all the tests. It is started once, and what a test changes in its network,
 * clock or player is set anew before the next.
 */
const world = new LiveWorld();

beforeAll(async () => {
  for (const level of ["Info", "Warn"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  // The pages scroll by themselves; here that does nothing, as the tests look at content and not
  // at positions.
  Element.prototype.scrollIntoView = () => {};
  await Loc.load();
  await world.start();
});
afterAll(() => world.close());
beforeEach(async () => {
  world.network = goodNetwork;
  world.backend.time = Date.parse("2026-01-05T09:00:00Z"); // a Monday
  await world.newPlayer();
  provide("adjust", { trackEventOnce() {} } as never);
  provide("duelJourney", { isUnlocked: () => false } as never);
  provide("collectionLevel", {} as never);
  provide("sounds", { playSfx() {} } as never);
  provide("haptics", { impact() {}, notification() {} } as never);
  await services.league.register();
});
afterEach(() => {
  // Unmounting also runs the clean-up of the effects, so a page from one test does not listen
  // during the next.
  cleanup();
  vi.useRealTimers();
});

const gems = () => gameState.player.getWalletBalance(KnownETs.PremiumCurrency);
const press = async (name: string) => {
  const button = await screen.findByRole("button", { name });
  // Awaiting act lets the renders that the click sets off finish before the test goes on.
  await act(async () => void fireEvent.click(button));
};

/** A week later, after a season in which the player made so many points. */
async function endSeason(points: number): Promise<void> {
  // The points must be made before the week passes, so that they count for the season that ends.
  await services.league.incrementScore(points);
  world.backend.passDays(7);
  await world.enter();
}

/**
 * Goes straight to the backend, past the league service, which therefore still holds the reward as
 * unclaimed.
 */
const claimElsewhere = (Season: number) =>
  world.guest.social("League/ClaimRewards", { Season, AdToken: "another device" });

test("lines between the places say where they lead", async () => {
  await act(async () => void render(<LeaguesPage />));
  const zones = async () =>
    (await screen.findAllByText(/Zone/)).map((line) => {
      // Joins a line to the first span of the row below it, which holds the place. "Safe Zone 6"
      // means that the first five rows are in the promotion zone.
      return `${line.textContent} ${line.nextElementSibling!.querySelector("span")!.textContent}`;
    });
  expect(await zones()).toEqual(["Promotion Zone 1", "Safe Zone 6"]);
  // Without this both pages would be in the document and their lines would be found together.
  cleanup();
  await endSeason(5000);
  await act(async () => void render(<LeaguesPage />));
  expect(await zones()).toEqual(["Promotion Zone 1", "Safe Zone 6", "Demotion Zone 16"]);
});

test("rivals keep their names while the standings are asked for anew", async () => {
  await act(async () => void render(<LeaguesPage />));
  await vi.waitUntil(() => services.league.leaderboard?.members.every((member) => member.screenName));
  // Requests for profiles now hang for good while the others pass, which holds the page in the
  // moment when names could go missing.
  world.network = (action, send) => (action.includes("ResolveProfiles") ? new Promise(() => {}) : send());
  // Emptied so that the wait below can only be met by a request made after this point.
  world.requests = [];
  services.league.refreshLeaderboard();
  await vi.waitUntil(() => world.requests.some((action) => action.includes("ResolveProfiles")));
  // Lets outstanding renders finish. The check for absent text could otherwise pass too early.
  await act(async () => {});
  expect(screen.queryAllByText(/^Player \d+$/)).toEqual([]);
});

test("a season that was not celebrated is claimed on the page", async () => {
  await endSeason(5000);
  await act(async () => void render(<LeaguesPage />));
  await press("Claim Reward");
  await vi.waitUntil(() => genericRewardsStore.get());
  const { grants, resolve } = genericRewardsStore.get()!;
  // The 30 gems are in the wallet while the dialog is still open, so the payment does not wait for
  // the player to close it.
  expect([gems(), grants[0]]).toEqual([
    30,
    expect.objectContaining({ grantSubjectId: KnownETs.PremiumCurrency, grantAmount: 30 }),
  ]);
  await act(async () => resolve());
  expect(screen.queryByText("Season Complete!")).toBeNull();
});

test("a season that was claimed on another device leaves the page", async () => {
  await endSeason(5000);
  const { season } = services.league.getFirstUnclaimedReward()!;
  await claimElsewhere(season);
  await act(async () => void render(<LeaguesPage />));
  await vi.waitUntil(() => !screen.queryByText("Season Complete!"));
  // The reward went to the claim made elsewhere, so nothing is added to the wallet here.
  expect(gems()).toBe(0);
});

test("a season that ends while the player looks on gives way to the next", async () => {
  await services.league.incrementScore(5000);
  await act(async () => void render(<LeaguesPage />));
  await screen.findByText("5,000 pts");
  world.backend.passDays(7);
  // The backend and the game's own clock have to move by the same week, as the page notices the
  // new season through its clock.
  services.time.setTimeOffset(7 * DAY_MS);
  await screen.findByText("Season Complete!", {}, { timeout: 5000 });
  expect(screen.queryByText("5,000 pts")).toBeNull();
});

test("a season's end is seen to its end, over a network that fails once", async () => {
  await endSeason(5000);
  render(<LeagueSeasonEndSequence />);
  let seen: boolean | undefined;
  await act(async () => {
    // Not awaited, since the promise settles only when the last card is answered; seen then keeps
    // that answer.
    showLeagueSeasonEnd(services.league.getFirstUnclaimedReward()!).then((answer) => {
      seen = answer;
    });
  });
  const proceed = async (title: string, button: string) => {
    await screen.findByRole("heading", { name: title });
    await press(button);
  };
  await proceed("Season Complete!", "Continue");
  // Pressed while the first card is still leaving. This second press must not skip the standings,
  // which the next step expects to find.
  await press("Continue");
  await proceed("Final Standings", "Continue");
  world.network = async () => Response.error();
  await proceed("Your Rewards", "Claim");
  // The button carries its first words again, so the failed claim has ended and can be repeated.
  await screen.findByRole("button", { name: "Claim" });
  expect(gems()).toBe(0);
  world.network = goodNetwork;
  await press("Claim");
  await proceed("Next Season", "Let's Go!");
  // The failed attempt and the repeated one together pay 30 once.
  expect([gems(), seen]).toEqual([30, true]);
});

test("a season whose claim the service refuses stays open, and the player sails on", async () => {
  await endSeason(5000);
  render(<LeagueSeasonEndSequence />);
  const reward = services.league.getFirstUnclaimedReward()!;
  // Without a final leaderboard the first card leads straight to the rewards.
  await act(async () => void showLeagueSeasonEnd({ ...reward, finalLeaderboard: null }));
  await press("Continue");
  await screen.findByRole("heading", { name: "Your Rewards" });
  // The link onwards appears only after a claim has failed, so it must be absent here.
  expect(screen.queryByRole("button", { name: "Continue" })).toBeNull();
  world.network = async () => Response.error();
  await press("Claim");
  await press("Continue");
  await press("Let's Go!");
  // Sailing on does not settle the season: its reward is still there to be claimed later.
  expect(services.league.getFirstUnclaimedReward()?.season).toBe(reward.season);
});

test("a season that was claimed on another device lets the player sail on", async () => {
  await endSeason(5000);
  const reward = services.league.getFirstUnclaimedReward()!;
  await claimElsewhere(reward.season);
  render(<LeagueSeasonEndSequence />);
  await act(async () => void showLeagueSeasonEnd({ ...reward, finalLeaderboard: null }));
  await press("Continue");
  // The claim has no success, but the season is no longer waiting, so the sequence moves on by
  // itself and no link has to be pressed.
  await press("Claim");
  await press("Let's Go!");
  expect([gems(), services.league.getFirstUnclaimedReward()]).toEqual([0, null]);
});

// The star marks the player. In the first row 50 less 25 is 25, which drops from second to last,
// so the match brought a climb. In the second, 40 ties with 40, and the stable sort keeps the
// player ahead, so nothing improved. In the third, 5 less 10 stops at 0.
test.each([
  ["60 50* 40 30", 25, "60 40 30 25*", true],
  ["50* 40", 10, "40* 40", false],
  ["5* 3", 10, "3 0*", true],
])("%s was %i points earlier %s", (now, earned, before, hasImproved) => {
  const members = now.split(" ").map((entry, rank) => {
    // Rivals get their negated rank as an id, which keeps them apart from one another and from the
    // player.
    const playerId = entry.endsWith("*") ? world.guest.id : -rank;
    return { playerId, rank, score: Number.parseInt(entry, 10) };
  });
  // climbBy takes nothing but the leaderboard from the league service, so this much of it is
  // enough.
  provide("league", { leaderboard: { members } } as never);
  const climb = climbBy(earned)!;
  const marked = climb.before.map(({ playerId, score }) => score + (playerId === world.guest.id ? "*" : ""));
  expect([marked.join(" "), climb.hasImproved]).toEqual([before, hasImproved]);
});
