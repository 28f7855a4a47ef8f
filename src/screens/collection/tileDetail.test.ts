/*
 * Plays the flow of the dice screen against a test game under a fake clock: open, upgrade,
 * celebrate, close and equip. `openDice` starts a new game with one die at level 1, and the tests
 * then read the module-wide `shownTile` signal, the player's state and the request left in
 * `collectionLevelStore`. Since that signal outlives a test, each one opens the tile it needs
 * first.
 */
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { Loc } from "../../core/texts/loc";
import { collectionLevelStore } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestGame } from "../../simulation/handlers/testGame";
import {
  canAffordUpgrade,
  closeTile,
  endCelebration,
  equipTile,
  openTile,
  shownTile,
  upgradeTile,
} from "./tileDetail";
import type { TileCard } from "./tileSets";

const { TileUpgrade: COINS, CollectionLevel, CollectionLevelTuning } = KnownETs;
const [SET, DICE] = [1, 2];

beforeAll(() => Loc.load());
beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

function openDice(coins: number) {
  // Three entries make level 3 the highest. Reaching level 2 raises the collection level by 2,
  // reaching level 3 by 0, so only the first upgrade asks for the ladder.
  const collectionLevelTuning = { collectionLevelIncreases: [1, 2, 0] };
  const game = startTestGame(
    {
      templates: {
        [COINS]: { resource: {} },
        [CollectionLevel]: { resource: {} },
        [CollectionLevelTuning]: { collectionLevelTuning },
        [SET]: { tileSet: { tileStyleEtids: [DICE] } },
        [DICE]: {
          tileStyle: {
            tileSetEtid: SET,
            upgradeLevels: [100, 300].map((tileUpgradeCurrencyCost) => ({ tileUpgradeCurrencyCost })),
          },
        },
      },
      player: { wallet: { [COINS]: coins }, cosmeticsState: { tileStates: { [DICE]: { level: 1 } } } },
    },
    {
      collectionLevel: { collectionLevelTuning, collectionLevelUnlocksByLevel: new Map() },
      achievements: { isFeatureUnlocked: () => false },
      sounds: { playSfx() {} },
    },
  );
  openTile({ etid: DICE, name: "Cat", owned: true } as TileCard);
  return game;
}

const shown = () => [shownTile.value?.celebration, shownTile.value?.level];

test("an upgrade is celebrated, and leads to the collection level when that has grown", async () => {
  // Exactly the price of both upgrades, 100 and then 300.
  openDice(400);
  let isOver = false;
  const upgrade = () => upgradeTile(shownTile.value!).then(() => (isOver = true));
  upgrade();
  // One millisecond short of the 500 for growing: the die still shows level 1, though the command
  // has already gone through.
  await vi.advanceTimersByTimeAsync(499);
  expect(shown()).toEqual(["growing", 1]);
  await vi.advanceTimersByTimeAsync(1);
  expect(shown()).toEqual(["named", 2]);
  await vi.advanceTimersByTimeAsync(2000);
  expect(shown()).toEqual(["over", 2]);
  endCelebration();
  // No time passes, but waiting promises get their turn.
  await vi.advanceTimersByTimeAsync(0);
  expect(collectionLevelStore.get()).toMatchObject({ source: "tile_upgrade", collectionIncrease: 2 });
  // `upgradeTile` is still pending here, because it waits until the ladder request is resolved.
  expect([...shown(), isOver]).toEqual([undefined, 2, false]);
  collectionLevelStore.get()?.resolve();
  collectionLevelStore.clear();
  await vi.advanceTimersByTimeAsync(0);
  expect(isOver).toBe(true);

  isOver = false;
  upgrade();
  // 500 ms of growing and 2000 ms of the name.
  await vi.advanceTimersByTimeAsync(2500);
  endCelebration();
  await vi.advanceTimersByTimeAsync(0);
  expect([isOver, collectionLevelStore.get(), shownTile.value?.maxLevel]).toEqual([true, null, true]);
});

test("whoever leaves in the middle of a celebration finds no trace of it on other dice", async () => {
  openDice(400);
  const upgrade = upgradeTile(shownTile.value!);
  await vi.advanceTimersByTimeAsync(700);
  expect(shown()).toEqual(["named", 2]);
  closeTile();
  openTile({ etid: -1, name: "White", owned: true } as TileCard);
  // Outlasts the pause that was running at `closeTile`; the upgrade then ends without touching the
  // white die.
  await vi.advanceTimersByTimeAsync(5000);
  await upgrade;
  expect(shown()).toEqual([undefined, 1]);
});

test("an upgrade that the player can't pay leaves all as it was", async () => {
  // One coin short of the first price.
  const { player } = openDice(99);
  expect(canAffordUpgrade(shownTile.value!)).toBe(false);
  await upgradeTile(shownTile.value!);
  expect([...shown(), player.getWalletBalance(COINS)]).toEqual([undefined, 1, 99]);
});

test("dice are put on, and taken off for the white one", async () => {
  const { player } = openDice(0);
  await equipTile(shownTile.value!);
  expect([shownTile.value?.equipped, player.cosmeticsState?.equippedTileEtid]).toEqual([true, DICE]);
  // The detail is built from the player's state, in which DICE is still the equipped one.
  openTile({ etid: -1, name: "White", owned: true } as TileCard);
  expect(shownTile.value?.equipped).toBe(false);
  await equipTile(shownTile.value!);
  expect(shownTile.value?.equipped).toBe(true);
  closeTile();
});
