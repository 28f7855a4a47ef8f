import type { Signal } from "@preact/signals";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { openShopDialog, ShoppingContext } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { Button } from "../../screens/common/Button";
import { Dialog } from "../../screens/common/Dialog";
import { playSfx } from "../../screens/common/pressFeedback";
import { useBusy } from "../../screens/common/useBusy";
import { createGrantResourceCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { changeAsOne } from "../../simulation/playerChanges";
import { getKeepStreakCost, isRvOptionAvailable } from "../rules/streakOffer";
import { readKeepStreakTuning } from "../tuning";
import styles from "./KeepStreakDialog.module.css";

interface KeepStreakDialogProps {
  /** The streak that the player has just lost. */
  prevWinStreak: number;
  open: Signal<boolean>;
  onDone(kept: boolean): void;
}

const text = (key: string) => Loc.get("PlatformGame", key);

/** After a defeat: the streak can be had back for gems, or for a video while it is cheap. */
export function KeepStreakDialog({ prevWinStreak, open, onDone }: KeepStreakDialogProps) {
  const { busy, run } = useBusy();
  const tuning = readKeepStreakTuning();
  const { image, gemCost } = getKeepStreakCost(prevWinStreak, tuning);

  const end = (kept: boolean) => {
    open.value = false;
    onDone(kept);
  };
  const keepBy = (pay: () => Promise<boolean>) => () =>
    run(async () => {
      if (!(await pay())) return;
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
          <Button look="primary" haptic="heavy" disabled={busy} onClick={keepBy(() => payGems(gemCost))}>
            <img src="/assets/currency/GemIcon.png" alt="" width={30} height={30} />
            {gemCost}
          </Button>
          {isRvOptionAvailable(gemCost, tuning) && (
            <Button look="buy" haptic="heavy" disabled={busy} onClick={keepBy(watchVideo)}>
              <img src="/assets/currency/RVIcon.svg" alt="" width={26} height={26} />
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
        <img src={image} alt={`Streak ${prevWinStreak}`} width={120} height={120} />
        <span>{prevWinStreak}</span>
      </div>
      <p class={styles.broken}>{text("keep_streak_broken")}</p>
    </Dialog>
  );
}

async function payGems(cost: number): Promise<boolean> {
  const isShort = () => gameState.player.getResourceValueWithExpiring(KnownETs.PremiumCurrency) < cost;
  if (isShort()) {
    const { didPurchase } = await openShopDialog(ShoppingContext.PremiumCurrency);
    if (!didPurchase || isShort()) return false;
  }
  const command = createGrantResourceCommand(KnownETs.PremiumCurrency, -cost, "keep_streak");
  return (await services.simulation.enqueue(command)).successful;
}

const watchVideo = async () => (await services.adMediation.showRewardedAsync("keep_streak")).shouldReward;

function restoreStreak(streak: number): void {
  changeAsOne(() => {
    const stats = gameState.player.playerStats;
    stats.currentWinStreak = streak;
    stats.prevWinStreak = 0;
  });
  services.haptics.notification();
  playSfx(SfxId.AwardPopup);
}
