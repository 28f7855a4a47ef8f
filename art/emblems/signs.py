"""The no-ads sign, and the pictures of the partner's card and pop-up."""

from emblems.props import *

MINT = "#2fc98a"


@picture("shop/AdsFree.png", 240, view=(-8, 6), shadow=0.45, samples=320)
def ads_free():
    no_ads((0, 0, 0))


def partner_mark(at=(0, 0, 0), size=1.0):
    """A neutral mark: a coin on a leaf-green tile."""
    tile = [box(2, 0.4, 2, material=gloss(MINT, 0.25), bevel=0.3), coin((0, -0.24, 0), size=0.72)]
    return group(tile, at, scale=size)


@picture("freecash/freecashlogo_icon.png", 144, view=(-6, 6), shadow=0.4)
def partner_icon():
    partner_mark()


@picture("freecash/logo_freecash.png", 480, 160, view=(0, 4), shadow=0.4)
def partner_logo():
    """The mark among coins, in place of a wordmark."""
    partner_mark()
    for side in (1, -1):
        for i in range(3):
            coin((side * (1.62 + 0.92 * i), 0.1 * i, -0.1 * i), (0, 0, side * -16), 0.52 - 0.07 * i)


@picture("freecash/bonusBOX.png", 256, view=(-20, 20), shadow=0.45)
def bonus_box():
    present((0, 0, 0), 1, MINT, "#ffd04a", 6)
    for at, turn, size in (((-0.62, -0.55, 0.13), (60, 0, 20), 0.17), ((0.72, -0.42, 0.13), (64, 0, -20), 0.15)):
        gem(at, turn, size)
    coin((0.28, -0.78, 0.17), (-14, 0, -10), 0.18)


def card(at, turn, colour, band):
    parts = [
        box(2.2, 0.07, 1.4, material=gloss(colour, 0.2), bevel=0.03),
        box(2.2, 0.075, 0.24, (0, -0.004, 0.36), material=gloss(band), bevel=0.01),
        box(0.4, 0.08, 0.3, (-0.72, -0.01, -0.06), material=metal(BRASS), bevel=0.03),
    ]
    parts += [
        box(0.36, 0.08, 0.09, (-0.74 + 0.48 * i, -0.01, -0.44), material=gloss("#ffffff"), bevel=0.02) for i in range(4)
    ]
    return group(parts, at, turn)


@picture("freecash/CreditCards.png", 256, view=(-10, 10), shadow=0.45)
def payment_cards():
    card((0.2, 0.3, 0.42), (0, 14, 0), "#8b5cf6", "#4f2aa8")
    card((-0.1, 0, 0), (0, -8, 0), "#3f93e8", "#1d4f94")
    coin((0.92, -0.28, -0.52), (-6, 0, -12), 0.46)


@picture("freecash/ReRollIcon.png", 256, view="front", shadow=0.45)
def re_roll():
    small_die((0, 0, 0), (28, -14, 36), "#ff5050", "#ffffff")
    arrows(1.1)


render_pictures()
