"""Builds view files (.json) from their short form (.view).

A line is a node: its type, its name, then what it is given. Indented lines belong to it:

    Sprite lantern  Texture=LANTERN at=0.5,0.8 Blending.blend_dst=1
        track swing = RepeatForever(Sequence(RotateTo(rotate_x=5, duration=2), RotateTo(rotate_x=-5, duration=2)))
        poly flame = 0.4,0.1 0.6,0.1 0.5,0.5
        graph PATH = 0.1,0.2 0.5,0.6:MIDDLE 0.9,0.2
        skin broken
            Sprite shards  Texture=SHARDS
        skin lit file=lantern/lit.json
        shader vert=SWAY frag=OLD_PHOTO strength=FLOAT:0.5

TYPE.KEY=VALUE sets a parameter of that adapter; without a type it is the node's own, or one that all nodes have.
Capital entries are resources: ID, PACK:FRAME or an emoji. A graph's points are numbered from 1, each linked to the next;
or, where paths follow a bar, from 0 and linked along those: 0.1,0.2 0.5,0.6 0.9,0.2 0.5,0.9 | 0-1-2 1-3.

Every node at the margin is a view, named as the node or by view_id=. With load=POLICY the views loader knows it as a basic view,
with load=CHAPTER as one that has a skin for each chapter. A file of skin children alone begins with "skin".

A word stands for lines that recur. Those of a .view file are its own, those of a .words file everybody's:

    word Lantern glow=GLOW
        Sprite $name  Texture=LANTERN
            Sprite light  Texture=$glow
    Lantern left  glow=BLUE_GLOW at=0.2,0.5

What the word doesn't take itself, and the lines below it, go to its first line.
"""
import hashlib
import pathlib
import re

import emoji
from reading import Line, as_json, tree_of, value, words_of
from remembering import remembered

NODE = set("""layer use_copacity use_ccolor use_rears scale_y scale_x pos_y pos_x rpos_y rpos_x skew_y skew_x rotate_y rotate_x
    tcolor_r tcolor_g tcolor_b opacity anc_y anc_x cs_height cs_width rcs_height rcs_width visible create""".split())
# Several parameters under one name.
TOGETHER = {"at": ("rpos_x", "rpos_y"), "place": ("pos_x", "pos_y"), "size": ("rcs_width", "rcs_height"), "points": ("cs_width", "cs_height"),
            "anchor": ("anc_x", "anc_y"), "color": ("tcolor_r", "tcolor_g", "tcolor_b")}
TWICE = {"scale": ("scale_x", "scale_y"), "turn": ("rotate_x", "rotate_y")}
TOP = {"id": "custom_id", "skin_id": "skin_id", "view_id": "view_id", "load": "load"}
CREATION = {"text": "lc_id", "view": "view_id", "skin": "skin_id", "font": "font_name", "string": "string"}
# Of the options that only some kinds of nodes have, those that sets give without the kind's name.
OF_KINDS = {"to_prev_scene", "swal_touches", "is_touchable", "enable_all_gestures"}
OPTIONS = {*NODE, *OF_KINDS, *TOGETHER, *TWICE, *TOP, *CREATION}


def read_node(line):
    words = words_of(line)
    node = {"type_id": words[0], "name": words[1], "creation": {}, "params": {}}

    def give(key, text):
        owner, _, key = key.rpartition(".")
        owner = owner or ("Node" if key in NODE else "Sprite" if key == "stretched" else node["type_id"])
        node["params"].setdefault(owner, {})[key] = value(text)

    given = dict(word.split("=", 1) for word in words[2:])
    width = float(given.get("points", "0").partition(",")[0]) if given.get("stretched") == "true" else 0
    for key, text in given.items():
        if key in TOP:
            node[TOP[key]] = text
        elif key in CREATION:
            node["creation"][CREATION[key]] = text
        elif key in TOGETHER:
            if key == "place":  # instead of a word's own at=, which would win
                for part in TOGETHER["at"]:
                    node["params"].get("Node", {}).pop(part, None)
            for part, number in zip(TOGETHER[key], text.split(","), strict=True):
                give(part, number)
        elif key in TWICE:
            for part in TWICE[key]:
                give(part, text)
        elif key[0].isupper() and "." not in key:
            resource, _, frame = text.partition(":")
            resource = emoji.resource(resource, width) if emoji.is_emoji(resource) else resource
            node["creation"][key] = {"res_id": resource, **({"frame_id": frame} if frame else {})}
        else:
            give(key, text)
    return {key: content for key, content in node.items() if content != {}}


def read_track(text):
    """An action is a name with its parameters and the actions it takes in brackets."""
    words = re.findall(r'"[^"]*"|[\w.#/@|-]+|[(),=]', text)
    actions = []

    def action(taker):
        name, info = words.pop(0), {"act_id": len(actions) + 1, "il": [], "ol": taker}
        actions.append(info)
        params = {}
        if words and words[0] == "(":
            words.pop(0)
            while words[0] != ")":
                if words[0] == ",":
                    words.pop(0)
                elif words[1] == "=":
                    key, _, content = words.pop(0), words.pop(0), words.pop(0)
                    owner = "FiniteTime" if key == "duration" else "RunTrack" if key == "track_id" and name != "AnimState" else name
                    params.setdefault(owner, {})[key] = value(content.strip('"'))
                else:
                    info["il"].append(action(info["act_id"]))
            words.pop(0)
        info.update({"ilc": len(info["il"]), "str_id": name, "params": params})
        return info["act_id"]

    action(-1)
    return actions


def read_graph(text):
    places, bar, paths = text.partition("|")
    points = dict(enumerate((word.partition(":") for word in places.split()), 0 if bar else 1))
    paths = [list(map(int, path.split("-"))) for path in paths.split()] if bar else [list(points)]
    edges = [edge for path in paths for a, b in zip(path, path[1:]) for edge in ((a, b), (b, a))]
    nodes = {str(number): {"str_id": name, "pos_x": value(place)[0], "pos_y": value(place)[1],
                           "links": [other for one, other in edges if one == number]}
             for number, (place, _, name) in points.items()}
    return {"top_id": max(points, default=0), "nodes": nodes}


def add_line(parent, line):
    """Adds what a line says to a node, and answers what the lines below it belong to."""
    word, _, rest = line.partition(" ")
    name, _, content = (part.strip() for part in rest.partition("="))
    if word == "track":
        parent.setdefault("tracks", {})[name] = read_track(content)
    elif word == "poly":
        parent.setdefault("polies", {})[name] = ",".join(content.split())
    elif word == "graph":
        parent.setdefault("graphs", {})[name] = read_graph(content)
    elif word == "shader":
        given = dict(part.split("=") for part in rest.split())
        parent["shader"] = {stage: given.pop(stage, "") for stage in ("vert", "frag")}
        uniforms = {key: text.split(":") for key, text in given.items()}
        parent["shader"]["uni"] = {key: {"t": kind, "v": value(text)} for key, (kind, text) in uniforms.items()}
    elif word == "skin":
        skin, _, file = rest.partition(" file=")
        return parent.setdefault("skins", {}).setdefault(skin, {"children": {"nodes": {}, **({"path": file} if file else {})}})
    else:
        node = read_node(line)
        parent.setdefault("children", {}).setdefault("nodes", {})[node["name"]] = node
        return node
    return None


def spelt_out(line, words):
    """The lines that a line stands for: itself, unless it begins with a word."""
    if line.text.partition(" ")[0] not in words:
        return [line]
    word, *rest = words_of(line.text, keep_quotes=True)
    given = {key: text for key, _, text in (part.partition("=") for part in words[word].text.split()[2:])}
    given["name"] = rest.pop(0) if rest and "=" not in rest[0] else ""
    others = [part for part in rest if part.partition("=")[0] not in given]
    given |= dict(part.split("=", 1) for part in rest if part not in others)

    def filled(model):
        copy = Line(line.place, 0, re.sub(r"\$\{?(\w+)\}?", lambda found: given[found[1]], model.text))
        copy.below = [filled(below) for below in model.below]
        return copy

    first, *more = map(filled, words[word].below)
    first.text = " ".join([first.text, *others])
    first.below += line.below
    return [plain for each in [first, *more] for plain in spelt_out(each, words)]


def add_lines(parent, lines, words):
    for line in lines:
        with line:
            for plain in spelt_out(line, words):
                add_lines(add_line(parent, plain.text), plain.below, words)


def words_among(lines):
    return {line.text.split()[1]: line for line in lines if line.text.startswith("word ")}


def read_views(name, content, shared_words):
    """Each view of a file, with the path that the game looks for it at."""
    lines = tree_of(name, content)
    words = shared_words | words_among(lines)
    for line in (line for line in lines if not line.text.startswith("word ")):
        with line:
            root = spelt_out(line, words)[0]
            view = {} if root.text == "skin" else read_node(root.text)
            path = f"data/views/{view.setdefault('view_id', view['name']).lower()}.json" if view else str(pathlib.PurePath(name).with_suffix(".json"))
            add_lines(view, root.below, words)
        yield path, view


def written(path, view):
    policy = view.pop("load", None)
    is_cutscene = view.get("custom_id") == "CUTSCENE" and policy != "CHAPTER"
    return path, view.get("view_id"), "CUTSCENE" if is_cutscene else policy, as_json(view)


def translate(sources):
    """Puts views in place of their short forms, and lists them for the views loader."""
    shared_words, loader = {}, {"basic_views": [], "cutscenes_views": [], "views_for_chapter": []}
    all_words = hashlib.sha1(b"".join(content for name, content in sources.items() if name.endswith(".words"))).digest()
    for name in [name for name in sources if name.endswith(".words")]:
        for word, line in words_among(tree_of(name, sources.pop(name))).items():
            line.require(shared_words.setdefault(word, line) is line, f"this word stands in {shared_words[word].place} already")
    for name in [name for name in sources if name.endswith(".view")]:
        content = sources.pop(name)
        views = remembered(all_words + name.encode() + content, lambda: [written(*each) for each in read_views(name, content, shared_words)])
        for path, view_id, policy, text in views:
            if path in sources:
                raise SystemExit(f"{name}: there is another view {view_id}")
            if policy in ("CHAPTER", "CUTSCENE"):
                loader["views_for_chapter" if policy == "CHAPTER" else "cutscenes_views"].append(view_id)
            elif policy:
                loader["basic_views"].append({"view_id": view_id, "load_policy": policy})
            sources[path] = text
    sources.setdefault("data/configs/views_loader_config.json", as_json(loader))
