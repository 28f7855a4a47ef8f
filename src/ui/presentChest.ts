/*
 * Hands a chest to the overlay with its contents in separate groups: resources summed up, other
 * grants as they came, and tile parts as display infos. The filter leaves out the two kinds that
 * the other groups cover, so nothing appears twice.
 */
import { showChestOverlay } from "../live/dialogRequests";
import type { RewardGrantView } from "../monetization/dialogRequests";
import { GrantType } from "../schema/generated/game_pb";
import { sumByResource } from "../simulation/grantRecord";
import { buildTilePartDisplayInfos } from "./dice/tileParts";

const { ResourceGrant, TilePartGrant } = GrantType;

/** Opens a chest before the player's eyes. What it holds is theirs already. */
export const presentChest = (chestType: string, grants: readonly RewardGrantView[]) =>
  showChestOverlay(
    chestType,
    [
      ...sumByResource(grants),
      ...grants.filter(({ grantType }) => grantType !== ResourceGrant && grantType !== TilePartGrant),
    ],
    buildTilePartDisplayInfos(grants),
  );
