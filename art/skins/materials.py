from skins.canvas import *

whole = (0, 0, 256, 256)


def noisy(name):
    return lambda face: rect(*whole, "#000", more=f'filter="url(#{name})"')


def rivets(colour, shade):
    return "".join(
        circle(x, y, 10, shade) + circle(x - 2, y - 2, 7, colour) for x in (24, 232) for y in (24, 232)
    )


def sheen(colour, opacity):
    """Diagonal light across a polished face."""
    return f'<g fill="{colour}" opacity="{opacity}"><path d="M-10 150L150 -10H206L-10 206Z"/><path d="M-10 232L232 -10H250L-10 250Z"/></g>'


def frame(colour, width=5, inset=16, more=""):
    return rect(inset, inset, 256 - 2 * inset, 256 - 2 * inset, None, colour, width, 26, more)


def grain(face):
    lines = "".join(
        path(f"M{x} -4Q{x + 12 * math.sin(x + face):.0f} 80 {x + 4} 130T{x} 262", None, "#9a5c2c", 4)
        for x in range(12, 256, 26)
    )
    knot = "".join(
        oval(44 + 12 * face, 216, r, r * 1.8, None, more='stroke="#8a4f24" stroke-width="4"') for r in (5, 12)
    )
    seams = rect(82, 0, 6, 256, "#7a431d") + rect(168, 0, 6, 256, "#7a431d")
    return lines + knot + seams


def brushed(face):
    return (
        "".join(
            rect(0, y, 256, 2, "#ffffff" if y % 3 else "#8496a6", more='opacity=".35"')
            for y in range(0, 256, 7)
        )
        + sheen("#ffffff", 0.3)
        + frame("#8698a8", 4, 8)
        + rivets("#e8eef3", "#75879a")
    )


def cracks(face):
    chance = random.Random(face)
    drawn = ""
    for _ in range(3):
        x, y = chance.choice(
            ((0, chance.randint(30, 220)), (chance.randint(30, 220), 0), (256, chance.randint(30, 220)))
        )
        points = [(x, y)]
        for _ in range(4):
            x, y = x + (128 - x) * 0.3 + chance.randint(-22, 22), y + (128 - y) * 0.3 + chance.randint(
                -22, 22
            )
            points.append((x, y))
        drawn += path("M" + "L".join(f"{a:.0f} {b:.0f}" for a, b in points), None, "#5d646d", 5)
    return drawn


def waves(face):
    """Rows of waves with foam on their crests, darker from row to row."""
    drawn = ""
    for row, colour in enumerate(("#6cc6f2", "#46aee8", "#2b93d8", "#1c7ac0", "#15629f")):
        x, y = -64 + row % 2 * 32, 14 + row * 50
        crest = f"M{x} {y}" + "q16 -26 32 0t32 0" * 6
        drawn += path(f"{crest}V262H{x}Z", colour) + path(crest, None, "#a5ddf8", 5)
    return drawn


def veins(face):
    """Fine branching lines across the stone."""
    chance, drawn = random.Random(face + 7), ""
    for start in (20, 130, 240):
        x, y = -6, start
        d = f"M{x} {y}"
        while x < 262:
            x, y = x + chance.randint(26, 60), y + chance.randint(-46, 30)
            d += f"L{x} {y}"
        drawn += path(d, None, "#d7d3d0", 15) + path(d, None, "#a9a5a8", 4)
    return drawn


def layered(*layers):
    return lambda face: "".join(layer(face) if callable(layer) else layer for layer in layers)


MATERIALS = {
    "Wood": Skin("#c98445", every=grain),
    "Rock": Skin(
        "#8b939c", every=layered(noisy("rock"), cracks), defs=noise("rock", 0.018, "#7b838d", "#a3abb4", 2)
    ),
    "Leather": Skin(
        "#8a4b26",
        every=layered(noisy("hide"), frame("#f0c98a", 6, 20, 'stroke-dasharray="16 13"')),
        defs=noise("hide", 0.06, "#7a3f1e", "#99582f", 2),
    ),
    "Rust": Skin(
        "#b5622d",
        every=layered(noisy("rust"), rivets("#d99a6a", "#6a3319")),
        defs=noise("rust", 0.014, "#8a4420", "#d98a4a", 3, 7),
    ),
    "Steel": Skin("#b9c6d1", every=brushed),
    "Glass": Skin(
        "#bfe6f7", every=layered(sheen("#ffffff", 0.65), frame("#ffffff", 7, 14), frame("#7cc4e6", 4, 26))
    ),
    "Marble": Skin("#f4f1ec", every=veins),
    "Water": Skin("#9fe0fb", every=waves),
    "Gold": Skin(
        "#ffc41f", every=layered(sheen("#fff2a8", 0.75), frame("#d98f00", 6, 16), frame("#fff0a0", 3, 24))
    ),
}
