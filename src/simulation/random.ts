import type { Player as PlayerState } from "../schema/generated/game_pb";

declare module "../core/services" {
  interface Services {
    random: RandomManager;
  }
}

/** A small generator whose whole state is one 32-bit number, so that it can be saved. */
export class Xorshift {
  static readonly DEFAULT_SEED = 2463534242;
  private y = Xorshift.DEFAULT_SEED;

  constructor(seed?: number) {
    if (seed !== undefined) this.init(seed);
  }

  init(seed: number): void {
    const state = seed >>> 0;
    if (state === 0) throw new Error("RNG seed may not be zero");
    this.y = state;
  }

  generate(): number {
    this.y ^= this.y << 13;
    this.y ^= this.y >>> 17;
    this.y ^= this.y << 5;
    this.y >>>= 0;
    return this.y;
  }
}

const DEFAULT_STATE = "Default";
export const LOOT_TABLE_RNG_STATE = "LootTables";

type Range = [min: number, max: number];

/** Named streams of chance that go on after a reload where they stopped: every draw moves the saved state. */
export class RandomManager {
  private player!: PlayerState;
  private global!: Xorshift;
  private readonly streams = new Map<string, Xorshift>();

  init(player: PlayerState): void {
    this.player = player;
    this.global = new Xorshift(player.globalRngSeed || 1);
    this.streams.clear();
  }

  /** Any unsigned 32-bit number but 0. */
  rollRaw(stream = DEFAULT_STATE): number {
    let generator = this.streams.get(stream);
    if (!generator) {
      generator = new Xorshift((this.player.rngState[stream] ?? this.seedOfNewStream()) || 1);
      this.streams.set(stream, generator);
    }
    const value = generator.generate();
    this.player.rngState[stream] = value;
    return value;
  }

  /** A whole number from `min` to below `max`. */
  rollExclusive(...range: Range): number;
  rollExclusive(stream: string, ...range: Range): number;
  rollExclusive(...roll: Range | [string, ...Range]): number {
    const [stream, min, max] = roll.length === 2 ? [DEFAULT_STATE, ...roll] : roll;
    return min + (this.rollRaw(stream) % (max - min));
  }

  /** A whole number from `min` to `max`, both included. */
  rollInclusive(...range: Range): number;
  rollInclusive(stream: string, ...range: Range): number;
  rollInclusive(...roll: Range | [string, ...Range]): number {
    const [stream, min, max] = roll.length === 2 ? [DEFAULT_STATE, ...roll] : roll;
    return this.rollExclusive(stream, min, max + 1);
  }

  private seedOfNewStream(): number {
    const seed = this.global.generate();
    this.player.globalRngSeed = seed;
    return (seed + 1) >>> 0;
  }
}
