"""Builds view files (.json) from their short form (.view).

A line is a node: its type, its name, then what it is given. Indented lines belong to it:

    Sprite lantern  Texture=LANTERN at=0.5,0.8 Blending.blend_dst=1
        track swing = RepeatForever(Sequence(RotateTo(rotate_x=5, duration=2), RotateTo(rotate_x=-5, duration=2)))
        poly flame = 0.4,0.1 0.6,0.1 0.5,0.5
        skin broken
            Sprite shards  Texture=SHARDS
        skin lit file=lantern/lit.json
        shader vert=SWAY frag=OLD_PHOTO strength=FLOAT:0.5

TYPE.KEY=VALUE sets a parameter of that adapter; without a type it is the node's own, or one that all nodes have.
Capital entries are resources, ID or PACK:FRAME. A file of skin children alone begins with "skin".
"""
import json
import re
import shlex

NODE = set("""layer use_copacity use_ccolor use_rears scale_y scale_x pos_y pos_x rpos_y rpos_x skew_y skew_x rotate_y rotate_x
    tcolor_r tcolor_g tcolor_b opacity anc_y anc_x cs_height cs_width rcs_height rcs_width visible create""".split())
# Several parameters under one name.
TOGETHER = {"at": ("rpos_x", "rpos_y"), "place": ("pos_x", "pos_y"), "size": ("rcs_width", "rcs_height"), "points": ("cs_width", "cs_height"),
            "anchor": ("anc_x", "anc_y"), "color": ("tcolor_r", "tcolor_g", "tcolor_b")}
TWICE = {"scale": ("scale_x", "scale_y"), "turn": ("rotate_x", "rotate_y")}
TOP = {"id": "custom_id", "skin_id": "skin_id"}
CREATION = {"text": "lc_id", "view": "view_id", "skin": "skin_id", "font": "font_name", "string": "string"}


def value(text):
    if text in ("true", "false"):
        return text == "true"
    if re.fullmatch(r"-?\d+", text):
        return int(text)
    if re.fullmatch(r"-?\d*\.?\d+(,-?\d*\.?\d+)+", text):
        return [float(number) for number in text.split(",")]
    return float(text) if re.fullmatch(r"-?\d*\.\d+", text) else text


def read_node(line):
    words = shlex.split(line)
    node = {"type_id": words[0], "name": words[1], "creation": {}, "params": {}}

    def give(key, text):
        owner, _, key = key.rpartition(".")
        owner = owner or ("Node" if key in NODE else node["type_id"])
        node["params"].setdefault(owner, {})[key] = value(text)

    for word in words[2:]:
        key, text = word.split("=", 1)
        if key in TOP:
            node[TOP[key]] = text
        elif key in CREATION:
            node["creation"][CREATION[key]] = text
        elif key in TOGETHER:
            for part, number in zip(TOGETHER[key], text.split(","), strict=True):
                give(part, number)
        elif key in TWICE:
            for part in TWICE[key]:
                give(part, text)
        elif key[0].isupper() and "." not in key:
            resource, _, frame = text.partition(":")
            node["creation"][key] = {"res_id": resource, **({"frame_id": frame} if frame else {})}
        else:
            give(key, text)
    return {key: content for key, content in node.items() if content != {}}


def read_track(text):
    """An action is a name with its parameters and the actions it takes in brackets."""
    words = re.findall(r'"[^"]*"|[\w.#/-]+|[(),=]', text)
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


def add_line(parent, line):
    """Adds what a line says to a node, and answers what the lines below it belong to."""
    word, _, rest = line.partition(" ")
    name, _, content = (part.strip() for part in rest.partition("="))
    if word == "track":
        parent.setdefault("tracks", {})[name] = read_track(content)
    elif word == "poly":
        parent.setdefault("polies", {})[name] = ",".join(content.split())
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


def build(source, target):
    view, open_nodes = None, []
    for number, line in enumerate(source.read_text().splitlines(), 1):
        text = line.strip()
        if not text or text.startswith("#"):
            continue
        depth = (len(line) - len(line.lstrip())) // 4
        del open_nodes[depth:]
        try:
            if depth:
                open_nodes.append(add_line(open_nodes[-1], text))
            else:
                view = {} if text == "skin" else {"view_id": target.stem, **read_node(text)}
                open_nodes.append(view)
        except (ValueError, IndexError, AttributeError) as error:
            raise SystemExit(f"{source}:{number}: {error}") from error
    target.with_suffix(".json").write_text(json.dumps(view, indent=4))
