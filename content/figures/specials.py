"""What the girls call up for their special attacks, and how they move then. The numbers in the names of the motions are
those of the column `animationType` in `avatarAttachment`."""
import math

from mathutils import Vector as V

from body import BUST
from gear import AHEAD, UP, circle
from motions import Pose, along, blade as held_blade, ease, hover, wave
from shapes import Part, material
from weapons import blade

GRIP = "wep_R"


# --- models

def star(part, size, thick, look, place=(0, 0, 0), points=5, inner=0.46, flat=False):
    """A star of that many points, thick in its middle."""
    place = V(place)

    def at(x, y, z):
        return place + (V((x, z, y)) if flat else V((x, y, z)))
    corners = []
    for i in range(points * 2):
        a, r = math.pi * i / points, size if i % 2 == 0 else size * inner
        corners.append(at(math.sin(a) * r, 0, math.cos(a) * r))
    n = len(corners)
    all = corners + [at(0, -thick, 0), at(0, thick, 0)]
    faces = []
    for i in range(n):
        j = (i + 1) % n
        faces += [(i, n, j), (j, n + 1, i)] if flat else [(i, j, n), (j, i, n + 1)]
    part.add(all, [BUST] * len(all), faces, look)


LONG = 0.96  # m ahead of her fist


def long_gun():
    """Mio's: two rails nearly as long as she is, with light between them. One hand holds the grip below it, the
    other one a bar, which an opening parts from the rest."""
    part = Part(1)

    def body(rows, look, wide=0.026):
        part.tube([((0, -ahead, (low + high) / 2), wide, (high - low) / 2, GRIP) for ahead, low, high in rows], look, 12, 1,
                  tuple(UP), ends=(0.1, 0.1), square=0.7)
    body([(-0.215, 0.040, 0.128), (-0.200, 0.034, 0.130), (-0.130, 0.054, 0.122), (-0.070, 0.050, 0.126)], "main")
    body([(-0.227, 0.036, 0.126), (-0.212, 0.032, 0.130)], "dark", 0.028)
    body([(-0.085, 0.050, 0.126), (0.080, 0.046, 0.130), (0.110, 0.064, 0.132), (0.230, 0.064, 0.132), (0.262, 0.050, 0.136),
          (0.380, 0.052, 0.130)], "main")
    for ahead, up in ((0.070, 1), (0.268, -1)):  # what the bar hangs on
        part.tube([((-0.005, -ahead, 0.080), 0.017, 0.024, GRIP), ((-0.007, -ahead - 0.004 * up, 0.010), 0.017, 0.018, GRIP)], "main", 13, 1,
                  tuple(AHEAD), ends=(0.1, 0.2), square=0.8)
    part.tube([((-0.007, -0.072, 0.026), 0.0115, 0.0115, GRIP), ((-0.007, -0.266, 0.026), 0.0115, 0.0115, GRIP)], "accent", 12, 1, tuple(UP))
    for z, tip in ((0.122, 0.116), (0.060, 0.066)):
        part.tube([((0, -0.340, z), 0.017, 0.015, GRIP), ((0, -0.700, z), 0.015, 0.013, GRIP), ((0, 0.01 - LONG, tip), 0.010, 0.008, GRIP)],
                  "main", 8, 1, tuple(UP), square=0.7)
        part.tube([((0, -0.560, z), 0.0185, 0.0165, GRIP), ((0, -0.610, z), 0.0185, 0.0165, GRIP)], "accent", 8, 1, tuple(UP), square=0.7)
    part.tube([((0, -0.360, 0.091), 0.008, 0.016, GRIP), ((0, 0.05 - LONG, 0.091), 0.005, 0.010, GRIP)], "yy_glow", 8, 1, tuple(UP))
    part.tube([((0, 0.060, 0.158), 0.019, 0.019, GRIP), ((0, 0.020, 0.158), 0.015, 0.015, GRIP), ((0, -0.110, 0.158), 0.015, 0.015, GRIP),
               ((0, -0.170, 0.158), 0.024, 0.024, GRIP)], "dark", 12, 1, tuple(UP))
    part.tube([((0, -0.165, 0.158), 0.020, 0.020, GRIP), ((0, -0.174, 0.158), 0.017, 0.017, GRIP)], "yy_glow", 12, 1, tuple(UP))
    for ahead in (-0.005, 0.090):  # its feet
        part.tube([((0, -ahead, 0.115), 0.009, 0.014, GRIP), ((0, -ahead, 0.150), 0.007, 0.012, GRIP)], "main", 12, 1, tuple(AHEAD), ends=(0, 0))
    for x in (1, -1):  # a stripe along its side
        part.tube([((x * 0.024, 0.165, 0.092), 0.004, 0.010, GRIP), ((x * 0.030, -0.090, 0.092), 0.004, 0.008, GRIP)], "accent", 8, 1, tuple(UP))
    part.tube([((0, 0.026, -0.052), 0.014, 0.021, GRIP), ((0, 0.020, -0.030), 0.011, 0.017, GRIP), ((0, -0.002, 0.060), 0.011, 0.016, GRIP)],
              "accent", 10, 1, tuple(AHEAD))
    part.tube([((0, 0.029, -0.062), 0.015, 0.022, GRIP), ((0, 0.026, -0.050), 0.015, 0.022, GRIP)], "main", 10, 1, tuple(AHEAD))
    return part


def sight(size):
    """One of three that line up ahead of her: she aims through them."""
    part = Part(1)
    circle(part, size, 0.011, "yy_glow", n=56)
    circle(part, size * 0.72, 0.005, "yy_glow", n=56)
    for i in range(4):
        a = math.pi * i / 2
        way = V((math.cos(a), 0, math.sin(a)))
        part.tube([(way * size * 0.62, 0.005, 0.005, BUST), (way * size * 1.22, 0.012, 0.012, BUST)], "yy_glow", 6, 1, (0, -1, 0))
    return part


def paint_light():
    """What Sena's blades and wings are made of."""
    for name, solid in (("yy_blade", 0.85), ("yy_wing", 0.16)):
        material(name, (0.34, 0.94, 0.62), "Corvanthe/Effects/Blade")["_Solid"] = solid


def light(part, edge, back, look, joint):
    """A sheet of light between its edge and its back, which are told from the root to the tip."""
    first = part.add([p.lerp(q, k / 4) for p, q in zip(edge, back) for k in range(5)], [joint] * len(edge) * 5,
                     [(a, a + 1, a + 6, a + 5) for a in (i * 5 + k for i in range(len(edge) - 1) for k in range(4))], look)
    part.uvs.update({first + i * 5 + k: (k / 4, i / (len(edge) - 1)) for i in range(len(edge)) for k in range(5)})


def wind_blade():
    """Sena's: a sickle of light in each hand."""
    part = Part(1)
    part.tube([((0, 0.070, 0), 0.011, 0.014, GRIP), ((0, -0.060, 0), 0.010, 0.013, GRIP)], "accent", 6, 1, tuple(UP))
    part.tube([((0, 0.086, 0), 0.013, 0.015, GRIP), ((0, 0.066, 0), 0.014, 0.017, GRIP)], "main", 6, 1, tuple(UP))
    part.tube([((0, -0.048, 0.062), 0.012, 0.016, GRIP), ((0, -0.064, 0.0), 0.020, 0.024, GRIP), ((0, -0.048, -0.062), 0.012, 0.016, GRIP)],
              "main", 10, 2, tuple(AHEAD))
    rows = []
    for i in range(13):
        s = i / 12
        rows.append((0.06 + 0.96 * s, 0.060 * (1 - s) ** 0.7 - 0.30 * s * s, 0.055 * (1 - s) ** 0.5 + 0.34 * s * s + 0.004))
    light(part, [V((0, -a, high)) for a, low, high in rows], [V((0, -a, -low)) for a, low, high in rows], "yy_blade", GRIP)
    blade(part, [(a, low + 0.010 * (1 - i / 12), 0.2 * (1 - i / 12) * (high + low) - low) for i, (a, low, high) in enumerate(rows[:11]) if i % 2 == 0],
          "accent", 0.010)
    part.move((0, 0.024, 0))  # its guard rests on her fist
    return part


def wings():
    """Three pairs of them behind her shoulders, as long as the storm lasts."""
    part = Part(1)
    for x in (1, -1):
        for reach, rise, wide in ((0.86, 0.56, 0.095), (0.72, 0.08, 0.074), (0.50, -0.32, 0.054)):
            edge, back = [], []
            for i in range(11):
                s = i / 10
                middle = V((x * (0.07 + reach * s), 0.10 + 0.24 * s, 0.10 + rise * (1.3 * s - 0.3 * s * s)))
                up = V((-x * rise, 0, reach)).normalized()
                half = wide * math.sin(math.pi * (0.08 + 0.92 * s) ** 0.8)
                edge.append(middle + up * half)
                back.append(middle - up * half)
            light(part, edge, back, "yy_wing", BUST)
    return part


def star_halo():
    """Lila's: behind her, with a star at each hour."""
    part = Part(1)
    circle(part, 0.62, 0.012, "yy_glow", n=72)
    circle(part, 0.54, 0.005, "yy_glow", n=72)
    for i in range(12):
        a = 2 * math.pi * i / 12
        star(part, 0.085 if i % 3 == 0 else 0.040, 0.014, "yy_glow", (math.sin(a) * 0.62, 0, math.cos(a) * 0.62))
    return part


def star_ground():
    """And below her a great one, drawn in light."""
    part = Part(1)
    for radius, thick, look in ((1.50, 0.014, "yy_glow"), (1.38, 0.006, "yy_glow"), (0.62, 0.008, "yy_glow")):
        circle(part, radius, thick, look, n=96, flat=True)
    for i in range(5):
        a, b = 2 * math.pi * i / 5, 2 * math.pi * (i + 2) / 5
        part.tube([((math.sin(a) * 1.38, math.cos(a) * 1.38, 0), 0.010, 0.006, BUST),
                   ((math.sin(b) * 1.38, math.cos(b) * 1.38, 0), 0.010, 0.006, BUST)], "yy_glow", 6, 1, tuple(UP))
        star(part, 0.12, 0.02, "yy_glow", (math.sin(a) * 1.5, math.cos(a) * 1.5, 0), flat=True)
    return part


def power_ring():
    """For everybody who chooses strength: it runs up around her."""
    part = Part(1)
    circle(part, 0.66, 0.020, "yy_glow", n=72, flat=True)
    circle(part, 0.56, 0.006, "yy_glow", n=72, flat=True)
    for i in range(8):
        a = math.pi * i / 4
        star(part, 0.09, 0.016, "yy_glow", (math.sin(a) * 0.66, math.cos(a) * 0.66, 0), points=4, inner=0.3)
    return part


def star_light():
    """One of those that circle her."""
    part = Part(1)
    star(part, 0.15, 0.045, "yy_glow")
    return part


# --- motions

def draw_long_gun(t):
    """Mio holds the long gun across before her, swings it down, and hangs behind it as it points ahead."""
    level = ease(0.36, 0.62, t)
    swing = ease(0, 0.36, t)
    pose = hover(-0.1 * level)(t * 0.4)
    pose.turns["Body_1_hip"] = (6 + 16 * level, 10 * level, 16 - 40 * level)
    pose.turns["Body_3_bust"] = (-2 - 6 * level, -4 * level, -16 + 2 * level)
    pose.turns["Body_5_head"] = (-4 - 8 * level, 6 * level - 4, 4 + 32 * level)
    pose.turns["Leg_L_1_thigh"], pose.turns["Leg_L_2_shin"] = (-44 * level - 20, -8, 0), (40 + 50 * level, 0, 0)
    pose.turns["Leg_R_1_thigh"], pose.turns["Leg_R_2_shin"] = (6 + 22 * level, 6, 0), (34 + 10 * level, 0, 0)
    pose.isHeld = True
    pose.both_hands(V((-0.175, -0.235, 0.905)).lerp(V((-0.120, -0.165, 1.030)), level),
                    V((0.72 - 0.10 * swing, -0.42, 0.52 - 0.14 * swing)).lerp(V((0.10, -1, 0.02)), level),
                    V((-0.5, -0.2, 0.85)).lerp(V((0, 0.1, 1)), level), 0.17, 0.026)
    *there, pole, turn = pose.hands["L"]  # one elbow keeps off her chest, the other one is lifted
    pose.hands["L"] = (*there, tuple(V((1.0, -0.5, -0.75)).lerp(V(pole), level)), turn)
    *there, pole, turn = pose.hands["R"]
    pose.hands["R"] = (*there, tuple(V(pole).lerp(V((-1, 0.25, -0.15)), level)), turn)
    return pose


def aim_long_gun(t):
    """It kicks once, as she tries it on them."""
    kick = along(t, (0, 0.0), (0.19, 0.0), (0.23, 1.0), (0.50, 0.0))
    pose = draw_long_gun(1)
    pose.hip += V((0, 0.07 * kick, 0.02 * kick))
    pose.turns["Body_3_bust"] = (-8 - 7 * kick, -4, -14 - 4 * kick)
    pose.turns["Body_5_head"] = (-12 + 6 * kick, 2, 36 + 0.6 * wave(t))
    return pose


def rise_storm(t):
    """Sena draws her blades, is left and right of herself at once, and opens up."""
    out = ease(0.50, 0.70, t)
    dart = along(t, (0.35, 0.0), (0.40, 1.0), (0.45, 1.0), (0.50, -1.0), (0.54, -1.0), (0.61, 0.0))
    pose = hover(0.1, 0, 0.4, True)(0.4)
    pose.hip += V((0.58 * dart, 0.25 * abs(dart), -0.05 * (1 - out)))
    pose.turns["Body_1_hip"] = (8, 14 * dart, 0)
    pose.turns["Body_3_bust"] = (-4, 0, 0)
    pose.turns["Body_5_head"] = (-6 - 4 * out, 0, 0)
    pose.isHeld = True
    for side, x in (("L", 1), ("R", -1)):
        drawn = held_blade((0.50 * x, 0.42, 0.75), (-0.4 * x, 0.9 * x, 0))
        opened = held_blade((0.62 * x, 0.36, 0.70), (0, x, 0))
        pose.hands[side] = (*V((0.255 * x, -0.150, 0.960)).lerp(V((0.435 * x, -0.120, 1.275)), out), (0.6 * x, 0.3, -0.8),
                            drawn.slerp(opened, out))
    return pose


def stand_storm(t):
    pose = rise_storm(1)
    pose.turns["Body_3_bust"] = (2 * wave(t), 0, 4 * wave(t, 0.25))
    return pose


def blended(a, b, share):
    """A pose on its way to another one, both told by the same hands."""
    pose = Pose(a.hip.lerp(b.hip, share))
    for joint in {**a.turns, **b.turns}:
        pose.turns[joint] = tuple(V(a.turns.get(joint, (0, 0, 0))).lerp(V(b.turns.get(joint, (0, 0, 0))), share))
    pose.isHeld = True
    for side in "LR":
        (*p, q, c), (*r, s, d) = a.hands[side], b.hands[side]
        pose.hands[side] = (*V(p).lerp(V(r), share), tuple(V(q).lerp(V(s), share)), c.slerp(d, share))
    return pose


def storm_dive(t, drift=0.0):
    """Stretched out behind her blades, from above; the right one cuts across, the left one trails."""
    cut = ease(0.26, 0.46, t)
    pose = Pose(V((0, -0.10 * drift, 0.10 - 0.04 * drift)))
    pose.turns.update({
        "Body_1_hip": (62 - 6 * cut, -16 * cut, -18 + 30 * cut), "Body_2_waist": (-6, 0, -8 + 18 * cut),
        "Body_3_bust": (-8, 0, -22 + 40 * cut), "Body_4_neck": (-16, 0, 0), "Body_5_head": (-26, 0, 24 - 26 * cut),
        "Leg_L_1_thigh": (-58 - 14 * cut, -8, 0), "Leg_L_2_shin": (92, 0, 0), "Leg_L_3_foot": (34, 0, 0),
        "Leg_R_1_thigh": (8 + 6 * cut, 8, 0), "Leg_R_2_shin": (30 - 8 * cut, 0, 0), "Leg_R_3_foot": (40, 0, 0)})
    pose.isHeld = True
    keys = (((-0.36, 0.06, 1.30), (-0.55, 0.65, 0.55)), ((-0.26, -0.40, 1.22), (-0.45, -0.80, 0.50)),
            ((0.02, -0.44, 1.04), (0.30, -0.80, -0.62)))
    k = 0 if cut < 0.5 else 1
    share = 2 * cut - k
    (p, a), (q, b) = keys[k], keys[k + 1]
    pose.hands["R"] = (*V(p).lerp(V(q), share), (-0.7, 0.1, -0.6), held_blade(V(a).lerp(V(b), share), (1, -0.3, 0.3)))
    pose.hands["L"] = (*V((0.34, 0.02, 1.22)).lerp(V((0.46, 0.20, 1.08)), cut), (0.7, 0.5, -0.4), held_blade((0.45, 0.80, 0.45), (1, -0.5, 0.2)))
    return pose


STORM, DIVE, LANDED = 2.35, 1.0, 2.0  # s


def strike_storm(t):
    """She calls up the storm, throws herself into it, and is herself again."""
    t *= STORM
    if t < DIVE:
        return rise_storm(t / 1.3)
    return blended(storm_dive((t - DIVE) / (LANDED - DIVE), ease(DIVE + 0.4, LANDED, t)), rise_storm(1), ease(LANDED, STORM, t))


def storm_cut(number):
    """The blows of her combo: both blades outward, once around herself, and both down from above."""
    def at(t):
        gather, cut, rest = ease(0, 0.20, t) * (1 - ease(0.24, 0.36, t)), ease(0.22, 0.40, t), ease(0.65, 1, t)
        pose = hover(0.5 * cut * (1 - rest), 0, 0.8, True)(t * 0.3)
        if number == 1:  # crossed before her, then torn apart
            pose.turns["Body_3_bust"] = (8 * gather - 6 * cut, 0, 20 * gather - 10 * cut)
            left = (-70 * gather - 58 * cut * (1 - rest), 34 * gather - 62 * cut * (1 - rest) - 8, 30 * gather)
            return pose.arms(left, None, (-60 * gather - 12, 8 * gather, 0))
        if number == 2:  # a whirl with both arms out
            pose.turns["Body_1_hip"] = (16, 0, -40 * gather + 360 * ease(0.14, 0.62, t))
            pose.hip += V((0, 0, 0.12 * math.sin(math.pi * ease(0.1, 0.7, t))))
            wide = ease(0.05, 0.25, t) * (1 - rest)
            return pose.arms((-14 * wide, -78 * wide - 8, 0), (-34 * wide, 70 * wide + 8, 0), (-10, 4, 0))
        pose.hip += V((0, 0, 0.28 * gather - 0.12 * cut * (1 - rest)))  # up, and down on it
        pose.turns["Body_1_hip"] = (-14 * gather + 40 * cut * (1 - rest), 0, 0)
        pose.turns["Body_5_head"] = (10 * gather - 24 * cut * (1 - rest), 0, 0)
        return pose.arms((-176 * gather - 46 * cut * (1 - rest), -12 + 8 * cut, 0), None, (-50 * gather - 8, 0, 0))
    return at


def sheathe(t):
    """The storm is over: the blades go down to her sides."""
    return storm_cut(1)(0.42 + 0.58 * t)


def pray(t):
    """Lila folds her hands, then gives away all the light that she has gathered."""
    fold, out = along(t, (0, 0.0), (0.20, 1.0), (0.50, 1.0), (0.66, 0.0)), ease(0.52, 0.80, t)
    pose = hover(-0.15 * out)(t * 0.3)
    pose.hip += V((0, 0, -0.04 * fold + 0.10 * out))
    pose.turns["Body_1_hip"] = (4 * fold - 6 * out, 0, 0)
    pose.turns["Body_3_bust"] = (4 * fold - 12 * out, 0, 0)
    pose.turns["Body_5_head"] = (9 * fold + 12 * out, 0, 0)
    pose.turns["Leg_L_1_thigh"], pose.turns["Leg_L_2_shin"] = (-22 - 8 * out, -6, 0), (44 + 34 * out, 0, 0)
    pose.turns["Leg_R_1_thigh"], pose.turns["Leg_R_2_shin"] = (-4 + 14 * out, 3, 0), (34 - 18 * out, 0, 0)
    if out > 0.02:  # one hand to the sky, the other to those whom she guards
        left = (-34 * fold - 150 * out, -14 - 8 * out, 0)
        right = (-34 * fold - 30 * out, 14 + 50 * out, 0)
        return pose.arms(left, right, (-70 * fold - 8, 16 * fold, 0), (-70 * fold - 14, -16 * fold, 0))
    return pose.hold((-0.018, -0.165, 1.045, (-0.9, 0.2, -0.6)), (0.018, -0.165, 1.045, (0.9, 0.2, -0.6)))


def give(t):
    pose = pray(1)
    pose.hip += V((0, 0, 0.012 * wave(t)))
    return pose


def call_missiles(t):
    """Ako calls them with her arm in the air, and throws herself forward to show them the way."""
    high, on = ease(0.02, 0.26, t), ease(0.56, 0.72, t)
    pose = hover(0.12 * on - 0.1 * high)(t * 0.4)
    pose.hip += V((0, 0, 0.05 * high + 0.04 * on))
    pose.turns["Body_1_hip"] = (4 + 30 * on, -12 * on, 10 * high - 30 * on)
    pose.turns["Body_3_bust"] = (-8 * high + 10 * on, 0, -10 * on)
    pose.turns["Body_5_head"] = (-12 * high - 20 * on, 6 * on, 34 * on - 6 * high)
    pose.turns["Leg_L_1_thigh"], pose.turns["Leg_L_2_shin"] = (-22 - 56 * on, -6, 0), (40 + 50 * on, 0, 0)
    pose.turns["Leg_R_1_thigh"], pose.turns["Leg_R_2_shin"] = (-40 * high + 58 * on, 6, 0), (60 * high - 24 * on + 10, 0, 0)
    pose.arms((-172 * high, -8 * high, 0), elbows=(-6, 0, 0))
    pose.isHeld = True  # and the other fist at her waist, clear of what unfolds
    if on > 0:  # past her face, so that one sees her shout
        pose.hands["L"] = (*V((0.175, -0.030, 1.515)).lerp(V((0.455, -0.120, 1.270)), on), (0.6, 0.5, -0.8))
    pose.hands["R"] = (*V((-0.232, -0.042, 0.795)).lerp(V((-0.170, -0.025, 0.935)), high), (-0.8, 0.7, -0.2))
    return pose


def show_way(t):
    pose = call_missiles(1)
    pose.hip += V((0, 0, 0.010 * wave(t)))
    return pose


def throw_on(t):
    """And once more, with both arms and all that she has."""
    gather, on = along(t, (0, 0.0), (0.30, 1.0), (0.48, 0.0)), ease(0.34, 0.52, t)
    pose = hover(0.3 * on - 0.3 * gather)(t * 0.4)
    pose.turns["Body_3_bust"] = (18 * on - 16 * gather, 0, 0)
    pose.turns["Body_5_head"] = (-14 * on + 10 * gather, 0, 0)
    return pose.arms((-88 * on + 50 * gather, -12 - 24 * gather + 4 * on, 0), None, (-80 * gather - 6, 8, 0))


MOTIONS = {
    "anim_105": {"anim_e01_105_chr_001": (1.4, call_missiles), "anim_e02_105_chr_001": (2.0, show_way),
                 "anim_e04_105_chr_001": (1.0, throw_on), "anim_e05_105_chr_001": (2.0, lambda t: throw_on(1))},
    "anim_104": {"anim_e01_104_chr_001": (1.5, pray), "anim_e02_104_chr_001": (2.0, give)},
    "anim_106": {"anim_e01_106_chr_001": (1.3, draw_long_gun), "anim_e02_106_chr_001": (2.0, aim_long_gun)},
    "spCombo_shot_106": {"anim_y99_106_chr_001": (0.9, lambda t: draw_long_gun(1 - 0.7 * ease(0, 1, t)))},
    "spCombo_melee_107": {**{f"anim_x{n:02}_107_chr_001": (0.9 if n == 3 else 0.7, storm_cut(n)) for n in (1, 2, 3)},
                          "anim_x99_107_chr_001": (0.9, sheathe)},
    "anim_107": {"anim_e01_107_chr_001": (STORM, strike_storm), "anim_e02_107_chr_001": (2.0, stand_storm)},
}
