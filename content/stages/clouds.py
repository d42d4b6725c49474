"""Paints the clouds of all skies, in three tones, repeating sideways:

    python3 content/stages/clouds.py [NAME …]

with Debian's python3-numpy. The same script always gives the same pictures."""
import math
import os
import random
import struct
import sys
import zlib

import numpy as np

BUNDLES = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "bundles")
WIDE, HIGH = 2048, 664  # they are painted twice as large as they come out
EVENING = (-0.3, -0.6, 0.5)  # where the light comes from: right, down, ahead
SKIES = {  # seed, light, and the tones that it has lit, beside it and in the shade
    "layouterAssets/roof/clouds": (3, EVENING, "#ffdcb4", "#f2a283", "#a9688a"),
    "layouterAssets/roof/cloudsDay": (3, (0.3, -0.7, 0.5), "#ffffff", "#dfe9f8", "#a9bfdf"),
    "layouterAssets/roof/cloudsRain": (8, (0.1, -0.8, 0.4), "#a3b0c0", "#8492a6", "#66758c"),
    "layouterAssets/roof/cloudsNight": (5, EVENING, "#6f7fc4", "#42509a", "#2a3172"),
    "stg1_001/clouds": (4, EVENING, "#f6bd9c", "#c78a94", "#74608f"),
    "stg1_002/clouds": (7, (0.5, -0.6, 0.4), "#6f86c8", "#3f5799", "#2a3f78"),
    # behind them on the title
    "../figures/cast/clouds": (6, (0.4, -0.6, 0.5), "#ffd9ad", "#c98a8d", "#57558c"),
    "../figures/cast/cloudsWinter": (6, (0.4, -0.6, 0.5), "#eef8ff", "#a9c6e2", "#4f6f9e"),
}
# middle, foot, width and height of each cloud
HEAPS = ((330, 560, 620, 330), (760, 600, 300, 120), (1130, 470, 420, 190), (1560, 575, 720, 390), (1950, 500, 260, 100),
         (930, 230, 260, 70), (60, 200, 330, 80), (1750, 120, 300, 60))


def step(a, b, x):
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def noise(some, size):
    n = some.random((HIGH // size + 2, WIDE // size))
    n = np.concatenate([n, n[:, :1]], 1)
    y, x = np.linspace(0, n.shape[0] - 1.001, HIGH), np.linspace(0, n.shape[1] - 1.001, WIDE)
    i, k = y.astype(int), x.astype(int)
    v, u = step(0, 1, (y - i)[:, None]), step(0, 1, (x - k)[None])
    return (n[i][:, k] * (1 - u) + n[i][:, k + 1] * u) * (1 - v) + (n[i + 1][:, k] * (1 - u) + n[i + 1][:, k + 1] * u) * v


def blur(a, sigma):
    y, x = np.fft.fftfreq(HIGH * 2)[:, None], np.fft.rfftfreq(WIDE)[None]
    soft = np.exp(-2 * (math.pi * sigma) ** 2 * (x * x + y * y))
    return np.fft.irfft2(np.fft.rfft2(np.concatenate([a, a[::-1]])) * soft, s=(2 * HIGH, WIDE))[:HIGH]


def paint(seed, light):
    """How bright and how dense they are at each spot."""
    random.seed(seed)
    some = np.random.default_rng(seed)
    light = np.array(light) / np.linalg.norm(light)
    rough = sum(noise(some, size) * share for size, share in ((64, .5), (32, .27), (16, .15), (8, .08))) - .5
    Y, X = np.mgrid[0:HIGH, 0:WIDE].astype(float)
    X += rough * 26
    Y += np.roll(rough, 97, 1) * 26
    height, foot, size = np.zeros((HIGH, WIDE)), np.zeros((HIGH, WIDE)), np.ones((HIGH, WIDE))
    for middle, low, wide, tall in HEAPS:
        for _ in range(5 * (10 + wide // 14)):  # a heap of balls
            u, v = max(-.95, min(.95, random.gauss(0, .36))), random.random() ** .8
            r = tall * random.choice([.08, .11, .14, .19, .26]) * (1 - .4 * abs(u)) * (1.2 - .4 * v)
            up = tall * (1 - abs(u) ** 1.6) * v * .86
            at, reach = middle + u * wide / 2, int(r) + 30
            rows = slice(max(0, int(low - up) - reach), min(HIGH, int(low - up) + reach))
            columns = np.arange(int(at) - reach, int(at) + reach)  # they go on at the other side
            here = (rows, columns % WIDE)
            away = X[here] - columns[None] % WIDE + columns[None] - at
            z = np.sqrt(np.maximum(r * r - away ** 2 - (Y[here] - low + up) ** 2, 0))
            on = z > height[here]
            height[here], foot[here], size[here] = (np.where(on, new, old[here]) for new, old in ((z, height), (low, foot), (tall, size)))
    there, up = np.clip(height / 14, 0, 1), (foot - Y) / size

    def shade(sigma, steep):
        y, x = np.gradient(blur(height + rough * 30 * there, sigma) * steep)
        return (light[2] - x * light[0] - y * light[1]) / np.sqrt(1 + x * x + y * y)
    tone = shade(3, 1.1) * .30 + shade(14, 1.6) * .42 + np.clip(up, 0, 1) * .50 - .10 + rough * .10
    tone = step(.16, .34, tone) + step(.52, .66, tone)  # from 0 in the shade to 2 in the light
    alpha = np.clip(blur(there, 1.2) * 1.3 - .1, 0, 1) * step(0, .05, up + .04 + rough * .12)

    def half(a):
        return (a[0::2, 0::2] + a[1::2, 0::2] + a[0::2, 1::2] + a[1::2, 1::2]) / 4
    seen = half(alpha)
    return half(tone * alpha) / np.maximum(seen, 1e-6), seen


def save(name, tone, alpha, *tones):
    """With a palette of its own: so many steps between the tones, each in so many steps of alpha."""
    steps, clear = 25, 10
    lit, mid, dark = (np.array([int(c[i:i + 2], 16) for i in (1, 3, 5)]) for c in tones)
    colours, alphas = b"", b""
    for i in range(steps):
        t = 2 * i / (steps - 1)
        colour = dark + (mid - dark) * t if t < 1 else mid + (lit - mid) * (t - 1)
        colours += bytes(int(c + .5) for c in colour) * clear
        alphas += bytes(round(255 * k / (clear - 1)) for k in range(clear))
    level = (np.clip(alpha, 0, 1) * (clear - 1) + .5).astype(np.uint8)
    index = (np.clip(tone / 2, 0, 1) * (steps - 1) + .5).astype(np.uint8) * clear + level
    index[level == 0] = 0

    def part(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    rows = b"".join(b"\0" + row.tobytes() for row in index)
    with open(os.path.join(BUNDLES, name + ".png"), "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + part(b"IHDR", struct.pack(">IIBBBBB", index.shape[1], index.shape[0], 8, 3, 0, 0, 0)) +
                   part(b"PLTE", colours) + part(b"tRNS", alphas) + part(b"IDAT", zlib.compress(rows, 9)) + part(b"IEND", b""))


if __name__ == "__main__":
    for name in sys.argv[1:] or SKIES:
        seed, light, *tones = SKIES[name]
        save(name, *paint(seed, light), *tones)
