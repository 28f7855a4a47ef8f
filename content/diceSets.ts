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
export const upgradePrices = [100, 250, 500];

const capital = (word: string) => word.charAt(0).toUpperCase() + word.slice(1);

/** Body and pips of dice that are painted instead of textured. */
const colors: Partial<Record<string, [body: string, pips: string]>> = {
  e_tile_rainbow_blue: ["#2f6fe0", "#ffffff"],
  e_tile_rainbow_green: ["#22b35e", "#ffffff"],
  e_tile_rainbow_lightblue: ["#7cc8f5", "#21425c"],
  e_tile_rainbow_orange: ["#f78b1f", "#ffffff"],
  e_tile_rainbow_red: ["#e23c3c", "#ffffff"],
  e_tile_rainbow_violet: ["#8b5cf6", "#ffffff"],
  e_tile_rainbow_yellow: ["#f8c91c", "#21425c"],
  e_tile_rainbow_rainbow: ["#fff6e3", "#e0457b"],
};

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
    const [diceBodyColor, diceDotsColor] = colors[name] ?? [];
    const tileStyle = {
      tileSetEtid: id(setName),
      name: text("Collection", isPremiumSet ? `tile_${dice}` : `tile_${set}_${dice}`),
      numTileParts,
      isExclusiveTile: isPremiumSet,
      upgradeLevels: isPremiumSet ? [] : upgradePrices.map((coins) => ({ tileUpgradeCurrencyCost: coins })),
      diceAssetFolder: `${folder}/${capital(dice)}`,
      diceBodyColor,
      diceDotsColor,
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

/** The first dice take few cards, so that some are ready after two or three chests. */
export const diceSets: Templates = {
  ...diceSet(0, "rainbow", "Rainbow", {
    blue: 2,
    green: 3,
    red: 3,
    yellow: 4,
    orange: 4,
    lightblue: 5,
    violet: 5,
    rainbow: 6,
  }),
  ...diceSet(1, "fruits", "Fruit", {
    strawberry: 5,
    lemon: 5,
    greenapple: 6,
    orange: 6,
    redapple: 7,
    pear: 7,
    kiwi: 8,
    grapefruit: 8,
    watermelon: 9,
  }),
  ...diceSet(2, "animals", "Animal", {
    chick: 6,
    pig: 6,
    cat: 7,
    dog: 7,
    mouse: 8,
    sheep: 8,
    cow: 9,
    chicken: 9,
    horse: 10,
  }),
  ...diceSet(3, "sweets", "Sweets", {
    cookie: 8,
    candy: 8,
    waffle: 9,
    chocolate: 9,
    pie: 10,
    candybar: 10,
    cupcake: 11,
    icecream: 12,
  }),
  ...diceSet(4, "materials", "Materials", {
    wood: 10,
    rock: 10,
    leather: 11,
    rust: 11,
    steel: 12,
    glass: 12,
    marble: 13,
    water: 13,
    gold: 14,
  }),
  ...diceSet(5, "sports", "Sports", {
    tennis: 12,
    soccer: 13,
    basketball: 14,
    baseball: 15,
    volleyball: 16,
    football: 18,
  }),
  // Trophies of the hardest achievements, seen only by who has won one.
  ...diceSet(6, "premium", "Premium", { bear: 1, flower: 1, gem: 1, rainbow: 1, wool: 1 }),
};
