"""Builds particle files (.ptc) from their JSON sources; app/data/particles/README.md says what those may hold."""
import json
import pathlib
import struct
import subprocess
import zlib


def build(source: pathlib.Path, target: pathlib.Path):
    """Every JSON file below source becomes a particle file at the same place below target, the data's root."""
    for file in sorted(source.rglob("*.json")):
        name = file.relative_to(source).with_suffix(".ptc")
        (target / name).parent.mkdir(parents=True, exist_ok=True)
        (target / name).write_bytes(pack(file, name.as_posix()))


def pack(file: pathlib.Path, name: str) -> bytes:
    description = json.loads(file.read_text())
    description["name"] = name
    stored = bytearray()
    for kind in ("pictures", "atlases"):
        for picture in description.get(kind, {}).values():
            if "atlas" in picture:
                continue
            data = load_picture(file.parent / picture["file"], picture)
            picture["width"], picture["height"] = picture_size(data)
            if picture.get("inside", True):
                del picture["file"]
                picture["at"], picture["length"] = len(stored), len(data)
                stored += data
    text = json.dumps(description, separators=(",", ":")).encode()
    content = struct.pack("<I", len(text)) + text + stored
    header = struct.pack("<4sII", b"PTC1", 16 + len(content), zlib.crc32(content))
    return header + struct.pack("<I", zlib.crc32(header)) + content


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
