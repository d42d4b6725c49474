"""Makes what stands on the hexes of a frontier:

    blender -b -t 1 --factory-startup -P content/stages/statues.py [-- NAME …]

They are looked at from above, so what one knows them by is large. Their origin is the middle of their foot."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from mathutils import Vector as V  # noqa: E402

from lounge import at, block, disc, soft, stick  # noqa: E402
from solid import Solid, begin, node, paint, save  # noqa: E402


def paints(**tones):
    """A colour that ends in "!" shines by itself."""
    for name, tone in tones.items():
        paint(name, tone[:7], "Corvanthe/Frontier/Statue", _Glow=0.85 if tone.endswith("!") else 0.0)


def chest(to):
    """It stands open, with gold up to its edge: from above one sees no more of a closed one than stripes."""
    paints(wood="#a8612c", wood2="#8a4a22", lid="#c67a38", lining="#8c2f3c", band="#f2c14e", band2="#d79d34", coin="#ffd75a!", coin2="#ffb93a!", coin3="#fff0a6!", lock="#ffe89a", hole="#5a3418", gem="#ff6f8f!",
           gem2="#72d8ff!")
    for z in (-0.27, 0.22):
        soft(to, (-0.43, 0.43), (0.0, 0.36), (z, z + 0.05), "wood", 0.012)
    for x in (-0.43, 0.38):
        soft(to, (x, x + 0.05), (0.0, 0.36), (-0.27, 0.27), "wood", 0.012)
    for y in (0.11, 0.23):
        block(to, (-0.41, 0.41), (y, y + 0.014), (-0.276, -0.2), "wood2")
    for x in (-0.36, 0.27):
        soft(to, (x, x + 0.09), (-0.005, 0.375), (-0.29, -0.21), "band", 0.012)
    for x in (-0.45, 0.37):
        soft(to, (x, x + 0.08), (0.34, 0.385), (-0.285, 0.285), "band2", 0.010)
    soft(to, (-0.44, 0.44), (0.34, 0.385), (-0.29, -0.22), "band2", 0.010)
    soft(to, (-0.08, 0.08), (0.20, 0.40), (-0.315, -0.25), "lock", 0.015)
    block(to, (-0.018, 0.018), (0.25, 0.33), (-0.322, -0.30), "hole")
    to.hull([at(r * 0.40 * math.cos(a), y, r * 0.23 * math.sin(a)) for r, y in ((1, 0.30), (0.8, 0.40), (0.4, 0.46)) for a in (2 * math.pi * i / 14 for i in range(14))], "coin2")
    for i in range(34):  # coins lie this way and that
        a, r = i * 2.4, math.sqrt((i + 0.5) / 34)
        x, z, y = r * 0.34 * math.cos(a), r * 0.18 * math.sin(a), 0.475 - 0.09 * r * r
        lean, turn = random.uniform(0.1, 0.6), random.uniform(0, 6.3)
        way = V((math.sin(lean) * math.cos(turn), math.sin(lean) * math.sin(turn), math.cos(lean)))
        side = way.orthogonal().normalized()
        other, middle = way.cross(side), at(x, y, z)
        to.hull([middle + (side * math.cos(w) + other * math.sin(w)) * 0.062 + way * d for w in (2 * math.pi * k / 9 for k in range(9)) for d in (0, 0.016)], ("coin", "coin3", "coin2")[i % 3])
    to.diamond(at(-0.17, 0.50, -0.05), 0.062, 0.075, "gem")
    to.diamond(at(0.20, 0.49, 0.03), 0.055, 0.068, "gem2")
    up = math.radians(74)

    def lid(x, radius, depth, tone, steps=10):
        """Round behind, and open to the front."""
        points = []
        for i in range(steps):
            a = math.pi * i / (steps - 1)
            z, y = -0.26 - math.cos(a) * radius, math.sin(a) * depth
            points += [at(end, 0.37 + y * math.cos(up) - z * math.sin(up), 0.26 + z * math.cos(up) + y * math.sin(up)) for end in x]
        to.hull(points, tone)
    lid((-0.44, 0.44), 0.265, 0.20, "lid")
    for x in (-0.365, 0.275):
        lid((x, x + 0.09), 0.285, 0.22, "band")
    for k, tone in ((0.035, "band2"), (0.075, "lining")):  # its edge, and cloth in it
        corners = [(x, z) for x in (-0.44 + k, 0.44 - k) for z in (-0.525 + k, 0.005 - k)]
        to.hull([at(x, 0.37 + y * math.cos(up) - z * math.sin(up), 0.26 + z * math.cos(up) + y * math.sin(up)) for x, z in corners for y in (0.02, -0.02 - 0.1 * k)], tone)


def turned(to, rings, tone, count=20, x=0.0, z=0.0):
    """Round, from rings of (radius, height)."""
    for (r, y), (r2, y2) in zip(rings, rings[1:]):
        to.hull([at(x + a * math.cos(w), b, z + a * math.sin(w)) for a, b in ((max(r, 0.002), y), (max(r2, 0.002), y2)) for w in (2 * math.pi * i / count for i in range(count))], tone)


def lighthouse(to):
    """On its rock, with a gallery and a roof that comes to a point."""
    paints(rock="#6d7b98", rock2="#566383", white="#f6f8ff", band="#ff8a3d", rail="#39466a", light="#ffe9a8!", hat="#e2642c", door="#39466a")
    for i in range(7):
        a = 2 * math.pi * i / 7 + 0.3
        x, z, r = 0.30 * math.cos(a), 0.30 * math.sin(a), 0.17 + 0.03 * (i % 3)
        to.hull([at(x + r * k * math.cos(w), y * (1 + 0.3 * (i % 2)), z + r * k * math.sin(w)) for k, y in ((1, 0), (0.86, 0.10), (0.4, 0.17)) for w in (2 * math.pi * j / 6 + i for j in range(6))], ("rock", "rock2")[i % 2])
    turned(to, [(0.32, 0.0), (0.30, 0.15)], "rock", 12)
    rings = [(0.225, 0.14), (0.205, 0.34), (0.188, 0.52), (0.170, 0.70), (0.155, 0.88)]
    for i in range(4):
        turned(to, rings[i:i + 2], ("white", "band")[i % 2])
    turned(to, [(0.150, 0.86), (0.235, 0.90), (0.235, 0.935)], "rail")
    for i in range(10):
        a = 2 * math.pi * i / 10
        stick(to, (0.215 * math.cos(a), 0.93, 0.215 * math.sin(a)), (0.215 * math.cos(a), 1.03, 0.215 * math.sin(a)), 0.011, "white", 5)
    disc(to, 0, 1.022, 0, 0.228, "white", 0.018, 20, inner=0.203)
    turned(to, [(0.125, 0.93), (0.125, 1.13)], "light", 12)
    for i in range(6):
        a = 2 * math.pi * i / 6
        stick(to, (0.128 * math.cos(a), 0.93, 0.128 * math.sin(a)), (0.128 * math.cos(a), 1.14, 0.128 * math.sin(a)), 0.012, "rail", 5)
    turned(to, [(0.185, 1.13), (0.175, 1.155), (0.02, 1.32)], "hat", 16)
    turned(to, [(0.012, 1.30), (0.030, 1.335), (0.012, 1.37)], "white", 8)
    soft(to, (-0.055, 0.055), (0.14, 0.29), (-0.235, -0.17), "door", 0.01)


def crystal(to, x, z, radius, high, lean, turn, light, dark):
    """Six sides and a point."""
    a, b = math.sin(math.radians(lean)) * math.cos(turn), math.sin(math.radians(lean)) * math.sin(turn)

    def tone(normal, place):
        away = math.atan2(normal.y, normal.x) + turn
        return light if math.floor(away / math.pi * 3 + 0.5) % 2 else dark
    to.hull([at(x + r * math.cos(w) + a * y, y, z + r * math.sin(w) + b * y) for r, y in ((radius * 0.72, 0), (radius, high * 0.62), (0.002, high))
             for w in (2 * math.pi * i / 6 + turn for i in range(6))], tone)


def crystals(to):
    paints(light="#ecd8ff!", dark="#b990ff!", deep="#9467ea!", stone="#5b4a86")
    for x, z, r, high, lean, turn, tones in ((0.0, 0.04, 0.125, 0.86, 2, 0.4, ("light", "dark")), (-0.20, -0.05, 0.090, 0.52, 20, 3.3, ("dark", "deep")), (0.20, -0.02, 0.095, 0.60, 17, 0.1, ("light", "dark")),
                                             (0.05, -0.20, 0.075, 0.38, 18, 4.9, ("light", "deep")), (-0.10, 0.20, 0.075, 0.46, 18, 2.0, ("dark", "deep"))):
        crystal(to, x, z, r, high, lean, turn, *tones)
    turned(to, [(0.34, 0.0), (0.30, 0.05), (0.16, 0.09)], "stone", 9)


def splinters(to):
    """What somebody great has left."""
    paints(light="#ff9a66!", dark="#e8404a!", deep="#b02a3c!", stone="#3c1a30")
    for x, z, r, high, lean, turn, tones in ((0.0, 0.08, 0.150, 1.10, 3, 0.4, ("light", "dark")), (-0.27, -0.02, 0.105, 0.74, 22, 3.2, ("dark", "deep")), (0.28, 0.0, 0.110, 0.82, 20, 0.0, ("light", "deep")),
                                             (0.08, -0.26, 0.080, 0.46, 24, 4.9, ("light", "dark")), (-0.14, 0.26, 0.080, 0.56, 20, 2.0, ("dark", "deep"))):
        crystal(to, x, z, r, high, lean, turn, *tones)
    turned(to, [(0.44, 0.0), (0.36, 0.07), (0.18, 0.11)], "stone", 9)


def flag(to):
    """It flies to the right, over a heap of stones."""
    paints(pole="#f2f5ff", cloth="#62d9a0", cloth2="#3fb482", stone="#9db4ac", stone2="#7f978f", knob="#ffd35c")
    for i in range(6):
        a = 2 * math.pi * i / 6
        x, z, r = 0.13 * math.cos(a), 0.13 * math.sin(a), 0.085
        to.hull([at(x + r * k * math.cos(w), y, z + r * k * math.sin(w)) for k, y in ((0.9, 0), (1, 0.06), (0.5, 0.12)) for w in (2 * math.pi * j / 6 + i for j in range(6))], ("stone", "stone2")[i % 2])
    turned(to, [(0.10, 0.0), (0.09, 0.14), (0.05, 0.17)], "stone", 8)
    stick(to, (0, 0.05, 0), (0, 1.10, 0), 0.026, "pole", 10)
    turned(to, [(0.015, 1.08), (0.045, 1.115), (0.015, 1.155)], "knob", 10)
    steps = 10

    def edge(i, top):
        s = i / steps
        return at(0.02 + 0.52 * s, (1.04 if top else 0.70) - 0.05 * s + 0.03 * math.sin(s * 6.0), 0.075 * math.sin(s * 6.5))
    for i in range(steps):
        tone = "cloth" if math.cos((i + 0.5) / steps * 6.5) < 0.2 else "cloth2"
        to.quad(edge(i, False), edge(i + 1, False), edge(i + 1, True), edge(i, True), tone)


def gate(to):
    """Two posts and what lies on them. The bars between them have the colours of keys, and belong to the template."""
    paints(post="#98a6c2", post2="#7c8aa8", cap="#d8e0f0", beam="#5b6a90", beam2="#4b587c")
    for x in (-0.50, 0.50):
        soft(to, (x - 0.13, x + 0.13), (0, 0.10), (-0.15, 0.15), "post2", 0.02)
        soft(to, (x - 0.085, x + 0.085), (0.08, 0.84), (-0.10, 0.10), "post", 0.02)
        soft(to, (x - 0.11, x + 0.11), (0.80, 0.87), (-0.125, 0.125), "cap", 0.02)
    to.hull([at(x, y, z) for x, y, z in [(s * 0.76, 0.90, d) for s in (-1, 1) for d in (-0.20, 0.20)] + [(s * 0.66, 0.875, d) for s in (-1, 1) for d in (-0.16, 0.16)] + [(s * 0.72, 1.04, 0) for s in (-1, 1)]], "beam")
    soft(to, (-0.78, 0.78), (1.015, 1.065), (-0.035, 0.035), "cap", 0.012)


def hourglass(to):
    paints(wood="#c9954c", wood2="#a87736", glass="#9eeef0!", sand="#ffd678!")
    for low in (0.0, 0.74):
        turned(to, [(0.26, low), (0.28, low + 0.03), (0.28, low + 0.06), (0.24, low + 0.09)], "wood", 18)
    for i in range(4):
        a = math.pi * (i + 0.5) / 2
        stick(to, (0.235 * math.cos(a), 0.05, 0.235 * math.sin(a)), (0.235 * math.cos(a), 0.78, 0.235 * math.sin(a)), 0.026, "wood2", 8)
    turned(to, [(0.175, 0.09), (0.185, 0.18), (0.10, 0.31)], "sand", 16)
    turned(to, [(0.10, 0.31), (0.035, 0.415), (0.035, 0.435), (0.12, 0.54)], "glass", 16)
    turned(to, [(0.12, 0.54), (0.185, 0.66), (0.175, 0.74)], "glass", 16)


def lamp(to, lit):
    """Who has been there has lit one: a round lantern on a low post. From above a dark lid would make an eye of it."""
    paints(post="#5a3c34" if lit else "#41588c", frame="#c98a4a" if lit else "#b4c4e8", pane="#ffe9a0!" if lit else "#9fb8e6", pane2="#ffc860!" if lit else "#b9cdf0", cap="#ffb45c" if lit else "#d3def8")
    turned(to, [(0.13, 0.0), (0.11, 0.04)], "post", 10)
    stick(to, (0, 0.02, 0), (0, 0.20, 0), 0.032, "post", 8)
    turned(to, [(0.09, 0.18), (0.105, 0.215)], "frame", 14)
    rows = [(0.100, 0.21), (0.165, 0.27), (0.195, 0.34), (0.195, 0.42), (0.165, 0.49), (0.100, 0.55)]
    for i in range(5):
        turned(to, rows[i:i + 2], ("pane2", "pane")[i % 2], 14)
    turned(to, [(0.105, 0.545), (0.090, 0.585)], "cap", 14)
    turned(to, [(0.030, 0.58), (0.030, 0.63)], "frame", 8)


def key(to):
    """White: the template brings the colours."""
    paints(key="#ffffff!")
    steps = 14
    for i in range(steps):
        a, b = (2 * math.pi * k / steps for k in (i, i + 1))
        stick(to, *[(0.115 * math.cos(c), 0.42 + 0.115 * math.sin(c), 0) for c in (a, b)], 0.036, "key", 6)
    stick(to, (0, 0.31, 0), (0, 0.0, 0), 0.036, "key", 6)
    for y, long in ((0.02, 0.13), (0.10, 0.10)):
        block(to, (0, long), (y, y + 0.05), (-0.030, 0.030), "key")


MODELS = {"Chest": chest, "Lighthouse": lighthouse, "Crystals": crystals, "Splinters": splinters, "Flag": flag, "Gate": gate, "Hourglass": hourglass,
          "LampLit": lambda to: lamp(to, True), "LampOut": lambda to: lamp(to, False), "Key": key}

for name in sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else MODELS:
    begin()
    random.seed(3)
    solid = Solid()
    MODELS[name](solid)
    solid.make(name, node("root"), smooth=35)
    save(os.path.join("pageAssets", "frontier", "statues"), name)
