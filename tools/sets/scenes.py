"""Scenes: a place is described once, and each of its rooms adds to it."""
import copy
import json
import re

import views
from reading import Mistake, none_such
from sets import legible, movements
from sets.backdrops import NIGHT, Backdrop
from sets.grammar import CHAPTER, MARGIN, SCENE, follow, merge, repeated, word
from sets.layout import Floor

ROOM, SCREEN = (3600, 1536), (3326, 1536)
ROOM_OPTIONS = "ambient", "light", "like", "save", "view"
ABOVE_PROPS = 10  # the layer of a plain node, whose things may lie on others
# Out of doors, and under a roof.
LIGHTS = {"STORM_NIGHT": ((84, 96, 140), (150, 156, 196)), "NIGHT": ((112, 126, 190), NIGHT), "STORM": ((150, 162, 178), (170, 176, 196)),
          "DARK": ((176, 176, 196),) * 2, "GLOOMY": ((176, 176, 196),) * 2, "MEM": ((255, 228, 180),) * 2}
DAY = 255, 255, 255
DRAWN = "Sprite", "StoryLineSprite", "Spine", "StoryLineAnim", "StoryLineActionAnim", "CharSAAnim"
ON_FLOOR = 440  # what reaches further down stands on it, and casts a shadow
NOTICED = 500  # how far from the edge of the screen is what the view turns to


def is_view_line(line):
    return line.text[0].isupper() or line.text.split()[0] in ("track", "poly", "graph", "shader")


def spelt(line):
    """A line of a view with all that is below it."""
    return [line.text, *("    " + text for below in line.below for text in spelt(below))]


def run(works):
    for line, work in works:
        with line:
            work()


class Thing:
    """A node in the making. It has a place of its own, or shares that of the thing whose line it stands under."""

    def __init__(self, entry, name, head, size, layer, rows=None):
        self.line, self.name, self.head, self.layer, self.rows = entry.line, name, head, layer, rows
        self.at = entry.take_pair("at")
        self.size = entry.take_pair("size") or size
        self.polygons = dict(part.split(":") for part in entry.take_list("polys"))  # each around another thing
        self.lines = [movements.act(track, entry.word == "character") for track in entry.take_list("acts")]
        self.lines += [movements.mannered(manner, track) for manner in movements.MANNERS for track in entry.take_list(manner)]
        self.lines += [text for line in entry.below if is_view_line(line) for text in spelt(line)]
        self.entry, self.host, self.place, self.block = entry, None, None, None
        self.who = None  # a character's id
        self.slots, self.offset = [], entry.take_pair("shift")  # what its skeleton draws besides, and where it lies on the thing that holds it
        self.vanishes = False  # and its shadow would stay
        self.way = self.leads_to = self.sign = None  # the location that it, or what is on it, leads to, and the picture of the way that it stands on
        self.foot = None  # how far down the sign of a way reaches

    def is_under(self, later):
        """What comes later and covers a part of this lies on top."""
        return (self.layer == later.layer and abs(self.place[0] - later.place[0]) < (self.size[0] + later.size[0]) / 2
                and abs(self.place[1] - later.place[1]) < (self.size[1] + later.size[1]) / 2 and self.name.rpartition("/")[0] == later.name.rpartition("/")[0])


class Stage:
    """What holds things: a scene in one mode, or a close-up of it."""

    def __init__(self, story, scene, mode, floor, rows, outer=None):
        self.story, self.scene, self.mode, self.floor, self.rows = story, scene, mode, floor, rows
        self.root, self.view = outer.root if outer else self, f"{scene}_{mode}"
        self.record = outer.record if outer else {}              # the mode's
        self.scene_record = story.records[f"data/scenes/{scene.lower()}.json"]
        self.things, self.close_ups, self.lines = {}, {}, []
        self.host = self.block = None  # the thing and the block whose lines are being read
        self.head = self.path = None   # how its view begins, and where that is written
        self.beforehand, self.afterwards = [], []  # what runs before all things have their places, and after
        self.backdrop, self.setting = Backdrop(), None  # a room's, and what that looks like by its light

    def read(self, lines):
        self.lines += [text for line in lines if is_view_line(line) and not self.host for text in spelt(line)]
        follow([line for line in lines if not is_view_line(line)], SCENE, self)

    def read_block(self, lines):
        """Its things take the places of those of the same name from earlier blocks."""
        outer, self.root.block = self.root.block, lines
        self.read(lines)
        self.root.block = outer

    def add(self, thing):
        outer, thing.host, thing.block = self.host, self.host.name if self.host else None, self.root.block
        other = self.things.get(thing.name)
        thing.line.require(not other or other.block is not thing.block or other.line is thing.line, f"there is another {thing.name} here, from {other and other.line.place}")
        if self.host and not thing.size:
            thing.size = self.host.size
        self.things[thing.name] = thing
        self.host = thing
        self.read(thing.entry.below)
        self.host = outer
        return thing

    def thing(self, name):
        if name not in self.things:
            raise none_such("thing", name, self.things)
        return self.things[name]

    def stages(self):
        return [self, *(inner for close_up in self.close_ups.values() for inner in close_up.stages())]

    def outermost(self, thing):
        return self.outermost(self.things[thing.host]) if thing.host in self.things else thing

    def lay_out(self):
        run(self.beforehand)
        for thing in self.things.values():
            thing.size = thing.size or (230, 216)
            if thing.at:
                thing.place = tuple(share * side for share, side in zip(thing.at, self.floor.size))
                self.require_seen(thing)
                self.floor.occupy(thing.place, thing.size)
        # The tall ones first: they need whole columns.
        for thing in sorted(self.things.values(), key=lambda thing: thing.size[1] < 2 * self.floor.cell[1]):
            with thing.line:
                if not thing.place and not thing.host and thing.name.rpartition("/")[0] not in self.things:
                    turn = self.floor.count % len(self.rows)
                    thing.place = self.floor.find(thing.size, thing.rows or [*self.rows[turn:], *self.rows[:turn], *range(self.floor.rows)])
        for thing in self.things.values():
            self.place_of(thing)

    def require_seen(self, thing):
        """A narrow screen shows less of what doesn't scroll."""
        beside = 300 / SCREEN[0] if self.floor.size == SCREEN else 0
        thing.line.require(beside <= thing.at[0] <= 1 - beside and 0 <= thing.at[1] <= 1,
                           f"most of {thing.name} is off the screen, which shows from {beside:.2g},0 in the lower left corner to {1 - beside:.2g},1")

    def place_of(self, thing):
        if not thing.place:
            host = self.place_of(self.things[thing.host or thing.name.rpartition("/")[0]])
            thing.place = tuple(middle + step for middle, step in zip(host, thing.offset or (0, 0)))
        return thing.place

    def lit(self, thing, line):
        """People and things take on half of the light behind them."""
        if self is not self.root or not self.setting or self.setting[1] == DAY or thing.sign or "color" in thing.entry.options:
            return line
        return f"{line} color={','.join(str((part + 255) // 2) for part in self.setting[1])}"

    def stands(self, thing):
        host = self.things.get(thing.host)
        lies = "turn" in thing.entry.options or thing.entry.picture == "🕳" or host and not thing.at and thing.size < host.size
        return self.root is self and self.setting and not lies and not thing.sign and not thing.vanishes and "/" not in thing.name and thing.place[1] - thing.size[1] / 2 < ON_FLOOR

    def node(self, thing, layer):
        parent = self.things.get(thing.name.rpartition("/")[0])
        x, y = (middle - (parent.place[i] - parent.size[i] / 2 if parent else 0) for i, middle in enumerate(thing.place))
        kind, _, rest = thing.head(thing).partition(" ")
        unknown = [key for key in thing.entry.options if key not in views.OPTIONS and key[0].islower()]
        thing.line.require(not unknown, f"there is no option {' '.join(unknown)}")
        given = "".join(f' {key}="{text}"' for key, text in thing.entry.options.items())
        lines = [self.lit(thing, line) if line.startswith("Shown") else line for line in thing.lines]
        lines = [line.replace("$points", f"{thing.size[0]},{thing.size[1]}") for line in lines]
        if kind in DRAWN:
            rest = self.lit(thing, rest)
            if self.stands(thing) and kind != "CharSAAnim":
                if any("FadeTo" in line for line in lines) and "use_copacity" not in thing.entry.options:
                    rest += " use_copacity=true"  # its shadow goes with it
                lines.append(f"Shadow points={thing.size[0] * 0.9:.0f},{thing.size[1] * 0.14:.0f}")
        for name, other in thing.polygons.items():
            around = self.thing(other)
            corners = [[(around.place[i] + side[i] * around.size[i] / 2 - thing.place[i]) / thing.size[i] + 0.5 for i in (0, 1)]
                       for side in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
            lines.append(f"poly {name} = " + " ".join(f"{u:.3f},{v:.3f}" for u, v in corners))
        name = thing.name.rpartition("/")[2]
        return [f"{kind} {name} place={x:.1f},{y:.1f} anchor=0.5,0.5 layer={layer} {rest}{given}", *lines]

    def view_lines(self):
        """A name with slashes hangs under the thing or the plain node that its beginning names."""
        nodes, heights = {"": ["", *self.lines]}, {}
        for thing in self.things.values():
            with thing.line:
                heights[thing.name] = 1 + max((height for name, height in heights.items() if self.things[name].is_under(thing)), default=0)
                nodes[thing.name] = self.node(thing, thing.layer + heights[thing.name])
        for name in list(nodes):
            while "/" in name and (name := name.rpartition("/")[0]) not in nodes:
                nodes[name] = [f"Node {name.rpartition('/')[2]} points={self.floor.size[0]},{self.floor.size[1]} layer={ABOVE_PROPS}"]
        for name in sorted(nodes, key=lambda name: -name.count("/")):
            if name:
                head, *below = nodes[name]
                nodes[name.rpartition("/")[0]] += [head, *("    " + line for line in below)]
        if self.close_ups:
            nodes[""].append("Node closeups size=1,1 layer=90")
            for close_up in self.close_ups.values():
                nodes[""] += ["    " + close_up.head, *("        " + line for line in close_up.view_lines())]
        return nodes[""][1:]

    def write_view(self):
        """Also for whoever adds to it later."""
        self.story.write(self.path, "\n    ".join([self.head, *self.view_lines()]))


def weather_of(story, mode):
    chapter = story.chapters.get(mode)
    return chapter.world if chapter else mode


def ambients_of(story, name, mode, weather):
    """An ambient may name others for the storm and the night. What either finds in another weather changes with it, but for memories of earlier days."""
    others = story.ambients[name].options
    ambient = next((others[when] for when in ("storm", "night") if when in others and when.upper() in weather_of(story, weather)), name)
    changes = [heard_between(others[light.lower()], *between) for light, *between in story.weather
               if others.get(light.lower(), ambient) != ambient and not mode.startswith("MEM")]
    return {"ambient": ambient, "ambients_play_rules": {"switch_points": changes}}


def heard_between(ambient, on, until):
    return {"ambinet_id": ambient, "start_condition": on, "finish_condition": until, "switch_in_effect": "FADE", "switch_out_effect": "FADE"}


def chapter_with(story, scene, mode):
    """The first that shows it so."""
    return next((name for name, chapter in story.chapters.items() if chapter.modes.get(scene) == mode), mode)


def ambient_like(story, scene, mode, options):
    """Searches and puzzles sound like the place whose backdrop they have, in the weather of the chapter that first shows them so."""
    place = story.scenes.get(options.get("like"))
    ambient = options.get("ambient", place and place.options.get("ambient"))
    return ambients_of(story, ambient, mode, chapter_with(story, scene, mode)) if ambient else {}


def backdrop_of(story, *scenes):
    """The picture BACKDROP_ and the scene's id, where somebody has drawn one."""
    return next((name for name in (f"BACKDROP_{scene}" for scene in scenes) if name in story.drawn), "BACKDROP")


def like_of(story, scene, options):
    """Whose backdrop it has. A place that nobody has painted looks like all such."""
    if "like" in options and options["like"] not in story.scenes:
        story.drawn.require(f"BACKDROP_{options['like']}")
    return options.get("like", scene)


def setting_of(story, light, *scenes, world=""):
    """A backdrop and its colour. At night its windows are dark, also where lamps are lit."""
    backdrop = backdrop_of(story, *scenes)
    by_night = backdrop + "_NIGHT"
    if "NIGHT" in weather_of(story, light) + weather_of(story, world) * ("DAY" not in light) and by_night in story.drawn:
        backdrop = by_night
    indoors = any(scene in story.backdrops and story.backdrops[scene].indoors for scene in scenes)
    colour = next((colours[indoors] for name, colours in LIGHTS.items() if name in weather_of(story, light)), DAY)
    return backdrop, colour


def setting_like(story, scene, mode, options):
    """Searches and puzzles are as light as the place whose backdrop they have, in the chapter or memory that first shows them so."""
    like = like_of(story, scene, options)
    if "light" in options:
        return setting_of(story, options["light"], scene, like)
    chapter = chapter_with(story, scene, mode)
    world, room = next(((name, room) for name, room in story.rooms[like].items() if f"{name}_".startswith(f"{chapter}_")), ("", None))
    return setting_of(story, room.options.get("light", world) if room else "", scene, like, world=world)


def tint_of(setting):
    """What the picture itself still needs of the setting's colour."""
    backdrop, colour = setting
    return tuple(min(255, 255 * part // dark) for part, dark in zip(colour, NIGHT)) if backdrop.endswith("_NIGHT") else colour


def painted(setting):
    return f"backdrop={setting[0]} light={','.join(map(str, tint_of(setting)))}"


def write_mode(stage, root, save_key, *layers, view=None):
    """Reads the lines of each layer onto the stage, then writes its view and its mode's record. The root is a word of stage.words."""
    for lines in layers:
        stage.read_block(lines)
    stages = stage.stages()
    for each in stages:
        each.lay_out()
    for each in stages:
        run(each.afterwards)
    view = view or stage.view
    kind, _, rest = root.partition(" ")
    stage.head, stage.path = f"{kind} {view} {rest}", f"story/{view.lower()}.view"
    stage.write_view()
    legible.require_readable(stage, layers)
    stage.story.stages[stage.scene][stage.mode] = stage
    modes = stage.scene_record.setdefault("scene_modes", {})
    if stage.mode in modes:
        raise Mistake(f"{stage.scene} has the mode {stage.mode} already")
    modes[stage.mode] = {"view_id": view, "save_key": save_key, **stage.record}


def require_modes(story, modes):
    """They are written by the time that this is asked."""
    for scene, mode in modes.items():
        story.scenes.require(scene)
        there = story.records[f"data/scenes/{scene.lower()}.json"]["scene_modes"]
        if mode not in there:
            raise none_such(f"mode of {scene}", mode, there)


def declare_scene(story, entry, kind):
    entry.line.require(entry.names, "it has no name")
    scene = entry.names[0]
    story.define(story.scenes, scene, entry)
    name = story.text(f"{scene}_NAME", entry.text or scene.replace("_", " ").title(), "title")
    story.records[f"data/scenes/{scene.lower()}.json"] |= {"scene_id": scene, "scene_type": kind, "scene_name_id": name}
    return scene


def write_room(story, scene, mode, save_key, entry):
    place = story.scenes[scene]
    options = place.options | entry.options
    stage = Stage(story, scene, mode, Floor(ROOM, 450, 250, (270, 236), 10, 5), rows=[0])
    if "ambient" in options:
        stage.record |= ambients_of(story, options["ambient"], mode, options.get("light", mode))
    like = like_of(story, scene, options)
    stage.backdrop = story.backdrops.get(like, stage.backdrop)
    stage.setting = setting_of(story, options.get("light", mode), like, world=mode)
    if mode == "DEFAULT":
        stage.lines += [f"Weather weather_{number} {painted(setting_of(story, light, like))} enable_sp={on} disable_sp={until}"
                        for number, (light, on, until) in enumerate(story.weather)]
    if stage.backdrop.gets_wet and "STORM" in weather_of(story, options.get("light", mode)):
        stage.lines.append("Rain")
    stage.record["teleport_arrow_show_hide_triger"] = [{"id": "SHOWN", "action_type": "SHOW", "activate_condition": "!NEVER"}]
    write_mode(stage, f"Room {painted(stage.setting)}", options.get("save", save_key),
               story.ways[scene], place.below, entry.below if entry is not place else [], view=entry.options.get("view"))


@word("weather", MARGIN)
def weather(story, entry):
    """Locations that look the same by day in any chapter follow it."""
    light, = entry.names
    entry.line.require(light in LIGHTS, f"the lights are: {', '.join(LIGHTS)}")
    story.weather.append((light, entry.need("on"), entry.need("until")))


@word("place", MARGIN)
def place(story, entry):
    entry.allow(*ROOM_OPTIONS)
    scene = declare_scene(story, entry, "LC")

    def write_plain_modes():
        for mode in ["DEFAULT", *entry.names[1:]]:
            if mode not in story.rooms[scene]:
                write_room(story, scene, mode, scene, entry)
    story.later(entry, write_plain_modes)


@word("room", MARGIN)
def room(story, entry):
    scene, *modes = entry.names
    entry.allow(*ROOM_OPTIONS)
    entry.below = list(repeated(entry.below, {}))
    lights = entry.options.get("light", "").split(",")
    entry.line.require(len(lights) in (1, len(modes)), "it needs one light= for all modes, or one for each")
    for mode, light in zip(modes, lights * len(modes)):
        entry.line.require(mode not in story.rooms[scene], f"there is another room {scene} {mode}")
        story.rooms[scene][mode] = lit = copy.copy(entry)
        lit.options = entry.options | ({"light": light} if light else {})
        story.later(entry, lambda mode=mode, lit=lit: write_room(story, scene, mode, f"{modes[0]}_{scene}", lit))


def ground_of(room, size):
    """What lies behind the things of a close-up: a part of the room, or where nobody has drawn that, paper."""
    backdrop, colour = room.setting or ("", DAY)
    near = backdrop.replace("BACKDROP", "NEAR")
    look = f"CloseUpRoom picture={near} color={','.join(map(str, colour))}" if near in room.story.drawn else "CloseUpPaper"
    return f"{look} points={size[0]},{size[1]}"


@word("close-up", SCENE)
def close_up(stage, entry):
    mini = entry.flag("mini")
    name, size = entry.names[0], (1100, 800) if mini else (1800, 1180)
    if name not in stage.close_ups:
        floor = Floor(size, 70, 70, (240, 220), 4, 3) if mini else Floor(size, 120, 110, (260, 240), 6, 4)
        if mini:
            floor.taken.add((3, 2))  # the cross that closes it
        stage.close_ups[name] = Stage(stage.story, stage.scene, stage.mode, floor, rows=[1, 2], outer=stage)
        stage.close_ups[name].lines += [ground_of(stage.root, size), *["Shower"] * ("Rain" in stage.root.lines)]
    inner = stage.close_ups[name]
    kind = entry.take("id", "MINI_CU" if mini else "CLOSEUP")
    inner.head = f"CloseUp {name} id={kind} points={size[0]},{size[1]}" + " scale=0.95" * (not mini)  # else its top is behind the list of quests
    inner.lines += [movements.act(track) for track in entry.take_list("acts")]
    inner.read(entry.below)


def write_item_close_up(story, item, entry):
    """It opens from the inventory, and so has a view of its own."""
    stage = Stage(story, item, "", None, rows=[])
    close_up(stage, entry)
    del story.records[f"data/scenes/{item.lower()}.json"]
    inner, = stage.close_ups.values()
    inner.lay_out()
    story.write(f"story/{item.lower()}.view", "\n    ".join([f"Screen {item} load=ALWAYS", inner.head, *("    " + line for line in inner.view_lines())]))


@word("acts", SCENE)
def acts(stage, entry):
    stage.lines += [movements.act(track) for track in entry.names]


@word("mode", SCENE)
def only_in_mode(stage, entry):
    """What only these modes have, in place of what all have by the same name."""
    for mode in entry.names:
        stage.story.later(entry, lambda mode=mode: require_modes(stage.story, {stage.scene: mode}))
    if stage.mode in entry.names:
        stage.read_block(entry.below)


@word("without", SCENE)
def without(stage, entry):
    for name in entry.names:
        if not stage.close_ups.pop(name, None):
            stage.thing(name)
        stage.things = {key: thing for key, thing in stage.things.items() if name not in (key, thing.host)}


@word("record", SCENE, CHAPTER)
def record(owner, entry):
    """Members for which there is no word, as JSON, which may go on in the lines below."""
    merge(owner.record, json.loads(" ".join([entry.rest, *(text for line in entry.below for text in spelt(line))])))


@word("scene-record", SCENE)
def scene_record(stage, entry):
    merge(stage.scene_record, json.loads(" ".join([entry.rest, *(text for line in entry.below for text in spelt(line))])))


@word("notice", SCENE)
def notice(stage, entry):
    """The view turns to a thing when a condition comes true, and then a text, a dialog or a photo follows."""
    kinds = {"BB": "BBT", "DLG": "DIALOG"}
    for name in entry.names:
        {"BB": stage.story.texts, "DLG": stage.story.dialogs}.get(name.split("_")[0], stage.story.cameras).require(name)
    point = {"point_id": entry.names[0], "start_condition": entry.need("on"),
             "story_actions": [{"action_id": name, "action_type": kinds.get(name.split("_")[0], "PHOTO")} for name in entry.names],
             "action_data": {"relative_pos": "0.5,0.5", "delay": 0.3, "zoom_scale_factor": 1.1}}
    merge(stage.record, {"attention_points": [point]})

    def aim():
        thing = stage.thing(entry.options["of"])
        x, y = (middle / side for middle, side in zip(thing.place, stage.floor.size))
        point["action_data"]["relative_pos"] = f"{x:.3f},{y:.3f}"
        # The view turns no further than it must: to a mark beyond the thing, which itself would end up at the edge, behind the HUD.
        beyond = NOTICED if x > 0.5 else -NOTICED
        thing.lines.append(f"graph ATTENTION_POINT = {0.5 + beyond / thing.size[0]:.3f},0.5")
        point["node_to_scroll"] = thing.name
    if "of" in entry.options:
        stage.afterwards.append((entry.line, aim))


@word("unlocks", SCENE)
@word("locks", SCENE)
def lock(stage, entry):
    """The ways into this room open, or shut, when a condition comes true."""
    opens = entry.word == "unlocks"
    trigger = {"id": re.sub(r"\W", "_", entry.options["on"]), "anim_type": "UNLOCK" if opens else "LOCK", "teleport_arrow_action": "SHOW" if opens else "HIDE",
               "start_condition": entry.options["on"], **({"finish_condition": entry.options["until"]} if "until" in entry.options else {})}
    merge(stage.record, {"teleport_lock_anim_trigers": [trigger]})
