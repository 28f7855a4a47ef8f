from skins.canvas import *

SPRINKLES = ("#ff5c8a", "#ffd23f", "#4cc9f0", "#7bd95b", "#ffffff")


def sprinkles(face, edge=8):
    return "".join(
        turned(rect(x - 9, y - 3.5, 18, 7, SPRINKLES[i % 5], radius=3.5), i * 67 % 180, x, y)
        for i, (x, y) in enumerate(scatter(face, 38, 6, edge))
    )


def blocks(dark, light):
    """Four raised pieces of a bar."""
    piece = (
        rect(10, 10, 108, 108, light, radius=12)
        + path("M20 108V20H108", None, "#ffffff", 6, 'opacity=".35"')
        + rect(34, 34, 60, 60, dark, radius=8, more='opacity=".25"')
    )
    return "".join(moved(piece, x, y) for x in (0, 128) for y in (0, 128))


def grid(line, deep, step=64):
    holes = "".join(
        rect(x + 9, y + 9, step - 18, step - 18, deep, radius=9)
        + path(f"M{x + 13} {y + step - 15}V{y + 13}H{x + step - 15}", None, line, 5)
        for x in range(0, 256, step)
        for y in range(0, 256, step)
    )
    return lambda face: holes


def pleats(light, dark):
    return "".join(rect(x, 96, 16, 170, dark if x % 64 else light) for x in range(0, 256, 32))


def pinwheel(face):
    return spin(path("M128 128Q150 50 110 -60L190 -60Q190 60 128 128Z", "#ef3b57"), 6)


def chips(face):
    chip = "M-11 2L-5 -10L8 -9L12 3L3 11Z"
    crumbs = "".join(circle(x, y, 4, "#c98a45") for x, y in scatter(face, 24, 2, 6, 8))
    return crumbs + "".join(
        turned(moved(path(chip, "#5b3219"), x, y), i * 50, x, y)
        for i, (x, y) in enumerate(scatter(face, 62, 12, 16))
    )


def lattice(face):
    strips = "".join(rect(x, -60, 30, 380, "#eeb35c", "#c27f2c", 4) for x in range(-52, 300, 60))
    return turned(strips, 45) + turned(strips, -45)


swirl = "".join(
    circle(128, 128, r, "#ff9ec4" if i % 2 else "#ffb9d6", "#f283b0", 4)
    for i, r in enumerate((150, 112, 76, 42))
)
wrapper = (
    rect(0, 118, 256, 140, "#e23a3a")
    + path(
        "M0 118l16 14 16-14 16 14 16-14 16 14 16-14 16 14 16-14 16 14 16-14 16 14 16-14 16 14 16-14 16 14 16-14V104H0Z",
        "#f1f4f7",
    )
    + rect(0, 196, 256, 20, "#ffd23f")
)
drizzle = path(
    "M-8 96Q60 40 96 -8M-8 226Q130 150 226 -8M76 262Q200 190 262 84M206 262L262 206", None, "#f8e3c0", 6
)
cone = "".join(
    path(f"M{x} 262L{x + 200} 60M{x + 200} 262L{x} 60", None, "#b8732a", 7) for x in range(-200, 260, 50)
)
syrup = path("M62 40Q128 10 196 44Q236 120 200 196Q130 244 64 208Q14 130 62 40Z", "#a6521a") + rect(
    92, 92, 72, 72, "#ffe98a", radius=12
)
frosting = drips("#ffb9d6", 84) + path("M0 60Q64 84 128 60T256 60", None, "#f283b0", 5)
scoop = drips("#ff9db2", 92, 5)

SWEETS = {
    "Candy": Skin("#fff7f4", every=pinwheel),
    "Candybar": Skin(
        "#6a3a1c",
        top=blocks("#3d1d0c", "#7b4522"),
        bottom=rect(0, 0, 256, 256, "#e23a3a"),
        front=blocks("#3d1d0c", "#7b4522") + wrapper,
        side=blocks("#3d1d0c", "#7b4522") + wrapper,
        back=blocks("#3d1d0c", "#7b4522") + wrapper,
    ),
    "Chocolate": Skin("#5a2e16", every=lambda face: blocks("#3d1d0c", "#70401f") + drizzle),
    "Cookie": Skin("#e0a860", every=chips),
    "Cupcake": Skin(
        "#fff1f6",
        top=swirl + sprinkles(4),
        bottom=pleats("#7fd6ea", "#59b9d4"),
        **{s: pleats("#7fd6ea", "#a9e6f3") + frosting for s in ("front", "side", "back")},
    ),
    "Icecream": Skin(
        "#eab366",
        top=rect(0, 0, 256, 256, "#ff9db2") + sprinkles(4),
        bottom=cone,
        **{s: cone + scoop for s in ("front", "side", "back")},
    ),
    "Pie": Skin(
        "#c22a4e",
        every=lattice,
        bottom=rect(0, 0, 256, 256, "#e2a24c"),
        **{
            s: rect(0, 150, 256, 110, "#e2a24c")
            + "".join(path(f"M{x} 150V262", None, "#b8762a", 8) for x in range(16, 256, 32))
            for s in ("front", "side", "back")
        },
    ),
    "Waffle": Skin("#f0b455", every=grid("#b9742a", "#d8913a"), top=syrup),
}
