// The three pictures that explain the duel journey, 720 x 480 with round corners.
import { bosses } from "./bosses";
import { box, oneEye, roundMouth } from "./face";
import {
  curve,
  darker,
  ellipse,
  flat,
  group,
  inside,
  lighter,
  line,
  mix,
  type Point,
  pair,
  soft,
  solid,
} from "./pen";
import { people } from "./people";
import { person } from "./person";

/**
 * Six bands are stacked, each filled down to the bottom edge, so a later one covers the lower part
 * of those before it. `content` comes after them under the same clip, which cuts off whatever
 * sticks out of the card. The result only names its gradients and filters; `picture` has to add
 * their definitions.
 */
const card = (content: string, top: string, low: string) => {
  // Dividing by 5 makes the last share exactly 1: the band at y 0 is pure `top` and the sixth, at
  // y 320, pure `low`.
  const bands = Array.from({ length: 6 }, (_, i) =>
    flat(`M0 ${i * 64}Q360 ${i * 64 - 34} 720 ${i * 64}V480H0Z`, mix(top, low, i / 5)),
  );
  return inside(box(4, 4, 712, 472, 54), bands.join("") + content);
};

/**
 * The fill is opaque down to 480, so nearer water, with a larger `y`, must be drawn after the
 * water behind it.
 */
const sea = (y: number, color: string) => {
  let d = `M-40 480V${y}`;
  // Nine waves run from -40 to 770, past both sides of the card. A control point 26 below the ends
  // gives troughs 13 deep with sharp crests between them.
  for (let x = -40; x < 760; x += 90) d += `Q${x + 45} ${y + 26} ${x + 90} ${y}`;
  return flat(`${d}V480Z`, color);
};

const cloud = (x: number, y: number, size: number) =>
  group(
    flat(curve("-84 24 0.3, -88 2, -56 -14, -32 -40, 10 -38, 32 -18, 66 -16, 86 6, 82 24 0.3"), "#e8f4fb"),
    `translate(${x} ${y}) scale(${size})`,
  );

/** A round portrait on a brass ring. */
const badge = (name: string, x: number, y: number, r: number, color: string) => {
  // The portrait is scaled to the badge, about 0.39 for a radius of 74. `name` must be a key of
  // `people`, since `!` only quiets the compiler.
  const face = group(person(people[name]!), `translate(${x} ${y + r * 0.16}) scale(${r / 190})`);
  const disc = ellipse(x, y, r);
  // The clip stays outside the scaled group, so `disc` is measured in card units and trims the
  // portrait exactly at the ring.
  return (
    soft(ellipse(x + 4, y + 10, r + 8), "#173049", 8, 0.4) +
    solid(ellipse(x, y, r + 10), "#fffaf0", 9) +
    flat(disc, color) +
    inside(disc, face)
  );
};

const tick = (x: number, y: number) =>
  solid(ellipse(x, y, 30), "#22c55e", 10) + line(`M${x - 13} ${y}l9 10l17 -19`, "#ffffff", 9);

const heartShape =
  "M0 84C-30 58 -96 20 -96 -34C-96 -74 -66 -92 -42 -92C-20 -92 -6 -78 0 -62C6 -78 20 -92 42 -92C66 -92 96 -74 96 -34C96 20 30 58 0 84Z";
const heart = (x: number, y: number, size: number) =>
  group(
    solid(heartShape, "#ef4444", 24) +
      group(soft(ellipse(0, 0, 22, 11), "#ffffff", 5, 0.85), "translate(-48 -56) rotate(-36)"),
    `translate(${x} ${y}) scale(${size})`,
  );

/**
 * Runs from top to bottom, because `brokenHeart` joins the points in this order between y -120 and
 * 120.
 */
const crack: Point[] = [
  [4, -66, 0],
  [-16, -38, 0],
  [14, -14, 0],
  [-12, 16, 0],
  [10, 44, 0],
  [0, 86, 0],
];
const brokenHeart = (x: number, y: number, size: number) => {
  const edge = crack.map(([px, py]) => `L${px} ${py}`).join("");
  // Both halves are cut along the same edge, so their teeth match. The outer corners at 130 and
  // 120 lie beyond the heart, which leaves the crack as the only visible cut. The halves then move
  // 15 outwards and turn 9 degrees apart, the right one 12 lower.
  const half = (side: 1 | -1) =>
    group(
      inside(`M${side * 130} -120L0 -120${edge}L0 120L${side * 130} 120Z`, solid(heartShape, "#8fa3b8", 22)),
      `translate(${side * 15} ${side === 1 ? 12 : 0}) rotate(${side * 9})`,
    );
  return group(pair(half), `translate(${x} ${y}) scale(${size})`);
};

const chest = (x: number, y: number, size: number) => {
  const wood = "#b4662c";
  const gem = (gx: number, gy: number, color: string) =>
    group(
      solid("M-18 -8L-9 -20H9L18 -8L0 20Z", color, 6) +
        flat("M-18 -8H18L0 20Z", lighter(color, 0.3), { opacity: 0.5 }),
      `translate(${gx} ${gy})`,
    );
  const coins = [
    [-84, -16],
    [-52, -34],
    [-18, -42],
    [20, -44],
    [54, -34],
    [86, -16],
    [-64, -10],
    [-30, -20],
    [6, -24],
    [42, -18],
    [66, -8],
  ].map(
    ([cx, cy]) => solid(ellipse(cx, cy, 23, 17), "#f8be00", 7) + line(ellipse(cx, cy, 14, 10), "#c98408", 3),
  );
  // Painted from back to front: lid, straps, treasure, then the box, whose front hides the lower
  // coins and makes them look as if they lay inside.
  return group(
    solid("M-122 -40Q-126 -150 -86 -160H86Q126 -150 122 -40Z", darker(wood, 0.3), 14) +
      flat("M-104 -44Q-106 -132 -78 -140H78Q106 -132 104 -44Z", "#5a2a24") +
      pair((s) =>
        solid(
          `M${s * 62} -164h${s * 24}q${s * 14} 4 ${s * 16} 40v84h${s * -22}v-84q-2 -30 ${s * -18} -40Z`,
          "#f2b21c",
          6,
        ),
      ) +
      coins.join("") +
      gem(-44, -56, "#4fd0e8") +
      gem(30, -66, "#ef4f8a") +
      gem(74, -44, "#58d68a") +
      solid("M-124 -8H124V72Q124 92 104 92H-104Q-124 92 -124 72Z", wood, 18) +
      line("M-118 30H118M-118 62H118", darker(wood, 0.35), 4) +
      solid(box(-128, -14, 256, 26, 9), "#f2b21c", 8) +
      pair((s) => solid(box(s * 86 - 13, -12, 26, 104, 7), "#f2b21c", 7)) +
      solid(box(-25, -6, 50, 56, 13), "#ffd35a", 9) +
      flat(ellipse(0, 16, 8), "#5a2a24") +
      flat("M-4 16h8l4 20h-16Z", "#5a2a24"),
    `translate(${x} ${y}) scale(${size})`,
  );
};

const climb = () => {
  // Drawn twice, as a wide faint shade and as dashes. Round caps add 7 at both ends, so a dash of
  // 4 looks 18 long and a gap of 30 shrinks to 16.
  const path = "M96 392C210 420 250 330 300 292S430 250 520 196";
  return card(
    sea(370, "#3f86bd") +
      sea(420, "#2f6f9e") +
      cloud(150, 110, 1) +
      cloud(340, 62, 0.7) +
      line(path, "#21425c", 26, { opacity: 0.25 }) +
      line(path, "#fff6e3", 14, { "stroke-dasharray": "4 30" }) +
      badge("lookout", 118, 358, 74, "#f0a08a") +
      tick(178, 414) +
      badge("fisherman", 318, 262, 82, "#7fc4b8") +
      tick(386, 322) +
      badge("shieldmaiden", 540, 176, 104, "#f3b63e"),
    "#bfe3f5",
    "#6ca6d0",
  );
};

const sad = people.deckhand!;
/**
 * The changed features follow the spread of `sad`, so they replace the deckhand's usual ones;
 * placed before it, they could be overwritten.
 */
const lose = () =>
  card(
    sea(392, "#46628c") +
      sea(434, "#34507a") +
      group(
        person({
          ...sad,
          tilt: 7,
          turn: 0,
          skinMarks: sad.skinMarks,
          drawnEyes: pair((s) =>
            oneEye(s, { x: 50, y: 2, skin: sad.skin, iris: "#3aa06a", lid: [0.02, 0.3], look: [0.35, -0.3] }),
          ),
          brow: { color: "#b8481e", y: [-60, -54, -38] },
          drawnMouth: roundMouth(88, 13, 10, sad.skin),
        }),
        "translate(178 292) scale(1.04)",
      ) +
      heart(400, 186, 0.66) +
      heart(530, 158, 0.66) +
      brokenHeart(610, 300, 0.86),
    "#c9d6ea",
    "#7f9cc4",
  );

const prize = () =>
  card(
    Array.from({ length: 14 }, (_, i) => {
      // The step 0.4488 is a fourteenth of a full turn and a ray takes half of it, so rays and
      // gaps are equally wide. A radius of 700 puts their outer ends beyond the farthest corner,
      // about 573 away.
      const at = (a: number) => `${500 + Math.cos(a) * 700} ${280 + Math.sin(a) * 700}`;
      return flat(`M500 280L${at(i * 0.4488)}L${at(i * 0.4488 + 0.2244)}Z`, "#ffe9a8", { opacity: 0.45 });
    }).join("") +
      sea(410, "#c9573f") +
      sea(446, "#a8433c") +
      group(bosses.IronHook(), "translate(8 28) scale(.78)") +
      soft(ellipse(536, 420, 150, 22), "#5a1f2a", 9, 0.5) +
      chest(536, 322, 1.06) +
      [
        [420, 110, 1],
        [640, 96, 0.8],
        [560, 60, 0.6],
      ]
        .map(([x, y, s]) =>
          group(
            flat("M0 -30Q4 -4 30 0Q4 4 0 30Q-4 4 -30 0Q-4 -4 0 -30Z", "#ffffff"),
            `translate(${x} ${y}) scale(${s})`,
          ),
        )
        .join(""),
    "#fbd88a",
    "#f2935c",
  );

/**
 * Holds functions, so a picture is drawn when called and its clips get fresh ids each time.
 */
export const help: readonly (() => string)[] = [climb, lose, prize];
