import { randomUuid, runtime } from "../../platform/runtime";
import { webStorage } from "../../platform/webStorage";

// The game may be open in several pages of one browser. The player belongs to the one that started last.

const KEY = "__playing_page";
const thisPage = randomUuid();

export const takePlayer = (page = thisPage): boolean => webStorage.set(KEY, `${page} ${runtime.now()}`);

/** Whether another page took the player, at least so long ago. */
export function isPlayerTaken(forMs = 0): boolean {
  const [page, since] = webStorage.get(KEY)?.split(" ") ?? [];
  return page !== undefined && page !== thisPage && runtime.now() - Number(since) >= forMs;
}

export const onPlayerTaken = (listener: () => void): (() => void) =>
  webStorage.onChange(KEY, () => isPlayerTaken() && listener());
