"""What the shop sells: heaps that grow with the price."""

from kit import *
from treasure import *


def sack(colour, z=0.0):
    """An open bag tied with a cord."""
    cloth = gloss(colour, 0.6)
    bag = [
        (0, 0),
        (0.7, 0),
        (1.02, 0.3),
        (1.08, 0.7),
        (0.86, 1.15),
        (0.66, 1.36),
        (0.82, 1.62),
        (0.74, 1.62),
        (0.58, 1.4),
        (0, 1.38),
    ]
    lathe(bag, (0, 0, z), material=cloth).modifiers.new("round", "SUBSURF").render_levels = 2
    ring(0.68, 0.07, (0, 0, z + 1.36), material=gloss("#ffd04a"))


def item(name, **how):
    return picture(f"shop/items/{name}.png", 256, **{"margin": 0.02, "shadow": 0.45, "samples": 128, **how})


@item("e_iap_gems_01", view=(0, 20))
def gems_1():
    gem((-0.8, 0.5, 0.3), (0, -14, 0), 0.8)
    gem((0.8, 0.5, 0.3), (0, 14, 0), 0.8)
    gem((0, -0.6, 0), (0, 0, 0), 1)


@item("e_iap_gems_02")
def gems_2():
    heap(loose_gem(0.62), 11, 1.25, steep=0.8)


@item("e_iap_gems_03")
def gems_3():
    sack("#3c86d8")
    heap(loose_gem(0.4), 10, 0.62, (0, 0, 1.45), 0.7)
    for place, turn in (((1.25, -0.5, 0.25), (60, 10, 30)), ((-1.1, -0.8, 0.25), (64, -8, -30))):
        gem(place, turn, 0.42)


@item("e_iap_gems_04")
def gems_4():
    filled_chest("wood", loose_gem(0.32))


@item("e_iap_gems_05")
def gems_5():
    filled_chest("gold", loose_gem(0.32))
    gem((-0.5, -1.15, 0.2), (62, 0, 20), 0.36)
    gem((1.25, -0.6, 0.2), (62, 0, -20), 0.32)


@item("e_iap_gems_06")
def gems_6():
    filled_chest("supergold", loose_gem(0.36), 40)
    for i, (x, y) in enumerate(
        ((-1.3, -0.5), (-0.9, -1.0), (-0.25, -1.2), (0.45, -1.15), (1.1, -0.95), (1.4, -0.4))
    ):
        gem((x, y, 0.22), (58 + i * 4, 0, i * 50), 0.38)


@item("e_shop_coins_01")
def coins_1():
    stack(0, 0, 3)
    coin((0.35, -0.75, 0.45), (-12, 0, -18), 0.62)


@item("e_shop_coins_02")
def coins_2():
    for x, y, count in ((-0.85, 0.3, 4), (0.45, 0.5, 7), (0.1, -0.72, 3)):
        stack(x, y, count)
    coin((1.15, -0.7, 0.5), (-14, 0, -20), 0.6)


@item("e_shop_coins_03")
def coins_3():
    filled_chest("gold", loose_coin(0.44), 19)
    stack(1.35, -0.55, 2)
    coin((-0.5, -1.1, 0.35), (-14, 0, -12), 0.42)


@item("e_shop_swap_01", view="desk")
def swap_1():
    small_die((0, 0, 0), (24, 0, 34))
    arrows(1.1)


@item("e_shop_swap_02", view="desk")
def swap_2():
    small_die((-0.58, 0, -0.35), (0, 0, 28))
    small_die((0.62, -0.1, -0.35), (0, 90, -24), "#ff5050", "#ffffff")
    small_die((0.02, -0.1, 0.67), (0, -90, 12), "#3a94ee", "#ffffff")
    arrows(1.62, 0.1)


@item("e_shop_swap_03")
def swap_3():
    """A leather cup that pours out dice."""
    leather = gloss("#a4582a", 0.45)
    cup = [
        (0, 0),
        (0.86, 0),
        (0.92, 0.1),
        (1.05, 1.9),
        (1.13, 2.0),
        (1.05, 2.08),
        (0.96, 2.0),
        (0.86, 0.3),
        (0, 0.3),
    ]
    group(
        [
            lathe(cup, material=leather),
            ring(0.95, 0.07, (0, 0, 0.4), material=metal(BRASS)),
            ring(1.03, 0.07, (0, 0, 1.6), material=metal(BRASS)),
        ],
        (0.35, 0.75, 0.62),
        (62, 0, -40),
    )
    dice = (
        ((-1.5, -0.5, 0.45), (0, 0, 20), "#ffffff", DEEP),
        ((-0.75, -1.45, 0.45), (0, 90, -25), "#ff5050", "#ffffff"),
        ((0.5, -1.5, 0.45), (90, 0, 30), "#3a94ee", "#ffffff"),
        ((-0.85, -0.6, 1.32), (20, 60, 10), "#ffc928", DEEP),
        ((1.5, -1.1, 0.45), (0, 0, -12), "#2fc267", "#ffffff"),
    )
    for at, turn, body, pips in dice:
        small_die(at, turn, body, pips, 0.9)


@item("e_iap_starter_pack")
def starter():
    filled_chest("silver", mixed(0.32))
    small_die((-0.35, -1.3, 0.36), (0, 0, 24), size=0.72)
    small_die((0.62, -1.15, 0.36), (0, 90, -14), "#ff5050", "#ffffff", 0.72)


@item("e_iap_basic_bundle_01")
def bundle_1():
    sack("#e2534a")
    heap(mixed(0.4), 10, 0.62, (0, 0, 1.45), 0.7)
    small_die((1.0, -1.0, 0.36), (0, 0, 20), size=0.75)
    coin((-0.75, -1.15, 0.42), (-14, 0, -14), 0.45)


@item("e_iap_basic_bundle_02", view="desk")
def bundle_2():
    no_ads((0, 0.6, 1.15), 1.1)
    heap(loose_gem(0.46), 10, 1.35, (0, -0.6, 0), 0.25, 0.45)


@item("e_iap_basic_bundle_03")
def bundle_3():
    filled_chest("superdupergold", mixed(0.34), 40)
    no_ads((-1.35, -0.95, 0.62), 0.58)
    small_die((0.0, -1.35, 0.36), (0, 0, 24), size=0.72)
    stack(1.2, -0.95, 3)


render_pictures()
