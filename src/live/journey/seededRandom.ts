const MODULUS = 2 ** 31 - 1;

/** Draws the same numbers from the same seed on every device. */
export class SeededRandom {
  private state: number;

  constructor(seed: number) {
    this.state = seed & MODULUS || 1;
  }

  /** A whole number from `min` to below `max`. */
  next(min: number, max: number): number {
    this.state = (this.state * 48_271) % MODULUS;
    return min + (this.state % (max - min));
  }
}
