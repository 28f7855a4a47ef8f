/*
 * Finds the next scripted match from the number already played and puts its state, player ids and
 * config on window, where the match screen picks them up. Asking whether one is pending changes
 * nothing; only the setup writes. Both answer false instead of throwing when the content cannot be
 * read.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import type { FtueMatchTuning } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { createMatchGameState } from "../rules/matchState";
import { readFtueMatchConfig } from "../rules/scriptedMatch";

/** The scripted matches that the player has not finished yet, the next one first. */
function pendingMatches(): FtueMatchTuning[] {
  const tuning = services.content.getTemplateById(KnownETs.GlobalTuning)?.components.globalTuning;
  // The count of matches played serves as the index of the next. Of three matches, one played
  // leaves the last two, and three played leave none.
  return tuning?.ftueTuning.slice(gameState.player.proto.ftueMatchesPlayed) ?? [];
}

export function hasPendingFtue(): boolean {
  try {
    return pendingMatches().length > 0;
  } catch {
    return false;
  }
}

/** Hands the next scripted match to the match screen. False when none is left, or when its content is missing. */
export function setupFtueMatch(opponentId = 99_999): boolean {
  try {
    const next = pendingMatches()[0];
    if (!next) return false;
    const tuning = services.content.getTemplateById(next.matchTuningEtid)?.components.matchTuning;
    if (!tuning) {
      Log.Warn(`[FtueMatchSetup] match tuning not found: ${next.matchTuningEtid}`);
      return false;
    }
    // Everything that can fail on bad tuning is read before window is touched, so an error here
    // leaves the earlier values in place.
    const config = readFtueMatchConfig(tuning);
    // Without a loaded profile the player takes part as 0.
    const myId = services.social.currentProfile?.playerId ?? 0;
    // The ids passed here must be the same as those in __matchPlayerIds below, since they tell
    // whose side is whose.
    window.__matchGameState = createMatchGameState("ftue", myId, opponentId);
    window.__matchPlayerIds = { myId, opponentId };
    window.__ftueMatchConfig = config;
    const { opponentFtueMatchShipLayout, curatedTurns, opponentCuratedTurnResults } = config;
    Log.Info(
      `[FtueMatchSetup] FTUE set up: ships=${opponentFtueMatchShipLayout.length}, turns=${curatedTurns.length}, opponentResults=${opponentCuratedTurnResults.length}`,
    );
    return true;
  } catch (error) {
    Log.Warn(`[FtueMatchSetup] error: ${error}`);
    return false;
  }
}
