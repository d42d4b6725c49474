"""Paints the places that lie behind pages and windows:

    blender -b -t 2 --factory-startup -P content/figures/places.py [-- [wide] NAME …]

Lists lie over them, down to 1025 of 1280. Only between the two buttons at the very bottom does every page leave room for a
face; in a window she can stand beside its buttons. What is bright goes to the rims, or it shines through between tiles.

Wide windows have wide ones. There the page stands in the middle, before nothing but a wall, and what matters beside it.
Nobody is in them but who leads the party."""
import math
import os
import random
import subprocess
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "..", "stages")]

import bpy  # noqa: E402
from mathutils import Matrix, Vector as V  # noqa: E402

import gear  # noqa: E402
import portraits  # noqa: E402
import weapons  # noqa: E402
from girls import GIRLS, colours, home_body, home_skirt  # noqa: E402
from lounge import at, block, books, disc, plant, radio, soft, stick, string  # noqa: E402
from motions import Pose  # noqa: E402
from solid import Solid, linear  # noqa: E402

TONES = dict(
    floor1="#5a4a66", floor2="#54455f", floor3="#604f6d", wall="#4a5480", panel="#3f4870", frame="#77719c", beam="#4a3d5c",
    wood="#94694f", wood_dark="#6d4d42", steel="#7c88aa", black="#232945", cork="#a3764f", paper="#f2ead8", card="#ffd890",
    screen="#86e2ff!", dial="#ffcf80!", bulb="#ffd89a!", star="#ffe3b0!", ring="#ff9d5c!", glow="#ff8a3d!", leaf="#417a6c", leaf2="#33635d",
    pot="#8a80a8", orange="#ff8a3d", blue="#6fd0ff", green="#62d9a0", pink="#ff6f9d", yellow="#ffd35a", pillow1="#b7a9c4",
    book1="#b2566f", book2="#4e74b0", book3="#4d9c86", book4="#d0a45a", cloth="#c4493a", cloth2="#f1e4cf", sofa="#b85d38",
    sky1="#1b2148!", sky2="#3b2f63!", sky3="#7d4a72!", sky4="#c96d62!", town="#171b3a", town2="#252b52", pane="#ffc46e!")


isWide = False  # what is being painted
SIDE = 2.2  # from the middle to that of what a page leaves free beside it


def furnish(*things, rims=0):
    """In the middle stands the first one. In a wide picture it stands on the right, and the last one on the left; so in an
    upright one whose middle stays empty, so far from it that only their edges are seen."""
    side = SIDE if isWide else rims
    for x, thing in ((side, things[0]), (-side, things[-1])) if side else ((0, things[0]),):
        known, to = set(bpy.data.objects), Solid()
        thing(to)
        to.make("things")
        for made in set(bpy.data.objects) - known:
            made.location.x += at(x, 0, 0).x


def lay(tones=TONES):
    for name, colour in tones.items():
        look = bpy.data.materials.new(name)
        look.use_nodes = True
        look.node_tree.nodes.clear()
        kind = "ShaderNodeEmission" if colour.endswith("!") else "ShaderNodeBsdfDiffuse"
        shine, out = look.node_tree.nodes.new(kind), look.node_tree.nodes.new("ShaderNodeOutputMaterial")
        shine.inputs[0].default_value = linear(colour[:7])
        look.node_tree.links.new(shine.outputs[0], out.inputs[0])


def sky(to, x, y, z):
    """The evening between the edges told, without steps, with the clouds that stories have."""
    tones = [linear(TONES[name][:7]) for name in ("sky4", "sky3", "sky2", "sky1")]
    steps = 48
    for i in range(steps):
        k, share = divmod(3 * (i / (steps - 1)) ** 0.8 * 0.9999, 1)
        look = bpy.data.materials.new(f"sky_{i}")
        look.use_nodes = True
        look.node_tree.nodes.clear()
        shine, out = look.node_tree.nodes.new("ShaderNodeEmission"), look.node_tree.nodes.new("ShaderNodeOutputMaterial")
        shine.inputs[0].default_value = [a + (b - a) * share for a, b in zip(tones[int(k)], tones[int(k) + 1])]
        look.node_tree.links.new(shine.outputs[0], out.inputs[0])
        low, high = (y[0] + (y[1] - y[0]) * (i + d) / steps for d in (0, 1))
        block(to, x, (low, high), (z, z + 0.02), look.name)


def clouds(x, y, z, wide, strength):
    """Their middle, and how wide the picture is."""
    bpy.ops.mesh.primitive_plane_add(size=1, location=at(x, y, z), rotation=(math.radians(90), 0, math.pi))
    plane = bpy.context.object
    plane.scale = (wide, wide * 332 / 1024, 1)
    look = bpy.data.materials.new("clouds")
    look.use_nodes = True
    nodes, links = look.node_tree.nodes, look.node_tree.links
    nodes.clear()
    picture, shine, clear, mix, out = (nodes.new("ShaderNode" + kind) for kind in ("TexImage", "Emission", "BsdfTransparent", "MixShader", "OutputMaterial"))
    picture.image = bpy.data.images.load(os.path.join(HERE, "..", "bundles", "layouterAssets", "roof", "clouds.png"))
    shine.inputs[1].default_value = strength
    for a, b in ((picture.outputs[0], shine.inputs[0]), (picture.outputs[1], mix.inputs[0]), (clear.outputs[0], mix.inputs[1]),
                 (shine.outputs[0], mix.inputs[2]), (mix.outputs[0], out.inputs[0])):
        links.new(a, b)
    plane.data.materials.append(look)


def ringed_star(to, x, y, z, size):
    disc(to, x, y, z, size, "star", 0.02, 48, False)
    for i in range(60):
        a, b = (2 * math.pi * (i + d) / 60 for d in (0, 1.05))
        deep = 0.01 if 0 < a < math.pi else 0.05  # its far half lies behind the star
        to.hull([at(x + r * size * (math.cos(c) + 0.10 * math.sin(c)), y + r * size * (0.26 * math.sin(c) - 0.28 * math.cos(c)), z - deep + d)
                 for r in (1.54, 1.84) for c in (a, b) for d in (0, 0.01)],
                "ring")


def lamp(x, y, z, watts, colour=(1.0, 0.72, 0.42), size=0.12):
    data = bpy.data.lights.new("lamp", "POINT")
    data.energy, data.color, data.shadow_soft_size = watts, colour, size
    thing = bpy.data.objects.new("lamp", data)
    bpy.context.scene.collection.objects.link(thing)
    thing.location = at(x, y, z)


def hanging_lamp(to, x, y, z, top, watts, tone="orange"):
    stick(to, (x, y + 0.12, z), (x, top, z), 0.008, "black")
    to.hull([at(x + r * math.cos(a), y + h, z + r * math.sin(a)) for r, h in ((0.06, 0.16), (0.21, 0.02), (0.21, 0.0))
             for a in (2 * math.pi * i / 16 for i in range(16))], tone)
    disc(to, x, y - 0.02, z, 0.15, "bulb", 0.02, 16)
    lamp(x, y - 0.16, z, watts)


def header():
    """So much higher a lamp hangs in an upright picture that is seen from 2.5 m: a title would lie over it."""
    return 0 if isWide else 0.5


LIT, FROM = (0.80, 0.74, 0.88), portraits.LIGHT  # what the evening's light leaves of her colours, and where it is


def by_lamp(known):
    """Paints what has come since, in the evening's light. Others may use its names then."""
    for look in set(bpy.data.materials) - known:
        colour = look.node_tree.nodes["Principled BSDF"].inputs["Base Color"]
        colour.default_value = (*[c * d for c, d in zip(colour.default_value, LIT)], 1)
        portraits.paint(look.name, look, FROM)
        look.name = "known"


def girl(name, x, z, turn, turns, shapes, left=None, right=None, y=0.0, hers=None):
    """Stands there and looks to us, turned so far to her left. Who has only borrowed that name tells her own looks."""
    known = set(bpy.data.materials)
    hers = hers or GIRLS[name]
    colours(hers)
    told = Pose(left_foot=(0.01, 0, 0, 0, 9), right_foot=(-0.014, 0.016, 0, 0, -13)).arms((0, 17, 0))
    told.hands = {"L": left, "R": right}
    since = set(bpy.data.objects)
    rig = portraits.dressed(name, hers, told, [home_body(hers), home_skirt(hers)], (turn, *turns), shapes)
    rig.parent.rotation_euler.z += math.pi  # the room's camera stands behind what figures call ahead
    rig.parent.location = at(x, y, z)
    by_lamp(known)
    line = portraits.outline_look()
    for thing in set(bpy.data.objects) - since:
        if thing.type == "MESH":
            portraits.outlined(thing, line, 0.004)


def room(deep=1.3, high=4.6, wall="wall"):
    """A high narrow one, as its picture is, or a hall."""
    to, half = Solid(), 5.4 if isWide else 1.9
    block(to, (-half, half), (-0.12, -0.06), (-5, deep), "black")
    x = -half
    while x < half:
        wide = random.uniform(0.20, 0.27)
        block(to, (x, x + wide - 0.01), (-0.05, 0), (-5, deep), random.choice(["floor1", "floor2", "floor3"]))
        x += wide
    block(to, (-half, half), (-0.05, high), (deep, deep + 0.1), wall)
    block(to, (-half, half), (0, 0.72), (deep - 0.03, deep), "panel")
    block(to, (-half, half), (0.72, 0.78), (deep - 0.06, deep), "frame")
    for side in (-1, 1):
        block(to, sorted((side * half, side * (half + 0.1))), (-0.05, high), (-5, deep), wall)
    for z in (-1.8, -0.4, 0.9):
        block(to, (-half, half), (high - 0.24, high), (z, z + 0.16), "beam")
    to.make("room")


def look_from(height, down):
    scene = bpy.context.scene
    eye = bpy.data.objects.new("eye", bpy.data.cameras.new("eye"))
    scene.collection.objects.link(eye)
    scene.camera = eye
    eye.data.lens_unit, eye.data.sensor_fit, eye.data.angle = "FOV", "VERTICAL", math.radians(27 if isWide else 39)
    eye.location = at(0, 1.6 if isWide else height, -6.6)
    eye.rotation_euler = (math.radians(90 - (0 if isWide else down)), 0, math.pi)
    world = scene.world = bpy.data.worlds.new("evening")
    world.use_nodes = True
    world.node_tree.nodes["Background"].inputs[0].default_value = (0.10, 0.14, 0.34, 1)
    world.node_tree.nodes["Background"].inputs[1].default_value = 0.9
    scene.render.engine, scene.cycles.use_denoising = "CYCLES", False
    scene.cycles.transparent_max_bounces, scene.cycles.max_bounces = 16, 4
    scene.view_settings.view_transform = "Standard"


def taken(name, samples=72, isAlone=False):
    """The file with what is there now, or with nothing behind it."""
    render = bpy.context.scene.render
    bpy.context.scene.cycles.samples, render.film_transparent = samples, isAlone
    render.resolution_x, render.resolution_y = (2048, 878) if isWide else (720, 1560)
    render.resolution_percentage = 100
    render.image_settings.color_mode, render.image_settings.compression = "RGBA" if isAlone else "RGB", 90
    render.dither_intensity = 0
    render.filepath = os.path.join(bpy.app.tempdir, name + ".png")
    bpy.ops.render.render(write_still=True)
    return render.filepath


PAGE, WINDOW = (0.48, 0.2), (0.68, 0.08)  # where the light begins below their lists, and over how much of the height it grows


def keep(name, files, light=None, folder="bundles/pageAssets/backdrops"):
    """Somebody may stand before the first one. Lists of upright pages lie over a dark wall, and so do those of windows where
    she stands below; all other windows darken their pictures by themselves."""
    calm = "format=gbrp,removegrain=4:4:4,nlmeans=s=3:p=5:r=9" + ("[r];[r][1]overlay=format=gbrp" if len(files) > 1 else "")
    if light and not isWide:
        from_, over = light
        calm += ",geq=" + ":".join(f"{c}='min(255,{c}(X,Y)*({dark}+{1.12 - dark}*clip((Y/H-{from_})/{over},0,1)))'" for c, dark in (("r", 0.46), ("g", 0.50), ("b", 0.62)))
    few = "split[a][b];[a]palettegen=max_colors=192:reserve_transparent=0[p];[b][p]paletteuse=dither=none"
    subprocess.run(["ffmpeg", "-v", "error", "-y", *(word for file in files for word in ("-i", file)), "-filter_complex", f"[0]{calm},{few}", "-pix_fmt", "pal8", "-compression_level", "9",  # everybody fetches them
                    os.path.join(HERE, "..", *(("pictures/places", "bg1_wide_" + name) if isWide else (folder, name))) + ".png"], check=True)


def shot(name, height=2.0, down=2.0, light=None):
    look_from(height, down)
    keep(name, [taken(name)], light)


# Who leads the party plans the evening. Turn, turn and tilt of the head, face, and her hands
LEADERS = {"ako": (4, (-2, 3), {"mouth_smile": 1}, None, None),
           "mio": (-8, (6, -3), {"mouth_smile": 0.35}, None, (-0.040, -0.172, 1.185, (-0.9, 0.2, -0.9))),
           "sena": (10, (-6, -6), {"mouth_smile": 1, "mouth_paku2": 0.6, "brow_angry": 0.3}, (0.222, -0.140, 1.262, (0.1, 0.5, -1)), None),
           "lila": (-6, (4, 6), {"mouth_smile": 0.8}, (0.030, -0.160, 1.130, (0.9, 0.2, -0.8)), None)}


def town_map(to):
    """With a thread from fire to fire."""
    hanging_lamp(to, 0.0, 3.62 + header(), -0.2, 4.6, 95)
    block(to, (-1.15, 1.15), (1.55, 3.30), (1.24, 1.30), "wood")
    block(to, (-1.08, 1.08), (1.62, 3.23), (1.22, 1.26), "cork")
    for x, y, w, h, tone in ((-0.96, 1.74, 1.40, 1.32, "paper"), (0.52, 2.62, 0.44, 0.52, "card"), (0.54, 1.74, 0.40, 0.30, "paper"), (0.56, 2.16, 0.36, 0.34, "pillow1")):
        block(to, (x, x + w), (y, y + h), (1.20, 1.24), tone)
    for i in range(6):  # streets and houses
        for k in range(6):
            if (i, k) in ((2, 3), (4, 1)):
                continue
            x, y = -0.90 + i * 0.222, 1.80 + k * 0.208
            block(to, (x, x + random.uniform(0.12, 0.19)), (y, y + random.uniform(0.10, 0.17)), (1.19, 1.21), random.choice(["book2", "steel", "book3", "steel"]))
    pins = [(-0.80, 1.96, "green"), (-0.38, 2.32, "green"), (-0.62, 2.76, "green"), (0.08, 2.60, "glow"), (0.28, 2.06, "glow")]
    for (x, y, tone), after in zip(pins, pins[1:] + [None]):
        disc(to, x, y, 1.17, 0.042, tone, 0.02, 14, False)
        if after:
            stick(to, (x, y, 1.155), (after[0], after[1], 1.155), 0.009, "cloth", 4)
    for x in (-1.0, 0.95):  # a table with what one takes along
        stick(to, (x, 0, -0.1), (x, 0.74, -0.1), 0.03, "wood_dark")
        stick(to, (x, 0, 0.5), (x, 0.74, 0.5), 0.03, "wood_dark")
    soft(to, (-1.12, 1.08), (0.74, 0.80), (-0.2, 0.62), "wood", 0.02)
    radio(to, -0.95, 0.80, 0.15, "book1", 0.44)
    books(to, 0.30, 0.80, 0.25, 6)
    block(to, (-0.35, 0.15), (0.80, 0.812), (-0.12, 0.22), "paper")
    disc(to, 0.78, 0.80, 0.02, 0.05, "orange", 0.12, 14)


def lookout(to):
    hanging_lamp(to, 0.0, 3.62, -0.2, 4.6, 70)
    evening(to, 1.62, -0.59)
    soft(to, (-1.2, 1.2), (0.0, 0.62), (0.45, 1.15), "wood", 0.02)
    radio(to, -1.05, 0.62, 0.65, "book3", 0.44)
    books(to, 0.45, 0.62, 0.75, 8)


def headquarters():
    """Each of the four before the map. Only Ako's upright picture comes with the pages."""
    room()
    furnish(town_map, lookout)
    look_from(2.5, 2.0)
    empty = taken("room", 56)
    for thing in bpy.data.objects:
        thing.hide_render = True
    for leader, (turn, turns, face, left, right) in LEADERS.items():
        known = set(bpy.data.objects)
        if isWide:  # she stands at the left, and looks to the page
            girl(leader, -0.73, -3.60, turn + 16, turns, face, left, right, y=0.435)
        else:
            girl(leader, 0.0, -2.20, turn, turns, face, left, right)
        files = [empty, taken(leader, 24, True)]
        if leader == "ako" and not isWide:
            keep("headquarters", files, PAGE)
        elif isWide:
            keep("headquarters_" + leader, files)
        else:
            keep("bg1_headquarters_" + leader, files, PAGE, "pictures/quest")
        for thing in set(bpy.data.objects) - known:
            thing.hide_render = True


def cards(to):
    hanging_lamp(to, -0.55, 3.70 + header(), -0.1, 4.6, 62, "pink")
    hanging_lamp(to, 0.62, 3.52 + header(), -0.1, 4.6, 46, "pink")
    block(to, (-1.24, 1.24), (0.92, 3.34), (1.22, 1.28), "wood")
    block(to, (-1.17, 1.17), (0.99, 3.27), (1.20, 1.24), "cork")
    for row in range(5):
        for column in range(4):
            x, y = -1.04 + column * 0.535 + random.uniform(-0.02, 0.02), 2.86 - row * 0.445 + random.uniform(-0.02, 0.02)
            tone = ("paper", "card", "paper", "pillow1")[(row + column * 3) % 4]
            block(to, (x, x + 0.42), (y, y + 0.32), (1.18, 1.22), tone)
            disc(to, x + 0.21, y + 0.30, 1.17, 0.024, random.choice(["orange", "blue", "green", "pink"]), 0.02, 10, False)
            for line in range(2):
                block(to, (x + 0.04, x + 0.24 - line * 0.05), (y + 0.19 - line * 0.07, y + 0.21 - line * 0.07), (1.17, 1.19), "steel")
            if (row * 4 + column) % 3 != 2:
                stick(to, (x + 0.27, y + 0.13, 1.165), (x + 0.31, y + 0.08, 1.165), 0.013, "green", 4)
                stick(to, (x + 0.31, y + 0.08, 1.165), (x + 0.385, y + 0.19, 1.165), 0.013, "green", 4)
    soft(to, (-1.25, -0.35), (0, 0.52), (0.30, 0.95), "wood", 0.02)
    for i in range(3):  # presents for who has done it
        x = -1.16 + i * 0.28
        soft(to, (x, x + 0.23), (0.52, 0.52 + 0.16 + 0.05 * (i % 2)), (0.40, 0.62), ("cloth", "book2", "book3")[i], 0.01)
        block(to, (x + 0.10, x + 0.13), (0.52, 0.69 + 0.05 * (i % 2)), (0.395, 0.63), "card")


def noticeboard():
    """What is to be done stands on cards, and Lila counts."""
    room(wall="panel")
    furnish(cards)
    if not isWide:
        girl("lila", 0.53, -2.20, 14, (-8, 6), {"mouth_smile": 0.8}, (0.235, -0.130, 1.265, (0.6, 0.4, -1)), None)
        lamp(0.85, 2.1, -1.2, 40)
    shot("noticeboard", 2.5, light=WINDOW)


def desk(to, half):
    soft(to, (-half, half), (0.0, 0.86), (-0.75, -0.30), "wood", 0.02)
    soft(to, (-half - 0.07, half + 0.07), (0.84, 0.92), (-0.82, -0.24), "frame", 0.015)
    for i in range(round(half / 0.16)):
        block(to, (-half + 0.05 + i * 0.32, -half + 0.30 + i * 0.32), (0.10, 0.74), (-0.77, -0.74), "wood_dark")


def counter(to):
    for i in range(10):  # an awning
        x = -1.5 + i * 0.30
        to.hull([at(a, y, z) for a in (x, x + 0.30) for y, z in ((3.95, 0.5), (3.93, 0.5), (3.52, -0.45), (3.50, -0.45))], "cloth" if i % 2 else "cloth2")
        to.hull([at(x + 0.15 + 0.15 * math.cos(a), 3.51 + min(0, 0.12 * math.sin(a)), -0.45 - d) for a in (math.pi * k / 6 for k in range(6, 13)) for d in (0, 0.01)],
                "cloth" if i % 2 else "cloth2")
    for x in (-0.72, 0.72):
        hanging_lamp(to, x, 2.98, -0.15, 3.62, 46, "green")
    for level in range(4):
        y = 1.16 + level * 0.52
        block(to, (-1.5, 1.5), (y - 0.04, y), (0.88, 1.3), "wood")
        x = -1.34
        while x < 1.24:
            kind = random.randrange(4)
            if kind == 0:
                soft(to, (x, x + 0.24), (y, y + random.uniform(0.18, 0.30)), (0.95, 1.2), random.choice(["book1", "book2", "book3", "book4"]), 0.012)
                x += 0.30
            elif kind == 1:  # bottles of light
                for i in range(2):
                    disc(to, x + 0.07 + i * 0.13, y, 1.0, 0.05, "pot", 0.05, 12)
                    disc(to, x + 0.07 + i * 0.13, y + 0.05, 1.0, 0.046, random.choice(["screen", "dial", "ring"]), 0.11, 12)
                    disc(to, x + 0.07 + i * 0.13, y + 0.16, 1.0, 0.026, "wood", 0.06, 10)
                x += 0.31
            elif kind == 2:
                radio(to, x, y, 0.98, random.choice(["book1", "book3", "pot"]), 0.32)
                x += 0.42
            else:
                to.diamond(at(x + 0.10, y + 0.15, 1.0), 0.085, 0.14, random.choice(["blue", "pink", "yellow"]))
                x += 0.25
    if not isWide:
        desk(to, 1.45)
    soft(to, (-0.98, -0.60), (0.92, 1.14), (-0.68, -0.42), "steel", 0.03)  # the till
    block(to, (-0.92, -0.66), (1.03, 1.10), (-0.69, -0.66), "screen")
    to.diamond(at(0.86, 1.05, -0.55), 0.09, 0.13, "blue")
    to.diamond(at(1.05, 1.01, -0.50), 0.06, 0.09, "pink")


def store():
    """Sena's turn at the counter."""
    room(wall="wood_dark")
    furnish(counter)
    if isWide:  # one from wall to wall
        to = Solid()
        desk(to, 5.2)
        to.make("desk")
    else:
        girl("sena", 0.53, -2.20, 12, (-8, -5), {"mouth_smile": 1, "eyes_smile": 1}, (0.22, -0.20, 0.95, (1, 0.3, -0.4)), (-0.225, -0.120, 1.280, (-0.8, 0.2, -0.8)))
        lamp(0.85, 2.1, -1.2, 40)
    shot("store", 2.5, light=WINDOW)


def evening(to, low, moon=0.42):
    """A window, from there up."""
    high = low + 1.44
    block(to, (-0.95, 0.95), (low, high), (1.20, 1.29), "frame")
    sky(to, (-0.88, 0.88), (low + 0.07, high - 0.05), 1.195)
    clouds(0, low + 0.74, 1.19, 1.76, 0.5)
    x = -0.88
    while x < 0.80:  # roofs before the evening
        wide, tall = random.uniform(0.10, 0.22), random.uniform(0.10, 0.42)
        block(to, (x, min(0.88, x + wide)), (low + 0.07, low + 0.07 + tall), (1.15, 1.19), "town")
        x += wide
    if moon:
        ringed_star(to, moon, low + 1.02, 1.185, 0.11)
    for x in (-0.30, 0.30):
        block(to, (x - 0.02, x + 0.02), (low + 0.07, high - 0.05), (1.12, 1.16), "frame")


def sets(to, moon=None):
    evening(to, 2.04 if isWide else 2.28, moon)
    for row, (y, z) in enumerate(((0.80, 0.62), (1.26, 0.78), (1.66, 0.92))):  # sets upon sets
        x = -1.42
        while x < 1.25:
            wide = random.uniform(0.34, 0.58)
            tall = (0.44, 0.38, 0.36)[row]
            soft(to, (x, x + wide - 0.02), (y, y + tall), (z, z + 0.4), random.choice(["book2", "black", "steel", "pot", "book1"]), 0.015)
            kind = random.randrange(3)
            if kind == 0:
                block(to, (x + 0.05, x + wide - 0.07), (y + tall * 0.45, y + tall * 0.82), (z - 0.01, z + 0.02), "screen")
            elif kind == 1:
                disc(to, x + wide * 0.5, y + tall * 0.55, z - 0.01, tall * 0.26, "dial", 0.02, 20, False)
                stick(to, (x + wide * 0.5, y + tall * 0.55, z - 0.02), (x + wide * 0.6, y + tall * 0.74, z - 0.02), 0.007, "black", 4)
            else:
                for k in range(5):
                    block(to, (x + 0.05, x + wide - 0.07), (y + 0.09 + k * 0.05, y + 0.11 + k * 0.05), (z - 0.01, z + 0.02), "wood_dark")
            for k in range(3):
                disc(to, x + 0.08 + k * 0.08, y + 0.07, z - 0.01, 0.020, ("glow", "screen", "paper")[k], 0.02, 10, False)
            x += wide
    soft(to, (-1.5, 1.5), (0.72, 0.80), (0.05, 1.1), "wood", 0.02)
    for x in (-1.40, 1.40):
        stick(to, (x, 0, 0.2), (x, 0.74, 0.2), 0.03, "wood_dark")
    stick(to, (-1.02, 0.80, 0.20), (-0.92, 1.22, 0.16), 0.010, "steel")
    to.hull([at(-0.92 + r * math.cos(a), y, 0.10 + r * math.sin(a)) for r, y in ((0.05, 1.28), (0.13, 1.18)) for a in (2 * math.pi * i / 12 for i in range(12))], "blue")
    lamp(-0.92, 1.12, -0.02, 16)
    lamp(0.0, 2.1, -0.6, 34, (0.50, 0.78, 1.0))
    lamp(0.9, 2.4, -2.0, 30, (0.62, 0.74, 1.0), 0.3)


def her_place(to):
    sets(to, 0.42)
    x, z = 0.06 if isWide else 0.74, -0.85  # her chair, with her headphones over its back, beside a window's buttons
    for i in range(5):
        a = 2 * math.pi * (i + 0.3) / 5
        stick(to, (x, 0.10, z), (x + 0.30 * math.cos(a), 0.05, z + 0.30 * math.sin(a)), 0.022, "steel")
    stick(to, (x, 0.10, z), (x, 0.46, z), 0.03, "steel")
    soft(to, (x - 0.26, x + 0.26), (0.46, 0.55), (z - 0.25, z + 0.25), "blue", 0.04)
    stick(to, (x, 0.50, z - 0.24), (x, 0.74, z - 0.29), 0.024, "steel")
    soft(to, (x - 0.23, x + 0.23), (0.70, 1.12), (z - 0.32, z - 0.24), "blue", 0.035)
    for i in range(14):
        a, b = (math.pi * k / 14 for k in (i, i + 1))
        stick(to, *[(x + 0.02 + 0.125 * math.cos(c), 1.03 + 0.13 * math.sin(c), z - 0.35) for c in (a, b)], 0.014, "black")
    for side in (-1, 1):
        disc(to, x + 0.02 + side * 0.125, 0.99, z - 0.33, 0.062, "black", 0.06, 20, False)
    for i, tone in enumerate(("orange", "blue", "green", "pink")):  # four cups, and one is hers
        disc(to, -0.52 + i * 0.115, 0.80, 0.16 + 0.03 * (i % 2), 0.040, tone, 0.085, 16)


def radio_room():
    """Where Mio listens to who is on the air tonight. Four players and their buttons leave no room for a face: she has just got up."""
    room()
    furnish(her_place, sets)
    shot("radio_room")


def rooftop():
    """Where they meet before they go."""
    to = Solid()
    half = 6 if isWide else 1.8
    sky(to, (-12, 12), (-0.6, 8 if isWide else 12), 12)
    for x in (-17.6, -2.6, 12.4) if isWide else (-1.2,):  # they go on where they end
        clouds(x, 3.9 if isWide else 4.6, 11.7, 15, 0.42)
    block(to, (-half - 0.1, half + 0.1), (-0.12, -0.06), (-5, 2.6), "black")
    ringed_star(to, *((4.95, 4.2, 11.6, 0.42) if isWide else (1.05, 7.02, 11.6, 0.5)))
    for z, low, high in ((11, 0.6, 3.0), (8, -0.2, 1.7)):
        x = -12 if isWide else -6
        while x < (12 if isWide else 6):
            wide = random.uniform(0.4, 0.9)
            top = random.uniform(low, high)
            block(to, (x, x + wide), (-3, top), (z, z + 0.4), "town")
            for k in range(11):
                for i in range(int((wide - 0.08) / 0.13)):
                    a = x + 0.07 + i * 0.13
                    block(to, (a, a + 0.06), (top - 0.25 - k * 0.2, top - 0.15 - k * 0.2), (z - 0.03, z), "pane" if random.random() < 0.16 else "town2")
            x += wide + random.uniform(0, 0.1)
    for i in range(round(half / 0.3)):
        for k in range(12):
            block(to, (-half + i * 0.6, -half + 0.585 + i * 0.6), (-0.05, 0), (-4.6 + k * 0.6, -4.015 + k * 0.6), ("floor1", "floor2", "floor3")[(i * 2 + k) % 3])
    for y in (0.55, 1.05):
        stick(to, (-half - 1.2, y, 2.3), (half + 1.2, y, 2.3), 0.022, "steel")
    for i in range(round(half * 4) + 2):
        stick(to, (-half - 0.2 + i * 0.5, 0, 2.3), (-half - 0.2 + i * 0.5, 1.05, 2.3), 0.016, "steel")
    x = -2.1 if isWide else -0.98
    stick(to, (x, 0, 1.7), (x, 4.6, 1.7), 0.028, "steel")  # the house's aerial
    for y, wide in ((2.9, 0.42), (3.4, 0.34), (3.9, 0.26), (4.4, 0.16)):
        stick(to, (x - wide, y, 1.7), (x + wide, y, 1.7), 0.016, "steel")
    disc(to, x, 4.64, 1.7, 0.05, "glow", 0.08, 12)
    for i in range(-2, 4) if isWide else range(2):  # lamps on a string
        a, b = ((-1.7 + 1.7 * k, 2.62, 1.2) for k in (i, i + 1))
        for k, (x, y, z) in enumerate(string(to, a, b, 0.34, 8, 0.006, "black", 4)):
            if k % 2:
                to.diamond(at(x, y - 0.06, z), 0.034, 0.05, "bulb")
    to.make("roof")
    lamp(0, 2.5, 0.2, 75)
    lamp(1.8, 3.5, -1.5, 60, (1.0, 0.55, 0.45), 0.4)
    shot("rooftop", 1.9, 0.0, (0.5, 0.95))


HOOKS = [("fiw1_frost", -1.02, 2.10, 90), ("fiw1_ember", -0.62, 2.55, 90), ("fiw1_comet", -0.20, 2.02, 90), ("fiw1_thunder", 0.24, 2.42, 90),
         ("fiw1_storm", 0.82, 2.42, 90), ("shw1_shadow", 0.42, 1.62, 0), ("shw1_sunset", -0.72, 1.46, 0), ("shw1_cloud", 0.45, 1.18, 0),
         ("shw1_twins", -0.66, 1.10, 0)]
MORE = [("fiw1_001_01", -1.00, 2.30, 90), ("fiw1_tide", -0.56, 2.50, 90), ("fiw1_calm", -0.12, 2.34, 90), ("fiw1_star", 0.30, 2.50, 90),
        ("fiw1_twig", 0.78, 2.30, 90), ("shw1_roof", 0.44, 1.62, 0), ("shw1_meteor", -0.70, 1.56, 0), ("shw1_001_01", 0.45, 1.16, 0),
        ("fiw1_dawn", -0.66, 1.08, 0)]


def rack(to, hooks=HOOKS):
    hanging_lamp(to, 0.0, 3.74, -0.3, 4.6, 100, "blue")
    block(to, (-1.30, 1.30), (0.86, 3.50), (1.16, 1.28), "wood_dark")
    for i in range(6):
        block(to, (-1.24, 1.24), (0.92 + i * 0.43, 1.32 + i * 0.43), (1.13, 1.20), "wood")
    soft(to, (-1.35, 1.35), (0.0, 0.62), (0.35, 1.1), "steel", 0.02)
    for i in range(4):
        block(to, (-1.29 + i * 0.66, -0.69 + i * 0.66), (0.08, 0.54), (0.33, 0.37), "book2")
        if isWide:
            block(to, (-1.06 + i * 0.66, -0.92 + i * 0.66), (0.38, 0.42), (0.30, 0.34), "dial")
    for bundle, x, y, turn in hooks:
        known = set(bpy.data.materials)
        shape, _, look, *_ = (weapons.SHORT | weapons.LONG)[bundle]
        gear.paint(**look)
        thing = weapons.make(shape).make("weapon")
        by_lamp(known)
        portraits.outlined(thing, portraits.outline_look(), 0.005)
        # it points up, or to the left, with its side to us
        thing.matrix_world = Matrix.Translation(at(x, y, 1.02)) @ Matrix.Rotation(math.radians(-turn), 4, "Y") @ Matrix.Rotation(math.radians(90), 4, "Z")


RIMS = ([("fiw1_calm", -0.94, 2.45, 90)], [("fiw1_001_01", 0.94, 2.45, 90)])  # slim ones: wide ones would be cut by the page


def armoury():
    """Each thing has its hook. Tiles lie over an upright picture, in whose middle is nothing but a wall in a lamp's light."""
    room(wall="panel")
    if isWide:
        furnish(rack, lambda to: rack(to, MORE))
    else:
        furnish(*(lambda to, hooks=hooks: rack(to, hooks) for hooks in RIMS), rims=2.12)
        to = Solid()
        hanging_lamp(to, 0.0, 3.74, -0.3, 4.6, 100, "blue")
        to.make("lamp")
    shot("armoury")


PLACES = {each.__name__: each for each in (headquarters, noticeboard, store, radio_room, rooftop, armoury)}

if __name__ == "__main__":
    told = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []
    isWide = "wide" in told
    for name in [each for each in told if each != "wide"] or PLACES:
        random.seed(7)
        bpy.ops.wm.read_factory_settings(use_empty=True)
        lay()
        PLACES[name]()
