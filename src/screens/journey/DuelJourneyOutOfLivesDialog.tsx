/*
 * Offers the ways on when no lives are left: pay with gems, watch a video, or start over. Both
 * ways of paying go through one path that checks the journey, takes the payment, revives and then
 * reports. All three buttons share one busy state, so while one choice is being carried out the
 * others are disabled. The owner closes the dialog after onDone.
 */
import { useEffect, useMemo } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { payGems } from "../../ui/payGems";
import { ResourceWidget } from "../../ui/playerWidgets";
import { Picture, VideoIcon } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { useBusy } from "../../ui/useBusy";
import styles from "./DuelJourneyOutOfLivesDialog.module.css";
import { readJourney } from "./journey";

interface DuelJourneyOutOfLivesDialogProps {
  open: boolean;
  /** The journey goes on, or starts over. */
  onDone(revived: boolean): void;
}

const text = (key: string) => Loc.get("Events", key);

/** All lives are lost: the player buys new ones, or begins at the foot of the ladder. */
export function DuelJourneyOutOfLivesDialog({ open, onDone }: DuelJourneyOutOfLivesDialogProps) {
  const { duelJourney, adMediation } = services;
  const { busy, run } = useBusy();
  // Read once per opening, so the price on the button and the price charged are the same number,
  // and the video button does not come or go while the dialog is up.
  const { cost, isPayer } = useMemo(
    () => ({ cost: duelJourney.getReviveCost(), isPayer: gameState.player.isPayer }),
    [open],
  );
  useEffect(() => {
    if (open) duelJourney.logDuelJourneyViewPayToContinue(false);
  }, [open]);

  // Takes the payment as a function, not as a promise, so that nothing is charged until the check
  // inside has passed. If the journey is no longer out of lives, pay is not called; if pay gives
  // false, the lives stay at zero and the dialog stays open for another try.
  const reviveBy = (pay: () => Promise<boolean>) => () =>
    run(async () => {
      // The journey may have ended since the dialog was drawn.
      if (!readJourney().isOutOfLives || !(await pay())) return;
      await duelJourney.revive();
      duelJourney.logDuelJourneyViewPayToContinue(true);
      onDone(true);
    });
  // Costs nothing and needs no check. The reset is awaited before onDone, because the page reads
  // the journey again there and would otherwise still find it out of lives.
  const giveUp = () =>
    run(async () => {
      await duelJourney.resetState();
      duelJourney.logDuelJourneyViewPayToContinue(false);
      onDone(false);
    });
  // A video that earns no reward gives false, which reviveBy treats like a payment that failed.
  const watchVideo = async () => (await adMediation.showRewardedAsync("duel_journey_revive")).shouldReward;
  return (
    <Dialog
      open={open}
      title={text("duel_journey_out_of_lives_title")}
      showCloseButton={false}
      dismissable={false}
      footer={
        <>
          <div class={styles.gems}>
            <ResourceWidget etid={KnownETs.PremiumCurrency} />
          </div>
          <Button
            look="primary"
            buys
            haptic="heavy"
            disabled={busy}
            onClick={reviveBy(() => payGems(cost, "duel_journey_out_of_lives"))}
          >
            {text("duel_journey_revive_coin_button")}
            <Picture src={RESOURCE_ICONS.gem} size={28} />
            {cost}
          </Button>
          {!isPayer && (
            <Button look="buy" haptic="heavy" disabled={busy} onClick={reviveBy(watchVideo)}>
              <VideoIcon />
              {text("duel_journey_revive_rv_button")}
            </Button>
          )}
          <Button look="link" class={styles.giveUp} disabled={busy} onClick={giveUp}>
            {text("duel_journey_give_up_button")}
          </Button>
        </>
      }
    >
      <p>{text("duel_journey_out_of_lives_body")}</p>
      <img class={styles.heart} src="/assets/common/heart.svg" alt="" width={96} height={96} />
    </Dialog>
  );
}
