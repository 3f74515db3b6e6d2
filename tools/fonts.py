"""Fonts for the data: those of the machine's packages, and those drawn here.

NAME.installed  names a font below /usr/share/fonts that is copied
NAME.everyday   names one of which only the letters stay that Korean, Japanese and Chinese texts of our days need
NAME.letters    draws letters with a gradient and an edge: a picture, and a .fnt that says where in it each letter lies
"""
import json
import pathlib
import subprocess
from xml.sax.saxutils import escape

INSTALLED = pathlib.Path("/usr/share/fonts")


def copy(source, target):
    target.with_suffix(".ttf").write_bytes(installed(source).read_bytes())


def thin(source, target):
    from fontTools import subset
    font = read(installed(source))
    subsetter = subset.Subsetter(subset.Options(layout_features=[], drop_tables=["BASE", "GDEF", "GPOS", "GSUB", "VORG", "vhea", "vmtx"], notdef_outline=True))
    subsetter.populate(unicodes=everyday_letters())
    subsetter.subset(font)
    font.save(target.with_suffix(".otf"))


def read(path):
    """Of a collection, the first font."""
    from fontTools.ttLib import TTFont  # slow to load, and seldom needed
    return TTFont(path, fontNumber=0, recalcBBoxes=False, recalcTimestamp=False)


def box_of(font, glyph):
    """Left, bottom, right and top of a TrueType outline, all 0 for a space. Others count as filling their line."""
    if "glyf" not in font:
        return 0, font["hhea"].descent, font["hmtx"][glyph][0], font["hhea"].ascent
    return [getattr(font["glyf"][glyph], side, 0) for side in ("xMin", "yMin", "xMax", "yMax")]


def installed(source):
    return INSTALLED / source.read_text().strip()


def everyday_letters():
    codes = set(range(0x20, 0x180)) | set(range(0x3000, 0x3100))
    for encoding, last_row in (("euc_kr", 40), ("euc_jp", 47), ("gb2312", 55)):
        for row in range(1, last_row + 1):
            for cell in range(1, 95):
                try:
                    codes.add(ord(bytes([0xA0 + row, 0xA0 + cell]).decode(encoding)))
                except UnicodeDecodeError:
                    pass
    return codes


def draw(source, target):
    look, name = json.loads(source.read_text()), source.stem
    font = read(INSTALLED / look["file"])
    size, edge, page_width = look["size"], look["edge_width"], look["page_width"]
    scale = size / font["head"].unitsPerEm
    base = round(font["hhea"].ascent * scale) + edge
    line_height = base + round(-font["hhea"].descent * scale) + edge

    shapes, lines = [], []
    x = y = row_height = 2
    for letter in sorted(set(look["letters"])):
        glyph = font.getBestCmap()[ord(letter)]
        advance = round(font["hmtx"][glyph][0] * scale) + edge
        left, bottom, right, top = (v * scale for v in box_of(font, glyph))
        width, height = (round(v + 2 * edge + 2) if right > left else 0 for v in (right - left, top - bottom))
        if x + width > page_width:
            x, y, row_height = 2, y + row_height + 2, 0
        x_offset, y_offset = round(left) - 1, round(base - top - edge) - 1
        lines.append(f"char id={ord(letter)} x={x} y={y} width={width} height={height} "
                     f"xoffset={x_offset} yoffset={y_offset} xadvance={advance} page=0")
        if width:
            shapes.append(f'<text x="{x - x_offset + edge}" y="{y - y_offset + base}">{escape(letter)}</text>')
        x, row_height = x + width + 2, max(row_height, height)
    page_height = y + row_height + 2

    shades = "".join(f'<stop offset="{i / (len(look["shades"]) - 1):.2f}" stop-color="{shade}"/>' for i, shade in enumerate(look["shades"]))
    picture = (
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{page_width}" height="{page_height}">'
        f'<defs><linearGradient id="shade" x1="0" y1="0" x2="0" y2="1">{shades}</linearGradient></defs>'
        f'<g font-family="{look["family"]}" font-weight="{look["weight"]}" font-size="{size}" fill="url(#shade)" stroke="{look["edge"]}" '
        f'stroke-width="{2 * edge}" stroke-linejoin="round" paint-order="stroke">{"".join(shapes)}</g></svg>')
    subprocess.run(["rsvg-convert", "--output", target.with_suffix(".png")], input=picture.encode(), check=True)
    target.with_suffix(".fnt").write_text("\n".join([
        f'info face="{name}" size={size}',
        f"common lineHeight={line_height} base={base} scaleW={page_width} scaleH={page_height} pages=1",
        f'page id=0 file="{name}.png"', *lines, ""]))
