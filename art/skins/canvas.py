"""Drawing the six faces of a dice skin as SVG.

A face is a square of 256 units with y pointing down. `Skin` takes what each side of the cube shows when the
cube stands upright before the viewer (front, side, back, top, bottom) and turns it into the texture's cells.
"""

import math
import random
from dataclasses import dataclass
from typing import Callable

SIZE = 256
MIDDLE = SIZE / 2
PIP_STEP, PIP_RADIUS = 59, 31  # where the model's pips lie on a face, with their lip

PIPS = {
    1: [(0, 0)],
    2: [(-1, 1), (1, -1)],
    3: [(-1, 1), (0, 0), (1, -1)],
    4: [(-1, -1), (-1, 1), (1, -1), (1, 1)],
    5: [(-1, -1), (-1, 1), (0, 0), (1, -1), (1, 1)],
    6: [(-1, -1), (-1, 0), (-1, 1), (1, -1), (1, 0), (1, 1)],
}
# The side of the cube that carries each number, and the turn from the upright side to the texture's cell.
SIDES = {
    1: ("front", 0),
    2: ("side", 90),
    3: ("bottom", 0),
    4: ("top", 0),
    5: ("side", -90),
    6: ("back", 180),
}


@dataclass
class Skin:
    """`every` draws on all faces before the sides' own pictures; it gets the face's number."""

    base: str
    front: str = ""
    side: str = ""
    back: str = ""
    top: str = ""
    bottom: str = ""
    every: Callable[[int], str] | None = None
    defs: str = ""

    def svg(self):
        cells = []
        for face, (side, turn) in SIDES.items():
            x, y = (face - 1) % 3 * SIZE, (face - 1) // 3 * SIZE
            drawn = rect(0, 0, SIZE, SIZE, self.base) + (self.every(face) if self.every else "")
            drawn += f'<g transform="rotate({turn} {MIDDLE} {MIDDLE})">{getattr(self, side)}</g>'
            cells.append(
                f'<svg x="{x}" y="{y}" width="{SIZE}" height="{SIZE}" viewBox="0 0 {SIZE} {SIZE}">{drawn}</svg>'
            )
        head = f'<svg xmlns="http://www.w3.org/2000/svg" width="{SIZE * 3}" height="{SIZE * 2}">'
        return f"{head}<defs>{self.defs}</defs>{''.join(cells)}</svg>"


def _paint(fill, stroke, width, more):
    line = (
        f' stroke="{stroke}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"'
        if stroke
        else ""
    )
    return f'fill="{fill or "none"}"{line} {more}'


def rect(x, y, width, height, fill, stroke=None, line=0, radius=0, more=""):
    return f'<rect x="{x}" y="{y}" width="{width}" height="{height}" rx="{radius}" {_paint(fill, stroke, line, more)}/>'


def circle(x, y, radius, fill, stroke=None, line=0, more=""):
    return f'<circle cx="{x:.1f}" cy="{y:.1f}" r="{radius:.1f}" {_paint(fill, stroke, line, more)}/>'


def oval(x, y, wide, high, fill, turn=0, more=""):
    return f'<ellipse rx="{wide}" ry="{high}" transform="translate({x:.1f} {y:.1f}) rotate({turn:.0f})" {_paint(fill, None, 0, more)}/>'


def path(d, fill=None, stroke=None, line=0, more=""):
    return f'<path d="{d}" {_paint(fill, stroke, line, more)}/>'


def polygon(points, fill, stroke=None, line=0, more=""):
    return f'<polygon points="{" ".join(f"{x:.1f},{y:.1f}" for x, y in points)}" {_paint(fill, stroke, line, more)}/>'


def mirror(drawn):
    """The drawing and its mirror image across the upright middle line."""
    return f'{drawn}<g transform="translate({SIZE} 0) scale(-1 1)">{drawn}</g>'


def turned(drawn, angle, x=MIDDLE, y=MIDDLE):
    return f'<g transform="rotate({angle:.1f} {x:.1f} {y:.1f})">{drawn}</g>'


def moved(drawn, x, y, scale=1.0):
    return f'<g transform="translate({x:.1f} {y:.1f}) scale({scale:.2f})">{drawn}</g>'


def spin(drawn, count, start=0.0):
    return "".join(turned(drawn, start + 360 * i / count) for i in range(count))


def around(radius, count, start=0.0, x=MIDDLE, y=MIDDLE):
    """Points on a circle, with their angle in degrees."""
    angles = [start + 360 * i / count for i in range(count)]
    return [
        (x + radius * math.cos(math.radians(a)), y + radius * math.sin(math.radians(a)), a) for a in angles
    ]


def scatter(face, distance, clear=6.0, edge=10.0, seed=1):
    """Random points at least `distance` apart that keep clear of the face's pips."""
    chance = random.Random(face * 100 + seed)
    pips = [(MIDDLE + x * PIP_STEP, MIDDLE + y * PIP_STEP) for x, y in PIPS[face]]
    found = []
    for _ in range(1500):
        point = (chance.uniform(edge, SIZE - edge), chance.uniform(edge, SIZE - edge))
        if all(math.dist(point, p) > PIP_RADIUS + clear for p in pips) and all(
            math.dist(point, p) > distance for p in found
        ):
            found.append(point)
    return found


def blob(x, y, radius, seed, fill, rough=0.25):
    """An uneven round patch."""
    chance = random.Random(seed)
    points = [
        (px, py)
        for px, py, _ in (
            around(radius * chance.uniform(1 - rough, 1 + rough), 1, a * 45, x, y)[0] for a in range(8)
        )
    ]
    middles = [((a[0] + b[0]) / 2, (a[1] + b[1]) / 2) for a, b in zip(points, points[1:] + points[:1])]
    d = f"M{middles[-1][0]:.1f} {middles[-1][1]:.1f}"
    for corner, end in zip(points, middles):
        d += f"Q{corner[0]:.1f} {corner[1]:.1f} {end[0]:.1f} {end[1]:.1f}"
    return path(d + "Z", fill)


def drips(colour, depth, seed=3, count=6, length=46):
    """Something melted that runs down from the upper edge."""
    chance = random.Random(seed)
    wide = SIZE / count
    d = f"M-4 -4V{depth}"
    for i in range(count):
        low = depth + (length if i % 2 else length * 0.25) * chance.uniform(0.7, 1)
        x = i * wide
        d += f"C{x + wide * 0.1:.0f} {low:.0f} {x + wide * 0.9:.0f} {low:.0f} {x + wide:.0f} {depth}"
    return path(d + "V-4Z", colour)


def noise(name, frequency, dark, light, octaves=3, seed=2, steps="0 .2 .4 .6 .8 1"):
    """A filter that fills a shape with random stone or cloud in a few tones between two colours."""

    def channel(i):
        low, high = (int(c[i : i + 2], 16) / 255 for c in (dark, light))
        return " ".join(f"{low + (high - low) * float(s):.3f}" for s in steps.split())

    return (
        f'<filter id="{name}" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB">'
        f'<feTurbulence type="fractalNoise" baseFrequency="{frequency}" numOctaves="{octaves}" seed="{seed}"/>'
        '<feColorMatrix values="1.8 0 0 0 -.4 1.8 0 0 0 -.4 1.8 0 0 0 -.4 0 0 0 0 1"/><feComponentTransfer>'
        + "".join(
            f'<feFunc{c} type="discrete" tableValues="{channel(i)}"/>' for c, i in zip("RGB", (1, 3, 5))
        )
        + "</feComponentTransfer></filter>"
    )
