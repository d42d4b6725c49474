"""Makes what the girls wear at home beside their own costumes:

    blender -b -t 1 --factory-startup -P content/figures/costumes.py

In battle such a costume differs in its colours."""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)

import bpy  # noqa: E402
from mathutils import Vector as V  # noqa: E402

import girls  # noqa: E402
import portraits  # noqa: E402
from body import BUST, Part, ribbon, skirt  # noqa: E402
from girls import GIRLS, arm, belt, both_sides, cuff_arm, cuff_leg, hand, leg, shoe, torso, torso_ring  # noqa: E402
from skeleton import HEIGHT, make_rig  # noqa: E402


def dress(part, fine):
    """A summer dress with bare shoulders; a wide ribbon closes it behind."""
    torso(part, 0.885, 1.206, "skin", 0.0, 12)
    torso(part, 0.868, 1.140, "main", 0.0060, 12)
    part.tube([torso_ring(1.126, 0.0050), torso_ring(1.130, 0.0120), torso_ring(1.146, 0.0125), torso_ring(1.150, 0.0040)],
              "accent", 22, 1, ends=(0, 0))
    for side in (1, -1):
        part.tube([((side * 0.052, -0.090, 1.138), 0.007, 0.004, BUST), ((side * 0.058, -0.052, 1.186), 0.007, 0.004, BUST),
                   ((side * 0.060, 0.006, 1.210), 0.007, 0.004, BUST), ((side * 0.056, 0.055, 1.190), 0.007, 0.004, BUST),
                   ((side * 0.050, 0.076, 1.140), 0.007, 0.004, BUST)], "accent", 8, 3)
    belt(part, 0.945, "accent", 0.034, 0.0105)
    ribbon(part, (0, 0.098, 0.945), 0.085, "accent", knot="trim", out=(0, 1, 0.1))
    ribbon(part, (0, -0.1080, 1.120), 0.028, "trim", knot="accent")

    def half():
        arm(part, None, 2.0, "skin")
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
}
PARTS = {"mesh_cos_body_hom": girls.home_body, "mesh_cos_skirt_hom": girls.home_skirt, "mesh_cos_body_btl": girls.battle_body,
         "mesh_cos_arm_btl": girls.battle_arms, "mesh_cos_leg_btl": girls.battle_legs}


def make_model(model, bundle, name, girl):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    girls.colours(girl)
    rig = make_rig(name, scale=girl["height"] / HEIGHT)
    for mesh, part in PARTS.items():
        part(girl).make(mesh, rig)
    folder = os.path.join(HERE, "..", "bundles", bundle)
    os.makedirs(folder, exist_ok=True)
    bpy.ops.export_scene.gltf(filepath=os.path.join(folder, model + ".glb"), export_format="GLB", export_extras=True,
                              export_texcoords=False, export_morph_normal=False, export_nla_strips=True,
                              export_force_sampling=True)
    with open(os.path.join(folder, bundle + ".template"), "w", encoding="utf-8") as template:
        template.write(f"{bundle}  template={model}\n    @Animator  keepState=true\n    @RelocatedSkinMeshTemplate\n"
                       "    @RelocatedSkinMeshBinder\n    @MirelAvatar\n")


def make_icon(icon, name, girl):
    """Her from the chin to her knees, on the costume's colour."""
    portraits.stand(name, girl)
    middle = (0, 0, 0.955)
    portraits.camera(middle, 0.74, 192, 192)
    list(portraits.ground(girl["accent"] if max(girl["accent"]) - min(girl["accent"]) > 0.1 else girl["main"], V(middle)))
    portraits.save(icon)


for name, girl in GIRLS.items():
    make_icon(f"home/cos_{name}_own", name, girl)
for model, (bundle, name, change) in COSTUMES.items():
    make_model(model, bundle, name, {**GIRLS[name], **change})
    make_icon("home/cos_" + model, name, {**GIRLS[name], **change})
