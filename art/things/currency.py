"""What a wallet holds: gems, coins, experience, free re-rolls, trophies."""

from kit import *
from treasure import arrows, coin, gem, small_die, star


@picture("currency/GemIcon.png", 192, view=(0, 24))
def gem_icon():
    gem()


@picture("currency/CoinIcon.png", 192, view="front")
def coin_icon():
    coin(turn=(0, 0, -24))


@picture("currency/TileUpgradeIcon.png", 128, view="front")
def upgrade_coin():
    coin(turn=(0, 0, -24))
    arrow = [(0, 0.62), (0.6, 0), (0.27, 0), (0.27, -0.52), (-0.27, -0.52), (-0.27, 0), (-0.6, 0)]
    plate(arrow, 0.2, (0.66, -1, -0.52), material=gloss("#ffffff"), bevel=0.14)
    plate(arrow, 0.3, (0.66, -1.15, -0.52), material=gloss("#1fc25c"), bevel=0.04)


@picture("currency/XPIcon.png", 128, view="front")
def experience():
    star()


@picture("currency/SwapIcon.png", 192, view=(0, 0), shadow=0.4)
def swap():
    """A die between two arrows that chase each other."""
    small_die((0, 0, 0), (28, -14, 36), size=1.12)
    arrows(1.02)


@picture("currency/CollectionLevelIcon.png", 128, view="front", shadow=0.4)
def collection_level():
    """A badge shaped like a die's face, with room for a number."""
    corner = [
        p
        for x, z, a in ((0.55, 0.55, 0), (-0.55, 0.55, 90), (-0.55, -0.55, 180), (0.55, -0.55, 270))
        for p in arc(0.38, a, a + 90, 8, (x, z))
    ]
    plate(corner, 0.3, material=metal(BRASS), bevel=0.08)
    plate(
        [(x * 0.8, z * 0.8) for x, z in corner],
        0.2,
        (0, -0.14, 0),
        material=gradient("#6a34d8", "#a779ff", -0.9, 0.9),
        bevel=0.05,
    )


@picture("currency/trophy_league.png", 192, view=(0, 8), shadow=0.4)
def trophy():
    gold = metal("#ffc619")
    cup = [
        (0, -0.2),
        (0.14, -0.2),
        (0.5, 0.1),
        (0.66, 0.5),
        (0.7, 0.9),
        (0.76, 0.96),
        (0.7, 1.0),
        (0.62, 0.95),
        (0.5, 0.5),
        (0, 0.3),
    ]
    lathe(cup, material=gold)
    lathe([(0, -0.62), (0.3, -0.6), (0.12, -0.44), (0.1, -0.3), (0.2, -0.16), (0, -0.16)], material=gold)
    cylinder(0.42, 0.26, (0, 0, -0.74), top=0.36, material=gloss("#8a4a22"), bevel=0.05)
    for side in (-1, 1):
        tube(
            [
                (side * x, 0, z)
                for x, z in ((0.6, 0.82), (0.98, 0.86), (1.0, 0.46), (0.74, 0.16), (0.46, 0.1))
            ],
            0.08,
            material=gold,
        )
    group([star("#ffffff")], (0, -0.68, 0.5), (-8, 0, 0), 0.3)


render_pictures()
