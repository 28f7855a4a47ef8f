/*
 * Gives repeatable randomness: seededRandom turns its parts into a generator, and sample uses one
 * to draw items from a list, each at most once.
 */
import { createHash } from "node:crypto";

/** The same parts always give the same sequence of numbers in [0, 1). */
export function seededRandom(...parts: (string | number)[]): () => number {
  let state = createHash("md5").update(parts.join(":")).digest().readUInt32BE();
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

export function sample<T>(items: readonly T[], count: number, random: () => number): T[] {
  // One number is drawn per item before sorting, so asking for more than there are returns all of
  // them, shuffled.
  return items
    .map((item) => ({ item, order: random() }))
    .sort((a, b) => a.order - b.order)
    .slice(0, count)
    .map(({ item }) => item);
}
