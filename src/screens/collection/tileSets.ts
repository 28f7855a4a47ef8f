import type { ContentTemplate } from "../../core/content/contentManager";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { isOpenNow, meetsAll } from "../../simulation/featureGate";
import { gameState } from "../../simulation/gameState";
import { getDiceRendering, PLAIN_DICE_THUMB } from "../../ui/dice/diceRendering";
import { getTileName } from "../../ui/dice/tileParts";
import { getTileSetName } from "../../ui/dice/tileSetLook";

// Dice skins are called tiles here, as in the content and in the player's state.

/** No tile, but the white die with which everybody starts. */
const WHITE_ETID = -1;

export interface TileCard {
  etid: number;
  name: string;
  owned: boolean;
  equipped: boolean;
  partsOwned: number;
  partsNeeded: number;
  /** May be empty. */
  thumbUrl: string;
}

export interface TileSetSection {
  /** 0 for the free dice, which are no set. */
  etid: number;
  name: string;
  unlocked: boolean;
  sortPriority: number;
  tiles: TileCard[];
}

export interface TileDetail extends TileCard {
  level: number;
  /** No upgrade is left. */
  maxLevel: boolean;
  /** Empty for dice that have only one. */
  levelName: string;
  /** In coins. */
  upgradeCost: number;
  // Empty where the model keeps its own look.
  textureUrl: string;
  bodyColor: string;
  dotsColor: string;
}

const cosmetics = () => {
  const {
    equippedTileEtid = 0,
    tileStates = {},
    tilePartsByTileEtid = {},
  } = gameState.player.cosmeticsState ?? {};
  return { equippedTileEtid, tileStates, tilePartsByTileEtid };
};

const whiteTile = (): TileCard => ({
  etid: WHITE_ETID,
  name: Loc.get("Collection", "tile_default_white"),
  owned: true,
  equipped: cosmetics().equippedTileEtid <= 0,
  partsOwned: 0,
  partsNeeded: 0,
  thumbUrl: PLAIN_DICE_THUMB,
});

function buildTileCard(template: ContentTemplate): TileCard {
  const { equippedTileEtid, tileStates, tilePartsByTileEtid } = cosmetics();
  const etid = template.proto.entityTemplateId;
  return {
    etid,
    name: getTileName(template),
    owned: etid in tileStates,
    equipped: etid === equippedTileEtid,
    partsOwned: tilePartsByTileEtid[etid] ?? 0,
    partsNeeded: template.components.tileStyle?.numTileParts ?? 0,
    thumbUrl: getDiceRendering(template).thumbUrl,
  };
}

/** The free dice, then the sets: those that are open first. Premium sets show only to who has a die of theirs. */
export function buildTileSetSections(): TileSetSection[] {
  const freeTiles = [whiteTile()];
  const sections = services.content.getTemplatesByTag("TileSet").flatMap((template): TileSetSection[] => {
    const { tileSet } = template.components;
    if (!tileSet) return [];
    const { isPremiumSet, sortPriority, requirementSetMetaV2, requirementSet } = tileSet;
    const tiles: TileCard[] = [];
    for (const tile of tileSet.tileStyleEtids.flatMap((id) => services.content.getTemplateById(id) ?? [])) {
      if (!isShown(tile)) continue;
      const isFree = tile.components.tileStyle?.isDefaultTile;
      (isFree ? freeTiles : tiles).push(buildTileCard(tile));
    }
    if (tiles.length === 0 || (isPremiumSet && !tiles.some(({ owned }) => owned))) return [];
    return [
      {
        etid: template.proto.entityTemplateId,
        name: getTileSetName(template.proto.entityTemplateId),
        unlocked: isOpenNow(requirementSetMetaV2 ?? requirementSet),
        sortPriority,
        tiles,
      },
    ];
  });
  sections.sort((a, b) => Number(b.unlocked) - Number(a.unlocked) || a.sortPriority - b.sortPriority);
  const free = { etid: 0, name: Loc.get("Collection", "default_tiles_header"), tiles: freeTiles };
  return [{ ...free, unlocked: true, sortPriority: -1 }, ...sections];
}

/** What the player owns they see, whatever is asked of others. */
function isShown({ proto, components: { tileStyle } }: ContentTemplate): boolean {
  if (!tileStyle) return false;
  return proto.entityTemplateId in cosmetics().tileStates || meetsAll(tileStyle.visibleRequirements);
}

/** What players call a level: "Glowing", for example. */
export const getTileLevelName = (level: number) => Loc.get("Collection", `tile_level_${level}`);

/** Nothing for what is no tile. */
export function buildTileDetail(etid: number): TileDetail | undefined {
  const oneLevel = { level: 1, maxLevel: true, levelName: "", upgradeCost: 0 };
  if (etid <= 0) return { ...whiteTile(), ...oneLevel, textureUrl: "", bodyColor: "", dotsColor: "" };
  const template = services.content.getTemplateById(etid);
  const tileStyle = template?.components.tileStyle;
  if (!tileStyle) return undefined;
  const { textureUrl, diceBodyColor: bodyColor, diceDotsColor: dotsColor } = getDiceRendering(template);
  const tile = { ...buildTileCard(template), textureUrl, bodyColor, dotsColor };
  if (tileStyle.isDefaultTile) return { ...tile, ...oneLevel };

  const level = cosmetics().tileStates[etid]?.level ?? 1;
  const levels = services.collectionLevel.collectionLevelTuning?.collectionLevelIncreases.length ?? 0;
  const maxLevel = level >= levels || tileStyle.isExclusiveTile;
  const upgrade = tile.owned && !maxLevel ? tileStyle.upgradeLevels[level - 1] : undefined;
  return {
    ...tile,
    level,
    maxLevel,
    levelName: Loc.get("Collection", "tile_level_name", { level, name: getTileLevelName(level) }),
    upgradeCost: upgrade?.tileUpgradeCurrencyCost ?? 0,
  };
}
