"""Makes the models of all enemies:

    blender -b -t 1 --factory-startup -P content/enemies/make.py [-- NAME …]

with Debian's blender. The same script always gives the same bytes. An ember is black shells round a core of light, and
light stands in each sharp edge. All look along -y here, which is ahead in the game."""
import math
import os
import sys

sys.path.insert(0, os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "stages"))

import bmesh  # noqa: E402
from mathutils import Vector as V  # noqa: E402

from solid import Solid, begin, node, paint, ring, save  # noqa: E402

TOON = "Mirel/Mirel_Toon_Line_01_Light"
BRIGHT = {"_ShadeColor": [1.0, 1.0, 1.0, 1.0], "_LineWidth": 0.0}


def colours():
    paint("shell", "#221a3b", TOON, _ShadeColor=[0.62, 0.56, 0.86, 1.0], _LineWidth=0.0)
    paint("plate", "#352a57", TOON, _ShadeColor=[0.62, 0.56, 0.86, 1.0], _LineWidth=0.0)
    paint("top", "#4d3f78", TOON, _ShadeColor=[0.7, 0.62, 0.9, 1.0], _LineWidth=0.0)
    paint("seam", "#ff7a3a", TOON, **BRIGHT)
    paint("core", "#fff2d0", TOON, **BRIGHT)
    paint("eye", "#ffd76e", TOON, **BRIGHT)


def giants(normal, at):
    """Whatever looks up has the evening's light on it, what looks down lies in the dark."""
    return "top" if normal.z > 0.3 else "plate" if normal.z > -0.02 and normal.y < 0 else "shell"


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

def ball(root):
    def shell(to):  # twelve plates, with light in the gaps
        mesh = bmesh.new()
        bmesh.ops.create_icosphere(mesh, subdivisions=1, radius=1)
        for corner in mesh.verts:
            out = corner.co.normalized()
            around = [face.calc_center_median().normalized() for face in corner.link_faces]
            inner = [(out + (way - out) * 0.92) * 0.54 for way in around]
            outer = [(out + (way - out) * 0.66) * 0.7 for way in around]
            to.hull(outer + inner, lambda normal, at: "shell" if normal.dot(out) > 0.9 else
                    None if normal.dot(out) < 0 else "seam")
        mesh.free()
    part(shell, "Shell", root)
    part(lambda to: to.hull([v for z, r, phase in ((-0.3, 0.36, 0), (0.3, 0.36, 0.5)) for v in ring(z, r, r, 5, phase)]
                            + [(0, 0, 0.5), (0, 0, -0.5)], "core"), "Core", root)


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
    part(lambda to: to.diamond((0, 0, 0), 0.2, 0.26, "core", 0.34), "Core", root, (0, -0.3, 0.16))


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


# --- the giant, 12 m from his feet to his horns. His joints lie 2.4 m above the ground he stands on.

LIFT = -2.4


def giant(root):
    def trunk(to):
        to.hull(ring(4.4, 1.3, 0.9) + ring(5.6, 1.5, 1.1) + ring(7.4, 2.5, 1.5) + ring(8.9, 2.3, 1.4)
                + ring(9.4, 1.4, 1.0), giants, "seam", 0.06)
        to.hull(ring(3.4, 0.8, 0.7) + ring(4.6, 1.45, 1.0) + ring(4.9, 1.3, 0.9), giants, "seam")
    part(trunk, "Trunk", root, (0, 0, LIFT))
    for name, x in (("LegRight", -1), ("LegLeft", 1)):
        def leg(to):
            to.hull([(x * w, d, z) for w, d, z in ((0.3, -0.8, 4.2), (1.6, -0.8, 4.3), (0.3, 0.8, 4.2), (1.6, 0.8, 4.3),
                                                   (0.6, -0.9, 2.3), (1.7, -0.9, 2.3), (0.6, 0.6, 2.3), (1.7, 0.6, 2.3))],
                    giants, "seam", 0.045)
            to.hull([(x * w, d, z) for w, d, z in ((0.6, -0.9, 2.2), (1.7, -0.9, 2.2), (0.6, 0.6, 2.2), (1.7, 0.6, 2.2),
                                                   (0.4, -1.7, 0), (1.9, -1.7, 0), (0.4, 0.8, 0), (1.9, 0.8, 0),
                                                   (1.15, -1.9, 0.5))], giants, "seam", 0.045)
        part(leg, name, root, (0, 0, LIFT))

    def head(to):
        to.hull([(-0.95, -1.1, 0.2), (0.95, -1.1, 0.2), (-0.8, 0.7, 0.3), (0.8, 0.7, 0.3), (-0.9, -1.45, 1.2),
                 (0.9, -1.45, 1.2), (0, -1.75, 0.55), (-0.6, 0.5, 1.6), (0.6, 0.5, 1.6), (0, -1.1, 2.0)], giants, "seam",
                0.045)
        for x in (1, -1):
            eye = [V((x * 0.22, -1.74, 0.98)), V((x * 0.78, -1.54, 1.22)), V((x * 0.7, -1.58, 0.9))]
            to.tri(*eye, "eye")
            to.tri(*reversed(eye), "eye")
    part(head, "Head", root, (0, 0, LIFT + 9))
    part(lambda to: to.diamond((0, 0, 0), 0.62, 1.15, "core", 0.45), "Heart", root, (0, -1.55, LIFT + 7.3))
    # Where his parts hang.
    node("arm_right", root, (-2.2, 0, LIFT + 8.6))
    node("arm_left", root, (2.2, 0, LIFT + 8.6))
    node("crown", root, (0, -0.7, LIFT + 10.6))


def arm(x):
    """From the shoulder on. x is -1 for the right one. It strikes by turning below its root, from which blows are told."""
    def build(root):
        swing = node("Swing", root)

        def upper(to):
            to.hull([(x * (w - 2.2), d, z - 8.6) for w, d, z in (
                (2.1, -1.3, 8.9), (2.1, 1.2, 8.9), (2.0, -1.0, 7.4), (2.0, 1.0, 7.4), (3.6, -1.5, 9.7), (3.6, 1.4, 9.7),
                (4.6, -1.1, 8.6), (4.6, 1.0, 8.6), (4.1, -1.0, 7.2), (4.1, 0.9, 7.2))], giants, "seam", 0.06)
            horn(to, (x * 1.0, 0, 0.9), (x * 1.7, 0, 3.4), 0.5)
            to.hull([(x * (w - 2.2), d, z - 8.6) for w, d, z in (
                (3.0, -0.8, 7.4), (4.5, -0.8, 7.3), (3.0, 0.8, 7.4), (4.5, 0.8, 7.3), (3.4, -0.8, 5.2), (4.9, -0.8, 5.2),
                (3.4, 0.8, 5.2), (4.9, 0.8, 5.2))], giants, "seam")
        part(upper, "Upper", swing)

        def fist(to):
            to.hull([(x * (w - 4.15), d, z - 5.1) for w, d, z in (
                (3.2, -1.0, 5.0), (5.1, -1.0, 5.0), (3.2, 1.0, 5.0), (5.1, 1.0, 5.0), (3.0, -1.4, 3.0), (5.2, -1.4, 3.0),
                (3.0, 1.1, 3.0), (5.2, 1.1, 3.0), (3.3, -1.2, 1.7), (4.8, -1.2, 1.7), (3.3, 0.8, 1.7), (4.8, 0.8, 1.7))],
                    giants, "seam", 0.06)
            for i in range(3):
                to.hull([(x * (w + 0.5 * i - 4.15), d, z - 5.1) for w, d, z in (
                    (3.3, -1.35, 1.8), (3.7, -1.35, 1.8), (3.3, -0.6, 1.8), (3.7, -0.6, 1.8), (3.45, -1.5, 0.9),
                    (3.6, -1.0, 0.75))], giants, "seam", 0.03)
        part(fist, "Fist", swing, (x * 1.95, 0, -3.5))
        part(lambda to: to.diamond((0, 0, 0), 0.3, 0.5, "core", 0.2), "Core", swing, (x * 1.5, -1.45, -0.3))
    return build


def crown(root):
    part(lambda to: to.hull(ring(-0.2, 0.95, 0.8, 8) + ring(0.3, 1.1, 0.95, 8) + ring(0.6, 0.7, 0.6, 8), "plate", "seam",
                            0.035), "Shell", root)
    part(lambda to: to.diamond((0, 0, 0), 0.22, 0.3, "core"), "Core", root, (0, -1.0, 0.25))
    node("right", root, (-0.6, 0, 0.35))
    node("left", root, (0.6, 0, 0.35))


def horns(root):
    part(lambda to: horn(to, (0, 0, 0), (0, -0.35, 1.8), 0.3), "Shell", root)
    part(lambda to: to.diamond((0, 0, 0), 0.12, 0.2, "core"), "Core", root, (0, -0.32, 0.35))


ENEMIES = {"ball": ("ene1_001", ball), "blade": ("ene1_002", blade), "cannon": ("ene1_003", cannon),
           "shield": ("ene1_004", shield), "nest": ("ene1_010", nest), "giant": ("ene1_101", giant),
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
