import diceColors from "./diceColors.json";
import { id, type TemplateName } from "./ids";
import { counter } from "./requirements";
import type { Components, Templates } from "./templates";
import { text } from "./texts";

type DiceSet = "rainbow" | "fruits" | "animals" | "sweets" | "materials" | "sports" | "premium";
type DiceOf<Set extends DiceSet> = TemplateName extends infer Name
  ? Name extends `e_tile_${Set}_${infer Dice}`
    ? Dice
    : never
  : never;

/** Coins for each upgrade: glowing, shiny, sparkling. */
export const upgradePrices = [100, 300, 800];

const capital = (word: string) => word.charAt(0).toUpperCase() + word.slice(1);

/** By folder. Dice without a colour for their body have a texture; the pictures are made from the same colours. */
const colors: Record<string, { body?: string; pips: string } | undefined> = diceColors;

/** `position` is the set's turn to unlock; `cards` says how many cards each of its dice needs. */
function diceSet<Set extends DiceSet>(
  position: number,
  set: Set,
  folder: string,
  cards: Record<DiceOf<Set>, number>,
): Templates {
  const isPremiumSet = set === "premium";
  const setName: TemplateName = `e_tile_set_${set}`;
  const dice = Object.entries<number>(cards).map(([dice, numTileParts]): [TemplateName, Components] => {
    const name = `e_tile_${set}_${dice}` as TemplateName;
    const diceAssetFolder = `${folder}/${capital(dice)}`;
    const tileStyle = {
      tileSetEtid: id(setName),
      name: text("Collection", isPremiumSet ? `tile_${dice}` : `tile_${set}_${dice}`),
      numTileParts,
      // Dice come from cards, and no screen sells them; a command could.
      unlockCost: isPremiumSet ? 1000 : 20 * numTileParts,
      isExclusiveTile: isPremiumSet,
      upgradeLevels: isPremiumSet ? [] : upgradePrices.map((coins) => ({ tileUpgradeCurrencyCost: coins })),
      diceAssetFolder,
      diceBodyColor: colors[diceAssetFolder]?.body,
      diceDotsColor: colors[diceAssetFolder]?.pips,
    };
    return [name, { tileStyle }];
  });
  return {
    [setName]: {
      asset: { icon: { path: `/assets/tile_sets/tileset_icon_${set}.png` } },
      tileSet: {
        name: text("Collection", `tile_set_${set}`),
        tileStyleEtids: dice.map(([name]) => id(name)),
        tileSetCurrencyEtid: id("e_resource_premium_currency"),
        sortPriority: position,
        isPremiumSet,
        // The first set is open; each further one waits for its turn on the way of the collection level.
        requirementSet:
          position > 0 && !isPremiumSet ? { unlock: [counter("collection_set_unlocked", position)] } : {},
      },
    },
    ...Object.fromEntries(dice),
  };
}

/** The first dice take one or two cards, so that everybody has some after two or three chests. */
export const diceSets: Templates = {
  ...diceSet(0, "rainbow", "Rainbow", {
    blue: 1,
    green: 1,
    red: 2,
    yellow: 2,
    orange: 3,
    lightblue: 4,
    violet: 5,
    rainbow: 6,
  }),
  ...diceSet(1, "fruits", "Fruit", {
    strawberry: 6,
    lemon: 6,
    greenapple: 7,
    orange: 8,
    redapple: 9,
    pear: 10,
    kiwi: 10,
    grapefruit: 11,
    watermelon: 12,
  }),
  ...diceSet(2, "animals", "Animal", {
    chick: 10,
    pig: 10,
    cat: 11,
    dog: 12,
    mouse: 13,
    sheep: 14,
    cow: 15,
    chicken: 16,
    horse: 17,
  }),
  ...diceSet(3, "sweets", "Sweets", {
    cookie: 14,
    candy: 15,
    waffle: 16,
    chocolate: 17,
    pie: 18,
    candybar: 19,
    cupcake: 20,
    icecream: 22,
  }),
  ...diceSet(4, "materials", "Materials", {
    wood: 18,
    rock: 19,
    leather: 20,
    rust: 21,
    steel: 22,
    glass: 23,
    marble: 24,
    water: 26,
    gold: 28,
  }),
  ...diceSet(5, "sports", "Sports", {
    tennis: 24,
    soccer: 26,
    basketball: 28,
    baseball: 30,
    volleyball: 32,
    football: 36,
  }),
  // Trophies of the hardest achievements, seen only by who has won one.
  ...diceSet(6, "premium", "Premium", { bear: 1, flower: 1, gem: 1, rainbow: 1, wool: 1 }),
};
