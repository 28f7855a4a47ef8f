import type { Point, Rect } from "../events";

/** What the page leaves to the scene, in pixels from the corner of the canvas. */
export interface Room {
  /** Both boards lie here, one at a time. */
  boards: Rect;
  /** The dice lie here, below the boards or beside them. */
  tray: Rect;
}

/** With dice in their usual size. */
export const TRAY_HEIGHT = 100;
/** For the buttons below the tray. */
const BUTTONS_HEIGHT = 110;
const SCOREBOARD_BOTTOM = 146;
/** At least, beside the boards in a wide window. */
const PANEL_WIDTH = 350;

/** About where the page will leave room, before there is a page, and where there is none around the scene. */
export function defaultRoom({ width, height }: Pick<Rect, "width" | "height">): Room {
  if (width > height) {
    const side = Math.min(width - PANEL_WIDTH, height);
    const trayHeight = width >= 1200 && height >= 720 ? 1.3 * TRAY_HEIGHT : TRAY_HEIGHT;
    return {
      boards: { x: 0, y: 0, width: side, height },
      tray: { x: side, y: (height - trayHeight) / 2, width: width - side, height: trayHeight },
    };
  }
  const trayTop = height - BUTTONS_HEIGHT - TRAY_HEIGHT;
  return {
    boards: { x: 0, y: SCOREBOARD_BOTTOM, width, height: trayTop - SCOREBOARD_BOTTOM },
    tray: { x: 0, y: trayTop, width, height: TRAY_HEIGHT },
  };
}

/** In cells: on the left and above it holds numbers. */
const FRAME = { wide: 0.86, narrow: 0.12 };

export const isTrayBeside = ({ boards, tray }: Room) => tray.x >= boards.x + boards.width;

/** The corner and the side of a board that is as large as its room allows. */
export function placeBoard(room: Room, boardSize: number): Point & { side: number } {
  const { x, y, width, height } = room.boards;
  const cells = boardSize + FRAME.wide + FRAME.narrow;
  if (isTrayBeside(room)) {
    const cell = (0.96 * Math.min(width, height)) / cells;
    const start = (space: number) => (space - cells * cell) / 2 + FRAME.wide * cell;
    return { x: x + start(width), y: y + start(height), side: boardSize * cell };
  }
  // The frame of a large board would reach the status line above it, or the edges of the window.
  const widest = Math.min(width - 84, ((width - 16) * boardSize) / cells);
  const side = Math.max(1, Math.min(widest, height - 80, 0.775 * height));
  // What the frame takes on the left, where it holds numbers, more than on the right.
  const rulers = (0.74 * side) / boardSize;
  return { x: x + (width - side + rulers) / 2, y: y + (height - side) / 2 + 30, side };
}
