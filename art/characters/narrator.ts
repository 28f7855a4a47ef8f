// Pip, the narrator: a young sea otter with a sailor's cap and a lucky die. Drawn on 560 x 560.
import { closedEye, contour, oneEye, whiskers } from "./face";
import * as hats from "./hats";
import {
  both,
  curve,
  darker,
  ellipse,
  flat,
  group,
  inked,
  inside,
  line,
  on,
  pair,
  shadow,
  soft,
  solid,
  spots,
} from "./pen";

/**
 * Colours here need all six hex digits: `channels` reads pairs at 1, 3 and 5, so a short form
 * would end in NaN.
 */
const fur = "#9a6440";
const cream = "#f6ddb6";

type Spot = readonly [x: number, y: number];

/**
 * Both places are in Pip's own units, before `pip` enlarges and moves the whole figure. The
 * shoulder is missing because `pip` fixes it at 74 to either side.
 */
interface Arm {
  elbow: Spot;
  hand: Spot;
  /** Turning of the paw in degrees; 0 points up. */
  turn: number;
  paw: "fist" | "point" | "thumb" | "flat";
}

/**
 * One frozen moment of Pip. A function in `poses` computes it from the time and `pip` turns it
 * into SVG; `head` needs just the five fields of the face.
 */
interface Stance {
  /** Leaning of the head in degrees, and its rise. */
  tilt: number;
  rise: number;
  /** How far each eye is open, 0 to 1, or "happy". */
  left: number | "happy";
  right: number | "happy";
  look: Spot;
  /**
   * Lifts the brows by this many units, their middle by 1.3 times as much, so they also arch more.
   */
  brows: number;
  smile: "small" | "open" | "grin";
  /**
   * Moves the tip of the tail right by this amount and up by 0.4 of it; the root stays where it
   * is.
   */
  tail: number;
  leftArm: Arm;
  rightArm: Arm;
  /** Where the lucky die is, and how it is turned. */
  die?: readonly [x: number, y: number, turn: number];
}

/**
 * The paws are drawn upright around 0 0, the point where `arm` puts the hand and about which it
 * turns them.
 */
const paws: Record<Arm["paw"], string> = {
  fist:
    solid(curve("-25 14, -27 -8, -14 -24, 4 -27, 21 -19, 27 2, 20 20, 0 26"), darker(fur, 0.16), 8) +
    [-9, 5]
      .map((x) =>
        flat(
          inked(
            [
              [x, -24],
              [x + 1, -16],
              [x, -9],
            ],
            4,
          ),
          darker(fur, 0.5),
        ),
      )
      .join(""),
  flat:
    solid(
      curve("-20 20, -25 -6, -23 -30, -13 -41, 0 -45, 13 -42, 22 -30, 25 -4, 18 20, 0 26"),
      darker(fur, 0.16),
      8,
    ) +
    [-8, 6]
      .map((x) =>
        flat(
          inked(
            [
              [x, -42],
              [x + 1, -30],
              [x, -20],
            ],
            4,
          ),
          darker(fur, 0.5),
        ),
      )
      .join(""),
  point:
    solid(curve("-11 -10, -11 -46, -2 -57, 8 -46, 10 -10"), darker(fur, 0.12), 7) +
    solid(curve("-25 14, -27 -6, -14 -20, 4 -21, 21 -15, 27 4, 20 20, 0 26"), darker(fur, 0.16), 8) +
    flat(inked("12 -16, 13 -8, 12 -2", 4), darker(fur, 0.5)),
  thumb:
    solid(curve("-22 -6, -24 -40, -13 -56, 0 -46, 2 -14"), darker(fur, 0.1), 8) +
    solid(curve("-26 12, -26 -10, -8 -20, 16 -20, 29 -9, 29 12, 18 25, -10 26"), darker(fur, 0.16), 9) +
    [-6, 6]
      .map((y) =>
        flat(
          inked(
            [
              [8, y],
              [18, y],
              [27, y - 1],
            ],
            4,
          ),
          darker(fur, 0.5),
        ),
      )
      .join(""),
};

function arm(shoulder: Spot, { elbow, hand, turn, paw }: Arm): string {
  // With ends of 0.86 the sleeve is 45 wide in the middle and still about 39 at the hand, where
  // the paw then covers its end.
  const sleeve = inked([shoulder, elbow, hand], 45, 0.86);
  return (
    solid(sleeve, fur, 11) + group(paws[paw], `translate(${hand[0]} ${hand[1]}) rotate(${turn}) scale(1.12)`)
  );
}

/**
 * "happy" must be handled before the comparisons with numbers. Below 0.15 a closed line replaces
 * the eye; above that the lid covers up to 0.8 of the missing part, so 0.5 gives a lid of 0.4.
 */
function eyeOf(side: 1 | -1, open: number | "happy", look: Spot): string {
  if (open === "happy") return closedEye(side * 61, -8, 25, 20, "#3a1d33", 10);
  if (open < 0.15) return closedEye(side * 61, 0, 25, -9, "#3a1d33", 10);
  const lid = (1 - open) * 0.8;
  return oneEye(side, {
    x: 61,
    y: -10,
    w: 29,
    h: 36,
    skin: "#e2bd92",
    iris: "#5b3216",
    size: 0.92,
    look,
    lid: [lid, lid],
    lashes: true,
  });
}

/**
 * Serves as the drawn head, as the clip for the face and the hat's shadow, and as the shape that
 * shades the body, so a change here shows in all of them.
 */
const skull = both("0 -116, 74 -106, 126 -54, 144 14, 126 76, 68 110, 0 116");
const mask = both("0 -14, 26 -46, 72 -58, 112 -26, 126 22, 110 74, 62 106, 0 112");

/**
 * Built once on loading, so an open mouth keeps the same clip id in every drawing, always with the
 * same shape behind it. `openSmile` may stand further down because function declarations are
 * hoisted, but `cream` must come first.
 */
const smiles: Record<Stance["smile"], string> = {
  small: flat(inked("-25 74, -13 84, 0 87, 13 84, 25 74", 7), contour(cream, 0.85)),
  open: openSmile(24, 98),
  grin: openSmile(31, 106),
};

/**
 * `w` is half the width and `bottom` the lowest point. Tongue and teeth are drawn too large and
 * trimmed by the clip; the outline comes last to cover the cut edges.
 */
function openSmile(w: number, bottom: number): string {
  const shape = curve([
    [-w, 66, 0.4],
    [0, 72],
    [w, 66, 0.4],
    [w * 0.8, 84],
    [0, bottom],
    [-w * 0.8, 84],
  ]);
  return (
    flat(shape, "#5d1430") +
    inside(
      shape,
      solid(ellipse(2, bottom, w * 0.7, 16), "#f07078", 6) +
        solid(`M-11 60H0V83H-11ZM1 60H12V83H1Z`, "#fffdf6", 3),
    ) +
    line(shape, contour(cream, 0.85), 5)
  );
}

/**
 * Draws the head around 0 0 without tilt or rise, which `pip` adds. The order matters: the muzzle
 * lies over the upper edge of the mouth, the nose over the muzzle, and the hat over everything.
 */
export function head(stance: Pick<Stance, "left" | "right" | "look" | "brows" | "smile">): string {
  const puff = both("0 30, 34 22, 64 40, 60 68, 30 78, 0 70");
  const hat = hats.sailorCap("#fffaf0", "#ef4444");
  // Shared by the hat, its die and its shadow so that they stay together. The shadow's extra shift
  // of 3 14 stands to the left of this transform and is therefore neither turned nor scaled.
  const hatPlace = "translate(-16 -36) rotate(-11) scale(.84 .79)";
  return (
    pair((s) => solid(ellipse(s * 126, -50, 27), fur, 10) + solid(ellipse(s * 128, -48, 15), "#e3a58a", 6)) +
    solid(skull, fur, 24) +
    inside(skull, soft(mask, cream, 4)) +
    pair((s) => soft(ellipse(s * 94, 40, 26, 17), "#f0566a", 8, 0.5)) +
    eyeOf(-1, stance.left, stance.look) +
    eyeOf(1, stance.right, stance.look) +
    pair((s) =>
      flat(
        inked(
          [
            [s * 38, -58 - stance.brows],
            [s * 60, -66 - stance.brows * 1.3],
            [s * 84, -56 - stance.brows],
          ],
          11,
        ),
        darker(fur, 0.4),
      ),
    ) +
    smiles[stance.smile] +
    soft(ellipse(0, 80, 44, 8), darker(cream, 0.4), 5, stance.smile === "small" ? 0.35 : 0) +
    solid(puff, "#fff3dc", 13) +
    pair(
      (s) =>
        spots(`${s * 28} 50 3, ${s * 44} 44 3, ${s * 42} 60 3`, "#b98a62") +
        whiskers(s, ["58 48, 122 34", "60 57, 130 58", "56 66, 120 80"], "#fffaf0"),
    ) +
    solid(curve("-27 14, 0 5, 27 14, 21 32, 0 45, -21 32"), "#43263a", 9) +
    soft(ellipse(-8, 16, 9, 4.5), "#ffffff", 2, 0.9) +
    inside(skull, group(soft(hat.outline, "#2a1548", 7, 0.45), `translate(3 14) ${hatPlace}`)) +
    group(hat.drawn + hats.die(0, -99, 34, "#f8be00", "#7a3d10", 6), hatPlace)
  );
}

/**
 * Layers run from torso to head, loose die and arms. The arms come last so that the paws lie over
 * the die, and over the head in the salute.
 */
export function pip(stance: Stance): string {
  const body = both("0 60, 58 76, 92 140, 96 206, 66 246, 0 252");
  const tummy = both("0 90, 40 104, 62 160, 60 210, 36 236, 0 240");
  const tail = inked(
    [
      [50, 222],
      [112, 236],
      [150, 204],
      [158 + stance.tail, 158 - stance.tail * 0.4],
    ],
    46,
    0.5,
  );
  const foot = (s: 1 | -1) =>
    solid(curve(on(s, "14 252, 22 226, 54 220, 88 232, 96 252, 56 262")), darker(fur, 0.14), 10);
  const collar = (s: 1 | -1) =>
    solid(curve(on(s, "0 120 0, 40 84, 80 86, 92 128, 50 152 0.3")), "#4d8fc4", 9) +
    line(`M${s * 84} 126L${s * 48} 143L${s * 6} 118`, "#fffaf0", 4.5);
  const kerchief =
    solid(curve("-9 132, -34 178 0.2, -4 166, 26 182 0.2, 12 132"), "#ef4444", 8) +
    solid(ellipse(1, 128, 17, 13), "#ef4444", 7);
  // The shadow of the head goes on before the collar, which stays unshaded. It uses the upright
  // skull, so it keeps still while the head tilts.
  const torso =
    solid(tail, fur, 12) +
    solid(body, fur, 20) +
    soft(tummy, cream, 3) +
    foot(-1) +
    foot(1) +
    shadow(body, skull, 3, 26) +
    collar(-1) +
    collar(1) +
    kerchief;
  // The zeros just satisfy the destructuring; without `stance.die` no loose die is drawn.
  const [dx, dy, turn] = stance.die ?? [0, 0, 0];
  // The head first turns about 0 100, near the chin, and is then lifted, so the pivot rises with
  // it. A rise of 2 moves it up by 26 in all.
  return group(
    torso +
      group(head(stance), `translate(0 ${-24 - stance.rise}) rotate(${stance.tilt} 0 100)`) +
      (stance.die ? hats.die(dx, dy, 60, "#f8be00", "#7a3d10", turn) : "") +
      arm([-74, 128], stance.leftArm) +
      arm([74, 128], stance.rightArm),
    "translate(258 268) scale(1.1)",
  );
}

/** 0 outside of from..to, rising to 1 and falling again between them. */
const bump = (time: number, from: number, to: number) =>
  time <= from || time >= to ? 0 : Math.sin((Math.PI * (time - from)) / (to - from));
/** 0 before `from`, 1 after `to`, smooth between. */
const glide = (time: number, from: number, to: number) => {
  // Without the clamp the cubic would run far beyond 0 and 1 outside the span. `from` must be less
  // than `to`, as equal values divide by zero.
  const t = Math.min(1, Math.max(0, (time - from) / (to - from)));
  return t * t * (3 - 2 * t);
};

/**
 * Shared by three poses as the same object, so it must not be changed in place.
 */
const resting: Arm = { elbow: [-88, 178], hand: [-60, 206], turn: 40, paw: "fist" };

/**
 * Each pose at a moment of its loop, from 0 to 1. The head and the tail move only for a while:
 * whatever leaves a gap in a GIF costs a whole new frame.
 */
export const poses = {
  idle: (time) => {
    // The throw takes from 0.08 to 0.44. At 0.26 `height` is 1 and the die is at y 98, 74 above
    // its start; it lands a quarter turn further, at 82 degrees instead of -8.
    const flight = glide(time, 0.08, 0.44);
    const height = bump(time, 0.08, 0.44);
    // A push upwards starts the throw, and a weaker dip around 0.48 softens the catch. Hands and
    // die both move by 9 times this value, so the die stays on the paws while it is not in flight.
    const push = bump(time, 0, 0.14) - 0.6 * bump(time, 0.42, 0.54);
    const hand = (side: 1 | -1): Arm => ({
      elbow: [side * 88, 178],
      hand: [side * (46 + 8 * height), 200 - 9 * push],
      turn: side * -48,
      paw: "fist",
    });
    // Apart from the turn of the die, every value is back at its start by time 1, so the loop
    // closes without a jump. The blink from 0.66 to 0.78 begins after the throw, and the eyes show
    // as closed lines from about 0.70 to 0.74.
    return {
      tilt: 3 * bump(time, 0.14, 0.44),
      rise: 3 * bump(time, 0.14, 0.44),
      left: 1 - bump(time, 0.66, 0.78),
      right: 1 - bump(time, 0.66, 0.78),
      look: [0.1, 0.45 * glide(time, 0, 0.08) - 0.35 * height - 0.45 * glide(time, 0.5, 0.6)],
      brows: 5 * height,
      smile: "small",
      tail: 12 * bump(time, 0.14, 0.44),
      die: [0, 172 - 9 * push - 74 * height, -8 + 90 * flight],
      leftArm: hand(-1),
      rightArm: hand(1),
    };
  },
  point: (time) => {
    // Two jabs, the second at 0.7 strength: the hand goes from x 164 to 184, back, and then to
    // 178. Both are 0 at 0.24, where they join.
    const reach = bump(time, 0, 0.24) + 0.7 * bump(time, 0.24, 0.44);
    return {
      tilt: 3 + 3 * reach,
      rise: 2 * reach,
      left: 1 - bump(time, 0.76, 0.92),
      right: 1 - bump(time, 0.76, 0.92),
      look: [0.45, 0.05],
      brows: 5 * reach,
      smile: "open",
      tail: 10 * reach,
      leftArm: resting,
      rightArm: {
        elbow: [122 + 8 * reach, 154],
        hand: [164 + 20 * reach, 114 - 5 * reach],
        turn: 62,
        paw: "point",
      },
    };
  },
  thumbsup: (time) => {
    // The thumb rises from y 112 to 90 at 0.13, then bounces to about 103 at 0.33. The happy eyes
    // last until 0.62, longer than the movement.
    const lift = bump(time, 0.02, 0.24) + 0.4 * bump(time, 0.24, 0.42);
    return {
      tilt: -3 + 5 * lift,
      rise: 5 * lift,
      left: time > 0.04 && time < 0.62 ? "happy" : 1,
      right: time > 0.04 && time < 0.62 ? "happy" : 1,
      look: [0.15, 0],
      brows: 4 * lift,
      smile: "grin",
      tail: 12 * lift,
      leftArm: resting,
      rightArm: {
        elbow: [126, 166 - 6 * lift],
        hand: [158, 112 - 22 * lift],
        turn: 4 + 6 * lift,
        paw: "thumb",
      },
    };
  },
  wink: (time) => {
    // Rises to 1 by 0.2, holds until 0.76 and is 0 again at 0.94. The hand travels from 96 206 to
    // 150 -70, beside the head; the extra bump of 20 keeps it lower on the way up, so it swings in
    // an arc.
    const salute = glide(time, 0.04, 0.2) - glide(time, 0.76, 0.94);
    // Lies within the hold of the salute, so the eye shuts and opens while the hand is still.
    const shut = time > 0.26 && time < 0.62;
    return {
      tilt: 7 * salute,
      rise: 2 * salute,
      left: 1,
      right: shut ? "happy" : 1,
      look: [0.1, 0],
      brows: 5 * salute,
      smile: "open",
      tail: 8 * salute,
      leftArm: resting,
      rightArm: {
        elbow: [96 + 80 * salute, 172 - 102 * salute],
        hand: [96 + 54 * salute, 206 - 276 * salute + 20 * bump(time, 0.04, 0.2)],
        turn: -20 - 18 * salute,
        paw: "flat",
      },
    };
  },
} satisfies Record<string, (time: number) => Stance>;

/** The moment that shows a pose best, for its still picture. */
export const bestMoments: Record<keyof typeof poses, number> = {
  idle: 0,
  point: 0.25,
  thumbsup: 0.17,
  wink: 0.4,
};
