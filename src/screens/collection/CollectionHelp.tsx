/*
 * Lists four upgrade levels of a sample die, each with the name of its level and the number of
 * collection levels that reaching it brings. The numbers come from the tuning, while the die is
 * the same fixed skin in every row. The caller owns the `open` signal, and the button closes the
 * dialog by writing to it.
 */
import type { Signal } from "@preact/signals";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { DicePreview } from "../../ui/dice/DicePreview";
import styles from "./CollectionHelp.module.css";
import { getTileLevelName } from "./tileSets";

const text = (key: string, values?: Record<string, string>) => Loc.get("Collection", key, values);

/** Says what raises the collection level. */
export function CollectionHelp({ open }: { open: Signal<boolean> }) {
  // Entry 0 belongs to level 1, so a row reads `level - 1`. Where an entry is missing, level 1
  // shows 1 and the others show 0: with no tuning at all the rows read +1, +0, +0, +0.
  const increases = services.collectionLevel.collectionLevelTuning?.collectionLevelIncreases ?? [];
  return (
    <Dialog
      open={open}
      title={text("collection_help_title")}
      showCloseButton={false}
      footer={
        <Button
          look="primary"
          onClick={() => {
            // The caller sees this change as well, since it shares the signal.
            open.value = false;
          }}
        >
          {text("collection_help_got_it")}
        </Button>
      }
    >
      <p>{text("collection_help_text_01")}</p>
      <ul class={styles.levels}>
        {[1, 2, 3, 4].map((level) => (
          <li key={level}>
            <div>
              <DicePreview
                modelUrl="/assets/dice-skins/dice.glb"
                textureUrl="/assets/dice-skins/Fruit/Strawberry/DiceUV.png"
                thumbUrl="/assets/dice-skins/Fruit/Strawberry/thumb.png"
                size={85}
                upgradeLevel={level}
              />
            </div>
            {level === 1 && <img src="/assets/common/unlock.svg" alt="" width={24} height={24} />}
            <b>
              {level === 1
                ? text("collection_help_unlock")
                : text("collection_help_upgrade_to", { name: getTileLevelName(level) })}
            </b>
            <span class={styles.gain}>
              <img src="/assets/currency/CollectionLevelIcon.png" alt="" width={28} height={28} />+
              {increases[level - 1] ?? (level === 1 ? 1 : 0)}
            </span>
          </li>
        ))}
      </ul>
      <p>{text("collection_help_text_02")}</p>
    </Dialog>
  );
}
