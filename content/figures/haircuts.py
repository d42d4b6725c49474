"""How the girls wear their hair on special days. The fringe stays: one has to know them by it."""
import math

from mathutils import Vector as V

from hair import (across, AKO, ROOT, SENA, STYLES, ahoge, band, bangs, cap, chain, combed, even_bangs, fall, headset, mix, out_of_head, skull)
from outfits import star


def long_back(part, joints, drop, ends=0.42, sweep=0.0, step=16, inside=True):
    """Down her back; `ends` says how wide it is cut off, 0 for points."""
    names = ["Hair_back_1", "Hair_back_2", "Hair_back_3"]
    weights = chain(joints, names, [V((0, 0.145, 1.33)), V((0, 0.150, 1.33 - drop * 0.42)), V((0, 0.140, 1.33 - drop * 0.84))])

    def falling(start):
        return lambda s: {ROOT: 1} if s < start else mix(ROOT, weights((s - start) / (1 - start)), min(1, (s - start) * 6))
    for k, around in enumerate(range(100, 261, step)):
        back = abs(180 - around) / 80
        path = fall(around, 20, 104, 1.075, drop=drop + 0.05 * (1 - back) - 0.03 * (k % 2), inward=0.02 + 0.03 * back, steps=6, sweep=sweep)
        for i, p in enumerate(path[6:]):  # waves
            path[6 + i] = p + V((0.012 * math.sin(i * 1.15 + 0.25 * k) * (ends == 0), 0, 0))
        part.lock(path, 0.036, 0.018, "hair", out_of_head, falling(0.30), taper=0.84 if ends else 0.55, begin=0.5, tip=ends)
    for around in range(108, 253, 24) if inside else ():
        path = fall(around, 30, 104, 1.035, drop=drop * 0.88, inward=0.03, steps=6)
        part.lock(path, 0.036, 0.014, "hair_dark", out_of_head, falling(0.30), taper=0.84 if ends else 0.6, begin=0.5, tip=ends)


def sides(part, places):
    for side in (1, -1):
        for around, drop, width, inward in places:
            part.lock(fall(side * around, 26, 97, 1.065, drop=drop, inward=inward), width, 0.0125, "hair", out_of_head, taper=0.55, begin=0.5)


def tail(part, joints, names, middle, size, look="hair"):
    """One that is tied, with a few locks about it."""
    weights = chain(joints, names, middle[1:len(names) + 1])
    part.lock(middle, size, size * 0.9, look, across(middle), weights, taper=0.45, begin=0.35, sides=10)
    for x, y, length in ((0.5, 0.2, 0.95), (-0.5, 0.25, 0.86), (0.0, -0.5, 0.90)):
        shift = V((x * size, y * size, 0))
        path = [p + shift * min(1, 0.2 + i * 0.3) for i, p in enumerate(middle)]
        path[-1] = path[-2].lerp(path[-1], length)
        part.lock(path, size * 0.55, size * 0.48, look, across(middle), weights, taper=0.4, begin=0.4, sides=8)


def goggles(part):
    """Pushed up, above the fringe."""
    ring = [skull(a, 56 + 17 * (1 - math.cos(math.radians(a))) / 2, 1.135) for a in range(0, 361, 18)]
    part.tube([(p, 0.0050, 0.0120, ROOT) for p in ring], "dark", 8, 1, (0, 0, 1), ends=(None, None))
    for side in (1, -1):
        eye, out = V((side * 0.044, -0.118, 1.500)), V((side * 0.25, -0.75, 0.62)).normalized()
        part.tube([(eye - out * 0.014, 0.034, 0.026, ROOT), (eye + out * 0.010, 0.037, 0.029, ROOT), (eye + out * 0.016, 0.031, 0.024, ROOT)], "trim", 14, 1,
                  (0, 0, 1), ends=(0, 0))
        part.tube([(eye + out * 0.013, 0.029, 0.022, ROOT), (eye + out * 0.019, 0.026, 0.019, ROOT)], "yy_glow", 14, 1, (0, 0, 1), ends=(0, 0.1))


def wind_tail(part, joints):
    """Ako against the wind: one tail that flies, and goggles."""
    cap(part, nape=129, low=22)
    bangs(part, AKO)
    sides(part, [(78, 0.060, 0.020, 0.016)])
    knot = V((0.0, 0.128, 1.500))
    border = [(36, 24), (64, 50), (84, 78), (104, 100), (132, 128), (160, 147), (200, 147), (228, 128), (256, 100), (276, 78), (296, 50), (324, 24)]
    combed(part, border, (180, 47), knot, 20, [(0.20, 0.1, 0.7), (0.30, 0.4, 0.95), (0.38, 0.06, 0.45), (0.45, 0.4, 0.95), (0.55, 0.3, 0.9),
                                               (0.62, 0.06, 0.5), (0.70, 0.4, 0.95), (0.80, 0.1, 0.7)])
    middle = [knot, knot + V((0.030, 0.070, 0.020)), knot + V((0.090, 0.150, -0.030)), knot + V((0.150, 0.215, -0.125)),
              knot + V((0.190, 0.245, -0.250)), knot + V((0.250, 0.270, -0.350))]
    tail(part, joints, ["Tail_1", "Tail_2", "Tail_3", "Tail_4"], middle, 0.048)
    band(part, knot + V((0.006, 0.014, 0.004)), V((0.3, 1, 0.25)).normalized(), 0.022, "accent")
    goggles(part)
    ahoge(part)


def ember_waves(part, joints):
    """Ako in the evening: all of it down, in waves, with a flame behind her ear."""
    cap(part, nape=125)
    bangs(part, AKO)
    sides(part, [(76, 0.170, 0.021, -0.004), (90, 0.240, 0.024, -0.010)])
    long_back(part, joints, 0.56, 0)
    root = skull(62, 58, 1.17)
    for x, z, look in ((0.0, 0.085, "accent"), (0.030, 0.060, "yy_glow"), (-0.026, 0.055, "yy_glow")):
        part.lock([root, root + V((0.020 + x * 0.6, -0.006, z * 0.5)), root + V((0.026 + x, 0.004, z))], 0.017, 0.008, look, out_of_head, taper=0.4, begin=0.7)
    ahoge(part)


def rain_tails(part, joints):
    """Mio after the rain: two low tails over her shoulders."""
    cap(part, nape=125)
    even_bangs(part)
    sides(part, [(72, 0.090, 0.020, 0.012)])
    for side, name in ((1, "L"), (-1, "R")):
        knot = V((side * 0.098, 0.062, 1.268))
        border = [(180, 127), (180, 112), (179, 80), (179, 45), (179, 12), (110, 14), (60, 18), (66, 45), (76, 72), (86, 96)]
        combed(part, [(side * around, down) for around, down in border], (side * 122, 118), knot, 14,
               [(0.16, 0.05, 0.6), (0.27, 0.3, 0.9), (0.38, 0.05, 0.5), (0.47, 0.3, 0.9), (0.58, 0.1, 0.6), (0.68, 0.4, 0.9)])
        middle = [knot, knot + V((side * 0.018, -0.050, -0.045)), knot + V((side * 0.005, -0.138, -0.110)), knot + V((side * -0.010, -0.184, -0.190)),
                  knot + V((side * -0.012, -0.192, -0.290)), knot + V((side * -0.004, -0.182, -0.370))]
        tail(part, joints, [f"Tail_{name}_{i}" for i in (1, 2, 3)], middle, 0.030)
        band(part, knot + V((side * 0.010, -0.006, -0.014)), V((side * 0.5, -0.3, -0.8)).normalized(), 0.016, "trim")
    drop = skull(-58, 62, 1.14)
    part.tube([(drop + V((0, -0.004, 0.020)), 0.002, 0.002, ROOT), (drop, 0.010, 0.006, ROOT), (drop - V((0, 0, 0.010)), 0.009, 0.006, ROOT)], "trim", 8, 1,
              front=tuple(out_of_head(drop)))


def on_air(part, joints):
    """Mio at midnight: long, and large headphones."""
    cap(part, nape=125)
    even_bangs(part)
    sides(part, [(70, 0.112, 0.021, 0.010), (84, 0.118, 0.022, 0.010)])
    long_back(part, joints, 0.40)
    headset(part)


def windy_bob(part, joints):
    """Sena on the roof: the wind has been there first."""
    cap(part, nape=122)
    bangs(part, SENA)
    for side in (1, -1):
        part.lock(fall(side * 80, 26, 98, 1.07, drop=0.088, sweep=-14, inward=0.010), 0.025, 0.014, "hair", out_of_head, taper=0.5)
    for k, around in enumerate(range(98, 263, 15)):
        path = fall(around, 24, 104, 1.085, drop=0.110 + 0.030 * (k % 2), inward=-0.020, sweep=16)
        path[-1] += V((-0.045, 0.030, 0.020))
        part.lock(path, 0.034, 0.018, "hair", out_of_head, taper=0.5)
    for around in range(20, 340, 40):
        part.lock(fall(around, 4, 66, 1.095, sweep=26), 0.030, 0.010, "hair", out_of_head, taper=0.5, begin=0.4)
    chain(joints, ["Hair_back_1", "Hair_back_2"], [V((0, 0.135, 1.285)), V((0, 0.165, 1.215))])


def star_fall(part, joints):
    """Sena under the stars: she has let it grow, and wears one."""
    cap(part, nape=125)
    bangs(part, SENA)
    sides(part, [(80, 0.150, 0.022, 0.004), (95, 0.200, 0.024, -0.004)])
    long_back(part, joints, 0.62, 0, sweep=6)
    clip = skull(56, 62, 1.19)
    star(part, clip, 0.034, "yy_glow", ROOT, 0.010, out=tuple(out_of_head(clip) + V((0, -0.4, 0))))
    for a, down, r in ((40, 50, 0.016), (72, 66, 0.014)):
        at = skull(a, down, 1.17)
        star(part, at, r, "trim", ROOT, 0.007, out=tuple(out_of_head(at)))


STYLES.update(wind_tail=wind_tail, ember_waves=ember_waves, rain_tails=rain_tails, on_air=on_air, windy_bob=windy_bob, star_fall=star_fall)
