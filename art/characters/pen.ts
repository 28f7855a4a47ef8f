// Curves, colours and the shading that all characters share. Everything is drawn as SVG text.

/** x, y and, for a corner, a third number: 0 = sharp, 1 = round (the default). */
export type Point = readonly [x: number, y: number, roundness?: number];

/** Points in short: "x y, x y roundness, ...". */
export type Points = string | readonly Point[];

export const read = (points: Points): readonly Point[] =>
  typeof points === "string"
    ? points.split(",").map((point) => point.trim().split(" ").map(Number) as unknown as Point)
    : points;

const round = (n: number) => Math.round(n * 10) / 10;

/** A smooth line through all points, closed unless stated. */
export function curve(outline: Points, closed = true): string {
  const points = read(outline);
  const count = points.length;
  const at = (i: number) =>
    closed ? points[(i + count) % count]! : points[Math.max(0, Math.min(count - 1, i))]!;
  const handle = (i: number, side: 1 | -1): [number, number] => {
    const [x, y, roundness = 1] = at(i);
    const [px, py] = at(i - 1);
    const [nx, ny] = at(i + 1);
    const reach = Math.hypot(at(i + side)[0] - x, at(i + side)[1] - y);
    const span = Math.hypot(px - x, py - y) + Math.hypot(nx - x, ny - y) || 1;
    const pull = (side * roundness * 0.37 * reach) / span;
    return [x + (nx - px) * pull, y + (ny - py) * pull];
  };
  let d = `M${round(points[0]![0])} ${round(points[0]![1])}`;
  for (let i = 0; i < (closed ? count : count - 1); i++) {
    const numbers = [...handle(i, 1), ...handle(i + 1, -1), at(i + 1)[0], at(i + 1)[1]];
    d += `C${numbers.map(round).join(" ")}`;
  }
  return closed ? `${d}Z` : d;
}

export const mirrored = (points: Points): Point[] =>
  read(points).map(([x, y, roundness]) => [-x, y, roundness ?? 1]);

/** A closed symmetrical shape from its right half, given from top to bottom. */
export function both(half: Points): string {
  const right = read(half);
  const left = mirrored(right.filter(([x]) => x !== 0)).reverse();
  return curve([...right, ...left]);
}

/** Points given for the right side of the picture, put on either side. */
export const on = (side: 1 | -1, points: Points) => (side === 1 ? read(points) : mirrored(points));

/** The same on the left and on the right. */
export const pair = (draw: (side: 1 | -1) => string) => draw(-1) + draw(1);

export function ellipse(cx: number, cy: number, rx: number, ry = rx): string {
  return `M${round(cx - rx)} ${round(cy)}a${rx} ${ry} 0 1 1 ${2 * rx} 0a${rx} ${ry} 0 1 1 ${-2 * rx} 0Z`;
}

/** An inked line: it swells to `width` in the middle and thins out towards both ends. */
export function inked(course: Points, width: number, ends = 0.25): string {
  const points = read(course);
  const steps = 8;
  const line: [number, number][] = [];
  for (let i = 0; i < points.length - 1; i++) {
    const p0 = points[Math.max(0, i - 1)]!;
    const [p1, p2] = [points[i]!, points[i + 1]!];
    const p3 = points[Math.min(points.length - 1, i + 2)]!;
    for (let s = 0; s < steps; s++) {
      const t = s / steps;
      const mid = (a: number, b: number, c: number, d: number) =>
        0.5 *
        (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
      line.push([mid(p0[0], p1[0], p2[0], p3[0]), mid(p0[1], p1[1], p2[1], p3[1])]);
    }
  }
  const last = points[points.length - 1]!;
  line.push([last[0], last[1]]);
  const edge = (side: 1 | -1) =>
    line.map(([x, y], i): [number, number] => {
      const [ax, ay] = line[Math.max(0, i - 1)]!;
      const [bx, by] = line[Math.min(line.length - 1, i + 1)]!;
      const length = Math.hypot(bx - ax, by - ay) || 1;
      const swell = ends + (1 - ends) * Math.sin((Math.PI * i) / (line.length - 1)) ** 0.7;
      const half = (side * width * swell) / 2;
      return [x - ((by - ay) / length) * half, y + ((bx - ax) / length) * half];
    });
  const [there, back] = [edge(1), edge(-1).reverse()];
  const cap = round((width * ends) / 2);
  const text = (list: [number, number][]) => list.map(([x, y]) => `${round(x)} ${round(y)}`).join("L");
  return `M${text(there)}A${cap} ${cap} 0 0 0 ${text(back)}A${cap} ${cap} 0 0 0 ${text(there.slice(0, 1))}Z`;
}

const channels = (color: string) => [1, 3, 5].map((i) => Number.parseInt(color.slice(i, i + 2), 16));

export function mix(from: string, to: string, share: number): string {
  const [a, b] = [channels(from), channels(to)];
  const mixed = a.map((value, i) => Math.round(value + (b[i]! - value) * share));
  return `#${mixed.map((value) => value.toString(16).padStart(2, "0")).join("")}`;
}

/** Towards the cool shade and the warm light of the common scene. */
export const darker = (color: string, share = 0.3) => mix(color, "#2b1a4f", share);
export const lighter = (color: string, share = 0.3) => mix(color, "#fff3d6", share);

type Attributes = Record<string, string | number>;

const attributes = (values: Attributes) =>
  Object.entries(values)
    .map(([name, value]) => ` ${name}="${value}"`)
    .join("");

export const flat = (d: string, fill: string, more: Attributes = {}) =>
  `<path d="${d}" fill="${fill}"${attributes(more)}/>`;

/** A line of even width. */
export const line = (d: string, color: string, width: number, more: Attributes = {}) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"${attributes(more)}/>`;

/** A rounded body in the common light; `depth` is the width of its shaded edge. */
export const solid = (d: string, color: string, depth = 14, more: Attributes = {}) =>
  `<path d="${d}" fill="url(#fill-${color.slice(1)})" filter="url(#round-${depth})"${attributes(more)}/>`;

/** Like `solid`, with the warmer shade of skin. */
export const flesh = (d: string, color: string, depth = 14, more: Attributes = {}) =>
  `<path d="${d}" fill="url(#fill-${color.slice(1)})" filter="url(#flesh-${depth})"${attributes(more)}/>`;

/** Round marks: "x y radius, ...". */
export const spots = (points: string, color: string, opacity = 1) =>
  read(points)
    .map(([x, y, r = 5]) => flat(ellipse(x, y, r, r * 0.85), color, { opacity }))
    .join("");

export const soft = (d: string, color: string, blur: number, opacity = 1) =>
  `<path d="${d}" fill="${color}" filter="url(#blur-${blur})" opacity="${opacity}"/>`;

export const group = (content: string, transform = "", more: Attributes = {}) =>
  `<g${transform && ` transform="${transform}"`}${attributes(more)}>${content}</g>`;

let clips = 0;
/** Content seen only inside the given shapes. */
export function inside(shapes: string | readonly string[], content: string): string {
  const id = `clip-${++clips}`;
  const paths = [shapes].flat().map((d) => `<path d="${d}"/>`);
  return `<clipPath id="${id}">${paths.join("")}</clipPath><g clip-path="url(#${id})">${content}</g>`;
}

/** The soft shadow that one shape throws on others below it. */
export const shadow = (on: string | readonly string[], of: string, dx = 5, dy = 12, opacity = 0.45) =>
  inside(on, group(soft(of, "#2a1548", 7, opacity), `translate(${dx} ${dy})`));

/** Shade grows from the lower right edge, warm light from the upper left one; a thin sea-blue glow fills the shade. */
function bevel(id: string, size: number, shade: string, strength: number): string {
  const edge = (blur: number, dx: number, dy: number, color: string, opacity: number, name: string) =>
    `<feGaussianBlur in="SourceAlpha" stdDeviation="${round(blur)}"/><feOffset dx="${round(dx)}" dy="${round(dy)}" result="m"/><feFlood flood-color="${color}" flood-opacity="${opacity}"/><feComposite in2="m" operator="out"/><feComposite in2="SourceAlpha" operator="in" result="${name}"/>`;
  const [wide, thin] = [size * 0.8, Math.max(1, size * 0.16)];
  return `<filter id="${id}" x="-15%" y="-15%" width="130%" height="130%" color-interpolation-filters="sRGB">${edge(wide, -size * 0.75, -size * 0.85, shade, strength, "shade")}${edge(wide * 0.7, size * 0.4, size * 0.5, "#ffe9c2", 0.62, "light")}${edge(thin, -thin, -thin, "#8fd4ff", 0.5, "glow")}<feBlend in="shade" in2="SourceGraphic" mode="multiply" result="shaded"/><feBlend in="light" in2="shaded" mode="soft-light" result="lit"/><feBlend in="glow" in2="lit" mode="screen"/><feComposite in2="SourceAlpha" operator="in"/></filter>`;
}

/** Hair, wool and wood: thin lines in the shade and the light of their colour. */
export const strands = (color: string, lines: readonly Points[], width = 5) =>
  lines
    .map(
      (points) =>
        flat(inked(points, width, 0.15), darker(color, 0.34)) +
        group(
          flat(inked(points, width * 0.6, 0.15), lighter(color, 0.4), { opacity: 0.7 }),
          "translate(-4 -2)",
        ),
    )
    .join("");

const definitions: Record<string, (value: string) => string> = {
  fill: (hex) =>
    `<linearGradient id="fill-${hex}" x1=".2" y1="0" x2=".75" y2="1"><stop offset="0" stop-color="${lighter(`#${hex}`, 0.16)}"/><stop offset=".45" stop-color="#${hex}"/><stop offset="1" stop-color="${darker(`#${hex}`, 0.14)}"/></linearGradient>`,
  blur: (size) =>
    `<filter id="blur-${size}" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="${size}"/></filter>`,
  round: (size) => bevel(`round-${size}`, Number(size), "#5b3596", 0.6),
  flesh: (size) => bevel(`flesh-${size}`, Number(size), "#a8416e", 0.6),
};

/** The finished picture, with the gradients and filters that its content names, and a margin around it. */
export function picture(width: number, height: number, content: string, margin = 0): string {
  const names = new Set(
    [...content.matchAll(/url\(#((?:fill|blur|round|flesh)-[\w.]+)\)/g)].map((match) => match[1]!),
  );
  const defs = [...names].map((name) => {
    const [kind, value] = name.split("-") as [string, string];
    return definitions[kind]!(value);
  });
  const [w, h] = [width + 2 * margin, height + 2 * margin];
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${-margin} ${-margin} ${w} ${h}" width="${w}" height="${h}"><defs>${defs.join("")}</defs>${content}</svg>`;
}
