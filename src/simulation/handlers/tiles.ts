/*
 * Writes the choice of dice, the dice of bots and the dice badges into the player's saved state.
 * Of these commands just `equipTile` can refuse. Setting creates a missing cosmetics state, while
 * clearing badges leaves it missing.
 */
import { create } from "@bufbuild/protobuf";
import { DAY_MS } from "../../core/timeUnits";
import { BotTilesStateSchema } from "../../schema/generated/game_pb";
import { timestampFromMs } from "../../schema/timestamp";
import { type CommandHandler, refuse } from "../commandHandler";

/** 0 takes the player's dice off again. */
export const equipTile: CommandHandler<"equipTile"> = ({ tileEtid }, { player }) => {
  // Owning a tile means having an entry in `tileStates`; without a cosmetics state the player owns
  // none.
  if (tileEtid > 0 && !player.cosmeticsState?.tileStates[tileEtid]) {
    return refuse(`Player does not own tile ${tileEtid}`);
  }
  player.ensureCosmeticsState().equippedTileEtid = tileEtid;
};

/** The dice that each bot plays with for a day. */
export const setBotTiles: CommandHandler<"setBotTiles"> = ({ botTiles }, { player, currentTime }) => {
  // A day from now. The part below a second is dropped when it is stored.
  const expiry = timestampFromMs(currentTime.getTime() + DAY_MS);
  player.proto.botTilesState = create(BotTilesStateSchema, { botTiles, expiry: { seconds: expiry.seconds } });
};

export const setTilesBadge: CommandHandler<"setTilesBadge"> = ({ tileCurrEtid }, { player }) => {
  player.ensureCosmeticsState().badgesActive[tileCurrEtid] = true;
};

/**
 * The time is noted even if there was no badge to clear.
 */
export const clearTilesBadge: CommandHandler<"clearTilesBadge"> = (_, { player, currentTime }) => {
  if (player.cosmeticsState) player.cosmeticsState.badgesActive = {};
  // In seconds, unlike the shop's timers.
  player.proto.clientTimers.clear_tiles_badge = timestampFromMs(currentTime.getTime()).seconds;
};
