"""What all that is drawn is made of."""
import base64
import colorsys

import emoji

SVG = '<svg xmlns="http://www.w3.org/2000/svg" width="{}" height="{}" viewBox="{}">{}</svg>'
WOOD, DARK, BRASS, STONE, LEAF, STEEL = "#6b4630", "#2a1c18", "#c8a050", "#8d8a80", "#3f7d4a", "#7d8c98"


def shade(colour, factor):
    hue, light, saturation = colorsys.rgb_to_hls(*(int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)))
    return "#" + "".join(f"{round(part * 255):02x}" for part in colorsys.hls_to_rgb(hue, min(1, light * factor), saturation))


def box(x, y, width, height, fill, round=0, more=""):
    return f'<rect x="{x}" y="{y}" width="{width}" height="{height}" rx="{round}" fill="{fill}" {more}/>'


def path(outline, fill, more=""):
    return f'<path d="{outline}" fill="{fill}" {more}/>'


def line(outline, colour, width, more=""):
    return path(outline, "none", f'stroke="{colour}" stroke-width="{width}" stroke-linecap="round" {more}')


def oval(x, y, across, down, fill, more=""):
    return f'<ellipse cx="{x}" cy="{y}" rx="{across}" ry="{down}" fill="{fill}" {more}/>'


def edged(colour, width=8):
    return f'stroke="{colour}" stroke-width="{width}"'


def linked(text):
    """An emoji as the link of an <image>."""
    kind, picture = ("svg+xml", emoji.SVG.format(emoji.DRAWN[text]).encode()) if text in emoji.DRAWN else ("png", emoji.picture(text))
    return f"data:image/{kind};base64,{base64.b64encode(picture).decode()}"
