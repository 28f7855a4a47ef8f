import { Scene } from "phaser";

/** The match on its canvas: boards, dice and everything that flies between them. */
export class GameScene extends Scene {
  constructor() {
    super("GameScene");
  }

  setScoreboardBottom(_y: number): void {}
  setPaused(_paused: boolean): void {}
  winPerfectly(): void {}
  close(): void {}
}
