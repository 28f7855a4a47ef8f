"""The fleet, seen from above with the bow up: a launch, a gunboat, a destroyer and a battleship."""

from kit import *

WIDTH = 0.86


def outline(width, length, points=40):
    """A deck's edge: round stern, pointed bow, centred on the origin."""
    stern, bow = min(width * 0.55, length * 0.4), min(width * 1.15, length * 0.55)
    side = []
    for i in range(points + 1):
        u = math.sin(math.pi / 2 * i / points)
        side.append((width / 2 * (1 - u**4) ** 0.3, -length / 2 + stern * (1 - u)))
    side.reverse()
    for i in range(points + 1):
        u = math.sin(math.pi / 2 * i / points)
        side.append((width / 2 * (1 - u**2.1) ** 0.72, length / 2 - bow * (1 - u)))
    return side + [(-x, y) for x, y in reversed(side[1:-1])]


def shell(width, length, layers, material):
    """Joins outlines that lie `inset` inside the widest one, at height z, into one skin."""
    vertices, faces = [], []
    for inset, z in layers:
        ring = outline(width - 2 * inset, length - 2 * inset)
        vertices += [(x, y, z) for x, y in ring]
    count = len(ring)
    for layer in range(len(layers) - 1):
        for i in range(count):
            j = (i + 1) % count
            a, b = layer * count, (layer + 1) * count
            faces.append((a + i, a + j, b + j, b + i))
    faces.append(tuple(range(len(vertices) - count, len(vertices))))
    return mesh(vertices, faces, material=material)


def hull(length):
    rim = [
        (0.06, 0),
        (0.015, 0.16),
        (0, 0.22),
        (0.01, 0.27),
        (0.035, 0.3),
        (0.065, 0.3),
        (0.085, 0.27),
        (0.09, 0.2),
    ]
    shell(WIDTH, length, rim, gloss(SAIL))
    shell(WIDTH, length, [(0.08, 0.1), (0.085, 0.21)], planks("#d59a5b", "#8a5426", 0.115))
    shell(WIDTH, length, [(0.075, -0.1), (0.0, 0.0), (-0.012, 0.1), (0.0, 0.17)], gloss(CORAL))


def turret(y, size=0.2, barrels=2, back=False):
    navy, brass = gloss("#2c5c8a"), metal(BRASS)
    way = -1 if back else 1
    cylinder(size * 1.12, 0.1, (0, y, 0.25), material=gloss("#1d3c56"), bevel=0.03)
    cylinder(size, 0.2, (0, y, 0.36), top=size * 0.82, material=navy, bevel=0.06)
    for x in [0] if barrels == 1 else (-size * 0.42, size * 0.42):
        cylinder(
            size * 0.2, size * 1.5, (x, y + way * size * 1.3, 0.4), (90, 0, 0), gloss("#c9d8e4"), bevel=0.02
        )
        cylinder(size * 0.27, size * 0.28, (x, y + way * size * 2.0, 0.4), (90, 0, 0), brass, bevel=0.02)


def cabin(y, width, length, height=0.3, roof=CORAL):
    box(width, length, height, (0, y, 0.2 + height / 2), material=gloss("#ffffff"), bevel=0.05)
    box(width * 0.86, length * 0.84, 0.09, (0, y, 0.22 + height), material=gloss(roof), bevel=0.04)


def funnel(y, radius=0.1, height=0.5):
    cylinder(radius, height, (0, y, 0.2 + height / 2), material=gloss(BRASS), bevel=0.03)
    cylinder(radius * 0.72, 0.04, (0, y, 0.2 + height), material=matte("#26323d"), bevel=0.01)


def lifebelt(x, y):
    ring(0.06, 0.024, (x, y, 0.25), material=gloss(CORAL))


@picture("korvane/Ship0.png", 138, 138, view="top", span=1.0, shadow=0.5)
def launch():
    hull(0.92)
    cabin(-0.08, 0.4, 0.34)
    funnel(-0.08, 0.085, 0.42)
    box(0.3, 0.05, 0.05, (0, 0.17, 0.24), material=gloss("#ffffff"), bevel=0.02)


@picture("korvane/Ship1.png", 138, 288, view="top", span=288 / 138, shadow=0.5)
def gunboat():
    hull(2.0)
    turret(0.28, 0.2, 1)
    cabin(-0.27, 0.44, 0.44, roof="#2c5c8a")
    funnel(-0.3, 0.1, 0.5)
    lifebelt(0.2, -0.68)
    lifebelt(-0.2, -0.68)


@picture("korvane/Ship2.png", 138, 438, view="top", span=438 / 138, shadow=0.5)
def destroyer():
    hull(3.08)
    turret(0.78, 0.2)
    cabin(0.2, 0.5, 0.42)
    cabin(-0.3, 0.36, 0.62, 0.22, "#ffffff")
    funnel(-0.16, 0.11)
    funnel(-0.46, 0.11)
    turret(-0.95, 0.19, 1, back=True)


@picture("korvane/Ship3.png", 138, 588, view="top", span=588 / 138, shadow=0.5)
def battleship():
    hull(4.16)
    turret(1.2, 0.21)
    turret(0.66, 0.21)
    cabin(0.16, 0.54, 0.4, 0.36, "#2c5c8a")
    cabin(-0.42, 0.42, 0.74, 0.22, "#ffffff")
    funnel(-0.26, 0.12)
    funnel(-0.6, 0.12)
    turret(-1.0, 0.2, back=True)
    lifebelt(0.2, -1.62)
    lifebelt(-0.2, -1.62)


render_pictures()
