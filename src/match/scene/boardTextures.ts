/** What a board is drawn with, apart from the pictures that are loaded. */

import type { Game } from "phaser";
import { pause } from "../../core/pause";
import { boardCells } from "../rules/fleet";
import { readMatchConfig } from "../tuning";
import { viewOf } from "./gameCanvas";
import { placeBoard, type Room } from "./room";
import { drawTexture, traceRipple } from "./textures";

export const FONT = "Nunito, sans-serif";

const RULERS = {
  own: { pill: "#23587e", shine: "120 215 255", number: "#0e273a" },
  enemy: { pill: "#675151", shine: "255 176 130", number: "#3b190f" },
};

type Pen = CanvasRenderingContext2D;
type Paint = string | CanvasGradient;

function fillBox(pen: Pen, x: number, y: number, width: number, height: number, round: number, paint: Paint) {
  pen.fillStyle = paint;
  pen.beginPath();
  pen.roundRect(x, y, width, height, round);
  pen.fill();
}

/** A gradient from one height to another, with its colours at even distances. */
function fade(pen: Pen, from: number, to: number, ...colors: string[]): CanvasGradient {
  const gradient = pen.createLinearGradient(0, from, 0, to);
  colors.forEach((color, i) => {
    gradient.addColorStop(i / (colors.length - 1), color);
  });
  return gradient;
}

/** Side of a board before it is scaled to the screen. */
export const BOARD_BASE_PX = 300;
/** Of a board's pictures, in pixels for one of its units: on the largest screens they would take too much memory. */
const MAX_DENSITY = 4;

/** Draws a square picture under this name. */
type Draw = (key: string, side: number, paint: (pen: Pen) => void) => void;

/** As sharp as boards are that lie in this room. Between the steps the page can answer a tap. */
export async function drawBoards(game: Game, room: Room): Promise<void> {
  const { boardSize } = readMatchConfig();
  const cellSize = BOARD_BASE_PX / boardSize;
  const { side } = placeBoard(room, boardSize);
  const density = Math.min(MAX_DENSITY, (viewOf(game).ratio * side) / BOARD_BASE_PX);
  const draw: Draw = (key, side, paint) => drawTexture(game, key, side, side, paint, density);
  for (const step of [
    () => drawMarks(draw, cellSize),
    () => drawWaterLight(draw, boardSize, cellSize),
    () => drawFrame(draw, "enemy", boardSize, cellSize),
    () => drawFrame(draw, "own", boardSize, cellSize),
  ]) {
    await pause(0);
    step();
  }
}

/** What lies in single cells. */
function drawMarks(draw: Draw, cellSize: number): void {
  const tile = cellSize - 1;
  draw("cell", tile, (pen) => {
    fillBox(pen, 0, 0, tile, tile, 6, "#b9cddd");
    fillBox(pen, 0, 0, tile, tile - 2, 6, fade(pen, 0, tile, "#fff", "#fff", "#e6eef5"));
  });
  draw("burn", tile, (pen) => {
    fillBox(pen, 0, 0, tile, tile, 6, "rgb(0 0 0 / 0.5)");
    const glow = pen.createRadialGradient(tile / 2, tile / 2, 0, tile / 2, tile / 2, 0.7 * tile);
    glow.addColorStop(0, "rgb(120 190 240 / 0.5)");
    glow.addColorStop(1, "rgb(120 190 240 / 0.08)");
    fillBox(pen, 0, 0, tile, tile, 6, glow);
  });
  draw("repairFrame", tile, (pen) => {
    pen.fillStyle = "rgb(255 180 0 / 0.18)";
    pen.strokeStyle = "#ffb400";
    pen.lineWidth = 2;
    pen.roundRect(1, 1, tile - 2, tile - 2, 5);
    pen.fill();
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
  const mark = (key: string, color: string, radius: number, ripples: readonly number[]) =>
    draw(key, tile, (pen) => {
      const circle = (size: number) => {
        pen.beginPath();
        pen.arc(tile / 2, tile / 2, size * cellSize, 0, 2 * Math.PI);
      };
      const foam = pen.createRadialGradient(tile / 2, tile / 2, 0, tile / 2, tile / 2, tile / 2);
      foam.addColorStop(0.3, "rgb(255 255 255 / 0.3)");
      foam.addColorStop(1, "rgb(255 255 255 / 0)");
      pen.fillStyle = foam;
      circle(0.48);
      pen.fill();
      pen.strokeStyle = "rgb(255 255 255 / 0.75)";
      pen.lineWidth = 1.6;
      for (const ripple of ripples) {
        circle(ripple);
        pen.stroke();
      }
      pen.strokeStyle = "#000";
      pen.lineWidth = 3;
      circle(radius);
      pen.stroke();
      pen.fillStyle = color;
      pen.fill();
    });
  mark("nearMiss", "#ffde85", 0.13, [0.26, 0.38]);
  mark("miss", "#7099cc", 0.07, [0.19]);
}

/** Light and ripples on the water of all cells of a board. */
function drawWaterLight(draw: Draw, boardSize: number, cellSize: number): void {
  const side = boardSize * cellSize;
  const tile = cellSize - 1;
  const corners = boardCells(boardSize).map(({ row, col }) => ({
    x: (col - 1) * cellSize + 0.5,
    y: (row - 1) * cellSize + 0.5,
  }));
  draw("waterLight", side, (pen) => {
    const sun = pen.createRadialGradient(0.3 * side, 0.1 * side, 0, 0.3 * side, 0.1 * side, 1.1 * side);
    sun.addColorStop(0, "rgb(170 235 255 / 0.32)");
    sun.addColorStop(0.55, "rgb(60 180 250 / 0.24)");
    sun.addColorStop(1, "rgb(0 105 195 / 0.34)");
    pen.fillStyle = sun;
    for (const { x, y } of corners) pen.roundRect(x, y, tile, tile - 2, 6);
    pen.fill();

    pen.strokeStyle = "rgb(255 255 255 / 0.24)";
    pen.lineWidth = 0.055 * cellSize;
    pen.lineCap = "round";
    pen.beginPath();
    corners.forEach(({ x, y }, i) => {
      // Scattered, but the same every time.
      const [right, down] = [0.28 + 0.44 * ((i * 0.618034) % 1), 0.2 + 0.55 * ((i * 0.754878) % 1)];
      traceRipple(pen, x + right * tile, y + down * tile, 0.2 * tile);
    });
    pen.stroke();

    pen.lineWidth = 2;
    for (const { x, y } of corners) {
      pen.strokeStyle = fade(pen, y, y + 0.5 * tile, "rgb(255 255 255 / 0.7)", "rgb(255 255 255 / 0)");
      pen.beginPath();
      pen.roundRect(x + 0.7, y + 0.7, tile - 1.4, tile, 5.5);
      pen.stroke();
    }
  });
}

/** A brass star of eight points, the diagonal ones shorter. */
function drawCompass(pen: Pen, x: number, y: number, radius: number): void {
  const trace = (down: number) => {
    pen.beginPath();
    for (let corner = 0; corner < 16; corner++) {
      const reach = corner % 2 ? 0.3 : corner % 4 ? 0.6 : 1;
      const angle = (corner / 8) * Math.PI;
      pen.lineTo(x + reach * radius * Math.cos(angle), y + down + reach * radius * Math.sin(angle));
    }
    pen.fill();
  };
  pen.fillStyle = "rgb(90 45 12 / 0.7)";
  trace(1.2);
  pen.fillStyle = fade(pen, y - radius, y + radius, "#ffe27a", "#f8be00");
  trace(0);
}

const RIM = 6;
/** For the shadow around the frame. */
const MARGIN = 14;

const rulerOf = (cellSize: number) => ({
  thickness: Math.round(0.55 * cellSize),
  distance: Math.round(0.45 * cellSize),
});

/** Left of the water and above it, where the frame begins. */
function frameStart(cellSize: number): number {
  const { thickness, distance } = rulerOf(cellSize);
  return -distance - thickness / 2 - RIM;
}

/** The corner of the frame's picture, seen from that of the water. */
export const frameCorner = (cellSize: number) => frameStart(cellSize) - MARGIN;

/** The board that holds the water, with the numbers of the columns above it and those of the rows on its left. */
function drawFrame(draw: Draw, board: keyof typeof RULERS, boardSize: number, cellSize: number): void {
  const length = boardSize * cellSize;
  const { thickness, distance } = rulerOf(cellSize);
  const { pill, shine, number } = RULERS[board];
  const start = frameStart(cellSize);
  const side = length + RIM - start;

  const drawPill = (pen: Pen, x: number, y: number, width: number, height: number, text: string) => {
    fillBox(pen, x, y + 1.5, width, height, 6, "rgb(40 20 8 / 0.55)");
    fillBox(pen, x, y, width, height, 6, pill);
    fillBox(
      pen,
      x,
      y,
      width,
      height,
      6,
      fade(pen, y, y + height, `rgb(${shine} / 0.55)`, `rgb(${shine} / 0.25)`),
    );
    const [middleX, middleY] = [x + width / 2, y + height / 2 + 0.02 * cellSize];
    pen.fillStyle = "rgb(255 255 255 / 0.4)";
    pen.fillText(text, middleX, middleY + 1);
    pen.fillStyle = number;
    pen.fillText(text, middleX, middleY);
  };
  draw(`frame-${board}`, side + 2 * MARGIN, (pen) => {
    pen.translate(MARGIN - start, MARGIN - start);
    // Rings cost a phone far less than a blur does.
    pen.lineWidth = 1;
    for (let ring = 0; ring < MARGIN - 4; ring++) {
      pen.strokeStyle = `rgb(5 22 36 / ${0.4 * (1 - ring / (MARGIN - 4)) ** 2})`;
      pen.beginPath();
      pen.roundRect(start - ring, start + 4 - ring, side + 2 * ring, side + 2 * ring, 12 + ring);
      pen.stroke();
    }
    fillBox(pen, start, start + 2, side, side, 12, "#7a4620");
    fillBox(pen, start, start, side, side - 1, 12, fade(pen, start, length, "#e0a468", "#c98d52"));
    pen.strokeStyle = "rgb(255 236 200 / 0.7)";
    pen.lineWidth = 1.2;
    pen.beginPath();
    pen.roundRect(start + 1, start + 1, side - 2, side - 4, 11);
    pen.stroke();

    fillBox(pen, -3.5, -3.5, length + 7, length + 7, 9, "#f8be00");
    fillBox(pen, -2, -2, length + 4, length + 4, 8, fade(pen, 0, length, "#143a57", "#1d5681"));

    drawCompass(pen, -distance, -distance, 0.42 * thickness);
    pen.font = `700 ${Math.round(0.36 * cellSize)}px ${FONT}`;
    pen.textAlign = "center";
    pen.textBaseline = "middle";
    const across = -distance - thickness / 2;
    for (let i = 0; i < boardSize; i++) {
      const along = i * cellSize + 0.5;
      drawPill(pen, along, across, cellSize - 1, thickness, String(i + 1));
      drawPill(pen, across, along, thickness, cellSize - 1, String(i + 1));
    }
  });
}
