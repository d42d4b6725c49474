"""Heads and faces. Eyes, brows and mouth are flat shapes cast onto the head; a blend shape moves them in the plane and
casts them again."""
import math

from mathutils import Vector as V

from shapes import Part, Surface, smooth

HEAD = "Body_5_head"
SHAPES = ("eyes_pati", "eyes_smile", "eyes_wide", "mouth_paku1", "mouth_paku2", "mouth_smile", "mouth_sad",
          "brow_angry", "brow_sad", "eyes_wink")
EYE_X, EYE_Z, MOUTH_Z = 0.0570, 1.346, 1.2705

LOWER = (0, 0, -0.010)  # all of it is told as if the neck were longer

# z, half width, how far it reaches ahead and behind
PROFILE = [(1.2350, 0.010, 0.090, -0.068), (1.2385, 0.026, 0.101, -0.044), (1.2490, 0.0480, 0.1085, -0.010),
           (1.267, 0.0705, 0.1125, 0.028), (1.292, 0.0960, 0.1145, 0.066), (1.322, 0.1145, 0.117, 0.100),
           (1.358, 0.1225, 0.1215, 0.126), (1.400, 0.1285, 0.1255, 0.138), (1.442, 0.1265, 0.1250, 0.137),
           (1.480, 0.1140, 0.1140, 0.125), (1.512, 0.0890, 0.0880, 0.099), (1.534, 0.0540, 0.0510, 0.064),
           (1.544, 0.0200, 0.0160, 0.028)]


def head(fine):
    """The bare head: more rings and points where the face is."""
    part = Part(fine)
    around, rows = (44, 30) if fine == 2 else (20, 12)
    at = [p[0] for p in PROFILE]
    zs = [at[0] + (at[-1] - at[0]) * (0.5 - 0.5 * math.cos(math.pi * k / (rows - 1))) * 0.5 +
          (at[-1] - at[0]) * k / (rows - 1) * 0.5 for k in range(rows)]
    columns = [smooth([p[i] for p in PROFILE], at, zs) for i in (1, 2, 3)]
    points = []
    for z, width, ahead, behind in zip(zs, *columns):
        middle = (behind - ahead) / 2
        for i in range(around):
            a = 2 * math.pi * i / around
            a -= 0.22 * math.sin(2 * a) * (1 if math.cos(a) > 0 else 0.3)  # closer together ahead
            s, c = math.sin(a), math.cos(a)
            x = width * math.copysign(abs(s) ** 0.94, s)
            y = middle - math.copysign(abs(c) ** 0.9, c) * (ahead + behind) / 2
            if c > 0:
                nose = math.exp(-(x / 0.011) ** 2 - ((z - 1.2985) / 0.0125) ** 2)
                y -= 0.0125 * nose
                y += 0.0035 * math.exp(-((abs(x) - EYE_X) / 0.03) ** 2 - ((z - EYE_Z) / 0.03) ** 2)
            points.append((x, y, z))
    faces = [(j * around + i, j * around + (i + 1) % around, (j + 1) * around + (i + 1) % around, (j + 1) * around + i)
             for j in range(rows - 1) for i in range(around)]
    faces += [(*reversed(range(around)),), tuple((rows - 1) * around + i for i in range(around))]
    part.add(points, [HEAD] * len(points), faces, "yy_face")
    return part


class Face:
    """Flat shapes on a head, each with what blend shapes make of it."""

    def __init__(self, part, surface):
        self.part, self.surface = part, surface
        part.shapes = {name: {} for name in SHAPES if name != "eyes_wink" or part.fine == 2}
        self.winks = False  # whether this is the eye that laughs alone

    def shift(self, shape, point, place):
        self.part.shapes[shape][point] = place
        if shape == "eyes_smile" and self.winks:
            self.part.shapes["eyes_wink"][point] = place

    def flat(self, points, faces, look, off, moves={}):
        first = self.part.add([self.surface.at(x, z, off) for x, z in points], [HEAD] * len(points), faces, look)
        for shape, move in moves.items():
            for i, point in enumerate(points):
                x, z = move(*point)
                self.shift(shape, first + i, self.surface.at(x, z, off))

    def grid(self, low, high, columns, rows, look, off, moves={}):
        """Between two curves of u from -1 to 1, each giving (x, z); `moves` give such pairs as well."""
        def points(low, high):
            all = []
            for i in range(columns + 1):
                a, b = low(2 * i / columns - 1), high(2 * i / columns - 1)
                all += [(a[0] + (b[0] - a[0]) * j / rows, a[1] + (b[1] - a[1]) * j / rows) for j in range(rows + 1)]
            return all
        n = rows + 1
        faces = [(i * n + j, (i + 1) * n + j, (i + 1) * n + j + 1, i * n + j + 1)
                 for i in range(columns) for j in range(rows)]
        rest = points(low, high)
        if rest[-1][0] < rest[0][0]:  # the other side of the face
            faces = [tuple(reversed(face)) for face in faces]
        first = self.part.add([self.surface.at(x, z, off) for x, z in rest], [HEAD] * len(rest), faces, look)
        for shape, pair in moves.items():
            for i, (x, z) in enumerate(points(*pair)):
                self.shift(shape, first + i, self.surface.at(x, z, off))

    def disc(self, x, z, width, height, look, off, clip=None, moves={}, count=20):
        """An ellipse; `clip` keeps its points within the open eye, `moves` shift them."""
        clip = clip or (lambda x, z: (x, z))
        points = [clip(x, z)]
        for ring in (0.55, 1.0):
            points += [clip(x + width * ring * math.cos(2 * math.pi * i / count),
                            z + height * ring * math.sin(2 * math.pi * i / count)) for i in range(count)]
        faces = [(0, 1 + i, 1 + (i + 1) % count) for i in range(count)]
        faces += [(1 + i, 1 + count + i, 1 + count + (i + 1) % count, 1 + (i + 1) % count) for i in range(count)]
        self.flat(points, faces, look, off, moves)


def add_eyes(face, girl, fine):
    columns, rows, count = (18, 4, 22) if fine == 2 else (8, 2, 10)
    wide, tall = girl.get("eye_width", 0.0350), girl.get("eye_height", 0.0365)
    slant = girl.get("eye_slant", 0.0035)
    flat = girl.get("eye_flat", 2.6)  # the higher, the straighter the upper lid
    brow_thick, brow_turn, brow_lift = girl.get("brow", (1.0, 0.0, 0.0))
    for side in (1, -1):
        face.winks = side == 1 and fine == 2
        cx = side * EYE_X

        def x_of(u):  # u: from the inner corner, -1, to the outer one
            return cx + side * (wide * u + 0.001)

        def top(u):
            return EYE_Z + tall * (1 - abs(u) ** flat) ** 0.62 * (1 + 0.06 * u) + slant * u

        def bottom(u):
            return EYE_Z - tall * 0.93 * (1 - abs(u) ** 2.9) ** 0.6 * (1 - 0.04 * u) + slant * u * 0.6

        def shut(u):  # a soft bow downwards
            return EYE_Z - 0.010 - 0.0085 * (1 - u * u) + slant * u

        def laugh(u):  # a bow upwards
            return EYE_Z - 0.010 + 0.0145 * (1 - u * u) - 0.001 * u

        def u_of(x):
            return max(-0.999, min(0.999, ((x - cx) * side - 0.001) / wide))

        def share(x, z):
            u = u_of(x)
            low, high = bottom(u), top(u)
            return max(0, min(1, (z - low) / max(high - low, 1e-5)))

        def clip(x, z):
            u = u_of(x)
            return x_of(u), max(bottom(u) + 0.0004, min(top(u) - 0.0004, z))

        def closing(curve):
            return lambda x, z: (x, curve(u_of(x)) + 0.0008 * share(x, z))

        def widening(x, z):
            return cx + (x - cx) * 1.02, EYE_Z + (z - EYE_Z) * 1.08

        def shrunk(x, z):  # eyes wide open have small pupils
            return cx + (x - cx) * 0.96, EYE_Z + (z - EYE_Z) * 1.03
        lids = {"eyes_pati": closing(shut), "eyes_smile": closing(laugh)}

        def curve(f, off=0.0):
            return lambda u: (x_of(u), f(u) + off)
        face.grid(curve(bottom), curve(top), columns, rows, "yy_white", 0.0010, {
            "eyes_pati": (curve(shut), curve(shut, 0.0008)), "eyes_smile": (curve(laugh), curve(laugh, 0.0008)),
            "eyes_wide": (lambda u: widening(x_of(u), bottom(u)), lambda u: widening(x_of(u), top(u)))})
        if fine == 2:
            def shade(f, size):
                return curve(f, -size), curve(f, -0.0002)
            face.grid(*shade(top, 0.0085), columns, 1, "yy_lid", 0.0014, {
                "eyes_pati": shade(shut, 0.0), "eyes_smile": shade(laugh, 0.0),
                "eyes_wide": (lambda u: widening(x_of(u), top(u) - 0.0085), lambda u: widening(x_of(u), top(u)))})
        look_x = cx - side * 0.0015
        wideOpen = {**lids, "eyes_wide": shrunk}
        face.disc(look_x, EYE_Z + 0.0010, wide * 0.900, tall * 1.30, "yy_iris_edge", 0.0017, clip, wideOpen, count)
        face.disc(look_x, EYE_Z - 0.0085, wide * 0.810, tall * 1.02, "yy_iris", 0.0023, clip, wideOpen, count)
        face.disc(look_x, EYE_Z - tall * 0.56, wide * 0.60, tall * 0.42, "yy_iris_light", 0.0028, clip, wideOpen, count)
        face.disc(look_x, EYE_Z + 0.0020, wide * 0.390, tall * 0.56, "yy_pupil", 0.0033, clip, wideOpen, count)
        # Both eyes are lit from the same side.
        face.disc(look_x - 0.0090, EYE_Z + tall * 0.42, wide * 0.30, tall * 0.31, "yy_white", 0.0040, None, wideOpen,
                  max(10, count // 2))
        face.disc(look_x + 0.0085, EYE_Z - tall * 0.42, wide * 0.13, tall * 0.14, "yy_white", 0.0040, None, wideOpen, 10)

        def lash(f, thin, thick, off=0.0, fall=2.2):
            """The upper lash with its wing at the outer corner."""
            def edge(v):  # it leaves the eye before the corner
                return f(max(-0.995, v)) if v < 0.8 else f(0.8) + (f(0.8) - f(0.7)) * min(1, 0.35 * fall) * (v - 0.8) * 10

            def low(u):
                v = 0.04 + 1.06 * u if u > 0 else 0.04 + u * 1.0
                return (x_of(v), edge(v) - 0.0006 + off)

            def high(u):
                v = 0.04 + 1.14 * u if u > 0 else 0.04 + u * 1.0
                size = thin + (thick - thin) * min(1, (u + 1) / 1.6) ** 1.3
                if u > 0.8:
                    size *= 1 - (u - 0.8) / 0.2 * 0.75
                return (x_of(v), edge(v) + size + off)
            return low, high
        closedLash = 0.0002
        face.grid(*lash(top, 0.0050, 0.0135 * girl.get("lash", 1)), columns, 1, "yy_lash", 0.0046, {
            "eyes_pati": lash(shut, 0.0028, 0.0072, closedLash, 3), "eyes_smile": lash(laugh, 0.0034, 0.0074, closedLash, 3),
            "eyes_wide": lash(lambda u: widening(0, top(u))[1], 0.0046, 0.0120 * girl.get("lash", 1))})
        # The lower lash, and the fold of the lid
        def lower(f, size):
            return (lambda u: (x_of(0.45 + 0.5 * u), f(0.45 + 0.5 * u) - size * (1 - u * u) - 0.0004),
                    lambda u: (x_of(0.45 + 0.5 * u), f(0.45 + 0.5 * u) + 0.0004))
        face.grid(*lower(bottom, 0.0014), columns // 2, 1, "yy_lash", 0.0043, {
            "eyes_pati": lower(shut, 0.0), "eyes_smile": lower(laugh, 0.0),
            "eyes_wide": lower(lambda u: widening(0, bottom(u))[1], 0.0012)})
        if fine == 2:
            def fold(f, off, size):
                return (lambda u: (x_of(0.1 + 0.78 * u), f(0.1 + 0.78 * u) + off),
                        lambda u: (x_of(0.1 + 0.78 * u), f(0.1 + 0.78 * u) + off + size * (1 - u * u)))
            face.grid(*fold(top, 0.0125, 0.0011), columns // 2, 1, "yy_crease", 0.0012, {
                "eyes_pati": fold(shut, 0.016, 0.0009), "eyes_smile": fold(laugh, 0.014, 0.0009),
                "eyes_wide": fold(lambda u: widening(0, top(u))[1], 0.0115, 0.0010)})

        # brows
        def brow(turn, lift):
            def line(thick):
                def at(u):
                    bend = 0.0060 * (1 - u * u) + 0.0010 * u
                    size = thick * (0.45 + 0.55 * math.cos((u + 0.35) * 1.05)) if abs(u) < 0.999 else 0.0002
                    return (cx + side * (0.003 + 0.0260 * u), EYE_Z + 0.0600 + brow_lift + bend + lift + (turn + brow_turn) * u + size * brow_thick)
                return at
            return line(-0.0016), line(0.0021)
        face.grid(*brow(0.0, 0.0), max(6, columns // 2), 1, "yy_brow", 0.0016, {
            "brow_angry": brow(0.0080, -0.0075), "brow_sad": brow(-0.0080, 0.0015)})
        if side == girl.get("mole"):
            face.disc(cx + side * 0.020, EYE_Z - tall - 0.0110, 0.0021, 0.0021, "yy_pupil", 0.0030, count=10)
        # cheeks: always a little rosy; the outer ones come with a colour of their own when she blushes
        face.disc(cx + side * 0.015, EYE_Z - 0.0435, 0.0125, 0.0055, "yy_rosy", 0.0008, count=max(10, count // 2))
        if fine == 2:
            face.disc(cx + side * 0.008, EYE_Z - 0.0415, 0.0260, 0.0100, "yy_cheek", 0.0030, count=20)
    face.winks = False


def add_mouth(face, girl, fine):
    columns = 14 if fine == 2 else 8
    broad = girl.get("mouth", 1.0)

    def mouth(width, corner, open_up=0.0, open_down=0.0, rise=0.0):
        """Upper and lower lip; `corner` lifts its ends."""
        def line(open):
            return lambda u: (width * broad * u, MOUTH_Z + rise + corner * u * u + open * (1 - abs(u) ** 2.4) ** 0.7)
        return line(-open_down), line(open_up)

    forms = {None: (0.0175, 0.0046), "mouth_paku1": (0.0125, 0.0012, 0.0028, 0.0062),
             "mouth_paku2": (0.0155, 0.0008, 0.0042, 0.0140), "mouth_smile": (0.0215, 0.0078, 0.0, 0.0012, -0.0012),
             "mouth_sad": (0.0125, -0.0042, 0.0, 0.0, 0.0012)}
    inner = {shape: mouth(*form) for shape, form in forms.items()}
    rest = inner.pop(None)
    face.grid(*rest, columns, 2, "yy_mouth", 0.0012, inner)

    def tongue(pair):
        low, high = pair
        return (lambda u: (low(u * 0.72)[0], low(u * 0.72)[1] + 0.0002),
                lambda u: (low(u * 0.72)[0], min(low(u * 0.72)[1] + (high(u)[1] - low(u)[1]) * 0.42 *
                                                 (1 - u * u) + 0.0002, high(u * 0.72)[1])))
    face.grid(*tongue(rest), columns // 2, 1, "yy_tongue", 0.0016, {s: tongue(p) for s, p in inner.items()})

    def lip(index, thick):
        def of(pair):
            return (lambda u: (pair[index](u)[0], pair[index](u)[1] - thick * (1 - 0.75 * u * u)),
                    lambda u: (pair[index](u)[0], pair[index](u)[1] + thick * (1 - 0.75 * u * u)))
        face.grid(*of(rest), columns, 1, "yy_line", 0.0020, {s: of(p) for s, p in inner.items()})
    lip(1, 0.00085)
    lip(0, 0.00060)


def make_face(girl, fine):
    part = head(fine)
    surface = Surface(part)
    ear = len(part.points)
    part.ball((0.1180, 0.016, 1.330), (0.0125, 0.0150, 0.0215), HEAD, "yy_face", 12)
    part.mirrored(ear)
    face = Face(part, surface)
    add_eyes(face, girl, fine)
    add_mouth(face, girl, fine)
    if fine == 2:  # the nose's shade
        face.grid(lambda u: (0.0022 * u + 0.0012, 1.2915), lambda u: (0.0010 * u + 0.0012, 1.2945), 2, 1, "yy_crease",
                  0.0012)
    part.move(LOWER)
    return part
