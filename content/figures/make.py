"""Makes the models of all characters, what they carry and how they move:

    blender -b -t 1 --factory-startup -P content/figures/make.py [-- NAME …]

with Debian's blender and python3-numpy. The same script always gives the same bytes. `docs/figures.md` tells more."""
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)

import bpy  # noqa: E402
from mathutils import Vector as V  # noqa: E402

import accessories  # noqa: E402
import armour  # noqa: E402
import gear  # noqa: E402
import icons  # noqa: E402
import specials  # noqa: E402
import weapons  # noqa: E402
from body import hand  # noqa: E402
from face import LOWER, make_face  # noqa: E402
from girls import GIRLS, battle_arms, battle_body, battle_legs, colours, home_body, home_skirt  # noqa: E402
from hair import ROOT, make_hair  # noqa: E402
from motions import MOTIONS, OWN, make_motions, round_motions  # noqa: E402
from shapes import Part  # noqa: E402
from skeleton import FACE, HEAD, HEIGHT, JOINTS, chain, hand_axes, make_rig  # noqa: E402


def begin():
    bpy.ops.wm.read_factory_settings(use_empty=True)


def save(folder, name, uvs=False):
    place = os.path.join(HERE, "..", "bundles", folder)
    os.makedirs(place, exist_ok=True)
    path = os.path.join(place, name + ".glb")
    bpy.ops.export_scene.gltf(filepath=path, export_format="GLB", export_extras=True,
                              export_texcoords=uvs, export_morph_normal=False, export_nla_strips=True,
                              export_force_sampling=True)
    return path


def make_girl(name, girl):
    begin()
    colours(girl)
    rig = make_rig(name, scale=girl["height"] / HEIGHT)
    for mesh, part in (("mesh_cos_body_hom", home_body(girl)), ("mesh_cos_skirt_hom", home_skirt(girl)),
                       ("mesh_cos_body_btl", battle_body(girl)), ("mesh_cos_arm_btl", battle_arms(girl)),
                       ("mesh_cos_leg_btl", battle_legs(girl))):
        part.make(mesh, rig)
    save(f"chr1_{girl['number']}_01_001", name)

    # Face and hair are told from the head's joint on: they hang on any body.
    begin()
    colours(girl)
    middle = V(FACE) + V(LOWER) - V(HEAD)
    rig = make_rig(name + "_face", {"Face_root": (None, middle)})
    for mesh, fine in (("mesh_face_hom", 2), ("mesh_face_01_btl", 1)):
        part = make_face(girl, fine)
        part.move(-V(HEAD))
        part.make(mesh, rig, "Face_root")
    save(f"fce1_{girl['number']}", name + "_face")

    begin()
    colours(girl)
    parts = {mesh: make_hair(girl["style"], fine) for mesh, fine in (("mesh_hair_hom", 2), ("mesh_hair_btl", 1))}
    joints = {ROOT: (None, (0, 0, 0))}
    joints.update({joint: (parent, place - V(HEAD)) for joint, (parent, place) in parts["mesh_hair_hom"][1].items()})
    rig = make_rig(name + "_hair", joints)
    for mesh, (part, _) in parts.items():
        part.move(-V(HEAD))
        part.make(mesh, rig)
    save(f"hir1_{girl['number']}", name + "_hair")


def node(name, parent=None, place=(0, 0, 0)):
    made = bpy.data.objects.new(name, None)
    bpy.context.scene.collection.objects.link(made)
    made.parent, made.location = parent, place
    return made


def in_fist(parent):
    made = node("grip", parent)
    made.matrix_local = weapons.in_fist()
    return made


def hang(part, name, parent, place=(0, 0, 0)):
    made = part.make(name)
    made.parent, made.location = parent, place


def arm(shape, mesh, parent):
    """A weapon, with nodes of their own for the pieces that a controller beside it moves."""
    hang(weapons.make(shape, False), mesh, parent)
    for name, build, ahead, high in weapons.MOVING.get(shape, ()):
        piece = weapons.make(build)
        piece.move((0, ahead, -high))
        hang(piece, name, parent, (0, -ahead, high))


def template(folder, model, *components, moves=False):
    with open(os.path.join(HERE, "..", "bundles", folder, folder + ".template"), "w", encoding="utf-8") as file:
        file.write(f"{folder}  template={model}\n" + "".join(f"    @{each}\n" for each in components) +
                   (f"    wep_R\n        @Animator  controller={model}\n" if moves else ""))


def make_weapons():
    for folder, (shape, model, look) in weapons.SHORT.items():
        begin()
        gear.paint(**look)
        root = node(model)
        for hand in ("wep_R", "wep_L") if shape is weapons.dagger else ("wep_R",):
            held = node(hand, root)
            if shape is weapons.dawn_pistol:
                held = in_fist(held)
            arm(shape, f"mesh_{model}_{hand[-1]}", held)
        save(folder, model)
        template(folder, model, "TemplateSkinMeshs", moves=shape in weapons.MOVING)
    for folder, (shape, model, look, ahead, high) in weapons.LONG.items():
        begin()
        gear.paint(**look)
        grip = in_fist(node("wep_R", node(model)))
        arm(shape, "mesh_" + model, grip)
        node("shw_eff_01", grip, (0, -ahead, high))
        node("shw_eff_03", grip, (0, -ahead, high))
        node("ctg_g00_01", grip, (-0.03, 0.01, 0.075))
        save(folder, model)
        template(folder, model, "TemplateSkinMeshs", moves=shape in weapons.MOVING)


HELD_AT = {weapons.shadow_rifle: (0.190, 0.055), weapons.sunset_rifle: (0.200, 0.052), weapons.meteor_bow: (0.060, 0.058)}
TOO_THICK = {weapons.cloud_cannon, weapons.twin_guns, weapons.dawn_pistol}  # for one fist that holds them upright


def make_prizes():
    """Films in which a gacha shows a weapon or a piece of gear. She holds a weapon as large as her arm can show it, a gun by
    its barrel; gear and what is too thick float over her palm, as they lie in their icons, about their middle."""
    for icon, bundle in icons.prizes():
        begin()
        film, model = "cut_Gacha_" + icon, icon + "_shown"
        root = node(model)
        shape, _, look, *_ = (weapons.SHORT | weapons.LONG).get(bundle, (None, None, None))
        if shape and shape not in TOO_THICK:
            gear.paint(**look)
            part = weapons.make(shape)
            ahead, high = HELD_AT.get(shape, (0, 0))
            part.move((0, ahead, -high))
            size = min(1, 0.70 / max(-p.y for p in part.points), 0.50 / max(0.1, max(p.y for p in part.points)))
            part.points = [p * size for p in part.points]
            hang(part, "mesh_" + model, root)
            place = f"{film}  template=gacha/GachaCutHeld\n    Held\n        Model  template={model}\n"
        else:
            parts, look = icons.pieces(bundle)
            gear.paint(**look)
            points = icons.turned(parts)
            low, high = (V([end(p[i] for p in points) for i in range(3)]) for end in (min, max))
            size = max(high.x - low.x, high.z - low.z)
            for i, (part, _) in enumerate(parts):
                part.points = [(p - (low + high) / 2) / size for p in part.points]
                hang(part, f"mesh_{model}_{i}", root)
            place = f"{film}  template=gacha/GachaCutGear\n    Place\n        Thing\n            Model  template={model}\n"
        save(film, model)
        with open(os.path.join(HERE, "..", "bundles", film, film + ".template"), "w", encoding="utf-8") as file:
            file.write(place)


def make_fist():
    """For films in which she holds a weapon, and for golf: at home her hand is open, and this one closes over it."""
    begin()
    colours(GIRLS["ako"])
    part = Part(2)
    hand(part, "skin", 1)
    middle = V(JOINTS["wep_L"][1])
    for i, p in enumerate(part.points):  # larger than her open one, but at the wrist, where her cuff is
        p = p - middle
        part.points[i] = p * (1.12 - 0.12 * max(0, min(1, (p.length - 0.050) / 0.014)))
    hang(part, "mesh_closed_hand", node("closed_hand"))
    save("pageAssets/gacha", "closedHand")
    save("golf_club", "golfFist")
    save("receiver", "receiverFist")


def make_club():
    begin()
    gear.paint(accent=(1.0, 0.54, 0.24), trim=(1.0, 0.96, 0.89), metal=(0.40, 0.47, 0.60))
    hang(weapons.make(weapons.golf_club), "mesh_golf_club", node("golf_club"))
    save("golf_club", "golfClub")


def make_receiver():
    begin()
    gear.paint(dark=(0.17, 0.18, 0.25), metal=(0.55, 0.60, 0.70))
    part = weapons.make(weapons.receiver)
    out = hand_axes("R").col[1]  # the back of her hand
    turn = V((1, 0, 0)).rotation_difference(-out)
    part.points = [turn @ p for p in part.points]
    hang(part, "mesh_receiver", node("receiver"))
    save("receiver", "receiverModel")


def make_jets():
    for name, side in (("jet_left", 1), ("jet_right", -1)):
        begin()
        gear.paint_worn()
        root = node(name)
        hang(gear.jet(side), "mesh_" + name, root)
        for blade, (x, y, z), tip, wide in gear.BLADES:
            hang(gear.blade(side, tip, wide), blade, root, (side * x, y, z))
        save("ver1_001_01", name)


def make_accessories():
    for folder, (shape, model, joint, look) in accessories.ACCESSORIES.items():
        begin()
        gear.paint(**look)
        part = accessories.make(shape)
        part.move(-V(JOINTS[joint][1]))
        hang(part, "mesh_" + model, node(joint, node(model)))
        save(folder, model)
        template(folder, model, "TemplateSkinMeshs", "AccessoryDataCluster")


def make_armour():
    for pieces, ends, unit, parent, mesh in (
            (armour.ARMS, ("wep_L", "wep_R"), "arm_unit_root", "Body_3_bust", "mesh_cos_arm_btl"),
            (armour.LEGS, ("Leg_L_3_foot", "Leg_R_3_foot"), "leg_unit_root", "Body_1_hip", "mesh_cos_leg_btl")):
        for folder, (shape, model, look) in pieces.items():
            begin()
            gear.paint_worn(**look)
            joints = {joint: JOINTS[joint] for end in ends for joint in chain(end)}
            joints[unit] = (parent, JOINTS[parent][1])
            armour.make(shape).make(mesh, make_rig(model, joints))
            save(folder, model)
            template(folder, model, "RelocatedSkinMeshTemplate")


def make_opening():
    """Pieces of gear that move by themselves; a controller beside them tells how."""
    for folder, (joint, model, *shape) in armour.OPENING.items():
        for hand, side in (("L", 1), ("R", -1)):
            begin()
            gear.paint_worn()
            hang(armour.fan(side, *shape), f"mesh_{model}_{hand}", node(f"{model}_{hand}"))
            save(folder, f"{model}_{hand}")


def make_special():
    begin()
    gear.paint()
    root = node("special")
    hang(gear.ring(), "Ring", root, (0, 0.45, 1.30))
    barrels = node("Barrels", root, (0, 0.10, 1.30))
    for name, place in (("One", (0.62, 0, 0.50)), ("Two", (-0.62, 0, 0.50)), ("Three", (0.85, 0, -0.20)),
                        ("Four", (-0.85, 0, -0.20))):
        hang(gear.barrel(), name, barrels, place)
    save("spa_001_01", "special")
    begin_special("ako")
    hang(specials.power_ring(), "Halo", node("halo"), (0, 0, 0))
    save("spa_002_01", "halo")
    make_long_gun()
    make_storm()
    make_stars()


def begin_special(girl):
    begin()
    colours(dict(GIRLS[girl], dark=(0.20, 0.23, 0.33), main=(0.92, 0.94, 0.98)))


def make_long_gun():
    begin_special("mio")
    grip = in_fist(node("long_gun"))
    hang(specials.long_gun(), "mesh_long_gun", grip)
    for muzzle in ("spa_eff_01", "spw_eff_01"):  # where it fires, and where its charge glows
        node(muzzle, grip, (0, -specials.LONG, 0.090))
    save("spa_006_01", "long_gun")
    begin_special("mio")
    root = node("sights")
    for name, ahead, size in (("Near", 1.75, 0.26), ("Middle", 2.45, 0.40), ("Far", 3.25, 0.58)):
        hang(specials.sight(size), name, root, (-0.10, -ahead, 1.13))
    save("spa_006_01", "sights")


def make_storm():
    for name, part in (("blade_right", specials.wind_blade()), ("blade_left", specials.wind_blade()), ("wings", specials.wings())):
        begin_special("sena")
        specials.paint_light()
        hang(part, "mesh_" + name, node(name))
        save("spa_007_01", name, uvs=True)


def make_stars():
    begin_special("lila")
    root = node("stars")
    hang(specials.star_halo(), "Halo", root, (0, 0.34, 1.28))
    hang(specials.star_ground(), "Ground", root, (0, 0, -0.12))
    lights = node("Lights", root, (0, 0, 0.60))
    for i in range(6):
        a = math.pi * i / 3
        hang(specials.star_light(), f"Light{i}", lights, (math.sin(a) * 1.05, math.cos(a) * 1.05, 0.25 * (-1) ** i))
    save("spa_004_01", "stars")


def save_own(folder):
    begin()
    make_motions({**OWN, **specials.MOTIONS}[folder])
    round_motions(save(folder, folder))


def save_motions():
    begin()
    make_motions(MOTIONS)
    round_motions(save("allStatesAnimationController", "motions"))
    for folder in [*OWN, *specials.MOTIONS]:
        save_own(folder)


WORK = {**{name: lambda name=name: make_girl(name, GIRLS[name]) for name in GIRLS}, "weapons": make_weapons,
        "jets": make_jets, "accessories": make_accessories, "armour": make_armour, "prizes": make_prizes, "fist": make_fist, "club": make_club, "receiver": make_receiver, "opening": make_opening, "special": make_special, "motions": save_motions}
WORK.update({folder: lambda folder=folder: save_own(folder) for folder in [*OWN, *specials.MOTIONS]})
for wanted in sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else WORK:
    WORK[wanted]()
