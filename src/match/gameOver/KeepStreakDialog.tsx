/*
 * Offers a streak that was just lost back for gems or for a watched video, and tells the owner
 * through onDone how it ended. Each way to pay is a function that resolves to true or false.
 * keepBy runs it under a shared busy flag and, only on true, restores the streak and then ends the
 * dialog. Starting over skips all of that and ends with false.
 */
import type { Signal } from "@preact/signals";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { gameState } from "../../simulation/gameState";
import { changeAsOne } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { payGems } from "../../ui/payGems";
import { playSfx } from "../../ui/pressFeedback";
import { Picture, VideoIcon } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { useBusy } from "../../ui/useBusy";
import { getKeepStreakCost, isRvOptionAvailable } from "../rules/streakOffer";
import { readKeepStreakTuning } from "../tuning";
import styles from "./KeepStreakDialog.module.css";

interface KeepStreakDialogProps {
  /** The streak that the player has just lost. */
  prevWinStreak: number;
  /**
   * Shared with the owner, who sets it to true; the dialog itself sets it back to false in end.
   */
  open: Signal<boolean>;
  /**
   * Isn't called when a payment falls through, since the dialog then stays open.
   */
  onDone(kept: boolean): void;
}

const text = (key: string) => Loc.get("PlatformGame", key);

/** After a defeat: the streak can be had back for gems, or for a video while it is cheap. */
export function KeepStreakDialog({ prevWinStreak, open, onDone }: KeepStreakDialogProps) {
  // One flag locks all three buttons, so the player can't start over while a payment or a video is
  // still running.
  const { busy, run } = useBusy();
  const tuning = readKeepStreakTuning();
  const { image, gemCost } = getKeepStreakCost(prevWinStreak, tuning);

  // The dialog has no close button and can't be dismissed, so its way out leads through here. The
  // owner waits for onDone before it moves on.
  const end = (kept: boolean) => {
    open.value = false;
    onDone(kept);
  };
  // Returns a click handler; nothing is paid until that is called.
  const keepBy = (pay: () => Promise<boolean>) => () =>
    run(async () => {
      // Too few gems or a video without reward end here, and the player can choose again.
      if (!(await pay())) return;
      // Has to come before end: onDone leads on from the screen, and the streak should be back by
      // then.
      restoreStreak(prevWinStreak);
      end(true);
    });
  return (
    <Dialog
      open={open}
      title={text("keep_streak_title")}
      showCloseButton={false}
      dismissable={false}
      analyticsName="keep_streak"
      footer={
        <>
          <Button
            look="primary"
            buys
            haptic="heavy"
            disabled={busy}
            onClick={keepBy(() => payGems(gemCost, "keep_streak"))}
          >
            <Picture src={RESOURCE_ICONS.gem} size={30} />
            {gemCost}
          </Button>
          {isRvOptionAvailable(gemCost, tuning) && (
            <Button look="buy" haptic="heavy" disabled={busy} onClick={keepBy(watchVideo)}>
              <VideoIcon />
              {text("keep_streak_free")}
            </Button>
          )}
          <Button look="link" class={styles.startOver} disabled={busy} onClick={() => end(false)}>
            {text("keep_streak_start_over")}
          </Button>
        </>
      }
    >
      <p>{text("keep_streak_body")}</p>
      <div class={styles.streak}>
        <img src={image} alt={`${text("win_streak")} ${prevWinStreak}`} width={120} height={120} />
        <span>{prevWinStreak}</span>
      </div>
      <p class={styles.broken}>{text("keep_streak_broken")}</p>
    </Dialog>
  );
}

/**
 * Resolves to false when the video brought no reward, which keepBy treats like a payment that
 * failed.
 */
const watchVideo = async () => (await services.adMediation.showRewardedAsync("keep_streak")).shouldReward;

/**
 * Puts the streak back and clears the record of the lost one in a single change, so that the two
 * numbers don't part. The save comes after both, and the buzz and the sound last.
 */
function restoreStreak(streak: number): void {
  changeAsOne(() => {
    const stats = gameState.player.playerStats;
    stats.currentWinStreak = streak;
    stats.prevWinStreak = 0;
  });
  services.simulation.forceSaveNow();
  services.haptics.notification();
  playSfx(SfxId.AwardPopup);
}
