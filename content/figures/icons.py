"""Paints the icons of weapons, equipment and accessories from their models; portraits.py calls it. What a thing is, and how
rare, stands in the tables: a new row has an icon after the next call."""
import glob
import json
import math
import os

import bpy
import numpy as np
from mathutils import Matrix, Vector as V

import accessories
import armour
import gear
import weapons
from shapes import Part, to_linear

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..")
EDGE = ((0.56, 0.63, 0.73), (0.56, 0.63, 0.73), (0.31, 0.73, 0.54), (0.60, 0.44, 0.88), (0.95, 0.65, 0.17))  # by how rare
GROUND = ((0.22, 0.28, 0.42), (0.22, 0.28, 0.42), (0.05, 0.36, 0.32), (0.31, 0.19, 0.60), (0.66, 0.28, 0.05))
ARM = V((0.566, 0, -0.825))  # down her left one
SHAFTS = (weapons.comet_staff, weapons.frost_spear, weapons.hammer, weapons.storm_hammer)


def rows(table):
    """Of all files of that name, as the game reads them."""
    found = {}
    for file in sorted(glob.glob(os.path.join(CONTENT, "tables", "**", table + ".json"), recursive=True)):
        found.update(json.load(open(file))[table])
    return found


def place_of(icon):
    """Below pictures/, where the last one lay."""
    for old in glob.glob(os.path.join(CONTENT, "pictures", "**", icon + ".*"), recursive=True):
        return os.path.relpath(os.path.splitext(old)[0], os.path.join(CONTENT, "pictures")), old
    return "party/" + icon, None


# --- how each lies in its picture

def lying(up, side=0.0, yaw=-24):
    """Turns what points ahead to the right and `up` by so many degrees."""
    a = math.radians(up)
    ahead, high = V((math.cos(a), 0, math.sin(a))), V((-math.sin(a), 0, math.cos(a)))
    turn = Matrix((V((0, 1, 0)), -ahead, high)).transposed()
    return Matrix.Rotation(math.radians(side), 3, ahead) @ Matrix.Rotation(math.radians(yaw), 3, high) @ turn


def standing(yaw=-24, tilt=0, pitch=8):
    return (Matrix.Rotation(math.radians(tilt), 3, "Y") @ Matrix.Rotation(math.radians(pitch), 3, "X") @
            Matrix.Rotation(math.radians(yaw), 3, "Z"))


def without_skin(whole, keep, along):
    """Only cloth and steel, and only some of it, hollow as if it had just been taken off: `along` is the limb's way."""
    part = Part(whole.fine)
    part.points, part.joints, part.materials = whole.points, whole.joints, list(whole.materials)
    hollow = part.look("yy_hollow")
    for face, look in zip(whole.faces, whole.looks):
        isHand = any(sum(weight for joint, weight in whole.joints[i].items() if joint.endswith("_hand")) > 0.75 for i in face)
        if whole.materials[look] == "skin" or isHand or not all(keep(whole.points[i]) for i in face):
            continue
        a, b, c = (whole.points[i] for i in face[:3])
        normal = (b - a).cross(c - a).normalized()
        isEnd = abs(normal.dot(along)) > 0.9 and a.z > 0.14  # but no sole
        part.faces.append(face)
        part.looks.append(hollow if isEnd else look)
    used = sorted({i for face in part.faces for i in face})
    place = {old: new for new, old in enumerate(used)}
    part.points, part.joints = [part.points[i] for i in used], [part.joints[i] for i in used]
    part.faces = [tuple(place[i] for i in face) for face in part.faces]
    return part


def pair(make):
    """Hers and the other one, which lies behind it."""
    both = []
    for turn, place in ((standing(-30, -34), V((0.04, 0, 0.03))), (Matrix.Diagonal((-1, 1, 1)) @ standing(-30, -34), V((-0.04, 0.16, -0.03)))):
        part = make()
        middle = sum(part.points, V()) / len(part.points)
        part.points = [p - middle + turn.inverted() @ place for p in part.points]
        both.append((part, turn))
    return both


def pieces(bundle):
    """The parts of a picture, each with how it is turned; and their colours."""
    if bundle in weapons.SHORT or bundle in weapons.LONG:
        shape, _, look, *_ = (weapons.SHORT | weapons.LONG)[bundle]
        if shape is weapons.dagger:
            return [(weapons.make(shape), lying(52, 0, -12)), (weapons.make(shape), Matrix.Diagonal((-1, 1, 1)) @ lying(52, 0, -12))], look
        if shape is weapons.twin_guns:
            return [(weapons.make(shape), lying(30, 32, -34))], look
        up = 28 if bundle in weapons.LONG or shape is weapons.dawn_pistol else 48
        return [(weapons.make(shape), lying(up))], look
    if bundle in armour.ARMS:
        shape, _, look = armour.ARMS[bundle]

        def keep(p):  # without what lies on her shoulder, where there is a gap below
            return p.x > 0.235 or (p.x > 0.03 and (p - V((0.104, 0, 1.160))).dot(ARM) > 0.125)
        return pair(lambda: without_skin(armour.make(shape), keep, ARM)), look
    if bundle in armour.LEGS:
        shape, _, look = armour.LEGS[bundle]
        return [(without_skin(armour.make(shape), lambda p: p.z < 0.62, V((0, 0, 1))), standing(-38))], look
    shape, _, _, look = accessories.ACCESSORIES[bundle]
    return [(accessories.make(shape), standing(-20, 0, 6))], look


def turned(parts):
    """Turns each as it lies in its picture, and gives all their points."""
    for part, turn in parts:
        part.points = [turn @ p for p in part.points]
        if turn.determinant() < 0:
            part.faces = [tuple(reversed(face)) for face in part.faces]
    return [p for part, _ in parts for p in part.points]


def tile(rare, size=256):
    """Dark, with light behind what lies on it, so that a dark gun stands out. The rarer it is, the more goes on there."""
    y, x = (np.mgrid[0:size, 0:size].astype(np.float32) + 0.5) / size * 2 - 1
    away, turn = np.hypot(x, y - 0.06), np.arctan2(y - 0.06, x)
    ground, edge = np.array(GROUND[rare], np.float32), np.array(EDGE[rare], np.float32)
    lit = np.clip(1.12 - away, 0, 1) ** 1.5 * 0.74
    if rare > 2:  # rays
        lit += 0.12 * (np.sin(turn * (8 if rare > 3 else 6) + 0.5) > 0) * np.clip(away * 2 - 0.4, 0, 1)
    lit += 0.10 * (x + 0.7 * y > 0.62)  # a cut corner that catches the light
    colour = ground * (0.86 + 0.22 * y[..., None]) + (0.35 * edge + 0.65 - ground) * np.clip(lit, 0, 0.9)[..., None]
    rim = np.maximum(abs(x), abs(y)) > 0.91
    colour = np.where(rim[..., None], edge * (0.92 + 0.16 * y[..., None]), colour)
    return np.clip(np.concatenate([colour, np.ones((size, size, 1))], 2), 0, 1).astype(np.float32)


def framed(rare):
    picture = tile(rare)
    image = bpy.data.images.new("ground", picture.shape[1], picture.shape[0])
    image.pixels.foreach_set(picture.ravel())
    mesh = bpy.data.meshes.new("ground")
    mesh.from_pydata([(x / 2, 3, z / 2) for x, z in ((-1, -1), (1, -1), (1, 1), (-1, 1))], [], [(0, 1, 2, 3)])
    mesh.uv_layers.new().data.foreach_set("uv", (0, 0, 1, 0, 1, 1, 0, 1))
    look = bpy.data.materials.new("ground")
    look.use_nodes = True
    nodes, links = look.node_tree.nodes, look.node_tree.links
    nodes.clear()
    painted, glow, out = (nodes.new("ShaderNode" + kind) for kind in ("TexImage", "Emission", "OutputMaterial"))
    painted.image = image
    links.new(painted.outputs[0], glow.inputs[0])
    links.new(glow.outputs[0], out.inputs[0])
    mesh.materials.append(look)
    bpy.context.scene.collection.objects.link(bpy.data.objects.new("ground", mesh))


def starred(rare):
    """How rare it is, also for who can't tell the tiles' colours: small stars, up from the lower left corner, beside the level."""
    for i in range(rare):
        for wide, near, colour in ((6.6, 3, (0.08, 0.06, 0.14)), (4.7, 4, (1.0, 0.86, 0.28))):  # a dark rim below each
            turns = [(math.radians(90 + 36 * n), wide * (0.5 if n % 2 else 1)) for n in range(10)]
            mesh = bpy.data.meshes.new("star")
            mesh.from_pydata([((10 + away * math.cos(turn)) / 128 - 0.5, -near, (12 + 9 * i + away * math.sin(turn)) / 128 - 0.5)
                              for turn, away in turns], [], [range(10)])
            look = bpy.data.materials.new("star")
            look.use_nodes = True
            nodes = look.node_tree.nodes
            nodes.clear()
            glow, out = nodes.new("ShaderNodeEmission"), nodes.new("ShaderNodeOutputMaterial")
            glow.inputs[0].default_value = (*to_linear(colour), 1)
            look.node_tree.links.new(glow.outputs[0], out.inputs[0])
            mesh.materials.append(look)
            bpy.context.scene.collection.objects.link(bpy.data.objects.new("star", mesh))


def paint_thing(bundle, rare, portraits):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    parts, look = pieces(bundle)
    gear.paint(**look)
    points = turned(parts)
    if weapons.SHORT.get(bundle, [None])[0] in SHAFTS:
        points = [p for p in points if p.x > 0.14]  # the lower end runs out of the picture
    low, high = ([end(p[i] for p in points) for i in range(3)] for end in (min, max))
    size = max((high[0] - low[0]) / 0.80, (high[2] - low[2]) / 0.76)
    for name, material in list(bpy.data.materials.items()):
        portraits.paint(name, material)
    line = portraits.outline_look()
    halo = portraits.outline_look()  # a light rim, which lies behind all parts
    next(node for node in halo.node_tree.nodes if node.type == "EMISSION").inputs[0].default_value = (0.93, 0.92, 1.0, 1)
    for part, _ in parts:
        part.points = [V(((p.x - (low[0] + high[0]) / 2) / size, (p.y - low[1]) / size, (p.z - (low[2] + high[2]) / 2) / size + 0.03))
                       for p in part.points]
        portraits.outlined(part.make("thing"), line, 0.0085)
        behind = part.make("behind")
        behind.location.y = 1.5
        portraits.outlined(behind, halo, 0.021)
    framed(rare)
    if bundle not in accessories.ACCESSORIES:
        starred(rare)
    portraits.camera((0, 0, 0), 1, 128, 128)
    eye = bpy.context.scene.camera
    eye.data.type, eye.data.ortho_scale = "ORTHO", 1
    eye.location, eye.rotation_euler = (0, -6, 0), (math.radians(90), 0, 0)
    bpy.context.scene.render.image_settings.color_mode = "RGB"


def things():
    """Of all gear and accessories that one can own: the icon's name, the model's bundle, and how rare it is."""
    catalog, hung, worn = rows("catalog"), rows("avatarAttachment"), rows("avatarParts")
    for table in ("weapon_base", "accessory_base"):
        for id, row in rows(table).items():
            if id in catalog:
                yield catalog[id]["icon"], hung[row["attachmentId"]]["modelName"], catalog[id].get("rare", 1)
    for id in rows("equipment_base"):
        yield catalog[id]["icon"], worn[id]["modelName"], catalog[id].get("rare", 1)


def prizes():
    """Of what gachas give and nobody wears at home: the icon's name and the model's bundle."""
    won = {row["catalogId"] for file in glob.glob(os.path.join(CONTENT, "tables", "**", "Gacha3_Prize", "*.json"), recursive=True)
           for table in json.load(open(file)).values() for row in table.values()}
    catalog = rows("catalog")
    shown = {catalog[id]["icon"] for id in won}
    return sorted((icon, bundle) for icon, bundle, _ in things() if icon in shown and bundle not in accessories.ACCESSORIES)
