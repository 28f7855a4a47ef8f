// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import type { ComponentProps } from "preact";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Loc } from "../../core/texts/loc";
import { leagueMatchRewardStore } from "../../live/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { achievementNotifications } from "../../simulation/progression/achievementNotifications";
import { startTestSession } from "../page/testSession";
import { GameOverOverlay } from "./GameOverOverlay";

// The tests find buttons by their texts, so these have to be loaded before the first render.
await Loc.load();
beforeEach(() => {
  // Has to come before the overlay is rendered, so that its timers and the flights below run on
  // the fake clock.
  vi.useFakeTimers();
  // Stars that fly
  HTMLElement.prototype.animate = () => {
    const flight = { cancel() {}, onfinish() {} };
    // onfinish is looked up when the timer fires, so a handler that was assigned after animate()
    // returned still gets called.
    setTimeout(() => flight.onfinish(), 800);
    return flight as never;
  };
});
afterEach(() => {
  // Unmounts first, so that the timers left over run without an overlay on screen, and none of
  // them reaches the next test.
  cleanup();
  vi.runOnlyPendingTimers();
  vi.useRealTimers();
});

const rewards = [
  { grantType: GrantType.ResourceGrant, grantSubjectId: KnownETs.Xp, amount: 25 },
  { grantType: GrantType.LeagueScoreGrant, grantSubjectId: 0, amount: 12 },
];

/** A match that has just ended. `update` brings later news of it. */
function end(result: Partial<ComponentProps<typeof GameOverOverlay>>) {
  const lookForScripts = vi.fn();
  startTestSession(
    {},
    {
      ftue: { lookForScripts, isScriptComplete: () => true },
      league: { enabled: true, isRegistered: true, leaderboard: {} },
      levels: { getPlayerLevel: () => 3 },
    },
  );
  const wayOn = { onHome: vi.fn(), onRematch: vi.fn(), onNewGame: vi.fn() };
  // Later spreads win: news over the test's own result, and that over the defaults. An update
  // therefore has to name just what changes.
  const overlay = (news = {}) => (
    <GameOverOverlay
      gameOver="player"
      shipSizes={[1, 2, 3, 4]}
      playerAvatar={1}
      opponent={{ name: "Bea", avatar: 9 }}
      rewardsResolved
      {...wayOn}
      {...result}
      {...news}
    />
  );
  const { rerender } = render(overlay());
  return { ...wayOn, lookForScripts, update: (news: object) => rerender(overlay(news)) };
}

/**
 * The async variant lets promises settle between timers, and act applies the resulting renders
 * before the test goes on.
 */
const pass = (ms: number) =>
  act(async () => {
    await vi.advanceTimersByTimeAsync(ms);
  });
const press = (name: string) =>
  act(async () => {
    fireEvent.click(screen.getByRole("button", { name }));
  });
/**
 * A button without text appears as an empty string. press() goes by the accessible name instead,
 * which can come from a label.
 */
const buttons = () => screen.getAllByRole("button").map((button) => button.textContent);

it("waits for the rewards, then lets the player go on, and shows their league once the stars have landed", async () => {
  const { update } = end({ rewardsResolved: false });
  expect(buttons()).toEqual([""]);
  await pass(1000);
  // Time alone doesn't bring the claim; it takes the news that the rewards are resolved.
  expect(buttons()).toEqual([""]);
  update({ rewardsResolved: true, matchRewards: rewards });
  expect(screen.getByText("+25")).toBeTruthy();
  await press("Claim");
  expect(screen.queryByText("+25")).toBeNull();
  expect(buttons()).toEqual(["", "Rematch", "New Game"]);
  await pass(800);
  // The stars have landed after 800 ms, but the league is still not requested. It follows within
  // the next 400 ms.
  expect(leagueMatchRewardStore.get()).toBeNull();
  await pass(400);
  expect(leagueMatchRewardStore.get()).toMatchObject({ earnedPoints: 12 });
});

it.each([
  { isDuelJourney: false, after: "One" },
  { isDuelJourney: true, after: undefined },
])(
  "has no toasts over it until the stars have landed, nor over the journey's card: $isDuelJourney",
  async ({ isDuelJourney, after }) => {
    end({ matchRewards: rewards, isDuelJourney });
    const toast = {
      etid: 1,
      tierIndex: 0,
      groupEtid: 0,
      score: 7,
      goalScore: 10,
      name: "One",
      description: "",
    };
    // Queued while the overlay is up, so it has to wait.
    achievementNotifications.enqueueProgress(toast);
    await pass(1000);
    await press("Claim");
    await pass(800);
    expect(achievementNotifications.current).toBeNull();
    await pass(400);
    await pass(1000);
    // Without a toast, current is null and the optional chaining yields undefined, the value that
    // the journey case expects.
    expect(achievementNotifications.current?.name).toBe(after);
  },
);

it("stays claimed when the player was faster than the results", async () => {
  const { lookForScripts } = end({});
  // Pressed at once, before the second has passed that other tests wait for. With no rewards to
  // show, the button says Continue instead of Claim.
  await press("Continue");
  await pass(1000);
  expect(buttons()).toContain("Rematch");
  // Once, although both the early press and the elapsed time could have led there.
  expect(lookForScripts).toHaveBeenCalledOnce();
});

it.each([
  ["Claim", "claims the rewards", 0],
  ["Home", "goes home without them", 1],
])("shows what else the match has brought to who presses %s and %s", async (button, _, visits) => {
  // Slow on purpose: the second press falls into the five seconds in which the first claim is
  // still running.
  const onClaim = vi.fn(() => new Promise<void>((resolve) => setTimeout(resolve, 5000)));
  const { onHome } = end({ matchRewards: rewards, onClaim });
  await pass(1000);
  await press(button);
  await press(button);
  // Both buttons go through onClaim, and a repeated press must not start it again.
  expect(onClaim).toHaveBeenCalledOnce();
  expect(buttons()).not.toContain("New Game");
  // Home, too, waits until the claim has settled.
  expect(onHome).not.toHaveBeenCalled();
  await pass(5000);
  expect(onHome).toHaveBeenCalledTimes(visits);
  expect(buttons().includes("New Game")).toBe(visits === 0);
});

it("begins no tutorial for a player who is on their way", async () => {
  const { lookForScripts, onNewGame } = end({});
  // Never settles, so the player stays on the way to the new game for the rest of the test.
  onNewGame.mockReturnValue(new Promise(() => {}));
  await press("Continue");
  await press("New Game");
  await press("Rematch");
  // The same second in which the overlay looks for scripts when nobody has left.
  await pass(1000);
  expect(onNewGame).toHaveBeenCalledOnce();
  expect(lookForScripts).not.toHaveBeenCalled();
});

it.each([
  { streak: "a streak of 6 can be kept", playerPreMatchStreak: 6, isOffered: true },
  { streak: "a single victory is forgotten", playerPreMatchStreak: 1, isOffered: false },
])("$streak before the next match", async ({ playerPreMatchStreak, isOffered }) => {
  const { onRematch } = end({ gameOver: "opponent", playerPreMatchStreak });
  await press("Continue");
  await press("Rematch");
  // With a streak worth keeping, the first press brings up an offer and the rematch is held back.
  // Otherwise it starts directly.
  expect(onRematch).toHaveBeenCalledTimes(isOffered ? 0 : 1);
  if (isOffered) await press("Start from zero");
  expect(onRematch).toHaveBeenCalledOnce();
});

it("leads on with the duel journey, whose matches break no streak", async () => {
  const journey = { isDuelJourney: true, djProgress: 4, djTotalLevels: 9 };
  const { onHome } = end({ gameOver: "opponent", playerPreMatchStreak: 6, ...journey });
  await press("Continue");
  // 4 of 9 levels is 44.4 percent, shown rounded.
  expect(screen.getByText("44%")).toBeTruthy();
  await press("Next Level");
  // A streak of 6 was lost here as well, yet no offer comes between the press and the way home.
  expect(onHome).toHaveBeenCalledOnce();
});

it("marks the damage from the first ship on", () => {
  end({ playerDamagedCount: 3, opponentDamagedCount: 10 });
  // The four ships have 1 + 2 + 3 + 4 = 10 cells a side, so the opponent's fleet is marked
  // completely and the player's with 3, which makes 13.
  expect(screen.getAllByText("✖")).toHaveLength(13);
});
