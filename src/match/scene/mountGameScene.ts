import { showScene } from "./gameCanvas";
import { GameScene } from "./gameScene";
import type { Room } from "./room";
import type { Table } from "./table";

export { layTable } from "./table";

/** The match as the page around it handles it. Everything else passes through the match events. */
export interface MatchCanvas {
  /** Whenever what lies over the canvas leaves another room to boards and dice. */
  setRoom(room: Room): void;
  /** Stops clock, movement and input; the picture stays. */
  setPaused(paused: boolean): void;
  /** For developers: ends the match as if the player had never missed. */
  winPerfectly(): void;
  /** Ends everything that is still under way, without another event. */
  destroy(): void;
}

/** Puts the match that was handed over on the table, in this element. */
export function mountGameScene({ game, dice }: Table, container: HTMLElement, room?: Room): MatchCanvas {
  const scene = new GameScene(dice, room);
  const leave = showScene(game, scene, container);
  return {
    setRoom: (room) => scene.setRoom(room),
    setPaused: (paused) => scene.setPaused(paused),
    winPerfectly: () => scene.winPerfectly(),
    destroy() {
      scene.close();
      leave();
    },
  };
}
