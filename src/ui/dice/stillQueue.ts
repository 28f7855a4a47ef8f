import type { StillRequest } from "./model";

const queue: (StillRequest & { settle: (picture: string) => void })[] = [];
let processing = false;

/** The picture of a die as an address, or an empty text when it can't be drawn. */
export function renderDiceStill(request: StillRequest): Promise<string> {
  return new Promise((settle) => {
    queue.push({ ...request, settle });
    void processQueue();
  });
}

/** One picture after the other, all on one renderer, which is given back as soon as nobody waits. */
async function processQueue(): Promise<void> {
  if (processing) return;
  processing = true;
  const still = await import("./still").catch(() => null);
  for (let next = queue.shift(); next; next = queue.shift()) {
    next.settle((await still?.renderOne(next).catch(() => "")) ?? "");
  }
  still?.releaseRenderer();
  processing = false;
}
