// Hats, each drawn on a head around 0,0 that is 220 wide and 255 high, with its brow at -60.
import {
  both,
  curve,
  darker,
  ellipse,
  flat,
  group,
  inked,
  inside,
  lighter,
  line,
  type Point,
  pair,
  read,
  shadow,
  soft,
  solid,
  spots,
} from "./pen";

/** A drawn thing with the outline that throws its shadow. */
export interface Piece {
  /**
   * The hats give the part that rests on the brow, such as a brim, peak or band, and not the whole
   * silhouette. Pompoms, horns and plumes are therefore not part of it.
   */
  outline: string;
  drawn: string;
}

/**
 * The spot is drawn around 0,0 and turned before it is moved, so `turn` tilts it about its own
 * middle and x, y stays its centre.
 */
const gloss = (x: number, y: number, rx: number, ry: number, turn = -25, opacity = 0.55) =>
  group(soft(ellipse(0, 0, rx, ry), "#ffffff", 4, opacity), `translate(${x} ${y}) rotate(${turn})`);

/**
 * The drawing is about 74 units high from ring to foot, so `size` comes close to the final height;
 * 30 gives a scale of 0.43.
 */
export const anchor = (x: number, y: number, size: number, color: string) =>
  group(
    line("M0 -26V30M-13 -12H13M-28 8C-26 24 -12 32 0 32C12 32 26 24 28 8", color, 8) +
      line(ellipse(0, -34, 8), color, 7),
    `translate(${x} ${y}) scale(${size / 70})`,
  );

/**
 * The square runs from -30 to 30, so dividing by 60 makes `size` its width before turning, with x,
 * y at its centre.
 */
export const die = (x: number, y: number, size: number, color = "#fff6e3", dots = "#21425c", turn = 0) =>
  group(
    solid(
      "M-18 -30H18A12 12 0 0 1 30 -18V18A12 12 0 0 1 18 30H-18A12 12 0 0 1 -30 18V-18A12 12 0 0 1 -18 -30Z",
      color,
      9,
    ) +
      read("-14 -14, 14 -14, 0 0, -14 14, 14 14")
        .map(([px, py]) => flat(ellipse(px, py, 6), dots))
        .join(""),
    `translate(${x} ${y}) scale(${size / 60}) rotate(${turn})`,
  );

export function sailorCap(color = "#fff6e3", band = "#4d8fc4"): Piece {
  const dome = both("0 -206, 60 -196, 104 -150, 116 -80, 0 -60");
  const brim = both("0 -128, 84 -120, 130 -96, 132 -74, 118 -50, 60 -64, 0 -70");
  // The brim's shadow must come after the dome and before the brim: any earlier and the dome would
  // cover it, any later and it would lie on the brim itself.
  return {
    outline: brim,
    drawn:
      solid(dome, color, 22) +
      pair((s) => line(`M${s * 20} -200Q${s * 62} -170 ${s * 70} -120`, darker(color, 0.22), 3)) +
      shadow(dome, brim, 3, -8, 0.35) +
      solid(brim, color, 14) +
      inside(brim, line("M-130 -62Q0 -92 130 -62", band, 9)) +
      gloss(-60, -104, 26, 5, -14),
  };
}

/**
 * Without a `badge` the cap gets an oval with an anchor, coloured from `trim` and `band`. A given
 * one is inserted as it is, so it must already be placed in hat coordinates, around 0, -130.
 */
export function captainCap(top = "#fffaf0", band = "#21425c", trim = "#f8be00", badge?: string): Piece {
  const crown = curve(
    "-116 -92, -150 -128, -140 -168, -70 -204, 10 -212, 86 -200, 146 -164, 150 -126, 116 -92, 0 -104",
  );
  const ring = both("0 -128, 80 -122, 118 -106, 118 -62, 70 -80, 0 -88");
  const peak = both("0 -92, 70 -86, 116 -64, 122 -44, 100 -34, 56 -46, 0 -50");
  return {
    outline: peak,
    drawn:
      solid(crown, top, 24) +
      shadow(crown, ring, 2, -9, 0.35) +
      gloss(-70, -172, 40, 9, -18, 0.8) +
      solid(ring, band, 10) +
      solid(peak, darker(band, 0.45), 10) +
      gloss(-46, -66, 32, 5, -12, 0.7) +
      line("M-108 -80Q0 -112 108 -80", trim, 9) +
      line("M-108 -82Q0 -114 108 -82", lighter(trim, 0.6), 2.5) +
      pair((s) => solid(ellipse(s * 107, -79, 8), trim, 4)) +
      (badge ?? solid(ellipse(0, -130, 26, 25), trim, 9) + anchor(0, -129, 30, darker(band, 0.2))),
  };
}

export function bandana(color: string, dots = "#fff6e3", side: 1 | -1 = 1): Piece {
  const cloth = both("0 -150, 66 -138, 108 -96, 120 -44, 66 -66, 0 -74");
  // The knot and its two ends are drawn for the right and flipped as one group; `side` changes
  // nothing else. They are painted before the cloth, which hides where they join it.
  const tails = group(
    solid(curve("104 -62, 140 -66, 172 -40, 184 2 0, 150 -12, 118 -34"), color, 9) +
      solid(curve("104 -56, 128 -44, 140 -12, 132 34 0, 112 4, 102 -30"), darker(color, 0.1), 9) +
      solid(ellipse(112, -56, 17, 15), color, 8),
    side === 1 ? "" : "scale(-1 1)",
  );
  const marks =
    "-84 -84 8, -52 -112 8, -14 -96 8, 24 -124 8, 58 -92 8, 92 -78 8, -18 -138 8, 60 -128 8, -90 -52 8";
  return {
    outline: cloth,
    drawn:
      tails +
      solid(cloth, color, 18) +
      inside(
        cloth,
        spots(marks, dots, 0.92) +
          line("M-122 -42Q-62 -66 0 -72Q62 -66 122 -42", darker(color, 0.35), 5, { opacity: 0.5 }),
      ) +
      gloss(-52, -122, 26, 7),
  };
}

export function souwester(color = "#f8be00"): Piece {
  const dome = both("0 -204, 56 -192, 92 -146, 106 -80, 0 -66");
  // Unlike the dome, this list holds both sides. A point moved on the right needs its partner on
  // the left moved too, with x negated, to keep the brim even.
  const brim = curve(
    "-100 -92, 0 -112, 100 -92, 142 -62, 170 -14, 150 -8, 104 -42, 0 -68, -104 -42, -150 -8, -170 -14, -142 -62",
  );
  return {
    outline: brim,
    drawn:
      solid(dome, color, 22) +
      pair((s) => line(`M${s * 6} -200Q${s * 44} -150 ${s * 46} -100`, darker(color, 0.25), 3.5)) +
      shadow(dome, brim, 2, -7, 0.35) +
      solid(brim, color, 13) +
      line("M-146 -22Q-104 -62 0 -84Q104 -62 146 -22", darker(color, 0.22), 3, {
        "stroke-dasharray": "9 8",
      }) +
      gloss(-46, -160, 30, 10, -50, 0.8) +
      gloss(-82, -76, 24, 5, -22, 0.8),
  };
}

export function hornedHelmet(metal = "#9fb4c9", horn = "#fff0cf", trim = "#f8be00"): Piece {
  const dome = both("0 -196, 64 -184, 108 -132, 120 -62, 64 -76, 0 -84");
  const band = both("0 -116, 70 -108, 122 -84, 124 -46, 66 -66, 0 -74");
  const hornShape = curve("92 -132, 134 -128, 164 -160, 170 -214 0, 196 -160, 176 -106, 136 -84, 100 -90");
  // One right-hand horn is mirrored together with its rings by a scale of -1. The dome is painted
  // later and covers the roots.
  const horns = pair((s) =>
    group(
      solid(hornShape, horn, 13) +
        inside(
          hornShape,
          line("M122 -140Q140 -108 128 -76M150 -150Q166 -124 158 -90", darker(horn, 0.35), 5),
        ),
      `scale(${s} 1)`,
    ),
  );
  // The rivets follow the band down towards the sides: the formula puts those at 50 on about -86.4
  // and those at 92 on about -73.
  return {
    outline: band,
    drawn:
      horns +
      solid(dome, metal, 22) +
      solid(both("0 -200, 15 -196, 17 -130, 15 -90, 0 -88"), trim, 7) +
      gloss(-54, -148, 28, 9, -48, 0.9) +
      solid(band, trim, 10) +
      [-92, -50, 50, 92]
        .map((x) => solid(ellipse(x, -92 + (x / 20) ** 2 * 0.9, 8), lighter(metal, 0.3), 4))
        .join(""),
  };
}

/**
 * The default die reads `color`, so its dots match the hat. That works only while `badge` stands
 * after `color` in the list.
 */
export function tricorne(
  color = "#3b2a4a",
  trim = "#f8be00",
  badge = die(0, -132, 40, "#fff6e3", color, 8),
): Piece {
  const back = both("0 -196, 56 -188, 92 -140, 0 -100");
  const front = curve(
    "-172 -96 0.4, -120 -122, -70 -168, 0 -186, 70 -168, 120 -122, 172 -96 0.4, 120 -66, 60 -70, 0 -62, -60 -70, -120 -66",
  );
  return {
    outline: front,
    drawn:
      solid(back, darker(color, 0.2), 12) +
      solid(front, color, 18) +
      inside(
        front,
        line("M-176 -98Q-118 -124 -70 -168Q0 -204 70 -168Q118 -124 176 -98", trim, 17) +
          line("M-176 -102Q-118 -128 -72 -172Q0 -208 66 -172", lighter(trim, 0.6), 4),
      ) +
      gloss(-84, -112, 30, 6, -34, 0.4) +
      badge,
  };
}

export function bicorne(color = "#21425c", trim = "#f8be00", plume = "#fffaf0"): Piece {
  const shape = curve(
    "-184 -78 0.5, -140 -118, -92 -178, 0 -214, 92 -178, 140 -118, 184 -78 0.5, 110 -66, 0 -74, -110 -66",
  );
  const feather = curve("-8 -150, -34 -196, -20 -238, 14 -252, 44 -236, 34 -214, 40 -196, 22 -182, 18 -160");
  // The feather comes before the hat so that its foot is hidden. The three discs of the cockade go
  // from largest to smallest, 24, 15 and 8, or the big one would cover the others.
  return {
    outline: shape,
    drawn:
      solid(feather, plume, 12) +
      line("M4 -156Q-4 -204 22 -236", darker(plume, 0.25), 3.5) +
      solid(shape, color, 20) +
      inside(
        shape,
        line("M-190 -80Q-140 -118 -92 -178Q0 -240 92 -178Q140 -118 190 -80", trim, 20) +
          line("M-188 -88Q-142 -124 -94 -184Q0 -244 70 -196", lighter(trim, 0.6), 4),
      ) +
      gloss(-70, -122, 34, 8, -40, 0.4) +
      solid(ellipse(4, -148, 24), "#ef4444", 9) +
      solid(ellipse(4, -148, 15), "#fffaf0", 5) +
      solid(ellipse(4, -148, 8), color, 4),
  };
}

export function beanie(color: string, cuff = darker(color, 0.14), pompom?: string): Piece {
  const dome = both("0 -200, 62 -190, 104 -144, 114 -86, 0 -100");
  const fold = both("0 -124, 72 -116, 122 -92, 126 -48, 70 -66, 0 -74");
  // `bend` scales only the upper end of a rib. For x 100 the dome's 0.5 starts it at 50 and the
  // cuff's 1 at 100; both end at 110, so dome ribs fan out from the crown while cuff ribs stay
  // nearly upright.
  const ribs = (from: number, to: number, bend: number, tint: string) =>
    [-100, -76, -50, -25, 0, 25, 50, 76, 100]
      .map((x) => line(`M${x * bend} ${from}Q${x * 1.02} ${(from + to) / 2} ${x * 1.1} ${to}`, tint, 4.5))
      .join("");
  return {
    outline: fold,
    drawn:
      (pompom ? solid(fluff(0, -206, 34, 11), pompom, 13) : "") +
      solid(dome, color, 22) +
      inside(dome, ribs(-206, -100, 0.5, darker(color, 0.2))) +
      shadow(dome, fold, 2, -8, 0.35) +
      solid(fold, cuff, 13) +
      inside(fold, ribs(-130, -40, 1, darker(cuff, 0.2))) +
      gloss(-56, -152, 28, 9, -46),
  };
}

/** A ball of wool, fur or cloud. */
export function fluff(x: number, y: number, r: number, tufts: number): string {
  const points: Point[] = [];
  // Two points per tuft, a peak at 1.06 r and a dip at 0.9 r, spaced so that the loop makes
  // exactly one turn. With r 34 and 11 tufts that is 22 points, alternating between about 36 and
  // 30.6 from the centre.
  for (let i = 0; i < tufts * 2; i++) {
    const [angle, reach] = [(Math.PI * i) / tufts, i % 2 ? r * 0.9 : r * 1.06];
    points.push([x + Math.cos(angle) * reach, y + Math.sin(angle) * reach, i % 2 ? 0.3 : 1]);
  }
  return curve(points);
}

export function turban(color: string, jewel = "#ef4444"): Piece {
  const shape = both("0 -190, 66 -184, 122 -146, 134 -90, 118 -44, 64 -88, 0 -74");
  // Each fold is drawn twice, as a dark line and a thinner light one shifted 5 up, which makes it
  // look raised. Several start at the very edge, so they are kept within the shape.
  const folds = [
    "M-124 -52Q-60 -150 60 -186",
    "M-134 -92Q-80 -168 0 -190",
    "M124 -52Q70 -112 -18 -118Q-70 -120 -128 -70",
    "M134 -96Q70 -150 -50 -146",
    "M118 -140Q70 -172 10 -172",
  ];
  return {
    outline: shape,
    drawn:
      solid(shape, color, 22) +
      inside(
        shape,
        folds
          .map(
            (d) =>
              line(d, darker(color, 0.32), 5) + group(line(d, lighter(color, 0.35), 3), "translate(-1 -5)"),
          )
          .join(""),
      ) +
      gloss(-70, -148, 26, 8, -36) +
      solid(ellipse(0, -112, 15, 19), "#f8be00", 6) +
      solid(ellipse(0, -112, 9, 13), jewel, 5) +
      soft(ellipse(-3, -117, 3, 4), "#ffffff", 1, 0.9),
  };
}

/**
 * `extra` is painted last, over ribbon and gloss, and needs hat coordinates. `woven` switches the
 * straw lines on dome and brim together.
 */
export function wideHat(color: string, ribbon: string, extra = "", woven = true): Piece {
  const dome = both("0 -198, 54 -190, 88 -152, 98 -86, 0 -70");
  const brim = curve(
    "-98 -104, 0 -116, 98 -104, 168 -78, 196 -46, 150 -38, 80 -58, 0 -64, -80 -58, -150 -38, -196 -46, -168 -78",
  );
  // y is the height where a line crosses the middle: for -160 the ends lie at -146 and the control
  // point at -174, which brings the curve to -160 at x 0.
  const weave = [-180, -160, -140]
    .map((y) => line(`M-100 ${y + 14}Q0 ${y - 14} 100 ${y + 14}`, darker(color, 0.16), 3))
    .join("");
  const band = both("0 -126, 60 -120, 98 -104, 100 -78, 50 -94, 0 -98");
  return {
    outline: brim,
    drawn:
      solid(dome, color, 20) +
      (woven ? inside(dome, weave) : "") +
      solid(brim, color, 12) +
      (woven
        ? inside(brim, line("M-180 -50Q0 -108 180 -50M-150 -46Q0 -92 150 -46", darker(color, 0.16), 3))
        : "") +
      solid(band, ribbon, 8) +
      gloss(-48, -160, 24, 8, -50) +
      gloss(-104, -82, 30, 5, -18, 0.6) +
      extra,
  };
}

export function flatCap(color: string, check = darker(color, 0.25)): Piece {
  const crown = curve(
    "-118 -74, -136 -116, -104 -166, -20 -190, 70 -182, 130 -146, 138 -104, 112 -70, 0 -88",
  );
  const peak = both("0 -100, 70 -94, 112 -70, 118 -44, 60 -52, 0 -56");
  // The checks spread towards the brow: the line for 90 starts at 54, bends at 90 and ends at
  // 112.5, while the one for 0 stays straight.
  const lines = [-90, -45, 0, 45, 90].map((x) =>
    line(`M${x * 0.6} -196Q${x} -140 ${x * 1.25} -70`, check, 4, { opacity: 0.55 }),
  );
  const rows = [-160, -128, -98].map((y) =>
    line(`M-140 ${y + 18}Q0 ${y - 18} 140 ${y + 18}`, check, 4, { opacity: 0.55 }),
  );
  return {
    outline: peak,
    drawn:
      solid(crown, color, 22) +
      inside(crown, lines.join("") + rows.join("")) +
      shadow(crown, peak, 1, -7, 0.4) +
      solid(peak, darker(color, 0.08), 11) +
      solid(ellipse(0, -188, 13, 8), darker(color, 0.1), 5) +
      gloss(-64, -150, 30, 8, -30),
  };
}

export function paperBoat(color = "#fffaf0"): Piece {
  const top = "M0 -226L74 -104H-74Z";
  // The upper edge passes through 0, -104, just where the sail ends, and rises towards the sides.
  // Painted after the sail, the hull covers its lower corners and leaves no gap.
  const hull = "M-150 -122L-104 -56Q0 -84 104 -56L150 -122Q0 -86 -150 -122Z";
  return {
    outline: hull,
    drawn:
      solid(top, color, 10) +
      flat("M0 -226L74 -104H8Z", "#9fb9d8", { opacity: 0.5 }) +
      solid(hull, color, 9) +
      flat("M6 -97Q90 -100 150 -122L104 -56Q50 -70 6 -74Z", "#9fb9d8", { opacity: 0.35 }) +
      line("M-92 -86L-60 -78M-88 -76L-62 -69", "#7fa3cc", 3.5),
  };
}

export function flyingCap(color = "#8a5230", lining = "#fff0cf", glass = "#8fdcf5"): Piece {
  const dome = both("0 -176, 66 -166, 110 -118, 122 -50, 66 -70, 0 -78");
  const flap = curve("98 -76, 130 -60, 138 10, 128 64, 104 70, 98 20");
  // `s` moves the lens but does not mirror it, so the glare slants the same way in both. The rims
  // end 5 short of the middle, and the small ellipse painted last bridges that space.
  const lens = (s: number) => {
    const rim = ellipse(s * 44, -112, 39, 32);
    const pane = ellipse(s * 44, -112, 28, 22);
    return (
      solid(rim, "#c9a24a", 9) +
      solid(pane, glass, 8) +
      inside(pane, flat(`M${s * 44 - 34} -100l34 -44h14l-40 56Z`, "#ffffff", { opacity: 0.65 }))
    );
  };
  // Flaps go behind the dome and the strap goes over it, then the lenses over the strap, so that
  // it seems to run behind the goggles.
  return {
    outline: dome,
    drawn:
      pair((s) => group(solid(flap, color, 11), `scale(${s} 1)`)) +
      solid(dome, color, 20) +
      line("M0 -176V-80", darker(color, 0.4), 3.5) +
      line("M-118 -52Q0 -96 118 -52", lining, 15) +
      line("M-112 -96Q0 -136 112 -96", "#3a2a35", 16) +
      lens(-1) +
      lens(1) +
      solid(ellipse(0, -112, 9, 7), "#c9a24a", 4),
  };
}

export function topHat(color = "#3b2a4a", ribbon = "#ef4444"): Piece {
  const tube = curve("-84 -86, -80 -160, -98 -226 0.4, 0 -240, 98 -226 0.4, 80 -160, 84 -86, 0 -72");
  const brim = curve(
    "-84 -102, 0 -88, 84 -102, 142 -112, 150 -92, 90 -62, 0 -52, -90 -62, -150 -92, -142 -112",
  );
  const band = curve("-82 -132, 0 -118, 82 -132, 84 -94, 0 -80, -84 -94");
  // The ribbon reaches lower than the brim's upper edge, so the brim has to be painted after it to
  // give a clean join.
  return {
    outline: brim,
    drawn:
      solid(tube, color, 22) +
      solid(band, ribbon, 9) +
      solid(brim, color, 11) +
      gloss(-58, -180, 10, 34, 4, 0.5) +
      gloss(-94, -92, 26, 4, 12, 0.5),
  };
}

export function furHat(color = "#7a5236", cloth = "#21425c", badge = ""): Piece {
  const dome = both("0 -204, 70 -196, 114 -150, 118 -90, 0 -80");
  const front = curve(
    "-120 -60, -130 -100, -108 -138, -60 -148 0.5, -20 -156, 20 -150 0.5, 62 -150, 108 -138, 130 -100, 120 -60, 84 -66 0.5, 50 -76, 10 -74 0.5, -40 -78, -80 -68 0.5",
  );
  const flap = curve("96 -100, 138 -84, 150 -20, 144 40, 130 62 0.4, 116 50, 104 60 0.4, 96 0");
  // Every second hair starts 12 lower and ends 10 lower, which keeps the row from looking like a
  // ruled pattern: -130 to -100, then -118 to -90.
  const hairs = [-90, -60, -30, 0, 30, 60, 90].map((x, i) =>
    flat(
      inked(
        [
          [x, -130 + (i % 2) * 12],
          [x + 5, -116],
          [x + 2, -100 + (i % 2) * 10],
        ],
        6,
        0.2,
      ),
      darker(color, 0.25),
    ),
  );
  return {
    outline: front,
    drawn:
      pair((s) => group(solid(flap, color, 14), `scale(${s} 1)`)) +
      solid(dome, cloth, 20) +
      solid(front, color, 18) +
      hairs.join("") +
      gloss(-66, -128, 30, 7, -12, 0.4) +
      badge,
  };
}

/**
 * `color` tints only the band; the crown has a fixed light colour. The pompom is centred on the
 * crown's top edge and painted first, so its lower part disappears behind the crown.
 */
export function beret(color = "#21425c", pompom = "#ef4444"): Piece {
  const crown = curve(
    "-112 -88, -142 -120, -120 -162, -40 -184, 60 -182, 136 -156, 148 -116, 112 -86, 0 -104",
  );
  const band = both("0 -120, 74 -112, 116 -94, 116 -54, 66 -72, 0 -80");
  return {
    outline: band,
    drawn:
      solid(fluff(4, -184, 24, 10), pompom, 9) +
      solid(crown, "#fffaf0", 22) +
      shadow(crown, band, 2, -8, 0.35) +
      solid(band, color, 11) +
      gloss(-72, -148, 32, 8, -24, 0.8),
  };
}
