/** The pictures of the match: those that are loaded, and small ones that are drawn here. */

import type { Game } from "phaser";
import { pause } from "../../core/pause";
import { redraw } from "./gameCanvas";

const PICTURES = {
  letterTrayBackground: "game/LetterTrayBackground",
  ship0: "korvane/Ship0",
  ship1: "korvane/Ship1",
  ship2: "korvane/Ship2",
  ship3: "korvane/Ship3",
  target: "korvane/Target",
  blueCannon: "korvane/BlueCannon",
  blueBullet: "korvane/BlueBullet",
  redCannon: "korvane/RedCannon",
  redBullet: "korvane/RedBullet",
  flagDetected: "korvane/FlagDetected",
  repairIcon: "korvane/RepairIcon",
  crossBlue: "korvane/CrossBlue",
  crossRed: "korvane/CrossRed",
};

/** Those that have come. They stay for all matches. */
const pictures = new Map<string, HTMLImageElement>();

/** Fetches the pictures that have not come yet. A match does without those that can't be had. */
export async function fetchPictures(): Promise<void> {
  const missing = Object.entries(PICTURES).filter(([key]) => !pictures.has(key));
  await Promise.all(
    missing.map(async ([key, path]) => {
      const picture = new Image();
      picture.src = `/assets/${path}.png`;
      await picture.decode().then(
        () => pictures.set(key, picture),
        () => {},
      );
    }),
  );
}

/** Between two pictures the page can answer a tap: the browser takes each out of its file once more. */
export async function addPictures({ textures }: Game): Promise<void> {
  for (const [key, picture] of pictures) {
    if (textures.exists(key)) continue;
    await pause(0);
    textures.addImage(key, picture);
  }
}

type Pen = CanvasRenderingContext2D;

/** Nobody sees that a picture has been stretched by less. */
const SHARP_ENOUGH = 1.1;

/**
 * Draws a picture, which is then as large as the drawing whatever its `density`: the pixels for one unit. Once drawn it
 * is drawn again only to become sharper.
 */
export function drawTexture(
  game: Game,
  key: string,
  width: number,
  height: number,
  draw: (pen: Pen) => void,
  density = 1,
): void {
  const { textures } = game;
  const drawn = textures.exists(key) && textures.get(key).source[0]!;
  const canvas = drawn ? (drawn.image as HTMLCanvasElement) : document.createElement("canvas");
  const pixels = Math.ceil(width * density);
  if (drawn && SHARP_ENOUGH * canvas.width >= pixels) return;
  canvas.width = pixels;
  canvas.height = Math.ceil(height * density);
  // Otherwise the graphics card would draw it, and give it back before it takes it.
  const pen = canvas.getContext("2d", { willReadFrequently: true })!;
  const paint = () => {
    pen.scale(canvas.width / width, canvas.height / height);
    draw(pen);
  };
  paint();
  if (drawn) drawn.update();
  else textures.create(key, [canvas], width, height)!.add("__BASE", 0, 0, 0, width, height);
  // It comes back empty when the browser's graphics process has died.
  canvas.oncontextrestored = () => {
    paint();
    textures.get(key).source[0]!.update();
    redraw({ game });
  };
}

const white = (opacity: number) => `rgb(255 255 255 / ${opacity})`;

function fillCircle(pen: Pen, x: number, y: number, radius: number, style: string | CanvasGradient): void {
  pen.fillStyle = style;
  pen.beginPath();
  pen.arc(x, y, radius, 0, 2 * Math.PI);
  pen.fill();
}

/** Two little waves beside one another. */
export function traceRipple(pen: Pen, x: number, y: number, reach: number): void {
  pen.moveTo(x - reach, y);
  pen.quadraticCurveTo(x - reach / 2, y + reach / 2, x, y);
  pen.quadraticCurveTo(x + reach / 2, y + reach / 2, x + reach, y);
}

export function drawEffectTextures(game: Game): void {
  drawTexture(game, "sea", 2, 256, (pen) => {
    const depth = pen.createLinearGradient(0, 0, 0, 256);
    depth.addColorStop(0, "#4d8fc4");
    depth.addColorStop(1, "#21425c");
    pen.fillStyle = depth;
    pen.fillRect(0, 0, 2, 256);
  });
  drawTexture(game, "panel", 480, 2, (pen) => {
    pen.fillStyle = "#1d3f5b";
    pen.fillRect(0, 0, 480, 2);
    ["#7a4620", "#e0a468", "#c98d52", "#c98d52", "#7a4620"].forEach((wood, i) => {
      pen.fillStyle = wood;
      pen.fillRect(2 * i, 0, 2, 2);
    });
  });
  drawTexture(game, "ripples", 320, 160, (pen) => {
    pen.strokeStyle = white(0.09);
    pen.lineWidth = 10;
    pen.lineCap = "round";
    traceRipple(pen, 64, 40, 36);
    traceRipple(pen, 224, 120, 36);
    pen.stroke();
  });
  drawTexture(game, "sunlight", 128, 128, (pen) => {
    const light = pen.createRadialGradient(64, 64, 0, 64, 64, 64);
    light.addColorStop(0, "rgb(110 205 255 / 0.6)");
    light.addColorStop(0.5, "rgb(110 205 255 / 0.25)");
    light.addColorStop(1, "rgb(110 205 255 / 0)");
    fillCircle(pen, 64, 64, 64, light);
  });
  drawTexture(game, "puff", 32, 32, (pen) => {
    const cloud = pen.createRadialGradient(16, 16, 0, 16, 16, 16);
    cloud.addColorStop(0, white(1));
    cloud.addColorStop(0.45, white(0.85));
    cloud.addColorStop(1, white(0));
    fillCircle(pen, 16, 16, 16, cloud);
  });
  drawTexture(game, "drop", 32, 32, (pen) => fillCircle(pen, 16, 16, 15, "white"));
  drawTexture(game, "ring", 64, 64, (pen) => {
    pen.strokeStyle = "white";
    pen.lineWidth = 4;
    pen.beginPath();
    pen.arc(32, 32, 29, 0, 2 * Math.PI);
    pen.stroke();
  });
  drawTexture(game, "sparkle", 16, 16, (pen) => {
    pen.fillStyle = "white";
    for (let corner = 0; corner < 8; corner++) {
      const radius = corner % 2 === 0 ? 8 : 2.4;
      const angle = (corner / 4) * Math.PI;
      pen.lineTo(8 + radius * Math.cos(angle), 8 + radius * Math.sin(angle));
    }
    pen.fill();
  });
}
