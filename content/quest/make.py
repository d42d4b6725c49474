"""Makes the small worlds behind the story's parts:

    blender -b -t 1 --factory-startup -P content/quest/make.py

with Debian's blender. Each stands on a plate of 6 m around the middle; pins lie where the templates of the maps say."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "stages"))

from mathutils import Vector as V  # noqa: E402

from solid import Solid, begin, node, paint, ring, save  # noqa: E402


def colours(**all_of_them):
    """A colour that ends in "!" shines by itself."""
    for name, colour in all_of_them.items():
        paint(name, colour[:7], "Corvanthe/Stage/Solid", _Glow=float(colour.endswith("!")))


def moved(points, x, y):
    return [V((px + x, py + y, pz)) for px, py, pz in points]


def plate(to, top, rock, radius=6.0):
    """The ground, on a rock that hangs in the air."""
    to.hull(ring(0, radius, radius, 11) + ring(-0.35, radius * 0.97, radius * 0.97, 11), top)
    to.hull(ring(-0.35, radius * 0.92, radius * 0.92, 9) + ring(-1.7, radius * 0.6, radius * 0.55, 7, 0.3)
            + [(0.4, 0.2, -3.2)], rock)


def house(to, x, y, width, depth, height, wall, lit, turn=0.0, dim=None, trim=None, top=None):
    """With windows on all sides, some of them lit. With `trim` it has an edge round its roof, and something stands there."""
    c, s = math.cos(turn), math.sin(turn)

    def place(a, b, z):
        return V((x + a * c - b * s, y + a * s + b * c, z))

    def block(a, b, wide, deep, low, high, colour):
        to.hull([place(a + i * wide, b + j * deep, z) for i in (-1, 1) for j in (-1, 1) for z in (low, high)], colour)

    block(0, 0, width, depth, 0, height, wall)
    for way, half, away in ((0, width, depth), (1, depth, width), (2, width, depth), (3, depth, width)):
        def front(at, z):
            a, b = ((at, -away), (away, at), (-at, away), (-away, -at))[way]
            return place(a, b, z)

        away += 0.012
        count = max(1, round(half * 2 / 0.17))
        step = half * 2 / count
        for row in range(int((height - 0.1) / 0.26)):
            for column in range(count):
                pane = lit if random.random() < 0.42 else dim
                if pane:
                    left, z = -half + (column + 0.24) * step, 0.14 + row * 0.26
                    right = left + step * 0.52
                    to.quad(front(left, z), front(right, z), front(right, z + 0.13), front(left, z + 0.13), pane)
    if not trim:
        return
    block(0, 0, width + 0.025, depth + 0.025, height - 0.02, height + 0.05, trim)
    to.quad(*(place(i * (width - 0.03), j * (depth - 0.03), height + 0.052) for i, j in ((-1, -1), (1, -1), (1, 1), (-1, 1))), top)
    a, b, kind = random.uniform(-0.4, 0.4) * width, random.uniform(-0.4, 0.4) * depth, random.random()
    if kind < 0.4:  # a tank
        spot = place(a, b, 0)
        to.hull(moved(ring(height + 0.05, 0.08, 0.08, 8) + ring(height + 0.22, 0.08, 0.08, 8) + [(0, 0, height + 0.28)], spot.x, spot.y), trim)
    elif kind < 0.8:
        block(a, b, 0.09, 0.07, height + 0.05, height + 0.16, trim)
    else:
        block(a, b, 0.008, 0.008, height + 0.05, height + 0.42, trim)


def tree(to, x, y, size, leaf, trunk):
    to.hull(moved(ring(0, 0.022, 0.022, 4) + ring(size * 0.5, 0.022, 0.022, 4), x, y), trunk)
    to.hull(moved(ring(size * 0.4, size * 0.30, size * 0.30, 6) + ring(size * 0.8, size * 0.34, size * 0.34, 6, 0.5)
                  + ring(size * 1.15, size * 0.16, size * 0.16, 5), x, y), leaf)


def mast(to, x, y, foot, height, colour, light):
    for i in range(4):
        a = math.pi / 4 + i * math.pi / 2
        base = V((x + math.cos(a) * 0.22, y + math.sin(a) * 0.22, foot))
        tip = V((x, y, foot + height))
        across = V((-math.sin(a), math.cos(a), 0)) * 0.025
        to.hull([base - across, base + across, base + V((0.03, 0.03, 0)), tip - across, tip + across,
                 tip + V((0.02, 0.02, 0.02))], colour)
    to.diamond((x, y, foot + height + 0.05), 0.09, 0.12, light)


def street(to, corners, colour, height=0.012):
    to.quad(*(V((x, y, height)) for x, y in corners), colour)


def streets(to, ways, around, colour, lamp):
    """Out from the square, and once around it, with a lamp here and there."""
    for way in ways:
        out, side = V((math.cos(way), math.sin(way))), V((-math.sin(way), math.cos(way))) * 0.17
        street(to, [out * 1.6 - side, out * 5.7 - side, out * 5.7 + side, out * 1.6 + side], colour)
        for away in (2.2, 4.6):
            spot = out * away + side * 1.5
            to.diamond((spot.x, spot.y, 0.42), 0.05, 0.07, lamp)
    parts = 28
    for i in range(parts):
        a, b = 2 * math.pi * i / parts, 2 * math.pi * (i + 1) / parts
        street(to, [(math.cos(t) * r, math.sin(t) * r) for t, r in
                    ((a, around - 0.17), (a, around + 0.17), (b, around + 0.17), (b, around - 0.17))], colour, 0.014)


def town():
    random.seed(11)
    colours(street="#3a3563", road="#6d67a6", rock="#241d45", wall1="#6a5aa8", wall2="#4f5a9c", wall3="#8a6fb4",
            wall4="#a8688e", pane="#3b3470", trim="#9488cf", top="#453f78", leaf="#3f8f86", plaza="#544f8c", awning="#ff9a5c", lit="#ffd79a!", ember="#ff7a3a!", roof="#8fa4e8", line="#8fe9ff!", red="#ff5d6c!", dark="#1b1530")
    made = Solid()
    plate(made, "street", "rock")
    ways, around = [2 * math.pi * i / 7 + 0.3 for i in range(7)], 3.55
    streets(made, ways, around, "road", "lit")
    made.face([(px, py, 0.006) for px, py, _ in ring(0, 1.62, 1.62, 24)], "plaza")
    for i in range(42):  # trees along the ring road
        angle, away = 2 * math.pi * i / 42, 3.22 if i % 2 else 3.9
        if min(abs(math.sin((angle - way) / 2)) * 2 * away for way in ways) > 0.36 and abs(angle - 5.98) > 0.5:
            tree(made, math.cos(angle) * away, math.sin(angle) * away, random.uniform(0.26, 0.38), "leaf", "dark")
    for away, count in ((2.62, 13), (4.62, 24)):  # along the streets, with their fronts to them
        for i in range(count):
            angle = 2 * math.pi * (i + 0.5) / count
            x, y = math.cos(angle) * away, math.sin(angle) * away
            if min(abs(math.sin((angle - way) / 2)) * 2 * away for way in ways) < 0.52:
                continue
            if math.hypot(x + 2.6, y - 0.6) < 1.3 or math.hypot(x - 2.9, y + 0.9) < 1.7:
                continue
            house(made, x, y, random.uniform(0.22, 0.3), random.uniform(0.24, 0.34),
                  random.uniform(0.5, 1.2) if away < around else random.uniform(0.7, 1.9),
                  random.choice(("wall1", "wall2", "wall3", "wall4")), "lit", angle, "pane", "trim", "top")
    house(made, -2.6, 0.6, 0.75, 0.6, 1.5, "roof", "lit", 0, "wall2", "awning", "plaza")  # the old radio house
    mast(made, -2.3, 0.7, 1.5, 1.7, "wall3", "red")
    for i in range(12):  # the square
        a, b = 2 * math.pi * i / 12, 2 * math.pi * (i + 0.8) / 12
        made.quad(*(V((math.cos(t) * r, math.sin(t) * r, 0.02)) for t, r in ((a, 1.35), (a, 1.5), (b, 1.5), (b, 1.35))),
                  "line")
    made.hull(moved(ring(0, 1.35, 1.35, 8) + ring(0.85, 0.62, 0.62, 8), 2.9, -0.9), "dark", "ember", 0.045, 40)
    made.hull(moved(ring(0.86, 0.5, 0.5, 8) + ring(0.9, 0.42, 0.42, 8), 2.9, -0.9), "ember")
    return made


def sea():
    random.seed(12)
    colours(water="#27508c", rock="#16233f", sand="#7d86b4", pier="#5f6ea6", wall1="#6f83c4", wall2="#5468a8",
            lit="#ffd79a!", white="#e8ecff", red="#ff8a3d", beam="#ffe9b8!", foam="#8fb4ff!", light="#ff5d6c!")
    made = Solid()
    plate(made, "water", "rock")
    for i in range(26):  # what glitters
        angle, away = random.uniform(0, 2 * math.pi), random.uniform(0.8, 5.4)
        x, y, length = math.cos(angle) * away, math.sin(angle) * away, random.uniform(0.12, 0.35)
        made.quad(V((x - length, y, 0.02)), V((x + length, y, 0.02)), V((x + length, y + 0.04, 0.02)),
                  V((x - length, y + 0.04, 0.02)), "foam")
    made.hull(moved(ring(0, 1.5, 1.1, 9) + ring(0.3, 1.1, 0.8, 8), 2.8, 1.2), "sand")
    made.hull(moved(ring(0.3, 0.34, 0.34, 8) + ring(2.1, 0.2, 0.2, 8), 2.8, 1.2), "white")
    made.hull(moved(ring(2.1, 0.26, 0.26, 8) + ring(2.35, 0.26, 0.26, 8), 2.8, 1.2), "beam")
    made.hull(moved(ring(2.35, 0.32, 0.32, 8) + [(0, 0, 2.7)], 2.8, 1.2), "red")
    made.hull([(x, y, z) for x in (-5.2, -0.6) for y in (-1.3, -0.8) for z in (0.1, 0.28)], "pier")
    for i in range(7):
        house(made, -5.0 + i * 0.62, random.uniform(0.5, 1.8), 0.24, 0.26, random.uniform(0.4, 1.1),
              random.choice(("wall1", "wall2")), "lit")
    made.hull(moved(ring(0, 2.1, 1.5, 9) + ring(0.08, 1.95, 1.4, 9), -3.3, 1.1), "sand")
    mast(made, -1.5, 2.9, 0, 2.5, "wall1", "light")
    return made


for bundle, name, build in (("qmap1_001", "townPlate", town), ("qmap1_002", "seaPlate", sea)):
    begin()
    build().make("Plate", node(name))
    save(bundle, name)
