import { services } from "../core/services";
import type { PrizeWheelComponent, PrizeWheelItem, PrizeWheelTable } from "../schema/generated/game_pb";
import type { Player } from "./player";

// The wheel on screen and the spin that decides lay the prizes out apart. Both must come to the same wheel.

export interface PrizeWheelLayout {
  /** Clockwise from the top. */
  items: PrizeWheelItem[];
  /** The slot that wins the first spin; -1 when the layout names none. */
  firstRewardIndex: number;
}

interface Table {
  maxPicks: number;
  pickCount: number;
}

interface Candidate {
  item: PrizeWheelItem;
  table: Table;
}

export function getPrizeWheelItems(
  { pickAllInOrder, tables, picks }: PrizeWheelComponent,
  player: Player,
  time: Date,
): PrizeWheelLayout {
  return pickAllInOrder
    ? getItemsInOrder(tables, picks, player, time)
    : getItemsRandom(tables, picks, player, time);
}

function getItemsInOrder(
  tables: PrizeWheelTable[],
  picks: number,
  player: Player,
  time: Date,
): PrizeWheelLayout {
  const items = tables
    .flatMap((table) => table.items.slice(0, picks))
    .filter((item) => checkItemRequirements(item, player, time));
  return { items, firstRewardIndex: -1 };
}

/** The same player gets the same wheel as long as their requirements hold. */
function getItemsRandom(
  tables: PrizeWheelTable[],
  picks: number,
  player: Player,
  time: Date,
): PrizeWheelLayout {
  const random = seedRandom(0);
  const slots: PrizeWheelItem[] = [];
  const isOpen = (item: PrizeWheelItem) => checkItemRequirements(item, player, time);

  const copies = tables.map(({ minPicks, maxPicks, items }) => {
    const table: Table = { maxPicks, pickCount: 0 };
    return { minPicks, table, candidates: items.map((item): Candidate => ({ item, table })) };
  });
  const first = copies.flatMap(({ candidates }) => candidates).find(({ item }) => item.firstSpinReward);
  if (first) {
    slots.push(first.item);
    first.table.pickCount++;
    for (const copy of copies) copy.candidates = copy.candidates.filter((candidate) => candidate !== first);
  }
  for (const { minPicks, candidates } of copies) pick(candidates, slots, minPicks, random, isOpen);
  const left = copies.flatMap(({ candidates }) => candidates);
  pick(left, slots, picks - slots.length, random, isOpen);
  return { items: slots, firstRewardIndex: first ? slots.indexOf(first.item) : -1 };
}

/** Moves up to `count` candidates into the slots. The higher its weight, the later an item's turn comes. */
function pick(
  candidates: Candidate[],
  slots: PrizeWheelItem[],
  count: number,
  random: () => number,
  isOpen: (item: PrizeWheelItem) => boolean,
): void {
  let totalWeight = candidates.reduce((sum, { item }) => sum + item.pickWeight, 0);
  let missing = count;
  while (candidates.length > 0 && missing > 0) {
    const drawn = random();
    let passed = 0;
    const index = candidates.findIndex(({ item }) => {
      passed += (totalWeight - item.pickWeight) / (totalWeight * (candidates.length - 1));
      return drawn < passed;
    });
    const { item, table } = candidates.splice(Math.max(index, 0), 1)[0]!;
    totalWeight -= item.pickWeight;
    const tableIsFull = table.maxPicks > 0 && table.pickCount >= table.maxPicks;
    if (tableIsFull || !isOpen(item)) continue;
    missing--;
    table.pickCount++;
    const position = slots.length > 0 ? Math.floor(random() * (slots.length + 1)) : 0;
    slots.splice(position, 0, item);
  }
}

const checkItemRequirements = ({ requirements }: PrizeWheelItem, player: Player, time: Date): boolean =>
  services.requirements.checkRequirements(requirements, player, time).success;

/** Fractions from 0 to 1. The product outgrows exact numbers, and the rounding is part of the sequence. */
export function seedRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    return state / (2 ** 31 - 1);
  };
}

/** The index of the slot that wins. Slots without a chance of their own share what the others leave. */
export function chooseWinningPrize(slots: readonly PrizeWheelItem[], random: () => number): number {
  const given = slots.reduce((sum, { chance }) => sum + chance, 0);
  const share = Math.max(0, 1 - given) / slots.filter(({ chance }) => chance === 0).length;
  const drawn = random() * Math.max(1, given);
  let passed = 0;
  const winner = slots.findIndex(({ chance }) => {
    passed += chance || share;
    return drawn < passed;
  });
  return Math.max(winner, 0);
}
