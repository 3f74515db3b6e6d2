"""What stands in a scene: props, characters, catchers and exits."""
import json
import plistlib
import re

import emoji
from reading import Line
from sets import movements
from sets.cast import figure_of
from sets.grammar import MARGIN, SCENE, Entry, merge, word
from sets.scenes import Thing, spelt, write_item_close_up

# Layers; things that share a place lie in the order of their lines. From 100 on, the scene would move them by parallax.
PROPS, TARGETS, FIGURES, CATCHERS = 1, 20, 30, 50
CATCHER_KINDS = {"tap": 1, "drag": 1, "opens": 3, "pick-up": 4, "takes": 5, "interaction": 6, "talks": 7, "says": 8, "checks": 15}
SWIPES = {"UP": "0.5,0.2 0.5,0.8", "DOWN": "0.5,0.8 0.5,0.2", "LEFT": "0.8,0.5 0.2,0.5", "": "0.2,0.5 0.8,0.5"}
FIGURE_SIZE = (336, 720)


def sprite(picture):
    """How an emoji of a thing's size begins its line."""
    return lambda thing: f"Sprite Texture={picture} stretched=true points={thing.size[0]},{thing.size[1]}"


def skeleton(story, kind, picture, tracks, slots, held=()):
    def head(thing):
        rig = movements.skeleton(story, picture, thing.size, tracks, slots, held or getattr(thing, "slots", ()))
        rest = next((re.split("[@~:]", track)[0] for track in tracks if "idle" in track), None)
        rests = f" Animation.track={rest} Animation.looped=true Animation.state=1" if rest else ""
        return f"{kind} Atlas={rig}_ATLAS Skeleton={rig} points={thing.size[0]},{thing.size[1]}{rests}"
    return head


@word("prop", SCENE)
def prop(stage, entry):
    if entry.flag("hidden"):
        entry.options["visible"] = "false"
    tracks, slots = entry.take_list("tracks"), entry.take_list("slots")
    picture = entry.take("picture", entry.picture or "📦")
    head = skeleton(stage.story, "Spine", picture, tracks or ["idle"], slots) if tracks or slots else sprite(picture)
    for name in entry.names:
        stage.add(Thing(again(entry), name, head, None, PROPS))


@word("arrow", SCENE)
def arrow(stage, entry):
    """Shows a gesture when the script plays it: to the right unless turned, or clockwise."""
    shape = " path_type=1 segment_angle=330 move_time=2" * entry.flag("round")
    stage.add(Thing(entry, entry.names[0], lambda thing: f"GestureArrow points={thing.size[0]},{thing.size[1]}{shape}", None, CATCHERS + 20))


@word("toy", SCENE)
def toy(stage, entry):
    """A prop that moves by itself when it is tapped, and reports a point with _START and with _FINISH."""
    name, point = entry.names
    draws = skeleton(stage.story, "StoryLineActionAnim", entry.picture, ["idle", "action"], [])
    plays = f"start_sp={point}_START finish_sp={point}_FINISH start_track=idle action_track=action final_track=idle dtype=2 dvisible=false"
    thing = Thing(entry, name, lambda thing: f"{draws(thing)} {plays}", None, PROPS)
    thing.lines.append("poly POLY = 0,0 1,0 1,1 0,1")
    stage.add(thing)


def again(entry):
    """For each of several things on one line."""
    copy = object.__new__(type(entry))
    copy.__dict__ = entry.__dict__ | {"options": dict(entry.options)}
    return copy


@word("character", SCENE)
def character(stage, entry):
    """All states of a character stand in one place. With an emoji, it looks like that."""
    who, *states = entry.names
    figure, tracks, slots = entry.picture or figure_of(stage.story, who), entry.take_list("tracks") or ["idle"], entry.take_list("slots")
    behaviour = {"touchable": entry.take("touchable", "true") == "true",
                 **{key: entry.take(key) for key in ("story_dlg", "idle_dlg", "idle_bbt") if key in entry.options}}
    given = entry.take("as")
    first = next((thing for thing in stage.things.values() if getattr(thing, "who", None) == who), None)
    for state in states or ["State1"]:
        name = given if given and len(states) < 2 else f"c_{who.removeprefix('CHAR_').lower()}_{state.lower().replace('state', 's')}"
        draws = skeleton(stage.story, "CharSAAnim", figure, tracks, slots)
        identity = f"create=false CharSceneAvatar.char_id={who} CharSceneAvatar.scene_id={stage.scene} CharSceneAvatar.scene_mode={stage.mode} CharSceneAvatar.char_state={state}"
        thing = Thing(again(entry), name, lambda thing, draws=draws, identity=identity: f"{draws(thing)} {identity}", FIGURE_SIZE, FIGURES, rows=[0, 1])
        stage.add(thing)
        thing.who, thing.host = who, thing.host or (first.name if first and first.name != name else None)
        first = first or thing
        merge(stage.record, {"chars_states": {who: {state: behaviour}}})


def catcher(stage, entry):
    """With a picture of its own it is seen while it is enabled; on a prop, it glints."""
    name, *ids = entry.names
    kind, on_prop = CATCHER_KINDS[entry.word], stage.host and not entry.picture
    is_target = entry.word in ("takes", "checks")
    if entry.word == "opens":
        ids = ids or [name.removeprefix("cr_")]
    if entry.word == "drag":
        entry.options["polys"] = ",".join([f"DRAG_DEST_POLY:{entry.take('to')}", *entry.take_list("polys")])
    if entry.text:
        stage.story.text(ids[0], entry.text)
    swipes = entry.take_list("swipe")
    given = f"type={kind}" + (f" id={'|'.join(ids)}" if ids else "") + " swal_touches=false" * is_target + " gp_width=0.5 gp_height=0.5" * bool(swipes)
    thing = Thing(entry, name, lambda thing: f"Catcher {given} points={thing.size[0]},{thing.size[1]}", None, TARGETS if is_target else CATCHERS)
    thing.lines += [f"poly {swipe} = " + next(way for side, way in SWIPES.items() if side in swipe) for swipe in swipes]
    if not (on_prop and is_target):
        thing.lines.append("Glint" if on_prop else f"Shown picture={entry.picture or '🔘'} points=$points")
    stage.add(thing)


for kind in CATCHER_KINDS:
    word(kind, SCENE)(catcher)


@word("exit", SCENE)
def exit_to(stage, entry):
    """Under a prop it is that prop, else a sign. One to a location bears its name."""
    target = entry.names[0]
    entry.line.require(target in stage.story.known["scene"], f"there is no scene {target}")
    is_location = stage.story.records[f"data/scenes/{target.lower()}.json"]["scene_type"] == "LC"
    name = entry.take("as", f"cr_to_{target.lower()}" if is_location else f"cr_{target.lower()}")
    if entry.flag("back"):
        entry.options["to_prev_scene"] = "true"
    # The island's own way there gives way to this one.
    stage.things = {key: thing for key, thing in stage.things.items() if getattr(thing, "way", None) != target}
    is_sign = is_location and not stage.host
    picture = entry.picture or stage.story.known["scene"][target].picture or "🚪"
    thing = Thing(entry, name, lambda thing: f"Exit scene_id={target} points={thing.size[0]},{thing.size[1]}", None, CATCHERS, rows=[3, 4, 2] if is_sign else None)
    thing.way = target if is_location else None
    if is_sign:
        thing.lines.append(f"Sign picture={picture} text={target}_NAME")
    elif is_location:
        stage.host.rows = stage.host.rows or [3, 4, 2]
        thing.lines.append(f"Nameplate text={target}_NAME")
    elif entry.picture or not stage.host:
        thing.lines.append(f"Shown picture={picture} points=$points")
    stage.add(thing)


@word("item", MARGIN)
def item(story, entry):
    name, = entry.names
    story.define("item", name, entry)
    page, frame = emoji.add(story.sources, entry.picture), f"item_{name.lower()}"
    size = [emoji.WIDTH, emoji.HEIGHT]
    story.sources[f"stage/{frame}.plist"] = plistlib.dumps({"frames": {frame: {"rect": [0, 0, *size], "rotated": False, "size": size, "offset": [0, 0]}},
                                                             "metadata": {"textureFileName": f"{page}.png"}})
    words = entry.text or name.replace("_", " ").capitalize()
    story.text(f"TTI_{name}", words)  # under its picture when it is a reward
    record = {"id": name, "name_id": story.text(f"ITEM_{name}", words),
              "tex_info": {"pack_id": frame.upper(), "frame_id": frame}, **entry.fields()}
    for line in entry.below:
        with line:
            if line.text.startswith("close-up"):
                record["cu_id"] = Entry(line).names[0]
                story.later(entry, lambda line=line: write_item_close_up(story, name, Entry(line)))
            else:
                merge(record, json.loads(" ".join(spelt(line)).removeprefix("record")))
    story.records[f"data/items/{name.lower()}.json"] = record


def link(story, entry, scenes):
    for here, there in (scenes, scenes[::-1]):
        story.known["ways"].setdefault(here, []).append(Line(entry.line.place, 0, f"exit {there}"))


@word("island", MARGIN)
def island(story, entry):
    """Each location stands under the one that it is reached from. The hints find their way through this tree."""
    def branch(lines, outer):
        for line in lines if outer else []:
            link(story, entry, (outer, line.text))
        return {line.text: branch(line.below, line.text) for line in lines}
    merge(story.records["data/configs/locations_links.json"], branch(entry.below, None))


@word("way", MARGIN)
def way(story, entry):
    """A short cut beside the island's tree."""
    link(story, entry, entry.names)
