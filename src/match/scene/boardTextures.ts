/** What a board is drawn with, apart from the pictures that are loaded. */

import type { GameObjects, Scene } from "phaser";
import { drawTexture } from "./textures";

export const FONT = "Nunito, sans-serif";

/** Boards are drawn up to one and a half times their size, on screens of double density. */
const DENSITY = 3;

const RULERS = {
  own: { pill: "#23587e", number: "#0e273a" },
  enemy: { pill: "#675151", number: "#3b190f" },
};

export function drawBoardTextures(scene: Scene, cellSize: number): void {
  const draw = (key: string, size: number, paint: (pen: CanvasRenderingContext2D) => void) =>
    drawTexture(scene, key, size, size, paint, DENSITY);

  const tile = cellSize - 1;
  draw("cell", tile, (pen) => {
    const light = pen.createLinearGradient(0, 0, 0, tile);
    light.addColorStop(0, "#fff");
    light.addColorStop(1, "#ececec");
    pen.fillStyle = light;
    pen.roundRect(0, 0, tile, tile, 6);
    pen.fill();
  });
  draw("burn", tile, (pen) => {
    pen.fillStyle = "rgb(0 0 0 / 0.5)";
    pen.roundRect(0, 0, tile, tile, 6);
    pen.fill();
  });
  draw("repairFrame", tile, (pen) => {
    pen.strokeStyle = "#ffb400";
    pen.lineWidth = 2;
    pen.roundRect(1, 1, tile - 2, tile - 2, 5);
    pen.stroke();
  });
  draw("bombFrame", 2 * cellSize, (pen) => {
    pen.fillStyle = "rgb(255 51 51 / 0.35)";
    pen.strokeStyle = "#f33";
    pen.lineWidth = 3;
    pen.roundRect(3.5, 3.5, 2 * cellSize - 7, 2 * cellSize - 7, 8);
    pen.fill();
    pen.stroke();
  });
  const mark = (key: string, color: string, radius: number) =>
    draw(key, tile, (pen) => {
      pen.fillStyle = color;
      pen.lineWidth = 3;
      pen.arc(tile / 2, tile / 2, radius, 0, 2 * Math.PI);
      pen.stroke();
      pen.fill();
    });
  mark("nearMiss", "#ffde85", 0.13 * cellSize);
  mark("miss", "#7099cc", 0.07 * cellSize);
}

/** The numbers of the columns, above the grid, and those of the rows, left of it. */
export function drawRulers(
  scene: Scene,
  board: keyof typeof RULERS,
  boardSize: number,
  cellSize: number,
): GameObjects.Image[] {
  const length = boardSize * cellSize;
  const thickness = Math.round(0.55 * cellSize);
  const distance = Math.round(0.45 * cellSize);
  const { pill, number } = RULERS[board];

  return [false, true].map((isUpright) => {
    const [width, height] = isUpright ? [thickness, length] : [length, thickness];
    const key = `ruler-${board}-${isUpright ? "rows" : "columns"}`;
    drawTexture(
      scene,
      key,
      width,
      height,
      (pen) => {
        pen.font = `800 ${Math.round(0.36 * cellSize)}px ${FONT}`;
        pen.textAlign = "center";
        pen.textBaseline = "middle";
        for (let i = 0; i < boardSize; i++) {
          const along = i * cellSize + 0.5;
          const [x, y] = isUpright ? [0, along] : [along, 0];
          pen.fillStyle = pill;
          pen.beginPath();
          if (isUpright) pen.roundRect(x, y, thickness, cellSize - 1, 6);
          else pen.roundRect(x, y, cellSize - 1, thickness, 6);
          pen.fill();
          pen.fillStyle = number;
          const middle = along + (cellSize - 1) / 2;
          const [textX, textY] = isUpright ? [thickness / 2, middle] : [middle, thickness / 2];
          pen.fillText(String(i + 1), textX, textY + 0.02 * cellSize);
        }
      },
      DENSITY,
    );
    const [x, y] = isUpright ? [-distance, length / 2] : [length / 2, -distance];
    return scene.add.image(x, y, key).setDisplaySize(width, height);
  });
}
