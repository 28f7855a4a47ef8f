// Eyes, brows, noses and mouths. All are drawn around their own middle; a face places them.
import {
  curve,
  darker,
  ellipse,
  flat,
  group,
  inked,
  inside,
  lighter,
  line,
  mix,
  on,
  type Point,
  pair,
  read,
  soft,
  solid,
} from "./pen";

const INK = "#3a1d33";
/** The colour of lines drawn on skin. */
export const contour = (skin: string, strength = 0.6) => mix(skin, "#5a1230", strength);

/**
 * Only position and skin are required. `x` is the distance from the middle of the face and is
 * mirrored, as is `lid`; `look` is not, so both eyes turn the same way.
 */
export interface Eye {
  x: number;
  y: number;
  /** Half width and half height of the white. */
  w?: number;
  h?: number;
  iris?: string;
  skin: string;
  /** Where it looks, -1 to 1. */
  look?: readonly [number, number];
  /** How far the upper lid is down (0 open, 1 shut), at its inner and outer end. */
  lid?: readonly [inner: number, outer: number];
  /** How far the lower lid is up. */
  squint?: number;
  lashes?: boolean;
  /** Share of the white that the iris fills. */
  size?: number;
  ink?: string;
}

/** `side` is -1 for the eye on the left of the picture, 1 for the right one. */
function eye(side: 1 | -1, options: Eye): string {
  const { x, y, w = 30, h = 36, iris = "#5b3a1e", skin, look = [0, 0], squint = 0, size = 0.82 } = options;
  const [inner, outer] = options.lid ?? [0, 0];
  const ink = options.ink ?? INK;
  const white = curve([
    [0, -h],
    [w * 0.78, -h * 0.66],
    [w, 0],
    [w * 0.72, h * 0.7],
    [0, h * 0.94],
    [-w * 0.72, h * 0.7],
    [-w, 0],
    [-w * 0.78, -h * 0.66],
  ]);
  const r = Math.min(w, h) * size;
  // With the defaults r is 24.6, so a full look sideways moves the iris by 30 - 24.6 * 0.62, about
  // 14.7. It then runs past the white, hence `inside` below.
  const [ix, iy] = [look[0] * (w - r * 0.62), look[1] * (h - r * 0.7) + h * 0.06];
  // The lid line, from the nose outwards; on the left eye "outwards" is to the left.
  const innerY = -h + 2 * h * inner;
  const outerY = -h + 2 * h * outer;
  // A lid value of 0 gives -h, 0.5 gives 0 and 1 gives h. From here on points run left to right,
  // so the two ends swap for the left eye.
  const [leftY, rightY] = side === 1 ? [innerY, outerY] : [outerY, innerY];
  const sag = h * 0.32;
  // The ends hang by `sag`, and the two middle points lean three to one towards the nearer end.
  // With h 36, leftY 0 and rightY -36 they lie at about -10.2 and -28.2.
  const lidLine: Point[] = [
    [-w * 1.12, leftY + sag],
    [-w * 0.5, (leftY * 3 + rightY) / 4 - sag * 0.1],
    [w * 0.5, (leftY + rightY * 3) / 4 - sag * 0.1],
    [w * 1.12, rightY + sag],
  ];
  // Up to 0.06 at both ends the eye counts as open: no lid is painted and the fixed upper arc is
  // used.
  const lidDown = inner > 0.06 || outer > 0.06;
  const lidShape = curve([...lidLine, [w * 1.3, -h * 1.4, 0], [-w * 1.3, -h * 1.4, 0]]);
  // A squint of 0 leaves the edge at 0.95 h, near the bottom; 0.5 raises it to 0.3 h and 1 takes
  // it past the middle to -0.35 h.
  const lowerY = h * (0.95 - 1.3 * squint);
  const lower = curve([
    [-w * 1.2, lowerY + h * 0.42],
    [0, lowerY - h * 0.12],
    [w * 1.2, lowerY + h * 0.42],
    [w * 1.3, h * 1.5, 0],
    [-w * 1.3, h * 1.5, 0],
  ]);
  // Later strings paint over earlier ones. The lid shade must follow the iris and its highlights,
  // and the skin-coloured lids come last, or the iris would show on top of them.
  const ball = inside(
    white,
    flat(white, "#fffdf8") +
      soft(ellipse(w * 0.3, h * 0.55, w, h * 0.5), "#b9cbe8", 6, 0.7) +
      flat(ellipse(ix, iy, r), darker(iris, 0.55)) +
      flat(ellipse(ix, iy, r * 0.86), iris) +
      soft(ellipse(ix, iy + r * 0.5, r * 0.62, r * 0.36), lighter(iris, 0.6), 3, 0.85) +
      flat(ellipse(ix, iy, r * 0.5), "#1a0f22") +
      flat(ellipse(ix - r * 0.34, iy - r * 0.38, r * 0.27), "#ffffff") +
      flat(ellipse(ix + r * 0.36, iy + r * 0.36, r * 0.13), "#ffffff", { opacity: 0.85 }) +
      group(soft(lidDown ? lidShape : flatTop(w, h), "#3a2358", 4, 0.36), `translate(0 ${h * 0.12})`) +
      (lidDown ? solid(lidShape, darker(skin, 0.1), 4) : "") +
      (squint > 0 ? flat(lower, skin) + line(lower, contour(skin, 0.5), 4) : ""),
  );
  // A lowered lid reaches past the white, so its points are pulled in. Both branches build a new
  // array, so the lash code can change `top` without touching `lidLine`.
  const top: Point[] = lidDown
    ? lidLine.map(([px, py]) => clampToEye(px, py, w, h))
    : [
        [-w * 0.99, -h * 0.12],
        [-w * 0.74, -h * 0.7],
        [0, -h * 1.02],
        [w * 0.74, -h * 0.7],
        [w * 0.99, -h * 0.12],
      ];
  // Lashes: the lid line runs on outwards in a flick.
  if (options.lashes) {
    const end = side === 1 ? top.length - 1 : 0;
    const [x0, y0] = top[end]!;
    // The flick below is measured from the old end. On an open right eye of default size the end
    // rises from y -4.3 to -10.1 and the flick stops near (42.3, -19.4).
    top[end] = [x0 * 1.02, y0 - h * 0.16];
    const flick: Point = [x0 + side * w * 0.42, y0 - h * 0.42];
    if (side === 1) top.push(flick);
    else top.unshift(flick);
  }
  return group(
    ball + flat(inked(top, options.lashes ? 10 : 8, options.lashes ? 0.3 : 0.45), ink),
    `translate(${x * side} ${y})`,
  );
}

const flatTop = (w: number, h: number) =>
  curve([
    [-w * 1.2, -h * 0.2],
    [0, -h * 0.86],
    [w * 1.2, -h * 0.2],
    [w * 1.3, -h * 1.5, 0],
    [-w * 1.3, -h * 1.5, 0],
  ]);

function clampToEye(x: number, y: number, w: number, h: number): Point {
  // Half width of an ellipse at this height: w 30, h 36 and y -18 give about 26, so x stays within
  // 28 of the middle. The floor of 0.05 keeps the root real when y is at or beyond the edge.
  const limit = w * Math.sqrt(Math.max(0.05, 1 - (y / h) ** 2));
  return [Math.max(-limit - 2, Math.min(limit + 2, x)), y];
}

/** Both eyes; `right` changes the one on the right of the picture. */
export const eyes = (options: Eye, right: Partial<Eye> = {}) =>
  eye(-1, options) + eye(1, { ...options, ...right });

export const oneEye = eye;

/** Closed eyes: arched up when happy, down when asleep. */
export function closedEyes(x: number, y: number, w: number, arch: number, color = INK, width = 9): string {
  return pair((side) => closedEye(side * x, y, w, arch, color, width));
}

/**
 * y grows downwards, so a positive `arch` lifts the middle and a negative one lets it hang. Here x
 * is the signed final position.
 */
export const closedEye = (x: number, y: number, w: number, arch: number, color = INK, width = 9) =>
  flat(
    inked(
      [
        [x - w, y],
        [x - w * 0.55, y - arch * 0.75],
        [x, y - arch],
        [x + w * 0.55, y - arch * 0.75],
        [x + w, y],
      ],
      width,
      0.45,
    ),
    color,
  );

/** Brows as inked lines: heights of the inner end, middle and outer end. */
export function brow(
  side: 1 | -1,
  x: number,
  y: readonly [number, number, number],
  w: number,
  width: number,
  color: string,
): string {
  // Only x changes sign, so one list of heights serves both sides: x 40 and w 20 run 20, 40, 60 on
  // the right and -20, -40, -60 on the left.
  const shape = inked(
    [
      [side * (x - w), y[0]],
      [side * x, y[1]],
      [side * (x + w), y[2]],
    ],
    width,
    0.45,
  );
  return solid(shape, color, 5);
}

export const brows = (
  x: number,
  y: readonly [number, number, number],
  w: number,
  width: number,
  color: string,
) => brow(-1, x, y, w, width, color) + brow(1, x, y, w, width, color);

export type NoseKind = "button" | "bulb" | "broad" | "long" | "hook";

/**
 * Right halves, from top to bottom. The first and last points must lie at x 0, because nose()
 * takes the top and bottom from them and mirrors the others.
 */
const noses: Record<NoseKind, string> = {
  button: "0 -14, 13 -10, 18 2, 10 12, 0 14",
  bulb: "0 -30, 12 -22, 26 -2, 22 17, 8 20, 0 22",
  broad: "0 -28, 10 -20, 16 -4, 33 6, 30 20, 12 20, 0 23",
  long: "0 -48, 9 -40, 13 -12, 23 8, 19 22, 7 24, 0 28",
  hook: "0 -50, 12 -36, 19 -14, 24 10, 15 20, 6 30, 0 37",
};

/**
 * `turn` is a sideways shift, not an angle. Scaling happens inside the shift, so `size` does not
 * move the nose.
 */
export function nose(kind: NoseKind, y: number, skin: string, turn = 0, size = 1): string {
  const right = read(noses[kind]);
  // Points at x 0 would appear twice if mirrored. Reversing the rest lets the outline go down the
  // right and back up the left; the button's 5 points become 8.
  const left = right.filter(([x]) => x !== 0).map(([x, py]): Point => [-x, py]);
  const shape = curve([...right, ...left.reverse()]);
  const top = right[0]![1];
  const color = mixWarm(skin);
  const bottom = right[right.length - 1]![1];
  const width = Math.max(...right.map(([x]) => x));
  // The bridge melts into the face: only the tip has an edge.
  return group(
    soft(ellipse(4, bottom - 1, width * 1.05, 8), darker(skin, 0.6), 5, 0.55) +
      inside(
        shape,
        flat(shape, color) +
          soft(ellipse(width * 0.3, bottom + 5, width * 1.5, 13), darker(color, 0.5), 5, 0.75) +
          soft(ellipse(0, top, width * 1.3, (bottom - top) * 0.42), skin, 6) +
          soft(ellipse(width * 0.95, bottom - 9, 3, 8), "#9fd8ff", 2, 0.35),
      ) +
      soft(ellipse(-width * 0.2, bottom * 0.1 - 3, width * 0.34, 5), "#fffaf0", 2.5, 0.9),
    `translate(${turn} ${y}) scale(${size})`,
  );
}

/**
 * Adds red and takes away green and blue: "#f2b48c" becomes "#f8a27b". The colour must be # and
 * six digits, since the channels are cut out by position.
 */
const mixWarm = (skin: string) => {
  const [r, g, b] = [1, 3, 5].map((i) => Number.parseInt(skin.slice(i, i + 2), 16)) as [
    number,
    number,
    number,
  ];
  const hex = (n: number) =>
    Math.round(Math.max(0, Math.min(255, n)))
      .toString(16)
      .padStart(2, "0");
  return `#${hex(r + 6)}${hex(g * 0.9)}${hex(b * 0.88)}`;
};

export interface Mouth {
  y: number;
  /** Half width. */
  w: number;
  /** How far the corners are above the middle. */
  smile?: number;
  /** How far the jaw is open. */
  open?: number;
  /** One corner higher than the other. */
  skew?: number;
  /**
   * Has no effect while `open` is 0, because the closed mouth returns before teeth and tongue are
   * drawn.
   */
  teeth?: "row" | "gap" | "buck" | "both" | "none";
  tongue?: boolean;
  lips?: string;
  skin: string;
  turn?: number;
}

export function mouth(options: Mouth): string {
  const {
    y,
    w,
    smile = 16,
    open = 0,
    skew = 0,
    teeth = "row",
    tongue = open > 25,
    lips,
    skin,
    turn = 0,
  } = options;
  const ink = lips ? darker(lips, 0.6) : contour(skin, 0.85);
  const sag = open === 0 ? smile : smile * 0.45;
  // Closed with smile 16, the corners lie at -8 and the middle at 8. A positive `skew` lifts the
  // right corner and lowers the left: 8 gives -12 and -4.
  const [left, right]: [Point, Point] = [
    [-w, -sag / 2 + skew / 2, 0.2],
    [w, -sag / 2 - skew / 2, 0.2],
  ];
  const low = sag / 2;
  // The mouth shape, the teeth and the shade all begin with this left-to-right line, so each must
  // add its own points from right to left.
  const upper: Point[] = [
    left,
    [-w * 0.56, low * 0.45 + skew * 0.28],
    [0, low],
    [w * 0.56, low * 0.45 - skew * 0.28],
    right,
  ];
  const crease = ([x, cy]: Point, side: number) =>
    flat(
      inked(
        [
          [x - side * 6, cy + 7],
          [x + side * 1, cy + 1],
          [x + side * 3, cy - 8],
        ],
        6,
        0.35,
      ),
      contour(skin, 0.5),
    );
  const creases = lips || smile <= 0 ? "" : crease(left, -1) + crease(right, 1);
  if (open === 0) {
    return group(
      soft(ellipse(0, low + 13, w * 0.5, 5), contour(skin), 4, 0.35) +
        (lips ? lipShape(left, right, w, lips, low) : "") +
        flat(inked(upper, lips ? 5 : 7.5, 0.5), ink) +
        creases,
      `translate(${turn} ${y})`,
    );
  }
  const deep = low + open;
  // x is a share of w, depth a share of `open`. Smile 16, open 30 and no skew give low 3.6, so
  // jaw(0.86, 0.5) lies at 3.6 + 15 - 1.6 = 17.
  const jaw = (x: number, depth: number): Point => [
    x * w,
    low + open * depth - smile * 0.1 + (skew / 2) * -x,
  ];
  const shape = curve([
    ...upper,
    jaw(0.86, 0.5),
    jaw(0.48, 0.9),
    [0, deep],
    jaw(-0.48, 0.9),
    jaw(-0.86, 0.5),
  ]);
  const bite = Math.min(open * 0.42, 17);
  const upperTeeth = curve([
    ...upper,
    [w * 0.9, -sag / 2 + bite * 0.75],
    [0, low + bite],
    [-w * 0.9, -sag / 2 + bite * 0.75],
  ]);
  // Tongue, teeth and shade may stick out of the opening; passing `inner` through `inside` at the
  // end trims them.
  const inner =
    flat(shape, "#5d1430") +
    (tongue ? solid(ellipse(3, deep + 3, w * 0.56, open * 0.45), "#f07078", 6) : "") +
    (teeth === "none" ? "" : teethShapes(teeth, upperTeeth, w, low, open)) +
    group(soft(curve([...upper, [w, -40, 0], [-w, -40, 0]]), "#2d0a24", 3, 0.35), "translate(0 2)");
  // With lips this is one filled shape across the whole mouth, so it must be painted before
  // `inner`, which leaves only a border visible.
  const rim = lips
    ? solid(
        curve([
          [-w - 9, left[1]],
          [-w * 0.4, -sag / 2 - 8],
          [0, low - 10],
          [w * 0.4, -sag / 2 - 8],
          [w + 9, right[1]],
          jaw(0.96, 0.62),
          [w * 0.5, deep + 8],
          [0, deep + 12],
          [-w * 0.5, deep + 8],
          jaw(-0.96, 0.62),
        ]),
        lips,
        6,
      )
    : soft(ellipse(0, deep + 8, w * 0.6, 6), contour(skin), 4, 0.4) + line(shape, ink, 5);
  return group(
    rim +
      inside(shape, inner) +
      creases +
      (lips ? soft(ellipse(-w * 0.15, deep + 6, w * 0.3, 2.2), "#ffffff", 1.5, 0.6) : ""),
    `translate(${turn} ${y})`,
  );
}

/** A mouth that says "oh". */
export const roundMouth = (y: number, rx: number, ry: number, skin: string) =>
  soft(ellipse(0, y + ry + 7, rx, 5), contour(skin), 4, 0.4) +
  flat(ellipse(0, y, rx + 4, ry + 4), contour(skin, 0.6)) +
  flat(ellipse(0, y, rx, ry), "#5d1430") +
  inside(ellipse(0, y, rx, ry), solid(ellipse(1, y + ry, rx * 0.8, ry * 0.55), "#f07078", 5));

function teethShapes(
  kind: NonNullable<Mouth["teeth"]>,
  upper: string,
  w: number,
  low: number,
  open: number,
): string {
  const white = "#fffaf0";
  // These two teeth ignore w and `open`: each is 20 wide and 27 high, with a space of 1 between
  // them.
  if (kind === "buck")
    return solid(box(-20, low - 12, 20, 27, 5), white, 4) + solid(box(1, low - 12, 20, 27, 5), white, 4);
  const gap = kind === "gap" ? inside(upper, flat(`M-5 ${low - 12}h9v60h-9Z`, "#5d1430")) : "";
  const lower = curve([
    [-w, low + open * 0.42],
    [0, low + open * 0.5],
    [w, low + open * 0.42],
    [w, low + open * 1.5],
    [-w, low + open * 1.5],
  ]);
  return (
    solid(upper, white, 5) +
    (kind === "both"
      ? solid(lower, white, 5) +
        line(`M${-w} ${low + open * 0.52}Q0 ${low + open * 0.62} ${w} ${low + open * 0.52}`, "#8a5a78", 4)
      : "") +
    gap
  );
}

/**
 * r may be at most half of w and of h, or the straight runs turn negative. Width 20 with r 5
 * leaves a run of 10.
 */
export const box = (x: number, y: number, w: number, h: number, r: number) =>
  `M${x + r} ${y}h${w - 2 * r}a${r} ${r} 0 0 1 ${r} ${r}v${h - 2 * r}a${r} ${r} 0 0 1 ${-r} ${r}h${2 * r - w}a${r} ${r} 0 0 1 ${-r} ${-r}v${2 * r - h}a${r} ${r} 0 0 1 ${r} ${-r}Z`;

/**
 * In the middle the upper lip reaches down to low + 4 and the lower one starts at low - 2, so no
 * skin shows between them.
 */
function lipShape(left: Point, right: Point, w: number, color: string, low: number): string {
  const top = curve([left, [-w * 0.3, low - 15], [0, low - 9], [w * 0.3, low - 15], right, [0, low + 4]]);
  const bottom = curve([
    left,
    [0, low - 2],
    right,
    [w * 0.45, low + 10],
    [0, low + 15],
    [-w * 0.45, low + 10],
  ]);
  return (
    solid(top, darker(color, 0.12), 4) +
    solid(bottom, color, 5) +
    soft(ellipse(-4, low + 8, w * 0.22, 2.5), "#ffffff", 1.5, 0.65)
  );
}

/** Light hairs beside a snout, each from "x y" to "x y" on the right side. */
export const whiskers = (side: 1 | -1, ends: readonly string[], color: string) =>
  ends
    .map((pair) => {
      const [[ax, ay], [bx, by]] = on(side, pair) as [Point, Point];
      return flat(
        inked(
          [
            [ax, ay],
            [(ax + bx) / 2, (ay + by) / 2 - 5],
            [bx, by],
          ],
          4.5,
          0.25,
        ),
        color,
      );
    })
    .join("");

/** Red cheeks, weaker on dark skin. */
export function blush(x: number, y: number, skin = "#f2b48c", strength = 1, r = 27): string {
  // The green channel alone serves as lightness: "#f2b48c" gives 180 / 255, about 0.71, and so an
  // opacity near 0.4 at full strength.
  const light = Number.parseInt(skin.slice(3, 5), 16) / 255;
  return pair((side) =>
    soft(
      ellipse(side * x, y, r, r * 0.72),
      mix("#c23a2e", "#f0566a", light),
      9,
      strength * (0.1 + 0.42 * light),
    ),
  );
}
