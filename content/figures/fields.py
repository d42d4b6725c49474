"""Paints the icons of the places where they fight, and of the giant, from their models:

    blender -b -t 2 --factory-startup -P content/figures/fields.py [-- WORD …]"""
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)

import numpy  # noqa: E402

numpy.bool = bool  # Debian's importer still asks for it

import bpy  # noqa: E402
from mathutils import Matrix, Vector as V  # noqa: E402

import portraits  # noqa: E402
from shapes import to_linear  # noqa: E402

BUNDLES = os.path.join(HERE, "..", "bundles")
EVENING = ("#ffb37a", "#e0856c", "#7d5a86", "#34406e", "#1a2446")  # from the horizon up
NIGHT = ("#4a66a8", "#34508f", "#1f3366", "#111f45", "#070d1d")
CRATER = ("#ff9a5a", "#a8434e", "#55305a", "#261d40", "#0d0b1e")


def linear(colour):
    return (*to_linear(tuple(int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5))), 1)


def flat(name):
    look = bpy.data.materials.new(name)
    look.use_nodes = True
    look.node_tree.nodes.clear()
    glow, out = look.node_tree.nodes.new("ShaderNodeEmission"), look.node_tree.nodes.new("ShaderNodeOutputMaterial")
    look.node_tree.links.new(glow.outputs[0], out.inputs[0])
    return look, glow


def shape(name, points, faces, colour):
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata(points, [], faces)
    look, glow = flat(name)
    glow.inputs[0].default_value = linear(colour)
    mesh.materials.append(look)
    made = bpy.data.objects.new(name, mesh)
    bpy.context.scene.collection.objects.link(made)
    return made


def sky(eye, far, height, tones, star, size):
    """Bands that run into each other, and the star with its ring: `star` is where it stands, from -1 to 1 across and up."""
    steps, at = 80, [0.0, 0.16, 0.42, 0.72, 1.0]
    for k in range(steps):
        s = k / (steps - 1)
        i = max(i for i in range(4) if at[i] <= s)
        t = (s - at[i]) / (at[i + 1] - at[i])
        a, b = ([int(tones[n][c:c + 2], 16) for c in (1, 3, 5)] for n in (i, i + 1))
        colour = "#" + "".join(f"{round(p + (q - p) * t):02x}" for p, q in zip(a, b))
        low, high = -0.25 * height + 1.25 * height * k / steps, -0.25 * height + 1.25 * height * (k + 1) / steps
        shape("sky", [(eye.x - far, far, low), (eye.x + far, far, low), (eye.x + far, far, high), (eye.x - far, far, high)], [(0, 1, 2, 3)], colour)
    middle, n = V((eye.x + star[0] * height, far - 2, star[1] * height)), 48
    around = [(math.cos(2 * math.pi * i / n), math.sin(2 * math.pi * i / n)) for i in range(n)]
    disc = [tuple(middle + V((c, 0, s)) * size) for c, s in around]
    shape("star", disc, [tuple(range(n))], "#fff1d6")
    tilt = Matrix.Rotation(math.radians(20), 3, "Y")
    ring = [tuple(middle + V((0, -0.5, 0)) + tilt @ V((c * r, 0, s * r * 0.28)) * size) for c, s in around for r in (1.66, 1.86)]
    ahead = [i for i in range(n) if not (0.08 < around[i][1])]  # the rest lies behind it, as far as one sees it
    shape("ring", ring, [(i * 2, i * 2 + 1, (i * 2 + 3) % (2 * n), (i * 2 + 2) % (2 * n)) for i in range(n)
                         if i in ahead or abs(around[i][0]) > 0.56], "#ffe3c0")


def bring(bundle, model):
    before = set(bpy.data.objects)
    bpy.ops.import_scene.gltf(filepath=os.path.join(BUNDLES, bundle, model + ".glb"))
    return [each for each in bpy.data.objects if each not in before and each.parent is None][0]


def look_from(eye, at, angle):
    portraits.camera((0, 0, 0), 1, 192, 192)
    camera = bpy.context.scene.camera
    camera.data.sensor_fit, camera.data.angle, camera.data.clip_end = "VERTICAL", math.radians(angle), 900
    camera.location = eye
    camera.rotation_euler = (V(at) - V(eye)).to_track_quat("-Z", "Y").to_euler()
    bpy.context.scene.render.image_settings.color_mode = "RGB"


def paint_field(bundle, model, turn, tones, eye, at, star, size):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    root = bring(bundle, model)
    root.rotation_mode, root.rotation_euler = "XYZ", (*root.rotation_euler[:2], math.radians(turn))
    for name, material in list(bpy.data.materials.items()):
        isLight = name.split(".")[0] in ("window", "line", "ember", "red", "grass")
        portraits.paint("yy_" + name if isLight else name, material)
    sky(V(eye), 300, 250, tones, star, size)
    look_from(eye, at, 52)


def paint_giant():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    bring("ene1_101", "giant")
    bpy.context.view_layer.update()
    for bundle, model, joint in (("ene1_102", "arm_right", "arm_right"), ("ene1_103", "arm_left", "arm_left"), ("ene1_104", "crown", "crown")):
        place = bpy.data.objects[joint].matrix_world.translation.copy()
        bring(bundle, model).location = place
    for name, material in list(bpy.data.materials.items()):
        portraits.paint("yy_" + name if name.split(".")[0] in ("core", "eye", "seam") else name, material)
    sky(V((0, -30, 6)), 60, 62, CRATER, (-0.33, 0.36), 5.0)
    look_from((3.4, -19, 4.2), (0, 0, 7.2), 34)


WORK = {
    "icon_map_001": lambda: paint_field("stg1_001", "square", 180, EVENING, (0, -42, 9), (0, 60, 20), (0.17, 0.42), 24),
    "icon_map_002": lambda: paint_field("stg1_002", "pier", 180, NIGHT, (0, -42, 9), (0, 60, 20), (-0.12, 0.46), 20),
    "icon_map_003": lambda: paint_field("stg1_003", "crater", 180, CRATER, (0, -42, 9), (0, 60, 20), (-0.15, 0.40), 26),
    "icon_enemy_101": paint_giant,
}
if __name__ == "__main__":
    words = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else [""]
    for name, work in WORK.items():
        if any(word in name for word in words):
            work()
            portraits.save("quest/" + name)
