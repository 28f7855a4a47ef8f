// The tall grounds behind the bosses, 720 x 1280: cut paper in few even colours, so that the files stay light.
import { curve, ellipse, flat, group, inked, line, mix, on, type Point, pair } from "./pen";

/**
 * Several shapes start at -60 and end at 780 or beyond, so that their side edges lie outside the
 * picture.
 */
const [width, height] = [720, 1280];

/** Even steps from one colour to the next, from the top down. */
const sky = (from: string, to: string, steps = 9, bottom = height) =>
  Array.from({ length: steps }, (_, i) => {
    // Each band reaches down to the foot of the picture and the next is painted over it, so no gap
    // can open between two curved edges. With 8 steps to 860 the bands begin 107.5 apart, and the
    // last, from 752.5 down, has the pure end colour. There must be at least two steps, as the mix
    // divides by steps - 1.
    const y = (bottom / steps) * i;
    const bend = i ? `Q360 ${y - 46} 780 ${y}` : `L780 ${y}`;
    return flat(`M-60 ${y}${bend}V${height}H-60Z`, mix(from, to, i / (steps - 1)));
  }).join("");

/**
 * The radii have to run from large to small, because each disc is painted over the one before.
 * Four radii give 0.25, 0.5, 0.75 and 1 of the colour, so the innermost is pure and the outermost
 * almost melts into `ground`, which should be close to the sky behind it.
 */
const glow = (x: number, y: number, radii: readonly number[], color: string, ground: string) =>
  radii.map((r, i) => flat(ellipse(x, y, r), mix(ground, color, (i + 1) / radii.length))).join("");

/**
 * One row of water, filled down to the foot of the picture. Arcs that sag between sharp crests
 * form its edge: the control point lies 0.32 of the size below the crests, so the curve itself
 * sinks by half of that, 9.6 for a size of 60. `shift` moves the crests to the left and has to
 * stay below the size, or the first arc would run backwards from -60.
 */
const sea = (y: number, size: number, color: string, shift = 0) => {
  let d = `M-60 ${height}V${y}`;
  for (let x = -60 - shift; x < width + size; x += size)
    d += `Q${x + size * 0.5} ${y + size * 0.32} ${x + size} ${y}`;
  return flat(`${d}V${height}Z`, color);
};

/** Rows of waves from the horizon to the front. */
const waves = (from: number, far: string, near: string, rows = 6) =>
  Array.from({ length: rows }, (_, i) => {
    // The power of 1.35 crowds the rows near the horizon and spreads them towards the viewer. From
    // 800 the six rows lie at about 800, 850, 928, 1021, 1126 and 1240, while their arcs grow from
    // 60 to 210. The remainder of i * 71 keeps the crests of neighbouring rows from lining up. The
    // rows come back as a list so that a scene can paint things between them.
    const t = i / (rows - 1);
    return sea(from + (height - 40 - from) * t ** 1.35, 60 + 150 * t, mix(far, near, t), (i * 71) % 90);
  });

const cloud = (x: number, y: number, size: number, color: string) =>
  group(
    flat(curve("-130 30 0.3, -136 4, -96 -18, -62 -54, 4 -56, 44 -28, 92 -30, 130 0, 128 30 0.3"), color),
    `translate(${x} ${y}) scale(${size})`,
  );

const gull = (x: number, y: number, size: number, color: string) =>
  group(line("M-30 -8Q-14 -22 0 0Q14 -22 30 -8", color, 6), `translate(${x} ${y}) scale(${size})`);

/**
 * The origin lies within the hull, which reaches from 50 above to 44 below it, so `y` is roughly
 * the waterline. Masts come first and the hull last: sails cover the masts, and the hull covers
 * their feet. A scene that wants a silhouette passes its own `shade` in place of the mix.
 */
const ship = (
  x: number,
  y: number,
  size: number,
  hull: string,
  sail: string,
  shade = mix(sail, hull, 0.35),
) =>
  group(
    line("M-46 0V-190M40 0V-220", hull, 9) +
      flat("M-52 -180Q-120 -110 -112 -40H-40Q-64 -110 -52 -180Z", sail) +
      flat("M-38 -180Q12 -120 -2 -44H-44Q-20 -110 -38 -180Z", shade) +
      flat("M34 -206Q-16 -120 2 -40H40Q20 -120 34 -206Z", sail) +
      flat("M48 -210Q128 -120 112 -40H44Q70 -120 48 -210Z", shade) +
      flat("M40 -220L84 -236L40 -250Z", shade) +
      flat("M-150 -34Q-60 -8 60 -20L160 -50Q140 26 96 44H-104Q-140 20 -150 -34Z", hull) +
      flat("M-146 -20Q-60 6 60 -6L152 -34L148 -18L60 10Q-60 20 -142 -4Z", mix(hull, sail, 0.3)),
    `translate(${x} ${y}) scale(${size})`,
  );

/**
 * The openings are not cut out but painted in `hole`, so that colour has to suit whatever lies
 * behind the wheel. The order matters for the same reason: the disc of the opening covers the
 * middle of the wheel, then the spokes and the hub go on top.
 */
const gear = (x: number, y: number, r: number, teeth: number, color: string, hole: string) => {
  const points: Point[] = [];
  for (let i = 0; i < teeth; i++)
    for (const [part, reach] of [
      [0, 0.86],
      [0.2, 1],
      [0.5, 1],
      [0.7, 0.86],
    ] as const) {
      // `part` is a share of one tooth's turn. With 10 teeth a tooth takes 36 degrees: the edge
      // climbs until 7.2, stays at full reach until 18, is down at 25.2 and follows the valley to
      // the next tooth.
      const angle = ((i + part) / teeth) * Math.PI * 2;
      points.push([x + Math.cos(angle) * r * reach, y + Math.sin(angle) * r * reach, 0.2]);
    }
  const spokes = Array.from({ length: 5 }, (_, i) => {
    const angle = (i / 5) * Math.PI * 2 + 0.4;
    return line(
      `M${x} ${y}L${x + Math.cos(angle) * r * 0.62} ${y + Math.sin(angle) * r * 0.62}`,
      color,
      r * 0.14,
    );
  });
  return (
    flat(curve(points), color) +
    flat(ellipse(x, y, r * 0.64), hole) +
    spokes.join("") +
    flat(ellipse(x, y, r * 0.2), color) +
    flat(ellipse(x, y, r * 0.08), hole)
  );
};

/** A branching coral that grows from a foot; `seed` decides its shape. */
function coral(x: number, y: number, length: number, color: string, seed: number): string {
  const branch = (
    bx: number,
    by: number,
    angle: number,
    reach: number,
    girth: number,
    depth: number,
  ): string => {
    // A sine of seed, depth and angle stands in for chance, so the same seed gives the same coral
    // on each run. The swing stays within 0.3 radians to either side.
    const swing = Math.sin(seed * 7.3 + depth * 3.1 + angle * 5) * 0.3;
    // Angle 0 points straight up, hence sine for x and minus cosine for y. The control point below
    // ignores the swing, so a branch sets out in its planned direction and bends away towards its
    // end.
    const [ex, ey] = [bx + Math.sin(angle + swing) * reach, by - Math.cos(angle + swing) * reach];
    const stem = line(
      `M${bx.toFixed(0)} ${by.toFixed(0)}Q${(bx + Math.sin(angle) * reach * 0.6).toFixed(0)} ${(by - Math.cos(angle) * reach * 0.6).toFixed(0)} ${ex.toFixed(0)} ${ey.toFixed(0)}`,
      color,
      girth,
    );
    // Depth falls from 3 to 0 with three branches at each fork, which makes 1 + 3 + 9 + 27 = 40
    // lines per coral. For a length of 100 the trunk is 26 thick, and the tips are about 34 long
    // and 10 thick. One more level would add 81 lines.
    if (depth === 0) return stem;
    return (
      stem +
      [-0.52, 0.06, 0.56]
        .map((turn) => branch(ex, ey, angle + turn + swing * 0.4, reach * 0.7, girth * 0.72, depth - 1))
        .join("")
    );
  };
  return branch(x, y, 0, length, length * 0.26, 3);
}

/**
 * The list holds "x y radius" for each bubble, parted by exactly a comma and one space. The small
 * disc up and to the left of the centre is the glint.
 */
const bubbles = (list: string, color: string) =>
  list
    .split(", ")
    .map((bubble) => {
      const [x, y, r] = bubble.split(" ").map(Number) as [number, number, number];
      return (
        line(ellipse(x, y, r), color, r * 0.24) + flat(ellipse(x - r * 0.35, y - r * 0.35, r * 0.2), color)
      );
    })
    .join("");

/**
 * The nose points to the left. A scene that wants the fish to face right mirrors it in a group of
 * its own.
 */
const fish = (x: number, y: number, size: number, color: string) =>
  group(
    flat("M-40 0Q-8 -34 34 -4L60 -24Q54 0 60 24L34 4Q-8 34 -40 0Z", color),
    `translate(${x} ${y}) scale(${size})`,
  );

/**
 * The shafts widen and lean left on their way down: the first spans 30 to 135 at the top and -200
 * to 85 at the bottom. The third number is the strength, scaled so that even the brightest takes
 * only 0.27 of the light colour.
 */
const shafts = (color: string, deep: string) =>
  (
    [
      [60, 150, 0.5],
      [250, 120, 0.8],
      [430, 170, 0.6],
      [640, 90, 0.4],
    ] as const
  )
    .map(([x, w, t]) =>
      flat(
        `M${x - 30} -20H${x + w * 0.5}L${x + w * 1.3 - 170} 1340H${x - 260}Z`,
        mix(deep, color, t! * 0.34),
        { opacity: 0.5 },
      ),
    )
    .join("");

function harbour(): string {
  const lighthouse =
    flat("M452 812L476 470H556L580 812Z", "#fff0dc") +
    ["M470 560L473 510H559L562 560Z", "M462 670L466 616H566L570 670Z", "M454 782L458 728H574L578 782Z"]
      .map((d) => flat(d, "#d9483c"))
      .join("") +
    flat("M540 470H556L580 812H548Z", "#7a2f4a", { opacity: 0.25 }) +
    flat("M462 474H570L562 452H470Z", "#5a2b4c") +
    flat("M484 452V398H548V452Z", "#ffe9a0") +
    line("M516 400V450", "#5a2b4c", 6) +
    flat("M474 400Q516 340 558 400Z", "#d9483c");
  // The horizon row goes behind the ship and the land. Three more rows follow before the posts,
  // whose tops stand at 1010 to 1042, and the last two, at about 1126 and 1240, cover the lower
  // part of the posts so that they seem to stand in the water.
  const [horizon, ...front] = waves(800, "#e27f5c", "#3c3a66", 6);
  return (
    sky("#f9c46b", "#f07f5c", 8, 860) +
    glow(190, 560, [250, 196, 146, 100], "#fff3c4", "#f7a862") +
    cloud(590, 190, 1.1, "#fbd58c") +
    cloud(110, 290, 0.9, "#fbd58c") +
    cloud(380, 110, 0.6, "#fde0a2") +
    flat("M484 424L-60 300V400Z", "#fff3c4", { opacity: 0.4 }) +
    gull(270, 380, 1, "#a84a52") +
    gull(340, 336, 0.7, "#a84a52") +
    gull(90, 430, 0.8, "#a84a52") +
    horizon +
    ship(170, 800, 0.62, "#7a3352", "#fbe3bd") +
    flat(curve("330 860 0, 370 812, 430 796, 470 770, 580 768, 640 730, 800 700, 800 900 0"), "#6b3a5c") +
    flat(curve("560 868 0, 600 800, 680 770, 800 740, 800 900 0"), "#54305a") +
    lighthouse +
    front.slice(0, 3).join("") +
    [40, 150, 640]
      .map(
        (x, i) =>
          flat(
            `M${x - 22} ${1010 + i * 16}Q${x} ${996 + i * 16} ${x + 22} ${1010 + i * 16}V1300H${x - 22}Z`,
            "#3a2548",
          ) +
          flat(ellipse(x, 1010 + i * 16, 22, 9), "#7d5468") +
          line(`M${x - 22} ${1052 + i * 16}H${x + 22}`, "#c9986a", 9),
      )
      .join("") +
    front.slice(3).join("")
  );
}

/**
 * The mirrored fish are drawn at 0 0 and placed by the outer group. Given a place of their own,
 * scale(-1 1) would flip that as well and throw them out of the picture.
 */
function reef(): string {
  return (
    sky("#62d2cf", "#2c2a78", 12) +
    shafts("#e9fff4", "#4aa8c0") +
    (
      [
        [90, 1010, 100, "#4a5fae", 2],
        [620, 1000, 110, "#4a5fae", 5],
        [360, 1090, 80, "#4a5fae", 8],
      ] as const
    )
      .map(([x, y, l, c, s]) => coral(x, y, l, c, s))
      .join("") +
    fish(210, 420, 0.7, "#ffd35a") +
    fish(280, 462, 0.5, "#ffd35a") +
    fish(160, 482, 0.45, "#ffd35a") +
    group(fish(0, 0, 0.9, "#ff8f8a"), "translate(560 300) scale(-1 1)") +
    group(fish(0, 0, 0.5, "#ff8f8a"), "translate(490 352) scale(-1 1)") +
    bubbles(
      "80 210 22, 120 150 12, 610 520 20, 640 460 11, 596 440 8, 340 250 14, 96 640 15, 400 700 10",
      "#c8f6f0",
    ) +
    flat(
      curve("-60 1080 0, 60 1040, 200 1090, 360 1066, 520 1100, 680 1050, 800 1080, 800 1340 0, -60 1340 0"),
      "#3f3a94",
    ) +
    coral(30, 1130, 130, "#e8507a", 1) +
    coral(690, 1130, 140, "#f0704f", 3) +
    coral(210, 1180, 84, "#a653c4", 6) +
    coral(520, 1190, 92, "#f2a24a", 4) +
    flat(
      curve("-60 1170 0, 90 1150, 260 1200, 420 1170, 600 1196, 800 1150, 800 1340 0, -60 1340 0"),
      "#272463",
    ) +
    flat("M300 1216Q300 1140 366 1140Q432 1140 432 1216Z", "#ffc9cf") +
    [318, 342, 366, 390, 414]
      .map((x) => line(`M366 1216L${x} ${1150 + Math.abs(x - 366) * 0.5}`, "#e88a9c", 5))
      .join("") +
    flat("M292 1216H440Q430 1252 366 1252Q302 1252 292 1216Z", "#f5a5b2") +
    flat(ellipse(366, 1208, 17), "#fffdf6")
  );
}

function ironPort(): string {
  // Links alternate between an oval seen from the front and a bar seen edge on, one for each 44
  // units. A bottom of 560 gives 13 links, the last ending near 554.
  const chain = (x: number, bottom: number, color: string) =>
    Array.from({ length: Math.ceil(bottom / 44) }, (_, i) =>
      i % 2 ? line(`M${x} ${i * 44 - 12}v32`, color, 11) : line(ellipse(x, i * 44 + 4, 13, 22), color, 10),
    ).join("");
  // The feet stand at 860, a little below the horizon at 850, so the first row of waves has to be
  // painted after the cranes to hide them.
  const crane = (x: number, size: number, color: string) =>
    group(
      line(
        "M0 0V-420M60 0V-420M0 -60L60 -140L0 -220L60 -300L0 -380M-150 -420H260M30 -500L260 -420M30 -500L-150 -420M30 -500V-420",
        color,
        12,
      ) +
        flat("M-150 -426h60v56h-60Z", color) +
        line("M220 -420V-270", color, 6) +
        line("M220 -270q26 8 18 32t-34 4", color, 9),
      `translate(${x} 860) scale(${size})`,
    );
  // The ship lies between the horizon and the next row at about 894, which hides the lower part of
  // its hull. Moving the horizon moves that row too, but not the ship.
  const [horizon, ...front] = waves(850, "#8c2f3c", "#1f1630", 6);
  return (
    sky("#3a1f3f", "#e8603c", 10, 880) +
    glow(400, 700, [230, 178, 130], "#ffc46b", "#e2573c") +
    cloud(130, 330, 1.2, "#5a2742") +
    cloud(600, 250, 1, "#5a2742") +
    cloud(420, 460, 0.8, "#8a3342") +
    crane(560, 0.8, "#6e2a3f") +
    crane(60, 0.62, "#7d2f40") +
    horizon +
    ship(330, 880, 1.3, "#24172e", "#3c2440", "#2e1c36") +
    group(
      flat(ellipse(0, 0, 15, 14), "#e8d6cc") +
        flat("M-8 10h16v9h-16Z", "#e8d6cc") +
        flat(ellipse(-5, 0, 4), "#3c2440") +
        flat(ellipse(5, 0, 4), "#3c2440"),
      "translate(232 758)",
    ) +
    front.join("") +
    chain(54, 560, "#1f1630") +
    chain(668, 400, "#1f1630") +
    group(
      line("M0 -70V90M-34 -40H34M-74 30Q-66 92 0 94Q66 92 74 30", "#1f1630", 20) +
        line(ellipse(0, -88, 20), "#1f1630", 13),
      "translate(54 668) scale(.74)",
    ) +
    group(line("M0 -60V0Q0 60 -44 56Q-84 48 -74 10", "#1f1630", 22), "translate(668 480)")
  );
}

function stormTower(): string {
  const bolt = (x: number, y: number, size: number) =>
    group(flat("M10 0L-46 130H-8L-52 290L60 96H16L62 0Z", "#fff2a0"), `translate(${x} ${y}) scale(${size})`);
  // Remainders of fixed multiples scatter the drops without chance, so each run draws the same
  // rain. The first four start at 0 270, 311 383, 622 496 and 183 609.
  const rain = Array.from({ length: 46 }, (_, i) => {
    const [x, y] = [(i * 311) % 750, 270 + ((i * 113) % 610)];
    return line(`M${x} ${y}l-14 44`, "#6f8fb4", 4);
  }).join("");
  const [horizon, ...front] = waves(900, "#3a6288", "#10223c", 6);
  const tower =
    flat("M300 900L322 560H418L440 900Z", "#22304c") +
    flat("M390 560H418L440 900H398Z", "#172238") +
    flat("M296 566H444L420 524H320Z", "#2f4163") +
    flat("M322 524Q322 440 370 430Q418 440 418 524Z", "#5f7f6a") +
    flat("M338 524Q338 452 370 446V524Z", "#a8f07a") +
    line("M370 430V350", "#2f4163", 8) +
    flat(ellipse(370, 346, 13), "#ffe26a") +
    (
      [
        [356, 610],
        [356, 690],
        [350, 776],
      ] as const
    )
      .map(([x, y]) => flat(`M${x} ${y + 40}V${y}q14 -18 28 0V${y + 40}Z`, "#a8f07a"))
      .join("") +
    line("M322 640H252V700M420 720H486V660", "#2f4163", 11) +
    flat(ellipse(252, 716, 22), "#8fe0c0") +
    flat(ellipse(486, 644, 20), "#8fe0c0");
  // Clouds come after the bolts and the rain, so that the right-hand bolt breaks out of one. The
  // rock under the tower ends flat at 960, which the first front row, at about 939, covers.
  return (
    sky("#1a2746", "#5f88a8", 9, 920) +
    glow(370, 350, [190, 130, 78], "#c9e8c8", "#44688c") +
    bolt(150, 250, 1.05) +
    bolt(590, 220, 0.8) +
    rain +
    (
      [
        [80, 130, 1.8, "#2a3a5e"],
        [420, 90, 2, "#22304f"],
        [690, 150, 1.7, "#2a3a5e"],
        [230, 210, 1.3, "#34476e"],
        [580, 236, 1.1, "#34476e"],
        [40, 30, 2, "#18233f"],
        [360, 0, 2.2, "#18233f"],
        [680, 24, 2, "#18233f"],
      ] as const
    )
      .map(([x, y, s, c]) => cloud(x, y, s, c))
      .join("") +
    horizon +
    flat(curve("180 960 0, 220 890, 286 872, 330 850, 420 852, 470 884, 530 900, 560 960 0"), "#182338") +
    tower +
    front.join("")
  );
}

function abyss(): string {
  const tentacle = (s: 1 | -1, points: string, girth: number, color: string, cups: string) => {
    // Points are measured from the middle of the picture, which lies at 360, so that one list
    // serves both sides. Only x and y are kept here. The cups below keep their third number as a
    // radius, with 8 where it is absent.
    const course = on(s, points).map(([x, y]): Point => [x + 360, y]);
    const marks = on(s, cups).map(([x, y, r = 8]) =>
      flat(ellipse(x + 360, y, r), mix(color, "#ffb3cf", 0.5)),
    );
    return flat(inked(course, girth, 0.3), color) + marks.join("");
  };
  // The ship is drawn at 0 0 so that it turns about its own origin. With a place of its own it
  // would swing round the corner of the group and land elsewhere.
  const wreck = group(ship(0, 0, 1.15, "#14405a", "#1d5a72", "#184c66"), "translate(330 960) rotate(-17)");
  // The sand comes between the two pairs of arms: it buries the feet of the far pair and the near
  // pair rises in front of it. The near arms need no cover, as they start below the edge of the
  // picture.
  return (
    sky("#2f9aa8", "#174a6c", 12) +
    shafts("#d8fff0", "#2f8a9c") +
    bubbles("130 330 18, 166 280 10, 590 420 22, 556 360 11, 330 220 12, 410 560 16, 250 640 10", "#9fe3e0") +
    wreck +
    pair((s) =>
      tentacle(
        s,
        "230 1330, 300 1080, 180 880, 300 680, 250 520, 190 560",
        120,
        "#5a2a6c",
        "236 1010 13, 214 930 12, 232 850 11, 262 770 10, 276 690 9, 264 620 8",
      ),
    ) +
    flat(
      curve("-60 1120 0, 80 1090, 230 1140, 380 1110, 560 1146, 800 1096, 800 1340 0, -60 1340 0"),
      "#10294c",
    ) +
    pair((s) =>
      tentacle(
        s,
        "110 1340, 190 1180, 90 1060, 150 930, 96 880",
        92,
        "#8c2a66",
        "122 1130 10, 104 1070 9, 116 1010 8, 130 960 7",
      ),
    ) +
    pair(
      (s) =>
        flat(ellipse(360 + s * 64, 1196, 40, 24), "#ffc821") +
        flat(ellipse(360 + s * 64, 1198, 9, 22), "#2a0d33") +
        flat(
          curve([
            [360 + s * 16, 1186, 0.3],
            [360 + s * 64, 1160],
            [360 + s * 116, 1158, 0.3],
            [360 + s * 110, 1140],
            [360 + s * 20, 1150],
          ]),
          "#0a1530",
        ),
    ) +
    flat(
      curve("-60 1236 0, 120 1216, 300 1250, 480 1226, 640 1246, 800 1210, 800 1340 0, -60 1340 0"),
      "#0a1530",
    )
  );
}

function clockworkBay(): string {
  // The wheel's openings are painted in the colour of the hull, so a change of one needs a change
  // of the other.
  const steamer = (x: number, y: number, size: number) =>
    group(
      flat("M-170 -30H170L140 50H-130Z", "#5c3420") +
        flat("M-166 -16H164L158 0H-160Z", "#f2b84a") +
        flat("M-100 -30V-84H90V-30Z", "#b8692c") +
        [-80, -44, -8, 28, 62].map((wx) => flat(ellipse(wx, -56, 10), "#ffe7a6")).join("") +
        flat("M-60 -84V-176H-22V-84ZM20 -84V-196H60V-84Z", "#7a4426") +
        flat("M-64 -176H-18V-156H-64ZM16 -196H64V-176H16Z", "#f2b84a") +
        gear(0, 16, 44, 10, "#f2b84a", "#5c3420"),
      `translate(${x} ${y}) scale(${size})`,
    );
  // Four puffs that grow as they drift up and to the right from x y, the mouth of a chimney.
  const smoke = (x: number, y: number, color: string) =>
    (
      [
        [0, 0, 26],
        [26, -44, 36],
        [66, -96, 46],
        [122, -146, 56],
      ] as const
    )
      .map(([dx, dy, r]) => flat(ellipse(x + dx, y + dy, r), color))
      .join("");
  const airship = group(
    flat(ellipse(0, 0, 132, 56), "#d98a3a") +
      flat("M-128 -14Q0 -46 128 -14L131 4Q0 -20 -131 4Z", "#f2b84a") +
      flat("M110 -20L168 -54V54L110 20Z", "#8a4a26") +
      flat("M-50 66H50L36 98H-36Z", "#5c3420") +
      line("M-60 48L-44 68M60 48L44 68", "#5c3420", 5),
    "translate(200 330)",
  );
  const [horizon, ...front] = waves(840, "#4f9a86", "#153a4c", 6);
  // The ship's smoke is placed by hand: at 380 880 and a scale of 0.96 the chimneys end near 341
  // 711 and 418 692, so moving the ship means moving both plumes. They are painted first, so that
  // the chimneys cover their lower ends. The big wheels at the bottom lie before all the water,
  // and their openings repeat the colour of the nearest waves.
  return (
    sky("#86cdb4", "#f7dc9a", 9, 870) +
    gear(500, 470, 236, 18, "#f9cf72", "#f5e2a8") +
    gear(226, 640, 122, 12, "#eebb62", "#f3dfa2") +
    gear(660, 740, 100, 11, "#eebb62", "#f5dc9a") +
    cloud(90, 160, 1, "#c9ead2") +
    cloud(590, 120, 1.2, "#c9ead2") +
    airship +
    flat("M-20 860V690H40V630H96V720H150V860ZM720 860V650H650V600H600V730H560V860Z", "#a8763e") +
    flat("M52 630V560H84V630ZM612 600V520H640V600Z", "#8a5a32") +
    smoke(66, 540, "#e4ead0") +
    horizon +
    smoke(356, 720, "#f4f1dc") +
    smoke(436, 700, "#f4f1dc") +
    steamer(380, 880, 0.96) +
    front.join("") +
    gear(70, 1240, 120, 12, "#c9822e", "#153a4c") +
    gear(640, 1262, 150, 14, "#e2a23a", "#153a4c")
  );
}

/**
 * The values are functions, so a scene is put together only when it is asked for.
 */
export const scenes: Record<string, () => string> = {
  SaltySal: harbour,
  MadameCoral: reef,
  IronHook: ironPort,
  DoctorSquall: stormTower,
  QueenKraken: abyss,
  AdmiralBrass: clockworkBay,
};
