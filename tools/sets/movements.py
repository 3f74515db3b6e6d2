"""Stand-ins for what moves: a skeleton's tracks, and a node's. Each is short, can be seen, ends, and fires what it is given."""
import hashlib
import re

import emoji
import skeletons
from sets.backdrops import PIECES, piece

POSES = [0, 0, -5, 5, -10, 10, -3, 3, -8, 8]  # how a prop leans in its first rest, its second, ...; little, as it stands upright when it begins to move
HINGED, AJAR = ("🚪", "🪟", "wardrobe", "leaf", "bare_door"), 0.4  # instead of leaning, these are narrower when they have been opened, unless another picture shows that
LARGE = 450  # and these hardly sway
AIR = ("💨", "🫧")  # these have dispersed when their movement ends
BREATHES, STILL = 1, 2  # instead of swaying at rest
# What tracks do whose names don't tell, each step in so many seconds. The last two never end.
MANNERS = {
    "fades": "FadeTo(duration={0}, opacity=0)",
    "waits": "DelayTime(duration={0})",
    "blinks": "RepeatForever(Sequence(FadeTo(duration={0}, opacity=70), FadeTo(duration={0}, opacity=255)))",
    "glows": "RepeatForever(Sequence(TintTo(duration={0}, color_r=170, color_g=205, color_b=255), TintTo(duration={0}, color_r=255, color_g=255, color_b=255)))",
}
RESTS = r"idle|ilde|^opened|^closed"  # some are misspelt


def taken_apart(track, seconds):
    """NAME~SECONDS:EVENT:EVENT"""
    head, *events = track.split(":")
    name, _, given = head.partition("~")
    return name, float(given or seconds), events


def name_of(track):
    return taken_apart(without_picture(track)[0], 0)[0]


def without_picture(track):
    """A track may show a picture of its own, idle_2@🧰, or none, idle_0@. Answers that too: None where it says nothing."""
    given = re.search(r"@([^~:]*)", track)
    return (track.replace(given[0], ""), given[1]) if given else (track, None)


def animation(track, steady, changes_picture, opened, disperses, calm):
    track, picture = without_picture(track)
    rests = bool(re.search(RESTS, track.split(":")[0]))
    name, seconds, events = taken_apart(track, 2.4 if rests else 0.6)
    width = 1
    if rests:
        lean = POSES[int(re.search(r"\d*$", name)[0] or 0) % len(POSES)]
        if opened:
            lean, width = 0, opened if picture is None and (lean or name.startswith("opened")) else 1
        lean *= 0 if picture else 0.1 if steady else 1
        sway = 0 if opened or calm else 0.6 if steady else 2
        turns, sizes = [lean, lean + sway, lean, lean - sway, lean], [1, 1, 1, 1, 1] if calm == STILL else [1, 1.01, 1.015, 1.01, 1]
    else:
        turns, sizes = ([0, 4, -4, 2, 0], [1, 1.03, 1.05, 1.02, 1]) if steady else ([0, 14, -14, 7, 0], [1, 1.2, 1.25, 1.1, 1])
        if opened:
            turns = [0, 1, -1, 0.5, 0]
    keys = {"bone": "body", "times": [seconds * i / 4 for i in range(5)], "easings": ["linear"] * 5}
    goes = disperses and not rests
    shows = [{"kind": "attachment", "slot": "body", "times": [0, seconds][:1 + goes], "values": ["body" if picture is None else picture, ""][:1 + goes]}] * changes_picture
    return {"name": name, "duration": seconds,
            "timelines": [*shows, {"kind": "rotate", "values": turns, **keys}, {"kind": "scale", "values": [part for size in sizes for part in (size * width, size)], **keys}],
            "events": [{"time": seconds * (i + 1) / (len(events) + 1), "name": event} for i, event in enumerate(events)]}


def revealed(moves, held, rest):
    """Each held thing has a bone, which is shrunk to nothing in the tracks that don't show it. It grows with a movement that brings
    it, unless the rest before that shows it already.
    A track +NAME is mixed over others: it touches only what it shows, and what is held with -NAME, which it hides."""
    is_mixed = moves["name"].startswith("+")
    if is_mixed:
        moves |= {"name": moves["name"][1:], "timelines": []}
    for slot, _, _, _, _, tracks in held:
        if is_mixed and not {moves["name"], "-" + moves["name"]} & {*tracks}:
            continue
        sizes = [0, 0] if moves["name"] not in tracks else [1, 1] if "idle" in moves["name"] or rest in tracks else [0, 1]
        moves["timelines"].append({"kind": "scale", "bone": slot, "times": [0, moves["duration"] * 0.7], "easings": ["linear"] * 2,
                                   "values": [size for size in sizes for _ in "xy"]})
    return moves


def skeleton(story, picture, size, tracks, slots, held=(), opened=None, calm=0):
    """Answers the resource of a skeleton that fills the size. A picture is an emoji or a character's figure; slots are NAME or NAME:EMOJI.
    One given as NAME:EMOJI:TRACK:TRACK sits on top in those tracks. What it holds is seen in some tracks only, too:
    (slot, emoji, place from the middle, size, turn, tracks). Where opened= is given, its later rests don't lean, but have that share of its width."""
    name = "rig_" + hashlib.sha1(repr((picture, size, tracks, slots, opened, calm, *held)).encode()).hexdigest()[:10]
    if f"stage/{name}.skel" in story.sources:
        return name.upper()
    (width, height), upright = size, not emoji.is_emoji(picture)
    opened = opened or (AJAR if picture in HINGED else 1 if picture in PIECES else None)
    small = min(width * 0.42, 150)
    parts = [("body", picture, (0, height / 2 * upright), size)]
    at_times = [slot.split(":") for slot in slots if slot.count(":") > 1]
    perch = (width * 0.3, -height * 0.14) if upright else (0, height * 0.4)  # a figure has it in its hand
    held = [*held, *((slot, shown, perch, (small, small), 0, seen_in) for slot, shown, *seen_in in at_times)]
    for i, (slot, _, shown) in enumerate(slot.partition(":") for slot in slots if slot.count(":") < 2):
        place = ((i % 3 - 1) * width * 0.34, height * (0.4 if upright else -0.3) + i // 3 % 3 * small * 0.8)
        parts.append((slot, shown or "🔸", place, (small, small)))

    others = {without_picture(track)[1] for track in tracks} - {None}
    attachments = [(slot, slot, *rest) for slot, *rest in parts] + [("body", other, other, *parts[0][2:]) for other in sorted(others) if other]
    attachments += [(slot, slot, shown, (0, 0), extent) for slot, shown, _, extent, *_ in held]

    pages = {shown: page_of(story, shown, extent[0]) for _, _, shown, _, extent in sorted(attachments, key=lambda part: part[4][0])}
    story.write(f"stage/{name}.atlas", "".join(f"\n{page}.png\n    size {w} {h}\n{page}\n    at 0 0 {w} {h}\n" for page, w, h in pages.values()))
    story.sources[f"stage/{name}.skel"] = b"SKELETON1" + skeletons.packed({
        "size": list(size),
        "bones": [{"name": "body", "parent": "", "at": [width / 2, 0 if upright else height / 2]},
                  *({"name": slot, "parent": "", "at": [width / 2 + x, height / 2 + y], "turn": -turn} for slot, _, (x, y), _, turn, _ in held)],
        "slots": [{"name": slot, "bone": "body", "attachment": slot} for slot, *_ in parts]
                 + [{"name": slot, "bone": slot, "attachment": slot} for slot, *_ in held],
        "skins": [{"name": "default", "attachments": [{"slot": slot, "name": key, "picture": pages[shown][0], "at": list(place), "size": list(extent)}
                                                      for slot, key, shown, place, extent in attachments]}],
        "animations": [revealed(animation(track, upright or max(size) > LARGE, bool(others), opened, picture in AIR, calm), held, rest) for track, rest in zip(tracks, ["", *map(name_of, tracks)])]})
    return name.upper()


def page_of(story, picture, width=0):
    if emoji.is_emoji(picture):
        return emoji.add(story.sources, picture, width)
    if picture in story.figures:
        return picture, *story.figures[picture]
    return piece(story, picture)


def act(track, of_person=False):
    """A node's track, as a line of a view. With "take", a thing is taken, and a person takes something. take>REST also has its skeleton go over to that track."""
    track, _, rest = track.partition(">")
    name, seconds, strings = taken_apart(track, 0.6)
    if re.search(r"hide|(^|_)out($|_)" if of_person else r"hide|(^|_)(out|take)($|_)", name):
        steps = [f"FadeTo(duration={seconds}, opacity=0)"]
    elif re.search(r"show|appear", name):
        steps = ["Show", f"FadeTo(duration={seconds}, opacity=255)"]
    else:
        steps = [f"MoveBy(duration={seconds / 4}, pos_y={step})" for step in (16.0, -28.0, 20.0, -8.0)]
    steps += [f'CallFuncStr(str="{string}")' for string in strings]
    if rest:
        steps.insert(0, f"AnimState(track_id={rest}, looped=true, state=1)")
    return f"track {name} = Sequence({', '.join(steps)})"


def mannered(manner, track):
    name, seconds, _ = taken_apart(track, 0.6)
    return f"track {name} = {MANNERS[manner].format(seconds)}"
