"""Emblems of the dice sets."""

from dice import die
from kit import *
from treasure import crystal, gem, star


def emblem(name, **how):
    return picture(f"tile_sets/tileset_icon_{name}.png", 384, **{"view": (0, 12), "shadow": 0.45, **how})


@emblem("default", view=(26, 30))
def plain():
    die(gloss("#ffffff"), gloss(DEEP))


@emblem("rainbow", view="front")
def rainbow():
    for i, colour in enumerate(("#f23b3b", "#ff9420", "#ffd52e", "#2fc465", "#3b9bf0", "#9257f5")):
        radius = 1.3 - i * 0.17
        tube([(x, 0, z) for x, z in arc(radius, 0, 180, 32)], 0.1, material=gloss(colour))
    cloud = gloss("#ffffff")
    for side in (-1, 1):
        for x, z, size in ((0.62, -0.06, 0.26), (0.95, 0.06, 0.36), (1.32, -0.04, 0.28)):
            ball(size, (side * x, -0.2, z), material=cloud)


@emblem("fruits")
def strawberry():
    red, green = gloss("#ee2f45", 0.25), gloss("#35b24a")
    body = [
        (0, -1.12),
        (0.2, -1.08),
        (0.46, -0.82),
        (0.78, -0.3),
        (0.95, 0.2),
        (0.9, 0.55),
        (0.66, 0.78),
        (0.3, 0.84),
        (0, 0.82),
    ]
    smooth = lathe(body, material=red)
    smooth.modifiers.new("round", "SUBSURF").render_levels = 2
    for row, (radius, z) in enumerate(((0.5, -0.78), (0.76, -0.4), (0.93, 0.0), (0.96, 0.36))):
        for i in range(9):
            angle = math.radians(i * 40 + row * 20)
            spot = (radius * 0.97 * math.cos(angle), radius * 0.97 * math.sin(angle), z)
            ball(0.06, spot, material=gloss("#ffd75a"), scale=(0.8, 0.8, 1.4))
    for i in range(7):
        leaf = plate(
            [(0, -0.16), (0.4, -0.26), (0.9, 0), (0.4, 0.26), (0, 0.16)],
            0.1,
            (0, 0, 0),
            (0, 20, 0),
            green,
            0.04,
        )
        group([leaf], (0, 0, 0.98), (0, 0, i * 360 / 7 + 12))
    tube([(0, 0, 0.85), (0.02, 0, 1.1), (0.12, 0, 1.3)], 0.08, material=green)


@emblem("animals", view=(0, 6))
def cat():
    fur, dark, white = gloss("#ffa538", 0.45), gloss("#3a1d10", 0.15), gloss("#fff4e2", 0.5)
    ball(1, material=fur, scale=(1.12, 0.9, 0.95))
    for side in (-1, 1):
        ear = lathe([(0, -0.1), (0.44, -0.1), (0.3, 0.36), (0.09, 0.72), (0, 0.76)], material=fur)
        inner = lathe([(0, 0), (0.28, 0), (0.05, 0.5), (0, 0.52)], (0, -0.2, 0), material=gloss("#ffb3ac"))
        group([ear, inner], (side * 0.68, 0, 0.66), (0, side * 24, 0))
        ball(0.17, (side * 0.42, -0.84, 0.16), material=dark, scale=(1, 0.5, 1.25))
        ball(0.055, (side * 0.42 - 0.05, -0.95, 0.26), material=glow("#ffffff", 1))
        ball(0.3, (side * 0.2, -0.8, -0.28), material=white, scale=(1, 0.6, 0.8))
        for z in (-0.2, -0.36):
            tube([(side * 0.5, -0.9, z), (side * 1.2, -0.7, z * 1.5 + 0.12)], 0.028, material=white)
        box(0.09, 0.1, 0.34, (side * 0.26, -0.72, 0.74), (-42, side * 10, 0), gloss("#e07c14"), 0.04)
    box(0.1, 0.1, 0.42, (0, -0.74, 0.72), (-42, 0, 0), gloss("#e07c14"), 0.04)
    ball(0.12, (0, -1.02, -0.12), material=gloss("#ee5c7c", 0.2), scale=(1.2, 0.7, 0.85))


@emblem("sweets", view=(0, 18))
def cupcake():
    pleats = 18
    rings, faces = [], []
    for radius, z in ((0.62, -1), (0.94, -0.1)):
        for i in range(pleats * 2):
            angle = math.pi * i / pleats
            wave = radius * (1.0 if i % 2 else 0.93)
            rings.append((wave * math.cos(angle), wave * math.sin(angle), z))
    count = pleats * 2
    for i in range(count):
        faces.append((i, (i + 1) % count, (i + 1) % count + count, i + count))
    mesh(rings, faces, material=gloss("#53c5e6"), smooth=False)
    pink = gloss("#ff8fbb", 0.28)
    for radius, z, thick in ((0.74, 0.02, 0.31), (0.5, 0.36, 0.28), (0.26, 0.66, 0.24)):
        ring(radius, thick, (0, 0, z), (5, 4, 0), pink)
    ball(0.26, (0, 0, 0.84), material=pink)
    ball(0.25, (0, 0, 1.14), material=gloss("#e3203f", 0.15))
    tube([(0, 0, 1.34), (0.06, 0, 1.54), (0.2, 0, 1.68)], 0.035, material=gloss("#4c8a2b"))
    for i, colour in enumerate(("#ffd23f", "#4cc9f0", "#ffffff", "#7bd95b") * 5):
        angle, lift = math.radians(i * 47), i % 3
        radius, z = ((0.98, 0.16), (0.72, 0.5), (0.46, 0.78))[lift]
        cylinder(
            0.04,
            0.17,
            (radius * math.cos(angle), radius * math.sin(angle), z),
            (70, 0, i * 71),
            gloss(colour),
            0.02,
        )


@emblem("materials", view=(-22, 20))
def bars():
    """Three bars in a pile: wood, steel, gold on top."""
    places = (
        ((-0.62, 0, 0), planks("#bd7a40", "#7a441f", 0.16, 0.45, "Y")),
        ((0.62, 0, 0), metal("#bcd0df", 0.3)),
        ((0, 0, 0.62), metal("#ffc31c")),
    )
    for at, made in places:
        box(1.16, 1.9, 0.6, at, material=made, bevel=0.08, taper=0.8)


@emblem("sports", view=(-18, 16))
def basketball():
    orange, line = gloss("#f5822a", 0.5), gloss("#3a1b10", 0.5)
    ball(1, material=orange)
    for turn in ((0, 0, 0), (90, 0, 0), (90, 0, 90)):
        ring(0.985, 0.035, (0, 0, 0), turn, line)
    for side in (-1, 1):
        ring(0.72, 0.035, (side * 0.68, 0, 0), (0, 90, 0), line)


@emblem("premium", view=(0, 16))
def premium():
    gem((0, 0, 0.4), size=0.95)
    gold = metal("#ffc31c")
    cylinder(0.9, 0.3, (0, 0, -0.72), top=0.74, material=gold, bevel=0.06)
    group([star("#ffd028")], (0, -0.86, -0.68), (0, 0, 0), 0.24)


render_pictures()
