"""Makes the things that stand beside the girls at home:

    blender -b -t 1 --factory-startup -P content/stages/props.py"""
import math
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from lounge import DAY, at, block, disc, paints, radio, soft, stick  # noqa: E402
from solid import Solid, begin, node, save  # noqa: E402


def pinwheel(root):
    """It knows the wind before the forecast does."""
    to = Solid()
    disc(to, 0, 0, 0, 0.13, "wood_dark", 0.03, 20)
    disc(to, 0, 0.03, 0, 0.10, "wood", 0.02, 20)
    stick(to, (0, 0.04, 0), (0, 0.92, 0), 0.012, "frame")
    to.make("stand", root)
    wheel = Solid()
    for i in range(6):
        a = 2 * math.pi * i / 6
        tone = ("sofa", "pillow1")[i % 2]
        tip, side = (0.19 * math.cos(a), 0.19 * math.sin(a)), (0.15 * math.cos(a + 0.75), 0.15 * math.sin(a + 0.75))
        wheel.hull([at(0, 0, -0.03), at(*tip, -0.035), at(*side, -0.03), at((tip[0] + side[0]) * 0.42, (tip[1] + side[1]) * 0.42, -0.07),
                    at(0, 0, -0.04)], tone)
    disc(wheel, 0, 0, -0.05, 0.022, "dial", 0.035, 12, False)
    wheel.make("wheel", root, at(0, 0.92, 0))


def sunflowers(root):
    to = Solid()
    to.hull([at(r * math.cos(a), y, r * math.sin(a)) for r, y in ((0.10, 0), (0.14, 0.24)) for a in (2 * math.pi * i / 12 for i in range(12))],
            "pot")
    for x, tall, z in ((-0.05, 0.78, 0.02), (0.07, 0.62, -0.04), (0.02, 0.94, 0.05)):
        stick(to, (x * 0.4, 0.22, z), (x, tall, z), 0.009, "leaf2")
        for side in (-1, 1):
            y = 0.30 + tall * 0.3
            to.hull([at(x * 0.7, y, z), at(x * 0.7 + side * 0.13, y + 0.07, z - 0.02), at(x * 0.7 + side * 0.07, y - 0.02, z),
                     at(x * 0.7 + side * 0.07, y + 0.07, z + 0.02)], "leaf")
        for i in range(14):
            a, b = 2 * math.pi * i / 14, 0.16
            to.hull([at(x + r * math.cos(c), tall + r * math.sin(c), z - d) for r, c, d in
                     ((0.045, a - b, 0.02), (0.045, a + b, 0.02), (0.095, a - b, 0.03), (0.095, a + b, 0.03), (0.115, a, 0.035),
                      (0.07, a, 0.01))], "book4")
        disc(to, x, tall, z - 0.025, 0.05, "wood_dark", 0.02, 16, False)
    to.make("flowers", root)


def old_radio(root):
    to = Solid()
    for x in (-0.16, 0.16):
        for z in (-0.10, 0.10):
            stick(to, (x * 1.15, 0, z * 1.2), (x, 0.40, z), 0.014, "wood_dark")
    soft(to, (-0.23, 0.23), (0.39, 0.43), (-0.16, 0.16), "wood", 0.01)
    radio(to, -0.19, 0.43, -0.07, "book2", 0.38)
    to.make("radio", root)


def gym_bag(root):
    to = Solid()
    soft(to, (-0.26, 0.26), (0, 0.27), (-0.13, 0.13), "book3", 0.06)
    for x in (-0.13, 0.10):
        soft(to, (x, x + 0.03), (0.005, 0.278), (-0.137, 0.137), "pillow1", 0.05)
    for z in (-0.07, 0.07):
        for a, b in (((-0.115, 0.27), (-0.07, 0.37)), ((-0.07, 0.37), (0.07, 0.37)), ((0.07, 0.37), (0.115, 0.27))):
            stick(to, (*a, z), (*b, z), 0.010, "black")
    disc(to, 0.37, 0, -0.02, 0.035, "screen", 0.18, 12)  # a bottle
    disc(to, 0.37, 0.18, -0.02, 0.022, "sofa", 0.04, 12)
    for x in (-0.40, -0.26):  # a dumbbell before it
        disc(to, x, 0.055, -0.24, 0.055, "black", 0.05, 14, False)
    stick(to, (-0.40, 0.055, -0.265), (-0.26, 0.055, -0.265), 0.014, "steel")
    to.make("bag", root)


def tally(root):
    """Nobody knows what she counts on it."""
    to = Solid()
    for x in (-0.24, 0.24):
        stick(to, (x * 1.2, 0, -0.05), (x * 0.7, 0.98, 0.10), 0.013, "wood")
    stick(to, (0, 0, 0.34), (0, 0.95, 0.10), 0.013, "wood_dark")
    block(to, (-0.27, 0.27), (0.40, 0.90), (0.02, 0.05), "frame")
    block(to, (-0.245, 0.245), (0.425, 0.875), (0.012, 0.03), "black")
    for row in range(3):
        for group in range(4):
            if row == 2 and group == 3:
                continue
            x, y = -0.20 + group * 0.108, 0.74 - row * 0.135
            marks = 3 if (row, group) == (2, 2) else 4
            for i in range(marks):
                stick(to, (x + i * 0.018, y, 0.008), (x + i * 0.018 + 0.003, y + 0.085, 0.008), 0.0032, "star", 4)
            if marks == 4:
                stick(to, (x - 0.012, y + 0.015, 0.006), (x + 0.068, y + 0.068, 0.006), 0.0032, "sofa", 4)
    to.make("board", root)


for name, build in (("pinwheel", pinwheel), ("sunflowers", sunflowers), ("old_radio", old_radio), ("gym_bag", gym_bag),
                    ("tally", tally)):
    begin()
    paints(DAY)
    build(node("prop_" + name))
    save("hgim1_" + name, "prop_" + name)
