"""The prize wheels. Disc and frame share one canvas, so that they fit when both are drawn at the same size."""

from emblems.ornaments import *

CANVAS = 2.08
DISC, FRAME, THICK = 0.9, 0.94, 0.08
PURPLE, PINK = "#6a3ad8", "#c93a9e"
SECTORS = {
    "standard": ["#2f86dd", "#f29a1f", "#1fa377", "#e4484f"] * 2,
    "deluxe": ["#f5a800", PURPLE, PINK, PURPLE, PINK, PURPLE, PINK, PURPLE],
}


def sector(index, colour, edge):
    """One eighth of the disc; the first stands centred at the top, the others follow clockwise."""
    centre = 90 - 45 * index
    outline = arc(DISC, centre - 22.5, centre + 22.5, 24) + arc(0.1, centre + 22.5, centre - 22.5, 4)
    plate(outline, 0.08, (0, 0, 0), material=gloss(colour, 0.5), bevel=0.012)
    angle = math.radians(centre - 22.5)
    spoke = [(r * math.cos(angle), -0.045, r * math.sin(angle)) for r in (0.1, DISC)]
    tube(spoke, 0.012, material=edge, round=False)


def life_ring():
    """Cream with four coral bands and a rope around it."""
    body = ring(FRAME, THICK, turn=(90, 0, 0), material=gloss("#fffaf0", 0.25), sides=144)
    painted(body, gloss(CORAL, 0.25), lambda angle: (angle - 28) % 90 < 34)
    ring(FRAME, 0.016, (0, -THICK, 0), (90, 0, 0), gloss("#d9a85c", 0.6), 144)


def treasure_ring():
    """Gold with lamps and gems."""
    ring(FRAME, THICK, turn=(90, 0, 0), material=metal("#ffc21a"), sides=144)
    ring(FRAME, 0.042, (0, -0.05, 0), (90, 0, 0), gloss("#7a1f8f"), 144)
    for i in range(24):
        angle = math.radians(15 * i)
        place = (FRAME * math.cos(angle), -0.09, FRAME * math.sin(angle))
        if i % 3:
            ball(0.02, place, material=glow("#fff2b8", 1.2))
        else:
            ball(0.036, place, material=gloss("#ff5ad0" if i % 2 else "#5ad8ff", 0.1))


for variant, colours in SECTORS.items():

    @picture(
        f"prize-wheel/wheel_background_{variant}.png", 744, view="front", span=CANVAS, centre=(0, 0, 0), colours=96
    )
    def background(colours=colours):
        edge = metal("#ffd45a")
        for index, colour in enumerate(colours):
            sector(index, colour, edge)


@picture("prize-wheel/wheel_frame_standard.png", 744, view="front", span=CANVAS, centre=(0, 0, 0), colours=96)
def standard_frame():
    life_ring()


@picture("prize-wheel/wheel_frame_deluxe.png", 744, view="front", span=CANVAS, centre=(0, 0, 0), colours=128)
def deluxe_frame():
    treasure_ring()


@picture("prize-wheel/arrow_pointer.png", 256, view="front", span=2.3, centre=(0, 0, 0), shadow=0.5)
def pointer():
    """The hub lies in the middle of the canvas, so the pointer turns about it."""
    tip = [
        *bezier((-0.34, 0.2), (-0.3, 0.55), (-0.12, 0.8), (0, 1.06)),
        *bezier((0, 1.06), (0.12, 0.8), (0.3, 0.55), (0.34, 0.2)),
        (0.34, 0.2),
    ]
    plate([(x * 1.1, y * 1.03) for x, y in tip], 0.1, (0, 0.2, 0), material=gloss("#ffffff"), bevel=0.05)
    plate([(x * 0.8, y * 0.94) for x, y in tip], 0.12, (0, 0.13, 0), material=gloss(CORAL), bevel=0.04)
    disc(0.58, face=gloss("#fff6e3"), rim=metal(BRASS))
    star(at=(0, -0.16, 0), size=0.34)


@picture("prize-wheel/jackpot_indicator.png", 192, 112, view="front", shadow=0.5)
def jackpot():
    gold = metal("#ffc21a")
    flat_crown(1.5, (0, 0, 0), gold, gloss("#ff4fb8", 0.12))
    for side in (1, -1):
        star(at=(side * 0.98, 0, 0.24), turn=(0, side * 14, 0), size=0.27)


render_pictures()
