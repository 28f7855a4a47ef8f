"""The game's logo and its icon: a little ship whose cabin is a die."""

from emblems.ornaments import *


def sail(width, height, at, colours):
    """Striped cloth that bulges towards the viewer, fuller at its foot."""
    steps, points, faces = 20, [], []
    for row in range(steps + 1):
        v = row / steps
        for column in range(steps + 1):
            u = column / steps
            half = width / 2 * (1 - 0.28 * v)
            belly = math.sin(math.pi * u) * math.sin(math.pi * (0.12 + 0.8 * v))
            points.append(
                ((2 * u - 1) * half, -0.42 * width * belly, height * v - 0.1 * math.sin(math.pi * u) * (1 - v))
            )
    for row in range(steps):
        for column in range(steps):
            i = row * (steps + 1) + column
            faces.append((i, i + 1, i + steps + 2, i + steps + 1))
    cloth = mesh(points, faces, at, material=gloss(colours[0], 0.5))
    cloth.data.materials.append(gloss(colours[1], 0.5))
    for index, face in enumerate(cloth.data.polygons):
        face.material_index = index % steps // 4 % 2
    cloth.modifiers.new("cloth", "SOLIDIFY").thickness = 0.05
    return cloth


def die_ship(at=(0, 0, 0), turn=(0, 0, 0), size=1.0):
    """A coral hull with a die for a cabin, a striped sail and a pennant."""
    hull_side = [
        *bezier((-1.5, 0.62), (-1.3, 0.2), (-0.6, 0.22), (0, 0.22)),
        *bezier((0, 0.22), (0.7, 0.22), (1.3, 0.26), (1.62, 0.78)),
        *bezier((1.62, 0.78), (1.5, -0.1), (1.2, -0.55), (0.7, -0.55)),
        *bezier((0.7, -0.55), (0, -0.58), (-0.5, -0.55), (-0.9, -0.5)),
        *bezier((-0.9, -0.5), (-1.3, -0.4), (-1.45, 0.1), (-1.5, 0.62)),
    ]
    parts = [
        plate(hull_side, 0.9, material=gloss("#ee4444", 0.25), bevel=0.16),
        tube([(x, -0.42, y + 0.02) for x, y in hull_side[:33:4]], 0.1, material=gloss("#fff6e3", 0.3)),
        *[ring(0.13, 0.045, (x, -0.5, -0.1), (90, 0, 0), metal(BRASS)) for x in (-0.75, -0.05, 0.65)],
        *[
            ball(0.13, (x, -0.44, -0.1), material=gloss("#2f6f9f", 0.1), scale=(1, 0.4, 1))
            for x in (-0.75, -0.05, 0.65)
        ],
        group(die(gloss("#f3f7fb", 0.25), gloss(DEEP)), (-0.1, 0, 0.92), (0, 0, -115), 1.3),
        cylinder(0.07, 1.7, (-0.1, 0, 2.2), material=gloss(WOOD), bevel=0.02),
        ball(0.12, (-0.1, 0, 3.08), material=metal(BRASS)),
        sail(2.3, 1.15, (-0.1, -0.12, 1.72), ("#fffaf0", "#4d9be0")),
        tube([(-1.32, -0.14, 1.74), (1.12, -0.14, 1.74)], 0.05, material=gloss(WOOD), round=False),
        tube([(-1.02, -0.14, 2.87), (0.82, -0.14, 2.87)], 0.05, material=gloss(WOOD), round=False),
        plate(
            [(0, 0.2), (0.42, 0.28), (0.95, 0.1), (0.42, 0.0), (0, -0.14)],
            0.08,
            (-0.05, 0.1, 3.0),
            material=gloss("#ffb400"),
            bevel=0.03,
        ),
    ]
    return group(parts, at, turn, size)


def wave(width, at, colour, height=0.28, crests=4, depth=0.3, deep=1.0):
    crest = [(width * (i / 96 - 0.5), height * abs(math.sin(math.pi * crests * i / 96)) ** 0.8) for i in range(97)]
    return plate(crest + [(width / 2, -deep), (-width / 2, -deep)], depth, at, material=gloss(colour, 0.25), bevel=0.04)


def wordmark():
    """The name on a gentle arc; its two o are life rings."""
    x, placed = 0, []
    for letter in "Vennmoor":
        data = bpy.data.curves.new("probe", "FONT")
        data.body, data.size, data.font = letter, 1, bpy.data.fonts.load(FONT, check_existing=True)
        probe = bpy.data.objects.new("probe", data)
        bpy.context.scene.collection.objects.link(probe)
        bpy.context.view_layer.update()
        wide = probe.dimensions.x
        bpy.data.objects.remove(probe)
        placed.append((letter, x + wide / 2))
        x += wide + 0.07
    ink, face = gloss("#173a5a"), gradient("#ffb31a", "#ffffff", 0.02, 0.4, "Y", Roughness=0.25)
    for letter, centre in placed:
        across = (centre - x / 2) / (x / 2)
        at, lean = (centre - x / 2, 0, -0.2 * across * across), 7 * across
        if letter == "o":
            middle = (at[0], 0, at[2] + 0.27)
            ring(0.215, 0.165, (middle[0], 0.2, middle[2]), (90, 0, 0), ink)
            buoy = ring(0.215, 0.092, middle, (90, 0, 0), gloss("#fffdf2", 0.25), 96)
            painted(buoy, gloss(CORAL, 0.25), lambda angle: (angle - 29) % 90 < 32)
            continue
        for y, depth, bevel, paint in ((0.16, 0.2, 0.075, ink), (-0.05, 0.16, 0.006, face)):
            sign = letters(letter, 1.0, depth, (at[0], y, at[2]), (90, lean, 0), paint, bevel, FONT)
            sign.data.align_y = "BOTTOM_BASELINE"


def logo():
    wordmark()
    die_ship((-0.1, 0.9, 0.78), (0, 0, 12), 0.52)


for path, width, height in (("game/logo.png", 720, 400), ("../../phone/pictures/logo.png", 1440, 800)):
    picture(path, width, height, view="front", margin=0.01, shadow=0.4, colours=200)(logo)


def icon():
    backdrop = mesh([(-9, 3, -9), (9, 3, -9), (9, 3, 9), (-9, 3, 9)], [(0, 1, 2, 3)], material=glow("#6cb8ee", 0.4))
    backdrop["unframed"] = True
    die_ship((0.05, 0, 0.3), (0, 0, 14), 1)
    wave(7, (0.2, -1.0, -0.35), "#3b86c8")
    wave(7, (-0.5, -1.4, -0.72), "#245f96")


for path, size in (("../icon-192.png", 192), ("../icon-512.png", 512), ("../../phone/pictures/icon.png", 1024)):
    picture(path, size, view="front", samples=256, span=4.9, centre=(0, 0, 1.32), colours=200)(icon)

render_pictures()
