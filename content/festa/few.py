"""Pictures as arrays of texels, row by row from the top; saved with few colours, since everybody fetches them."""
import struct
import zlib

import bpy
import numpy as np


def read(file):
    image = bpy.data.images.load(file)
    wide, tall = image.size
    texels = np.empty(wide * tall * 4, np.float32)
    image.pixels.foreach_get(texels)
    bpy.data.images.remove(image)
    return texels.reshape(tall, wide, 4)[::-1].copy()


def halos(picture, lights, reach=3.4, strength=0.34):
    """Light that the air around a lamp throws back: x, y, radius and colour of each, in texels."""
    Y, X = np.mgrid[0:picture.shape[0], 0:picture.shape[1]].astype(np.float32)
    glow = np.zeros(picture.shape[:2] + (3,), np.float32)
    for x, y, size, colour in lights:
        away = np.hypot(X - x, Y - y) / size
        soft = np.clip(1 - away / reach, 0, 1) ** 2 * strength
        glow = np.maximum(glow, soft[..., None] * (0.55 * np.array(colour, np.float32) + np.array((0.45, 0.32, 0.16), np.float32)))
    alpha = picture[..., 3:]
    there = alpha + (1 - alpha) * np.clip(glow.max(2, keepdims=True) * 1.15, 0, 1)
    both = np.clip(picture[..., :3] * alpha + glow * (1 - 0.55 * alpha), 0, 1)
    return np.concatenate([np.clip(both / np.maximum(there, 1e-4), 0, 1), there], 2)


def part(kind, data):
    return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))


def nearest(texels, palette):
    found = np.empty(len(texels), np.uint8)
    for i in range(0, len(texels), 16384):
        some = texels[i:i + 16384]
        found[i:i + 16384] = ((palette ** 2).sum(1)[None] - 2 * some @ palette.T).argmin(1)
    return found


def save(file, picture, colours=255):
    """The colours that fit it best, found in a few rounds."""
    tall, wide = picture.shape[:2]
    if picture.shape[2] == 3:
        picture = np.concatenate([picture, np.ones((tall, wide, 1), np.float32)], 2)
    some = np.random.default_rng(1)
    alpha = picture[..., 3:]
    texels = np.concatenate([picture[..., :3] * alpha, alpha], 2).reshape(-1, 4).astype(np.float32)  # what can't be seen doesn't count
    seen = texels[texels[:, 3] > 0.01]
    sample = seen[some.integers(0, len(seen), 24000)]
    palette = sample[some.integers(0, len(sample), colours)].copy()
    for _ in range(14):
        at = nearest(sample, palette)
        count = np.bincount(at, minlength=colours)
        total = np.stack([np.bincount(at, sample[:, k], colours) for k in range(4)], 1)
        palette = np.where(count[:, None] > 0, total / np.maximum(count, 1)[:, None], sample[some.integers(0, len(sample), colours)]).astype(np.float32)
    palette[0] = 0
    index = nearest(texels, palette)
    index[texels[:, 3] <= 0.01] = 0
    bytes_ = np.concatenate([palette[:, :3] / np.maximum(palette[:, 3:], 1e-4), palette[:, 3:]], 1)
    bytes_ = (np.clip(bytes_, 0, 1) * 255 + 0.5).astype(np.uint8)
    rows = b"".join(b"\0" + row.tobytes() for row in index.reshape(tall, wide))
    with open(file, "wb") as out:
        out.write(b"\x89PNG\r\n\x1a\n" + part(b"IHDR", struct.pack(">IIBBBBB", wide, tall, 8, 3, 0, 0, 0)) + part(b"PLTE", bytes_[:, :3].tobytes()) +
                  part(b"tRNS", bytes_[:, 3].tobytes()) + part(b"IDAT", zlib.compress(rows, 9)) + part(b"IEND", b""))
