// The six bosses of the duel journey: each leans out of a brass medal.
import { clothes } from "./clothes";
import { blush, brows, contour, eyes, mouth, oneEye } from "./face";
import { curls, moustache, sides } from "./hair";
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
  on,
  pair,
  shadow,
  soft,
  solid,
  spots,
  strands,
} from "./pen";
import { person } from "./person";

/** A figure in head measures, seen through a medal that its head and hat overtop. */
function medal(figure: string, color: string, place = "translate(256 300) scale(1.06)"): string {
  // The centre equals the shift in the default place, so a figure's origin lies on the middle of
  // the medal. Changing one without the other moves the figure off the centre.
  const [cx, cy, r] = [256, 300, 188];
  // Ten wedges, 0.6283 apart (a tenth of a full turn) and 0.314 wide, so rays and gaps are equal.
  // They reach 260, beyond the radius of 188, and are cut to the disc further down.
  const rays = Array.from({ length: 10 }, (_, i) => {
    const at = (a: number) => `${cx + Math.cos(a) * 260} ${cy + Math.sin(a) * 260}`;
    return flat(`M${cx} ${cy}L${at(i * 0.6283)}L${at(i * 0.6283 + 0.314)}Z`, lighter(color, 0.14));
  });
  // The rim is four strokes laid on one another. The dark one of 34 shows as an edge of 4 on both
  // sides of the gold one of 26, then a light line shifted up and left and a dark one shifted down
  // and right give it roundness. The argument limits the rim to a part of the picture.
  const ring = (half: string) =>
    inside(
      half,
      line(ellipse(cx, cy, r), "#8a4d0c", 34) +
        line(ellipse(cx, cy, r), "#f2b21c", 26) +
        line(ellipse(cx - 2, cy - 3, r + 3), "#ffe08a", 7) +
        line(ellipse(cx + 2, cy + 2, r - 8), "#b9720f", 5),
    );
  // The part of the picture from y 362 down, where the rim is drawn a second time over the figure.
  const front = `M0 ${cy + 62}H512V560H0Z`;
  // The order makes the figure lean out. The disc, its rays and the whole rim lie behind it, and
  // the lower rim is laid over it again at the end. The figure itself may show anywhere above y
  // 340, so head and hat can pass the rim, but below that it shows just within a radius of 184.
  // Down where the rim is repeated, its stroke from 171 to 205 hides this cut.
  return (
    solid(ellipse(cx, cy, r), color, 30) +
    inside(
      ellipse(cx, cy, r),
      rays.join("") + soft(ellipse(cx, cy + 150, 190, 70), darker(color, 0.7), 20, 0.6),
    ) +
    ring("M-60 -60H572V572H-60Z") +
    inside([`M-60 -60H572V${cy + 40}H-60Z`, ellipse(cx, cy, r - 4)], group(figure, place)) +
    ring(front)
  );
}

/**
 * Describes the figure for person, but brings finished drawings of eyes and mouth because these
 * are uneven: one eye is wide open, the other smaller, squinting and under a heavy lid. The mouth
 * is drawn without teeth and gets two single ones on top.
 */
function saltySal(): string {
  const skin = "#e2a07a";
  // Made ahead because its outline is passed on unchanged, while its drawing gets a star and spots
  // added.
  const hat = hats.souwester("#f06a3c");
  // Drawn around its own origin, so that size and turn do not move it. The shift comes last and
  // puts its middle exactly on x and y.
  const star = (x: number, y: number, size: number, color: string) =>
    group(
      solid(
        curve("0 -30 0.5, 8 -10, 29 -9 0.5, 13 6, 18 26 0.5, 0 14, -18 26 0.5, -13 6, -29 -9 0.5, -8 -10"),
        color,
        7,
      ) + spots("0 -14 3, 0 0 3, 10 4 2.5, -10 4 2.5", lighter(color, 0.5)),
      `translate(${x} ${y}) rotate(14) scale(${size})`,
    );
  // The lines are written for one side. The function runs for both values of s, and on turns the
  // points over: a line that starts at 88 24 also starts at -88 24.
  const wrinkles = pair((s) =>
    ["88 24, 100 18, 108 8", "86 32, 100 30, 110 24", "40 58, 52 72, 54 90"]
      .map((d) => flat(inked(on(s, d), 5), contour(skin, 0.45)))
      .join(""),
  );
  // The hat's spots come in two passes with the same centres, such as radius 8 in a light colour
  // and then 3.5 in a dark one. The dark pass must be second, or the light spots would cover it.
  // The drawn eyes and the drawn mouth need the skin colour passed to them once more, since they
  // are made before person sees the description.
  return person({
    skin,
    head: "long",
    tilt: -5,
    turn: 4,
    wears: ["coat", "#f06a3c", "#ffd35a"],
    skinMarks: wrinkles,
    drawnEyes:
      oneEye(-1, { x: 48, y: 0, skin, iris: "#3fa0b0", w: 31, h: 35, size: 0.62, look: [0.2, 0.1] }) +
      oneEye(1, {
        x: 50,
        y: 4,
        skin,
        iris: "#3fa0b0",
        w: 27,
        h: 28,
        lid: [0.5, 0.36],
        squint: 0.18,
        look: [0, 0.1],
      }),
    drawnMouth:
      mouth({ y: 86, w: 46, smile: 22, open: 34, teeth: "none", tongue: true, skin }) +
      solid("M8 86h15v17q-7 5 -15 0Z", "#ffe9a8", 4) +
      solid("M-26 104h12v-13q-6 -4 -12 0Z", "#ffe9a8", 3),
    nose: "hook",
    brow: { color: "#d9dde6", y: [-34, -54, -42], width: 18, w: 28 },
    back: curls(
      "#c9cfdb",
      "-122 -34 34, 122 -34 34, -122 16 32, 122 16 32, -114 64 32, 114 64 32, -92 106 28, 92 106 28",
    ),
    hair: sides("#dfe3ec", "70 -84, 116 -76, 130 -6, 118 60, 122 96 0, 104 80, 104 20, 92 -36", [
      "104 -60, 118 0, 114 64",
    ]),
    hat: {
      outline: hat.outline,
      drawn:
        hat.drawn +
        star(58, -124, 0.95, "#ffd35a") +
        spots("-70 -96 8, -86 -86 6, -58 -86 5", "#e8f0f4") +
        spots("-70 -96 3.5, -86 -86 2.5, -58 -86 2", "#6b5a6a"),
    },
  });
}

/**
 * Builds a hat of its own from coral branches and a band, and hands it to person in the same form
 * as a ready one: an outline and a drawing.
 */
function madameCoral(): string {
  const skin = "#8fd6cf";
  const red = "#f0506a";
  // For the branches near the middle, which are not mirrored. The mirrored ones repeat the same
  // call with their points turned over.
  const branch = (points: string, width: number) => solid(inked(points, width, 0.6), red, 7);
  // The drawing starts empty and is filled in afterwards, because it uses the outline of this same
  // object.
  const crown = { outline: both("0 -122, 70 -114, 112 -84, 112 -62, 60 -86, 0 -94"), drawn: "" };
  // Branches first, then the band over their feet, then the stones on the band. A stone's height
  // follows the bend of the band: -106 in the middle, about -99 at 44 and -82 at 84. The x of 0
  // counts as false, which makes the middle stone larger and violet.
  crown.drawn =
    pair((s) =>
      (
        [
          ["28 -104, 40 -150, 34 -196", 19],
          ["38 -150, 62 -172, 66 -204", 15],
          ["66 -98, 92 -140, 92 -182", 18],
          ["90 -140, 116 -156, 126 -186", 14],
          ["96 -84, 130 -104, 148 -142", 16],
        ] as const
      )
        .map(([d, w]) => solid(inked(on(s, d), w, 0.62), red, 7))
        .join(""),
    ) +
    branch("0 -104, -4 -160, 0 -222", 22) +
    branch("-2 -160, 20 -184, 22 -208", 14) +
    branch("-3 -150, -22 -172, -24 -196", 14) +
    solid(crown.outline, "#f8be00", 9) +
    [-84, -44, 0, 44, 84]
      .map((x) => solid(ellipse(x, -106 + x * x * 0.0034, x ? 10 : 15), x ? "#fff6f2" : "#8b5cf6", 5))
      .join("");
  // Points for one side, all with a positive x.
  const lock = "20 -104, 100 -90, 142 -20, 132 60, 124 110, 150 200, 106 180, 108 110, 98 40, 94 -30, 56 -66";
  // The beads in front hang in a bow: 166 - x * x * 0.006 gives 165 at 12 and 144 at 60, so the
  // middle hangs lowest. The row is moved 8 to the right as a whole.
  return person({
    skin,
    tilt: 6,
    turn: -5,
    ears: false,
    wears: ["plain", "#7a4fc0", "#f8be00"],
    eyes: {
      iris: "#b04fd0",
      lashes: true,
      lid: [0.34, 0.26],
      look: [-0.3, 0.1],
      w: 31,
      h: 35,
      ink: "#3b1a5a",
    },
    brow: { color: "#b3304e", y: [-38, -62, -52], width: 10, w: 27 },
    mouth: { w: 34, smile: 12, skew: 10, lips: "#c02a78" },
    over:
      flat(ellipse(38, 66, 4.5), "#3b1a5a") +
      pair((s) => spots(`${s * 88} 20 5, ${s * 98} 34 4, ${s * 84} 34 3.5`, "#5fb5b0", 0.8)),
    back: solid(
      curve("-100 -100, 100 -100, 146 -10, 136 70, 180 220, 0 260, -180 220, -136 70, -146 -10"),
      darker(red, 0.18),
      22,
    ),
    hair: sides(red, lock, ["70 -76, 120 -10, 116 60, 146 130", "50 -84, 100 -40, 108 10"]),
    hat: crown,
    front: [-60, -36, -12, 12, 36, 60]
      .map((x) => solid(ellipse(x + 8, 166 - x * x * 0.006, 12), "#fffaf4", 6))
      .join(""),
  });
}

/**
 * Lays beard, eye patch, strap and hook over an otherwise ordinary description for person. The
 * eyes are still described as a pair; the patch merely covers one of them.
 */
function ironHook(): string {
  const skin = "#c98a64";
  const steel = "#93a7bd";
  const beard = curve(
    "-120 -10, -98 30, -58 50, 0 46, 58 50, 98 30, 120 -10, 142 60, 128 120, 96 150, 84 206 0, 48 168, 30 226 0, 0 178, -30 226 0, -48 168, -84 206 0, -96 150, -128 120, -142 60",
  );
  // Lies wholly at positive x, from 18 to 88, so it is not mirrored.
  const patch = curve("18 -32, 54 -40, 88 -24, 84 18, 54 38, 22 20");
  // The first two strokes share one path. The dark one of 30 leaves an edge of 4.5 on both sides
  // of the steel one of 21, so a change to the path must be made in both. The shine has a path of
  // its own, a little to the inside. The cuff comes after them and hides the foot of the hook, and
  // its rivets follow.
  const hook =
    line("M0 60V26Q0 8 20 4Q62 -4 60 -46Q56 -88 16 -84Q-16 -80 -16 -52", "#44546a", 30) +
    line("M0 60V26Q0 8 20 4Q62 -4 60 -46Q56 -88 16 -84Q-16 -80 -16 -52", steel, 21) +
    line("M-4 52V26Q-2 4 18 -2Q54 -8 53 -44Q50 -78 18 -79", "#eef5fb", 5) +
    solid(curve("-40 52, 0 42, 40 52, 46 100, 0 112, -46 100"), "#6b4630", 12) +
    spots("-28 66 5, 0 62 5, 28 66 5", "#f8be00");
  // Within over, the order counts: the gold tooth starts at y 86, the height given for the mouth,
  // and has to move with it. The strap runs before the patch, so the patch covers its middle, and
  // the rivets come after the patch. The skull on the hat is drawn around 0 0 and then lifted by
  // 136, and the hook is likewise drawn upright before it is turned, shrunk and moved to the side.
  return person({
    skin,
    head: "square",
    tilt: 3,
    turn: -2,
    wears: ["coat", "#5a2436", "#f8be00"],
    skinMarks:
      solid(beard, "#2b2230", 20) +
      strands(
        "#433549",
        [
          "-100 50, -104 100, -86 170",
          "-60 80, -50 130, -34 190",
          "100 50, 104 100, 86 170",
          "60 80, 50 130, 34 190",
          "0 116, 2 150, 0 172",
        ],
        7,
      ) +
      spots("-84 178 8, -30 196 8, 30 196 8, 84 178 8", "#f8be00"),
    eyes: { iris: "#d9822b", lid: [0.42, 0.16], look: [0.1, 0.05], size: 0.66 },
    brow: { color: "#2b2230", y: [-20, -42, -46], width: 20, w: 28 },
    nose: "broad",
    mouth: { y: 86, w: 42, smile: 12, skew: -8, open: 20, teeth: "row", tongue: false },
    over:
      solid("M-14 86h14v12h-14Z", "#f8be00", 3) +
      line("M-120 -60L122 4", "#2b2230", 9) +
      solid(patch, steel, 11) +
      spots("34 -24 4, 70 -22 4, 74 10 4, 36 14 4", "#44546a") +
      flat(inked("-70 22, -84 40, -80 62", 6), "#f2c9ae") +
      moustache("#2b2230", 70, 66, 8, 18),
    hair: sides("#2b2230", "76 -84, 122 -76, 138 10, 120 40, 108 -10"),
    hat: hats.tricorne(
      "#46566c",
      "#c3d2e0",
      group(
        solid(ellipse(0, 0, 25, 24), "#e9eef4", 8) +
          flat(ellipse(-9, -2, 6.5, 7.5), "#2b2230") +
          flat(ellipse(9, -2, 6.5, 7.5), "#2b2230") +
          flat("M-3 9L0 4L3 9Z", "#2b2230") +
          solid("M-13 16h26v13h-26Z", "#e9eef4", 4) +
          line("M-5 18v10M5 18v10", "#2b2230", 3),
        "translate(0 -136)",
      ),
    ),
    front: group(hook, "translate(-138 92) rotate(-8) scale(.92)"),
  });
}

/**
 * Wears a thundercloud as a hat and goggles in place of ordinary eyes, both made here and given to
 * person.
 */
function doctorSquall(): string {
  const skin = "#dfe6c8";
  // Serves twice, as the outline of the hat and as the shape that is filled, so the two cannot
  // drift apart.
  const cloud = curve(
    "-108 -60, -156 -64, -182 -110, -150 -154, -112 -156, -92 -208, -26 -220, 12 -196, 62 -224, 116 -196, 126 -152, 172 -142, 184 -92, 150 -56, 108 -58, 60 -80, 0 -70, -60 -82",
  );
  // A bolt around its own origin. Turn and size act before the shift, so they leave its place
  // alone.
  const bolt = (x: number, y: number, size: number, turn: number) =>
    group(
      solid("M6 -46L-24 8H-4L-14 48L26 -10H4L20 -46Z", "#ffd83a", 6),
      `translate(${x} ${y}) rotate(${turn}) scale(${size})`,
    );
  // One glass, from the outside in: rim, lens, pupil, highlight and a slanting glint that is cut
  // to the lens. The pupil is 9 wide for s = 1 and 14 for the other side, which gives the mad
  // stare. The highlight sits 5 to the left on both sides instead of being mirrored, as if one
  // light fell on both.
  const goggle = (s: number) =>
    solid(ellipse(s * 50, 2, 46), "#6f7f94", 11) +
    solid(ellipse(s * 50, 2, 35), "#9df06a", 12) +
    flat(ellipse(s * 50, 4, s === 1 ? 9 : 14), "#1f4a2a") +
    flat(ellipse(s * 50 - 5, -1, 4), "#ffffff") +
    inside(ellipse(s * 50, 2, 35), flat(`M${s * 50 - 40} 14l46 -50h16l-54 62Z`, "#ffffff", { opacity: 0.4 }));
  // The strap is drawn before the goggles and the bridge between them after. Two bolts come before
  // the cloud, so their upper ends vanish behind it, while the third comes last and lies on its
  // face.
  return person({
    skin,
    head: "long",
    tilt: -6,
    wears: ["coat", "#f2f6fa", "#4d8fc4"],
    drawnEyes:
      line("M-112 -8H112", "#3a4458", 20) +
      goggle(-1) +
      goggle(1) +
      solid(ellipse(0, 0, 10, 8), "#6f7f94", 4),
    nose: "long",
    mouth: { y: 88, w: 50, smile: 26, open: 30, teeth: "both", tongue: false },
    over:
      flat(inked("-84 66, -76 82, -62 92", 5), contour(skin, 0.4)) +
      flat(inked("84 66, 76 82, 62 92", 5), contour(skin, 0.4)),
    hat: {
      outline: cloud,
      drawn:
        bolt(-132, -40, 0.9, 18) +
        bolt(138, -38, 1, -14) +
        solid(cloud, "#71809c", 26) +
        strands(
          "#71809c",
          [
            "-140 -110, -110 -130, -80 -116",
            "-60 -170, -20 -186, 10 -160",
            "50 -180, 90 -186, 104 -150",
            "110 -110, 140 -116, 154 -90",
            "-40 -110, 0 -128, 40 -112",
          ],
          7,
        ) +
        soft(ellipse(-70, -168, 34, 14), "#ffffff", 7, 0.5) +
        bolt(14, -142, 0.95, 8),
    },
    front: brows(50, [-52, -74, -66], 26, 15, "#aeb9cc"),
  });
}

/**
 * Puts the whole figure together itself, without person, since a body with arms of this kind has
 * neither neck nor clothes. For the same reason it must see to its own order and shadows.
 */
function queenKraken(): string {
  const skin = "#b8326e";
  const headShape = both("0 -150, 78 -136, 132 -66, 130 14, 104 70, 96 124, 0 150");
  // The points are given for the right side and turned over for the left. Both pairs of arms go
  // through here, so they share colour and shading.
  const arm = (s: 1 | -1, points: string, width: number) => {
    const shape = inked(on(s, points), width, 0.42);
    return solid(shape, skin, 12);
  };
  // Mirrors a list that also carries radii, then writes it out as text again, because spots is
  // given its list as text.
  const cups = (s: 1 | -1, points: string) =>
    spots(
      on(s, points)
        .map(([x, y, r]) => `${x} ${y} ${r}`)
        .join(","),
      "#ffb3cf",
    );
  // Kept as an outline, since it is needed twice: for the shadow on the head and for the crown
  // itself.
  const crown = curve(
    "-92 -96, -112 -186 0, -62 -142, -42 -216 0, 0 -152, 42 -216 0, 62 -142, 112 -186 0, 92 -96, 0 -76",
  );
  // Drawn from back to front. The arms come first so that the head covers their roots, and the
  // spots and the dark chin are cut to the head. The shadow of the crown has to fall before the
  // crown is laid on. Gems and pearls come last; the pearls sit 4 above the tips of the four
  // spikes, so they must be moved along with them.
  return (
    pair(
      (s) =>
        arm(s, "60 150, 108 126, 116 62, 148 -4, 200 -62, 180 -112, 148 -88", 62) +
        cups(s, "148 30 7, 176 -8 6.5, 206 -44 6, 208 -84 5.5"),
    ) +
    pair((s) => arm(s, "40 130, 96 210, 160 196, 176 150", 56)) +
    solid(headShape, skin, 28) +
    inside(
      headShape,
      spots("96 -56 12, 112 -30 8, 104 44 9, -108 30 9, -98 52 6, -112 -40 10", "#e0588e", 0.8) +
        soft(ellipse(0, 130, 70, 34), "#7a1a52", 10, 0.6),
    ) +
    blush(84, 46, "#f0b48c", 0.7) +
    eyes({
      x: 52,
      y: 4,
      w: 33,
      h: 35,
      skin,
      iris: "#ffc821",
      lashes: true,
      lid: [0.36, 0.16],
      look: [0, 0.08],
      ink: "#3a0d33",
      size: 0.84,
    }) +
    pair((s) => flat(inked(on(s, "18 -34, 52 -62, 92 -62"), 13), "#5a1040")) +
    mouth({ y: 76, w: 42, smile: 14, skew: 10, lips: "#5a1670", skin }) +
    shadow(headShape, crown, 3, 14) +
    solid(crown, "#f8be00", 15) +
    (
      [
        [0, -112, 15, "#4fd0e8"],
        [-50, -116, 10, "#ef4444"],
        [50, -116, 10, "#ef4444"],
      ] as const
    )
      .map(
        ([x, y, r, c]) =>
          solid(ellipse(x, y, r), c, 6) + soft(ellipse(x - 3, y - 4, 3.5, 3), "#ffffff", 1, 0.9),
      )
      .join("") +
    (
      [
        [-112, -190],
        [-42, -220],
        [42, -220],
        [112, -190],
      ] as const
    )
      .map(([x, y]) => solid(ellipse(x, y, 12), "#fffaf0", 6))
      .join("")
  );
}

/**
 * A machine, so it too is put together without person. It borrows just the uniform, the hat and
 * the moustache that other figures can wear.
 */
function admiralBrass(): string {
  const brass = "#e2a23a";
  const dark = "#7a4512";
  // The face ends at 78 and the jaw starts at 66, so they overlap and no gap opens between the two
  // plates.
  const face = both("0 -124, 78 -110, 112 -60, 114 40, 104 70, 0 78");
  const jaw = both("0 66, 98 62, 106 84, 92 126, 50 144, 0 148");
  const hat = hats.bicorne("#21425c", "#f8be00", "#ef4444");
  // The eye on the right is a dial. Its layers go from the housing to the glass, then marks, hand,
  // hub and shine.
  const lens =
    solid(ellipse(50, 2, 42), dark, 9) +
    solid(ellipse(50, 2, 33), "#fff3d0", 8) +
    [0, 1, 2, 3, 4, 5, 6]
      .map((i) => {
        // Seven marks run from 153 to about 386 degrees. As y grows downward, this leads over the
        // top and leaves the dial open below.
        const a = Math.PI * (0.85 + i * 0.216);
        return line(
          `M${50 + Math.cos(a) * 27} ${2 + Math.sin(a) * 27}L${50 + Math.cos(a) * 21} ${2 + Math.sin(a) * 21}`,
          "#5a3410",
          3.5,
        );
      })
      .join("") +
    line("M50 4L66 -14", "#ef4444", 6) +
    flat(ellipse(50, 4, 6), "#5a3410") +
    soft(ellipse(38, -14, 9, 6), "#ffffff", 2, 0.9);
  // The other eye is a glowing lamp with a narrower rim, 38 against 42, so the two are not meant
  // to match.
  const lamp =
    solid(ellipse(-50, 2, 38), dark, 9) +
    flat(ellipse(-50, 2, 29), "#7fe8ff") +
    soft(ellipse(-50, 6, 17, 15), "#ffffff", 5, 0.95) +
    flat(ellipse(-48, 4, 9), "#12506a") +
    flat(ellipse(-52, 0, 3.5), "#ffffff");
  // Pipe, mouth of the pipe, then two puffs of steam. The second puff is smaller, farther out and
  // higher, which makes the steam seem to rise and fade.
  const pipe = (s: 1 | -1) =>
    solid(inked(on(s, "98 40, 130 46, 152 26, 172 -4"), 30, 0.9), "#b9722a", 9) +
    solid(ellipse(s * 174, -6, 20, 13), dark, 5) +
    solid(hats.fluff(s * 188, -34, 24, 7), "#f4f7fb", 10) +
    solid(hats.fluff(s * 212, -64, 15, 6), "#f4f7fb", 8);
  // Plain upright bars that know nothing of the mouth's shape. They are cut to the grille when it
  // is drawn.
  const teeth = [-56, -28, 0, 28, 56].map((x) => line(`M${x} 88V118`, dark, 5)).join("");
  const grille = both("0 86, 64 84, 72 100, 60 118, 0 122");
  // The uniform comes first and is given the jaw as the shape that shades the neck, with a copper
  // tone in place of skin. The jaw precedes the face, whose shadow falls on it. The brow over the
  // dial is set higher than the one over the lamp. The moustache is made at height 0 and moved
  // down after stretching, as a stretch of 1.5 would otherwise shift it too.
  return (
    clothes("uniform", "#21425c", "#f8be00", "#b9722a", jaw) +
    pair(pipe) +
    solid(jaw, darker(brass, 0.12), 16) +
    solid(grille, "#ffe7a6", 8) +
    inside(grille, teeth) +
    shadow(jaw, face, 2, 9, 0.5) +
    solid(face, brass, 26) +
    soft(ellipse(-58, -60, 26, 14), "#ffffff", 7, 0.6) +
    line("M0 -110V-10", dark, 4) +
    spots("-96 -30 5, 96 -30 5, -100 44 5, 100 44 5, -14 -40 4, 14 -40 4", "#fff0b8") +
    lamp +
    lens +
    pair((s) =>
      solid(inked(on(s, s === 1 ? "18 -50, 52 -66, 92 -54" : "14 -34, 52 -52, 92 -60"), 16, 0.6), dark, 6),
    ) +
    solid(curve("-16 30, 0 22, 16 30, 20 52, 0 60, -20 52"), "#c98428", 8) +
    group(moustache("#fff6e3", 0, 62, 4, 30), "translate(0 70) scale(1.2 1.5)") +
    shadow([face], hat.outline, 3, 14) +
    group(hat.drawn, "rotate(-4)")
  );
}

/**
 * Functions and not finished pictures, so a boss is drawn when it is asked for. The second
 * argument colours the disc and, made lighter or darker, its rays and its shade.
 */
export const bosses = {
  SaltySal: () => medal(saltySal(), "#2f9fa8"),
  MadameCoral: () => medal(madameCoral(), "#5b3fa8"),
  IronHook: () => medal(ironHook(), "#a8392f"),
  DoctorSquall: () => medal(doctorSquall(), "#33608f"),
  QueenKraken: () => medal(queenKraken(), "#1f5a78"),
  AdmiralBrass: () => medal(admiralBrass(), "#3f8a5a"),
};
