/*
 * Celebrates a beaten boss in two steps held by one signal: first a button that claims the reward,
 * then one that closes the overlay. The claim has to settle before the second button appears, and
 * closing is left to the owner through onClose.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { bossIconPath } from "../../live/journey/duelJourneyManager";
import { Button } from "../../ui/Button";
import { Cheer, FullScreenOverlay } from "../../ui/Overlay";
import { playSfx } from "../../ui/pressFeedback";
import styles from "./DuelJourneyBossDefeatedDialog.module.css";
import { claimJourney, seaOf } from "./journey";

interface DuelJourneyBossDefeatedDialogProps {
  open: boolean;
  boss: { name: string; icon: string };
  onClose(): void;
}

/** The first victory over a boss, and what it pays. */
export function DuelJourneyBossDefeatedDialog({ open, boss, onClose }: DuelJourneyBossDefeatedDialogProps) {
  const isClaimed = useSignal(false);
  useEffect(() => {
    if (!open) return;
    // The dialog stays mounted while closed, so the claimed state of an earlier victory has to be
    // cleared at every opening. Otherwise it would open with the continue button.
    isClaimed.value = false;
    playSfx(SfxId.Win);
  }, [open]);

  const claim = async () => {
    const hasGrants = await claimJourney();
    services.haptics.notification();
    // Set even when the claim brought no grants, so the player can still leave; that case is just
    // logged. If the claim rejects, this line is not reached and the claim button stays.
    isClaimed.value = true;
    if (!hasGrants) Log.Warn("[DuelJourneyBossDefeatedDialog] No grants in claim result");
  };
  const title = Loc.get("Events", "duel_journey_boss_defeated_title");
  return (
    <FullScreenOverlay open={open} label={title} confetti from={80} background={seaOf(boss.icon, 60, 40)}>
      <Cheer>{title}</Cheer>
      <img class={styles.boss} src={bossIconPath(boss.icon)} alt={boss.name} width={220} height={220} />
      <p class={styles.words}>{Loc.get("Events", "duel_journey_boss_defeated_body", { name: boss.name })}</p>
      {isClaimed.value ? (
        <Button key="continue" look="primary" size="large" data-back onClick={onClose}>
          {Loc.get("App", "buttontext_continue")}
        </Button>
      ) : (
        <Button key="claim" look="primary" size="large" busy="auto" data-back onClick={claim}>
          {Loc.get("PlatformGame", "claim")}
        </Button>
      )}
    </FullScreenOverlay>
  );
}
