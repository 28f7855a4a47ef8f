from skins.animals import eyes, muzzle, smile
from skins.canvas import *

RAINBOW = ("#ef4444", "#ff9a2e", "#ffd93b", "#35c46a", "#3b9be8", "#8b5cf6")


def arches(face):
    bows = "".join(circle(128, 236, 206 - i * 27, colour) for i, colour in enumerate(RAINBOW)) + circle(
        128, 236, 44, "#bfe9ff"
    )
    cloud = "".join(circle(x, y, r, "#ffffff") for x, y, r in ((10, 236, 40), (52, 246, 30), (0, 200, 24)))
    return bows + mirror(cloud)


def blossom(face):
    petal = oval(128, 62, 36, 52, "#ffffff") + path("M128 96V50", None, "#ffc2da", 6)
    buds = "".join(circle(x, y, 9, "#ffd23f") for x in (22, 234) for y in (22, 234))
    return spin(petal, 6) + circle(128, 128, 38, "#ffd23f") + buds


def facets(face):
    corners = [(x, y) for x, y, _ in around(74, 8, 22.5)]
    rim = [(0, 0), (128, 0), (256, 0), (256, 128), (256, 256), (128, 256), (0, 256), (0, 128)]
    rim = rim[4:] + rim[:4]
    tones = ("#8b3df0", "#a35cff", "#7428d8", "#b980ff", "#9a4df7", "#6a1fce", "#c496ff", "#8130e6")
    drawn = ""
    for i in range(8):
        a, b = corners[i], corners[(i + 1) % 8]
        near = sorted(rim, key=lambda p: math.dist(p, ((a[0] + b[0]) / 2, (a[1] + b[1]) / 2)))[0]
        after = sorted(rim, key=lambda p: math.dist(p, (128 + (b[0] - 128) * 2, 128 + (b[1] - 128) * 2)))[:2]
        drawn += polygon([a, b, near], tones[i]) + polygon([b, *after], tones[(i + 3) % 8])
    return (
        drawn + polygon(corners, "#b57bff") + path("M84 108L108 84H150", None, "#ffffff", 8, 'opacity=".8"')
    )


def knit(face):
    """Rows of knitted stitches with a pattern band."""
    drawn = ""
    for row in range(-1, 11):
        colour = {2: "#ffffff", 4: "#ffffff", 3: "#ffd23f", 7: "#ffffff"}.get(row, "#f0625d")
        for x in range(0, 256, 32):
            y = row * 26
            drawn += path(
                f"M{x + 2} {y}Q{x + 14} {y + 8} {x + 15} {y + 32}Q{x + 2} {y + 24} {x + 2} {y}Z", colour
            )
            drawn += path(
                f"M{x + 30} {y}Q{x + 18} {y + 8} {x + 17} {y + 32}Q{x + 30} {y + 24} {x + 30} {y}Z", colour
            )
    return drawn


bear_ears = mirror(circle(24, 22, 46, "#8a522b") + circle(24, 22, 26, "#f2bd8a"))

PREMIUM = {
    "Bear": Skin(
        "#b8743c",
        front=bear_ears + muzzle("#f6d6ad", 66, 54, 152) + eyes(62, 96, 16) + smile(),
        top=mirror(circle(24, 234, 46, "#8a522b")),
    ),
    "Flower": Skin("#ff8fb8", every=blossom),
    "Gem": Skin("#7a2ae0", every=facets),
    "Rainbow": Skin("#bfe9ff", every=arches),
    "Wool": Skin("#c23c3c", every=knit),
}
RAINBOWS = {
    "Rainbow": Skin(
        "#ffffff",
        every=lambda face: "".join(
            path(
                f"M{-300 + i * 64 + face * 64} 262L{i * 64 + face * 64} -6h70L{-230 + i * 64 + face * 64} 262Z",
                RAINBOW[i % 6],
            )
            for i in range(-6, 8)
        ),
    ),
}
