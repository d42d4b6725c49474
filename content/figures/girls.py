"""Who the figures are: their colours, hair and costumes."""
import math

import bpy

from body import *  # noqa: F403
from body import BUST, HIP
from cloth import WAIST_FOLDS, Cloth, folds, laced, ribs, shade_below, sleeve, stocking
from shapes import TOON, material
from suits import OWN, PLATES

FLAT = TOON + "_Eyebrows"  # no light, no outline
SKIN = (1.0, 0.865, 0.775)

GIRLS = {
    "lila": dict(
        number="004", height=1.52, style="pony", costume="cardigan", eye_slant=-0.0060, eye_height=0.0350, eye_width=0.0340,
        brow=(0.7, -0.0035, 0.0035), mole=1, mouth=0.82,
        hair=(0.96, 0.55, 0.68), iris=(0.66, 0.30, 0.78), main=(1.0, 0.98, 0.97), dark=(0.25, 0.17, 0.33),
        accent=(1.0, 0.38, 0.58), trim=(0.99, 0.87, 0.55)),
    "ako": dict(
        number="005", height=1.55, style="twin_tails", costume="sailor", eye_height=0.0385, eye_flat=2.2,
        brow=(1.35, 0.0010, 0.0020), mouth=1.12,
        hair=(0.99, 0.53, 0.22), iris=(0.86, 0.34, 0.12), main=(0.98, 0.98, 1.0), dark=(0.17, 0.21, 0.36),
        accent=(1.0, 0.50, 0.20), trim=(1.0, 0.83, 0.35)),
    "mio": dict(
        number="006", height=1.58, style="long_straight", costume="blazer", eye_slant=0.0008, eye_height=0.0322,
        fringe_shade=(0.900, 0.735, 0.715), eye_flat=3.3, lash=0.78, brow=(0.75, -0.0030, 0.0), mouth=0.88, phantom=True,
        hair=(0.26, 0.38, 0.72), iris=(0.20, 0.55, 0.95), main=(0.97, 0.98, 1.0), dark=(0.15, 0.18, 0.35),
        accent=(0.33, 0.64, 0.98), trim=(0.80, 0.90, 1.0)),
    "sena": dict(
        number="007", height=1.61, style="bob", costume="parka", eye_slant=0.0095, eye_height=0.0310, eye_width=0.0370,
        brow=(1.25, 0.0060, -0.0015), mouth=1.18,
        hair=(0.45, 0.80, 0.62), iris=(0.95, 0.66, 0.18), main=(0.96, 0.98, 0.97), dark=(0.19, 0.22, 0.26),
        accent=(0.30, 0.78, 0.57), trim=(0.98, 0.80, 0.36)),
}


def darker(colour, by=0.72):
    return tuple(c * by for c in colour)


def lighter(colour, by=0.5):
    return tuple(c + (1 - c) * by for c in colour)


def colours(girl):
    for name in ("main", "dark", "accent", "trim", "hair"):
        material(name, girl[name])
        material(name + "_dark", darker(girl[name], 0.84))
        material(name + "_fold", tuple(c * k for c, k in zip(girl[name], (0.83, 0.80, 0.92) if max(girl[name]) > 0.5 else (0.70, 0.68, 0.78))))
    material("dark_light", lighter(girl["dark"], 0.14))
    material("yy_hair_light", lighter(girl["hair"], 0.30), FLAT)
    material("yy_hair_line", darker(girl["hair"], 0.74), FLAT)
    material("yy_shine", lighter(girl["accent"], 0.35), FLAT)
    material("sheen", lighter(girl["dark"], 0.16))
    material("skin", SKIN)
    material("skin_shade", (0.945, 0.735, 0.670))
    material("yy_face", SKIN, TOON + "_Face")  # no shade falls across it
    material("metal", (0.62, 0.66, 0.75))
    material("yy_glow", girl.get("glow") or lighter(girl["accent"], 0.5), FLAT)
    for name, colour in (("white", (1, 1, 1)), ("iris", girl["iris"]), ("iris_edge", darker(girl["iris"], 0.45)),
                         ("iris_light", lighter(girl["iris"], 0.55)), ("pupil", darker(girl["iris"], 0.25)),
                         ("lash", darker(girl["hair"], 0.28)), ("brow", darker(girl["hair"], 0.55)),
                         ("crease", (0.86, 0.60, 0.52)), ("line", (0.62, 0.25, 0.24)), ("mouth", (0.72, 0.24, 0.27)),
                         ("tongue", (0.98, 0.55, 0.53)), ("rosy", (1.0, 0.745, 0.690)), ("lid", (0.80, 0.80, 0.93)),
                         ("shade", girl.get("fringe_shade", (0.945, 0.675, 0.620)))):
        material("yy_" + name, colour, FLAT)
    for look in bpy.data.materials if girl.get("phantom") else ():
        look["shader"] = look.get("shader", TOON) + "_Phantom"
    material("yy_cheek", (1.0, 0.50, 0.50), TOON + "_Cheek")


def collar_round(part, look, edge=None):
    """Lies over the shoulders."""
    rings = [torso_ring(1.132, 0.0035), torso_ring(1.136, 0.0085), torso_ring(1.158, 0.0085), torso_ring(1.180, 0.0080),
             torso_ring(1.198, 0.0075), torso_ring(1.208, 0.0065), torso_ring(1.210, 0.0)]
    part.tube(rings, look, 24, 1, ends=(0, 0))
    if edge:
        part.tube([torso_ring(1.139, 0.0060), torso_ring(1.140, 0.0100), torso_ring(1.145, 0.0100),
                   torso_ring(1.146, 0.0060)], edge, 24, 1, ends=(0, 0))


def belt(part, z, look, height=0.018, grow=0.006):
    h = height / 2
    part.tube([torso_ring(z - h, 0), torso_ring(z - h, grow), torso_ring(z + h, grow), torso_ring(z + h, 0)], look, 22, 1,
              ends=(0, 0))


def both_sides(part, build):
    since = len(part.points)
    build()
    part.mirrored(since)


def cuff_arm(part, t, look, grow, height=0.014, thick=0.004):
    width, depth = read(ARMS, t)
    part.band(arm_place(t), width + grow, depth + grow, height, thick, arm_joints(t), look, 14, arm_way(t))


def cuff_leg(part, z, look, grow, height=0.014, thick=0.004):
    place, width, depth, joints, _ = leg_ring(z, grow)
    part.band(place, width, depth, height, thick, joints, look, 18)


# --- at home

def sailor(part, fine):
    torso(part, 0.885, 1.198, "main", 0.003, 12)
    folds(part, "main_fold")
    Cloth(part, 0, 0.0022).torso([[(-45, 1.080, 13.5), (-45, 1.044, 13.5), True]], "main_fold")  # a pocket
    Cloth(part, 0, 0.0034).torso([[(-45, 1.083, 13.5), (-45, 1.074, 13.5), True]], "accent")
    # a sailor's collar: open ahead, wide behind
    for side in (1, -1):
        part.tube([((side * 0.034, 0.010, 1.207), 0.016, 0.005, BUST), ((side * 0.047, -0.044, 1.192), 0.017, 0.005, BUST),
                   ((side * 0.042, -0.080, 1.158), 0.018, 0.005, BUST), ((side * 0.023, -0.1010, 1.130), 0.013, 0.005, BUST),
                   ((side * 0.004, -0.1035, 1.112), 0.005, 0.004, BUST)], "accent", 8, 3, front=(side * 0.35, -1, 0.5))
    flap = [((0, 0.050, 1.204), 0.040, 0.005, BUST), ((0, 0.064, 1.182), 0.072, 0.005, BUST),
            ((0, 0.0725, 1.140), 0.084, 0.005, BUST), ((0, 0.0745, 1.085), 0.084, 0.005, BUST)]
    part.tube(flap, "accent", 12, 2, front=(0, 1, 0.2), square=0.5)
    part.tube([((0, 0.0775, 1.102), 0.078, 0.0035, BUST), ((0, 0.0775, 1.096), 0.078, 0.0035, BUST)], "main", 12, 1,
              front=(0, 1, 0.1), square=0.5)
    ribbon(part, (0, -0.0975, 1.122), 0.046, "trim", knot="accent")
    belt(part, 0.918, "dark", 0.020)

    def half():
        since = len(part.points)
        arm(part, None, 0.50, "main", 0.004, flare=0.004, puff=0.005)
        sleeve(part, since, "main_fold", 0.47, False)
        cuff_arm(part, 0.50, "accent", 0.009)
        arm(part, 0.25, 2.0, "skin")
        hand(part, "skin", fine)
        leg(part, 0.80, 0.56, "skin")
        since = len(part.points)
        leg(part, 0.605, 0.09, "dark", 0.0022)
        stocking(part, since, 0.590, 0.140, "sheen", "dark_fold")
        cuff_leg(part, 0.600, "accent", 0.002, 0.010, 0.0026)
        cuff_leg(part, 0.580, "accent", 0.002, 0.006, 0.0026)
        since = len(part.points)
        shoe(part, "main", "accent", 0.135, 0.002)
        laced(part, since, "accent")
        cuff_leg(part, 0.128, "accent", 0.0072, 0.016, 0.0045)
    both_sides(part, half)


def blazer(part, fine):
    torso(part, 0.885, 1.206, "main", 0.002, 12)
    # the jacket stands open at the neck
    torso(part, 0.868, 1.150, "dark", 0.0085, 12)
    folds(part, "dark_fold", 0.900)
    cloth = Cloth(part, 0, 0.0022)
    cloth.torso([[(a, 0.945, 13), (a, 0.935, 13), True] for a in (-48, -132)], "dark_light")  # pockets
    cloth.torso([[(-46, 1.092, 9), (-46, 1.083, 9), True]], "main")
    part.tube([torso_ring(1.148, 0.0085), torso_ring(1.172, 0.0070), torso_ring(1.190, 0.0045)], "dark", 20, 1, ends=(0, 0))
    for side in (1, -1):  # lapels
        part.tube([((side * 0.034, -0.052, 1.196), 0.012, 0.004, BUST), ((side * 0.036, -0.082, 1.150), 0.019, 0.005, BUST),
                   ((side * 0.018, -0.1015, 1.095), 0.012, 0.005, BUST), ((side * 0.004, -0.1020, 1.060), 0.003, 0.004, BUST)],
                  "dark_light", 8, 2, front=(side * 0.25, -1, 0.3))
    collar_points = [((0.012, -0.044, 1.200), 0.008, 0.004, BUST), ((0.030, -0.047, 1.196), 0.012, 0.004, BUST),
                     ((0.040, -0.030, 1.202), 0.010, 0.004, BUST)]
    for side in (1, -1):
        part.tube([((side * p[0], p[1], p[2]), w, d, j) for p, w, d, j in collar_points], "main", 8, 2,
                  front=(side * 0.3, -1, 0.5))
    part.tube([((0, -0.0505, 1.188), 0.0085, 0.0055, BUST), ((0, -0.0700, 1.168), 0.0070, 0.0050, BUST),
               ((0, -0.0990, 1.105), 0.0125, 0.0050, BUST), ((0, -0.1020, 1.062), 0.0040, 0.0040, BUST)], "accent", 8, 2,
              front=(0, -1, 0.3))
    for z in (1.015, 0.965):
        part.ball((0.012, -read(TORSO, z)[1] - 0.0105, z), 0.0052, trunk(z), "trim", 8)
    cuff = "accent"

    def half():
        since = len(part.points)
        arm(part, None, 1.82, "dark", 0.0065)
        sleeve(part, since, "dark_fold", 1.78)
        cuff_arm(part, 1.80, cuff, 0.0080, 0.016, 0.003)
        arm(part, 1.70, 2.0, "main", 0.0055)
        hand(part, "skin", fine)
        leg(part, 0.80, 0.30, "skin")
        since = len(part.points)
        leg(part, 0.385, 0.09, "main", 0.0025)
        stocking(part, since, 0.370, 0.085, None, "main_fold")
        cuff_leg(part, 0.378, "accent", 0.0025, 0.010, 0.0026)
        since = len(part.points)
        shoe(part, "dark", "hair_dark", 0.078, 0.0015, heel=1)
        Cloth(part, since, 0.0014).foot([[(-0.036, 0.046, 4.5), (0.036, 0.046, 4.5), True]], "dark_light")
        Cloth(part, since, 0.0014).foot([[(-0.028, 0.058, 0.8), (0, 0.074, 0.8), (0.028, 0.058, 0.8)]], "dark_light")
    both_sides(part, half)


def parka(part, fine):
    torso(part, 0.885, 1.206, "dark", 0.002, 12)
    part.tube([torso_ring(1.196, 0.002), ((0, 0.010, 1.212), 0.0400, 0.038, mix(BUST, NECK, 0.5), (0, 0, 1)),
               ((0, 0.009, 1.228), 0.0350, 0.0345, {NECK: 1}, (0, 0, 1)), ((0, 0.008, 1.231), 0.0310, 0.031, {NECK: 1}, (0, 0, 1))],
              "dark", 16, 1, ends=(0, 0))
    # wide, with a hood; it ends above the skirt
    torso(part, 0.905, 1.165, "main", 0.0135, 11)
    folds(part, "main_fold", 0.926)
    for a, lean in ((-50, 4), (-130, -4)):
        Cloth(part, 0, 0.0022).torso([[(a + lean, 0.995, 11), (a, 0.950, 15), True]], "main_fold")
        Cloth(part, 0, 0.0034).torso([[(a + lean, 0.998, 11.5), (a + lean, 0.990, 12), True]], "accent")
    belt(part, 0.912, "accent", 0.022, 0.0175)
    hood = [((0.000, -0.066, 1.150), 0.012, 0.010, BUST), ((0.052, -0.058, 1.172), 0.021, 0.015, BUST),
            ((0.088, 0.000, 1.192), 0.026, 0.020, BUST), ((0.070, 0.062, 1.190), 0.032, 0.026, BUST),
            ((0.000, 0.088, 1.176), 0.038, 0.032, BUST)]
    both_sides(part, lambda: part.tube(hood, "main", 12, 3, front=(0, 0, 1), ends=(0.2, 0.1)))
    part.tube([((0, -0.1045, 1.128), 0.0035, 0.0035, BUST), ((0, -0.1095, 1.060), 0.0035, 0.0035, BUST),
               ((0, -0.0920, 1.000), 0.0035, 0.0035, trunk(1.0)), ((0, -0.0790, 0.925), 0.0035, 0.0035, trunk(0.925))],
              "accent", 6, 2)
    for side in (1, -1):
        part.tube([((side * 0.022, -0.078, 1.146), 0.0028, 0.0028, BUST), ((side * 0.026, -0.106, 1.105), 0.0028, 0.0028, BUST),
                   ((side * 0.027, -0.1125, 1.070), 0.0034, 0.0034, BUST)], "trim", 6, 2)

    def half():
        since = len(part.points)
        arm(part, None, 1.72, "main", 0.0110, flare=-0.005)
        sleeve(part, since, "main_fold", 1.68)
        cuff_arm(part, 1.74, "accent", 0.0065, 0.026, 0.004)
        arm(part, 1.5, 2.0, "skin")
        hand(part, "skin", fine)
        since = len(part.points)
        leg(part, 0.80, 0.09, "dark", 0.0010)
        stocking(part, since, 0.680, 0.110, "sheen", "dark_fold")
        since = len(part.points)
        shoe(part, "main", "accent", 0.098, 0.003)
        laced(part, since, "accent", 4)
        cuff_leg(part, 0.092, "accent", 0.0080, 0.014, 0.0045)
    both_sides(part, half)


def cardigan(part, fine):
    torso(part, 0.885, 1.206, "main", 0.002, 12)
    for side in (1, -1):  # a small collar with a ribbon
        part.tube([((side * 0.010, -0.046, 1.200), 0.008, 0.004, BUST), ((side * 0.032, -0.049, 1.195), 0.014, 0.005, BUST),
                   ((side * 0.044, -0.026, 1.203), 0.011, 0.004, BUST)], "main", 8, 2, front=(side * 0.3, -1, 0.5))
    ribbon(part, (0, -0.0725, 1.170), 0.034, "accent", knot="trim")
    # wide, open ahead, and its hem lies over the skirt
    hem = [torso_ring(z, grow) for z, grow in ((0.884, 0.0370), (0.900, 0.0305), (0.915, 0.0230), (0.932, 0.0170))]
    part.tube(hem + [torso_ring(0.950 + 0.178 * i / 8, 0.0150) for i in range(9)], "dark", 20, 1, ends=(0.1, 0.1))
    folds(part, "dark_fold", 0.898)
    for a in (-44, -136):
        Cloth(part, 0, 0.0022).torso([[(a, 0.935, 15), (a, 0.895, 15), True]], "dark_fold")
        Cloth(part, 0, 0.0034).torso([[(a, 0.939, 15.5), (a, 0.930, 15.5), True]], "accent")
    part.tube([torso_ring(1.126, 0.0150), torso_ring(1.160, 0.0110), torso_ring(1.186, 0.0060)], "dark", 20, 1, ends=(0, 0))
    part.tube([torso_ring(0.879, 0.0300), torso_ring(0.879, 0.0420), torso_ring(0.893, 0.0365), torso_ring(0.893, 0.0300)],
              "accent", 22, 1, ends=(0, 0))
    part.tube([((0, -0.0500, 1.196), 0.034, 0.006, BUST), ((0, -0.0640, 1.172), 0.035, 0.006, BUST),
               ((0, -0.0780, 1.145), 0.033, 0.006, BUST), ((0, -0.1040, 1.095), 0.020, 0.006, BUST),
               ((0, -0.1050, 1.050), 0.007, 0.006, BUST)], "main", 10, 2, ends=(0.1, 0.1))
    for side in (1, -1):
        part.tube([((side * 0.037, -0.049, 1.194), 0.0048, 0.004, BUST), ((side * 0.038, -0.0640, 1.170), 0.0048, 0.005, BUST),
                   ((side * 0.035, -0.0800, 1.143), 0.0048, 0.005, BUST), ((side * 0.022, -0.1080, 1.095), 0.0048, 0.004, BUST),
                   ((side * 0.004, -0.1110, 1.040), 0.0048, 0.004, BUST)], "accent", 8, 2)
    part.tube([((0, -0.1110, 1.045), 0.0048, 0.004, BUST), ((0, -0.0990, 0.990), 0.0048, 0.004, trunk(0.99)),
               ((0, -0.0830, 0.935), 0.0048, 0.004, trunk(0.935)), ((0, -0.0900, 0.912), 0.0048, 0.004, trunk(0.912)),
               ((0, -0.1055, 0.886), 0.0048, 0.004, trunk(0.886))], "accent", 8, 2)
    for z, out in ((1.010, 0.0165), (0.960, 0.0165), (0.910, 0.0270)):
        part.ball((0.014, -read(TORSO, z)[1] - out, z), 0.0050, trunk(z), "trim", 8)

    def half():
        since = len(part.points)
        arm(part, None, 1.86, "dark", 0.0115, flare=-0.002)  # over half of her hands
        sleeve(part, since, "dark_fold", 1.84)
        cuff_arm(part, 1.88, "accent", 0.0090, 0.018)
        arm(part, 1.6, 2.0, "skin")
        hand(part, "skin", fine)
        leg(part, 0.80, 0.50, "skin")
        since = len(part.points)
        leg(part, 0.530, 0.09, "main", 0.0020)
        stocking(part, since, 0.515, 0.300, None, "main_fold")
        cuff_leg(part, 0.524, "accent", 0.0020, 0.010, 0.0026)
        since = len(part.points)
        leg(part, 0.300, 0.105, "main_dark", 0.0085, flare=0.003)
        ribs(part, since, 0.292, 0.112, "main_fold")
        since = len(part.points)
        shoe(part, "accent", "main", 0.088, 0.002)
        laced(part, since, "main")
    both_sides(part, half)


HOME = {"cardigan": cardigan, "sailor": sailor, "blazer": blazer, "parka": parka}
SKIRTS = {"cardigan": dict(look="main", trim="accent", low=0.680, wide=0.180, pleats=14),
          "sailor": dict(look="accent", trim="main", low=0.688), "blazer": dict(look="accent", trim="dark", low=0.682,
                                                                              wide=0.172, pleats=18),
          "parka": dict(look="dark", trim="accent", low=0.700, wide=0.166, pleats=12)}


BARE = {"dress", "ember_dress"}  # their necks belong to the skin of the shoulders
EXTRAS = {}  # what one knows a costume by from far away, at home and in battle


def home_body(girl):
    part = Part(2)
    torso(part, 0.735, 0.905, "dark", 0.002, 7)  # shorts
    both_sides(part, lambda: leg(part, 0.795, 0.724, "dark", 0.0045))
    if girl["costume"] not in BARE:
        neck(part)
    HOME[girl["costume"]](part, 2)
    if girl["costume"] in EXTRAS:
        EXTRAS[girl["costume"]](part)
    shade_below(part, 0.80, SKIRTS[girl["costume"]]["low"] - 0.045)
    return part


def home_skirt(girl):
    return skirt(girl, 2, **SKIRTS[girl["costume"]])


# --- in battle

def on_torso(around, z, grow):
    """Degrees around, 0 at her left and -90 ahead."""
    a, (width, front, back) = math.radians(around), read(TORSO, z)
    return (math.cos(a) * (width + grow), 0.002 + math.sin(a) * ((back if math.sin(a) > 0 else front) + grow), z)


def stripe(part, way, look, grow):
    """Lies flat on the torso: rows of (degrees around, height, half width in degrees), from above to below."""
    points = [on_torso(around + side * half, z, grow) for around, z, half in way for side in (-1, 1)]
    part.add(points, [trunk(p[2]) for p in points], [(i + 1, i, i + 2, i + 3) for i in range(0, len(points) - 2, 2)], look)


def emblem(part, z, grow):
    """The squad's: a star with wings."""
    x, y, z = on_torso(-90, z, grow)
    for side in (1, -1):
        for k, (reach, rise) in enumerate(((0.062, 0.022), (0.052, 0.006), (0.040, -0.008))):
            points = [(side * 0.008, y, z + 0.008 - k * 0.008), (side * reach, y + reach * 0.24, z + rise), (side * reach * 0.80, y + reach * 0.15, z + rise - 0.010),
                      (side * 0.008, y, z + 0.001 - k * 0.008)]
            part.add(points, [BUST] * 4, [(0, 1, 2, 3) if side < 0 else (3, 2, 1, 0)], "accent")
    part.star((x, y - 0.002, z), 0.0255, "trim", BUST, 0.005, back=False)


# Where bare legs begin in battle. They end right behind the band of a stocking: skin that goes on below cloth breaks
# through it as she bends.
UNDER_HEM = 0.745


def bare_thigh(part, low):
    """Thinner where her shorts hide it, or it breaks through them, too."""
    part.tube([leg_ring(UNDER_HEM, -0.0110), leg_ring(0.722, -0.0085), leg_ring(0.704, -0.0035), leg_ring(0.688),
               leg_ring((0.688 + low) / 2), leg_ring(low)], "skin", 14, 1, ends=(0.05, 0.05))


def shorts(part):
    """With a ring wherever the thigh below has one, so that both bend alike."""
    part.tube([leg_ring(z, 0.0035) for z in (0.800, 0.772, 0.745, 0.727, 0.709, 0.690)], "dark", 14, 1, ends=(0.05, 0.05))
    points = []
    for i in range(10):  # a flat hem
        a = 2 * math.pi * i / 10
        for z in (0.706, 0.691):
            (x, y, _), width, (front, back), _, _ = leg_ring(z, 0.0062)
            points.append((x + math.cos(a) * width, y + math.sin(a) * (back if math.sin(a) > 0 else front), z))
    part.add(points, [leg_joints(p[2]) for p in points], [(i, i + 1, (i + 3) % 20, (i + 2) % 20) for i in range(0, 20, 2)], "accent")


def battle_body(girl, fine=1):
    part, hers = Part(fine), EXTRAS.get(girl["costume"], OWN[girl["number"]])
    # only what the breastplate leaves free; below it ends between the legs, and its cap throws no shade on the front
    torso(part, 0.762, 1.030, "dark", 0.001, 7, 18, ends=(None, 0))
    rim = [on_torso(a, 0.763, 0.001) for a in range(0, 360, 45)]
    part.add(rim, [HIP] * 8, [tuple(range(7, -1, -1))], "dark")
    torso(part, 1.150, 1.206, "dark", 0.001, 3, 18)
    both_sides(part, lambda: shorts(part))
    neck(part)
    # a breastplate over the suit, with an edge and the squad's emblem
    part.tube([torso_ring(1.020, 0.0040), torso_ring(1.026, 0.0115), torso_ring(1.065, 0.0125), torso_ring(1.105, 0.0125),
               torso_ring(1.140, 0.0115), torso_ring(1.160, 0.0080), torso_ring(1.166, 0.002)], "main", 18, 1, ends=(0, 0))
    part.tube([torso_ring(1.012, 0.002), torso_ring(1.014, 0.0135), torso_ring(1.030, 0.0145), torso_ring(1.034, 0.006)],
              "accent", 18, 1, ends=(0, 0))
    part.tube([((0, 0.010, 1.188), 0.056, 0.050, BUST, (0, 0, 1)), ((0, 0.010, 1.206), 0.050, 0.047, BUST, (0, 0, 1)),
               ((0, 0.011, 1.224), 0.043, 0.042, mix(BUST, NECK, 0.4), (0, 0, 1)),
               ((0, 0.011, 1.226), 0.036, 0.036, mix(BUST, NECK, 0.4), (0, 0, 1))], "accent", 18, 1, ends=(0, 0))
    cloth = Cloth(part, 0, 0.0016)
    cloth.torso([[(a, 1.150, 1.1), (a + lean, 1.105, 1.1), (a, 1.040, 1.1)] for a, lean in ((-24, -8), (-156, 8), (24, 12), (156, -12))], "main_fold")  # its seams
    cloth.torso([[(a, 1.136, 3.6), (a, 1.092, 3.6), True] for a in (58, 122)], "yy_glow")
    cloth.torso([line for line in WAIST_FOLDS if line[0][0] in (-79, -105, 94)], "dark_fold")
    emblem(part, 1.100, 0.0165)
    for side in (0, 1):  # lines that follow her waist
        for around, half in ((-58, 5), (62, 6)):
            at = 180 - around if side else around
            stripe(part, [(at, 1.014, half), (at, 0.970, half * 0.9), (at, 0.925, half), (at, 0.890, half)], "accent", 0.0042)
    belt(part, 0.902, "accent", 0.024, 0.0075)
    stripe(part, [(-90, 0.918, 13), (-90, 0.886, 13)], "trim", 0.0125)
    # plates at the hips in place of a skirt: nothing comes through them
    def plate():
        for a, width, low in ((-26, 0.040, 0.765), (18, 0.044, 0.735), (62, 0.040, 0.760))[:PLATES.get(hers, 3)]:
            c, s = math.cos(math.radians(a)), math.sin(math.radians(a))

            def at(z, out):
                w, front, back = read(TORSO, max(z, 0.80))
                return (c * (w + out), 0.002 + s * ((back if s > 0 else front) + out), z)
            part.tube([(at(0.900, 0.004), width * 0.60, 0.0050, HIP), (at(0.850, 0.020), width * 0.86, 0.0070, HIP),
                       (at(0.795, 0.042), width, 0.0070, HIP), (at(low, 0.064), width * 0.72, 0.0050, HIP)], "main", 8, 1,
                      (c, s, 0.4), ends=(0, 0.1))
            part.tube([(at(low + 0.016, 0.058), width * 0.84, 0.0086, HIP), (at(low - 0.004, 0.066), width * 0.72, 0.0070, HIP)],
                      "accent", 8, 1, (c, s, 0.4), ends=(0, 0.1))
    both_sides(part, plate)
    hers(part)
    return part


def battle_arms(girl, fine=1):
    part = Part(fine)

    def half():
        since = len(part.points)
        arm(part, None, 0.42, "main", 0.0035, 12)
        sleeve(part, since, "main_fold", 0.42, False)
        arm(part, 0.2, 1.2, "skin", 0, 12)
        since = len(part.points)
        arm(part, 0.86, 2.0, "main", 0.0045, 12)
        Cloth(part, since).arm([[(a, 1.02, 1.0), (a, 1.80, 1.0), True] for a in (-52, 52)] + [[(50, 1.72, 0.4), (92, 1.66, 2.2), (140, 1.70, 0.4)]], "main_fold")
        cuff_arm(part, 0.90, "accent", 0.0055, 0.018, 0.005)
        cuff_arm(part, 1.86, "accent", 0.0040, 0.014, 0.004)
        hand(part, "dark", 1, 0.0008)
    both_sides(part, half)
    return part


def battle_legs(girl, fine=1):
    part = Part(fine)

    def half():
        bare_thigh(part, 0.587)
        since = len(part.points)
        leg(part, 0.595, 0.30, "dark", 0.0022, 14)
        stocking(part, since, 0.585, 0.390, "sheen", "dark_fold")
        since = len(part.points)
        leg(part, 0.395, 0.075, "main", 0.0075, 14, flare=0.006)
        stocking(part, since, 0.380, 0.090, None, "main_fold")
        Cloth(part, since, 0.0014).leg([[(a, 0.380, 1.0), (a, 0.110, 1.0), True] for a in (-35, -145)], "main_fold")
        cuff_leg(part, 0.590, "accent", 0.002, 0.014, 0.0035)
        cuff_leg(part, 0.390, "accent", 0.0130, 0.016, 0.0050)
        shoe(part, "main", "accent", 0.100, 0.0035)
    both_sides(part, half)
    return part
