from skins.canvas import *


def stitches(curve, points, colour, thread="#c62828"):
    marks = "".join(
        turned(path(f"M{x - 11} {y + 6}L{x} {y - 4}L{x + 11} {y + 6}", None, thread, 8), a, x, y)
        for x, y, a in points
    )
    return path(curve, None, colour, 4) + marks


left_seam = [
    (24 + 30 * math.sin(math.radians(t)), 12 + 232 * t / 180, 22 * math.cos(math.radians(t)))
    for t in range(8, 180, 21)
]
baseball = mirror(stitches("M24 -4Q84 128 24 260", left_seam, "#e8ddd0"))
basket = path("M128 -4V260M-4 128H260M26 -4Q92 128 26 260M230 -4Q164 128 230 260", None, "#3b1d0f", 9)
laces = path("M128 54V202", None, "#ffffff", 10) + "".join(
    path(f"M104 {y}H152", None, "#ffffff", 11) for y in (66, 92, 164, 190)
)
bands = rect(0, 18, 256, 24, "#ffffff") + rect(0, 214, 256, 24, "#ffffff")
tennis = path("M-4 44Q128 92 128 -4M260 212Q128 164 128 260", None, "#ffffff", 14) + path(
    "M-4 200Q70 190 58 260", None, "#ffffff", 14
)


def fuzz(face):
    return "".join(circle(x, y, 3, "#c2d92a") for x, y in scatter(face, 17, 0, 2))


def soccer(face):
    """A black patch in the middle, seams to the corners, more patches on the edges."""
    five = [(x, y) for x, y, _ in around(42, 5, -90)]
    seams = "".join(
        path(f"M{x:.0f} {y:.0f}L{128 + (x - 128) * 2.2:.0f} {128 + (y - 128) * 2.2:.0f}", None, "#9aa4ae", 5)
        for x, y in five
    )
    corners = "".join(circle(x, y, 40, "#232a33") for x in (0, 256) for y in (0, 256))
    return seams + corners + polygon(five, "#232a33", "#232a33", 8)


def volley(face):
    """Three panels of three stripes, turned from face to face."""
    stripes = "".join(
        rect(0, y, 256, 86, colour) for y, colour in ((0, "#ffd23c"), (86, "#fffdf6"), (172, "#2f74d0"))
    )
    seams = path("M0 86H256M0 172H256", None, "#1d3f66", 5)
    return turned(stripes + seams, 90 if face in (1, 3, 6) else 0)


SPORTS = {
    "Tennis": Skin("#d9ee3f", every=lambda face: fuzz(face) + tennis),
    "Soccer": Skin("#ffffff", every=soccer),
    "Basketball": Skin("#f0822a", every=lambda face: basket),
    "Baseball": Skin("#fffaf2", every=lambda face: baseball),
    "Volleyball": Skin("#fffdf6", every=volley),
    "Football": Skin("#8f4a22", every=lambda face: bands, top=laces, front=laces),
}
