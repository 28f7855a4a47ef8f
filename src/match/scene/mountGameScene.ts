import { createGameCanvas } from "./gameCanvas";
import { fetchDice, GameScene } from "./gameScene";
import type { Room } from "./room";
import { fetchPictures } from "./textures";

/** The match as the page around it handles it. Everything else passes through the match events. */
export interface MatchCanvas {
  /** Whenever what lies over the canvas leaves another room to boards and dice. */
  setRoom(room: Room): void;
  /** Stops clock, movement and input; the picture stays. */
  setPaused(paused: boolean): void;
  /** For developers: ends the match as if the player had never missed. */
  winPerfectly(): void;
  /** Ends everything that is still under way, without another event, and gives its memory back. */
  destroy(): void;
}

/** Brings the pictures and the dice before there is a match. */
export const fetchSceneAhead = () => Promise.all([fetchPictures(), fetchDice()]);

/** Puts the match that was handed over on a canvas in this element. It may still fail when it loads what it needs. */
export async function mountGameScene(
  container: HTMLElement,
  onFailure?: (error: unknown) => void,
): Promise<MatchCanvas> {
  const scene = new GameScene(onFailure);
  const game = await createGameCanvas(container, scene);
  return {
    setRoom: (room) => scene.setRoom(room),
    setPaused: (paused) => scene.setPaused(paused),
    winPerfectly: () => scene.winPerfectly(),
    destroy() {
      scene.close();
      game.destroy(true);
    },
  };
}
