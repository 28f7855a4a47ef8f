/*
 * Shows the dice skins by set, each die with its progress, and opens the detail overlay for the
 * one that is pressed. The sections are built anew from the player's state on each render, but
 * only as many are drawn as `setsShown` allows, which grows by one after each paint. While the
 * cosmetics feature is closed, a notice takes their place. The overlay is always mounted and
 * learns of its die through `openTile` and `closeTile`; when the player can't afford an upgrade,
 * it leads them to the shop.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Stats, StatsAction } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { showCollectionLevelDialog } from "../../live/dialogRequests";
import { painted } from "../../platform/idle";
import { KnownETs } from "../../schema/knownTemplates";
import { isFeatureOpen } from "../../simulation/featureGate";
import { gameState } from "../../simulation/gameState";
import { playerChanges } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { getTileSetIcon } from "../../ui/dice/tileSetLook";
import { useHighlight } from "../../ui/FtueHighlightable";
import { Badge, Ribbon } from "../../ui/marks";
import { EmptyState, PageHeader, ScrollingPage } from "../../ui/Page";
import { ProgressBar } from "../../ui/ProgressBar";
import { CollectionLevelBadge } from "../../ui/playerWidgets";
import styles from "./CollectionPage.module.css";
import { TileDetailOverlay } from "./TileDetailOverlay";
import { closeTile, openTile } from "./tileDetail";
import { buildTileSetSections, type TileCard, type TileSetSection } from "./tileSets";

interface CollectionPageProps {
  onNavTo(tab: "shop"): void;
}

/** They fill a phone. The others come one by one, so that the page answers meanwhile. */
const FIRST_SETS = 3;

/** All dice skins there are, and how far the player is with them. */
export function CollectionPage({ onNavTo }: CollectionPageProps) {
  // Subscribes the page to the player, so a die that was just equipped or upgraded shows it.
  playerChanges.value;
  const isOpen = isFeatureOpen(KnownETs.FeatureCosmetics);
  // No sections are built while the feature is closed, which also keeps the effect below from
  // counting up.
  const sections = isOpen ? buildTileSetSections() : [];
  const setsShown = useSignal(FIRST_SETS);
  // Counts one view per visit. The returned `closeTile` runs when the player leaves the page, so
  // that no die is still open when they come back.
  useEffect(() => {
    Stats.Count(StatsAction.tiles_tab_viewed);
    return closeTile;
  }, []);
  // Each step waits for a paint and then raises the signal, which runs the effect again. With five
  // sets the count goes 3, 4, 5 and stops there.
  useEffect(() => {
    if (setsShown.value < sections.length) painted().then(() => setsShown.value++);
  }, [setsShown.value]);
  return (
    <ScrollingPage
      head={
        <PageHeader
          title={Loc.get("Collection", "page_title_collection")}
          right={isOpen && <CollectionLevelButton />}
        />
      }
    >
      {isOpen ? (
        sections.slice(0, setsShown.value).map((section) => <TileSet key={section.etid} {...section} />)
      ) : (
        <EmptyState>{Loc.get("App", "coming_soon_exclamation")}</EmptyState>
      )}
      <TileDetailOverlay onPoor={() => onNavTo("shop")} />
    </ScrollingPage>
  );
}

function CollectionLevelButton() {
  playerChanges.value;
  // The collection level is kept as a resource in the player's wallet.
  const level = gameState.player.getWalletBalance(KnownETs.CollectionLevel);
  // The tutorial hears of the press first, then its elevation is flushed if there is a handler for
  // that, and only then the dialog is asked for.
  const openLadder = () => {
    services.ftueEvents.emit({ type: "ButtonClicked", id: "CollectionLevelWidget" });
    services.ftue.flushElevation?.();
    return showCollectionLevelDialog("collection_tab");
  };
  return (
    <div ref={useHighlight<HTMLDivElement>("CollectionLevelWidget")}>
      <Button
        look="plain"
        class={styles.level}
        aria-label={`${Loc.get("Collection", "collection_level_title")}: ${level}`}
        onClick={openLadder}
      >
        <CollectionLevelBadge claimableCount={services.collectionLevel.getClaimableCount(gameState.player)} />
      </Button>
    </div>
  );
}

/**
 * A locked set still shows its dice, but passes the lock on to each of them, which disables their
 * buttons.
 */
const TileSet = ({ etid, name, unlocked, tiles }: TileSetSection) => (
  <section class={`${styles.set} ${unlocked ? "" : styles.locked}`}>
    <h2>
      <img src={getTileSetIcon(etid)} alt="" width={34} height={34} />
      {name}
      {!unlocked && (
        <Badge tone="plain">
          <img src="/assets/common/lock.svg" alt="" width={12} height={12} />
          {Loc.get("Collection", "tile_set_locked")}
        </Badge>
      )}
    </h2>
    <div class={styles.tiles}>
      {tiles.map((tile) => (
        <Tile key={tile.etid} tile={tile} isLocked={!unlocked} />
      ))}
    </div>
  </section>
);

/**
 * The progress bar is left out for a die that is owned, locked or needs no parts. With 3 of 10
 * parts in an unlocked set it is drawn at 3 of 10.
 */
function Tile({ tile, isLocked }: { tile: TileCard; isLocked: boolean }) {
  const { name, owned, equipped, partsOwned, partsNeeded, thumbUrl } = tile;
  // Conditions that don't hold leave false or undefined in the list, which the filter drops before
  // the names are joined.
  const looks = [styles.tile, owned && styles.owned, equipped && styles.equipped];
  return (
    <Button
      look="plain"
      class={looks.filter(Boolean).join(" ")}
      disabled={isLocked}
      onClick={() => openTile(tile)}
    >
      {equipped && <Ribbon tone="kelp">{Loc.get("Collection", "btn_equipped")}</Ribbon>}
      {thumbUrl ? <img src={thumbUrl} alt="" loading="lazy" /> : <span class={styles.noPicture} />}
      {isLocked && <img class={styles.lock} src="/assets/common/lock.svg" alt="" width={18} height={18} />}
      <span class={styles.name}>{name}</span>
      {!isLocked && !owned && partsNeeded > 0 && (
        <ProgressBar of={name} value={partsOwned} max={partsNeeded} />
      )}
    </Button>
  );
}
