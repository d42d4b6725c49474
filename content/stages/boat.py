"""Makes the little boat that waits on the pier until the tide turns, the one from the story, with its lamp:

    blender -b -t 1 --factory-startup -P content/stages/boat.py

Its bow looks along z. It lies on two rollers on the ground and leans to the right, so one sees into it."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from mathutils import Matrix  # noqa: E402

from lounge import at, block, disc, stick  # noqa: E402
from solid import Solid, begin, node, paint, save  # noqa: E402

KEEL = Matrix.Translation(at(0, 0.12, 0))
LEANS = KEEL @ Matrix.Rotation(math.radians(-13), 4, "Y") @ KEEL.inverted()
HOOK = (0, 1.51, 0.92)  # on the boat's own iron
HANGS = LEANS @ at(*HOOK)
LAMP = (-HANGS.x, HANGS.z - 0.29, -HANGS.y)
TONES = dict(plank1="#7d6488", plank2="#725a80", plank3="#876c8c", stripe="#c7b0c0", rail="#a98a9c", inside="#5e4b70", floor="#705a7c", rib="#8a7090", seat="#a98fa6",
             dark="#2c2446", iron="#3a3158", rope="#cdb79c", oar="#b89c9a", blade="#d9c6c4", paper="#f6eeda", ribbon="#d0566a", log="#5a4a62")
GRAIN = ("plank1", "plank2", "plank3", "inside", "floor", "seat", "oar", "rail")
# Along the boat: where, half as wide as there, its keel and its rail.
STATIONS = [(-1.72, 0.43, 0.20, 0.74), (-1.2, 0.57, 0.15, 0.69), (-0.5, 0.66, 0.14, 0.66), (0.2, 0.64, 0.14, 0.67), (0.9, 0.50, 0.15, 0.73),
            (1.4, 0.30, 0.20, 0.82), (1.72, 0.13, 0.32, 0.90), (1.88, 0.02, 0.50, 0.95)]
STRAKES, STEPS = 5, 4


def between(a, b, c, d, t):
    """A smooth way through all stations."""
    return tuple(0.5 * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t * t + (3 * q - p - 3 * r + s) * t ** 3) for p, q, r, s in zip(a, b, c, d))


def frames():
    ends = [STATIONS[0], *STATIONS, STATIONS[-1]]
    return [between(*ends[i:i + 4], k / STEPS) for i in range(len(STATIONS) - 1) for k in range(STEPS)] + [STATIONS[-1]]


def side_of(frame, up, out=0.0):
    """A place on its side, from the keel (0) to the rail (1)."""
    z, wide, keel, rail = frame
    return max(0.0, wide * math.sin(math.pi / 2 * min(1, up * 1.08 + 0.02)) ** 0.72 * (0.90 + 0.10 * up) + out), keel + (rail - keel) * up ** 1.45, z


def skin(to):
    lines = frames()
    for way in (-1, 1):
        def quad(a, b, c, d, tone):
            corners = [at(way * x, y, z) for x, y, z in (a, b, c, d)]
            to.quad(*(corners if way > 0 else corners[::-1]), tone)
        for one, two in zip(lines, lines[1:]):
            for k in range(STRAKES):  # each plank lies over the one below it
                low, high = k / STRAKES, (k + 1) / STRAKES
                tone = "stripe" if k == STRAKES - 1 else ("plank1", "plank2", "plank3")[k % 3]
                quad(side_of(one, low, 0.024), side_of(two, low, 0.024), side_of(two, high), side_of(one, high), tone)
                quad(side_of(one, low), side_of(two, low), side_of(two, low, 0.024), side_of(one, low, 0.024), "dark")
                quad(side_of(one, high, -0.03), side_of(two, high, -0.03), side_of(two, low, -0.03), side_of(one, low, -0.03), "inside")
            top = [side_of(frame, 1, out) for frame, out in ((one, 0.035), (two, 0.035), (two, -0.06), (one, -0.06))]
            raised = [(x, y + 0.035, z) for x, y, z in top]
            quad(*raised, "rail")
            quad(top[0], top[1], raised[1], raised[0], "rail")
            quad(raised[3], raised[2], top[2], top[3], "rail")
    stern = [side_of(lines[0], i / 8) for i in range(9)]
    to.hull([at(way * x, y + (0.05 if y > 0.7 else 0), z + deep) for x, y, z in stern for way in (-1, 1) for deep in (-0.02, 0.03)], "rail")
    for (z, _, keel, _), (far, _, next_keel, _) in zip(lines, lines[1:]):
        to.hull([at(x, y + low, z_) for x in (-0.025, 0.025) for y, z_ in ((keel, z), (next_keel, far)) for low in (-0.05, 0.03)], "dark")
    to.hull([at(x, y, z) for x in (-0.03, 0.03) for y, z in ((0.30, 1.66), (0.34, 1.76), (0.98, 1.84), (1.05, 1.95), (1.04, 1.86))], "rail")
    for frame in lines[2:-6:3]:  # ribs
        for way in (-1, 1):
            for k in range(6):
                points = [side_of(frame, up, out) for up in (k / 6, (k + 1) / 6) for out in (-0.03, -0.06)]
                to.hull([at(way * x, y, z + deep) for x, y, z in points for deep in (-0.02, 0.02)], "rib")


def width_at(z, y):
    frame = min(frames(), key=lambda each: abs(each[0] - z))
    return next(side_of(frame, i / 50, -0.035)[0] for i in range(51) if i == 50 or side_of(frame, i / 50)[1] >= y)


def inside(to):
    for x in (-0.21, -0.07, 0.07, 0.21):
        block(to, (x - 0.062, x + 0.062), (0.24, 0.262), (-1.45, 1.0 - abs(x)), "floor")
    for z, deep in ((-1.12, 0.26), (-0.22, 0.24), (0.72, 0.22)):
        for low, high in ((z, z + deep / 2 - 0.006), (z + deep / 2 + 0.006, z + deep)):
            near, far = width_at(low, 0.5), width_at(high, 0.5)
            to.hull([at(way * wide, y, end) for way in (-1, 1) for wide, end in ((near, low), (far, high)) for y in (0.50, 0.535)], "seat")
    # What they have put on its seat for whoever sent it: a notebook with a ribbon.
    block(to, (0.06, 0.28), (0.536, 0.562), (-0.19, -0.03), "paper")
    block(to, (0.155, 0.18), (0.530, 0.566), (-0.194, -0.026), "ribbon")
    for x, turn in ((-0.29, 0.06), (-0.12, -0.07)):  # oars
        stick(to, (x, 0.565, -1.02), (x + turn, 0.575, 1.08), 0.020, "oar", 8)
        to.hull([at(x + w, 0.565 + h, z) for w, z in ((-0.02, -0.95), (0.02, -0.95), (-0.065, -1.16), (0.065, -1.16), (-0.06, -1.62), (0.06, -1.62)) for h in (-0.008, 0.010)], "blade")


def iron(to):
    bow = [(0, 0.30, 1.36), (0, 1.42, 1.36), (0, 1.53, 1.30), (0, 1.57, 1.18), (0, 1.56, 1.02), HOOK]
    for a, b in zip(bow, bow[1:]):
        stick(to, a, b, 0.022, "iron", 8)


def lamp(to):
    x, y, z = LAMP
    stick(to, (x, y + 0.29, z), (x, y + 0.18, z), 0.008, "iron", 5)

    def ring(radius, height):
        return [at(x + radius * math.cos(math.pi * i / 3), y + height, z + radius * math.sin(math.pi * i / 3)) for i in range(6)]
    to.hull(ring(0.088, -0.13) + ring(0.105, 0.10), "pane")
    to.hull(ring(0.125, 0.10) + ring(0.125, 0.118) + ring(0.035, 0.19), "iron")
    to.hull(ring(0.110, -0.155) + ring(0.110, -0.13), "iron")
    for i in range(6):
        c, s = math.cos(math.pi * i / 3), math.sin(math.pi * i / 3)
        stick(to, (x + 0.092 * c, y - 0.13, z + 0.092 * s), (x + 0.109 * c, y + 0.10, z + 0.109 * s), 0.009, "iron", 5)


def ashore(to):
    """What holds it: rollers, wedges, and a rope in a coil."""
    for z in (-1.0, 0.75):
        stick(to, (-0.72, 0.06, z - 0.04), (0.70, 0.06, z + 0.05), 0.06, "log", 10)
        to.hull([at(x, y, z + d) for x, y in ((0.34, 0.11), (0.66, 0.11), (0.60, 0.25)) for d in (-0.06, 0.06)], "floor")
    for k in range(4):
        disc(to, 0.62 + 0.02 * (k % 2), 0.04 + 0.036 * (k // 2), 2.05, 0.24 - 0.05 * (k % 2), "rope", 0.036, 18, inner=0.20 - 0.05 * (k % 2))
    hang = [(0.02, 0.84, 1.90), (0.08, 0.52, 2.02), (0.17, 0.24, 2.12), (0.28, 0.07, 2.20), (0.42, 0.06, 2.18), (0.55, 0.09, 2.26)]
    for a, b in zip(hang, hang[1:]):
        stick(to, a, b, 0.017, "rope", 6)


if __name__ == "__main__":
    random.seed(7)
    begin()
    for name, tone in TONES.items():
        paint(name, tone, "Corvanthe/Stage/Lamplit", _Lamp=[*LAMP, 3.0], _Grain=float(name in GRAIN))
    paint("pane", "#ffe2a0", "Corvanthe/Stage/Solid", _Glow=1.0)
    boat, ground = Solid(), Solid()
    for part in (skin, inside, iron):
        part(boat)
    for part in (lamp, ashore):
        part(ground)
    ground.add(boat, LEANS)
    print("The lamp hangs at", [round(way, 2) for way in LAMP])
    ground.make("Boat", node("boat"), smooth=32)
    save("gpup_boat", "boat")
