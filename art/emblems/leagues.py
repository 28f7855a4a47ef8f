"""The shields and trophies of the thirteen leagues: four metals with three ranks each, and the champion."""

from emblems.ornaments import *

BIRCH, COPPER, SILVER, GOLD = "#d9a66b", "#d2703a", "#b9cadc", "#ffc21a"

# name of the league: metal of the rim, colours of the face, colour of the gems
TIERS = {
    "Beginner": (BIRCH, "#55b274", "#2e8a52", "#ffe9b0"),
    "Rookie": (COPPER, "#35b3bf", "#187f8e", "#9ff0ff"),
    "Professional": (SILVER, "#4a8cf0", "#2758bd", "#7fd0ff"),
    "Genius": (GOLD, "#9a62f5", "#6a2fd0", "#ff8af0"),
    "Champion": (GOLD, "#f5515c", "#c41f36", "#ff5a5a"),
}


def tier_metal(tier):
    return gloss(BIRCH, 0.4) if tier == "Beginner" else metal(TIERS[tier][0])


def division(tier, rank):
    _, light, dark, jewel = TIERS[tier]
    rim, gem = tier_metal(tier), gloss(jewel, 0.12)
    leaves = gloss("#4cc36a") if tier == "Beginner" else rim
    shield(rim, gloss(light), gloss(dark))
    if tier == "Champion":
        for side in (1, -1):
            wing((side * 0.78, 0.2, 0.3), side, rim, 4, 0.85)
        flat_crown(0.8, (0, -0.16, 0.98), rim, gem)
        laurel(1.14, leaves, 5, -72, 0, 0.4)
        studs(gem, 0.07, 10)
        counting_die(6, (0, -0.35, -1.0), 0.52, metal(GOLD), gloss("#7a1020"))
        return
    if tier in ("Beginner", "Rookie"):
        studs(metal(STEEL if tier == "Beginner" else BRASS), 0.05)
    else:
        studs(gem, 0.06 if tier == "Professional" else 0.075, 10)
    if rank >= 2:
        laurel(1.1, leaves, 5, -70, 4, 0.38)
    if rank == 3:
        star(at=(0, -0.3, 0.98), size=0.36)
    counting_die(rank, (0, -0.35, -1.0), 0.52, gloss("#ffffff"), gloss(DEEP))


def trophy(tier, rank):
    _, light, dark, jewel = TIERS[tier]
    cup, enamel, gem = tier_metal(tier), gloss(light), gloss(jewel, 0.12)
    champion = tier == "Champion"
    size = 1.08 if champion else (0.84, 0.94, 0.98)[rank - 1]
    things = [
        cylinder(0.62, 0.3, (0, 0, 0.15), material=gloss(dark), bevel=0.06, top=0.54),
        box(0.5, 0.06, 0.15, (0, -0.585, 0.15), (-14, 0, 0), cup, 0.02),
        lathe(
            [
                (0, 0.3),
                (0.46, 0.3),
                (0.46, 0.36),
                *bezier((0.4, 0.4), (0.2, 0.46), (0.1, 0.52), (0.1, 0.72), 8),
                (0.1, 0.72),
            ],
            material=cup,
            bevel=0.015,
        ),
        ring(0.11, 0.06, (0, 0, 0.72), material=cup),
        lathe(
            [(0.1, 0.76), *bezier((0.12, 0.78), (0.62, 0.84), (0.68, 1.2), (0.74, 1.72), 20), (0.74, 1.72)],
            material=cup,
        ),
        ring(0.74, 0.055, (0, 0, 1.72), material=cup),
        cylinder(0.72, 0.04, (0, 0, 1.69), material=gloss(dark), bevel=0),
        lathe([(0.675, 1.2), (0.725, 1.24), (0.755, 1.5), (0.725, 1.52)], material=enamel),
    ]
    for angle in (-125, -90, -55):
        x, y = math.cos(math.radians(angle)), math.sin(math.radians(angle))
        things.append(ball(0.075, (0.735 * x, 0.735 * y, 1.37), material=gem))
    if rank != 1:
        for side in (1, -1):
            bow = [(0.7, 1.6), (1.0, 1.62), (1.12, 1.38), (0.94, 1.1), (0.6, 1.0)]
            things.append(tube([(side * x, 0, z) for x, z in bow], 0.065, material=cup))
    if rank == 3:
        things.append(lathe([*bezier((0.72, 1.76), (0.66, 1.98), (0.3, 2.06), (0, 2.1), 12), (0, 2.1)], material=cup))
        things.append(ball(0.09, (0, 0, 2.12), material=gem))
        things.append(star(at=(0, 0, 2.42), size=0.32))
    if champion:
        before = set(bpy.context.scene.objects)
        flat_crown(0.8, (0, 0, 1.86), cup, gem)
        for side in (1, -1):
            wing((side * 0.7, 0.1, 1.55), side, cup, 4, 0.72)
        things += set(bpy.context.scene.objects) - before
    group(things, (0, 0, -1.2), scale=size)


LEAGUES = [(tier, rank) for tier in list(TIERS)[:-1] for rank in (1, 2, 3)] + [("Champion", "")]
for folder, draw, view, size in (("Divisions", division, "front", 336), ("Trophies", trophy, (0, 12), 216)):
    for league in LEAGUES:
        picture(
            f"Leagues/{folder}/{league[0]}{league[1]}.png",
            size,
            view=view,
            span=3.1,
            centre=(0, 0, 0),
            shadow=0.45,
            samples=96,
        )(lambda draw=draw, league=league: draw(*league))


@picture("common/LeaguesIcon.png", 144, view=(0, 12), shadow=0.45)
def leagues_icon():
    trophy("Genius", 2)


render_pictures()
