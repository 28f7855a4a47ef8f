"""Things one would like to touch: coins, gems, stars, chests and what fills them, for any picture."""

from dice import die
from kit import *


def coin(at=(0, 0, 0), turn=(0, 0, 0), size=1.0, star=True):
    """A coin that faces the viewer before it is turned."""
    gold, deep = metal("#ffc619"), metal("#f0a400")
    parts = [
        lathe(
            [
                (0.72, 0.06),
                (0.76, 0.15),
                (0.84, 0.18),
                (0.94, 0.15),
                (1, 0.06),
                (1, -0.06),
                (0.94, -0.15),
                (0, -0.15),
            ],
            turn=(90, 0, 0),
            material=gold,
        ),
        cylinder(0.78, 0.2, turn=(90, 0, 0), material=deep, bevel=0),
    ]
    if star:
        parts.append(plate(polygon(5, 0.56, inner=0.29), 0.16, (0, -0.13, 0), material=gold, bevel=0.05))
    return group(parts, at, turn, size)


GEM = ("#d08bff", "#6420d8")


def gem(at=(0, 0, 0), turn=(0, 0, 0), size=1.0, colours=GEM):
    """A cut stone: flat table, crown, pointed foot; eight sides."""
    rows = [(0.0, -1.0, 0), (0.98, 0.12, 0), (0.98, 0.2, 0), (0.82, 0.44, 22.5), (0.56, 0.62, 0)]
    vertices, faces, rings = [], [], []
    for radius, z, twist in rows:
        count = 8 if radius else 1
        rings.append(range(len(vertices), len(vertices) + count))
        vertices += [(*p, z) for p in (polygon(8, radius, 22.5 + twist) if radius else [(0, 0)])]
    foot, girdle, edge, crown, table = rings
    for i in range(8):
        j = (i + 1) % 8
        faces += [(foot[0], girdle[i], girdle[j]), (girdle[i], girdle[j], edge[j], edge[i])]
        faces += [(edge[i], edge[j], crown[i]), (crown[i], edge[j], crown[j])]
        faces += [(crown[i], table[j], table[i]), (crown[i], crown[j], table[j])]
    faces.append(tuple(table))
    stone = mesh(vertices, faces, at, turn, bevel=0.016, smooth=False, steps=1)
    stone.scale = (size, size, size)
    stone.data.materials.append(crystal(*colours))
    return stone


def crystal(light, dark):
    """A bright stone whose facets differ in shade, as if lit from within."""
    made = material(light, Roughness=0.06, Clearcoat=1.0, Clearcoat_Roughness=0.02, Specular=0.8)
    nodes, link = made.node_tree.nodes, made.node_tree.links.new
    shape, dots, span = (
        nodes.new("ShaderNodeNewGeometry"),
        nodes.new("ShaderNodeVectorMath"),
        nodes.new("ShaderNodeMapRange"),
    )
    mix = nodes.new("ShaderNodeMixRGB")
    dots.operation, dots.inputs[1].default_value = "DOT_PRODUCT", (-0.62, 0.1, 0.78)
    span.inputs["From Min"].default_value = -0.75
    mix.inputs["Color1"].default_value, mix.inputs["Color2"].default_value = rgba(dark), rgba(light)
    link(shape.outputs["True Normal"], dots.inputs[0])
    link(dots.outputs["Value"], span.inputs["Value"])
    link(span.outputs["Result"], mix.inputs["Fac"])
    shader = nodes["Principled BSDF"]
    link(mix.outputs["Color"], shader.inputs["Base Color"])
    link(mix.outputs["Color"], shader.inputs["Emission"])
    shader.inputs["Emission Strength"].default_value = 0.25
    return made


def star(colour="#ffc60a", at=(0, 0, 0), turn=(0, 0, 0), size=1.0):
    """A plump star with ridges that meet in its middle."""
    rim = [(x, 0, z) for x, z in polygon(5, 1, inner=0.54)]
    vertices = [(0, -0.42, 0), (0, 0.3, 0), *rim]
    faces = [(centre, 2 + i, 2 + (i + 1) % 10) for i in range(10) for centre in (0, 1)]
    shape = mesh(vertices, faces, material=gloss(colour, 0.25), bevel=0.1, steps=5)
    return group([shape], at, turn, size)


CHESTS = {
    "wood": {"wood": ("#c07a3e", "#6d3c1b"), "trim": "#8fa3b5", "lock": "#d9a93a"},
    "silver": {"wood": ("#3f8fd0", "#1f5688"), "trim": "#dfe9f1", "lock": "#ffffff"},
    "gold": {"wood": ("#e0453f", "#8c1f22"), "trim": "#ffc21a", "lock": "#ffd75e"},
    "supergold": {
        "wood": ("#8a4fe0", "#4a2392"),
        "trim": "#ffc21a",
        "lock": "#ffd75e",
        "stone": ("#7df5c0", "#0c9a63"),
    },
    "superdupergold": {
        "wood": ("#ffae1a", "#a85f00"),
        "trim": "#fff4dc",
        "lock": "#ffd75e",
        "stone": ("#ff8fb4", "#d4145a"),
        "crown": True,
    },
}
WIDTH, DEPTH, HEIGHT, LID = 2.0, 1.3, 0.9, 0.62


def arch(grow=0.0):
    """The lid's outline seen from the side."""
    half = DEPTH / 2 + grow
    return [
        (half * math.cos(a), (LID + grow) * math.sin(a) ** 0.9) for a in (math.pi * i / 24 for i in range(25))
    ]


def slab(outline, x, width, material, bevel=0.03):
    return plate(outline, width, (x, 0, 0), (90, 0, 90), material, bevel)


def chest(rank, opened=0, at=(0, 0, 0), turn=(0, 0, 0), size=1.0):
    """A chest standing on `at`; `opened` is the lid's angle."""
    look = CHESTS[rank]
    boards = planks(*look["wood"], 0.3, 0.35, "Z")
    lid_boards = planks(*look["wood"], 0.25, 0.35, "Y")
    trim, lock = metal(look["trim"], 0.3), metal(look["lock"])
    base = [box(WIDTH, DEPTH, HEIGHT, (0, 0, HEIGHT / 2), material=boards, bevel=0.05)]
    for z, high in ((0.08, 0.2), (HEIGHT - 0.05, 0.14)):
        base.append(box(WIDTH + 0.1, DEPTH + 0.1, high, (0, 0, z), material=trim, bevel=0.045))
    for x in (-0.64, 0.64):
        base.append(box(0.22, DEPTH + 0.08, HEIGHT, (x, 0, HEIGHT / 2), material=trim, bevel=0.035))
    if opened:
        base.append(
            box(WIDTH - 0.2, DEPTH - 0.2, 0.02, (0, 0, HEIGHT + 0.02), material=matte("#3a1d10"), bevel=0)
        )
    lid = [slab(arch(-0.03), 0, WIDTH - 0.1, lid_boards)]
    for x, wide in ((-WIDTH / 2 + 0.06, 0.16), (WIDTH / 2 - 0.06, 0.16), (-0.64, 0.22), (0.64, 0.22)):
        lid.append(slab(arch(0.03), x, wide, trim))
    lid.append(box(WIDTH + 0.1, DEPTH + 0.1, 0.13, (0, 0, 0.05), material=trim, bevel=0.045))
    front = -DEPTH / 2 - 0.08
    lid.append(
        plate(
            [(-0.24, 0.2), (0.24, 0.2), (0.24, -0.14), (0, -0.34), (-0.24, -0.14)],
            0.14,
            (0, front, 0.02),
            material=lock,
            bevel=0.05,
        )
    )
    if "stone" in look:
        stone = gem((0, front - 0.06, 0), (90, 0, 0), 0.2, look["stone"])
        lid.append(stone)
    else:
        lid.append(cylinder(0.07, 0.08, (0, front - 0.07, 0.02), (90, 0, 0), matte("#2a1a10"), 0))
        lid.append(box(0.06, 0.08, 0.14, (0, front - 0.07, -0.08), material=matte("#2a1a10"), bevel=0))
    if look.get("crown"):
        lid += crown(LID, metal("#ffc21a"), look["stone"])
    hinge = group(lid, (0, DEPTH / 2, HEIGHT + 0.03), (-opened, 0, 0))
    for part in lid:
        part.location.y -= DEPTH / 2
    return group([*base, hinge], at, turn, size)


def crown(z, gold, stone):
    points, count = [], 5
    for i in range(count * 2):
        a = math.pi * i / count + 0.3
        high = 0.5 if i % 2 == 0 else 0.22
        points.append((a, high))
    inner, outer, faces = [], [], []
    for a, high in points:
        wide = 0.4 + high * 0.16
        outer += [(0.4 * math.cos(a), 0.4 * math.sin(a), 0), (wide * math.cos(a), wide * math.sin(a), high)]
        inner += [
            (0.33 * math.cos(a), 0.33 * math.sin(a), 0),
            ((wide - 0.07) * math.cos(a), (wide - 0.07) * math.sin(a), high),
        ]
    size = len(outer)
    for i in range(0, size, 2):
        j = (i + 2) % size
        faces += [(i, j, j + 1, i + 1), (size + i, size + i + 1, size + j + 1, size + j)]
        faces += [(i + 1, j + 1, size + j + 1, size + i + 1), (i, size + i, size + j, j)]
    parts = [mesh(outer + inner, faces, (0, 0, z), material=gold, bevel=0.02)]
    parts.append(ring(0.39, 0.06, (0, 0, z + 0.05), material=gold))
    for a, high in points[::2]:
        parts.append(
            ball(0.07, (0.5 * math.cos(a), 0.5 * math.sin(a), z + high + 0.03), material=crystal(*stone))
        )
    return parts


def heap(make, count, radius, at=(0, 0, 0), steep=0.75, flat=1.0):
    """Things in a round heap, from its rim to its top; `flat` squeezes it from front to back."""
    for i in range(count):
        away = radius * math.sqrt(1 - (i + 0.5) / count)
        angle = math.radians(i * 137.5)
        place = (
            at[0] + away * math.cos(angle),
            at[1] + away * math.sin(angle) * flat,
            at[2] + (radius - away) * steep,
        )
        make(place, i)


def loose_gem(size):
    return lambda place, i: gem(place, (62 + i * 37 % 40, i * 23 % 30 - 15, i * 71 % 90 - 45), size)


def loose_coin(size):
    return lambda place, i: coin(place, (-68 - i * 31 % 34, i * 29 % 30 - 15, i * 53 % 80 - 40), size)


def mixed(size):
    gems, coins = loose_gem(size), loose_coin(size * 0.95)
    return lambda place, i: (coins if i % 2 else gems)(place, i)


def filled_chest(rank, thing, count=34):
    chest(rank, opened=78)
    heap(thing, count, 0.9, (0, 0, 0.86), 0.5, 0.62)


def stack(x, y, count):
    for i in range(count):
        coin(
            (x + 0.05 * math.sin(i * 2.1), y + 0.05 * math.cos(i * 3.3), 0.09 + i * 0.19),
            (-90, 0, i * 40),
            0.6,
        )


def small_die(at, turn, body="#ffffff", pips=DEEP, size=1.0):
    return group(die(gloss(body), gloss(pips)), at, turn, size)


def no_ads(at, size=1.0):
    """A screen behind a no-entry ring."""
    red = gloss("#ee2f2f")
    return group(
        [
            box(1.5, 0.2, 1.05, material=gloss("#ffffff"), bevel=0.12),
            plate(
                [(-0.24, 0.32), (0.34, 0), (-0.24, -0.32)],
                0.12,
                (0, -0.14, 0),
                material=gloss("#2f86d6"),
                bevel=0.05,
            ),
            ring(1, 0.13, (0, -0.2, 0), (90, 0, 0), red),
            box(0.24, 0.16, 1.95, (0, -0.24, 0), (0, -45, 0), red, 0.07),
        ],
        at,
        scale=size,
    )


def arrows(radius, z=0.0):
    """Two arrows that chase each other round a thing, facing the viewer."""
    green, parts = gloss("#1fc25c"), []
    for half in (0, 180):
        parts.append(
            tube([(x, 0, y) for x, y in arc(radius, half + 20, half + 142)], radius * 0.12, material=green)
        )
        tip = math.radians(half + 14)
        head = plate([(-0.3, 0.1), (0.3, 0.1), (0, -0.36)], 0.22, material=green, bevel=0.05)
        parts.append(
            group([head], (radius * math.cos(tip), 0, radius * math.sin(tip)), (0, -half - 8, 0), radius)
        )
    return group(parts, (0, 0.9, z))
