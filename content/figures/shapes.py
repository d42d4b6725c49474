"""What figures are put together from: closed tubes, flat shapes and locks of hair, each point with its joints.

Blender's space: x to her left, y behind her, z up, in metres."""
import math

import bpy
from mathutils import Matrix, Vector as V
from mathutils.bvhtree import BVHTree

TOON = "Mirel/Mirel_Toon_Line_01"


def to_linear(colour):
    return tuple(c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4 for c in colour)


def material(name, colour, shader=TOON):
    known = bpy.data.materials.get(name)
    if known:
        return known
    made = bpy.data.materials.new(name)
    made.use_nodes = True
    look = made.node_tree.nodes["Principled BSDF"].inputs
    look["Base Color"].default_value = (*to_linear(colour), 1)
    look["Roughness"].default_value = 1
    look["Specular"].default_value = 0
    if shader != TOON:
        made["shader"] = shader
    return made


def mix(a, b, t):
    """Joints between two others."""
    all = {}
    for joints, share in ((a, 1 - t), (b, t)):
        for joint, weight in (joints if isinstance(joints, dict) else {joints: 1}).items():
            if weight * share > 0:
                all[joint] = all.get(joint, 0) + weight * share
    return all


def smooth(keys, at, places):
    """Values between keys without overshooting: monotone cubics."""
    n = len(keys)
    slopes = [(keys[i + 1] - keys[i]) / (at[i + 1] - at[i]) for i in range(n - 1)]
    tangents = [slopes[0]] + [0.0] * (n - 2) + [slopes[-1]]
    for i in range(1, n - 1):
        a, b = slopes[i - 1], slopes[i]
        if a * b > 0:
            u, w = at[i] - at[i - 1], at[i + 1] - at[i]
            tangents[i] = 3 * (u + w) / ((2 * w + u) / a + (w + 2 * u) / b)
    out = []
    for p in places:
        i = next((i for i in range(n - 2) if p <= at[i + 1]), n - 2)
        h = at[i + 1] - at[i]
        t = (p - at[i]) / h
        out.append((1 + 2 * t) * (1 - t) ** 2 * keys[i] + t * (1 - t) ** 2 * h * tangents[i] +
                   t * t * (3 - 2 * t) * keys[i + 1] + t * t * (t - 1) * h * tangents[i + 1])
    return out


def read(table, at):
    keys = [row[0] for row in table]
    if keys[0] > keys[-1]:
        return read(table[::-1], at)
    return [smooth([row[i] for row in table], keys, [at])[0] for i in range(1, len(table[0]))]


def step(a, b, x):
    t = max(0.0, min(1.0, (x - a) / (b - a)))
    return t * t * (3 - 2 * t)


def arc(at, count, start=0, end=360):
    """Rings for a tube along a circle, or a part of one: `at` tells each from its cosine and its sine."""
    return [at(math.cos(a), math.sin(a)) for a in (math.radians(start + (end - start) * i / count) for i in range(count + 1))]


class Part:
    """A mesh that is being put together. `fine` is 2 for home, where she is looked at closely, and 1 for battle."""

    def __init__(self, fine=2):
        self.fine = fine
        self.points, self.joints = [], []
        self.faces, self.looks = [], []
        self.materials = []
        self.shapes = {}
        self.uvs = {}  # of those points whose shader asks for them

    def look(self, name):
        if name not in self.materials:
            self.materials.append(name)
        return self.materials.index(name)

    def add(self, points, joints, faces, look):
        first, look = len(self.points), self.look(look)
        self.points += [V(p) for p in points]
        self.joints += [j if isinstance(j, dict) else {j: 1} for j in joints]
        self.faces += [tuple(first + i for i in face) for face in faces]
        self.looks += [look] * len(faces)
        return first

    def tube(self, rings, look, around=12, steps=2, front=(0, -1, 0), sharp=False, ends=(0.35, 0.35), square=1.0):
        """A closed tube along rings (place, half width, half depth or (front, back), joints[, direction]).

        `ends` says how far the caps bulge, as a share of their radius; None leaves an end open."""
        if self.fine == 1:
            around, steps = max(6, around * 5 // 8), 1 if len(rings) > 3 else steps
        n = len(rings)
        places = [V(r[0]) for r in rings]
        along = [0.0]
        for a, b in zip(places, places[1:]):
            along.append(along[-1] + max((b - a).length, 1e-4))
        depth = [r[2] if isinstance(r[2], tuple) else (r[2], r[2]) for r in rings]
        if sharp or steps == 1 or n < 3:
            at = along
            rows = [(places[i], rings[i][1], depth[i], rings[i][3]) for i in range(n)]
        else:
            at = [along[i] + (along[i + 1] - along[i]) * k / steps for i in range(n - 1) for k in range(steps)]
            at.append(along[-1])
            columns = [smooth(list(c), along, at) for c in zip(*[(*places[i], rings[i][1], *depth[i]) for i in range(n)])]
            rows = []
            for k, (x, y, z, width, ahead, behind) in enumerate(zip(*columns)):
                i = min(k // steps, n - 2)
                rows.append((V((x, y, z)), width, (ahead, behind), mix(rings[i][3], rings[i + 1][3], k / steps - i)))
        directions = []
        for k, row in enumerate(rows):
            before, after = rows[max(0, k - 1)][0], rows[min(len(rows) - 1, k + 1)][0]
            directions.append((after - before).normalized())
        for i, ring in enumerate(rings):  # told ones count
            if len(ring) > 4:
                directions[i if len(rows) == n else i * steps] = V(ring[4]).normalized()
        points, joints, faces = [], [], []
        front = V(front)
        for (place, width, (ahead, behind), joint), t in zip(rows, directions):
            f = (front - t * front.dot(t)).normalized()
            side = t.cross(f)
            for i in range(around):
                a = 2 * math.pi * i / around
                c, s = math.cos(a), math.sin(a)
                if square != 1:
                    c, s = math.copysign(abs(c) ** square, c), math.copysign(abs(s) ** square, s)
                points.append(place + side * (c * width) + f * (s * (ahead if s > 0 else behind)))
                joints.append(joint)
        for j in range(len(rows) - 1):
            for i in range(around):
                a, b = j * around + i, j * around + (i + 1) % around
                faces.append((a, a + around, b + around, b))
        for end, row, t, bulge in ((0, rows[0], -directions[0], ends[0]), (1, rows[-1], directions[-1], ends[1])):
            if bulge is None:
                continue
            base = (len(rows) - 1) * around if end else 0
            centre = sum(points[base:base + around], V()) / around
            points.append(centre + t * min(row[1], row[2][0]) * bulge)
            joints.append(row[3])
            tip = len(points) - 1
            for i in range(around):
                a, b = base + i, base + (i + 1) % around
                faces.append((a, tip, b) if end else (b, tip, a))
        return self.add(points, joints, faces, look)

    def ridged(self, corners, tips, look, joint):
        """A flat outline that rises to each of the tips, which are told with the way they look."""
        points, n, faces = [V(p) for p in corners] + [V(p) for p, _ in tips], len(corners), []
        for i in range(n):
            for k, (_, out) in enumerate(tips):
                a, b, tip = i, (i + 1) % n, n + k
                isOut = (points[b] - points[a]).cross(points[tip] - points[a]).dot(V(out)) > 0
                faces.append((a, b, tip) if isOut else (b, a, tip))
        self.add(points, [joint] * len(points), faces, look)

    def star(self, centre, radius, look, joint, thick=0.008, spikes=5, inner=0.45, out=(0, -1, 0), back=True):
        """Looks `out`, with a ridge there and one behind."""
        c, o = V(centre), V(out).normalized()
        side = o.cross(V((0, 0, 1))).normalized()
        up, corners = side.cross(o), []
        for i in range(spikes * 2):
            a, r = math.pi * i / spikes, radius * (inner if i % 2 else 1)
            corners.append(c + side * (math.sin(a) * r) + up * (math.cos(a) * r))
        self.ridged(corners, [(c + o * thick, o), (c - o * thick, -o)][:2 if back else 1], look, joint)

    def ball(self, place, size, joint, look, around=10):
        """Fills what opens when a joint bends."""
        x, y, z = place
        w, d, h = size if isinstance(size, tuple) else (size, size, size)
        rings = [((x, y, z + h * math.cos(a)), w * math.sin(a), d * math.sin(a), joint, (0, 0, -1))
                 for a in (math.pi * k / 6 for k in range(1, 6))]
        self.tube(rings, look, around, 1, ends=(0.27, 0.27))

    def band(self, place, width, depth, height, thick, joint, look, around=16, direction=(0, 0, 1), front=(0, -1, 0)):
        """A thick ring around a limb or the waist: cuffs, belts, hems."""
        d = V(direction).normalized()
        c = V(place)
        depth = depth if isinstance(depth, tuple) else (depth, depth)

        def ring(t, out):
            return (c + d * (t * height / 2), width + out, (depth[0] + out, depth[1] + out), joint, d)
        if self.fine == 1:
            self.tube([ring(-1, -thick), ring(-0.95, thick), ring(0.95, thick), ring(1, -thick)], look, around, 1, front,
                      sharp=True, ends=(None, None))
            return
        self.tube([ring(-1, -thick), ring(-1, thick * 0.55), ring(-0.75, thick), ring(0.75, thick), ring(1, thick * 0.55),
                   ring(1, -thick)], look, around, 1, front, sharp=True, ends=(0, 0))

    def lock(self, path, width, thick, look, out, joints="Hair_root", steps=3, taper=0.55, sides=6, begin=0.6,
             tip=0.0):
        """A lock of hair: it swells, then ends in a point, or cut off where `tip` is more than 0. `out` gives the way
        out of the head at a place."""
        if self.fine == 1:
            bends = sides > 6  # a tail, whose curl one knows her by
            steps, sides = 1, max(4, sides * 6 // 10)
            if len(path) > 6 and not bends:
                path = [*path[:-1:2], path[-1]]
        n = len(path)
        along = list(range(n))
        at = [k / steps for k in range((n - 1) * steps + 1)]
        columns = [smooth([V(p)[i] for p in path], along, at) for i in range(3)]
        places = [V(p) for p in zip(*columns)]
        if tip and steps == 1:  # its last ring would lie far above where it is cut
            places.insert(-1, places[-2].lerp(places[-1], 0.9))
        points, weights, faces = [], [], []
        for k, p in enumerate(places[:-1]):
            t = (places[k + 1] - places[max(0, k - 1)]).normalized()
            o = out(p)
            side = t.cross(o).normalized()
            o = side.cross(t).normalized()
            s = k / (len(places) - 1)
            size = (begin + (1 - begin) * min(1, s / taper) ** 0.8) if s < taper else math.cos(
                (s - taper) / (1 - taper) * math.pi / 2) ** 0.75
            size = max(size, tip if s > taper else 0)
            joint = joints(s) if callable(joints) else joints
            for i in range(sides):
                a = 2 * math.pi * i / sides
                points.append(p + side * (math.cos(a) * width * size) + o * (math.sin(a) * thick * size))
                weights.append(joint)
        rows = len(places) - 1
        for j in range(rows - 1):
            for i in range(sides):
                a, b = j * sides + i, j * sides + (i + 1) % sides
                faces.append((a, a + sides, b + sides, b))
        points.append(places[-1] if not tip else places[-2].lerp(places[-1], 0.3))
        weights.append(joints(1) if callable(joints) else joints)
        points.append(places[0])
        weights.append(joints(0) if callable(joints) else joints)
        tip, root = len(points) - 2, len(points) - 1
        for i in range(sides):
            a, b = (rows - 1) * sides + i, (rows - 1) * sides + (i + 1) % sides
            faces.append((a, tip, b))
            faces.append(((i + 1) % sides, root, i))
        self.add(points, weights, faces, look)

    def mirrored(self, since=0):
        """The same on the other side, for all that was added since a count of points."""
        faces = [(f, l) for f, l in zip(self.faces, self.looks) if f[0] >= since]
        count = len(self.points) - since
        other = {"_L_": "_R_", "_R_": "_L_", "_L": "_R", "_R": "_L"}

        def swapped(joint):
            for own, its in other.items():
                if own in joint if own[-1] == "_" else joint.endswith(own):
                    return joint.replace(own, its)
            return joint
        for p, j in zip(self.points[since:since + count], self.joints[since:since + count]):
            self.points.append(V((-p.x, p.y, p.z)))
            self.joints.append({swapped(name): weight for name, weight in j.items()})
        for face, look in faces:
            self.faces.append(tuple(i + count for i in reversed(face)))
            self.looks.append(look)

    def move(self, by):
        by = V(by)
        self.points = [p + by for p in self.points]
        self.shapes = {name: {i: p + by for i, p in moved.items()} for name, moved in self.shapes.items()}

    def make(self, name, rig=None, bone=None):
        """The object: bound to the rig's joints, or hanging on one of them."""
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata(self.points, [], self.faces)
        mesh.update()
        for material_name in self.materials:
            mesh.materials.append(bpy.data.materials[material_name])
        for polygon, look in zip(mesh.polygons, self.looks):
            polygon.material_index = look
            polygon.use_smooth = True
        if self.uvs:
            layer = mesh.uv_layers.new().data
            for loop in mesh.loops:
                u, v = self.uvs.get(loop.vertex_index, (0, 0))
                layer[loop.index].uv = (u, v)
        made = bpy.data.objects.new(name, mesh)
        bpy.context.scene.collection.objects.link(made)
        if self.shapes:
            made.shape_key_add(name="Basis")
            for shape, moved in self.shapes.items():
                key = made.shape_key_add(name=shape)
                for i, place in moved.items():
                    key.data[i].co = place
        if rig and bone:
            made.parent, made.parent_type, made.parent_bone = rig, "BONE", bone
            joint = rig.data.bones[bone]  # Blender hangs objects on its tail
            tail = joint.matrix_local @ Matrix.Translation((0, joint.length, 0))
            made.matrix_basis = tail.inverted() @ Matrix.Translation(joint.head_local)
            mesh.transform(Matrix.Translation(-joint.head_local), shape_keys=True)
        elif rig:
            for i, joints in enumerate(self.joints):
                for joint, weight in sorted(joints.items(), key=lambda entry: -entry[1])[:4]:
                    group = made.vertex_groups.get(joint) or made.vertex_groups.new(name=joint)
                    group.add([i], weight, "REPLACE")
            made.parent = rig
            made.modifiers.new("rig", "ARMATURE").object = rig
        return made


class Surface:
    """Flat shapes are cast onto it from the front."""

    def __init__(self, part):
        self.tree = BVHTree.FromPolygons(part.points, part.faces)

    def isAhead(self, x, z):
        return self.tree.ray_cast(V((x, -1, z)), V((0, 1, 0)), 1)[0] is not None

    def at(self, x, z, off):
        hit, normal, _, _ = self.tree.ray_cast(V((x, -1, z)), V((0, 1, 0)))
        if hit is None:
            return V((x, -0.06, z))
        return hit + V((0, -off, 0)) + normal * off * 0.3
