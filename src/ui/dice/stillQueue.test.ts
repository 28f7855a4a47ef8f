/*
 * Checks that requests made together are drawn in turn, that a failing one gives an empty text
 * without holding up the next, and that the renderer is released once per emptied queue. A fake
 * drawing module logs its steps in place of real graphics.
 */
import { expect, test, vi } from "vitest";
import type { StillRequest } from "./model";
import { renderDiceStill } from "./stillQueue";

const log: string[] = [];

vi.mock("./still", () => ({
  async renderOne({ modelUrl }: StillRequest) {
    log.push(`begin ${modelUrl}`);
    // Gives way in the middle of a drawing, so that overlapping ones would show as two begins in a
    // row.
    await Promise.resolve();
    log.push(`end ${modelUrl}`);
    if (modelUrl === "broken") throw new Error("no such model");
    return `picture of ${modelUrl}`;
  },
  releaseRenderer: () => log.push("release"),
}));

const still = (modelUrl: string) => renderDiceStill({ modelUrl, size: 72 });

test("pictures are drawn one after the other, and the renderer is given back when nobody waits", async () => {
  const pictures = await Promise.all([still("a"), still("broken"), still("b")]);
  expect(pictures).toEqual(["picture of a", "", "picture of b"]);
  expect(log).toEqual(["begin a", "end a", "begin broken", "end broken", "begin b", "end b", "release"]);
  await expect(still("c")).resolves.toBe("picture of c");
  // The first seven entries belong to the first run. The queue releases the renderer in the same
  // go in which it settles the last picture, so the entry is there already.
  expect(log.slice(7)).toEqual(["begin c", "end c", "release"]);
});
