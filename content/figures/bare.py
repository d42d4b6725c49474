"""Neck, chest and arms as one skin, for dresses that leave the shoulders bare."""
import math

import bmesh
import bpy
from mathutils import Matrix, Vector as V
from mathutils.bvhtree import BVHTree
from mathutils.kdtree import KDTree

from body import S, arm, arm_place, arm_way, neck, torso, torso_ring
from shapes import Part, step

CUT = 0.42  # share of the upper arm that belongs to the chest's skin
LIFT = 50  # degrees: the skin is made with her arms away from her sides, or it would tear at the armpits


def lift(joints):
    """What lifting her arms does to a place with these joints."""
    whole = Matrix.Identity(4) * (1 - sum(w for name, w in joints.items() if is_lifted(name)))
    for side, mark in ((1, "_L_"), (-1, "_R_")):
        share = sum(w for name, w in joints.items() if is_lifted(name) and mark in name)
        if share:
            at = Matrix.Translation((S.x * side, S.y, S.z))
            whole += at @ Matrix.Rotation(math.radians(-LIFT * side), 4, "Y") @ at.inverted() * share
    return whole


def is_lifted(joint):
    return joint.startswith("Arm_") and "shoulder" not in joint


def melted(made, size):
    """One surface of even squares about closed shapes that may overlap; they are gone then."""
    remesh = made.modifiers.new("remesh", "REMESH")
    remesh.mode, remesh.voxel_size = "VOXEL", size
    net = bmesh.new()
    net.from_object(made, bpy.context.evaluated_depsgraph_get())
    mesh = made.data
    bpy.data.objects.remove(made)
    bpy.data.meshes.remove(mesh)
    return net


def fill(net, rounds):
    """Only hollows are smoothed, so that nothing gets thinner."""
    for _ in range(rounds):
        net.normal_update()
        moves = []
        for v in net.verts:
            to = sum((e.other_vert(v).co for e in v.link_edges), V()) / len(v.link_edges) - v.co
            # an armpit stays one
            moves.append(v.normal * max(0, to.dot(v.normal)) * (0.3 + 0.7 * step(1.120, 1.150, v.co.z)))
        for v, move in zip(net.verts, moves):
            v.co += move
    for _ in range(4):
        bmesh.ops.smooth_vert(net, verts=net.verts, factor=0.5, use_axis_x=True, use_axis_y=True, use_axis_z=True)


def blended(net, shapes, rounds=40):
    """The joints of the shapes, going over into each other."""
    tree = KDTree(len(shapes.points))
    for i, p in enumerate(shapes.points):
        tree.insert(p, i)
    tree.balance()
    net.verts.index_update()
    joints = [shapes.joints[tree.find(v.co)[1]] for v in net.verts]
    around = [[e.other_vert(v).index for e in v.link_edges] for v in net.verts]
    for _ in range(rounds):
        after = []
        for i, others in enumerate(around):
            sums = {name: weight * 0.5 for name, weight in joints[i].items()}
            for other in others:
                for name, weight in joints[other].items():
                    sums[name] = sums.get(name, 0) + weight * 0.5 / len(others)
            after.append(sums)
        joints = after
    return joints


def between(joints, found):
    """What lies among these, the nearer the more."""
    shares = [max(1e-6, 1 - (distance / (found[-1][2] + 1e-6)) ** 2) for _, _, distance in found]
    sums = {}
    for (_, i, _), share in zip(found, shares):
        for name, weight in joints[i].items():
            sums[name] = sums.get(name, 0) + weight * share / sum(shares)
    most = sorted(sums.items(), key=lambda entry: -entry[1])[:4]  # a mesh keeps no more
    whole = sum(weight for _, weight in most)
    rest = {name: round(weight / whole * 256) / 256 for name, weight in most[1:]}  # even numbers pack well
    return {most[0][0]: 1 - sum(rest.values()), **{name: weight for name, weight in rest.items() if weight}}


def sew(part, one, other, place, way):
    """Closes the gap between two rings of points around a limb, which may differ in their number."""
    front = V((0, -1, 0))
    side = way.cross(front).normalized()

    def turn(i):
        p = part.points[i] - place
        return math.atan2(p.dot(front), p.dot(side)) % (2 * math.pi)
    a, b = (sorted(((turn(i), i) for i in ring)) for ring in (one, other))
    a, b = (ring + [(ring[0][0] + 2 * math.pi, ring[0][1])] for ring in (a, b))
    i = j = 0
    while i < len(a) - 1 or j < len(b) - 1:
        if j == len(b) - 1 or (i < len(a) - 1 and a[i + 1][0] < b[j + 1][0]):
            part.faces.append((a[i][1], b[j][1], a[i + 1][1]))
            i += 1
        else:
            part.faces.append((a[i][1], b[j][1], b[j + 1][1]))
            j += 1
        part.looks.append(part.look("skin"))


def thinned(net, size):
    """The same surface with fewer points."""
    mesh, surface = bpy.data.meshes.new("thin"), BVHTree.FromBMesh(net)
    net.to_mesh(mesh)
    net.free()
    thin = bpy.data.objects.new("thin", mesh)
    bpy.context.scene.collection.objects.link(thin)
    net = melted(thin, size)
    for _ in range(4):
        bmesh.ops.smooth_vert(net, verts=net.verts, factor=0.5, use_axis_x=True, use_axis_y=True, use_axis_z=True)
        for v in net.verts:
            v.co = surface.find_nearest(v.co)[0]
    return net


def even(p):
    """To the tenth of a millimetre or so, in numbers that pack well."""
    return V([round(c * 8192) / 8192 for c in p])


def bare_shoulders(part, cloth, reach=2.0):
    """Everything above the edge of her dress, and both arms to a share of their way."""
    shapes = Part(2)
    torso(shapes, 1.050, 1.206, "skin", 0.0, 16, 32)
    neck(shapes)
    since = len(shapes.points)
    arm(shapes, None, 0.8, "skin", around=20)
    shapes.mirrored(since)
    shapes.points = [lift(joints) @ p for p, joints in zip(shapes.points, shapes.joints)]
    net = melted(shapes.make("shapes"), 0.005)
    fill(net, 60)
    joints = blended(net, shapes)
    places = KDTree(len(net.verts))
    for i, v in enumerate(net.verts):
        places.insert(v.co, i)
    places.balance()
    net = thinned(net, 0.0110)

    ends = []
    for side, joint in ((1, "Arm_L_2_arm"), (-1, "Arm_R_2_arm")):
        place, way = (V((v.x * side, v.y, v.z)) for v in (arm_place(CUT), arm_way(CUT)))
        lifted = lift({joint: 1})
        bmesh.ops.bisect_plane(net, geom=net.verts[:] + net.edges[:] + net.faces[:], dist=1e-4, plane_co=lifted @ place,
                               plane_no=lifted.to_3x3() @ way, clear_outer=True)
        ends.append((place, way, [v for v in net.verts if abs((v.co - lifted @ place).dot(lifted.to_3x3() @ way)) < 1e-4]))

    def hidden(face):  # below the dress, and staying there when she lifts an arm
        p = face.calc_center_median()
        return p.z < cloth - 0.008 and sum(w for name, w in joints[places.find(p)[1]].items() if is_lifted(name)) < 0.06
    bmesh.ops.delete(net, geom=[f for f in net.faces if hidden(f)], context="FACES")
    net.verts.index_update()
    own = [between(joints, places.find_n(v.co, 16)) for v in net.verts]
    first = part.add([even(lift(j).inverted() @ v.co) for v, j in zip(net.verts, own)], own, [tuple(v.index for v in f.verts) for f in net.faces], "skin")
    rims = [[first + v.index for v in rim] for _, _, rim in ends]
    net.free()

    since = len(part.points)
    arm(part, CUT + 0.07, reach, "skin", ends=(None, 0.05))
    count = len(part.points) - since
    part.mirrored(since)
    for (place, way, _), rim, begin in zip(ends, rims, (since, since + count)):
        sew(part, rim, range(begin, begin + 12), place, way)
