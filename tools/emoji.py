"""The pictures of the colour emoji font, 136 x 128, as stand-ins for things. NAME.emoji holds one and becomes NAME.png."""
import functools

from remembering import remembers

FONT = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf"
WIDTH, HEIGHT = 136, 128


def is_emoji(text):
    return len(text.rstrip("\ufe0f")) == 1 and ord(text[0]) >= 0x2190


def resource(text):
    return f"EMOJI_{ord(text[0]):X}"


def add(sources, text):
    """Sees to it that the picture is built, and answers its file's name without the ending."""
    name = resource(text).lower()
    sources[f"stage/{name}.emoji"] = text[0].encode()
    return name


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
    target.with_suffix(".png").write_bytes(picture(source.read_text()))
