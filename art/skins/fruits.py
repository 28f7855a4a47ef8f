from skins.canvas import *


def speckled(colour, distance=26, size=3.4):
    return lambda face: "".join(circle(x, y, size, colour) for x, y in scatter(face, distance, 2))


def seeded(face):
    return "".join(
        path(f"M{x:.0f} {y - 9:.0f}c7 8 6 16 0 17c-6-1-7-9 0-17Z", "#ffd65a")
        for x, y in scatter(face, 36, 4, 8)
    )


def calyx(colour, dark, count=8):
    """Leaves round the stem, seen from above, and their tips hanging over the sides."""
    leaf = path("M128 128C96 92 98 44 128 6C158 44 160 92 128 128Z", colour) + path(
        "M128 112V40", None, dark, 5
    )
    top = spin(leaf, count, 22.5) + circle(128, 128, 17, dark)
    tips = "".join(
        path(f"M{x - 34} -6Q{x - 24} 34 {x} {52}Q{x + 24} 34 {x + 34} -6Z", colour) for x in (32, 128, 224)
    )
    return top, tips


def stem(leaf, dark):
    """A dimple with stem and two leaves, seen from above."""
    blade = path("M128 124Q92 76 128 10Q164 76 128 124Z", leaf) + path("M128 112V44", None, "#00000033", 5)
    return (
        oval(128, 128, 66, 60, dark, more='opacity=".18"')
        + blade
        + turned(blade, 100)
        + circle(128, 128, 17, "#7a4a22")
        + circle(123, 123, 7, "#b07a48")
    )


def sprig(leaf):
    """A small leaf for the back, between the pips."""
    return path("M128 176Q98 128 128 80Q158 128 128 176Z", leaf) + path("M128 188V112", None, "#00000033", 4)


def slice_of(flesh, light, pith, peel, parts=10):
    """A cut citrus fruit."""
    width = math.tan(math.pi / parts) * 100
    segment = f"M128 116Q{128 - width:.0f} 62 {128 - width * 0.86:.0f} 34Q128 12 {128 + width * 0.86:.0f} 34Q{128 + width:.0f} 62 128 116Z"
    shine = path("M128 92Q121 62 122 44", None, light, 6)
    cut = rect(12, 12, 232, 232, pith, radius=84) + spin(path(segment, flesh) + shine, parts)
    return dict(base=peel, every=lambda face: cut)


def apple(skin, shine, leaf, speck):
    glint = path("M34 190Q16 120 44 60", None, shine, 18, 'opacity=".35"')
    return Skin(
        skin, every=speckled(speck), front=glint, side=glint, back=sprig(leaf), top=stem(leaf, "#3b1d10")
    )


def kiwi(face):
    rays = spin(path("M128 128L118 40Q128 26 138 40Z", "#b5dd5b"), 14)
    seeds = "".join(oval(x, y, 4.5, 9, "#2b2113", a + 90) for x, y, a in around(62, 14, 13))
    return rect(10, 10, 236, 236, "#8cc63c", radius=88) + rays + seeds + circle(128, 128, 40, "#f1f3c4")


def melon_flesh(face):
    seeds = "".join(oval(x, y, 5.5, 9, "#3a1518", 20) for x, y in scatter(face, 44, 5, 44))
    return rect(8, 8, 240, 240, "#d8f0b0", radius=70) + rect(22, 22, 212, 212, "#f2505a", radius=58) + seeds


stripes = "".join(
    path(f"M{x} -6Q{x + 22} 32 {x - 4} 64T{x} 128T{x - 4} 192T{x} 262", None, "#1d6b34", 22)
    for x in (22, 92, 164, 234)
)
leaves, tips = calyx("#3fae49", "#277a34")

FRUITS = {
    "Strawberry": Skin("#e8324a", every=seeded, top=leaves, front=tips, side=tips, back=tips),
    "Lemon": Skin(**slice_of("#ffe24a", "#fff6b0", "#fffbe0", "#f7c815")),
    "Orange": Skin(**slice_of("#ff9a2e", "#ffc785", "#fff0d8", "#f27d0c")),
    "Grapefruit": Skin(**slice_of("#ff6b6b", "#ffa8a0", "#ffe9de", "#f9a13a")),
    "Greenapple": apple("#8ccf3f", "#ffffff", "#2f8f3a", "#c6ec8c"),
    "Redapple": apple("#d92b2f", "#ffffff", "#4fae3f", "#f0777a"),
    "Pear": apple("#d3d94a", "#ffffff", "#4f9a35", "#a9963a"),
    "Kiwi": Skin("#8a6238", every=kiwi),
    "Watermelon": Skin(
        "#4caf50", front=stripes, side=stripes, back=stripes, top=melon_flesh(4), bottom=melon_flesh(3)
    ),
}
