"""Makes the roof of the radio house, from where Lila's battles begin:

    blender -b -t 1 --factory-startup -P content/stages/roof.py

Its tones go with the sky of each stage: dark, against whatever shines behind the town. Places are told as the game sees
them; the camera stands before the girls, and what it can't see from there is left out."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from mathutils import geometry  # noqa: E402

from lounge import SOLID, at, block, disc, plant, stick, string  # noqa: E402
from solid import Solid, begin, node, paint, save  # noqa: E402

TONES = dict(floor1="#4a4368", floor2="#443d62", floor3="#50486f", under="#25203d", mark="#655c8c", line="#86b4ff!", wall="#3c3559", wall2="#4a4269", cap="#6d6391",
             metal="#a79dc0", door="#2f2949", lamp="#ffcf80!", air="#ff6a4a!", red="#ff5a5a!", near="#241f3d", middle="#332c51", far="#463d66", window="#ffcf80!",
             pane="#2d2749", leaf="#3f7068", leaf2="#335f59", pot="#8a5a56")
LENSES = [at(-0.16, 1.7, 1.3), at(-0.9, 1.46, 2.5)]  # where it begins and ends


class Seen(Solid):
    def face(self, corners, paint):
        corners = list(corners)
        normal = geometry.normal(corners)
        if any(normal.dot(lens - corners[0]) > 0 for lens in LENSES):
            super().face(corners, paint)


def flat(to, corners, tone):
    """Lies on the floor, or stands facing the camera."""
    corners = [at(*corner) for corner in corners]
    to.face(corners if geometry.normal(corners).dot(LENSES[0] - corners[0]) > 0 else corners[::-1], tone)


def ring(to, radius, width, tone, share=1.0, count=40):
    for i in range(count):
        a, b = (2 * math.pi * (i + s) / count for s in (0, share))
        flat(to, [(math.cos(t) * r, 0.01, math.sin(t) * r) for t, r in ((a, radius), (b, radius), (b, radius + width), (a, radius + width))], tone)


def floor(to):
    flat(to, [(x, -0.03, z) for x, z in ((-12, -9), (12, -9), (12, 3), (-12, 3))], "under")
    for i in range(-10, 10):
        for k in range(-7, 2):
            x, z = i * 1.2, k * 1.2
            flat(to, [(x, 0, z), (x + 1.17, 0, z), (x + 1.17, 0, z + 1.17), (x, 0, z + 1.17)], random.choice(("floor1", "floor2", "floor2", "floor3")))
    ring(to, 2.0, 0.05, "mark")
    ring(to, 2.35, 0.10, "line", 0.9, 32)
    ring(to, 2.75, 0.05, "mark")


def rail(to, a, b):
    """A low wall from place to place, with a rail on it."""
    long = math.dist(a, b)
    way = ((b[0] - a[0]) / long, (b[1] - a[1]) / long)
    side = (-way[1] * 0.14, way[0] * 0.14)

    def wall(low, high, wide, tone):
        to.hull([at(x + s * side[0] * wide, y, z + s * side[1] * wide) for x, z in (a, b) for y in (low, high) for s in (-1, 1)], tone)
    wall(0, 0.50, 1, "wall")
    wall(0.50, 0.56, 1.3, "cap")
    for y in (0.82, 1.08):
        stick(to, (a[0], y, a[1]), (b[0], y, b[1]), 0.022, "metal", 4)
    for i in range(int(long / 1.5) + 1):
        x, z = a[0] + way[0] * i * 1.5, a[1] + way[1] * i * 1.5
        stick(to, (x, 0.5, z), (x, 1.1, z), 0.028, "metal", 4)


def hut(to):
    """The way down, with a lamp that says whether they are on the air."""
    block(to, (-4.0, -0.5), (0, 2.5), (-8.0, -5.8), "wall2")
    block(to, (-4.2, -0.3), (2.5, 2.66), (-8.2, -5.6), "cap")
    block(to, (-1.65, -0.75), (0, 2.02), (-5.80, -5.76), "cap")
    block(to, (-1.58, -0.82), (0, 1.95), (-5.78, -5.74), "door")
    flat(to, [(x, y, -5.73) for x, y in ((-1.36, 1.35), (-1.04, 1.35), (-1.04, 1.75), (-1.36, 1.75))], "lamp")
    block(to, (-1.55, -0.85), (2.14, 2.36), (-5.80, -5.70), "air")
    for x in (-3.5, -2.9, -2.3):  # where the air goes out
        block(to, (x, x + 0.42), (1.2, 1.8), (-5.80, -5.77), "door")
    stick(to, (-3.5, 2.66, -6.9), (-3.5, 3.1, -6.9), 0.05, "metal")
    for radius, z, tone in ((0.5, -6.75, "cap"), (0.41, -6.72, "wall2")):  # a dish
        disc(to, -3.5, 3.25, z, radius, tone, -0.04, 20, False)
    stick(to, (-3.5, 3.25, -6.7), (-3.5, 3.25, -6.3), 0.025, "metal")


def aerial(to, x, z, size):
    """By which they hear the town."""
    stick(to, (x, 0, z), (x, 2.95 * size, z), 0.026 * size, "metal")
    block(to, (x - 0.2, x + 0.2), (0, 0.08), (z - 0.2, z + 0.2), "wall")
    for y, wide in ((2.86, 0.20), (2.68, 0.26), (2.50, 0.32), (2.32, 0.40)):
        stick(to, (x - wide * size, (y - 0.02) * size, z + 0.05), (x + wide * size, (y + 0.02) * size, z + 0.05), 0.014 * size, "metal", 4)
    for end in (-2.0, 2.2):
        stick(to, (x, 2.1 * size, z), (x + end, 0.5, -8.4), 0.008, "metal", 3)
    block(to, (x - 0.05, x + 0.05), (2.95 * size, 2.95 * size + 0.12), (z - 0.05, z + 0.05), "red")


def lights(to, a, b, sag, count):
    """Bulbs on a string: somebody lives here."""
    for i, (x, y, z) in enumerate(string(to, a, b, sag, count * 2, 0.012, "under", 3)):
        if i % 2:
            to.hull([at(x + dx, y - 0.08 + dy, z + dz) for dx, dy, dz in
                     ((0.07, 0, 0), (-0.07, 0, 0), (0, 0.08, 0), (0, -0.09, 0), (0, 0, 0.07), (0, 0, -0.07))], "lamp")


def town(to, away, count, wide, low, high, tone, windows):
    for i in range(count):
        turn = math.radians(95 + 150 * (i + random.uniform(0.2, 0.8)) / count)  # as the camera turns
        x, z = math.sin(turn) * away, math.cos(turn) * away
        half, top = random.uniform(*wide), random.uniform(low, high)
        side = (math.cos(turn), -math.sin(turn))
        out = (math.sin(turn), math.cos(turn))
        cut = random.choice((0, 0, half * 0.5))
        to.hull([at(x + side[0] * s * half + out[0] * d, y, z + side[1] * s * half + out[1] * d)
                 for s in (-1, 1) for d in (0, half) for y in (-18, top - (cut if s > 0 else 0))], tone)
        y = top - cut - 1.6
        while windows and y > 0:
            for k in range(int(half)):
                if random.random() < 0.75:
                    continue
                s = (k + 0.5) * 2 - half
                corners = [(x + side[0] * (s + w) - out[0] * 0.05, y + h, z + side[1] * (s + w) - out[1] * 0.05)
                           for w, h in ((-0.5, 0), (0.5, 0), (0.5, 0.9), (-0.5, 0.9))]
                flat(to, corners, "window" if random.random() < 0.35 else "pane")
            y -= 2.2


begin()
random.seed(4)
for name, tone in TONES.items():
    paint(name, tone[:7], SOLID, _Glow=float(tone.endswith("!")), _Haze=[0.50, 0.42, 0.60, 1.0])
roof = Seen()
floor(roof)
rail(roof, (-11.6, -8.5), (11.6, -8.5))
for end in (-11.6, 11.6):
    rail(roof, (end, -8.5), (end, 3))
hut(roof)
aerial(roof, 4.4, -6.9, 1.7)
lights(roof, (-0.4, 2.6, -5.8), (4.4, 3.6, -6.9), 0.45, 9)
lights(roof, (4.4, 3.6, -6.9), (11.5, 3.0, -8.3), 0.5, 12)
for x, z, size in ((0.3, -7.9, 1.3), (2.6, -7.8, 1.6), (6.4, -7.6, 1.5), (8.0, -7.9, 1.2), (-4.7, -6.2, 1.5)):
    plant(roof, x, 0, z, size)
lights(roof, (-4.1, 2.6, -5.8), (-11.5, 3.0, -8.3), 0.5, 9)
town(roof, 34, 20, (2.5, 4.5), -2, 7, "near", True)
town(roof, 52, 26, (4, 7), 2, 13, "middle", True)
town(roof, 80, 26, (7, 11), 5, 20, "far", False)
roof.make("Roof", node("radioRoof"))
save("cut_StageStart_lila", "radioRoof")
