/*
 * Adds up the parts of a dice skin and, once there are enough, hands over the skin at level 1 and
 * raises the collection level through the wallet.
 */
import { create } from "@bufbuild/protobuf";
import { services } from "../core/services";
import {
  CosmeticsStateSchema,
  type Player as PlayerState,
  TileStyleStateSchema,
} from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import { markPlayerChanged } from "./playerChanges";
import { getPermanentResourceValue, setResourceValue } from "./wallet";

/** True when these parts complete the dice skin. One that the player owns only gathers parts. */
export function grantTilePart(
  state: PlayerState,
  tileId: number,
  parts: number,
  collectionLevelIncrease: number,
): boolean {
  state.cosmeticsState ??= create(CosmeticsStateSchema);
  const cosmetics = state.cosmeticsState;
  const held = (cosmetics.tilePartsByTileEtid[tileId] ?? 0) + parts;
  // Stored before the checks below, so the parts count even when the answer is false.
  cosmetics.tilePartsByTileEtid[tileId] = held;
  markPlayerChanged();
  const needed = services.content.getTemplateById(tileId)?.components.tileStyle?.numTileParts ?? 0;
  // With 4 needed, 3 parts give false and 1 more gives true. A template without tileStyle needs 0
  // and is never completed.
  if (needed <= 0 || held < needed || cosmetics.tileStates[tileId]) return false;
  cosmetics.tileStates[tileId] = create(TileStyleStateSchema, { level: 1 });
  const level = getPermanentResourceValue(state, KnownETs.CollectionLevel);
  setResourceValue(state, KnownETs.CollectionLevel, level + collectionLevelIncrease);
  return true;
}
