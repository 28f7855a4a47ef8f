/*
 * Shows where the player stands on the duel journey: a percentage, one mark for each level, the
 * boss, the hearts, and a single button. It keeps no state; the numbers come in as props that
 * default to 0, and where the button leads is up to onNext.
 */
import { Loc } from "../../core/texts/loc";
import { bossIconPath } from "../../live/journey/duelJourneyManager";
import { Button } from "../../ui/Button";
import { useWithoutToasts } from "../../ui/useWithoutToasts";
import styles from "./JourneyCard.module.css";

/** How far the player is on the duel journey after this match. */
export interface JourneyProgress {
  djProgress: number;
  djTotalLevels: number;
  /** Empty when the boss has no picture. */
  djBossAvatar: string;
  /**
   * Counted after this match, so a life lost in it is already gone from the number.
   */
  djLivesLeft: number;
  /** 0 when lives don't count. */
  djLivesTotal: number;
}

interface JourneyCardProps extends Partial<JourneyProgress> {
  /** In this match. */
  hasLostLife: boolean;
  /**
   * Locks the button while the way on is already under way.
   */
  isLeaving: boolean;
  onNext(): unknown;
}

export function JourneyCard({
  djProgress = 0,
  djTotalLevels = 0,
  djBossAvatar,
  djLivesLeft = 0,
  djLivesTotal = 0,
  hasLostLife,
  isLeaving,
  onNext,
}: JourneyCardProps) {
  // useGameOver stops holding toasts back after the claim, once no star is flying, but this card
  // is still up then and asks for itself.
  useWithoutToasts();
  // The fallback to 1 keeps a journey without levels at 0 instead of NaN. 3 of 8 levels give 37.5,
  // shown as 38.
  const progress = Math.round((djProgress / (djTotalLevels || 1)) * 100);
  // Also true when both numbers are missing, as 0 >= 0.
  const isComplete = djProgress >= djTotalLevels;
  return (
    <div class={styles.card}>
      <b>{Loc.get("Events", "duel_journey_progress_label", { progress })}</b>
      <div class={styles.track}>
        {Array.from({ length: djTotalLevels }, (_, level) => (
          <i key={level} class={level < djProgress ? styles.done : ""}>
            {level < djProgress && <img src="/assets/common/check.svg" alt="" width={14} height={14} />}
          </i>
        ))}
        {djBossAvatar && <img src={bossIconPath(djBossAvatar)} alt="" width={44} height={44} />}
      </div>
      {djLivesTotal > 0 && (
        <div
          class={styles.lives}
          role="img"
          aria-label={`${Loc.get("Events", "duel_journey_lives_label")}: ${djLivesLeft}/${djLivesTotal}`}
        >
          {Array.from({ length: djLivesTotal }, (_, life) => {
            // With 3 hearts in all, 1 left and a defeat, heart 0 stays plain, heart 1 is "losing"
            // because it went in this match, and heart 2 is "lost". After a win, hearts 1 and 2
            // would both be "lost".
            const look = life < djLivesLeft ? "" : hasLostLife && life === djLivesLeft ? "losing" : "lost";
            return (
              <img
                key={life}
                class={styles[look]}
                src="/assets/common/heart.svg"
                alt=""
                width={28}
                height={28}
              />
            );
          })}
        </div>
      )}
      <Button look="primary" size="large" wide disabled={isLeaving} onClick={onNext}>
        {isComplete ? Loc.get("App", "buttontext_continue") : Loc.get("Events", "duel_journey_next_level")}
      </Button>
    </div>
  );
}
