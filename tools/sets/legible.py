"""Refuses what can't be read. What lies behind a set's labels is drawn and measured, and the letters of what is said are counted."""
import base64
import pathlib
import re
import struct
import tempfile

import emoji
import packs
import views
from remembering import remembers
from sets.drawing import linked

CONTRAST = 4.5  # to 1, as people with weak eyes need it
SPEECH, NARRATION, BUBBLE, CAPTION = 170, 150, 125, 120  # letters that their boxes hold; the last two are a comic's
LETTERS_A_SECOND = 15  # that people read
LABELS = "Title", "Text", "Figure", "TTFLabel"
# Each label's ground is drawn this large, one below the other.
CELL = 32, 8
SHEET = '<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{}" height="{}">{}</svg>'
GROUND = '<svg y="{}" width="{}" height="{}" preserveAspectRatio="none" viewBox="{:.0f} {:.0f} {:.0f} {:.0f}">{}</svg>'
PICTURE = ('<svg x="{:.1f}" y="{:.1f}" width="{:.1f}" height="{:.1f}" preserveAspectRatio="none" viewBox="{}">'
           '<image width="1" height="1" preserveAspectRatio="none" {} xlink:href="{}"/></svg>')
WHOLE, MIDDLE = "0 0 1 1", ".4 .4 .2 .2"  # of a picture that stretches without its corners, nearly all is its middle
TINT = '<filter id="tint_{0}" color-interpolation-filters="sRGB"><feColorMatrix values="{1} 0 0 0 0 0 {2} 0 0 0 0 0 {3} 0 0 0 0 0 {4} 0"/></filter>'


def letters_in(words):
    """Of the longest translation."""
    return max(len(translation.strip()) for translation in words.split("|"))


def require_short(line, words, most):
    letters = letters_in(words)
    line.require(letters <= most, f"these {letters} letters run out of their box, which holds {most}: say it shorter, or make two of it")


def reading_time(words):
    return round(1 + letters_in(words) / LETTERS_A_SECOND, 1)


def labels_among(lines):
    """By name and text, for words of the same view may bring labels of the same name."""
    found = {}
    for line in lines:
        kind, *rest = line.text.split()
        if kind in LABELS:
            found[rest[0], (re.findall(r" text=(\S+)", line.text) or [""])[0]] = line
        found |= labels_among(line.below)
    return found


def light_of(colour):
    shares = [part / 255 for part in colour[:3]]
    return 0.05 + sum(weight * (share / 12.92 if share <= 0.04 else ((share + 0.055) / 1.055) ** 2.4) for weight, share in zip((0.2126, 0.7152, 0.0722), shares))


@remembers
def contrasts(colours, grounds):
    """Each with the quarter of the ground that is nearest to the colour."""
    sheet = SHEET.format(CELL[0], CELL[1] * len(grounds), "".join(GROUND.format(i * CELL[1], *CELL, *ground) for i, ground in enumerate(grounds)))
    with tempfile.NamedTemporaryFile(suffix=".svg") as file:
        pathlib.Path(file.name).write_text(sheet)
        pixels = packs.load(pathlib.Path(file.name)).pixels
    size, answers = CELL[0] * CELL[1], []
    for i, colour in enumerate(colours):
        letters, behind = light_of(colour), [light_of(struct.pack("<I", pixel)) for pixel in pixels[i * size:(i + 1) * size]]
        answers.append(sorted(max(letters / light, light / letters) for light in behind)[size // 4])
    return answers


class Painter:
    """Goes through a view in the order in which it is drawn, and finds its labels: each with its box, its colour and what lies behind it.
    Skeletons count as see-through."""

    def __init__(self, story):
        self.sources, self.texts, self.drawings, self.found = story.sources, story.texts, story.drawings, {}

    def drawing(self, resource):
        name = resource.lower()
        return self.sources.get(f"stage/{name}.svg") or self.sources.get(self.drawings.get(name))

    def link(self, resource):
        """Nothing for a frame of a pack, say."""
        if resource.startswith("EMOJI_"):
            return linked(chr(int(resource.split("_")[1], 16)))
        picture = self.drawing(resource)
        return picture and f"data:image/svg+xml;base64,{base64.b64encode(picture).decode()}"

    def extent(self, node):
        """How large it is by itself."""
        if node["type_id"] != "TTFLabel":
            header = (self.drawing(node.get("creation", {}).get("Texture", {}).get("res_id", "")) or b"")[:400].decode(errors="ignore")
            return [float((re.search(rf' {side}="([\d.]+)', header) or [0, usual])[1]) for side, usual in (("width", emoji.WIDTH), ("height", emoji.HEIGHT))]
        words = self.texts.get(node["creation"].get("lc_id"), ("", "0000"))[1].partition("|")[0].strip()
        high = node["params"]["TTFLabel"]["font_size"]
        return min(len(words) * high * 0.55, node["params"].get("Label", {}).get("width", 10000)), high

    def paint(self, node, around, behind):
        """Answers what the node and all that is on it show."""
        given = node.get("params", {}).get("Node", {})
        size = [(given.get(f"cs_{side}") or given.get(f"rcs_{side}", 0) * whole or usual) * given.get("scale_x", 1)
                for side, whole, usual in zip(("width", "height"), around[2:], self.extent(node))]
        anchor = 0 if node["type_id"] in ("Node", "BGDView") else 0.5
        place = [around[i] + given.get(f"pos_{axis}", given.get(f"rpos_{axis}", 0) * around[i + 2]) - given.get(f"anc_{axis}", anchor) * size[i] for i, axis in enumerate("xy")]
        box, colour, shown = (*place, *size), [given.get(f"tcolor_{part}", 255) for part in "rgb"], []
        if node["type_id"] == "TTFLabel":
            self.found[node["name"], re.sub("^EMPTY_.*", "", node["creation"]["lc_id"])] = box, tuple(colour), behind
        elif link := self.link(node.get("creation", {}).get("Texture", {}).get("res_id", "")):
            shown.append((box, [*colour, given.get("opacity") or 255], MIDDLE if node["type_id"] == "Scale9Sprite" else WHOLE, link))
        for child in sorted(node.get("children", {}).get("nodes", {}).values(), key=lambda child: child.get("params", {}).get("Node", {}).get("layer", 0)):
            there = child.get("params", {}).get("Node", {})
            its = self.paint(child, box, behind + shown)
            shown += its if there.get("create", True) and there.get("visible", True) and there.get("opacity", 255) else []
        return shown


def ground_of(x, y, width, height, behind):
    """A part of the view, upside down as pictures are, and what is seen there."""
    shown = ""
    for (left, low, across, tall), tint, part, link in behind:
        if left < x + width and x < left + across and low < y + height and y < low + tall:
            name = "_".join(map(str, tint))
            if min(tint) < 255:
                shown += TINT.format(name, *(share / 255 for share in tint))
            shown += PICTURE.format(left, -low - tall, across, tall, part, f'filter="url(#tint_{name})"' * (min(tint) < 255), link)
    return x, -y - height, width, height, shown


def require_readable(stage, layers):
    """The set's own labels, in the colour that the view gives them."""
    story, own = stage.story, labels_among([line for lines in layers for line in lines])
    if not own:
        return
    (_, view), = views.read_views(stage.path, story.sources[stage.path], story.view_words)
    painter = Painter(story)
    painter.paint(view | {"type_id": "Node", "params": {"Node": {"cs_width": stage.floor.size[0], "cs_height": stage.floor.size[1]}}}, (0, 0, 0, 0), [])
    for key, line in own.items():
        line.require(key in painter.found, f"nobody can tell what lies behind {key[0]} in {stage.view}")
    labels = {key: painter.found[key] for key in own if painter.found[key][2]}
    measured = contrasts([colour for _, colour, _ in labels.values()], [ground_of(*box, behind) for box, _, behind in labels.values()]) if labels else []
    for key, ratio in zip(labels, measured):
        own[key].require(ratio >= CONTRAST, f"{key[0]} can't be read in {stage.view}: its contrast with what lies behind it is {ratio:.1f} : 1, "
                                             f"and should be {CONTRAST}. Leave out its color=, or lay a Plate under it")
