"""What the emblems share: the shield, laurels, wings, crowns and the die that counts a rank."""

import math

from dice import die
from kit import *
from treasure import *

FONT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "fonts", "titan-one.woff")

# How a die is turned so that this face looks at the viewer.
FACE_TURNS = {1: (0, 0, 0), 2: (0, 0, 90), 3: (-90, 0, 0), 4: (90, 0, 0), 5: (0, 0, -90), 6: (0, 0, 180)}


def bezier(a, b, c, d, steps=16):
    """Points of a cubic curve, without its last one."""
    line = []
    for i in range(steps):
        t = i / steps
        weights = ((1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t**3)
        line.append(tuple(sum(w * p[k] for w, p in zip(weights, (a, b, c, d))) for k in (0, 1)))
    return line


def mirrored(half):
    """Closes an outline whose right half runs from the top to the bottom of the middle line."""
    return half + [(-x, y) for x, y in reversed(half) if abs(x) > 1e-6]


def shield_outline(size=1.0):
    half = [
        *bezier((0, 1.0), (0.3, 1.0), (0.5, 0.86), (0.92, 0.94)),
        *bezier((0.92, 0.94), (1.04, 0.2), (0.9, -0.62), (0, -1.12), 28),
        (0, -1.12),
    ]
    return [(x * size, y * size) for x, y in mirrored(half)]


def dome(outline, height, at, light, dark=None, rays=0, centre=(0, 0)):
    """A cushion over an outline that is visible from its centre; with `rays`, in beams of two colours."""
    count, rings = len(outline), 12
    points, faces = [(centre[0], -height, centre[1])], []
    for ring in range(1, rings + 1):
        part = math.sin(math.pi / 2 * ring / rings)
        rise = height * math.sqrt(max(1 - part**2.6, 0))
        points += [(centre[0] + (x - centre[0]) * part, -rise, centre[1] + (y - centre[1]) * part) for x, y in outline]
    for ring in range(rings):
        for i in range(count):
            j = (i + 1) % count
            outer = [1 + ring * count + i, 1 + ring * count + j]
            inner = [0] if ring == 0 else [1 + (ring - 1) * count + j, 1 + (ring - 1) * count + i]
            faces.append(outer + inner)
    thing = mesh(points, faces, at, material=light)
    if rays:
        thing.data.materials.append(dark)
        for face in thing.data.polygons:
            x, _, y = face.center
            turn = math.atan2(y - centre[1], x - centre[0]) / (2 * math.pi)
            face.material_index = int((turn + 1) * rays * 2 + 0.5) % 2
    return thing


def shield(rim, light, dark):
    """A thick rim around a cushioned face with beams that leave its centre."""
    plate(shield_outline(0.91), 0.34, (0, 0.05, 0), material=rim, bevel=0.165)
    plate(shield_outline(0.8), 0.1, (0, -0.17, 0), material=gloss(DEEP), bevel=0.02)
    dome(dense(shield_outline(0.79), 240), 0.16, (0, -0.2, 0), light, dark, 8, (0, 0.05))


def studs(material, radius, count=11):
    """Nails or stones along the shield's rim; none where the foot's die stands."""
    for x, z in dense(shield_outline(0.925), count):
        if z > -0.8:
            ball(radius, (x, -0.12, z), material=material)


def dense(outline, count):
    """The same outline with evenly spread points."""
    lengths = [0]
    closed = outline + outline[:1]
    for a, b in zip(closed, closed[1:]):
        lengths.append(lengths[-1] + math.dist(a, b))
    points, k = [], 0
    for i in range(count):
        way = lengths[-1] * i / count
        while lengths[k + 1] < way:
            k += 1
        t = (way - lengths[k]) / (lengths[k + 1] - lengths[k])
        points.append(tuple(closed[k][n] + t * (closed[k + 1][n] - closed[k][n]) for n in (0, 1)))
    return points


def painted(thing, other, chosen):
    """Gives the faces whose angle (in degrees) is chosen another material."""
    thing.data.materials.append(other)
    for face in thing.data.polygons:
        face.material_index = int(chosen(math.degrees(math.atan2(face.center.y, face.center.x)) % 360))
    return thing


def counting_die(count, at, size, body, pips, tilt=0):
    things = die(body, pips)
    for thing in things:
        thing.rotation_euler = [math.radians(a) for a in FACE_TURNS[count]]
    return group(things, at, (10, tilt, 0), size)


def leaf(length, at, angle, material):
    half = length * 0.3
    outline = [*bezier((0, 0), (half, length * 0.25), (half, length * 0.65), (0, length), 10), (0, length)]
    return plate(mirrored(outline), 0.07, at, (90, -angle, 0), material, bevel=0.025)


def laurel(radius, material, pairs=6, start=-80, end=58, size=0.42, at=(0, 0, 0)):
    """Two branches that rise from the foot on both sides."""
    for i in range(pairs):
        angle = start + (end - start) * i / (pairs - 1)
        x, z = radius * math.cos(math.radians(angle)), radius * math.sin(math.radians(angle))
        for side in (1, -1):
            for lean, shift in ((28, 0.0), (-26, -0.03)):
                place = (at[0] + side * x, at[1] + shift, at[2] + z)
                leaf(size * (1 - 0.05 * i), place, side * (angle + lean), material)


def flat_crown(width, at, metal_, gem, points=5):
    """A crown seen from the front, with a ball on each point."""
    half = width / 2
    outline = [(-half * 0.86, 0)]
    for i in range(points):
        x = -half + width * i / (points - 1)
        tall = 0.46 + 0.2 * (1 - abs(2 * i / (points - 1) - 1))
        outline += [(x, width * tall)]
        if i < points - 1:
            outline += [(x + width / (points - 1) / 2, width * 0.25)]
        ball(width * 0.06, (at[0] + x, at[1], at[2] + width * (tall + 0.045)), material=gem)
    outline += [(half * 0.86, 0)]
    plate(outline, 0.16, at, material=metal_, bevel=0.04)
    box(width * 0.95, 0.24, width * 0.14, at, material=metal_, bevel=0.03)
    for x in (-0.28, 0, 0.28):
        ball(width * 0.055, (at[0] + x * width, at[1] - 0.12, at[2]), material=gem)


def wing(at, side, material, feathers=4, size=1.0):
    """Feathers that spread from the emblem's flank."""
    for i in range(feathers):
        length = size * (1 - 0.17 * i)
        half = length * 0.17
        outline = [
            *bezier((0, 0), (half, 0.1), (half * 1.6, length * 0.85), (-half * 0.3, length), 14),
            (-half * 0.3, length),
        ]
        outline += bezier((-half * 0.3, length), (-half, length * 0.7), (-half * 0.8, length * 0.2), (0, 0), 14)[1:]
        place = (at[0], at[1] - 0.05 * i, at[2] - 0.17 * i * size)
        plate([(x * side, y) for x, y in outline], 0.12, place, (90, side * (38 + 17 * i), 0), material, bevel=0.035)
