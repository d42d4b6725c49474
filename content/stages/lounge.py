"""Makes the lounge in which the girls are at home, by day and by night:

    blender -b -t 1 --factory-startup -P content/stages/lounge.py

Places are told as the game sees them: x right, y up, z away from the camera, in metres. The girls stand at the middle."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from mathutils import Vector as V  # noqa: E402

from solid import Solid, begin, node, paint, save  # noqa: E402

SOLID = "Corvanthe/Stage/Solid"

DAY = dict(
    shade=(0.80, 0.78, 0.90),
    floor1="#d9b48c", floor2="#d2ab82", floor3="#dfbc96", rug="#f4efe6", rug_edge="#ff8a3d", wall="#eee7dc", panel="#e2d8ca",
    frame="#fbf8f2", beam="#c79e77", ceiling="#f3eee6", sofa="#ff8a3d", sofa_dark="#e87428", pillow1="#fff2dc", pillow2="#6fb6d8",
    wood="#b98a63", wood_dark="#9a6f4e", steel="#8e99ad", black="#3c4458", screen="#9fe0f2!", page="#22406e!", page2="#2f568c!", line="#6d9cc8!", leaf="#5fae7c", leaf2="#4b9870",
    pot="#f0e8dc", book1="#d9697a", book2="#5b86c4", book3="#62b893", book4="#f0c05a", lamp="#fff6df!", bulb="#fff3cf!",
    curtain="#ffe9d2", curtain2="#f6d9bd", dial="#ffdf9a!", door="#c99f78", haze=(0.80, 0.90, 0.98), roof="#d5dcec", house1="#a9b9d6", house2="#98abcc",
    house3="#b9c4dc", pane="#d7ecf8!", star="#fae6d0!", ring="#f2b582!")
NIGHT = dict(
    shade=(0.60, 0.60, 0.82),
    floor1="#4d3f5c", floor2="#483b57", floor3="#534462", rug="#6d628a", rug_edge="#ff8a3d!", wall="#3a3a5e", panel="#343457",
    frame="#57547f", beam="#3f3552", ceiling="#2d2d4c", sofa="#b85d38", sofa_dark="#994a30", pillow1="#9c8fae", pillow2="#46719c",
    wood="#574260", wood_dark="#473650", steel="#525a7c", black="#1f2340", screen="#7fd8ff!", page="#152a55!", page2="#1f3d72!", line="#4d78ae!", leaf="#35635f", leaf2="#2c5456",
    pot="#6a6388", book1="#8d4a68", book2="#42609c", book3="#41847c", book4="#a98556", lamp="#ffd79a!", bulb="#ffcf80!",
    curtain="#6a6196", curtain2="#5b5386", dial="#ffcf80!", door="#4f3f5e", haze=(0.30, 0.22, 0.46), roof="#2b2a52", house1="#1d1d42", house2="#191a3b",
    house3="#24234b", pane="#ffc46e!", star="#fff3dc!", ring="#ffb877!")


def at(x, y, z):
    """Blender's x is the game's left, its y comes to the camera."""
    return V((-x, -z, y))


def block(to, x, y, z, tone):
    """Each way from … to."""
    to.hull([at(a, b, c) for a in x for b in y for c in z], tone)


def soft(to, x, y, z, tone, cut=0.05):
    """A block with cut edges: cushions, cases."""
    points = []
    for i, a in enumerate(x):
        for j, b in enumerate(y):
            for k, c in enumerate(z):
                da, db, dc = (cut if i == 0 else -cut), (cut if j == 0 else -cut), (cut if k == 0 else -cut)
                points += [at(a + da, b + db, c), at(a + da, b, c + dc), at(a, b + db, c + dc)]
    to.hull(points, tone)


def cushion(to, x, y, z, tone, round_=0.06, tilt=0.0):
    """A block that is round all over. `tilt` leans it back, in degrees about its lower edge."""
    points, lean = [], math.radians(tilt)
    for a in x:
        for b in y:
            for c in z:
                middle = [v + (round_ if v == min(way) else -round_) for v, way in ((a, x), (b, y), (c, z))]
                out = [-1 if v == min(way) else 1 for v, way in ((a, x), (b, y), (c, z))]
                for up in (0, 0.39, 0.79, 1.18, 1.57):
                    for turn in (0, 0.52, 1.05, 1.57) if up < 1.5 else (0,):
                        way = (math.cos(up) * math.cos(turn), math.sin(up), math.cos(up) * math.sin(turn))
                        p = [m + o * w * round_ for m, o, w in zip(middle, out, way)]
                        high, deep = p[1] - min(y), p[2] - min(z)
                        points.append(at(p[0], min(y) + high * math.cos(lean) - deep * math.sin(lean), min(z) + high * math.sin(lean) + deep * math.cos(lean)))
    to.hull(points, tone)


def disc(to, x, y, z, radius, tone, thick=0.01, count=40, flat=True, inner=0.0):
    """Lies on the ground, or stands facing the room. With an inner radius it is a ring."""
    def place(radius, i, up):
        a = 2 * math.pi * i / count
        c, s = math.cos(a) * radius, math.sin(a) * radius
        return at(x + c, y + up, z + s) if flat else at(x + c, y + s, z - up)
    if not inner:
        to.hull([place(radius, i, up) for i in range(count) for up in (0, thick)], tone)
        return
    for i in range(count):
        to.hull([place(r, k, up) for r in (inner, radius) for k in (i, i + 1) for up in (0, thick)], tone)


def stick(to, a, b, thick, tone, count=6):
    """A round bar from place to place."""
    a, b = at(*a), at(*b)
    way = (b - a).normalized()
    side = way.cross(V((0, 0, 1)) if abs(way.z) < 0.9 else V((1, 0, 0))).normalized()
    other = way.cross(side)
    to.hull([end + (side * math.cos(2 * math.pi * i / count) + other * math.sin(2 * math.pi * i / count)) * thick
             for end in (a, b) for i in range(count)], tone)


def string(to, a, b, sag, parts, thick, tone, sides):
    """Hangs through between two places. Tells the end of each part once it is made, so that lights can hang there."""
    before = None
    for i in range(parts + 1):
        t = i / parts
        place = [p + (q - p) * t for p, q in zip(a, b)]
        place[1] -= sag * 4 * t * (1 - t)
        if before:
            stick(to, before, place, thick, tone, sides)
        yield place
        before = place


def room(to):
    x = -3.6
    while x < 3.6:  # boards that run to the windows
        width = random.uniform(0.22, 0.30)
        z = -4.4 - random.uniform(0, 1.5)
        while z < 3.0:
            length = random.uniform(1.2, 2.2)
            block(to, (x, x + width - 0.008), (-0.06, 0), (max(z, -4.4), min(z + length - 0.008, 3.0)),
                  random.choice(["floor1", "floor2", "floor3"]))
            z += length
        x += width
    block(to, (-3.7, 3.7), (-0.12, -0.03), (-4.4, 3.05), "wood_dark")
    disc(to, 0, 0, 0.25, 1.34, "rug_edge", 0.012, 56, inner=1.28)
    disc(to, 0, 0, 0.25, 1.28, "rug", 0.012, 56)
    disc(to, 0, 0.004, 0.25, 1.06, "rug_edge", 0.012, 56, inner=1.045)
    block(to, (-3.7, 3.7), (3.0, 3.1), (-4.4, 3.05), "ceiling")
    for z in (-3.2, -1.9, -0.6, 0.7, 2.0):
        block(to, (-3.6, 3.6), (2.84, 3.0), (z - 0.07, z + 0.07), "beam")
    for side in (-1, 1):  # walls with low panels
        inner, outer = side * 3.6, side * 3.7
        block(to, sorted((inner, outer)), (0, 3.0), (-4.4, 3.05), "wall")
        block(to, sorted((inner - side * 0.03, inner)), (0, 0.95), (-4.4, 3.05), "panel")
        block(to, sorted((inner - side * 0.05, inner)), (0.95, 1.0), (-4.4, 3.05), "frame")
    block(to, (-3.7, 3.7), (0, 3.0), (-4.5, -4.4), "wall")
    block(to, (-3.6, 3.6), (0, 0.95), (-4.4, -4.37), "panel")
    block(to, (-3.6, 3.6), (0.95, 1.0), (-4.4, -4.35), "frame")
    block(to, (-0.55, 0.55), (0, 2.2), (-4.42, -4.33), "frame")
    block(to, (-0.47, 0.47), (0, 2.12), (-4.42, -4.30), "door")
    disc(to, 0.36, 1.02, -4.30, 0.04, "dial", -0.04, 12, False)


def windows(to):
    block(to, (-3.7, 3.7), (0, 0.40), (2.86, 3.05), "wall")
    block(to, (-3.7, 3.7), (2.72, 3.0), (2.9, 3.05), "wall")
    block(to, (-3.6, 3.6), (0.36, 0.42), (2.55, 3.05), "frame")  # a sill that is wide enough to sit on
    block(to, (-3.6, 3.6), (0, 0.36), (2.62, 2.9), "panel")
    block(to, (-3.6, 3.6), (2.66, 2.72), (2.88, 3.05), "frame")
    for x in (-3.55, -2.65, -1.75, -0.85, 0.85, 1.75, 2.65, 3.55):
        wide = 0.045 if abs(x) != 0.85 else 0.055
        block(to, (x - wide, x + wide), (0.42, 2.7), (2.88, 3.02), "frame")
    for left, right in ((-3.55, -0.85), (0.85, 3.55)):
        block(to, (left, right), (2.02, 2.07), (2.9, 3.0), "frame")
    for x, side in ((-1.70, 1), (1.70, -1), (-3.46, 1), (3.46, -1)):  # curtains, held together by a tie
        rows = [(0.44, 0.30), (0.75, 0.27), (1.02, 0.19), (1.18, 0.14), (1.34, 0.18), (1.65, 0.27), (2.05, 0.33), (2.68, 0.36)]
        for i in range(5):
            def tone(normal, _, own=("curtain", "curtain2")[i % 2]):
                return own if normal.y > -0.3 and abs(normal.z) < 0.9 else None  # nobody sees the rest
            for (low, wide), (high, wider) in zip(rows, rows[1:]):
                to.hull([at(x + side * (w * (i + d) / 5), y, 2.82 - 0.045 * (i % 2 == 0) * w / 0.36 - e) for y, w in ((low, wide), (high, wider)) for d in (0, 1) for e in (0, 0.03)], tone)
        soft(to, sorted((x - side * 0.008, x + side * 0.150)), (1.155, 1.205), (2.735, 2.83), "sofa", 0.012)
    stick(to, (-3.6, 2.70, 2.82), (3.6, 2.70, 2.82), 0.014, "steel")


def sofa(to):
    x, z = -2.75, 1.72
    for dx in (0.1, 2.0):
        for dz in (0.08, 0.72):
            stick(to, (x + dx, 0, z + dz), (x + dx, 0.14, z + dz), 0.025, "wood_dark")
    cushion(to, (x + 0.02, x + 2.08), (0.13, 0.31), (z + 0.01, z + 0.84), "sofa_dark", 0.05)
    cushion(to, (x + 0.06, x + 2.04), (0.20, 0.80), (z + 0.66, z + 0.86), "sofa_dark", 0.07)
    for i in range(2):
        cushion(to, (x + 0.165 + i * 0.886, x + 1.050 + i * 0.886), (0.285, 0.465), (z - 0.03, z + 0.68), "sofa", 0.065)
        cushion(to, (x + 0.170 + i * 0.886, x + 1.045 + i * 0.886), (0.43, 0.88), (z + 0.53, z + 0.76), "sofa", 0.085, 5)
    for dx in (-0.02, 1.92):
        cushion(to, (x + dx, x + dx + 0.20), (0.13, 0.62), (z - 0.02, z + 0.84), "sofa_dark", 0.08)
    cushion(to, (x + 1.50, x + 1.87), (0.45, 0.80), (z + 0.38, z + 0.50), "pillow1", 0.055, 24)
    cushion(to, (x + 1.24, x + 1.56), (0.45, 0.76), (z + 0.30, z + 0.41), "pillow2", 0.050, 22)


def radio(to, x, y, z, tone, width=0.30):
    soft(to, (x, x + width), (y, y + 0.19), (z, z + 0.13), tone, 0.015)
    block(to, (x + 0.02, x + width * 0.55), (y + 0.03, y + 0.15), (z - 0.006, z + 0.01), "black")
    disc(to, x + width * 0.78, y + 0.11, z, 0.036, "dial", 0.012, 14, False)
    stick(to, (x + width - 0.04, y + 0.18, z + 0.09), (x + width + 0.08, y + 0.50, z + 0.09), 0.005, "steel")


def plant(to, x, y, z, size):
    to.hull([at(x + r * math.cos(a), y + h, z + r * math.sin(a)) for r, h in ((0.085 * size, 0), (0.12 * size, 0.2 * size))
             for a in (2 * math.pi * i / 10 for i in range(10))], "pot")
    foot = y + 0.19 * size
    for i in range(13):
        a, lean, tall = i * 2.4, random.uniform(0.16, 0.42) * size, random.uniform(0.42, 0.85) * size
        tip = (x + lean * math.cos(a), foot + tall, z + lean * math.sin(a) * 0.7)
        mid = (x + lean * 0.45 * math.cos(a), foot + tall * 0.6, z + lean * 0.45 * math.sin(a) * 0.7)
        side = (-math.sin(a) * 0.055 * size, math.cos(a) * 0.055 * size)
        to.hull([at(x, foot, z), at(*tip), at(mid[0] + side[0], mid[1], mid[2] + side[1]),
                 at(mid[0] - side[0], mid[1], mid[2] - side[1]), at(mid[0], mid[1] + 0.02 * size, mid[2])],
                random.choice(["leaf", "leaf2"]))


def books(to, x, y, z, count):
    for _ in range(count):
        wide, tall = random.uniform(0.022, 0.045), random.uniform(0.17, 0.25)
        block(to, (x, x + wide - 0.003), (y, y + tall), (z, z + 0.16), random.choice(["book1", "book2", "book3", "book4"]))
        x += wide


def things(to):
    radio(to, -0.50, 0.42, 2.66, "book1")
    books(to, -1.32, 0.42, 2.68, 7)
    plant(to, 0.62, 0.42, 2.74, 0.9)
    books(to, 1.05, 0.42, 2.68, 5)
    plant(to, 3.15, 0, 2.2, 2.0)
    plant(to, -3.2, 0, 1.2, 1.7)
    for side, z in ((-1, -2.6), (1, -2.4)):  # shelves full of radios and books
        x = side * 3.38
        block(to, (x - 0.22, x + 0.22), (0, 2.1), (z - 0.9, z - 0.86), "wood")
        block(to, (x - 0.22, x + 0.22), (0, 2.1), (z + 0.86, z + 0.9), "wood")
        for level in range(5):
            y = 0.08 + level * 0.5
            block(to, (x - 0.22, x + 0.22), (y - 0.04, y), (z - 0.9, z + 0.9), "wood")
            if level == 4:
                continue
            spot = z - 0.8
            while spot < z + 0.65:
                wide, tall = random.uniform(0.03, 0.30), random.uniform(0.16, 0.32)
                soft(to, (x - 0.14, x + 0.14), (y, y + tall), (spot, spot + wide), random.choice(
                    ["book1", "book2", "book3", "book4", "black", "steel"]), 0.008)
                spot += wide + random.choice([0.004, 0.004, 0.08])
    for x, y, tone in ((-1.9, 1.72, "book2"), (1.7, 1.78, "book1"), (2.35, 1.60, "book3")):  # pictures beside the door
        block(to, (x - 0.28, x + 0.28), (y - 0.36, y + 0.36), (-4.4, -4.36), "frame")
        block(to, (x - 0.23, x + 0.23), (y - 0.31, y + 0.31), (-4.37, -4.35), tone)
    before = None  # small lamps on a string before the windows
    for i in range(29):
        t = i / 28 * 4
        x, sag = -3.4 + 6.8 * i / 28, 0.20 * (4 * (t % 1) * (1 - t % 1))
        place = (x, 2.60 - sag, 2.72)
        if before:
            stick(to, before, place, 0.004, "black", 4)
        if i % 2:
            to.diamond(at(x, 2.555 - sag, 2.72), 0.024, 0.036, "bulb")
        before = place


def tower(to, x, z, wide, top, panes):
    """A house whose foot nobody sees, with some of its windows lit."""
    tone, deep = random.choice(["house1", "house2", "house3"]), wide * random.uniform(0.7, 1.2)
    block(to, (x - wide / 2, x + wide / 2), (-60, top), (z, z + deep), tone)
    block(to, (x - wide / 2, x + wide / 2), (top, top + 0.25), (z, z + deep), "roof")
    if random.random() < 0.35:
        block(to, (x - wide * 0.2, x + wide * 0.15), (top, top + wide * 0.25), (z + 1, z + deep - 1), tone)
    if random.random() < 0.22:
        stick(to, (x, top, z + deep / 2), (x, top + random.uniform(3, 8), z + deep / 2), 0.10 + z * 0.0012, tone, 4)
    columns = max(2, int(wide / 1.9))
    for row in range(int((min(top, 12) + 26) / 3.2)):
        for column in range(columns):
            if random.random() < panes:
                a = x - wide / 2 + (column + 0.25) * wide / columns
                block(to, (a, a + wide / columns * 0.5), (top - 2.6 - row * 3.2, top - 1.2 - row * 3.2), (z - 0.06, z + 0.1), "pane")


def town(to):
    """Far below, in rows that the haze takes one by one; nothing hides the star."""
    for near, far, low, high, panes in ((38, 60, -24, -12, 0.30), (75, 110, -20, -7, 0.28), (130, 180, -14, 2, 0.24),
                                        (220, 280, -8, 15, 0.18)):
        x = -far * 1.7
        while x < far * 1.7:
            wide = random.uniform(5, 9) * (1 + near / 160)
            top = random.uniform(low, high)
            if -30 < x / far * 100 < 34:
                top = min(top, low + (high - low) * 0.6)
            tower(to, x + wide / 2, random.uniform(near, far), wide, top, panes)
            x += wide + random.uniform(0.3, 7)
    x, y, z = 6.3, 10.9, 72  # the star with its ring, between two heads
    to.hull([at(x + 2.25 * math.cos(a), y + 2.25 * math.sin(a), z + b) for a in (2 * math.pi * i / 48 for i in range(48)) for b in (0, 1)],
            "star")
    tilt = math.radians(24)
    for i in range(72):
        if 0.08 < (i / 72) % 1 < 0.42:
            continue  # behind the star
        corners = []
        for k in (i, i + 1.06):
            a = 2 * math.pi * k / 72
            for r in (3.9, 4.35):
                u, v = r * math.cos(a), r * 0.23 * math.sin(a)
                corners.append(at(x + u * math.cos(tilt) - v * math.sin(tilt), y + u * math.sin(tilt) + v * math.cos(tilt), z - 1))
        to.hull(corners + [c + V((0, -0.05, 0)) for c in corners], "ring")


def lamp(to):
    """Hangs from the ceiling."""
    stick(to, (0, 0, 0), (0, -0.34, 0), 0.006, "black")
    to.hull([at(r * math.cos(a), y, r * math.sin(a)) for r, y in ((0.05, -0.34), (0.17, -0.46), (0.17, -0.48))
             for a in (2 * math.pi * i / 14 for i in range(14))], "sofa")
    disc(to, 0, -0.50, 0, 0.145, "lamp", 0.025, 14)


def desk(to):
    for x in (0.06, 1.24):
        for z in (0.06, 0.56):
            stick(to, (x, 0, z), (x, 0.70, z), 0.022, "steel")
    soft(to, (0, 1.3), (0.69, 0.735), (0, 0.62), "wood", 0.012)
    block(to, (0.42, 0.62), (0.735, 0.75), (0.40, 0.52), "black")
    block(to, (0.50, 0.54), (0.75, 0.92), (0.46, 0.49), "black")
    soft(to, (0.18, 0.86), (0.86, 1.28), (0.42, 0.46), "black", 0.012)
    block(to, (0.20, 0.84), (0.88, 1.26), (0.412, 0.43), "page")  # what Mio hears just now, and from where
    block(to, (0.20, 0.84), (1.225, 1.26), (0.409, 0.43), "page2")
    for i, tone in enumerate(("sofa", "dial", "leaf")):
        disc(to, 0.225 + i * 0.022, 1.2425, 0.409, 0.007, tone, 0.003, 10, False)
    block(to, (0.215, 0.395), (0.895, 1.212), (0.410, 0.43), "page2")
    for i in range(7):
        block(to, (0.245, 0.245 + (0.12, 0.09, 0.13, 0.07, 0.11, 0.10, 0.06)[i]), (1.178 - i * 0.041, 1.190 - i * 0.041), (0.407, 0.43), "screen" if i == 2 else "line")
        block(to, (0.226, 0.236), (1.178 - i * 0.041, 1.190 - i * 0.041), (0.407, 0.43), "dial" if i == 2 else "line")
    for i in range(21):  # a voice
        high = 0.012 + 0.075 * abs(math.sin(i * 0.9) * math.sin(i * 0.31 + 0.4))
        block(to, (0.414 + i * 0.0197, 0.426 + i * 0.0197), (1.115 - high, 1.115 + high), (0.407, 0.43), "dial" if 7 <= i <= 12 else "screen")
    for i in range(9):  # the town
        high = (0.05, 0.09, 0.06, 0.11, 0.07, 0.10, 0.05, 0.08, 0.06)[i]
        block(to, (0.412 + i * 0.0465, 0.4585 + i * 0.0465), (0.895, 0.895 + high), (0.409, 0.43), "line" if i % 2 else "page2")
    soft(to, (1.0, 1.09), (0.735, 0.84), (0.2, 0.29), "pillow1", 0.012)
    radio(to, 0.92, 0.735, 0.42, "book3", 0.26)


def keyboard(to):
    soft(to, (0, 0.42), (0, 0.022), (0, 0.14), "black", 0.006)
    for row in range(4):
        for key in range(12):
            x = 0.014 + key * 0.033
            block(to, (x, x + 0.028), (0.02, 0.03), (0.012 + row * 0.03, 0.037 + row * 0.03), "steel")


def clock(to):
    """Faces the room; the hands are nodes of the template."""
    disc(to, 0, 0, 0, 0.175, "black", 0.03, 36, False)
    disc(to, 0, 0, -0.03, 0.155, "pillow1", 0.004, 36, False)
    for i in range(12):
        a = 2 * math.pi * i / 12
        near, far = (0.120 if i % 3 else 0.108), 0.142
        stick(to, (near * math.sin(a), near * math.cos(a), -0.036), (far * math.sin(a), far * math.cos(a), -0.036),
              0.0035 if i % 3 else 0.006, "black", 4)


def frame(to):
    """Of the screen that shows banners."""
    soft(to, (-0.63, 0.63), (-0.245, 0.245), (0, 0.05), "black", 0.014)


def paints(tones):
    for tone, colour in tones.items():
        if tone not in ("shade", "haze"):
            paint(tone, colour[:7], SOLID, _Glow=float(colour.endswith("!")), _Shade=[*tones["shade"], 1.0],
                  _Haze=[*tones["haze"], 1.0])


if __name__ == "__main__":
    for name, tones in (("day", DAY), ("night", NIGHT)):
        begin()
        paints(tones)
        random.seed(7)
        root = node("lounge_" + name)
        all_of_it = Solid()
        for part in (room, windows, sofa, things):
            part(all_of_it)
        all_of_it.make("Room", root, smooth=32)
        outside = Solid()
        town(outside)
        outside.make("Town", root)
        parts = {"": root}
        for part, make, parent in (("Lamp", lamp, ""), ("Desk", desk, ""), ("Keyboard", keyboard, "Desk"),
                                   ("ClockFace", clock, ""), ("Frame", frame, "")):
            solid = Solid()
            make(solid)
            parts[part] = solid.make(part, parts[parent])
        save("hstg1_lounge_" + name, "lounge_" + name)
