"""Makes the models of all enemies:

    blender -b -t 1 --factory-startup -P content/enemies/make.py [-- NAME …]

with Debian's blender. The same script always gives the same bytes. An ember is black shells round a core of light, and
light stands in each sharp edge. All look along -y here, which is ahead in the game."""
import math
import os
import sys

sys.path.insert(0, os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "stages"))

import bmesh  # noqa: E402
from mathutils import Matrix, Vector as V  # noqa: E402

from solid import Solid, begin, node, paint, ring, save  # noqa: E402

TOON = "Mirel/Mirel_Toon_Line_01_Light"
BRIGHT = {"_ShadeColor": [1.0, 1.0, 1.0, 1.0], "_LineWidth": 0.0}


def colours():
    paint("shell", "#221a3b", TOON, _ShadeColor=[0.62, 0.56, 0.86, 1.0], _LineWidth=0.0)
    paint("plate", "#352a57", TOON, _ShadeColor=[0.62, 0.56, 0.86, 1.0], _LineWidth=0.0)
    paint("top", "#4d3f78", TOON, _ShadeColor=[0.7, 0.62, 0.9, 1.0], _LineWidth=0.0)
    for name, tone in (("giant", "#2c2254"), ("giant_up", "#5b4890"), ("giant_ahead", "#3a2e6a"), ("giant_plate", "#4b3c86"),
                       ("giant_plate_up", "#8069b4"), ("giant_plate_dark", "#372b66")):
        paint(name, tone, TOON, _ShadeColor=[0.74, 0.64, 0.86, 1.0], _LineWidth=0.0)
    paint("seam", "#ff7a3a", TOON, **BRIGHT)
    paint("core", "#fff2d0", TOON, **BRIGHT)
    paint("eye", "#ffd76e", TOON, **BRIGHT)
    paint("amber", "#ffad42", TOON, **BRIGHT)
    paint("venom", "#9be83c", TOON, **BRIGHT)
    paint("sap", "#e9ffb8", TOON, **BRIGHT)
    paint("gold", "#e0a63a", TOON, _ShadeColor=[0.86, 0.66, 0.5, 1.0], _LineWidth=0.0)
    paint("stone", "#8d86a8", TOON, _ShadeColor=[0.6, 0.56, 0.78, 1.0], _LineWidth=0.0)
    paint("fire", "#ff3d22", TOON, **BRIGHT)
    paint("flare", "#ffd45a", TOON, **BRIGHT)
    paint("bolt", "#ffe63c", TOON, **BRIGHT)
    paint("ice", "#7fdcff", TOON, **BRIGHT)
    paint("rime", "#e4faff", TOON, **BRIGHT)
    for name, tone in (("lacquer", "#5d8fa3"), ("lacquer_lit", "#92bfc6"), ("lacquer_dark", "#41688a")):
        paint(name, tone, TOON, _ShadeColor=[0.62, 0.56, 0.80, 1.0], _LineWidth=0.0)
    paint("moss", "#7ff0dc", TOON, **BRIGHT)
    paint("break", "#b9b2cc", TOON, _ShadeColor=[0.68, 0.62, 0.84, 1.0], _LineWidth=0.0)


def giants(normal, at):
    """Whatever looks up has the evening's light on it, what looks down lies in the dark."""
    return "giant_up" if normal.z > 0.3 else "giant_ahead" if normal.z > -0.02 and normal.y < 0 else "giant"


def inset(corners, normal, share):
    """A convex face without a rim so wide; nothing where too little would be left."""
    count, left = len(corners), []
    for i, corner in enumerate(corners):
        a, b = (corner - corners[i - 1]).normalized(), (corners[(i + 1) % count] - corner).normalized()
        inward = normal.cross(a) + normal.cross(b)
        left.append(corner + inward * share / max(0.3, 1 + a.dot(b)))
    return left if all((left[(i + 1) % count] - left[i]).dot(corners[(i + 1) % count] - corners[i]) > 0
                       for i in range(count)) else []


def halves(corners, middle, way, gap):
    """A convex face cut in two across `way`, with a gap between them."""
    parts = []
    for side in (1, -1):
        kept = []
        for i, a in enumerate(corners):
            b = corners[(i + 1) % len(corners)]
            da, db = (side * (v - middle).dot(way) - gap for v in (a, b))
            if da >= 0:
                kept.append(a)
            if da * db < 0:
                kept.append(a.lerp(b, da / (da - db)))
        parts.append(kept)
    return parts


def armoured(to, points, width=0.05, angle=28):
    """A shell of the giant's. On each large face of it lie plates, with light in the gap between two."""
    whole = Solid()
    whole.hull(points, giants, "seam", width, angle)
    to.add(whole)
    for face, tone in zip(whole.faces, whole.paints):
        corners = [whole.corners[i] for i in face]
        crossed = sum(((corners[i] - corners[0]).cross(corners[i + 1] - corners[0]) for i in range(1, len(corners) - 1)), V())
        area, normal = crossed.length / 2, crossed.normalized()
        if tone == "seam" or area < 0.9:
            continue
        rest = inset(corners, normal, 0.17)
        if not rest:
            continue
        middle = sum(rest, V()) / len(rest)
        longest = max((rest[(i + 1) % len(rest)] - rest[i] for i in range(len(rest))), key=lambda edge: edge.length).normalized()
        pieces = [rest]
        if area > 2.2:
            off = longest * (0.16 * math.sqrt(area))
            pieces = halves(rest, middle + off, longest, 0.06)
            across = normal.cross(longest)
            reach = [(v - middle).dot(across) for v in rest]
            a, b = (middle + off + across * k * 0.62 + normal * 0.02 for k in (min(reach), max(reach)))
            to.quad(a - longest * 0.035, b - longest * 0.035, b + longest * 0.035, a + longest * 0.035, "seam")
        for piece in pieces:
            upper = [v + normal * 0.09 for v in inset(piece, normal, 0.07)] if len(piece) > 2 else []
            if not upper:
                continue
            for i in range(len(piece)):
                k = (i + 1) % len(piece)
                slope = (piece[k] - piece[i]).cross(normal).normalized()
                to.quad(piece[i], piece[k], upper[k], upper[i], "giant_plate_up" if slope.z > 0.3 else "giant_plate_dark")
            to.face(upper, {"giant_up": "giant_plate_up", "giant_ahead": "giant_plate"}.get(tone, "giant_ahead"))


def gem(to, middle, width, height, depth):
    """A heart of light, cut so that its sides differ."""
    m = V(middle)
    around = [m + V((width, 0, 0)), m + V((0, depth, 0)), m - V((width, 0, 0)), m - V((0, depth, 0))]
    for i, (high, low) in enumerate((("core", "eye"), ("core", "eye"), ("core", "flare"), ("eye", "seam"))):
        a, b = around[i], around[(i + 1) % 4]
        to.tri(a, b, m + V((0, 0, height)), high)
        to.tri(b, a, m - V((0, 0, height)), low)


def lit(middle, tone="shell", share=0.2):
    """Paints for a hull: whatever looks at the light in `middle` glows."""
    return lambda normal, at: "seam" if normal.dot((V(middle) - at).normalized()) > share else tone


def horn(to, foot, tip, radius, count=4):
    foot, tip = V(foot), V(tip)
    way = (tip - foot).normalized()
    u = way.orthogonal().normalized()
    w = way.cross(u)
    points = [tip]
    for place, k in ((foot, 1), (foot.lerp(tip, 0.35), 0.8)):
        points += [place + (u * math.cos(2 * math.pi * i / count) + w * math.sin(2 * math.pi * i / count)) * radius * k
                   for i in range(count)]
    to.hull(points, "shell", "seam", 0.03, 60)


def part(build, name, parent, place=(0, 0, 0)):
    made = Solid()
    build(made)
    return made.make(name, parent, place)


# --- small ones, some 1.2 m

def cap(to, rims, radius, top, thick=0.16):
    """A broken bowl round the z axis. `rims` tells the height of its jagged edge at each corner; light stands in it."""
    count = len(rims)

    def at(i, height, r):
        angle = 2 * math.pi * (i + 0.5) / count
        wide = math.sqrt(max(0.02, 1 - height * height))
        return V((math.sin(angle) * wide * r, -math.cos(angle) * wide * r, height * r))
    inner, end = radius - thick, math.copysign(1, top)

    def face(a, b, c, d, paint):  # seen from outside, whichever way the bowl is open
        to.quad(*((a, b, c, d) if end > 0 else (b, a, d, c)), paint)
    for i in range(count):
        a, b, mid = rims[i], rims[(i + 1) % count], top * 0.62
        face(at(i, a, radius), at(i + 1, b, radius), at(i + 1, mid, radius), at(i, mid, radius), "shell")
        pole = V((0, 0, end * radius))
        corners = (at(i, mid, radius), at(i + 1, mid, radius), pole)
        to.tri(*(corners if end > 0 else (corners[1], corners[0], pole)), "plate")
        face(at(i + 1, b, radius), at(i, a, radius), at(i, a, inner), at(i + 1, b, inner), "seam")
        face(at(i + 1, b, inner), at(i, a, inner), at(i, mid, inner), at(i + 1, mid, inner), "seam")


def eye(to, radius=0.46):
    """A ball of light that looks ahead: a ring of gold, and a slit that follows who is looked at."""
    def glow(normal, at):  # hottest ahead and above, so that one sees how it is cut
        light = 0.8 * normal.z - 0.5 * normal.y
        return "core" if light > 0.5 else "eye" if light > 0.1 else "amber"
    to.hull([v for z, k in ((-0.85, 0.5), (0, 1), (0.85, 0.5)) for v in ring(z * radius, radius * k, radius * k, 8, 0.5)],
            glow)
    front = -radius - 0.015
    to.face([(math.cos(a) * 0.27, front, math.sin(a) * 0.3) for a in (2 * math.pi * i / 8 for i in range(8))], "seam")
    to.face([(0, front - 0.02, -0.26), (0.085, front - 0.02, 0), (0, front - 0.02, 0.26), (-0.085, front - 0.02, 0)], "shell")


def shards(to, places, size=0.2):
    for x, y, z in places:
        out = V((x, y, z)).normalized()
        u = out.orthogonal().normalized()
        w = out.cross(u)
        m = V((x, y, z))
        to.hull([m + u * size, m - u * size * 0.7 + w * size * 0.8, m - u * size * 0.5 - w * size, m + out * size * 0.55],
                lambda normal, at: "seam" if normal.dot(out) < -0.5 else "shell")


def ball(root):
    """A broken shell round an eye of light: a bowl below, a lid above, and shards that have come off."""
    part(lambda to: cap(to, (-0.42, -0.2, -0.42, 0.06, 0.42, -0.1, 0.2, -0.34, -0.46), 0.82, -1), "Shell", root)

    def lid(to):
        lift = Matrix.Rotation(math.radians(-16), 4, "X")  # like an eyelid, open in front
        whole = Solid()
        cap(whole, (0.5, 0.2, 0.44, -0.1, 0.1, 0.55, 0.58, 0.1, 0.4), 0.86, 1)
        shards(whole, ((1.02, -0.25, 0.12), (-1.0, 0.2, 0.3), (0.78, 0.3, 0.98), (-0.5, -0.15, 1.16)), 0.27)
        to.add(whole, lift)
    part(lid, "Lid", root, (0, 0.04, 0.2))
    part(eye, "Core", root)


def blade(root):
    part(lambda to: to.hull([(0, -1.15, 0), (0.24, -0.1, 0.16), (-0.24, -0.1, 0.16), (0.2, -0.1, -0.2),
                             (-0.2, -0.1, -0.2), (0, 0.85, 0.05)], "shell", "seam", 0.034), "Shell", root)
    for name, x in (("Right", -1), ("Left", 1)):
        def wing(to):
            # The edge that cuts is light.
            to.hull([(0, -0.34, 0.06), (0, 0.42, 0.08), (x * 0.75, -0.02, 0.36), (x * 0.7, 0.52, 0.36), (x * 1.45, 0.75, 0.62),
                     (0, 0, -0.1), (x * 0.7, 0.2, 0.22)], "plate")
            for a, b in (((0, -0.36, 0.06), (x * 0.76, -0.05, 0.36)), ((x * 0.76, -0.05, 0.36), (x * 1.5, 0.74, 0.63))):
                a, b = V(a), V(b)
                to.hull([a + V((0, -0.06, 0)), a + V((0, 0.08, 0.05)), a + V((0, 0.08, -0.04)), b + V((0, -0.03, 0)),
                         b + V((0, 0.06, 0.04)), b + V((0, 0.06, -0.03))], "seam")
        part(wing, name, root, (x * 0.12, 0, 0))
    part(lambda to: gem(to, (0, 0, 0), 0.2, 0.26, 0.34), "Core", root, (0, -0.3, 0.16))


def cannon(root):
    def shell(to):
        to.hull(ring(-0.9, 0.95, 0.95, 8) + ring(-0.5, 1.0, 1.0, 8), "shell")
        to.hull(ring(-0.5, 0.86, 0.86, 8) + ring(-0.4, 0.86, 0.86, 8), "seam")
        to.hull(ring(-0.4, 1.0, 1.0, 8) + ring(0.0, 0.6, 0.6, 8), "shell", "seam", 0.028, 50)
        for i in range(4):
            angle = math.pi / 4 + i * math.pi / 2
            to.hull([(math.cos(angle) * r + x, math.sin(angle) * r + y, z) for r, z in ((0.8, -0.45), (1.55, -1))
                     for x in (-0.13, 0.13) for y in (-0.13, 0.13)], "plate")
    part(shell, "Shell", root)
    part(lambda to: (to.hull(ring(-0.2, 0.3, 0.3) + ring(0.3, 0.34, 0.3), "plate"),
                     to.hull([(x, y, z) for y, k in ((0.1, 0.24), (-0.9, 0.27)) for x in (-k, k) for z in (-k, k)], "plate"),
                     to.hull([(x, y, z) for y, k in ((-0.9, 0.36), (-1.25, 0.4)) for x in (-k, k) for z in (-k, k)], "shell",
                             "seam", 0.04)), "Barrel", root, (0, -0.2, 0))
    part(lambda to: to.diamond((0, 0, 0), 0.27, 0.27, "core", 0.12), "Core", root, (0, -1.48, 0))


def shield(root):
    def plate(to):
        rim = [(-1.05, 0.85), (1.05, 0.85), (1.0, -0.55), (0, -1.45), (-1.0, -0.55), (0, 1.25)]
        to.hull([(x, -0.72, z) for x, z in rim] + [(x * 0.62, -1.0, z * 0.62) for x, z in rim], "plate", "seam", 0.05, 20)
        to.face([(0, -1.03, 0.34), (-0.16, -1.03, 0), (0, -1.03, -0.5), (0.16, -1.03, 0)], "seam")  # a sign, not an eye
    part(plate, "Plate", root)
    part(lambda to: to.hull(ring(-0.5, 0.34, 0.3) + ring(0.4, 0.44, 0.34) + ring(0.75, 0.15, 0.15), "shell", "seam", 0.035),
         "Shell", root)
    part(lambda to: to.diamond((0, 0, 0), 0.3, 0.42, "core"), "Core", root, (0, 0.42, 0.15))


def nest(root):
    def shell(to):
        for i in range(10):
            a = 2 * math.pi * i / 10
            to.hull([(math.cos(t) * r, math.sin(t) * r, z) for t in (a, a + 0.17 * math.pi)
                     for r, z in ((1.5, -0.3), (1.5, 0.3), (2.2, -0.45), (2.2, 0.4), (2.45, 0))], lit((0, 0, 0), share=0.9),
                    "seam", 0.03, 50)
    part(shell, "Shell", root)
    part(lambda to: to.diamond((0, 0, 0), 0.62, 1.0, "core"), "Core", root)


def thorn(root):
    """A bell with long thorns below it, full of sap that isn't wholesome."""
    part(lambda to: to.hull(ring(0.1, 0.78, 0.78, 7) + ring(0.45, 0.66, 0.66, 7, 0.5) + [(0, 0, 0.86)], "shell", "venom", 0.03,
                            34), "Shell", root)

    def thorns(to):
        for i in range(7):
            angle = 2 * math.pi * (i + 0.5) / 7
            out = V((math.cos(angle), math.sin(angle), 0))
            foot, tip = out * 0.62 + V((0, 0, 0.14)), out * (0.95 if i % 2 else 0.5) + V((0, 0, -0.75 - 0.45 * (i % 2)))
            side = V((-out.y, out.x, 0)) * 0.13
            to.hull([foot + side, foot - side, foot - out * 0.16, tip], "plate")
    part(thorns, "Thorns", root)
    part(lambda to: to.hull(ring(-0.3, 0.28, 0.28, 6) + ring(0.05, 0.46, 0.46, 6) + [(0, 0, -0.62)], "sap"), "Core", root)


def mortar(root):
    """Three feet, and a throat that looks up."""
    def feet(to):
        for i in range(3):
            angle = math.pi / 2 + 2 * math.pi * i / 3
            out, side = V((math.cos(angle), math.sin(angle), 0)), V((-math.sin(angle), math.cos(angle), 0)) * 0.2
            to.hull([out * 0.5 + side - V((0, 0, 0.1)), out * 0.5 - side - V((0, 0, 0.1)), out * 0.4 + V((0, 0, 0.35)),
                     out * 1.5 + side - V((0, 0, 0.95)), out * 1.5 - side - V((0, 0, 0.95)), out * 1.25 - V((0, 0, 0.5))],
                    "plate", "seam", 0.03, 60)
    part(feet, "Feet", root)

    def barrel(to):
        to.hull(ring(-0.5, 0.5, 0.5, 8) + ring(0.2, 0.82, 0.82, 8), "shell", "seam", 0.03, 50)
        for a, b in ((i, i + 1) for i in range(8)):  # the throat is open
            def at(k, r, z):
                return V((math.cos(math.pi * k / 4) * r, math.sin(math.pi * k / 4) * r, z))
            to.quad(at(a, 0.82, 0.2), at(b, 0.82, 0.2), at(b, 0.62, 1.15), at(a, 0.62, 1.15), "plate")
            to.quad(at(a, 0.62, 1.15), at(b, 0.62, 1.15), at(b, 0.46, 1.15), at(a, 0.46, 1.15), "seam")
    part(barrel, "Barrel", root)
    part(lambda to: to.diamond((0, 0, 0), 0.42, 0.5, "core"), "Core", root, (0, 0, 1.05))


def golden(root):
    """A star of gold in a ring: it wants to be caught."""
    def star(to):
        for i in range(4):
            angle = math.pi / 2 * i
            out = V((math.cos(angle), 0, math.sin(angle)))
            side = V((-out.z, 0, out.x)) * 0.2
            to.hull([side, -side, V((0, 0.22, 0)), V((0, -0.22, 0)), out * (1.15 if i % 2 else 0.85)], "gold")
    part(star, "Shell", root)

    def halo(to):
        for i in range(12):
            a, b = 2 * math.pi * i / 12, 2 * math.pi * (i + 0.7) / 12
            to.hull([(math.cos(t) * r, y, math.sin(t) * r) for t in (a, b) for r in (1.2, 1.34) for y in (-0.06, 0.06)], "eye")
    part(halo, "Ring", root)
    part(lambda to: to.diamond((0, 0, 0), 0.34, 0.34, "core"), "Core", root)


def rival(root):
    """Somebody who fights as she does: horns, a blade of light for one arm, and no feet."""
    def trunk(to):
        to.hull(ring(0.1, 0.2, 0.16) + ring(0.75, 0.5, 0.3) + ring(1.0, 0.36, 0.24), "shell", "seam", 0.028, 40)
        to.hull(ring(0.1, 0.2, 0.18) + ring(-0.2, 0.36, 0.3) + [(0, 0.35, -1.35)], "plate", "seam", 0.02, 60)
        for x in (-1, 1):
            to.hull([(x * 0.4, -0.2, 0.85), (x * 0.4, 0.22, 0.85), (x * 0.42, 0, 1.16), (x * 0.95, -0.05, 1.05),
                     (x * 0.7, 0.1, 0.72)], "top")
            to.hull([(x * 0.2, 0.26, 0.9), (x * 0.36, 0.3, 0.5), (x * 0.9, 0.95, -0.85), (x * 0.1, 0.34, 0.3)], "plate")
    part(trunk, "Trunk", root)

    def head(to):
        to.hull([(-0.2, -0.22, 0.1), (0.2, -0.22, 0.1), (0, -0.32, 0.02), (-0.2, 0.2, 0.12), (0.2, 0.2, 0.12),
                 (-0.24, -0.2, 0.36), (0.24, -0.2, 0.36), (0, 0.1, 0.56)], "shell", "seam", 0.02, 60)
        for x in (-1, 1):
            horn(to, (x * 0.2, 0.02, 0.4), (x * 0.52, 0.2, 0.95), 0.08, 3)
        to.face([(-0.17, -0.29, 0.28), (0, -0.335, 0.2), (0.17, -0.29, 0.28), (0, -0.33, 0.25)], "core")
    part(head, "Head", root, (0, 0, 1.02))

    def blade_arm(to):
        to.hull([(-0.1, -0.1, 0), (0.1, -0.1, 0), (0, 0.1, 0.05), (-0.14, 0, -0.62), (0.1, 0.08, -0.62), (0, -0.14, -0.6)], "plate")
        to.hull([(-0.05, 0, -0.55), (0.05, 0, -0.55), (0, -0.2, -0.6), (0, 0.16, -0.6), (0, -0.35, -1.25), (0, -0.2, -2.25)],
                "core")
    part(blade_arm, "ArmRight", root, (-0.78, 0, 0.9))

    def gun_arm(to):
        to.hull([(-0.1, -0.1, 0), (0.1, -0.1, 0), (0, 0.12, 0.05), (-0.2, 0, -0.6), (0.2, 0.1, -0.6), (0, -0.2, -0.6)], "plate")
        to.hull([(x, y, z) for x in (-0.17, 0.17) for y, k in ((0.2, 0.12), (-0.65, 0.17)) for z in (-0.72 - k, -0.72 + k)],
                "shell", "seam", 0.025, 50)
    part(gun_arm, "ArmLeft", root, (0.78, 0, 0.9))
    part(lambda to: to.diamond((0, 0, 0), 0.13, 0.24, "core", 0.1), "Core", root, (0, -0.3, 0.66))


def colony(root):
    """Twelve plates round a core that is no ember yet. They come off by fours."""
    mesh = bmesh.new()
    bmesh.ops.create_icosphere(mesh, subdivisions=1, radius=1)
    plates = sorted(mesh.verts, key=lambda corner: (round(corner.co.z, 3), math.atan2(corner.co.y, corner.co.x)))

    def piece(which):
        def build(to):
            for corner in plates[which::3]:
                out = corner.co.normalized()
                around = [face.calc_center_median().normalized() for face in corner.link_faces]
                inner = [(out + (way - out) * 0.94) * 1.04 for way in around]
                outer = [(out + (way - out) * 0.7) * 1.24 for way in around]
                to.hull(outer + inner, lambda normal, at: "shell" if normal.dot(out) > 0.9 else
                        "plate" if normal.dot(out) > 0 else "seam")
        return build
    for i in range(3):
        part(piece(i), f"Piece{i + 1}", root)
    mesh.free()


# --- what small ones bear that have an element. One knows it by its outline, too.

def over(angle, radius, back=0.0):
    """Round her as one sees it from ahead; 0 is above."""
    a = math.radians(angle)
    return V((math.sin(a) * radius, back, math.cos(a) * radius))


def fire(root):
    def flames(to):
        for angle, length in ((-100, 0.5), (-66, 0.75), (-32, 0.95), (0, 1.25), (32, 0.95), (66, 0.75), (100, 0.5)):
            foot, up = over(angle, 0.80, 0.30), V((0, 0.12, 1))
            side, tip = over(angle + 90, 0.17), foot + over(angle, length * 0.55) + up * length * 0.55
            belly = foot.lerp(tip, 0.34) + over(angle, 0.10)
            to.hull([foot + side * 0.6, foot - side * 0.6, belly + side, belly - side, belly + V((0, 0.1, 0)), tip], "fire")
            to.hull([p + V((0, -0.05, 0)) for p in (foot + side * 0.3, foot - side * 0.3, belly + side * 0.5, belly - side * 0.5,
                                                    belly + V((0, 0.08, 0)), foot.lerp(tip, 0.68))], "flare")
    part(flames, "Crown", root)


def thunder(root):
    def bolts(to):
        for angle in (-118, -60, 0, 60, 118):
            out, side = over(angle, 1), over(angle + 90, 1)
            line = [out * r + side * s + V((0, 0.22, 0)) for r, s in ((0.85, 0.10), (1.20, -0.10), (1.16, 0.12), (1.72, -0.04))]
            for k, (a, b) in enumerate(zip(line, line[1:])):
                wide = (0.10, 0.09, 0.08)[k]
                to.hull([a + side * wide, a - side * wide, a + V((0, 0.08, 0)), b + side * wide * (k < 2), b - side * wide * (k < 2), b + V((0, 0.04, 0))], "bolt")
    part(bolts, "Crown", root)


def ice(root):
    def spikes(to):
        for i, angle in enumerate(range(-126, 127, 36)):
            out, length = over(angle, 1), 0.5 if i % 2 else 0.85
            side, foot = over(angle + 90, 0.13 if i % 2 else 0.17), out * 0.84 + V((0, 0.24, 0))
            belly = foot + out * length * 0.4
            to.hull([foot + side * 0.7, foot - side * 0.7, foot + V((0, 0.1, 0)), belly + side, belly - side, belly + V((0, 0.16, 0)),
                     belly - V((0, 0.12, 0)), foot + out * length], lambda normal, at: "rime" if normal.dot(V((-0.4, -0.5, 0.8))) > 0.45 else "ice")
    part(spikes, "Crown", root)


# --- what stands in the way. The ground lies a metre below the root.

def pillar(root):
    """A column, broken off. Light of the embers has eaten into it."""
    def shaft(to):
        to.hull([(x, y, z) for z in (-1, -0.78) for x in (-0.98, 0.98) for y in (-0.98, 0.98)], "stone", "break", 0.03)
        to.hull(ring(-0.78, 0.92, 0.92, 12) + ring(-0.66, 0.92, 0.92, 12), "break")
        to.hull(ring(-0.66, 0.84, 0.84, 12) + ring(-0.54, 0.76, 0.76, 12), "stone")
        count = 24  # every other one lies deeper: its flutes
        around = [(math.cos(2 * math.pi * i / count), math.sin(2 * math.pi * i / count), 0.72 if i % 2 else 0.63) for i in range(count)]

        def top(x, y):
            """Where it broke."""
            return 2.6 + 0.9 * x + 0.5 * y + 0.12 * math.sin(9 * x + 4 * y)
        foot = [V((x * r, y * r, -0.54)) for x, y, r in around]
        for high, thin, tone in ((0.52, 1.0, "stone"), (0.58, 0.95, "shell"), (1.62, 0.985, "stone"), (1.68, 0.935, "shell"), (None, 0.95, "stone")):  # drums, with joints between them
            edge = [V((x * r * thin, y * r * thin, top(x * r, y * r) if high is None else min(high, top(x * r, y * r)))) for x, y, r in around]
            for i in range(count):
                k = (i + 1) % count
                to.quad(foot[i], foot[k], edge[k], edge[i], tone if i % 2 or tone == "shell" else "plate" if i % 4 == 0 else tone)
            foot = edge
        middle = V((0.05, 0, top(0.05, 0) - 0.16))
        for i in range(count):
            to.tri(foot[i], foot[(i + 1) % count], middle, "break")
        for z, turn in ((0.1, 0.4), (1.3, 2.2), (0.7, 4.1)):  # cracks that glow
            out = V((math.cos(turn), math.sin(turn), 0)) * 0.735
            side = V((-out.y, out.x, 0)) * 0.2
            m = V((0, 0, z)) + out
            way = [m - side, m + side * 0.5 + V((0, 0, 0.26)), m - side * 0.2 + V((0, 0, 0.48)), m + side * 0.4 + V((0, 0, 0.95))]
            for i, (a, b) in enumerate(zip(way, way[1:])):
                wide = side * (0.34, 0.42, 0.2)[i]
                to.quad(a - wide * 0.6, a + wide, b + wide * 0.6, b - wide * 0.5, "seam")
    part(shaft, "Shell", root)


def wreck(root):
    """A car that nobody fetched: it stands on flat tyres, and moss of light grows in one of its lamps."""
    along = (-1.66, -1.58, -1.42, -1.34, -1.18, -1.0, -0.82, -0.66, -0.58, 0.0, 0.56, 0.64, 0.80, 0.98, 1.16, 1.32, 1.40, 1.54, 1.62)

    def arch(x):
        """The lower edge of its sides runs round the wheels."""
        near = min(abs(x + 1.0), abs(x - 0.98))
        return -0.66 + math.sqrt(max(0, 0.43 ** 2 - near ** 2)) if near < 0.43 else -0.66

    def belt(x):
        """Bonnet, doors and boot from the side."""
        line = ((-1.66, -0.22), (-1.58, -0.10), (-0.82, 0.03), (-0.58, 0.06), (0.8, 0.10), (1.40, 0.07), (1.54, 0.03), (1.62, -0.10))
        for (a, low), (b, high) in zip(line, line[1:]):
            if x <= b:
                return low + (high - low) * (x - a) / (b - a)
        return line[-1][1]

    def half(x, z):
        """How wide it is there: rounded at its ends, and most so above the wheels."""
        return (0.82 - 0.20 * max(0, abs(x) - 1.36) - 0.9 * max(0, abs(x) - 1.52)) * (1 - 0.30 * max(0, z + 0.24) - 0.10 * max(0, -0.34 - z))

    def body(to):
        whole = Solid()

        def face(corners, tone, middle=(0, 0, -0.2)):
            corners = [V(corner) for corner in corners]
            normal = (corners[2] - corners[0]).cross(corners[3] - corners[1])
            if normal.length > 1e-6:
                whole.face(corners if normal.dot(sum(corners, V()) / len(corners) - V(middle)) > 0 else corners[::-1], tone)

        def sheet(rows, tone):
            """Between two rows of corners."""
            for i in range(len(rows[0]) - 1):
                face((rows[0][i], rows[0][i + 1], rows[1][i + 1], rows[1][i]), tone)

        def spot(x, y, row):
            z = (arch(x), max(arch(x), -0.50), max(arch(x), belt(x) - 0.11), belt(x))[row]
            return (x, y * half(x, z), z)

        for y in (-1, 1):
            for row, tone in enumerate(("lacquer_dark", "lacquer", "lacquer_lit")):
                sheet([[spot(x, y, row + k) for x in along] for k in (0, 1)], tone)
            for x in (-0.50, 0.28):  # doors, and their handles
                face([(x + d, y * (half(x, z) + 0.004), z) for d, z in ((0, -0.56), (0.02, -0.56), (0.02, 0.05), (0, 0.05))], "shell")
            for x in (0.10, 0.86):
                face([(x + d, y * 0.822, z) for d, z in ((0, -0.06), (0.13, -0.06), (0.13, -0.025), (0, -0.025))], "break")
            whole.hull([(-0.62 + d, y * w, 0.06 + z) for d in (0, 0.09) for w in (0.80, 0.96) for z in (0.02, 0.13)], "lacquer_dark")
        for rows, tone in ((along[:9], "lacquer_lit"), (along[13:], "lacquer_lit")):  # bonnet and boot, higher in the middle
            for near, far in ((-1, -0.55), (-0.55, 0.55), (0.55, 1)):
                sheet([[(x, y * half(x, belt(x)), belt(x) + 0.035 * (1 - abs(y))) for x in rows] for y in (near, far)], tone)
        for x, way in ((along[0], -1), (along[-1], 1)):
            sheet([[spot(x, y, row) for row in (0, 2, 3)] for y in (-1, 1)], "lacquer")
            whole.hull([(x + way * d, y * w, z) for d, w in ((-0.10, 0.80), (0.06, 0.70)) for y in (-1, 1) for z in (-0.60, -0.44)], "break")
            face([(x + way * 0.064, y, z) for y, z in ((-0.17, -0.57), (0.17, -0.57), (0.17, -0.47), (-0.17, -0.47))], "break")
        for y in (-0.30, 0.30):
            face([(-1.668, y - 0.30 + d, z) for d, z in ((0.06, -0.40), (0.54, -0.40), (0.54, -0.36), (0.06, -0.36))], "shell")
        for y in (-1, 1):  # lamps
            for size, out, tone in ((0.115, 1.672, "break"), (0.088, 1.678, "moss" if y > 0 else "plate")):
                face([(-out, y * 0.50 + size * math.cos(a), -0.30 + size * math.sin(a)) for a in (math.pi * i / 5 for i in range(10))], tone)
            face([(1.628, y * d, z) for d, z in ((0.36, -0.34), (0.60, -0.34), (0.60, -0.18), (0.36, -0.18))], "lacquer_dark")

        # Above the doors: panes in frames, and a roof that is higher in its middle.
        foot, roof = ((-0.66, 0.70), (1.12, 0.70)), ((-0.16, 0.55), (0.80, 0.55))

        def pane(a, b, c, d, frame=0.05):
            corners = [V(p) for p in (a, b, c, d)]
            middle = sum(corners, V()) / 4
            inner = [p + (middle - p).normalized() * frame * 1.5 for p in corners]
            for i in range(4):
                face((corners[i], corners[(i + 1) % 4], inner[(i + 1) % 4], inner[i]), "lacquer_lit", (0.3, 0, 0.2))
            face(inner, "shell", (0.3, 0, 0.2))
            face([inner[0].lerp(inner[1], k) + (middle - V((0.3, 0, 0.2))).normalized() * 0.004 if i < 2 else
                  inner[3].lerp(inner[2], k) + (middle - V((0.3, 0, 0.2))).normalized() * 0.004
                  for i, k in enumerate((0.16, 0.34, 0.56, 0.38))], "plate", (0.3, 0, 0.2))  # the evening in it
        low, high = 0.07, 0.60
        for (x, w), (u, v) in zip(foot, roof):
            pane((x, -w, low), (x, w, low), (u, v, high), (u, -v, high))
        for y in (-1, 1):
            post, over = 0.26, 0.30
            pane((-0.66, y * 0.70, low), (post, y * 0.72, low), (over, y * 0.56, high), (-0.16, y * 0.55, high), 0.04)
            pane((post, y * 0.72, low), (1.12, y * 0.70, low), (0.80, y * 0.55, high), (over, y * 0.56, high), 0.04)
        rim = [(-0.16, -0.55), (0.80, -0.55), (0.80, 0.55), (-0.16, 0.55)]
        for i in range(4):
            (a, b), (c, d) = rim[i], rim[(i + 1) % 4]
            face([(a, b, high), (c, d, high), (0.32 + (c - 0.32) * 0.8, d * 0.8, high + 0.05), (0.32 + (a - 0.32) * 0.8, b * 0.8, high + 0.05)], "lacquer")
        face([(0.32 + (a - 0.32) * 0.8, b * 0.8, high + 0.05) for a, b in rim], "lacquer_lit")
        whole.hull([(x, y, z) for x in (-1.5, 1.5) for y in (-0.60, 0.60) for z in (-0.62, -0.14)], "shell")
        to.add(whole, Matrix.Translation((0, 0, -0.09)) @ Matrix.Rotation(math.radians(-2.5), 4, "Y") @ Matrix.Rotation(math.radians(2), 4, "X"))

        for x in (-1.0, 0.98):
            for y in (-1, 1):
                tyre = [(math.cos(a) * 0.34, max(-0.27, math.sin(a) * 0.34)) for a in ((i + 0.5) * math.pi / 6 for i in range(12))]

                def ring_of(share, out):
                    return [V((x + u * share, y * out, -0.70 + w * share)) for u, w in tyre]
                outer, tread, rim_, hub = ring_of(1, 0.74), ring_of(0.94, 0.80), ring_of(0.62, 0.80), ring_of(0.56, 0.76)
                inner = ring_of(1, 0.56)
                for a, b, tone in ((inner, outer, "shell"), (outer, tread, "shell"), (tread, rim_, "plate"), (rim_, hub, "break")):
                    for i in range(12):
                        k = (i + 1) % 12
                        corners = (a[i], a[k], b[k], b[i])
                        to.face(corners if y < 0 else corners[::-1], tone)
                to.face(hub if y < 0 else hub[::-1], "break")
                cap = [V((x + 0.09 * math.cos(a), y * 0.785, -0.70 + 0.09 * math.sin(a))) for a in (math.pi * i / 3 for i in range(6))]
                to.face(cap if y < 0 else cap[::-1], "break")
    part(body, "Shell", root)


# --- the giant, 12 m from his feet to his horns. His joints lie 2.4 m above the ground he stands on.

LIFT = -2.4


def giant(root):
    def trunk(to):
        armoured(to, ring(4.4, 1.3, 0.9) + ring(5.6, 1.5, 1.1) + ring(7.4, 2.5, 1.5) + ring(8.9, 2.3, 1.4)
                + ring(9.4, 1.4, 1.0), 0.06)
        armoured(to, ring(3.4, 0.8, 0.7) + ring(4.6, 1.45, 1.0), 0.05, 62)
    part(trunk, "Trunk", root, (0, 0, LIFT))
    for name, x in (("LegRight", -1), ("LegLeft", 1)):
        def leg(to):
            armoured(to, [(x * w, d, z) for w, d, z in ((0.3, -0.8, 4.2), (1.6, -0.8, 4.3), (0.3, 0.8, 4.2), (1.6, 0.8, 4.3),
                                                   (0.6, -0.9, 2.3), (1.7, -0.9, 2.3), (0.6, 0.6, 2.3), (1.7, 0.6, 2.3))], 0.045)
            armoured(to, [(x * w, d, z) for w, d, z in ((0.6, -0.9, 2.2), (1.7, -0.9, 2.2), (0.6, 0.6, 2.2), (1.7, 0.6, 2.2),
                                                   (0.4, -1.7, 0), (1.9, -1.7, 0), (0.4, 0.8, 0), (1.9, 0.8, 0),
                                                   (1.15, -1.9, 0.5))], 0.045)
        part(leg, name, root, (0, 0, LIFT))

    def head(to):
        """A helmet, a brow over eyes that burn, and a jaw ahead of both."""
        to.hull([(-0.85, 0.6, 0.2), (0.85, 0.6, 0.2), (-0.95, -0.7, 0.3), (0.95, -0.7, 0.3), (-0.9, -0.95, 1.55), (0.9, -0.95, 1.55),
                 (-0.6, 0.6, 1.75), (0.6, 0.6, 1.75)], "shell")
        armoured(to, [(0, -1.85, 1.10), (-1.1, -1.0, 1.62), (1.1, -1.0, 1.62), (0, -1.5, 1.62), (0, -0.7, 2.1), (-0.9, 0.2, 1.7),
                 (0.9, 0.2, 1.7)], 0.045, 62)
        armoured(to, [(-0.42, -1.72, 0.10), (0.42, -1.72, 0.10), (0, -1.80, 0.62), (-1.0, -0.75, 0.62), (1.0, -0.75, 0.62), (-0.7, -0.6, -0.1),
                 (0.7, -0.6, -0.1)], 0.04, 50)
        for x in (1, -1):
            corners = [V((x * 0.10, -1.66, 0.80)), V((x * 0.88, -1.14, 1.30)), V((x * 0.94, -1.06, 1.00)), V((x * 0.34, -1.50, 0.74))]
            to.face(corners[::-1] if x > 0 else corners, "eye")
    part(head, "Head", root, (0, 0, LIFT + 9))
    part(lambda to: gem(to, (0, 0, 0), 0.62, 1.15, 0.45), "Heart", root, (0, -1.55, LIFT + 7.3))
    # Where his parts hang.
    node("arm_right", root, (-2.2, 0, LIFT + 8.6))
    node("arm_left", root, (2.2, 0, LIFT + 8.6))
    node("crown", root, (0, -0.7, LIFT + 10.6))


def arm(x):
    """From the shoulder on. x is -1 for the right one. It strikes by turning below its root, from which blows are told."""
    def build(root):
        swing = node("Swing", root)

        def upper(to):
            armoured(to, [(x * (w - 2.2), d, z - 8.6) for w, d, z in (
                (2.1, -1.3, 8.9), (2.1, 1.2, 8.9), (2.0, -1.0, 7.4), (2.0, 1.0, 7.4), (3.6, -1.5, 9.7), (3.6, 1.4, 9.7),
                (4.6, -1.1, 8.6), (4.6, 1.0, 8.6), (4.1, -1.0, 7.2), (4.1, 0.9, 7.2))], 0.06)
            horn(to, (x * 1.0, 0, 0.9), (x * 1.7, 0, 3.4), 0.5)
            armoured(to, [(x * (w - 2.2), d, z - 8.6) for w, d, z in (
                (3.0, -0.8, 7.4), (4.5, -0.8, 7.3), (3.0, 0.8, 7.4), (4.5, 0.8, 7.3), (3.4, -0.8, 5.2), (4.9, -0.8, 5.2),
                (3.4, 0.8, 5.2), (4.9, 0.8, 5.2))])
        part(upper, "Upper", swing)

        def fist(to):
            armoured(to, [(x * (w - 4.15), d, z - 5.1) for w, d, z in (
                (3.2, -1.0, 5.0), (5.1, -1.0, 5.0), (3.2, 1.0, 5.0), (5.1, 1.0, 5.0), (3.0, -1.4, 3.0), (5.2, -1.4, 3.0),
                (3.0, 1.1, 3.0), (5.2, 1.1, 3.0), (3.3, -1.2, 1.7), (4.8, -1.2, 1.7), (3.3, 0.8, 1.7), (4.8, 0.8, 1.7))], 0.06)
            for i in range(3):
                armoured(to, [(x * (w + 0.5 * i - 4.15), d, z - 5.1) for w, d, z in (
                    (3.3, -1.35, 1.8), (3.7, -1.35, 1.8), (3.3, -0.6, 1.8), (3.7, -0.6, 1.8), (3.45, -1.5, 0.9),
                    (3.6, -1.0, 0.75))], 0.03)
        part(fist, "Fist", swing, (x * 1.95, 0, -3.5))
        part(lambda to: gem(to, (0, 0, 0), 0.3, 0.5, 0.2), "Core", swing, (x * 1.5, -1.45, -0.3))
    return build


def crown(root):
    part(lambda to: to.hull(ring(-0.2, 0.95, 0.8, 8) + ring(0.3, 1.1, 0.95, 8) + ring(0.6, 0.7, 0.6, 8), "plate", "seam",
                            0.035), "Shell", root)
    part(lambda to: gem(to, (0, 0, 0), 0.2, 0.28, 0.2), "Core", root, (0, -1.1, 0.2))
    node("right", root, (-0.6, 0, 0.35))
    node("left", root, (0.6, 0, 0.35))


def horns(root):
    part(lambda to: horn(to, (0, 0, 0), (0, -0.35, 1.8), 0.3), "Shell", root)
    part(lambda to: to.diamond((0, 0, 0), 0.12, 0.2, "core"), "Core", root, (0, -0.32, 0.35))


ENEMIES = {**{build.__name__: ("sharedAssets/enemies", build) for build in (ball, blade, cannon, fire, thunder, ice)},
           "shield": ("ene1_004", shield), "nest": ("ene1_010", nest), "thorn": ("ene1_005", thorn),
           "mortar": ("ene1_007", mortar), "golden": ("ene1_050", golden), "rival": ("ene1_020", rival),
           "colony": ("battleAssets", colony), "pillar": ("ene1_911", pillar), "wreck": ("ene1_912", wreck), "giant": ("ene1_101", giant),
           "arm_right": ("ene1_102", arm(-1)), "arm_left": ("ene1_103", arm(1)), "crown": ("ene1_104", crown),
           "horn": ("ene1_105", horns)}

if __name__ == "__main__":
    wanted = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else ENEMIES
    for name in wanted:
        begin()
        colours()
        folder, build = ENEMIES[name]
        build(node("root", node(name)))
        save(folder, name)
