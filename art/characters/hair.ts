// Hair, braids, curls and moustaches.
import { fluff, type Piece } from "./hats";
import { curve, ellipse, inside, mirrored, type Points, read, solid, strands } from "./pen";

/**
 * `points` go round the whole outline; the strands are kept within it. The outline is returned
 * too, so the result can be used wherever a hat's `Piece` can.
 */
export const hair = (color: string, points: Points, lines: readonly Points[] = [], depth = 12): Piece => {
  const outline = curve(points);
  return { outline, drawn: solid(outline, color, depth) + inside(outline, strands(color, lines)) };
};

/** Hair that frames the face below a hat, the same on both sides. */
export const sides = (color: string, right: Points, lines: readonly Points[] = []): Piece[] => [
  hair(color, mirrored(right), lines.map(mirrored)),
  hair(color, right, lines),
];

export const braid = (side: 1 | -1, color: string, ribbon: string, x = 122, y = 34, count = 4) => {
  const knots = Array.from({ length: count }, (_, i) => {
    // Each knot sits 31 lower, 3 further out and 2.5 narrower than the last. With the defaults the
    // fourth is at 131, 127 with r 17.5; a count above 10 would bring r to 0.
    const [cx, cy, r] = [side * (x + i * 3), y + i * 31, 25 - i * 2.5];
    const left = curve([
      [cx - r, cy - 16],
      [cx + 4, cy - 12],
      [cx + 8, cy + 14],
      [cx - r * 0.5, cy + 14],
    ]);
    const right = curve([
      [cx + r, cy - 16],
      [cx - 2, cy - 8],
      [cx - 6, cy + 18],
      [cx + r * 0.7, cy + 14],
    ]);
    return solid(left, color, 8) + solid(right, color, 8);
  });
  // One step beyond the last knot, at 134, 158 with the defaults, so the tail and ribbon follow
  // when `count` changes.
  const [ex, ey] = [side * (x + count * 3), y + count * 31];
  return (
    knots.join("") +
    solid(
      curve([
        [ex - 9, ey - 12],
        [ex + 9, ey - 12],
        [ex + 14, ey + 16],
        [ex, ey + 30, 0],
        [ex - 14, ey + 16],
      ]),
      color,
      7,
    ) +
    solid(ellipse(ex, ey - 10, 13, 8), ribbon, 5)
  );
};

export const moustache = (color: string, y: number, w: number, droop: number, curl = 0) => {
  // `curl` lifts the tip and pushes it outwards: w 60, droop 20 and curl 10 put it at 64, y + 10.
  const half = (s: 1 | -1) =>
    solid(
      curve([
        [0, y - 8],
        [s * w * 0.45, y - 12],
        [s * w * 0.85, y + droop * 0.5],
        [s * (w + curl * 0.4), y + droop - curl, 0],
        [s * w * 0.7, y + droop + 8 - curl * 0.2],
        [s * w * 0.3, y + 12],
        [0, y + 6],
      ]),
      color,
      8,
    ) +
    strands(
      color,
      [
        [
          [s * 8, y - 3],
          [s * w * 0.45, y - 2],
          [s * w * 0.8, y + droop * 0.7],
        ],
      ],
      4,
    );
  return half(-1) + half(1);
};

/**
 * Each ball is "x y r"; without r it shrinks to a point.
 */
export const curls = (color: string, balls: string) =>
  read(balls)
    .map(([x, y, r = 0]) => solid(fluff(x, y, r, 7), color, 9))
    .join("");
