"""Makes the winter parade: its three floats, the street they come down, and who walks along:

    blender -b -t 2 --factory-startup -P content/stages/parade.py [-- WORD …]

With words, only what has one of them in its name; `banner` is all of it, for drawings. The floats go to the left and stand on the ground, with their middle above
their origin."""
import math
import os
import random
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "..", "figures"), os.path.join(HERE, "..", "festa")]

import bpy  # noqa: E402
from mathutils import Matrix, Vector as V  # noqa: E402

import girls  # noqa: E402
from face import make_face  # noqa: E402
from hair import make_hair  # noqa: E402
from lounge import SOLID, at, block, cushion, disc, soft, stick, string  # noqa: E402
from solid import Solid, begin, node, paint, save  # noqa: E402

WORDS = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else [""]
FOLDER, STREET = "scenario_parade", "scenario_paradeStreet"
NAMES = ("ako", "mio", "sena", "lila")
# "!" shines by itself, "~" is paper with a light behind it, which keeps a little of its shape.
TONES = dict(
    wood="#8a5a4a", wood2="#6e463f", dark="#2a2144", iron="#4d4a78", rope="#d9b48c", bulb="#ffe2a0!", gold="#ffc65a~", gold2="#ff9f45~", cream="#ffedc4~", heart="#ffe4a6!", ivory="#f4e6d8",
    red="#ff6a55~", pink="#ff86ac~", blue="#6cb8ff~", blue2="#3f7fe0~", deep="#3452b8~", green="#63e0ae~", violet="#9a7cf0~", violet2="#6f55cf~", white="#f6f4ff~", ink="#241c3c",
    cloth="#d8483f", cloth2="#f6e9d2", indigo="#3d4aa0", indigo2="#5a68c4", plum="#7a3f78", plum2="#a4589a", steel="#9aa3cc", skin="#ffdccb",
    road="#4a4570", road2="#534d7a", kerb="#7a73a8", snow="#c9cdf0", snow2="#dfe2fb", house1="#2d2a5a", house2="#353067", house3="#28254f", roof="#bcc2ec", pane="#ffc877!", pane2="#ffab5c!",
    sign="#ff9a5c~", frame="#1e1b3e")


def colours():
    for name, colour in TONES.items():
        paint(name, colour[:7], SOLID, _Glow={"!": 1.0, "~": 0.88}.get(colour[7:], 0.0), _Haze=[0.42, 0.38, 0.66, 1.0], _Shade=[0.56, 0.50, 0.80, 1.0])


class Seen(Solid):
    """Leaves out what looks away from the roof, from where everybody sees it."""

    def hull(self, points, paint, *edge):
        super().hull(points, lambda normal, middle: paint if normal.y > -0.2 else None, *edge)


def ball(to, x, y, z, radius, tone, count=14, flat=1.0):
    to.hull([at(x + radius * math.cos(a) * math.cos(b), y + radius * flat * math.sin(b), z + radius * math.sin(a) * math.cos(b))
             for a in (2 * math.pi * i / count for i in range(count)) for b in (math.pi * (k / (count // 2) - 0.5) for k in range(count // 2 + 1))], tone)


def star(to, x, y, z, size, tone, turn=0.0, deep=0.26):
    for i in range(5):
        a = math.pi / 2 + turn + 2 * math.pi * i / 5
        to.hull([at(x + r * size * math.cos(a + d), y + r * size * math.sin(a + d), z + h * size) for r, d, h in
                 ((1, 0, 0), (0.46, 0.63, 0), (0.46, -0.63, 0), (0, 0, deep), (0, 0, -deep))], tone)


def lantern(to, x, y, z, size, tone, top=None):
    """Of paper, on a string from above."""
    to.hull([at(x + r * size * math.cos(a), y + h * size, z + r * size * math.sin(a)) for r, h in ((0.6, 1), (0.95, 0.5), (1, 0), (0.95, -0.5), (0.6, -1))
             for a in (2 * math.pi * i / 12 for i in range(12))], tone)
    for h in (0.96, -1.12):
        disc(to, x, y + h * size, z, size * 0.62, "ink", size * 0.18, 10)
    if top:
        stick(to, (x, y + size, z), (x, top, z), 0.012, "ink", 4)


def garland(to, a, b, sag, count, size=0.075, tones=("gold", "red", "blue", "green", "pink")):
    """Lights on a string."""
    for i, (x, y, z) in enumerate(string(to, a, b, sag, count * 2, 0.011, "ink", 4)):
        if i % 2:
            ball(to, x, y - size, z, size, tones[i // 2 % len(tones)], 8, 1.25)


def wagon(to, half, deep, cloth, edge, trim):
    """What a float stands on: wheels, a skirt in folds with bulbs above it, and a deck with posts at its corners."""
    for x in (-half * 0.66, half * 0.66):
        z = -deep + 0.14
        disc(to, x, 0.42, z, 0.42, "wood2", 0.10, 28, False, 0.30)
        disc(to, x, 0.42, z, 0.11, trim, 0.14, 16, False)
        for i in range(8):
            a = 2 * math.pi * i / 8
            stick(to, (x, 0.42, z - 0.05), (x + 0.33 * math.cos(a), 0.42 + 0.33 * math.sin(a), z - 0.05), 0.028, "wood", 6)
    block(to, (-half + 0.1, half - 0.1), (0.36, 0.86), (-deep + 0.16, deep), "ink")
    count = round(half * 2 / 0.34)
    step = 2 * half / count
    for i in range(count):  # folds, with a round hem
        x = -half + i * step
        points = [at(x + dx * step, 0.98, -deep - dz) for dx, dz in ((0, 0.0), (0.5, 0.07), (1, 0.0))]
        points += [at(x + step / 2 + step / 2 * math.cos(a), 0.66 + 0.15 * math.sin(a), -deep - 0.07 * (1 - abs(math.cos(a)))) for a in (math.pi * (1 + k / 6) for k in range(7))]
        to.hull(points + [p + at(0, 0, 0.03) for p in points], (cloth, edge)[i % 2])
    soft(to, (-half - 0.05, half + 0.05), (0.94, 1.08), (-deep - 0.12, deep), "wood", 0.025)
    block(to, (-half - 0.02, half + 0.02), (0.985, 1.035), (-deep - 0.135, -deep - 0.1), trim)
    for i in range(count + 1):
        ball(to, -half + i * step, 0.925, -deep - 0.13, 0.042, "bulb", 8)


def star_float(to):
    """The star over the city, of paper, on clouds."""
    half, deep = 2.35, 0.9
    wagon(to, half, deep, "indigo", "indigo2", "gold")
    chance = random.Random(3)
    for i in range(17):  # clouds
        x = -half + 0.25 + i * (2 * half - 0.5) / 16
        size = 0.26 + 0.20 * chance.random() + 0.16 * (1 - abs(x) / half)
        ball(to, x, 1.02 + size * 0.45, chance.uniform(-0.55, 0.35), size, ("violet", "blue", "violet2", "white")[i % 4], 14, 0.86)
    stick(to, (0, 1.0, 0.1), (0, 1.9, 0.1), 0.07, "ink", 8)
    for x in (1.62, 2.14):  # the drum that one hears from far away
        stick(to, (x, 1.05, -0.62), (x, 1.62, -0.62), 0.05, "wood", 6)
    disc(to, 1.88, 1.80, -0.42, 0.42, "cloth", 0.44, 28, False)
    disc(to, 1.88, 1.80, -0.85, 0.37, "white", 0.03, 28, False)
    for i in range(3):  # with three commas in a circle
        a = 2 * math.pi * i / 3
        ball(to, 1.88 + 0.14 * math.cos(a), 1.80 + 0.14 * math.sin(a), -0.885, 0.075, "ink", 10)
    for i in range(16):
        a = 2 * math.pi * i / 16
        ball(to, 1.88 + 0.40 * math.cos(a), 1.80 + 0.40 * math.sin(a), -0.86, 0.025, "gold", 6)
    middle, radius = 2.72, 0.92
    rows, count = 9, 24  # paper between its wires, brightest where the light is
    for k in range(rows):
        a, b = (math.pi * (j / rows - 0.5) for j in (k, k + 1))
        for i in range(count):
            turns = [2 * math.pi * j / count for j in (i, i + 1)]
            corners = [at(radius * math.cos(u) * math.cos(t), middle + radius * math.sin(u), 0.1 + radius * math.sin(t) * math.cos(u)) for t, u in
                       ((turns[0], a), (turns[1], a), (turns[1], b), (turns[0], b))]
            to.quad(*corners, ("gold2", "gold", "cream", "heart", "heart", "heart", "cream", "gold", "gold2")[k])
    for k in range(1, rows):
        u = math.pi * (k / rows - 0.5)
        disc(to, 0, middle + radius * math.sin(u) - 0.008, 0.1, radius * math.cos(u) + 0.012, "rope", 0.016, 28, True, radius * math.cos(u) - 0.01)
    tilt, lean = math.radians(16), math.radians(-14)  # its ring, tipped to whoever looks on

    def ringed(r, a, up=0.0):
        x, y, z = r * math.cos(a), up, r * math.sin(a)
        y, z = y * math.cos(tilt) + z * math.sin(tilt), z * math.cos(tilt) - y * math.sin(tilt)
        return at(x * math.cos(lean) - y * math.sin(lean), middle + x * math.sin(lean) + y * math.cos(lean), 0.1 + z)
    for near, far, tone in ((1.22, 1.42, "cream"), (1.45, 1.66, "gold2"), (1.69, 1.76, "red")):
        for i in range(56):
            a, b = (2 * math.pi * j / 56 for j in (i, i + 1))
            to.hull([ringed(r, t, up) for r in (near, far) for t in (a, b) for up in (-0.02, 0.02)], tone)
    for x, y, size, tone, turn in ((-1.95, 2.35, 0.30, "pink", 0.2), (1.98, 3.15, 0.34, "blue", -0.2), (-1.55, 3.75, 0.26, "green", 0.1), (1.55, 1.95, 0.22, "white", 0.3), (0.3, 4.1, 0.24, "gold", 0.0)):
        stick(to, (x * 0.9, 1.1, 0.3), (x, y, 0.3), 0.022, "ink", 5)
        star(to, x, y, 0.25, size, tone, turn)


def boat_float(to):
    """It has come back from the sea, with all its lights."""
    half, deep = 2.35, 0.9
    wagon(to, half, deep, "cloth", "cloth2", "blue")
    for row, (z, low, tone) in enumerate(((-0.82, 1.02, "blue"), (-0.60, 1.10, "blue2"), (0.55, 1.2, "deep"))):  # waves of paper
        for i in range(9):
            x = -half + 0.14 + (i + 0.5 * (row % 2)) * 0.50
            crest = [(0, 0), (0.05, 0.22), (0.16, 0.36), (0.30, 0.40), (0.40, 0.34), (0.33, 0.30), (0.30, 0.20), (0.36, 0.08), (0.5, 0)]
            for (ax, ay), (bx, by) in zip(crest, crest[1:]):
                to.hull([at(x + px, low + py, z + d) for px, py in ((ax, ay), (bx, by), (0.25, 0)) for d in (0, 0.05)], tone)
            ball(to, x + 0.40, low + 0.35, z, 0.05, "white", 8)
    stations = [(-2.0, 0.02, 2.25), (-1.55, 0.34, 2.02), (-0.9, 0.56, 1.90), (0, 0.64, 1.86), (0.9, 0.58, 1.92), (1.55, 0.42, 2.06), (1.85, 0.30, 2.16)]
    for (ax, aw, ay), (bx, bw, by) in zip(stations, stations[1:]):  # planks, from the keel to the rail
        for k, tone in enumerate(("red", "white", "white", "cream", "gold2")):
            low, high = k / 5, (k + 1) / 5
            to.hull([at(x * (0.80 + 0.20 * t), 1.22 + (y - 1.22) * t, side * (w * (0.45 + 0.55 * math.sqrt(t)) + (0.02 if k == 4 else 0)))
                     for x, w, y in ((ax, aw, ay), (bx, bw, by)) for t in (low, high) for side in (-1, 1)], tone)
    soft(to, (0.75, 1.45), (1.95, 2.42), (-0.3, 0.3), "cream", 0.04)  # a cabin with lit windows
    soft(to, (0.68, 1.52), (2.40, 2.48), (-0.36, 0.36), "red", 0.02)
    for x in (0.95, 1.25):
        disc(to, x, 2.19, -0.315, 0.085, "bulb", 0.02, 16, False)
        disc(to, x, 2.19, -0.330, 0.11, "ink", 0.02, 16, False, 0.085)
    stick(to, (-0.15, 1.5, 0), (-0.15, 4.35, 0), 0.05, "wood", 8)
    for side, reach, top, tones in ((-1, 1.25, 4.1, ("white", "cream")), (1, 1.45, 4.25, ("gold", "cream"))):  # sails in the wind, with seams
        rows = 8
        for k in range(rows):
            a, b = k / rows, (k + 1) / rows
            for i in range(6):
                u, w = i / 6, (i + 1) / 6

                def sail(t, s):
                    wide = reach * (1 - t) ** 0.75
                    return at(-0.15 + side * (0.06 + wide * s), 2.15 + (top - 2.15) * t + 0.10 * s * (1 - t), -0.34 * math.sin(math.pi * min(1, s * 0.9 + 0.05)) * (1 - t) - 0.02)
                to.quad(sail(a, u), sail(a, w), sail(b, w), sail(b, u), tones[k % 4 == 2])
    star(to, 0.42, 2.85, -0.36, 0.23, "red", 0.05, 0.08)
    for i in range(6):  # a pennant
        x = -0.15 + i * 0.11
        block(to, (x, x + 0.11), (4.20 + 0.02 * i + 0.03 * math.sin(i), 4.40 - 0.02 * i + 0.03 * math.sin(i)), (-0.02, 0.01), "red")
    garland(to, (-0.15, 4.3, -0.1), (-2.0, 2.35, -0.1), 0.12, 8)
    garland(to, (-0.15, 4.3, -0.1), (1.85, 2.4, -0.1), 0.12, 8)
    for i in range(6):
        lantern(to, -1.45 + i * 0.55, 1.80 + 0.05 * abs(i - 2.5), -0.74, 0.11, ("gold", "blue", "green", "pink", "red", "gold")[i])
    lantern(to, -2.05, 1.98, -0.1, 0.17, "gold", 2.3)


def radio_float(to):
    """Their radio, as large as a house; four dolls sit before it, on five chairs."""
    half, deep = 2.75, 0.9
    wagon(to, half, deep, "plum", "plum2", "gold")
    soft(to, (-2.2, 2.2), (1.08, 3.5), (0.1, 0.85), "red", 0.12)
    soft(to, (-2.08, 2.08), (1.2, 3.38), (0.04, 0.5), "cream", 0.08)
    soft(to, (-1.92, 0.10), (1.75, 3.22), (-0.02, 0.4), "plum", 0.06)
    for i in range(13):
        block(to, (-1.82, 0.0), (1.86 + i * 0.10, 1.91 + i * 0.10), (-0.05, 0.3), "gold2" if i % 3 else "gold")
    soft(to, (0.28, 1.92), (2.62, 3.20), (-0.02, 0.4), "indigo", 0.05)
    soft(to, (0.36, 1.84), (2.70, 3.12), (-0.05, 0.4), "white", 0.03)
    for i in range(15):
        x = 0.44 + i * 0.095
        block(to, (x, x + 0.022), (2.80, 2.80 + (0.22 if i % 3 == 0 else 0.12)), (-0.07, 0.2), "ink")
    block(to, (1.20, 1.245), (2.74, 3.08), (-0.09, 0.2), "cloth")
    for x, tone in ((0.70, "blue"), (1.48, "green")):
        disc(to, x, 2.16, -0.02, 0.30, "ink", 0.08, 32, False)
        disc(to, x, 2.16, -0.08, 0.25, tone, 0.10, 32, False)
        block(to, (x - 0.02, x + 0.02), (2.18, 2.38), (-0.21, -0.1), "white")
    for x in (-1.7, 1.7):
        stick(to, (x, 3.45, 0.45), (x, 3.85, 0.45), 0.06, "gold", 8)
    stick(to, (-1.76, 3.85, 0.45), (1.76, 3.85, 0.45), 0.075, "wood", 10)
    stick(to, (1.9, 3.4, 0.6), (2.6, 4.75, 0.6), 0.035, "steel", 8)
    ball(to, 2.6, 4.78, 0.6, 0.12, "red", 12)
    for i, tone in enumerate(("gold", "blue", "green", "pink", "white")):  # five chairs, and the last one has nobody yet
        x = -1.9 + i * 0.95
        soft(to, (x - 0.27, x + 0.27), (1.30, 1.40), (-0.62, -0.16), "wood", 0.02)
        for side in (-0.23, 0.23):
            stick(to, (x + side, 1.08, -0.2), (x + side, 2.02, -0.16), 0.030, "wood", 6)
            stick(to, (x + side, 1.08, -0.58), (x + side, 1.32, -0.58), 0.030, "wood", 6)
        soft(to, (x - 0.25, x + 0.25), (1.74, 1.98), (-0.22, -0.15), "wood", 0.02)
        cushion(to, (x - 0.23, x + 0.23), (1.40, 1.47), (-0.60, -0.20), tone, 0.03)
        if i == 4:  # headphones wait on it, and a star
            star(to, x, 1.66, -0.34, 0.17, "gold", 0.1)
    for i in range(4):
        doll(to, -1.9 + i * 0.95, 1.45, -0.40, NAMES[i])
    garland(to, (-2.75, 3.9, -0.3), (0, 3.95, -0.3), 0.32, 9)
    garland(to, (0, 3.95, -0.3), (2.75, 3.9, -0.3), 0.32, 9)
    for x in (-2.68, 2.68):
        stick(to, (x, 1.0, -0.3), (x, 4.0, -0.3), 0.04, "wood", 8)


def doll_looks(name):
    """Her own colours, as paper has them that is lit."""
    known = set(bpy.data.materials)
    girls.colours({**girls.GIRLS[name], "phantom": False})
    for look in set(bpy.data.materials) - known:
        colour = look.node_tree.nodes["Principled BSDF"].inputs["Base Color"].default_value[:]
        kind, look.name = look.name, "known"
        paint(f"{name}_{kind}", "#000000", SOLID, _Glow=0.85 if kind.startswith("yy_") else 0.45, _Haze=[0.42, 0.38, 0.66, 1.0], _Shade=[0.62, 0.54, 0.80, 1.0])
        bpy.data.materials[f"{name}_{kind}"].node_tree.nodes["Principled BSDF"].inputs["Base Color"].default_value = colour


def doll(to, x, y, z, name):
    """She sits: a large head on a small body, as dolls have it."""
    dress, trim, skin = (f"{name}_{kind}" for kind in ("main", "accent", "skin"))
    to.hull([at(x + r * math.cos(a), y + h, z + r * 0.8 * math.sin(a)) for r, h in ((0.19, 0.0), (0.20, 0.06), (0.13, 0.24), (0.09, 0.33)) for a in (2 * math.pi * i / 16 for i in range(16))], dress)
    disc(to, x, y + 0.05, z, 0.205, trim, 0.03, 18)
    for side in (-1, 1):
        stick(to, (x + side * 0.07, y + 0.03, z - 0.12), (x + side * 0.08, y + 0.02, z - 0.30), 0.040, skin, 8)
        stick(to, (x + side * 0.08, y + 0.02, z - 0.29), (x + side * 0.08, y - 0.14, z - 0.30), 0.040, trim, 8)
        stick(to, (x + side * 0.10, y + 0.27, z), (x + side * 0.21, y + 0.12, z - 0.10), 0.034, dress, 8)
        ball(to, x + side * 0.215, y + 0.10, z - 0.11, 0.040, skin, 8)


    for part in (make_face(girls.GIRLS[name], 1), make_hair(girls.GIRLS[name]["style"], 1)[0]):
        places = [at(x, y + 0.30, z - 0.01) + V((-p.x, -p.y, p.z - 1.235)) * 1.55 for p in part.points]
        for face, look in zip(part.faces, part.looks):
            if part.materials[look] != "yy_cheek":
                to.face([places[i] for i in face], f"{name}_{part.materials[look]}")


def street(to):
    """Houses in the snow, the road between them, and its lamps."""
    chance = random.Random(11)
    long = 30
    for i in range(long):  # slabs, over which light runs
        for k, z in enumerate((-3.3, -1.1, 1.1)):
            x = (i - long / 2) * 2 + (k % 2)
            block(to, (x, x + 1.97), (-0.10, 0), (z, z + 2.17), chance.choice(("road", "road2", "road")))
    block(to, (-long, long), (-0.3, -0.11), (-4.5, 4), "frame")
    for z, deep in ((-4.3, 0.95), (3.35, 0.8)):
        block(to, (-long, long), (-0.1, 0.16), (z, z + deep), "kerb")
        edge, x = 0.45, -long
        while x < long:  # snow, swept aside
            step, after = chance.uniform(0.5, 1.1), chance.uniform(0.28, 0.62)
            to.hull([at(a, y, z + d) for a, wide in ((x, edge), (x + step, after)) for y, d in ((0.16, deep), (0.16, deep - wide), (0.16 + wide * 0.34, deep), (0.16 + wide * 0.30, deep - wide * 0.5))], "snow2")
            x, edge = x + step, after
    x = -long
    while x < long:
        wide, high = chance.uniform(2.6, 4.0), chance.uniform(3.4, 4.9)
        tone = chance.choice(("house1", "house2", "house3"))
        block(to, (x, x + wide - 0.06), (0, high), (4.3, 4.5), tone)
        soft(to, (x - 0.08, x + wide + 0.02), (high - 0.02, high + 0.20), (4.05, 4.55), "roof", 0.07)
        for k in range(int(wide / 0.9)):  # somebody looks out of most
            a = x + 0.32 + k * 0.9
            lit = chance.random() < 0.62
            block(to, (a - 0.06, a + 0.56), (2.14, 3.02), (4.22, 4.34), "frame")
            block(to, (a, a + 0.50), (2.20, 2.96), (4.19, 4.30), chance.choice(("pane", "pane2")) if lit else "indigo")
            block(to, (a + 0.235, a + 0.265), (2.20, 2.96), (4.17, 4.2), "frame")
            soft(to, (a - 0.1, a + 0.60), (2.06, 2.16), (4.05, 4.3), "roof", 0.03)
        shop = chance.choice(("cloth", "indigo2", "plum2", "cloth"))
        block(to, (x + 0.25, x + wide - 0.3), (0.35, 1.42), (4.2, 4.34), chance.choice(("pane", "pane2", "pane")))
        for k in range(4):
            a = x + 0.25 + (wide - 0.55) * k / 3
            block(to, (a - 0.03, a + 0.03), (0.3, 1.45), (4.16, 4.25), "frame")
        count = round((wide - 0.3) / 0.3)
        step = (wide - 0.3) / count
        for k in range(count):
            a = x + 0.12 + k * step
            to.hull([at(p, y, z) for p in (a, a + step) for y, z in ((1.95, 4.3), (1.90, 4.3), (1.52, 3.62), (1.40, 3.60))], (shop, "cloth2")[k % 2])
        x += wide
    for i in range(-4, 5):  # lamps, with strings of lanterns between them
        x = i * 5.2
        stick(to, (x, 0, 3.6), (x, 4.1, 3.6), 0.055, "ink", 8)
        ball(to, x, 4.25, 3.6, 0.20, "bulb", 14)
        soft(to, (x - 0.13, x + 0.13), (4.42, 4.50), (3.47, 3.73), "snow2", 0.02)
        for k, (a, y, z) in enumerate(string(to, (x, 3.95, 3.5), (x + 5.2, 3.95, 3.5), 0.62, 8, 0.014, "ink", 4)):
            if 0 < k < 8:
                lantern(to, a, y - 0.24, z, 0.15, ("gold", "red", "gold", "pink", "gold", "blue", "gold")[k - 1], y)


# --- who walks along

def marchers():
    """Eight who go to the left, most with a lantern."""
    import street as festa
    festa.CELL = (176, 264)
    light, carry, high = ("yellow", "orange", "pink", "blue"), (0.20, -0.26, 1.16, (1, 0.3, -0.4)), (0.24, -0.16, 1.40, (1, 0.2, -0.4))
    cells = []
    for i in range(8):
        main, accent = festa.CLOTHES[(i * 3 + 1) % 7]
        girl = {**girls.GIRLS[NAMES[i % 4]], "phantom": False, "style": ("bob", "pony", "windy_bob", "long_straight", "twin_tails", "bob", "windy_bob", "pony")[i],
                "costume": ("parka", "cardigan", "blazer", "parka", "cardigan", "parka", "blazer", "parka")[i], "hair": festa.HAIRS[(i * 5 + 2) % 6],
                "main": main, "dark": tuple(0.45 * c for c in main), "accent": accent, "trim": accent, "iris": (0.36, 0.26, 0.24)}
        cells.append(festa.figure("marcher", girl, -58 + 7 * (i % 3), -12 * (i % 2), 4 - 3 * (i % 3), carry if i % 3 < 2 else None, festa.mirrored(high) if i % 3 == 2 else None,
                                  (0.15, -0.13)[i % 2], light[i % 4] if i % 3 < 2 else None))
    festa.save(os.path.join(HERE, "..", "bundles", FOLDER, "marchers.png"), festa.np.concatenate(cells, 1))


# --- all of it, for banners

def shone(look):
    """As the stage's shader has it."""
    nodes, links = look.node_tree.nodes, look.node_tree.links
    colour, glow = nodes["Principled BSDF"].inputs["Base Color"].default_value[:3], look["_Glow"]
    nodes.clear()
    where, angle, tones, shine, out = (nodes.new("ShaderNode" + kind) for kind in ("NewGeometry", "VectorMath", "ValToRGB", "Emission", "OutputMaterial"))
    angle.operation, angle.inputs[1].default_value = "DOT_PRODUCT", at(-0.55, 0.65, -0.35).normalized()
    for end, place, light in zip(tones.color_ramp.elements, (0.0, 0.35), ((0.30, 0.25, 0.60), (1, 1, 1))):
        end.position, end.color = place, (*[c * (d * (1 - glow) + glow) for c, d in zip(colour, light)], 1)
    for a, b in ((where.outputs["Normal"], angle.inputs[0]), (angle.outputs["Value"], tones.inputs[0]), (tones.outputs[0], shine.inputs[0]), (shine.outputs[0], out.inputs[0])):
        links.new(a, b)


def pictured(file, cell, x, z):
    """Somebody who walks there."""
    look = bpy.data.materials.new("marcher")
    look.use_nodes = True
    nodes, links = look.node_tree.nodes, look.node_tree.links
    nodes.clear()
    picture, shine, clear, both, out = (nodes.new("ShaderNode" + kind) for kind in ("TexImage", "Emission", "BsdfTransparent", "MixShader", "OutputMaterial"))
    picture.image = bpy.data.images.load(file, check_existing=True)
    for a, b in ((picture.outputs["Color"], shine.inputs[0]), (picture.outputs["Alpha"], both.inputs[0]), (clear.outputs[0], both.inputs[1]), (shine.outputs[0], both.inputs[2]),
                 (both.outputs[0], out.inputs[0])):
        links.new(a, b)
    shape = bpy.data.meshes.new("marcher")
    shape.from_pydata([at(x + dx, y, z) for dx, y in ((-0.62, 0), (0.62, 0), (0.62, 1.86), (-0.62, 1.86))], [], [(0, 1, 2, 3)])
    shape.uv_layers.new().data.foreach_set("uv", [v / 8 if i % 2 == 0 else v for i, v in enumerate((cell, 0, cell + 1, 0, cell + 1, 1, cell, 1))])
    shape.materials.append(look)
    bpy.context.scene.collection.objects.link(bpy.data.objects.new("marcher", shape))


def banner():
    """22 metres of the street."""
    import few
    begin()
    for her in NAMES:
        doll_looks(her)
    colours()
    random.seed(2)
    for build, x in ((street, 0), (star_float, -7.2), (boat_float, 0.1), (radio_float, 7.4)):
        whole = Seen()
        build(whole)
        whole.make("part", node("place", place=at(x, 0, 0)), smooth=30)
    for look in [each for each in bpy.data.materials if "_Glow" in each]:
        shone(look)
    for i, (x, z) in enumerate(((-10.6, 0), (-9.9, -1.6), (-4.2, 0), (-3.5, -1.6), (-2.9, 0.2), (3.1, 0), (3.8, -1.6), (4.3, 0.2), (10.6, -1.5))):
        pictured(os.path.join(HERE, "..", "bundles", FOLDER, "marchers.png"), i * 3 % 8, x, z)
    scene, eye = bpy.context.scene, bpy.data.objects.new("eye", bpy.data.cameras.new("eye"))
    scene.collection.objects.link(eye)
    scene.camera, wide, tall, fine, steep = eye, 22, 6.4, 72, math.radians(7)
    eye.data.type, eye.data.ortho_scale, eye.data.sensor_fit = "ORTHO", wide, "HORIZONTAL"
    eye.location, eye.rotation_euler = at(0, 2.15 + 30 * math.sin(steep), -30 * math.cos(steep)), (math.pi / 2 - steep, 0, math.pi)
    scene.render.engine, scene.cycles.samples, scene.cycles.use_denoising, scene.cycles.max_bounces = "CYCLES", 32, False, 0
    scene.view_settings.view_transform, scene.render.film_transparent = "Standard", True
    scene.render.resolution_x, scene.render.resolution_y, scene.render.resolution_percentage = round(wide * fine), round(tall * fine), 100
    scene.render.filepath = os.path.join(bpy.app.tempdir, "banner.png")
    bpy.ops.render.render(write_still=True)
    lights = [((x + wide / 2) * fine, (tall / 2 - (y - 2.15) * math.cos(steep) - z * math.sin(steep)) * fine, size * fine, colour) for x, y, z, size, colour in
              [(-7.2, 2.7, 0, 1.0, (1, 0.8, 0.45)), (0.1, 3.0, 0, 0.9, (1, 0.8, 0.5)), (7.4, 2.6, 0, 1.0, (1, 0.7, 0.5))] + [(i * 5.2, 4.25, 3.6, 0.22, (1, 0.85, 0.5)) for i in range(-2, 3)]]
    few.save(os.path.join(HERE, "parade.png"), few.halos(few.read(scene.render.filepath), lights, 3.0, 0.40))


MODELS = {"paradeStar": (star_float, 40), "paradeBoat": (boat_float, 30), "paradeRadio": (radio_float, 30), "paradeStreet": (street, 30)}


if __name__ == "__main__":
    for name, (build, smooth) in MODELS.items():
        if any(word in name for word in WORDS):
            begin()
            for her in NAMES if build is radio_float else ():
                doll_looks(her)
            colours()
            random.seed(2)
            whole = Seen()
            build(whole)
            whole.make(name, node("root"), smooth=smooth)
            save(STREET if build is street else FOLDER, name)
    if any(word in "marchers" for word in WORDS):
        marchers()
    if any(word in "banner" for word in WORDS):
        banner()
