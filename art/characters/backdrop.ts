// Flat patterns behind the portraits: few colours, so that the files stay small.
import { curve, ellipse, flat, group, lighter, line, mix, read } from "./pen";

/**
 * A band with a scalloped upper edge, filled down to 600. It begins one size left of the picture
 * and runs past its right side, so no end shows. The control point lies 0.55 of the size below y
 * and the curve sags half as far: about 20 for a size of 74.
 */
const waves = (y: number, size: number): string => {
  const crests: string[] = [];
  for (let x = -size; x < 512 + size; x += size)
    crests.push(`Q${x + size / 2} ${y + size * 0.55} ${x + size} ${y}`);
  return `M${-size} ${y}${crests.join("")}V600H${-size}Z`;
};

const patterns = {
  rays: (light: string) =>
    Array.from({ length: 12 }, (_, i) => {
      const at = (angle: number) => `${256 + Math.cos(angle) * 460} ${280 + Math.sin(angle) * 460}`;
      const angle = (i / 12) * Math.PI * 2 + 0.1;
      // A wedge is 0.26 wide and the step between wedges is about 0.52, so rays and gaps are
      // equally broad.
      return flat(`M256 280L${at(angle)}L${at(angle + 0.26)}Z`, light);
    }).join(""),
  waves: (light: string, dark: string) =>
    flat(ellipse(118, 128, 66), light) +
    flat(waves(300, 74), light) +
    flat(waves(372, 92), mix(light, dark, 0.5)),
  bubbles: (light: string) =>
    read(
      "70 330 34, 44 210 19, 112 118 26, 430 92 38, 470 230 22, 444 352 30, 250 40 18, 388 190 12, 96 420 15",
    )
      .map(
        ([x, y, r = 0]) =>
          flat(ellipse(x, y, r), light) +
          flat(ellipse(x - r * 0.35, y - r * 0.35, r * 0.22), lighter(light, 0.6)),
      )
      .join(""),
  clouds: (light: string) => {
    const cloud = "-80 24 0.3, -84 0, -54 -16, -30 -40, 8 -36, 30 -16, 66 -14, 84 8, 78 24 0.3";
    return read("70 130 1, 440 96 1.1, 24 330 1.1, 476 300 1")
      .map(([x, y, s = 1]) => group(flat(curve(cloud), light), `translate(${x} ${y}) scale(${s})`))
      .join("");
  },
  // Slanted bands 60 wide, 120 apart. They move 620 sideways over a height of 620, so they lean at
  // 45 degrees.
  stripes: (light: string) =>
    [-300, -180, -60, 60, 180, 300, 420]
      .map((x) => flat(`M${x} 600L${x + 620} -20H${x + 680}L${x + 60} 600Z`, light))
      .join(""),
  dots: (light: string) => {
    const dots: string[] = [];
    for (let row = 0; row < 8; row++)
      for (let column = 0; column < 8; column++)
        dots.push(flat(ellipse(column * 72 + (row % 2) * 36, row * 66 + 24, 13), light));
    return dots.join("");
  },
  // Strokes of 30 at radii 66 apart leave gaps of 36.
  rings: (light: string, dark: string) =>
    [312, 246, 180]
      .map((r, i) => line(ellipse(256, 280, r), i === 1 ? mix(light, dark, 0.5) : light, 30))
      .join(""),
};

export type Pattern = keyof typeof patterns;

/**
 * Both tints come from the ground's own colour, so an entry names one colour. Patterns that take
 * just the light tint ignore the second.
 */
export const backdrop = (pattern: Pattern, color: string) =>
  flat("M-80 -80H592V592H-80Z", color) +
  patterns[pattern](mix(color, "#ffffff", 0.2), mix(color, "#21425c", 0.14));
