"""The joints that all bodies share. Everything is built for a girl of 1.55 m; taller ones are scaled whole."""
import math

import bpy
from mathutils import Matrix, Quaternion, Vector as V

HEIGHT = 1.55
HEAD = (0, 0.0, 1.245)
FACE = (0, -0.11, 1.345)  # markers follow it

JOINTS = {  # name: (parent, place)
    "center": (None, (0, 0, 0)),
    "Body_1_hip": ("center", (0, 0, 0.80)),
    "Body_2_waist": ("Body_1_hip", (0, 0, 0.90)),
    "Body_3_bust": ("Body_2_waist", (0, 0, 1.02)),
    "Body_4_neck": ("Body_3_bust", (0, 0.010, 1.195)),
    "Body_5_head": ("Body_4_neck", HEAD),
    "acs_front": ("Body_5_head", (0, -0.10, 1.50)),
}
for side, x in (("L", 1), ("R", -1)):
    JOINTS.update({
        f"Arm_{side}_1_shoulder": ("Body_3_bust", (x * 0.030, 0, 1.172)),
        f"Arm_{side}_2_arm": (f"Arm_{side}_1_shoulder", (x * 0.104, 0.002, 1.160)),
        f"Arm_{side}_3_forearm": (f"Arm_{side}_2_arm", (x * 0.222, 0.004, 0.988)),
        f"Arm_{side}_4_hand": (f"Arm_{side}_3_forearm", (x * 0.325, -0.008, 0.842)),
        f"wep_{side}": (f"Arm_{side}_4_hand", (x * 0.356, -0.022, 0.790)),
        f"Leg_{side}_1_thigh": ("Body_1_hip", (x * 0.062, 0, 0.775)),
        f"Leg_{side}_2_shin": (f"Leg_{side}_1_thigh", (x * 0.070, -0.004, 0.435)),
        f"Leg_{side}_3_foot": (f"Leg_{side}_2_shin", (x * 0.074, 0.010, 0.085)),
    })

# Nodes are unturned (x right, y up, z ahead), but for the hip: x up, y to her left.
UNTURNED = Matrix(((1, 0, 0), (0, 0, -1), (0, 1, 0)))
HIP = Matrix(((0, 1, 0), (0, 0, -1), (-1, 0, 0)))


def hand_axes(side):
    """Of a hand at rest, as columns: where its fingers point, its back, and the third of them."""
    way = (V(JOINTS[f"wep_{side}"][1]) - V(JOINTS[f"Arm_{side}_4_hand"][1])).normalized()
    back = V((-way.z, 0, way.x)).normalized() * (1 if side == "L" else -1)
    return Matrix((way, back, way.cross(back))).transposed()


def chain(joint):
    """The joint with those that it hangs on."""
    names = []
    while joint:
        names.insert(0, joint)
        joint = JOINTS[joint][0]
    return names


def make_rig(name, joints=JOINTS, scale=1.0):
    """An armature of these joints: name: (parent, place)."""
    data = bpy.data.armatures.new(name)
    rig = bpy.data.objects.new(name, data)
    bpy.context.scene.collection.objects.link(rig)
    bpy.context.view_layer.objects.active = rig
    bpy.ops.object.mode_set(mode="EDIT")
    for joint, (parent, place) in joints.items():
        bone = data.edit_bones.new(joint)
        bone.head, bone.tail = V(place), V(place) + V((0, 0, 0.05))
        if parent:
            bone.parent = data.edit_bones[parent]
        turned = (HIP if joint == "Body_1_hip" else UNTURNED).to_4x4()
        turned.translation = V(place)
        bone.matrix = turned
        bone.length = 0.05
    bpy.ops.object.mode_set(mode="OBJECT")
    rig.scale = (scale,) * 3
    return rig


def turned(x, y=0, z=0):
    """In degrees about the axes of Blender's space: first z, then y, then x."""
    return (Quaternion((1, 0, 0), math.radians(x)) @ Quaternion((0, 1, 0), math.radians(y)) @
            Quaternion((0, 0, 1), math.radians(z)))


def set_pose(rig, pose, hip=(0, 0, 0)):
    """Joints turned about the axes of the body as it rests; `hip` moves her whole."""
    for joint in rig.pose.bones:
        joint.rotation_mode = "QUATERNION"
        rest = joint.bone.matrix_local.to_quaternion()
        turn = pose.get(joint.name, (0, 0, 0))
        turn = turn if isinstance(turn, Quaternion) else turned(*turn)
        joint.rotation_quaternion = rest.inverted() @ turn @ rest
        if joint.name == "Body_1_hip":
            joint.location = rest.inverted() @ V(hip)
