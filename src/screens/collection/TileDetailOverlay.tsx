/*
 * Shows the die in `shownTile` on a full-screen page, which is open as long as there is one. Below
 * the die stand either the actions or, while an upgrade is celebrated, the stages of that
 * celebration. The tile module holds this state and carries out equipping and upgrading; the
 * components here render what it holds and call it. A player who can't pay is sent on through
 * `onPoor`.
 */
import { Loc } from "../../core/texts/loc";
import { KnownETs } from "../../schema/knownTemplates";
import { playerChanges } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { DicePreview } from "../../ui/dice/DicePreview";
import { FullScreenPage } from "../../ui/FullScreenPage";
import { Icon } from "../../ui/icons";
import { CloseButton } from "../../ui/Page";
import { ProgressBar } from "../../ui/ProgressBar";
import { ResourceWidget } from "../../ui/playerWidgets";
import { RESOURCE_ICONS, resourceName } from "../../ui/resourceIcons";
import styles from "./TileDetailOverlay.module.css";
import { canAffordUpgrade, closeTile, endCelebration, equipTile, shownTile, upgradeTile } from "./tileDetail";
import type { TileDetail } from "./tileSets";

const text = (key: string, values?: Record<string, string | number>) => Loc.get("Collection", key, values);

/** One die from all sides, to be put on or upgraded. */
export function TileDetailOverlay({ onPoor }: { onPoor: () => void }) {
  const tile = shownTile.value;
  // Undefined both without a die and without a celebration. "growing" hides the shine and the name
  // of the new level, and "over" brings the button.
  const stage = tile?.celebration;
  // The die is keyed by its etid, so another one gets a fresh preview, while an upgrade keeps the
  // preview and changes its level. A die that isn't owned is drawn at level 0.
  return (
    <FullScreenPage open={tile !== null} label={tile?.name ?? ""} class={stage ? styles.celebrating : ""}>
      <header class={styles.header}>
        <ResourceWidget etid={KnownETs.TileUpgrade} />
        <CloseButton onClick={closeTile} />
      </header>
      {tile && (
        <>
          <div class={styles.title}>
            <h1>{tile.name}</h1>
            <p>{tile.levelName}</p>
          </div>
          <div class={styles.stage}>
            <div key={tile.etid} class={`${styles.dice} ${tile.owned ? "" : styles.missing}`}>
              <DicePreview
                modelUrl="/assets/dice-skins/dice.glb"
                textureUrl={tile.textureUrl}
                bodyColor={tile.bodyColor}
                dotsColor={tile.dotsColor}
                thumbUrl={tile.thumbUrl}
                size={250}
                upgradeLevel={tile.owned ? tile.level : 0}
              />
            </div>
            {!tile.owned && <img class={styles.lock} src="/assets/common/lock.svg" alt="" />}
            {stage && stage !== "growing" && <div class={styles.shine} />}
          </div>
          <footer class={styles.footer}>
            {stage ? <Celebration tile={tile} stage={stage} /> : <Actions tile={tile} onPoor={onPoor} />}
          </footer>
        </>
      )}
    </FullScreenPage>
  );
}

/**
 * The level's name appears once the growing has ended, and the button to go on only at "over", so
 * the celebration can't be ended from here before that.
 */
const Celebration = ({ tile, stage }: { tile: TileDetail; stage: string }) => (
  <>
    {stage !== "growing" && <p class={styles.levelReached}>{tile.levelName}</p>}
    {stage === "over" && (
      <Button look="primary" size="large" data-back onClick={endCelebration}>
        {Loc.get("App", "buttontext_continue")}
      </Button>
    )}
  </>
);

/**
 * An owned die offers an upgrade until it has its highest level, and can be put on unless it is
 * worn already. One that isn't owned shows its parts instead, if it needs any.
 */
function Actions({ tile, onPoor }: { tile: TileDetail; onPoor: () => void }) {
  playerChanges.value;
  const { owned, equipped, maxLevel, upgradeCost, partsOwned, partsNeeded } = tile;
  // The button can be pressed without enough to pay, and then leads away. The overlay closes
  // first, so it doesn't stay open over the place that `onPoor` goes to.
  const upgrade = () => {
    if (canAffordUpgrade(tile)) return upgradeTile(tile);
    closeTile();
    onPoor();
  };
  // Kept from going below zero when the player has more parts than needed: 12 of 10 gives 0. With
  // 9 of 10 it gives 1, which takes the singular hint.
  const missing = Math.max(0, partsNeeded - partsOwned);
  return (
    <>
      {owned && !maxLevel && (
        <Button look={canAffordUpgrade(tile) ? "buy" : "unaffordable"} haptic="medium" onClick={upgrade}>
          {text("btn_upgrade")}
          <img
            src="/assets/currency/TileUpgradeIcon.png"
            alt={resourceName(RESOURCE_ICONS.coin)}
            width={30}
            height={30}
          />
          {upgradeCost}
        </Button>
      )}
      {!owned && partsNeeded > 0 && (
        <div class={styles.parts}>
          <ProgressBar
            of={tile.name}
            value={partsOwned}
            max={partsNeeded}
            label={text("tile_parts_progress", { owned: partsOwned, needed: partsNeeded })}
          />
          <p>{text(missing === 1 ? "tile_parts_hint_singular" : "tile_parts_hint", { parts: missing })}</p>
        </div>
      )}
      {owned && !equipped && (
        <Button look="primary" size="large" haptic="medium" onClick={() => equipTile(tile)}>
          {text("btn_equip")}
        </Button>
      )}
      {owned && equipped && (
        <p class={styles.equipped}>
          <Icon name="check" /> {text("btn_equipped")}
        </p>
      )}
    </>
  );
}
