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

SVG = f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{WIDTH}" height="{HEIGHT}">{{}}</svg>'
SHARPENED = """<feGaussianBlur in="{0}" stdDeviation=".73" result="average"/>
<feComposite in="{0}" in2="average" operator="arithmetic" k2="5" k3="-4" result="apart"/>
<feMorphology in="{0}" operator="erode" radius=".7" result="darkest"/>
<feMorphology in="{0}" operator="dilate" radius=".7" result="lightest"/>
<feBlend in="apart" in2="darkest" mode="lighten" result="apart"/>
<feBlend in="apart" in2="lightest" mode="darken" result="{0}"/>"""
# Colours and shape apart, for only what is opaque can be compared.
ENLARGED = f"""<filter id="enlarged" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB">
<feGaussianBlur in="SourceGraphic" stdDeviation=".5" result="soft"/>
<feComponentTransfer in="soft" result="colours"><feFuncA type="discrete" tableValues="0{" 1" * 15}"/></feComponentTransfer>
<feColorMatrix in="soft" values="{"0 0 0 1 0 " * 3}0 0 0 0 1" result="shape"/>
{SHARPENED.format("colours")}{SHARPENED.format("shape")}
<feColorMatrix in="shape" type="luminanceToAlpha" result="shape"/>
<feComposite in="colours" in2="shape" operator="in"/>
</filter><image width="{WIDTH}" height="{HEIGHT}" filter="url(#enlarged)" xlink:href="data:image/png;base64,%s"/>"""

# What the font draws otherwise than it is meant: its squares shine like jelly, its pistol is a toy, its open lock looks shut when small,
# its notes are thin dark lines, its door is as orange as none in the house, and its tap is a signboard.
BOARD = """<rect width="136" height="128" rx="5" fill="{}"/>
<rect x="5" y="5" width="126" height="118" rx="3" fill="#fff" fill-opacity=".07" stroke="#000" stroke-opacity=".25" stroke-width="2"/>"""
PISTOL = """<path d="M84 68H116L126 112Q112 120 98 114z" fill="#5c4030"/><path d="M94 78l24-2M97 88l23-2M99 98l24-2" stroke="#3c281c" stroke-width="3"/>
<path d="M54 70Q56 94 86 88M72 70q-2 10 4 14" fill="none" stroke="#2c343c" stroke-width="5"/><path d="M16 52H122V70H24z" fill="#9aa6b0"/>
<rect x="8" y="32" width="114" height="26" rx="5" fill="#7c8a96"/><path d="M14 38H116M92 42v12M99 42v12M106 42v12" stroke="#56616c" stroke-width="3"/><path d="M16 32v-6h8v6M110 32v-6h8v6" fill="#7c8a96"/>"""
OPEN_LOCK = """<path d="M50 62V36a24 24 0 0 0-48 0V50" transform="translate(10)" fill="none" stroke="#3c4650" stroke-width="17"/>
<path d="M50 62V36a24 24 0 0 0-48 0V50" transform="translate(10)" fill="none" stroke="#b4c0c8" stroke-width="10"/>
<rect x="42" y="58" width="86" height="64" rx="9" fill="#e8ac38" stroke="#7a4e16" stroke-width="4"/><path d="M85 78a9 9 0 0 1 4 17l3 15H78l3-15a9 9 0 0 1 4-17z" fill="#4a2e0c"/>"""
SHEET = '<rect x="10" y="8" width="116" height="112" rx="3" fill="#f8f4e8" stroke="#8a7a5c" stroke-width="4"/>' + "".join(f'<path d="M18 {y}H118" stroke="#b0a48c" stroke-width="2"/>' for y in range(34, 99, 16)) + """
<path d="M44 84V44L92 34V74" fill="none" stroke="#1c2430" stroke-width="6"/><path d="M44 44L92 34V46L44 56z" fill="#1c2430"/>
<ellipse cx="34" cy="86" rx="13" ry="10" fill="#1c2430"/><ellipse cx="82" cy="76" rx="13" ry="10" fill="#1c2430"/>"""
DOOR = """<rect x="31" y="4" width="74" height="120" rx="3" fill="#6b4630" stroke="#402a1d" stroke-width="7"/>
<path d="M43 16H93V64H43zM43 74H93V112H43z" fill="#80543a" stroke="#553826" stroke-width="2"/><circle cx="96" cy="69" r="4.5" fill="#c8a050"/>"""
TAP = """<path d="M8 70H128L114 116H22z" fill="#c4ccd4" stroke="#6a7682" stroke-width="5"/><path d="M20 74H116L112 86H24z" fill="#8a98a4"/>
<path d="M44 66V34Q44 18 62 18H76Q92 18 92 34V44" fill="none" stroke="#8a98a4" stroke-width="13"/><path d="M26 40H44" stroke="#8a98a4" stroke-width="9"/>
<path d="M92 50V72" stroke="#7fc8e8" stroke-width="7" stroke-linecap="round"/>"""
COLOURS = {"🟥": "#a8443c", "🟧": "#d8843c", "🟨": "#dcb450", "🟩": "#4a9660", "🟦": "#3a74a8", "🟪": "#6e4a8c", "🟫": "#7c5238", "⬛": "#182028", "⬜": "#e8ecec"}
DRAWN = {"🔫": PISTOL, "🔓": OPEN_LOCK, "🎼": SHEET, "🚪": DOOR, "🚰": TAP} | {square: BOARD.format(colour) for square, colour in COLOURS.items()}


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


@functools.cache
def with_skin():
    """Hands and people have the font's cartoon yellow, unless a sign for their skin follows."""
    skin = font().getBestCmap()[0x1F3FC]
    tables = [table for lookup in font()["GSUB"].table.LookupList.Lookup for table in lookup.SubTable if hasattr(table, "ligatures")]
    return {first: joined.LigGlyph for table in tables for first, ligatures in table.ligatures.items() for joined in ligatures if joined.Component == [skin]}


@remembers
def picture(text):
    glyph = font().getBestCmap().get(ord(text[0]))
    if not glyph:
        raise SystemExit(f"There is no picture for {text}")
    glyph = with_skin().get(glyph, glyph)
    return font()["CBDT"].strikeData[0][glyph].imageData


def build(source, target):
    text, zoom = source.read_text(), "3" if source.stem.endswith("_large") else "1"
    if zoom == "1" and text not in DRAWN:
        target.with_suffix(".png").write_bytes(picture(text))
        return
    drawing = SVG.format(DRAWN[text] if text in DRAWN else ENLARGED % base64.b64encode(picture(text)).decode())
    subprocess.run(["rsvg-convert", "--zoom", zoom, "-o", target.with_suffix(".png")], input=drawing.encode(), check=True)
