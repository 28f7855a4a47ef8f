/** A table to play on in tests, in place of everything that draws: it only takes taps, and effects last no time. */

import type { BoardCell } from "../rules/fleet";

/** Whatever is asked of it, it gives itself, and counts as 0. */
const nothing: object = new Proxy(() => {}, {
  get: (_, name) => (name === "then" ? undefined : name === Symbol.toPrimitive ? () => 0 : nothing),
  apply: () => nothing,
});

// Phaser

export class Scene {
  time = {
    addEvent() {},
    delayedCall(ms: number, callback: () => void) {
      const timer = setTimeout(callback, ms);
      return { remove: () => clearTimeout(timer) };
    },
  };
}

// The parts of the scene that draw

export class BoardView {
  static shown = {} as Record<"enemy" | "own", BoardView>;
  lit: readonly BoardCell[] = [];
  denied: readonly BoardCell[] = [];
  onCellTap = (_cell: BoardCell, _isDenied: boolean) => {};

  constructor(_scene: Scene, mode: "enemy" | "own") {
    BoardView.shown[mode] = this;
  }
  setCandidates(cells: readonly BoardCell[] = [], { denied = [] as readonly BoardCell[] } = {}): void {
    this.lit = cells;
    this.denied = denied;
  }
}

export class DiceTray3 {
  static shown: DiceTray3;
  /** For the next roll, where the scene doesn't name them. */
  static nextFaces: number[] = [];
  values = [1, 1, 1];
  held = [false, false, false];
  onHold = () => {};

  constructor() {
    DiceTray3.shown = this;
  }
  async roll(_spacingMs: number, faces = DiceTray3.nextFaces): Promise<void> {
    this.values = this.values.map((value, die) => (this.held[die] ? value : faces[die]!));
  }
  forceValues(values: number[]): void {
    this.values = values;
  }
  releaseAll(): void {
    this.held = [false, false, false];
  }
}

for (const { prototype } of [Scene, BoardView, DiceTray3]) Object.setPrototypeOf(prototype, nothing);

export const BOARD_BASE_PX = 300;
export const viewOf = () => ({ width: 390, height: 844, ratio: 1 });
export const redraw = () => {};
export const drawBoards = async () => {};
export const playImpactBurst = () => {};
export const playCannonShot = async () => {};
export const playOutcomeBanner = async () => {};
export const playPassBanner = async () => {};
