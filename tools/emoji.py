"""The pictures of the colour emoji font as stand-ins for things. NAME.emoji holds one and becomes NAME.png.

The font has them at 136 x 128. What is shown much larger than that takes NAME_large, three times as wide, whose edges are
made sharp again: each point moves away from its surroundings' average, as far as the lightest and darkest point nearby.
"""
import base64
import functools
import subprocess

from remembering import remembers

FONT = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf"
WIDTH, HEIGHT, LARGE = 136, 128, 340

SHARPENED = """<feGaussianBlur in="{0}" stdDeviation="2.2" result="average"/>
<feComposite in="{0}" in2="average" operator="arithmetic" k2="5" k3="-4" result="apart"/>
<feMorphology in="{0}" operator="erode" radius="2" result="darkest"/>
<feMorphology in="{0}" operator="dilate" radius="2" result="lightest"/>
<feBlend in="apart" in2="darkest" mode="lighten" result="apart"/>
<feBlend in="apart" in2="lightest" mode="darken" result="{0}"/>"""
# Colours and shape apart, for only what is opaque can be compared.
ENLARGED = f"""<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{3 * WIDTH}" height="{3 * HEIGHT}">
<filter id="enlarged" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB">
<feGaussianBlur in="SourceGraphic" stdDeviation="1.4" result="soft"/>
<feComponentTransfer in="soft" result="colours"><feFuncA type="discrete" tableValues="0{" 1" * 15}"/></feComponentTransfer>
<feColorMatrix in="soft" values="{"0 0 0 1 0 " * 3}0 0 0 0 1" result="shape"/>
{SHARPENED.format("colours")}{SHARPENED.format("shape")}
<feColorMatrix in="shape" type="luminanceToAlpha" result="shape"/>
<feComposite in="colours" in2="shape" operator="in"/>
</filter><image width="{3 * WIDTH}" height="{3 * HEIGHT}" filter="url(#enlarged)" xlink:href="data:image/png;base64,%s"/></svg>"""


def is_emoji(text):
    return len(text.rstrip("\ufe0f")) == 1 and ord(text[0]) >= 0x2190


def resource(text, width=0):
    return f"EMOJI_{ord(text[0]):X}" + "_LARGE" * (width >= LARGE)


def add(sources, text, width=0):
    """Sees to it that the picture is built, and answers its file's name without the ending, and its size."""
    name, scale = resource(text, width).lower(), 3 if width >= LARGE else 1
    sources[f"stage/{name}.emoji"] = text[0].encode()
    return name, scale * WIDTH, scale * HEIGHT


@functools.cache
def font():
    from fontTools.ttLib import TTFont  # slow to load, and seldom needed
    return TTFont(FONT)


@remembers
def picture(text):
    glyph = font().getBestCmap().get(ord(text[0]))
    if not glyph:
        raise SystemExit(f"There is no picture for {text}")
    return font()["CBDT"].strikeData[0][glyph].imageData


def build(source, target):
    drawn = picture(source.read_text())
    if source.stem.endswith("_large"):
        drawing = ENLARGED % base64.b64encode(drawn).decode()
        drawn = subprocess.run(["rsvg-convert"], input=drawing.encode(), check=True, stdout=subprocess.PIPE).stdout
    target.with_suffix(".png").write_bytes(drawn)
