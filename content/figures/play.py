"""Makes how the girls move on a day off, at golf, at volleyball, with a cat and with tea:

    blender -b -t 1 --factory-startup -P content/figures/play.py

They are motions as those in motions.py, in a model of their own beside them."""
import math
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)

import bpy  # noqa: E402
from mathutils import Vector as V  # noqa: E402

from motions import Pose, along, ease, make_motions, palm, relaxed, round_motions, wave  # noqa: E402

# --- golf: hands and club swing about a point before her neck, in a plane that leans to the ball

PIVOT, DOWN = V((0, -0.06, 1.13)), V((0, -0.36, -0.93)).normalized()
SIDE = V((1, 0, 0))  # her left: there she draws up


BACK = DOWN.cross(SIDE) * -1  # to her, out of that plane
LEAN = math.radians(30)  # the club lies aslant in her fists, as in golf_club.template


def gripped(side, at, club, way):
    """Where her wrist is and how her hand is turned whose fist closes there round the club. `way`: where its fingers point,
    as far as the club lets them."""
    way = (way - club * way.dot(club)).normalized()
    fingers, thumb = way * math.cos(LEAN) + club * math.sin(LEAN), club * math.cos(LEAN) - way * math.sin(LEAN)
    return at - fingers * 0.0622, palm(side, fingers, thumb.cross(fingers) if side == "L" else fingers.cross(thumb))


def swing_at(angle, cock, bend=1.0, breath=0.0):
    """The arms at that angle from the ball, in degrees, and the club so much further."""
    def way(degrees):
        a = math.radians(degrees)
        return DOWN * math.cos(a) + SIDE * math.sin(a)
    up = abs(angle) / 130
    hands = PIVOT + way(angle) * (0.335 - 0.05 * up) + V((0, 0, 0.05 * up + breath))
    club = way(angle + cock)
    turn = angle / 130
    pose = Pose(hip=(0.03 * -turn, 0.035 * bend, -0.045 * bend), pelvis=(14 * bend, 0, 26 * turn), waist=(5 * bend, 0, 16 * turn),
                bust=(5 * bend, 0, 26 * turn), neck=(2, 0, -22 * turn), head=(10 * bend, 0, -34 * turn * bend),
                left_foot=(0.085, 0, 0.012 * max(0, -turn), 20 * max(0, -turn), 6), right_foot=(-0.085, 0, 0.012 * max(0, turn), 8 * max(0, turn), -6))
    for side, x, at in (("R", -1, hands), ("L", 1, hands - club * 0.052)):
        wrist, turn = gripped(side, at + club * 0.12, club, BACK + SIDE * (0.25 * x))
        pose.hands[side] = (*wrist, (0.8 * x, 0.2, -0.7), turn)
    return pose


BEHIND = 9.0  # the club's head stands so far behind the ball


def address(t):
    """The club waggles."""
    return swing_at(BEHIND + 2 * wave(t * 2) * (t < 0.5), 3 * wave(t * 2, 0.15) * (t < 0.5), 1.0, 0.003 * wave(t))


def drive(t):
    """Up, through the ball at 0.62, and out."""
    angle = along(t, (0, BEHIND), (0.42, 128.0), (0.52, 118.0), (0.62, 0.0), (0.74, -62.0), (1, -62.0))
    cock = along(t, (0, 0.0), (0.42, 74.0), (0.52, 80.0), (0.62, 0.0), (0.74, -20.0), (1, -20.0))
    return finished(swing_at(angle, cock, along(t, (0, 1.0), (0.66, 1.0), (1, 0.35))), ease(0.64, 0.90, t))


def finished(pose, share, breath=0.0):
    """Both arms stretched out before her, the club upright: so one sees them from behind and from the side."""
    hands, club = V((-0.080, -0.330, 1.190 + breath)), V((-0.06, 0.11, 1)).normalized()
    for side, x, at in (("R", -1, hands), ("L", 1, hands - club * 0.052)):
        *there, pole, turn = pose.hands[side]
        wrist, grasp = gripped(side, at, club, V((-0.35 * x, -1, 0)))
        pose.hands[side] = (*V(there).lerp(wrist, share), pole, turn.slerp(grasp, share))
    for joint, turn in (("Body_1_hip", (2, 0, -18)), ("Body_2_waist", (0, 0, -8)), ("Body_3_bust", (-2, 0, -8)),
                        ("Body_4_neck", (0, 0, 0)), ("Body_5_head", (-8, 0, 8))):
        pose.turns[joint] = tuple(a + (b - a) * share for a, b in zip(pose.turns[joint], turn))
    return pose


def follow(t):
    """Looks after the ball until it lands."""
    return finished(swing_at(-62, -20, 0.35), 1, 0.004 * wave(t))


# --- volleyball

def ready(t):
    """Low on her knees, her hands before her: the ball may come at any moment."""
    beat = wave(t * 2)
    pose = relaxed(t, 0.2)
    pose.hip += V((0.016 * wave(t), -0.01, -0.075 + 0.010 * beat))
    pose.feet = {"L": (0.060, -0.03, 0, 0, 10), "R": (-0.060, 0.05, 0, 0, -12)}
    pose.turns["Body_1_hip"] = (15, 0, 0)
    pose.turns["Body_3_bust"] = (9, 0, 0)
    pose.turns["Body_5_head"] = (-17, 2 * wave(t), 0)
    for side, x in (("L", 1), ("R", -1)):
        pose.hands[side] = (x * 0.085, -0.370, 0.950 + 0.012 * beat, (x * 0.45, 0.2, -1.0), palm(side, (x * 0.15, -1, 0.35), (x, 0, -0.5)))
    return pose


def dig(t):
    """Low, both arms before her, and up from the knees."""
    low = along(t, (0, 0.0), (0.30, 1.0), (0.55, 1.0), (0.72, 0.25), (1, 0.0))
    lift = ease(0.55, 0.70, t) - ease(0.78, 1.0, t)
    pose = relaxed(t, 1 - low)
    pose.hip += V((0, -0.02 * low, -0.20 * low))
    pose.feet = {"L": (0.11 * low, 0.02, 0, 0, 10), "R": (-0.11 * low, -0.06 * low, 0, 0, -10)}
    pose.turns["Body_1_hip"] = (18 * low, 0, 0)
    pose.turns["Body_3_bust"] = (8 * low, 0, 0)
    pose.turns["Body_5_head"] = (-24 * low - 8 * lift, 0, 0)
    held = max(low, lift)
    for side, x in (("L", 1), ("R", -1)):
        rest = V((x * 0.275, -0.03, 0.86))
        goal = V((x * 0.02, -0.36, 0.80 + 0.24 * lift))
        pose.hands[side] = (*rest.lerp(goal, held), (x * 0.9, 0.2, -0.8))
    return pose


def toss(t):
    """Both hands over her head, and the ball goes up."""
    up = ease(0.05, 0.35, t) - ease(0.78, 1.0, t)
    push = ease(0.42, 0.56, t) - ease(0.66, 0.85, t)
    pose = relaxed(t, 0.4)
    pose.hip.z += -0.055 * up * (1 - push) + 0.035 * push
    for side, x in (("L", 1), ("R", -1)):
        pose.feet[side] = (x * 0.03 * up, 0, 0.03 * push, 26 * push, x * 9)
        rest, goal = V((x * 0.275, -0.03, 0.86)), V((x * (0.10 + 0.03 * push), -0.10, 1.50 + 0.13 * push))
        pose.hands[side] = (*rest.lerp(goal, up), (x * 1.0, -0.5, -0.1))
    pose.turns["Body_5_head"] = (-24 * up, 0, 0)
    pose.turns["Body_3_bust"] = (-5 * up, 0, 0)
    return pose


def spike(t):
    """A leap, and her right arm comes down on the ball."""
    squat = ease(0.0, 0.18, t) - ease(0.20, 0.30, t) + 0.7 * (ease(0.70, 0.78, t) - ease(0.84, 1.0, t))
    flight = max(0.0, math.sin((t - 0.24) / 0.48 * math.pi)) * (0.24 < t < 0.72)
    back = along(t, (0, 0.0), (0.36, 1.0), (0.46, 1.0), (0.54, -1.0), (0.72, -0.6), (1, 0.0))
    pose = relaxed(t, 0.2)
    pose.hip += V((0, 0, 0.42 * flight - 0.14 * squat))
    for side, x in (("L", 1), ("R", -1)):
        pose.feet[side] = (x * 0.02, 0.16 * flight, 0.42 * flight + 0.12 * flight * (side == "L"), 46 * flight, x * 8)
    pose.turns["Body_1_hip"] = (12 * squat - 10 * max(0, back) + 14 * max(0, -back), 0, 0)
    pose.turns["Body_3_bust"] = (-12 * max(0, back) + 10 * max(0, -back), 0, -22 * back)
    pose.turns["Body_5_head"] = (-14 * max(0, back), 0, 10 * back)
    raised = ease(0.16, 0.34, t) - ease(0.74, 0.96, t)
    high, low = max(0, back), max(0, -back)
    pose.arms((2 - 150 * raised * (1 - low) - 62 * low * raised, 15 - 10 * raised, 0),
              (2 + (high * -168 - low * 70 - (1 - high - low) * 120) * raised, -15 + 4 * raised, 0),
              (-14 - 12 * raised, 5, 0), (-14 - 74 * high * raised, -5, 0))
    return pose


def joy(t):
    """Turns her fists in the air, from one foot to the other."""
    up = ease(0.0, 0.15, t) - ease(0.85, 1.0, t)
    beat = wave(t * 3)
    pose = relaxed(t, 0.2)
    pose.hip += V((0.030 * beat * up, 0, 0.030 * abs(beat) * up - 0.03 * up))
    for side, x in (("L", 1), ("R", -1)):
        lift = max(0.0, x * beat) * up
        pose.feet[side] = (x * 0.02, 0, 0.07 * lift, 20 * lift, x * 9)
    pose.turns["Body_3_bust"] = (-4 * up, 5 * beat * up, 0)
    pose.turns["Body_5_head"] = (-8 * up, 6 * beat * up, 0)
    return pose.arms((2 - 142 * up, 15 + 12 * up, 0), elbows=(-14 - 30 * up - 12 * beat * up, 5, 0))


# --- at home on the roof

def stroke(t):
    """Bends over who sits before her, and strokes its head."""
    way = wave(t)
    pose = relaxed(t, 0.2)
    pose.hip += V((0.004 * way, 0.07, -0.060))
    pose.turns["Body_1_hip"] = (25, 0, 0)
    pose.turns["Body_2_waist"] = (11, 0, 0)
    pose.turns["Body_3_bust"] = (8, 0, 5 + 2 * way)
    pose.turns["Body_5_head"] = (-12, 2 * way, -20)
    pose.hands["R"] = (-0.194 + 0.018 * way, -0.380, 0.516 - 0.003 * abs(way), (-1.0, 0.2, 0.1),
                       palm("R", (0.9, -0.45, -0.14 - 0.06 * way), (0.15, -0.45, 0.9)))
    pose.hands["L"] = (0.060, 0.120, 0.880, (1.0, 0.5, -0.2))
    return pose


def pour(t):
    """Holds a pot high beside her, by its handle."""
    pose = relaxed(t, 0.4)
    pose.hands["L"] = (0.268, -0.115, 1.095, (1.0, 0.5, -0.7), palm("L", (-0.35, -0.55, 0.75), (0.75, -0.55, 0.1)))
    pose.hands["R"] = (-0.070, -0.165, 0.900, (-0.8, 0.5, -0.5), palm("R", (0.9, -0.1, -0.3), (0.1, -1, 0.25)))
    pose.turns["Body_3_bust"] = (1 - 0.7 * wave(t), -3, 0)
    pose.turns["Body_5_head"] = (9, 4, -6 + wave(t))
    return pose


MOTIONS = {
    "anim_n21_hom": (3.6, address), "anim_n22_hom": (1.5, drive), "anim_n23_hom": (3.0, follow),
    "anim_n24_hom": (1.2, dig), "anim_n25_hom": (1.3, toss), "anim_n26_hom": (1.4, spike), "anim_n27_hom": (2.0, joy),
    "anim_n28_hom": (1.8, ready), "anim_n29_hom": (1.6, stroke), "anim_n30_hom": (3.0, pour),
}

bpy.ops.wm.read_factory_settings(use_empty=True)
make_motions(MOTIONS)
path = os.path.join(HERE, "..", "bundles", "allStatesAnimationController", "playMotions.glb")
bpy.ops.export_scene.gltf(filepath=path, export_format="GLB", export_extras=True, export_texcoords=False, export_morph_normal=False,
                          export_nla_strips=True, export_force_sampling=True)
round_motions(path)
