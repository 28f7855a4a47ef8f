/*
 * Asks whether to go on with a duel journey match or to concede it. The dialog has no close button
 * and can't be dismissed, so one of the two callbacks has to be chosen. It is open from its first
 * render.
 */
import { useSignal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import styles from "./dialogs.module.css";

const text = (key: string) => Loc.get("Events", key);

interface DuelJourneyConcedeDialogProps {
  onResume(): void;
  onConcede(): void;
}

/** Whoever leaves a match of the duel journey loses it. */
export function DuelJourneyConcedeDialog({ onResume, onConcede }: DuelJourneyConcedeDialogProps) {
  const open = useSignal(true);
  // Wraps a callback for a button: the dialog closes first, then the callback runs. The signal
  // isn't set to true again here, so asking a second time takes a new mount.
  const answer = (callback: () => void) => () => {
    open.value = false;
    callback();
  };
  return (
    <Dialog
      open={open}
      title={text("duel_journey_concede_title")}
      showCloseButton={false}
      dismissable={false}
      footer={
        <>
          <Button look="primary" data-back onClick={answer(onResume)}>
            {text("duel_journey_resume_match")}
          </Button>
          <Button look="delete" onClick={answer(onConcede)}>
            {text("duel_journey_concede_button")}
          </Button>
        </>
      }
    >
      <p>{text("duel_journey_concede_body")}</p>
      <img class={styles.picture} src="/assets/common/heart.svg" alt="" width={72} height={72} />
      <p>{text("duel_journey_concede_confirm")}</p>
    </Dialog>
  );
}
