"""Makes what stands in the places of stories, and the things that they speak of:

    blender -b -t 1 --factory-startup -P content/stages/story.py [-- NAME …]

Places are told as stories see them, things from the middle of their foot. radio.py makes the radio."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from mathutils import Vector as V  # noqa: E402

from lounge import SOLID, at, block, disc, plant, soft, stick  # noqa: E402
from solid import Solid, begin, linear, node, paint, save  # noqa: E402

LIT, NIGHT = [0.72, 0.66, 0.82, 1], [0.62, 0.56, 0.78, 1]  # what the shade makes of a colour


def paints(shade, **tones):
    """A colour that ends in "!" shines by itself."""
    for name, tone in tones.items():
        paint(name, tone[:7], SOLID, _Glow=float(tone.endswith("!")), _Haze=[1, 1, 1, 0.0], _Shade=shade)


def outward(to, corners, middle, tone):
    """A face that looks away from there."""
    normal = (corners[1] - corners[0]).cross(corners[2] - corners[0])
    if normal.length < 1e-12:
        normal = (corners[2] - corners[0]).cross(corners[3] - corners[0])
    to.quad(*(corners if normal.dot(sum(corners, V()) / 4 - middle) > 0 else corners[::-1]), tone)


def turned(to, x, y, z, rows, tone, count=32):
    """Round about what stands there, from rows of (radius, height): up its outside, then down into it."""
    rings = [[at(x + r * math.cos(a), y + h, z + r * math.sin(a)) for a in (2 * math.pi * i / count for i in range(count))] for r, h in rows]
    for (r, h), (r2, h2), low, high in zip(rows, rows[1:], rings, rings[1:]):
        for i in range(count):
            j, a = (i + 1) % count, 2 * math.pi * (i + 0.5) / count
            away = at((h2 - h) * math.cos(a), r - r2, (h2 - h) * math.sin(a))
            corners = [low[i], low[j], high[j], high[i]]
            outward(to, corners, sum(corners, V()) / 4 - away, tone)


def tube(to, places, thick, tone, sides=6):
    """Round, and bends without a corner."""
    places, side, rings = [at(*p) for p in places], None, []
    for i, place in enumerate(places):
        way = (places[min(i + 1, len(places) - 1)] - places[max(i - 1, 0)]).normalized()
        side = way.cross(side.cross(way) if side else (V((0, 0, 1)) if abs(way.z) < 0.9 else V((1, 0, 0)))).normalized()
        other = way.cross(side)
        r = thick(i / (len(places) - 1)) if callable(thick) else thick
        rings.append([place + (side * math.cos(a) + other * math.sin(a)) * r for a in (2 * math.pi * k / sides for k in range(sides))])
    for i, (a, b) in enumerate(zip(rings, rings[1:])):
        for k in range(sides):
            j = (k + 1) % sides
            outward(to, [a[k], a[j], b[j], b[k]], (places[i] + places[i + 1]) / 2, tone)


# --- the roof: its template says what other hours make of these colours

def roof(to):
    paints(LIT, bulb="#ffe2a6!", crate="#96735c", crate_edge="#b08a6e", floor1="#6f5d7c", floor2="#675674", floor3="#766484", joint="#4f4260", leaf="#4d7f74", leaf2="#3f6d66", metal="#d5cbe0",
           pot="#b0705f", wall="#5a4b6b")
    block(to, (-4.6, 4.6), (-0.10, -0.02), (-2.2, 3.8), "joint")
    for i in range(14):
        for k in range(9):
            x, z = -4.55 + i * 0.65, -2.15 + k * 0.65
            block(to, (x, x + 0.632), (-0.03, 0), (z, z + 0.632), random.choice(["floor1", "floor1", "floor2", "floor3"]))
    block(to, (-4.6, 4.6), (0, 0.26), (3.48, 3.72), "wall")
    block(to, (-4.6, 4.6), (0.26, 0.31), (3.43, 3.77), "floor3")
    for y, thick in ((1.12, 0.030), (0.82, 0.014), (0.56, 0.014)):
        stick(to, (-4.6, y, 3.6), (4.6, y, 3.6), thick, "metal", 8)
    for i in range(13):
        stick(to, (-4.5 + i * 0.75, 0.3, 3.6), (-4.5 + i * 0.75, 1.12, 3.6), 0.020, "metal", 8)
    # the aerial, by which they hear the town
    stick(to, (-0.74, 0, 2.4), (-0.74, 2.95, 2.4), 0.026, "metal", 8)
    block(to, (-0.86, -0.62), (0, 0.05), (2.28, 2.52), "wall")
    for y, wide in ((2.86, 0.20), (2.68, 0.26), (2.50, 0.32), (2.32, 0.40)):
        stick(to, (-0.74 - wide, y - 0.02, 2.36), (-0.74 + wide, y + 0.02, 2.36), 0.012, "metal", 6)
    for x, z in ((-1.9, 3.4), (0.5, 3.5)):  # what holds it
        stick(to, (-0.74, 2.1, 2.4), (x, 0.3, z), 0.004, "metal", 4)
    # lamps on a string
    for (ax, ay, az), (bx, by, bz) in (((-0.74, 2.2, 2.4), (2.1, 2.3, 3.5)), ((-0.74, 2.2, 2.4), (-3.0, 2.3, 3.5))):
        before = None
        for i in range(17):
            t = i / 16
            place = (ax + (bx - ax) * t, ay + (by - ay) * t - 0.32 * 4 * t * (1 - t), az + (bz - az) * t)
            if before:
                stick(to, before, place, 0.005, "joint", 4)
            if i % 2:
                to.diamond(at(place[0], place[1] - 0.034, place[2]), 0.024, 0.038, "bulb")
            before = place
    for x in (2.1, -3.0):
        stick(to, (x, 0.3, 3.5), (x, 2.32, 3.5), 0.020, "metal", 8)
    # the crate on which the radio stands
    soft(to, (0.65, 1.25), (0.02, 0.605), (0.38, 0.82), "crate", 0.012)
    for y in (0.03, 0.23, 0.43):
        block(to, (0.635, 1.265), (y, y + 0.165), (0.362, 0.385), "crate_edge")
    for x in (0.635, 1.205):
        block(to, (x, x + 0.06), (0.0, 0.61), (0.350, 0.370), "crate")
    soft(to, (0.625, 1.275), (0.595, 0.625), (0.355, 0.845), "crate_edge", 0.008)
    for x, z, size in ((1.35, 3.05, 1.0), (-1.75, 3.0, 1.25), (2.5, 2.9, 1.3)):
        plant(to, x, 0, z, size)


# --- the landing stage, by night

def quay(to):
    paints(NIGHT, cap="#a79fd0", belt="#e6e4f8", dark="#2a2547", float="#d2506a", glow="#ffdf9a!", iron="#39406e", iron2="#59639a", joint="#241f3e", plank1="#5d5479", plank2="#544b70", plank3="#665d84", rope="#b7a08e", wood="#463d63")
    for x in (-1.35, 0, 1.35):
        block(to, (x - 0.09, x + 0.09), (-0.24, -0.07), (-3, 9), "dark")
    block(to, (-1.56, 1.56), (-0.07, -0.05), (-3, 9), "joint")
    z = -3.0
    while z < 8.9:
        wide, ends = random.uniform(0.19, 0.25), [random.uniform(1.57, 1.64) for _ in range(2)]
        tone = random.choice(["plank1", "plank1", "plank2", "plank3"])
        if random.random() < 0.6:  # two pieces
            joint = random.uniform(-0.7, 0.7)
            pieces = ((-ends[0], joint - 0.005, tone), (joint + 0.005, ends[1], random.choice(["plank1", "plank2", "plank3"])))
        else:
            pieces = ((-ends[0], ends[1], tone),)
        for a, b, paint_ in pieces:
            block(to, (a, b), (-0.045, 0), (z, z + wide - 0.014), paint_)
        z += wide
    for side in (-1, 1):
        before = None
        for k, z in enumerate((-1.4, 1.4, 4.2, 7.0)):
            x = side * 1.52
            disc(to, x, -0.95, z, 0.105, "wood", 1.62, 10)
            disc(to, x, 0.665, z, 0.118, "cap", 0.035, 10)
            for y in (0.46, 0.50):
                disc(to, x, y, z, 0.117, "rope", 0.032, 10)
            if before is not None:  # a rope hangs from pile to pile
                for i in range(8):
                    a, b = ((x, 0.49 - 0.24 * 4 * t * (1 - t), before + (z - before) * t) for t in (i / 8, (i + 1) / 8))
                    stick(to, a, b, 0.014, "rope", 4)
            before = z
    # a lamp on a pile, a bollard, and what fishermen left
    for x in (-1.52,):
        stick(to, (x, 0.70, 7.0), (x, 1.62, 7.0), 0.022, "iron", 8)
        soft(to, (x - 0.085, x + 0.085), (1.62, 1.84), (6.915, 7.085), "glow", 0.02)
        to.hull([at(x + a * w, y, 7.0 + b * w) for w, y in ((0.12, 1.84), (0.03, 1.93)) for a in (-1, 1) for b in (-1, 1)], "iron")
        block(to, (x - 0.10, x + 0.10), (1.60, 1.625), (6.90, 7.10), "iron")
    disc(to, 1.18, 0, 2.6, 0.15, "iron", 0.05, 16)
    disc(to, 1.18, 0.05, 2.6, 0.095, "iron", 0.22, 16)
    disc(to, 1.18, 0.27, 2.6, 0.145, "iron2", 0.06, 16)
    for i in range(4):
        disc(to, -1.12, 0.042 * i, 3.3, 0.26 - 0.02 * i, "rope", 0.038, 20, True, 0.12)
    for x, y, z in ((-1.05, 0, 5.2), (-1.0, 0.34, 5.22)):
        soft(to, (x - 0.26, x + 0.26), (y + 0.01, y + 0.33), (z - 0.2, z + 0.2), "wood", 0.012)
        for low in (0.03, 0.13, 0.23):
            block(to, (x - 0.265, x + 0.265), (y + low, y + low + 0.075), (z - 0.212, z - 0.19), "plank3")
    steps = 32  # a life ring leans on them
    for i in range(steps):
        a, b = (2 * math.pi * k / steps for k in (i, i + 1))
        tube(to, [(-0.60 + 0.195 * math.cos(c), 0.255 + 0.195 * math.sin(c), 4.86 + 0.10 * math.sin(c)) for c in (a, (a + b) / 2, b)], 0.058, "float" if i % 8 in (0, 1, 2) else "belt", 10)


# --- a stall of the festa

def lantern(to, x, y, z, size, tone, top=None, ribs=6, count=12):
    """Paper over rings of bamboo."""
    outline = [0.56 + 0.44 * math.sin(math.pi * (0.06 + 0.88 * i / ribs)) ** 0.8 for i in range(ribs + 1)]
    rows = []
    for i in range(ribs):
        for s in ((0, 0.5) if ribs < 9 else (0, 0.3, 0.7)):
            bulge = 0.035 * math.sin(math.pi * s)
            rows.append(((outline[i] * (1 - s) + outline[i + 1] * s + bulge) * size, (-0.95 + 1.9 * (i + s) / ribs) * size))
    turned(to, x, y, z, rows + [(outline[-1] * size, 0.95 * size)], tone, count)
    for h in (0.93, -1.07):
        turned(to, x, y + h * size, z, [(0.01, 0), (size * 0.60, 0), (size * 0.63, size * 0.03), (size * 0.63, size * 0.11), (size * 0.60, size * 0.14), (0.01, size * 0.14)], "ink", count)
    if top:
        stick(to, (x, y + size, z), (x, top, z), 0.006, "ink", 4)


def papers():
    for name, light, edge in (("orange", "#ffc064", "#e05a1c"), ("red", "#ff9a70", "#c4303c"), ("yellow", "#ffe08a", "#e8922c")):
        paint(name, light, "Corvanthe/Stage/Paper", _Edge=linear(edge))


def stall(to):
    papers()
    paints(NIGHT, ink="#241c38", cloth1="#f08a48", cloth2="#f3e6d2", floor1="#76503f", floor2="#6b4739", floor3="#805846", joint="#3a2838", plank1="#a5734b", plank2="#946541", seam="#6f4632", top1="#c48f5a", top2="#b98350",
           pot="#8a80a8", post="#7d5138", roof1="#4a4f86", roof2="#41467a", leaf="#417a6c", top="#cf9a62")
    block(to, (-4.6, 4.6), (-0.10, -0.02), (-2.2, 3.8), "joint")
    z = -2.2
    while z < 3.7:
        wide, x = random.uniform(0.20, 0.28), -4.6 - random.uniform(0, 1.5)
        while x < 4.6:
            long = random.uniform(1.3, 2.2)
            block(to, (max(-4.6, x), min(4.6, x + long - 0.01)), (-0.03, 0), (z, z + wide - 0.012), random.choice(["floor1", "floor2", "floor3"]))
            x += long
        z += wide
    x = -1.68
    while x < 1.67:  # the counter
        wide = min(random.uniform(0.15, 0.22), 1.70 - x)
        block(to, (x, x + wide - 0.010), (0.04, 0.90), (1.44, 1.47), random.choice(["plank1", "plank2"]))
        x += wide
    block(to, (-1.70, 1.70), (0.02, 0.90), (1.47, 1.95), "post")
    soft(to, (-1.80, 1.80), (0.90, 0.955), (1.32, 2.02), "seam", 0.012)
    for k in range(5):  # its top, of boards
        x = -1.80 - 0.47 * (k * 2 % 5)
        while x < 1.80:
            a, b = max(x, -1.80), min(x + 1.38, 1.80)
            if b - a > 0.02:
                block(to, (a, b), (0.93, 0.96), (1.322 + 0.140 * k, 1.457 + 0.140 * k), ("top", "top1", "top2")[(k * 2 + int(x * 3 + 9)) % 3])
            x += 1.385
    block(to, (-1.60, 1.60), (0.62, 0.90), (1.415, 1.43), "cloth1")
    for i in range(10):
        block(to, (-1.60 + i * 0.32, -1.44 + i * 0.32), (0.62, 0.90), (1.405, 1.42), "cloth2")
    for x in (-1.66, 1.66):
        for z in (1.40, 2.10):
            block(to, (x - 0.04, x + 0.04), (0, 2.50), (z - 0.04, z + 0.04), "post")
    for i in range(14):  # an awning with scallops
        x, tone = -1.82 + i * 0.26, ("cloth1", "cloth2")[i % 2]
        to.hull([at(a, y, z) for a in (x, x + 0.26) for y, z in ((2.66, 2.2), (2.64, 2.2), (2.40, 1.12), (2.38, 1.12))], tone)
        to.hull([at(x + 0.13 + 0.13 * math.cos(a), 2.30 + 0.09 * math.sin(a), 1.12 - d) for a in (math.pi * k / 8 for k in range(8, 17)) for d in (0, 0.01)]
                + [at(a, 2.39, 1.12 - d) for a in (x, x + 0.26) for d in (0, 0.01)], tone)
    for k in range(4):
        for i in range(18):
            x = -1.90 + i * 0.212
            to.hull([at(x + dx, 2.64 + 0.10 * (k + a) + up, 1.25 + 0.26 * (k + a)) for dx in (0.006, 0.206) for a in (0, 1.1) for up in (0, 0.04)], ("roof1", "roof2")[(i + k) % 2])
    for i, x in enumerate((-1.36, -0.82, -0.28, 0.28, 0.82, 1.36)):
        lantern(to, x, 2.06, 1.06, 0.105, ("red", "yellow", "orange")[i % 3], 2.36)
    for x in (-2.6, 2.6):  # and on poles beside it
        stick(to, (x, 0, 2.4), (x, 2.8, 2.4), 0.03, "post", 8)
        lantern(to, x, 2.2, 2.2, 0.19, "orange", 2.7)
    for y in (0.45, 0.85):
        stick(to, (-4.6, y, 3.5), (4.6, y, 3.5), 0.022, "post", 6)
    for i in range(8):
        stick(to, (-4.2 + i * 1.2, 0, 3.5), (-4.2 + i * 1.2, 0.95, 3.5), 0.035, "post", 8)


# --- things

def ball(to, x, y, z, size, tone, flat=1.0, count=8):
    to.hull([at(x + size * math.cos(a) * math.cos(b), y + size * flat * math.sin(b), z + size * math.sin(a) * math.cos(b))
             for b in (-1.2, -0.5, 0.2, 0.8, 1.4) for a in (2 * math.pi * i / count for i in range(count))], tone)


def noodles(to):
    """Quite dark, and still they shine."""
    paints(NIGHT, heap="#2a1a1e", char1="#3d2626", char2="#523230", char3="#734638", char4="#9c6648", ginger="#f0506e", greens="#7fae58", greens2="#5c8c46", carrot="#f0883c", leaf="#b9cf86", plate="#f6f1ea", well="#e6e0ea", rim="#5f86c8")
    turned(to, 0, 0, 0, [(0.14, 0.0), (0.150, 0.004), (0.235, 0.034), (0.272, 0.050), (0.275, 0.054), (0.268, 0.056)], "plate", 48)
    turned(to, 0, 0, 0, [(0.268, 0.056), (0.256, 0.053)], "plate", 48)
    turned(to, 0, 0, 0, [(0.256, 0.053), (0.244, 0.050)], "rim", 48)
    turned(to, 0, 0, 0, [(0.244, 0.050), (0.190, 0.038), (0.01, 0.036)], "well", 48)

    def top(x, z):
        return 0.048 + 0.092 * math.sqrt(max(0.0, 1 - (math.hypot(x, z) / 0.182) ** 2))
    turned(to, 0, 0, 0, [(0.176, 0.036)] + [(0.176 * math.cos(a), 0.042 + 0.086 * math.sin(a)) for a in (math.pi / 2 * i / 7 for i in range(8))], "heap", 24)
    for i in range(76):  # each one winds over the heap; those on top lie last, and are lighter
        a, turn, bend = random.uniform(0, 2 * math.pi), random.uniform(0, 2 * math.pi), random.uniform(-16, 16)
        r = 0.168 * math.sqrt(1 - i / 83)
        x, z, places = r * math.cos(a), r * math.sin(a), []
        steps = random.randint(7, 10)
        for k in range(steps):
            x, z, turn = x + 0.0170 * math.cos(turn), z + 0.0170 * math.sin(turn), turn + bend * 0.0170 + random.uniform(-0.12, 0.12)
            away = math.hypot(x, z)
            if away > 0.188:  # back over the rest
                x, z, turn = x * 0.188 / away, z * 0.188 / away, turn + 0.5
            places.append((x, top(x, z) + 0.004 + 0.010 * i / 76 + 0.004 * math.sin(k * 1.4 + i), z))
        tube(to, places, 0.0066, ("char1", "char2", "char2", "char3", "char4")[min(4, i * 5 // 76 + random.randint(-1, 1)) if i > 15 else 0], 4)
    for i in range(44):  # and these hang down its side
        a, bend, places = 2 * math.pi * (i + random.uniform(-0.4, 0.4)) / 44, random.uniform(-0.5, 0.5), []
        for k in range(6):
            r = 0.108 + 0.0165 * k
            b = a + bend * math.sin(k * 0.62)
            places.append((r * math.cos(b), max(0.044, top(r * math.cos(b), r * math.sin(b)) + 0.004 + 0.004 * (i % 3)), r * math.sin(b)))
        tube(to, places, 0.0068, ("char2", "char1", "char3", "char2")[i % 4], 4)
    for i in range(13):  # red ginger, in a small heap
        a, x, z = random.uniform(0, 3.1), 0.030 + random.uniform(-0.028, 0.028), -0.045 + random.uniform(-0.022, 0.022)
        tube(to, [(x + 0.026 * s * math.cos(a), top(x, z) + 0.022 + 0.006 * (i % 3) - 0.016 * s * s, z + 0.026 * s * math.sin(a)) for s in (-1, -0.5, 0, 0.5, 1)], 0.0040, "ginger", 5)
    for i in range(10):  # cabbage and carrots
        a, r = i * 2.4 + 0.4, 0.085 + 0.009 * (i % 6) * 1.6
        x, z = r * math.cos(a), r * math.sin(a)
        b = i * 1.7
        to.hull([at(x + u * math.cos(b) - v * math.sin(b), top(x, z) + 0.018 + w + 0.3 * u * (i % 2), z + u * math.sin(b) + v * math.cos(b)) for u, v in ((-0.019, -0.008), (0.019, -0.010), (0.016, 0.009), (-0.015, 0.011)) for w in (0, 0.004)],
                ("leaf", "carrot", "leaf")[i % 3])
    for i in range(34):  # green flakes
        a, r = i * 2.399, 0.017 * math.sqrt(i) * 1.45
        x, z = r * math.cos(a), r * math.sin(a)
        to.diamond(at(x, top(x, z) + 0.0215, z), 0.0045, 0.0016, ("greens", "greens2")[i % 2])


def beans(to):
    """A box of glass; nobody knows how many are in it."""
    paints(NIGHT, bean1="#b06a3c", bean2="#94522c", bean3="#cf8a52", bean4="#7a3f24", paper="#fff0d2", ink="#33264a", red="#e0523f", wood="#a9744a", wood2="#8a5a3c", back="#5f3d30")
    block(to, (-0.25, 0.25), (0, 0.035), (-0.13, 0.13), "wood2")
    block(to, (-0.225, 0.225), (0.03, 0.30), (0.085, 0.115), "back")
    for x in (-0.24, 0.24):
        for z in (-0.118, 0.118):
            block(to, (x - 0.013, x + 0.013), (0.03, 0.36), (z - 0.013, z + 0.013), "wood")
    for z in (-0.118, 0.118):
        block(to, (-0.253, 0.253), (0.34, 0.372), (z - 0.014, z + 0.014), "wood")
    for x in (-0.24, 0.24):
        block(to, (x - 0.013, x + 0.013), (0.34, 0.372), (-0.12, 0.12), "wood")
    block(to, (-0.225, 0.225), (0.03, 0.285), (-0.085, 0.09), "bean4")

    def bean(x, y, z):
        turn, size = random.uniform(0, 3.1), random.uniform(0.025, 0.029)
        c, s = math.cos(turn), math.sin(turn)
        round_ = [(h, r * math.cos(k * math.pi / 3 + h), r * math.sin(k * math.pi / 3 + h)) for h, r in ((-0.75, 0.62), (0, 0.85), (0.75, 0.62)) for k in range(6)]
        to.hull([at(x + (c * u * 1.2 - s * v) * size, y + (s * u * 1.2 + c * v) * size, z + w * size) for u, v, w in round_ + [(-1.05, 0, 0), (1.05, 0, 0)]],
                random.choice(["bean1", "bean1", "bean2", "bean3"]))
    for row in range(6):
        for i in range(8):
            if not (2 <= i <= 5 and 2 <= row <= 3):  # there is the card
                bean(-0.198 + i * 0.0545 + (row % 2) * 0.014 + random.uniform(-0.006, 0.006), 0.056 + row * 0.041, -0.092 + random.uniform(-0.006, 0.004))
    for row in range(3):
        for i in range(8):
            bean(-0.195 + i * 0.0555 + random.uniform(-0.01, 0.01), 0.292 + random.uniform(0, 0.014), -0.075 + row * 0.055)
    block(to, (-0.095, 0.095), (0.085, 0.215), (-0.138, -0.130), "paper")  # a question on a card
    for i in range(9):
        a, b = (math.radians(200 - 30 * k) for k in (i, i + 1))
        if i < 8:
            stick(to, *[(0.026 * math.cos(c), 0.174 + 0.022 * math.sin(c), -0.141) for c in (a, b)], 0.0052, "red", 5)
    stick(to, (0.004, 0.150, -0.141), (0, 0.128, -0.141), 0.0052, "red", 5)
    ball(to, 0, 0.107, -0.141, 0.0075, "red")


def containers(to):
    """Two high on both sides of an alley, with their doors to us."""
    tones = dict(red="#b9573f", blue="#3f7c8f", ochre="#9a803a", violet="#5a5f9c", rose="#9c4a63", green="#4a8a68")
    paints(NIGHT, bar="#8f9ac6", end="#3d3a66", end2="#343159", **tones, **{tone + "2": "#" + "".join(f"{int(int(c[i:i + 2], 16) * 0.78):02x}" for i in (1, 3, 5)) for tone, c in tones.items()})
    for x, y, z, tone in ((-1.67, 0.62, 1.9, "red"), (-1.79, 1.86, 1.9, "blue"), (-1.55, 0.62, 4.6, "ochre"), (-1.67, 1.86, 4.6, "violet"),
                          (1.79, 0.62, 1.9, "rose"), (1.55, 1.86, 1.9, "green"), (1.67, 0.62, 4.6, "red"), (1.79, 1.86, 4.6, "blue")):
        dark, low, high, near, side = tone + "2", y - 0.6, y + 0.6, z - 1.25, -1 if x > 0 else 1
        block(to, (x - 0.73, x + 0.73), (low + 0.02, high - 0.02), (near + 0.02, z + 1.23), dark)
        for a in (x - 0.75, x + 0.69):  # its frame
            for b in (near, z + 1.19):
                block(to, (a, a + 0.06), (low, high), (b, b + 0.06), tone)
        for a in (low, high - 0.07):
            block(to, (x - 0.75, x + 0.75), (a, a + 0.07), (near, near + 0.06), tone)
            block(to, (x + side * 0.69, x + side * 0.75), (a, a + 0.07), (near, z + 1.25), tone)
        for i in range(13):  # folds along the alley
            block(to, (x + side * 0.72, x + side * 0.745), (low + 0.07, high - 0.07), (near + 0.10 + i * 0.177, near + 0.20 + i * 0.177), tone)
        if z > 3:
            continue
        for a in (x - 0.67, x + 0.015):  # doors
            for i in range(3):
                block(to, (a, a + 0.655), (low + 0.10 + i * 0.345, low + 0.415 + i * 0.345), (near + 0.008, near + 0.03), tone)
            for b in (a + 0.17, a + 0.49):
                stick(to, (b, low + 0.03, near - 0.012), (b, high - 0.03, near - 0.012), 0.013, "bar", 6)
                block(to, (b - 0.03, b + 0.03), (low + 0.38, low + 0.43), (near - 0.03, near), "bar")
                block(to, (b - 0.01, b + 0.13), (low + 0.39, low + 0.415), (near - 0.04, near - 0.02), "bar")
    block(to, (-1.7, 1.7), (0.02, 2.46), (6.2, 7.0), "end")
    for i in range(16):
        block(to, (-1.6 + i * 0.2, -1.5 + i * 0.2), (0.1, 2.38), (6.18, 6.2), "end2")


def mug(to, x, y, z, tone):
    """With something hot in it, and a handle that one's finger fits into."""
    def ring_at(radius, high):
        return [at(x + radius * math.cos(a), y + high, z + radius * math.sin(a)) for a in (2 * math.pi * i / 20 for i in range(20))]
    rings = ring_at(0.030, 0), ring_at(0.040, 0.010), ring_at(0.043, 0.094), ring_at(0.041, 0.100), ring_at(0.037, 0.097), ring_at(0.036, 0.082)
    for low, high, paint_ in zip(rings, rings[1:], (tone + "_dark", tone, "rim", "rim", "rim")):
        for i in range(20):
            k = (i + 1) % 20
            to.face((low[i], low[k], high[k], high[i]), paint_)
    to.face(rings[-1], "tea")
    for i in range(8):
        a, b = (math.radians(-80 + 20 * k) for k in (i, i + 1))
        stick(to, *[(x + 0.039 + 0.026 * math.cos(c), y + 0.052 + 0.028 * math.sin(c), z) for c in (a, b)], 0.0055, tone, 6)


MUGS = dict(rim="#fff6e4", tea="#8a4a2c", cream="#fff2d0", cream_dark="#dcc8a0")


def fifth_mug(to):
    paints(LIT, **MUGS)
    mug(to, 0, 0, 0, "cream")


def mugs(to):
    paints(LIT, **MUGS, ako="#ff8a3d", ako_dark="#d0622c", mio="#5fbdf2", mio_dark="#3f8cc4", sena="#55cf95", sena_dark="#389a70", lila="#ff6f9d", lila_dark="#cc4c7c", top="#b98d6c", top2="#ac8062", leg="#80604f", leg2="#6c4f44")
    for i in range(4):
        soft(to, (-0.86, 0.26), (0.585, 0.625), (-0.30 + i * 0.1, -0.204 + i * 0.1), "top2" if i % 2 else "top", 0.006)
    block(to, (-0.80, 0.20), (0.50, 0.585), (-0.26, 0.06), "leg")
    for x in (-0.82, 0.16):
        for z in (-0.28, 0.02):
            soft(to, (x, x + 0.06), (0, 0.585), (z, z + 0.06), "leg", 0.006)
    block(to, (-0.78, 0.18), (0.14, 0.18), (-0.13, -0.09), "leg2")
    for i, tone in enumerate(("ako", "mio", "sena", "lila")):
        mug(to, -0.68 + 0.19 * i, 0.625, -0.14, tone)


def first_lantern(to):
    papers()
    paints(NIGHT, ink="#2a2040", gold="#ffcf70", tassel="#d8404a")
    lantern(to, 0, 0.22, 0, 0.19, "orange", None, 12, 40)
    for h in (0.404, 0.032):
        turned(to, 0, h, 0, [(0.1215, 0), (0.1225, 0.002), (0.1225, 0.006), (0.1215, 0.008)], "gold", 40)
    tube(to, [(0.112 * math.cos(a), 0.405 + 0.135 * math.sin(a), 0) for a in (math.pi * i / 24 for i in range(25))], 0.0052, "ink", 8)
    turned(to, 0, 0.532, 0, [(0.001, 0), (0.010, 0.006), (0.010, 0.014), (0.001, 0.020)], "gold", 12)
    tube(to, [(0, 0.02, 0), (0, -0.03, 0)], 0.004, "gold", 6)
    turned(to, 0, -0.06, 0, [(0.008, 0.010), (0.013, 0.016), (0.013, 0.030), (0.001, 0.036)], "gold", 12)
    for i in range(9):
        a = 2 * math.pi * i / 9
        tube(to, [(0.006 * math.cos(a), -0.048, 0.006 * math.sin(a)), (0.013 * math.cos(a), -0.10, 0.013 * math.sin(a)), (0.015 * math.cos(a), -0.15, 0.015 * math.sin(a))], 0.0042, "tassel", 5)


def rings(to):
    """Three that somebody has thrown over a head: told from its face on."""
    paints([0.80, 0.74, 0.86, 1], pink="#ff6f9d", yellow="#ffd24a", green="#62d9a0")
    for tone, y, radius, tilt, lean in (("green", 0.060, 0.186, 5, -9), ("yellow", 0.098, 0.178, -4, -8), ("pink", 0.136, 0.166, 3, -10)):
        a, b, steps = math.tan(math.radians(tilt)), math.tan(math.radians(lean)), 36

        def place(i):
            w = 2 * math.pi * i / steps
            x, z = radius * math.cos(w), radius * math.sin(w)
            return x, y + a * x + b * z, z
        tube(to, [place(i) for i in range(steps + 2)], 0.0125, tone, 8)


def crate(to):
    """What the radio stands on at the pier."""
    paints(NIGHT, board1="#8d7080", board2="#806474", board3="#9a7c8a", frame="#6f5568", gap="#40304a", nail="#d9d2ea", rope="#cdb79a")
    block(to, (-0.265, 0.265), (0.01, 0.50), (-0.20, 0.20), "gap")
    for i in range(5):  # the top
        z = -0.222 + i * 0.0895
        soft(to, (-0.290, 0.290), (0.492, 0.520), (z, z + 0.084), ("board1", "board3", "board2")[i % 3], 0.004)
    for i in range(4):
        y = 0.018 + i * 0.119
        soft(to, (-0.272, 0.272), (y, y + 0.112), (-0.212, -0.19), ("board2", "board1", "board3")[i % 3], 0.004)
        for x in (-0.285, 0.265):
            soft(to, (x, x + 0.020), (y, y + 0.112), (-0.20, 0.20), ("board1", "board2")[i % 2], 0.004)
    for x in (-0.285, 0.225):
        soft(to, (x, x + 0.060), (0.0, 0.492), (-0.232, -0.208), "frame", 0.005)
        for y in (0.07, 0.19, 0.31, 0.43):
            disc(to, x + 0.030, y, -0.232, 0.0065, "nail", 0.003, 8, False)
    to.hull([at(x, y, z) for x, y in ((-0.225, 0.03), (-0.225, 0.09), (0.225, 0.40), (0.225, 0.46)) for z in (-0.228, -0.208)], "frame")
    tube(to, [(-0.294, 0.30 - 0.05 * math.sin(math.pi * i / 8), -0.08 + 0.02 * i) for i in range(9)], 0.010, "rope", 6)


def arcade(to):
    """Nobody has dusted it for years; it still runs."""
    paints(LIT, blue="#4458b0", blue2="#35469a", dark="#1d2450", glow="#ffd06a!", green="#62d9a0", metal="#e6ecfa", orange="#ff8a3d", red="#ff4a52", screen="#12183c", trim="#ffb45e", yellow="#ffe07a")
    side = [(0.0, -0.26), (0.0, 0.28), (1.66, 0.28), (1.66, -0.02), (1.42, -0.10), (1.40, 0.02), (0.96, -0.08), (0.88, -0.36), (0.80, -0.36), (0.70, -0.26)]
    for x in (-0.31, 0.285):  # two cheeks, put together of convex pieces
        for piece in ([0, 1, 6, 9], [6, 7, 8, 9], [1, 2, 5, 6], [2, 3, 4, 5]):
            to.hull([at(x + d, *side[i]) for i in piece for d in (0, 0.025)], "blue")
    block(to, (-0.285, 0.285), (0, 0.70), (-0.22, 0.26), "blue2")
    to.hull([at(x, y, z) for x in (-0.285, 0.285) for y, z in ((0.70, -0.22), (0.80, -0.33), (0.87, -0.33), (0.94, -0.06), (0.70, 0.26), (0.94, 0.26))], "dark")
    to.hull([at(x, y, z) for x in (-0.285, 0.285) for y, z in ((0.94, -0.05), (1.41, 0.05), (0.94, 0.26), (1.41, 0.26))], "dark")
    block(to, (-0.285, 0.285), (1.43, 1.63), (-0.07, 0.24), "orange")
    block(to, (-0.26, 0.26), (1.46, 1.60), (-0.085, 0), "glow")
    for i, x in enumerate((-0.17, -0.06, 0.05, 0.16)):  # what it says has long faded
        block(to, (x - 0.03, x + 0.03), (1.495, 1.565), (-0.092, 0), "red" if i % 2 else "orange")
    for y in (0.06, 0.66):
        block(to, (-0.285, 0.285), (y, y + 0.03), (-0.232, 0), "trim")
    block(to, (-0.11, 0.11), (0.22, 0.50), (-0.232, 0), "dark")  # where coins go in
    for x in (-0.045, 0.045):
        block(to, (x - 0.025, x + 0.025), (0.33, 0.42), (-0.240, 0), "red")
        block(to, (x - 0.004, x + 0.004), (0.345, 0.405), (-0.245, 0), "metal")
    stick(to, (-0.14, 0.89, -0.22), (-0.15, 1.00, -0.23), 0.010, "metal", 8)
    ball(to, -0.151, 1.015, -0.231, 0.030, "red", 1, 12)
    for i in range(6):
        disc(to, 0.02 + (i % 3) * 0.085, 0.885 + (i // 3) * 0.016, -0.27 + (i // 3) * 0.075, 0.027, ("yellow", "green", "red")[i % 3], 0.020, 14)


def telephone(to):
    """With its light on, and nobody in it."""
    paints(NIGHT, base="#7d2530", dial="#e9f4ef", glass="#ffce94!", green="#2f8f6a", green2="#24765a", ink="#1b2440", metal="#c9d2e6", red="#cf4634", red2="#a8352c", sign="#fff0c8!", shelf="#8f99b8")
    soft(to, (-0.48, 0.48), (0, 0.12), (-0.48, 0.48), "base", 0.015)
    block(to, (-0.38, 0.38), (0.12, 2.08), (0.40, 0.42), "glass")
    for x in (-0.43, 0.43):
        for z in (-0.43, 0.43):
            soft(to, (x - 0.045, x + 0.045), (0.10, 2.12), (z - 0.045, z + 0.045), "red", 0.008)
    for x in (-0.43, 0.43):
        block(to, (x - 0.012, x + 0.012), (0.12, 0.50), (-0.40, 0.40), "red2")
        for y in (0.50, 0.90, 1.30, 1.70):
            block(to, (x - 0.018, x + 0.018), (y, y + 0.030), (-0.40, 0.40), "red")
        block(to, (x - 0.014, x + 0.014), (0.50, 2.08), (-0.012, 0.012), "red")
    soft(to, (-0.50, 0.50), (2.08, 2.30), (-0.50, 0.50), "red", 0.03)
    to.hull([at(r * x, y, r * z) for r, y in ((0.47, 2.30), (0.30, 2.39), (0.10, 2.42)) for x in (-1, 1) for z in (-1, 1)], "red2")
    for z in (-0.505,):
        block(to, (-0.33, 0.33), (2.13, 2.25), (z, -0.49), "sign")
        for i in range(5):
            block(to, (-0.22 + i * 0.095, -0.16 + i * 0.095), (2.165, 2.215), (z - 0.006, -0.49), "red2")
    for x in (-0.13, 0.13):  # what its back wall is made of
        block(to, (x - 0.012, x + 0.012), (0.12, 2.08), (0.385, 0.41), "red")
    for y in (0.50, 0.90, 1.30, 1.70):
        block(to, (-0.40, 0.40), (y, y + 0.026), (0.385, 0.41), "red")
    block(to, (-0.40, 0.40), (0.12, 0.50), (0.39, 0.41), "red2")
    soft(to, (-0.02, 0.34), (0.98, 1.02), (0.14, 0.40), "shelf", 0.006)
    soft(to, (0.03, 0.29), (1.10, 1.52), (0.24, 0.40), "green", 0.02)
    soft(to, (0.05, 0.27), (1.36, 1.50), (0.20, 0.26), "green2", 0.01)
    disc(to, 0.17, 1.22, 0.24, 0.075, "dial", 0.012, 24, False)
    for i in range(10):
        a = 2 * math.pi * i / 10
        disc(to, 0.17 + 0.052 * math.cos(a), 1.22 + 0.052 * math.sin(a), 0.227, 0.011, "ink", 0.004, 8, False)
    for x in (-0.03, 0.0):  # the receiver hangs at its side
        pass
    stick(to, (-0.02, 1.20, 0.24), (-0.02, 1.46, 0.24), 0.020, "ink", 10)
    for y in (1.18, 1.48):
        ball(to, -0.02, y, 0.225, 0.036, "ink", 1, 10)
    before = None
    for i in range(13):
        t = i / 12
        place = (-0.02 + 0.06 * math.sin(3 * t), 1.16 - 0.62 * t * (1 - t), 0.22 + 0.08 * t)
        if before:
            stick(to, before, place, 0.008, "metal", 5)
        before = place


MODELS = {"storyRoof": roof, "storyQuay": quay, "storyStall": stall, "storyNoodles": noodles, "storyBeans": beans, "storyContainers": containers, "storyCup": fifth_mug, "storyCups": mugs, "storyLantern": first_lantern, "storyCrate": crate, "storyRings": rings, "storyArcade": arcade, "storyTelephone": telephone}

for name in sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else MODELS:
    begin()
    random.seed(3)
    solid = Solid()
    MODELS[name](solid)
    solid.make(name, node("root"), smooth=0 if name in ("storyRoof",) else 32)
    save("layouterAssets", name)
