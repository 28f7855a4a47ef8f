/*
 * Plays the chest show on a fake clock and checks which stage is up and when each request is
 * settled. Before each test playChests is hooked to the queue, so that showing a chest starts the
 * show, and afterwards it is unhooked. Sounds, haptics and achievements are stubs.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { provide } from "../../core/services";
import {
  chestOverlayQueue,
  collectionLevelStore,
  showChestOverlay,
  type TilePartDisplay,
} from "../../live/dialogRequests";
import { playChests, scene, tap } from "./chestShow";

const gems = [{ grantType: 1, grantSubjectId: 1, grantAmount: 5 }];
/**
 * The show counts the parts and reads nothing of them but this flag.
 */
const parts = (unlocked: boolean) => ({ unlocked }) as TilePartDisplay;
/**
 * Gives null when the stage is empty, otherwise for example "wood closed".
 */
const stage = () => scene.value && `${scene.value.chest.chestType} ${scene.value.stage}`;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
/**
 * The show goes on in promise callbacks after a tap, so they need a moment to run before the stage
 * is checked.
 */
const touch = async () => {
  tap();
  await pass(0);
};

let stop: () => void;
beforeEach(() => {
  vi.useFakeTimers();
  provide("sounds", { playSfx() {} } as never);
  provide("haptics", { impact() {}, notification() {} } as never);
  provide("achievements", { isFeatureUnlocked: () => false } as never);
  stop = chestOverlayQueue.on(playChests);
});
afterEach(() => {
  stop();
  vi.useRealTimers();
});

test("chests open one after the other, by a tap or by themselves, and show what they hold", async () => {
  const seen: string[] = [];
  for (const [type, tiles] of [
    ["wood", [parts(false)]],
    ["gold", []],
  ] as const) {
    showChestOverlay(type, gems, [...tiles]).then(() => seen.push(type));
  }
  expect(stage()).toBe("wood closed");
  await touch();
  expect(stage()).toBe("wood opening");
  // A tap while the chest is opening changes nothing, because that stage waits for its 700 ms
  // alone.
  await touch();
  expect(stage()).toBe("wood opening");
  await pass(700);
  expect(stage()).toBe("wood resources");
  await touch();
  expect(stage()).toBe("wood tileParts");
  await touch();
  expect([stage(), ...seen]).toEqual([null, "wood"]);

  // PAUSE_MS lies between the end of one chest and the start of the next.
  await pass(200);
  expect(stage()).toBe("gold closed");
  await pass(1999);
  expect(stage()).toBe("gold closed");
  // 1999 and 701 make 2700: the chest opens by itself at 2000 and shows its contents 700 later.
  await pass(701);
  expect(stage()).toBe("gold resources");
  await touch();
  // The gold chest holds no tile parts, so that stage is skipped and one tap ends it.
  expect([stage(), ...seen]).toEqual([null, "wood", "gold"]);
});

test("new dice lead to the collection, where a further chest may open before the first is done with", async () => {
  const seen: string[] = [];
  const open = (type: string, tiles: TilePartDisplay[]) =>
    showChestOverlay(type, [], tiles).then(() => seen.push(type));
  open("gold", [parts(true), parts(false), parts(true)]);
  await pass(2700);
  await touch();
  // The stage is empty but gold isn't settled yet: it waits for the collection dialog, which
  // counts the two unlocked parts of three.
  expect([stage(), ...seen]).toEqual([null]);
  expect(collectionLevelStore.get()).toMatchObject({ source: "chest_overlay", collectionIncrease: 2 });

  // With the stage free, this chest starts at once. It holds nothing, so it ends after 2700 ms
  // without a tap.
  open("wood", []);
  expect(stage()).toBe("wood closed");
  await pass(2700);
  expect([stage(), ...seen]).toEqual([null, "wood"]);
  collectionLevelStore.get()!.resolve();
  await pass(0);
  expect(seen).toEqual(["wood", "gold"]);
});
