import { CollectionTilePartGrantType } from "../src/schema/generated/game_pb";
import { diceSets } from "./diceSets";
import { chest, coins, gems } from "./grants";
import { id } from "./ids";
import { allOf, anyOf, collectionLevel, diceOwned } from "./requirements";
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

/** Levels of the collection for new dice, and for each of their upgrades. */
const collectionLevelIncreases = [1, 1, 2, 3];

const dice = Object.values(diceSets).flatMap(({ tileStyle }) => tileStyle ?? []);
const trophies = dice.filter(({ isExclusiveTile }) => isExclusiveTile).length;
const others = dice.length - trophies;
const levelOfOthers = others * collectionLevelIncreases.reduce((sum, increase) => sum + increase);

/** No upgrade is left to buy. Trophies have none, but each has raised the collection by a level. */
export const allDiceAreAtTheirBest = anyOf(
  ...Array.from({ length: trophies + 1 }, (_, won) =>
    allOf(diceOwned(others + won), collectionLevel(levelOfOthers + won)),
  ),
);

/**
 * None for the first dice: they come in the middle of the first match, where one chest is enough. Once the game has players
 * levels are only added: saves know a reward by its level.
 */
const firstRewardLevels = [2, 3, 5, 8, 11, 15, 20, 25, 30, 36, 42, 50, 60, 70, 80, 90, 100, 112, 125];

/** From there on each tenth, for as long as there are dice to collect. */
function collectionRewardLevels(): number[] {
  const levels = [...firstRewardLevels];
  for (let level = 135; level <= levelOfOthers + trophies; level += 10) levels.push(level);
  return levels;
}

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
      collectionLevelIncreases,
      // At these five the reward is the next set of dice.
      initialThresholds: collectionRewardLevels(),
      setsUnlockedByCollectionLevelVariant: { 5: true, 25: true, 42: true, 80: true, 125: true },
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
