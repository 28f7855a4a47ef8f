import { computed, signal } from "@preact/signals";
import { Log } from "../../core/log";
import { within } from "../../core/pause";
import { services } from "../../core/services";
import type { MatchAnswer } from "../../live/matches/matchCommands";
import { findOpponent } from "../../match/opponentInfo";
import type { OpponentInfo } from "../../match/rules/opponents";
import { graphics } from "../../platform/graphics";
import { gameState } from "../../simulation/gameState";

/** What the match page opens with. Without an id the match is still being made; without an opponent it picks one. */
export interface MatchToPlay {
  opponent?: OpponentInfo;
  matchId?: string;
}

/** Nobody waits longer for a match. One that is found later is in the list. */
const PATIENCE_MS = 8000;

const searches = signal(0);

/** A match is being found: the player is as good as gone from the lobby. */
export const isMatchComing = computed(() => searches.value > 0);

/** The player asked for a match, and has too many open ones to get it. */
export const hasTooManyMatches = signal(false);

/** The player asked for a match, and this browser draws none. */
export const hasNoGraphics = signal(false);

/** Nothing when no match comes of it. `request` names in the log who asked for what. */
export async function askForMatch(
  request: string,
  ask: () => Promise<MatchAnswer | undefined>,
): Promise<MatchAnswer | null> {
  // Else the service would make a match that nobody can play.
  if (graphics.areMissing.peek()) {
    hasNoGraphics.value = true;
    return null;
  }
  searches.value++;
  try {
    const answer = await within(PATIENCE_MS, ask());
    if (answer?.successful) return answer;
    Log.Warn(`${request} failed — errorCode=${answer?.errorCode}`);
    hasTooManyMatches.value = services.match.isFull;
  } catch (error) {
    Log.Warn(`${request} error: ${error}`);
  } finally {
    searches.value--;
  }
  return null;
}

/** For so many games the player meets opponents with a picture of their own. */
const GAMES_WITH_PICTURES = 5;

/** A new match against whoever the service finds; nothing when it finds nobody. `asker` is named in the log. */
export async function findBotMatch(asker: string): Promise<MatchToPlay | null> {
  const answer = await askForMatch(`[${asker}] findMatch`, () =>
    services.match.findMatch({
      isBotMatch: true,
      isActiveMatch: true,
      requireNotCanned: gameState.player.playerStats.gamesStarted < GAMES_WITH_PICTURES,
    }),
  );
  if (!answer) return null;
  const matchId = answer.newMatch?.uniqueId;
  Log.Info(`[${asker}] bot match found — matchId=${matchId ?? "queued"}`);
  return { opponent: findOpponent(answer.matchProfiles), matchId };
}

/** The same opponent once more. */
export async function findRematch(
  asker: string,
  opponent: OpponentInfo,
  rematchId = "",
): Promise<MatchToPlay | null> {
  const answer = await askForMatch(`[${asker}] rematch createCustomMatch`, () =>
    services.match.createCustomMatch({
      opponentPlayerId: opponent.playerId,
      isBotMatch: true,
      source: "rematch",
      rematchId,
    }),
  );
  return answer?.newMatch ? { opponent, matchId: answer.newMatch.uniqueId } : null;
}
