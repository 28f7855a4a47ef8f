/*
 * Finds the name and icon of a tile set in the content, with a fallback for each.
 */
import { services } from "../../../core/services";
import { Loc, locSheetName } from "../../../core/texts/loc";

/** What players call a set of dice. */
export function getTileSetName(etid: number): string {
  const template = services.content.getTemplateById(etid);
  if (!template) return `Tile Set #${etid}`;
  const name = template.components.tileSet?.name;
  return name?.key ? Loc.get(locSheetName(name.sheet), name.key) : template.entityTemplateId;
}

/**
 * `||` rather than `??`, so that an empty path leads to the default icon too.
 */
export const getTileSetIcon = (etid: number) =>
  services.content.getTemplateById(etid)?.components.asset?.icon?.path ||
  "/assets/tile_sets/tileset_icon_default.png";
