"""Cube-shaped animals. The single pip of the front is the nose."""

from skins.canvas import *


def eyes(x=66, y=88, size=17, iris="#2a1a12"):
    return mirror(circle(x, y, size, iris) + circle(x - size * 0.3, y - size * 0.35, size * 0.36, "#ffffff"))


def blush(colour="#ff7f8f", y=138, x=40):
    return mirror(oval(x, y, 20, 13, colour, more='opacity=".6"'))


def smile(colour="#3a2118", y=164):
    return path(f"M128 {y}v10M92 {y + 8}Q100 {y + 34} 128 {y + 12}Q156 {y + 34} 164 {y + 8}", None, colour, 7)


def whiskers(colour):
    return mirror(path("M62 158L14 148M62 172L14 178", None, colour, 5))


def muzzle(colour, wide=70, high=52, y=150):
    return oval(128, y, wide, high, colour)


def stripes(colour):
    """Three tapered stripes from the upper edge."""
    return "".join(
        path(f"M{x - 13} -4H{x + 13}L{x} {low}Z", colour) for x, low in ((86, 40), (128, 58), (170, 40))
    )


def ears(outer, inner):
    """Pointed ears on the front's upper corners."""
    return mirror(path("M-4 -4H86Q62 40 -4 66Z", outer) + path("M8 4H58Q42 28 8 42Z", inner))


def flaps(colour):
    """Hanging ears on a side."""
    return path("M48 -4H208Q224 120 170 164Q128 188 86 164Q32 120 48 -4Z", colour)


def patches(colour):
    """A few large patches between the pips."""
    return lambda face: "".join(
        blob(x, y, 34, i, colour) for i, (x, y) in enumerate(scatter(face, 96, 16, -14, 4))
    )


def curls(light, line):
    """Wool: rows of overlapping locks."""
    rows = []
    for row in range(6):
        for column in range(7):
            x, y = column * 44 - 8 + (row % 2) * 22, row * 50 + 4
            rows.append(circle(x, y, 30, light, line, 5))
    return "".join(reversed(rows))


def tail(colour):
    return path("M128 236Q92 190 128 150T128 64", None, colour, 22)


paw = "".join(
    oval(x, y, 11, 14, "#00000022", t)
    for x, y, t in ((100, 96, -20), (120, 80, -6), (140, 80, 6), (160, 96, 20))
)
paw = moved(paw + oval(130, 128, 25, 20, "#00000022"), -2, 20)

dog_spot = path("M150 -4H262V120Q214 150 168 126Q132 80 150 -4Z", "#9a5b2c")
comb = "".join(circle(128, y, 26, "#e0323c") for y in range(-4, 261, 44))
mane = path("M100 -4H156Q172 60 150 128T156 262H100Q84 190 104 128T100 -4Z", "#4a2613")

ANIMALS = {
    "Cat": Skin(
        "#f7a53c",
        front=ears("#e08522", "#ffc0b0")
        + stripes("#d9771b")
        + muzzle("#fff0dc")
        + whiskers("#b5621a")
        + eyes(iris="#25602f")
        + smile(),
        side=stripes("#d9771b"),
        back=tail("#d9771b"),
        top=turned(stripes("#d9771b"), 180) + stripes("#d9771b"),
        bottom=paw,
    ),
    "Dog": Skin(
        "#efc592",
        front=dog_spot
        + muzzle("#fff6ea", 72, 56)
        + path("M108 186H148V214Q128 238 108 214Z", "#ff7d92")
        + eyes()
        + smile(),
        side=flaps("#9a5b2c"),
        back=tail("#9a5b2c"),
        top=blob(128, 128, 40, 3, "#9a5b2c"),
        bottom=paw,
    ),
    "Mouse": Skin(
        "#bcc5d3",
        front=mirror(circle(26, 26, 52, "#98a3b5") + circle(26, 26, 32, "#ffb7c6"))
        + muzzle("#e6ebf2", 60, 42, 148)
        + whiskers("#7d889b")
        + eyes(72, 100, 15)
        + smile(y=160),
        back=path("M128 240Q84 196 128 158T128 78", None, "#f096ab", 13),
        bottom=paw,
        top=mirror(circle(20, 236, 56, "#98a3b5") + circle(20, 236, 34, "#ffb7c6")),
    ),
    "Pig": Skin(
        "#ffb0c0",
        front=ears("#f78aa3", "#e96a88")
        + oval(128, 130, 62, 48, "#ff8aa5")
        + eyes(60, 78, 14)
        + blush("#ff6f8d", 150)
        + path("M92 198Q128 226 164 198", None, "#a62c55", 7),
        back=path(
            "M128 176C92 176 96 122 130 128C160 134 146 168 126 158C104 146 128 96 150 92",
            None,
            "#ee7592",
            13,
        ),
        top=oval(128, 128, 36, 20, "#f98fa8"),
    ),
    "Chick": Skin(
        "#ffd944",
        front=path("M128 84L186 128L128 172L70 128Z", "#ff9a1f") + eyes(52, 88, 16) + blush("#ff9d4a", 150),
        side=path("M56 92Q150 80 204 128Q170 196 96 182Q52 160 56 92Z", "#f7bf1d"),
        top=spin(path("M128 128Q112 96 128 62Q144 96 128 128Z", "#f3ad10"), 5),
        back=path("M92 200Q128 130 164 200Z", "#f7bf1d"),
    ),
    "Chicken": Skin(
        "#fff8ee",
        front=path("M128 84L184 128L128 170L72 128Z", "#ffab24")
        + mirror(path("M124 168Q96 180 108 214Q124 226 126 196Z", "#e0323c"))
        + "".join(circle(x, 2, 26, "#e0323c") for x in (92, 128, 164))
        + eyes(52, 92, 15),
        side=path("M52 88Q156 70 210 128Q170 206 92 190Q44 164 52 88Z", "#e9dcc8")
        + path("M104 150Q150 160 182 132", None, "#cdbda4", 7),
        top=comb,
        back=path("M76 220Q84 120 128 60Q172 120 180 220Z", "#e9dcc8"),
    ),
    "Cow": Skin(
        "#fffaf2",
        every=patches("#b98765"),
        front=mirror(path("M-4 -4H90Q100 60 60 112Q20 120 -4 96Z", "#b98765"))
        + rect(92, -4, 72, 262, "#fffaf2")
        + oval(128, 150, 84, 60, "#ffb9c2")
        + eyes(62, 78, 16)
        + path("M88 186Q128 212 168 186", None, "#8a4a55", 7),
    ),
    "Horse": Skin(
        "#c98450",
        front=ears("#a4622f", "#e8b58a")
        + path("M98 -4H158L166 128H90Z", "#fff1dd")
        + path("M88 -4H168Q160 44 134 74Q124 40 108 58Q94 30 88 -4Z", "#4a2613")
        + oval(128, 168, 78, 74, "#e8b58a")
        + mirror(oval(88, 176, 9, 14, "#8a5230", 20))
        + eyes(50, 92, 16)
        + path("M92 212Q128 228 164 212", None, "#5a2c14", 7),
        side=path("M-4 -4H262V30Q196 70 128 40T-4 44Z", "#4a2613"),
        top=mane,
        back=mane,
        bottom=path("M70 206Q40 60 128 56Q216 60 186 206", None, "#8a949e", 24),
    ),
    "Sheep": Skin(
        "#fffaf0",
        every=lambda face: curls("#fffaf0", "#e2d4bf"),
        front=rect(48, 54, 160, 172, "#f3cda8", radius=74)
        + "".join(circle(x, 52, 29, "#fffaf0", "#e2d4bf", 5) for x in (72, 184, 128))
        + eyes(84, 112, 14)
        + blush("#ff9d8f", 150, 74)
        + smile(y=162),
    ),
}
