"""Builds skeletons from drawings and their rigs.

NAME.parts.svg shows the whole figure in its setup pose. Every group with a data-box="x y width height" is a part picture;
what is shown only now and then is drawn in place too, inside <defs>. NAME.rig says how the parts hang together,
as JSON in the coordinates of the drawing:

    size, origin    of the figure; the origin is where it stands
    density         pixels of the atlas for one unit of the drawing
    bones           [name, parent, joint x, joint y], parents first
    slots           from the back to the front: {slot, bone, parts, blend, color, mesh}; a slot is named after its first
                    part and takes its bone's name from itself unless told otherwise
        mesh        {grid: [columns, rows], pulls: bones that bend the part, each from its joint to that of the next}
    points          {name, slot, at, turn}
    animations      {name: {duration, bones: {bone: {rotate, move, scale, shear: keys}},
                     slots: {slot: {color, show, bend: keys}}, order: keys, events: [[time, name]]}}

A key is [time, values..., easing]; the easing, one of those below, may be left out. Angles turn anticlockwise, y goes up.
{"sway": amplitude, "phase", "cycles", "around"} in place of keys swings by itself, and so may lists of it, one a value.
Bends take [swell, lean, stretch], each as a share of the part's size; its lower edge stays. Orders take pairs
[slot, the slot it moves right in front of].

Out come NAME.png and NAME.atlas, NAME.json, and NAME.skel, which holds the same tree packed. The tree:

    size            [width, height]
    bones           {name, parent, at: [x, y], turn, scale, shear}, relative to the parent, parents first
    slots           {name, bone, color: [r, g, b, a], blend: "add", "multiply" or "screen", attachment}
    skins           {name, attachments: {slot, name, kind, picture, ...}}, the default one first; by kind:
        (none)      at, turn, scale, size: a picture hung on the slot's bone
        mesh        corners, picture-corners, triangles, pulls: [bone, weight, bone, weight ...] for each corner
        linked      mesh: the mesh of the same slot whose corners it shares
        point       at, turn
    animations      {name, duration, timelines, events: {time, name}}
        timelines   {kind, times, values, easings: "linear", "step" or [x, y, x, y] for each key}; by kind:
        rotate, move, scale, shear  of a bone, on top of the setup pose
        color, attachment           of a slot
        bend                        of a slot's attachment: how far each corner moves
        order                       the names of all slots for each key
"""
import json
import math
import pathlib
import re
import struct
import subprocess
import tempfile
import xml.etree.ElementTree as ElementTree

EASINGS = {"linear": "linear", "step": "step", "smooth": [0.37, 0, 0.63, 1], "in": [0.5, 0, 0.9, 0.6],
           "out": [0.1, 0.4, 0.5, 1], "spring": [0.3, 1.5, 0.6, 1]}
PAGE_WIDTH, GAP = 1024, 4


# --- The atlas

def part_boxes(drawing):
    tree = ElementTree.fromstring(drawing)
    return {part.get("id"): [float(n) for n in part.get("data-box").split()]
            for part in tree.iter() if part.get("data-box")}


def pack(boxes, density):
    """Rows of parts, the tallest first; whatever is taller than wide lies on its side."""
    sizes = {name: (math.ceil(box[2] * density), math.ceil(box[3] * density)) for name, box in boxes.items()}
    places, x, y, row = {}, GAP, GAP, 0
    for name in sorted(sizes, key=lambda name: (-min(sizes[name]), name)):
        turned = sizes[name][1] > sizes[name][0]
        width, height = reversed(sizes[name]) if turned else sizes[name]
        if x + width + GAP > PAGE_WIDTH:
            x, y, row = GAP, y + row + GAP, 0
        places[name] = (x, y, width, height, turned)
        x, row = x + width + GAP, max(row, height)
    return places, y + row + GAP


def write_atlas(drawing, boxes, density, target):
    places, height = pack(boxes, density)
    lines = ["", target.name + ".png", f"    size {PAGE_WIDTH} {height}"]
    content = re.search(r"<svg[^>]*>(.*)</svg>", drawing, re.S).group(1)
    page = [f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" '
            f'width="{PAGE_WIDTH}" height="{height}"><defs>{content}</defs>']
    for name, (x, y, width, height_on_page, turned) in places.items():
        lines += [name, f"    at {x} {y} {width} {height_on_page}"] + ["    turned"] * turned
        move = f"translate({x + width} {y}) rotate(90)" if turned else f"translate({x} {y})"
        upright = (height_on_page, width) if turned else (width, height_on_page)
        box = " ".join(map(str, boxes[name]))
        page.append(f'<g transform="{move}"><svg width="{upright[0]}" height="{upright[1]}" viewBox="{box}" '
                    f'preserveAspectRatio="none"><use xlink:href="#{name}"/></svg></g>')
    target.with_suffix(".atlas").write_text("\n".join(lines) + "\n")
    with tempfile.NamedTemporaryFile("w", suffix=".svg") as file:
        file.write("".join(page) + "</svg>")
        file.flush()
        subprocess.run(["rsvg-convert", "--output", target.with_suffix(".png"), file.name], check=True)


# --- The skeleton

class Rig:
    def __init__(self, rig, boxes):
        self.rig, self.boxes = rig, boxes
        self.joints = {name: (x, y) for name, _, x, y in rig["bones"]}
        self.slots = [{"slot": slot["parts"][0], **slot} for slot in rig["slots"]]
        for slot in self.slots:
            slot.setdefault("bone", slot["slot"])

    def tree(self):
        return {
            "size": self.rig["size"],
            "bones": [self.bone(*bone) for bone in self.rig["bones"]],
            "slots": [{"name": slot["slot"], "bone": slot["bone"], "attachment": slot["parts"][0],
                       **{key: slot[key] for key in ("blend", "color") if key in slot}} for slot in self.slots],
            "skins": [{"name": "default", "attachments":
                       [self.attachment(slot, part) for slot in self.slots for part in slot["parts"]]
                       + [self.point(**point) for point in self.rig.get("points", [])]}],
            "animations": [self.animation(name, **parts) for name, parts in self.rig["animations"].items()],
        }

    def bone(self, name, parent, x, y):
        from_x, from_y = self.joints[parent] if parent else self.rig["origin"]
        return {"name": name, "parent": parent or "", "at": [x - from_x, from_y - y]}

    def on_bone(self, bone, x, y):
        return [x - self.joints[bone][0], self.joints[bone][1] - y]

    def slot(self, name):
        return next(slot for slot in self.slots if slot["slot"] == name)

    def point(self, name, slot, at, turn=0):
        return {"kind": "point", "name": name, "slot": slot, "at": self.on_bone(self.slot(slot)["bone"], *at), "turn": turn}

    def attachment(self, slot, part):
        x, y, width, height = self.boxes[part]
        result = {"slot": slot["slot"], "name": part}
        if "mesh" not in slot:
            return {**result, "at": self.on_bone(slot["bone"], x + width / 2, y + height / 2), "size": [width, height]}
        grid, columns = self.grid(slot), slot["mesh"]["grid"][0]
        corners = [(x + u * width, y + v * height) for u, v in grid]
        squares = [i for i in range(len(grid) - columns - 1) if i % (columns + 1) < columns]
        result |= {"kind": "mesh", "picture-corners": [n for point in grid for n in point],
                   "corners": [n for corner in corners for n in self.on_bone(slot["bone"], *corner)],
                   "triangles": [i + step for i in squares for step in (0, 1, columns + 1, columns + 1, 1, columns + 2)]}
        if "pulls" in slot["mesh"]:
            result["pulls"] = [self.pulls(slot["mesh"]["pulls"], corner) for corner in corners]
        return result

    def grid(self, slot):
        columns, rows = slot["mesh"]["grid"]
        return [(column / columns, row / rows) for row in range(rows + 1) for column in range(columns + 1)]

    def pulls(self, bones, corner):
        """The nearer a bone, the stronger it pulls; the last one reaches no further than its joint."""
        weights = []
        for bone, following in zip(bones, bones[1:] + bones[-1:]):
            distance = distance_to_line(corner, self.joints[bone], self.joints[following])
            weights.append((1 / (distance + 4) ** 4, bone))
        strongest = sorted(weights, reverse=True)[:3]
        total = sum(weight for weight, _ in strongest)
        return [item for weight, bone in strongest for item in (bone, round(weight / total, 4))]

    # --- Animations

    def animation(self, name, duration, bones={}, slots={}, order=[], events=[]):
        timelines = [self.timeline(kind, keys, duration, bone=bone)
                     for bone, kinds in bones.items() for kind, keys in kinds.items()]
        for slot, kinds in slots.items():
            for kind, keys in kinds.items():
                timelines.append(self.slot_timeline(slot, kind, keys, duration))
        if order:
            timelines.append({"kind": "order", "times": [key[0] for key in order],
                              "values": [self.order(key[1:]) for key in order]})
        return {"name": name, "duration": duration, "timelines": timelines,
                "events": [{"time": time, "name": event} for time, event in events]}

    def slot_timeline(self, slot, kind, keys, duration):
        if kind == "show":
            return {"kind": "attachment", "slot": slot, "times": [key[0] for key in keys], "values": [key[1] or "" for key in keys]}
        timeline = self.timeline(kind, keys, duration, slot=slot)
        if kind == "bend":
            part = timeline["attachment"] = self.slot(slot)["parts"][0]
            bends = zip(*[iter(timeline["values"])] * 3)
            timeline["values"] = [round(n, 3) for bend in bends for u, v in self.grid(self.slot(slot)) for n in
                                  bent(u, 1 - v, self.boxes[part], *bend)]
        return timeline

    def timeline(self, kind, keys, duration, **target):
        if isinstance(keys, dict) or isinstance(keys[0], dict):
            sways = keys if isinstance(keys, list) else [keys]
            steps = 16 * max(math.ceil(sway.get("cycles", 1)) for sway in sways)
            keys = [[duration * i / steps, *(swayed(i / steps, **sway) for sway in sways), "linear"] for i in range(steps + 1)]
        eased = [key if isinstance(key[-1], str) else key + ["smooth"] for key in keys]
        return {"kind": kind, **target, "times": [key[0] for key in eased],
                "values": [round(value, 4) for key in eased for value in key[1:-1]],
                "easings": [EASINGS[key[-1]] for key in eased]}

    def order(self, moves):
        order = [slot["slot"] for slot in self.slots]
        for slot, behind in moves:
            order.remove(slot)
            order.insert(order.index(behind) + 1, slot)
        return order


def distance_to_line(point, start, end):
    along = (end[0] - start[0], end[1] - start[1])
    length = along[0] ** 2 + along[1] ** 2
    share = ((point[0] - start[0]) * along[0] + (point[1] - start[1]) * along[1]) / length if length else 0
    share = min(1, max(0, share))
    return math.dist(point, (start[0] + along[0] * share, start[1] + along[1] * share))


def swayed(share, sway, phase=0, cycles=1, around=0):
    return around + sway * math.sin(2 * math.pi * (share * cycles + phase))


def bent(across, up, box, swell, lean, stretch):
    return (box[2] * (swell * (across - 0.5) * math.sin(math.pi * up) + lean * up * up), box[3] * stretch * up)


# --- The packed tree

def packed_count(count):
    result = bytearray()
    while count > 127:
        result.append(count & 127 | 128)
        count >>= 7
    return bytes(result) + bytes([count])


def packed_text(text):
    return packed_count(len(text.encode())) + text.encode()


def packed(value):
    if isinstance(value, str):
        return b"T" + packed_text(value)
    if isinstance(value, dict):
        return b"M" + packed_count(len(value)) + b"".join(packed_text(key) + packed(item) for key, item in value.items())
    if not isinstance(value, list):
        return b"N" + struct.pack("<f", value)
    if value and all(isinstance(item, (int, float)) for item in value):
        return b"F" + packed_count(len(value)) + struct.pack(f"<{len(value)}f", *value)
    return b"L" + packed_count(len(value)) + b"".join(map(packed, value))


def build(source: pathlib.Path, target: pathlib.Path):
    """Builds one rig; the target gives folder and name."""
    rig, drawing = json.loads(source.read_text()), source.with_suffix(".parts.svg").read_text()
    boxes = part_boxes(drawing)
    write_atlas(drawing, boxes, rig["density"], target.with_suffix(""))
    tree = Rig(rig, boxes).tree()
    target.with_suffix(".json").write_text(json.dumps(tree, separators=(",", ":")))
    target.with_suffix(".skel").write_bytes(b"SKELETON1" + packed(tree))
