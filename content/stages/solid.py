"""Flat shapes for stages and enemies: convex shells, whose sharp edges may glow, in a few plain colours."""
import math
import os

import bmesh
import bpy
from mathutils import Matrix, Vector as V

HERE = os.path.dirname(os.path.abspath(__file__))


def linear(colour):
    parts = [int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)]
    return [c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4 for c in parts] + [1]


def paint(name, colour, shader, **numbers):
    """A material. Numbers whose names begin with "_" are the shader's."""
    made = bpy.data.materials.new(name)
    made.use_nodes = True
    made.node_tree.nodes["Principled BSDF"].inputs["Base Color"].default_value = linear(colour)
    made["shader"] = shader
    for key, value in numbers.items():
        made[key] = value


class Solid:
    def __init__(self):
        self.corners, self.faces, self.paints = [], [], []

    def face(self, corners, paint):
        """A flat face with any number of corners, seen from where they run anticlockwise."""
        first = len(self.corners)
        self.corners += [V(corner) for corner in corners]
        self.faces.append(tuple(range(first, first + len(corners))))
        self.paints.append(paint)

    def tri(self, a, b, c, paint):
        if (b - a).cross(c - a).length >= 1e-9:
            self.face((a, b, c), paint)

    def quad(self, a, b, c, d, paint):
        off = (b - a).cross(c - a).dot(d - a)
        if abs(off) < 1e-6 and (b - a).cross(c - a).length >= 1e-9 and (c - a).cross(d - a).length >= 1e-9:
            self.face((a, b, c, d), paint)
        else:
            self.tri(a, b, c, paint)
            self.tri(a, c, d, paint)

    def hull(self, points, paint, edge=None, width=0.05, angle=28):
        """A convex shell. Edges sharper than `angle` carry a strip of the paint `edge`. `paint` may also choose one for
        each face, from its normal and its middle; where it chooses none, the shell is open."""
        mesh = bmesh.new()
        for point in points:
            mesh.verts.new(V(point))
        inside = bmesh.ops.convex_hull(mesh, input=mesh.verts)["geom_interior"]
        bmesh.ops.delete(mesh, geom=[g for g in inside if isinstance(g, bmesh.types.BMVert)], context="VERTS")
        bmesh.ops.recalc_face_normals(mesh, faces=mesh.faces)
        bmesh.ops.dissolve_limit(mesh, angle_limit=math.radians(0.5), verts=[], edges=mesh.edges)
        for face in mesh.faces:
            tone = paint(face.normal, face.calc_center_median()) if callable(paint) else paint
            if tone:
                self.face([v.co.copy() for v in face.verts], tone)
        for line in mesh.edges if edge else []:
            if len(line.link_faces) != 2 or line.calc_face_angle(0) <= math.radians(angle):
                continue
            a, b = line.verts[0].co, line.verts[1].co
            out = (line.link_faces[0].normal + line.link_faces[1].normal).normalized()
            side, lift = out.cross((b - a).normalized()) * width, out * width * 0.35
            self.quad(a + lift - side, b + lift - side, b + lift + side, a + lift + side, edge)
        mesh.free()

    def diamond(self, middle, width, height, paint, depth=None):
        m, depth = V(middle), depth or width
        around = [m + V((width, 0, 0)), m + V((0, depth, 0)), m - V((width, 0, 0)), m - V((0, depth, 0))]
        for i in range(4):
            a, b = around[i], around[(i + 1) % 4]
            self.tri(a, b, m + V((0, 0, height)), paint)
            self.tri(b, a, m - V((0, 0, height)), paint)

    def add(self, other, place=Matrix()):
        first = len(self.corners)
        self.corners += [place @ corner for corner in other.corners]
        self.faces += [tuple(first + i for i in face) for face in other.faces]
        self.paints += other.paints

    def make(self, name, parent=None, place=(0, 0, 0), smooth=0):
        """An object with one part for each paint, drawn in the order of their names. Faces share corners where they can:
        each one costs time in each frame. Edges that turn by less than `smooth` degrees look round."""
        paints = sorted(set(self.paints))
        places, corners = {}, []
        for corner in self.corners:
            corners.append(places.setdefault(tuple(round(c, 4) for c in corner), len(places)))
        faces = [tuple(dict.fromkeys(corners[i] for i in face)) for face in self.faces]
        kept = [(face, paint) for face, paint in zip(faces, self.paints) if len(face) > 2]
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata(list(places), [], [face for face, _ in kept])
        for paint in paints:
            mesh.materials.append(bpy.data.materials[paint])
        for polygon, (_, paint) in zip(mesh.polygons, kept):
            polygon.material_index = paints.index(paint)
        if smooth:
            mesh.polygons.foreach_set("use_smooth", [True] * len(mesh.polygons))
            mesh.use_auto_smooth, mesh.auto_smooth_angle = True, math.radians(smooth)
        made = bpy.data.objects.new(name, mesh)
        bpy.context.scene.collection.objects.link(made)
        made.parent, made.location = parent, place
        print(f"{name}: {sum(len(face) - 2 for face, _ in kept)} triangles")
        return made


def ring(z, width, depth, count=6, phase=0):
    return [(width * math.cos(2 * math.pi * (i + phase) / count), depth * math.sin(2 * math.pi * (i + phase) / count), z)
            for i in range(count)]


def node(name, parent=None, place=(0, 0, 0)):
    made = bpy.data.objects.new(name, None)
    bpy.context.scene.collection.objects.link(made)
    made.parent, made.location = parent, place
    return made


def begin():
    bpy.ops.wm.read_factory_settings(use_empty=True)


def save(folder, name):
    place = os.path.join(HERE, "..", "bundles", folder)
    os.makedirs(place, exist_ok=True)
    bpy.ops.export_scene.gltf(filepath=os.path.join(place, name + ".glb"), export_format="GLB", export_extras=True,
                              export_texcoords=False, export_animations=False)
