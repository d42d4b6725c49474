"""Paints the pictures of all characters from their models, as the game shows them in lists, cards and battles:

    blender -b -t 4 --factory-startup -P content/figures/portraits.py [-- NAME …]

`icon_NAME.png` is her face on her own colour, `chara_NAME.png` she herself down to her hips."""
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)

import bpy  # noqa: E402
from mathutils import Euler, Vector as V  # noqa: E402

import icons  # noqa: E402
from face import make_face  # noqa: E402
from girls import GIRLS, colours, home_body, home_skirt  # noqa: E402
from hair import make_hair  # noqa: E402
from motions import Pose  # noqa: E402
from shapes import to_linear  # noqa: E402
from skeleton import make_rig, set_pose  # noqa: E402

PICTURES = os.path.join(HERE, "..", "pictures")
LIGHT = V((-0.45, -0.75, 0.62)).normalized()  # towards the light
HEAD = V((0, 0.0, 1.235))
DOWN = (0, 17, 0)  # an arm beside her
HIP, UP = (0.190, -0.030, 0.900, (1, 0.3, -0.1)), (0.235, -0.130, 1.265, (0.6, 0.4, -1))  # where a hand rests
# turn of body and head, tilt of the head, what her face does, her left hand and her right one (as if it were the left)
POSES = {"ako": (-16, 8, 5, {"mouth_smile": 1, "mouth_paku2": 0.55}, None, UP),
         "mio": (18, -9, -3, {"mouth_smile": 0.25}, HIP, None),
         "sena": (-20, 10, -6, {"mouth_smile": 1, "brow_angry": 0.5}, HIP, HIP),
         "lila": (15, -6, 7, {"mouth_smile": 0.6}, UP, None)}


def paint(name, look):
    """Two tones and nothing else: the light's side, and the other a little darker."""
    colour = tuple(look.node_tree.nodes["Principled BSDF"].inputs["Base Color"].default_value)
    nodes, links = look.node_tree.nodes, look.node_tree.links
    nodes.clear()
    out = nodes.new("ShaderNodeOutputMaterial")
    if name == "yy_cheek":  # shows only when she blushes
        links.new(nodes.new("ShaderNodeBsdfTransparent").outputs[0], out.inputs[0])
        return
    glow = nodes.new("ShaderNodeEmission")
    links.new(glow.outputs[0], out.inputs[0])
    if name.startswith("yy_"):
        glow.inputs[0].default_value = colour
        return
    where, angle, tones = nodes.new("ShaderNodeNewGeometry"), nodes.new("ShaderNodeVectorMath"), nodes.new("ShaderNodeValToRGB")
    angle.operation = "DOT_PRODUCT"
    angle.inputs[1].default_value = LIGHT
    ramp = tones.color_ramp
    ramp.elements[0].position, ramp.elements[0].color = 0.02, (*[c * s for c, s in zip(colour, (0.60, 0.56, 0.72))], 1)
    ramp.elements[1].position, ramp.elements[1].color = 0.06, colour
    links.new(where.outputs["Normal"], angle.inputs[0])
    links.new(angle.outputs["Value"], tones.inputs[0])
    links.new(tones.outputs[0], glow.inputs[0])


def outline_look():
    """Seen only from behind, so that what stands around a part shows."""
    look = bpy.data.materials.new("outline")
    look.use_nodes = True
    nodes, links = look.node_tree.nodes, look.node_tree.links
    nodes.clear()
    where, line, clear = nodes.new("ShaderNodeNewGeometry"), nodes.new("ShaderNodeEmission"), nodes.new("ShaderNodeBsdfTransparent")
    both, out = nodes.new("ShaderNodeMixShader"), nodes.new("ShaderNodeOutputMaterial")
    line.inputs[0].default_value = (*to_linear((0.20, 0.13, 0.24)), 1)
    links.new(where.outputs["Backfacing"], both.inputs[0])
    links.new(line.outputs[0], both.inputs[1])
    links.new(clear.outputs[0], both.inputs[2])
    links.new(both.outputs[0], out.inputs[0])
    return look


def outlined(thing, look, thick=0.0021):
    thing.data.materials.append(look)
    shell = thing.modifiers.new("outline", "SOLIDIFY")
    shell.thickness, shell.offset, shell.use_flip_normals, shell.use_rim = -thick, -1, True, False
    shell.material_offset = shell.material_offset_rim = 99


def ground(colour, eye):
    """Her own colour with a lighter band across, behind her."""
    for i, (tone, across) in enumerate(((0.62, 3.0), (0.95, 0.20))):
        shape = bpy.data.meshes.new("ground")
        shape.from_pydata([(-2, 0, -across), (2, 0, -across), (2, 0, across), (-2, 0, across)], [], [(0, 1, 2, 3)])
        thing = bpy.data.objects.new("ground", shape)
        bpy.context.scene.collection.objects.link(thing)
        thing.location, thing.rotation_euler = eye + V((0, 1.2 - i * 0.01, 0.02)), (0, math.radians(-32), 0)
        look = bpy.data.materials.new("ground")
        look.use_nodes = True
        look.node_tree.nodes.clear()
        glow, out = look.node_tree.nodes.new("ShaderNodeEmission"), look.node_tree.nodes.new("ShaderNodeOutputMaterial")
        glow.inputs[0].default_value = (*to_linear(tuple(c * tone + (1 - tone) * 0.12 for c in colour)), 1)
        look.node_tree.links.new(glow.outputs[0], out.inputs[0])
        shape.materials.append(look)
        yield thing


def stand(name, girl):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    colours(girl)
    turn, look_aside, tilt, shapes, left, right = POSES[name]
    rig = make_rig(name)
    pose = Pose().arms(DOWN)
    pose.hands = {"L": left, "R": right and (-right[0], *right[1:3], (-right[3][0], *right[3][1:]))}
    set_pose(rig, *pose.solve())
    body = [home_body(girl).make("body", rig), home_skirt(girl).make("skirt", rig)]
    face = make_face(girl, 2).make("face")
    hair = make_hair(girl["style"], 2)[0].make("hair")
    for shape, weight in shapes.items():
        face.data.shape_keys.key_blocks[shape].value = weight
    whole = bpy.data.objects.new("whole", None)
    neck = bpy.data.objects.new("neck", None)
    for thing in (whole, neck):
        bpy.context.scene.collection.objects.link(thing)
    rig.parent = whole
    neck.parent, neck.location = whole, HEAD
    for thing in (face, hair):
        thing.parent, thing.location = neck, -HEAD
    neck.rotation_euler = Euler((math.radians(2), math.radians(tilt), math.radians(look_aside)))
    whole.rotation_euler = (0, 0, math.radians(turn))
    for each, look in list(bpy.data.materials.items()):
        paint(each, look)
    line = outline_look()
    for thing in (*body, hair):
        outlined(thing, line)
    outlined(face, line, 0.0016)


def camera(at, height, size, tall):
    scene = bpy.context.scene
    eye = scene.camera or bpy.data.objects.new("eye", bpy.data.cameras.new("eye"))
    if not scene.camera:
        scene.collection.objects.link(eye)
        scene.camera = eye
    eye.data.lens_unit, eye.data.sensor_fit, eye.data.angle = "FOV", "VERTICAL", math.radians(16)
    eye.location = V(at) + V((0, -height / 2 / math.tan(math.radians(8)), 0.04))
    eye.rotation_euler = (math.radians(90) - 0.02, 0, 0)
    render = scene.render
    render.engine, scene.cycles.samples, scene.cycles.use_denoising = "CYCLES", 48, False
    scene.cycles.transparent_max_bounces = 16
    scene.view_settings.view_transform = "Standard"
    render.film_transparent, render.dither_intensity = True, 0
    render.resolution_x, render.resolution_y, render.resolution_percentage = size, tall, 100
    render.image_settings.color_mode, render.image_settings.compression = "RGBA", 90


def save(name):
    bpy.context.scene.render.filepath = os.path.join(PICTURES, name + ".png")
    bpy.ops.render.render(write_still=True)


def paint_things(words):
    for icon, bundle, rare in icons.things():
        if words and not any(word in icon for word in words):
            continue
        place, old = icons.place_of(icon)
        icons.paint_thing(bundle, rare, sys.modules[__name__])
        save(place)
        if old and old.endswith(".svg"):
            os.remove(old)


if __name__ == "__main__":
    paint_things(sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else [])
