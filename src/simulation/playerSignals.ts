import { computed, type ReadonlySignal } from "@preact/signals";
import { gameState } from "./gameState";
import type { Player } from "./player";
import { playerChanges } from "./playerChanges";

/**
 * A value of the player as a signal: what reads it redraws when the value changes, and not with every change of
 * the player. Give it a text, a number or a flag, made outside of the component or with `useMemo`.
 */
export const playerValue = <T>(read: (player: Player) => T): ReadonlySignal<T> =>
  computed(() => {
    playerChanges.value;
    return read(gameState.player);
  });
