"""What hangs on a body: weapons, jets, a ribbon, and armour in place of bare arms and legs."""
import math

from mathutils import Vector as V

from body import BUST, FOREARM, SHIN, WAIST, arm, hand, leg, leg_ring, shoe
from girls import GIRLS, both_sides, colours, cuff_arm, cuff_leg
from shapes import Part, material

AHEAD, UP = V((0, -1, 0)), V((0, 0, 1))


def blade(part, rows, look, thick):
    """A flat blade ahead: rows of (how far, half height below, half height above)."""
    points, faces = [], []
    for ahead, low, high in rows:
        for x, z in ((0, -low), (thick, (high - low) / 2), (0, high), (-thick, (high - low) / 2)):
            points.append((x, -ahead, z))
    n = len(rows)
    for j in range(n - 1):
        for i in range(4):
            a, b = j * 4 + i, j * 4 + (i + 1) % 4
            faces.append((a, b, b + 4, a + 4))
    faces += [(3, 2, 1, 0), tuple((n - 1) * 4 + i for i in range(4))]
    part.add(points, ["wep_R"] * len(points), faces, look)


def sword():
    part = Part(1)
    joint = "wep_R"
    part.tube([((0, 0.060, 0), 0.0085, 0.011, joint), ((0, -0.055, 0), 0.0080, 0.010, joint)], "dark", 10, 1, tuple(UP))
    part.tube([((0, 0.074, 0), 0.0120, 0.014, joint), ((0, 0.056, 0), 0.0130, 0.015, joint)], "accent", 10, 1, tuple(UP))
    part.tube([((0, -0.050, 0.050), 0.009, 0.013, joint), ((0, -0.058, 0.0), 0.015, 0.020, joint),
               ((0, -0.050, -0.050), 0.009, 0.013, joint)], "main", 10, 2, tuple(AHEAD))
    part.ball((0, -0.060, 0), (0.017, 0.012, 0.014), joint, "yy_glow")
    blade(part, [(0.060, 0.026, 0.026), (0.120, 0.034, 0.026), (0.62, 0.030, 0.030), (0.78, 0.012, 0.044), (0.86, -0.046, 0.050)],
          "metal", 0.0075)
    blade(part, [(0.075, 0.037, -0.024), (0.13, 0.046, -0.030), (0.60, 0.042, -0.026), (0.75, 0.024, -0.010)], "yy_glow", 0.0050)
    return part


def gun():
    part = Part(1)
    joint = "wep_R"
    part.tube([((0, 0.020, -0.030), 0.011, 0.017, joint), ((0, -0.002, 0.045), 0.010, 0.015, joint)], "dark", 10, 1, tuple(AHEAD))
    part.tube([((0, 0.170, 0.052), 0.016, 0.026, joint), ((0, 0.120, 0.060), 0.022, 0.034, joint),
               ((0, -0.020, 0.064), 0.024, 0.036, joint), ((0, -0.150, 0.062), 0.022, 0.030, joint),
               ((0, -0.290, 0.060), 0.018, 0.022, joint)], "main", 12, 1, tuple(UP), square=0.75)
    part.tube([((0, -0.280, 0.060), 0.0105, 0.0105, joint), ((0, -0.470, 0.060), 0.0105, 0.0105, joint)], "metal", 10, 1, tuple(UP))
    part.tube([((0, -0.440, 0.060), 0.0160, 0.0160, joint), ((0, -0.500, 0.060), 0.0150, 0.0150, joint)], "accent", 10, 1, tuple(UP))
    part.tube([((0, 0.060, 0.102), 0.010, 0.014, joint), ((0, -0.090, 0.102), 0.010, 0.014, joint)], "dark", 8, 1, tuple(UP))
    part.tube([((0.0, -0.070, 0.020), 0.013, 0.030, joint), ((0, -0.120, -0.015), 0.012, 0.022, joint)], "accent", 8, 1, tuple(AHEAD))
    for x in (1, -1):
        part.tube([((x * 0.024, 0.020, 0.066), 0.003, 0.007, joint), ((x * 0.023, -0.200, 0.064), 0.003, 0.005, joint)],
                  "yy_glow", 6, 1, tuple(UP))
    return part


def jet(side):
    """One of two, about its own place behind the waist."""
    part = Part(1)
    joint = WAIST
    part.tube([((0, 0.000, 0.050), 0.020, 0.020, joint), ((0, 0.012, 0.030), 0.034, 0.032, joint),
               ((0, 0.030, -0.040), 0.038, 0.036, joint), ((0, 0.046, -0.100), 0.030, 0.028, joint)], "main", 12, 1)
    part.tube([((0, 0.044, -0.092), 0.033, 0.031, joint), ((0, 0.052, -0.122), 0.036, 0.034, joint),
               ((0, 0.054, -0.130), 0.026, 0.025, joint)], "accent", 12, 1)
    part.tube([((0, 0.050, -0.118), 0.022, 0.022, joint), ((0, 0.056, -0.134), 0.017, 0.017, joint)], "yy_glow", 10, 1)
    points = [V((side * 0.02, 0.020, 0.020)), V((side * 0.130, 0.070, 0.070)), V((side * 0.260, 0.130, 0.090))]
    part.tube([(points[0], 0.045, 0.010, joint), (points[1], 0.040, 0.0075, joint), (points[2], 0.012, 0.004, joint)],
              "main", 8, 2, (0, -0.6, 1))
    points = [V((side * 0.02, 0.030, -0.020)), V((side * 0.105, 0.080, -0.030)), V((side * 0.190, 0.130, -0.070))]
    part.tube([(points[0], 0.030, 0.008, joint), (points[1], 0.026, 0.006, joint), (points[2], 0.008, 0.003, joint)],
              "accent", 8, 2, (0, -0.6, 1))
    return part


def arm_gear():
    """Gauntlets, and a fin over each shoulder on a joint of its own."""
    part = Part(1)

    def half():
        arm(part, None, 0.42, "main", 0.0035)
        arm(part, 0.2, 1.2, "skin")
        arm(part, 0.84, 1.92, "dark", 0.0040, 12)
        arm(part, 1.02, 1.80, "main", 0.0135, 12, ends=(0.1, 0.1), flare=0.006)
        cuff_arm(part, 1.04, "accent", 0.0140, 0.020, 0.005)
        cuff_arm(part, 1.76, "accent", 0.0190, 0.018, 0.005)
        hand(part, "dark", 1, 0.0012)
        e = V((0.222, 0.004, 0.988))
        part.tube([(e + V((0.030, 0.010, -0.030)), 0.018, 0.010, FOREARM), (e + V((0.062, 0.030, 0.020)), 0.016, 0.008, FOREARM),
                   (e + V((0.085, 0.048, 0.090)), 0.006, 0.004, FOREARM)], "accent", 8, 2, (1, 0, 0.3))
        unit = "arm_unit_root"
        part.tube([((0.085, 0.004, 1.196), 0.040, 0.012, unit), ((0.135, 0.004, 1.190), 0.050, 0.013, unit),
                   ((0.185, 0.006, 1.150), 0.044, 0.010, unit), ((0.215, 0.008, 1.095), 0.016, 0.006, unit)], "main", 10, 2,
                  (0.4, 0, 1))
        part.tube([((0.176, 0.005, 1.166), 0.049, 0.0125, unit), ((0.190, 0.006, 1.150), 0.046, 0.0120, unit)], "accent", 10, 1,
                  (0.6, 0, 1))
    both_sides(part, half)
    return part


def leg_gear():
    """Greaves with thrusters at the calves."""
    part = Part(1)

    def half():
        leg(part, 0.80, 0.52, "skin", 0, 14)
        leg(part, 0.600, 0.30, "dark", 0.0025, 14)
        leg(part, 0.420, 0.070, "main", 0.0130, 14, flare=0.010)
        cuff_leg(part, 0.594, "accent", 0.002, 0.014, 0.0035)
        cuff_leg(part, 0.412, "accent", 0.0230, 0.020, 0.0060)
        cuff_leg(part, 0.120, "accent", 0.0140, 0.020, 0.0050)
        shoe(part, "main", "accent", 0.100, 0.0080)
        (x, y, z), width, depth, joint, _ = leg_ring(0.435)
        part.ball((x, y - depth[0] - 0.006, z + 0.004), (0.026, 0.016, 0.036), joint, "accent", 10)
        part.tube([((0.073, 0.062, 0.330), 0.020, 0.016, SHIN), ((0.074, 0.088, 0.280), 0.026, 0.021, SHIN),
                   ((0.074, 0.100, 0.200), 0.021, 0.017, SHIN)], "main", 10, 2)
        part.tube([((0.074, 0.099, 0.208), 0.0225, 0.0185, SHIN), ((0.074, 0.102, 0.186), 0.0210, 0.0170, SHIN)], "yy_glow", 10, 1)
        unit = "leg_unit_root"
        part.tube([((0.112, 0.004, 0.860), 0.030, 0.010, unit), ((0.150, 0.010, 0.800), 0.040, 0.011, unit),
                   ((0.180, 0.018, 0.710), 0.028, 0.008, unit), ((0.192, 0.022, 0.650), 0.010, 0.004, unit)], "main", 10, 2,
                  (1, 0, 0.4))
        part.tube([((0.172, 0.016, 0.738), 0.0345, 0.0105, unit), ((0.178, 0.018, 0.716), 0.0305, 0.0095, unit)], "accent", 10, 1,
                  (1, 0, 0.4))
    both_sides(part, half)
    return part


def barrel():
    """One of those that unfold behind her for a special attack: it points ahead."""
    part = Part(1)
    joint = BUST
    part.tube([((0, 0.30, 0), 0.050, 0.050, joint), ((0, 0.22, 0), 0.080, 0.075, joint), ((0, -0.10, 0), 0.078, 0.072, joint),
               ((0, -0.26, 0), 0.050, 0.048, joint)], "main", 12, 1, tuple(UP), square=0.8)
    part.tube([((0, -0.24, 0), 0.034, 0.034, joint), ((0, -0.58, 0), 0.030, 0.030, joint)], "metal", 10, 1, tuple(UP))
    part.tube([((0, -0.52, 0), 0.044, 0.044, joint), ((0, -0.64, 0), 0.040, 0.040, joint)], "accent", 12, 1, tuple(UP))
    part.tube([((0, -0.63, 0), 0.026, 0.026, joint), ((0, -0.645, 0), 0.020, 0.020, joint)], "yy_glow", 10, 1, tuple(UP))
    for x in (1, -1):
        part.tube([((x * 0.06, 0.18, 0.0), 0.040, 0.010, joint), ((x * 0.20, 0.24, 0.06), 0.010, 0.004, joint)], "accent", 8, 1,
                  (0, 0, 1))
    return part


def ring():
    """What feeds them: a wheel of light."""
    part = Part(1)
    n = 32
    for radius, thick, look in ((0.86, 0.016, "yy_glow"), (0.70, 0.008, "accent")):
        points, faces = [], []
        for i in range(n):
            a = 2 * math.pi * i / n
            c, s = math.cos(a), math.sin(a)
            for k in range(6):
                b = 2 * math.pi * k / 6
                r = radius + math.cos(b) * thick
                points.append((c * r, math.sin(b) * thick, s * r))
        for i in range(n):
            for k in range(6):
                a, b = i * 6 + k, i * 6 + (k + 1) % 6
                c, d = (i + 1) % n * 6 + k, (i + 1) % n * 6 + (k + 1) % 6
                faces.append((a, c, d, b))
        part.add(points, [BUST] * len(points), faces, look)
    for i in range(8):
        a = 2 * math.pi * i / 8
        way = V((math.cos(a), 0, math.sin(a)))
        part.tube([(way * 0.74, 0.020, 0.008, BUST), (way * 0.80, 0.030, 0.010, BUST), (way * 1.00, 0.004, 0.003, BUST)], "yy_glow", 6, 1,
                  (0, -1, 0))
    return part


def paint():
    """Gear has colours that go with all costumes."""
    girl = dict(GIRLS["ako"], accent=(0.98, 0.42, 0.30), dark=(0.20, 0.23, 0.33), main=(0.90, 0.92, 0.97))
    colours(girl)
    material("ribbon", (0.98, 0.34, 0.42))
    return girl

