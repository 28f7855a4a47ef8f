"""Things that several pictures of feasts can use: plants, gifts, hearts."""

from emblems.ornaments import *

LEAF = "#3fae4a"


def blade(length, width, droop, at, turn, material, rise=0.5):
    """A leaf that rises and bends down, lying along x; `turn` is its direction in degrees."""
    steps, points, faces = 12, [], []
    for i in range(steps + 1):
        t = i / steps
        x, z = length * t, length * (rise * t - droop * t * t)
        half = width * math.sin(math.pi * min(t * 0.92 + 0.08, 1)) ** 0.7
        points += [(x, -half, z - half * 0.45), (x, 0, z), (x, half, z - half * 0.45)]
    for i in range(steps):
        for side in (0, 1):
            a = 3 * i + side
            faces.append((a, a + 1, a + 4, a + 3))
    leaf_ = mesh(points, faces, at, (0, 0, turn), material)
    leaf_.modifiers.new("thick", "SOLIDIFY").thickness = 0.05
    return leaf_


def striped(thing, other, count):
    """Paints every second of `count` sectors around the thing's own axis."""
    return painted(thing, other, lambda angle: int(angle * count / 360) % 2)


def palm(at, height=2.4, lean=0.5):
    x, y, z = at
    trunk = [
        (x, y, z),
        (x + lean * 0.25, y, z + height * 0.35),
        (x + lean * 0.6, y, z + height * 0.7),
        (x + lean, y, z + height),
    ]
    tube(trunk, 0.13, material=gloss("#b98145", 0.5))
    top = (x + lean, y, z + height)
    for i in range(8):
        blade(1.25, 0.2, 0.85, top, 45 * i + 12, gloss(LEAF if i % 2 else "#2f9440"), 0.42)
    for dx, dy in ((-0.12, -0.16), (0.14, -0.14)):
        ball(0.13, (top[0] + dx, y + dy, top[2] - 0.12), material=gloss("#7a4a24"))


def parasol(at, size=1.0, colours=(CORAL, "#fffaf0")):
    roof = [*bezier((1.25, 0), (1.0, 0.36), (0.5, 0.58), (0, 0.66), 12), (0, 0.66)]
    top = lathe([(1.18, 0.0), *roof], (0, 0, 1.75), material=gloss(colours[0]), sides=96)
    striped(top, gloss(colours[1]), 12)
    pole = cylinder(0.05, 2.5, (0, 0, 1.2), material=gloss(SAIL), bevel=0)
    knob = ball(0.09, (0, 0, 2.48), material=metal(BRASS))
    return group([top, pole, knob], at, (-10, 14, 0), size)


def maple(at, turn, colour, size=1.0):
    half = [
        (0, 1),
        (0.16, 0.72),
        (0.3, 0.78),
        (0.26, 0.36),
        (0.5, 0.56),
        (0.58, 0.42),
        (0.86, 0.44),
        (0.7, 0.14),
        (0.8, 0.02),
        (0.4, -0.22),
        (0.44, -0.36),
        (0.06, -0.3),
        (0.05, -0.7),
    ]
    return plate([(x * size, y * size) for x, y in mirrored(half)], 0.08 * size, at, turn, gloss(colour), 0.025 * size)


def bow(at, material, size, turn=0):
    parts = [ball(0.24, (0, 0, 0.2), material=material, scale=(1, 0.8, 0.8))]
    for side in (1, -1):
        loop = [
            (0, 0, 0.18),
            (side * 0.45, 0, 0.62),
            (side * 0.95, 0, 0.55),
            (side * 0.9, 0, 0.16),
            (side * 0.4, 0, 0.1),
        ]
        parts.append(tube(loop, 0.13, material=material, closed=True))
    return group(parts, at, (0, 0, turn), size)


def present(at, size, paper, ribbon, turn=0):
    parts = [
        box(1, 1, 0.85, (0, 0, 0.43), material=gloss(paper), bevel=0.05),
        box(0.2, 1.03, 0.88, (0, 0, 0.43), material=gloss(ribbon), bevel=0.03),
        box(1.03, 0.2, 0.88, (0, 0, 0.43), material=gloss(ribbon), bevel=0.03),
        bow((0, 0, 0.86), gloss(ribbon), 0.45),
    ]
    return group(parts, at, (0, 0, turn), size)


def egg(at, colour, stripe, turn=(0, 0, 0), size=1.0):
    shell = ball(0.34, (0, 0, 0), material=gloss(colour, 0.2), scale=(1, 1, 1.28))
    band = ring(0.33, 0.035, (0, 0, 0.03), material=gloss(stripe, 0.2))
    return group([shell, band], at, turn, size)


def rocket(at, turn, colour, size=1.0):
    tip, stick = gloss("#ffffff"), gloss("#d9a35a")
    parts = [
        cylinder(0.2, 0.9, (0, 0, 0.6), material=gloss(colour, 0.2)),
        lathe([(0.27, 0), (0, 0.42)], (0, 0, 1.05), material=tip),
        cylinder(0.21, 0.14, (0, 0, 0.72), material=tip, bevel=0.01),
        cylinder(0.05, 1.6, (0.12, 0.16, -0.25), material=stick, bevel=0),
    ]
    return group(parts, at, turn, size)


def flower(at, colour, size=1.0, heart="#ffd34a", turn=(0, 0, 0)):
    petals = [
        ball(0.2, (0.27 * math.cos(a), 0, 0.27 * math.sin(a)), material=gloss(colour, 0.4), scale=(1, 0.55, 1))
        for a in (math.pi * i / 3 for i in range(6))
    ]
    return group([*petals, ball(0.17, (0, -0.08, 0), material=gloss(heart, 0.4))], at, turn, size)


def shamrock(at, size=1.0, turn=(0, 0, 0)):
    green = gloss("#2fb457", 0.3)
    leaves = [
        group([plate(heart_outline(0.34), 0.1, (0, 0, 0.34), material=green, bevel=0.04)], (0, 0, 0), (0, a, 0))
        for a in (0, 120, 240)
    ]
    return group(
        [*leaves, tube([(0, 0.03, 0), (0.06, 0.03, -0.4), (0.2, 0.03, -0.7)], 0.05, material=green)], at, turn, size
    )


def heart_outline(size):
    """A heart whose point lies below its middle."""
    points = []
    for i in range(64):
        t = 2 * math.pi * i / 64
        points.append(
            (
                size * math.sin(t) ** 3,
                size * (13 * math.cos(t) - 5 * math.cos(2 * t) - 2 * math.cos(3 * t) - math.cos(4 * t)) / 16,
            )
        )
    return points


def heart(at, size, colour, turn=(0, 0, 0)):
    """A plump heart, the same from both sides."""
    outline = dense(heart_outline(1), 160)
    halves = [
        group([dome(outline, 0.42, (0, 0, 0), gloss(colour, 0.15), centre=(0, -0.1))], turn=(0, 0, a)) for a in (0, 180)
    ]
    return group(halves, at, turn, size)
