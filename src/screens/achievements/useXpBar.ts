import { useSignal } from "@preact/signals";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { playerChanges } from "../../simulation/playerChanges";
import { playSfx } from "../../ui/pressFeedback";

const GROW_MS = 500;

interface Reading {
  level: number;
  xp: number;
  /** 0 on the last level. */
  threshold: number;
  /** The bar jumps there. */
  still?: boolean;
}

const read = (): Reading => ({
  level: services.levels.getPlayerLevel(),
  xp: services.levels.getXpInLevel(),
  threshold: services.levels.getNextLevelThreshold(),
});

export type XpBar = ReturnType<typeof useXpBar>;

/** The player's experience. It follows them unless it is held, so that they see it grow at the right moment. */
export function useXpBar() {
  playerChanges.value;
  const held = useSignal<Reading | null>(null);
  return {
    reading: held.value ?? read(),
    hold() {
      held.value = read();
    },
    release() {
      held.value = null;
    },
    async grow(): Promise<void> {
      held.value = null;
      await pause(GROW_MS);
    },
    /** Fills up for a new level, which is still to be celebrated. */
    async fill(): Promise<void> {
      const { threshold } = held.peek()!;
      held.value = { ...held.peek()!, xp: threshold };
      playSfx(SfxId.ElevatingLevelUpBells);
      services.haptics.notification();
      await pause(GROW_MS);
    },
    /** Begins the new level empty. */
    async startLevel(): Promise<void> {
      held.value = { ...read(), xp: 0, still: true };
      await pause(50);
      held.value = null;
      await pause(GROW_MS);
    },
  };
}
