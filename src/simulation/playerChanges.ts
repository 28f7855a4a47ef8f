import { batch, signal } from "@preact/signals";
import { Log } from "../core/log";

/** Grows with each change of the player: saves compare it to know what they miss, and screens redraw by it. */
export const playerChanges = signal(0);

export function markPlayerChanged(): void {
  playerChanges.value = playerChanges.peek() + 1;
}

/** Screens see all of it at once, and one that fails to draw it doesn't make the change fail. */
export function changeAsOne<T>(change: () => T): T {
  const results: T[] = [];
  try {
    batch(() => {
      markPlayerChanged();
      results.push(change());
    });
  } catch (error) {
    if (results.length === 0) throw error;
    Log.Error(`[Player] a screen failed to follow a change: ${error}`);
  }
  return results[0]!;
}
