"""Paints all pictures of the girls, of what they wear and of what they hold, from their models:

    blender -b -t 2 --factory-startup -P content/figures/portraits.py [-- WORD …]

With words, only pictures with one of them in their name. `icon_NAME.png` is a face on its own colour, `icon_NAME_fight.png` the
same in battle, `chara_NAME.png` she herself down to her hips, `cos_NAME.png` a costume. icons.py paints things."""
import copy
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)

import bpy  # noqa: E402
from mathutils import Euler, Matrix, Vector as V  # noqa: E402

import accessories  # noqa: E402
import costumes  # noqa: E402
import gear  # noqa: E402
import icons  # noqa: E402
import palette  # noqa: E402
import weapons  # noqa: E402
from face import make_face  # noqa: E402
from girls import GIRLS, battle_arms, battle_body, battle_legs, colours, home_body, home_skirt  # noqa: E402
from hair import make_hair  # noqa: E402
from motions import Pose, palm  # noqa: E402
from shapes import to_linear  # noqa: E402
from skeleton import JOINTS, make_rig, set_pose  # noqa: E402

PICTURES = os.path.join(HERE, "..", "pictures")
LIGHT = V((-0.45, -0.75, 0.62)).normalized()  # towards the light
BEHIND = V((0.80, 0.20, 0.55)).normalized()  # towards a star behind her, where there is one
HEAD = V((0, 0.0, 1.235))
DOWN = (0, 17, 0)  # an arm beside her
HIP = ()  # a hand on her waist
UP = (0.222, -0.140, 1.262, (0.1, 0.5, -1))
UMBRELLA = (0.215, -0.085, 1.020, (0.7, 0.9, -0.6), palm("L", (-0.4, -0.85, -0.5), (0.5, -0.4, 0.8)))  # its handle
HEART, OPEN = (0.030, -0.150, 1.105, (0.9, 0.2, -0.8)), (0.245, -0.200, 1.075, (0.7, 0.4, -1))
# turn of body and head, tilt of the head, what her face does, her left hand and her right one (as if it were the left)
POSES = {"ako": (-16, 8, 5, {"mouth_smile": 1, "mouth_paku2": 0.55}, None, UP),
         "mio": (18, -9, -3, {"mouth_smile": 0.25}, HIP, None),
         "sena": (-20, 10, -6, {"mouth_smile": 1, "brow_angry": 0.5}, HIP, HIP),
         "lila": (15, -6, 7, {"mouth_smile": 0.6}, UP, None),
         # the same four in other moods, for banners
         "ako_joy": (18, -8, -9, {"mouth_smile": 1, "eyes_smile": 1}, (0.232, -0.090, 1.462, (1, 0.2, -0.3)), HIP),
         "mio_thought": (-20, 12, 7, {"mouth_smile": 0.3, "brow_angry": 0.2}, (0.035, -0.165, 1.215, (0.9, 0.2, -0.9)),
                         (0.045, -0.150, 1.010, (-0.9, 0.2, -0.6))),
         "sena_punch": (16, -8, 6, {"mouth_paku2": 1, "mouth_smile": 0.6, "brow_angry": 0.6}, (0.130, -0.400, 1.200, (1, 0.2, -0.5)), HIP),
         "lila_thanks": (-12, 6, -7, {"mouth_smile": 1, "eyes_smile": 1}, (0.020, -0.160, 1.130, (0.9, 0.2, -0.8)),
                         (0.020, -0.160, 1.130, (0.9, 0.2, -0.8))),
         "ako_wind": (20, -8, -4, {"mouth_smile": 1, "brow_angry": 0.6}, HIP, UP),
         "ako_song": (-14, 4, 6, {"mouth_paku2": 1, "brow_sad": 0.4}, HEART, OPEN),
         "mio_rain": (-16, 8, 5, {"mouth_smile": 0.7}, UMBRELLA, OPEN),
         "mio_midnight": (14, -4, -4, {"mouth_smile": 0.5, "mouth_paku1": 0.6}, UP, HIP),
         "sena_roof": (18, -12, 6, {"mouth_smile": 1, "eyes_smile": 1}, UP, HIP),
         "sena_star": (-12, 6, -5, {"mouth_smile": 0.7, "brow_angry": 0.2}, OPEN, HEART)}

# How each of them looks at an enemy: turn of body and head, tilt, face
FIGHT = {"ako": (26, -16, -13, {"brow_angry": 1, "mouth_paku2": 1, "mouth_smile": 0.5}),
         "mio": (-28, 20, 9, {"brow_angry": 0.8, "eyes_pati": 0.20}),
         "sena": (26, -16, 11, {"brow_angry": 1, "mouth_smile": 1, "mouth_paku2": 0.6, "eyes_pati": 0.10}),
         "lila": (-26, 16, -11, {"brow_sad": 0.7, "mouth_paku1": 1})}
POSES.update({name + "_fight": (*face, None, None) for name, face in FIGHT.items()})


def edged(nodes, links, tones, colour):
    """A bright edge on the side of what shines past her from behind."""
    def above(value, least):
        node = nodes.new("ShaderNodeMath")
        node.operation, node.inputs[1].default_value = "GREATER_THAN", least
        links.new(value, node.inputs[0])
        return node.outputs[0]
    aside, where, ahead, both, added = (nodes.new("ShaderNode" + kind) for kind in ("LayerWeight", "NewGeometry", "VectorMath", "Math", "MixRGB"))
    aside.inputs[0].default_value = 0.5
    ahead.operation, ahead.inputs[1].default_value, both.operation = "DOT_PRODUCT", BEHIND, "MULTIPLY"
    links.new(where.outputs["Normal"], ahead.inputs[0])
    links.new(above(aside.outputs["Facing"], 0.62), both.inputs[0])
    links.new(above(ahead.outputs["Value"], 0.42), both.inputs[1])
    links.new(both.outputs[0], added.inputs[0])
    links.new(tones, added.inputs[1])
    added.inputs[2].default_value = (*[0.45 * c + 0.55 * e for c, e in zip(colour, to_linear((1.0, 0.76, 0.50)))], 1)
    return added.outputs[0]


def paint(name, look, light=LIGHT, isEdged=False):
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
    angle.inputs[1].default_value = light
    ramp = tones.color_ramp
    ramp.elements[0].position, ramp.elements[0].color = 0.02, (*[c * s for c, s in zip(colour, (0.60, 0.56, 0.72))], 1)
    ramp.elements[1].position, ramp.elements[1].color = 0.06, colour
    links.new(where.outputs["Normal"], angle.inputs[0])
    links.new(angle.outputs["Value"], tones.inputs[0])
    links.new(edged(nodes, links, tones.outputs[0], colour) if isEdged else tones.outputs[0], glow.inputs[0])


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


def apart(hair):
    """Her hair, and the light on it."""
    for name, isLight in ("hair", False), ("hair_light", True):
        kept = [i for i, look in enumerate(hair.looks) if (hair.materials[look] == "yy_hair_light") == isLight]
        part = copy.copy(hair)
        part.faces, part.looks = [hair.faces[i] for i in kept], [hair.looks[i] for i in kept]
        yield part.make(name)


def outlined(thing, look, thick=0.0021):
    if thing.name.startswith("hair_light"):  # it has no edge in the game either
        return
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


def dressed(name, girl, pose, clothes, turns, shapes):
    turn, look_aside, tilt = turns
    rig = make_rig(name)
    set_pose(rig, *pose.solve())
    for part in clothes:
        part.make("body", rig)
    face = make_face(girl, 2).make("face")
    hair = apart(make_hair(girl["style"], 2)[0])
    for shape, weight in shapes.items():
        face.data.shape_keys.key_blocks[shape].value = weight
    whole = bpy.data.objects.new("whole", None)
    neck = bpy.data.objects.new("neck", None)
    for thing in (whole, neck):
        bpy.context.scene.collection.objects.link(thing)
    rig.parent = whole
    neck.parent, neck.location = whole, HEAD
    for thing in (face, *hair):
        thing.parent, thing.location = neck, -HEAD
    neck.rotation_euler = Euler((math.radians(2), math.radians(tilt), math.radians(look_aside)))
    whole.rotation_euler = (0, 0, math.radians(turn))
    return rig


def finish(*light):
    """In two tones, with an outline."""
    for each, look in list(bpy.data.materials.items()):
        paint(each, look, *light)
    line = outline_look()
    for thing in [each for each in bpy.data.objects if each.type == "MESH"]:
        outlined(thing, line, 0.0016 if thing.name == "face" else 0.0021)


def of_its_own(part, look):
    """A thing in its colours, which stay when hers come."""
    gear.paint(**look)
    thing = part.make("thing")
    for material in list(bpy.data.materials):
        material.name = "yy_of_thing" if material.name.startswith("yy_") else "of_thing"
    return thing


def place_hands(pose, left, right):
    hands = {"L": left, "R": right}
    pose.hands = {side: hand or None for side, hand in hands.items()}
    pose.on_waist(*(side for side, hand in hands.items() if hand == HIP))


def stand(pose, girl, accessory=None):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    if accessory:
        shape, _, _, look = accessories.ACCESSORIES[accessory]
        worn = of_its_own(accessories.make(shape), look)
    colours(girl)
    turn, look_aside, tilt, shapes, left, right = POSES[pose]
    told = Pose().arms(DOWN)
    place_hands(told, left, right and (-right[0], *right[1:3], (-right[3][0], *right[3][1:])))
    clothes = ([battle_body(girl, 2), battle_arms(girl, 2)] if pose.endswith("_fight") else [home_body(girl), home_skirt(girl)])
    dressed(pose, girl, told, clothes, (turn, look_aside, tilt), shapes)
    if accessory:
        worn.parent, worn.location = bpy.data.objects["neck"], -HEAD
    finish()


# For pictures that show several of them: armed, from head to foot. Turn of body and head, tilt, face, what she holds, the hands,
# and how far each foot stands from where it rests
CAST = {
    "ako": (-22, 14, 4, {"mouth_smile": 1, "mouth_paku2": 0.7, "brow_angry": 0.5}, "fiw1_ember",
            HIP, (-0.310, -0.150, 0.990, (-0.9, 0.4, -0.4), (-100, 0, -48)), (0.05, 0.05), (-0.05, -0.09)),
    "mio": (24, -16, -3, {"mouth_smile": 0.3}, "shw1_shadow",
            (0.060, -0.330, 1.070, (0.9, 0.2, -0.8)), (-0.120, -0.215, 1.020, (-0.5, 0.8, -0.6), (-84, 0, 34)), (0.03, -0.03), (-0.03, 0.06)),
    "sena": (-18, 10, -7, {"mouth_smile": 1, "brow_angry": 0.8}, "fiw1_thunder",
             HIP, (-0.255, -0.070, 1.220, (-0.8, 0.4, -1), (-120, 40, -30)), (0.07, 0.00), (-0.07, -0.04)),
    "lila": (16, -8, 6, {"mouth_smile": 0.8}, "fiw1_comet",
             (0.150, -0.170, 1.200, (0.8, 0.3, -1)), (-0.270, -0.160, 1.000, (-0.8, 0.4, -0.6), (-88, -6, 0)), (0.01, 0.00), (-0.01, 0.00)),
}
# The same for the title, where the four stand side by side and each weapon has its own piece of sky
TITLE = {
    "ako": (-14, 8, 5, {"mouth_smile": 1, "mouth_paku2": 0.7, "brow_angry": 0.4}, "fiw1_ember",
            HIP, (-0.205, -0.060, 1.470, (-1, 0.2, -0.4), (-90, 60, 14)), (0.05, 0.05), (-0.05, -0.09)),
    "mio": (17, -10, -3, *CAST["mio"][3:]),
    "sena": (12, -6, 6, {"mouth_smile": 1, "brow_angry": 0.8}, "fiw1_thunder",
             (0.235, -0.100, 1.320, (1, 0.3, -0.6), (-90, 0, -7)), HIP, (0.07, 0.00), (-0.07, -0.04)),
    "lila": CAST["lila"],
}


# Where their feet are as they fly there: away from where they rest, and turned
FLYING = {"ako": ((0.01, 0.02, 0.03, 30, 6), (-0.02, 0.34, 0.30, 62, -6)), "mio": ((0.02, 0.30, 0.24, 60, 8), (-0.02, 0.06, 0.04, 34, -8)),
          "sena": ((0.03, 0.08, 0.06, 36, 10), (-0.03, 0.36, 0.34, 66, -6)), "lila": ((0.01, 0.26, 0.20, 55, 4), (-0.01, 0.04, 0.02, 30, -4))}


def wings():
    """Her jets with their blades, where battles hang them."""
    for side in (1, -1):
        place = V(JOINTS["Body_2_waist"][1]) + V((side * 0.045, 0.075, 0.08))
        for part, at in ((gear.jet(side), V()), *((gear.blade(side, tip, wide), V((side * x, y, z))) for _, (x, y, z), tip, wide in gear.BLADES)):
            part.move(place + at)
            yield part


def arm_her(name, girl, told, isFlying=False):
    """As `stand`, in battle dress and with a weapon in the hand whose turn is told."""
    bpy.ops.wm.read_factory_settings(use_empty=True)
    turn, look_aside, tilt, shapes, held, left, right, left_foot, right_foot = told
    shape, _, look, *_ = (weapons.SHORT | weapons.LONG)[held]
    weapon = of_its_own(weapons.make(shape), look)
    colours(girl)
    feet = FLYING[name] if isFlying else ((*left_foot, 0, 0, 10), (*right_foot, 0, 0, -12))
    pose = Pose(left_foot=feet[0], right_foot=feet[1]).arms(DOWN)
    place_hands(pose, left, right)
    clothes = [battle_body(girl, 2), battle_arms(girl, 2), battle_legs(girl, 2), *(wings() if isFlying else ())]
    rig = dressed(name, girl, pose, clothes, (turn, look_aside, tilt), shapes)
    bpy.context.view_layer.update()
    hand = rig.pose.bones["wep_L" if len(left) > 4 else "wep_R"]
    turned = hand.matrix.to_quaternion() @ hand.bone.matrix_local.to_quaternion().inverted()
    weapon.matrix_world = (rig.matrix_world @ Matrix.Translation(hand.head) @ turned.to_matrix().to_4x4() @
                           Matrix.Rotation(math.radians(90 if held in weapons.LONG else 0), 4, "X"))
    finish(*((V((0.58, -0.42, 0.58)).normalized(), True) if isFlying else ()))  # they fly before a star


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
    palette.shrink(bpy.context.scene.render.filepath)


def paint_girl(name, girl):
    stand(name, girl)
    camera((0, 0, 1.183), 0.90, 384, 512)
    save("chara_" + name)
    paint_face("icon_" + name, girl)


def paint_face(icon, girl, height=0.44, middle=1.322):
    """With her mouth above the strip that tells her level."""
    camera((0, 0, middle), height, 192, 192)
    list(ground(girl["accent"], V((0, 0, middle))))
    save(icon)


def paint_fight(name, girl):
    stand(name.split("_")[0] + "_fight", girl)
    paint_face(f"icon_{name}_fight", girl, 0.36, 1.365)


def paint_costume(icon, pose, girl):
    """Her from the chin to her knees, on the costume's colour."""
    stand(pose, girl)
    middle = (0, 0, 0.955)
    camera(middle, 0.74, 192, 192)
    list(ground(girl["accent"] if max(girl["accent"]) - min(girl["accent"]) > 0.1 else girl["main"], V(middle)))
    save(icon)


RIBBONS = {"ako": "acs1_gold", "mio": "acs1_blue", "lila": "acs1_ring"}


def paint_ribbon(name, girl):
    """For banners."""
    stand(name, girl, RIBBONS[name])
    camera((0, 0, 1.33), 0.66, 384, 384)
    save(f"../figures/cast/{name}_ribbon")


MOODS = {"ako_joy": "ako", "mio_thought": "mio", "sena_punch": "sena", "lila_thanks": "lila"}


def paint_mood(pose, girl):
    """For banners, too."""
    stand(pose, girl)
    camera((0, 0, 1.183), 0.90, 384, 512)
    save("../figures/cast/" + pose)


def paint_cast(name, girl):
    arm_her(name, girl, CAST[name])
    camera((0, 0, 1.12), 2.40, 640, 960)
    bpy.context.scene.cycles.samples = 32
    save("../figures/cast/" + name)


def paint_title(name, girl):
    """With room for what she holds up."""
    arm_her(name, girl, TITLE[name], True)
    camera((0, 0, 1.30), 2.80, 640, 1120)
    bpy.context.scene.cycles.samples = 32
    save(f"../figures/cast/{name}_title")


def pictures():
    """Name by name, with what paints it."""
    for name in CAST:
        yield "cast_" + name, lambda name=name: paint_cast(name, GIRLS[name])
        yield "title_" + name, lambda name=name: paint_title(name, GIRLS[name])
    for name in RIBBONS:
        yield name + "_ribbon", lambda name=name: paint_ribbon(name, GIRLS[name])
    for pose, name in MOODS.items():
        yield "mood_" + pose, lambda pose=pose, name=name: paint_mood(pose, GIRLS[name])
    for name, girl in GIRLS.items():
        yield "icon_" + name, lambda name=name, girl=girl: paint_girl(name, girl)
        yield "fight_" + name, lambda name=name, girl=girl: paint_fight(name, girl)
        yield f"cos_{name}_own", lambda name=name, girl=girl: paint_costume(f"home/cos_{name}_own", name, girl)
    for model, (_, name, change) in costumes.COSTUMES.items():
        girl, pose = costumes.wearer(model), model if model in POSES else name
        if model in POSES:  # she has a card of her own
            yield "icon_" + model, lambda model=model, girl=girl: paint_girl(model, girl)
            yield "fight_" + model, lambda model=model, girl=girl: paint_fight(model, girl)
        yield "cos_" + model, lambda model=model, girl=girl, pose=pose: paint_costume("home/cos_" + model, pose, girl)
    for icon, bundle, rare in icons.things():
        yield icon, lambda icon=icon, bundle=bundle, rare=rare: paint_thing(icon, bundle, rare)


def paint_thing(icon, bundle, rare):
    place, old = icons.place_of(icon)
    icons.paint_thing(bundle, rare, sys.modules[__name__])
    save(place)
    if old and old.endswith(".svg"):
        os.remove(old)


if __name__ == "__main__":
    words = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else [""]
    for name, work in pictures():
        if any(word in name for word in words):
            work()
