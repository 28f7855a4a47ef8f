/*
 * Tells the player that the gems don't suffice. The caller owns the open signal: setting it to
 * true shows the dialog, and the button sets it back to false, so the same instance can be shown
 * again.
 */
import type { Signal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import styles from "./dialogs.module.css";

export const OutOfGemsDialog = ({ open }: { open: Signal<boolean> }) => (
  <Dialog
    open={open}
    title={Loc.get("Shop", "out_of_gems_title")}
    analyticsName="out_of_coins"
    footer={
      <Button look="primary" wide onClick={() => (open.value = false)}>
        {Loc.get("App", "buttontext_ok")}
      </Button>
    }
  >
    <img class={styles.picture} src={RESOURCE_ICONS.gem} alt="" width={96} height={96} />
    <p>{Loc.get("Shop", "out_of_gems_body")}</p>
  </Dialog>
);
