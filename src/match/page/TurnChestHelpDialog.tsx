/*
 * Explains the chest of the top bar: the kinds there are, how many ships each takes and how far
 * the player has come. The dialog is only a frame around the content, which reads progress from
 * the turn chest and the goals from the service's tuning list. The caller owns the open signal,
 * and the button sets it to false.
 */
import type { Signal } from "@preact/signals";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { ProgressBar } from "../../ui/ProgressBar";
import { Chest } from "../../ui/Reward";
import styles from "./TurnChestHelpDialog.module.css";
import { readTurnChest } from "./turnChest";

const text = (key: string, params?: Record<string, string>) => Loc.get("PlatformGame", key, params);

/** Of the podium on which a chest stands. */
const PODIUMS: Record<string, { height: string; background: string }> = {
  wood: { height: "3rem", background: "#8B6914" },
  silver: { height: "5rem", background: "#9CA3AF" },
  gold: { height: "7rem", background: "#D4A017" },
};

/** What the chest in the top bar is about. */
export function TurnChestHelpDialog({ open }: { open: Signal<boolean> }) {
  return (
    <Dialog
      open={open}
      title={text("chest_help_title")}
      showCloseButton={false}
      analyticsName="chest_help"
      footer={
        <Button look="primary" onClick={() => (open.value = false)}>
          {text("chest_help_got_it")}
        </Button>
      }
    >
      <Content />
    </Dialog>
  );
}

/**
 * Kept apart from the dialog so that progress and tuning are read only when the dialog renders its
 * children.
 */
function Content() {
  // This chestType is the one the player is filling now and belongs to the progress bar at the
  // end; inside the podium list the name is shadowed by the type of each entry.
  const { progress, threshold, chestType } = readTurnChest();
  return (
    <div class={styles.help}>
      <p>{text("chest_help_desc")}</p>
      <div class={styles.podiums}>
        {services.turnProgressChest.tuningList.map(({ chestType, goal }) => {
          // A type without a podium of its own borrows the height, colour and text of wood. The
          // chest picture still gets the real type.
          const type = chestType in PODIUMS ? chestType : "wood";
          return (
            <div key={chestType}>
              <Chest type={chestType} size={72} />
              <div class={styles.podium} style={PODIUMS[type]} />
              <b>{text(`chest_help_${type}`)}</b>
              <small>{text("chest_help_goal", { ships: goal.toLocaleString(Loc.language) })}</small>
            </div>
          );
        })}
      </div>
      <div class={styles.progress}>
        <ProgressBar
          of={text("chest_help_title")}
          value={progress}
          max={threshold}
          label={`${progress.toLocaleString(Loc.language)}/${threshold.toLocaleString(Loc.language)}`}
          color="brass"
        />
        <Chest type={chestType} size={44} />
      </div>
      <small>{text("chest_help_reset")}</small>
      <h3>{text("chest_help_exclusive_title")}</h3>
      <p>{text("chest_help_exclusive_desc")}</p>
    </div>
  );
}
