"""What the girls wear in battle in place of bare arms and legs: something for each piece of equipment."""
import math

from mathutils import Vector as V

from body import ARM, FOREARM, SHIN, arm, arm_place, hand, leg, leg_ring, shoe
from cloth import Cloth, plated, sleeve, stocking
from girls import bare_thigh, both_sides, cuff_arm, cuff_leg
from shapes import Part, mix

ELBOW = V((0.222, 0.004, 0.988))


def star(part, place, out, radius, look, joint, thick=0.006):
    """Lies on cloth and looks `out`."""
    part.star(place, radius, look, joint, thick, out=out, back=False)


# --- arms

def gauntlets(part):
    """With a fin over each shoulder on a joint of its own."""

    def half():
        since = len(part.points)
        arm(part, None, 0.42, "main", 0.0035)
        sleeve(part, since, "main_fold", 0.42, False)
        arm(part, 0.2, 0.80, "skin")
        arm(part, 0.76, 1.92, "dark", 0.0050, 12)
        since = len(part.points)
        arm(part, 1.02, 1.80, "main", 0.0135, 12, ends=(0.1, 0.1), flare=0.006)
        plated(part, since, "main_fold")
        cuff_arm(part, 1.04, "accent", 0.0140, 0.020, 0.005)
        cuff_arm(part, 1.76, "accent", 0.0190, 0.018, 0.005)
        hand(part, "dark", 1, 0.0012)
        e = ELBOW
        part.tube([(e + V((0.030, 0.010, -0.030)), 0.018, 0.010, FOREARM), (e + V((0.062, 0.030, 0.020)), 0.016, 0.008, FOREARM),
                   (e + V((0.085, 0.048, 0.090)), 0.006, 0.004, FOREARM)], "accent", 8, 2, (1, 0, 0.3))
        near, far = (mix("arm_unit_root", ARM, share) for share in (0.35, 0.85))  # it makes way for an arm that she raises
        part.tube([((0.085, 0.004, 1.196), 0.040, 0.012, "arm_unit_root"), ((0.135, 0.004, 1.190), 0.050, 0.013, near),
                   ((0.185, 0.006, 1.150), 0.044, 0.010, far), ((0.215, 0.008, 1.095), 0.016, 0.006, far)], "main", 10, 2,
                  (0.4, 0, 1))
        part.tube([((0.176, 0.005, 1.166), 0.049, 0.0125, far), ((0.190, 0.006, 1.150), 0.046, 0.0120, far)], "accent", 10, 1,
                  (0.6, 0, 1))
    both_sides(part, half)


def wind_sleeves(part):
    """Light, with a ribbon that flies behind each elbow."""

    def half():
        since = len(part.points)
        arm(part, None, 0.46, "main", 0.0040, puff=0.008)
        sleeve(part, since, "main_fold", 0.44, False)
        cuff_arm(part, 0.46, "accent", 0.0080, 0.012, 0.004)
        arm(part, 0.2, 1.3, "skin")
        since = len(part.points)
        arm(part, 1.06, 2.0, "accent", 0.0035, 12)
        Cloth(part, since).arm([[(50, 1.40, 0.4), (92, 1.34, 2.4), (140, 1.38, 0.4)], [(20, 1.86, 2.6), (28, 1.74, 1.8), (40, 1.62, 0.4)]], "accent_fold")
        cuff_arm(part, 1.10, "main", 0.0055, 0.016, 0.004)
        cuff_arm(part, 1.90, "main", 0.0045, 0.012, 0.004)
        hand(part, "skin", 1)
        for way in (0.045, -0.010):
            part.tube([(ELBOW + V((0.020, 0.020, 0.010)), 0.007, 0.003, FOREARM), (ELBOW + V((0.060, 0.075, 0.030 + way)), 0.016, 0.003, FOREARM),
                       (ELBOW + V((0.080, 0.150, 0.010 + way)), 0.012, 0.002, FOREARM)], "trim", 8, 2, (1, 0, 0.4))
    both_sides(part, half)


def storm_sleeves(part):
    """Woven anew, with three scales over each arm."""

    def half():
        since = len(part.points)
        arm(part, None, 0.50, "dark", 0.0050)
        sleeve(part, since, "dark_fold", 0.48, False)
        arm(part, 0.2, 1.3, "dark", 0.0015)
        since = len(part.points)
        arm(part, 1.00, 2.0, "main", 0.0050, 12)
        plated(part, since, "main_fold", (60, 100))
        hand(part, "dark", 1, 0.0010)
        cuff_arm(part, 0.50, "accent", 0.0085, 0.014, 0.005)
        cuff_arm(part, 1.88, "accent", 0.0070, 0.016, 0.005)
        for t, size in ((1.14, 1.0), (1.38, 0.85), (1.60, 0.7)):
            at = arm_place(t) + V((0.030, 0.006, 0.010))
            part.tube([(at, 0.026 * size, 0.010, FOREARM), (at + V((0.034, 0.022, 0.030)) * size, 0.022 * size, 0.008, FOREARM),
                       (at + V((0.062, 0.050, 0.085)) * size, 0.004, 0.003, FOREARM)], "accent", 8, 2, (1, 0, 0.3))
    both_sides(part, half)


def star_sleeves(part):
    """Cloth as wide as the night; a star at each hem."""

    def half():
        since = len(part.points)
        arm(part, None, 0.40, "main", 0.0040, puff=0.012)
        sleeve(part, since, "main_fold", 0.38, False)
        arm(part, 0.2, 2.0, "skin")
        cuff_arm(part, 0.62, "trim", 0.0060, 0.010, 0.004)
        since = len(part.points)
        arm(part, 0.66, 1.74, "main", 0.0060, 14, flare=0.042)
        Cloth(part, since).arm([[(a, 1.66, 5.0), (a + 4, 1.35, 3.4), (a + 8, 0.95, 0.4)] for a in range(0, 360, 45)], "main_fold")
        arm(part, 1.70, 1.78, "trim", 0.0470, 14, ends=(0, 0))
        hand(part, "skin", 1)
        wrist = arm_place(1.52)
        star(part, wrist + V((0.044, -0.012, 0.036)), (0.9, -0.25, 0.5), 0.024, "yy_glow", FOREARM)
        star(part, arm_place(0.96) + V((0.030, -0.012, 0.022)), (0.9, -0.25, 0.5), 0.013, "yy_glow", FOREARM)
        star(part, arm_place(1.24) + V((0.016, -0.044, 0.010)), (0.3, -1, 0.2), 0.012, "yy_glow", FOREARM)
    both_sides(part, half)


def antenna_arms(part):
    """They listen: an aerial over each elbow, a dial at each wrist."""

    def half():
        since = len(part.points)
        arm(part, None, 0.42, "main", 0.0035)
        sleeve(part, since, "main_fold", 0.42, False)
        arm(part, 0.2, 0.80, "skin")
        arm(part, 0.76, 2.0, "dark", 0.0050, 12)
        since = len(part.points)
        arm(part, 1.08, 1.78, "main", 0.0150, 12, ends=(0.1, 0.1))
        plated(part, since, "main_fold", (90, -60))
        hand(part, "dark", 1, 0.0012)
        cuff_arm(part, 1.10, "accent", 0.0165, 0.018, 0.005)
        cuff_arm(part, 1.74, "accent", 0.0170, 0.014, 0.005)
        for back, high in ((0.018, 0.250), (0.040, 0.180)):
            foot = ELBOW + V((0.040, back, 0.000))
            part.tube([(foot, 0.0045, 0.0045, FOREARM), (foot + V((0.050, 0.030, high)), 0.0022, 0.0022, FOREARM)], "metal", 6, 1)
            part.ball(foot + V((0.050, 0.030, high)), 0.0095, FOREARM, "accent", 8)
        dial = arm_place(1.45) + V((0.036, -0.004, 0.026))
        part.tube([(dial, 0.024, 0.024, FOREARM), (dial + V((0.014, 0, 0.010)), 0.022, 0.022, FOREARM)], "accent", 12, 1, ends=(0, 0.1))
        part.tube([(dial + V((0.012, 0, 0.009)), 0.016, 0.016, FOREARM), (dial + V((0.018, 0, 0.013)), 0.014, 0.014, FOREARM)], "yy_glow", 12, 1, ends=(0, 0.1))
    both_sides(part, half)


def tower_arms(part):
    """Steel from the shoulder to the knuckles."""

    def half():
        arm(part, None, 0.50, "dark", 0.0060)
        arm(part, 0.2, 1.2, "dark", 0.0020)
        arm(part, 0.80, 1.95, "main", 0.0240, 12, ends=(0.05, 0.05), flare=0.014)
        cuff_arm(part, 0.84, "accent", 0.0250, 0.024, 0.007)
        cuff_arm(part, 1.36, "dark", 0.0290, 0.014, 0.005)
        cuff_arm(part, 1.86, "accent", 0.0370, 0.026, 0.007)
        hand(part, "dark", 1, 0.0035)
        unit, far = "arm_unit_root", mix("arm_unit_root", ARM, 0.8)
        for low, wide in ((0.0, 1.0), (0.052, 0.92), (0.100, 0.80)):  # one plate over the other
            part.tube([((0.080 + low * 0.5, 0.004, 1.222 - low), 0.056 * wide, 0.016, unit), ((0.150 + low * 0.4, 0.004, 1.216 - low), 0.072 * wide, 0.018, mix(unit, ARM, 0.35)),
                       ((0.205 + low * 0.3, 0.006, 1.160 - low), 0.062 * wide, 0.013, far)], "main", 10, 2, (0.4, 0, 1), ends=(0, 0))
            part.tube([((0.198 + low * 0.3, 0.006, 1.170 - low), 0.066 * wide, 0.0165, far), ((0.208 + low * 0.3, 0.006, 1.156 - low), 0.062 * wide, 0.0150, far)],
                      "accent", 10, 1, (0.6, 0, 1), ends=(0, 0))
        part.ball((0.150, -0.064, 1.196), (0.016, 0.012, 0.016), unit, "yy_glow", 8)
    both_sides(part, half)


# --- legs

def greaves(part):
    """With thrusters at the calves."""

    def half():
        bare_thigh(part, 0.591)
        since = len(part.points)
        leg(part, 0.600, 0.30, "dark", 0.0025, 14)
        leg(part, 0.420, 0.070, "main", 0.0130, 14, flare=0.010)
        Cloth(part, since, 0.0014).leg([[(a, 0.400, 1.2), (a, 0.130, 1.2), True] for a in (-40, -140)], "main_fold")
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


def run_shoes(part):
    """Light, with a wing of cloth at each heel."""

    def half():
        bare_thigh(part, 0.463)
        since = len(part.points)
        leg(part, 0.470, 0.09, "dark", 0.0022, 14)
        stocking(part, since, 0.435, 0.140, "sheen", "dark_fold")
        cuff_leg(part, 0.465, "accent", 0.0020, 0.012, 0.0032)
        cuff_leg(part, 0.440, "main", 0.0018, 0.008, 0.0030)
        shoe(part, "accent", "main", 0.130, 0.0060)
        cuff_leg(part, 0.126, "main", 0.0100, 0.016, 0.0050)
        for high in (0.0, 0.034):
            part.tube([((0.088, 0.046, 0.085 + high), 0.016, 0.005, SHIN), ((0.104, 0.090, 0.115 + high), 0.015, 0.004, SHIN),
                       ((0.112, 0.140, 0.160 + high * 1.4), 0.003, 0.002, SHIN)], "trim", 8, 2, (1, 0, 0))
    both_sides(part, half)


def pier_boots(part):
    """Heavy: they stand on wet boards, whatever comes."""

    def half():
        leg(part, 0.80, 0.50, "dark", 0.0030, 14)
        since = len(part.points)
        leg(part, 0.520, 0.060, "main", 0.0230, 14, flare=0.014)
        Cloth(part, since, 0.0014).leg([[(a, 0.490, 1.3), (a, 0.140, 1.3), True] for a in (-36, -144)], "main_fold")
        cuff_leg(part, 0.512, "accent", 0.0350, 0.028, 0.0080)
        cuff_leg(part, 0.300, "dark", 0.0260, 0.018, 0.0060)
        cuff_leg(part, 0.130, "accent", 0.0250, 0.028, 0.0075)
        shoe(part, "main", "dark", 0.110, 0.0200)
        (x, y, z), width, depth, joint, _ = leg_ring(0.435)
        part.ball((x, y - depth[0] - 0.022, z + 0.006), (0.036, 0.020, 0.048), joint, "accent", 10)
        unit = "leg_unit_root"
        for low in (0.0, 0.070):
            part.tube([((0.108 + low * 0.25, 0.004, 0.880 - low), 0.044, 0.014, unit), ((0.158 + low * 0.25, 0.010, 0.820 - low), 0.058, 0.015, unit),
                       ((0.186 + low * 0.25, 0.016, 0.730 - low), 0.050, 0.011, unit)], "main", 10, 2, (1, 0, 0.4), ends=(0, 0))
            part.tube([((0.182 + low * 0.25, 0.015, 0.745 - low), 0.054, 0.0145, unit), ((0.187 + low * 0.25, 0.016, 0.726 - low), 0.051, 0.0130, unit)],
                      "accent", 10, 1, (1, 0, 0.4), ends=(0, 0))
    both_sides(part, half)


def dawn_wings(part):
    """Boots that open like wings when the day begins."""

    def half():
        bare_thigh(part, 0.577)
        since = len(part.points)
        leg(part, 0.585, 0.30, "main", 0.0022, 14)
        stocking(part, since, 0.570, 0.400, None, "main_fold")
        leg(part, 0.400, 0.070, "main", 0.0085, 14, flare=0.010)
        cuff_leg(part, 0.580, "accent", 0.0020, 0.012, 0.0034)
        cuff_leg(part, 0.392, "accent", 0.0180, 0.018, 0.0055)
        shoe(part, "main", "accent", 0.100, 0.0045, heel=1)
        star(part, (0.074, -0.066, 0.360), (0, -1, 0.1), 0.022, "yy_glow", SHIN)
        for i, (z, length) in enumerate(((0.330, 0.200), (0.285, 0.160), (0.240, 0.115))):
            part.tube([((0.098, 0.040, z), 0.014, 0.004, SHIN), ((0.150, 0.070 + length * 0.35, z + 0.050), 0.024, 0.004, SHIN),
                       ((0.178, 0.070 + length, z + 0.080 + length * 0.35), 0.003, 0.002, SHIN)], "trim" if i else "accent", 8, 2, (1, -0.4, 0))
    both_sides(part, half)


def star_shoes(part):
    """They float a little; a ring of light lies around each ankle."""

    def half():
        bare_thigh(part, 0.554)
        since = len(part.points)
        leg(part, 0.560, 0.09, "main", 0.0022, 14)
        stocking(part, since, 0.545, 0.110, "sheen", "main_fold")
        cuff_leg(part, 0.556, "trim", 0.0020, 0.010, 0.0032)
        shoe(part, "dark", "yy_glow", 0.092, 0.0030)
        cuff_leg(part, 0.150, "yy_glow", 0.0200, 0.007, 0.0040)
        star(part, (0.074, -0.044, 0.500), (0, -1, 0), 0.016, "yy_glow", SHIN)
        star(part, (0.112, 0.006, 0.330), (1, -0.2, 0), 0.020, "yy_glow", SHIN)
        star(part, (0.074, -0.100, 0.062), (0, -1, 0.8), 0.020, "trim", "Leg_L_3_foot")
    both_sides(part, half)


# --- what opens while a skill goes on, told from its joint on

def fan(side, count, reach, place, out, joint):
    """Blades about a light. An animator spreads them."""
    part, c, o = Part(1), V(place), V(out).normalized()
    c.x, o.x = c.x * side, o.x * side
    across = o.cross(V((0, 1, 0))).normalized()
    along = across.cross(o)
    for i in range(count):
        a = 2 * math.pi * i / count
        way = across * math.cos(a) + along * math.sin(a)
        part.tube([(c + way * 0.020, 0.010, 0.004, joint), (c + way * reach * 0.45, 0.030, 0.005, joint), (c + way * reach * 0.78, 0.024, 0.004, joint),
                   (c + way * reach + o * 0.020, 0.002, 0.002, joint)], "main" if i % 2 else "accent", 8, 2, tuple(o), ends=(0.1, 0.1))
    part.tube([(c, 0.026, 0.026, joint), (c + o * 0.014, 0.022, 0.022, joint)], "dark", 12, 1, tuple(along), ends=(0, 0.1))
    part.tube([(c + o * 0.012, 0.015, 0.015, joint), (c + o * 0.020, 0.012, 0.012, joint)], "yy_glow", 12, 1, tuple(along), ends=(0, 0.2))
    return part


OPENING = {  # bundle: joint, and what opens there
    "arm1_fan_01": ("Arm_{}_3_forearm", "arm_fan", 8, 0.190, (0.085, -0.004, -0.045), (0.82, 0, 0.57), FOREARM),
    "leg1_fan_01": ("Leg_{}_2_shin", "leg_fan", 6, 0.150, (0.066, 0.010, -0.120), (1, 0, 0), SHIN),
}


# --- all of them

NIGHT = dict(main=(0.27, 0.29, 0.58), dark=(0.17, 0.17, 0.38), trim=(1.0, 0.84, 0.42), glow=(1.0, 0.90, 0.52))
DUST = dict(main=(0.80, 0.82, 0.99), dark=(0.46, 0.46, 0.80), trim=(0.98, 0.70, 0.82), glow=(1.0, 0.84, 0.42))
ARMS = {  # bundle: shape, model, and its colours
    "arm1_001_01": (gauntlets, "arm_gear", {}),
    "arm1_wind_01": (wind_sleeves, "wind_sleeves", dict(accent=(0.34, 0.70, 0.66), trim=(0.82, 0.96, 0.92))),
    "arm1_storm_01": (storm_sleeves, "storm_sleeves", dict(accent=(0.95, 0.78, 0.22), main=(0.42, 0.46, 0.62), dark=(0.20, 0.22, 0.36))),
    "arm1_star_01": (star_sleeves, "star_sleeves", NIGHT),
    "arm1_dust_01": (star_sleeves, "dust_sleeves", DUST),
    "arm1_antenna_01": (antenna_arms, "antenna_arms", dict(accent=(0.36, 0.50, 0.90), glow=(0.60, 1.0, 0.80))),
    "arm1_tower_01": (tower_arms, "tower_arms", dict(accent=(0.93, 0.40, 0.22), main=(0.66, 0.69, 0.76), dark=(0.24, 0.22, 0.28), glow=(1.0, 0.80, 0.36))),
}
LEGS = {
    "leg1_001_01": (greaves, "leg_gear", {}),
    "leg1_run_01": (run_shoes, "run_shoes", dict(accent=(0.94, 0.34, 0.32), trim=(1.0, 0.84, 0.46))),
    "leg1_pier_01": (pier_boots, "pier_boots", dict(accent=(0.98, 0.74, 0.24), main=(0.26, 0.44, 0.62), dark=(0.16, 0.22, 0.33))),
    "leg1_wing_01": (dawn_wings, "dawn_wings", dict(accent=(0.98, 0.58, 0.50), main=(1.0, 0.97, 0.94), trim=(1.0, 0.86, 0.62), glow=(1.0, 0.78, 0.34))),
    "leg1_star_01": (star_shoes, "star_shoes", NIGHT),
    "leg1_dust_01": (star_shoes, "dust_shoes", DUST),
}


def make(shape):
    part = Part(1)
    shape(part)
    return part
