"""What the girls wear beside their uniforms, each with something that one knows it by from far away."""
import math

from mathutils import Vector as V

from bare import bare_shoulders
from body import BUST, HIP, NECK, WAIST, mix, read, ribbon, trunk
from cloth import Cloth, folds, laced, sleeve, stocking
from girls import (EXTRAS, HOME, SKIRTS, TORSO, arm, belt, both_sides, collar_round, cuff_arm, cuff_leg, hand, leg, shoe, torso,
                   torso_ring)
from shapes import arc
from suits import sheet


# --- what they are put together from

def hoop(part, centre, radius, thick, look, joint=BUST, start=0, end=360, steps=28, tilt=0.0):
    """A ring behind her, seen from ahead; 0 is at her left, 90 above."""
    rings = arc(lambda c, s: (V(centre) + V((c * radius, s * radius * tilt, s * radius)), thick, thick, joint, (-s, c * tilt, c)), steps, start, end)
    part.tube(rings, look, 6, 1, (0, -1, 0), ends=(None, None) if end - start >= 360 else (0.4, 0.4))


def star(part, centre, radius, look, joint=BUST, *how, **more):
    part.star(centre, radius, look, joint, *how, **more)


def cape(part, look, inside, low=0.60, wide=0.27, open=78, high=1.204, edge=None, points=0):
    """Around her back; its hem may end in so many points."""
    def at(u, t):
        side = u * 2 - 1
        a = math.radians(open * side * (0.94 + 0.10 * t))
        hem = low + (0.10 * abs(math.sin(math.pi * points * u)) if points else 0.02 * side * side)
        fold = 1 + 0.055 * t * math.cos(u * 12 * math.pi)
        width, depth = 0.092 + (wide - 0.092) * t ** 0.75, 0.078 + (wide * 0.78 - 0.078) * t ** 0.80
        return (math.sin(a) * width * fold, 0.010 + math.cos(a) * depth * fold, high + (hem - high) * t)

    def joints(u, t):
        z = at(u, t)[2]
        return trunk(z) if z > 0.86 else {HIP: 1}
    sheet(part, at, joints, (look, inside, edge or look), 24, 8)


def sash(part, rows, look, joint=WAIST, thick=0.005, front=(0, 1, 0.2)):
    """A flat end of cloth: rows of (place, half width)."""
    part.tube([(p, w, thick, joint) for p, w in rows], look, 8, 2, front, ends=(0.1, 0.1))


def shirt(part, look="main", low=0.885):
    torso(part, low, 1.206, look, 0.002, 12)


def buttons(part, look, zs, grow=0.0165):
    for z in zs:
        part.ball((0, -read(TORSO, z)[1] - grow, z), 0.0052, trunk(z), look, 8)


# --- Ako, with the wind in her face: a jacket, and a belt whose ends fly

def windbreaker(part, fine):
    shirt(part, "dark")
    torso(part, 0.900, 1.178, "main", 0.0125, 11)
    folds(part, "main_fold", 0.918)
    torso(part, 1.075, 1.180, "accent", 0.0145, 5)
    belt(part, 0.905, "dark", 0.022, 0.0175)
    part.tube([torso_ring(1.180, 0.0120), ((0, 0.010, 1.206), 0.060, 0.052, BUST, (0, 0, 1)), ((0, 0.010, 1.228), 0.056, 0.050, BUST, (0, 0, 1)),
               ((0, 0.010, 1.230), 0.045, 0.042, BUST, (0, 0, 1)), ((0, 0.010, 1.205), 0.040, 0.038, BUST, (0, 0, 1))], "accent", 18, 1, ends=(0, 0))
    part.tube([((0, -0.0640, 1.186), 0.0042, 0.0042, BUST), ((0, -0.1080, 1.110), 0.0042, 0.0042, BUST), ((0, -0.0930, 1.000), 0.0042, 0.0042, trunk(1.0)),
               ((0, -0.0800, 0.915), 0.0042, 0.0042, trunk(0.915))], "trim", 6, 2)

    def half():
        since = len(part.points)
        arm(part, None, 1.36, "main", 0.0100, flare=0.004)
        sleeve(part, since, "main_fold", 1.34)
        cuff_arm(part, 1.36, "accent", 0.0130, 0.022, 0.005)
        cuff_arm(part, 0.62, "trim", 0.0110, 0.026, 0.004)
        arm(part, 1.2, 2.0, "skin")
        hand(part, "skin", fine)
        leg(part, 0.80, 0.26, "skin")
        since = len(part.points)
        leg(part, 0.330, 0.09, "main", 0.0024)
        cuff_leg(part, 0.324, "accent", 0.0026, 0.012, 0.0030)
        stocking(part, since, 0.310, 0.110, None, "main_fold")
        since = len(part.points)
        shoe(part, "accent", "trim", 0.128, 0.0035)
        laced(part, since, "trim")
        cuff_leg(part, 0.124, "trim", 0.0060, 0.014, 0.0045)
    both_sides(part, half)


def flying_belt(part):
    part.ball((0, 0.084, 0.925), (0.026, 0.016, 0.022), WAIST, "trim", 8)
    for side in (1, -1):
        sash(part, [((side * 0.010, 0.085, 0.925), 0.014), ((side * 0.085, 0.190, 0.955), 0.026), ((side * 0.150, 0.300, 0.895 + side * 0.02), 0.030),
                    ((side * 0.235, 0.420, 0.930), 0.020)], "trim")


# --- Ako, who sings to embers: a dress of black and red, and a train of flames

def ember_dress(part, fine):
    bare_shoulders(part, 1.138, 0.90)
    torso(part, 0.868, 1.128, "dark", 0.0060, 12)
    folds(part, "dark_fold", 0.920)
    part.tube([torso_ring(1.112, 0.0050), torso_ring(1.118, 0.0130), torso_ring(1.138, 0.0140), torso_ring(1.143, -0.0040)], "accent", 22, 1, ends=(0, 0))
    for side in (1, -1):  # flames lick up from her waist
        part.tube([((side * 0.030, -0.074, 0.930), 0.022, 0.005, WAIST), ((side * 0.034, -0.090, 1.010), 0.014, 0.005, mix(WAIST, BUST, 0.5)),
                   ((side * 0.020, -0.104, 1.085), 0.002, 0.004, BUST)], "accent", 8, 2, ends=(0.1, 0.1))
    part.tube([((0, -0.076, 0.920), 0.016, 0.006, WAIST), ((0, -0.092, 0.990), 0.009, 0.006, mix(WAIST, BUST, 0.3)), ((0, -0.104, 1.050), 0.002, 0.004, BUST)],
              "yy_glow", 8, 2, ends=(0.1, 0.1))
    belt(part, 0.905, "trim", 0.022, 0.0105)
    part.tube([((0, 0.010, 1.211), 0.0365, 0.0370, mix(BUST, NECK, 0.5), (0, 0, 1)), ((0, 0.009, 1.227), 0.0325, 0.0330, NECK, (0, 0, 1))], "dark", 16, 1, ends=(0, 0))
    star(part, (0, -0.0275, 1.216), 0.014, "yy_glow", mix(BUST, NECK, 0.7), 0.010, 4)

    def half():
        since = len(part.points)
        arm(part, 0.74, 2.0, "dark", 0.0028)
        sleeve(part, since, "dark_fold", 1.92)
        cuff_arm(part, 0.74, "accent", 0.0050, 0.016, 0.004)
        hand(part, "dark", fine, 0.0008)
        leg(part, 0.80, 0.50, "skin")
        since = len(part.points)
        leg(part, 0.560, 0.09, "dark", 0.0022)
        stocking(part, since, 0.540, 0.110, "sheen", "dark_fold")
        cuff_leg(part, 0.556, "accent", 0.0026, 0.014, 0.0034)
        shoe(part, "accent", "trim", 0.082, 0.002, heel=1)
        star(part, (0.074, -0.046, 0.548), 0.014, "yy_glow", "Leg_L_1_thigh", 0.006, 4)
    both_sides(part, half)


def flames(part):
    """A train that burns and doesn't burn up; and what is left of the fire on her shoulders."""
    for angle, length, width, look in ((0, 0.62, 0.066, "accent"), (26, 0.60, 0.058, "accent_dark"), (-26, 0.60, 0.058, "accent_dark"),
                                       (50, 0.52, 0.050, "accent"), (-50, 0.52, 0.050, "accent")):
        a = math.radians(angle)
        way = V((math.sin(a), math.cos(a), 0))
        root = V((math.sin(a) * 0.085, math.cos(a) * 0.080, 0.905))
        rows = [(root, width * 0.5), (root + way * length * 0.26 + V((0, 0, -0.16)), width), (root + way * length * 0.52 + V((0, 0, -0.34)), width * 0.92),
                (root + way * length * 0.86 + V((0, 0, -0.44)), width * 0.5), (root + way * length * 1.18 + V((0, 0, -0.36)), 0.004)]
        sash(part, rows, look, HIP, 0.006, (way.x, way.y, 0.9))
        rows = [(p + V((0, 0, 0.005)) + way * 0.004, w * 0.40) for p, w in rows[1:-1]] + [(rows[-1][0] - way * 0.06, 0.003)]
        sash(part, rows, "yy_glow", HIP, 0.0055, (way.x, way.y, 0.9))

    def half():
        for out, up, size in ((0.105, 1.168, 1.0), (0.128, 1.150, 0.8), (0.082, 1.186, 0.8)):
            p = V((out, 0.010, up))
            part.tube([(p, 0.020 * size, 0.018 * size, BUST), (p + V((0.030, 0.020, 0.032)) * size, 0.018 * size, 0.014 * size, BUST),
                       (p + V((0.050, 0.040, 0.092)) * size, 0.002, 0.002, BUST)], "accent", 8, 2, (0, 1, 0))
    both_sides(part, half)


# --- Mio after the rain: a raincoat, and the umbrella on her back

def raincoat(part, fine):
    shirt(part, "dark")
    torso(part, 0.868, 1.172, "main", 0.0125, 12)
    folds(part, "main_fold", 0.900)
    collar_round(part, "main", "accent")
    part.tube([((0, -0.1050, 1.120), 0.0050, 0.0040, BUST), ((0, -0.1060, 1.060), 0.0050, 0.0040, BUST), ((0, -0.0910, 0.990), 0.0050, 0.0040, trunk(0.99)),
               ((0, -0.0860, 0.880), 0.0050, 0.0040, trunk(0.88))], "accent", 8, 2)
    buttons(part, "trim", (1.100, 1.030, 0.960, 0.900), 0.0190)
    hood = [((0.000, -0.060, 1.166), 0.010, 0.010, BUST), ((0.060, -0.050, 1.186), 0.018, 0.014, BUST), ((0.090, 0.010, 1.200), 0.024, 0.020, BUST),
            ((0.070, 0.070, 1.196), 0.032, 0.028, BUST), ((0.000, 0.096, 1.176), 0.042, 0.036, BUST)]
    both_sides(part, lambda: part.tube(hood, "main", 12, 3, front=(0, 0, 1), ends=(0.2, 0.1)))

    def half():
        since = len(part.points)
        arm(part, None, 1.66, "main", 0.0110, flare=0.001)
        sleeve(part, since, "main_fold", 1.62)
        cuff_arm(part, 1.64, "accent", 0.0140, 0.018, 0.004)
        arm(part, 1.4, 2.0, "skin")
        hand(part, "skin", fine)
        leg(part, 0.80, 0.26, "skin")
        since = len(part.points)
        leg(part, 0.330, 0.065, "accent", 0.0120, flare=0.008)  # rubber boots
        Cloth(part, since, 0.0014).leg([[(-58, 0.300, 0.4), (-58, 0.240, 4.0), (-56, 0.150, 0.4)], [(-128, 0.150, 0.4), (-96, 0.136, 2.6), (-60, 0.146, 0.4)]], "yy_shine")
        cuff_leg(part, 0.326, "trim", 0.0200, 0.014, 0.0045)
        shoe(part, "accent", "trim", 0.100, 0.0085)
    both_sides(part, half)


def umbrella(part):
    """At her left side, as a sword hangs: the jets have her back."""
    low, high = V((0.222, 0.215, 0.560)), V((0.170, -0.125, 0.985))
    way = high - low
    part.tube([(low - way * 0.10, 0.003, 0.003, HIP), (low, 0.010, 0.010, HIP), (low + way * 0.20, 0.034, 0.034, HIP), (low + way * 0.62, 0.030, 0.030, HIP),
               (low + way * 0.74, 0.010, 0.010, HIP)], "trim", 10, 1, (1, 0, 0))
    part.tube([(low + way * 0.40, 0.0345, 0.0345, HIP), (low + way * 0.44, 0.0340, 0.0340, HIP)], "accent", 10, 1, (1, 0, 0), ends=(0, 0))
    side = V((0.012, 0.010, -0.034))
    part.tube([(low + way * 0.72, 0.0055, 0.0055, HIP), (high, 0.0060, 0.0060, HIP), (high + way * 0.07 + side * 0.4, 0.0065, 0.0065, HIP),
               (high + way * 0.07 + side * 1.6, 0.0065, 0.0065, HIP), (high - way * 0.01 + side * 2.0, 0.0065, 0.0065, HIP)], "dark", 8, 2)
    for t in (0.34, 0.60):  # the straps
        p = low + way * t
        part.tube([(p, 0.006, 0.004, HIP), ((0.100, p.y * 0.5, 0.905), 0.006, 0.004, HIP)], "accent", 6, 1)


# --- Mio on the air at midnight: a long coat, and the signal that goes out from her

def midnight_coat(part, fine):
    shirt(part, "main")
    torso(part, 0.868, 1.165, "dark", 0.0105, 12)
    folds(part, "dark_fold", 0.945)
    part.tube([torso_ring(1.150, 0.0100), torso_ring(1.176, 0.0080), torso_ring(1.194, 0.0055)], "dark", 20, 1, ends=(0, 0))
    for side in (1, -1):
        part.tube([((side * 0.036, -0.052, 1.204), 0.016, 0.005, BUST), ((side * 0.044, -0.084, 1.150), 0.026, 0.006, BUST),
                   ((side * 0.022, -0.1055, 1.085), 0.012, 0.006, BUST), ((side * 0.006, -0.1060, 1.045), 0.003, 0.005, BUST)], "accent", 8, 2,
                  front=(side * 0.25, -1, 0.3))
        for z in (1.010, 0.960, 0.905):
            part.ball((side * 0.026, -read(TORSO, z)[1] - 0.0100, z), 0.0055, trunk(z), "trim", 8)
    part.tube([((0, -0.0520, 1.186), 0.0070, 0.0055, BUST), ((0, -0.0985, 1.105), 0.0120, 0.0050, BUST), ((0, -0.1030, 1.060), 0.0040, 0.0040, BUST)], "yy_glow",
              8, 2, front=(0, -1, 0.3))
    belt(part, 0.935, "accent", 0.026, 0.0145)

    def half():
        since = len(part.points)
        arm(part, None, 1.84, "dark", 0.0085, flare=0.002)
        sleeve(part, since, "dark_fold", 1.60)
        cuff_arm(part, 1.80, "accent", 0.0095, 0.034, 0.004)
        cuff_arm(part, 1.66, "yy_glow", 0.0110, 0.006, 0.003)
        arm(part, 1.7, 2.0, "main", 0.0055)
        hand(part, "skin", fine)
        since = len(part.points)
        leg(part, 0.80, 0.09, "dark", 0.0012)
        stocking(part, since, 0.640, 0.400, "sheen", "dark_fold")
        leg(part, 0.400, 0.075, "accent", 0.0060, flare=0.004)
        cuff_leg(part, 0.396, "trim", 0.0110, 0.010, 0.0035)
        shoe(part, "accent", "dark", 0.090, 0.0030, heel=1)
    both_sides(part, half)


def signal(part):
    """An aerial at her back, and three arcs on each side of it."""
    part.tube([((0, 0.105, 1.040), 0.018, 0.012, BUST), ((0, 0.110, 1.160), 0.012, 0.010, BUST)], "accent", 8, 1)
    top = V((0, 0.175, 1.520))
    part.tube([((0, 0.110, 1.120), 0.0050, 0.0050, BUST), (top, 0.0030, 0.0030, BUST)], "metal", 6, 1)
    part.ball(top, 0.015, BUST, "yy_glow", 8)
    for radius in (0.175, 0.240, 0.305):
        for start in (-32, 148):
            hoop(part, top - V((0, 0, 0.10)), radius, 0.0060, "yy_glow", BUST, start, start + 64, 10)


# --- Sena on the roof: a vest, a jacket about her waist, and a scarf that the wind has taken

def roof_vest(part, fine):
    shirt(part, "main")
    torso(part, 0.900, 1.150, "accent", 0.0085, 12)
    folds(part, "accent_fold", 0.918)
    belt(part, 0.912, "trim", 0.014, 0.0125)
    for side in (1, -1):
        part.tube([((side * 0.012, -0.046, 1.200), 0.008, 0.004, BUST), ((side * 0.032, -0.049, 1.195), 0.014, 0.005, BUST),
                   ((side * 0.041, -0.030, 1.202), 0.010, 0.004, BUST)], "main", 8, 2, front=(side * 0.3, -1, 0.5))
        part.tube([((side * 0.040, -0.071, 1.150), 0.0050, 0.0040, BUST), ((side * 0.022, -0.1040, 1.100), 0.0050, 0.0040, BUST),
                   ((0, -0.1080, 1.060), 0.0050, 0.0040, BUST)], "trim", 8, 2)
    ribbon(part, (0, -0.066, 1.168), 0.028, "trim", knot="dark")
    # the jacket, tied by its sleeves
    part.tube([torso_ring(0.838, 0.0300), torso_ring(0.856, 0.0460), torso_ring(0.890, 0.0380), torso_ring(0.905, 0.0140)], "dark", 20, 1, ends=(0, 0))
    for side in (1, -1):
        part.tube([((side * 0.004, -0.112, 0.878), 0.014, 0.012, HIP), ((side * 0.030, -0.136, 0.820), 0.020, 0.014, HIP),
                   ((side * 0.040, -0.166, 0.730), 0.022, 0.014, HIP)], "dark", 8, 2)
        part.tube([((side * 0.0395, -0.1640, 0.738), 0.0235, 0.0155, HIP), ((side * 0.0400, -0.1670, 0.724), 0.0235, 0.0155, HIP)], "trim", 8, 1, ends=(0, 0))
    part.ball((0, -0.122, 0.880), (0.024, 0.018, 0.020), HIP, "dark", 8)

    def half():
        since = len(part.points)
        arm(part, None, 0.92, "main", 0.0065, flare=0.006)
        sleeve(part, since, "main_fold", 0.86, False)
        cuff_arm(part, 0.92, "main_dark", 0.0120, 0.026, 0.005)
        arm(part, 0.8, 2.0, "skin")
        hand(part, "skin", fine)
        leg(part, 0.80, 0.22, "skin")
        leg(part, 0.250, 0.09, "dark", 0.0024)
        cuff_leg(part, 0.246, "trim", 0.0026, 0.012, 0.0030)
        since = len(part.points)
        shoe(part, "main", "trim", 0.096, 0.0025)
        laced(part, since, "trim")
        part.ball((0.074, -0.047, 0.452), (0.016, 0.006, 0.012), "Leg_L_2_shin", "trim", 8)  # a plaster, as always
    both_sides(part, half)


def wind_scarf(part):
    ring = arc(lambda c, s: ((c * 0.072, 0.008 + s * 0.066, 1.200 + s * 0.014), 0.018, 0.021, BUST, (-s, c, 0)), 16)
    part.tube(ring, "trim", 8, 1, (0, 0, 1), ends=(None, None))
    for lift, length, look in ((0.070, 0.62, "trim"), (-0.050, 0.50, "trim_dark")):
        root = V((-0.050, 0.070, 1.195))
        rows = [(root, 0.018), (root + V((-0.075, 0.130, lift * 0.5)), 0.034), (root + V((-0.150, 0.270, lift - 0.050)), 0.040),
                (root + V((-0.230, 0.420, lift * 1.7)), 0.044), (root + V((-0.300, length, lift * 1.2 + 0.02)), 0.040)]
        sash(part, rows, look, BUST, 0.006, (0.3, 0.1, 1))


# --- Sena, who has promised it to a star: night for a cape, and a ring of light

def star_dress(part, fine):
    torso(part, 0.868, 1.206, "main", 0.0040, 12)
    torso(part, 0.868, 1.060, "dark", 0.0080, 10)
    folds(part, "dark_fold", 0.922, "main_fold")
    part.tube([torso_ring(1.046, 0.0070), torso_ring(1.050, 0.0125), torso_ring(1.066, 0.0130), torso_ring(1.070, 0.0040)], "trim", 22, 1, ends=(0, 0))
    belt(part, 0.915, "trim", 0.016, 0.0125)
    part.tube([((0, 0.010, 1.190), 0.056, 0.050, BUST, (0, 0, 1)), ((0, 0.010, 1.210), 0.048, 0.046, BUST, (0, 0, 1)), ((0, 0.010, 1.232), 0.043, 0.042, BUST, (0, 0, 1)),
               ((0, 0.010, 1.234), 0.036, 0.036, BUST, (0, 0, 1))], "dark", 18, 1, ends=(0, 0))
    star(part, (0, -0.105, 1.122), 0.034, "yy_glow", BUST, 0.010, 5)
    for x, z, r in ((0.045, 0.990, 0.010), (-0.038, 0.960, 0.013), (0.020, 0.945, 0.008), (-0.055, 1.020, 0.008)):
        star(part, (x, -read(TORSO, z)[1] * math.sqrt(max(0.1, 1 - (x / 0.088) ** 2)) - 0.010, z), r, "yy_glow", trunk(z), 0.005, 4, 0.35)

    def half():
        since = len(part.points)
        arm(part, None, 0.56, "main", 0.0050, puff=0.012)
        sleeve(part, since, "main_fold", 0.52, False)
        cuff_arm(part, 0.56, "trim", 0.0090, 0.012, 0.004)
        arm(part, 0.3, 2.0, "skin")
        arm(part, 1.10, 2.0, "dark", 0.0026)
        cuff_arm(part, 1.10, "trim", 0.0045, 0.012, 0.004)
        hand(part, "dark", fine, 0.0008)
        leg(part, 0.80, 0.40, "skin")
        since = len(part.points)
        leg(part, 0.500, 0.09, "main", 0.0040)
        stocking(part, since, 0.480, 0.110, None, "main_fold")
        cuff_leg(part, 0.494, "trim", 0.0050, 0.014, 0.0036)
        shoe(part, "dark", "trim", 0.092, 0.0030, heel=1)
        star(part, (0.074, -0.050, 0.494), 0.022, "yy_glow", "Leg_L_2_shin", 0.008)
    both_sides(part, half)


def night_cape(part):
    cape(part, "dark", "accent", 0.560, 0.290, 80, edge="trim", points=5)
    for x in (1, -1):
        star(part, (x * 0.088, -0.030, 1.186), 0.022, "yy_glow", BUST, 0.010, out=(x * 0.6, -0.7, 0.5))
    hoop(part, (0, 0.190, 1.330), 0.300, 0.0085, "trim")
    hoop(part, (0, 0.190, 1.330), 0.262, 0.0045, "yy_glow")
    for i in range(8):
        a = math.radians(45 * i + 22.5)
        star(part, (math.cos(a) * 0.300, 0.190, 1.330 + math.sin(a) * 0.300), 0.046 if i % 2 else 0.030, "yy_glow", BUST, 0.010, 4, 0.30)


for name, build, extra, skirt in (
        ("windbreaker", windbreaker, flying_belt, dict(look="dark", trim="accent", low=0.735, wide=0.160, pleats=12)),
        ("ember_dress", ember_dress, flames, dict(look="dark", trim="accent", low=0.660, wide=0.200, pleats=10)),
        ("raincoat", raincoat, umbrella, dict(look="main", trim="accent", low=0.640, wide=0.200, pleats=8)),
        ("midnight_coat", midnight_coat, signal, dict(look="dark", trim="accent", low=0.480, wide=0.215, pleats=8)),
        ("roof_vest", roof_vest, wind_scarf, dict(look="main", trim="accent", low=0.700, wide=0.170, pleats=16)),
        ("star_dress", star_dress, night_cape, dict(look="main", trim="trim", low=0.640, wide=0.205, pleats=14))):
    HOME[name], EXTRAS[name], SKIRTS[name] = build, extra, skirt
