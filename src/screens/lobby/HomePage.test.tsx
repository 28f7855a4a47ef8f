// @vitest-environment happy-dom
import { signal } from "@preact/signals";
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { MINUTE_MS } from "../../core/timeUnits";
import type { BaseMatchCommand } from "../../live/matches/matchCommands";
import { MatchManager } from "../../live/matches/matchManager";
import { parseMatch } from "../../live/matches/matchRecords";
import type { SuggestedMatch } from "../../live/matches/suggestedMatchesManager";
import { parsePlayerProfile } from "../../live/social/playerProfile";
import { FtueEventBus } from "../../match/tutorial/eventBus";
import { pageVisibility } from "../../platform/pageVisibility";
import { gameState } from "../../simulation/gameState";
import { startTestWorld } from "../../simulation/testWorld";
import { Dialog } from "../../ui/Dialog";
import { HomePage } from "./HomePage";

const ME = 1;
const BEA = 7;
const onNewGame = vi.fn();
/**
 * A signal, because the stubbed service reads it while the list renders: a change to it draws the
 * list again.
 */
const suggestions = signal<SuggestedMatch[]>([]);
/** What the service was asked, and how it answers. */
let asked: Record<string, unknown>[];
/**
 * While this is undefined the response is undefined too, which stands for a search without a
 * result. Its fields are spread last, so a test can override the success flag as well.
 */
let answer: object | undefined;
/** It answers when this is over. */
let thinking: Promise<void> | undefined;

/**
 * Builds a running match on the player's turn, which they created themselves. The changes
 * overwrite single fields, so each test names only what matters to it.
 */
const match = (id: string, changes: object = {}) =>
  parseMatch(
    {
      UniqueId: id,
      Players: [ME, BEA],
      ActivePlayer: ME,
      CreatedBy: ME,
      Status: "InProgress",
      FormatRules: {},
      ...changes,
    },
    new Map(),
  )!;
const profile = (id: number, name: string) =>
  parsePlayerProfile({ PlayerId: id, ScreenName: name, AvatarUrl: "Avatar: 4" });
/**
 * Both profiles by player id. The same map serves the own profile, the cached opponent and the
 * profiles that come with each answer.
 */
const profiles = new Map([ME, BEA].map((id) => [id, profile(id, id === ME ? "Me" : "Bea#12")]));

beforeAll(() => Loc.load());
// The order counts: the world is started before its player gets a profile, the social service is
// in place before the match manager is initialised with it, and Bea's profile is cached last, in
// the new manager. Answers and recorded requests start empty, so no test sees those of another.
beforeEach(async () => {
  for (const level of ["Info", "Warn"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  startTestWorld();
  gameState.playerProfile = profiles.get(ME)!;
  asked = [];
  answer = undefined;
  thinking = undefined;
  suggestions.value = [];
  onNewGame.mockClear();
  provide("ftueEvents", new FtueEventBus());
  provide("suggestedMatches", {
    // Ignores the number of open matches and leaves out bots whom the player already has as
    // opponents.
    getSuggestedMatches: (_: number, opponentIds: number[]) =>
      suggestions.value.filter(({ botId }) => !opponentIds.includes(botId)),
    // Empties the whole list, whichever opponent is meant, which is enough because the tests
    // suggest one at most.
    removeSuggestedMatch() {
      suggestions.value = [];
    },
  } as never);
  provide("social", {
    currentProfile: profiles.get(ME),
    async postCommand({ matchAction, ownBody }: BaseMatchCommand) {
      // The request is recorded before the wait, so a test can look at it while the answer is
      // still held back.
      asked.push({ matchAction, ...ownBody });
      await thinking;
      return { response: answer && { successful: true, errorCode: 0, matchProfiles: profiles, ...answer } };
    },
  } as never);
  provide("match", new MatchManager());
  await services.match.init(services.social, {});
  services.match.cacheProfile(profiles.get(BEA)!);
});
afterEach(cleanup);

const cache = (...matches: ReturnType<typeof match>[]) => {
  for (const each of matches) services.match.cacheMatch(each);
};
/**
 * An empty turn state under the match id is enough for the match to count as opened.
 */
const openedBefore = (id: string) => {
  gameState.player.proto.playerTurnStates[id] = "{}";
};
/**
 * A timeout without delay ends after the promise callbacks that are already waiting, and after
 * timeouts of the same delay set earlier. One of those is the page's own, which makes the match
 * list appear.
 */
const settle = () => new Promise<void>((resolve) => setTimeout(resolve));
const openLobby = async () => {
  render(<HomePage onNewGame={onNewGame} />);
  await act(settle);
};
/** The button on top, where a dialog has one of the same name. */
const press = (name: string) =>
  act(async () => {
    fireEvent.click(screen.getAllByRole("button", { name }).at(-1)!);
    await settle();
  });
/**
 * Gives one array per visible list: its heading, then the text of each row. Texts of neighbouring
 * elements run together without spaces, hence strings such as "BeaYour turn to play!CancelPlay".
 */
const sections = () =>
  screen
    .queryAllByRole("list")
    .map((list) => [
      list.parentElement!.querySelector("h2")!.textContent,
      ...[...list.children].map((row) => row.textContent),
    ]);

test("matches stand in their sections, those that the player has opened first, then the latest", async () => {
  // "opened" has the oldest move, 5, and still comes first because it has a turn state. The other
  // two follow by time, 20 before 10. "waiting" has a turn state as well, but stays in its own
  // section since it is Bea's turn.
  ["opened", "waiting"].forEach(openedBefore);
  // The turn counts decide the label of the leave button: none or 1 gives "Cancel", 2 and 9 give
  // "Concede". "done" lists no second player, so its row falls back to the name "Opponent".
  cache(
    match("old", { LastMoveOn: 10 }),
    match("new", { LastMoveOn: 20, CreatedBy: BEA, TurnCount: 2 }),
    match("opened", { LastMoveOn: 5, TurnCount: 1, SerializedGameState: "no state" }),
    match("waiting", { ActivePlayer: BEA, TurnCount: 9 }),
    match("done", { Status: "Complete", GameEndDescription: "Bea gave up", Players: [ME] }),
  );
  await openLobby();
  expect(sections()).toEqual([
    [
      "Your Turn",
      "BeaYour turn to play!CancelPlay",
      "BeaChallenged you!ConcedePlay",
      "BeaNew match — tap to play!CancelPlay",
    ],
    ["Waiting", "BeaWaiting for opponent...Concede"],
    ["Completed", "OpponentBea gave upRematch"],
  ]);
});

test("the new-game button looks for one opponent at a time, and comes back when there is none", async () => {
  await openLobby();
  const button = screen.getByRole("button", { name: "New Game" });
  // Both clicks fall into the same step, before the first search can end, so the second must not
  // send a request. No answer is set, and the search ends without a match.
  await act(async () => {
    fireEvent.click(button);
    fireEvent.click(button);
    await settle();
  });
  expect(asked).toEqual([expect.objectContaining({ matchAction: "FindMatch", RequireNotCanned: true })]);
  expect(onNewGame).not.toHaveBeenCalled();

  answer = { newMatch: match("found") };
  // This press also proves that the button has come back, since looking it up throws when there is
  // none.
  await press("New Game");
  expect(onNewGame).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ name: "Bea", avatar: 4 }),
    "found",
  );
});

test("who has no room for another match is told so", async () => {
  answer = { successful: false };
  // The limit is 2. "one" runs and "done" is complete, so only one match counts and the first
  // failed search opens no dialog. With "two" the limit is reached, and the same failure is
  // explained.
  const full = { PlayerId: ME, MatchLimit: 2, ScheduledBotMatches: [] };
  await services.match.init(services.social, { MatchState: { MatchParticipant: full } });
  cache(match("one"), match("done", { Status: "Complete" }));
  await openLobby();
  await press("New Game");
  expect(screen.queryByRole("dialog")).toBeNull();
  await act(async () => cache(match("two")));
  await press("New Game");
  screen.getByRole("dialog", { name: "Too Many Matches" });
  // The signal behind the dialog belongs to a module and outlives the page, so the dialog is
  // closed here and not left open for the tests that follow.
  await press("Close");
});

// The two ways in which the page must hold back: it is unmounted, or another dialog covers it
// while it stays mounted.
test.each([
  ["has left the lobby", cleanup],
  ["reads something that lies over it", () => render(<Dialog open={signal(true)} title="Help" />)],
])("a match that is found when the player %s is only in the list", async (_, goOn) => {
  await openLobby();
  let answerNow = () => {};
  // Holds the answer back until the test calls the resolver, so the search is still running when
  // the player goes on.
  thinking = new Promise((resolve) => {
    answerNow = resolve;
  });
  answer = { newMatch: match("late") };
  await press("New Game");
  await act(async () => void goOn());
  await settle();
  answerNow();
  await act(settle);
  expect(onNewGame).not.toHaveBeenCalled();
  // Mounts the lobby afresh in both cases. The match was kept although nobody was taken to it, so
  // it is listed as a new one.
  cleanup();
  await openLobby();
  expect(sections()).toEqual([["Your Turn", "BeaNew match — tap to play!CancelPlay"]]);
});

test("a finished match is played again, not opened", async () => {
  cache(match("done", { Status: "Complete" }));
  answer = { newMatch: match("again") };
  await openLobby();
  await press("Rematch");
  // The request names the old opponent and the finished match, but the page is opened with the id
  // of the new match, "again".
  expect(asked).toEqual([
    expect.objectContaining({ matchAction: "CreateCustomMatch", OpponentPlayerId: BEA, RematchId: "done" }),
  ]);
  expect(onNewGame).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ playerId: BEA }), "again");
});

// The label depends on the turns alone: 1 gives "Cancel", 2 gives "Concede". Whether it counts as
// early depends on both: after 2 turns it is early only if the player has never opened the match.
test.each([
  { turns: 1, opened: true, button: "Cancel", isEarly: true },
  { turns: 2, opened: true, button: "Concede", isEarly: false },
  { turns: 2, opened: false, button: "Concede", isEarly: true },
])("$button after $turns turns takes the match away", async ({ turns, opened, button, isEarly }) => {
  cache(match("left", { IsBotMatch: true, TurnCount: turns }));
  if (opened) openedBefore("left");
  await openLobby();
  await press(button);
  // The first press opens the question, this one confirms it. For "Concede" the row and the dialog
  // use the same label, and the last button found is the dialog's.
  await press(button === "Cancel" ? "Cancel Game" : "Concede");
  expect(asked).toEqual([
    expect.objectContaining({ matchAction: "ConcedeMatch", MatchId: "left", IsEarlyConcede: isEarly }),
  ]);
  // The row goes although no answer was set for the request.
  expect(sections()).toEqual([]);
});

test("a suggested opponent stays until a match against them has begun", async () => {
  const stat = "SuggestedMatchStat_WinRate";
  suggestions.value = [{ botId: BEA, stat, statSheet: "PlatformGame", backgroundId: 5, profile: null }];
  await openLobby();
  const suggested = [["Suggested Opponents", "OpponentSimilar Win RatePlay"]];
  expect(sections()).toEqual(suggested);
  // Without an answer no match begins, so the suggestion has to survive this press.
  await press("Play");
  expect(sections()).toEqual(suggested);
  answer = { newMatch: match("begun") };
  await press("Play");
  expect(sections()).toEqual([["Your Turn", "BeaNew match — tap to play!CancelPlay"]]);
  // The suggestion carries no profile and was shown as "Opponent"; the name "Bea" is known once
  // the match has begun.
  expect(onNewGame).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ name: "Bea" }), "begun");
});

test("nobody is suggested against whom a match runs that came too late for its button", async () => {
  const [stat, statSheet] = ["SuggestedMatchStat_WinRate", "PlatformGame"];
  suggestions.value = [{ botId: BEA, stat, statSheet, backgroundId: 1, profile: null }];
  // The running match is against the suggested bot, so its id is among the opponents passed to the
  // service and the suggestion drops out.
  cache(match("late"));
  await openLobby();
  expect(sections().map(([title]) => title)).toEqual(["Your Turn"]);
});

test("the list is asked for once a minute, as long as somebody can see it", async () => {
  // The fake clock must be in place before the page sets its interval. The lobby is rendered
  // directly here, because the usual helper waits for a timeout that would not end by itself on
  // this clock.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  render(<HomePage onNewGame={onNewGame} />);
  const isVisible = vi.spyOn(pageVisibility, "isVisible").mockReturnValue(false);
  const refreshes = () => asked.filter(({ matchAction }) => matchAction === "RefreshMatches").length;
  await vi.advanceTimersByTimeAsync(3 * MINUTE_MS);
  expect(refreshes()).toBe(0);
  isVisible.mockReturnValue(true);
  // The ticks of minutes 1 to 3 were skipped while hidden and are not made up for: only those of
  // minutes 4 and 5 send a request.
  await vi.advanceTimersByTimeAsync(2 * MINUTE_MS);
  expect(refreshes()).toBe(2);
});
