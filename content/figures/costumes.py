"""Makes what the girls wear beside their own costumes, and how they wear their hair with it:

    blender -b -t 1 --factory-startup -P content/figures/costumes.py [-- MODEL …]

In battle such a costume differs in its colours, and in what outfits.py adds to it. portraits.py paints its pictures."""
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)

import bpy  # noqa: E402
from mathutils import Vector as V  # noqa: E402
from mathutils.bvhtree import BVHTree  # noqa: E402

import girls  # noqa: E402
import haircuts  # noqa: E402, F401
import outfits  # noqa: E402, F401
from bare import bare_shoulders  # noqa: E402
from body import BUST, Part, ribbon, skirt  # noqa: E402
from cloth import folds  # noqa: E402
from girls import GIRLS, belt, both_sides, cuff_arm, cuff_leg, hand, leg, shoe, torso, torso_ring  # noqa: E402
from hair import ROOT, make_hair  # noqa: E402
from skeleton import HEAD, HEIGHT, make_rig  # noqa: E402


def over_shoulder(skin, x, low, count=13):
    """Where a strap lies on the skin, from the height `low` ahead to the same one behind."""
    middle = V((x, 0.0, low))
    ways = [V((0, -math.cos(math.pi * i / (count - 1)), math.sin(math.pi * i / (count - 1)))) for i in range(count)]
    places = [skin.ray_cast(middle + way * 0.3, -way)[0] + way * 0.0015 for way in ways]
    ends = [places[i] + ways[i] * 0.009 - V((0, 0, 0.020)) for i in (0, -1)]  # on the dress
    return [ends[0], *places, ends[1]]


def dress(part, fine):
    """A summer dress with bare shoulders; a wide ribbon closes it behind."""
    bare_shoulders(part, 1.146)
    skin = BVHTree.FromPolygons(part.points, part.faces)
    torso(part, 0.868, 1.140, "main", 0.0060, 12)
    folds(part, "main_fold", 0.962)
    part.tube([torso_ring(1.126, 0.0050), torso_ring(1.130, 0.0120), torso_ring(1.146, 0.0125), torso_ring(1.151, -0.0040)],
              "accent", 22, 1, ends=(0, 0))
    for side in (1, -1):
        part.tube([(p, 0.0030, 0.0070, BUST) for p in over_shoulder(skin, side * 0.056, 1.152)], "accent", 8, 1, front=(1, 0, 0))
    belt(part, 0.945, "accent", 0.034, 0.0105)
    ribbon(part, (0, 0.098, 0.945), 0.085, "accent", knot="trim", out=(0, 1, 0.1))
    ribbon(part, (0, -0.0865, 1.122), 0.028, "trim", knot="accent")

    def half():
        cuff_arm(part, 1.86, "accent", 0.0030, 0.010, 0.003)
        hand(part, "skin", fine)
        leg(part, 0.80, 0.09, "skin")
        shoe(part, "accent", "main", 0.086, 0.002, heel=1)
        cuff_leg(part, 0.104, "accent", 0.0025, 0.010, 0.0030)
    both_sides(part, half)


girls.HOME["dress"] = dress
girls.SKIRTS["dress"] = dict(look="main", trim="accent", low=0.590, wide=0.215, pleats=12)

COSTUMES = {  # model and bundle, who wears it, and how it differs from her own
    "ako_dress": ("chr1_005_02_001", "ako", dict(costume="dress", main=(1.0, 0.97, 0.93), dark=(0.95, 0.90, 0.86),
                                                 accent=(1.0, 0.52, 0.36), trim=(1.0, 0.83, 0.35))),
    "ako_parka": ("chr1_005_10_001", "ako", dict(costume="parka", main=(1.0, 0.86, 0.42), dark=(0.30, 0.22, 0.24),
                                                 accent=(0.98, 0.42, 0.30), trim=(1.0, 0.97, 0.90))),
    "mio_dress": ("chr1_006_02_001", "mio", dict(costume="dress", main=(0.42, 0.60, 0.93), dark=(0.24, 0.32, 0.58),
                                                 accent=(0.97, 0.98, 1.0), trim=(1.0, 0.87, 0.45))),
    "sena_sailor": ("chr1_007_02_001", "sena", dict(costume="sailor", main=(0.97, 0.98, 0.97), dark=(0.16, 0.28, 0.27),
                                                    accent=(0.16, 0.50, 0.45), trim=(0.98, 0.45, 0.42))),
    # Those that come with a card, and with hair of their own.
    "ako_wind": ("chr1_005_03_001", "ako", dict(costume="windbreaker", style="wind_tail", main=(0.98, 0.97, 0.95), dark=(0.20, 0.28, 0.40),
                                                accent=(0.98, 0.50, 0.18), trim=(0.28, 0.74, 0.78))),
    "ako_song": ("chr1_005_05_001", "ako", dict(costume="ember_dress", style="ember_waves", hair=(0.98, 0.42, 0.20), iris=(0.95, 0.42, 0.10),
                                                main=(0.98, 0.94, 0.90), dark=(0.24, 0.13, 0.19), accent=(0.88, 0.18, 0.16), trim=(1.0, 0.76, 0.34),
                                                glow=(1.0, 0.80, 0.36))),
    "mio_rain": ("chr1_006_03_001", "mio", dict(costume="raincoat", style="rain_tails", main=(0.66, 0.87, 0.97), dark=(0.18, 0.26, 0.46),
                                                accent=(0.22, 0.42, 0.74), trim=(1.0, 0.84, 0.34))),
    "mio_midnight": ("chr1_006_04_001", "mio", dict(costume="midnight_coat", style="on_air", hair=(0.24, 0.25, 0.56), iris=(0.30, 0.80, 0.95),
                                                    main=(0.86, 0.88, 0.98), dark=(0.17, 0.16, 0.33), accent=(0.40, 0.34, 0.70), trim=(0.95, 0.80, 0.46),
                                                    glow=(0.44, 0.95, 0.96))),
    "sena_roof": ("chr1_007_03_001", "sena", dict(costume="roof_vest", style="windy_bob", main=(0.98, 0.98, 0.96), dark=(0.20, 0.30, 0.42),
                                                  accent=(0.95, 0.82, 0.50), trim=(0.22, 0.62, 0.50))),
    "sena_star": ("chr1_007_05_001", "sena", dict(costume="star_dress", style="star_fall", hair=(0.62, 0.90, 0.80), iris=(1.0, 0.74, 0.24),
                                                  main=(0.95, 0.97, 1.0), dark=(0.17, 0.20, 0.46), accent=(0.44, 0.36, 0.78), trim=(1.0, 0.80, 0.38),
                                                  glow=(1.0, 0.93, 0.60))),
}
PARTS = {"mesh_cos_body_hom": girls.home_body, "mesh_cos_skirt_hom": girls.home_skirt, "mesh_cos_body_btl": girls.battle_body,
         "mesh_cos_arm_btl": girls.battle_arms, "mesh_cos_leg_btl": girls.battle_legs}


SPRINGS = """        Hair_root
            @SimpleSpring.Manager
            Neck  position=(0, -0.06, 0.01)
                @SimpleSpring.Collider  radius_=0.04
            Back  position=(0, -0.21, 0.02)
                @SimpleSpring.Collider  radius_=0.07
"""


def wearer(model):
    _, name, change = COSTUMES[model]
    return {**GIRLS[name], **change}


def save(bundle, model, template):
    folder = os.path.join(HERE, "..", "bundles", bundle)
    os.makedirs(folder, exist_ok=True)
    bpy.ops.export_scene.gltf(filepath=os.path.join(folder, model + ".glb"), export_format="GLB", export_extras=True,
                              export_texcoords=False, export_morph_normal=False, export_nla_strips=True,
                              export_force_sampling=True)
    with open(os.path.join(folder, bundle + ".template"), "w", encoding="utf-8") as file:
        file.write(template)


def make_model(model, bundle, name, girl):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    girls.colours(girl)
    rig = make_rig(name, scale=girl["height"] / HEIGHT)
    for mesh, part in PARTS.items():
        part(girl).make(mesh, rig)
    save(bundle, model, f"{bundle}  template={model}\n    @Animator  keepState=true\n    @RelocatedSkinMeshTemplate\n"
                        "    @RelocatedSkinMeshBinder\n    @MirelAvatar\n")


def springs(joints):
    """A spring on each joint that has another one below it."""
    text, below = SPRINGS, {parent: name for name, (parent, _) in joints.items()}
    for first in (name for name, (parent, _) in joints.items() if parent == ROOT):
        indent, joint = 12, first
        while joint in below:
            text += f"{' ' * indent}{joint}\n{' ' * (indent + 4)}@SimpleSpring.Bone  child_={below[joint]}  stiffnessForce_=0.02\n"
            indent, joint = indent + 4, below[joint]
    return text


def make_hair_model(model, bundle, girl):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    girls.colours(girl)
    parts = {mesh: make_hair(girl["style"], fine) for mesh, fine in (("mesh_hair_hom", 2), ("mesh_hair_btl", 1))}
    joints = {name: (parent, place - V(HEAD)) for name, (parent, place) in parts["mesh_hair_hom"][1].items()}
    rig = make_rig(model, {ROOT: (None, (0, 0, 0)), **joints})
    for mesh, (part, _) in parts.items():
        part.move(-V(HEAD))
        part.make(mesh, rig)
    save(bundle, model, f"{bundle}\n    @RelocatedSkinMeshTemplate\n    Body_5_head  template={model}\n" + springs(joints))


if __name__ == "__main__":
    for model in sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else COSTUMES:
        bundle, name, change = COSTUMES[model]
        make_model(model, bundle, name, wearer(model))
        if "style" in change:
            make_hair_model(model + "_hair", "hir1" + bundle[4:11], wearer(model))
