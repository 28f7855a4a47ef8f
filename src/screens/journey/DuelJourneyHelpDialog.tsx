/*
 * Explains the journey in three illustrated steps, whose pictures and texts are both found by the
 * step number: step 2 takes Help02.png and duel_journey_help_step2.
 */
import type { Signal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import styles from "./DuelJourneyHelpDialog.module.css";

const text = (key: string) => Loc.get("Events", key);

export const DuelJourneyHelpDialog = ({ open }: { open: Signal<boolean> }) => (
  <Dialog
    open={open}
    title={text("duel_journey_help_title")}
    showCloseButton={false}
    footer={
      <Button
        onClick={() => {
          // The signal belongs to the caller, who opens the dialog by setting it to true; writing
          // it here closes the dialog for both.
          open.value = false;
        }}
      >
        {text("duel_journey_help_got_it")}
      </Button>
    }
  >
    <ol class={styles.steps}>
      {[1, 2, 3].map((step) => (
        <li key={step}>
          <img src={`/assets/duel-journey/help/Help0${step}.png`} alt="" width={480} height={320} />
          {text(`duel_journey_help_step${step}`)}
        </li>
      ))}
    </ol>
  </Dialog>
);
