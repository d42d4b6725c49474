"""What the girls put on beside a costume. All is told on the body as it rests; make.py hangs it on its joint."""
import math

from mathutils import Vector as V

from body import BUST, HEAD, ribbon
from face import EYE_X, EYE_Z, LOWER
from hair import skull
from shapes import Part, arc

FRONT = "acs_front"
KNOT, OUT = V((0.066, -0.098, 1.520)), (0.28, -0.86, 0.42)  # where ribbons sit, and look ahead


def bow(size, **more):
    return lambda part: ribbon(part, KNOT, size, "accent", HEAD, "trim", OUT, **more)


def wind_ribbon(part):
    """Its long ends tell where the wind comes from."""
    ribbon(part, KNOT, 0.080, "accent", HEAD, "accent_dark", OUT, tails=False)
    for side, end in ((1, (0.115, 0.060, -0.075)), (-1, (0.075, 0.085, -0.060))):
        part.tube([(KNOT, 0.007, 0.004, HEAD), (KNOT + V((0.045, 0.020, 0.012 * side)), 0.013, 0.003, HEAD),
                   (KNOT + V(end) * 0.8 + V((0.02, 0, 0.02)), 0.015, 0.003, HEAD), (KNOT + V(end) * 1.25, 0.017, 0.002, HEAD)],
                  "accent", 8, 3, (0.3, -0.3, 1), ends=(0.1, 0.05))


def gold_ribbon(part):
    ribbon(part, KNOT + V((0, 0.006, 0)), 0.092, "accent", HEAD, "trim", OUT)
    ribbon(part, KNOT + V((0, -0.006, 0.008)), 0.058, "trim", HEAD, "accent", OUT, tails=False)
    part.ball(KNOT + V((0, -0.014, 0.018)), 0.0105, HEAD, "yy_glow", 8)


def glasses(part):
    z, y = EYE_Z + LOWER[2] - 0.003, -0.137
    for side in (1, -1):
        x = side * (EYE_X - 0.002)
        ring = arc(lambda c, s: ((x + c * 0.0460, y + 0.012 * max(0, c * side) ** 2, z + s * 0.0445), 0.0030, 0.0030, HEAD, (-s, 0, c)), 26)
        part.tube(ring, "accent", 6, 1, (0, -1, 0), ends=(None, None))
        part.tube([((x + side * 0.0455, y + 0.011, z + 0.010), 0.0028, 0.0034, HEAD), ((side * 0.128, -0.060, z + 0.010), 0.0024, 0.0034, HEAD),
                   ((side * 0.132, 0.014, z + 0.004), 0.0024, 0.0030, HEAD)], "accent", 6, 2)
    part.tube([((0.0100, y, z + 0.008), 0.0024, 0.0024, HEAD), ((0, y - 0.004, z + 0.0125), 0.0024, 0.0024, HEAD),
               ((-0.0100, y, z + 0.008), 0.0024, 0.0024, HEAD)], "trim", 6, 2)


def headset(part):
    low = V(LOWER)
    ring = [skull(90 if a >= 0 else -90, abs(a), 1.125 + 0.045 * abs(a) / 80) + low for a in range(-84, 85, 12)]
    part.tube([(p, 0.0075, 0.0125, HEAD) for p in ring], "dark", 8, 1, ends=(0.3, 0.3))
    for side in (1, -1):
        ear = V((side * 0.1460, 0.010, 1.372)) + low
        part.tube([(ear - V((side * 0.014, 0, 0)), 0.032, 0.036, HEAD), (ear, 0.039, 0.043, HEAD),
                   (ear + V((side * 0.016, 0, 0)), 0.033, 0.037, HEAD)], "accent", 14, 1, front=(0, 0, 1), ends=(0, 0.1))
        part.tube([(ear + V((side * 0.015, 0, 0)), 0.021, 0.024, HEAD), (ear + V((side * 0.022, 0, 0)), 0.018, 0.021, HEAD)],
                  "main", 12, 1, front=(0, 0, 1), ends=(0, 0.1))
    part.tube([(V((0.152, -0.012, 1.346)) + low, 0.0036, 0.0036, HEAD), (V((0.140, -0.078, 1.304)) + low, 0.0036, 0.0036, HEAD),
               (V((0.096, -0.126, 1.280)) + low, 0.0036, 0.0036, HEAD)], "dark", 6, 2)
    part.ball(V((0.091, -0.129, 1.278)) + low, 0.0105, HEAD, "yy_glow", 8)


def scarf(part):
    """Twice around, with one end ahead."""
    for z, tilt, radius, thick, look in ((1.188, 0.012, 0.074, 0.025, "accent"), (1.212, 0.016, 0.064, 0.021, "accent_dark")):
        ring = arc(lambda c, s: ((c * radius * 1.08, 0.008 + s * radius, z + s * tilt), thick * 0.86, thick, BUST, (-s, c, 0)), 16)
        part.tube(ring, look, 8, 1, (0, 0, 1), ends=(None, None))
    end = [((0.040, -0.080, 1.180), 0.020, 0.012), ((0.046, -0.116, 1.130), 0.027, 0.010), ((0.052, -0.122, 1.060), 0.031, 0.009),
           ((0.060, -0.116, 0.985), 0.034, 0.008), ((0.066, -0.112, 0.930), 0.036, 0.007)]
    part.tube([(p, w, d, BUST) for p, w, d in end], "accent", 8, 2, ends=(0.2, 0.05))
    for low, look in ((0, "trim"), (0.030, "yy_glow")):
        part.tube([((0.0655 - low * 0.1, -0.1125 - low * 0.05, 0.936 + low), 0.0375, 0.0090, BUST),
                   ((0.0645 - low * 0.1, -0.1130 - low * 0.05, 0.950 + low), 0.0370, 0.0090, BUST)], look, 8, 1, ends=(0, 0))
    part.ball((0.036, -0.078, 1.186), (0.026, 0.018, 0.026), BUST, "accent", 10)


def wings(part):
    """Cut out of paper, with folds."""
    for side in (1, -1):
        root = V((side * 0.024, 0.098, 1.130))
        for i, (angle, length, width) in enumerate(((58, 0.40, 0.052), (32, 0.42, 0.054), (6, 0.36, 0.052), (-22, 0.28, 0.046))):
            a = math.radians(angle)
            way = V((side * math.cos(a), 0.24, math.sin(a))).normalized()
            up = V((side * -math.sin(a), 0, math.cos(a)))
            back = V((0, 0.006 * i, 0))
            part.tube([(root + back, 0.012, 0.004, BUST), (root + way * length * 0.45 + up * 0.012 + back, width, 0.004, BUST),
                       (root + way * length * 0.82 + up * 0.006 + back, width * 0.82, 0.0035, BUST), (root + way * length + back, width * 0.12, 0.002, BUST)],
                      "main" if i % 2 == 0 else "accent", 8, 2, (0, 1, 0), ends=(0.1, 0.1))
        part.ball(root, (0.022, 0.014, 0.030), BUST, "trim", 8)
    part.tube([((-0.030, 0.086, 1.130), 0.008, 0.008, BUST), ((0.030, 0.086, 1.130), 0.008, 0.008, BUST)], "trim", 8, 1)


ACCESSORIES = {  # bundle: shape, model, the joint that it hangs on, and its colours
    "acs1_001_01": (wind_ribbon, "wind_ribbon", FRONT, dict(accent=(0.90, 0.20, 0.26))),
    "acs1_red": (bow(0.090), "red_ribbon", FRONT, dict(accent=(0.98, 0.40, 0.42), trim=(1.0, 0.94, 0.92))),
    "acs1_blue": (bow(0.090), "blue_ribbon", FRONT, dict(accent=(0.30, 0.56, 0.96), trim=(0.92, 0.97, 1.0))),
    "acs1_gold": (gold_ribbon, "gold_ribbon", FRONT, dict(accent=(0.98, 0.76, 0.26), trim=(1.0, 0.95, 0.80), glow=(1.0, 0.52, 0.36))),
    "acs1_cloud": (bow(0.094), "cloud_ribbon", FRONT, dict(accent=(0.97, 0.98, 1.0), trim=(0.46, 0.74, 0.98))),
    "acs1_soda": (bow(0.090), "soda_ribbon", FRONT, dict(accent=(0.34, 0.86, 0.84), trim=(0.94, 1.0, 0.98))),
    "acs1_sunflower": (gold_ribbon, "sunflower_ribbon", FRONT, dict(accent=(1.0, 0.84, 0.20), trim=(0.52, 0.30, 0.16), glow=(1.0, 0.70, 0.20))),
    "acs1_ginkgo": (bow(0.090), "ginkgo_ribbon", FRONT, dict(accent=(0.90, 0.78, 0.28), trim=(0.56, 0.62, 0.24))),
    "acs1_dusk": (bow(0.090), "dusk_ribbon", FRONT, dict(accent=(0.98, 0.56, 0.26), trim=(0.50, 0.34, 0.66))),
    "acs1_maple": (gold_ribbon, "maple_ribbon", FRONT, dict(accent=(0.82, 0.16, 0.14), trim=(0.98, 0.62, 0.24), glow=(1.0, 0.86, 0.46))),
    "acs1_night": (bow(0.090), "night_ribbon", FRONT, dict(accent=(0.20, 0.24, 0.50), trim=(1.0, 0.86, 0.44))),
    "acs1_mint": (bow(0.090), "mint_ribbon", FRONT, dict(accent=(0.42, 0.86, 0.56), trim=(0.96, 1.0, 0.96))),
    "acs1_cherry": (bow(0.094), "cherry_ribbon", FRONT, dict(accent=(1.0, 0.68, 0.80), trim=(1.0, 0.95, 0.97))),
    "acs1_daybreak": (bow(0.090), "daybreak_ribbon", FRONT, dict(accent=(0.62, 0.48, 0.92), trim=(1.0, 0.78, 0.60))),
    "acs1_ring": (gold_ribbon, "ring_ribbon", FRONT, dict(accent=(0.26, 0.20, 0.42), trim=(0.99, 0.82, 0.46), glow=(0.62, 0.90, 1.0))),
    "acs1_glasses": (glasses, "glasses", FRONT, dict(accent=(0.32, 0.20, 0.22), trim=(0.95, 0.72, 0.34))),
    "acs1_headset": (headset, "headset", FRONT, dict(accent=(0.95, 0.46, 0.24), main=(0.98, 0.98, 1.0), dark=(0.20, 0.22, 0.32), glow=(0.40, 0.95, 0.80))),
    "acs1_scarf": (scarf, "scarf", BUST, dict(accent=(0.95, 0.46, 0.26), trim=(0.62, 0.26, 0.44), glow=(1.0, 0.80, 0.40))),
    "acs1_wings": (wings, "paper_wings", BUST, dict(main=(1.0, 0.99, 0.96), accent=(0.86, 0.90, 0.98), trim=(0.95, 0.62, 0.40))),
}


def make(shape):
    part = Part(2)
    shape(part)
    return part
