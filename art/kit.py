"""Shared kit for the rendered pictures: light, cameras, materials, bevelled shapes.

A recipe file draws pictures with the functions below and ends with `render_pictures()`:

    from kit import *

    @picture("currency/CoinIcon.png", 192)
    def coin():
        cylinder(1, .3, material=metal(BRASS), turn=(80, 0, 20))

    render_pictures()

Run it with `art/render.sh FILE [PART_OF_A_PATH ...]`. X points right, Y away from the viewer, Z up;
turns are in degrees. The camera frames what stands in the scene, and the lights follow the camera,
so every picture is lit warm from the upper left.
"""

import math
import os
import subprocess
import sys
import tempfile

import bmesh
import bpy
from mathutils import Euler, Matrix, Vector

ASSETS = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), "public", "assets")
THREADS = int(os.environ.get("ART_THREADS", "3"))

DEEP, SEA, SHALLOW, FOAM = "#21425c", "#4d8fc4", "#6ca6d0", "#e8f4fb"
SAIL, BRASS, CORAL, KELP, DUSK = "#fff6e3", "#f8be00", "#ef4444", "#22c55e", "#8b5cf6"
WOOD, DARK_WOOD, STEEL = "#b5703a", "#6f3f20", "#9fb3c6"

# What surrounds the things, from below (0) to above (1): for soft light, and for reflections.
SHADE = ((0, "#4d8fc4"), (0.5, "#a9cdea"), (1, "#fffaf0"))
ROOM = ((0.05, "#54463a"), (0.27, "#a08d78"), (0.4, "#fff3dc"), (0.72, "#e9dcc6"), (1, "#ffffff"))

# Where the camera stands: degrees around the thing (0 = in front) and degrees above the ground.
VIEWS = {"front": (0, 0), "toy": (-28, 24), "desk": (0, 22), "low": (-24, 10), "top": (0, 90)}


# --- Colours and materials ---------------------------------------------------------------------


def rgba(colour, alpha=1.0):
    """A "#rrggbb" text as the linear colour Blender works with."""
    channels = [int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5)]
    return (*(c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4 for c in channels), alpha)


def material(colour, **inputs):
    """A principled material; other inputs by their Blender name: `material(SEA, Roughness=.2)`."""
    made = bpy.data.materials.new(colour)
    made.use_nodes = True
    shader = made.node_tree.nodes["Principled BSDF"]
    shader.inputs["Base Color"].default_value = rgba(colour)
    for name, value in inputs.items():
        socket = shader.inputs[name.replace("_", " ")]
        socket.default_value = rgba(value) if isinstance(value, str) else value
    return made


def _deepened(made, strength):
    """Lets a deeper tone of the same colour shine through the shade: yellow turns orange there, not green."""
    inputs = made.node_tree.nodes["Principled BSDF"].inputs
    inputs["Emission"].default_value = [c * c for c in inputs["Base Color"].default_value]
    inputs["Emission Strength"].default_value = strength
    return made


def gloss(colour, rough=0.32):
    """Lacquered toy plastic."""
    return _deepened(material(colour, Roughness=rough, Clearcoat=0.7, Clearcoat_Roughness=0.12), 0.12)


def matte(colour):
    return material(colour, Roughness=0.75, Specular=0.25)


def metal(colour=BRASS, rough=0.24):
    """Painted gold or steel: half metal, so that it stays bright and keeps its colour."""
    return _deepened(
        material(colour, Metallic=0.6, Roughness=rough, Clearcoat=0.5, Clearcoat_Roughness=0.1), 0.3
    )


def glow(colour, strength=1.0):
    return material(colour, Emission=colour, Emission_Strength=strength, Roughness=0.4)


def gradient(low, high, from_z=-1.0, to_z=1.0, along="Z", **inputs):
    """A glossy material that changes colour along an axis of the object's own space (letters stand along Y)."""
    made = material(low, **{"Roughness": 0.3, "Clearcoat": 0.7, **inputs})
    nodes, link = made.node_tree.nodes, made.node_tree.links.new
    place, split = nodes.new("ShaderNodeTexCoord"), nodes.new("ShaderNodeSeparateXYZ")
    span, ramp = nodes.new("ShaderNodeMapRange"), nodes.new("ShaderNodeValToRGB")
    span.inputs["From Min"].default_value, span.inputs["From Max"].default_value = from_z, to_z
    ramp.color_ramp.elements[0].color, ramp.color_ramp.elements[1].color = rgba(low), rgba(high)
    link(place.outputs["Object"], split.inputs[0])
    link(split.outputs[along], span.inputs["Value"])
    link(span.outputs["Result"], ramp.inputs["Fac"])
    link(ramp.outputs["Color"], nodes["Principled BSDF"].inputs["Base Color"])
    return made


def planks(colour, seam, width=0.1, rough=0.5, across="X"):
    """Boards with dark seams between them, laid side by side along one of the object's axes."""
    made = material(colour, Roughness=rough, Clearcoat=0.3)
    nodes, link = made.node_tree.nodes, made.node_tree.links.new
    place, split = nodes.new("ShaderNodeTexCoord"), nodes.new("ShaderNodeSeparateXYZ")
    repeat, near, mix = (
        nodes.new("ShaderNodeMath"),
        nodes.new("ShaderNodeMath"),
        nodes.new("ShaderNodeMixRGB"),
    )
    repeat.operation, repeat.inputs[1].default_value = "PINGPONG", width / 2
    near.operation, near.inputs[1].default_value = "LESS_THAN", width * 0.09
    mix.inputs["Color1"].default_value, mix.inputs["Color2"].default_value = rgba(colour), rgba(seam)
    link(place.outputs["Object"], split.inputs[0])
    link(split.outputs[across], repeat.inputs[0])
    link(repeat.outputs[0], near.inputs[0])
    link(near.outputs[0], mix.inputs["Fac"])
    link(mix.outputs["Color"], nodes["Principled BSDF"].inputs["Base Color"])
    return made


def pictured(file, **inputs):
    """A lacquered material that wears a picture by the object's texture places."""
    made = material("#ffffff", **{"Roughness": 0.35, "Clearcoat": 0.5, "Clearcoat_Roughness": 0.15, **inputs})
    nodes = made.node_tree.nodes
    image = nodes.new("ShaderNodeTexImage")
    image.image = bpy.data.images.load(file)
    made.node_tree.links.new(image.outputs["Color"], nodes["Principled BSDF"].inputs["Base Color"])
    return made


# --- Shapes ------------------------------------------------------------------------------------
# All take `at` (position), `turn` (degrees about x, y, z) and `material`.


def _stand(thing, at, turn, material, smooth=True, bevel=0.0, steps=4):
    bpy.context.scene.collection.objects.link(thing)
    thing.location, thing.rotation_euler = at, Euler([math.radians(a) for a in turn])
    if material:
        thing.data.materials.append(material)
    if thing.type == "MESH":
        for face in thing.data.polygons:
            face.use_smooth = smooth
        thing.data.use_auto_smooth = True
        thing.data.auto_smooth_angle = math.radians(40)
        if bevel:
            edge = thing.modifiers.new("bevel", "BEVEL")
            edge.width, edge.segments, edge.limit_method = bevel, steps, "ANGLE"
            edge.angle_limit, edge.harden_normals = math.radians(35), True
    return thing


def mesh(vertices, faces, at=(0, 0, 0), turn=(0, 0, 0), material=None, bevel=0.0, smooth=True, steps=4):
    data = bpy.data.meshes.new("shape")
    data.from_pydata(vertices, [], faces)
    data.validate()
    shape = bmesh.new()
    shape.from_mesh(data)
    bmesh.ops.recalc_face_normals(shape, faces=shape.faces)
    shape.to_mesh(data)
    shape.free()
    return _stand(bpy.data.objects.new("shape", data), at, turn, material, smooth, bevel, steps)


def box(width, depth, height, at=(0, 0, 0), turn=(0, 0, 0), material=None, bevel=0.1, taper=1.0):
    """A block centred on `at`; `taper` scales its top."""
    x, y, z = width / 2, depth / 2, height / 2
    low = [(-x, -y, -z), (x, -y, -z), (x, y, -z), (-x, y, -z)]
    high = [(px * taper, py * taper, z) for px, py, _ in low]
    faces = [(0, 1, 2, 3), (4, 5, 6, 7), (0, 1, 5, 4), (1, 2, 6, 5), (2, 3, 7, 6), (3, 0, 4, 7)]
    return mesh(low + high, faces, at, turn, material, bevel)


def lathe(profile, at=(0, 0, 0), turn=(0, 0, 0), material=None, bevel=0.0, sides=64, smooth=True):
    """Turns a profile of (radius, height) points about the z axis; its open ends are closed with a lid."""
    vertices, faces, rings = [], [], []
    for radius, z in profile:
        if radius < 1e-6:
            rings.append([len(vertices)])
            vertices.append((0, 0, z))
            continue
        rings.append(list(range(len(vertices), len(vertices) + sides)))
        for i in range(sides):
            a = 2 * math.pi * i / sides
            vertices.append((radius * math.cos(a), radius * math.sin(a), z))
    for lower, upper in zip(rings, rings[1:]):
        for i in range(sides):
            j = (i + 1) % sides
            corners = [
                lower[i % len(lower)],
                lower[j % len(lower)],
                upper[j % len(upper)],
                upper[i % len(upper)],
            ]
            corners = list(dict.fromkeys(corners))
            if len(corners) > 2:
                faces.append(corners)
    if math.dist(profile[0], profile[-1]) > 1e-6:
        faces += [ring for ring in (rings[0], rings[-1]) if len(ring) > 1]
    return mesh(vertices, faces, at, turn, material, bevel, smooth)


def cylinder(radius, height, at=(0, 0, 0), turn=(0, 0, 0), material=None, bevel=0.06, top=None, sides=64):
    top = radius if top is None else top
    return lathe([(radius, -height / 2), (top, height / 2)], at, turn, material, bevel, sides)


def ball(radius, at=(0, 0, 0), turn=(0, 0, 0), material=None, scale=(1, 1, 1)):
    data, shape = bpy.data.meshes.new("ball"), bmesh.new()
    bmesh.ops.create_uvsphere(shape, u_segments=48, v_segments=24, radius=radius)
    shape.to_mesh(data)
    shape.free()
    thing = _stand(bpy.data.objects.new("ball", data), at, turn, material)
    thing.scale = scale
    return thing


def ring(radius, thick, at=(0, 0, 0), turn=(0, 0, 0), material=None, sides=64):
    """A torus lying flat."""
    around = [2 * math.pi * i / 24 for i in range(25)]
    return lathe(
        [(radius + thick * math.cos(a), thick * math.sin(a)) for a in around], at, turn, material, 0, sides
    )


def plate(outline, depth, at=(0, 0, 0), turn=(90, 0, 0), material=None, bevel=0.06, holes=(), round=False):
    """A flat outline of (x, y) points with thickness and soft edges, standing upright and facing the viewer.

    `round` draws smooth curves through the points. The bevel grows outwards by its own width.
    """
    data = bpy.data.curves.new("plate", "CURVE")
    data.dimensions, data.fill_mode = "2D", "BOTH"
    data.extrude, data.bevel_depth, data.bevel_resolution = max(depth / 2 - bevel, 0), bevel, 6
    for points in (outline, *holes):
        _spline(data, points, True, round)
    return _stand(bpy.data.objects.new("plate", data), at, turn, material)


def tube(points, thick, at=(0, 0, 0), turn=(0, 0, 0), material=None, closed=False, round=True):
    """A round cord through (x, y, z) points."""
    data = bpy.data.curves.new("tube", "CURVE")
    data.dimensions, data.bevel_depth, data.bevel_resolution = "3D", thick, 6
    data.use_fill_caps = True
    _spline(data, points, closed, round)
    return _stand(bpy.data.objects.new("tube", data), at, turn, material)


def _spline(data, points, closed, round):
    spline = data.splines.new("BEZIER" if round else "POLY")
    knots = spline.bezier_points if round else spline.points
    knots.add(len(points) - 1)
    for knot, point in zip(knots, points):
        place = (*point, 0)[:3]
        knot.co = place if round else (*place, 1)
        if round:
            knot.handle_left_type = knot.handle_right_type = "AUTO"
    spline.use_cyclic_u, spline.resolution_u = closed, 16


def disc(radius, at=(0, 0, 0), face=None, rim=None):
    """A round badge facing the viewer: a sunk face inside a thick rim."""
    wide = radius * 0.16
    lathe(
        [
            (radius - wide * 1.3, 0.05),
            (radius - wide, 0.17),
            (radius - wide / 2, 0.2),
            (radius - wide * 0.12, 0.14),
            (radius, 0),
            (radius - wide * 0.5, -0.16),
            (0, -0.16),
        ],
        at,
        (90, 0, 0),
        rim,
    )
    cylinder(radius - wide * 0.9, 0.2, at, (90, 0, 0), face, bevel=0.02)


def arc(radius, start, end, steps=24, centre=(0, 0)):
    """Points of a circle's arc, in degrees."""
    angles = [math.radians(start + (end - start) * i / steps) for i in range(steps + 1)]
    return [(centre[0] + radius * math.cos(a), centre[1] + radius * math.sin(a)) for a in angles]


def letters(text, size, depth=0.2, at=(0, 0, 0), turn=(90, 0, 0), material=None, bevel=0.03, font=None):
    data = bpy.data.curves.new("letters", "FONT")
    data.body, data.size, data.align_x, data.align_y = text, size, "CENTER", "CENTER"
    data.extrude, data.bevel_depth, data.bevel_resolution = depth / 2, bevel, 4
    if font:
        data.font = bpy.data.fonts.load(font)
    return _stand(bpy.data.objects.new("letters", data), at, turn, material)


def polygon(sides, radius, start=90, inner=None):
    """Corner points of a regular polygon, or of a star when `inner` is given."""
    count = sides * (2 if inner else 1)
    radii = (radius, inner or radius)
    angles = [math.radians(start + 360 * i / count) for i in range(count)]
    return [(radii[i % 2] * math.cos(a), radii[i % 2] * math.sin(a)) for i, a in enumerate(angles)]


def group(things, at=(0, 0, 0), turn=(0, 0, 0), scale=1.0):
    """Moves, turns and scales finished things together."""
    pivot = bpy.data.objects.new("group", None)
    bpy.context.scene.collection.objects.link(pivot)
    for thing in things:
        if not thing.parent:
            thing.parent = pivot
    pivot.location, pivot.rotation_euler = at, Euler([math.radians(a) for a in turn])
    pivot.scale = (scale, scale, scale)
    return pivot


# --- Scene, light and camera -------------------------------------------------------------------


def _clear(samples):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    scene.render.engine = "CYCLES"
    scene.render.threads_mode, scene.render.threads = "FIXED", THREADS
    scene.render.film_transparent = True
    scene.view_settings.view_transform = "Standard"
    cycles = scene.cycles
    cycles.samples, cycles.use_adaptive_sampling, cycles.adaptive_threshold = samples, True, 0.012
    cycles.use_denoising, cycles.max_bounces, cycles.filter_width = False, 6, 1.3
    cycles.sample_clamp_indirect, cycles.caustics_reflective, cycles.caustics_refractive = 2, False, False


def _sky(turn, strength):
    """The surroundings in the camera's axes: blue shade from below, and a warm room for glossy things to mirror."""
    world = bpy.context.scene.world = bpy.data.worlds.new("sky")
    world.use_nodes = True
    nodes, link = world.node_tree.nodes, world.node_tree.links.new
    place, upright, split = (nodes.new(f"ShaderNode{n}") for n in ("TexCoord", "VectorRotate", "SeparateXYZ"))
    span, rays, mix = (nodes.new(f"ShaderNode{n}") for n in ("MapRange", "LightPath", "MixRGB"))
    upright.rotation_type, upright.invert = "EULER_XYZ", True
    upright.inputs["Rotation"].default_value = turn.to_euler()
    span.inputs["From Min"].default_value = -1
    link(place.outputs["Generated"], upright.inputs["Vector"])
    link(upright.outputs["Vector"], split.inputs[0])
    link(split.outputs["Y"], span.inputs["Value"])
    for socket, colours in (("Color1", SHADE), ("Color2", ROOM)):
        ramp = nodes.new("ShaderNodeValToRGB")
        stops = ramp.color_ramp.elements
        for _ in colours[2:]:
            stops.new(0.5)
        for stop, (position, colour) in zip(stops, colours):
            stop.position, stop.color = position, rgba(colour)
        link(span.outputs["Result"], ramp.inputs["Fac"])
        link(ramp.outputs["Color"], mix.inputs[socket])
    link(rays.outputs["Is Glossy Ray"], mix.inputs["Fac"])
    link(mix.outputs["Color"], nodes["Background"].inputs["Color"])
    nodes["Background"].inputs["Strength"].default_value = strength


def _lamp(turn, target, size, towards, distance, width, power, colour):
    """An area light at a place given in the camera's own axes (right, up, back)."""
    data = bpy.data.lights.new("lamp", "AREA")
    data.shape, data.size, data.color = "DISK", width * size, rgba(colour)[:3]
    data.energy = power * size * size
    lamp = bpy.data.objects.new("lamp", data)
    bpy.context.scene.collection.objects.link(lamp)
    direction = (turn @ Vector(towards)).normalized()
    lamp.location = target + direction * distance * size
    lamp.rotation_euler = direction.to_track_quat("Z", "Y").to_euler()


def _bounds(turn):
    """Corner points of everything drawn, in the camera's axes."""
    graph = bpy.context.evaluated_depsgraph_get()
    points = []
    for thing in bpy.context.scene.objects:
        if thing.type not in ("MESH", "CURVE", "FONT") or thing.get("unframed"):
            continue
        shown = thing.evaluated_get(graph)
        shape = shown.to_mesh()
        points += [turn @ (shown.matrix_world @ v.co) for v in shape.vertices]
        shown.to_mesh_clear()
    low = Vector(min(p[i] for p in points) for i in range(3))
    high = Vector(max(p[i] for p in points) for i in range(3))
    return low, high


def _shoot(view, width, height, margin, span, sky, centre):
    around, above = VIEWS[view] if isinstance(view, str) else view
    camera = bpy.data.objects.new("camera", bpy.data.cameras.new("camera"))
    scene = bpy.context.scene
    scene.collection.objects.link(camera)
    scene.camera = camera
    camera.rotation_euler = Euler((math.radians(90 - above), 0, math.radians(around)))
    turn = camera.rotation_euler.to_matrix()
    low, high = _bounds(turn.transposed())
    middle, extent = (low + high) / 2, high - low
    if centre:
        middle = turn.transposed() @ Vector(centre)
    longest = max(width, height)
    needed = max(extent.x * longest / width, extent.y * longest / height) / (1 - 2 * margin)
    camera.data.type, camera.data.ortho_scale = "ORTHO", span or needed
    size = max(extent)
    target = turn @ middle
    camera.location = target + turn @ Vector((0, 0, size * 4))
    camera.data.clip_end = size * 20
    _sky(turn, sky)
    _lamp(turn, target, size, (-0.75, 1.0, 0.95), 2.2, 1.3, 60, "#fff0d2")
    _lamp(turn, target, size, (1.3, -0.25, 0.8), 2.4, 1.6, 14, "#a9d2ff")
    _lamp(turn, target, size, (0.6, 1.0, -1.0), 2.2, 0.9, 26, "#e6f3ff")


def render(
    path,
    width,
    height=None,
    view="toy",
    margin=0.03,
    span=None,
    samples=160,
    sky=0.8,
    centre=None,
    colours=160,
    shadow=0.0,
):
    """Renders the scene to public/assets/`path` and reduces the file.

    `span` fixes the world units across the longer side, in place of framing what is there; `shadow` is the
    strength (0 to 1) of a small soft shadow below the thing.
    """
    height = height or width
    _shoot(view, width, height, margin, span, sky, centre)
    settings = bpy.context.scene.render
    settings.resolution_x, settings.resolution_y, settings.resolution_percentage = width, height, 100
    settings.image_settings.color_mode = "RGBA"
    with tempfile.TemporaryDirectory() as folder:
        settings.filepath = raw = os.path.join(folder, "raw.png")
        bpy.ops.render.render(write_still=True)
        subprocess.run(["convert", raw, "-modulate", "100,118", raw], check=True)
        if shadow:
            drop_shadow(raw, shadow, min(width, height) / 50)
        shrink(raw, os.path.join(ASSETS, path), colours)
    print("rendered", path, flush=True)


# --- Finished files ----------------------------------------------------------------------------


def drop_shadow(file, strength, size):
    """Adds a soft shadow below the picture, inside the same canvas."""
    subprocess.run(
        [
            "convert",
            file,
            "(",
            "+clone",
            "-channel",
            "RGB",
            "-fill",
            "#0b2236",
            "-colorize",
            "100",
            "+channel",
            "-virtual-pixel",
            "transparent",
            "-blur",
            f"0x{size:.2f}",
            "-channel",
            "A",
            "-evaluate",
            "multiply",
            f"{strength}",
            "+channel",
            "-distort",
            "SRT",
            f"0,0 1 0 0,{size:.2f}",
            "+repage",
            ")",
            "-compose",
            "DstOver",
            "-composite",
            file,
        ],
        check=True,
    )


def shrink(source, target, colours=160):
    """Writes a PNG with a reduced palette."""
    os.makedirs(os.path.dirname(target), exist_ok=True)
    subprocess.run(
        ["pngquant", "--force", "--speed", "1", "--strip", "--output", target, str(colours), source],
        check=True,
    )


def draw(svg, path, colours=160):
    """Writes a flat drawing, given as SVG text, as public/assets/`path`; gives the file's place."""
    target = os.path.join(ASSETS, path)
    with tempfile.NamedTemporaryFile(suffix=".png") as raw:
        subprocess.run(["rsvg-convert", "-o", raw.name], input=svg.encode(), check=True)
        shrink(raw.name, target, colours)
    return target


# --- The pictures of a recipe file -------------------------------------------------------------

_pictures = []


def picture(path, width, height=None, samples=160, **how):
    """Registers a recipe: the function builds the scene, the arguments say how `render` takes it."""

    def register(build):
        _pictures.append((path, build, samples, {"width": width, "height": height, **how}))
        return build

    return register


def render_pictures():
    """Renders the registered pictures whose path holds one of the words after "--" (all without words)."""
    words = sys.argv[sys.argv.index("--") + 1 :] if "--" in sys.argv else []
    for path, build, samples, how in _pictures:
        if not words or any(word in path for word in words):
            _clear(samples)
            build()
            render(path, samples=samples, **how)
