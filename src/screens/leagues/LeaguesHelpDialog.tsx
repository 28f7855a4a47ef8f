/*
 * Explains the leagues in three pictured steps inside a dialog. The caller owns the signal that
 * opens it, and the button in the footer closes it by writing to that same signal.
 */
import type { Signal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { LeagueBadge } from "../../ui/levelBadges";
import { Chest } from "../../ui/Reward";
import styles from "./LeaguesHelpDialog.module.css";

const text = (key: string) => Loc.get("Leagues", key);

export const LeaguesHelpDialog = ({ open }: { open: Signal<boolean> }) => (
  <Dialog
    open={open}
    title={text("leagues_help_title")}
    showCloseButton={false}
    analyticsName="leagues_help"
    footer={
      <Button
        onClick={() => {
          // The page opens the dialog by setting this signal to true. It has to go back to false
          // here, since setting a signal to the value it already holds changes nothing and the
          // dialog could not be opened again.
          open.value = false;
        }}
      >
        {text("leagues_help_got_it")}
      </Button>
    }
  >
    <ul class={styles.steps}>
      <li>
        <div class={styles.trophies}>
          {[0, 1, 2].map((trophy) => (
            <img key={trophy} src="/assets/currency/trophy_league.png" alt="" width={56} height={56} />
          ))}
        </div>
        {text("leagues_help_text_01")}
      </li>
      <li>
        <Chest type="superdupergold" size={88} />
        {text("leagues_help_text_02")}
      </li>
      <li>
        <LeagueBadge tierId="Champion" size="sm" />
        {text("leagues_help_text_03")}
      </li>
    </ul>
  </Dialog>
);
