"""What tells cloth from a smooth tube: folds, seams, a sheen on stockings, and shade where a hem or a chin keeps the light off.

Flat pieces that lie on what is there already. They are told as a line over it, whose places are degrees around, where
along it, and half the width there in millimetres; `True` at its end makes it straight."""
import math

from mathutils import Vector as V
from mathutils.bvhtree import BVHTree
from mathutils.interpolate import poly_3d_calc

from body import arm_place, arm_way, read, LEG, TORSO
from shapes import smooth


class Cloth:
    """All of a part since a count of its points."""

    def __init__(self, part, since=0, off=0.0011):
        self.part, self.off = part, off
        self.faces = [face for face in part.faces if face[0] >= since]
        self.tree = BVHTree.FromPolygons(part.points, self.faces)

    def cast(self, middle, way):
        """What one touches from outside, with its joints and the way it looks."""
        hit, normal, index, _ = self.tree.ray_cast(middle + way * 0.4, -way)
        if hit is None:
            return None
        face, joints = self.faces[index], {}
        for i, share in zip(face, poly_3d_calc([self.part.points[i] for i in face], hit)):
            for joint, weight in self.part.joints[i].items():
                joints[joint] = joints.get(joint, 0) + weight * max(0, share)
        whole = sum(joints.values())
        return hit + way * self.off, {joint: weight / whole for joint, weight in joints.items()}, way

    def lay(self, line, look, at, size):
        """`at` gives the middle and the way out of a place; `size`, how long a degree and a step along are there."""
        isStraight = line[-1] is True
        rows = line[:-1] if isStraight else line
        steps = 1 if isStraight else (4 if self.part.fine == 2 else 2)
        count = (len(rows) - 1) * steps
        if isStraight:
            rows = [tuple(a + (b - a) * i / 3 for a, b in zip(rows[0], rows[-1])) for i in range(4)]
            count = 3
        elif steps > 1:
            columns = [smooth(list(c), list(range(len(rows))), [i / steps for i in range(count + 1)]) for c in zip(*rows)]
            rows = list(zip(*columns))
        n = 2 + int(max(row[2] for row in rows) / 2.6)  # it follows what is round
        across = [2 * i / (n - 1) - 1 for i in range(n)]
        points = []
        for i, (around, along, half) in enumerate(rows):
            wide, long = size(along)
            before, after = rows[max(0, i - 1)], rows[min(count, i + 1)]
            way = V(((after[0] - before[0]) * wide, (after[1] - before[1]) * long)).normalized()
            for side in across:
                shift = side * half / 1000
                points.append(self.cast(*at(around - way.y * shift / wide, along + way.x * shift / long)))
        if None in points:
            return
        faces = []
        for i in range(count):
            for k in range(n - 1):
                a = i * n + k
                face = (a, a + 1, a + n + 1, a + n)
                p, q, r, s = (points[j][0] for j in face)
                faces.append(face if (r - p).cross(s - q).dot(points[a][2]) > 0 else face[::-1])
        self.part.add([p for p, _, _ in points], [joints for _, joints, _ in points], faces, look)

    def torso(self, lines, look):
        """0 is at her left, -90 ahead; heights."""
        for line in lines:
            self.lay(line, look, lambda a, z: (V((0, 0.002, z)), V((math.cos(math.radians(a)), math.sin(math.radians(a)), 0))),
                     lambda z: (math.radians(read(TORSO, z)[0]), 1))

    def arm(self, lines, look):
        """0 looks away from her, 90 ahead; shares of the way."""
        def at(a, t):
            way, ahead = arm_way(t), V((0, -1, 0))
            ahead = (ahead - way * ahead.dot(way)).normalized()
            out = way.cross(ahead)
            out = out if out.x > 0 else -out
            return arm_place(t), out * math.cos(math.radians(a)) + ahead * math.sin(math.radians(a))
        for line in lines:
            self.lay(line, look, at, lambda t: (math.radians(0.032), 0.4))

    def leg(self, lines, look):
        """0 looks away from her, -90 ahead; heights."""
        for line in lines:
            self.lay(line, look, lambda a, z: (V((*read(LEG, z)[3:], z)), V((math.cos(math.radians(a)), math.sin(math.radians(a)), 0))),
                     lambda z: (math.radians(read(LEG, z)[0]), 1))


    def foot(self, lines, look):
        """On the upper side: metres from its middle, and ahead of the ankle."""
        for line in lines:
            self.lay(line, look, lambda x, y: (V((0.074 + x, 0.008 - y, 0)), V((0, 0, 1))), lambda y: (1, 1))


# --- what most clothes do

WAIST_FOLDS = [[(-57, 0.930, 4.6), (-61, 0.965, 3.2), (-69, 1.004, 0.4)], [(-79, 0.930, 3.0), (-80, 0.952, 2.0), (-83, 0.974, 0.4)],
               [(-105, 0.930, 4.2), (-103, 0.962, 2.8), (-97, 0.992, 0.4)], [(-128, 0.930, 5.2), (-122, 0.970, 3.6), (-111, 1.014, 0.4)],
               [(-24, 0.932, 4.2), (-21, 0.975, 3.4), (-29, 1.026, 0.4)], [(-159, 0.932, 4.2), (-161, 0.968, 3.2), (-153, 1.012, 0.4)],
               [(66, 0.930, 4.4), (70, 0.975, 3.0), (80, 1.020, 0.4)], [(94, 0.930, 3.4), (93, 0.955, 2.4), (90, 0.985, 0.4)],
               [(118, 0.930, 4.8), (113, 0.972, 3.2), (102, 1.012, 0.4)], [(28, 0.932, 4.0), (32, 0.975, 3.0), (42, 1.020, 0.4)],
               [(152, 0.932, 4.0), (149, 0.970, 3.0), (140, 1.008, 0.4)]]
UNDER_ARM = [[(-14, 1.122, 0.3), (-31, 1.098, 3.8), (-52, 1.086, 0.4)], [(-14, 1.090, 0.3), (-27, 1.062, 3.0), (-42, 1.044, 0.4)],
             [(-166, 1.122, 0.3), (-150, 1.096, 3.8), (-130, 1.080, 0.4)], [(-166, 1.084, 0.3), (-156, 1.062, 2.6), (-143, 1.050, 0.4)],
             [(22, 1.124, 0.3), (40, 1.090, 3.8), (56, 1.046, 0.4)], [(158, 1.124, 0.3), (141, 1.092, 3.8), (124, 1.052, 0.4)]]


def folds(part, look, low=0.930, above=None):
    """Of whatever lies on her torso now, from its hem or belt on; `above` is what they look like at her arms."""
    cloth = Cloth(part)
    cloth.torso([[(a, z + low - 0.930, w) for a, z, w in line] for line in WAIST_FOLDS], look)
    cloth.torso(UNDER_ARM, above or look)


def sleeve(part, since, look, end, isLong=True):
    """At its end it is gathered, at the elbow it bends."""
    cloth = Cloth(part, since)
    cloth.arm([[(a, end - 0.02, w), (a + lean, end - 0.02 - long * 0.5, w * 0.7), (a + lean * 2.6, end - 0.02 - long, 0.4)]
               for a, w, lean, long in ((20, 3.0, 5, 0.20), (74, 3.4, -4, 0.26), (128, 2.8, 4, 0.18), (-48, 3.2, 4, 0.24), (-110, 3.0, -5, 0.20))], look)
    cloth.arm([[(28, 0.24, 0.4), (66, 0.17, 3.0), (112, 0.20, 0.4)], [(-30, 0.26, 0.4), (-70, 0.18, 3.0), (-112, 0.22, 0.4)]], look)
    if isLong:
        cloth.arm([[(48, 0.86, 0.4), (98, 0.93, 3.2), (150, 1.01, 0.4)], [(40, 1.10, 0.4), (96, 1.05, 2.8), (146, 0.99, 0.4)],
                   [(58, 1.26, 0.4), (100, 1.20, 2.2), (140, 1.12, 0.4)], [(-40, 0.80, 0.4), (-84, 0.90, 2.8), (-130, 0.94, 0.4)]], look)


def stocking(part, since, top, low, sheen, look):
    """A sheen along the shin; it is gathered at the knee and the ankle."""
    cloth = Cloth(part, since, 0.0009)
    if sheen:
        long = top - low
        cloth.leg([[(-62, top - 0.02, 0.3), (-60, top - long * 0.22, 3.6), (-58, top - long * 0.45, 3.2), (-55, top - long * 0.72, 3.4), (-52, low + 0.03, 0.3)]], sheen)
    lines = [[(-136, 0.470, 0.4), (-106, 0.459, 2.2), (-74, 0.466, 0.4)], [(-120, 0.414, 0.4), (-92, 0.405, 2.2), (-58, 0.414, 0.4)],
             [(60, 0.446, 0.4), (90, 0.438, 2.6), (122, 0.447, 0.4)], [(66, 0.424, 0.4), (94, 0.417, 2.2), (118, 0.425, 0.4)],
             [(-138, 0.176, 0.4), (-104, 0.164, 2.4), (-66, 0.172, 0.4)], [(-104, 0.150, 0.4), (-76, 0.140, 2.0), (-40, 0.150, 0.4)],
             [(50, 0.172, 0.4), (84, 0.160, 2.4), (120, 0.170, 0.4)]]
    cloth.leg([line for line in lines if top - 0.02 > line[1][1] > low + 0.03], look)


def plated(part, since, look, at=(52, -52)):
    """Seams along steel on an arm."""
    Cloth(part, since).arm([[(a, 1.10, 1.1), (a, 1.72, 1.1), True] for a in at], look)


def laced(part, since, look, count=3):
    """Shoes with laces and a cap over the toes."""
    cloth = Cloth(part, since, 0.0014)
    cloth.foot([[(-0.017, 0.040 + 0.011 * i, 1.5), (0.017, 0.044 + 0.011 * i, 1.5), True] for i in range(count)], look)
    cloth.foot([[(-0.034, 0.066, 0.9), (-0.020, 0.076, 0.9), (0, 0.080, 0.9), (0.020, 0.076, 0.9), (0.034, 0.066, 0.9)]], look)


def ribs(part, since, high, low, look):
    """Knitted."""
    Cloth(part, since).leg([[(a, high, 1.3), (a, low, 1.3), True] for a in range(0, 360, 24)], look)


def shade_below(part, high, low):
    """Skin that a hem or the chin keeps the light from."""
    if "skin" not in part.materials:
        return
    skin, shade = part.look("skin"), part.look("skin_shade")
    for i, (face, look) in enumerate(zip(part.faces, part.looks)):
        if look == skin:
            middle = sum((part.points[k] for k in face), V()) / len(face)
            if (low < middle.z < high and abs(middle.x) < 0.14) or (middle.z > 1.222 and abs(middle.x) < 0.05):
                part.looks[i] = shade
