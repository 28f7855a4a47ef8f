"""Pictures of the limited offers: each feast as a small picture and, on a stage with treasure, as a large one."""

from emblems import festive
from emblems.festive import *

# name: (colour of the stage, rank of the chest)
OFFERS = {
    "Summer": ("#ffd98a", "silver"),
    "Vacations": ("#8fdcd6", "gold"),
    "Autumn": ("#e8a04a", "wood"),
    "Thanksgiving": ("#d98a4a", "gold"),
    "Halloween": ("#7a4fc0", "supergold"),
    "BlackFriday": ("#3a3a4a", "superdupergold"),
    "Christmas": ("#e8f2fb", "gold"),
    "ChristmasSnow": ("#d5eafb", "silver"),
    "Easter": ("#a5e08a", "supergold"),
    "Independence": ("#4a7fe0", "gold"),
    "LaborDay": ("#9fb3c6", "silver"),
    "MothersDay": ("#ffc0dc", "supergold"),
    "NewYear": ("#5a4fd0", "superdupergold"),
    "StPatricks": ("#5ac46a", "wood"),
    "Valentines": ("#ff9ab5", "gold"),
}


def hero(name):
    """Builds the feast's things and gives them as one group."""
    before = set(bpy.context.scene.objects)
    getattr(festive, name.lower())()
    return [thing for thing in bpy.context.scene.objects if thing not in before]


def small(name):
    hero(name)


def large(name):
    stage, rank = OFFERS[name]
    lathe(
        [(0, 0), (2.55, 0), (2.6, -0.06), (2.6, -0.24), (2.5, -0.3), (0, -0.3)], material=gloss(stage, 0.4), sides=128
    ).scale = (1.12, 0.62, 1)
    group(hero(name), (-1.1, 0.2, 0), (0, 0, -6), 1.02)
    before = set(bpy.context.scene.objects)
    filled_chest(rank, mixed(0.32))
    group([thing for thing in bpy.context.scene.objects if thing not in before], (1.35, 0.25, 0), (0, 0, 14), 0.92)
    small_die((0.42, -1.05, 0.25), (0, 0, 24), size=0.5)
    for at, turn, size in (
        ((1.2, -1.1, 0.2), (60, 0, 20), 0.3),
        ((-0.25, -1.3, 0.18), (64, 0, -30), 0.26),
        ((2.25, -0.75, 0.2), (60, 0, -20), 0.28),
    ):
        gem(at, turn, size)
    for at, turn in (((1.75, -1.05, 0.3), (-14, 0, -16)), ((0.85, -1.3, 0.06), (-90, 0, 0))):
        coin(at, turn, 0.3)


for name in OFFERS:
    picture(f"shop/LTO/{name}.png", 192, view=(-10, 14), margin=0.02, shadow=0.45, samples=128)(
        lambda name=name: small(name)
    )
    picture(f"LTO/pop_up/{name}.png", 720, 450, view=(-4, 17), margin=0.01, shadow=0.45, samples=128, colours=200)(
        lambda name=name: large(name)
    )

render_pictures()
