"""Bodies and costumes: closed tubes that overlap, so that nothing opens where a joint bends."""
import math

from mathutils import Vector as V

from shapes import Part, mix, read, step
from skeleton import JOINTS

HIP, WAIST, BUST, NECK, HEAD = "Body_1_hip", "Body_2_waist", "Body_3_bust", "Body_4_neck", "Body_5_head"
SHOULDER, ARM, FOREARM, HAND = "Arm_L_1_shoulder", "Arm_L_2_arm", "Arm_L_3_forearm", "Arm_L_4_hand"
THIGH, SHIN, FOOT = "Leg_L_1_thigh", "Leg_L_2_shin", "Leg_L_3_foot"
S, E, W = (V(JOINTS[name][1]) for name in (ARM, FOREARM, HAND))
KNEE = JOINTS[SHIN][1][2]

# z, half width, ahead, behind
TORSO = [(0.735, 0.060, 0.052, 0.058), (0.760, 0.098, 0.074, 0.080), (0.795, 0.1155, 0.083, 0.092),
         (0.835, 0.1120, 0.080, 0.086), (0.880, 0.0930, 0.070, 0.070), (0.925, 0.0800, 0.063, 0.060),
         (0.970, 0.0800, 0.064, 0.060), (1.020, 0.0870, 0.076, 0.064), (1.065, 0.0945, 0.090, 0.067),
         (1.105, 0.0970, 0.083, 0.068), (1.145, 0.0940, 0.065, 0.062), (1.178, 0.0780, 0.052, 0.053),
         (1.200, 0.0520, 0.042, 0.044), (1.212, 0.0380, 0.036, 0.038)]
# z, half width, ahead, behind, how far out and back its middle is
LEG = [(0.800, 0.0560, 0.064, 0.066, 0.0600, 0.000), (0.750, 0.0640, 0.068, 0.070, 0.0650, 0.000),
       (0.680, 0.0625, 0.065, 0.064, 0.0665, -0.001), (0.600, 0.0560, 0.059, 0.056, 0.0680, -0.002),
       (0.520, 0.0490, 0.053, 0.049, 0.0690, -0.004), (0.435, 0.0430, 0.047, 0.043, 0.0700, -0.004),
       (0.370, 0.0425, 0.043, 0.048, 0.0710, 0.001), (0.300, 0.0430, 0.040, 0.050, 0.0720, 0.004),
       (0.210, 0.0355, 0.035, 0.041, 0.0735, 0.008), (0.130, 0.0280, 0.030, 0.032, 0.0740, 0.010),
       (0.085, 0.0270, 0.030, 0.032, 0.0740, 0.010)]
# share of the way from the shoulder, 0, by the elbow, 1, to the wrist, 2; half width, half depth
ARMS = [(0.00, 0.0385, 0.0400), (0.20, 0.0330, 0.0350), (0.50, 0.0295, 0.0310), (0.80, 0.0275, 0.0285),
        (1.00, 0.0265, 0.0275), (1.25, 0.0270, 0.0290), (1.60, 0.0225, 0.0250), (2.00, 0.0165, 0.0210)]


def trunk(z):
    """The joints of the torso at a height."""
    for low, high, a, b in ((0.86, 0.93, HIP, WAIST), (0.97, 1.05, WAIST, BUST), (1.185, 1.215, BUST, NECK)):
        if z < high:
            return mix(a, b, step(low, high, z))
    return {NECK: 1}


def torso_ring(z, grow=0.0, ahead=0.0):
    width, front, back = read(TORSO, z)
    return ((0, 0.002, z), width + grow, (front + grow + ahead, back + grow), trunk(z), (0, 0, 1))


def torso(part, low, high, look, grow=0.0, count=10, around=20, ends=(0.1, 0.1)):
    part.tube([torso_ring(low + (high - low) * i / count, grow) for i in range(count + 1)], look, around, 1, ends=ends)


def leg_joints(z):
    if z > 0.6:
        return mix(HIP, THIGH, step(0.815, 0.725, z))
    if z > 0.25:
        return mix(THIGH, SHIN, step(KNEE + 0.045, KNEE - 0.045, z))
    return mix(SHIN, FOOT, step(0.115, 0.065, z))


def leg_ring(z, grow=0.0):
    width, front, back, x, y = read(LEG, z)
    return ((x, y, z), width + grow, (front + grow, back + grow), leg_joints(z), (0, 0, -1))


def leg(part, high, low, look, grow=0.0, around=16, ends=(0.05, 0.05), flare=0.0):
    count = max(2, round((high - low) / (0.038 if part.fine == 2 else 0.055)))
    rings = []
    for i in range(count + 1):
        ring = leg_ring(high + (low - high) * i / count, grow + flare * (1 - i / count) ** 3)
        rings.append(ring)
    part.tube(rings, look, around, 1, ends=ends)


def arm_place(t):
    return S.lerp(E, t) if t < 1 else E.lerp(W, t - 1)


def arm_joints(t):
    if t < 0.5:
        return mix(SHOULDER, ARM, step(-0.22, 0.2, t))
    if t < 1.5:
        return mix(ARM, FOREARM, step(0.84, 1.16, t))
    return mix(FOREARM, HAND, step(1.88, 2.08, t))


def arm_way(t):
    return ((E - S).normalized().lerp((W - E).normalized(), step(0.8, 1.2, t))).normalized()


ELBOW = (0.79, 0.86, 0.92, 0.97, 1.03, 1.08, 1.14, 1.21)
INSIDE = [((0.046, 0.004, 1.142), 0.024, 0.030, {BUST: 0.6, SHOULDER: 0.4}, (1, 0, 0.05)),  # of the torso
          ((0.070, 0.003, 1.1465), 0.029, 0.0345, {SHOULDER: 1}, (1, 0, -0.08)),
          ((0.090, 0.002, 1.1460), 0.0325, 0.0370, mix(SHOULDER, ARM, 0.3), (1, 0, -0.42)),
          ((0.106, 0.002, 1.1385), 0.0340, 0.0375, mix(SHOULDER, ARM, 0.7), (0.88, 0, -0.72))]


def arm(part, start, end, look, grow=0.0, around=12, ends=(0.05, 0.05), flare=0.0, puff=0.0):
    """From a share of the way to another; a start of None lies within the torso."""
    rings = []
    if start is None:
        rings = [(p, w + grow + puff * 0.3 * i, d + grow + puff * 0.3 * i, j, way)
                 for i, (p, w, d, j, way) in enumerate(INSIDE)]
        start = 0.14
    count = max(2, round((end - start) / (0.17 if part.fine == 2 else 0.24)))
    places = [i / count for i in range(count + 1)]
    if part.fine == 2:  # the same rings at the elbow for skin and sleeves, close enough for a round one
        places = [s for s in places if s in (0, 1) or abs(start + (end - start) * s - 1) > 0.25]
        places = sorted(places + [(t - start) / (end - start) for t in ELBOW if start + 0.04 < t < end - 0.04])
    for s in places:
        t = start + (end - start) * s
        width, depth = read(ARMS, max(0, t))
        more = grow + flare * s ** 2 + puff * math.cos(math.pi / 2 * s)
        rings.append((arm_place(t), width + more, depth + more, arm_joints(t), arm_way(t)))
    if look == "skin" and end == 2 and part.fine == 2:  # goes on as the hand
        ends = (ends[0], None)
    part.tube(rings, look, around, 1, ends=ends)


def hand(part, look, fine, grow=0.0):
    """Open at home, a grip in battle."""
    way = (V(JOINTS["wep_L"][1]) - W).normalized()
    across = V((0, -1, 0))
    across = (across - way * across.dot(way)).normalized()
    out = way.cross(across).normalized()  # the back of the hand
    if out.x < 0:
        out = -out
    joint = {HAND: 1}

    def at(a, b, c):
        return W + way * a + across * b + out * c
    front = tuple(across)
    isBare = look == "skin" and fine == 2
    if isBare:  # as the arm ends, so that no line runs round a bare wrist
        wrist = [(at(-0.012, 0, 0), 0.0160, 0.0204, arm_joints(1.94), way),
                 (at(0, 0, 0), 0.0164, 0.0209, arm_joints(2), way), (at(0.010, 0, 0.001), 0.0149, 0.0208, arm_joints(2.05), way)]
    else:
        wrist = [(at(-0.012, 0, 0), 0.0163 + grow, 0.0206 + grow, mix(FOREARM, HAND, 0.5), way),
                 (at(0.008, 0, 0.001), 0.0142 + grow, 0.0204 + grow, joint, way)]
    part.tube([*wrist,
               (at(0.028, 0, 0.002), 0.0122 + grow, 0.0235 + grow, joint, way),
               (at(0.048, -0.001, 0.001), 0.0095 + grow, 0.0225 + grow, joint, way)], look, 12, 2, front,
              ends=(None if isBare else 0.2, 0.5))
    if fine == 1:  # round the hilt at 0.062, or a gun's grip below it
        for b in (0.0165, 0.0057, -0.0052, -0.0155):
            r = 0.0061 - 0.0005 * (b < -0.01) + grow
            part.tube([(at(0.044, b, 0.0020), r, r, joint), (at(0.058, b, 0.0115), r * 1.08, r, joint), (at(0.077, b, 0.0060), r * 1.05, r, joint),
                       (at(0.080, b, -0.0140), r, r, joint), (at(0.064, b, -0.0260), r, r, joint), (at(0.048, b, -0.0190), r * 0.85, r * 0.85, joint)],
                      look, 8, 1, front, ends=(0.2, 0.5))
        part.tube([(at(0.0625, -0.0200, -0.007), 0.0125, 0.0150, joint), (at(0.0625, 0.0210, -0.007), 0.0125, 0.0150, joint)],
                  look, 8, 1, tuple(out), ends=(0.1, 0.1))  # nobody looks through an empty fist
        r = 0.0068 + grow
        part.tube([(at(0.006, 0.013, -0.003), r * 1.1, r * 1.2, joint), (at(0.024, 0.0260, -0.014), r * 1.1, r * 1.1, joint),
                   (at(0.044, 0.0230, -0.029), r, r, joint), (at(0.060, 0.0080, -0.0345), r * 0.85, r * 0.8, joint)], look,
                  8, 1, tuple(out), ends=(0.2, 0.7))
        return
    for i, (b, length) in enumerate(((0.0165, 0.90), (0.0057, 1.0), (-0.0052, 0.95), (-0.0155, 0.78))):
        r = 0.0062 - 0.0005 * (i == 3) + grow
        a = 0.046 - 0.002 * abs(i - 1.2)
        curl = 0.25 + 0.12 * i
        part.tube([(at(a, b, 0.001), r, r, joint), (at(a + 0.018 * length, b, -0.001 - 0.001 * i), r * 1.04, r, joint),
                   (at(a + 0.034 * length, b, -0.006 - 0.006 * curl), r * 0.95, r, joint),
                   (at(a + 0.045 * length, b, -0.014 - 0.010 * curl), r * 0.8, r * 0.85, joint)], look, 8, 1,
                  front, ends=(0.2, 0.7))
    r = 0.0068 + grow
    part.tube([(at(0.006, 0.013, -0.003), r * 1.1, r * 1.2, joint), (at(0.022, 0.0265, -0.011), r * 1.1, r * 1.1, joint),
               (at(0.036, 0.0290, -0.019), r, r, joint), (at(0.048, 0.0265, -0.025), r * 0.8, r * 0.8, joint)], look,
              8, 1, tuple(out), ends=(0.2, 0.7))


def neck(part):
    part.tube([((0, 0.012, 1.170), 0.036, 0.034, {BUST: 1}, (0, 0, 1)),
               ((0, 0.011, 1.198), 0.0295, 0.030, mix(BUST, NECK, 0.6), (0, 0, 1)),
               ((0, 0.008, 1.222), 0.0275, 0.028, {NECK: 1}, (0, 0, 1)),
               ((0, 0.004, 1.250), 0.0285, 0.029, mix(NECK, HEAD, 0.6), (0, 0, 1)),
               ((0, 0.003, 1.285), 0.0330, 0.033, {HEAD: 1}, (0, 0, 1))], "skin", 14, 2)


def shoe(part, look, sole, high=0.10, grow=0.0, heel=0.0):
    """A round toe on a sole of its own."""
    x, y = 0.074, 0.008

    def ring(z, width, front, back, forward=0.0):
        return ((x, y - forward, z), width + grow, (front + grow, back + grow), leg_joints(z - 0.02), (0, 0, -1))
    rings = [ring(high, 0.0310, 0.034, 0.035), ring(min(high - 0.012, 0.082), 0.0325, 0.038, 0.036),
             ring(0.062, 0.0355, 0.058, 0.0385), ring(0.044, 0.0390, 0.085, 0.0405), ring(0.026, 0.0410, 0.098, 0.042),
             ring(0.012, 0.0410, 0.100, 0.0425)]
    part.tube(rings, look, 18, 1, ends=(0.02, 0.02), square=0.92)
    part.tube([ring(0.0165, 0.0400, 0.099, 0.0415), ring(0.0145, 0.0435, 0.1030, 0.0455),
               ring(0.0030, 0.0435, 0.1025, 0.0455), ring(0.0, 0.0410, 0.0995, 0.0430)], sole, 18, 1, ends=(0, 0),
              square=0.92)
    if heel:
        part.tube([ring(0.020, 0.030, 0.0, 0.044), ring(0.0, 0.028, 0.0, 0.043)], sole, 10, 1, ends=(0, 0))


def skirt(girl, fine, look="accent", trim="suit", high=0.925, low=0.690, wide=0.178, pleats=16):
    """A closed shell with knife pleats. It follows the thighs where they would come through."""
    part = Part(fine)
    around = pleats * 3 if fine == 2 else pleats * 2
    levels = 9 if fine == 2 else 5
    hem = 0.86  # from here on down runs the trim

    def joints(a, t):
        side, ahead = math.cos(a), -math.sin(a)
        follow = 0.62 * step(0.15, 1.0, t) * (0.75 + 0.25 * max(0, ahead))
        left = follow * step(-0.35, 0.55, side)
        right = follow * step(-0.35, 0.55, -side)
        total = left + right
        if total > 0.8:
            left, right = left * 0.8 / total, right * 0.8 / total
        hip = 1 - left - right
        waist = hip * step(0.25, 0.0, t) * 0.45
        return {HIP: hip - waist, WAIST: waist, THIGH: left, "Leg_R_1_thigh": right}

    def place(i, t, inner):
        a = 2 * math.pi * i / around
        z = high + (low - high) * t
        base = read(TORSO, max(z, 0.80))
        flare = t ** 0.8
        width = base[0] * (1 - flare) + wide * flare + 0.008
        depth = (base[1] if math.sin(a) < 0 else base[2]) * (1 - flare) + (wide * 0.90) * flare + 0.008
        phase = (i % (around // pleats)) / (around // pleats)
        fold = (0.5 - phase) * 0.095 * t ** 0.7
        k = 1 + fold - inner * 0.035
        return V((math.cos(a) * width * k, 0.002 + math.sin(a) * depth * k, z))

    ts = [k / levels for k in range(levels + 1)]
    ts = sorted(set(ts + [hem]))
    points, weights, groups = [], [], {}
    rows = [(t, 0) for t in ts] + [(t, 1) for t in reversed(ts)]
    for t, inner in rows:
        for i in range(around):
            points.append(place(i, t, inner))
            weights.append(joints(2 * math.pi * i / around, t))
    for j in range(len(rows)):
        for i in range(around):
            a, b = j * around + i, j * around + (i + 1) % around
            c = (j + 1) % len(rows) * around
            face = (a, c + i, c + (i + 1) % around, b)
            at = min(rows[j][0], rows[(j + 1) % len(rows)][0])
            name = trim if at >= hem - 1e-6 else look
            if i % (around // pleats) == around // pleats - 1:
                name += "_dark"  # in the fold
            groups.setdefault(name, []).append(face)
    first = part.add(points, weights, [], look)
    for name, faces in groups.items():
        part.faces += [tuple(first + i for i in face) for face in faces]
        part.looks += [part.look(name)] * len(faces)
    return part


def ribbon(part, place, size, look, joint=BUST, knot=None, out=(0, -1, 0), tails=True):
    """A bow: two loops, a knot and two tails."""
    c, o = V(place), V(out).normalized()
    for side in (1, -1):
        x = V((side, 0, 0)) if abs(o.x) < 0.9 else V((0, side, 0))
        part.tube([(c + x * 0.10 * size, 0.10 * size, 0.06 * size, joint, x),
                   (c + x * 0.45 * size + V((0, 0, 0.10 * size)), 0.28 * size, 0.10 * size, joint, x),
                   (c + x * 0.85 * size + V((0, 0, 0.14 * size)), 0.36 * size, 0.11 * size, joint, x),
                   (c + x * 1.02 * size + V((0, 0, 0.12 * size)), 0.22 * size, 0.06 * size, joint, x)], look, 10, 2,
                  tuple(o), ends=(0.1, 0.2))
        if tails:
            part.tube([(c + x * 0.06 * size, 0.10 * size, 0.05 * size, joint),
                       (c + x * 0.26 * size - V((0, 0, 0.55 * size)) + o * 0.03 * size, 0.15 * size, 0.04 * size, joint),
                       (c + x * 0.42 * size - V((0, 0, 1.10 * size)) - o * 0.02 * size, 0.20 * size, 0.03 * size, joint)],
                      look, 8, 2, tuple(o), ends=(0.1, 0.05))
    part.ball(c + o * 0.03 * size, (0.17 * size, 0.13 * size, 0.18 * size), joint, knot or look)
