"""Paints the street of a festa: its stalls as they grow, the deck they stand on, and who walks about.

    blender -b -t 2 --factory-startup -P content/festa/street.py [-- FOLDER [WORD …]]

FOLDER is one of content/bundles/, fesbd_002 if none is told; FOLDER.json beside this script lists what its stalls sell. With
words, only pictures with one of them in their name. In metres; a plot is three wide, and the page shows a third of that."""
import json
import math
import os
import random
import subprocess
import sys
import tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "..", "figures"), os.path.join(HERE, "..", "stages")]

import bpy  # noqa: E402
import numpy as np  # noqa: E402
from mathutils import Matrix, Vector as V  # noqa: E402

from few import halos, read, save  # noqa: E402
from lounge import at, block, books, disc, radio, soft, stick  # noqa: E402
from places import TONES, lamp, lay  # noqa: E402
from solid import Solid, linear  # noqa: E402

told = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv and __name__ == "__main__" else []
FOLDER, WORDS = (told + ["fesbd_002"])[0], told[1:] or [""]
PLACE = os.path.join(HERE, "..", "bundles", FOLDER)
FONT = "/usr/share/fonts/opentype/mplus/Mplus2-Bold.otf"  # bolder ones have signs that Blender can't fill
TEMP = tempfile.mkdtemp()  # Blender empties its own at each new scene
WIDE, HIGH, LOW, FINE = 3.3, 5.7, -0.3, 120  # what a picture shows of a plot, and how many texels a metre has
EYE = (0, 4.8, -22.5)  # where the page's camera stands
NIGHT = dict(TONES, wood="#b07a4e", wood_dark="#7a5138", plank="#8d6145", plank2="#7f563d", inside="#f0a55c", inside2="#d98a48", cloth2="#f6ead6", roof="#5566ac",
             roof2="#47579a", ridge="#7886c4", pane="#ffd08a!", paper="#fbf1dc", ink="#1a1c3a", noodles="#d99a3c", noodles2="#b9762a", greens="#5fae5c", red="#d9432f", iron="#23232f",
             ceramic="#f4efe6", gold="#ffcf5a", tarp="#4f78b8", tarp2="#456ba6", steel="#9aa3bd", deck1="#8a6660",
             deck2="#7f5d5a", deck3="#947068")
glows = []  # place, radius and colour of each light, for its halo


def lantern(to, x, y, z, size, tone, watts=7.0, top=None, isSeenFromAbove=False):
    """Of paper, with ribs, on a string from above. Who looks down on it sees the light in it, and no lid."""
    def round_(radius, heights, look):
        to.hull([at(x + r * radius * math.cos(a), y + h * size, z + r * radius * math.sin(a)) for r, h in heights
                 for a in (2 * math.pi * i / 20 for i in range(20))], look)
    round_(size, ((0.62, 0.92), (0.90, 0.55), (1.0, 0.18), (1.0, -0.18), (0.90, -0.55), (0.62, -0.92)), tone + "_lit")
    for h in (-0.6, -0.2, 0.2, 0.6):
        disc(to, x, y + h * size, z, size * (1.015 - 0.30 * h * h), tone + "_rib", size * 0.035, 20)
    for h in (-1.08,) if isSeenFromAbove else (0.90, -1.08):
        disc(to, x, y + h * size, z, size * 0.60, "ink", size * 0.18, 16)
    if isSeenFromAbove:
        disc(to, x, y + 0.92 * size, z, size * 0.62, tone + "_rib", size * 0.05, 20, inner=size * 0.46)
    if top:
        stick(to, (x, y + size, z), (x, top, z), 0.008, "ink", 4)
    colour = [int(NIGHT[tone][i:i + 2], 16) / 255 for i in (1, 3, 5)]
    glows.append(((x, y, z), size, colour))
    if watts:
        lamp(x, y - size * 1.3, z - size * 1.6, watts, tuple(0.35 * c + 0.65 * w for c, w in zip(colour, (1, 0.72, 0.42))), 0.15)


def paper_lights(*tones):
    """Bright where one looks through the paper, its own colour at the edge."""
    for tone in tones:
        base = linear(NIGHT[tone])[:3]
        for name, middle, edge in (("_lit", [min(1.0, 0.62 * c + m) for c, m in zip(base, (0.52, 0.30, 0.08))], [c * 0.80 for c in base]),
                                   ("_rib", [c * 0.72 + 0.10 for c in base], [c * 0.55 for c in base])):
            look = bpy.data.materials.new(tone + name)
            look.use_nodes = True
            nodes, links = look.node_tree.nodes, look.node_tree.links
            nodes.clear()
            facing, ramp = nodes.new("ShaderNodeLayerWeight"), nodes.new("ShaderNodeValToRGB")
            shine, out = nodes.new("ShaderNodeEmission"), nodes.new("ShaderNodeOutputMaterial")
            facing.inputs[0].default_value = 0.5
            ramp.color_ramp.elements[0].position, ramp.color_ramp.elements[0].color = 0.05, (*middle, 1)
            ramp.color_ramp.elements[1].position, ramp.color_ramp.elements[1].color = 0.62, (*edge, 1)
            links.new(facing.outputs["Facing"], ramp.inputs[0])
            links.new(ramp.outputs[0], shine.inputs[0])
            links.new(shine.outputs[0], out.inputs[0])


def words(text, x, y, z, size, tone, most=None):
    """Looks at us; with line breaks it runs down. No wider than `most`."""
    curve = bpy.data.curves.new("words", "FONT")
    curve.body, curve.size, curve.align_x, curve.align_y = text, size, "CENTER", "CENTER"
    curve.font, curve.extrude, curve.space_line = bpy.data.fonts.load(FONT, check_existing=True), 0.008, 0.86
    curve.materials.append(bpy.data.materials[tone])
    thing = bpy.data.objects.new("words", curve)
    bpy.context.scene.collection.objects.link(thing)
    thing.location, thing.rotation_euler = at(x, y, z), (math.radians(90), 0, math.pi)
    bpy.context.view_layer.update()
    if most and thing.dimensions.x > most:
        thing.scale = (most / thing.dimensions.x,) * 3


def down(text):
    return "\n".join("丨" if c == "ー" else c for c in text)


# --- what stalls sell: laid out on the counter, and large on the roof of who has come far

def star(to, x, y, z, size, tone, turn=0.0):
    for i in range(5):
        a = math.pi / 2 + turn + 2 * math.pi * i / 5
        to.hull([at(x + r * size * math.cos(a + d), y + r * size * math.sin(a + d), z + h * size) for r, d, h in
                 ((1, 0, 0), (0.42, 0.63, 0), (0.42, -0.63, 0), (0, 0, 0.22), (0, 0, -0.22))], tone)


def heap(to, x, y, z, size):
    to.hull([at(x + r * size * math.cos(a), y + h * size, z + r * size * 0.7 * math.sin(a)) for r, h in ((1, 0), (0.85, 0.3), (0.4, 0.55))
             for a in (2 * math.pi * i / 14 for i in range(14))], "noodles2")
    for _ in range(70):  # noodles lie this way and that
        a, r = random.uniform(0, 2 * math.pi), random.random() ** 0.6
        h = 0.58 * (1 - r * r) + 0.06
        mid, turn, long = (x + r * size * math.cos(a), y + h * size, z + r * size * 0.7 * math.sin(a)), random.uniform(0, 3.1), size * random.uniform(0.16, 0.34)
        way = (math.cos(turn) * long, random.uniform(-0.05, 0.05) * size, math.sin(turn) * long * 0.7)
        stick(to, [m - w for m, w in zip(mid, way)], [m + w for m, w in zip(mid, way)], size * 0.034, random.choice(["noodles", "noodles", "noodles2"]), 5)
    for i in range(9):
        a, r = i * 2.4, 0.25 + 0.06 * i
        to.diamond(at(x + r * size * math.cos(a), y + (0.66 - 0.5 * r * r) * size, z - 0.1 * size + r * size * 0.6 * math.sin(a)), size * 0.07, size * 0.04, ("greens", "red")[i % 3 == 0])


def bowl(to, x, y, z, size, tone="ceramic"):
    to.hull([at(x + r * size * math.cos(a), y + h * size, z + r * size * math.sin(a)) for r, h in ((0.5, 0), (0.85, 0.3), (1, 0.66)) for a in
             (2 * math.pi * i / 24 for i in range(24))], tone)
    disc(to, x, y + 0.46 * size, z, size * 0.955, "red", size * 0.07, 24)


def noodles(to, wide, y):
    soft(to, (-wide, 0.12), (y, y + 0.10), (-0.28, 0.28), "iron", 0.02)
    heap(to, -wide * 0.62, y + 0.10, -0.02, 0.26)
    heap(to, -0.16, y + 0.10, -0.02, 0.22)
    for i in range(3):
        x = 0.36 + i * (wide - 0.36) / 2.6
        block(to, (x - 0.13, x + 0.13), (y, y + 0.06), (-0.26, -0.02), "ceramic")
        heap(to, x, y + 0.05, -0.14, 0.12)


def noodles_above(to, y, z):
    bowl(to, 0, y, z, 0.56)
    heap(to, 0, y + 0.36, z, 0.50)
    for x in (0.10, 0.24):
        stick(to, (x - 0.3, y + 0.45, z - 0.2), (x + 0.42, y + 1.12, z - 0.1), 0.022, "red")


def radios(to, wide, y):
    x, i = -wide, 0
    while x < wide - 0.3:
        size = (0.50, 0.36, 0.44, 0.40)[i % 4]
        radio(to, x, y, -0.1 + 0.05 * (i % 2), ("book1", "book2", "pot", "book3")[i % 4], size)
        x, i = x + size + 0.06, i + 1


def radios_above(to, y, z):
    soft(to, (-0.66, 0.66), (y, y + 0.74), (z - 0.2, z + 0.2), "cloth", 0.05)
    soft(to, (-0.58, 0.08), (y + 0.09, y + 0.65), (z - 0.23, z), "wood_dark", 0.02)
    for i in range(7):
        block(to, (-0.53, 0.03), (y + 0.14 + i * 0.068, y + 0.17 + i * 0.068), (z - 0.25, z), "wood")
    disc(to, 0.36, y + 0.47, z - 0.2, 0.19, "dial", 0.05, 28, False)
    stick(to, (0.36, y + 0.47, z - 0.27), (0.45, y + 0.60, z - 0.27), 0.014, "red", 4)
    for x in (0.25, 0.46):
        disc(to, x, y + 0.17, z - 0.2, 0.07, "steel", 0.06, 18, False)
    stick(to, (0.5, y + 0.7, z), (0.86, y + 1.22, z), 0.016, "steel")


def peg(to, x, y, z, size, rings):
    disc(to, x, y, z, size * 0.5, "wood_dark", size * 0.1, 20)
    stick(to, (x, y, z), (x, y + size * 1.5, z), size * 0.09, "ceramic", 10)
    for i in range(rings):
        disc(to, x, y + size * (0.16 + i * 0.20), z, size * 0.48, ("orange", "yellow", "pink", "blue")[i % 4], size * 0.15, 24, True, size * 0.30)


def doll(to, x, y, z, size, tone):
    """A small bear."""
    for dx, dy, r in ((0, 0.30, 0.30), (0, 0.78, 0.26), (-0.19, 1.02, 0.09), (0.19, 1.02, 0.09), (-0.26, 0.36, 0.10), (0.26, 0.36, 0.10), (-0.15, 0.07, 0.12), (0.15, 0.07, 0.12)):
        to.hull([at(x + (dx + r * math.cos(a) * math.cos(b)) * size, y + (dy + r * math.sin(b)) * size, z + r * math.sin(a) * math.cos(b) * size)
                 for a in (2 * math.pi * i / 10 for i in range(10)) for b in (-1.3, -0.7, 0, 0.7, 1.3)], tone)
    for dx in (-0.09, 0.09):
        disc(to, x + dx * size, y + 0.82 * size, z - 0.24 * size, 0.03 * size, "ink", 0.03 * size, 8, False)


def rings(to, wide, y):
    for i, x in enumerate((-wide * 0.78, -wide * 0.28, wide * 0.22)):
        peg(to, x, y, -0.05 - 0.08 * (i % 2), 0.30, (3, 1, 2)[i])
    doll(to, wide * 0.62, y, 0.05, 0.32, "cloth")
    doll(to, wide * 0.90, y, -0.05, 0.26, "book2")


def rings_above(to, y, z):
    peg(to, 0, y, z, 0.78, 3)
    doll(to, -0.74, y, z, 0.52, "pink")
    doll(to, 0.76, y, z, 0.46, "gold")


def card(to, x, y, z, size, number, tone):
    block(to, (x - size * 0.4, x + size * 0.4), (y, y + size), (z, z + 0.05), "ceramic")
    block(to, (x - size * 0.34, x + size * 0.34), (y + size * 0.07, y + size * 0.93), (z - 0.01, z + 0.02), tone)
    words(number, x, y + size * 0.50, z - 0.03, size * 0.92, "ceramic")


def numbers(to, wide, y):
    for i in range(5):
        card(to, -wide + 0.16 + i * (2 * wide - 0.32) / 4, y, -0.04 + 0.06 * (i % 2), 0.34, "72193"[i], ("pink", "book2", "book3", "orange", "book1")[i])


def numbers_above(to, y, z):
    card(to, -0.56, y, z + 0.1, 0.74, "3", "book2")
    card(to, 0.56, y, z + 0.1, 0.74, "5", "book3")
    card(to, 0, y + 0.06, z - 0.1, 0.98, "7", "pink")


def stars(to, wide, y):
    for i in range(4):
        x = -wide + 0.18 + i * 0.30
        disc(to, x, y, 0.0, 0.10, "pot", 0.24, 16)
        for k in range(5):
            stick(to, (x - 0.05 + 0.025 * k, y + 0.2, 0), (x - 0.12 + 0.06 * k, y + 0.44, 0.02), 0.010, ("ceramic", "pink", "blue")[(i + k) % 3], 4)
    for i in range(3):
        star(to, wide * 0.42 + i * wide * 0.27, y + 0.17 + 0.05 * (i % 2), -0.05, 0.17, "gold", 0.2 * i)


def stars_above(to, y, z):
    star(to, 0, y + 0.56, z, 0.56, "gold", 0.1)
    for i in range(46):  # with its ring, as the one over the city
        a, b = (2 * math.pi * (k / 46) for k in (i, i + 1.1))
        if 0.55 < a < 2.6:
            continue
        stick(to, *[(0.92 * math.cos(c), y + 0.52 + 0.20 * math.sin(c) + 0.22 * math.cos(c), z - 0.45 * math.sin(-c) * -1) for c in (a, b)], 0.026, "ceramic", 5)


GOODS = {name: (small, large) for name, small, large in (("noodles", noodles, noodles_above), ("radios", radios, radios_above), ("rings", rings, rings_above),
                                                         ("numbers", numbers, numbers_above), ("stars", stars, stars_above))}


# --- what stalls are made of

def awning(to, wide, high, low, back, front, tone, count):
    step_ = 2 * wide / count
    for i in range(count):
        x, look = -wide + i * step_, (tone, "cloth2")[i % 2]
        to.hull([at(a, y, z) for a in (x, x + step_) for y, z in ((high, back), (high - 0.03, back), (low, front), (low - 0.03, front))], look)
        to.hull([at(x + step_ / 2 + step_ / 2 * math.cos(a), low + min(-0.10, -0.10 + 0.12 * math.sin(a)) * (a > math.pi - 0.01), front - d)
                 for a in (math.pi * k / 8 for k in range(8, 17)) for d in (0, 0.012)] + [at(a, low, front - d) for a in (x, x + step_) for d in (0, 0.012)], look)


def counter(to, wide, tone, y=0.92):
    x = -wide
    while x < wide - 0.01:
        step_ = min(random.uniform(0.16, 0.24), wide - x)
        block(to, (x, x + step_ - 0.012), (0.05, y - 0.04), (-0.30, -0.26), random.choice(["plank", "plank2", "wood_dark"]))
        x += step_
    block(to, (-wide, wide), (0, y - 0.04), (-0.26, 0.30), "wood_dark")
    soft(to, (-wide - 0.06, wide + 0.06), (y - 0.05, y), (-0.40, 0.34), "wood", 0.015)
    block(to, (-wide + 0.08, wide - 0.08), (0.34, y - 0.06), (-0.325, -0.31), tone)  # a cloth with a pale edge
    block(to, (-wide + 0.08, wide - 0.08), (0.34, 0.40), (-0.335, -0.31), "cloth2")
    disc(to, 0, 0.63, -0.32, 0.085, "cloth2", 0.012, 24, False)  # with the star of the city
    disc(to, 0, 0.63, -0.32, 0.165, "cloth2", 0.012, 36, False, inner=0.135)


def inside(to, wide, top, deep):
    """What one sees behind the counter: a lit wall with shelves."""
    block(to, (-wide, wide), (0, top), (deep, deep + 0.05), "inside")
    for side in (-1, 1):
        block(to, sorted((side * wide, side * (wide + 0.05))), (0, top), (0.3, deep), "inside2")
    for y in (1.40, 1.78):
        block(to, (-wide + 0.05, wide - 0.05), (y, y + 0.03), (deep - 0.24, deep), "wood")
        x = -wide + 0.14
        while x < wide - 0.3:
            wide_, tall = random.uniform(0.08, 0.22), random.uniform(0.12, 0.28)
            soft(to, (x, x + wide_), (y + 0.03, y + 0.03 + tall), (deep - 0.2, deep - 0.04), random.choice(["book1", "book2", "book3", "book4", "ceramic", "pot"]), 0.012)
            x += wide_ + random.uniform(0.02, 0.12)


def flag(to, x, z, tone, text, high=2.5):
    """A narrow one on a pole, with words that run down."""
    stick(to, (x, 0, z), (x, high + 0.05, z), 0.022, "ceramic")
    stick(to, (x, high, z), (x + 0.42 * (-1 if x > 0 else 1), high, z), 0.014, "ceramic")
    a, b = sorted((x, x + 0.42 * (-1 if x > 0 else 1)))
    block(to, (a + 0.02, b), (high - 1.62, high - 0.03), (z - 0.012, z + 0.012), tone)
    block(to, (a + 0.02, b), (high - 1.62, high - 1.50), (z - 0.02, z + 0.012), "cloth2")
    words(down(text), (a + b) / 2 + 0.01, high - 0.80, z - 0.025, min(0.34, 1.34 / len(text)), "cloth2")


def board(to, x, y, z, wide, text, tone):
    soft(to, (x - wide / 2 - 0.05, x + wide / 2 + 0.05), (y - 0.27, y + 0.27), (z, z + 0.08), "wood_dark", 0.02)
    block(to, (x - wide / 2, x + wide / 2), (y - 0.22, y + 0.22), (z - 0.015, z + 0.05), tone)
    words(text, x, y, z - 0.03, 0.42, "cloth2", wide - 0.16)


def crates(to, x, z):
    """What stands beside a stall."""
    for i in range(2):
        y = i * 0.34
        block(to, (x - 0.26 + 0.04 * i, x + 0.20), (y, y + 0.32), (z, z + 0.4), "wood_dark")
        for k in range(3):
            block(to, (x - 0.27 + 0.04 * i, x + 0.21), (y + 0.03 + k * 0.10, y + 0.10 + k * 0.10), (z - 0.02, z + 0.01), "wood")


def roofed(to, wide, y, back, front, rise):
    """A roof with its boards, on which rows of tiles lie one over the other, up to the ridge."""
    to.hull([at(x, y + h - 0.05 * (d > 0), z) for x, h, z in [(s * wide, 0.01, front + 0.03) for s in (-1, 1)] + [(s * (wide - 0.30), rise, back) for s in (-1, 1)] for d in (0, 1)], "wood_dark")
    for k in range(5):
        a, b = k / 5, min(1.0, (k + 1.25) / 5)
        low, high = y + rise * a + 0.055, y + rise * b + 0.015
        near, far = front + (back - front) * a - 0.02, front + (back - front) * b
        half = wide - 0.30 * a + 0.03
        count = round(half * 2 / 0.205)
        for i in range(count):
            x, step = -half + 2 * half * i / count, 2 * half / count
            to.hull([at(x + step * dx, h + up, z) for dx, up in ((0, 0), (0.12, 0.035), (0.5, 0.055), (0.88, 0.035), (1, 0)) for h, z in ((low, near), (high, far))]
                    + [at(x + step * dx, low - 0.04, near) for dx in (0, 1)], ("roof", "roof2")[(i + k) % 2])
    top = wide - 0.27
    to.hull([at(x, y + rise + h, back + z) for x in (-top, top) for h, z in ((0.02, -0.10), (0.13, -0.05), (0.13, 0.05), (0.02, 0.10))], "ridge")
    for side in (-1, 1):
        disc(to, side * top, y + rise + 0.085, back - 0.11, 0.075, "ridge", 0.03, 14, False)
    block(to, (-wide, wide), (y - 0.07, y + 0.01), (front, front + 0.08), "wood_dark")


def stall_1(to, name, tone, sells):
    wide = 1.02
    for x in (-wide, wide):
        stick(to, (x, 0, -0.32), (x, 2.06, -0.32), 0.035, "wood")
        stick(to, (x, 0, 0.7), (x, 2.40, 0.7), 0.035, "wood")
    inside(to, wide, 2.10, 0.72)
    counter(to, wide, tone)
    sells[0](to, wide - 0.1, 0.92)
    awning(to, wide + 0.16, 2.46, 2.12, 0.8, -0.62, tone, 8)
    flag(to, -1.44, -0.78, tone, name, 2.35)
    lantern(to, 1.30, 1.72, -0.5, 0.17, tone, 7, 2.10)
    stick(to, (1.02, 2.12, -0.5), (1.36, 2.12, -0.5), 0.016, "wood")
    lamp(0, 1.90, 0.1, 36)
    crates(to, 1.28, -0.1)


def stall_2(to, name, tone, sells):
    wide = 1.22
    for x in (-wide, wide):
        stick(to, (x, 0, -0.34), (x, 3.0, -0.34), 0.05, "wood")
    inside(to, wide, 2.5, 0.8)
    counter(to, wide, tone)
    sells[0](to, wide - 0.1, 0.92)
    roofed(to, wide + 0.24, 3.05, 0.9, -0.6, 0.55)
    block(to, (-wide, wide), (2.45, 3.06), (0.0, 0.8), "plank")
    awning(to, wide + 0.14, 2.42, 2.14, 0.0, -0.72, tone, 10)
    board(to, 0, 2.74, -0.42, 1.9, name, tone)
    for i, x in enumerate((-1.36, 1.36)):
        lantern(to, x, 1.80, -0.6, 0.19, ("yellow", tone)[i], 7, 2.95)
    for i in range(4):
        lantern(to, -0.75 + i * 0.5, 1.93, -0.62, 0.095, (tone, "yellow")[i % 2], 0, 2.1)
    lamp(0, 1.95, 0.1, 46)
    crates(to, 1.42, -0.4)


def stall_3(to, name, tone, sells):
    wide = 1.30
    block(to, (-wide, wide), (2.35, 4.0), (0.0, 1.0), "plank2")
    inside(to, wide, 2.4, 0.9)
    for x in (-wide, wide):
        block(to, (x - 0.06, x + 0.06), (0, 4.0), (-0.36, -0.24), "wood")
    counter(to, wide, tone)
    sells[0](to, wide - 0.1, 0.92)
    awning(to, wide + 0.14, 2.40, 2.14, 0.0, -0.74, tone, 10)
    for i in range(3):  # windows of paper, with somebody's shade in one of them
        x = -0.86 + i * 0.86
        block(to, (x - 0.35, x + 0.35), (2.92, 3.74), (-0.06, 0.02), "wood")
        block(to, (x - 0.30, x + 0.30), (2.97, 3.69), (-0.08, 0.02), "pane")
        for k in (-0.1, 0.1):
            block(to, (x + k - 0.012, x + k + 0.012), (2.97, 3.69), (-0.10, 0), "wood_dark")
        for y in (3.20, 3.45):
            block(to, (x - 0.30, x + 0.30), (y, y + 0.024), (-0.10, 0), "wood_dark")
    board(to, 0, 2.66, -0.46, 2.0, name, tone)
    block(to, (-wide - 0.05, wide + 0.05), (2.90, 2.95), (-0.34, 0), "wood")  # a balcony's edge
    roofed(to, wide + 0.26, 3.92, 0.9, -0.62, 0.42)
    sells[1](to, 4.14, -0.2)
    for i, x in enumerate((-1.40, 1.40)):
        lantern(to, x, 1.72, -0.62, 0.20, ("yellow", tone)[i], 7, 2.4)
        lantern(to, x, 3.36, -0.55, 0.17, (tone, "yellow")[i], 3, 3.9)
    for i in range(5):
        lantern(to, -0.84 + i * 0.42, 1.93, -0.64, 0.095, (tone, "yellow")[i % 2], 0, 2.1)
    lamp(0, 1.95, 0.1, 50)
    lamp(0, 4.9, -1.6, 34)


def site(to, *_):
    for x in (-1.15, 0, 1.15):
        for z in (-0.2, 0.6):
            stick(to, (x, 0, z), (x, 3.5, z), 0.035, "steel")
    for y in (0.9, 1.9, 2.9):
        stick(to, (-1.3, y, -0.24), (1.3, y, -0.24), 0.028, "steel")
        block(to, (-1.2, 1.2), (y + 0.03, y + 0.08), (-0.2, 0.6), "wood")
    stick(to, (-1.15, 0.05, -0.26), (0, 1.9, -0.26), 0.022, "steel")
    stick(to, (1.15, 0.05, -0.26), (0, 1.9, -0.26), 0.022, "steel")
    for i in range(9):  # behind a sheet something grows
        x = -1.15 + i * 0.256
        to.hull([at(x + dx, y, 0.62 + 0.05 * (i % 2) + dz) for dx in (0, 0.26) for dz in (0, 0.02) for y in (0.1, 3.3)], ("tarp", "tarp2")[i % 2])
    board(to, 0, 1.45, -0.34, 1.3, "工事中", "gold")
    for i in range(3):
        block(to, (-1.0, -0.2), (0.02 + i * 0.09, 0.09 + i * 0.09), (-0.75 + 0.04 * i, -0.45), ("wood", "plank")[i % 2])
    lantern(to, 1.0, 2.45, -0.4, 0.17, "yellow", 16, 2.9)
    lamp(-0.6, 2.6, -0.9, 30)


# --- pictures

def begin():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    glows.clear()
    lay(NIGHT)
    paper_lights("orange", "blue", "green", "pink", "yellow")


def render(name, wide, tall, samples=160):
    scene = bpy.context.scene
    world = scene.world = bpy.data.worlds.new("night")
    world.use_nodes = True
    world.node_tree.nodes["Background"].inputs[0].default_value = (0.16, 0.17, 0.42, 1)
    world.node_tree.nodes["Background"].inputs[1].default_value = 1.5
    scene.render.engine, scene.cycles.samples, scene.cycles.use_denoising = "CYCLES", samples, False
    scene.cycles.max_bounces, scene.cycles.sample_clamp_indirect = 3, 1.5
    scene.view_settings.view_transform = "Standard"
    out = scene.render
    out.resolution_x, out.resolution_y, out.resolution_percentage = wide, tall, 100
    out.film_transparent, out.dither_intensity, out.image_settings.color_mode = True, 0, "RGBA"
    out.filepath = os.path.join(TEMP, name + ".png")
    bpy.ops.render.render(write_still=True)
    calm = "split[c][a];[a]alphaextract[a];[c]format=gbrp,nlmeans=s=4:p=5:r=9[c];[c][a]alphamerge,format=rgba"
    subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", out.filepath, "-vf", calm, out.filepath + ".calm.png"], check=True)
    return read(out.filepath + ".calm.png")


def shoot(name, wide=WIDE, high=HIGH, low=LOW, fine=FINE):
    """What the page's camera sees, cut out along the plane on which the plots stand."""
    scene = bpy.context.scene
    eye = bpy.data.objects.new("eye", bpy.data.cameras.new("eye"))
    scene.collection.objects.link(eye)
    scene.camera = eye
    eye.location, eye.rotation_euler = at(*EYE), (math.radians(90), 0, math.pi)
    eye.data.sensor_fit, eye.data.lens_unit, eye.data.angle = "HORIZONTAL", "FOV", 2 * math.atan(wide / 2 / -EYE[2])
    eye.data.shift_y = (low + high / 2 - EYE[1]) / wide
    picture = render(name, round(wide * fine), round(high * fine))
    lights = []
    for (x, y, z), size, colour in glows:
        near = -EYE[2] / (z - EYE[2])
        lights.append((((x - EYE[0]) * near + wide / 2) * fine, (low + high - EYE[1] - (y - EYE[1]) * near) * fine, size * near * fine, colour))
    return halos(picture, lights)


def stalls():
    with open(os.path.join(HERE, FOLDER + ".json"), encoding="utf-8") as file:
        street = json.load(file)
    for plot, row in street.items():
        for level, build in enumerate((stall_1, stall_2, stall_3), 1):
            yield f"stall_{plot}_{level}", lambda row=row, build=build, seed=int(plot) * 7 + level: paint_stall(build, row, seed)
    yield "site", lambda: paint_stall(site, {"name": "", "colour": "yellow", "sells": "stars"}, 1)


def keeper(file):
    """She stands behind the counter, a picture herself."""
    look = bpy.data.materials.new("keeper")
    look.use_nodes = True
    nodes, links = look.node_tree.nodes, look.node_tree.links
    nodes.clear()
    picture, shine, clear = nodes.new("ShaderNodeTexImage"), nodes.new("ShaderNodeEmission"), nodes.new("ShaderNodeBsdfTransparent")
    both, out = nodes.new("ShaderNodeMixShader"), nodes.new("ShaderNodeOutputMaterial")
    picture.image = bpy.data.images.load(file)
    links.new(picture.outputs["Color"], shine.inputs[0])
    links.new(picture.outputs["Alpha"], both.inputs[0])
    for i, shader in enumerate((clear, shine), 1):
        links.new(shader.outputs[0], both.inputs[i])
    links.new(both.outputs[0], out.inputs[0])
    shape = bpy.data.meshes.new("keeper")
    shape.from_pydata([at(x, y, 0.46) for x, y in ((-0.5, 0.3), (0.7, 0.3), (0.7, 2.1), (-0.5, 2.1))], [], [(0, 1, 2, 3)])
    shape.uv_layers.new().data.foreach_set("uv", (0, 0, 1, 0, 1, 1, 0, 1))
    shape.materials.append(look)
    bpy.context.scene.collection.objects.link(bpy.data.objects.new("keeper", shape))


def paint_stall(build, row, seed):
    if build is not site:
        hers = KEEPERS[seed // 7 % len(KEEPERS)]
        base = [int(NIGHT[row["colour"]][i:i + 2], 16) / 255 for i in (1, 3, 5)]
        figure("keeper", {**hers, "phantom": False, "main": tuple(0.75 * c for c in base), "dark": tuple(0.35 * c for c in base), "accent": (0.96, 0.93, 0.88),
                          "trim": (0.96, 0.93, 0.88)}, 6, -4, (5, -5)[seed % 2], (WAVE, FAN, None)[seed % 3], mirrored((None, HOLD, WAVE)[seed % 3]))
        file = os.path.join(TEMP, "figure.png")
    begin()
    if build is not site:
        keeper(file)
    random.seed(seed)
    lamp(1.2, 3.6, -6.5, 820, (1.0, 0.74, 0.56), 0.8)  # the other side's lanterns
    to = Solid()
    build(to, row["name"], row["colour"], GOODS[row["sells"]])
    to.make("stall")
    return on_deck(shoot("stall"), 1.36 if build is stall_1 else 1.5)


def on_deck(picture, half):
    """With its own shade on the planks before it."""
    Y, X = np.mgrid[0:picture.shape[0], 0:picture.shape[1]].astype(np.float32) / FINE
    x, y = np.abs(X - WIDE / 2), HIGH + LOW - Y
    shade = (np.clip((half - x) / 0.3, 0, 1) * np.clip(1 + y / 0.16, 0, 1) * (y < 0.06) * 0.62)[..., None]
    alpha = picture[..., 3:]
    there = alpha + (1 - alpha) * shade
    colour = (picture[..., :3] * alpha + (1 - alpha) * shade * tone("#1c1030")) / np.maximum(there, 1e-4)
    return np.concatenate([colour, there], 2)


def garland():
    """Lanterns on strings between posts: two plots long, and it goes on."""
    def hang(x):
        return 5.12 - 0.36 * 4 * ((x / 3) % 1) * (1 - (x / 3) % 1)
    begin()
    to = Solid()
    for i in range(25):
        stick(to, *[(x, hang(x), 0) for x in (-3.125 + i * 0.25, -2.875 + i * 0.25)], 0.012, "ink", 4)
    for i in range(10):
        x = -2.7 + i * 0.6
        lantern(to, x, hang(x) - 0.32, 0, 0.19, ("orange", "yellow", "pink", "green", "blue")[i % 5], 0, hang(x))
    for x in (-3, 0, 3):
        stick(to, (x, 0, 0), (x, 5.2, 0), 0.045, "wood_dark", 8)
    to.make("garland")
    return shoot("garland", 6.0, 5.4, 0, 96)


def deck():
    """Planks from above, lit before each stall: two plots long, from 2.4 behind them to 10.8 ahead."""
    begin()
    random.seed(4)
    to = Solid()
    z = -10.8
    while z < 2.4:
        wide = random.uniform(0.22, 0.30)
        ends = sorted(random.uniform(0.5, 1.5) + 2 * k for k in range(3))
        for x, end in zip(ends, ends[1:] + [ends[0] + 6]):
            look = random.choice(["deck1", "deck2", "deck2", "deck3"])
            for off in (-3, -9):  # it goes on at the other side
                block(to, (x + off, end + off - 0.012), (-0.06, 0), (z, z + wide - 0.016), look)
        z += wide
    block(to, (-5, 5), (-0.12, -0.07), (-12, 4), "ink")
    to.make("deck")
    for x in (-4.5, -1.5, 1.5, 4.5):
        lamp(x, 2.2, -1.2, 95, (1.0, 0.66, 0.36), 0.4)
        lamp(x + 1.5, 2.6, -6.0, 26, (1.0, 0.62, 0.42), 0.5)
    scene = bpy.context.scene
    eye = bpy.data.objects.new("eye", bpy.data.cameras.new("eye"))
    scene.collection.objects.link(eye)
    scene.camera = eye
    eye.data.type, eye.data.ortho_scale = "ORTHO", 13.2
    eye.location, eye.rotation_euler = at(0, 9, -4.2), (0, 0, math.pi)
    return render("deck", 640, 1408, 96)


def andon():
    """A lamp that stands on the ground."""
    begin()
    to = Solid()
    soft(to, (-0.17, 0.17), (0.0, 0.06), (-0.17, 0.17), "wood_dark", 0.01)
    block(to, (-0.13, 0.13), (0.06, 0.60), (-0.13, 0.13), "pane")
    for x in (-0.14, 0.14):
        stick(to, (x, 0.05, -0.14), (x, 0.66, -0.14), 0.014, "wood_dark")
    for y in (0.24, 0.42, 0.60):
        block(to, (-0.15, 0.15), (y, y + 0.016), (-0.150, -0.135), "wood_dark")
    soft(to, (-0.19, 0.19), (0.62, 0.67), (-0.19, 0.19), "wood_dark", 0.01)
    to.make("andon")
    glows.append(((0, 0.34, 0), 0.22, (1.0, 0.72, 0.40)))
    lamp(0, 0.5, -0.6, 6)
    return shoot("andon", 3.0, 1.2, -0.24, 110)


# --- the alleys behind the stalls, as somebody sees them who looks down on the frontier's map

ALLEYS, STEEP = 24, math.radians(50)  # they go on after so many metres, each way; how steeply one looks down


def from_above(wide, fine, samples):
    """The ground of a map: what stands on it is seen aslant, though the picture lies flat."""
    scene = bpy.context.scene
    eye = bpy.data.objects.new("eye", bpy.data.cameras.new("eye"))
    scene.collection.objects.link(eye)
    scene.camera = eye
    eye.data.type, eye.data.ortho_scale, eye.data.sensor_fit = "ORTHO", wide, "HORIZONTAL"
    eye.location, eye.rotation_euler = at(0, 60 * math.sin(STEEP), -60 * math.cos(STEEP)), (math.pi / 2 - STEEP, 0, math.pi)
    return render("above", wide * fine, round(wide * fine * math.sin(STEEP)), samples)


def alleys():
    begin()
    random.seed(8)
    to = Solid()
    for row in range(4):
        z, x = -9 + row * 6, -ALLEYS / 2
        while x < ALLEYS / 2 - 1:
            if random.random() < 0.14:  # a way through, with a tree
                for _ in range(9):
                    a, r = random.uniform(0, 6.3), random.uniform(0, 0.7)
                    to.diamond(at(x + 1.5 + r * math.cos(a), 1.8 + random.uniform(-0.5, 0.9), z + 0.6 + r * math.sin(a)), 0.62, 0.5, random.choice(["leaf", "leaf2"]))
                stick(to, (x + 1.5, 0, z + 0.6), (x + 1.5, 1.6, z + 0.6), 0.10, "wood_dark")
                x += 3
                continue
            one, tone_ = Solid(), random.choice(["orange", "blue", "green", "pink", "yellow"])
            block(one, (-1.15, 1.15), (0, 2.05), (0.7, 1.6), "wood_dark")
            counter(one, 1.1, tone_)
            if random.random() < 0.45:
                roofed(one, 1.40, 2.6, 1.7, -0.4, 0.75)
                block(one, (-1.15, 1.15), (2.1, 2.6), (0.2, 1.5), "plank")
                awning(one, 1.3, 2.30, 2.02, 0.2, -0.75, tone_, 10)
            else:
                awning(one, 1.3, 2.75, 2.05, 1.7, -0.65, tone_, 10)
            for side in (-1, 1):
                lantern(one, side * 1.32, 1.75, -0.72, 0.20, ("yellow", tone_)[side > 0], 0, None, True)
            to.add(one, Matrix.Translation(at(x + 1.5, 0, z)))
            lamp(x + 1.5, 1.7, z - 1.3, 62)
            x += 3
        for _ in range(11):  # people, from far above
            px, pz = random.uniform(-ALLEYS / 2, ALLEYS / 2), z - random.uniform(1.2, 3.2)
            to.hull([at(px + r * math.cos(a), y, pz + r * math.sin(a)) for r, y in ((0.20, 0), (0.24, 0.5), (0.15, 1.1)) for a in (math.pi * k / 4 for k in range(8))],
                    random.choice(["book1", "book2", "book3", "pot", "card"]))
            to.hull([at(px + r * math.cos(a), y, pz + r * math.sin(a)) for r, y in ((0.10, 1.08), (0.17, 1.25), (0.10, 1.45)) for a in (math.pi * k / 4 for k in range(8))],
                    random.choice(["black", "wood_dark", "ink"]))
        for k in range(2):  # strings over the alley
            ax = -9 + 12 * k + random.uniform(-2, 2)
            for i in range(9):
                lantern(to, ax + i * 0.8, 3.3 - 0.06 * (16 - (i - 4) ** 2) / 2, z - 2.4 + 0.14 * i, 0.17, ("orange", "yellow", "pink", "green", "blue")[i % 5], 0, None, True)
    for i in range(40):
        for k in range(20):  # flagstones
            x, z = -ALLEYS / 2 + k * 1.2 + (i % 2) * 0.6, -ALLEYS / 2 + i * 0.6
            block(to, (x, x + 1.16), (-0.08, 0), (z, z + 0.56), ("deck1", "deck2", "deck3", "deck2")[(i * 7 + k * 3) % 4])
    block(to, (-40, 40), (-0.2, -0.09), (-40, 40), "ink")
    whole = to.make("alleys")
    for x in (-1, 0, 1):
        for z in (-1, 0, 1):
            if x or z:
                copy = bpy.data.objects.new("alleys", whole.data)
                bpy.context.scene.collection.objects.link(copy)
                copy.location = at(x * ALLEYS, 0, z * ALLEYS)
    for light in [thing for thing in bpy.data.objects if thing.type == "LIGHT"]:  # and they shine over the edge
        for x in (-1, 0, 1):
            for z in (-1, 0, 1):
                here = light.location + at(x * ALLEYS, 0, z * ALLEYS)
                if (x or z) and max(abs(here.x), abs(here.y)) < ALLEYS / 2 + 3:
                    copy = bpy.data.objects.new("lamp", light.data)
                    bpy.context.scene.collection.objects.link(copy)
                    copy.location = here
    return from_above(ALLEYS, 42, 160)


def balloon(to, x, z, size, tone_):
    """One of paper that its own flame lifts: brightest below, with a seam between its sheets, and a wish that hangs from it."""
    rows = ((-1.0, 0.56), (-0.62, 0.70), (-0.10, 0.88), (0.36, 0.94), (0.70, 0.80), (0.90, 0.50), (0.96, 0.0))
    base, count = linear(NIGHT[tone_])[:3], 9
    for k, share in enumerate((0.80, 0.58, 0.34, 0.14, 0.04, 0.0)):
        for side, dark in (("near", 1.0), ("far", 0.74)):
            look = bpy.data.materials.new(f"{tone_}_{k}_{side}")
            look.use_nodes = True
            look.node_tree.nodes.clear()
            shine, out = look.node_tree.nodes.new("ShaderNodeEmission"), look.node_tree.nodes.new("ShaderNodeOutputMaterial")
            shine.inputs[0].default_value = (*[dark * (c * (1 - share) + d * share) for c, d in zip(base, (1.0, 0.84, 0.50))], 1)
            look.node_tree.links.new(shine.outputs[0], out.inputs[0])

    def place(row, i):
        a = 2 * math.pi * (i + 0.3) / count
        return x + row[1] * size * math.cos(a), row[0] * size, z + row[1] * size * math.sin(a)
    for k, (low, high) in enumerate(zip(rows, rows[1:])):
        for i in range(count):
            corners = [at(*place(row, n)) for row, n in ((low, i), (low, i + 1), (high, i + 1), (high, i))]
            isFar = sum(place(low, n)[0] for n in (i, i + 1)) / 2 > x + 0.25 * size
            to.quad(*corners, f"{tone_}_{k}_{'far' if isFar else 'near'}")
            stick(to, place(low, i), place(high, i), 0.016 * size, f"{tone_}_5_far", 4)
    disc(to, x, -1.06 * size, z, 0.60 * size, "wood_dark", 0.09 * size, 18, inner=0.50 * size)
    stick(to, (x, -1.05 * size, z - 0.55 * size), (x, -1.35 * size, z - 0.55 * size), 0.014 * size, "wood_dark", 4)
    block(to, (x - 0.13 * size, x + 0.13 * size), (-1.95 * size, -1.33 * size), (z - 0.56 * size, z - 0.54 * size), "star")


def rising():
    """Paper lanterns that somebody has let go. They go on after half as many metres as the alleys."""
    begin()
    to, lights, wide, fine = Solid(), [], ALLEYS // 2, 64
    for x, z, size, tone_ in ((-3.4, -2.6, 0.50, "orange"), (2.3, 3.1, 0.40, "pink")):
        balloon(to, x, z, size, tone_)
        lights.append(((x + wide / 2) * fine, (wide / 2 - z) * math.sin(STEEP) * fine, size * fine, [int(NIGHT[tone_][k:k + 2], 16) / 255 for k in (1, 3, 5)]))
    to.make("rising")
    return halos(from_above(wide, fine, 24), lights, 3.6, 0.36)


# --- what lies behind

def mixed(a, b, t):
    return a + (b - a) * t


def tone(text):
    return np.array([int(text[i:i + 2], 16) / 255 for i in (1, 3, 5)], np.float32)


def harbour():
    """The town over the water, and the water with the town in it; it goes on around."""
    import clouds
    wide, up, depth = 1536, 448, 448  # 59 texels are one of the page's metres; 26 of them lie side by side
    some = random.Random(12)
    y = np.linspace(1, 0, up, dtype=np.float32)[:, None, None]
    stops = [(0, "#ffb27a"), (0.10, "#e8837a"), (0.24, "#a3568c"), (0.46, "#553f8e"), (0.72, "#2a2a6c"), (1, "#151a4a")]
    sky = np.zeros((up, wide, 3), np.float32)
    for (a, low), (b, high) in zip(stops, stops[1:]):
        t = np.clip((y - a) / (b - a), 0, 1)
        sky = np.where(y >= a, mixed(tone(low), tone(high), t), sky)
    for _ in range(260):  # stars
        x, h, bright = some.randrange(wide), int(up * some.random() ** 1.6 * 0.62), some.uniform(0.25, 0.95)
        sky[h, x] = mixed(sky[h, x], 1, bright)
        if bright > 0.8:
            for dx, dy in ((1, 0), (-1, 0), (0, 1), (0, -1)):
                sky[min(up - 1, max(0, h + dy)), (x + dx) % wide] = mixed(sky[min(up - 1, max(0, h + dy)), (x + dx) % wide], 1, bright * 0.35)
    lit, there = clouds.paint(5, (-0.2, 0.7, 0.5))  # from below, by the town
    pick = lambda a: a[np.linspace(0, a.shape[0] - 1, up).astype(int)][:, np.linspace(0, a.shape[1] - 1, wide).astype(int)][..., None]  # noqa: E731
    lit, there = pick(lit).astype(np.float32), pick(there).astype(np.float32)
    shades = np.where(lit < 1, mixed(tone("#3a3478"), tone("#7a4f94"), lit), mixed(tone("#7a4f94"), tone("#f09a86"), lit - 1))
    sky = mixed(sky, shades, there * 0.80)

    panes = np.zeros((up, wide), bool)
    for far, (low, high, width, colour, share) in enumerate(((40, 120, (26, 54), "#8a5288", 0.12), (26, 92, (22, 46), "#54397c", 0.16), (12, 58, (18, 44), "#2c2558", 0.24))):
        x = -20
        while x < wide - 12:
            w, h = some.randint(*width), int(low + (high - low) * some.random() ** 1.8)
            columns = np.arange(x, x + w) % wide
            sky[up - h:, columns] = mixed(tone(colour), tone("#ff9a7a"), 0.18 * np.linspace(0, 1, h)[:, None, None])
            if some.random() < 0.3:
                sky[up - h - some.randint(8, 26):up - h, (x + w // 2) % wide] = tone(colour)
            for row in range(up - h + 5, up - 5, 7):
                for column in range(x + 4, x + w - 4, 6):
                    if some.random() < share:
                        here = np.arange(column, column + 3) % wide
                        sky[row:row + 4, here] = tone(some.choice(["#ffd08a", "#ffe4b0", "#ffb877"])) * (0.74 + 0.13 * far)
                        panes[row:row + 4, here] = True
            x += w + some.randint(0, 16 if far else 4)

    # Water draws each light down, and breaks it.
    water = np.zeros((depth, wide, 3), np.float32)
    ripple = np.random.default_rng(3)
    lines = np.cumsum(ripple.normal(size=depth)) * 0.2
    streaks = np.zeros((wide, 3), np.float32)
    for k in range(depth):
        t = k / depth
        source = sky[max(0, up - 1 - int(k * 1.05 + 2))]
        shift = int(6 * t * math.sin(k * 0.9 + lines[k]) + ripple.normal() * 3 * t)
        band = np.roll(source, shift, 0)
        reach = max(3, int(8 + 50 * t))
        glow = sky[up - reach * 2:up].max(0) if k % 3 == 0 or k < 3 else streaks
        streaks = glow
        water[k] = mixed(mixed(band, np.roll(glow, shift, 0), 0.10), tone("#1b2258"), 0.34 + 0.42 * t)
    for _ in range(900):  # crests
        k = int(depth * some.random() ** 0.8)
        long, x = int(6 + 44 * k / depth), some.randrange(wide)
        here = np.arange(x, x + long) % wide
        thick = 1 + k // 170
        water[k:k + thick, here] = mixed(water[k:k + thick, here], tone(some.choice(["#ffb98a", "#8f9be0", "#8f9be0", "#10153f"])), 0.16 + 0.24 * some.random())
    picture = np.concatenate([sky, water])
    order = np.array([[0, 8, 2, 10], [12, 4, 14, 6], [3, 11, 1, 9], [15, 7, 13, 5]], np.float32) / 15 - 0.5  # or the sky has steps
    return np.clip(picture + np.tile(order, (picture.shape[0] // 4, wide // 4))[..., None] * 5 / 255, 0, 1)


def ringed():
    """The star over the city."""
    size = 256
    Y, X = np.mgrid[0:size, 0:size].astype(np.float32)
    x, y = (X - size / 2 + 0.5) / size * 2, (Y - size / 2 + 0.5) / size * 2
    away = np.hypot(x, y)
    c, s = math.cos(math.radians(-16)), math.sin(math.radians(-16))
    u, v = x * c + y * s, (-x * s + y * c) / 0.24
    ring_, edge = np.hypot(u, v), lambda d, soft=0.012: np.clip(d / soft + 0.5, 0, 1)  # noqa: E731
    disc_ = edge(0.34 - away)
    around = edge(0.80 - ring_, 0.03) * edge(ring_ - 0.66, 0.03) * (1 - disc_ * (v < 0))
    glow = np.clip(1 - away, 0, 1) ** 2.4 * 0.62
    solid = np.clip(disc_ + around, 0, 1)
    colour = mixed(tone("#ffc48a"), tone("#fff6e2"), np.clip(disc_ * (1 - (v >= 0) * around) * (0.75 + 0.4 * (-x - y)), 0, 1)[..., None])
    alpha = np.maximum(solid, glow)
    return np.concatenate([mixed(tone("#ffae80"), colour, solid[..., None]), alpha[..., None]], 2).astype(np.float32)


def other_side():
    """A second row of stalls, on the next pier, with the water before it. Made of this one's pictures."""
    names = ["stall_3_1", "stall_1_2", "stall_5_1", "stall_2_1", "stall_4_2"]
    wide, tall, ground = 1024, 300, 236
    strip = np.zeros((tall, wide, 4), np.float32)
    for i, name in enumerate(names):
        picture = read(os.path.join(PLACE, name + ".png"))
        alpha = picture[..., 3:]
        full = np.concatenate([picture[..., :3] * alpha, alpha], 2)
        w = 204
        h = round(w * picture.shape[0] / picture.shape[1])
        rows, columns = np.linspace(0, full.shape[0], h + 1).astype(int), np.linspace(0, full.shape[1], w + 1).astype(int)
        small = np.add.reduceat(np.add.reduceat(full, rows[:-1], 0), columns[:-1], 1) / (np.diff(rows)[:, None, None] * np.diff(columns)[None, :, None])
        x, below = int((i + 0.5) * wide / 5 - w / 2), round(h * -LOW / HIGH)
        top = ground - (h - below)
        here = np.arange(x, x + w) % wide
        part_ = small[max(0, -top):h - below]
        old = strip[max(0, top):ground, here]
        strip[max(0, top):ground, here] = part_ + old * (1 - part_[..., 3:])
    # a deck, and its lights in the water
    strip[ground:ground + 7] = (*tone("#7a4f58"), 1)
    strip[ground + 7:ground + 12] = (*tone("#33264f"), 1)
    below = strip[ground - 1::-1][:tall - ground - 12] * np.linspace(0.55, 0.0, tall - ground - 12, dtype=np.float32)[:, None, None]
    strip[ground + 12:] = below
    alpha = strip[..., 3:]
    colour = strip[..., :3] / np.maximum(alpha, 1e-4)
    return np.concatenate([mixed(colour, tone("#6a4488"), 0.34), alpha], 2).astype(np.float32)


def fireworks():
    """One that has just burst, white: the page gives it its colour."""
    size, some = 256, random.Random(9)
    picture = np.zeros((size, size), np.float32)
    Y, X = np.mgrid[0:size, 0:size].astype(np.float32)
    for ring_, count in ((0.93, 30), (0.66, 22), (0.38, 12)):
        for i in range(count):
            a, r = 2 * math.pi * (i + some.uniform(-0.2, 0.2)) / count, ring_ * some.uniform(0.92, 1.0) * size * 0.46
            for k in range(18):
                t = 0.45 + 0.55 * k / 17
                x, y = size / 2 + r * t * math.cos(a), size / 2 + r * t * math.sin(a) + 10 * t * t
                size_ = 0.7 + 1.5 * (t ** 6)
                picture = np.maximum(picture, np.exp(-((X - x) ** 2 + (Y - y) ** 2) / (2 * size_ ** 2)) * t ** 3)
    glow = np.clip(1 - np.hypot(X - size / 2, Y - size / 2) / (size * 0.5), 0, 1) ** 2 * 0.30
    alpha = np.maximum(picture, glow)
    return np.stack([np.ones_like(alpha)] * 3 + [alpha], 2)


# --- who walks about

HAIRS = ((0.22, 0.16, 0.20), (0.34, 0.22, 0.17), (0.16, 0.17, 0.26), (0.50, 0.34, 0.22), (0.62, 0.60, 0.66), (0.42, 0.24, 0.26))
CLOTHES = (((0.30, 0.42, 0.72), (0.95, 0.93, 0.88)), ((0.78, 0.30, 0.34), (0.98, 0.90, 0.72)), ((0.28, 0.58, 0.48), (0.96, 0.94, 0.86)), ((0.52, 0.38, 0.68), (0.98, 0.82, 0.56)),
           ((0.92, 0.66, 0.34), (0.44, 0.24, 0.28)), ((0.92, 0.90, 0.88), (0.72, 0.30, 0.40)), ((0.24, 0.28, 0.48), (0.60, 0.80, 0.94)))
CELL = (128, 192)


def figure(name, girl, turn, look_aside, tilt, left, right, step_=0.0, light=None):
    """Somebody in a cell of her own, in the light of lanterns."""
    import portraits
    from girls import colours, home_body, home_skirt
    from motions import Pose
    bpy.ops.wm.read_factory_settings(use_empty=True)
    if light:
        lay(NIGHT)
        paper_lights(light)
        to = Solid()
        glows.clear()
        x, y, z = -left[0], left[2], -left[1]
        lantern(to, x, y - 0.24, z, 0.10, light, 0, y)
        lit = to.make("lantern")
        lit.rotation_euler = (0, 0, math.radians(turn))
        for look in bpy.data.materials:
            look.name = "known"
    colours(girl)
    pose = Pose(left_foot=(0.01, step_, 0, 0, 9), right_foot=(-0.012, -step_, 0, 0, -11)).arms((0, 17, 0))
    pose.hands = {"L": left, "R": right}
    portraits.dressed(name, girl, pose, [home_body(girl), home_skirt(girl)], (turn, look_aside, tilt), {"mouth_smile": 1})
    for look in bpy.data.materials:
        if "Principled BSDF" in look.node_tree.nodes:
            colour = look.node_tree.nodes["Principled BSDF"].inputs["Base Color"]
            colour.default_value = (*[c * d for c, d in zip(colour.default_value, (0.92, 0.78, 0.78))], 1)
            portraits.paint(look.name, look)
    line = portraits.outline_look()
    for thing in [each for each in bpy.data.objects if each.type == "MESH" and each.name != "lantern"]:
        portraits.outlined(thing, line, 0.0045)
    tall = 1.80
    portraits.camera((0, 0, tall / 2 - 0.012), tall, *CELL)
    eye = bpy.context.scene.camera
    eye.location.z, eye.rotation_euler.x = tall / 2 - 0.012, math.radians(90)
    bpy.context.scene.render.filepath = os.path.join(TEMP, "figure.png")
    bpy.ops.render.render(write_still=True)
    picture = read(bpy.context.scene.render.filepath)
    # she stands on the deck, not above it
    Y, X = np.mgrid[0:CELL[1], 0:CELL[0]].astype(np.float32)
    shade = np.clip(1.15 - np.hypot((X - CELL[0] / 2) / 30, (Y - CELL[1] + 5) / 7), 0, 1)[..., None] * 0.55
    alpha = picture[..., 3:]
    there = alpha + (1 - alpha) * shade
    colour = (picture[..., :3] * alpha + (1 - alpha) * shade * np.array((0.08, 0.06, 0.16), np.float32)) / np.maximum(there, 1e-4)
    picture = np.concatenate([colour, there], 2)
    if light:
        fine = CELL[1] / tall
        c, s = math.cos(math.radians(turn)), math.sin(math.radians(turn))
        px, py = left[:2]
        return halos(picture, [(CELL[0] / 2 + (px * c - py * s) * fine, CELL[1] - (y - 0.24) * fine, 0.10 * fine, [int(NIGHT[light][i:i + 2], 16) / 255 for i in (1, 3, 5)])])
    return picture


FAN, WAVE, HOLD, HIP = (0.16, -0.20, 1.16, (0.8, 0.3, -1)), (0.26, -0.10, 1.42, (1, 0.2, -0.4)), (0.10, -0.24, 1.08, (0.9, 0.3, -0.8)), (0.190, -0.030, 0.900, (1, 0.3, -0.1))


def mirrored(hand):
    return hand and (-hand[0], *hand[1:3], (-hand[3][0], *hand[3][1:]))


def crowd():
    """24 visitors. The last two are no strangers; the others of the four go with lanterns."""
    import costumes
    import hair
    from girls import GIRLS
    chance, cells = random.Random(6), []
    styles = sorted(hair.STYLES)
    for i in range(22):
        main, accent = CLOTHES[i % 7]
        girl = {**list(GIRLS.values())[i % 4], "phantom": False, "style": ("bob", "pony", "long_straight", "bob", "windy_bob", "twin_tails")[i % 6],
                "costume": ("dress", "parka", "dress", "cardigan", "sailor", "dress", "blazer")[(i * 3) % 7],
                "hair": HAIRS[(i * 5) % 6], "main": main, "dark": tuple(0.45 * c for c in main), "accent": accent, "trim": accent, "iris": (0.36, 0.26, 0.24)}
        assert girl["style"] in styles and costumes
        back = i % 5 in (1, 3)  # looks at a stall
        turn = chance.uniform(-26, 26) + (180 if back else 0)
        cells.append(figure("visitor", girl, turn, chance.uniform(-10, 10), chance.uniform(-6, 6), (None, FAN, None, HOLD)[i % 4], mirrored((HOLD, None, WAVE, None, None)[i % 5]),
                            chance.choice((-0.07, 0.0, 0.06))))
    for name, turn, left, right in (("ako", -12, None, WAVE), ("mio", 14, HOLD, None)):
        cells.append(figure(name, GIRLS[name], turn, -turn * 0.4, 4, left, mirrored(right), 0.03))
    return np.concatenate([np.concatenate(cells[i:i + 6], 1) for i in range(0, 24, 6)])


def with_lantern(name, colour, **change):
    """Somebody who comes down the street in her own way."""
    import costumes  # noqa: F401
    from girls import GIRLS
    return figure(name, {**GIRLS[name], **change}, -10, 4, 4, (0.24, -0.22, 1.12, (1, 0.3, -0.4)), None, 0.06, colour)


def keepers():
    from girls import GIRLS
    import costumes  # noqa: F401
    return [{**GIRLS[name], "style": style, "costume": costume, "hair": hair, "iris": (0.36, 0.26, 0.24)} for name, style, costume, hair in (
        ("sena", "bob", "parka", HAIRS[1]), ("ako", "pony", "parka", HAIRS[0]), ("mio", "windy_bob", "cardigan", HAIRS[2]), ("lila", "long_straight", "parka", HAIRS[3]),
        ("ako", "twin_tails", "cardigan", HAIRS[5]))]


KEEPERS = keepers()
PICTURES = {
    "../frobg_003/alleys": alleys, "../frobg_003/rising": rising,
    "garland": garland, "deck": deck, "andon": andon, "harbour": harbour, "star": ringed, "fireworks": fireworks, "crowd": crowd,
    "lanternGirl": lambda: with_lantern("lila", "orange", costume="dress", main=(0.40, 0.32, 0.62), dark=(0.25, 0.17, 0.33), accent=(1.0, 0.62, 0.66)),
    "lanternMan": lambda: with_lantern("mio", "blue", phantom=False, style="windy_bob", costume="parka", hair=HAIRS[1], main=(0.24, 0.36, 0.62), accent=(0.98, 0.84, 0.46),
                                       iris=(0.3, 0.2, 0.2)),
    "lanternSena": lambda: with_lantern("sena", "green", costume="dress", main=(0.20, 0.46, 0.42), dark=(0.10, 0.22, 0.26), accent=(0.98, 0.90, 0.62)),
    "lanternGuest": lambda: with_lantern("lila", "pink", phantom=False, style="twin_tails", costume="cardigan", hair=HAIRS[3], main=(0.62, 0.30, 0.36), accent=(0.98, 0.90, 0.76),
                                         iris=(0.3, 0.2, 0.2)),
    **dict(stalls()), "other_side": other_side}

if __name__ == "__main__":
    for name, paint in PICTURES.items():
        if any(word in name for word in WORDS):
            save(os.path.join(PLACE, name + ".png"), paint())
