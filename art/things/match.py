"""What lies on the boards and around them: marks, flags, power-ups, cannons."""

from kit import *

CHECK = [(-0.62, 0.02), (-0.4, 0.24), (-0.16, 0.0), (0.42, 0.56), (0.64, 0.34), (-0.16, -0.44)]


def cross(colour):
    """A fat X with a white rim."""
    for thing in ((0.3, 0.1, "#ffffff", 0.16), (0.19, -0.08, colour, 0.3)):
        half, y, paint, depth = thing
        arm = 0.86 + (half - 0.19) * 0.9
        bars = [
            (half, half),
            (half, arm),
            (-half, arm),
            (-half, half),
            (-arm, half),
            (-arm, -half),
            (-half, -half),
            (-half, -arm),
            (half, -arm),
            (half, -half),
            (arm, -half),
            (arm, half),
        ]
        turned = [((x - z) * 0.7071, (x + z) * 0.7071) for x, z in bars]
        plate(turned, depth, (0, y, 0), material=gloss(paint), bevel=0.07)


@picture("korvane/CrossBlue.png", 128, view="front", shadow=0.6)
def cross_blue():
    cross("#1e9bff")


@picture("korvane/CrossRed.png", 128, view="front", shadow=0.6)
def cross_red():
    cross("#f02e2e")


@picture("korvane/Target.png", 128, view="front", shadow=0.5)
def target():
    white, red = gloss("#ffffff"), gloss(CORAL)
    ring(0.72, 0.1, turn=(90, 0, 0), material=white)
    for angle in range(0, 360, 90):
        x, z = math.sin(math.radians(angle)), math.cos(math.radians(angle))
        box(0.17, 0.2, 0.44, (x * 0.74, -0.06, z * 0.74), (0, angle, 0), red, 0.07)
    ball(0.15, (0, 0, 0), material=red)


@picture("korvane/FlagDetected.png", 128, view=(0, 8), shadow=0.5)
def flag():
    cylinder(0.07, 2.1, (-0.55, 0, 0), material=gloss("#ffffff"), bevel=0.03)
    ball(0.13, (-0.55, 0, 1.08), material=metal(BRASS))
    wave = [
        (0, 0.98),
        (0.4, 1.06),
        (0.85, 0.9),
        (1.32, 0.98),
        (1.08, 0.56),
        (1.32, 0.12),
        (0.85, 0.06),
        (0.4, 0.22),
        (0, 0.14),
    ]
    plate([(x - 0.47, y) for x, y in wave], 0.16, material=gloss("#ffb400"), bevel=0.05)
    lathe(
        [(0, -0.06), (0.42, -0.06), (0.46, 0.04), (0.3, 0.14), (0, 0.2)],
        (-0.55, 0, -1.05),
        material=gloss(CORAL),
    )


def wrench(steel, grip):
    """An open spanner, upright, its mouth at the top."""
    mouth, head = 0.27, 0.66
    jaw = math.degrees(math.asin(mouth / head))
    outline = arc(head, 90 - jaw, -62, centre=(0, 1)) + arc(head, 242, 90 + jaw, centre=(0, 1))
    outline += [(-mouth, 1.02), (0, 0.84), (mouth, 1.02)]
    plate(outline, 0.3, material=steel, bevel=0.07)
    box(0.48, 0.26, 1.0, (0, 0, 0.1), material=steel, bevel=0.1)
    box(0.66, 0.44, 1.0, (0, 0, -0.6), material=grip, bevel=0.2)


@picture("korvane/RepairIcon.png", 128, view="front", shadow=0.5)
def repair():
    wrench(gloss("#e9f1f7"), gloss(CORAL))
    group([t for t in bpy.context.scene.objects], turn=(0, 38, 0))


@picture("korvane/ScanIcon.png", 128, view="front", shadow=0.5)
def scan():
    disc(1, face=gradient("#0c5a4a", "#12806a", Roughness=0.4), rim=metal(BRASS))
    light = glow("#54f0a2", 0.7)
    for radius in (0.27, 0.56):
        ring(radius, 0.024, (0, -0.12, 0), (90, 0, 0), light)
    plate([(0, 0), *arc(0.76, 42, 88)], 0.03, (0, -0.13, 0), material=glow("#2fd488", 0.55), bevel=0.01)
    box(0.05, 0.05, 0.76, (0, -0.15, 0.38), material=glow("#b6ffd9", 0.9), bevel=0.02)
    for x, z, size in ((-0.36, 0.3, 0.1), (0.3, -0.38, 0.12)):
        ball(size, (x, -0.14, z), material=glow("#ffe14d", 0.9))


@picture("korvane/BombIcon.png", 128, view=(0, 12), shadow=0.5)
def bomb():
    ball(0.86, material=gloss("#2b3f57", 0.22))
    neck = (0.42, -0.1, 0.76)
    cylinder(0.27, 0.26, neck, (10, 30, 0), gloss("#4c6685"), 0.05)
    tube(
        [(0.44, -0.1, 0.8), (0.6, -0.1, 1.05), (0.86, -0.1, 1.1), (1.0, -0.1, 0.92)],
        0.075,
        material=matte("#e9cf9c"),
    )
    spark = (1.02, -0.2, 0.84)
    plate(polygon(8, 0.36, inner=0.17), 0.08, spark, material=glow("#ff7a1a", 0.9), bevel=0.03)
    plate(
        polygon(8, 0.2, 112, inner=0.1),
        0.08,
        (spark[0], -0.3, spark[2]),
        material=glow("#ffe14d", 1),
        bevel=0.02,
    )


def cannon(colour, dark):
    """A stout barrel that leans towards the viewer, on a carriage with two wheels."""
    paint, brass = gloss(colour), metal(BRASS)
    barrel = [
        (0, -0.62),
        (0.16, -0.6),
        (0.2, -0.5),
        (0.14, -0.42),
        (0.3, -0.36),
        (0.54, -0.2),
        (0.62, 0.04),
        (0.6, 0.4),
        (0.5, 1.5),
        (0.49, 1.9),
        (0.6, 2.06),
        (0.62, 2.2),
        (0.56, 2.3),
        (0.42, 2.3),
        (0.36, 2.22),
        (0.34, 1.2),
        (0, 1.2),
    ]
    parts = [lathe(barrel, material=paint)]
    for height, radius in ((0.3, 0.62), (1.08, 0.555), (2.14, 0.62)):
        parts.append(ring(radius - 0.01, 0.075, (0, 0, height), material=brass))
    parts.append(cylinder(0.35, 0.02, (0, 0, 2.0), material=matte("#101820"), bevel=0))
    parts.append(cylinder(0.15, 1.7, (0, 0, 0.5), (0, 90, 0), brass))
    group(parts, (0, 0, 0.1), (24, 0, 0))
    wood = gloss("#a8642f", 0.45)
    for side in (-1, 1):
        box(0.22, 0.9, 1.1, (side * 0.78, 0.1, -0.1), material=wood, bevel=0.09)
        wheel = (side * 1.02, -0.12, -0.42)
        cylinder(0.52, 0.2, wheel, (0, 90, 0), gloss(dark), 0.06)
        ball(0.17, (side * 1.14, -0.12, -0.42), material=brass)
    box(1.7, 0.7, 0.5, (0, 0.1, -0.66), material=wood, bevel=0.1)


@picture("korvane/BlueCannon.png", 400, 440, view=(0, 20), margin=0.01)
def blue_cannon():
    cannon("#2f86d6", "#1f4f80")


@picture("korvane/RedCannon.png", 400, 440, view=(0, 20), margin=0.01)
def red_cannon():
    cannon("#e8403a", "#8c2320")


def bullet(colour):
    lathe(
        [
            (0, -0.9),
            (0.4, -0.9),
            (0.46, -0.82),
            (0.46, 0.1),
            (0.42, 0.42),
            (0.28, 0.78),
            (0.1, 0.96),
            (0, 0.98),
        ],
        material=gloss(colour),
    )
    ring(0.45, 0.07, (0, 0, -0.5), material=metal(BRASS))
    ring(0.45, 0.05, (0, 0, -0.02), material=gloss("#ffffff"))


@picture("korvane/BlueBullet.png", 96, view="front")
def blue_bullet():
    bullet("#2f9bff")


@picture("korvane/RedBullet.png", 96, view="front")
def red_bullet():
    bullet("#f2403a")


@picture("korvane/ArrowPU.png", 96, 76, view="front", shadow=0.5)
def scan_arrow():
    tab = [(-0.9, 0.62), (0.3, 0.62), (0.9, 0), (0.3, -0.62), (-0.9, -0.62)]
    plate(tab, 0.3, material=gloss("#17a865"), bevel=0.12)
    plate(
        [
            (-0.56, 0.14),
            (-0.02, 0.14),
            (-0.02, 0.38),
            (0.48, 0),
            (-0.02, -0.38),
            (-0.02, -0.14),
            (-0.56, -0.14),
        ],
        0.14,
        (0, -0.2, 0),
        material=gloss("#ffffff"),
        bevel=0.05,
    )


@picture("korvane/RotateButton.png", 72, view="front", shadow=0.5)
def rotate():
    disc(1, face=gloss(SEA), rim=gloss("#ffffff"))
    white = gloss("#ffffff")
    curve = [(x, -0.2, z) for x, z in arc(0.44, 20, 300)]
    tube(curve, 0.11, material=white)
    plate([(0.1, 0.14), (0.78, 0.14), (0.44, -0.3)], 0.14, (0, -0.2, 0.0), material=white, bevel=0.04)


@picture("korvane/CheckIcon.png", 90, view="front", shadow=0.5)
def check():
    disc(1, face=gloss(KELP), rim=gloss("#ffffff"))
    plate(
        [(x * 0.95, y * 0.95 - 0.04) for x, y in CHECK],
        0.2,
        (0, -0.18, 0),
        material=gloss("#ffffff"),
        bevel=0.04,
    )


@picture(
    "game/LetterTrayBackground.png",
    320,
    200,
    view="top",
    span=3.2,
    margin=0,
    sky=0.8,
    centre=(0, 0, 0),
    colours=96,
)
def tray():
    """Seen a little from the front. The dice lie in the middle of its floor; the picture repeats along it."""
    box(40, 1.6, 0.1, (0, 0.2, -0.5), material=matte("#1f6aa8"), bevel=0)
    box(40, 0.07, 0.5, (0, 0.965, 0), material=gloss("#d99a5b"), bevel=0.02)
    box(40, 0.02, 0.3, (0, 0.92, -0.05), material=metal(BRASS), bevel=0.008)
    box(40, 0.035, 0.3, (0, -0.6, -0.05), material=metal(BRASS), bevel=0.015)
    box(40, 0.15, 0.5, (0, -0.69, 0), material=gloss("#d99a5b"), bevel=0.05)
    box(40, 0.24, 0.4, (0, -0.88, -0.06), material=gloss("#a8683a"), bevel=0.03)
    for i in range(-15, 16):
        ball(0.055, (i * 0.8 + 0.4, -0.88, 0.14), material=metal(BRASS))


render_pictures()
