/** Draws from a source of numbers from 0 up to, but not including, 1. */
export type Random = () => number;

export function pickRandom<T>(choices: readonly T[], random: Random): T | null {
  return choices[Math.floor(random() * choices.length)] ?? null;
}

/** A whole number from `min` to `max`, both included; `min` when `max` lies below it. */
export function randomWhole(min: number, max: number, random: Random): number {
  return max < min ? min : min + Math.floor(random() * (max - min + 1));
}
