// The human avatars.
import { flower, freckles, hoop } from "./clothes";
import { box, closedEye, closedEyes, contour, oneEye, roundMouth } from "./face";
import { braid, curls, hair, moustache, sides } from "./hair";
import * as hats from "./hats";
import { both, curve, ellipse, flat, group, inside, line, on, pair, soft, solid, strands } from "./pen";
import type { Person } from "./person";

/**
 * Draws both lenses through pair, which supplies the side s, at x = s * 50, and then one bridge
 * between them. Each lens is a faint tint, a rim and a white glint. The glint's offsets are not
 * multiplied by s, so it sits at the upper left of both lenses, as if lit from one side; at r = 37
 * the right one runs from 27.8, -1.7 to 50, -23.9. The bridge joins the inner rims, from -13 to 13
 * at that size, and its control point 14 higher lifts the middle by 7. Keep r below 50, or the
 * lenses meet and the bridge turns back on itself.
 */
const glasses = (color: string, r: number, y = 2) =>
  pair(
    (s) =>
      flat(ellipse(s * 50, y, r), "#cfeaff", { opacity: 0.22 }) +
      line(ellipse(s * 50, y, r), color, 8) +
      line(
        `M${s * 50 - r * 0.6} ${y - r * 0.1}Q${s * 50 - r * 0.5} ${y - r * 0.6} ${s * 50} ${y - r * 0.7}`,
        "#ffffff",
        5,
        { opacity: 0.7 },
      ),
  ) + line(`M${-50 + r} ${y}Q0 ${y - 14} ${50 - r} ${y}`, color, 8);

/**
 * Entries hold ready-made SVG strings and settings, built once at load; person() paints them in a
 * fixed order: back, clothes, ears and face, features, hair, hat, front. Coordinates are relative
 * to the middle of the face, with y growing downwards. Whatever is in skinMarks, drawnEyes or over
 * moves with turn, while hair, hat and front only follow tilt. When drawnEyes or drawnMouth is
 * set, the eyes or mouth settings have no effect. Some drawings repeat the skin colour as a
 * literal, such as the snorkeller's oneEye and the lookout's roundMouth, so a new skin colour must
 * be changed there too.
 */
export const people: Record<string, Person> = {
  deckhand: {
    skin: "#fbc8a0",
    head: "child",
    tilt: -6,
    turn: 4,
    wears: ["sailor", "#fffaf0", "#4d8fc4"],
    skinMarks: freckles("#c8643a"),
    eyes: { iris: "#3aa06a", look: [0.1, -0.05] },
    brow: { color: "#b8481e", y: [-44, -56, -48] },
    mouth: { w: 42, smile: 20, open: 32, teeth: "gap" },
    hair: [
      hair(
        "#e2642c",
        "-120 -70, 0 -90, 120 -70, 126 6, 112 -4, 98 -38, 44 -40, 4 -60, -40 -30, -92 -36, -110 -4, -126 8",
        ["10 -66, -20 -46, -60 -38", "20 -64, 60 -48, 100 -40"],
      ),
    ],
    hat: hats.sailorCap(),
    front: braid(-1, "#e2642c", "#4d8fc4") + braid(1, "#e2642c", "#4d8fc4"),
  },
  captain: {
    skin: "#f4b994",
    head: "wide",
    tilt: 4,
    turn: -5,
    wears: ["coat", "#21425c", "#f8be00"],
    skinMarks:
      solid(
        curve(
          "-120 -10, -98 30, -60 56, 0 50, 60 56, 98 30, 120 -10, 138 60, 116 126, 70 170, 0 194, -70 170, -116 126, -138 60",
        ),
        "#f4f1f6",
        20,
      ) +
      strands(
        "#e3deea",
        [
          "-100 50, -96 100, -66 146",
          "-60 90, -50 130, -26 168",
          "100 50, 96 100, 66 146",
          "60 90, 50 130, 26 168",
          "0 116, 4 146, 0 176",
        ],
        7,
      ),
    eyes: { iris: "#3f8fd0", squint: 0.24, h: 31, lid: [0.1, 0.2] },
    brow: { color: "#f4f1f6", y: [-40, -50, -34], width: 21, w: 28 },
    nose: "bulb",
    mouth: { y: 90, w: 30, smile: 16, open: 14, teeth: "none", tongue: true },
    over: moustache("#ffffff", 70, 66, 16, 6),
    hat: hats.captainCap(),
  },
  gunner: {
    skin: "#8d5434",
    tilt: 6,
    turn: 5,
    wears: ["plain", "#f59e0b", "#fff6e3"],
    eyes: { iris: "#5a2f14", lashes: true, lid: [0.16, 0.16], look: [0.3, 0] },
    brow: { color: "#2d1a20", y: [-38, -54, -50], width: 11 },
    nose: "broad",
    mouth: { w: 34, smile: 15, skew: 9, lips: "#c2344e" },
    back: curls("#2d1a20", "-120 -60 44, 120 -60 44, -136 -6 44, 136 -6 44, -124 48 40, 124 48 40"),
    hair: sides("#2d1a20", "60 -84, 118 -76, 124 -8, 112 -16, 100 -44, 70 -58"),
    hat: hats.bandana("#ef4444", "#ffd35a", -1),
    front: hoop(-113, 36, 17) + hoop(113, 36, 17),
  },
  lookout: {
    skin: "#e9ab7c",
    head: "child",
    tilt: -3,
    wears: ["coat", "#f8be00", "#fff6e3"],
    eyes: { iris: "#7a4a1e", look: [0.1, -0.5], w: 32, h: 38, size: 0.72 },
    brow: { color: "#5a3420", y: [-50, -64, -56], width: 11 },
    drawnMouth: roundMouth(84, 17, 20, "#e9ab7c"),
    hair: [
      hair(
        "#6b3e22",
        "-112 -66, 0 -84, 112 -66, 118 -12, 100 -38 0.4, 78 -32 0, 58 -50 0.4, 34 -30 0, 14 -50 0.4, -14 -32 0, -34 -52 0.4, -62 -32 0, -84 -46 0.4, -118 -12",
      ),
    ],
    hat: hats.souwester(),
  },
  shieldmaiden: {
    skin: "#fcd0b0",
    head: "square",
    tilt: 2,
    wears: ["scarf", "#8a6a4a", "#7d8ea3"],
    skinMarks:
      line("M-96 22L-46 36M-94 36L-50 48", "#4d8fc4", 9) + line("M96 22L46 36M94 36L50 48", "#4d8fc4", 9),
    eyes: { iris: "#48a7d8", lid: [0.32, 0.08], lashes: true },
    brow: { color: "#c98a24", y: [-24, -42, -50], width: 15 },
    mouth: { w: 42, smile: 14, open: 22, teeth: "both" },
    hair: sides("#f3c04a", "40 -86, 118 -76, 130 10, 118 40, 106 -10, 84 -46, 48 -60", [
      "70 -70, 104 -40, 116 10",
    ]),
    hat: hats.hornedHelmet(),
    front: braid(-1, "#f3c04a", "#ef4444", 124, 44) + braid(1, "#f3c04a", "#ef4444", 124, 44),
  },
  corsair: {
    skin: "#c98757",
    tilt: -5,
    turn: -6,
    wears: ["coat", "#a32a3c", "#f8be00"],
    eyes: { iris: "#2fae7a", lashes: true, lid: [0.22, 0.12], look: [-0.3, 0] },
    brow: { color: "#33202a", y: [-36, -56, -46], width: 12 },
    mouth: { w: 34, smile: 13, skew: -13, lips: "#b52c46" },
    over:
      line("M-118 -64L116 10", "#2b1d30", 8) +
      solid(curve("20 -28, 56 -36, 84 -20, 80 18, 52 36, 24 18"), "#2b1d30", 9) +
      soft(ellipse(44, -14, 12, 5), "#ffffff", 3, 0.5),
    back: solid(
      curve("-100 -80, 100 -80, 150 0, 146 80, 168 150, 120 200, 0 190, -120 200, -168 150, -146 80, -150 0"),
      "#3a2130",
      20,
    ),
    hair: sides(
      "#3a2130",
      "30 -84, 116 -76, 136 0, 128 60, 146 110, 122 130, 104 90, 114 30, 96 -30, 60 -54",
      ["70 -70, 118 -10, 116 60, 126 110"],
    ),
    hat: hats.tricorne(),
    front: hoop(-114, 42, 14),
  },
  grandma: {
    skin: "#f7c6a6",
    head: "wide",
    tilt: 5,
    wears: ["scarf", "#ec6a8c", "#8b5cf6"],
    skinMarks: pair((s) =>
      line(
        `M${s * 96} 0q${s * 9} 6 ${s * 12} 12M${s * 96} 12q${s * 8} 2 ${s * 12} 8`,
        contour("#f7c6a6", 0.35),
        4,
      ),
    ),
    drawnEyes: closedEyes(50, 6, 23, 17),
    brow: { color: "#e9e4ee", y: [-50, -58, -48], width: 12 },
    mouth: { w: 40, smile: 24, open: 18, teeth: "row" },
    over: glasses("#c0355a", 37),
    back: curls("#eeeaf2", "-112 -40 36, 112 -40 36, -126 4 36, 126 4 36, -118 48 32, 118 48 32"),
    hair: [
      {
        outline: both("0 -90, 110 -80, 112 -50, 0 -40"),
        drawn: curls("#f6f3fa", "-98 -52 25, 98 -52 25, -62 -62 26, 62 -62 26, -22 -66 27, 22 -66 27"),
      },
    ],
    hat: hats.beanie("#2fa9a0", "#5cc9bd", "#fff6e3"),
  },
  navigator: {
    skin: "#b5764a",
    head: "square",
    turn: 3,
    wears: ["uniform", "#f4efe2", "#f8be00"],
    skinMarks:
      solid(
        curve(
          "-114 -20, -102 24, -62 52, 0 50, 62 52, 102 24, 114 -20, 126 50, 108 116, 62 158, 0 174, -62 158, -108 116, -126 50",
        ),
        "#2f2028",
        18,
      ) +
      strands(
        "#3d2a34",
        [
          "-100 50, -90 100, -56 140",
          "100 50, 90 100, 56 140",
          "-40 106, -30 134, -10 156",
          "40 106, 30 134, 10 156",
        ],
        6,
      ),
    eyes: { iris: "#6b3d1a", lid: [0.14, 0.2] },
    brow: { color: "#2f2028", y: [-38, -50, -42], width: 17, w: 28 },
    nose: "long",
    mouth: { y: 89, w: 26, smile: 8, lips: "#b8645a" },
    over: moustache("#2f2028", 72, 62, 4, 22),
    hat: hats.turban("#3f86c4"),
  },
  helmswoman: {
    skin: "#dfa274",
    tilt: -4,
    turn: 4,
    ears: false,
    wears: ["plain", "#2fa9a0", "#2fa9a0"],
    eyes: { iris: "#6a3f1c", lashes: true, look: [0.2, 0] },
    brow: { color: "#3d2420", y: [-40, -52, -46], width: 11 },
    mouth: { w: 38, smile: 24, open: 26 },
    hair: [
      (() => {
        // Two closed loops in one path: the outer edge of the cloth, then the opening for the
        // face, which spans -98 to 98 across and -62 to 124 down. The soft head is 112 wide on
        // each side and reaches down to 130, so the cloth overlaps the cheeks and the chin a
        // little and no gap shows between them. The path is kept in a constant because the shadow
        // and the painted cloth both need exactly the same shape.
        const d =
          "M-128 -60C-150 40 -130 120 -84 160C-40 200 40 200 84 160C130 120 150 40 128 -60L60 -110H-60ZM0 -62C60 -62 96 -40 98 10C98 62 74 112 0 124C-74 112 -98 62 -98 10C-96 -40 -60 -62 0 -62Z";
        // The evenodd rule makes the inner loop a hole whichever way round the loops are drawn; a
        // filled hole would cover the features, since hair is painted after them. The strands are
        // folds and are not clipped, so their points have to stay between the two loops. The
        // lowest one passes y = 160 near the middle, where the cloth runs from 124 to 190. As a
        // hair piece this also joins the surfaces on which the cap casts its shadow.
        return {
          outline: d,
          drawn:
            solid(d, "#35b5aa", 15, { "fill-rule": "evenodd" }) +
            strands(
              "#35b5aa",
              [
                "-110 60, -90 116, -40 154",
                "112 40, 104 100, 60 144",
                "-118 20, -112 60, -96 90",
                "-30 150, 20 160, 70 150",
              ],
              6,
            ),
        };
      })(),
    ],
    hat: hats.captainCap("#3f78b5", "#21425c"),
  },
  snorkeller: {
    skin: "#f5c79c",
    head: "soft",
    tilt: 7,
    turn: -4,
    wears: ["striped", "#fffaf0", "#ef4444"],
    drawnEyes:
      oneEye(-1, { x: 49, y: 2, skin: "#f5c79c", iris: "#4a2a1a", lashes: true, look: [0.1, 0] }) +
      closedEye(50, 8, 25, 14),
    brow: { color: "#2b1c28", y: [-42, -54, -46], width: 11 },
    mouth: { w: 38, smile: 22, open: 26, teeth: "row", tongue: false },
    over:
      solid(curve("-4 98, 20 96, 24 116, 10 130, -4 120"), "#f07078", 6) + line("M9 102V116", "#c7465a", 3.5),
    back: pair(
      (s) =>
        solid(ellipse(s * 96, -104, 44), "#2b1c28", 14) +
        strands("#3b2a40", [on(s, "70 -120, 96 -134, 124 -112"), on(s, "76 -96, 100 -108, 122 -88")], 5),
    ),
    hair: [
      hair(
        "#2b1c28",
        "-114 -66, 0 -90, 114 -66, 124 20, 118 54 0, 104 20, 96 -28, 60 -34 0.4, 0 -38 0.4, -60 -34 0.4, -96 -28, -104 20, -118 54 0, -124 20",
        ["-50 -70, -54 -50, -52 -36", "0 -74, 4 -54, 2 -38", "48 -70, 54 -50, 54 -36"],
      ),
    ],
    hat: hats.beret("#ef4444", "#f8be00"),
  },
  surfer: {
    skin: "#d98f5a",
    head: "long",
    tilt: -8,
    turn: 5,
    wears: ["plain", "#2fa9a0", "#fff6e3"],
    eyes: { iris: "#4d9fd4", lid: [0.4, 0.42], look: [0.2, 0.1] },
    brow: { color: "#c88a32", y: [-38, -48, -42], width: 13 },
    nose: "long",
    mouth: { y: 86, w: 40, smile: 18, skew: 10, open: 12, teeth: "row" },
    over: soft(ellipse(0, 24, 30, 7), "#fffaf0", 2, 0.9),
    back: solid(
      curve(
        "-90 -80, 90 -80, 144 -10, 138 70, 158 130, 120 170 0, 96 130, 0 120, -96 130, -120 170 0, -158 130, -138 70, -144 -10",
      ),
      "#d9a23c",
      18,
    ),
    hair: sides(
      "#f2c85a",
      "4 -110, 96 -96, 132 -30, 124 50, 144 104, 114 100, 102 40, 96 -20, 60 -52, 14 -62 0.4",
      ["40 -84, 100 -40, 114 40, 124 90", "20 -80, 70 -58, 98 -20"],
    ),
    hat: (() => {
      // Only the right half is written, from the top middle to the bottom middle, and both adds
      // the mirrored left half. The first and last points therefore stay at x = 0. The band is 28
      // deep in the middle, from -112 to -84, and drops towards the temples to follow the round of
      // the forehead.
      const band = both("0 -112, 70 -106, 122 -78, 126 -52, 70 -78, 0 -84");
      // The hair above the band. Its lower edge lies at -94 in the middle, between the band's
      // edges at -112 and -84, so the band painted later hides the seam. If the band is moved or
      // made thinner, this edge has to stay behind it.
      const top = both("0 -160, 70 -150, 114 -106, 120 -72, 0 -94");
      // Only the band is given as the outline, so the shadow on the forehead comes from the band
      // and the hair above it adds none. The diamonds start at their top corner and are 22 wide
      // and 20 high. The x * x term lowers them towards the sides along the band's bend: the
      // corner is at about -99 for x = 20 and at about -76 for x = 96. Some reach past the band's
      // lower edge, as at x = 20, where the tip comes down to -79, and inside cuts them off there.
      return {
        outline: band,
        drawn:
          solid(top, "#f2c85a", 18) +
          strands(
            "#f2c85a",
            [
              "0 -156, -50 -140, -96 -100",
              "6 -156, 50 -140, 98 -100",
              "0 -150, -20 -128, -30 -104",
              "10 -150, 30 -128, 40 -104",
            ],
            6,
          ) +
          solid(band, "#ef4444", 8) +
          inside(
            band,
            [-96, -58, -20, 20, 58, 96]
              .map((x) => flat(`M${x} ${-100 + x * x * 0.0026}l11 10l-11 10l-11 -10Z`, "#fff6e3"))
              .join(""),
          ),
      };
    })(),
  },
  fisherman: {
    skin: "#e0a182",
    head: "square",
    turn: -4,
    wears: ["scarf", "#5d6f84", "#3a4c60"],
    skinMarks:
      soft(
        curve("-104 30, -60 56, 0 52, 60 56, 104 30, 96 84, 56 120, 0 128, -56 120, -96 84"),
        "#7d7486",
        5,
        0.6,
      ) + line("M-14 -34l3 -12M12 -34l-2 -12", contour("#e0a182", 0.5), 5),
    eyes: { iris: "#5f7fa0", lid: [0.4, 0.26], squint: 0.12, h: 31 },
    brow: { color: "#8f8798", y: [-20, -38, -36], width: 22, w: 29 },
    nose: "bulb",
    mouth: { y: 88, w: 34, smile: -15 },
    hair: sides("#9c94a6", "80 -84, 120 -74, 122 -10, 110 16 0, 104 -30"),
    hat: hats.beanie("#d95f3b"),
  },
  islander: {
    skin: "#b06d42",
    tilt: -6,
    wears: ["plain", "#ef4444", "#ffd35a"],
    drawnEyes: pair(
      (s) => closedEye(s * 50, 0, 25, -15) + flat(curve(on(s, "70 8, 88 4 0, 76 0")), "#3a1d33"),
    ),
    brow: { color: "#2f1a1e", y: [-40, -50, -40], width: 11 },
    nose: "broad",
    mouth: { w: 34, smile: 16, lips: "#cf4a55" },
    back:
      solid(
        curve("-90 -100, 90 -100, 146 -20, 150 80, 172 200, 0 230, -172 200, -150 80, -146 -20"),
        "#33202c",
        20,
      ) + strands("#4a3040", ["-130 40, -134 100, -146 170", "130 40, 134 100, 146 170"], 7),
    hair: sides(
      "#3a2430",
      "0 -130, 84 -118, 126 -50, 132 40, 146 130, 116 110, 110 20, 88 -40, 40 -76, 0 -88",
      ["20 -110, 90 -60, 120 30", "10 -100, 60 -74, 100 -20"],
    ),
    hat: (() => {
      // This shape is never painted. It stands in for the leaves and flowers as one simple strip,
      // 42 deep in the middle, from which person() makes the shadow. It does not follow the
      // numbers below, so moving the leaves or blossoms means adjusting it by hand.
      const wreath = both("0 -142, 80 -130, 128 -86, 110 -62, 60 -90, 0 -100");
      // One leaf, 60 long and drawn around 0,0, is placed seven times. SVG applies the rightmost
      // transform first, so each leaf turns about its own origin and is then moved; the other
      // order would swing it around the middle of the face. The height falls from -122 at x = 0 to
      // about -82 at x = 112. The angle goes from -48.4 degrees on the far left through 30 in the
      // middle to 108.4 on the far right, and the added 30 keeps the two sides from being mirror
      // images.
      const leaves = [-112, -78, -40, 0, 40, 78, 112].map((x) =>
        group(
          solid(curve("0 -34 0, 16 -8, 0 26 0, -16 -8"), "#2f9e5a", 6),
          `translate(${x} ${-122 + x * x * 0.0032}) rotate(${x * 0.7 + 30})`,
        ),
      );
      // Each entry is an x, a size and a petal colour, with the sizes growing from 30 at the ends
      // to 39 in the middle. The tuple type is needed: without it TypeScript would infer arrays of
      // string or number, and x could not be used in the arithmetic below. The order is also the
      // painting order, so a later blossom covers an earlier one where they overlap.
      const blossoms: [number, number, string][] = [
        [-104, 30, "#ff8fb1"],
        [-56, 35, "#fffaf0"],
        [0, 39, "#ef4444"],
        [56, 35, "#ffd35a"],
        [104, 30, "#ff8fb1"],
      ];
      // Leaves come first in the string so that the flowers lie on top of them. The blossoms
      // follow a slightly steeper arc than the leaves: y is -116 at x = 0, about -105 at 56 and
      // about -77 at 104. The yellow blossom gets an orange centre, because the usual yellow one
      // would hardly stand out from its petals. That choice compares the exact colour string, so
      // changing the yellow in the list means changing it here as well.
      return {
        outline: wreath,
        drawn:
          leaves.join("") +
          blossoms
            .map(([x, r, color]) =>
              flower(x, -116 + x * x * 0.0036, r, color, color === "#ffd35a" ? "#ef7a2a" : "#f8be00"),
            )
            .join(""),
      };
    })(),
  },
  stoker: {
    skin: "#fcc9a8",
    head: "square",
    tilt: 4,
    wears: ["dungarees", "#3f6f9c", "#f1e3c6"],
    skinMarks: freckles("#d06a3a"),
    eyes: { iris: "#4a9a5a", w: 31, h: 37, size: 0.64 },
    brow: { color: "#d8562a", y: [-54, -68, -58], width: 17 },
    nose: "bulb",
    drawnMouth: roundMouth(100, 15, 14, "#fcc9a8"),
    over: moustache("#e2602c", 70, 70, 2, 26),
    hair: sides("#e2602c", "76 -84, 122 -72, 128 10, 118 46 0, 104 30 0.4, 104 -30", [
      "104 -60, 116 -20, 114 20",
    ]),
    hat: hats.flatCap("#6f8f7a"),
  },
  toddler: {
    skin: "#a9683f",
    head: "wide",
    tilt: 8,
    turn: 2,
    wears: ["dungarees", "#ef6a5a", "#fff6e3"],
    drawnEyes: closedEyes(52, 10, 25, 20, "#3a1d33", 10),
    brow: { color: "#4a2a22", y: [-44, -52, -44], width: 9, w: 17 },
    mouth: { y: 72, w: 40, smile: 26, open: 36, teeth: "buck" },
    hair: [
      {
        outline: both("0 -100, 100 -90, 112 -50, 0 -48"),
        drawn: curls(
          "#4a2a22",
          "-100 -62 23, 100 -62 23, -70 -74 25, 70 -74 25, -30 -76 25, 30 -76 25, 0 -62 19, -110 -30 17, 110 -30 17",
        ),
      },
    ],
    hat: hats.paperBoat(),
  },
  aviator: {
    skin: "#6f4128",
    head: "soft",
    tilt: -3,
    turn: 6,
    ears: false,
    wears: ["scarf", "#fff6e3", "#8a5230"],
    eyes: { iris: "#7a4a1c", lid: [0.24, 0.06], lashes: true, look: [0.4, -0.1] },
    brow: { color: "#241620", y: [-30, -46, -46], width: 13 },
    nose: "broad",
    mouth: { w: 36, smile: 14, skew: 8, lips: "#a8384a" },
    hat: hats.flyingCap(),
  },
  cook: {
    skin: "#f0b48e",
    head: "wide",
    tilt: -5,
    wears: ["scarf", "#ef4444", "#fffaf0"],
    drawnEyes: closedEyes(52, 2, 24, 18),
    brow: { color: "#4a2c26", y: [-46, -56, -44], width: 17 },
    nose: "bulb",
    mouth: { y: 84, w: 46, smile: 22, open: 36, teeth: "row" },
    over: moustache("#4a2c26", 70, 58, 2, 18),
    hair: sides("#4a2c26", "80 -84, 124 -72, 130 6, 120 30 0, 110 -20"),
    hat: (() => {
      // The wide head ends at -120, so the band begins 6 above it and covers the top of the skull.
      // Its lower edge sits at -82 in the middle and at -58 at the sides, which makes it look
      // wrapped around the forehead.
      const band = both("0 -126, 70 -120, 110 -104, 116 -58, 62 -74, 0 -82");
      // Written out all the way round instead of mirrored, because the puffs differ slightly from
      // side to side, for instance a top of -236 on the left and -240 on the right. The bottom
      // middle at -118 lies 8 below the band's upper edge at -126, so the two parts overlap and no
      // background shows between them.
      const cloud = curve(
        "-108 -104, -146 -146, -128 -196, -82 -204, -50 -236, 0 -228, 44 -240, 84 -208, 132 -194, 146 -144, 108 -104, 0 -118",
      );
      // The cloth is painted first, then its folds, and the band last so that it covers the lower
      // edge of the cloth. Only the band rests on the head, so it alone is the outline for the
      // shadow; with the whole hat there, the shadow would be worked out from the wide puffs as
      // well.
      return {
        outline: band,
        drawn:
          solid(cloud, "#fffaf0", 22) +
          strands(
            "#efe6e0",
            ["-70 -190, -66 -160, -72 -126", "-6 -214, -2 -170, -6 -130", "70 -196, 66 -160, 70 -126"],
            7,
          ) +
          solid(band, "#fff6e8", 12),
      };
    })(),
  },
  diver: {
    skin: "#eab183",
    head: "soft",
    tilt: 3,
    turn: 2,
    wears: ["plain", "#2b3b55", "#f59e0b"],
    eyes: { iris: "#3a7fb0", look: [0.2, -0.1], w: 31, h: 37 },
    brow: { color: "#3a2a2a", y: [-44, -52, -44], width: 9, w: 20 },
    mouth: { y: 86, w: 36, smile: 20, open: 22 },
    over: (() => {
      // One closed line around both eyes. The lower edge rises to 22 in the middle, between
      // bottoms at 40 on either side, which leaves room for the nose. The eyes, centred 49 to each
      // side at y = 2, fall well within it. The left half repeats the right one with its signs
      // turned, so a change on one side has to be copied to the other.
      const rim = curve(
        "0 -56, 60 -58, 102 -40, 108 6, 82 40, 36 40, 0 22, -36 40, -82 40, -108 6, -102 -40, -60 -58",
      );
      // The rim is stroked twice along the same path: 16 wide in dark orange, then 10 wide in
      // light orange, which leaves a dark edge of 3 on each side. Swapped, the wider stroke would
      // hide the narrower one. The glass is nearly clear because over is painted after the eyes
      // and brows, which must still be seen through it. The result is a plain string and not an
      // outline with a drawing, so person() casts no shadow for it, but it does shift with turn.
      return (
        flat(rim, "#7fd6f5", { opacity: 0.28 }) +
        line(rim, "#c25a10", 16) +
        line(rim, "#f59e0b", 10) +
        line("M-84 -10Q-84 -38 -56 -40M36 -40H58", "#ffffff", 8, { opacity: 0.85 })
      );
    })(),
    hat: (() => {
      // Reaches from 30 above the top of the soft head, which is at -126, down to -70 on the
      // forehead and to -40 at the sides. This person has no hair, so the cap has to cover the
      // skull by itself, and its shadow falls straight on the face.
      const cap = both("0 -156, 70 -144, 112 -96, 122 -40, 70 -62, 0 -70");
      // The same cap shape serves for the shadow, the fill and the clipping of the stripes. The
      // stripes run from -160 to -50, past the cap's top at -156 and its lower edge at -70, so
      // that after clipping they end exactly at its border. They bow outwards, from 40 at the top
      // to about 52 halfway, to suggest a round head. The soft highlight is painted last and so
      // lies over the left stripe.
      return {
        outline: cap,
        drawn:
          solid(cap, "#2b3b55", 20) +
          inside(cap, line("M-40 -160Q-60 -110 -50 -50M40 -160Q60 -110 50 -50", "#f59e0b", 10)) +
          soft(ellipse(-56, -124, 10, 24), "#ffffff", 4, 0.5),
      };
    })(),
    front:
      solid(
        curve(
          "108 -20, 136 -24, 142 -150, 136 -190 0.5, 156 -194 0.5, 164 -150, 160 20, 136 70, 70 96, 62 82, 116 56, 132 10",
        ),
        "#f59e0b",
        9,
      ) + solid(box(134, -214, 24, 34, 9), "#ef4444", 6),
  },
  drummer: {
    skin: "#f9d2b4",
    head: "long",
    tilt: -4,
    turn: -3,
    ears: false,
    wears: ["hood", "#3b3350", "#fff6e3"],
    eyes: { iris: "#8b5cf6", lid: [0.4, 0.36], lashes: true, look: [-0.5, 0] },
    brow: { color: "#5b3596", y: [-36, -44, -40], width: 10 },
    mouth: { w: 12, smile: 2 },
    over: solid(ellipse(4, 92, 32), "#ff8fb1", 14) + soft(ellipse(-8, 80, 9, 6), "#ffffff", 2, 0.9),
    back: solid(
      curve("-100 -80, 100 -80, 134 0, 136 110, 116 170 0, 0 150, -116 170 0, -136 110, -134 0"),
      "#7b48d8",
      18,
    ),
    hair: [
      hair(
        "#9d6bff",
        "-112 -70, 0 -92, 112 -70, 124 20, 126 112, 104 120 0, 100 40, 92 -20, 60 -46, 0 -26 0, -56 -16, -94 10, -102 60, -106 120 0, -126 112, -124 20",
        ["30 -70, -20 -40, -80 -10", "60 -70, 104 -20, 112 60", "-50 -70, -96 -30, -112 50"],
      ),
    ],
    hat: hats.beanie("#2b3b55", "#21425c"),
    front: pair(
      (s) =>
        solid(box(s * 122 - 22, -26, 44, 74, 20), "#ef4444", 11) +
        solid(box(s * 134 - 10, -12, 20, 46, 9), "#fff6e3", 6),
    ),
  },
  cadet: {
    skin: "#c98f66",
    head: "soft",
    tilt: 6,
    turn: -4,
    wears: ["sailor", "#4d8fc4", "#21425c"],
    eyes: { iris: "#6a3f1c", look: [-0.5, 0.3], lid: [0.02, 0.2] },
    brow: { color: "#2a1c24", y: [-54, -54, -42], width: 12 },
    mouth: { w: 24, smile: 10, skew: 4 },
    hair: [
      hair(
        "#2a1c24",
        "-116 -70, 0 -90, 116 -70, 120 0, 106 -26, 80 -40, 30 -42, -16 -22 0, -20 -44, -60 -28 0, -76 -44, -106 -22, -120 0",
      ),
    ],
    hat: hats.furHat(
      "#8d6a4c",
      "#4d8fc4",
      solid(ellipse(0, -112, 20), "#f8be00", 8) + hats.anchor(0, -111, 24, "#21425c"),
    ),
  },
};
