"""Makes the fields on which one fights:

    blender -b -t 1 --factory-startup -P content/stages/make.py [-- NAME …]

with Debian's blender. The same script always gives the same bytes. One moves within 50 m of the middle; what stands
there hides nobody, so all that is high begins outside."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from mathutils import Vector as V  # noqa: E402

from solid import Solid, begin, node, paint, save  # noqa: E402

SOLID = "Corvanthe/Stage/Solid"


def colours(haze, **all_of_them):
    """A colour that ends in "!" shines by itself."""
    for name, colour in all_of_them.items():
        tone = [int(haze[i:i + 2], 16) / 255 for i in (1, 3, 5)]
        paint(name, colour[:7], SOLID, _Glow=float(colour.endswith("!")), _Haze=tone + [1.0])


def at(angle, radius, z=0.0):
    return V((math.cos(angle) * radius, math.sin(angle) * radius, z))


def plates(to, rings, count, tones, height=lambda angle, radius: 0.0):
    """Ground of flat plates, each in one of the tones."""
    for near, far in zip(rings, rings[1:]):
        for i in range(count):
            a, b = 2 * math.pi * i / count, 2 * math.pi * (i + 1) / count
            corners = [at(t, r, height(t, r)) for t, r in ((a, near), (a, far), (b, far), (b, near))]
            to.quad(*corners, random.choice(tones))


def arcs(to, radius, width, count, gap, tone, z=0.03):
    """A broken ring of light in the ground."""
    for i in range(count):
        if random.random() < gap:
            continue
        a, b = 2 * math.pi * i / count, 2 * math.pi * (i + 0.92) / count
        to.quad(at(a, radius, z), at(a, radius + width, z), at(b, radius + width, z), at(b, radius, z), tone)


def tower(to, angle, radius, width, height, tone, lit=0, light=None, foot=-40):
    middle, along, out = at(angle, radius), V((-math.sin(angle), math.cos(angle), 0)), at(angle, 1)
    cut = random.uniform(0, 0.3) * width * 2
    to.hull([middle + along * s * width + out * d * width * 0.7 + V((0, 0, z)) for s in (-1, 1) for d in (-1, 1)
             for z in (foot, height - (cut if s > 0 else 0))]
            + [middle + along * random.uniform(-0.5, 0.5) * width + V((0, 0, height + random.uniform(0, width)))], tone)
    for _ in range(lit):
        place = middle + along * random.uniform(-0.8, 0.8) * width - out * width * 0.72
        place += V((0, 0, random.uniform(-5, height * 0.8)))
        to.quad(place, place + along * 0.6, place + along * 0.6 + V((0, 0, 1)), place + V((0, 0, 1)), light)


def town(to, rows, light):
    """Rows of towers around, each row paler than the one before it."""
    for radius, count, width, height, tone, lit in rows:
        for i in range(count):
            tower(to, 2 * math.pi * (i + random.random()) / count, radius * random.uniform(0.93, 1.07),
                  random.uniform(*width), random.uniform(*height), tone, lit, light)


def box(to, middle, size, tone, turn=0.0, top=1.0, edge=None):
    """A box, which `top` makes narrower above."""
    c, s = math.cos(turn), math.sin(turn)
    corners = []
    for x in (-0.5, 0.5):
        for y in (-0.5, 0.5):
            for z in (0, 1):
                k = top if z else 1
                corners.append(V(middle) + V(((c * x * size[0] - s * y * size[1]) * k,
                                              (s * x * size[0] + c * y * size[1]) * k, z * size[2])))
    to.hull(corners, tone, edge, 0.05)


# --- the square above the town, in the evening

def square():
    random.seed(5)
    colours("#cc8575", ground1="#39335a", ground2="#3e385e", ground3="#433c63", line="#6f94dc!", ruin="#2b2748",
            near="#2a2a50", middle="#5b5486", far="#8d7099", window="#ffcf80!", ember="#ff7a3a!")
    field = Solid()
    plates(field, [0, 6, 14, 22, 30, 38, 46, 52, 58], 48, ["ground1", "ground2", "ground3"],
           lambda angle, radius: 0 if radius < 47 else -0.6 * (radius - 47) * (1 + 0.4 * math.sin(7 * angle)))
    for radius in (14, 30, 46):
        arcs(field, radius, 0.16, 96, 0.25, "line")
    for _ in range(70):  # ruins
        angle, radius, width = random.uniform(0, 2 * math.pi), random.uniform(53, 64), random.uniform(1.5, 4)
        height = random.uniform(2, 9)
        middle = at(angle, radius)
        field.hull([middle + V((x * width, y * width, z)) for x in (-1, 1) for y in (-1, 1)
                    for z in (-6, height * random.uniform(0.5, 1))], "ruin")
    for _ in range(14):  # where embers have eaten in
        angle, radius = random.uniform(0, 2 * math.pi), random.uniform(51, 56)
        place = at(angle, radius, -0.3)
        field.hull([place + V((random.uniform(-0.5, 0.5), random.uniform(-0.5, 0.5), z)) for z in (0, 0, 0, 1.2, 1.6)],
                   "ruin", "ember", 0.05)
    town(field, ((95, 60, (4, 8), (8, 34), "near", 5), (150, 70, (6, 12), (16, 52), "middle", 0),
                 (230, 80, (9, 17), (24, 78), "far", 0)), "window")
    return field


# --- the pier by night

def pier():
    random.seed(11)
    colours("#3a4f86", ground1="#27304f", ground2="#2b3556", ground3="#303a5d", line="#ffcf80!", sea="#101c3c",
            wave="#3f66a8!", steel="#3a4670", rust="#6b4a5c", box1="#2f5d78", box2="#7a4a58", box3="#4b5a86",
            lamp="#fff0c4!", near="#1a2346", middle="#26325f", far="#34447a", window="#ffd791!", red="#ff5a5a!")
    field = Solid()
    for i in range(-13, 13):  # slabs across the pier
        for k in range(-7, 7):
            x, y = i * 4.0, k * 8.0
            z = 0.0
            field.quad(V((x, y, z)), V((x + 3.94, y, z)), V((x + 3.94, y + 7.94, z)), V((x, y + 7.94, z)),
                       random.choice(["ground1", "ground2", "ground3"]))
    field.quad(*[V((x, y, -0.04)) for x, y in ((-52, -56), (52, -56), (52, 56), (-52, 56))], "sea")
    for x in (-52.5, 52.5):  # kerbs with lights, and the walls down to the water
        box(field, (x, 0, -6), (1.4, 112, 6.5), "steel")
        for y in range(-52, 56, 8):
            box(field, (x, y, 0.5), (0.5, 0.5, 0.35), "lamp")
    for y in (-56.5, 56.5):
        box(field, (0, y, -6), (106, 1.4, 6.5), "steel")
    for x in (-30, 30):  # lines that lead to the ships
        for y in range(-52, 52, 6):
            field.quad(V((x - 0.12, y, 0.03)), V((x + 0.12, y, 0.03)), V((x + 0.12, y + 3.6, 0.03)), V((x - 0.12, y + 3.6, 0.03)), "line")
    field.quad(*[V((x, y, -6)) for x, y in ((-600, -600), (600, -600), (600, 600), (-600, 600))], "sea")
    for _ in range(170):  # light on the water
        angle, radius = random.uniform(0, 2 * math.pi), random.uniform(66, 190)
        place, length = at(angle, radius, -5.9), random.uniform(2, 7)
        field.quad(place, place + V((length, 0, 0)), place + V((length, 0.3, 0)), place + V((0, 0.3, 0)), "wave")
    for i in range(34):  # containers at both ends
        side, place = random.choice((-1, 1)), random.uniform(-46, 46)
        for level in range(random.randint(1, 3)):
            box(field, (place, side * random.uniform(58.5, 63), level * 2.7 + 0.5), (6.2, 2.5, 2.6),
                random.choice(["box1", "box2", "box3"]), random.uniform(-0.03, 0.03))
    box(field, (0, 62, -6), (106, 11, 6.5), "ground1")
    box(field, (0, -62, -6), (106, 11, 6.5), "ground1")
    for x, y in ((-60, 38), (60, 14), (-60, -22), (60, -46)):  # cranes
        s = -1 if x < 0 else 1
        for dx in (-3, 3):
            for dy in (-4, 4):
                box(field, (x + dx, y + dy, -6), (0.8, 0.8, 31), "rust")
        box(field, (x, y, 24), (8, 10, 3), "rust")
        box(field, (x - s * 10, y, 27), (46, 1.6, 1.6), "rust")
        field.hull([V((x, y - 0.6, 28)), V((x, y + 0.6, 28)), V((x + s * 2, y, 39)), V((x + s * 3.4, y, 28))], "rust")
        box(field, (x + s * 2, y, 39), (0.7, 0.7, 0.7), "red")
    for x, y, turn in ((88, 30, 0.1), (-92, -12, -0.06)):  # ships that have waited for ten years
        c, s = math.cos(turn), math.sin(turn)
        turned = lambda p: V((x + c * p[0] - s * p[1], y + s * p[0] + c * p[1], p[2]))  # noqa: E731
        field.hull([turned(p) for p in ((-7, -34, 5), (7, -34, 5), (-7, 26, 5), (7, 26, 5), (0, 44, 8), (-5, -30, -7),
                                        (5, -30, -7), (-5, 24, -7), (5, 24, -7), (0, 34, -7))], "near")
        field.hull([turned((dx, dy, z)) for dx in (-5, 5) for dy in (-30, -20) for z in (5, 15)], "middle")
        for k in range(6):
            place = turned((-5.2 if x > 0 else 5.2, -29 + 1.5 * k, 12))
            field.quad(place, place + V((0, 0.8, 0)), place + V((0, 0.8, 0.9)), place + V((0, 0, 0.9)), "window")
    town(field, ((170, 64, (6, 11), (6, 42), "near", 6), (235, 70, (9, 17), (20, 74), "middle", 0),
                 (290, 60, (12, 22), (30, 100), "far", 0)), "window")
    return field


# --- the crater of the embers

def crater():
    random.seed(23)
    colours("#8a3f4e", ground1="#2b1f36", ground2="#30233b", ground3="#362742", crack="#ff8a3d!", rock="#211629",
            spike="#1b1530", near="#3a2036", middle="#5c2f45", far="#7a3d4d", window="#ffb877!", core="#fff2d0!")
    field = Solid()

    def height(angle, radius):
        return 0 if radius < 50 else (radius - 50) * (0.8 + 0.5 * math.sin(5 * angle) + 0.3 * math.sin(11 * angle))

    plates(field, [0, 5, 12, 20, 28, 36, 44, 50, 56, 64, 74], 44, ["ground1", "ground2", "ground3"], height)
    for i in range(13):  # cracks that run from the middle to the edge
        angle, radius = 2 * math.pi * (i + random.random() * 0.6) / 13, random.uniform(3, 9)
        while radius < 49:
            to, step = angle + random.uniform(-0.13, 0.13), random.uniform(2.5, 5)
            a, b, width = at(angle, radius, 0.03), at(to, radius + step, 0.03), random.uniform(0.05, 0.17)
            side = (b - a).normalized().cross(V((0, 0, 1))) * width
            field.quad(a - side, a + side, b + side * 0.6, b - side * 0.6, "crack")
            angle, radius = to, radius + step
    for _ in range(56):  # shards that lean to the middle
        angle, radius = random.uniform(0, 2 * math.pi), random.uniform(56, 76)
        foot, tall, width = at(angle, radius, -2), random.uniform(6, 24), random.uniform(1.4, 3.6)
        tip = at(angle + random.uniform(-0.05, 0.05), radius - tall * random.uniform(0.1, 0.5), tall)
        field.hull([foot + V((width * math.cos(k * 1.257), width * math.sin(k * 1.257), 0)) for k in range(5)]
                   + [(foot + tip) / 2 + V((width * 0.7 * math.cos(k * 2.1), width * 0.7 * math.sin(k * 2.1), 0)) for k in range(3)]
                   + [tip], "spike", "crack" if random.random() < 0.4 else None, 0.09, 40)
    town(field, ((120, 46, (4, 9), (10, 44), "near", 2), (175, 56, (7, 13), (16, 60), "middle", 0),
                 (240, 60, (10, 18), (24, 84), "far", 0)), "window")
    return field


MAPS = {"square": ("stg1_001", square), "pier": ("stg1_002", pier), "crater": ("stg1_003", crater)}

if __name__ == "__main__":
    wanted = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else MAPS
    for map_name in wanted:
        begin()
        folder, build = MAPS[map_name]
        build().make("Field", node(map_name))
        save(folder, map_name)
