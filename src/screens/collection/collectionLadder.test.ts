// @vitest-environment happy-dom
import { create } from "@bufbuild/protobuf";
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { Loc } from "../../core/texts/loc";
import {
  chestOverlayQueue,
  collectionLevelStore,
  showCollectionLevelDialog,
  unlockTileSetStore,
} from "../../live/dialogRequests";
import { genericRewardsStore } from "../../monetization/dialogRequests";
import { GrantSchema, GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestGame } from "../../simulation/handlers/testGame";
import type { CollectionReward } from "../../simulation/progression/collectionTrack";
import {
  claimReward,
  climbing,
  closeLadder,
  heightOf,
  ladderRequest,
  shownLevel,
  takeLadderRequests,
} from "./collectionLadder";

const { CollectionLevel, PremiumCurrency: GEMS } = KnownETs;
const [SET, TABLE] = [1, 2];

beforeAll(() => Loc.load());
beforeEach(() => {
  // The climb runs on timers, so the tests move the clock by hand. The function returned below
  // runs after each test and brings the real clock back.
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

test.each([
  [0, 0],
  [2, 0.25],
  [4, 0.5],
  [10, 1.5],
  [15, 2],
  [20, 2.5],
  [99, 2.5],
])("level %i stands %f rungs high", (level, height) => {
  // The goals stand at 0.5, 1.5 and 2.5, and levels between them are spread evenly. Level 2 is
  // halfway from 0 to 4 and gives 0.25; 99 lies past the last goal and stays at 2.5.
  expect(heightOf(level, [4, 10, 20])).toBe(height);
  expect(heightOf(level, [])).toBe(0);
});

test("a new level is climbed before the player's eyes, also when more come meanwhile", async () => {
  // The wallet already holds the raised level, as it does when the ladder is asked for after a
  // gain.
  const { player } = startTestGame({
    templates: { [CollectionLevel]: { resource: {} } },
    player: { wallet: { [CollectionLevel]: 10 } },
  });
  const stop = takeLadderRequests();
  const seen: string[] = [];
  // The source is noted only when its request is resolved, so `seen` tells who is still waiting.
  const ask = (source: string, increase: number) =>
    showCollectionLevelDialog(source, increase).then(() => seen.push(source));
  ask("tile_upgrade", 3);
  // The climb starts at 10 - 3 = 7, at once and before any timer has run.
  expect([shownLevel.value, climbing.value]).toEqual([7, 3]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(shownLevel.value).toBeGreaterThan(7);
  expect(shownLevel.value).toBeLessThan(10);
  await vi.advanceTimersByTimeAsync(1000);
  // The climb is over after two seconds, but the first request still waits, because the ladder is
  // open.
  expect([shownLevel.value, climbing.value, ...seen]).toEqual([10, 0]);

  // A second gain while the ladder is open: the climb goes on from 12 - 2 = 10.
  player.setResourceValue(CollectionLevel, 12);
  ask("chest_overlay", 2);
  expect(shownLevel.value).toBe(10);
  await vi.advanceTimersByTimeAsync(0);
  // The later request is resolved right away, while the first one waits until the ladder closes.
  expect(seen).toEqual(["chest_overlay"]);
  closeLadder();
  // Closing doesn't leave the shown level behind: it ends at 12, although the climb had barely
  // begun.
  await vi.advanceTimersByTimeAsync(2000);
  expect([ladderRequest.value, shownLevel.value, ...seen]).toEqual([
    null,
    12,
    "chest_overlay",
    "tile_upgrade",
  ]);
  stop();
  expect(collectionLevelStore.get()).toBeNull();
});

/**
 * Sets up one reward of each kind, with all three thresholds uncollected. The chest's table has a
 * single outcome, so its contents are certain: the same 5 gems that the plain resource reward
 * gives.
 */
function startClaims() {
  const reward = (collectionLevelThreshold: number, fields: Partial<CollectionReward>): CollectionReward => ({
    collectionLevelThreshold,
    grant: create(GrantSchema),
    chestType: "",
    tileSetUnlockEtid: 0,
    ...fields,
  });
  const gems = { grantType: GrantType.ResourceGrant, grantSubjectId: GEMS, grantAmount: 5 };
  const chest = reward(1, { chestType: "gold", grant: create(GrantSchema, { grantSubjectId: TABLE }) });
  const set = reward(2, { tileSetUnlockEtid: SET });
  const resource = reward(3, { grant: create(GrantSchema, gems) });
  const game = startTestGame(
    {
      templates: {
        [GEMS]: { resource: {} },
        [TABLE]: { lootTable: { rolls: [{ outcomes: [{ grants: [gems] }] }] } },
      },
      player: { collectionLevelThresholdsUncollected: { 1: true, 2: true, 3: true } },
    },
    {
      collectionLevel: {
        collectionLevelUnlocksByLevel: new Map(
          [chest, set, resource].map((each) => [each.collectionLevelThreshold, each]),
        ),
      },
      levels: { hasUnseenLevelUp: () => false },
    },
  );
  const gemsOwned = () => game.player.getWalletBalance(GEMS);
  return { chest, set, resource, gemsOwned };
}

test("each reward is given once, and whoever claims it waits until it was seen", async () => {
  const { chest, set, resource, gemsOwned } = startClaims();
  const seen: string[] = [];
  // The claim isn't awaited, since it stays pending until its overlay is resolved. Moving the
  // clock by 0 ms lets the promises run as far as they can.
  const claim = async (name: string, reward: CollectionReward) => {
    claimReward(reward).then(() => seen.push(name));
    await vi.advanceTimersByTimeAsync(0);
  };
  await claim("set", set);
  expect(unlockTileSetStore.get()).toMatchObject({ tileSetEtid: SET });
  await claim("chest", chest);
  const shown = chestOverlayQueue.take();
  expect(shown).toMatchObject({ chestType: "gold", grants: [{ grantSubjectId: GEMS, grantAmount: 5 }] });
  // The gems are in the wallet before the chest has been seen, so paying doesn't depend on the
  // overlay.
  expect(gemsOwned()).toBe(5);
  await claim("resource", resource);
  expect(genericRewardsStore.get()).toMatchObject({ grants: [{ grantSubjectId: GEMS, grantAmount: 5 }] });
  // 5 from the chest and 5 from the resource make 10, and `seen` adds nothing because all three
  // claims still wait.
  expect([gemsOwned(), ...seen]).toEqual([10]);

  shown?.resolve();
  genericRewardsStore.get()?.resolve();
  unlockTileSetStore.get()?.resolve();
  await vi.advanceTimersByTimeAsync(0);
  // Sorted, as the order in which the claims finish doesn't matter here.
  expect(seen.sort()).toEqual(["chest", "resource", "set"]);
  // Emptied first, so that null below proves that the second claim showed nothing.
  genericRewardsStore.clear();
  await claim("again", resource);
  // Claiming again adds no gems and opens no dialog, yet the promise is resolved, so the caller
  // isn't left waiting.
  expect([gemsOwned(), genericRewardsStore.get(), seen.at(-1)]).toEqual([10, null, "again"]);
});
