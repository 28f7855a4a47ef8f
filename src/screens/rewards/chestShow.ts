import { signal } from "@preact/signals";
import { pause } from "../../core/pause";
import type { Pending } from "../../core/requestStore";
import { services } from "../../core/services";
import { ImpactStyle } from "../../core/sound/hapticsManager";
import { SfxId } from "../../core/sound/sfxId";
import { type ChestRequest, chestOverlayQueue, showCollectionLevelDialog } from "../../live/dialogRequests";
import { AchievementScoreActionType } from "../../schema/generated/game_pb";
import { scoreAchievements } from "../../simulation/progression/scoreAchievements";

/** Who waits longer than this sees the chest open by itself. */
const PATIENCE_MS = 2000;
const OPENING_MS = 700;
const PAUSE_MS = 200;

interface Scene {
  stage: "closed" | "opening" | "resources" | "tileParts";
  chest: ChestRequest;
}

/** What is on stage now. */
export const scene = signal<Scene | null>(null);

let heed: () => void = () => {};

/** The player touched the screen. */
export const tap = () => heed();

const tapped = () =>
  new Promise<void>((resolve) => {
    heed = resolve;
  });

/** Plays the waiting chests, one after the other. Whoever brought one goes on when all that follows from it is seen. */
export async function playChests(): Promise<void> {
  const chest = scene.peek() ? null : chestOverlayQueue.take();
  if (!chest) return;
  await play(chest);
  await celebrateNewDice(chest);
  chest.resolve();
  if (chestOverlayQueue.isEmpty) return;
  await pause(PAUSE_MS);
  await playChests();
}

async function play(chest: ChestRequest): Promise<void> {
  const { sounds, haptics } = services;
  const enter = (stage: Scene["stage"]) => {
    scene.value = { stage, chest };
  };
  enter("closed");
  sounds.playSfx(SfxId.ChestAppear);
  haptics.impact(ImpactStyle.Light);
  await Promise.race([tapped(), pause(PATIENCE_MS)]);

  enter("opening");
  sounds.playSfx(SfxId.ChestOpen);
  haptics.impact(ImpactStyle.Heavy);
  await pause(OPENING_MS);

  haptics.notification();
  for (const [stage, contents] of [
    ["resources", chest.grants],
    ["tileParts", chest.tilePartGrants],
  ] as const) {
    if (contents.length === 0) continue;
    enter(stage);
    await tapped();
  }
  scene.value = null;
}

/** The stage is free meanwhile: what the collection pays may be a chest again. */
async function celebrateNewDice({ tilePartGrants }: Pending<ChestRequest, void>): Promise<void> {
  const newDice = tilePartGrants.filter(({ unlocked }) => unlocked).length;
  if (newDice === 0) return;
  for (let die = 0; die < newDice; die++)
    scoreAchievements(AchievementScoreActionType.BuyTile).catch(() => {});
  await showCollectionLevelDialog("chest_overlay", newDice);
}
