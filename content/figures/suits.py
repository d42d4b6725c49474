"""Something large on each girl's battle suit, by which friends tell her from behind and from far away."""
import math

from mathutils import Vector as V

from body import BUST, HIP, SHOULDER, mix, read, ribbon, TORSO, trunk
from shapes import step


def sheet(part, at, joints, looks, columns=14, rows=5, thick=0.006):
    """Cloth with two sides and an edge, in the colours `looks`. `at` gives a place of it from 0 to 1 across and down, and `joints` its joints."""
    if part.fine == 1:
        columns = columns * 5 // 8
    outside, inside, edge = looks
    grid = [[V(at(i / columns, j / rows)) for i in range(columns + 1)] for j in range(rows + 1)]
    points, weights, faces = [], [], {outside: [], inside: [], edge: []}
    for side in (0, 1):
        for j in range(rows + 1):
            for i in range(columns + 1):
                across = grid[j][min(columns, i + 1)] - grid[j][max(0, i - 1)]
                down = grid[min(rows, j + 1)][i] - grid[max(0, j - 1)][i]
                points.append(grid[j][i] + across.cross(down).normalized() * (thick * side))
                weights.append(joints(i / columns, j / rows))
    n, whole = columns + 1, (rows + 1) * (columns + 1)
    for j in range(rows):
        for i in range(columns):
            a, b = j * n + i, j * n + i + whole
            faces[inside].append((a, a + n, a + n + 1, a + 1))
            faces[edge if j == rows - 1 else outside].append((b, b + 1, b + n + 1, b + n))
    for k, line in enumerate(([i for i in range(n)], [rows * n + i for i in range(n)], [j * n for j in range(rows + 1)], [j * n + columns for j in range(rows + 1)])):
        for a, b in zip(line, line[1:]):
            face = (a, b, b + whole, a + whole)
            faces[edge].append(face[::-1] if k in (1, 2) else face)
    first = part.add(points, weights, [], outside)
    for look, some in faces.items():
        part.faces += [tuple(first + i for i in face) for face in some]
        part.looks += [part.look(look)] * len(some)


def around(degrees, z, out):
    """0 at her left, 90 behind."""
    a, (width, front, back) = math.radians(degrees), read(TORSO, max(z, 0.80))
    return (math.cos(a) * (width + out), 0.002 + math.sin(a) * ((back if math.sin(a) > 0 else front) + out), z)


def wide_collar(part):
    """Ako's stands up, and lies on her back as on her uniform."""
    def stands(u, t):
        a = math.radians(-58 + 296 * u)
        peak = 0.5 - 0.5 * math.cos(2 * math.pi * u)
        high = 1.182 + (0.052 + 0.020 * (1 - peak)) * (1 - t)
        wide = 0.066 + 0.040 * (1 - t) ** 1.4
        return (math.cos(a) * wide, 0.010 + math.sin(a) * wide * 0.90, high)
    sheet(part, lambda u, t: stands(u, 1 - t), lambda u, t: {BUST: 1}, ("accent", "dark", "trim"), 18, 3)

    def lies(u, t):
        x = (u - 0.5) * 2
        z = 1.186 - 0.150 * t - 0.018 * t * (1 - abs(x))
        return (x * (0.082 + 0.022 * t), 0.064 + 0.022 * math.sin(math.pi * min(1, t * 0.75)) - 0.020 * x * x, z)
    sheet(part, lies, lambda u, t: {BUST: 1}, ("accent", "accent_dark", "trim"), 10, 5, 0.007)


def long_coat(part):
    """Mio's begins at her belt, where her hair ends, and is open ahead."""
    for side in (1, -1):
        def at(u, t, side=side):
            a = 89 - 75 * u - 3 * t * (1 - u)  # slit behind
            z = 0.900 - 0.400 * t - 0.060 * t * u
            fold = 1 + 0.05 * t * math.cos(u * 4 * math.pi)
            x, y, _ = around(a, z, 0.014 + 0.105 * t ** 0.85)
            return (side * x * fold, y * fold, z)

        def joints(u, t, side=side):
            follow = 0.55 * step(0.1, 1.0, t)
            return {HIP: 1 - follow, f"Leg_{'L' if side > 0 else 'R'}_1_thigh": follow} if follow else {HIP: 1}
        sheet(part, at if side > 0 else lambda u, t, at=at: at(1 - u, t), joints if side > 0 else lambda u, t, joints=joints: joints(1 - u, t), ("accent", "dark", "main"), 12, 7)


def half_cape(part):
    """Sena's hangs from one shoulder, below a plate."""
    def at(u, t):
        a = 4 + 80 * u
        fold = 1 + 0.05 * t * math.cos(u * 5 * math.pi)
        z = 1.172 - (0.60 - 0.06 * u) * t
        wide, deep = 0.118 + 0.150 * t ** 0.8, 0.062 + 0.024 * t + 0.150 * max(0, t - 0.6)  # below her jets
        return (math.cos(math.radians(a)) * wide * fold, 0.004 + math.sin(math.radians(a)) * deep * fold, z)
    sheet(part, lambda u, t: at(1 - u, t), lambda u, t: mix(SHOULDER, BUST, 0.45 + 0.55 * t), ("accent", "dark", "trim"), 14, 7)
    for low, wide in ((0.0, 1.0), (0.034, 1.06)):
        part.tube([((0.062, 0.004, 1.204 - low * 0.6), 0.050 * wide, 0.012, SHOULDER), ((0.112, 0.004, 1.206 - low), 0.062 * wide, 0.014, SHOULDER),
                   ((0.158, 0.005, 1.172 - low), 0.054 * wide, 0.010, SHOULDER)], "main", 12, 2, (0.3, 0, 1), ends=(0, 0.1))
        part.tube([((0.150, 0.005, 1.181 - low), 0.058 * wide, 0.0130, SHOULDER), ((0.161, 0.005, 1.167 - low), 0.053 * wide, 0.0115, SHOULDER)], "trim", 12, 1,
                  (0.5, 0, 1), ends=(0, 0))


def hood(part):
    """Lila's lies on a short cape."""
    def at(u, t):
        a = -62 + 304 * u
        z = 1.196 - 0.115 * t - 0.080 * t * max(0, math.sin(math.radians(a)))
        wide, deep = 0.062 + 0.098 * t ** 0.62, 0.052 + 0.060 * t ** 0.8
        return (math.cos(math.radians(a)) * wide, 0.006 + math.sin(math.radians(a)) * deep, z)

    def joints(u, t):
        x = at(u, t)[0]
        share = 0.7 * step(0.07, 0.13, abs(x))
        return {BUST: 1 - share, f"Arm_{'L' if x > 0 else 'R'}_1_shoulder": share} if share else {BUST: 1}
    sheet(part, lambda u, t: at(1 - u, t), lambda u, t: joints(1 - u, t), ("accent", "dark", "main"), 22, 5)
    for side in (1, -1):
        part.tube([((side * 0.010, -0.060, 1.176), 0.010, 0.010, BUST), ((side * 0.058, -0.042, 1.196), 0.018, 0.015, BUST), ((side * 0.084, 0.016, 1.204), 0.026, 0.022, BUST),
                   ((side * 0.064, 0.078, 1.186), 0.036, 0.032, BUST), ((0, 0.108, 1.150), 0.044, 0.040, BUST)], "main", 12, 3, (0, 0, 1), ends=(0.2, 0.1))
    ribbon(part, (0, -0.082, 1.168), 0.036, "trim", knot="accent")


OWN = {"004": hood, "005": wide_collar, "006": long_coat, "007": half_cape}
PLATES = {long_coat: 1, half_cape: 2}  # at each hip, where it doesn't hide them
