/*
 * Waits until the last shots have been seen, then fills the game-over overlay from three sources:
 * damage from the state, streaks and rewards from the match's end, and progress from the duel
 * journey. Whether it is shown is kept in the session's dialogs, not in the component. The order
 * of the spread props matters, as later ones win: in a tutorial match every way on leads home and
 * the rewards count as resolved.
 */
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { useWithoutToasts } from "../../ui/useWithoutToasts";
import { GameOverOverlay } from "../gameOver/GameOverOverlay";
import type { MatchEnd, MatchSession } from "../page/matchSession";
import { computeScoreboard } from "../rules/scoreboard";

/** Where the player goes from a match that is over. */
export interface WayOn {
  onHome(): unknown;
  onNewGame(): unknown;
  onRematch(): unknown;
}

/** The game-over screen for this match. It doesn't cover the last shot. */
export function MatchResult({ match, end, ...wayOn }: WayOn & { match: MatchSession; end: MatchEnd }) {
  const isShown = match.dialogs.result;
  // Toasts are held back from the end of the match until the overlay is up.
  useWithoutToasts(!isShown.value);
  useEffect(() => {
    match.shotsSeen.then(() => {
      isShown.value = true;
    });
  }, []);
  // The hooks all stand above this return, so they run in the same order whether or not the
  // overlay is shown.
  if (!isShown.value) return null;

  const { ownDamage, opponentDamage } = computeScoreboard(match.state.value!, match.myId);
  const { isFtueMatch, isDuelJourney } = match;
  return (
    <GameOverOverlay
      gameOver={end.winner}
      shipSizes={match.config.shipSizes}
      playerDamagedCount={ownDamage}
      opponentDamagedCount={opponentDamage}
      playerAvatar={match.playerAvatar}
      opponent={match.opponent}
      showWinStreak={!isFtueMatch}
      playerPreMatchStreak={end.playerStreak}
      opponentWinStreak={end.opponentStreak}
      matchRewards={end.rewards}
      rewardsResolved={end.rewardsResolved}
      isDuelJourney={isDuelJourney}
      {...(isDuelJourney && journeyProgress())}
      onClaim={() => {
        // Claiming comes first, so that `chestsOpened` is read as it is after the claim.
        match.claim();
        return match.chestsOpened;
      }}
      {...wayOn}
      {...(isFtueMatch && { rewardsResolved: true, onNewGame: wayOn.onHome, onRematch: wayOn.onHome })}
    />
  );
}

/**
 * Each value falls back to zero or an empty string, so the overlay still renders when the journey
 * has nothing to tell.
 */
function journeyProgress() {
  const { duelJourney } = services;
  const state = duelJourney.getState();
  return {
    djProgress: state?.progress ?? 0,
    djTotalLevels: duelJourney.getLevels()?.length ?? 0,
    djBossAvatar: duelJourney.getBossCharacter()?.botIcon ?? "",
    djLivesLeft: state?.livesLeft ?? 0,
    djLivesTotal: duelJourney.getTuningComponent()?.lives ?? 0,
  };
}
