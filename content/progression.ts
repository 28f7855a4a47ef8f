import { CollectionTilePartGrantType } from "../src/schema/generated/game_pb";
import { chest, coins, gems } from "./grants";
import { id } from "./ids";
import type { Templates } from "./templates";

const highestLevel = 60;

/** Level 2 takes 50 experience, and each further level 30 more than the one before. */
const experienceFor = (level: number) => (level > 1 ? 30 * level - 10 : 0);

const levelRewards = (level: number) => {
  if (level === 1) return [];
  return level % 5 === 0 ? [gems(20), coins(100)] : [gems(5), coins(30)];
};

const collectionChest = (chestType: "wood" | "silver" | "gold") => ({
  chestType,
  grant: chest(`e_loot_collection_chest_${chestType}`),
});

export const progression: Templates = {
  e_level_config_main: {
    levelConfig: {
      xpCurrencyId: id("e_resource_xp"),
      levels: Array.from({ length: highestLevel }, (_, index) => ({
        threshold: experienceFor(index + 1),
        rewards: levelRewards(index + 1),
      })),
    },
  },
  e_collection_level_tuning: {
    collectionLevelTuning: {
      // For new dice, and for each of their upgrades.
      collectionLevelIncreases: [1, 1, 2, 3],
      // Where a reward waits. At these five it is the next set of dice.
      initialThresholds: [1, 3, 5, 8, 11, 15, 20, 25, 30, 37, 45, 53, 62, 71, 80, 90, 100, 112, 125],
      setsUnlockedByCollectionLevelVariant: { 5: true, 20: true, 45: true, 80: true, 125: true },
      dynamicThresholds: [{ frequency: 10 }],
      rewardCycle: [
        collectionChest("wood"),
        collectionChest("wood"),
        collectionChest("silver"),
        collectionChest("wood"),
        collectionChest("gold"),
      ],
      // Dice that are nearly complete get the next card more often.
      tilePartGrantType: CollectionTilePartGrantType.CollectionTilePartGrantType_Old,
    },
  },
};
