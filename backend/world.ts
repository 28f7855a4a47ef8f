import type { Seal } from "./seal";
import type { Store } from "./store";

/** What every service stands on. */
export interface World {
  store: Store;
  seal: Seal;
  /** Unix milliseconds. */
  now: () => number;
  random: () => number;
}

/** In seconds. */
export const DAY = 86_400;

export const secondsOf = (world: World): number => Math.floor(world.now() / 1000);
