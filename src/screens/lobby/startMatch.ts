import { Log } from "../../core/log";
import { within } from "../../core/pause";
import { services } from "../../core/services";
import { findOpponent } from "../../match/opponentInfo";
import type { OpponentInfo } from "../../match/rules/opponents";
import { gameState } from "../../simulation/gameState";

/** What the match page opens with. Without an id the match is still being made; without an opponent it picks one. */
export interface MatchToPlay {
  opponent?: OpponentInfo;
  matchId?: string;
}

/** Nobody waits longer for a match. One that is found later is in the list. */
const PATIENCE_MS = 8000;

/** For so many games the player meets opponents with a picture of their own. */
const GAMES_WITH_PICTURES = 5;

/** A new match against whoever the service finds; nothing when it finds nobody. `asker` is named in the log. */
export async function findBotMatch(asker: string): Promise<MatchToPlay | null> {
  try {
    const answer = await within(
      PATIENCE_MS,
      services.match.findMatch({
        isBotMatch: true,
        isActiveMatch: true,
        requireNotCanned: gameState.player.playerStats.gamesStarted < GAMES_WITH_PICTURES,
      }),
    );
    if (!answer?.successful) {
      Log.Warn(`[${asker}] findMatch failed — errorCode=${answer?.errorCode}`);
      return null;
    }
    const matchId = answer.newMatch?.uniqueId;
    Log.Info(`[${asker}] bot match found — matchId=${matchId ?? "queued"}`);
    return { opponent: findOpponent(answer.matchProfiles), matchId };
  } catch (error) {
    Log.Warn(`[${asker}] findMatch error: ${error}`);
    return null;
  }
}

/** The same opponent once more. */
export async function findRematch(
  asker: string,
  opponent: OpponentInfo,
  rematchId = "",
): Promise<MatchToPlay | null> {
  try {
    const answer = await within(
      PATIENCE_MS,
      services.match.createCustomMatch({
        opponentPlayerId: opponent.playerId,
        isBotMatch: true,
        source: "rematch",
        rematchId,
      }),
    );
    if (answer?.successful && answer.newMatch) return { opponent, matchId: answer.newMatch.uniqueId };
    Log.Warn(`[${asker}] rematch createCustomMatch failed`);
  } catch (error) {
    Log.Warn(`[${asker}] rematch error: ${error}`);
  }
  return null;
}
