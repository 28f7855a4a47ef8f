"""The seasons and feasts of the offers: each stands on the ground and is some two and a half units high."""

from emblems.props import *


def summer():
    lathe([(1.5, 0), *bezier((1.45, 0.05), (1.1, 0.3), (0.5, 0.36), (0, 0.36)), (0, 0.36)], material=matte("#ffe0a0"))
    palm((-0.75, 0.3, 0.25), 2.1, -0.25)
    parasol((0.5, 0.2, 0.25), 0.85)
    beach_ball = ball(0.36, (0.0, -0.85, 0.52), (25, 20, 0), gloss("#ffffff", 0.2))
    beach_ball.data.materials.append(gloss("#f5b400", 0.2))
    beach_ball.data.materials.append(gloss("#2f8fe0", 0.2))
    for face in beach_ball.data.polygons:
        sector = int(math.degrees(math.atan2(face.center.y, face.center.x)) % 360 / 60)
        face.material_index = (0, 1, 0, 2, 0, 1)[sector]


def vacations():
    skin, edge = gloss("#1fa8a0", 0.35), metal(BRASS)
    box(2.2, 0.8, 1.5, (0, 0, 0.78), material=skin, bevel=0.16)
    for x in (-0.62, 0.62):
        box(0.2, 0.9, 1.54, (x, 0, 0.78), material=gloss("#a5602c"), bevel=0.05)
        box(0.28, 0.1, 0.2, (x, -0.45, 1.1), material=edge, bevel=0.04)
    tube([(-0.34, 0, 1.5), (-0.28, 0, 1.8), (0.28, 0, 1.8), (0.34, 0, 1.5)], 0.07, material=gloss("#a5602c"))
    star(CORAL, (-0.02, -0.46, 0.98), size=0.26)
    plate(arc(0.2, 0, 360, 24)[:-1], 0.04, (0.1, -0.42, 0.42), material=gloss("#ffd04a"), bevel=0.02)
    hat = lathe(
        [(1.02, 0.02), (1.05, 0.07), (0.52, 0.12), *bezier((0.5, 0.14), (0.5, 0.5), (0.3, 0.56), (0, 0.56)), (0, 0.56)],
        material=gloss("#f6cf7c", 0.6),
    )
    band = lathe([(0.5, 0.12), (0.54, 0.13), (0.53, 0.27), (0.49, 0.28)], material=gloss(CORAL))
    group([hat, band], (0.45, -0.05, 1.66), (-8, 12, 0), 0.85)


def autumn():
    tube([(0, 0, 0), (0.04, 0, 0.6), (-0.02, 0, 1.2)], 0.19, material=gloss("#8a5530", 0.5))
    crowns = (
        (-0.62, 0, 1.45, 0.62, "#f08a1f"),
        (0.6, 0.1, 1.5, 0.64, "#e2572b"),
        (0, 0.1, 2.05, 0.68, "#f7b52c"),
        (0.05, -0.35, 1.4, 0.56, "#f39a24"),
    )
    for x, y, z, radius, colour in crowns:
        ball(radius, (x, y, z), material=gloss(colour, 0.5), scale=(1, 0.9, 0.88))
    for at, turn, colour in (
        ((-0.75, -0.6, 0.3), (68, 20, -14), "#e2572b"),
        ((0.85, -0.55, 0.32), (70, -24, 20), "#f7b52c"),
    ):
        maple(at, turn, colour, 0.42)
    acorn = [
        ball(0.24, (0, 0, 0), material=gloss("#c98a3c"), scale=(1, 1, 1.25)),
        ball(0.27, (0, 0, 0.17), material=gloss("#7b4a22", 0.6), scale=(1, 1, 0.6)),
        cylinder(0.04, 0.16, (0, 0, 0.38), material=gloss("#7b4a22"), bevel=0),
    ]
    group(acorn, (0.05, -0.85, 0.3), (16, 14, 0), 1.05)


def thanksgiving():
    """A roast on a silver dish."""
    lathe(
        [(0, 0.04), (0.9, 0.04), (1.3, 0.14), (1.36, 0.12), (1.3, 0.08), (0.9, 0), (0, 0)], material=metal("#cfdbe8")
    ).scale = (1, 0.78, 1)
    roast, bone = gloss("#c56a24", 0.22), gloss("#fff3dc")
    ball(0.8, (0, 0.1, 0.78), material=roast, scale=(1.05, 0.9, 0.86))
    for side in (1, -1):
        ball(0.36, (side * 0.62, -0.42, 0.72), (0, side * 38, 0), roast, (0.85, 0.9, 1.3))
        cylinder(0.08, 0.5, (side * 0.98, -0.5, 1.16), (0, side * 38, 0), bone, 0.03)
        for dx in (-0.05, 0.08):
            ball(0.1, (side * (1.13 + dx), -0.5, 1.36 - dx), material=bone)
    for i in range(14):
        angle = math.radians(180 + 180 * i / 13)
        x, y = 1.02 * math.cos(angle), 0.76 * math.sin(angle)
        if i % 3 == 1:
            ball(0.15, (x, y, 0.2), material=gloss("#e23b34", 0.15))
        else:
            blade(0.44, 0.14, 0.5, (x * 0.8, y * 0.8, 0.12), math.degrees(angle), gloss(LEAF), 0.6)


def halloween():
    skin, dark = gloss("#f58a1c", 0.35), glow("#ffdf5a", 1.3)
    for i in range(10):
        angle = math.radians(36 * i)
        ball(0.62, (0.52 * math.cos(angle), 0.52 * math.sin(angle), 0.82), material=skin, scale=(0.85, 0.85, 1.25))
    face = [
        [(-0.55, 0.28), (-0.16, 0.2), (-0.34, 0.56)],
        [(0.55, 0.28), (0.16, 0.2), (0.34, 0.56)],
        [(-0.09, 0.06), (0.09, 0.06), (0, 0.2)],
        [
            (-0.62, 0.02),
            (-0.42, -0.1),
            (-0.3, -0.04),
            (-0.2, -0.16),
            (0, -0.12),
            (0.2, -0.16),
            (0.3, -0.04),
            (0.42, -0.1),
            (0.62, 0.02),
            (0.42, -0.36),
            (0.16, -0.44),
            (0.1, -0.34),
            (-0.1, -0.34),
            (-0.16, -0.44),
            (-0.42, -0.36),
        ],
    ]
    for outline in face:
        plate(outline, 0.3, (0, -1.0, 0.84), material=dark, bevel=0.02)
        plate([(x * 1.06, y * 1.06) for x, y in outline], 0.22, (0, -0.93, 0.84), material=gloss("#7a3206"), bevel=0.05)
    hat = [(0.98, 0), (1.0, 0.05), (0.58, 0.12), (0.52, 0.2), (0.3, 0.72), (0.02, 1.3), (0, 1.3)]
    parts = [
        lathe(hat, material=gloss("#6a35b8")),
        lathe([(0.57, 0.14), (0.6, 0.16), (0.53, 0.34), (0.49, 0.34)], material=gloss("#ffb400")),
    ]
    group(parts, (0.08, 0, 1.5), (0, 9, 0))


def blackfriday():
    black, gold = gloss("#23232e", 0.2), metal("#ffc21a")
    box(1.5, 1.0, 1.7, (-0.3, 0.15, 0.85), (0, 0, 8), black, 0.05, taper=1.04)
    group([letters("%", 1.25, 0.08, material=gold, bevel=0.03, font=FONT)], (-0.24, -0.42, 0.85), (0, 0, 8))
    tube([(-0.66, -0.28, 1.7), (-0.6, -0.26, 2.15), (0.0, -0.18, 2.15), (0.06, -0.16, 1.7)], 0.05, material=gold)
    box(0.95, 0.95, 0.8, (0.85, -0.5, 0.4), (0, 0, -14), gloss("#e02f3c", 0.25), 0.05)
    box(0.2, 0.98, 0.83, (0.85, -0.5, 0.41), (0, 0, -14), gold, 0.03)
    bow((0.85, -0.5, 0.82), gold, 0.42, -14)


def christmas():
    cylinder(0.2, 0.5, (0, 0.2, 0.2), material=gloss("#8a5530"), bevel=0)
    for z, radius, high in ((0.35, 1.12, 0.95), (0.98, 0.88, 0.85), (1.55, 0.62, 0.78)):
        lathe(
            [(radius * 0.9, 0), (radius, 0.06), (radius * 0.72, high * 0.42), (0.05, high), (0, high)],
            (0, 0.2, z),
            material=gloss("#1f8a4c", 0.5),
        )
    colours = ["#ef4444", "#ffc21a", "#3fa5f0", "#ff7fc0"]
    for i, (angle, z, away) in enumerate(
        [
            (-150, 0.48, 1.05),
            (-112, 0.42, 1.08),
            (-72, 0.44, 1.08),
            (-32, 0.48, 1.05),
            (-130, 1.1, 0.82),
            (-88, 1.05, 0.84),
            (-48, 1.12, 0.82),
            (-110, 1.66, 0.56),
            (-62, 1.66, 0.56),
        ]
    ):
        x, y = away * math.cos(math.radians(angle)), away * math.sin(math.radians(angle))
        ball(0.12, (x, 0.2 + y, z), material=gloss(colours[i % 4], 0.1))
    star(at=(0, 0.2, 2.5), size=0.34)
    present((-0.95, -0.75, 0), 0.62, "#ef4444", "#ffd04a", 14)
    present((0.9, -0.8, 0), 0.52, "#3f9be8", "#fffaf0", -18)


def christmassnow():
    snow = gloss("#f4f9ff", 0.6)
    for z, radius in ((0.62, 0.76), (1.6, 0.52)):
        ball(radius, (0, 0, z), material=snow)
    lathe([(1.4, 0), *bezier((1.35, 0.03), (1, 0.16), (0.5, 0.2), (0, 0.2)), (0, 0.2)], material=snow)
    coal = gloss("#2a2f3a", 0.2)
    for x in (-0.17, 0.17):
        ball(0.07, (x, -0.47, 1.74), material=coal)
    for z in (0.52, 0.8):
        ball(0.07, (0, -0.74, z), material=coal)
    lathe([(0.09, 0), (0.02, 0.42), (0, 0.42)], (0, -0.5, 1.62), (90, 0, 0), gloss("#f58a1c"))
    ring(0.46, 0.13, (0, 0, 1.24), material=gloss(CORAL, 0.5))
    box(0.24, 0.12, 0.62, (0.3, -0.52, 0.98), (-14, 6, 0), gloss(CORAL, 0.5), 0.05)
    felt = gloss("#2f3a55", 0.4)
    hat = [
        cylinder(0.58, 0.08, (0, 0, 0), material=felt, bevel=0.03),
        cylinder(0.38, 0.55, (0, 0, 0.3), material=felt, bevel=0.05),
        cylinder(0.395, 0.14, (0, 0, 0.12), material=gloss(CORAL), bevel=0.02),
    ]
    group(hat, (0.04, 0, 2.04), (0, 7, 0))
    for side in (1, -1):
        tube(
            [(side * 0.66, 0, 0.95), (side * 1.05, -0.05, 1.25), (side * 1.28, -0.05, 1.52)],
            0.05,
            material=gloss("#7b4a22"),
        )


def easter():
    straw = gloss("#d9a35a", 0.6)
    lathe([(0, 0), (0.85, 0), (1.15, 0.75), (1.08, 0.78), (0.8, 0.1), (0, 0.1)], material=straw)
    for z, radius in ((0.1, 0.9), (0.32, 0.99), (0.54, 1.08), (0.76, 1.14)):
        ring(radius, 0.075, (0, 0, z), material=gloss("#e8b870" if z != 0.32 else "#c98d45", 0.6))
    tube([(x, 0, z) for x, z in arc(1.1, 0, 180, 10, (0, 0.75))], 0.085, material=straw)
    for at, colour, stripe, turn in (
        ((-0.62, -0.45, 0.92), "#ff8fc0", "#ffffff", (0, -18, 0)),
        ((0.66, -0.42, 0.94), "#5ec4f5", "#ffe14a", (0, 16, 0)),
        ((0.72, 0.4, 1.0), "#b28cff", "#ffffff", (0, 14, 0)),
        ((-0.7, 0.4, 1.0), "#7ddc7a", "#ffffff", (0, -12, 0)),
    ):
        egg(at, colour, stripe, turn)
    chick = gloss("#ffd534", 0.45)
    ball(0.48, (0, 0, 1.02), material=chick)
    ball(0.36, (0, -0.08, 1.58), material=chick)
    for x in (-0.14, 0.14):
        ball(0.055, (x, -0.4, 1.66), material=gloss("#26201a", 0.1))
    lathe([(0.1, 0), (0, 0.2)], (0, -0.4, 1.54), (90, 0, 0), gloss("#f58a1c"))
    for side in (1, -1):
        ball(0.2, (side * 0.46, -0.05, 1.05), (0, side * 20, 0), chick, (0.5, 0.9, 1.2))


def independence():
    felt = lathe(
        [(0, 0), (0.78, 0), (0.88, 1.35), (0.84, 1.42), (0, 1.42)], (0, 0, 0), material=gloss("#ffffff", 0.3), sides=96
    )
    striped(felt, gloss("#e0333f", 0.3), 16)
    band = lathe([(0.78, 0.02), (0.82, 0.03), (0.85, 0.46), (0.8, 0.47)], material=gloss("#2457b8", 0.3))
    brim = lathe([(0.7, -0.06), (1.2, 0.0), (1.28, 0.06), (1.2, 0.1), (0.7, 0.06)], material=gloss("#2457b8", 0.3))
    stars = [
        star("#ffffff", (0.83 * math.sin(a), -0.83 * math.cos(a), 0.25), (0, 0, math.degrees(a)), 0.15)
        for a in (-1.0, -0.5, 0, 0.5, 1.0)
    ]
    group([felt, band, brim, *stars], (0, -0.1, 0.12), (-4, 0, 0))
    rocket((-0.95, 0.5, 0.95), (0, -22, 0), "#2457b8", 1.1)
    rocket((0.95, 0.5, 0.95), (0, 22, 0), "#e0333f", 1.1)


def laborday():
    yellow = gloss("#ffc21a", 0.2)
    dome_ = lathe([(1.0, 0), *bezier((1.0, 0.05), (1.0, 0.75), (0.6, 1.02), (0, 1.05), 20), (0, 1.05)], material=yellow)
    brim = lathe([(0.9, -0.04), (1.22, -0.02), (1.28, 0.03), (1.22, 0.08), (0.9, 0.1)], material=yellow)
    ridges = [
        tube(
            [(x, 1.04 * math.cos(a), 0.02 + 1.08 * math.sin(a)) for a in (math.pi * i / 12 for i in range(1, 12))],
            0.09,
            material=yellow,
        )
        for x in (-0.3, 0, 0.3)
    ]
    group([dome_, brim, *ridges], (0, 0, 1.0), (-6, 0, 0))
    steel, grip = metal(STEEL), gloss("#e0433f")
    hammer = [
        cylinder(0.1, 2.0, (0, 0, 0), material=gloss("#c88a4a")),
        box(0.95, 0.32, 0.36, (0, 0, 1.0), material=steel, bevel=0.07),
    ]
    group(hammer, (-0.35, -1.15, 0.62), (0, 64, 0), 0.78)
    jaw = [
        (-0.3, 0.62),
        (-0.12, 0.62),
        (-0.12, 0.36),
        (0.12, 0.36),
        (0.12, 0.62),
        (0.3, 0.62),
        (0.34, 0.25),
        (0.13, 0),
        (0.13, -0.2),
        (-0.13, -0.2),
        (-0.13, 0),
        (-0.34, 0.25),
    ]
    wrench = [plate(jaw, 0.18, (0, 0, 0.9), material=steel), box(0.24, 0.18, 1.6, (0, 0, 0), material=grip, bevel=0.08)]
    group(wrench, (0.35, -1.35, 0.6), (0, -64, 0), 0.78)


def mothersday():
    wrap = lathe([(0.16, 0), (0.82, 1.35), (0.78, 1.37), (0.1, 0.1)], material=gloss("#ffb3d4", 0.4))
    striped(wrap, gloss("#ff94c2", 0.4), 20)
    ring(0.36, 0.08, (0, 0, 0.45), material=gloss("#ffffff"))
    bow((0, -0.36, 0.36), gloss("#ffffff"), 0.5)
    blooms = (
        (-0.72, -0.15, 1.5, "#ff5a8c"),
        (0.72, -0.15, 1.5, "#ffb02e"),
        (0, -0.42, 1.46, "#ffffff"),
        (-0.4, 0, 1.98, "#b07af5"),
        (0.42, 0, 1.98, "#ff5a8c"),
        (0, 0.05, 2.42, "#ffb02e"),
    )
    for x, y, z, colour in blooms:
        flower((x, y, z), colour, 0.92, "#ff8a2e" if colour == "#ffffff" else "#fff0a0", (-12, x * 16, 0))
    for i in range(7):
        blade(0.62, 0.17, 0.2, (0, 0.1, 1.3), 15 + 25 * i + 180 * (i % 2), gloss(LEAF), 0.75)


def newyear():
    disc(1.05, (0, 0, 1.15), gloss("#fffdf5"), metal("#ffc21a"))
    ink = gloss(DEEP)
    for i in range(12):
        angle = math.radians(30 * i)
        box(
            0.08,
            0.06,
            0.2 if i % 3 == 0 else 0.1,
            (0.7 * math.sin(angle), -0.13, 1.15 + 0.7 * math.cos(angle)),
            (0, 30 * i, 0),
            ink,
            0.01,
        )
    for lean, length in ((-4, 0.58), (-28, 0.42)):
        angle = math.radians(lean)
        box(
            0.09,
            0.06,
            length,
            (length / 2 * math.sin(angle), -0.18, 1.15 + length / 2 * math.cos(angle)),
            (0, lean, 0),
            gloss(CORAL),
            0.02,
        )
    ball(0.09, (0, -0.2, 1.15), material=metal(BRASS))
    hat = striped(lathe([(0.5, 0), (0.03, 1.05), (0, 1.05)], material=gloss("#8b5cf6"), sides=96), gloss("#ffd34a"), 10)
    group([hat, ball(0.15, (0, 0, 1.08), material=gloss("#ff5aa5"))], (0.32, 0, 2.08), (0, 16, 0), 0.85)
    for side, colour in ((1, "#ff5aa5"), (-1, "#3fb5f5")):
        curl = [
            (side * (1.1 + 0.16 * math.sin(i * 1.3)), -0.3 - 0.16 * math.cos(i * 1.3), 0.1 + 0.17 * i)
            for i in range(10)
        ]
        tube(curl, 0.05, material=gloss(colour))


def stpatricks():
    for radius, colour in (
        (1.42, "#f04a3e"),
        (1.27, "#ff9a2e"),
        (1.12, "#ffdf3e"),
        (0.97, "#45c46a"),
        (0.82, "#3f9bf0"),
    ):
        tube([(x, 0.55, z) for x, z in arc(radius, 0, 180, 24, (0, 0.95))], 0.08, material=gloss(colour, 0.3))
    iron = gloss("#2f3644", 0.25)
    pot = [(0, 0.05), *bezier((0.45, 0.05), (1.15, 0.2), (1.05, 0.9), (0.78, 1.02), 16), (0.78, 1.02), (0.7, 1.02)]
    lathe(pot, material=iron)
    ring(0.82, 0.1, (0, 0, 1.05), material=iron)
    heap(loose_coin(0.27), 24, 0.7, (0, 0, 1.02), 0.6)
    shamrock((0, -0.98, 0.62), 0.62)


def valentines():
    heart((0, 0, 1.35), 1.2, "#f0304f")
    gold = metal("#ffc21a")
    arrow = [
        cylinder(0.055, 3.2, material=gold, bevel=0),
        lathe([(0.2, 0), (0, 0.4)], (0, 0, 1.5), material=gold),
        *[
            blade(0.42, 0.09, 0, (0, 0, -1.15 - 0.14 * i), turn, gloss("#ffffff"), -0.8)
            for i in range(3)
            for turn in (0, 180)
        ],
    ]
    group(arrow, (0, 0.12, 1.35), (0, 62, -14))
    heart((-0.95, -0.5, 0.36), 0.36, "#ff86a8", (0, -14, 0))
    heart((0.95, -0.5, 0.3), 0.3, "#ff86a8", (0, 14, 0))
