"""What stands in a scene: props, characters and catchers."""
import json
import plistlib
import re

import emoji
from reading import Line, Mistake
from sets import movements
from sets.backdrops import HORIZON, PIECES, furnish, piece, shown
from sets.cast import figure_of
from sets.grammar import MARGIN, SCENE, Entry, merge, word
from sets.legible import NARRATION, require_short
from sets.scenes import Thing, spelt, write_item_close_up

# Layers; things that share a place lie in the order of their lines. From 100 on, the scene would move them by parallax.
# What lies over all else in a room, also over the arrows of its ways, has 60000 more.
PROPS, TARGETS, FIGURES, CATCHERS = 1, 20, 30, 50
CATCHER_KINDS = {"tap": 1, "drag": 1, "opens": 3, "pick-up": 4, "takes": 5, "interaction": 6, "talks": 7, "says": 8, "checks": 15}
SWIPES = {"UP": (1, 1), "DOWN": (1, -1), "LEFT": (0, -1), "": (0, 1)}  # the axis, and the way along it
FIGURE_SIZE = (336, 720)


def sprite(picture, since=None):
    """How an emoji of a thing's size begins its line. It may only be there since a point of the story."""
    kind = f"StoryLineSprite enable_sp={since}" if since else "Sprite"
    return lambda thing: f"{kind} Texture={picture} stretched=true points={thing.size[0]},{thing.size[1]}"


def skeleton(story, kind, picture, tracks, slots, held=(), calm=0):
    def head(thing):
        rig = movements.skeleton(story, picture, thing.size, tracks, slots, held or thing.slots, opened=1 if thing.sign else None, calm=calm)
        rest = next((re.split("[@~:]", track)[0] for track in tracks if "idle" in track), None)
        rests = f" Animation.track={rest} Animation.looped=true Animation.state=1" if rest else ""
        return f"{kind} Atlas={rig}_ATLAS Skeleton={rig} points={thing.size[0]},{thing.size[1]}{rests}"
    return head


@word("prop", SCENE)
def prop(stage, entry):
    if entry.flag("hidden"):
        entry.options["visible"] = "false"
    tracks, slots, since = entry.take_list("tracks"), entry.take_list("slots"), entry.take("on")
    own_picture, hangs, calm = entry.take("picture", entry.picture), entry.flag("hangs"), movements.STILL * entry.flag("still")
    in_front = furnish(stage, entry, own_picture) if own_picture in PIECES else []

    def head(thing):
        picture = own_picture or thing.sign or "📦"
        if tracks or slots:
            kind = f"StoryLineAnim enable_sp={since}" if since else "Spine"
            return skeleton(stage.story, kind, picture, tracks or ["idle"], slots, calm=calm)(thing)
        return sprite(shown(stage.story, picture), since)(thing)
    for name in entry.names:
        thing = stage.add(Thing(again(entry), name, head, None, PROPS))
        thing.vanishes = any(movements.without_picture(track)[1] == "" for track in tracks)
        if not hangs:
            stage.afterwards.append((entry.line, lambda thing=thing: require_held(stage, thing)))
    stage.read([Line(entry.line.place, 0, f"prop {other}_before_{entry.names[0]} picture={other}") for other in in_front])


def require_held(stage, prop):
    if stage.things.get(prop.name) is not prop or prop.host or prop.sign or "/" in prop.name or not stage.backdrop.scenery:
        return
    x, foot = prop.place[0] / stage.floor.size[0], (prop.place[1] - prop.size[1] / 2) / stage.floor.size[1]
    others = [[(other.place[i] + side * other.size[i] / 2) / stage.floor.size[i] for side in (-1, 1) for i in (0, 1)]
              for other in stage.things.values() if other is not prop and not other.host and not other.sign and other.entry.word in ("prop", "toy", "character")]
    held = foot < HORIZON + 0.01 or any(left < x < right and low < foot + 0.01 < high + 0.01 for left, low, right, high in [*others, *(box for _, box in stage.backdrop.scenery)])
    prop.line.require(held, f"{stage.view} has {prop.name} in mid-air: put it on the floor or on something, or say that it `hangs`")


@word("arrow", SCENE)
def arrow(stage, entry):
    """Shows a gesture when the script plays it: to the right unless turned, or clockwise."""
    shape = " path_type=1 segment_angle=330 move_time=2" * entry.flag("round")
    stage.add(Thing(entry, entry.names[0], lambda thing: f"GestureArrow points={thing.size[0]},{thing.size[1]}{shape}", None, CATCHERS + 20))


@word("toy", SCENE)
def toy(stage, entry):
    """A prop that moves by itself when it is tapped, and reports a point with _START and with _FINISH."""
    entry.line.require(len(entry.names) == 2, "a toy has a name and a story point")
    name, point = entry.names
    stage.story.later(entry, lambda picture=entry.picture: require_no_item(stage.story, picture))
    draws = skeleton(stage.story, "StoryLineActionAnim", entry.take("picture", entry.picture), ["idle", "action"], [])
    stage.story.points |= {f"{point}_START", f"{point}_FINISH"}
    plays = f"start_sp={point}_START finish_sp={point}_FINISH start_track=idle action_track=action final_track=idle dtype=2 dvisible=false"
    thing = Thing(entry, name, lambda thing: f"{draws(thing)} {plays}", None, PROPS)
    thing.lines.append("poly POLY = 0,0 1,0 1,1 0,1")
    stage.add(thing)


def require_no_item(story, picture):
    """Somebody who has that item would see it there still."""
    alike = [name for name, item in story.items.items() if picture and item.picture == picture]
    if alike:
        raise Mistake(f"this toy looks like the item {alike[0]}: give it another picture")


def again(entry):
    """For each of several things on one line."""
    copy = object.__new__(type(entry))
    copy.__dict__ = entry.__dict__ | {"options": dict(entry.options)}
    return copy


@word("character", SCENE)
def character(stage, entry):
    """All states of a character stand in one place. With an emoji, it looks like that. Whoever lies down, or is `asleep`, has shut eyes and only breathes; the dead lie `still`."""
    lies = 60 < int(entry.options.get("turn", 0)) < 300
    sleeps = entry.flag("asleep") or lies
    calm = movements.STILL if entry.flag("still") else movements.BREATHES * sleeps
    who, *states = entry.names
    figure, tracks, slots = entry.picture or figure_of(stage.story, who, sleeps), entry.take_list("tracks") or ["idle"], entry.take_list("slots")
    behaviour = {"touchable": entry.take("touchable", "true") == "true",
                 **{key: entry.take(key) for key in ("story_dlg", "idle_dlg", "idle_bbt") if key in entry.options}}
    for key, known in (("story_dlg", stage.story.dialogs), ("idle_dlg", stage.story.dialogs), ("idle_bbt", stage.story.texts)):
        if key in behaviour:
            known.require(behaviour[key])
    given = entry.take("as")
    first = next((thing for thing in stage.things.values() if thing.who == who), None)
    for state in states or ["State1"]:
        name = given if given and len(states) < 2 else f"c_{who.removeprefix('CHAR_').lower()}_{state.lower().replace('state', 's')}"
        draws = skeleton(stage.story, "CharSAAnim", figure, tracks, slots, calm=calm)
        identity = f"create=false CharSceneAvatar.char_id={who} CharSceneAvatar.scene_id={stage.scene} CharSceneAvatar.scene_mode={stage.mode} CharSceneAvatar.char_state={state}"
        thing = Thing(again(entry), name, lambda thing, draws=draws, identity=identity: f"{draws(thing)} {identity}", FIGURE_SIZE, FIGURES, rows=[0, 1])
        stage.add(thing)
        thing.who, thing.host = who, thing.host or (first.name if first and first.name != name else None)
        stage.afterwards.append((entry.line, lambda thing=thing: keep_in_sight(stage, thing, thing.size[0 if lies else 1])))
        first = first or thing
        merge(stage.record, {"chars_states": {who: {state: behaviour}}})


def keep_in_sight(stage, person, height):
    if stage.things.get(person.name) is not person:
        return  # another has taken this place
    x, feet = person.place[0] / stage.floor.size[0], (person.place[1] - height / 2) / stage.floor.size[1]
    person.line.require(feet < HORIZON - 0.015 or "turn" in person.entry.options or not stage.backdrop.scenery, f"{stage.view} has {person.who} standing on the wall: put them further down")
    person.line.require(not any(abs(x - middle) < width and near < feet < far for middle, width, near, far in stage.backdrop.water), f"{stage.view} has {person.who} on water")
    hidden = [way.way for way in stage.things.values() if way.foot and abs(way.place[0] - person.place[0]) < FIGURE_SIZE[0] / 2 and person.place[1] + height / 2 > way.foot + 40]
    person.line.require(not hidden, f"{stage.view} has the head of {person.who} behind the way to {hidden}")


def strokes(swipes, halfway):
    """The size of their points, and their polygons. A stroke begins anywhere on the thing or a little beside it, and is done where it leaves it:
    one that ends on the thing is a tap, which does the same. Where that can't tell which way to go, it is done just past the middle."""
    beside, done = 0.05, 0.6 if halfway else 1
    length, lines = done + beside, []
    for swipe in swipes:
        axis, way = next(found for side, found in SWIPES.items() if side in swipe)
        along = [0.5 + way * (middle - 0.5) for middle in ((done - beside) / 2, done + length / 2)]
        lines.append(f"poly {swipe} = " + " ".join(f"0.5,{share:.3f}" if axis else f"{share:.3f},0.5" for share in along))
    across = 1 + 2 * beside
    return (f" gp_width={across if axis else length} gp_height={length if axis else across}" if swipes else ""), lines


def keep_inside(stage, catcher):
    """Nothing is dragged out of a close-up. What the script carries is often another picture than the one that lay there."""
    (left, low), (right, high) = ([(edge - middle) / side + 0.5 for edge, middle, side in zip(corner, catcher.place, catcher.size)]
                                  for corner in ((0, 0), stage.floor.size))
    catcher.lines.append(f"poly DRAG_BOUNDS = {left:.3f},{low:.3f} {right:.3f},{low:.3f} {right:.3f},{high:.3f} {left:.3f},{high:.3f}")
    body = "poly DRAG_BODY = 0,0 1,0 1,1 0,1"
    for thing in stage.things.values():
        if thing.entry.word == "prop" and body not in thing.lines:
            thing.lines.append(body)


def catcher(stage, entry):
    """With a picture of its own it is seen while it is enabled; on a prop, it glints, unless it is `plain`."""
    halfway, plain = entry.flag("halfway"), entry.flag("plain")
    name, *ids = entry.names
    picture = shown(stage.story, entry.take("picture", entry.picture))
    kind, on_prop = CATCHER_KINDS[entry.word], stage.host and not picture
    is_target = entry.word in ("takes", "checks")
    if entry.word == "opens":
        ids = ids or [name.removeprefix("cr_")]
    if entry.word == "talks":
        stage.story.dialogs.require(*ids)
    if entry.word == "drag":
        entry.line.require("to" in entry.options, "it needs to=THING")
        entry.options["polys"] = ",".join([f"DRAG_DEST_POLY:{entry.take('to')}", *entry.take_list("polys")])
    if entry.word in ("pick-up", "takes", "checks"):
        items = [item for item in ids if item != "NOTHING"]
        stage.story.items.require(*items)
        stage.story.points |= {f"{item}@{'TAKEN' if entry.word == 'pick-up' else 'USED'}" for item in items}
    if entry.text:
        require_short(entry.line, entry.text, NARRATION)
        stage.story.text(ids[0], entry.text)
    swipes = entry.take_list("swipe")
    sizes, gestures = strokes(swipes, halfway)
    remark = entry.word == "says" and entry.take("on")  # it comes and goes by itself
    head = f"Remark enable_sp={remark} disable_sp={entry.take('until', '')}" if remark else f"Catcher type={kind}"
    given = head + (f" id={'|'.join(ids)}" if ids else "") + " swal_touches=false" * is_target + sizes
    thing = Thing(entry, name, lambda thing: f"{given} points={thing.size[0]},{thing.size[1]}", None, TARGETS if is_target else CATCHERS)
    thing.lines += gestures
    if not (on_prop and is_target):
        if not on_prop:
            thing.lines.append(f"Shown picture={picture or '🔘'} points=$points")
        elif not plain and entry.word != "drag" and stage.host.entry.word != "character" and not remark:  # it would stay behind, sit on somebody's chest, or come a visit late
            thing.lines.append("Glint")
    if entry.word == "drag" and stage is not stage.root:
        stage.afterwards.append((entry.line, lambda: keep_inside(stage, thing)))
    stage.add(thing)


for kind in CATCHER_KINDS:
    word(kind, SCENE)(catcher)


@word("item", MARGIN)
def item(story, entry):
    name, = entry.names
    story.define(story.items, name, entry)
    drawn, frame = entry.take("picture"), f"item_{name.lower()}"
    entry.line.require(drawn or entry.picture, "an item needs an emoji or picture=")
    page, *size = piece(story, drawn, icon=True) if drawn else emoji.add(story.sources, entry.picture)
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
