"""Stores PNG pictures with a palette of their own, which makes those of figures three times as small:

    python3 content/figures/palette.py FILE …

Two tones, their edges and see-through borders need no more than 255 colours. With Debian's python3-numpy."""
import struct
import sys
import zlib

import numpy as np

MOST = 255


def read(file):
    """The pixels as RGBA, and whether the file has a palette already."""
    data, at, packed = open(file, "rb").read(), 8, b""
    while at < len(data):
        size, kind = struct.unpack(">I4s", data[at:at + 8])
        body = data[at + 8:at + 8 + size]
        at += size + 12
        if kind == b"IHDR":
            wide, high, depth, colours, _, _, woven = struct.unpack(">IIBBBBB", body)
        elif kind == b"IDAT":
            packed += body
    if depth != 8 or woven or colours not in (2, 6):
        return None
    step = 4 if colours == 6 else 3
    rows, raw = np.zeros((high + 1, wide * step + step), np.uint8), np.frombuffer(zlib.decompress(packed), np.uint8).reshape(high, -1)
    for y in range(high):
        kind, line, above, out = raw[y, 0], raw[y, 1:].astype(int), rows[y].astype(int), rows[y + 1]
        if kind == 0:
            out[step:] = line
        elif kind == 2:
            out[step:] = line + above[step:] & 255
        elif kind == 1:
            out[step:] = (np.cumsum(line.reshape(wide, step), 0) & 255).reshape(-1)
        else:
            now = [0] * (wide * step + step)
            for i in range(step, wide * step + step):
                left, up, corner = now[i - step], int(above[i]), int(above[i - step])
                if kind == 3:
                    guess = left + up >> 1
                else:
                    p = left + up - corner
                    a, b, c = abs(p - left), abs(p - up), abs(p - corner)
                    guess = left if a <= b and a <= c else up if b <= c else corner
                now[i] = int(line[i - step]) + guess & 255
            out[:] = now
    pixels = rows[1:, step:].reshape(high, wide, step)
    return pixels if step == 4 else np.dstack([pixels, np.full((high, wide), 255, np.uint8)])


def choose(colours, counts):
    """Median cut: the box whose colours differ most is halved, again and again."""
    boxes = [np.arange(len(colours))]
    spread = [1e9]
    while len(boxes) < MOST and max(spread) > 0:
        i = int(np.argmax(spread))
        box = boxes.pop(i)
        spread.pop(i)
        own = colours[box]
        axis = int(np.argmax(own.max(0) - own.min(0)))
        order = box[np.argsort(own[:, axis], kind="stable")]
        weight = np.cumsum(counts[order])
        cut = min(max(1, int(np.searchsorted(weight, weight[-1] / 2))), len(order) - 1)
        for part in (order[:cut], order[cut:]):
            wide = colours[part].max(0) - colours[part].min(0)
            boxes.append(part)
            spread.append(float((wide ** 2).sum()) * float(counts[part].sum()) ** 0.3 if len(part) > 1 else 0)
    return np.array([np.average(colours[box], 0, counts[box]) for box in boxes])


def shrink(file):
    pixels = read(file)
    if pixels is None:
        return
    pixels = np.where(pixels[..., 3:] == 0, 0, pixels)
    seen, index, counts = np.unique(pixels.reshape(-1, 4), axis=0, return_inverse=True, return_counts=True)
    seen, counts = seen.astype(float), np.sqrt(counts)
    share = np.concatenate([seen[:, :3] * seen[:, 3:] / 255, seen[:, 3:]], 1)  # how one sees it
    chosen = share if len(share) <= MOST else choose(share, counts)
    for _ in range(3 if len(share) > MOST else 0):  # each colour goes to the one next to it, which moves to their middle
        near = np.concatenate([((part[:, None] - chosen[None]) ** 2).sum(2).argmin(1) for part in np.array_split(share, len(share) // 4000 + 1)])
        for i in range(len(chosen)):
            if (near == i).any():
                chosen[i] = np.average(share[near == i], 0, counts[near == i])
    near = np.concatenate([((part[:, None] - chosen[None]) ** 2).sum(2).argmin(1) for part in np.array_split(share, len(share) // 4000 + 1)])
    alpha = np.clip(chosen[:, 3:], 0, 255)
    colours = np.concatenate([np.clip(chosen[:, :3] * 255 / np.maximum(alpha, 1), 0, 255), alpha], 1).round().astype(np.uint8)

    def part(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    high, wide = pixels.shape[:2]
    rows = b"".join(b"\0" + row.tobytes() for row in near[index.reshape(-1)].reshape(high, wide).astype(np.uint8))
    with open(file, "wb") as out:
        out.write(b"\x89PNG\r\n\x1a\n" + part(b"IHDR", struct.pack(">IIBBBBB", wide, high, 8, 3, 0, 0, 0)) + part(b"PLTE", colours[:, :3].tobytes()) +
                  part(b"tRNS", colours[:, 3].tobytes()) + part(b"IDAT", zlib.compress(rows, 9)) + part(b"IEND", b""))


if __name__ == "__main__":
    for name in sys.argv[1:]:
        shrink(name)
