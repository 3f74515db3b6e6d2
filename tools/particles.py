"""Builds particle files (.ptc) from their JSON sources; app/data/res_anim/particles/README.md says what those may hold."""
import json
import pathlib
import struct
import subprocess
import zlib


def build(source: pathlib.Path, target: pathlib.Path):
    target = target.with_suffix("")  # NAME.ptc.json becomes NAME.ptc
    description = json.loads(source.read_text())
    description["name"] = target.as_posix()
    stored = bytearray()
    for picture in [*description.get("pictures", {}).values(), *description.get("atlases", {}).values()]:
        if "atlas" in picture:
            continue
        data = load_picture(source.parent / picture.pop("file"), picture)
        picture["width"], picture["height"] = picture_size(data)
        if "outside" in picture:
            picture["file"] = picture.pop("outside")
        else:
            picture["at"], picture["length"] = len(stored), len(data)
            stored += data
    text = json.dumps(description, separators=(",", ":")).encode()
    content = struct.pack("<I", len(text)) + text + stored
    header = struct.pack("<4sII", b"PTC1", 16 + len(content), zlib.crc32(content))
    target.write_bytes(header + struct.pack("<I", zlib.crc32(header)) + content)


def load_picture(file: pathlib.Path, picture: dict) -> bytes:
    if file.suffix != ".svg":
        return file.read_bytes()
    width = ["--width", str(picture["width"]), "--keep-aspect-ratio"] if "width" in picture else []
    return subprocess.run(["rsvg-convert", *width, str(file)], check=True, stdout=subprocess.PIPE).stdout


def picture_size(data: bytes) -> tuple[int, int]:
    if data.startswith(b"\x89PNG"):
        return struct.unpack(">II", data[16:24])
    at = 2  # in a JPG the size stands in the first frame header
    while data[at + 1] not in (0xC0, 0xC1, 0xC2):
        at += 2 + int.from_bytes(data[at + 2:at + 4], "big")
    height, width = struct.unpack(">HH", data[at + 5:at + 9])
    return width, height
