/*
 * Finds the name and icon of a dice set in the game content. An id without a template still gets a
 * numbered name and the default icon.
 */
import { services } from "../../core/services";
import { contentText } from "../../core/texts/loc";

/** What players call a set of dice. */
export function getTileSetName(etid: number): string {
  const template = services.content.getTemplateById(etid);
  if (!template) return `Tile Set #${etid}`;
  return contentText(template.components.tileSet?.name) || template.entityTemplateId;
}

export const getTileSetIcon = (etid: number) =>
  services.content.getTemplateById(etid)?.components.asset?.icon?.path ||
  "/assets/tile_sets/tileset_icon_default.png";
