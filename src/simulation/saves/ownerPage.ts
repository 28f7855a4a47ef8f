import { randomUuid, runtime } from "../../platform/runtime";
import { webStorage } from "../../platform/webStorage";

// The game may be open in several pages of one browser. The player belongs to the one that started last.

const KEY = "__playing_page";
const thisPage = randomUuid();

export const takePlayer = (page = thisPage): boolean => webStorage.set(KEY, `${page} ${runtime.now()}`);

/** Whether another page took the player, at least so long ago. A clock that was set back since can't tell how long. */
export function isPlayerTaken(forMs = 0): boolean {
  const [page, since] = webStorage.get(KEY)?.split(" ") ?? [];
  const passed = runtime.now() - Number(since);
  return page !== undefined && page !== thisPage && (passed >= forMs || passed < 0);
}

export const onPlayerTaken = (listener: () => void): (() => void) =>
  webStorage.onChange(KEY, () => isPlayerTaken() && listener());
