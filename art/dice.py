"""The die: a rounded cube with sunk pips, as one body and one pip object.

Everything here is in the model's own axes, those of the exported file: Y points up, Z towards the viewer.
The body texture holds the six faces in two rows of three, "1 2 3" above "4 5 6", each upright as the player
sees it when that face lies on top.
"""

import math

import bpy
from mathutils import Vector
from mathutils.geometry import tessellate_polygon

HALF, CORNER = 0.5, 0.15
PIP, LIP, DEPTH = 0.094, 0.02, 0.055
ROUNDING, PIP_SIDES = 4, 16

# Of each face: its outward direction, and what is right and up on it when the player looks at it.
FACES = {
    1: ((0, 0, 1), (1, 0, 0), (0, 1, 0)),
    2: ((-1, 0, 0), (0, 1, 0), (0, 0, -1)),
    3: ((0, -1, 0), (1, 0, 0), (0, 0, 1)),
    4: ((0, 1, 0), (1, 0, 0), (0, 0, -1)),
    5: ((1, 0, 0), (0, -1, 0), (0, 0, -1)),
    6: ((0, 0, -1), (1, 0, 0), (0, -1, 0)),
}
PIPS = {
    1: [(0, 0)],
    2: [(-1, -1), (1, 1)],
    3: [(-1, -1), (0, 0), (1, 1)],
    4: [(-1, -1), (-1, 1), (1, -1), (1, 1)],
    5: [(-1, -1), (-1, 1), (0, 0), (1, -1), (1, 1)],
    6: [(-1, -1), (-1, 0), (-1, 1), (1, -1), (1, 0), (1, 1)],
}
PIP_STEP = 0.222

FLAT = HALF - CORNER
REACH = FLAT + CORNER * math.pi / 4  # half of a face's width, measured along the surface
CELL_USED = 0.97  # a rim of each texture cell stays free, so that neighbours don't bleed in


class _Surface:
    """Collects faces with their normals and texture places, and joins them to one object."""

    def __init__(self, name):
        self.name, self.points, self.normals, self.places, self.polygons = name, [], [], [], []

    def add(self, point, normal, place=(0.5, 0.5)):
        self.points.append(point)
        self.normals.append(normal)
        self.places.append(place)
        return len(self.points) - 1

    def fill(self, corners, outward):
        a, b, c = (self.points[i] for i in corners[:3])
        turned = (b - a).cross(c - a).dot(outward) < 0
        self.polygons.append(tuple(reversed(corners)) if turned else tuple(corners))

    def build(self, material):
        mesh = bpy.data.meshes.new(self.name)
        mesh.from_pydata([(p.x, -p.z, p.y) for p in self.points], [], self.polygons)
        layer = mesh.uv_layers.new(name="UVMap")
        for loop in mesh.loops:
            layer.data[loop.index].uv = self.places[loop.vertex_index]
        mesh.polygons.foreach_set("use_smooth", [True] * len(mesh.polygons))
        mesh.use_auto_smooth = True
        mesh.normals_split_custom_set_from_vertices([(n.x, -n.z, n.y) for n in self.normals])
        mesh.materials.append(material)
        thing = bpy.data.objects.new(self.name, mesh)
        bpy.context.scene.collection.objects.link(thing)
        return thing


def _cell(face, across, upwards):
    """Texture place of a point given by its distance from the face's centre along the surface."""
    column, row = (face - 1) % 3, (face - 1) // 3
    u, v = (0.5 + 0.5 * CELL_USED * d / REACH for d in (across, upwards))
    return ((column + u) / 3, (1 - row + v) / 2)


def die(body_material, dots_material):
    body, dots = _Surface("Cube"), _Surface("Dots")
    for face, axes in FACES.items():
        _face(body, dots, face, *(Vector(a) for a in axes))
    return body.build(body_material), dots.build(dots_material)


def _face(body, dots, face, out, right, up):
    def surface_point(across, upwards):
        """The point of the rounded cube at these distances along the surface."""
        bend = [max(abs(d) - FLAT, 0) / CORNER * (1 if d > 0 else -1) for d in (across, upwards)]
        normal = (out + right * math.tan(bend[0]) + up * math.tan(bend[1])).normalized()
        core = out * FLAT + right * max(-FLAT, min(FLAT, across)) + up * max(-FLAT, min(FLAT, upwards))
        return body.add(core + normal * CORNER, normal, _cell(face, across, upwards))

    rounding = [FLAT + (REACH - FLAT) * i / ROUNDING for i in range(ROUNDING + 1)]
    lines = [-d for d in reversed(rounding)] + rounding
    grid = [[surface_point(x, y) for x in lines] for y in lines]
    middle = ROUNDING
    for row in range(len(lines) - 1):
        for column in range(len(lines) - 1):
            if row == middle and column == middle:
                continue
            body.fill(
                [grid[row][column], grid[row][column + 1], grid[row + 1][column + 1], grid[row + 1][column]],
                out,
            )

    edge = [
        grid[middle][middle],
        grid[middle][middle + 1],
        grid[middle + 1][middle + 1],
        grid[middle + 1][middle],
    ]
    rims = [_pip(body, dots, face, out, right, up, x * PIP_STEP, y * PIP_STEP) for x, y in PIPS[face]]
    outlines = [edge, *rims]
    flat = [[(body.points[i].dot(right), body.points[i].dot(up), 0) for i in line] for line in outlines]
    indices = [i for line in outlines for i in line]
    for triangle in tessellate_polygon(flat):
        body.fill([indices[i] for i in triangle], out)


def _pip(body, dots, face, out, right, up, x, y):
    """A shallow bowl with a soft lip; gives the lip's outer ring, which the flat face leaves free."""
    centre = out * HALF + right * x + up * y
    sphere = (PIP * PIP + DEPTH * DEPTH) / (2 * DEPTH)
    slope = math.asin(PIP / sphere)

    def ring(surface, radius, height, tilt):
        made = []
        for i in range(PIP_SIDES):
            angle = 2 * math.pi * i / PIP_SIDES
            away = right * math.cos(angle) + up * math.sin(angle)
            place = _cell(face, x + radius * math.cos(angle), y + radius * math.sin(angle))
            made.append(
                surface.add(
                    centre + away * radius + out * height, out * math.cos(tilt) - away * math.sin(tilt), place
                )
            )
        return made

    def join(surface, outer, inner):
        for i in range(PIP_SIDES):
            j = (i + 1) % PIP_SIDES
            surface.fill([outer[i], outer[j], inner[j], inner[i]], out)

    sink = LIP * math.tan(slope / 2)
    lip = ring(body, PIP + LIP, 0, 0)
    join(body, lip, ring(body, PIP, -sink, slope))
    bowl = [ring(dots, PIP * part, -sink - DEPTH * (1 - part * part), slope * part) for part in (1, 0.6)]
    for outer, inner in zip(bowl, bowl[1:]):
        join(dots, outer, inner)
    bottom = dots.add(centre - out * (sink + DEPTH), out, _cell(face, x, y))
    for i in range(PIP_SIDES):
        dots.fill([bowl[-1][i], bowl[-1][(i + 1) % PIP_SIDES], bottom], out)
    return lip
