"""Single things on many screens: clock, gift, the lobby's round button."""

from kit import *


@picture("common/timer_red.png", 96, view="front")
def clock():
    """A stopwatch that still reads at ten pixels."""
    red = gloss("#ec3333")
    disc(1, face=gloss("#ffffff"), rim=red)
    ring(0.9, 0.12, (0, -0.1, 0), (90, 0, 0), red)
    cylinder(0.15, 0.3, (0, 0, 1.12), material=red, bevel=0.03)
    box(0.56, 0.3, 0.2, (0, 0, 1.3), material=red, bevel=0.08)
    dark = gloss(DEEP)
    box(0.17, 0.1, 0.62, (0, -0.2, 0.24), material=dark, bevel=0.05)
    box(0.5, 0.1, 0.17, (0.18, -0.2, 0.0), material=dark, bevel=0.05)


@picture("icon_gift.png", 256, view=(-24, 18), shadow=0.45)
def gift():
    """A wrapped present with a bow."""
    paper, ribbon = gloss("#ef4444"), gloss("#ffc928", 0.25)
    box(1.7, 1.7, 1.2, (0, 0, 0.6), material=paper, bevel=0.09)
    box(1.9, 1.9, 0.42, (0, 0, 1.32), material=paper, bevel=0.1)
    for wide, deep in ((0.4, 1.74), (1.74, 0.4)):
        box(wide, deep, 1.2, (0, 0, 0.61), material=ribbon, bevel=0.04)
        box(wide, deep, 0.44, (0, 0, 1.33), material=ribbon, bevel=0.04).scale = (
            (1, 1.14, 1) if wide < deep else (1.14, 1, 1)
        )
    bow = [(0, 0), (0.3, 0.34), (0.74, 0.5), (0.9, 0.22), (0.62, 0.02)]
    for turn in (35, 125, 215, 305):
        loop = plate(bow, 0.3, material=ribbon, bevel=0.1, round=True)
        group([loop], (0, 0, 1.56), (0, 0, turn - 28))
    ball(0.24, (0, 0, 1.68), material=ribbon, scale=(1, 1, 0.85))


@picture("common/Pill.png", 216, view="front", shadow=0.5, margin=0.05)
def pill():
    disc(1, face=gradient("#2f74ad", "#6db6ea", -0.9, 0.9, Roughness=0.35), rim=gloss("#eaf6ff"))


@picture("common/arrow.png", 144, 192, view="front", shadow=0.4)
def arrow():
    """Points up at what to press."""
    outline = [
        (0, 1.1),
        (0.85, 0.22),
        (0.38, 0.22),
        (0.38, -1.05),
        (-0.38, -1.05),
        (-0.38, 0.22),
        (-0.85, 0.22),
    ]
    plate(outline, 0.3, material=gloss("#ffffff"), bevel=0.16)
    plate(outline, 0.3, (0, -0.16, 0), material=gloss(CORAL), bevel=0.05)


def rays(count=16, radius=256):
    """Sun rays that fade outwards, to stand behind a winner's portrait."""
    half = math.pi / count / 2
    beams = "".join(
        f'<path d="M0 0L{radius * 1.2 * math.cos(a - half):.1f} {radius * 1.2 * math.sin(a - half):.1f}'
        f'L{radius * 1.2 * math.cos(a + half):.1f} {radius * 1.2 * math.sin(a + half):.1f}Z"/>'
        for a in (2 * math.pi * i / count for i in range(count))
    )
    stops = "".join(
        f'<stop offset="{at}" stop-color="{colour}" stop-opacity="{opacity}"/>'
        for at, colour, opacity in ((0.2, "#fff6c8", 1), (0.55, "#ffd23f", 0.85), (1, BRASS, 0))
    )
    return (
        f'<svg xmlns="http://www.w3.org/2000/svg" width="600" height="600" viewBox="-{radius} -{radius} 512 512">'
        f'<defs><radialGradient id="fade" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="{radius}">{stops}</radialGradient></defs>'
        f'<g fill="url(#fade)"><circle r="{radius}" opacity=".45"/>{beams}</g></svg>'
    )


draw(rays(), "common/RisingSun.png", 128)
render_pictures()
