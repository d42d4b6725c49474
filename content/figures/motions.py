"""The motions that all bodies share, as functions of time. Feet and hands are told by their places; knees and elbows
find theirs."""
import json
import math
import struct

import bpy
import numpy as np
from mathutils import Matrix, Quaternion, Vector as V

from skeleton import JOINTS, hand_axes, make_rig, set_pose, turned

RATE = 15  # keys a second
AHEAD = V((0, -1, 0))


def place(joint):
    return V(JOINTS[joint][1])


def wave(t, phase=0.0):
    return math.sin(2 * math.pi * (t + phase))


def ease(a, b, t):
    t = max(0.0, min(1.0, (t - a) / (b - a)))
    return t * t * (3 - 2 * t)


def along(t, *keys):
    """Eased between (time, value) pairs; values are numbers or tuples."""
    for (a, x), (b, y) in zip(keys, keys[1:]):
        if t <= b:
            s = ease(a, b, t)
            return tuple(p + (q - p) * s for p, q in zip(x, y)) if isinstance(x, tuple) else x + (y - x) * s
    return keys[-1][1]


def palm(side, fingers, back):
    """How a hand is turned whose fingers point there, and its back there."""
    a = V(fingers).normalized()
    b = (V(back) - a * a.dot(V(back))).normalized()
    return (Matrix((a, b, a.cross(b))).transposed() @ hand_axes(side).transposed()).to_quaternion()


def barrel(ahead, up=(0, 0, 1)):
    """The same for her right hand by the gun in it: where it aims, and where its upper side is."""
    return palm("R", ahead, V(ahead).cross(V(up)))


def blade(tip, flat):
    """And by the blade in it: where that points, and what its flat side looks at."""
    tip = V(tip).normalized()
    flat = (V(flat) - tip * tip.dot(V(flat))).normalized()
    return Matrix((flat, -tip, flat.cross(-tip))).transposed().to_quaternion()


class Pose:
    """`turns` about the axes of the body at rest; hip, feet and hands in metres from where they rest."""

    def __init__(self, hip=(0, 0, 0), **turns):
        self.hip = V(hip)
        self.turns = {"Body_1_hip": turns.pop("pelvis", (0, 0, 0)), "Body_2_waist": turns.pop("waist", (0, 0, 0)),
                      "Body_3_bust": turns.pop("bust", (0, 0, 0)), "Body_4_neck": turns.pop("neck", (0, 0, 0)),
                      "Body_5_head": turns.pop("head", (0, 0, 0))}
        self.feet = {"L": turns.pop("left_foot", None), "R": turns.pop("right_foot", None)}
        self.hands = {"L": turns.pop("left_hand", None), "R": turns.pop("right_hand", None)}
        self.isHeld = False  # the hands' places move with her chest
        self.onWaist = ()  # the sides whose hands lie there
        self.between = None  # where her left hand is, seen from the right one, when both hold the same
        self.turns.update(turns)

    def hold(self, right, left):
        """Both hands at places before her chest as it rests."""
        self.isHeld, self.hands = True, {"R": right, "L": left}
        return self

    def on_waist(self, *sides):
        """A hand on her waist: its fingers ahead, its elbow out and behind."""
        self.onWaist = sides
        return self

    def aim(self, high=0.0):
        """The gun points ahead, far enough beside her to be seen from behind; her free arm balances it."""
        return self.hold((-0.306, -0.190, 1.024 + high, (-0.6, 0.5, -0.8), barrel(AHEAD)), (0.300, -0.060, 0.960, (0.6, 0.6, -0.4)))

    def both_hands(self, grip, ahead, up=(0, 0, 1), reach=0.20, low=0.048):
        """Both hands at a gun: the right one round its grip, the left one so far ahead of it round or below the barrel."""
        ahead = V(ahead).normalized()
        up = (V(up) - ahead * ahead.dot(V(up))).normalized()
        beside, fingers = up.cross(ahead), 0.0625
        grasp = (up * 0.45 - beside * 0.85).normalized()
        barrel_at = V(grip) + ahead * (reach + 0.005) + up * (low - 0.019)
        right, left = V(grip) - ahead * fingers, barrel_at - grasp * fingers + ahead.cross(grasp) * 0.007
        self.hands = {"R": (*right, (-0.6, 0.5, -0.9), barrel(ahead, up)),
                      "L": (*right, (0.7, 0.3, -0.9), palm("L", grasp, ahead.cross(grasp)))}
        self.between = left - right
        return self

    def arms(self, left, right=None, elbows=None, other=None):
        """Shoulders and elbows; told for her left, and mirrored where the right isn't told."""
        def mirrored(t):
            return (t[0], -t[1], -t[2])
        self.hands = {"L": None, "R": None}
        self.turns["Arm_L_2_arm"], self.turns["Arm_R_2_arm"] = left, right or mirrored(left)
        elbows = elbows or (-10, 4, 0)
        self.turns["Arm_L_3_forearm"], self.turns["Arm_R_3_forearm"] = elbows, other or mirrored(elbows)
        return self

    def solve(self):
        """All joints as quaternions, and where the hip is."""
        turns = {name: t if isinstance(t, Quaternion) else turned(*t) for name, t in self.turns.items()}
        world, at = {"center": Quaternion()}, {"center": V()}

        def follow(joint):
            parent = JOINTS[joint][0]
            if parent not in world:
                follow(parent)
            offset = place(joint) - place(parent) + (self.hip if joint == "Body_1_hip" else V())
            at[joint] = at[parent] + world[parent] @ offset
            world[joint] = world[parent] @ turns.get(joint, Quaternion())

        def reach(first, second, third, target, pole, level):
            for joint in (first, second, third):
                turns.pop(joint, None)
            follow(first)
            parent = world[JOINTS[first][0]]
            a, b = place(second) - place(first), place(third) - place(second)
            goal = parent.inverted() @ (target - at[first])
            d = min(max(goal.length, abs(a.length - b.length) + 0.01), a.length + b.length - 0.002)
            way = goal.normalized()
            pole = parent.inverted() @ V(pole)
            pole = (pole - way * pole.dot(way)).normalized()
            c = (a.length ** 2 + d * d - b.length ** 2) / (2 * a.length * d)
            upper = way * c + pole * math.sqrt(max(0, 1 - c * c))
            turns[first] = a.rotation_difference(upper)
            lower = (way * d - upper * a.length).normalized()
            turns[second] = b.rotation_difference(turns[first].inverted() @ lower)
            if level is not None:
                turns[third] = (parent @ turns[first] @ turns[second]).inverted() @ level

        for side, x in (("L", 1), ("R", -1)):
            if side in self.onWaist:
                follow("Body_2_waist")
                waist = world["Body_2_waist"]
                there = at["Body_2_waist"] + waist @ (V((x * 0.122, 0.026, 0.950)) - place("Body_2_waist"))
                reach(f"Arm_{side}_2_arm", f"Arm_{side}_3_forearm", f"Arm_{side}_4_hand", there, V((x, 0.75, 0.05)),
                      waist @ palm(side, (-x * 0.34, -0.88, -0.34), (x, -0.4, 0.1)))
            if self.feet[side] is not None:
                told = self.feet[side]
                dx, dy, dz, pitch, yaw = (*told, 0, 0, 0, 0, 0)[:5]
                reach(f"Leg_{side}_1_thigh", f"Leg_{side}_2_shin", f"Leg_{side}_3_foot",
                      place(f"Leg_{side}_3_foot") + V((dx, dy, dz)), V((x * 0.12 + math.sin(math.radians(yaw)), -1, 0.1)),
                      turned(0, 0, yaw) @ turned(pitch))
            if self.hands[side] is not None and side not in self.onWaist:
                told = self.hands[side]
                target, bust = V(told[:3]), "Body_3_bust"
                if self.isHeld:
                    follow(bust)
                    target = at[bust] + world[bust] @ (target - place(bust))
                if side == "L" and self.between:
                    target += self.between
                pole = V(told[3]) if len(told) > 3 else V((x * 0.5, 0.5, -0.8))
                reach(f"Arm_{side}_2_arm", f"Arm_{side}_3_forearm", f"Arm_{side}_4_hand", target, pole,
                      None if len(told) < 5 else told[4] if isinstance(told[4], Quaternion) else turned(*told[4]))
        return turns, self.hip


# --- at home

# Where hands rest between gestures: their place, the elbow's way, how the hand is turned
HANGING = {"L": ((0.212, -0.042, 0.795), (0.5, 1, 0), Quaternion((0.975, -0.123, 0.184, 0.012))),
           "R": ((-0.212, -0.042, 0.795), (-0.5, 1, 0), Quaternion((0.975, -0.123, -0.184, -0.012)))}
FOLDED = {"L": ((0.052, -0.150, 0.905), (0.45, 0.6, -0.4), palm("L", (-0.85, -0.10, -0.55), (0.1, -1, 0.25))),
          "R": ((-0.048, -0.178, 0.905), (-0.45, 0.6, -0.4), palm("R", (0.90, -0.02, -0.45), (0.1, -1, 0.25)))}


def moved(side, share, place, pole, level, rest=FOLDED):
    """A hand on its way from where it rests."""
    a, b, c = rest[side]
    level = level.copy()
    if c.dot(level) < 0:
        level.negate()
    return (*V(a).lerp(V(place), share), tuple(V(b).lerp(V(pole), share)), c.slerp(level, share))


def relaxed(t, sway=1.0, **more):
    """She stands at ease, her weight on her left foot, and breathes."""
    breath = wave(t)
    pose = Pose(hip=(0.020 * sway, 0, -0.006 - 0.003 * sway - 0.0025 * breath), pelvis=(0, -3.2 * sway, -2 * sway),
                bust=(0.8 - 0.9 * breath, 1.2 * sway, sway), waist=(0, 2.6 * sway, sway), neck=(0.5, 0, 0),
                head=(0.8 * breath, 1.5, 2 * wave(t, 0.2)),
                left_foot=(0.006, 0.004, 0, 0, 8), right_foot=(-0.012 - 0.014 * sway, -0.010 - 0.026 * sway, 0, 0, -13 - 7 * sway))
    pose.arms((1, 17 + 0.8 * breath, 0), (-2, -18 - 0.8 * breath, 0), (-16, 7, 0), (-19, -9, 0))
    pose.turns.update({k: v for k, v in more.items()})
    return pose


def greet(t):
    """Waves with her right hand."""
    pose = relaxed(t, 0.6)
    up = ease(0.05, 0.28, t) - ease(0.80, 0.98, t)
    shake = math.sin((t - 0.28) * 2 * math.pi * 5.2) * (1 if 0.28 < t < 0.80 else 0) * up
    # Beside her own head, and before her hair: who stands next to her keeps her face.
    pose.hands["R"] = moved("R", up, (-0.262 - 0.022 * shake, -0.165, 1.215), (-0.7, 0.2, -0.9),
                            palm("R", (-0.10 - 0.34 * shake, -0.06, 1), (0.15, 1, 0.1)))
    pose.hands["L"] = moved("L", up, *HANGING["L"])
    pose.turns["Body_5_head"] = (-2 * up, -7 * up, 4 * up)
    pose.turns["Body_3_bust"] = (0, -3 * up, 3 * up)
    return pose


def rock(t):
    """Ako: hands behind her back, she rocks on her toes and looks who comes."""
    tip = 0.5 - 0.5 * math.cos(2 * math.pi * t * 2)
    pose = relaxed(t, 0.7)
    pose.hip += V((0, -0.012 * tip, 0.012 * tip))
    for side, x in (("L", 1), ("R", -1)):
        pose.feet[side] = (x * 0.004, 0, 0.016 * tip, 13 * tip, x * 8)
        pose.hands[side] = (x * 0.045, 0.150, 0.855, (x * 0.9, 0.7, 0.1))
    pose.turns["Body_3_bust"] = (-5, 0, 0)
    pose.turns["Body_5_head"] = (3, 5 * wave(t), 12 * wave(t))
    return pose


def listen(t):
    """Mio: one hand on the other, and she listens to something far away."""
    pose = relaxed(t, 1.5)
    breath = wave(t)
    for side in "LR":
        place, pole, level = FOLDED[side]
        pose.hands[side] = (*V(place) + V((0, 0, 0.002 * breath)), pole, level)
    pose.turns["Body_3_bust"] = (2.5 - 0.8 * breath, -2, -4)
    pose.turns["Body_5_head"] = (5, -9, 14 + 4 * along(t, (0, 0.0), (0.3, 1.0), (0.7, 1.0), (1, 0.0)))
    return pose


def impatient(t):
    """Sena: hands on her waist, and a foot that would rather run."""
    pose = relaxed(t, 1.6).on_waist("L", "R")
    tap = max(0.0, math.sin(2 * math.pi * t * 4)) * (t < 0.5)
    pose.feet["L"] = (0.075, -0.03, 0.012 * tap, -16 * tap, 20)
    pose.feet["R"] = (-0.060, 0.02, 0, 0, -18)
    pose.turns["Body_3_bust"] = (-4 - 0.9 * wave(t), 0, 4)
    pose.turns["Body_5_head"] = (-3, 0, -8 + 10 * along(t, (0, 0.0), (0.55, 0.0), (0.7, 1.0), (0.9, 1.0), (1, 0.0)))
    return pose


def count(t):
    """Lila: one hand in the other, and with each beat she has counted something."""
    pose = relaxed(t, 0.5)
    beat = max(0.0, math.sin(2 * math.pi * t * 3)) ** 2
    pose.hands["L"] = (0.070, -0.165, 0.930, (0.9, 0.2, -0.7))
    pose.hands["R"] = (-0.030, -0.175, 0.965 + 0.022 * beat, (-0.9, 0.1, -0.6))
    pose.turns["Body_5_head"] = (7 - 3 * beat, 6, 5 + 5 * wave(t))
    return pose


def count_down(t):
    """Lila's entrance: her gun up, three beats of it, and on the last one she swings it to where they go."""
    up, out = along(t, (0, 0.0), (0.14, 1.0), (0.60, 1.0), (0.68, 0.0)), along(t, (0.60, 0.0), (0.68, 1.0), (0.90, 1.0), (1, 0.2))
    beat = max(0.0, math.sin(2 * math.pi * (t - 0.14) / 0.153)) * (0.14 < t < 0.60)
    pose = hover(0.15 * out, 0, 0.2 * out)(t * 0.8)
    pose.turns["Body_1_hip"] = (4 + 4 * out, 0, 6 - 14 * out)
    pose.turns["Body_3_bust"] = (-2, 0, -8 + 22 * out)
    pose.turns["Body_5_head"] = (-3 + 5 * beat, 9 * up, 2 - 8 * out)
    pose.arms((10, 14, 0), elbows=(-22, 10, 0))
    pose.isHeld = True
    there, level = V((-0.285, -0.050, 0.850)), barrel((-0.20, -0.20, -1), (-0.4, -1, 0))
    for share, goal, turn in ((up, (-0.205, -0.185, 1.045 + 0.025 * beat), barrel((-0.05 - 0.10 * beat, -0.10, 1), (-1, 0, 0))),
                               (out, (-0.235, -0.270, 1.110), barrel(AHEAD))):
        there, level = there.lerp(V(goal), share), level.slerp(turn, share)
    pose.hands["R"] = (*there, (-0.7, 0.4, -0.9), level)
    return pose


def think(t):
    """A hand at her chin."""
    pose = relaxed(t, 1.3)
    up = ease(0.03, 0.20, t) - ease(0.82, 0.97, t)
    pose.hands["R"] = moved("R", up, (-0.062, -0.172, 1.128), (-0.7, 0.2, -0.9), palm("R", (0.36, 0.05, 1), (-0.45, -1, 0.1)))
    pose.hands["L"] = moved("L", up, (0.020, -0.165, 0.985), (0.7, 0.3, -0.8), palm("L", (-1, -0.10, 0.25), (0.1, -0.9, -0.5)))
    pose.turns["Body_5_head"] = (5 * up, 8 * up, -8 * up + 3 * wave(t * 2))
    return pose


def walk(way, stride=0.20, lift=0.06, bounce=0.012, sway=1.0):
    """`way`: where she goes, (right, ahead)."""
    dx, dy = -way[0], -way[1]

    def at(t):
        def foot(phase):
            p = (t + phase) % 1
            if p < 0.5:  # on the ground
                s, up = 1 - 4 * p, 0
            else:
                s, up = -1 + 4 * (p - 0.5), math.sin((p - 0.5) * 2 * math.pi)
            ahead = way[1] or abs(way[0]) * 0.0
            roll = (10 * max(0, -s) if up == 0 else 26 * up * max(0, -s) - 12 * max(0, s) * up) * ahead
            return (dx * stride * s, dy * stride * s, lift * max(0, up) + 0.012 * (roll > 0) * roll / 10, roll)
        a, b = foot(0.0), foot(0.5)
        swing = math.cos(2 * math.pi * t)
        pose = Pose(hip=(0.010 * wave(t, -0.02) * sway, 0, -0.020 - bounce * math.cos(4 * math.pi * t)),
                    pelvis=(2.0 * way[1], 2.5 * wave(t) * sway, -5 * swing * way[1]),
                    bust=(2.0 * way[1], -2.0 * wave(t) * sway, 7 * swing * way[1]), head=(-2 * way[1], 0, -2 * swing * way[1]),
                    left_foot=a, right_foot=b)
        pose.arms((24 * swing * way[1], 15, 0), (-24 * swing * way[1], -15, 0), (-16 - 8 * swing, 5, 0), (-16 + 8 * swing, -5, 0))
        return pose
    return at


# --- in battle

def hover(lean=0.0, side=0.0, rush=0.0, sword=False):
    """She hangs on her jets, gun ahead; `lean` into the way that she flies."""
    def at(t):
        bob = wave(t)
        kick = 10 * wave(t, 0.25)
        pitch = 10 + (36 if lean > 0 else 30) * lean
        pose = Pose(hip=(0, 0, 0.012 * bob), pelvis=(pitch, -27 * side, 9), waist=(2, 0, -3),
                    bust=(-2 - 8 * lean + bob, 8 * side, -10), neck=(0, 0, 0), head=(1 - pitch + 8 * lean, 15 * side, 4))
        pose.turns.update({
            "Leg_L_1_thigh": (-26 + 12 * max(0, lean) - 26 * max(0, -lean) + kick * 0.25, -4 + 12 * side, 0),
            "Leg_L_2_shin": (44 - 16 * rush, 0, 0), "Leg_L_3_foot": (24, 0, 0),
            "Leg_R_1_thigh": (6 + 12 * max(0, lean) - 20 * max(0, -lean) - kick * 0.25, 4 + 12 * side, 0),
            "Leg_R_2_shin": (34 - 12 * rush + kick * 0.3, 0, 0), "Leg_R_3_foot": (28, 0, 0)})
        if sword:
            pose.arms((22, -12, 0), (-38, 20, 0), (-34, 20, 0), (-42, -24, 0))
            pose.turns["Arm_R_4_hand"] = (-14, 0, 0)
        else:
            pose.aim()
        return pose
    return at


def step(way):
    """A short dash: she throws herself into it and catches herself."""
    def at(t):
        force = along(t, (0, 0.3), (0.18, 1.0), (0.55, 0.8), (1, 0.0))
        return hover(way[1] * force, way[0] * force, force, True)(t * 0.5)
    return at


def stay(t):
    """Waits for long: she lowers her arms."""
    pose = hover()(t)
    pose.turns["Body_1_hip"] = (3, 0, 4)
    pose.turns["Body_5_head"] = (-2, 3, 14 * wave(t))
    return pose.arms((6, 8, 0), (4, -14, 0), (-22, 10, 0), (-26, -8, 0))


def aim(t):
    """The gun a little higher, and a look along it."""
    pose = hover()(t)
    pose.turns["Body_1_hip"] = (8, 0, 8)
    pose.turns["Body_5_head"] = (-6, 6, 2 * wave(t))
    return pose.aim(0.045)


BOW_TILT, BOW_AT = 40, (-0.357, -0.225, 1.165)  # degrees to her right; her wrist, before her chest


def bow(lean=0.0, side=0.0, rush=0.0, pull=None):
    """Her right fist holds a bow out, tilted so far that one sees both its ends from behind, and her left hand has drawn the
    string to her chest; `pull` tells how far. Her right side is ahead, and her eyes on whom she aims at."""
    def at(t):
        pose = hover(lean, side, rush)(t)
        drawn = pull(t) if pull else 1.0
        for joint, yaw in (("Body_2_waist", 14), ("Body_3_bust", 30), ("Body_4_neck", -16), ("Body_5_head", -28)):
            x, y, _ = pose.turns[joint]
            pose.turns[joint] = (x, y, yaw)
        tilt = math.radians(BOW_TILT)
        up = V((-math.sin(tilt), 0, math.cos(tilt)))
        way, high = (*BOW_AT,), 0.063
        pose.hold((*way, (-0.5, 0.3, -0.8), barrel(AHEAD, up)), (*way, (1, 0.7, 0.35), palm("L", (-0.35, -1, -0.1), (0.5, 0, 1))))
        pose.between = V((0.010, 0.060 + 0.288 * drawn, 0)) + up * high
        return pose
    return at


def loose(t):
    """How far her hand has the string: she lets it go, takes it up again with another arrow, and draws."""
    return along(t, (0, 1.0), (0.11, 1.06), (0.44, 0.0), (0.78, 1.0), (1, 1.0))


def guard(t):
    """The sword across, ready to strike."""
    pose = hover(0.1, 0, 0, True)(t)
    pose.turns["Body_3_bust"] = (2, 0, -18 + 1.5 * wave(t))
    pose.turns["Body_5_head"] = (-8, 0, 14)
    return pose.arms((-20, -18, 0), (-52, 24, 10), (-60, 24, 0), (-48, -20, 0))


def stagger(t):
    hit = along(t, (0, 0.0), (0.12, 1.0), (0.45, 0.7), (1, 0.0))
    pose = hover(-0.5 * hit)(t * 0.5)
    pose.turns["Body_5_head"] = (22 * hit - 8, 12 * hit, 10 * hit)
    pose.turns["Body_3_bust"] = (16 * hit, 6 * hit, -14 * hit)
    return pose.arms((-30 * hit, -42 * hit - 10, 0), (-20 * hit, 50 * hit, 0), (-60 * hit - 30, 0, 0), (-40 * hit - 30, 0, 0))


def recover(t):
    """Turns over once and hangs again."""
    curl = along(t, (0, 1.0), (0.5, 0.9), (1, 0.0))
    pose = hover()(t)
    pose.turns["Body_1_hip"] = (-360 * (1 - ease(0, 0.62, t)) + 10, 0, 8)
    pose.turns["Leg_L_1_thigh"], pose.turns["Leg_R_1_thigh"] = (-24 - 70 * curl, 0, 0), (4 - 86 * curl, 0, 0)
    pose.turns["Leg_L_2_shin"], pose.turns["Leg_R_2_shin"] = (42 + 62 * curl, 0, 0), (34 + 66 * curl, 0, 0)
    return pose


def enter(t):
    """Flies in from above and takes her gun up."""
    come = 1 - ease(0.0, 0.6, t)
    pose = hover(0.9 * come, 0, come)(t * 0.5)
    up = ease(0.55, 0.85, t)
    pose.aim()
    (*right, pole, level), left = pose.hands["R"], pose.hands["L"]
    way = V((-0.30, 0.05 + 0.16 * come, 0.87)).lerp(V(right), up)
    pose.hands["R"] = (*way, pole, barrel((-0.25, 0.3 * come, -1)).slerp(level, up))
    pose.hands["L"] = (*V((0.30, 0.05 + 0.16 * come, 0.87)).lerp(V(left[:3]), up), left[3])
    return pose


def take_over(t):
    """Comes down to where another one has just left."""
    pose = enter(t)
    pose.hip += V((0, 0, 2.2 * (1 - min(1, t / 0.45)) ** 2))
    return pose


def late(wait):
    """Comes after the one in front."""
    return lambda t: enter((t - wait) / (1 - wait) if t > wait else 0)


def fly(t):
    """On to the next area: stretched out, arms at her sides."""
    pose = hover(1.25, 0.12 * wave(t), 1)(t * 2)
    return pose.arms((34, 16, 0), (30, -18, 0), (-14, 4, 0), (-16, -4, 0))


def landed(t, wide=1.0):
    """On her feet again, out of breath."""
    breath = wave(t * 3)
    pose = Pose(hip=(0, 0, -0.012 - 0.004 * breath), bust=(-1.2 * breath, 0, 0), head=(1.0 * breath, 0, 0),
                left_foot=(0.035 * wide, -0.02, 0, 0, 14), right_foot=(-0.035 * wide, 0.02, 0, 0, -18))
    return pose.arms((4, 8, 0), (4, -14, 0), (-18, 8, 0), (-20, -8, 0))


def gun_beside(pose, grip, ahead, up=(-1, 0, 0)):
    """Her right hand at its grip; the barrel stays clear of her hair."""
    ahead = V(ahead).normalized()
    pose.hands["R"] = (*(V(grip) - ahead * 0.0625), (-0.5, 0.6, -0.9), barrel(ahead, up))


def cheer(t):
    """Won! She jumps, and clenches her fist; her gun and her elbow stay close to her, so that one sees the others."""
    pose = landed(t, 1.6)
    crouch, jump = ease(0.04, 0.12, t) - ease(0.12, 0.18, t), ease(0.13, 0.21, t) - ease(0.22, 0.30, t)
    up = ease(0.12, 0.22, t)
    high = V((0, 0, 0.16 * jump - 0.08 * crouch))
    pose.hip += V((0.014 * up, 0, 0.16 * jump - 0.10 * crouch))
    for side in "LR":
        x, y, z, pitch, yaw = pose.feet[side]
        pose.feet[side] = (x, y + 0.06 * jump, z + 0.15 * jump, 26 * jump, yaw)
    pose.hands["L"] = (*(V((0.232, -0.042, 0.795)).lerp(V((0.150, -0.215, 1.110 + 0.010 * wave(t * 4))), up) + high), tuple(V((0.7, 0.4, -0.9)).lerp(V((0, 0.5, -1)), up)),
                       turned(0).slerp(palm("L", (-0.25, -0.15, 1), (0.55, -1, 0)), up))
    gun_beside(pose, V((-0.235, -0.165, 0.905)) + high, (0.05, -0.05, 1), (0.38, 0.92, 0))
    pose.turns["Body_1_hip"] = (0, -4 * up, 0)
    pose.turns["Body_3_bust"] = (-3 * up, 4 * up, 6 * up)
    pose.turns["Body_5_head"] = (-2 * up, 7 * up, -4 * up)
    return pose


def nod_to_all(t):
    """Her gun upright beside her, the other hand on her hip; she nods to the others."""
    pose = relaxed(t * 2, 1.4)
    nod = ease(0.42, 0.47, t) - ease(0.49, 0.56, t)
    pose.on_waist("L")
    gun_beside(pose, (-0.205, -0.175, 0.925), (-0.10, -0.04, 0.99), (0.22, 0.97, 0))  # nothing of it before her face
    pose.turns["Body_5_head"] = (8 * nod - 1, -5, -8)
    return pose


def wave_to_you(t):
    """Lets her gun down, and waves with the other hand."""
    pose = relaxed(t * 2, 1.2)
    up = ease(0.06, 0.20, t)
    shake = math.sin((t - 0.2) * 2 * math.pi * 5) * up * (1 - ease(0.62, 0.74, t))
    pose.hands["L"] = (*V((0.232, -0.042, 0.795)).lerp(V((0.200 + 0.020 * shake, -0.175, 1.205)), up), (0.6, 0.3, -0.9),
                       turned(0).slerp(palm("L", (0.06 + 0.28 * shake, -0.06, 1), (-0.15, 1, 0.1)), up))
    gun_beside(pose, (-0.255, -0.090, 0.800), (-0.10, -0.20, -0.97), (-0.4, -1, 0))
    pose.turns["Body_5_head"] = (-1, 8 * up, 6 * up)
    return pose


def both_up(t):
    """Above the others: both hands up, her gun in one of them."""
    pose = hover(-0.1)(t * 3)
    pose.turns["Body_1_hip"] = (2, 4 * wave(t * 2), 0)
    pose.turns["Body_3_bust"] = (-4, 0, 0)
    pose.turns["Body_5_head"] = (4, 5 + 3 * wave(t * 2), 0)
    pose.isHeld = True
    pose.hands["L"] = (0.255, -0.120, 1.260 + 0.010 * wave(t * 4), (0.8, 0.1, -0.9), palm("L", (0.20, -0.10, 1), (1, -0.5, 0)))
    gun_beside(pose, (-0.275, -0.130, 1.265), (-0.42, -0.10, 0.90), (-0.90, 0, -0.42))
    return pose


def present(t):
    """In the hangar: the gun across before her, so that one sees its side."""
    pose, breath = relaxed(t, 1.5), 0.002 * wave(t)
    pose.turns["Body_5_head"] = (1.2 * wave(t), 4 + 2 * wave(t, 0.1), -2)
    return pose.both_hands((-0.130, -0.200, 0.900 + breath), (0.88, -0.18, 0.44), (-0.44, 0, 0.88))


def present_blade(t):
    """The same with what one strikes with: upright, its flat side to who looks, and a hand on her hip."""
    pose, breath = relaxed(t, 1.5), 0.002 * wave(t)
    pose.turns["Body_5_head"] = (1.2 * wave(t), 4 + 2 * wave(t, 0.1), -2)
    pose.hands["R"] = (-0.222, -0.165, 0.875 + breath, (-0.6, 0.6, -0.6), blade((-0.34, -0.17, 0.92), (0.25, 0.95, 0)))
    return pose.on_waist("L")


def take_aim(t):
    """And as she would shoot with it, a little aside."""
    pose, breath = relaxed(t, 1.2), 0.002 * wave(t)
    pose.turns["Body_1_hip"] = (0, -3, -14)
    pose.turns["Body_3_bust"] = (3, 0, -10)
    pose.turns["Body_5_head"] = (2, 4, 22)
    return pose.both_hands((-0.120, -0.175, 1.000 + breath), (0.60, -0.80, 0.03), reach=0.17)


def leave(t):
    """Is out of her place at once, since somebody comes to it, and flies off into the sky: on her left, where one still
    sees her."""
    aside, go = 1 - (1 - min(1, t / 0.4)) ** 2, ease(0, 0.5, t)
    pose = hover(0.9 * go, -0.8 * aside * (1 - t), go)(t * 0.5)
    pose.hip += V((2.2 * aside, -12 * t ** 1.3, 6 * t * t))
    return pose.arms((30 * go, -30 * go, 0), (30 * go, 30 * go, 0), (-20, 0, 0), (-20, 0, 0))


def strike(kind):
    """Cuts with the sword in her right hand: across, back across, and down from above."""
    def at(t):
        swing = along(t, (0, 0.0), (0.26, -1.0), (0.46, 1.0), (0.70, 1.1), (1, 0.35))
        pose = hover(0.35 + 0.2 * max(0, swing), 0, 0.4, True)(t * 0.3)
        if kind == 3:  # from above
            pose.turns["Arm_R_2_arm"] = (-95 - 55 * max(0, -swing) + 62 * max(0, swing), 10, 0)
            pose.turns["Arm_R_3_forearm"] = (-34 - 50 * max(0, -swing) + 26 * max(0, swing), 0, 0)
            pose.turns["Arm_R_4_hand"] = (-70 * max(0, -swing) + 42 * max(0, swing), 0, 0)
            pose.turns["Body_3_bust"] = (-10 + 26 * max(0, swing) - 8 * max(0, -swing), 0, 6)
        else:
            way = 1 if kind == 1 else -1
            pose.turns["Body_1_hip"] = (24 + 8 * max(0, swing), -way * 10 * swing, way * 20 * swing)
            pose.turns["Body_3_bust"] = (4, 0, way * 44 * swing)
            pose.turns["Body_2_waist"] = (0, 0, way * 16 * swing)
            pose.turns["Arm_R_2_arm"] = (-72, 26 - 10 * swing * way, way * 48 * swing)
            pose.turns["Arm_R_3_forearm"] = (-30 + 22 * abs(swing), 0, way * 12 * swing)
            pose.turns["Arm_R_4_hand"] = (0, 0, way * 40 * swing)
            pose.turns["Body_5_head"] = (-18, 0, -way * 46 * swing)
        return pose
    return at


def parry(t):
    """Holds the blade across before her, and leans into what comes."""
    up = along(t, (0, 0.2), (0.1, 1.0), (0.85, 1.0), (1, 0.3))
    pose = hover(-0.25 * up, 0, 0.1, True)(t * 0.2)
    pose.turns["Body_3_bust"] = (10 * up, 0, 14 * up)
    pose.turns["Body_5_head"] = (-10 * up, 0, -12 * up)
    return pose.arms((-74 * up, -14 * up, 0), (-78 * up, 30 * up, 0), (-70 * up, 20 * up, 0), (-64 * up, -34 * up, 0))


def thrust(t):
    """Draws the blade back and throws herself behind its point."""
    draw, out = along(t, (0, 0.2), (0.22, 1.0), (0.36, 0.0)), along(t, (0.2, 0.0), (0.36, 1.0), (0.75, 1.0), (1, 0.2))
    pose = hover(0.2 + 0.8 * out, 0, 0.6 * out, True)(t * 0.3)
    pose.turns["Body_3_bust"] = (4, 0, -34 * draw + 30 * out)
    pose.turns["Body_5_head"] = (-14, 0, 22 * draw - 22 * out)
    pose.turns["Arm_R_2_arm"] = (24 * draw - 88 * out, 12, 0)
    pose.turns["Arm_R_3_forearm"] = (-104 * draw - 4 * out, 0, 0)
    pose.turns["Arm_R_4_hand"] = (20 * draw + 58 * out, 0, 0)
    return pose


def show_power(both=False, high=0.0):
    """Gathers her strength and lets it out."""
    def at(t):
        gather, out = along(t, (0, 0.0), (0.35, 1.0), (0.5, 0.0)), along(t, (0.35, 0.0), (0.52, 1.0), (0.85, 1.0), (1, 0.1))
        pose = hover(0.2 * out - 0.3 * gather)(t * 0.5)
        pose.turns["Body_5_head"] = (12 * gather - 14 * out, 0, 0)
        left = (-30 * gather - (80 + 60 * high) * out, -14 + 20 * gather - 10 * out, 0)
        pose.arms(left, (left[0], -left[1], 0) if both else (-30 * gather + 20 * out, 30 * out + 10, 0),
                  (-100 * gather - 8 * out, 0, 0), (-100 * gather - (8 if both else 30) * out, 0, 0))
        if high:
            pose.turns["Leg_R_1_thigh"] = (-70 * out, 6, 0)
            pose.turns["Leg_R_2_shin"] = (20 + 20 * gather, 0, 0)
        return pose
    return at


def special(phase):
    """A special attack in three parts: she draws up, pours it out, comes back."""
    def at(t):
        up = {1: ease(0, 0.7, t), 2: 1.0, 3: 1 - ease(0.1, 0.9, t)}[phase]
        shake = 1.5 * wave(t * 4) * (phase == 2)
        pose = hover(0.1 * up)(t)
        pose.turns["Body_1_hip"] = (4, 0, 6 - 30 * up)
        pose.turns["Body_5_head"] = (-8 * up, 0, 24 * up)
        return pose.arms((-86 * up - 8, -14 * (1 - up), 10 * up), (-92 * up - 30 * (1 - up), 2, shake), (-46 + 36 * up, 0, 0),
                         (-44 + 38 * up, 0, shake))
    return at


def numbered(letter, numbers, length, make):
    return {f"anim_{letter}{n:02}_chr": (length, make(i)) for i, n in enumerate(numbers)}


WAYS = [(0, 0), (0, 1), (0, -1), (-1, 0), (1, 0)]  # as the controller blends them: (right, ahead)
MOTIONS = {  # name: (seconds, function of 0 to 1)
    "anim_n01_hom": (4.0, relaxed), "anim_n02_hom": (2.6, greet), "anim_n03_hom": (4.0, think),
    "anim_z01_hom": (0.9, walk((0, 1))), "anim_z02_hom": (1.0, walk((0, -1), 0.15, 0.045)),
    "anim_z03_hom": (1.0, walk((-1, 0), 0.055, 0.040)), "anim_z04_hom": (1.0, walk((1, 0), 0.055, 0.040)),
    "anim_z05_hom": (1.2, walk((0, 1), 0.12, 0.045, 0.008)), "anim_z06_hom": (1.3, walk((0, -1), 0.09, 0.035, 0.006)),
    "anim_z07_hom": (1.2, walk((-1, 0), 0.035, 0.030, 0.006)), "anim_z08_hom": (1.2, walk((1, 0), 0.035, 0.030, 0.006)),
    **numbered("a", range(1, 6), 1.6, lambda i: hover(0.8 * WAYS[i][1], WAYS[i][0], abs(WAYS[i][1]))),
    **numbered("d", range(1, 6), 1.6, lambda i: hover(0.9 * WAYS[i][1], WAYS[i][0], abs(WAYS[i][1]), True)),
    "anim_b18_chr": (4.0, stay), "anim_b17_chr": (1.0, take_over), "anim_b36_chr": (0.8, leave), "anim_b23_chr": (1.6, enter),
    "anim_b24_chr": (1.9, late(0.12)), "anim_b25_chr": (2.0, late(0.2)), "anim_b26_chr": (2.1, late(0.28)),
    "anim_b27_chr": (5.0, cheer), "anim_b28_chr": (5.0, nod_to_all), "anim_b29_chr": (5.0, wave_to_you), "anim_b30_chr": (5.0, both_up),
    "anim_b37_chr": (4.0, fly), "anim_b38_chr": (4.0, present), "anim_b39_chr": (4.0, present_blade), "anim_b40_chr": (4.0, take_aim),
    "anim_b22_chr": (0.8, stagger), "anim_b16_chr": (0.9, recover),
    "anim_d06_chr": (0.5, step((0, 1))), "anim_d12_chr": (0.5, step((0, -1))),
    "anim_b20_chr": (0.5, step((-1, 0))), "anim_b21_chr": (0.5, step((1, 0))),
    "anim_d07_chr": (0.7, strike(1)), "anim_d08_chr": (0.7, strike(2)), "anim_d09_chr": (0.9, strike(3)),
    "anim_d10_chr": (0.9, parry), "anim_d11_chr": (0.7, thrust),
    "anim_r01_chr": (1.1, show_power()), "anim_r02_chr": (1.1, show_power(True, 0.6)),
    "anim_x01_chr": (0.7, strike(1)), "anim_x02_chr": (0.7, strike(2)), "anim_x03_chr": (0.9, strike(3)),
    "anim_x99_chr": (1.2, show_power(True)), "anim_y99_chr": (1.2, show_power(True)),
    **{f"anim_e{n:02}_chr": ((0.9, 1.0, 0.8)[(n - 1) % 3], special((n - 1) % 3 + 1)) for n in (1, 2, 3, 4, 5, 6, 22, 23, 24)},
}


# What the rules name for guns of the first kind, bows, swords of the fourth and walks, a bundle for each; how each girl stands
# at home, and Lila's entrance.
OWN = {
    "anim_001": {"anim_a01_001_chr_001": (2.0, aim)},
    "anim_002": {**{f"anim_a{n + 1:02}_002_chr_001": (1.6, bow(0.8 * ahead, right, abs(ahead))) for n, (right, ahead) in enumerate(WAYS)},
                 "anim_a06_002_chr_001": (0.6, bow(pull=loose))},
    "anim_004": {"anim_d01_004_chr_001": (2.0, guard), "anim_u01_004_chr_001": (3.4, count_down)},
    "anim_n01_004_hom_001": {"anim_n01_004_hom_001": (5.0, count)},
    "anim_n01_005_hom_001": {"anim_n01_005_hom_001": (5.0, rock)},
    "anim_n01_006_hom_001": {"anim_n01_006_hom_001": (6.0, listen)},
    "anim_n01_007_hom_001": {"anim_n01_007_hom_001": (4.8, impatient)},
    "hmove_001": {"anim_z01_001_hom_001": (0.9, walk((0, 1), 0.22, 0.065, 0.014))},
}


def preview(rig, told):
    """"NAME:0.3": a motion at a share of its length."""
    name, _, t = told.partition(":")
    set_pose(rig, *MOTIONS[name][1](float(t or 0)).solve())


def bake(rig, name, seconds, motion):
    """A track of its own for each motion: the exporter makes an animation of it."""
    frames = max(2, round(seconds * RATE))
    action = bpy.data.actions.new(name)
    rig.animation_data_create().action = action
    before = {}
    for frame in range(frames + 1):
        turns, hip = motion(frame / frames).solve()
        set_pose(rig, turns, hip)
        for joint in rig.pose.bones:
            q = joint.rotation_quaternion.copy()
            if joint.name in before and before[joint.name].dot(q) < 0:
                q.negate()
                joint.rotation_quaternion = q
            before[joint.name] = q
            joint.keyframe_insert("rotation_quaternion", frame=frame)
            if joint.name == "Body_1_hip":
                joint.keyframe_insert("location", frame=frame)
    track = rig.animation_data.nla_tracks.new()
    track.name = name
    track.strips.new(name, 0, action)
    rig.animation_data.action = None


def round_motions(path):
    """Rounds the turns of a saved model to less than a hundredth of a degree, which nobody sees: it packs much smaller."""
    with open(path, "rb") as file:
        whole = bytearray(file.read())
    length = struct.unpack_from("<I", whole, 12)[0]
    told, data = json.loads(whole[20:20 + length]), 28 + length
    for output in {sampler["output"] for motion in told["animations"] for sampler in motion["samplers"]}:
        view = told["bufferViews"][told["accessors"][output]["bufferView"]]
        start = data + view.get("byteOffset", 0)
        numbers = np.frombuffer(whole, "<f4", view["byteLength"] // 4, start)
        whole[start:start + view["byteLength"]] = (np.round(numbers * 16384) / 16384 + 0.0).astype("<f4").tobytes()
    with open(path, "wb") as file:
        file.write(whole)


def make_motions(motions):
    bpy.context.scene.render.fps = RATE
    rig = make_rig("motions", {n: j for n, j in JOINTS.items() if not n.startswith(("acs", "wep"))})
    for name, (seconds, motion) in motions.items():
        bake(rig, name, seconds, motion)
    set_pose(rig, {})
