// The avatars that are no humans.
import { closedEyes, eyes, mouth, whiskers } from "./face";
import type { Piece } from "./hats";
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
  lighter,
  line,
  mirrored,
  on,
  type Points,
  pair,
  read,
  shadow,
  soft,
  solid,
  spots,
  strands,
} from "./pen";

/** A hat put on at another place, size and angle. */
const wear = (hat: Piece, on: string, x: number, y: number, scale: number, turn = 0) => {
  // One transform for the hat and its shadow, so the two cannot come apart. It turns and scales
  // around the hat's own origin before shifting.
  const place = `translate(${x} ${y}) rotate(${turn}) scale(${scale})`;
  // The shadow is a blurred copy of the outline, moved 3 right and 13 down. This shift stands
  // outside the place, so a turned or shrunken hat still throws it in the same direction. It is
  // cut to the head, so nothing falls on the ground behind. The hat follows uncut and may stick
  // out. Within this function on is the head's outline and not the helper that mirrors points.
  return (
    inside(on, group(soft(hat.outline, "#2a1548", 7, 0.45), `translate(3 13) ${place}`)) +
    group(hat.drawn, place)
  );
};

/**
 * Fins, then the body over their roots, then the light belly cut to the body. The creatures here
 * share one scheme: the origin lies in the middle of the face, y grows downward, and later shapes
 * cover earlier ones, with the hat at the very end.
 */
function shark(): string {
  const skin = "#6f9dc0";
  const body = both("0 -150, 62 -136, 112 -76, 130 10, 134 100, 150 240 0, 0 240");
  const belly = both("0 34, 60 30, 112 52, 118 120, 122 240 0, 0 240");
  // One outline for the open mouth, used to fill it, to cut tongue and teeth, and to draw its rim.
  const jaws = both("0 70, 58 62, 98 40 0.3, 88 92, 46 126, 0 134");
  // The teeth hang from a bow that follows the upper lip: the formula gives about 70 near the
  // middle and 48 at 80. The points lie 24 below that bow.
  const upper = [-80, -58, -35, -12, 12, 35, 58, 80].map((x) => {
    const y = 70 - x * x * 0.0034;
    return solid(`M${x - 13} ${y - 8}L${x + 13} ${y - 8}L${x} ${y + 24}Z`, "#fffdf6", 4);
  });
  // The lower row stands on a bow of its own, from 134 in the middle up to 119 at 46, with its
  // points upward.
  const lower = [-46, -23, 0, 23, 46].map((x) => {
    const y = 134 - x * x * 0.007;
    return solid(`M${x - 11} ${y + 6}L${x + 11} ${y + 6}L${x} ${y - 20}Z`, "#fffdf6", 4);
  });
  // The mouth is filled, then tongue and teeth are laid in and cut to it, and its rim is drawn
  // last to hide the cut edges. The three gills on a side repeat one bent stroke, 20 lower each
  // time, and start a little closer to the middle.
  return (
    pair((s) => solid(curve(on(s, "120 110, 176 130, 214 190, 160 190, 124 180")), skin, 12)) +
    solid(body, skin, 26) +
    inside(body, soft(belly, "#f3f8fc", 5)) +
    pair((s) =>
      [0, 1, 2]
        .map((i) =>
          flat(
            inked(
              [
                [s * (122 - i * 2), 92 + i * 20],
                [s * 110, 102 + i * 20],
                [s * 106, 114 + i * 20],
              ],
              7,
            ),
            darker(skin, 0.45),
          ),
        )
        .join(""),
    ) +
    flat(jaws, "#5d1430") +
    inside(jaws, solid(ellipse(4, 136, 50, 26), "#f07078", 8) + upper.join("") + lower.join("")) +
    line(jaws, "#33506b", 6) +
    pair((s) => flat(ellipse(s * 16, 26, 5, 8), darker(skin, 0.6))) +
    eyes({
      x: 64,
      y: -12,
      w: 25,
      h: 29,
      skin,
      iris: "#2b3b55",
      lid: [0.34, 0.1],
      size: 0.7,
      look: [0.2, 0.1],
    }) +
    wear(hats.bandana("#21425c", "#ffd35a"), body, 0, -8, 1.02)
  );
}

/**
 * The face is uneven on purpose, with a glass over one eye and brows at different heights, so the
 * brows are written out one by one instead of being mirrored.
 */
function octopus(): string {
  const skin = "#a06be0";
  const head = both("0 -150, 76 -136, 128 -70, 128 6, 104 62, 110 110, 90 150, 0 160");
  // Three strokes along one open path: the full width in a dark tone, 7 less in the skin's own,
  // and a thin light one moved up and left. For a width of 36 that leaves a dark edge of 3.5 on
  // both sides. The light moves the same way on both arms, so it does not flip with them.
  const arm = (s: 1 | -1, points: string, width: number) => {
    const path = curve(on(s, points), false);
    return (
      line(path, darker(skin, 0.32), width) +
      line(path, skin, width - 7) +
      group(line(path, lighter(skin, 0.35), width * 0.18, { opacity: 0.75 }), `translate(-5 -5)`)
    );
  };
  // Takes both sides in one list, with the radius as third number. They are placed by hand along
  // the outer arms, so they must be moved when those arms change.
  const suckers = (list: string) =>
    read(list)
      .map(([x, y, r = 0]) => solid(ellipse(x, y, r), "#f6c7e8", 3))
      .join("");
  // The curled outer arms and their suckers come before the second pair, and the head then covers
  // where they all begin. The glass is centred near the right eye, at 50 6 against 48 6, and has
  // to come after the eyes. Its cord hangs from its edge.
  return (
    pair((s) => arm(s, "60 150, 120 190, 176 160, 186 104, 150 92, 140 122", 36)) +
    suckers("-150 186 7, -176 160 7, -190 126 6, 150 186 7, 176 160 7, 190 126 6") +
    pair((s) => arm(s, "36 140, 66 190, 100 226", 44)) +
    solid(head, skin, 28) +
    inside(head, spots("84 -60 13, 104 -30 8, 92 44 9, -100 30 10, -88 54 6", lighter(skin, 0.3), 0.6)) +
    pair((s) => soft(ellipse(s * 80, 50, 25, 17), "#f0569a", 8, 0.5)) +
    eyes(
      { x: 48, y: 6, w: 30, h: 34, skin, iris: "#f0a020", lid: [0.24, 0.3], look: [0.2, 0.1] },
      { lid: [0.05, 0.1] },
    ) +
    line(ellipse(50, 6, 41), "#b58410", 10) +
    line(ellipse(49, 5, 41), "#ffd35a", 5) +
    line("M90 18Q120 70 96 130", "#f8be00", 4) +
    line("M28 -18Q34 -28 46 -30", "#ffffff", 6, { opacity: 0.8 }) +
    flat(inked("-26 -48, -48 -58, -74 -48", 12), darker(skin, 0.5)) +
    flat(inked("24 -54, 50 -70, 78 -58", 12), darker(skin, 0.5)) +
    mouth({ y: 74, w: 24, smile: 12, skew: 8, skin }) +
    wear(hats.topHat("#2b2440", "#f8be00"), head, -10, -34, 0.86, -7)
  );
}

/**
 * The beak is drawn a little from the side: it reaches 88 to the right and 56 to the left. For
 * that reason neither half of it is mirrored.
 */
function gull(): string {
  const white = "#fdfbf7";
  const body = both("0 80, 80 96, 150 150, 176 260 0, 0 260");
  const wing = curve("112 146, 160 160, 190 230, 190 280 0, 120 280 0, 104 210");
  // Head and neck are one shape down to 300, so there is no seam to hide between them.
  const head = both("0 -138, 74 -124, 114 -62, 116 14, 104 80, 116 150, 150 300 0, 0 300");
  const top = curve("-52 18, -30 -4, 10 -10, 54 4, 84 40, 88 76 0, 58 66, 0 58, -56 52");
  const low = curve("-44 48, 0 54, 56 62, 46 88, 6 96, -36 80");
  // The wings lie between body and head. The lower beak comes first with the dark throat cut to
  // it, then the upper beak covers its top edge and leaves a strip of the throat to be seen. The
  // red spot has to follow the upper beak, as it lies on it.
  return (
    solid(body, white, 22) +
    pair((s) => group(solid(wing, "#9fb2c8", 14), `scale(${s} 1)`)) +
    solid(head, white, 24) +
    pair((s) => soft(ellipse(s * 76, 54, 24, 15), "#f79a8a", 9, 0.45)) +
    eyes(
      {
        x: 56,
        y: -18,
        w: 28,
        h: 32,
        skin: "#dfe6ee",
        iris: "#f0b429",
        lid: [0.1, 0.32],
        size: 0.62,
        look: [0.55, 0.1],
      },
      { lid: [0.34, 0.1] },
    ) +
    shadow(head, top, 3, 26, 0.3) +
    solid(low, "#e8901c", 9) +
    inside(low, flat("M-60 40L70 50L60 74L-60 62Z", "#7a1d2e")) +
    solid(top, "#f8b62a", 13) +
    flat(ellipse(66, 48, 11, 8), "#ef4444") +
    soft(ellipse(0, 6, 24, 6), "#ffffff", 3, 0.75) +
    flat(ellipse(-22, 16, 6, 4), "#a85f10") +
    flat(inked("-28 -64, -54 -70, -82 -56", 11), "#6c7d92") +
    flat(inked("28 -56, 54 -74, 84 -66", 11), "#6c7d92") +
    wear(hats.sailorCap("#2f5f8f", "#fff6e3"), head, 8, -24, 0.94, 9)
  );
}

/**
 * Returned in the same form as the hats from hats.ts, so wear can put it on like any other.
 */
function nightcap(): Piece {
  // Leans over to the right, where its tip comes down near the tassel. Moving the tip means moving
  // the tassel at 146 -34 as well.
  const cone = curve(
    "-120 -56, -112 -120, -60 -186, 20 -212, 100 -190, 150 -120, 158 -50, 128 -56, 116 -96, 104 -60, 0 -80",
  );
  const band = both("0 -118, 72 -110, 122 -86, 126 -46, 68 -64, 0 -72");
  // The outline is the band alone, since that is what touches the head and throws the shadow
  // there. The stripes are slanting lines longer than the cap and are cut to it.
  return {
    outline: band,
    drawn:
      solid(cone, "#6f8fe0", 20) +
      inside(
        cone,
        [-150, -90, -30, 30, 90, 150]
          .map((x) => line(`M${x - 60} -240Q${x + 30} -160 ${x + 20} -30`, "#fff6e3", 16))
          .join(""),
      ) +
      solid(band, "#fff6e3", 13) +
      solid(hats.fluff(146, -34, 27, 10), "#fff6e3", 11),
  };
}

/**
 * Sleeps, so it has closed lids in place of eyes, and the nightcap to go with them.
 */
function walrus(): string {
  const skin = "#a8745a";
  const body = both("0 80, 90 100, 160 160, 190 270 0, 0 270");
  const head = both("0 -134, 78 -120, 122 -56, 134 30, 120 100, 76 140, 0 150");
  // Gives back a bare outline, because the pad is needed both for its shadow on the head and for
  // its own fill.
  const pad = (s: 1 | -1) => curve(on(s, "0 34, 46 26, 88 52, 84 92, 46 108, 4 94"));
  const tusk = (s: 1 | -1) => curve(on(s, "24 88, 56 90, 54 140, 38 178 0.3, 28 140"));
  // The tusks start at 88 and the pads end at 108, so drawing the pads afterwards hides the roots.
  // The shade of the mouth lies under both and is cut to the head. Whiskers and their dots follow
  // on the pads.
  return (
    solid(body, darker(skin, 0.1), 22) +
    solid(head, skin, 26) +
    inside(head, soft(ellipse(0, 118, 46, 20), "#4a1a26", 4, 0.9)) +
    pair((s) => solid(tusk(s), "#fff8e4", 10)) +
    pair((s) => shadow(head, pad(s), 2, 12, 0.35) + solid(pad(s), "#d3a384", 18)) +
    pair(
      (s) =>
        spots(
          `${s * 28} 56 3.6, ${s * 50} 50 3.6, ${s * 70} 64 3.6, ${s * 38} 76 3.6, ${s * 60} 84 3.6`,
          "#7a4a38",
        ) + whiskers(s, ["70 60, 126 40", "74 72, 134 70", "68 86, 126 102"], "#fff1dc"),
    ) +
    solid(curve("-24 22, 0 14, 24 22, 18 40, 0 48, -18 40"), "#5a3038", 8) +
    soft(ellipse(-6, 23, 8, 4), "#ffffff", 2, 0.8) +
    closedEyes(54, -16, 24, -13, "#3a1d33", 10) +
    pair((s) => flat(inked(on(s, "34 -46, 54 -54, 78 -42"), 12), darker(skin, 0.4))) +
    pair((s) => soft(ellipse(s * 92, 22, 22, 14), "#e0605a", 8, 0.45)) +
    wear(nightcap(), head, 0, -10, 1.04, -3)
  );
}

/**
 * A pot turned upside down as a helmet, with its rim as the edge that shades the shell.
 */
function cookingPot(): Piece {
  const pot = curve("-104 -70, -112 -190 0.5, 0 -200, 112 -190 0.5, 104 -70, 0 -54");
  const rim = curve("-106 -92, 0 -76, 106 -92, 120 -84, 116 -62, 0 -44, -116 -62, -120 -84");
  // A handle starts and ends at 106, just within the pot's edge, and is drawn first so that the
  // pot covers both ends. The widths are multiplied by s, which turns the handle outward on either
  // side. The shines are written once and lie on the left.
  return {
    outline: rim,
    drawn:
      pair(
        (s) =>
          line(`M${s * 106} -150q${s * 40} -6 ${s * 38} 18t${s * -38} 16`, "#2b3b55", 15) +
          line(`M${s * 106} -152q${s * 38} -5 ${s * 36} 17`, "#6f86a8", 4),
      ) +
      solid(pot, "#8fa6c2", 24) +
      solid(rim, "#b4c6da", 9) +
      soft(ellipse(-62, -140, 10, 40), "#ffffff", 4, 0.85) +
      soft(ellipse(-40, -146, 4, 28), "#ffffff", 2, 0.6),
  };
}

function crab(): string {
  const red = "#ee5340";
  const shell = both("0 -62, 84 -54, 150 -6, 166 56, 126 118, 60 144, 0 148");
  // Arm first, then the claw over its end. The arm is an open path drawn twice, dark at 30 and red
  // at 22, which leaves an edge of 4 on both sides.
  const claw = (s: 1 | -1) => {
    const arm = curve(on(s, "150 90, 196 70, 206 20"), false);
    const big = curve(
      on(s, "184 34, 158 -6, 164 -66, 196 -98 0.2, 198 -48, 212 -46, 226 -92 0.2, 246 -50, 238 10, 212 38"),
    );
    // The shine lies 20 to the left of 200 and of -200 alike, so the light stays on one side.
    return (
      line(arm, darker(red, 0.35), 30) +
      line(arm, red, 22) +
      solid(big, red, 17) +
      soft(ellipse(s * 200 - 20, -24, 7, 16), "#ffffff", 3, 0.55)
    );
  };
  // Three legs on a side, written as steps from the first. The foremost starts at 116 112 and ends
  // at 176 196; the third starts at 72 132 and ends at 116 216, so they close in toward the
  // middle.
  const legs = pair((s) =>
    [0, 1, 2]
      .map((i) => {
        const d = curve(
          [
            [s * (116 - i * 22), 112 + i * 10],
            [s * (168 - i * 26), 134 + i * 20],
            [s * (176 - i * 30), 196 + i * 10],
          ],
          false,
        );
        return line(d, darker(red, 0.35), 20) + line(d, red, 13);
      })
      .join(""),
  );
  // Legs, claws and the stalks of the eyes come before the shell, which covers the places where
  // they join it. The brows fall from -62 outside to -30 near the middle and give the angry look.
  return (
    legs +
    pair(claw) +
    pair((s) => line(`M${s * 48} -40V-90`, darker(red, 0.3), 26) + line(`M${s * 48} -40V-90`, red, 18)) +
    solid(shell, red, 26) +
    inside(
      shell,
      spots("-120 30 9, -104 56 6, 118 34 8, 104 60 6, -126 62 5", "#ffb08a", 0.7) +
        soft(ellipse(0, 150, 96, 28), "#ffc79a", 8, 0.8),
    ) +
    eyes({
      x: 48,
      y: -14,
      w: 34,
      h: 38,
      skin: red,
      iris: "#3a2a20",
      lid: [0.42, 0.1],
      size: 0.62,
      look: [0, 0.15],
    }) +
    pair((s) => flat(inked(on(s, "14 -30, 46 -54, 84 -62"), 17, 0.35), "#7a1626")) +
    mouth({ y: 72, w: 44, smile: -16, open: 16, teeth: "both", tongue: false, skin: red }) +
    wear(cookingPot(), shell, 0, -6, 0.9, 4)
  );
}

/**
 * Its outline is the whole cone, unlike the pot and the nightcap, where just the edge counts.
 */
function partyHat(): Piece {
  // The tip at -220 carries the ball, which is centred at -222.
  const cone = curve("0 -220 0.2, 62 -84 0.3, 0 -66, -62 -84 0.3");
  return {
    outline: cone,
    drawn:
      solid(cone, "#ef4444", 16) +
      inside(
        cone,
        [-200, -160, -120, -80].map((y) => line(`M-80 ${y + 30}L80 ${y - 14}`, "#ffd35a", 13)).join(""),
      ) +
      solid(hats.fluff(0, -222, 21, 9), "#4d8fc4", 8),
  };
}

/**
 * The spines are computed around the body, while the small ones on the belly are placed by hand.
 */
function pufferfish(): string {
  const skin = "#f6c445";
  // Centre and radius are shared by body and spines, so changing them here moves or resizes both
  // together.
  const [cx, cy, r] = [0, 30, 148];
  const spikes = Array.from({ length: 22 }, (_, i) => {
    // Spreads 22 spines evenly over the full turn. The 0.14 is about half a step, so no spine
    // points straight to the side.
    const a = (i / 22) * Math.PI * 2 + 0.14;
    // A point at an angle and a distance from the middle. The height is pressed to 0.95 like the
    // body's, so the spines stand out evenly all round.
    const at = (angle: number, reach: number) =>
      `${(cx + Math.cos(angle) * reach).toFixed(1)} ${(cy + Math.sin(angle) * reach * 0.95).toFixed(1)}`;
    // The foot lies 8 within the body's edge and the tip 32 beyond it. The foot is 0.2 wide and
    // the step about 0.29, so neighbours do not touch.
    return solid(`M${at(a - 0.1, r - 8)}L${at(a, r + 32)}L${at(a + 0.1, r - 8)}Z`, "#e89a2a", 5);
  });
  const body = ellipse(cx, cy, r, r * 0.95);
  // Fins and spines go before the body, which hides their feet. The pale belly and the dark
  // patches are cut to it.
  return (
    pair(
      (s) =>
        solid(curve(on(s, "132 40, 176 6, 212 22, 200 54 0.4, 214 82, 172 88")), "#ee8a2e", 11) +
        strands("#ee8a2e", [on(s, "150 44, 176 34, 200 32"), on(s, "150 56, 178 62, 202 72")], 5),
    ) +
    spikes.join("") +
    solid(body, skin, 30) +
    inside(
      body,
      soft(ellipse(0, 150, 120, 62), "#fffaf0", 12) +
        spots("-96 -46 15, -116 -10 9, 92 -56 14, 116 -18 10, 70 -88 8, -62 -84 9", "#d98a1e", 0.65),
    ) +
    read("-60 120, 0 136, 60 120, -104 84, 104 84")
      .map(([x, y]) => solid(`M${x - 7} ${y}L${x + 2} ${y + 17}L${x + 9} ${y}Z`, "#f0dcae", 3))
      .join("") +
    pair((s) => soft(ellipse(s * 92, 58, 24, 16), "#f0566a", 8, 0.5)) +
    eyes({ x: 58, y: 8, w: 40, h: 43, skin, iris: "#2f8f9e", size: 0.52, look: [-0.1, -0.1] }) +
    pair((s) => flat(inked(on(s, "36 -58, 60 -70, 86 -56"), 12), "#a8641a")) +
    solid(ellipse(0, 76, 25, 22), "#f08a5a", 8) +
    flat(ellipse(0, 77, 13, 12), "#5d1430") +
    wear(partyHat(), body, 14, -34, 0.86, 9)
  );
}

/**
 * Uses slit pupils, so they are laid over the eyes afterwards.
 */
function cat(): string {
  const fur = "#f0933c";
  const head = curve(
    "0 -118, 66 -108, 112 -60, 124 10, 132 52 0.3, 106 70, 110 92 0.3, 76 100, 40 122, 0 126, -40 122, -76 100, -110 92 0.3, -106 70, -132 52 0.3, -124 10, -112 -60, -66 -108",
  );
  const body = both("0 96, 60 100, 124 160, 160 270 0, 0 270");
  // The outer ear, then a smaller pink one in it. Both run down to where the head will cover them.
  const ear = (s: 1 | -1) =>
    solid(curve(on(s, "66 -60, 112 -144 0.25, 150 -132 0.4, 146 -50, 122 0")), fur, 13) +
    solid(curve(on(s, "94 -60, 120 -116 0.25, 134 -108 0.4, 130 -50")), "#f7b6a0", 8);
  // The right side alone; the turned copies are added where the stripes are drawn.
  const stripes = ["124 0, 100 6, 82 2", "128 26, 104 30, 88 26", "120 52, 102 52, 90 46"];
  // The slit stands 4 to the right of 50 and of -50, and so does not mirror: both pupils look the
  // same way. The light spot sits 4 to the left in the same manner.
  const slit = (s: number) =>
    flat(
      curve([
        [s * 50 + 4, -16],
        [s * 50 + 10, 2],
        [s * 50 + 4, 20],
        [s * 50 - 2, 2],
      ]),
      "#1a0f22",
    ) + flat(ellipse(s * 50 - 4, -3, 6), "#ffffff");
  const muzzle = curve("0 34, 34 36, 56 62, 42 88, 0 96, -42 88, -56 62, -34 36");
  // The shirt's stripes are cut to the body, and the head throws its shadow on it before being
  // drawn. The slits have to follow the eyes, and the scar comes after both, since it runs across
  // the right eye from -50 to 42. The single tooth belongs to the uneven mouth line and is placed
  // by hand.
  return (
    solid(body, "#fff6e3", 18) +
    inside(
      body,
      [150, 180, 210].map((y) => line(`M-200 ${y + 30}Q0 ${y - 16} 200 ${y + 30}`, "#2f6f9e", 14)).join(""),
    ) +
    shadow(body, head, 3, 18) +
    pair(ear) +
    solid(head, fur, 24) +
    inside(head, strandsFlat("#c8621e", [...stripes, ...stripes.map(mirrored)])) +
    soft(muzzle, "#fff3e0", 3) +
    eyes({
      x: 50,
      y: 0,
      w: 31,
      h: 30,
      skin: fur,
      iris: "#9bd44a",
      size: 0.86,
      lid: [0.36, 0.14],
      look: [0.1, 0.05],
      lashes: false,
    }) +
    pair(slit) +
    flat(inked("70 -50, 62 0, 72 42", 7, 0.2), "#fbe0cc") +
    solid(curve("-15 42, 0 38, 15 42, 0 58 0.3"), "#e0606a", 5) +
    line("M0 58V66M0 66Q-10 82 -28 76M0 66Q14 86 36 70", "#7a3020", 6) +
    solid("M22 78l12 -3l-4 17Z", "#fffdf6", 2) +
    pair((s) => whiskers(s, ["50 62, 124 50", "52 72, 130 78", "48 82, 118 102"], "#fffaf0")) +
    wear(hats.tricorne("#1f6f78", "#f8be00", hats.anchor(0, -130, 42, "#fff6e3")), head, 0, 2, 0.98, -4)
  );
}

/**
 * A constant that stands below its user. That works because cat reads it when it is called, so cat
 * must not be called before this module has finished loading.
 */
const strandsFlat = (color: string, lines: readonly Points[]) =>
  lines.map((points) => flat(inked(points, 13, 0.2), color)).join("");

/**
 * Draws the beak as two separate pieces with the tongue between them.
 */
function parrot(): string {
  const red = "#e8403a";
  const body = both("0 80, 84 96, 140 160, 160 270 0, 0 270");
  const head = both("0 -136, 74 -122, 116 -58, 118 14, 110 80, 124 150, 140 300 0, 0 300");
  // The pale skin around an eye, as a bare outline: it is filled once and then used again to catch
  // the beak's shadow.
  const patch = (s: 1 | -1) => curve(on(s, "12 -46, 60 -54, 100 -24, 102 28, 70 56, 24 40"));
  const beak = curve("0 -30, 36 -16, 52 24, 42 66, 10 112 0.1, -10 96, -38 62, -52 24, -36 -16");
  const low = curve("-32 66, 0 74, 34 66, 28 112, 0 126, -26 108");
  // Order from back to front: body, wings, head, small feather marks, patches, eyes, beak. The
  // lower beak and the tongue come before the upper beak, which reaches down to 112 and leaves
  // just their lower part in view. The shadow names head and patches together, as the beak lies
  // over all three.
  return (
    solid(body, "#2f9e5a", 22) +
    pair((s) => solid(curve(on(s, "110 130, 160 150, 186 270 0, 112 270 0")), "#3f8fd8", 13)) +
    solid(head, red, 24) +
    read("-30 138, 0 146, 30 138, -58 126, 58 126, -16 164, 16 164")
      .map(([x, y]) =>
        flat(
          inked(
            [
              [x - 11, y],
              [x, y + 10],
              [x + 11, y],
            ],
            5,
          ),
          darker(red, 0.35),
        ),
      )
      .join("") +
    pair(
      (s) =>
        solid(patch(s), "#fff6ec", 9) +
        read("84 30, 74 42, 92 14")
          .map(([x, y]) =>
            flat(
              inked(
                [
                  [s * (x - 12), y],
                  [s * x, y + 3],
                  [s * (x + 9), y - 3],
                ],
                4,
              ),
              "#e8706a",
            ),
          )
          .join(""),
    ) +
    eyes({
      x: 62,
      y: -10,
      w: 26,
      h: 29,
      skin: "#f3d8cc",
      iris: "#f0b429",
      size: 0.66,
      look: [-0.2, 0],
      lid: [0, 0],
    }) +
    solid(low, "#2b2438", 9) +
    flat(ellipse(0, 84, 20, 17), "#e0606a") +
    shadow([head, patch(1), patch(-1)], beak, 4, 10, 0.4) +
    solid(beak, "#3a3148", 16) +
    inside(beak, soft(ellipse(-8, -10, 30, 26), "#f6e6c8", 8, 0.9)) +
    soft(ellipse(-16, 22, 6, 22), "#ffffff", 3, 0.75) +
    pair((s) => flat(ellipse(s * 14, -10, 4.5, 3.5), "#6b4a4a")) +
    wear(hats.bicorne("#3f3a86", "#f8be00", "#ffd35a"), head, 0, -16, 0.9, -5)
  );
}

/**
 * The shell stands behind the neck and shows at both sides like a pair of shoulders.
 */
function turtle(): string {
  const skin = "#7cc267";
  const shell = both("0 30, 110 44, 180 110, 206 270 0, 0 270");
  const head = both("0 -126, 78 -112, 118 -56, 124 14, 108 74, 60 112, 0 120");
  const neck = both("0 40, 58 50, 60 130, 84 180, 0 214");
  // Lines that run beyond the shell and are cut to it, so their outer ends need no care.
  const plates = [
    "M-200 150L-120 120L-90 190L-150 260",
    "M200 150L120 120L90 190L150 260",
    "M-120 120L-100 50M120 120L100 50",
  ];
  // The pale border of the shell is drawn after the plates, to cover where they end. The folds of
  // the neck start at 128, below the head's edge at 120, so they stay in view. The long thin piece
  // starts at 40 62, by the mouth at 64, and has to follow both the mouth and the eyes.
  return (
    solid(shell, "#a9713c", 24) +
    inside(shell, plates.map((d) => line(d, "#6b4020", 9)).join("")) +
    line(shell, "#e2b46c", 10) +
    solid(neck, darker(skin, 0.08), 14) +
    [128, 146, 164]
      .map((y) =>
        flat(
          inked(
            [
              [-44, y],
              [0, y + 12],
              [44, y],
            ],
            5,
          ),
          "#4f8f46",
        ),
      )
      .join("") +
    shadow(neck, head, 3, 20) +
    solid(head, skin, 26) +
    inside(head, spots("-92 -34 12, -104 -4 8, 96 -30 11, 106 2 7, -80 54 8, 84 50 9", "#4f9e4c", 0.65)) +
    soft(ellipse(0, 48, 58, 36), "#c2e59a", 12, 0.8) +
    pair(
      (s) =>
        soft(ellipse(s * 76, 40, 23, 15), "#f0766a", 8, 0.55) + flat(ellipse(s * 10, 26, 4, 5), "#3f6f34"),
    ) +
    eyes({ x: 50, y: -6, w: 29, h: 32, skin, iris: "#5a3a1e", lid: [0.48, 0.52], look: [0, 0.2] }) +
    mouth({ y: 64, w: 46, smile: 18, skin: "#7cc267" }) +
    solid(curve("40 62, 90 30, 150 -18, 154 -12, 96 40, 46 70"), "#d9b25a", 3) +
    solid(curve("146 -16, 164 -42, 176 -34, 160 -8"), "#e8c86a", 5) +
    wear(hats.wideHat("#f3cf7a", "#ef7a5a"), head, 0, -2, 0.98, 3)
  );
}

/**
 * Wears a scarf that also hides where the head meets the body.
 */
function penguin(): string {
  const black = "#34405c";
  const body = both("0 60, 94 80, 150 150, 176 270 0, 0 270");
  const head = both("0 -134, 78 -120, 120 -56, 124 20, 110 80, 104 130, 0 160");
  // Starts at -30 in the middle but rises to -64 at the sides, so the dark head comes down in a
  // point between the eyes.
  const face = both("0 -30, 30 -62, 70 -64, 100 -20, 98 40, 66 96, 0 112");
  const beak = curve("-36 34, 0 18, 36 34, 24 52, 0 62, -24 52");
  // The lower half of the beak is drawn first and the upper half covers its top. The scarf comes
  // after the head, then its hanging end, then the fringe, whose strands start a little higher
  // toward the right, 226 to 222, along the slanting hem.
  return (
    solid(body, black, 22) +
    solid(both("0 110, 70 130, 104 200, 104 280 0, 0 280"), "#fffaf0", 14) +
    solid(head, black, 24) +
    solid(face, "#fffaf0", 16) +
    pair((s) => soft(ellipse(s * 70, 44, 25, 17), "#f0566a", 7, 0.6)) +
    eyes({ x: 48, y: -2, w: 27, h: 32, skin: "#f3e6de", iris: "#4a3020", size: 0.88, look: [-0.35, 0.25] }) +
    pair((s) => flat(inked(on(s, "30 -52, 50 -52, 70 -40"), 9), "#34405c")) +
    solid(curve("-20 52, 0 58, 20 52, 12 66, 0 70, -12 66"), "#d96a1c", 5) +
    solid(beak, "#f79a2c", 9) +
    soft(ellipse(-10, 30, 10, 4), "#ffffff", 2, 0.8) +
    solid(
      curve("-112 96, -50 122, 0 128, 50 122, 112 96, 124 128, 60 162, 0 170, -60 162, -124 128"),
      "#ef4444",
      15,
    ) +
    solid(curve("40 150, 80 140, 104 232 0, 60 240 0"), "#ef4444", 11) +
    [50, 66, 82].map((x) => line(`M${x + 10} ${226 - (x - 50) * 0.12}v16`, "#fffaf0", 5)).join("") +
    wear(hats.beanie("#4d9fd4", "#fffaf0", "#ef4444"), head, 0, -14, 1.02, -7)
  );
}

/**
 * The functions themselves, not yet called. Their names are the ones the list of avatars accepts,
 * so a new creature can be cast once it is added here.
 */
export const creatures = { shark, octopus, gull, walrus, crab, pufferfish, cat, parrot, turtle, penguin };
