"""Packs pictures into one: NAME.pack lists them, a file name or pattern a line, beside itself.

Out come NAME.webp and NAME.plist, which names each picture's place in it; engine/render/SpriteFrameCache.h says how.
Pictures are named by their files, without the ending, or by a line such as "medals/%s.png" that says what stands around that.
The game finds them by that name alone, so packs that are shown together need different names.
Transparent borders are cut off and remembered, and whatever is taller than wide lies on its right side.
NAME.part.svg is drawn for packs alone. NAME.parts.svg is a sheet of many pictures, each with its id and data-box="x y width height".
"""
import array
import math
import pathlib
import plistlib
import subprocess

from skeletons import part_boxes


class Picture:
    """Pixels as whole numbers, row by row from the top."""

    def __init__(self, width, height, pixels=None):
        self.width, self.height = width, height
        self.pixels = pixels or array.array("I", bytes(4 * width * height))

    def row(self, y):
        return self.pixels[y * self.width:(y + 1) * self.width]

    def part(self, x, y, width, height):
        rows = (self.row(y + i)[x:x + width] for i in range(height))
        return Picture(width, height, array.array("I", b"".join(map(bytes, rows))))

    def turned(self):
        """Clockwise by a quarter."""
        columns = (self.pixels[x::self.width][::-1] for x in range(self.width))
        return Picture(self.height, self.width, array.array("I", b"".join(map(bytes, columns))))

    def visible_box(self):
        alpha = [bytes(self.row(y))[3::4] for y in range(self.height)]
        rows = [y for y, row in enumerate(alpha) if any(row)]
        if not rows:
            return 0, 0, 1, 1
        left = min(self.width - len(alpha[y].lstrip(b"\0")) for y in rows)
        right = max(len(alpha[y].rstrip(b"\0")) for y in rows)
        return left, rows[0], right - left, rows[-1] + 1 - rows[0]

    def paste(self, picture, x, y):
        """With a copy of its edges around it, so that nothing else shines through when it is scaled."""
        for i in range(-1, picture.height + 1):
            row = picture.row(min(max(i, 0), picture.height - 1))
            start = (y + i) * self.width + x - 1
            self.pixels[start:start + len(row) + 2] = row[:1] + row + row[-1:]


def pictures(source: pathlib.Path):
    """The files that a pack is made of; none for other sources."""
    if source.suffix != ".pack":
        return []
    return [file for pattern in source.read_text().split() for file in sorted(source.parent.glob(pattern))]


def load(file):
    command = ["rsvg-convert", file] if file.suffix == ".svg" else ["cat", file]
    drawn = subprocess.run(command, check=True, stdout=subprocess.PIPE).stdout
    # Through a format that needs no decoding here.
    packed = subprocess.run(["cwebp", "-quiet", "-lossless", "-z", "0", "-exact", "-o", "-", "--", "-"],
                            check=True, input=drawn, stdout=subprocess.PIPE).stdout
    plain = subprocess.run(["dwebp", "-quiet", "-pam", "-o", "-", "--", "-"],
                           check=True, input=packed, stdout=subprocess.PIPE).stdout
    header, pixels = plain.split(b"ENDHDR\n", 1)
    fields = dict(line.split(b" ", 1) for line in header.splitlines()[1:])
    return Picture(int(fields[b"WIDTH"]), int(fields[b"HEIGHT"]), array.array("I", pixels))


def named_pictures(file):
    whole = load(file)
    if not file.name.endswith(".parts.svg"):
        return [(file.name.split(".")[0], whole)]
    return [(name, whole.part(*map(int, box))) for name, box in part_boxes(file.read_text()).items()]


def arrange(sizes):
    """Places for boxes in rows, the tallest first, in a page about as wide as high; and the page's size."""
    gap = 3  # two copied edges and a line between them
    area = sum((width + gap) * (height + gap) for width, height in sizes)
    page = max(math.ceil(math.sqrt(area) * 1.05), *(width + gap for width, _ in sizes)) + 3 & ~3
    places, x, y, row = [None] * len(sizes), 1, 1, 0
    for i in sorted(range(len(sizes)), key=lambda i: -sizes[i][1]):
        width, height = sizes[i]
        if x + width + 1 > page:
            x, y, row = 1, y + row + gap, 0
        places[i] = (x, y)
        x, row = x + width + gap, max(row, height)
    return places, (page, y + row + 1 + 3 & ~3)


def build(source: pathlib.Path, target: pathlib.Path):
    frames, parts = {}, []
    naming = next((word for word in source.read_text().split() if "%s" in word), "%s")
    for name, whole in (picture for file in pictures(source) for picture in named_pictures(file)):
        x, y, width, height = whole.visible_box()
        rotated = height > width
        part = whole.part(x, y, width, height)
        parts.append(part.turned() if rotated else part)
        frames[naming % name] = {"rect": [0, 0, width, height], "rotated": rotated, "size": [whole.width, whole.height],
                             "offset": [x + width / 2 - whole.width / 2, whole.height / 2 - y - height / 2]}
    places, size = arrange([(part.width, part.height) for part in parts])
    page = Picture(*size)
    for frame, part, place in zip(frames.values(), parts, places):
        page.paste(part, *place)
        frame["rect"][:2] = place

    header = f"P7\nWIDTH {page.width}\nHEIGHT {page.height}\nDEPTH 4\nMAXVAL 255\nTUPLTYPE RGB_ALPHA\nENDHDR\n"
    picture = target.with_suffix(".webp")
    subprocess.run(["cwebp", "-quiet", "-lossless", "-o", picture, "--", "-"], check=True, input=header.encode() + bytes(page.pixels))
    target.with_suffix(".plist").write_bytes(plistlib.dumps({"frames": frames, "metadata": {"textureFileName": picture.name}}))
