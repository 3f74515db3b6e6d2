"""Writes the files that list things from all over the data: texts and their labels, sounds, resources.

So nobody edits a shared list. A file that the sources hold themselves is left as it is.
"""
import pathlib
import re

import emoji
from reading import as_json, lines_of, value

# In the order of a text's columns. The game starts in any of these where the player's system speaks it.
LANGUAGES = ["en", "fr", "ru", "kr", "de", "es", "it", "jp"]
KOREAN = "NOTOSANSCJK_REGULAR"
# A label's type, its font, and its font in Korean.
STYLES = {"text": (3, "FONT_TEXT", KOREAN), "title": (3, "FONT_TITLE", KOREAN), "bold": (3, "FONT_BOLD", KOREAN),
          "gold": (2, "FONT_GOLD", "FONT_GOLD_KOREAN"), "rich": (4, "FONT_TEXT", KOREAN)}
SOUND_SECTIONS = {"special": "special_groups", "group": "casual_groups"}
RESOURCE_TYPES = {".png": "TEX", ".jpg": "TEX", ".plist": "TEX_PACK", ".fnt": "BMFONT", ".ttf": "TTFFONT", ".otf": "TTFFONT",
                  ".ptc": "M_PARTICLE", ".ogv": "VIDEO", ".skel": "SP_SKEL", ".atlas": "SP_ATLAS", ".fsh": "SH_FRAG", ".vsh": "SH_VERT"}


def taken(sources, ending):
    return [(name, sources.pop(name)) for name in list(sources) if name.endswith(ending)]


def write_texts(sources):
    texts = {}
    for name, content in taken(sources, ".texts"):
        style = "text"
        for line in lines_of(name, content):
            with line:
                if line.text.startswith("["):
                    style = line.text.strip("[]")
                    line.require(style in STYLES, f"the styles are {', '.join(STYLES)}")
                    continue
                key, *translations = (part.strip().replace("\\n", "\n") for part in line.text.split("|"))
                line.require(1 <= len(translations) <= len(LANGUAGES), f"a text is KEY | {' | '.join(LANGUAGES)}, of which only en must be there")
                line.require(texts.setdefault(key, (style, translations))[1] == translations, f"{key} has another text elsewhere")
    for column, language in enumerate(LANGUAGES):
        strings = {key: "".join(translations[column:column + 1]) or translations[0] for key, (_, translations) in texts.items()}
        labels = {key: {"type": STYLES[style][0], "font_id": STYLES[style][2 if language == "kr" else 1], "string_id": key}
                  for key, (style, _) in texts.items()}
        sources.setdefault(f"locale/strings/{language}.str", as_json({"meta": {}, "keys": strings}))
        sources.setdefault(f"locale/labels/{language}.lconf", as_json(labels))


def write_sounds(sources):
    scores = {pathlib.PurePath(name).stem: name.removesuffix(".score") + ".ogg" for name in sources if name.endswith(".score")}
    config = {}
    for name, content in taken(sources, ".sounds"):
        for line in lines_of(name, content):
            with line:
                first, *words = line.text.split()
                if not line.depth:
                    group = config.setdefault(SOUND_SECTIONS[first], {}).setdefault(words[0], {}) if words else config.setdefault(first, {})
                    continue
                entry = group.setdefault(first, {})
                if "=" not in words[0]:
                    line.require(words[0] in scores, f"the scores are {', '.join(scores)}")
                    entry["path"] = scores[words.pop(0)]
                entry |= {key: value(text) for key, text in (word.split("=") for word in words)}
    if config:
        sources["data/resdb/sounds/all.json"] = as_json(config)


def write_emoji(sources):
    named = {code for name, content in sources.items() if name.endswith(".json") for code in re.findall(rb'"EMOJI_([0-9A-F]+)(_LARGE)?"', content)}
    for code, large in named:
        emoji.add(sources, chr(int(code, 16)), emoji.LARGE if large else 0)


def complete(sources):
    write_texts(sources)
    write_sounds(sources)
    write_emoji(sources)
    # Of no scenes: the game then looks into each as it comes near, rather than into all at its first start.
    sources.setdefault("scenes_resource_map", bytes(8))


def list_resources(files, downloaded):
    """Every picture, font, skeleton, shader and configuration goes by its file's name in capitals."""
    if "data/resdb/resources.json" in files:
        return
    keys, names = {}, {*files, *downloaded}
    for name in sorted(names):
        path = pathlib.PurePath(name)
        kind = RESOURCE_TYPES.get(path.suffix)
        is_page = kind == "TEX" and any(name[:-4] + ending in names for ending in (".atlas", ".fnt"))
        if is_page or not (kind or name.startswith("data/configs/")):
            continue
        key = path.stem.upper().replace("-", "_") + "_ATLAS" * (kind == "SP_ATLAS")
        if key in keys:
            raise SystemExit(f"{name} and {keys[key]['path']} would both be the resource {key}")
        keys[key] = {"path": name, **({"type": kind} if kind else {})}
    includes = [name for name in sorted(files) if re.fullmatch(r"data/resdb/[^/]*\.json", name)]
    files["data/resdb/resources.json"] = as_json({"meta": {"includes": includes}, "keys": keys})
