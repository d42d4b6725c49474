"""Makes the fields on which one fights:

    blender -b -t 1 --factory-startup -P content/stages/make.py [-- NAME …]

with Debian's blender. The same script always gives the same bytes. One moves within 50 m of the middle; what stands
there hides nobody, so all that is high begins outside."""
import math
import os
import random
import re
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from mathutils import Vector as V, geometry  # noqa: E402

from solid import HERE, Solid, begin, node, paint, ring, save  # noqa: E402

SOLID = "Corvanthe/Stage/Solid"


class Field(Solid):
    """Leaves out what nobody can see who stays on the field. So a camera behind somebody at its edge looks through all
    that stands there."""

    def face(self, corners, paint):
        corners = [V(corner) for corner in corners]
        normal = geometry.normal(corners)
        nearest = 49 * math.hypot(normal.x, normal.y) + max(0, 16 * normal.z)
        if nearest > corners[0].dot(normal):
            super().face(corners, paint)


def tone_of(colour):
    return [int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)] + [1.0]


def star_of(folder):
    """The light that its star throws on the ground: where it dazzles, and in which colour."""
    with open(os.path.join(HERE, "..", "bundles", folder, folder + ".template"), encoding="utf-8") as file:
        way, colour = re.search(r"@LensFlare +direction=\((.*?)\) +colour=(#\w{6})", file.read()).groups()
    return dict(_Star=[float(part) for part in way.split(",")] + [0.0], _StarLight=tone_of(colour))


def colours(haze, light={}, **all_of_them):
    """A colour that ends in "!" shines by itself."""
    for name, colour in all_of_them.items():
        paint(name, colour[:7], SOLID, _Glow=float(colour.endswith("!")), _Haze=tone_of(haze), **light)


def at(angle, radius, z=0.0):
    return V((math.cos(angle) * radius, math.sin(angle) * radius, z))


def plates(to, rings, tones, size=5.0, gap=0.05, height=lambda angle, radius: 0.0, lost=0.0):
    """Ground of flat plates, each in one of the tones and as wide as the others, with gaps between them. `lost`: how many
    of the outermost ones are gone."""
    for k, (near, far) in enumerate(zip(rings, rings[1:])):
        count, phase = max(8, round(math.pi * (near + far) / size)), random.random()
        for i in range(count):
            if random.random() < lost * max(0, near / 50 - 0.5):
                continue
            a, b = (2 * math.pi * (i + phase + side) / count for side in (0, 1))
            corners = [at(t + way * gap / r, r + out * gap, height(t, r)) for t, r, way, out in (
                (a, near, 1, 1), (a, far, 1, -1), (b, far, -1, -1), (b, near, -1, 1)) if r]
            to.face(corners if near else corners + [V()], random.choice(tones))


def rubble(to, place, size, tone):
    rubble_of(random, to, place, size, tone)


def rubble_of(chance, to, place, size, tone):
    """A broken piece that lies on the ground."""
    turn = chance.uniform(0, 6)
    points = [V((math.cos(turn + t) * size * k, math.sin(turn + t) * size * k * 0.7, z)) for t, k, z in (
        (0.2, 1, 0), (1.9, 0.9, 0), (3.3, 1.1, 0), (4.9, 0.9, 0), (0.6, 0.6, 0.5 * size), (2.7, 0.7, 0.3 * size),
        (4.4, 0.5, 0.6 * size))]
    to.hull([place + p for p in points], lambda normal, middle: tone if normal.z > -0.5 else None)


def tuft(to, place, height, tone, blades=3):
    """What grows in a gap: blades of light."""
    for _ in range(blades):
        turn, lean = random.uniform(0, 2 * math.pi), random.uniform(0.15, 0.6) * height
        side = V((math.cos(turn), math.sin(turn), 0)) * 0.07
        tip = place + V((math.cos(turn + 1.6) * lean, math.sin(turn + 1.6) * lean, height * random.uniform(0.6, 1)))
        to.tri(place - side, place + side, tip, tone)
        to.tri(place + side, place - side, tip, tone)


def arcs(to, radius, width, count, gap, tone, z=0.03):
    """A broken ring of light in the ground."""
    for i in range(count):
        if random.random() < gap:
            continue
        a, b = 2 * math.pi * i / count, 2 * math.pi * (i + 0.92) / count
        to.quad(at(a, radius, z), at(a, radius + width, z), at(b, radius + width, z), at(b, radius, z), tone)


def patch_at(to, middle, angle, long, wide, tone):
    out, side = at(angle, 1), at(angle + math.pi / 2, 1)
    to.quad(*[middle + out * u * long / 2 + side * w * wide / 2 for u, w in ((-1, -1), (1, -1), (1, 1), (-1, 1))], tone)


def band(to, radius, width, tone, count=48, z=0.0):
    """A ring without gaps."""
    for i in range(count):
        a, b = 2 * math.pi * i / count, 2 * math.pi * (i + 1) / count
        to.quad(at(a, radius, z), at(a, radius + width, z), at(b, radius + width, z), at(b, radius, z), tone)


def tower(to, angle, radius, width, height, tone, foot=-40):
    middle, along, out = at(angle, radius), V((-math.sin(angle), math.cos(angle), 0)), at(angle, 1)
    cut = random.uniform(0, 0.3) * width * 2
    to.hull([middle + along * s * width + out * d * width * 0.7 + V((0, 0, z)) for s in (-1, 1) for d in (-1, 1)
             for z in (foot, height - (cut if s > 0 else 0))]
            + [middle + along * random.uniform(-0.5, 0.5) * width + V((0, 0, height + random.uniform(0, width)))], tone)
    if radius > 200:
        return
    # What stands on its roof: a tank or a mast, as its place has it.
    own, edge = random.Random(round(angle * 1000)), tone + "_edge"
    roof = V((0, 0, height - cut * 0.5 - 0.5))
    for _ in range(own.choice((0, 1, 1)) if radius < 160 else 0):
        place = middle - out * width * 0.35 + along * own.uniform(-0.7, 0.7) * width + roof
        if own.random() < 0.5:
            wide, tall = own.uniform(0.14, 0.22) * width, own.uniform(2.5, 4.5)
            to.hull([place + V(p) for p in ring(0, wide, wide, 5) + ring(tall, wide, wide, 5) + [(0, 0, tall + wide * 0.7)]], edge)
        else:
            tall = own.uniform(6, 12)
            beam(to, place, place + V((0, 0, tall)), 0.16, edge)
            for z in (0.6, 0.8):
                beam(to, place + along * -1.1 + V((0, 0, tall * z)), place + along * 1.1 + V((0, 0, tall * z)), 0.1, edge)
    # Ledges across its face, and pillars at both ends of it.
    front = middle - out * (width * 0.7 + 0.04)
    for z in range(own.randint(4, 9), int(height - cut - 1), 14):
        a, b = (front + along * k * width * 0.998 + V((0, 0, z)) for k in (-1, 1))
        to.quad(b, a, a + V((0, 0, 0.4)), b + V((0, 0, 0.4)), edge)
    if height - cut > 14:
        for k in (-1, 1):
            a, b = (front + along * k * width * side + V((0, 0, -3)) for side in (0.93, 0.998))
            corners = (a, b, b + V((0, 0, height - cut + 3)), a + V((0, 0, height - cut + 3)))
            to.quad(*(corners[::-1] if k > 0 else corners), edge)
    # Floor by floor, most windows dark. They run this way round for who stands on the field.
    isNear = radius < 120
    face, floor, wide = middle - out * (width * 0.7 + 0.06), 3.4 if isNear else 4.6, 1.5 if isNear else 2.3
    columns, z = max(2, int(width * 1.72 / (wide * 1.55))), -2.0
    while z < height - cut - floor * 0.5 - 1.2:
        for k in range(columns):
            if random.random() < 0.16:
                continue
            x, up = (k + 0.5 - columns / 2) * wide * 1.55, V((0, 0, floor * 0.52))
            a, b = (face + along * (x + s * wide / 2) + V((0, 0, z)) for s in (-1, 1))
            to.quad(b, a, a + up, b + up, "window" if random.random() < (0.13 if isNear else 0.08) else tone + "_pane")
        z += floor


def town(to, rows):
    """Rows of towers around, each row paler than the one before it."""
    for radius, count, width, height, tone in rows:
        for i in range(count):
            tower(to, 2 * math.pi * (i + random.random()) / count, radius * random.uniform(0.93, 1.07),
                  random.uniform(*width), random.uniform(*height), tone)


def box(to, middle, size, tone, turn=0.0, top=1.0, edge=None):
    """A box, which `top` makes narrower above."""
    c, s = math.cos(turn), math.sin(turn)
    corners = []
    for x in (-0.5, 0.5):
        for y in (-0.5, 0.5):
            for z in (0, 1):
                k = top if z else 1
                corners.append(V(middle) + V(((c * x * size[0] - s * y * size[1]) * k,
                                              (s * x * size[0] + c * y * size[1]) * k, z * size[2])))
    to.hull(corners, tone, edge, 0.05)


def beam(to, a, b, width, tone):
    a, b = V(a), V(b)
    side = (b - a).orthogonal().normalized() * width
    other = side.cross((b - a).normalized())
    to.hull([end + side * x + other * y for end in (a, b) for x in (-1, 1) for y in (-1, 1)], tone)


# --- the square above the town, in the evening

def inlays(to):
    """What lies in the ground round the middle, where every victory is filmed: worn marks, gratings and bolts."""
    own = random.Random(3)

    def patch(angle, radius, long, wide, tone, z=0.015, turn=0.0):
        patch_at(to, at(angle, radius, z), angle + turn, long, wide, tone)
    for radius in (0.50, 0.80, 1.20, 2.62):
        band(to, radius, 0.025, "mark", 36, 0.015)
    for i in range(4):  # the star in the middle has four more points, and a rim
        to.quad(*[at(math.pi * (i + 0.5) / 2 + w, r, 0.012) for r, w in ((0.28, -0.5), (0.5, 0), (0.28, 0.5), (0, 0))], "mark")
        a, b = math.pi * i / 2, math.pi * (i + 1) / 2
        to.quad(at(a, 0.34, 0.025), at(a, 0.37, 0.025), at(b, 0.37, 0.025), at(b, 0.34, 0.025), "ground4")
    for i in range(24):
        patch(2 * math.pi * i / 24, 0.74 if i % 6 else 0.68, 0.07 if i % 6 else 0.18, 0.02 if i % 6 else 0.035, "mark")
    for i in range(48):  # a scale, as of a compass
        patch(2 * math.pi * i / 48, 2.5 if i % 4 else 2.42, 0.1 if i % 4 else 0.26, 0.03, "mark")
    for i in range(4):  # the star's short rays
        to.quad(*[at(math.pi * (i + 0.5) / 2 + w, r, 0.02) for r, w in ((1.35, 0), (1.5, -0.05), (2.05, 0), (1.5, 0.05))], "mark")
    for radius in (3.62, 6.22, 9.7, 13.3):
        band(to, radius, 0.05, "mark", 60, 0.012)
    for i in range(16):  # gratings with bars, and arrows that show the way to the middle
        angle = 2 * math.pi * (i + 0.5) / 16
        if i % 2:
            patch(angle, 4.9, 0.62, 1.0, "grate", 0.01)
            for k in range(5):
                patch(angle, 4.66 + 0.12 * k, 0.04, 0.9, "steel", 0.02)
        else:
            for k in (0, 0.34, 0.68):
                tip, foot = at(angle, 4.45 + k, 0.015), at(angle, 4.72 + k, 0.015)
                for side in (-1, 1):
                    wing = foot + at(angle + math.pi / 2, 0.26 * side, 0)
                    corners = (tip, wing, wing + at(angle, 0.12), tip + at(angle, 0.12))
                    to.quad(*(corners if side < 0 else corners[::-1]), "mark")
    for radius, count in ((7.0, 20), (9.4, 26), (10.6, 30), (13.0, 36)):  # bolts
        for i in range(count):
            if own.random() < 0.8:
                patch(2 * math.pi * (i + own.random() * 0.2) / count, radius, 0.12, 0.12, "steel", 0.015, math.pi / 4)
    for _ in range(26):  # plates that were mended
        patch(own.uniform(0, 6.283), own.uniform(7.6, 13), own.uniform(0.5, 1.1), own.uniform(0.4, 0.9),
              own.choice(("grate", "ground4", "ground3")), 0.01, own.uniform(-0.2, 0.2))
    for _ in range(24):  # chips of stone
        rubble_of(own, to, at(own.uniform(0, 6.283), own.uniform(6.8, 16)), own.uniform(0.05, 0.16), "steel")
    for i in range(20):  # lamps round the field
        foot = at(2 * math.pi * (i + 0.5) / 20, 53)
        beam(to, foot + V((0, 0, -2)), foot + V((0, 0, 4.6)), 0.11, "steel")
        lamp = foot * (1 - 0.7 / 53) + V((0, 0, 4.5))
        beam(to, foot + V((0, 0, 4.6)), lamp + V((0, 0, 0.1)), 0.07, "steel")
        to.hull([lamp + V(p) for p in ring(-0.42, 0.2, 0.2, 6) + ring(0, 0.3, 0.3, 6)], "window")


def square():
    random.seed(5)
    colours("#cc8575", star_of("stg1_001"), ground1="#433c68", ground2="#4a4270", ground3="#524a79", ground4="#3c355f", line="#86b4ff!",
            ruin="#2f2a4d", wall="#5d5383", under="#1d1934", near="#2a2a50", middle="#5b5486", far="#8d7099", near_pane="#3d3f74",
            middle_pane="#6f669a", near_edge="#4a4274", middle_edge="#78699a", mark="#6d64a8", grate="#2a254c", steel="#514a7c",
            window="#ffcf80!", ember="#ff7a3a!", grass="#5fe0cf!", red="#ff5a5a!")
    field = Field()
    field.face([at(2 * math.pi * i / 40, 61, -0.5) for i in range(40)], "under")
    fall = lambda angle, radius: 0 if radius < 51 else -0.5 * (radius - 51) * (1 + 0.4 * math.sin(7 * angle))  # noqa: E731
    tones = ["ground1", "ground2", "ground2", "ground3", "ground4"]
    plates(field, [3.4, 6.5, 10, 13.7], tones, 4.4)
    plates(field, [14.3, 18.5, 22.5, 26, 29.7], tones)
    plates(field, [30.3, 34.5, 38.5, 42, 45.7], tones, lost=0.1)
    plates(field, [46.3, 51, 55.5, 60], tones, 5.5, height=fall, lost=0.25)
    for radius in (13.76, 29.76, 45.76):
        band(field, radius, 0.48, "ground4")
        arcs(field, radius + 0.12, 0.24, 72, 0.12, "line", 0.02)
    for i in range(8):  # lines that lead to the middle, and past where the girls begin
        for near, far in ((6.6, 9.6), (15, 18.2), (19, 22), (31, 34), (35, 38)):
            if random.random() < 0.85:
                field.quad(*[at(math.pi * (i + 0.5) / 4 + w / r, r, 0.02)
                             for r, w in ((near, -0.07), (far, -0.07), (far, 0.07), (near, 0.07))],
                           "line")
    # In the middle the star with its ring.
    field.face([at(2 * math.pi * i / 20, 3.35) for i in range(20)], "ground4")
    arcs(field, 0.9, 0.2, 16, 0, "line", 0.02)
    field.face([at(math.pi * i / 2, 0.42, 0.02) for i in range(4)], "line")
    inlays(field)
    arcs(field, 2.75, 0.13, 36, 0, "line", 0.02)
    for i in range(4):
        field.quad(*[at(math.pi * i / 2 + w, r, 0.02) for r, w in ((1.35, 0), (1.6, -0.04), (2.5, 0), (1.6, 0.04))], "line")

    for _ in range(46):
        rubble(field, at(random.uniform(0, 2 * math.pi), random.uniform(17, 50)), random.uniform(0.25, 0.7), "ruin")
    for _ in range(26):  # grass in groups
        angle, radius = random.uniform(0, 2 * math.pi), random.uniform(8, 50)
        for _ in range(4):
            place = at(angle + random.uniform(-1, 1) / radius, radius + random.uniform(-1, 1))
            tuft(field, place, random.uniform(0.25, 0.6), "grass", 2)
    for i in range(72):  # a low wall around the field, in pieces
        if random.random() < 0.35:
            continue
        a, b, high = 2 * math.pi * i / 72, 2 * math.pi * (i + 0.93) / 72, random.uniform(0.5, 1.1)
        field.hull([at(t, r, z) for t in (a, b) for r in (51.4, 52.2) for z in (-0.8, high)],
                   lambda normal, middle: "wall" if abs(normal.z) < 0.5 else None)
        if high > 0.7:
            field.quad(*[at(t, 51.36, high - z) for t, z in ((a, 0.25), (b, 0.25), (b, 0.15), (a, 0.15))], "line")
    for _ in range(54):  # ruins
        angle, radius, width = random.uniform(0, 2 * math.pi), random.uniform(55, 66), random.uniform(1.5, 4)
        height = random.uniform(2, 9)
        middle = at(angle, radius)
        field.hull([middle + V((x * width, y * width, z)) for x in (-1, 1) for y in (-1, 1)
                    for z in (-6, height * random.uniform(0.5, 1))], "ruin")
    for _ in range(14):  # where embers have eaten in
        angle, radius = random.uniform(0, 2 * math.pi), random.uniform(51, 56)
        place = at(angle, radius, -0.3)
        field.hull([place + V((random.uniform(-0.5, 0.5), random.uniform(-0.5, 0.5), z)) for z in (0, 0, 0, 1.2, 1.6)],
                   "ruin", "ember", 0.05)
    # The radio house, where somebody still lives.
    home = at(-math.pi / 2 + 0.58, 78)
    box(field, home + V((0, 0, -20)), (15, 13, 34), "near", 0.5)
    box(field, home + V((0, 0, 14)), (8, 7, 4), "middle", 0.5)
    for i in range(9):
        place = home * (1 - 8.6 / 78) + V((random.uniform(-4, 4), 0, random.choice((2.5, 6, 9.5))))
        field.quad(place, place + V((1.1, 0, 0)), place + V((1.1, 0, 1.5)), place + V((0, 0, 1.5)), "line")
    legs = [V((x, y, 0)) for x, y in ((-2.6, -2.6), (2.6, -2.6), (2.6, 2.6), (-2.6, 2.6))]
    for i, leg in enumerate(legs):
        beam(field, home + leg + V((0, 0, 18)), home + leg * 0.15 + V((0, 0, 44)), 0.3, "ruin")
        for k in range(4):
            low, high = 1 - k * 0.21, 1 - (k + 1) * 0.21
            beam(field, home + leg * low + V((0, 0, 18 + 6.4 * k)),
                 home + legs[i - 1] * high + V((0, 0, 24.4 + 6.4 * k)), 0.16, "ruin")
    box(field, home + V((0, 0, 44)), (0.9, 0.9, 0.9), "red")
    field.hull([home + V((2.6 + x, -3.4 - y, 28 + z)) for x, y, z in ring(0, 2.6, 1.2, 8)]
               + [home + V((2.6, -2.2, 27))], "wall")
    # A road that once led up here.
    for i in range(7):
        a, b = at(0.35 + i * 0.05, 58 + i * 9, 7 + i * 0.8), at(0.35 + (i + 0.96) * 0.05, 58 + (i + 0.96) * 9, 7.8 + i * 0.8)
        if i != 3:
            side = V((-(b - a).y, (b - a).x, 0)).normalized() * 3
            field.hull([end + side * k + V((0, 0, z)) for end in (a, b) for k in (-1, 1) for z in (0, 1)], "wall")
        box(field, a + V((0, 0, -30)), (1.8, 1.8, 30), "ruin")
    town(field, ((95, 52, (4, 8), (8, 34), "near"), (150, 60, (6, 12), (16, 52), "middle"),
                 (230, 66, (9, 17), (24, 78), "far")))
    return field


# --- the pier by night

def container(to, x, side, away, z, tone):
    """With the folds of its wall, and what it was called."""
    box(to, (x, side * away, z), (6.2, 2.5, 2.6), tone)
    near = side * (away - 1.27)

    def stripe(a, b, low, high, paint):
        corners = [V((x + u * -side, near, z + w)) for u, w in ((a, low), (b, low), (b, high), (a, high))]
        to.face(corners[::-1], paint)
    fold = "rust" if tone == "box2" else "steel"
    for i in range(8):
        stripe(-2.72 + i * 0.75, -2.59 + i * 0.75, 0.22, 2.38, fold)
    near -= side * 0.02
    for low, high in ((0, 0.16), (2.44, 2.6)):
        stripe(-3.1, 3.1, low, high, "lit1")
    if random.random() < 0.6:
        start = random.choice((-2.4, 0.4))
        for i in range(4):
            stripe(start + i * 0.5, start + i * 0.5 + random.choice((0.24, 0.36)), 1.6, 2.0, "paint")

def quay(to):
    """What work has left in the ground of the pier: the rails of a crane, a landing sign, drains and worn stripes."""
    for x in (-9, 9):
        for off, width, tone in ((0, 0.5, "under"), (-0.16, 0.07, "steel"), (0.16, 0.07, "steel")):
            patch_at(to, V((x + off, 0, 0.012 if tone == "under" else 0.02)), math.pi / 2, 108, width, tone)
    band(to, 3.3, 0.22, "paint", 40, 0.02)
    band(to, 2.95, 0.07, "line", 40, 0.02)
    for x in (-0.9, 0.9):  # an H, for what once came down here
        patch_at(to, V((x, 0, 0.02)), math.pi / 2, 2.8, 0.34, "paint")
    patch_at(to, V((0, 0, 0.021)), 0, 1.5, 0.34, "paint")
    for i in range(24):  # along the rails one looks out
        for x in (-8, 8):
            patch_at(to, V((x, (i - 11.5) * 1.4, 0.015)), math.pi / 4, 0.9, 0.22, "line" if i % 4 == 0 else "paint")
    for i in range(-4, 5):
        for x in (-5.2, 5.2):
            patch_at(to, V((x, i * 6, 0.015)), 0, 1.2, 0.7, "under")
            for k in range(4):
                patch_at(to, V((x - 0.42 + 0.28 * k, i * 6, 0.022)), math.pi / 2, 0.6, 0.07, "steel")


def pier():
    random.seed(11)
    colours("#3a4f86", ground1="#333e66", ground2="#3a4670", ground3="#414e7a", under="#151c38", line="#ffcf80!",
            lit1="#5d6590", lit2="#7a7a9c", wet="#262f52", puddle="#3f5f9e!", sky="#5b80c4!", paint="#8b93b8", sea="#101c3c", wave="#3f66a8!",
            steel="#3a4670", rust="#6b4a5c", box1="#347394", box2="#9a5058", box3="#5a6aa6",
            lamp="#fff0c4!", near="#1a2346", middle="#26325f", far="#34447a", near_pane="#25305c", middle_pane="#303f72", near_edge="#26325e",
            middle_edge="#324074",
            window="#ffd791!", red="#ff5a5a!")
    field = Field()
    lamps = [(x, y) for x in (-1, 1) for y in range(-42, 43, 21)]
    for i in range(-13, 13):  # slabs across the pier, brighter below the lamps
        for k in range(-14, 14):
            x, y = i * 4.0, k * 4.0 + (2 if i % 2 else 0)
            near = min(math.hypot(x + 2 - 47 * side, (y + 2 - along) * 0.8) for side, along in lamps)
            plain = ["ground1", "ground2", "ground2", "ground3"]
            tone = "lit2" if near < 4.5 else "lit1" if near < 9 else random.choice(plain)
            field.face([V(p) for p in ((x, y, 0), (x + 3.93, y, 0), (x + 3.93, y + 3.93, 0), (x, y + 3.93, 0))], tone)
    field.quad(*[V((x, y, -0.25)) for x, y in ((-52, -58), (52, -58), (52, 58), (-52, 58))], "under")
    for side, along in lamps:
        x, turn = 54 * side, -side
        box(field, (x, along, 0), (0.5, 0.5, 9), "steel", top=0.7)
        box(field, (x + turn * 1.6, along, 8.8), (3.6, 0.35, 0.3), "steel")
        box(field, (x + turn * 3, along, 8.45), (1.3, 0.6, 0.35), "lamp")
    for _ in range(22):  # rain of last night, with the sky in it
        middle, size = V((random.uniform(-44, 44), random.uniform(-46, 46), 0.02)), random.uniform(0.7, 2.4)
        bays, turn = random.uniform(0.10, 0.22), random.uniform(0, 6)
        shore = [(math.cos(t) * size * k, math.sin(t) * size * k * 0.6) for t, k in (
            (math.pi * i / 9, 1 + bays * math.sin(math.pi * i / 3 + turn) + 0.5 * bays * math.sin(math.pi * i * 5 / 9)) for i in range(18))]
        for k, up, tone in ((1.07, 0, "wet"), (1, 0.01, "puddle"), (0.62, 0.02, "sky")):
            field.face([middle + V((x * k, y * k, up)) for x, y in shore], tone)
    for y in (-27, 0, 27):  # where containers once stood
        for x in (-18, 0, 18):
            for a, b, c, d in ((-5, -3, 5, -2.8), (-5, 2.8, 5, 3), (-5, -2.8, -4.8, 2.8), (4.8, -2.8, 5, 2.8)):
                field.quad(*[V((x + p, y + q, 0.015)) for p, q in ((a, b), (c, b), (c, d), (a, d))], "paint")
    quay(field)
    for _ in range(34):
        rubble(field, V((random.uniform(-46, 46), random.uniform(-48, 48), 0)), random.uniform(0.25, 0.6), "rust")
    for x in (-50.6, 50.6):  # bollards
        for y in range(-50, 54, 10):
            field.hull([V((x + px, y + py, pz)) for px, py, pz in
                        ring(0, 0.35, 0.35) + ring(0.6, 0.3, 0.3) + ring(0.85, 0.5, 0.5)],
                       lambda normal, middle: "rust" if normal.z > -0.7 else None)
    for x in (-52.5, 52.5):  # kerbs with lights, and the walls down to the water
        box(field, (x, 0, -6), (1.4, 112, 6.5), "steel")
        for y in range(-52, 56, 8):
            box(field, (x, y, 0.5), (0.5, 0.5, 0.35), "lamp")
    for y in (-56.5, 56.5):
        box(field, (0, y, -6), (106, 1.4, 6.5), "steel")
    for x in (-30, 30):  # lines that lead to the ships
        for y in range(-52, 52, 6):
            field.quad(*[V((x + w, y + along, 0.03)) for w, along in ((-0.12, 0), (0.12, 0), (0.12, 3.6), (-0.12, 3.6))],
                       "line")
    field.quad(*[V((x, y, -6)) for x, y in ((-600, -600), (600, -600), (600, 600), (-600, 600))], "sea")
    for _ in range(170):  # light on the water
        angle, radius = random.uniform(0, 2 * math.pi), random.uniform(66, 190)
        place, length = at(angle, radius, -5.9), random.uniform(2, 7)
        field.quad(place, place + V((length, 0, 0)), place + V((length, 0.3, 0)), place + V((0, 0.3, 0)), "wave")
    for i in range(34):  # containers at both ends
        side, place = random.choice((-1, 1)), random.uniform(-46, 46)
        for level in range(random.randint(1, 3)):
            container(field, place, side, random.uniform(58.5, 63), level * 2.7 + 0.5, random.choice(["box1", "box2", "box3"]))
    box(field, (0, 62, -6), (106, 11, 6.5), "ground1")
    box(field, (0, -62, -6), (106, 11, 6.5), "ground1")
    for x, y in ((-60, 38), (60, 14), (-60, -22), (60, -46)):  # cranes
        s = -1 if x < 0 else 1
        for dx in (-3, 3):
            for dy in (-4, 4):
                box(field, (x + dx, y + dy, -6), (0.8, 0.8, 31), "rust")
        box(field, (x, y, 24), (8, 10, 3), "rust")
        box(field, (x - s * 10, y, 27), (46, 1.6, 1.6), "rust")
        field.hull([V((x, y - 0.6, 28)), V((x, y + 0.6, 28)), V((x + s * 2, y, 39)), V((x + s * 3.4, y, 28))], "rust")
        box(field, (x + s * 2, y, 39), (0.7, 0.7, 0.7), "red")
    for x, y, turn in ((88, 30, 0.1), (-92, -12, -0.06)):  # ships that have waited for ten years
        c, s = math.cos(turn), math.sin(turn)
        turned = lambda p: V((x + c * p[0] - s * p[1], y + s * p[0] + c * p[1], p[2]))  # noqa: E731
        field.hull([turned(p) for p in ((-7, -34, 5), (7, -34, 5), (-7, 26, 5), (7, 26, 5), (0, 44, 8), (-5, -30, -7),
                                        (5, -30, -7), (-5, 24, -7), (5, 24, -7), (0, 34, -7))], "near")
        field.hull([turned((dx, dy, z)) for dx in (-5, 5) for dy in (-30, -20) for z in (5, 15)], "middle")
        for k in range(6):
            place = turned((-5.2 if x > 0 else 5.2, -29 + 1.5 * k, 12))
            field.quad(place, place + V((0, 0.8, 0)), place + V((0, 0.8, 0.9)), place + V((0, 0, 0.9)), "window")
    town(field, ((170, 64, (6, 11), (6, 42), "near"), (235, 70, (9, 17), (20, 74), "middle"),
                 (290, 60, (12, 22), (30, 100), "far")))
    return field


# --- the crater of the embers

def crater():
    random.seed(23)
    colours("#8a3f4e", ground1="#3b2a47", ground2="#43304f", ground3="#4c3759", under="#5e2436!", vein="#b5443a!",
            crack="#ff8a3d!", spike="#1b1530", near="#3a2036", middle="#5c2f45", far="#7a3d4d", near_pane="#2b1729", middle_pane="#6d3a50", near_edge="#4e2b45", middle_edge="#713a54",
            window="#ffb877!", core="#fff2d0!")
    field = Field()

    def height(angle, radius):
        return 0 if radius < 50 else (radius - 50) * (0.8 + 0.5 * math.sin(5 * angle) + 0.3 * math.sin(11 * angle))

    field.face([at(2 * math.pi * i / 40, 52, -0.3) for i in range(40)], "under")
    plates(field, [0, 4, 8.5, 13.5, 18, 23, 28, 33, 38.5, 44, 50], ["ground1", "ground2", "ground3"], 5.6, 0.07, lost=0.06)
    plates(field, [50, 56, 64, 74], ["ground1", "ground2", "ground3"], 8, 0, height)
    for i in range(9):  # cracks that run from the middle to the edge
        angle, radius = 2 * math.pi * (i + random.random() * 0.6) / 9, random.uniform(4, 9)
        while radius < 49:
            to, step = angle + random.uniform(-0.13, 0.13), random.uniform(2.5, 5)
            a, b, width = at(angle, radius, 0.03), at(to, radius + step, 0.03), random.uniform(0.05, 0.13)
            side = (b - a).normalized().cross(V((0, 0, 1))) * width
            field.quad(a - side, a + side, b + side * 0.6, b - side * 0.6, "vein")
            angle, radius = to, radius + step
    for _ in range(52):
        rubble(field, at(random.uniform(0, 2 * math.pi), random.uniform(6, 49)), random.uniform(0.25, 0.8), "spike")
    for _ in range(30):  # young shards
        place, tall = at(random.uniform(0, 2 * math.pi), random.uniform(12, 49)), random.uniform(0.4, 0.9)
        field.hull([place + V((math.cos(k * 2.1) * 0.16, math.sin(k * 2.1) * 0.16, 0)) for k in range(3)]
                   + [place + V((random.uniform(-0.3, 0.3), random.uniform(-0.3, 0.3), tall))], "spike", "crack", 0.03, 40)
    for _ in range(56):  # shards behind the slopes, which hide their feet
        angle, radius, tall, width = random.uniform(0, 2 * math.pi), random.uniform(77, 84), random.uniform(5, 20), random.uniform(1.8, 4.2)
        rim = max(height(angle + side, 74) for side in (-0.06, -0.03, 0, 0.03, 0.06))
        foot, tip = at(angle, radius, -4), at(angle + random.uniform(-0.05, 0.05), radius - 0.2 * tall, rim + tall)
        field.hull([foot + V((width * math.cos(k * 1.257), width * math.sin(k * 1.257), 0)) for k in range(5)]
                   + [(foot + tip) / 2 + V((width * 0.7 * math.cos(k * 2.1), width * 0.7 * math.sin(k * 2.1), 0)) for k in range(3)]
                   + [tip], "spike", "crack" if random.random() < 0.4 else None, 0.09, 40)
    town(field, ((120, 46, (4, 9), (10, 44), "near"), (175, 56, (7, 13), (16, 60), "middle"),
                 (240, 60, (10, 18), (24, 84), "far")))
    return field


MAPS = {"square": ("stg1_001", square), "pier": ("stg1_002", pier), "crater": ("stg1_003", crater)}

if __name__ == "__main__":
    wanted = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else MAPS
    for map_name in wanted:
        begin()
        folder, build = MAPS[map_name]
        build().make("Field", node(map_name))
        save(folder, map_name)
