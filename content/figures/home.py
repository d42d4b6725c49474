"""Makes how the girls move at home, beyond what stories need:

    blender -b -t 1 --factory-startup -P content/figures/home.py

They are motions as those in motions.py, in a model of their own beside them."""
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)

import bpy  # noqa: E402
from mathutils import Quaternion, Vector as V  # noqa: E402

from motions import HANGING, Pose, along, ease, make_motions, moved, palm, place, relaxed, round_motions, wave  # noqa: E402
from skeleton import turned  # noqa: E402


def look_down(t):
    """The camera is below her: she holds her skirt and looks who that is."""
    pose = relaxed(t, 0.5)
    pose.turns["Body_2_waist"] = (7 + 0.8 * wave(t), 0, 0)
    pose.turns["Body_3_bust"] = (6, 0, 3 * wave(t, 0.3))
    pose.turns["Body_5_head"] = (22, 4 + 2 * wave(t), 0)
    pose.hands["R"] = (-0.085, -0.150, 0.750, (-0.9, 0.3, -0.4))
    pose.hands["L"] = (0.085, -0.150, 0.750, (0.9, 0.3, -0.4))
    return pose


def steps(pose, at, yaw, phase, lift=0.06):
    """Sets her on her way: where her middle is, whither she looks, and how far she is in a pair of steps."""
    a = math.radians(yaw)
    ahead, left = (math.sin(a), -math.cos(a)), (math.cos(a), math.sin(a))
    for side, x, shift in (("L", 1, 0.0), ("R", -1, 0.5)):
        p = (phase + shift) % 1
        along_way, up = (1 - 4 * p, 0) if p < 0.5 else (4 * p - 3, math.sin((p - 0.5) * 2 * math.pi))
        reach = 0.17 if phase else 0
        goal = [at[i] + left[i] * x * 0.062 + ahead[i] * reach * along_way for i in (0, 1)]
        rest = place(f"Leg_{side}_3_foot")
        pitch = (18 * up if along_way < 0 else -10 * up) if phase else 0
        pose.feet[side] = (goal[0] - rest.x, goal[1] - rest.y, lift * up * bool(phase), pitch, yaw)
    pose.hip.x, pose.hip.y = at
    return pose


def walk_away(t):
    """Turns to her left and leaves the picture."""
    turn, gone = ease(0.0, 0.24, t), max(0.0, t - 0.16) / 0.84
    phase = (gone * 2.5) % 1 if gone else 0
    pose = Pose(hip=(0, 0, -0.018 - 0.010 * math.cos(4 * math.pi * phase) * bool(gone)),
                bust=(2, 0, 5 * math.cos(2 * math.pi * phase) * bool(gone)), head=(0, 0, -14 * (1 - turn) * turn * 4))
    pose.turns["Body_1_hip"] = turned(0, 0, 90 * turn)
    steps(pose, (1.75 * gone, 0), 90 * turn, phase or (0.001 if gone else 0))
    swing = math.cos(2 * math.pi * phase) * min(1, gone * 6)
    return pose.arms((24 * swing, 13, 0), (-24 * swing, -13, 0), (-18 - 8 * swing, 5, 0), (-18 + 8 * swing, -5, 0))


def walk_in(t):
    """Comes from her left and turns to whom she has come to see."""
    came, turn = 1 - ease(0.0, 0.80, t), ease(0.55, 0.90, t)
    isWalking = t < 0.80
    phase = ((1 - came) * 2.5 + 0.001) % 1 if isWalking else 0
    pose = Pose(hip=(0, 0, -0.016 - 0.008 * math.cos(4 * math.pi * phase) * isWalking),
                head=(0, 0, 30 * (1 - turn) * ease(0.25, 0.5, t)), bust=(1, 0, 4 * math.cos(2 * math.pi * phase) * isWalking))
    pose.turns["Body_1_hip"] = turned(0, 0, -90 * (1 - turn))
    steps(pose, (1.3 * came, 0), -90 * (1 - turn), phase)
    swing = math.cos(2 * math.pi * phase) * min(1, came * 4)
    return pose.arms((22 * swing + 2, 14, 0), (-22 * swing + 2, -14, 0), (-16 - 8 * swing, 5, 0), (-16 + 8 * swing, -5, 0))


def show_dress(t):
    """She shows what she wears: a hand on her waist, the other one a little off her skirt, one knee before the other."""
    pose = relaxed(t, 1.5).on_waist("R")
    turn = wave(t, 0.1)
    pose.turns["Body_1_hip"] = (0, -4.5, -9 + 2.5 * turn)
    pose.turns["Body_2_waist"] = (0, 4, 4)
    pose.turns["Body_3_bust"] = (-3 - 0.9 * wave(t), 2.5, 5)
    pose.turns["Body_5_head"] = (1, 6 + wave(t, 0.3), 3 - 2 * turn)
    pose.feet["L"] = (0.004, 0.010, 0, 0, 12)
    pose.feet["R"] = (0.022, -0.055, 0, 0, -14)
    pose.hands["L"] = (0.268, -0.030, 0.865 + 0.003 * wave(t), (0.7, 0.8, -0.3), palm("L", (0.75, -0.35, -0.55), (0.35, -0.2, 1)))
    return pose


class Between:
    """On the way from one pose to another."""

    def __init__(self, a, b, share):
        self.a, self.b, self.share = a, b, share

    def solve(self):
        (a, from_), (b, to) = self.a.solve(), self.b.solve()
        turns = {}
        for joint in {**a, **b}:
            x, y = a.get(joint, Quaternion()), b.get(joint, Quaternion())
            turns[joint] = x.slerp(y if x.dot(y) >= 0 else -y, self.share)
        return turns, from_.lerp(to, self.share)


def turn_round(t):
    """Once on her heel, with her arms a little out, to show what she wears."""
    yaw = 360 * ease(0.10, 0.80, t)
    out = ease(0.0, 0.3, t) - ease(0.65, 0.95, t)
    pose = Pose(hip=(0, 0, 0.010 * out), bust=(-2 * out, 0, 8 * out), head=(0, 0, 20 * math.sin(math.radians(yaw)) * out))
    pose.turns["Body_1_hip"] = turned(0, 0, yaw)
    steps(pose, (0, 0), yaw, 0)
    for side in "LR":
        dx, dy, _, _, turn = pose.feet[side]
        pose.feet[side] = (dx, dy, 0.02 * out, 22 * out, turn)
    pose.arms((-6 * out, 15 + 28 * out, 0), elbows=(-14 - 10 * out, 5, 0))
    return Between(pose, show_dress(0), 1 - ease(0.0, 0.16, t) + ease(0.74, 1.0, t))


def nod(t):
    """Says something, a hand before her, and nods."""
    pose = relaxed(t, 0.8)
    up = ease(0.0, 0.2, t) - ease(0.8, 1.0, t)
    beat = math.sin(t * 6 * math.pi) * (0.25 < t < 0.75)
    pose.turns["Body_3_bust"] = (-2 * up, 0, 5 * up)
    pose.turns["Body_5_head"] = (up * (5 + 7 * beat), 6 * up, 0)
    pose.hands["R"] = moved("R", up, (-0.130, -0.195, 0.975 + 0.008 * beat), (-0.6, 0.6, -0.7), palm("R", (0.45, -0.75, 0.30), (-0.55, -0.25, -0.75)))
    pose.hands["L"] = moved("L", up, (0.120, -0.160, 0.925), (0.6, 0.6, -0.7), palm("L", (-0.80, -0.45, -0.25), (0.25, -0.75, 0.25)))
    return pose


def glad(t):
    """Hops, her hands clasped before her chest."""
    up = ease(0.0, 0.16, t) - ease(0.78, 1.0, t)
    hop = max(0.0, math.sin((t - 0.18) / 0.5 * 2 * math.pi)) * (0.18 < t < 0.68)
    pose = relaxed(t, 1.4 - 1.1 * up)
    pose.hip.z += 0.055 * hop - 0.030 * up * (1 - hop)
    for side, x in (("L", 1), ("R", -1)):
        pose.feet[side] = tuple(V(pose.feet[side]).lerp(V((x * 0.004, 0, 0.055 * hop, 24 * hop, x * 9)), up))
        pose.hands[side] = moved(side, up, (x * 0.030 - 0.012, -0.165, 1.030 + 0.012 * hop), (x * 0.7, 0.4, -0.8),
                                 palm(side, (-x * 0.22, -0.30 - x * 0.30, 1), (x * 1, 0, 0.2)))
    pose.turns["Body_1_hip"] = (0, -4.5 * (1 - up), -6 * (1 - up))
    pose.turns["Body_3_bust"] = (0, 2.5 + 1.5 * up, 4)
    pose.turns["Body_5_head"] = (-3 * up, 6 + 3 * up, 5 * math.sin(t * 4 * math.pi) * up)
    return pose


def startled(t):
    """Starts back, a hand before her chest."""
    back = along(t, (0, 0.0), (0.10, 1.0), (0.55, 0.8), (1, 0.0))
    pose = relaxed(t, 0.4)
    pose.hip.y += 0.055 * back
    pose.hip.z -= 0.020 * back
    pose.turns["Body_2_waist"] = (-6 * back, 0, 0)
    pose.turns["Body_5_head"] = (7 * back, -5 * back, 0)
    pose.hands["R"] = moved("R", back, (-0.075, -0.140, 1.050), (-0.6, 0.4, -0.9), palm("R", (0.75, -0.10, 0.50), (-0.1, -1, 0.2)))
    pose.hands["L"] = moved("L", back, (0.262, 0.035, 0.820), (0.5, 0.8, -0.5), HANGING["L"][2])
    return pose


def stretch(t):
    """Stretches with her hands folded behind her, on her toes, and lets go: there is no room beside her for more."""
    up = ease(0.05, 0.30, t) - ease(0.66, 0.92, t)
    high = ease(0.22, 0.48, t) - ease(0.58, 0.80, t)
    pose = relaxed(t, 0.5)
    pose.hip += V((0, -0.012 * high, 0.030 * high))
    for side, x in (("L", 1), ("R", -1)):
        pose.feet[side] = (x * 0.004, 0, 0.028 * high, 26 * high, x * 9)
        aside = V((x * 0.060, 0, 0)) * math.sin(math.pi * up)  # round her skirt
        back = V((x * 0.040, 0.175 + 0.070 * high, 0.850 + 0.030 * high)) + aside
        pose.hands[side] = moved(side, up, back, (x * 0.9, 0.6, 0.1), palm(side, (-x * 0.35, 0.25, -1), (x * 0.2, 1, 0.2)), HANGING)
    pose.turns["Body_3_bust"] = (-5 * up - 8 * high, 3 * wave(t) * up, 0)
    pose.turns["Body_5_head"] = (-3 * up - 9 * high, 8 * high, 0)
    return pose


def showing(t, wrist, fingers, back):
    """Her left hand is out beside her, the other one on her hip."""
    pose = relaxed(t, 1.4)
    pose.on_waist("R")
    pose.hands["L"] = (*wrist, (0.5, 0.5, -0.9), palm("L", fingers, back))
    pose.turns["Body_3_bust"] = (-2 - 0.9 * wave(t), 0, 6)
    pose.turns["Body_5_head"] = (-1, 5 + wave(t), -2 + 3 * wave(t, 0.2))
    return pose


def hold_up(t):
    """What she holds stands upright, with its side to who looks at it."""
    return showing(t, (0.315, -0.150, 0.935 + 0.004 * wave(t)), (0.80, -0.55, 0), (0.52, 0.75, -0.14))


def offer(t):
    """Something floats over her open palm."""
    return showing(t, (0.290, -0.190, 0.935 + 0.004 * wave(t)), (0.80, -0.60, 0.05), (0.10, 0.05, -1))


def telephone(t):
    """She listens, a receiver at her ear and the other hand at that elbow."""
    pose = relaxed(t, 1.1)
    breath = 0.002 * wave(t)
    pose.hands["R"] = (-0.178, -0.022, 1.236 + breath, (-0.6, -0.5, -0.9), palm("R", (0.10, -0.80, 0.60), (-1, 0.05, 0.10)))
    pose.hands["L"] = (0.010, -0.165, 0.975 + breath, (0.7, 0.3, -0.8), palm("L", (-1, -0.10, 0.15), (0.1, -0.9, -0.4)))
    pose.turns["Body_5_head"] = (5, -6, -5 + 2 * wave(t, 0.2))
    return pose


MOTIONS = {
    "anim_n04_hom": (4.0, look_down), "anim_n05_hom": (1.4, turn_round), "anim_n06_hom": (1.6, walk_in),
    "anim_n07_hom": (2.0, walk_away), "anim_n08_hom": (2.4, nod), "anim_n09_hom": (1.7, glad),
    "anim_n10_hom": (1.8, startled), "anim_n11_hom": (3.4, stretch),
    "anim_n12_hom": (3.0, hold_up), "anim_n13_hom": (3.0, offer), "anim_n14_hom": (5.0, show_dress),
    "anim_n15_hom": (5.0, telephone),
}

bpy.ops.wm.read_factory_settings(use_empty=True)
make_motions(MOTIONS)
path = os.path.join(HERE, "..", "bundles", "allStatesAnimationController", "homeMotions.glb")
bpy.ops.export_scene.gltf(filepath=path, export_format="GLB", export_extras=True, export_texcoords=False, export_morph_normal=False,
                          export_nla_strips=True, export_force_sampling=True)
round_motions(path)
