"""Hair: a cap, and tapered locks that lie over it."""
import math

from mathutils import Vector as V
from mathutils.bvhtree import BVHTree

from face import LOWER, PROFILE, head
from shapes import Part, Surface, mix, read, smooth, step

MIDDLE, HEIGHT = V((0, 0.0065, 1.392)), 0.152
ROOT = "Hair_root"


def skull(around, down, r=1.0):
    """A place on the head: degrees around, 0 ahead and 90 at her left; degrees down from the crown."""
    a, t = math.radians(around), math.radians(down)
    z = MIDDLE.z + math.cos(t) * HEIGHT
    width, ahead, behind = read(PROFILE, min(max(z, 1.29), PROFILE[-1][0]))
    p = V((math.sin(a) * width, (behind - ahead) / 2 - math.cos(a) * (ahead + behind) / 2, z))
    return MIDDLE + (p - MIDDLE) * r


def out_of_head(p):
    p = V(p)
    c = V((0, 0.006, min(p.z, MIDDLE.z)))
    return (p - c).normalized()


def cap(part, look="hair", hairline=60, nape=118, r=1.055, low=0):
    """The hair close to her head. Where it is combed up, it begins `low` degrees further down in the middle of her neck."""
    around, rows = (36, 11) if part.fine == 2 else (18, 6)
    points, faces = [skull(0, 0, r)], []
    for j in range(1, rows + 1):
        for i in range(around):
            a = 360 * i / around
            side = min(a, 360 - a)
            end = hairline + (92 - hairline) * step(35, 75, side) + (nape - 92) * step(80, 112, side) + low * step(112, 160, side)
            t = j / rows
            sink = 1 if t < 0.85 else 1 - (t - 0.85) / 0.15 * 0.10
            points.append(skull(a, end * t, r * sink))
    faces += [(0, 1 + i, 1 + (i + 1) % around) for i in range(around)]
    for j in range(rows - 1):
        for i in range(around):
            a, b = 1 + j * around + i, 1 + j * around + (i + 1) % around
            faces.append((a, a + around, b + around, b))
    part.add(points, [ROOT] * len(points), faces, look)


def fall(around, start, end, r=1.07, drop=0.0, sweep=0.0, steps=7, lift=0.03, inward=0.0):
    """A path down the head, and on straight down for `drop`; `sweep` turns it around the head on its way."""
    path = []
    for i in range(steps):
        s = i / (steps - 1)
        p = skull(around + sweep * s * s, start + (end - start) * s, r + lift * math.sin(math.pi * min(1, s * 1.15)) -
                  0.02 * (1 - s) ** 2)
        path.append(p)
    if drop:
        last = path[-1]
        more = max(2, round(drop / 0.045))
        way = V((last.x, last.y - 0.006, 0)).normalized()
        for i in range(1, more + 1):
            s = i / more
            path.append(last + V((0, 0, -drop * s)) - way * (inward * s * s))
    return path


def combed(part, border, goal, knot, strands=12, streaks=(), high=1.095):
    """Hair that is combed to where a tail is tied, in shallow waves from a border (around, down): `goal` is the spot on the
    head below the `knot`. Each of the `streaks` is a fine dark line: where along the border, from where to where."""
    def way(around, down):
        a, t = math.radians(around), math.radians(down)
        return V((math.sin(a) * math.sin(t), -math.cos(a) * math.sin(t), math.cos(t)))

    def place(u, s, off=0.0):
        """u along the border and s on the way to the tail, both from 0 to 1."""
        at = [i / (len(border) - 1) for i in range(len(border))]
        begin = way(*[smooth([p[i] for p in border], at, [u])[0] for i in (0, 1)])
        p = begin.slerp(way(*goal), s * 0.97)
        wave = 0.020 * (abs(math.sin(math.pi * strands * u)) ** 0.6 - 0.6) * math.sin(math.pi * min(1, 0.12 + s)) ** 0.7
        rolled = min(1, min(u, 1 - u) * strands * 2) ** 0.5  # at both ends into the hair below
        r = 1.0 + ((high - 1.0) * min(1, s * 7) ** 0.5 + wave + 0.012 * s) * rolled + off
        return skull(math.degrees(math.atan2(p.x, -p.y)), math.degrees(math.acos(max(-1, min(1, p.z)))), r)
    columns, ways = (strands * 6, (0, 0.035, 0.09, 0.18, 0.30, 0.44, 0.58, 0.72, 0.86, 1)) if part.fine == 2 else (
        strands * 2, (0, 0.07, 0.3, 0.65, 1))
    points = [place(i / columns, s) for i in range(columns + 1) for s in ways] + [V(knot)]
    n, faces = len(ways), []
    for i in range(columns):
        faces += [(i * n + j, i * n + j + 1, (i + 1) * n + j + 1, (i + 1) * n + j) for j in range(n - 1)]
        faces.append((i * n + n - 1, len(points) - 1, (i + 1) * n + n - 1))
    a, b, c = (points[k] for k in faces[columns // 2 * n + n // 2][:3])
    if (b - a).cross(c - a).dot(out_of_head(a)) < 0:
        faces = [tuple(reversed(face)) for face in faces]
    part.add(points, [ROOT] * len(points), faces, "hair")
    for u, begin, end in streaks:
        count = 6 if part.fine == 2 else 3
        path = [place(u, begin + (end - begin) * k / count, 0.005) for k in range(count + 1)]
        sides = [(path[min(k + 1, count)] - path[max(k - 1, 0)]).cross(out_of_head(p)).normalized() *
                 0.0026 * math.sin(math.pi * (0.05 + 0.9 * k / count)) for k, p in enumerate(path)]
        line = [p + side * way for p, side in zip(path, sides) for way in (1, -1)]
        part.add(line, [ROOT] * len(line), [(k, k + 2, k + 3, k + 1) for k in range(0, count * 2, 2)], "yy_hair_line")


def bangs(part, locks, look="hair", thick=0.0105):
    for around, end, width, sweep in locks:
        path = fall(around, 6, end, 1.075, sweep=sweep)  # from the crown, or it gapes when she bows
        part.lock(path, width, thick, look, out_of_head, taper=0.45, begin=0.42)
        if part.fine == 2 and width > 0.0215:
            shine(part, path, thick, look)


def shine(part, path, thick, look, first=2, width=0.0048, reach=1):
    """A streak of light along the middle of a lock."""
    path = [p + out_of_head(p) * thick * 0.93 for p in path[first:first + 3]]
    path = [path[1].lerp(path[0], 0.65 * reach), path[1], path[1].lerp(path[2], 0.55 * reach)]
    part.lock(path, width, 0.0014, "yy_" + look + "_light", out_of_head, taper=0.5, begin=0.15, steps=4)


def headset(part):
    ring = [skull(90 if a >= 0 else -90, abs(a), 1.110 + 0.050 * abs(a) / 80) for a in range(-84, 85, 12)]
    part.tube([(p, 0.0060, 0.0100, ROOT) for p in ring], "dark", 8, 1, ends=(0.3, 0.3))
    for side in (1, -1):
        ear = V((side * 0.1420, 0.010, 1.372))
        part.tube([(ear - V((side * 0.014, 0, 0)), 0.030, 0.034, ROOT), (ear, 0.036, 0.040, ROOT),
                   (ear + V((side * 0.014, 0, 0)), 0.031, 0.035, ROOT)], "main", 14, 1, front=(0, 0, 1), ends=(0, 0.1))
        part.tube([(ear + V((side * 0.013, 0, 0)), 0.020, 0.023, ROOT), (ear + V((side * 0.019, 0, 0)), 0.018, 0.021, ROOT)],
                  "yy_glow", 12, 1, front=(0, 0, 1), ends=(0, 0.1))
    part.tube([(V((0.146, -0.010, 1.350)), 0.0032, 0.0032, ROOT), (V((0.136, -0.070, 1.308)), 0.0032, 0.0032, ROOT),
               (V((0.095, -0.118, 1.282)), 0.0032, 0.0032, ROOT)], "dark", 6, 2)
    part.ball((0.090, -0.121, 1.280), 0.0080, ROOT, "accent", 8)


def band(part, place, way, size, look):
    part.band(place, size, size, 0.022, size * 0.42, ROOT, look, 12, way, front=(0, 0.3, 1))


def chain(joints, names, places):
    """Joints one below the other, and what gives the weights along them."""
    parent = ROOT
    for name, place in zip(names, places):
        joints[name] = (parent, tuple(place))
        parent = name

    def weights(s):
        at = s * len(names) - 0.35
        i = max(0, min(len(names) - 1, int(at)))
        if at <= 0:
            return {names[0]: 1}
        return mix(names[i], names[min(i + 1, len(names) - 1)], max(0, min(1, at - i)))
    return weights


# --- what one knows each of them by, however she wears the rest

AKO = [(-64, 92, 0.022, -10), (-46, 92, 0.027, -9), (-27, 88, 0.028, -4), (-8, 84, 0.025, 7),
       (11, 89, 0.028, 8), (30, 87, 0.027, 6), (48, 92, 0.027, 8), (65, 93, 0.022, 10),
       (2, 72, 0.020, -12), (-37, 76, 0.020, 8), (39, 76, 0.020, -6)]
SENA = [(-60, 95, 0.024, -12), (-40, 95, 0.028, -14), (-18, 92, 0.029, -18), (4, 90, 0.029, -22),
        (26, 82, 0.026, -24), (40, 80, 0.022, 16), (56, 90, 0.026, 12), (70, 95, 0.022, 8)]


def across(path):
    """Out of a tail's bend to its side: along the bend, a lock would twist where it leaves its band."""
    way = (path[1] - path[0]).cross(path[-1] - path[0]).normalized()
    return lambda p: way


def ahoge(part):
    path = [V((0.004, -0.03, 1.545)), V((0.012, -0.035, 1.585)), V((0.034, -0.045, 1.606)), V((0.060, -0.060, 1.592))]
    part.lock(path, 0.010, 0.006, "hair", lambda p: V((0, -1, 0.2)), taper=0.3, begin=0.9)


def even_bangs(part):
    """Mio: cut even above the eyes."""
    for i in range(-4, 5):
        path = fall(i * 14.5, 14, 88 - 0.12 * i * i + 1.8 * (i % 2), 1.07, sweep=i * 1.1, lift=0.025)
        part.lock(path, 0.0275, 0.0100, "hair", out_of_head, taper=0.80, begin=0.45, tip=0.62)
        if part.fine == 2:
            shine(part, path, 0.0100, "hair", width=0.0190, reach=0.5) # together a broken ring


# --- each her own

def twin_tails(part, joints):
    """Ako: two long tails that swing, tied high with ribbons."""
    cap(part, nape=129, low=22)
    bangs(part, AKO)
    for side in (1, -1):
        part.lock(fall(side * 78, 34, 96, 1.06, drop=0.080, sweep=side * 4, inward=0.016), 0.021, 0.013, "hair",
                  out_of_head, taper=0.5)
        part.lock(fall(side * 92, 40, 100, 1.04, drop=0.035, sweep=side * 6, inward=0.010), 0.020, 0.012, "hair",
                  out_of_head, taper=0.5)
        # from the parting behind, from the nape and from the temples
        knot = V((side * 0.112, 0.062, 1.494))
        border = [(179, 10), (179, 40), (179, 75), (180, 118), (180, 149), (155, 146), (130, 128), (108, 100), (88, 78), (62, 50), (40, 22)]
        combed(part, [(side * around, down) for around, down in border], (side * 121, 47), knot, 14,
               [(0.12, 0.1, 0.6), (0.22, 0.45, 0.95), (0.33, 0.06, 0.5), (0.42, 0.4, 0.95), (0.50, 0.05, 0.7), (0.59, 0.5, 0.95),
                (0.66, 0.06, 0.45)])
        names = [f"Tail_{'L' if side > 0 else 'R'}_{i}" for i in (1, 2, 3, 4)]
        middle = [V((side * 0.120, 0.064, 1.496)), V((side * 0.185, 0.084, 1.468)), V((side * 0.232, 0.096, 1.360)),
                  V((side * 0.240, 0.100, 1.225)), V((side * 0.226, 0.094, 1.085)), V((side * 0.222, 0.080, 0.955))]
        weights = chain(joints, names, middle[1:5])
        out = across(middle)
        part.lock(middle, 0.044, 0.050, "hair", out, weights, taper=0.5, begin=0.35, sides=10)
        for a, length, spread in ((20, 0.93, 0.026), (100, 0.86, 0.030), (190, 0.97, 0.027), (275, 0.80, 0.030)):
            shift = V((math.cos(math.radians(a)) * spread, math.sin(math.radians(a)) * spread, 0))
            path = [p.lerp(middle[0], 0) + shift * min(1, 0.25 + i * 0.35) for i, p in enumerate(middle)]
            path[-1] = path[-2].lerp(path[-1], length * 1.05)
            part.lock(path, 0.027, 0.022, "hair", out, weights, taper=0.45, begin=0.4, sides=8)
        way = (middle[1] - middle[0]).normalized()
        band(part, middle[0] + way * 0.012, way, 0.021, "accent")
    ahoge(part)


def long_straight(part, joints):
    """Mio: straight down to the waist, cut even above the eyes and at the chin."""
    cap(part, nape=125)
    even_bangs(part)
    for side in (1, -1):
        for around, drop, width in ((70, 0.112, 0.021), (84, 0.118, 0.022)):
            part.lock(fall(side * around, 22, 97, 1.065, drop=drop, inward=0.010), width, 0.0115, "hair", out_of_head,
                      taper=0.93, begin=0.5, tip=0.85)
    names = ["Hair_back_1", "Hair_back_2", "Hair_back_3"]
    weights = chain(joints, names, [V((0, 0.145, 1.33)), V((0, 0.150, 1.17)), V((0, 0.140, 1.01))])

    def falling(start):
        return lambda s: {ROOT: 1} if s < start else mix(ROOT, weights((s - start) / (1 - start)), min(1, (s - start) * 6))
    for k, around in enumerate(range(100, 261, 16)):
        back = abs(180 - around) / 80
        path = fall(around, 20, 104, 1.075, drop=0.40 + 0.05 * (1 - back), inward=0.02 + 0.03 * back, steps=6)
        part.lock(path, 0.034, 0.017, "hair", out_of_head, falling(0.30), taper=0.84, begin=0.5, tip=0.42)
    for around in range(108, 253, 24):
        path = fall(around, 30, 104, 1.035, drop=0.36, inward=0.03, steps=6)
        part.lock(path, 0.036, 0.014, "hair_dark", out_of_head, falling(0.30), taper=0.84, begin=0.5, tip=0.5)
    # a hairband
    ring = [skull(90 if a >= 0 else -90, abs(a), 1.078 + 0.072 * abs(a) / 80) for a in range(-80, 81, 10)]
    part.tube([(p + V((0, -0.010, 0)), 0.0060, 0.0125, ROOT) for p in ring], "accent", 8, 2, ends=(0.3, 0.3))


def bob(part, joints):
    """Sena: short, swept to one side, with clips, and a little tail at the neck."""
    cap(part, nape=122)
    bangs(part, SENA)
    for side in (1, -1):
        part.lock(fall(side * 80, 26, 98, 1.07, drop=0.088, sweep=side * 2, inward=0.030), 0.025, 0.014, "hair",
                  out_of_head, taper=0.5)
        part.lock(fall(side * 97, 30, 100, 1.07, drop=0.072, sweep=side * 4, inward=0.022), 0.028, 0.015, "hair",
                  out_of_head, taper=0.5)
    for k, around in enumerate(range(112, 249, 17)):
        part.lock(fall(around, 24, 104, 1.085, drop=0.050 + 0.012 * (k % 2), inward=0.026), 0.033, 0.018, "hair",
                  out_of_head, taper=0.55)
    for around in range(20, 340, 46):
        part.lock(fall(around, 4, 62, 1.085, sweep=10), 0.030, 0.008, "hair", out_of_head, taper=0.6, begin=0.4)
    weights = chain(joints, ["Hair_back_1", "Hair_back_2"], [V((0, 0.135, 1.285)), V((0, 0.165, 1.215))])
    knot = V((0, 0.118, 1.300))
    path = [knot, knot + V((0, 0.030, -0.012)), knot + V((0, 0.050, -0.065)), knot + V((0, 0.046, -0.130)),
            knot + V((0, 0.036, -0.185))]
    part.lock(path, 0.024, 0.021, "hair", lambda p: V((0, 1, 0.3)), weights, taper=0.45, begin=0.4, sides=8)
    band(part, knot + V((0, 0.012, -0.004)), V((0, 1, -0.35)).normalized(), 0.015, "accent")
    for z in (0.0, 0.020):
        a = skull(47, 66 + z * 420, 1.155)
        b = skull(66, 60 + z * 420, 1.145)
        part.tube([(a, 0.0042, 0.0032, ROOT), (b, 0.0042, 0.0032, ROOT)], "accent", 8, 1, front=tuple(out_of_head(a)),
                  ends=(0.5, 0.5))


def pony(part, joints):
    """Lila: a high tail with a curl, and the headset through which all hear her."""
    cap(part, nape=129, low=22)
    bangs(part, [(-66, 96, 0.022, -6), (-50, 93, 0.026, -6), (-31, 84, 0.027, 4), (-13, 88, 0.027, -6),
                 (5, 84, 0.026, 6), (22, 89, 0.027, 6), (39, 84, 0.026, -5), (55, 93, 0.025, 6), (69, 96, 0.021, 6)])
    for side in (1, -1):
        part.lock(fall(side * 80, 30, 98, 1.065, drop=0.135, sweep=side * 3, inward=-0.010), 0.017, 0.012, "hair",
                  out_of_head, taper=0.6)
    knot = V((-0.062, 0.100, 1.530))
    border = [(40, 24), (66, 50), (84, 78), (104, 100), (132, 128), (160, 147), (200, 147), (228, 128), (256, 100), (276, 78), (294, 50), (320, 24)]
    combed(part, border, (212, 26), knot, 22, [(0.25, 0.05, 0.4), (0.32, 0.5, 0.95), (0.39, 0.06, 0.5), (0.46, 0.4, 0.9), (0.52, 0.05, 0.35),
                                               (0.57, 0.5, 0.95), (0.63, 0.06, 0.6), (0.70, 0.3, 0.9)])
    middle = [knot, V((-0.128, 0.140, 1.575)), V((-0.208, 0.160, 1.520)), V((-0.238, 0.158, 1.395)),
              V((-0.220, 0.140, 1.265)), V((-0.226, 0.130, 1.150)), V((-0.268, 0.124, 1.085))]
    names = ["Tail_1", "Tail_2", "Tail_3", "Tail_4"]
    weights = chain(joints, names, middle[1:5])

    out = across(middle)
    part.lock(middle, 0.046, 0.052, "hair", out, weights, taper=0.45, begin=0.35, sides=10)
    for a, length, spread in ((30, 0.95, 0.030), (105, 0.80, 0.032), (200, 0.90, 0.030), (285, 0.98, 0.031)):
        shift = V((math.cos(math.radians(a)) * spread, math.sin(math.radians(a)) * spread, 0))
        path = [p + shift * min(1, 0.2 + i * 0.3) for i, p in enumerate(middle)]
        path[-1] = path[-2].lerp(path[-1], length)
        part.lock(path, 0.027, 0.023, "hair", out, weights, taper=0.4, begin=0.4, sides=8)
    band(part, knot + V((-0.018, 0.011, 0.012)), V((-0.75, 0.45, 0.5)).normalized(), 0.023, "accent")
    headset(part)


def cast_fringe(part, low=0.017, aside=0.006, columns=84, rows=5):
    """The shade that the fringe throws on the forehead: it follows the hair's edge, a little below it and away from the light."""
    face, hair = Surface(head(2)), Surface(part)

    def edge(x):  # where one sees the forehead, looking down from the hair
        z = 1.455
        while z > 1.300 and hair.isAhead(x, z):
            z -= 0.001
        return z
    points = []
    for i in range(columns + 1):
        x = 0.108 * (2 * i / columns - 1)
        end = edge(x - aside)
        points += [face.at(x, end + 0.034 - (0.034 + low) * j / rows, 0.0007) for j in range(rows + 1)]
    n = rows + 1
    part.add(points, [ROOT] * len(points), [(i * n + j, i * n + j + 1, (i + 1) * n + j + 1, (i + 1) * n + j)
                                            for i in range(columns) for j in range(rows)], "yy_shade")


# How far down its fine dark lines run behind, where hair falls straight from the crown; what is combed to a tail has its own
SMOOTH = {"long_straight": 0.98, "bob": 1.31, "ember_waves": 0.98, "on_air": 0.98, "windy_bob": 1.31, "star_fall": 0.98,
          "twin_tails": None, "pony": None, "wind_tail": None, "rain_tails": None}


def gloss(part, low):
    """A ring of light around the head and a few lines, as one sees them from behind: in battle one looks at little else."""
    tree = BVHTree.FromPolygons(part.points, part.faces)

    def on_hair(x, z, off):
        hit, normal, face, _ = tree.ray_cast(V((x, 1, z)), V((0, -1, 0)))
        if hit is None:
            return None
        return hit + normal * off, part.joints[part.faces[face][0]]

    def diamond(corners, look, off):
        found = [on_hair(x, z, off) for x, z in corners]
        if all(found):
            part.add([p for p, _ in found], [joints for _, joints in found], [(3, 2, 1, 0)], look)
    for i in range(-3, 4):
        x, high = i * 0.0305, 0.040 if i % 2 else 0.058
        z = 1.452 - 2.2 * x * x
        half = 0.0105 * (1 - 0.12 * abs(i))
        diamond([(x, z + high * 0.4), (x - half, z), (x * 1.02, z - high * 0.6), (x + half, z)], "yy_hair_light", 0.004 if part.fine == 2 else 0.007)
    if low is None or part.fine == 1:
        return
    for x, top, length in ((-0.072, 1.385, 1.0), (-0.022, 1.395, 0.72), (0.034, 1.39, 0.9), (0.078, 1.37, 0.6)):
        end = top - (top - low) * length
        middle = top - (top - end) * 0.4
        diamond([(x, top), (x - 0.0022, middle), (x, end), (x + 0.0022, middle)], "yy_hair_line", 0.005)


STYLES = {"pony": pony, "twin_tails": twin_tails, "long_straight": long_straight, "bob": bob}


def make_hair(style, fine):
    """The part, and the joints that it brings along."""
    part, joints = Part(fine), {}
    STYLES[style](part, joints)
    if style in SMOOTH:
        gloss(part, SMOOTH[style])
    if fine == 2:
        cast_fringe(part)
    part.move(LOWER)
    return part, {name: (parent, V(place) + V(LOWER)) for name, (parent, place) in joints.items()}
