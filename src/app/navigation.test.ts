// @vitest-environment happy-dom
import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { services } from "../core/services";
import { levelUpDialogStore } from "../live/dialogRequests";
import { FtueEventBus } from "../match/tutorial/eventBus";
import { LevelStateSchema } from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import { findBotMatch } from "../screens/lobby/startMatch";
import { gameState } from "../simulation/gameState";
import { startTestGame } from "../simulation/handlers/testGame";
import {
  enterMainPage,
  leaveMatch,
  openMatch,
  place,
  startDuelJourneyMatch,
  startNewGame,
  startRematch,
  switchTab,
} from "./navigation";
import { newcomer } from "./newcomer";

const FIRST = 900_001;
const SECOND = 900_002;
const LEVELS = 900_003;
const opponent = { name: "Bea", initials: "BE", color: "", avatar: 1, playerId: 8 };

/**
 * Read only when fetchDialogs is called, so a test can put a pending promise here and decide
 * itself when the code of the dialogs arrives.
 */
let dialogs = Promise.resolve();
vi.mock("./dialogs", () => ({ fetchDialogs: () => dialogs }));

let scriptsLeft: number[];
const display = vi.fn(async () => true);
const refuse = async () => ({ successful: false, errorCode: 1 });

beforeEach(() => {
  vi.useFakeTimers();
  scriptsLeft = [];
  display.mockClear();
  place.match.value = null;
  place.tab.value = "home";
  // The signals of place and newcomer belong to their modules and outlive a test. An opponent left
  // in firstGame would send the next enterMainPage straight into a match instead of the lobby.
  newcomer.firstGame.value = {};
  delete window.__ftueMatchConfig;
});
afterEach(() => {
  vi.useRealTimers();
});

/** `scripted`: matches of the tutorial that are still to be played. */
function play(scripted: number[] = []) {
  // Like the real tutorial, it becomes active through lookForScripts, which checkLobby calls for
  // one occasion after the other. It stays so until play() builds another one.
  const ftue = {
    isScriptActive: false,
    lookForScripts(_: number, modifier: number) {
      ftue.isScriptActive = scriptsLeft.includes(modifier);
    },
  };
  const { player } = startTestGame(
    {
      templates: {
        [KnownETs.GlobalTuning]: {
          globalTuning: { ftueTuning: scripted.map((matchTuningEtid) => ({ matchTuningEtid })) },
        },
        [FIRST]: { matchTuning: {} },
        [SECOND]: { matchTuning: {} },
      },
    },
    {
      ftue,
      ftueEvents: new FtueEventBus(),
      social: { currentProfile: { playerId: 7 } },
      match: { findMatch: refuse, createCustomMatch: refuse },
      league: { enabled: true },
      session: { startAnewDaily: async () => false },
      duelJourney: { isUnlocked: () => true },
      achievements: { isFeatureUnlocked: () => false },
      levels: {
        defaultConfigEtid: LEVELS,
        getPlayerLevel: () => 2,
        // An entry for LEVELS in the player's level state is what makes a level unseen here. A
        // test brings a level by adding the entry and ends it by deleting it.
        hasUnseenLevelUp: () => player.proto.levelState[LEVELS] !== undefined,
      },
      interstitialPlanner: { getLobbyPrompt: () => ({}), display },
    },
  );
  gameState.playerProfile = { playerId: 7 } as never;
  return player;
}

it("leads through all scripted matches before the lobby shows", () => {
  const player = play([FIRST, SECOND]);
  enterMainPage();
  const first = place.match.value;
  expect(first?.matchId).toBeUndefined();
  // No match is really played, so the count by which the next script is chosen is moved on by hand
  // before leaving.
  player.proto.ftueMatchesPlayed = 1;
  leaveMatch();
  expect(place.match.value?.key).not.toBe(first?.key);
  player.proto.ftueMatchesPlayed = 2;
  leaveMatch();
  expect(place.match.value).toBeNull();
});

it("opens a newcomer's first match under the id that it has at the service", () => {
  play();
  newcomer.firstGame.value = { opponent, matchId: "first" };
  enterMainPage();
  expect(place.match.value).toMatchObject({ opponent, matchId: "first" });
});

it("shows one prompt in the lobby, unless the tutorial has something to say or the player has gone on", async () => {
  play();
  enterMainPage();
  await vi.advanceTimersByTimeAsync(500);
  expect(display).toHaveBeenCalledOnce();

  // 14 is the last occasion in checkLobby's list, so the script starts after the last check within
  // the loop. The check that follows the loop must hold the prompt back.
  scriptsLeft = [14];
  switchTab("home");
  await vi.advanceTimersByTimeAsync(300);
  scriptsLeft = [];
  play();
  switchTab("home");
  // The check that switchTab has just set up comes 300 ms later and finds a match open. The single
  // call counted below is still the one from the first visit.
  openMatch({ opponent });
  await vi.advanceTimersByTimeAsync(300);
  expect(display).toHaveBeenCalledOnce();
});

it("shows no prompt whose code comes when the player has gone on", async () => {
  play();
  let arrive = () => {};
  dialogs = new Promise((resolve) => {
    arrive = resolve;
  });
  enterMainPage();
  await vi.advanceTimersByTimeAsync(500);
  // By now the check has begun in the lobby and waits for the code. The player's place must be
  // looked at again when that arrives, or the prompt would cover the match.
  openMatch({ opponent });
  arrive();
  await vi.advanceTimersByTimeAsync(0);
  expect(display).not.toHaveBeenCalled();
});

it("shows no prompt to a player who waits for a match", async () => {
  play();
  services.match.findMatch = () => new Promise(() => {});
  const searches = [findBotMatch("HomePage")];
  await vi.advanceTimersByTimeAsync(7900);
  searches.push(findBotMatch("HomePage"));
  // Leaving sets up a check for 8400 ms after the start, when the second search is just 500 ms
  // old. That search alone has to keep the lobby quiet, whatever has become of the first.
  leaveMatch();
  await vi.advanceTimersByTimeAsync(500);
  expect(display).not.toHaveBeenCalled();
  // Both searches have to give up within this time. Otherwise the next line would wait for good,
  // and a search still running could silence the lobby in later tests.
  await vi.advanceTimersByTimeAsync(8000);
  await Promise.all(searches);
});

// Each row gives changes to the session and to the league, then the expected number of leaderboard
// refreshes and of prompts. A game that starts anew ends the check before either, hence 0 and 0.
it.each([
  ["anew, once a day", { startAnewDaily: async () => true }, {}, 0, 0],
  ["with the end of a season that the device hasn't heard of", {}, { needsSeasonTransition: true }, 1, 1],
])("begins the lobby %s", async (_, session, league, refreshes, prompts) => {
  play();
  const refreshLeaderboard = vi.fn(async () => true);
  Object.assign(services.session, session);
  Object.assign(services.league, league, { refreshLeaderboard });
  switchTab("home");
  await vi.advanceTimersByTimeAsync(300);
  expect([refreshLeaderboard.mock.calls.length, display.mock.calls.length]).toEqual([refreshes, prompts]);
});

it.each([
  ["in the lobby", false],
  ["in a match that they began meanwhile", true],
])("celebrates the level that a match has brought, once and before all else, %s", async (_, hasGoneOn) => {
  const { levelState } = play().proto;
  levelState[LEVELS] = create(LevelStateSchema, { unseenGrants: [{ grantAmount: 5 }] });
  // Two checks are set up, one for 500 ms after leaving and one for 300 ms after the switch to the
  // tab. Both find the unseen level, and still there may be only one celebration.
  leaveMatch();
  switchTab("home");
  await vi.advanceTimersByTimeAsync(500);
  expect(display).not.toHaveBeenCalled();
  const celebration = levelUpDialogStore.get()!;
  expect(celebration.newLevel).toBe(2);
  levelUpDialogStore.clear();
  // The level counts as seen before the celebration ends, so neither check finds a reason to show
  // it again.
  delete levelState[LEVELS];
  if (hasGoneOn) openMatch({ opponent });
  celebration.resolve();
  await vi.advanceTimersByTimeAsync(0);
  expect(levelUpDialogStore.get()).toBeNull();
  // Two checks may get as far as the prompt, so this asks whether there was one and not how many.
  expect(display.mock.calls.length > 0).toBe(!hasGoneOn);
});

it.each([
  ["new game", startNewGame],
  ["rematch", startRematch],
])("leads back to the lobby when nobody is found for a %s", async (_, playOn) => {
  play();
  // The opponent needs a playerId: without it startRematch falls back to startNewGame, and both
  // rows would test the same path.
  openMatch({ opponent, matchId: "old" });
  await playOn();
  expect(place.match.value).toBeNull();
});

it("returns from a duel to the journey", () => {
  play();
  startDuelJourneyMatch(opponent, "duel_journey", "e_bot_hard");
  expect(window.__djBotDifficultyEtid).toBe("e_bot_hard");
  leaveMatch();
  expect([place.match.value, place.tab.value, place.isDuelJourneyOpen.value]).toEqual([null, "events", true]);
});
