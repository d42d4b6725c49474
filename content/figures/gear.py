"""The colours of all gear; jets, and what unfolds for a special attack."""
import math

import bpy
from mathutils import Vector as V

from body import BUST, WAIST
from girls import FLAT, GIRLS, colours
from shapes import Part, material, smooth

AHEAD, UP = V((0, -1, 0)), V((0, 0, 1))


def jet(side):
    """One of two, about its own place behind the waist. Its blades are pieces of their own."""
    part = Part(1)
    joint = WAIST
    part.tube([((0, 0.000, 0.050), 0.020, 0.020, joint), ((0, 0.012, 0.030), 0.034, 0.032, joint),
               ((0, 0.030, -0.040), 0.038, 0.036, joint), ((0, 0.046, -0.100), 0.030, 0.028, joint)], "main", 12, 1)
    part.tube([((0, 0.044, -0.092), 0.033, 0.031, joint), ((0, 0.052, -0.122), 0.036, 0.034, joint),
               ((0, 0.054, -0.130), 0.026, 0.025, joint)], "accent", 12, 1)
    part.tube([((0, 0.050, -0.118), 0.022, 0.022, joint), ((0, 0.056, -0.134), 0.017, 0.017, joint)], "yy_glow", 10, 1)
    for _, (x, y, z), *_ in BLADES:  # what they turn on
        part.tube([((side * x * 0.3, y - 0.012, z), 0.020, 0.016, joint), ((side * x, y, z), 0.017, 0.015, joint)], "dark", 8, 1, (0, -1, 0))
    return part


# Name, what it turns on, how far and how high its tip lies from there, half its width. Their turns stand in jets.controller.
BLADES = (("High", (0.030, 0.034, 0.030), (0.385, 0.120, 0.345), 0.066),
          ("Middle", (0.034, 0.040, -0.008), (0.440, 0.130, 0.060), 0.058),
          ("Low", (0.030, 0.046, -0.046), (0.300, 0.115, -0.215), 0.046))
# share of its length; how far the edge ahead and the lit one lie from its middle, in half widths
OUTLINE = ((0.00, 0.26, 0.24), (0.10, 0.56, 0.48), (0.30, 0.84, 0.86), (0.55, 0.80, 1.00), (0.72, 0.66, 0.92), (0.86, 0.40, 0.62), (1.00, -0.04, 0.06))


def blade(side, tip, wide):
    """A wing of steel about its root, thin at both edges. The lower one is lit: one sees it for most of a battle."""
    part, tip = Part(1), V((side * tip[0], tip[1], tip[2]))
    along = tip.normalized()
    out = V((0, 1, 0.1))
    out = (out - along * out.dot(along)).normalized()
    up = along.cross(out) * -side
    points, faces = [], {}
    shares = [i / 11 for i in range(12)]
    for t, high, low in zip(shares, *(smooth(column, [row[0] for row in OUTLINE], shares) for column in ([row[1] for row in OUTLINE], [row[2] for row in OUTLINE]))):
        place = tip * t + up * (wide * 0.55 * math.sin(math.pi * t)) - out * (0.045 * math.sin(math.pi * t))  # bent like a feather
        thick = 0.010 * (1 - t) + 0.003
        for across, deep in ((high, 0), (high * 0.62, 1), (-low * 0.52, 1), (-low * 0.72, 0.7), (-low, 0), (-low * 0.72, -0.7), (-low * 0.52, -1), (high * 0.62, -1)):
            points.append(place + up * (across * wide) + out * (deep * thick))
    for j, share in enumerate(shares[:-1]):
        for i, look in enumerate(("accent", "main", "dark", "yy_glow", "yy_glow", "dark", "main", "accent")):
            if look == "main" and share > 0.7:
                look = "accent"
            a, b = j * 8 + i, j * 8 + (i + 1) % 8
            faces.setdefault(look, []).append((b, b + 8, a + 8, a) if side > 0 else (a, a + 8, b + 8, b))
    first = part.add(points, [WAIST] * len(points), [], "main")
    for look, some in faces.items():
        part.faces += [tuple(first + i for i in face) for face in some]
        part.looks += [part.look(look)] * len(some)
    return part


def barrel():
    """One of those that unfold behind her for a special attack: it points ahead."""
    part = Part(1)
    joint = BUST
    part.tube([((0, 0.30, 0), 0.050, 0.050, joint), ((0, 0.22, 0), 0.080, 0.075, joint), ((0, -0.10, 0), 0.078, 0.072, joint),
               ((0, -0.26, 0), 0.050, 0.048, joint)], "main", 12, 1, tuple(UP), square=0.8)
    part.tube([((0, -0.24, 0), 0.034, 0.034, joint), ((0, -0.58, 0), 0.030, 0.030, joint)], "metal", 10, 1, tuple(UP))
    part.tube([((0, -0.52, 0), 0.044, 0.044, joint), ((0, -0.64, 0), 0.040, 0.040, joint)], "accent", 12, 1, tuple(UP))
    part.tube([((0, -0.63, 0), 0.026, 0.026, joint), ((0, -0.645, 0), 0.020, 0.020, joint)], "yy_glow", 10, 1, tuple(UP))
    for x in (1, -1):
        part.tube([((x * 0.06, 0.18, 0.0), 0.040, 0.010, joint), ((x * 0.20, 0.24, 0.06), 0.010, 0.004, joint)], "accent", 8, 1,
                  (0, 0, 1))
    return part


def circle(part, radius, thick, look, place=(0, 0, 0), n=28, flat=False, sides=5):
    """A ring of light; `flat` lies on the ground."""
    points, faces = [], []
    for i in range(n):
        a = 2 * math.pi * i / n
        for k in range(sides):
            b = 2 * math.pi * k / sides
            r, up = radius + math.cos(b) * thick, math.sin(b) * thick
            x, z = math.cos(a) * r, math.sin(a) * r
            points.append(V(place) + (V((x, z, up)) if flat else V((x, up, z))))
            low, next = i * sides + k, i * sides + (k + 1) % sides
            c, d = (i + 1) % n * sides + k, (i + 1) % n * sides + (k + 1) % sides
            faces.append((low, next, d, c) if flat else (low, c, d, next))
    part.add(points, [BUST] * len(points), faces, look)


def ring():
    """What feeds them: a wheel of light."""
    part = Part(1)
    for radius, thick, look in ((0.86, 0.016, "yy_glow"), (0.70, 0.006, "yy_glow")):
        circle(part, radius, thick, look, n=72, sides=6)
    for i in range(8):
        a = 2 * math.pi * i / 8
        way = V((math.cos(a), 0, math.sin(a)))
        part.tube([(way * 0.74, 0.020, 0.008, BUST), (way * 0.80, 0.030, 0.010, BUST), (way * 1.00, 0.004, 0.003, BUST)], "yy_glow", 6, 1,
                  (0, -1, 0))
    return part


def paint(glow=None, metal=None, **colours_):
    """Gear has colours that go with all costumes, and those that it is told."""
    material("yy_hollow", (0.15, 0.13, 0.24), FLAT)
    if metal:
        material("metal", metal)
    if glow:
        material("yy_glow", glow, FLAT)
    girl = dict(GIRLS["ako"], **{**dict(accent=(0.98, 0.42, 0.30), dark=(0.20, 0.23, 0.33), main=(0.90, 0.92, 0.97)), **colours_})
    colours(girl)
    return girl


def paint_worn(**look):
    """What she wears in battle takes the colours of her own suit, unless it is told others."""
    paint(**look)
    for name in () if "accent" in look else ("accent", "yy_glow"):
        bpy.data.materials[name]["_Hers"] = 1.0
