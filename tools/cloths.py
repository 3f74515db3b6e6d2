"""Builds vertex animations of a picture that waves like cloth, from a JSON description (NAME.vao.json):

    {"texture": "flag", "size": [320, 200], "cells": [16, 6], "swing": [0, 12], "waves": 1.5, "frames": 48, "fps": 24, "markers": [[1, 0.5]]}

The left edge is fixed; "swing" is how far the right one moves across and up. Markers are places on the cloth from its bottom
left corner, as parts of its size, numbered -101, -102 and so on.
"""
import json
import math
import pathlib
import struct


def build(source: pathlib.Path, target: pathlib.Path):
    cloth = json.loads(source.read_text())
    columns, rows = cloth["cells"]
    frames, markers = cloth["frames"], cloth.get("markers", [])
    width, height = cloth["size"]
    # Seen from the middle, which is where the file's vertices count from.
    place = lambda u, v, t: (width * (u - 0.5) + bend(cloth, 0, u, t), height * (v - 0.5) + bend(cloth, 1, u, t))

    name = cloth["texture"].encode()
    body = [struct.pack(f"<{frames}f", *[1.0] * frames), struct.pack(f"<{frames}i", *range(frames))]
    for frame in range(frames):
        for column in range(columns):
            for row in range(rows):
                corners = [(column + right, row + up) for right, up in ((0, 0), (1, 0), (1, 1), (0, 0), (1, 1), (0, 1))]
                for u, v in ((x / columns, y / rows) for x, y in corners):
                    body.append(struct.pack("<5f", *place(u, v, frame / frames), 0, u, 1 - v))
    for frame in range(frames):
        for index, (u, v) in enumerate(markers):
            x, y = place(u, v, frame / frames)
            body.append(struct.pack("<4f", x + width / 2, y + height / 2, -101 - index, 0))
    header = struct.pack("<11sI5i4fB250s", b"VERSION:3.2", 0, cloth["fps"], columns * rows * 2, frames, frames, len(markers),
                         0, 0, width, height, 0, name)
    target.with_suffix("").write_bytes(header + b"".join(body))


def bend(cloth: dict, axis: int, u: float, t: float) -> float:
    return cloth["swing"][axis] * u * math.sin(2 * math.pi * (cloth["waves"] * u - t))
