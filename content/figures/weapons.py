"""What the girls fight with: a shape for each weapon, in colours of its own. All is told as if it lay in the right hand:
a blade ahead, a barrel ahead with its grip below."""
import math

from mathutils import Matrix, Vector as V

from gear import AHEAD, UP
from shapes import Part, arc
from skeleton import hand_axes

RIGHT = "wep_R"


# --- what they are put together from

def rod(part, start, end, radius, look, z=0.0, around=10, x=0.0):
    """Round, from so far ahead to so far ahead; a pair of radii makes it taper."""
    a, b = radius if isinstance(radius, tuple) else (radius, radius)
    part.tube([((x, -start, z), a, a, RIGHT), ((x, -end, z), b, b, RIGHT)], look, around, 1, tuple(UP), ends=(0.2, 0.2))


def block(part, rows, look, around=12, square=0.55, x=0.0):
    """A body with soft edges: rows of (how far ahead, how high, half width, half height)."""
    part.tube([((x, -a, z), w, h, RIGHT) for a, z, w, h in rows], look, around, 1, tuple(UP), ends=(0, 0), square=square)


def plate(part, outline, thick, look, centre=None, x=0.0):
    """Flat, with a ridge at its middle: an outline of (how far ahead, how high), seen whole from the centre."""
    centre = centre or tuple(sum(p[i] for p in outline) / len(outline) for i in (0, 1))
    part.ridged([(x, -a, z) for a, z in outline], [((x + side * thick, -centre[0], centre[1]), (side, 0, 0)) for side in (1, -1)], look, RIGHT)


def star(part, ahead, z, radius, look, thick=0.012, spikes=5, inner=0.45, turn=0.0, x=0.0):
    corners = []
    for i in range(spikes * 2):
        a, r = math.radians(turn + 180 * i / spikes), radius * (inner if i % 2 else 1)
        corners.append((ahead + math.cos(a) * r, z + math.sin(a) * r))
    plate(part, corners, thick, look, (ahead, z), x)


def hoop(part, ahead, z, radius, thick, look, start=0, end=360, x=0.0, steps=20):
    """A ring about the side's axis, or a part of one."""
    rings = arc(lambda c, s: ((x, -ahead - c * radius, z + s * radius), thick, thick, RIGHT, (0, s, c)), steps, start, end)
    part.tube(rings, look, 6, 1, (1, 0, 0), ends=(None, None) if end - start >= 360 else (0.3, 0.3))


def handle(part, look="dark", pommel="accent", length=0.06):
    part.tube([((0, length, 0), 0.0085, 0.011, RIGHT), ((0, -0.055, 0), 0.0080, 0.010, RIGHT)], look, 10, 1, tuple(UP))
    part.ball((0, length + 0.010, 0), (0.012, 0.012, 0.014), RIGHT, pommel, 8)


def guard(part, half, look, thick=0.010, bend=0.0):
    part.tube([((0, -0.056 + bend, half), thick * 0.6, thick * 0.8, RIGHT), ((0, -0.058, 0.0), thick * 1.4, thick * 1.7, RIGHT),
               ((0, -0.056 + bend, -half), thick * 0.6, thick * 0.8, RIGHT)], look, 10, 2, tuple(AHEAD))


def grip(part, look="dark"):
    part.tube([((0, 0.020, -0.030), 0.011, 0.017, RIGHT), ((0, -0.002, 0.045), 0.010, 0.015, RIGHT)], look, 10, 1, tuple(AHEAD))


def muzzle(part, ahead, radius, z=0.060, x=0.0, look="accent"):
    rod(part, ahead - 0.050, ahead, (radius, radius * 1.15), look, z, 12, x)
    rod(part, ahead - 0.004, ahead + 0.002, radius * 0.66, "yy_glow", z, 10, x)


GRIP = (0, 0.005, 0.019)  # what of a gun lies in the middle of her fist: so high that the fist touches what is above it


def in_fist():
    """Where what has a grip lies, seen from the joint of a weapon: it aims where the fingers' first joints point, and the fist
    closes round the grip."""
    way, back, low = (V(axis) for axis in hand_axes("R").transposed())
    turn = Matrix((-back, -way, -low)).transposed()
    return Matrix.Translation(back * -0.007 - turn @ V(GRIP)) @ turn.to_4x4()


# --- blades

def blade(part, rows, look, thick):
    """A flat blade ahead: rows of (how far, half height below, half height above)."""
    points, faces = [], []
    for ahead, low, high in rows:
        for x, z in ((0, -low), (thick, (high - low) / 2), (0, high), (-thick, (high - low) / 2)):
            points.append((x, -ahead, z))
    n = len(rows)
    for j in range(n - 1):
        for i in range(4):
            a, b = j * 4 + i, j * 4 + (i + 1) % 4
            faces.append((a, b, b + 4, a + 4))
    faces += [(3, 2, 1, 0), tuple((n - 1) * 4 + i for i in range(4))]
    part.add(points, ["wep_R"] * len(points), faces, look)


def practice_sword(part):
    handle(part, "dark", "main")
    guard(part, 0.036, "main", 0.010)
    blade(part, [(0.060, 0.022, 0.022), (0.58, 0.022, 0.022), (0.66, 0.004, 0.018)], "trim", 0.0095)
    for at in (0.10, 0.115):
        part.tube([((0, -at, 0), 0.0105, 0.024, RIGHT), ((0, -at - 0.008, 0), 0.0105, 0.024, RIGHT)], "accent", 8, 1, tuple(UP), ends=(0, 0))


def calm_sword(part):
    """Straight, without a frill, like an evening without wind."""
    handle(part)
    guard(part, 0.085, "main", 0.011)
    part.ball((0, -0.060, 0), (0.017, 0.012, 0.014), RIGHT, "yy_glow", 8)
    blade(part, [(0.060, 0.028, 0.028), (0.72, 0.025, 0.025), (0.88, 0.0, 0.002)], "metal", 0.0075)
    blade(part, [(0.085, 0.007, 0.007), (0.66, 0.005, 0.005), (0.70, 0.0, 0.001)], "yy_glow", 0.0098)


def ember_sword(part):
    """Its edge flickers."""
    handle(part)
    guard(part, 0.070, "dark", 0.013, -0.030)
    part.ball((0, -0.064, 0), (0.020, 0.016, 0.020), RIGHT, "yy_glow", 8)
    blade(part, [(0.060, 0.030, 0.030), (0.16, 0.044, 0.034), (0.24, 0.030, 0.044), (0.34, 0.050, 0.030), (0.44, 0.030, 0.048),
                 (0.55, 0.050, 0.028), (0.66, 0.026, 0.044), (0.76, 0.034, 0.018), (0.90, -0.028, 0.034)], "accent", 0.0075)
    blade(part, [(0.070, 0.016, 0.016), (0.30, 0.022, 0.014), (0.50, 0.012, 0.022), (0.68, 0.014, 0.012), (0.78, -0.008, 0.012)],
          "yy_glow", 0.0100)


def tide_sword(part):
    """Bent like a wave that is about to break."""
    handle(part)
    hoop(part, 0.010, -0.030, 0.052, 0.0055, "main", 180, 360, steps=12)
    guard(part, 0.040, "main", 0.011)
    bend = [(0.060, 0.0), (0.20, -0.004), (0.36, 0.004), (0.52, 0.030), (0.66, 0.074), (0.78, 0.138), (0.84, 0.190)]
    width = [0.026, 0.032, 0.034, 0.034, 0.030, 0.018, 0.001]
    blade(part, [(a, w - z, z + w) for (a, z), w in zip(bend, width)], "metal", 0.0075)
    blade(part, [(a, w * 1.25 - z, z - w * 0.45) for (a, z), w in zip(bend, width)], "yy_glow", 0.0050)
    for a, z in ((0.095, 0.046), (0.150, 0.050)):
        star(part, a, z, 0.020, "accent", 0.006, 3, 0.5, 90)


def twig(part):
    """A wand with a star, for those who begin."""
    rod(part, -0.10, 0.42, (0.011, 0.007), "trim", around=8)
    for a, z in ((0.16, 0.045), (0.27, -0.040)):
        part.tube([((0, -a, 0), 0.005, 0.005, RIGHT), ((0, -a - 0.05, z), 0.002, 0.002, RIGHT)], "trim", 6, 1, ends=(0.3, 0.3))
        star(part, a + 0.055, z * 1.15, 0.016, "accent", 0.006)
    star(part, 0.47, 0, 0.062, "yy_glow", 0.018)


def comet_staff(part):
    """A comet on a long staff; its tail is what she swings."""
    rod(part, -0.42, 0.62, 0.0095, "main", around=10)
    for a in (-0.42, -0.05, 0.10, 0.58):
        rod(part, a, a + 0.020, 0.0145, "trim", around=10)
    hoop(part, 0.76, 0, 0.130, 0.0090, "trim", 35, 325)
    star(part, 0.76, 0, 0.078, "yy_glow", 0.024)
    for z, length, thick in ((0.10, 0.34, 0.018), (0.135, 0.24, 0.013), (0.062, 0.23, 0.013)):
        plate(part, [(0.74, z + thick), (0.76 - length, z + 0.035), (0.74, z - thick)], 0.006, "accent")


def hammer(part):
    """A thundercloud on a stick."""
    for a, b, radius in ((-0.30, -0.055, 0.0125), (-0.06, 0.065, 0.0085), (0.06, 0.62, 0.0125)):  # slim where her fist is
        rod(part, a, b, radius, "dark")
    for a in (-0.30, -0.075, 0.060, 0.50):
        rod(part, a, a + 0.022, 0.0175, "accent")
    part.tube([((0, -0.66, -0.150), 0.062, 0.070, RIGHT), ((0, -0.66, -0.135), 0.074, 0.082, RIGHT), ((0, -0.66, -0.080), 0.074, 0.082, RIGHT),
               ((0, -0.66, -0.066), 0.058, 0.066, RIGHT), ((0, -0.66, 0.066), 0.058, 0.066, RIGHT), ((0, -0.66, 0.080), 0.074, 0.082, RIGHT),
               ((0, -0.66, 0.135), 0.074, 0.082, RIGHT), ((0, -0.66, 0.150), 0.062, 0.070, RIGHT)], "main", 12, 1, tuple(AHEAD), ends=(0, 0), square=0.6)
    bolt = [(0.735, 0.020), (0.655, 0.058), (0.668, 0.012), (0.590, 0.000), (0.665, -0.050), (0.655, -0.010)]
    for side in (1, -1):
        plate(part, bolt, 0.006, "yy_glow", (0.662, 0.004), side * 0.060)


def storm_hammer(part):
    """The same cloud once it has learned to strike."""
    rod(part, -0.40, 0.66, 0.0145, "dark")
    for a in (-0.40, -0.080, 0.070, 0.46):
        rod(part, a, a + 0.028, 0.0210, "trim")
    part.tube([((0, -0.74, -0.215), 0.080, 0.095, RIGHT), ((0, -0.74, -0.195), 0.104, 0.120, RIGHT), ((0, -0.74, -0.120), 0.100, 0.116, RIGHT),
               ((0, -0.74, -0.080), 0.070, 0.084, RIGHT), ((0, -0.74, 0.080), 0.070, 0.084, RIGHT)], "main", 12, 1, tuple(AHEAD), ends=(0, 0), square=0.6)
    part.tube([((0, -0.74, -0.165), 0.107, 0.123, RIGHT), ((0, -0.74, -0.145), 0.107, 0.123, RIGHT)], "yy_glow", 12, 1, tuple(AHEAD), ends=(0, 0), square=0.6)
    for side in (1, -1):
        plate(part, [(0.82, 0.055), (0.725, 0.100), (0.74, 0.030), (0.655, 0.010), (0.755, -0.085), (0.738, -0.020)], 0.008, "yy_glow",
              (0.742, 0.010), side * 0.072)


def storm_claws(part):
    plate(part, [(0.60, 0.060), (0.88, 0.060), (0.845, 0.170), (0.90, 0.300), (0.77, 0.215), (0.70, 0.255), (0.655, 0.165)], 0.060, "accent", (0.75, 0.120))


def storm_arc(part):
    hoop(part, 0.74, 0, 0.175, 0.0070, "yy_glow", -70, 70, steps=10)


def frost_spear(part):
    """An icicle, longer than she is tall."""
    rod(part, -0.62, 0.62, 0.0100, "dark")
    for a in (-0.62, -0.20, 0.12, 0.52):
        rod(part, a, a + 0.024, 0.0150, "accent")
    plate(part, [(-0.62, 0.018), (-0.62, -0.018), (-0.74, 0)], 0.014, "yy_glow")
    plate(part, [(0.58, 0.030), (0.70, 0.062), (1.02, 0.0), (0.70, -0.062), (0.58, -0.030)], 0.018, "yy_glow", (0.72, 0))
    for side in (1, -1):
        plate(part, [(0.56, side * 0.018), (0.60, side * 0.058), (0.80, side * 0.128), (0.67, side * 0.040)], 0.012, "metal")
    part.ball((0, -0.60, 0), (0.022, 0.026, 0.026), RIGHT, "accent", 8)


def dagger(part):
    """One of two, drawn downwards a little."""
    handle(part, "dark", "trim", 0.050)
    hoop(part, -0.070, 0, 0.022, 0.0045, "trim", steps=10)
    guard(part, 0.046, "trim", 0.009, -0.020)
    bend = [(0.060, 0.0, 0.020), (0.16, -0.004, 0.026), (0.27, -0.020, 0.024), (0.36, -0.050, 0.015), (0.42, -0.086, 0.001)]
    blade(part, [(a, w - z, z + w) for a, z, w in bend], "metal", 0.0070)
    blade(part, [(a, w * 0.5 - z, z + w * 1.22) for a, z, w in bend], "yy_glow", 0.0045)


def dawn_pistol(part):
    """A pistol with a blade below its barrel."""
    grip(part, "accent")
    block(part, [(-0.035, 0.070, 0.015, 0.026), (0.020, 0.072, 0.021, 0.032), (0.130, 0.072, 0.020, 0.028), (0.175, 0.072, 0.015, 0.020)], "main")
    rod(part, 0.165, 0.290, 0.0125, "metal", 0.080, 10)
    muzzle(part, 0.325, 0.0165, 0.080)
    hoop(part, 0.052, 0.046, 0.024, 0.0042, "trim", 180, 360, steps=8)
    plate(part, [(0.095, 0.056), (0.130, 0.016), (0.40, -0.002), (0.66, 0.064), (0.36, 0.070)], 0.0080, "metal", (0.32, 0.038))
    plate(part, [(0.130, 0.016), (0.40, -0.002), (0.66, 0.064), (0.39, 0.018)], 0.0095, "yy_glow", (0.40, 0.010))
    for i, a in enumerate((60, 90, 120)):  # the sun's first rays
        way = (math.cos(math.radians(a)), math.sin(math.radians(a)))
        plate(part, [(0.055 + way[1] * 0.008, 0.100), (0.055 + way[0] * 0.062, 0.100 + way[1] * 0.058), (0.055 - way[1] * 0.008, 0.100)], 0.006, "trim")


# --- barrels

def practice_gun(part):
    grip(part, "accent")
    block(part, [(-0.110, 0.052, 0.012, 0.020), (-0.060, 0.060, 0.018, 0.028), (0.130, 0.062, 0.019, 0.027), (0.200, 0.060, 0.014, 0.018)], "main")
    rod(part, 0.190, 0.340, 0.0105, "metal", 0.060)
    muzzle(part, 0.380, 0.0150)
    block(part, [(-0.010, 0.096, 0.007, 0.009), (0.090, 0.096, 0.007, 0.009)], "dark", 8)


def roof_rifle(part):
    """Wood and an aerial: it has heard much radio."""
    grip(part, "trim")
    block(part, [(-0.260, 0.030, 0.015, 0.040), (-0.240, 0.030, 0.017, 0.042), (-0.100, 0.050, 0.016, 0.026), (-0.020, 0.058, 0.019, 0.030)], "trim")
    block(part, [(-0.030, 0.060, 0.020, 0.030), (0.140, 0.062, 0.020, 0.028)], "main")
    block(part, [(0.130, 0.048, 0.017, 0.018), (0.330, 0.050, 0.013, 0.012)], "trim")
    rod(part, 0.130, 0.480, 0.0095, "metal", 0.068)
    muzzle(part, 0.510, 0.0140, 0.068, look="dark")
    rod(part, 0.000, 0.110, 0.0110, "dark", 0.108)
    part.tube([((0.016, 0.030, 0.080), 0.0035, 0.0035, RIGHT), ((0.020, 0.110, 0.290), 0.0018, 0.0018, RIGHT)], "metal", 6, 1)
    part.ball((0.020, 0.110, 0.292), 0.0085, RIGHT, "accent", 8)


def sunset_rifle(part):
    """Painted by Ako: a sun that goes down behind the barrel."""
    grip(part, "trim")
    block(part, [(-0.220, 0.050, 0.018, 0.046), (-0.170, 0.056, 0.022, 0.048), (-0.040, 0.070, 0.026, 0.036), (0.105, 0.070, 0.026, 0.034),
                 (0.135, 0.052, 0.016, 0.020), (0.290, 0.052, 0.014, 0.018)], "accent")
    block(part, [(-0.225, 0.050, 0.020, 0.050), (-0.195, 0.052, 0.021, 0.051)], "dark")
    for z in (0.086, 0.040):
        rod(part, 0.090, 0.560, 0.0105, "metal", z)
    block(part, [(0.390, 0.063, 0.018, 0.042), (0.430, 0.063, 0.018, 0.042)], "main")
    rod(part, 0.520, 0.600, (0.020, 0.046), "main", 0.063, 12)
    rod(part, 0.594, 0.606, 0.034, "yy_glow", 0.063, 12)
    for side in (1, -1):
        star(part, 0.060, 0.066, 0.060, "trim", 0.004, 9, 0.66, 0, side * 0.026)
        star(part, 0.060, 0.066, 0.033, "yy_glow", 0.006, 9, 0.94, 0, side * 0.028)


def cloud_cannon(part):
    """A tube as thick as her arm is long."""
    grip(part, "accent")
    rod(part, -0.300, 0.420, 0.066, "main", 0.118, 14)
    rod(part, -0.350, -0.290, (0.084, 0.068), "dark", 0.118, 14)
    for a in (-0.16, 0.10, 0.22):
        rod(part, a, a + 0.035, 0.072, "accent", 0.118, 14)
    rod(part, 0.410, 0.520, (0.068, 0.094), "main", 0.118, 14)
    rod(part, 0.505, 0.525, 0.074, "yy_glow", 0.118, 14)
    block(part, [(-0.05, 0.196, 0.012, 0.020), (0.06, 0.196, 0.012, 0.020)], "dark", 8)
    rod(part, 0.060, 0.075, 0.020, "yy_glow", 0.200, 8)
    for a, z, r in ((-0.22, 0.190, 0.034), (-0.255, 0.175, 0.026), (-0.185, 0.182, 0.026)):  # what is left of the cloud
        part.ball((0, -a, z), r, RIGHT, "trim", 8)


def twin_guns(part):
    """Two that give the same answer, on one grip."""
    grip(part, "accent")
    block(part, [(-0.030, 0.058, 0.044, 0.014), (0.060, 0.058, 0.044, 0.014)], "dark")
    for side, look in ((1, "main"), (-1, "accent")):
        x = side * 0.046
        block(part, [(-0.130, 0.064, 0.013, 0.020), (-0.070, 0.070, 0.021, 0.034), (0.130, 0.070, 0.021, 0.032), (0.210, 0.068, 0.015, 0.020)], look, x=x)
        rod(part, 0.200, 0.400, 0.0105, "metal", 0.070, 10, x)
        muzzle(part, 0.440, 0.0160, 0.070, x, "accent" if side > 0 else "main")
        plate(part, [(-0.09, 0.095), (-0.17, 0.165), (-0.005, 0.100)], 0.007, look, x=x)


def shadow_rifle(part):
    """As long as a shadow in the evening."""
    grip(part, "accent")
    block(part, [(-0.300, 0.036, 0.014, 0.042), (-0.270, 0.038, 0.015, 0.044), (-0.130, 0.062, 0.013, 0.016), (-0.040, 0.064, 0.018, 0.028),
                 (0.115, 0.064, 0.018, 0.027), (0.145, 0.053, 0.015, 0.019), (0.300, 0.055, 0.013, 0.016)], "main")
    rod(part, 0.100, 0.800, (0.0110, 0.0085), "metal", 0.068)
    block(part, [(0.770, 0.064, 0.015, 0.015), (0.850, 0.064, 0.015, 0.015)], "accent")
    rod(part, 0.848, 0.856, 0.0085, "yy_glow", 0.064)
    rod(part, -0.040, 0.170, 0.0190, "dark", 0.126, 12)
    rod(part, 0.165, 0.215, (0.020, 0.029), "accent", 0.126, 12)
    rod(part, 0.208, 0.218, 0.022, "yy_glow", 0.126, 12)
    for a in (0.010, 0.120):
        block(part, [(a, 0.098, 0.007, 0.014), (a + 0.020, 0.098, 0.007, 0.014)], "dark", 8)
    for side in (1, -1):
        part.tube([((side * 0.010, -0.420, 0.056), 0.0055, 0.0055, RIGHT), ((side * 0.062, -0.455, -0.095), 0.0040, 0.0040, RIGHT)], "dark", 6, 1)


def star_drop(part):
    """A drop of light above her palm."""
    part.ball((0, -0.040, 0.060), (0.044, 0.044, 0.044), RIGHT, "yy_glow", 12)
    plate(part, [(0.072, 0.088), (0.040, 0.180), (0.008, 0.088)], 0.030, "yy_glow", (0.040, 0.105))
    hoop(part, 0.040, 0.060, 0.084, 0.0052, "trim", 20, 340)
    star(part, 0.124, 0.060, 0.024, "accent", 0.010)
    for a in (130, 230):
        star(part, 0.040 + math.cos(math.radians(a)) * 0.084, 0.060 + math.sin(math.radians(a)) * 0.084, 0.014, "accent", 0.007)


# Where the string of a drawn bow is tied above and below, and where her hand holds it: how far ahead, and how high
NOCKS, DRAWN = (-0.150, 0.060, 0.485), (-0.360, 0.082)


def meteor_bow(part):
    """It shoots what one has wished for."""
    grip(part, "accent")
    block(part, [(-0.020, 0.058, 0.009, 0.014), (0.020, 0.060, 0.013, 0.022), (0.058, 0.060, 0.011, 0.016)], "main")


def bow_limb(side):
    def build(part):
        limb = [(0.030, 0.000, 0.016), (0.052, 0.140, 0.018), (0.008, 0.310, 0.014), (-0.130, 0.462, 0.010), (-0.158, 0.535, 0.004)]
        part.tube([((0, -a, 0.060 + side * z), 0.010, w, RIGHT) for a, z, w in limb], "accent", 8, 2, tuple(AHEAD))
        star(part, 0.044, 0.060 + side * 0.205, 0.032, "trim", 0.013)
    return build


def bow_string(side):
    tied, middle, half = NOCKS
    return lambda part: part.tube([((0, -tied, middle + side * half), 0.0022, 0.0022, RIGHT), ((0, -DRAWN[0], DRAWN[1]), 0.0022, 0.0022, RIGHT)], "yy_glow", 5, 1)


def bow_arrow(part):
    rod(part, DRAWN[0], 0.140, 0.0050, "trim", DRAWN[1], 6)
    star(part, 0.170, DRAWN[1], 0.046, "yy_glow", 0.016)


def receiver(part):
    """Of a telephone, in her right fist: what she listens to is above."""
    part.tube([((0.030, 0.088, 0), 0.014, 0.012, RIGHT), ((0.004, 0.066, 0), 0.014, 0.012, RIGHT), ((-0.004, 0.030, 0), 0.011, 0.011, RIGHT),
               ((-0.004, -0.030, 0), 0.011, 0.011, RIGHT), ((0.004, -0.066, 0), 0.014, 0.012, RIGHT), ((0.030, -0.088, 0), 0.014, 0.012, RIGHT)], "dark", 10, 2, (0, 0, 1))
    for y in (-0.088, 0.088):
        part.tube([((0.018, y, 0), 0.024, 0.024, RIGHT), ((0.040, y, 0), 0.029, 0.029, RIGHT), ((0.050, y, 0), 0.026, 0.026, RIGHT)], "dark", 14, 1, (0, 0, 1))
        part.tube([((0.046, y, 0), 0.019, 0.019, RIGHT), ((0.0515, y, 0), 0.018, 0.018, RIGHT)], "metal", 12, 1, (0, 0, 1))


def golf_club(part):
    """It hits only balls. Hangs down from where her right fist closes round it, its face ahead."""
    def hanging(rows, look, around=10, ends=(0.2, 0.2)):
        part.tube([((0, 0, z), r, r, RIGHT) for z, r in rows], look, around, 1, tuple(AHEAD), ends=ends)
    hanging([(0.110, 0.0125), (-0.070, 0.0105)], "dark")
    hanging([(-0.060, 0.0076), (-0.630, 0.0062)], "metal")
    hanging([(-0.066, 0.0118), (-0.080, 0.0105)], "accent")
    hanging([(-0.585, 0.0090), (-0.645, 0.0120)], "dark")
    part.ball((0, -0.046, -0.655), (0.046, 0.064, 0.030), RIGHT, "accent", 14)
    part.ball((0, -0.046, -0.663), (0.0435, 0.0620, 0.0280), RIGHT, "dark", 14)
    part.ball((0, -0.052, -0.650), (0.0465, 0.0085, 0.0285), RIGHT, "trim", 14)


# --- what moves by itself: its name, its shape, and about which place (how far ahead, how high)

MOVING = {
    storm_hammer: (("Claws", storm_claws, 0.74, 0.060), ("Arc", storm_arc, 0.74, 0.0)),
    meteor_bow: (("UpperLimb", bow_limb(1), 0.030, 0.060), ("LowerLimb", bow_limb(-1), 0.030, 0.060),
                 ("UpperString", bow_string(1), NOCKS[0], NOCKS[1] + NOCKS[2]), ("LowerString", bow_string(-1), NOCKS[0], NOCKS[1] - NOCKS[2]),
                 ("Arrow", bow_arrow, *DRAWN)),
}


# --- all of them

NIGHT = dict(main=(0.30, 0.32, 0.62), dark=(0.16, 0.16, 0.36), trim=(1.0, 0.84, 0.42))
SHORT = {  # bundle: shape, model, and its colours
    "fiw1_001_01": (practice_sword, "practice_sword", dict(accent=(0.90, 0.32, 0.30), trim=(0.87, 0.68, 0.45), main=(0.55, 0.40, 0.28))),
    "fiw1_calm": (calm_sword, "calm_sword", dict(accent=(0.42, 0.62, 0.78), main=(0.90, 0.93, 0.98))),
    "fiw1_ember": (ember_sword, "ember_sword", dict(accent=(0.86, 0.24, 0.12), glow=(1.0, 0.78, 0.30), dark=(0.24, 0.14, 0.18))),
    "fiw1_tide": (tide_sword, "tide_sword", dict(accent=(0.22, 0.62, 0.86), main=(0.20, 0.40, 0.66), metal=(0.78, 0.90, 0.97), glow=(0.34, 0.78, 0.96))),
    "fiw1_twig": (twig, "star_twig", dict(accent=(0.98, 0.72, 0.86), trim=(0.62, 0.44, 0.34), glow=(1.0, 0.88, 0.42))),
    "fiw1_comet": (comet_staff, "comet_staff", dict(NIGHT, accent=(0.56, 0.86, 0.98), glow=(1.0, 0.93, 0.55))),
    "fiw1_thunder": (hammer, "thunder_hammer", dict(accent=(0.93, 0.76, 0.20), main=(0.47, 0.52, 0.66), glow=(1.0, 0.90, 0.28))),
    "fiw1_storm": (storm_hammer, "storm_hammer", dict(accent=(0.95, 0.78, 0.22), main=(0.24, 0.26, 0.46), trim=(0.95, 0.78, 0.30), glow=(0.62, 0.92, 1.0))),
    "fiw1_frost": (frost_spear, "frost_spear", dict(accent=(0.30, 0.56, 0.90), dark=(0.18, 0.26, 0.46), metal=(0.80, 0.92, 1.0), glow=(0.58, 0.90, 1.0))),
    "fiw1_star": (dagger, "star_daggers", dict(accent=(0.58, 0.38, 0.86), dark=(0.24, 0.16, 0.38), trim=(0.98, 0.80, 0.40), glow=(0.76, 0.52, 1.0))),
    "fiw1_dawn": (dawn_pistol, "dawn_pistol", dict(accent=(0.98, 0.62, 0.50), main=(0.99, 0.95, 0.90), trim=(1.0, 0.80, 0.36), glow=(1.0, 0.86, 0.50))),
}
LONG = {  # the same, and where it fires from: how far ahead, and how high
    "shw1_001_01": (practice_gun, "practice_gun", dict(accent=(0.90, 0.32, 0.30)), 0.38, 0.060),
    "shw1_roof": (roof_rifle, "roof_rifle", dict(main=(0.42, 0.48, 0.58), trim=(0.66, 0.43, 0.27), accent=(0.90, 0.30, 0.26)), 0.51, 0.068),
    "shw1_sunset": (sunset_rifle, "sunset_rifle", dict(accent=(0.97, 0.46, 0.22), main=(1.0, 0.93, 0.84), dark=(0.42, 0.16, 0.30),
                                                       trim=(0.80, 0.22, 0.30), glow=(1.0, 0.84, 0.36)), 0.61, 0.063),
    "shw1_cloud": (cloud_cannon, "cloud_cannon", dict(main=(0.70, 0.60, 0.56), accent=(0.72, 0.40, 0.30), trim=(0.97, 0.96, 0.98), glow=(1.0, 0.74, 0.52)), 0.53, 0.118),
    "shw1_twins": (twin_guns, "twin_guns", dict(main=(0.95, 0.96, 1.0), accent=(0.36, 0.50, 0.90), glow=(0.66, 0.82, 1.0)), 0.45, 0.070),
    "shw1_shadow": (shadow_rifle, "shadow_rifle", dict(main=(0.27, 0.31, 0.45), dark=(0.13, 0.15, 0.25), accent=(0.36, 0.62, 0.84), glow=(0.56, 0.92, 1.0)), 0.86, 0.064),
    "shw1_drop": (star_drop, "star_drop", dict(accent=(0.98, 0.72, 0.86), trim=(1.0, 0.84, 0.42), glow=(0.66, 0.92, 1.0)), 0.10, 0.060),
    "shw1_meteor": (meteor_bow, "meteor_bow", dict(NIGHT, accent=(0.52, 0.42, 0.86), glow=(1.0, 0.90, 0.50)), 0.20, 0.082),
}


def make(shape, whole=True):
    """Also with what moves, or only what doesn't."""
    part = Part(2)
    shape(part)
    for _, piece, _, _ in MOVING.get(shape, ()) if whole else ():
        piece(part)
    return part
