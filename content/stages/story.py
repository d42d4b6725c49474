"""Makes what stands in the places of stories, and the things that they speak of:

    blender -b -t 1 --factory-startup -P content/stages/story.py [-- NAME …]

Places are told as stories see them, things from the middle of their foot. radio.py makes the radio."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from lounge import SOLID, at, block, disc, plant, soft, stick  # noqa: E402
from solid import Solid, begin, node, paint, save  # noqa: E402

LIT, NIGHT = [0.72, 0.66, 0.82, 1], [0.62, 0.56, 0.78, 1]  # what the shade makes of a colour


def paints(shade, **tones):
    """A colour that ends in "!" shines by itself."""
    for name, tone in tones.items():
        paint(name, tone[:7], SOLID, _Glow=float(tone.endswith("!")), _Haze=[1, 1, 1, 0.0], _Shade=shade)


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
                to.diamond(at(place[0], place[1] - 0.045, place[2]), 0.024, 0.038, "bulb")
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
    paints(NIGHT, cap="#a79fd0", dark="#2a2547", float="#b4506a", glow="#ffdf9a!", iron="#39406e", iron2="#59639a", joint="#241f3e", plank1="#5d5479", plank2="#544b70", plank3="#665d84", rope="#b7a08e", wood="#463d63")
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
    for x, y in ((-0.75, 0.10), (-0.62, 0.08)):
        to.hull([at(x + 0.10 * math.cos(a) * math.cos(b), y + 0.10 * math.sin(b), 4.95 + 0.10 * math.sin(a) * math.cos(b)) for a in (math.pi * i / 5 for i in range(10)) for b in (-1.4, -0.7, 0, 0.7, 1.4)], "float")


# --- a stall of the festa

def lantern(to, x, y, z, size, tone, top=None):
    to.hull([at(x + r * size * 0.97 * math.cos(a), y + h * size, z + r * size * 0.97 * math.sin(a)) for r, h in ((0.6, -0.95), (0.9, -0.55), (1, -0.18), (1, 0.18), (0.9, 0.55), (0.6, 0.95))
             for a in (2 * math.pi * i / 18 for i in range(18))], tone)
    for low, high, ring_ in ((-0.95, -0.55, (0.60, 0.90)), (-0.55, -0.18, (0.90, 1.0)), (-0.18, 0.18, (1.0, 1.0)), (0.18, 0.55, (1.0, 0.90)), (0.55, 0.95, (0.90, 0.60))):
        to.hull([at(x + r * size * math.cos(a), y + h * size, z + r * size * math.sin(a)) for r, h in zip(ring_, (low + 0.03, high - 0.03))
                 for a in (2 * math.pi * i / 18 for i in range(18))], tone if abs(low + high) > 0.8 else tone + "_light")
    for h in (0.90, -1.05):
        disc(to, x, y + h * size, z, size * 0.60, "ink", size * 0.16, 16)
    if top:
        stick(to, (x, y + size, z), (x, top, z), 0.006, "ink", 4)


LANTERNS = dict(orange="#ff8a3d!", orange_light="#ffc07a!", red="#f0604a!", red_light="#ff9f78!", yellow="#ffbe4a!", yellow_light="#ffe49a!", ink="#241c38")


def stall(to):
    paints(NIGHT, **LANTERNS, cloth1="#f08a48", cloth2="#f3e6d2", floor1="#76503f", floor2="#6b4739", floor3="#805846", joint="#3a2838", plank1="#a5734b", plank2="#946541",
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
    soft(to, (-1.80, 1.80), (0.90, 0.96), (1.32, 2.02), "top", 0.012)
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
    """Quite dark."""
    paints(NIGHT, char0="#2a2031", char1="#46354a", char2="#5d4655", char3="#7c5f66", ember="#ff7a3a!", ginger="#d8486a", greens="#5d7a4a", plate="#f4eee6", plate2="#d9d3e0", rim="#5f86c8", stick_="#c94f3d")
    to.hull([at(r * math.cos(a), y, r * math.sin(a)) for r, y in ((0.15, 0), (0.27, 0.045), (0.275, 0.05)) for a in (2 * math.pi * i / 36 for i in range(36))], "plate")
    disc(to, 0, 0.046, 0, 0.262, "rim", 0.006, 36, inner=0.250)
    disc(to, 0, 0.047, 0, 0.236, "plate2", 0.006, 36)
    to.hull([at(r * math.cos(a), y, r * math.sin(a)) for r, y in ((0.185, 0.05), (0.160, 0.085), (0.085, 0.128)) for a in (2 * math.pi * i / 14 for i in range(14))], "char0")
    for _ in range(74):  # each one bends over the heap
        a, turn, r = random.uniform(0, 2 * math.pi), random.uniform(0, 2 * math.pi), 0.175 * math.sqrt(random.random())
        tone, long, before = random.choice(["char1", "char2", "char2", "char3"]), random.uniform(0.05, 0.10), None
        for k in range(5):
            s = (k / 4 - 0.5) * long
            x, z = r * math.cos(a) + s * math.cos(turn + k * 0.25), r * math.sin(a) + s * math.sin(turn + k * 0.25)
            away = min(1.0, math.hypot(x, z) / 0.20)
            place = (x, 0.066 + 0.100 * (1 - away ** 2.2) + 0.010 * math.sin(k * 1.6 + a * 3), z)
            if before:
                stick(to, before, place, 0.0078, tone, 5)
            before = place
    for i in range(8):
        a, r = i * 2.4, 0.03 + 0.013 * i
        to.diamond(at(r * math.cos(a), 0.176 - 2.2 * r * r, r * math.sin(a)), 0.014, 0.007, ("ginger", "greens", "ember")[i % 3])
    for d in (0, 0.03):
        stick(to, (-0.30 + d, 0.058, -0.20), (0.26 + d, 0.066, -0.235), 0.0065, "stick_", 6)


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
    paints(NIGHT, **LANTERNS, wood="#8a5a3c")
    lantern(to, 0, 0.22, 0, 0.19, "orange")
    disc(to, 0, 0.0, 0, 0.11, "wood", 0.02, 24)
    stick(to, (0, 0.55, 0), (0, 1.9, 0), 0.004, "ink", 4)  # from the awning
    for i in range(20):  # its handle
        a, b = (math.pi * k / 20 for k in (i, i + 1))
        stick(to, *[(0.115 * math.cos(c), 0.40 + 0.16 * math.sin(c), 0) for c in (a, b)], 0.006, "ink", 5)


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


MODELS = {"storyRoof": roof, "storyQuay": quay, "storyStall": stall, "storyNoodles": noodles, "storyBeans": beans, "storyContainers": containers, "storyCup": fifth_mug, "storyCups": mugs, "storyLantern": first_lantern, "storyArcade": arcade, "storyTelephone": telephone}

for name in sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else MODELS:
    begin()
    random.seed(3)
    solid = Solid()
    MODELS[name](solid)
    solid.make(name, node("root"))
    save("layouterAssets", name)
