"""Paints the places of side jobs, as `content/tables/missions/` names them:

    blender -b -t 2 --factory-startup -P content/figures/jobs.py [-- WORD …]

With words, only pictures with one of them in their name. Lists show the whole square; windows show 640 × 330 of its 640, from
200 down, with whoever helps before its right half. So what the place is known by stands at the left, and people there are no
acquaintances."""
import math
import os
import random
import subprocess
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "..", "stages"), os.path.join(HERE, "..", "festa")]

import bpy  # noqa: E402
from mathutils import Matrix, Vector as V  # noqa: E402

import costumes  # noqa: E402, F401
import few  # noqa: E402
import parade  # noqa: E402
import places  # noqa: E402
import portraits  # noqa: E402
from girls import GIRLS  # noqa: E402
from lounge import at, block, disc, soft, stick  # noqa: E402
from parade import ball  # noqa: E402
from places import lamp, lay, ringed_star  # noqa: E402
from shapes import material  # noqa: E402
from solid import Solid, linear  # noqa: E402
from street import CLOTHES, HAIRS, NIGHT, awning, board, bowl, counter, flag, inside, lantern, paper_lights, words  # noqa: E402

SIZE = 480
TONES = dict(
    NIGHT, stone="#6f6a92", stone2="#67628a", stone3="#78729b", fur="#fff3e4", fur2="#e08f4a", fur3="#4c3a44", nose="#e8788a", eye="#f5b63c!",
    apple="#d8483f", orange_="#f08a3a", leaf_="#6fae58", cabbage="#9cc774", truck="#3f78b4", truck2="#335f94", tyre="#26233a", brass="#e6b04c",
    drum="#c8443c", skin_="#f3e3cf", dusk="#5d4f8e!", plaster="#c98f78", plaster2="#b67d6c", slate="#5a5488", snow="#d7dbf4", flake="#e8ebff!",
    lit="#ffcf80!", star_gold="#ffc65a!")


# --- what all of them have

def heaven(*tones, high=16.0, low=-3.0, far=40.0):
    """From the horizon up."""
    look = bpy.data.materials.new("heaven")
    look.use_nodes = True
    nodes, links = look.node_tree.nodes, look.node_tree.links
    nodes.clear()
    where, apart, ramp, shine, out = (nodes.new("ShaderNode" + kind) for kind in ("TexCoord", "SeparateXYZ", "ValToRGB", "Emission", "OutputMaterial"))
    while len(ramp.color_ramp.elements) < len(tones):
        ramp.color_ramp.elements.new(0.5)
    for i, (element, tone) in enumerate(zip(ramp.color_ramp.elements, tones)):
        element.position, element.color = i / (len(tones) - 1), linear(tone)
    for a, b in ((where.outputs["Generated"], apart.inputs[0]), (apart.outputs["Z"], ramp.inputs[0]), (ramp.outputs[0], shine.inputs[0]), (shine.outputs[0], out.inputs[0])):
        links.new(a, b)
    shape = bpy.data.meshes.new("heaven")
    shape.from_pydata([at(x, y, far) for x, y in ((-40, low), (40, low), (40, high), (-40, high))], [], [(0, 1, 2, 3)])
    shape.materials.append(look)
    bpy.context.scene.collection.objects.link(bpy.data.objects.new("heaven", shape))


def town(to, z, low, high, tone="town", lit=0.18, pane="pane"):
    x = -14.0
    while x < 14:
        wide, top = random.uniform(0.9, 1.9), random.uniform(low, high)
        block(to, (x, x + wide), (-2, top), (z, z + 0.4), tone)
        for i in range(int((wide - 0.2) / 0.32)):
            for k in range(int(top / 0.45)):
                if random.random() < lit:
                    a = x + 0.16 + i * 0.32
                    block(to, (a, a + 0.14), (top - 0.42 - k * 0.45, top - 0.20 - k * 0.45), (z - 0.03, z), pane)
        x += wide + random.uniform(0, 0.12)


def slabs(to, *tones, front=-5.0, back=6.0, wide=1.1, deep=0.62):
    z, odd = front, 0
    while z < back:
        x = -9 + (odd % 2) * wide / 2
        while x < 9:
            block(to, (x, x + wide - 0.025), (-0.08, 0), (z, z + deep - 0.02), random.choice(tones))
            x += wide
        z, odd = z + deep, odd + 1
    block(to, (-30, 30), (-0.2, -0.085), (front, 40), tones[-1])


def somebody(kind, x, z, turn, face, left=None, right=None, y=0.0, turns=(0, 0), **change):
    """From the town: `kind` picks what she looks like."""
    main, accent = CLOTHES[kind % 7]
    names = list(GIRLS)
    hers = {**GIRLS[names[kind % 4]], "phantom": False, "style": ("bob", "pony", "windy_bob", "long_straight", "twin_tails")[kind % 5], "costume": ("parka", "cardigan", "blazer")[kind % 3],
            "hair": HAIRS[kind * 5 % 6], "main": main, "dark": tuple(0.45 * c for c in main), "accent": accent, "trim": accent, "iris": (0.36, 0.26, 0.24), **change}
    places.girl(names[kind % 4], x, z, turn, turns, face, left, right, y, hers)


def held(part, x, z, turn=0.0, y=0.0):
    """What somebody there has in her hands, drawn as she is: told as if she stood at the middle and looked at us."""
    thing = part.make("held", smooth=40)
    thing.location, thing.rotation_euler.z = at(x, y, z), math.radians(turn)
    known = set(bpy.data.materials)
    for i, slot in enumerate(thing.material_slots):
        shine = next(node for node in slot.material.node_tree.nodes if node.type in ("EMISSION", "BSDF_DIFFUSE"))
        slot.material = material(f"yy_{i}" if shine.type == "EMISSION" else f"held_{i}", (0, 0, 0))
        slot.material.node_tree.nodes["Principled BSDF"].inputs["Base Color"].default_value = shine.inputs[0].default_value
    places.by_lamp(known)
    portraits.outlined(thing, portraits.outline_look(), 0.005)


def box(to, x, y, z, wide=0.5, high=0.28, deep=0.36, fruit=None, tone="wood"):
    """A crate of slats, with what grows on fields."""
    block(to, (x - wide / 2 + 0.02, x + wide / 2 - 0.02), (y, y + high - 0.03), (z + 0.02, z + deep - 0.02), "wood_dark")
    for k in range(3):
        low = y + 0.015 + k * (high - 0.02) / 3
        block(to, (x - wide / 2, x + wide / 2), (low, low + high / 3 - 0.03), (z, z + deep), tone)
    for side in (-1, 1):
        block(to, sorted((x + side * (wide / 2 + 0.008), x + side * (wide / 2 - 0.05))), (y, y + high), (z - 0.012, z + deep + 0.01), tone)
    if fruit:
        size = {"cabbage": 0.10, "leaf_": 0.085}.get(fruit, 0.062)
        count = max(2, int((wide - 0.05) / (size * 1.8)))
        for row in range(2):
            for i in range(count):
                a = x - wide / 2 + 0.03 + size + (wide - 0.06 - 2 * size) * i / max(1, count - 1)
                ball(to, a + 0.02 * (row % 2), y + high + size * (0.25 + 0.3 * row), z + size + 0.03 + row * (deep - 2 * size - 0.06), size, fruit, 12)


def look_at(eye, target, angle, sky, strength):
    scene = bpy.context.scene
    camera = bpy.data.objects.new("eye", bpy.data.cameras.new("eye"))
    scene.collection.objects.link(camera)
    scene.camera = camera
    camera.data.lens_unit, camera.data.angle, camera.data.clip_end = "FOV", math.radians(angle), 200
    camera.location = at(*eye)
    camera.rotation_euler = (at(*target) - at(*eye)).to_track_quat("-Z", "Y").to_euler()
    world = scene.world = bpy.data.worlds.new("light")
    world.use_nodes = True
    world.node_tree.nodes["Background"].inputs[0].default_value, world.node_tree.nodes["Background"].inputs[1].default_value = (*sky, 1), strength


def sun(way, strength, colour):
    data = bpy.data.lights.new("sun", "SUN")
    data.energy, data.color, data.angle = strength, colour, math.radians(2)
    thing = bpy.data.objects.new("sun", data)
    bpy.context.scene.collection.objects.link(thing)
    thing.rotation_euler = (-at(*way)).to_track_quat("-Z", "Y").to_euler()


def keep(name, samples=128):
    scene = bpy.context.scene
    scene.render.engine, scene.cycles.samples, scene.cycles.use_denoising = "CYCLES", samples, False
    scene.cycles.max_bounces, scene.cycles.transparent_max_bounces, scene.cycles.sample_clamp_indirect = 4, 16, 1.5
    scene.view_settings.view_transform = "Standard"
    render = scene.render
    render.resolution_x, render.resolution_y, render.resolution_percentage, render.dither_intensity = SIZE, SIZE, 100, 0
    render.image_settings.color_mode = "RGB"
    render.filepath = os.path.join(bpy.app.tempdir, name + ".png")
    bpy.ops.render.render(write_still=True)
    calm = render.filepath + ".calm.png"
    subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", render.filepath, "-vf", "format=gbrp,removegrain=4:4:4,nlmeans=s=2.5:p=5:r=9,format=rgb24", calm], check=True)
    few.save(os.path.join(HERE, "..", "pictures", "missions", name + ".png"), few.read(calm))


# --- the market before the station

def carry():
    """First thing in the morning a lorry stands there, full of boxes."""
    to = Solid()
    heaven("#ffd9a8", "#ffc3a0", "#d9a8c0", "#8fa2da", "#6f8fd6")
    town(to, 14, 2.6, 5.0, "slate", 0.0)
    slabs(to, "stone", "stone2", "stone3")
    x, wide, z = -0.85, 1.02, 0.4
    for side in (-1, 1):  # seen from behind, with its doors open
        block(to, sorted((x + side * wide, x + side * (wide - 0.07))), (0.55, 2.35), (z, z + 2.6), "truck")
        to.hull([at(a, y, b) for a, b in ((x + side * wide, z), (x + side * (wide + 0.05), z - 0.02), (x + side * (wide + 0.34), z - 0.62), (x + side * (wide + 0.29), z - 0.64))
                 for y in (0.62, 2.30)], "truck2")
        disc(to, x + side * 0.70, 0.30, z + 0.1, 0.30, "tyre", 0.05, 24, False)
        block(to, (x + side * 0.70 - 0.12, x + side * 0.70 + 0.12), (0, 0.6), (z + 0.1, z + 0.7), "tyre")
        soft(to, (x + side * 0.80 - 0.09, x + side * 0.80 + 0.09), (0.44, 0.53), (z - 0.05, z), "lit", 0.01)
    block(to, (x - wide, x + wide), (0.50, 0.60), (z - 0.04, z + 2.6), "steel")
    block(to, (x - wide, x + wide), (2.32, 2.42), (z, z + 2.6), "truck")
    block(to, (x - wide, x + wide), (0.6, 2.3), (z + 1.6, z + 1.7), "truck2")
    kinds = ("apple", "orange_", "cabbage", None, "leaf_")
    for level in range(4):
        for i in range(3):
            if (level, i) in ((3, 2), (2, 2), (3, 0)):
                continue
            box(to, x - 0.62 + i * 0.60 + 0.02 * (level % 2), 0.60 + level * 0.40, z + 0.16 + 0.03 * ((i + level) % 2), 0.56, 0.28, 0.42,
                kinds[(i * 2 + level) % 5], ("wood", "plank")[(i + level) % 2])
    for i, (bx, by, fruit) in enumerate(((1.35, 0, None), (1.38, 0.30, "orange_"), (0.55, 0, "cabbage"))):
        box(to, bx, by, -0.35 + 0.05 * i, 0.60, 0.28, 0.42, fruit)
    to.make("yard")
    lamp(x, 2.1, z - 0.3, 34)
    sun((0.7, 0.62, -0.75), 3.6, (1.0, 0.82, 0.62))
    somebody(1, 0.62, -0.75, -22, {"mouth_smile": 1}, (0.200, -0.270, 0.910, (1, 0.2, -0.5)), (-0.200, -0.270, 0.910, (-1, 0.2, -0.5)))
    own = Solid()
    box(own, 0, 0.83, -0.46, 0.42, 0.23, 0.30, "apple")
    held(own, 0.62, -0.75, -22)
    look_at((0.1, 1.55, -8.6), (0.0, 1.12, 0), 23, (0.66, 0.68, 0.95), 1.0)


def stall():
    """Soup, by night."""
    heaven("#4a3a78", "#332f6e", "#1f2454", "#151a44")
    to, one = Solid(), Solid()
    town(to, 12, 2.0, 4.4, "town", 0.30)
    slabs(to, "deck1", "deck2", "deck3", "deck2")
    for x in (-1.0, 1.0):
        stick(one, (x, 0, -0.32), (x, 2.10, -0.32), 0.04, "wood")
    inside(one, 1.0, 2.15, 1.15)
    counter(one, 1.0, "orange")
    awning(one, 1.14, 2.46, 2.06, 1.2, -0.62, "orange", 8)
    x, radius = -0.60, 0.27  # the pot
    disc(one, x, 0.92, -0.04, radius, "steel", 0.36, 32)
    disc(one, x, 1.26, -0.04, radius + 0.015, "ceramic", 0.03, 32, inner=radius - 0.02)
    disc(one, x, 1.265, -0.04, radius - 0.01, "orange_", 0.005, 32)
    for side in (-1, 1):
        soft(one, sorted((x + side * radius, x + side * (radius + 0.07))), (1.14, 1.18), (-0.10, 0.02), "iron", 0.01)
    for i, (x, high) in enumerate(((0.42, 3), (0.66, 4), (0.87, 2))):
        for k in range(high):
            bowl(one, x, 0.92 + 0.045 * k, -0.08 + 0.03 * (i % 2), 0.105, "ceramic" if k % 2 else "cloth2")
    to.add(one, Matrix.Translation(at(-0.58, 0, 0)))
    for x, y in ((-1.62, 1.80), (0.56, 1.80)):
        lantern(to, x, y, -0.62, 0.17, "yellow" if x > 0 else "orange", 9, 2.15)
    flag(to, 1.22, -0.4, "blue", "スープ", 2.42)
    to.make("stall")
    lamp(-0.6, 1.95, 0.0, 46)
    lamp(-0.4, 3.0, -4.5, 210, (1.0, 0.74, 0.56), 0.6)
    steam(-1.18, 1.32, -0.12, 0.62)
    somebody(3, -0.42, 0.52, -4, {"mouth_smile": 1, "eyes_smile": 1}, (0.075, -0.300, 1.040, (1, 0.2, -0.5)), (-0.075, -0.300, 1.040, (-1, 0.2, -0.5)), costume="parka")
    own = Solid()
    bowl(own, 0, 1.025, -0.36, 0.115, "cloth2")
    held(own, -0.42, 0.52, -4)
    look_at((-0.1, 1.62, -8.6), (-0.16, 1.20, 0), 19.5, (0.24, 0.22, 0.50), 1.5)


def steam(x, y, z, high):
    """Three bands of it, thinner as they rise."""
    look = bpy.data.materials.new("steam")
    look.use_nodes = True
    nodes, links = look.node_tree.nodes, look.node_tree.links
    nodes.clear()
    shine, clear, both, out = (nodes.new("ShaderNode" + kind) for kind in ("Emission", "BsdfTransparent", "MixShader", "OutputMaterial"))
    shine.inputs[0].default_value, both.inputs[0].default_value = linear("#fff0dc"), 0.42
    for a, b in ((clear.outputs[0], both.inputs[1]), (shine.outputs[0], both.inputs[2]), (both.outputs[0], out.inputs[0])):
        links.new(a, b)
    to, rows = Solid(), 18
    for band in (-1, 0, 1):
        def edge(t, side):
            return at(x + band * 0.13 + 0.055 * math.sin(6.5 * t + band * 1.4) + side * 0.034 * math.sin(math.pi * min(1, 0.12 + t)) ** 0.7, y + (high - 0.12 * abs(band)) * t, z + 0.01 * band)
        for i in range(rows):
            a, b = i / rows, (i + 1) / rows
            to.quad(edge(a, -1), edge(a, 1), edge(b, 1), edge(b, -1), "steam")
    to.make("steam")


def cat(to, x, y, z, size):
    """It sits and looks at us: white, with red and black spots."""
    def egg(cx, cy, cz, wide, high, tone, count=22, deep=None):
        to.hull([at(x + (cx + wide * math.cos(a) * math.cos(b)) * size, y + (cy + high * math.sin(b)) * size, z + (cz + (deep or wide) * math.sin(a) * math.cos(b)) * size)
                 for a in (2 * math.pi * i / count for i in range(count)) for b in (math.pi * (k / 12 - 0.5) for k in range(13))], tone)
    egg(0, 0.34, 0.06, 0.31, 0.36, "fur")  # body
    egg(0.13, 0.40, 0.10, 0.24, 0.28, "fur2", deep=0.25)
    egg(-0.20, 0.22, 0.08, 0.18, 0.20, "fur")
    egg(0.22, 0.14, -0.04, 0.15, 0.15, "fur")
    for side in (-1, 1):
        egg(side * 0.095, 0.17, -0.23, 0.068, 0.19, "fur", 14)
        egg(side * 0.095, 0.045, -0.28, 0.080, 0.050, "fur", 14, 0.10)
    egg(0, 0.79, -0.06, 0.285, 0.235, "fur", 26, 0.24)  # head
    egg(0.125, 0.875, -0.06, 0.178, 0.165, "fur2", 20, 0.212)
    egg(-0.15, 0.895, -0.02, 0.140, 0.130, "fur3", 20, 0.185)
    egg(0, 0.715, -0.265, 0.098, 0.062, "fur", 18, 0.06)
    for side, tone in ((1, "fur2"), (-1, "fur3")):
        root = (side * 0.165, 0.94)
        for grow, ahead, paint in ((1.0, 0.0, tone), (0.70, -0.034, "nose")):
            to.hull([at(x + (root[0] + dx * grow) * size, y + (root[1] + dy * grow) * size, z + (-0.06 + dz * grow + ahead) * size) for dx, dy, dz in
                     ((-0.105, -0.03, 0.03), (0.105, -0.07, 0.03), (-0.09, -0.03, -0.05), (0.09, -0.07, -0.05), (side * 0.045, 0.215, 0.0))], paint)
        disc(to, x + side * 0.118 * size, y + 0.800 * size, z - 0.272 * size, 0.058 * size, "ink", 0.012 * size, 22, False)
        disc(to, x + side * 0.118 * size, y + 0.800 * size, z - 0.284 * size, 0.048 * size, "eye", 0.012 * size, 22, False)
        to.hull([at(x + (side * 0.118 + 0.019 * math.cos(a)) * size, y + (0.800 + 0.042 * math.sin(a)) * size, z - d * size)
                 for d in (0.296, 0.302) for a in (2 * math.pi * i / 14 for i in range(14))], "ink")
        disc(to, x + (side * 0.118 + 0.016) * size, y + 0.818 * size, z - 0.304 * size, 0.012 * size, "paper", 0.004 * size, 10, False)
        for k in (-1, 0, 1):
            stick(to, (x + side * 0.12 * size, y + (0.715 + 0.012 * k) * size, z - 0.29 * size),
                  (x + side * 0.40 * size, y + (0.715 + 0.050 * k) * size, z - 0.26 * size), 0.0045 * size, "paper", 4)
        for i in range(5):  # its mouth
            a, b = (math.pi * (1 + j / 5) for j in (i, i + 1))
            stick(to, *[(x + (side * 0.028 + 0.028 * math.cos(c)) * size, y + (0.706 + 0.020 * math.sin(c)) * size, z - 0.330 * size) for c in (a, b)], 0.0058 * size, "ink", 4)
    to.hull([at(x + dx * size, y + dy * size, z + dz * size) for dx, dy, dz in ((-0.026, 0.742, -0.328), (0.026, 0.742, -0.328), (0, 0.712, -0.334), (0, 0.745, -0.30))], "nose")
    disc(to, x, y + 0.575 * size, z - 0.04 * size, 0.205 * size, "apple", 0.045 * size, 28)  # a collar with a bell
    ball(to, x, y + 0.555 * size, z - 0.255 * size, 0.045 * size, "brass", 14)
    for i in range(11):  # the tail lies round it
        a = math.radians(-20 - i * 11)
        ball(to, x + (0.30 + 0.12 * math.cos(a) - 0.030 * i * (i > 6) * 0.6) * size, y + 0.065 * size, z + (0.02 + 0.36 * math.sin(a)) * size,
             (0.062 - 0.001 * i) * size, "fur2" if i < 8 else "fur", 12)


def cat_found():
    """Behind the market, beside the sheet that asks for it."""
    to = Solid()
    block(to, (-3, 3), (0, 4), (0.75, 0.9), "plaster")
    for row in range(7):
        x = -2.4 + 0.16 * (row % 2)
        while x < 2.4:
            soft(to, (x, x + 0.30), (row * 0.125, row * 0.125 + 0.113), (0.70, 0.80), random.choice(("plaster2", "plaster2", "wood_dark")), 0.008)
            x += 0.315
    slabs(to, "deck1", "deck2", "deck3", "deck2", wide=0.7, deep=0.36)
    box(to, -0.52, 0, 0.05, 0.92, 0.40, 0.58, None, "wood")
    soft(to, (-0.93, -0.11), (0.385, 0.44), (0.02, 0.64), "cloth", 0.02)
    box(to, 0.34, 0, 0.22, 0.56, 0.28, 0.42, "orange_", "plank")
    block(to, (0.13, 0.71), (0.86, 1.60), (0.685, 0.70), "paper")  # the sheet
    words("さがしています", 0.42, 1.485, 0.675, 0.12, "apple", 0.53)
    disc(to, 0.42, 1.18, 0.68, 0.165, "fur2", 0.008, 28, False)
    for side in (-1, 1):
        to.hull([at(0.42 + side * dx, 1.18 + dy, 0.672 - d) for dx, dy in ((0.045, 0.14), (0.155, 0.055), (0.145, 0.235)) for d in (0, 0.006)], "fur2")
        disc(to, 0.42 + side * 0.062, 1.20, 0.668, 0.022, "ink", 0.006, 14, False)
    to.hull([at(0.42 + dx, 1.15 + dy, 0.664 - d) for dx, dy in ((-0.02, 0.012), (0.02, 0.012), (0, -0.012)) for d in (0, 0.004)], "ink")
    for k in range(2):
        block(to, (0.22, 0.62 - 0.1 * k), (0.925 + k * 0.045, 0.942 + k * 0.045), (0.672, 0.69), "slate")
    for x, y in ((0.17, 1.565), (0.67, 1.565)):
        disc(to, x, y, 0.68, 0.016, "blue", 0.015, 10, False)
    lantern(to, -1.02, 1.62, 0.40, 0.15, "orange", 13, 2.4)
    lantern(to, 0.98, 1.80, 0.40, 0.13, "yellow", 9, 2.4)
    to.make("alley")
    own = Solid()
    cat(own, 0, 0, 0, 0.86)
    held(own, -0.50, 0.34, 8, 0.44)
    lamp(-0.6, 1.5, -2.4, 140, (1.0, 0.86, 0.74), 0.4)
    look_at((0.05, 1.15, -6.0), (0.0, 0.74, 0.2), 19, (0.30, 0.26, 0.55), 1.1)


# --- the parade

def paper(*builds):
    """Floats and the street, with looks of their own, which have names that are ours, too."""
    ours = {look: look.name for look in bpy.data.materials}
    for look in ours:
        look.name = "ours"
    parade.colours()
    for build, place in builds:
        whole = parade.Seen()
        build(whole)
        whole.make("paper", smooth=30).location = at(*place)
    for look in set(bpy.data.materials) - set(ours):
        parade.shone(look)
        look.name = "theirs"
    for look, name in ours.items():
        look.name = name


def parade_float():
    """The star is nearly done."""
    paper((parade.star_float, (-0.55, 0, 0)))
    to = Solid()
    block(to, (-6, 6), (-0.2, -0.05), (-8, 4), "ink")
    x = -5.0
    while x < 5:
        wide = random.uniform(0.30, 0.42)
        block(to, (x, x + wide - 0.015), (-0.05, 0), (-8, 3.0), random.choice(("deck1", "deck2", "deck3")))
        block(to, (x, x + wide - 0.012), (0, 8), (2.6 + random.uniform(0, 0.03), 2.8), random.choice(("plank", "plank2", "wood_dark")))
        x += wide
    for x in (-2.9, 0, 2.9):
        block(to, (x - 0.10, x + 0.10), (0, 8), (2.40, 2.60), "wood_dark")
    block(to, (-5, 5), (4.55, 4.75), (2.35, 2.6), "wood_dark")
    for side in (-0.22, 0.22):  # a ladder
        stick(to, (1.62 + side, 0, -1.0), (1.30 + side, 3.5, 0.25), 0.035, "wood", 8)
    for i in range(10):
        t = (i + 0.6) / 10
        stick(to, (1.40 - 0.32 * t, 3.5 * t, -1.0 + 1.25 * t), (1.84 - 0.32 * t, 3.5 * t, -1.0 + 1.25 * t), 0.024, "wood", 6)
    for i, tone_ in enumerate(("apple", "gold", "blue")):  # paint
        x = -2.25 + i * 0.42
        disc(to, x, 0, -1.7 - 0.12 * (i % 2), 0.15, "steel", 0.27, 20)
        disc(to, x, 0.27, -1.7 - 0.12 * (i % 2), 0.135, tone_, 0.012, 20)
    for x in (-1.9, 1.5):
        places.hanging_lamp(to, x, 4.35, 0.6, 8, 190, "green")
    to.make("hall")
    lamp(0, 4.6, -5.0, 420, (1.0, 0.80, 0.60), 0.5)
    somebody(1, 0.45, -1.55, 148, {}, None, (-0.150, -0.260, 1.400, (-1, 0.2, -0.5)), costume="parka", style="pony")
    somebody(4, 1.78, -1.9, -20, {"mouth_smile": 1, "mouth_paku2": 0.5}, (0.170, -0.270, 1.000, (1, 0.2, -0.5)), (-0.170, -0.270, 1.000, (-1, 0.2, -0.5)), costume="parka")
    own = Solid()
    parade.star(own, 0, 1.06, -0.33, 0.28, "star_gold", 0.1)
    held(own, 1.78, -1.9, -20)
    look_at((0.0, 2.7, -12.5), (0.0, 1.95, 0), 25, (0.28, 0.26, 0.50), 1.2)


def band():
    """A march is tried out under the lanterns."""
    heaven("#c7708a", "#8a5a9c", "#51468e", "#2c2f6c")
    to = Solid()
    town(to, 12, 1.4, 3.0, "dusk", 0.28)
    ringed_star(to, 1.55, 2.6, 20, 0.34)
    slabs(to, "deck1", "deck2", "deck3", "deck2")
    block(to, (-2.4, 1.5), (0, 0.24), (-0.75, 2.2), "wood_dark")
    x = -2.4
    while x < 1.5:
        block(to, (x, min(1.5, x + 0.25)), (0.24, 0.27), (-0.80, 2.2), random.choice(("plank", "plank2")))
        x += 0.265
    for x in (-1.95, 1.35):
        stick(to, (x, 0.2, 1.5), (x, 3.4, 1.5), 0.045, "wood", 8)
    for i in range(9):
        t = i / 8
        x, y = -1.95 + 3.3 * t, 2.95 - 0.42 * 4 * t * (1 - t)
        if i < 8:
            s = (i + 1) / 8
            stick(to, (x, y, 1.5), (-1.95 + 3.3 * s, 2.95 - 0.42 * 4 * s * (1 - s), 1.5), 0.010, "ink", 4)
        if 0 < i < 8:
            lantern(to, x, y - 0.20, 1.5, 0.125, ("orange", "blue", "yellow", "pink", "green")[i % 5], 0, y)
    x, y, z = -0.98, 0.78, -0.10  # the great drum
    disc(to, x, y, z, 0.40, "drum", 0.42, 40, False)
    disc(to, x, y, z - 0.42, 0.42, "brass", 0.035, 40, False)
    disc(to, x, y, z - 0.455, 0.375, "skin_", 0.012, 40, False)
    star_on(to, x, y, z - 0.475, 0.21, "orange")
    for side in (-1, 1):
        stick(to, (x + side * 0.30, 0.27, z - 0.30), (x + side * 0.22, y - 0.30, z - 0.2), 0.022, "steel")
    stick(to, (0.52, 0.27, -0.25), (0.52, 1.02, -0.25), 0.016, "steel")  # her notes
    to.hull([at(px, py, pz) for px in (0.30, 0.74) for py, pz in ((1.00, -0.29), (1.30, -0.17), (1.00, -0.27), (1.30, -0.15))], "paper")
    for k in range(4):
        y, z = 1.06 + 0.058 * k, -0.27 + 0.0232 * k
        stick(to, (0.33, y, z), (0.71, y, z), 0.0045, "slate", 4)
        for i in range(4):
            ball(to, 0.38 + 0.09 * i + 0.01 * k, y + 0.014 * ((i * 3 + k) % 3 - 1), z - 0.004, 0.012, "ink", 8)
    to.make("stage")
    lamp(-0.5, 2.4, -3.0, 260, (1.0, 0.80, 0.60), 0.4)
    lamp(0.0, 2.5, 1.0, 60)
    high = 0.27
    somebody(5, -0.98, 0.42, 6, {"mouth_smile": 1, "brow_angry": 0.3}, (0.250, -0.170, 1.300, (1, 0.3, -0.5)), (-0.215, -0.260, 1.160, (-1, 0.3, -0.5)), high, costume="blazer")
    own = Solid()
    for a, b in (((0.255, 1.36, -0.22), (0.10, 1.60, -0.40)), ((-0.215, 1.19, -0.32), (-0.08, 1.02, -0.56))):
        stick(own, a, b, 0.011, "wood", 8)
        ball(own, *b, 0.036, "ceramic", 12)
    held(own, -0.98, 0.42, 6, high)
    somebody(4, -0.12, -0.10, -12, {"mouth_smile": 1, "eyes_smile": 1}, (0.250, -0.205, 1.045, (1, 0.2, -0.6)), (-0.250, -0.205, 1.045, (-1, 0.2, -0.6)), high, costume="cardigan")
    own = Solid()
    for side in (-1, 1):  # an accordion
        soft(own, sorted((side * 0.135, side * 0.215)), (0.93, 1.19), (-0.31, -0.15), "drum", 0.015)
        for i in range(5):
            block(own, sorted((side * 0.145, side * 0.205)), (0.96 + i * 0.042, 0.985 + i * 0.042), (-0.318, -0.30), "paper")
    for i in range(9):
        grow = 0.012 * (i % 2)
        block(own, (-0.135 + i * 0.030, -0.105 + i * 0.030), (0.945 - grow, 1.175 + grow), (-0.295 - grow, -0.16), ("ink", "brass")[i % 2])
    held(own, -0.12, -0.10, -12, high)
    look_at((-0.2, 1.75, -8.6), (-0.26, 1.27, 0), 20, (0.34, 0.28, 0.58), 1.3)


def star_on(to, x, y, z, size, tone_):
    """A flat one."""
    for i in range(5):
        a = math.pi / 2 + 2 * math.pi * i / 5
        to.hull([at(x + r * size * math.cos(a + d), y + r * size * math.sin(a + d), z - h) for r, d in ((1, 0), (0.46, 0.63), (0.46, -0.63), (0, 0)) for h in (0, 0.008)], tone_)


def guide():
    """A post tells the ways, and somebody helps it."""
    heaven("#6a62a8", "#4a4a94", "#2c3274", "#1c2258")
    paper((parade.street, (1.6, 0, 1.5)))
    to = Solid()
    stick(to, (-0.82, 0, -0.6), (-0.82, 2.42, -0.6), 0.05, "wood", 10)
    ball(to, -0.82, 2.46, -0.6, 0.075, "lit", 14)
    for y, tone_, way, text in ((2.06, "orange", 1, "パレード"), (1.66, "book2", -1, "えき"), (1.26, "book3", 1, "ひろば")):
        low, high, end = y - 0.15, y + 0.15, 0.17
        x = -0.82 + way * 0.10
        to.hull([at(x + way * dx, dy, -0.66 - d) for dx, dy in ((-0.56, low), (-0.56, high), (0.50, high), (0.50 + end, y), (0.50, low)) for d in (0, 0.05)], tone_)
        words(text, x - 0.02 * way, y, -0.73, 0.25, "paper", 0.86)
        soft(to, sorted((x - way * 0.56, x + way * 0.50)), (high - 0.005, high + 0.035), (-0.73, -0.64), "snow", 0.012)
    to.hull([at(-0.82 + r * math.cos(a), y, -0.6 + r * math.sin(a)) for r, y in ((0.42, 0.0), (0.28, 0.09), (0.1, 0.14)) for a in (2 * math.pi * i / 16 for i in range(16))], "snow")
    to.make("post")
    lamp(-0.2, 2.2, -3.6, 170, (1.0, 0.88, 0.74), 0.4)
    somebody(3, 0.22, -0.75, -10, {"mouth_smile": 1, "mouth_paku2": 0.6}, (0.110, -0.270, 1.030, (1, 0.2, -0.6)), (-0.300, -0.120, 1.400, (-1, 0.2, -0.4)), costume="parka", style="bob")
    own = Solid()  # a map
    to_map = [at(px, py, pz) for px, pz in ((-0.06, -0.30), (0.12, -0.345), (0.30, -0.30)) for py in (0.98, 1.22)]
    for i in range(2):
        own.hull([p + at(0, 0, d) for p in to_map[i * 2:i * 2 + 4] for d in (0, 0.006)], ("paper", "pillow1")[i])
    for a, b in (((0.00, 1.03, -0.328), (0.07, 1.14, -0.345)), ((0.07, 1.14, -0.345), (0.17, 1.08, -0.345)), ((0.17, 1.08, -0.345), (0.25, 1.17, -0.326))):
        stick(own, a, b, 0.007, "apple", 4)
    held(own, 0.22, -0.75, -10)
    look_at((0.1, 1.75, -8.6), (0.0, 1.22, 0), 23, (0.42, 0.42, 0.80), 1.2)


# --- the two as a whole

def market():
    """Stalls before the station, in the afternoon."""
    heaven("#ffc890", "#f5a884", "#c98aa4", "#7f7fc4", "#5f78c8")
    to = Solid()
    town(to, 16, 2.0, 4.0, "slate", 0.05)
    slabs(to, "stone", "stone2", "stone3")
    block(to, (-2.6, 2.6), (0, 3.1), (6.0, 8.0), "plaster")  # the station
    soft(to, (-2.8, 2.8), (3.1, 3.35), (5.86, 8.1), "roof", 0.05)
    block(to, (-0.85, 0.85), (0, 4.7), (5.8, 7.0), "plaster")
    to.hull([at(x, y, z) for x, y in ((-1.05, 4.7), (1.05, 4.7), (0, 5.6)) for z in (5.6, 7.2)], "roof")
    disc(to, 0, 4.14, 5.78, 0.46, "wood_dark", 0.03, 36, False)
    disc(to, 0, 4.14, 5.75, 0.39, "ceramic", 0.03, 36, False)
    stick(to, (0, 4.14, 5.70), (0, 4.42, 5.70), 0.022, "ink", 4)
    stick(to, (0, 4.14, 5.70), (0.19, 4.21, 5.70), 0.028, "ink", 4)
    block(to, (-0.55, 0.55), (0, 2.2), (5.74, 5.8), "pane")
    block(to, (-0.03, 0.03), (0, 2.2), (5.70, 5.8), "wood_dark")
    board(to, 0, 3.36, 5.68, 1.3, "えき", "book2")
    for x in (-2.1, -1.4, 1.4, 2.1):
        block(to, (x - 0.22, x + 0.22), (1.1, 2.3), (5.96, 6.0), "pane")
    for x, z, tone_, kinds, who in ((-1.15, 0.3, "orange", ("apple", "orange_", "cabbage", "leaf_"), 3), (1.25, 1.6, "blue", ("leaf_", "apple", "cabbage", "orange_"), 6)):
        one = Solid()
        for side in (-0.98, 0.98):
            stick(one, (side, 0, -0.32), (side, 2.0, -0.32), 0.035, "wood")
            stick(one, (side, 0, 0.8), (side, 2.3, 0.8), 0.035, "wood")
        counter(one, 1.0, tone_, 0.70)
        for i, fruit in enumerate(kinds):
            box(one, -0.72 + i * 0.48, 0.70, -0.36, 0.45, 0.13, 0.40, fruit)
        awning(one, 1.14, 2.38, 1.98, 0.9, -0.62, tone_, 8)
        to.add(one, Matrix.Translation(at(x, 0, z)))
        somebody(who, x + 0.15, z + 0.62, -6, {"mouth_smile": 1}, None, (-0.230, -0.130, 1.330, (-1, 0.2, -0.5)) if who == 3 else None, costume="cardigan")
    to.make("market")
    sun((-0.55, 0.60, -0.80), 3.4, (1.0, 0.80, 0.58))
    somebody(1, 0.30, -0.9, 165, {}, costume="blazer", left=(0.10, -0.24, 1.08, (0.9, 0.3, -0.8)))
    look_at((0.15, 2.0, -10.0), (0.05, 1.62, 0), 25.5, (0.62, 0.60, 0.95), 0.9)


def parade_street():
    """The first float comes."""
    heaven("#5a5298", "#3c3f86", "#242a68", "#171c4c")
    paper((parade.street, (2.0, 0, 0)), (parade.boat_float, (-0.7, 0, -0.4)))
    for i, (x, z) in enumerate(((1.95, -0.9), (2.55, 0.2), (-2.9, -1.9), (2.9, -1.8))):
        parade.pictured(os.path.join(HERE, "..", "bundles", parade.FOLDER, "marchers.png"), (1, 4, 6, 2)[i], x, z)
    to = Solid()
    for _ in range(70):  # snow falls
        ball(to, random.uniform(-3.2, 3.2), random.uniform(0.2, 6), random.uniform(-3.4, -2.2), random.uniform(0.016, 0.036), "flake", 6)
    to.make("snow")
    look_at((0.0, 2.9, -14.0), (0.0, 2.05, 0), 25, (0.3, 0.3, 0.6), 1.0)


places.LIT, places.FROM = (0.96, 0.88, 0.92), V((0.40, 0.78, 0.55)).normalized()  # small figures want more of it, and from where we stand
JOBS = {"arb_carry": carry, "arb_stall": stall, "arb_cat": cat_found, "arb_float": parade_float, "arb_band": band, "arb_guide": guide, "arb_market": market, "arb_parade": parade_street}

if __name__ == "__main__":
    asked = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else [""]
    for name, paint in JOBS.items():
        if any(word in name for word in asked):
            random.seed(7)
            bpy.ops.wm.read_factory_settings(use_empty=True)
            lay(TONES)
            paper_lights("orange", "blue", "green", "pink", "yellow")
            paint()
            keep(name)
