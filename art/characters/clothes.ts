// What is seen of neck, shoulders and clothes below a head (see hats.ts for its measures).
import {
  both,
  curve,
  darker,
  ellipse,
  flat,
  flesh,
  group,
  inside,
  lighter,
  line,
  pair,
  read,
  shadow,
  solid,
} from "./pen";

/**
 * Half an outline from the top middle to the bottom middle; both adds the other half. The garments
 * fill it and then lay their details on it.
 */
const torso = both("0 142, 46 140, 104 158, 168 194, 196 280 0, 0 280");
/**
 * Reaches from 60, behind the chin, down to 184, well below the torso's upper edge at 142, so no
 * gap shows at the collar.
 */
const neckline = both("0 60, 46 70, 46 140, 62 158, 0 184");

/**
 * A little darker than the face, with the shadow of the face's outline on it, so that the head
 * stands out.
 */
const neck = (skin: string, face: string) =>
  flesh(neckline, darker(skin, 0.06), 12) + shadow(neckline, face, 3, 22, 0.5);

/** Clothes of one kind: `under` the neck and `over` it. */
type Cut = (color: string, trim: string) => { under?: string; over: string };

/**
 * Arched lines, for example from 206 at the ends to 178 in the middle. They are wider than the
 * torso, so the caller has to cut them to it.
 */
const stripes = (color: string) =>
  [172, 196, 220, 244].map((y) => line(`M-200 ${y + 34}Q0 ${y - 22} 200 ${y + 34}`, color, 11)).join("");

const collarless = "M-58 148Q0 196 58 148L66 160Q0 214 -66 160Z";

const cuts = {
  striped: (color, trim) => ({
    under: solid(torso, color, 18) + inside(torso, stripes(trim)),
    over: solid(collarless, trim, 5),
  }),
  plain: (color, trim) => ({ under: solid(torso, color, 18), over: solid(collarless, trim, 5) }),
  // One half of the collar is drawn and flipped by a scale of -1. The knot comes after its tails
  // and covers their upper ends.
  sailor: (color, trim) => ({
    under: solid(torso, color, 18),
    over:
      pair((s) =>
        group(
          solid(curve("50 132, 84 150, 150 188, 120 250 0, 0 212 0, 30 176"), trim, 10) +
            line("M138 196L112 236L14 204", "#fffaf0", 4.5),
          `scale(${s} 1)`,
        ),
      ) +
      solid(curve("-16 192, 16 192, 38 250 0, 0 236, -38 250 0"), "#ef4444", 7) +
      solid(ellipse(0, 196, 19, 14), "#ef4444", 7),
  }),
  coat: (color, trim) => ({
    under: solid(torso, color, 18),
    over: pair((s) =>
      group(
        solid(
          curve("44 118 0.5, 82 134, 112 176 0, 72 196 0, 52 250 0, 4 206 0.3, 38 166"),
          darker(color, 0.12),
          10,
        ) + solid(ellipse(76, 222, 10), trim, 5),
        `scale(${s} 1)`,
      ),
    ),
  }),
  // The fringe of a shoulder piece starts 7 lower with every strand, 200 to 221, to follow the
  // slope of the shoulder.
  uniform: (color, trim) => ({
    under: solid(torso, color, 18),
    over:
      solid(both("0 150, 48 122, 66 130, 66 166, 0 196"), color, 10) +
      line("M-62 134Q-50 160 0 190Q50 160 62 134", trim, 7) +
      pair((s) =>
        group(
          solid(curve("96 166, 150 172, 182 206, 170 220, 120 196"), trim, 8) +
            [120, 136, 152, 166]
              .map((x, i) => line(`M${x} ${200 + i * 7}v20`, darker(trim, 0.1), 7))
              .join(""),
          `scale(${s} 1)`,
        ),
      ) +
      [208, 236].map((y) => solid(ellipse(0, y, 8), trim, 4)).join(""),
  }),
  hood: (color, trim) => ({
    under: solid(torso, color, 18),
    over:
      solid(
        curve(
          "-54 126, -96 132, -116 168, -60 200, 0 214, 60 200, 116 168, 96 132, 54 126, 46 164, 0 188, -46 164",
        ),
        darker(color, 0.1),
        12,
      ) + pair((s) => line(`M${s * 28} 196Q${s * 34} 220 ${s * 26} 250`, trim, 7)),
  }),
  // Here the trim colours the garment and the main colour goes to the scarf.
  scarf: (color, trim) => ({
    under: solid(torso, trim, 18),
    over:
      solid(curve("20 180, 62 176, 84 260 0, 30 260 0"), darker(color, 0.08), 10) +
      solid(
        curve("-70 128, -40 146, 0 152, 40 146, 70 128, 90 156, 60 188, 0 202, -60 188, -90 156"),
        color,
        14,
      ) +
      [-50, -18, 16, 50]
        .map((x) => line(`M${x} ${154 - Math.abs(x) * 0.1}q8 18 2 36`, lighter(color, 0.35), 6))
        .join(""),
  }),
  // As with the scarf, the trim is the shirt beneath and the main colour belongs to the bib. The
  // buttons keep their gold whatever the colours are.
  dungarees: (color, trim) => ({
    under: solid(torso, trim, 18) + inside(torso, stripes(darker(trim, 0.25))),
    over: pair((s) =>
      group(
        solid(`M70 150L108 162L92 260H40Z`, color, 9) + solid(ellipse(74, 222, 11), "#f8be00", 5),
        `scale(${s} 1)`,
      ),
    ),
  }),
} satisfies Record<string, Cut>;

/**
 * Taken from the table itself, so a new cut gets its name by being added there.
 */
export type CutName = keyof typeof cuts;

/**
 * The neck lies between the two layers: it covers the garment's upper edge, and the collar covers
 * the neck. A cut without an under layer adds nothing there.
 */
export function clothes(name: CutName, color: string, trim: string, skin: string, face: string): string {
  const { under = "", over } = cuts[name](color, trim) as { under?: string; over: string };
  return under + neck(skin, face) + over;
}

/**
 * The point given is the top of the ring, not its middle, so a larger hoop hangs lower from the
 * same ear.
 */
export const hoop = (x: number, y: number, r: number, color = "#f8be00") =>
  line(ellipse(x, y + r, r), darker(color, 0.3), 7) +
  line(ellipse(x - 0.8, y + r - 0.8, r), lighter(color, 0.2), 4);

/**
 * Five petals, 72 degrees apart, reach 0.62 + 0.5 = 1.12 times r, slightly more than r. The heart
 * comes last and covers their inner ends.
 */
export const flower = (x: number, y: number, r: number, color: string, heart = "#f8be00") =>
  group(
    [0, 72, 144, 216, 288]
      .map((a) => group(solid(ellipse(0, -r * 0.62, r * 0.44, r * 0.5), color, 5), `rotate(${a})`))
      .join("") + solid(ellipse(0, 0, r * 0.32), heart, 4),
    `translate(${x} ${y})`,
  );

/**
 * Both cheeks are listed in full, so a change on one side has to be repeated on the other.
 */
export const freckles = (color: string) =>
  read("-84 36, -70 46, -58 34, -74 58, 84 36, 70 46, 58 34, 74 58, -44 48, 44 48")
    .map(([x, y]) => flat(ellipse(x, y, 3.6, 3), color, { opacity: 0.6 }))
    .join("");
