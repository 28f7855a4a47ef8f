/*
 * Sums up part grants by dice skin and joins each sum with the skin's template, the player's
 * cosmetics and its drawing details. Call it after the rewards have reached the game state: the
 * owned count is taken from there as it is, without adding the grants.
 */
import type { ContentTemplate } from "../../core/content/contentManager";
import { services } from "../../core/services";
import { contentText } from "../../core/texts/loc";
import type { TilePartDisplay } from "../../live/dialogRequests";
import type { RewardGrantView } from "../../monetization/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { gameState } from "../../simulation/gameState";
import { getDiceRendering } from "./diceRendering";

/** What players call a dice skin. */
export const getTileName = ({ components, entityTemplateId }: ContentTemplate): string =>
  contentText(components.tileStyle?.name) || entityTemplateId;

/** What the parts among some rewards mean for each dice skin. The player has got them before. */
export function buildTilePartDisplayInfos(grants: readonly RewardGrantView[]): TilePartDisplay[] {
  // A map keeps the order of insertion, so skins appear in the order of their first grant.
  const partsByTile = new Map<number, number>();
  for (const { grantType, grantSubjectId, grantAmount } of grants) {
    if (grantType !== GrantType.TilePartGrant) continue;
    partsByTile.set(grantSubjectId, (partsByTile.get(grantSubjectId) ?? 0) + grantAmount);
  }
  return [...partsByTile].flatMap(([tileEtid, partsGranted]) => {
    const template = services.content.getTemplateById(tileEtid);
    // An empty list makes `flatMap` leave the skin out, for an unknown id as for a template that
    // isn't a dice skin.
    if (!template?.components.tileStyle) return [];
    const { tilePartsByTileEtid = {}, tileStates = {} } = gameState.player.cosmeticsState ?? {};
    const rendering = getDiceRendering(template);
    // A stored count of 0 stays 0, and a missing one gives way to the parts granted here. A needed
    // number that is missing or 0 becomes 1. With 5 granted, 9 stored and 9 needed, the player
    // owns 9 of 9.
    return {
      tileEtid,
      tileName: getTileName(template),
      partsGranted,
      partsOwnedAfter: tilePartsByTileEtid[tileEtid] ?? partsGranted,
      partsNeeded: template.components.tileStyle.numTileParts || 1,
      unlocked: tileEtid in tileStates,
      thumbUrl: rendering.thumbUrl,
      textureUrl: rendering.textureUrl,
      bodyColor: rendering.diceBodyColor,
      dotsColor: rendering.diceDotsColor,
    };
  });
}
