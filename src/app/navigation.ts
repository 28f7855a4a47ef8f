import { batch, effect, signal } from "@preact/signals";
import { services } from "../core/services";
import type { OpponentInfo } from "../match/rules/opponents";
import { hasPendingFtue, setupFtueMatch } from "../match/tutorial/setupFtueMatch";
import { graphics } from "../platform/graphics";
import {
  findBotMatch,
  findRematch,
  hasNoGraphics,
  isMatchComing,
  type MatchToPlay,
} from "../screens/lobby/startMatch";
import { checkLobby } from "./lobbyCheck";
import { isNewcomer, newcomer } from "./newcomer";

export type Tab = "home" | "collection" | "achievements" | "events" | "leagues" | "shop";

interface OpenMatch extends MatchToPlay {
  /** Each match has a page of its own, also when it follows another. */
  key: number;
  isDuelJourney?: boolean;
}

/** Where in the game the player is. A match covers all else, the duel journey covers the tabs. */
export const place = {
  tab: signal<Tab>("home"),
  isDuelJourneyOpen: signal(false),
  match: signal<OpenMatch | null>(null),
};

// Newcomers hear at once that no match can be drawn, all others in its place: a quick player may be in one by then.
effect(() => {
  if (!graphics.areMissing.value || !(isNewcomer.value || place.match.value)) return;
  hasNoGraphics.value = true;
  place.match.value = null;
});

let matchesOpened = 0;

export function openMatch(match: Omit<OpenMatch, "key">): void {
  place.match.value = { ...match, key: ++matchesOpened };
}

/** Who has a match waiting for them goes straight into it. */
export function enterMainPage(): void {
  const firstGame = newcomer.firstGame.peek();
  if (new URLSearchParams(location.search).get("mode") === "screenshot") place.tab.value = "shop";
  else if (window.__ftueMatchConfig || firstGame.opponent) openMatch(firstGame);
  else if (!openTutorialMatch()) checkLobbyIn(500);
}

/** The scripted matches follow each other until none is left. The backend doesn't know them. */
function openTutorialMatch(): boolean {
  const isReady = hasPendingFtue() && setupFtueMatch();
  if (isReady) openMatch({});
  return isReady;
}

const isInLobby = () =>
  place.tab.value === "home" && !place.match.value && !place.isDuelJourneyOpen.value && !isMatchComing.value;

/** With a little time for the lobby to appear, and nothing when the player is elsewhere by then. */
function checkLobbyIn(milliseconds: number): void {
  setTimeout(() => {
    if (isInLobby()) checkLobby(isInLobby);
  }, milliseconds);
}

/** By which the tutorial knows those that it speaks of. */
export const tutorialNames: Partial<Record<Tab, string>> = {
  collection: "CollectionTab",
  achievements: "AchievementsTab",
  events: "EventsTab",
  leagues: "LeaguesTab",
};

export function switchTab(tab: Tab): void {
  const id = tutorialNames[tab];
  if (id) services.ftueEvents.emit({ type: "ButtonClicked", id });
  place.tab.value = tab;
  if (tab === "home") checkLobbyIn(300);
}

// What the match page asks for. Where nobody is found, the player is back in the lobby.

export async function startNewGame(): Promise<void> {
  playOn(await findBotMatch("MainPage"));
}

export async function startRematch(): Promise<void> {
  const { opponent, matchId } = place.match.peek() ?? {};
  if (!opponent?.playerId) return startNewGame();
  playOn(await findRematch("MainPage", opponent, matchId));
}

function playOn(match: MatchToPlay | null): void {
  if (match) openMatch(match);
  else leaveMatch();
}

export function leaveMatch(): void {
  if (openTutorialMatch()) return;
  const wasDuelJourney = place.match.peek()?.isDuelJourney;
  batch(() => {
    place.match.value = null;
    if (!wasDuelJourney) return checkLobbyIn(500);
    place.tab.value = "events";
    place.isDuelJourneyOpen.value = true;
  });
}

export function startDuelJourneyMatch(
  opponent: OpponentInfo,
  matchId: string,
  botDifficultyEtid: string,
): void {
  window.__djBotDifficultyEtid = botDifficultyEtid;
  openMatch({ opponent, matchId, isDuelJourney: true });
}
