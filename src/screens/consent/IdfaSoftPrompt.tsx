import { Loc } from "../../core/texts/loc";
import { useLingering } from "../../ui/modal";
import styles from "./IdfaSoftPrompt.module.css";

/** Stands behind the tracking question of iOS and points at its "Allow". Only that question ends it. */
export function IdfaSoftPrompt({ open }: { open: boolean }) {
  if (!useLingering(open, 200)) return null;
  return (
    <div class={`${styles.layer} ${open ? "" : styles.leaving}`}>
      <div class={styles.paper}>
        <h1>{Loc.get("App", "attsoftpromptdialog_headertext", { heart: "❤️" })}</h1>
        <p>{Loc.get("App", "attsoftpromptdialog_bodytext")}</p>
        <img src="/assets/common/arrow.png" alt="" />
        <div class={styles.maker} role="img" aria-label="Zembrak">
          zembrak
        </div>
      </div>
    </div>
  );
}
