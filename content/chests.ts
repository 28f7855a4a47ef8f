import { type LootTableRoll, LootTableRollType } from "../src/schema/generated/game_pb";
import { between, chest, coins, diceCards, type Grant, gems, swaps } from "./grants";
import type { TemplateName } from "./ids";
import { allDiceAreAtTheirBest } from "./progression";
import { diceOwned, gamesPlayed, noneOf, opens, type Requirement, variant } from "./requirements";
import type { Data, Templates } from "./templates";

const all = (...grants: Grant[]) => ({ rollType: LootTableRollType.All, outcomes: [{ grants }] });

const oneOf = (...grants: Grant[]) => ({
  rollType: LootTableRollType.Uniform,
  outcomes: grants.map((grant) => ({ grants: [grant] })),
});

const when = (requirement: Requirement, roll: Data<LootTableRoll>) => ({
  ...roll,
  requirements: { unlock: [...(roll.requirements?.unlock ?? []), requirement] },
});

/** What helps to collect dice. Whoever has all of them at their best gets re-rolls instead. */
const forDice = (reRolls: Grant, ...rolls: Data<LootTableRoll>[]) => [
  ...rolls.map((roll) => when(noneOf(allDiceAreAtTheirBest), roll)),
  when(allDiceAreAtTheirBest, all(reRolls)),
];

/** One of these: an amount of gems and how often it comes, against the others. */
const someGems = (...chances: [amount: number, weight: number][]) => ({
  rollType: LootTableRollType.Weighted,
  outcomes: chances.map(([amount, weight]) => ({ grants: [gems(amount)], weight })),
});

const loot = (...rolls: Data<LootTableRoll>[]) => ({ lootTable: { rolls } });

/** Dice that are trophies: nothing else gives them. */
const trophy = (dice: TemplateName) => loot(all(gems(50), diceCards(1, dice)));

const tier = (chestType: "wood" | "silver" | "gold", goal: number) => ({
  goal,
  chestType,
  grants: [chest(`e_loot_turns_chest_${chestType}`)],
});

/**
 * The chests of one day, opened by sinking ships. A match has four, and its last one brings victory: so all chests fall on
 * the third ship, as long as the player wins.
 */
const dailyChests = (wood: number, silver: number, gold: number) => ({
  tuning: [tier("wood", wood), tier("silver", silver), tier("gold", gold)],
  shopRvChest: { ...tier("wood", 0), shopRvCooldownSeconds: 12 * 3600 },
  shopPaidChest: { ...tier("silver", 0), shopCost: 40 },
});

export const chests: Templates = {
  e_loot_turns_chest_wood: loot(
    ...forDice(
      swaps(1),
      all(between(15, 30, coins)),
      // The first chest ever completes a die: a single card is all that these take.
      when(noneOf(diceOwned(0)), all(diceCards(1))),
      when(diceOwned(0), oneOf(diceCards(1, "e_tile_rainbow_blue"), diceCards(1, "e_tile_rainbow_green"))),
      all(diceCards(1)),
    ),
  ),
  e_loot_turns_chest_silver: loot(
    ...forDice(between(3, 5, swaps), all(between(30, 60, coins), diceCards(2))),
    someGems([2, 6], [5, 3], [10, 1]),
  ),
  e_loot_turns_chest_gold: loot(
    ...forDice(between(4, 8, swaps), all(between(60, 120, coins), diceCards(3))),
    someGems([5, 6], [10, 3], [25, 1]),
  ),

  e_loot_collection_chest_wood: loot(...forDice(swaps(2), all(between(20, 40, coins), diceCards(2)))),
  e_loot_collection_chest_silver: loot(
    ...forDice(between(3, 5, swaps), all(between(40, 80, coins), diceCards(3))),
    all(gems(5)),
  ),
  e_loot_collection_chest_gold: loot(
    ...forDice(between(4, 8, swaps), all(between(80, 160, coins), diceCards(4))),
    all(gems(15)),
  ),

  e_loot_trophy_chest_gold_bear: trophy("e_tile_premium_bear"),
  e_loot_trophy_chest_gold_flower: trophy("e_tile_premium_flower"),
  e_loot_trophy_chest_gold_gem: trophy("e_tile_premium_gem"),
  e_loot_trophy_chest_gold_rainbow: trophy("e_tile_premium_rainbow"),
  e_loot_trophy_chest_gold_wool: trophy("e_tile_premium_wool"),

  // With two shots a turn a match takes half as long. The game takes this one as soon as its conditions hold.
  e_feature_turn_progress_chest_shots2: {
    feature: opens(gamesPlayed(1)),
    turnProgressChest: { ...dailyChests(3, 8, 12), tuningRequirements: [variant("shots_per_turn", 1)] },
  },
  e_feature_turn_progress_chest: {
    feature: opens(gamesPlayed(1)),
    turnProgressChest: dailyChests(3, 4, 8),
  },
};
