/*
 * Sells a dice style or its next level for a resource, and raises the player's collection level by
 * a tuned amount. All lookups and the price check come before the first change, so a refusal costs
 * the player nothing. The result carries the rise in collection level, which may be 0.
 */
import { create } from "@bufbuild/protobuf";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { TileStyleStateSchema } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { type CommandHandler, refuse } from "../commandHandler";

/** Dice that the player owns rise by a level; others become theirs. Both raise their collection level. */
export const buyOrUpgradeTile: CommandHandler<"buyOrUpgradeTile"> = (
  { tileEtid },
  { player, currentTime },
) => {
  const componentsOf = (id: number) => services.content.getTemplateById(id)?.components;
  const tuning = componentsOf(KnownETs.CollectionLevelTuning)?.collectionLevelTuning;
  if (!tuning) return refuse("collection level tuning not found");
  const tile = componentsOf(tileEtid)?.tileStyle;
  if (!tile) return refuse("bad tile id");
  const tileSet = componentsOf(tile.tileSetEtid)?.tileSet;
  if (!tileSet) return refuse("bad tile set id");

  const owned = player.cosmeticsState?.tileStates[tileEtid];
  const level = owned?.level ?? 0;
  // `upgradeLevels[0]` leads from level 1 to level 2. Dice not yet owned have level 0, so the
  // index is -1 and finds nothing: no upgrade then means an unlock. With three entries, level 4 is
  // the highest.
  const upgrade = tile.upgradeLevels[level - 1];
  if (owned && !upgrade) return refuse("max upgrade level");
  // Upgrades all cost the same resource. An unlock takes the dice's own currency if set, else that
  // of its set.
  const currency = upgrade ? KnownETs.TileUpgrade : tile.overrideTileCurrency || tileSet.tileSetCurrencyEtid;
  const cost = upgrade ? upgrade.tileUpgradeCurrencyCost : tile.unlockCost;
  if (!componentsOf(currency)) {
    return refuse(upgrade ? "tile upgrade resource not found" : "currency template not found");
  }
  // Amounts that will expire count towards the price too.
  if (player.getResourceValueWithExpiring(currency, currentTime) < cost) {
    return refuse(upgrade ? "cant afford tile upgrade" : "cant afford tile unlock");
  }

  player.grantResource(currency, -cost, currentTime, upgrade ? "UpgradeTile" : "UnlockTile");
  player.ensureCosmeticsState().tileStates[tileEtid] = create(TileStyleStateSchema, { level: level + 1 });
  // Indexed by the level before the purchase: an unlock reads entry 0, the rise from 1 to 2 reads
  // entry 1. Levels past the list add nothing.
  const collectionLevelIncrease = tuning.collectionLevelIncreases[level] ?? 0;
  if (collectionLevelIncrease > 0) {
    const { CollectionLevel } = KnownETs;
    // Built on the permanent value, so that expiring amounts aren't written into it for good.
    const collectionLevel = player.getPermanentResourceValue(CollectionLevel) + collectionLevelIncrease;
    player.setResourceValue(CollectionLevel, collectionLevel);
    Stats.Count(StatsAction.collection_level_increase, {
      [StatsProp.collection_level]: player.getPermanentResourceValue(CollectionLevel),
      [StatsProp.quantity]: collectionLevelIncrease,
    });
  }
  return {
    PlayerCommandResultInternal: { case: "buyOrUpgradeTileResult", value: { collectionLevelIncrease } },
  };
};
