import { CollectionTilePartGrantType } from "../src/schema/generated/game_pb";
import { chest, coins, gems } from "./grants";
import { id } from "./ids";
import type { Templates } from "./templates";

const highestLevel = 60;

/** Level 2 takes 40 experience, and each further level 20 more than the one before. */
const experienceFor = (level: number) => (level > 1 ? 20 * level : 0);

const levelRewards = (level: number) => {
  if (level === 1) return [];
  return level % 5 === 0 ? [gems(20), coins(200)] : [gems(5), coins(50)];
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
      initialThresholds: [1, 2, 4, 6, 9, 12, 16, 20, 25, 30, 36, 42, 49, 56, 64, 72, 81, 90, 100],
      setsUnlockedByCollectionLevelVariant: { 4: true, 16: true, 36: true, 64: true, 100: true },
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
