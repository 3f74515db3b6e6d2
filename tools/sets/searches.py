"""Hidden-object scenes: one description for all templates. Each is filled up with odds and ends, some to be found and more as decoys."""
import contextlib
import itertools
import math
import random
import re

import emoji
from reading import Line
from remembering import remembered
from sets import things
from sets.backdrops import shown
from sets.grammar import MARGIN, SCENE, Entry, merge, word
from sets.scenes import SCREEN, Stage, Thing, ambient_like, declare_scene, painted, setting_like, write_mode

STOCK = dict(pair.split(":") for pair in """
    chestnut:🌰 alarm_clock:⏰ amphora:🏺 anchor:⚓ apple:🍎 axe:🪓 backpack:🎒 balloon:🎈 banana:🍌 banjo:🪕 baseball:⚾ basket:🧺 battery:🔋 beetle:🐞 bell:🔔
    bicycle:🚲 bone:🦴 boomerang:🪃 boot:👢 bow:🎀 bread:🍞 broom:🧹 bucket:🪣 butterfly:🦋 cactus:🌵 camel:🐪 camera:📷 candle:🕯 candy:🍬 cap:🧢 carrot:🥕
    cat:🐈 cheese:🧀 cherries:🍒 clover:🍀 coconut:🥥 coin:🪙 comet:☄ compass:🧭 cookie:🍪 corn:🌽 crab:🦀 crayon:🖍 croissant:🥐 crown:👑 crystal_ball:🔮
    cupcake:🧁 dagger:🗡 diamond:💎 dice:🎲 dolphin:🐬 doughnut:🍩 drum:🥁 duck:🦆 egg:🥚 elephant:🐘 envelope:✉ feather:🪶 fish:🐟 football:⚽ frog:🐸
    gear:⚙ gift:🎁 glasses:👓 gloves:🧤 grapes:🍇 guitar:🎸 hammer:🔨 headphones:🎧 hedgehog:🦔 honey:🍯 hourglass:⌛ key:🔑 kite:🪁 lantern:🏮 lemon:🍋
    light_bulb:💡 lipstick:💄 lizard:🦎 lobster:🦞 lollipop:🍭 magnet:🧲 magnifier:🔍 maple_leaf:🍁 mask:🎭 medal:🏅 microphone:🎤 mouse:🐁 mushroom:🍄
    octopus:🐙 owl:🦉 padlock:🔒 palette:🎨 paperclip:📎 parrot:🦜 pear:🍐 pencil:✏ pineapple:🍍 pretzel:🥨 puzzle_piece:🧩 radio:📻 ring:💍 rocket:🚀
    rose:🌹 ruler:📏 sailboat:⛵ saw:🪚 saxophone:🎷 scarf:🧣 scissors:✂ scroll:📜 shell:🐚 shield:🛡 snail:🐌 soap:🧼 socks:🧦 spider:🕷 spoon:🥄
    strawberry:🍓 sunflower:🌻 sunglasses:🕶 teapot:🫖 teddy_bear:🧸 telephone:☎ telescope:🔭 thread:🧵 toothbrush:🪥 top_hat:🎩 trophy:🏆 trumpet:🎺
    tulip:🌷 turtle:🐢 umbrella:🌂 violin:🎻 watch:⌚ watermelon:🍉 wrench:🔧 yarn:🧶""".split())
BLADES = ("axe", "dagger", "saw", "scissors")
UNDER, OBJECTS = -8, 62  # layers: beneath a prop, and over the catchers
PROP_SIZE, HELD = (270, 254), 124
FINGER, TINY = 150, 60  # what a finger covers; what is tiny is meant to be too small for it
# Left, bottom, right, top: what every screen shows beside the HUD, and where decoys may lie too.
REACH, SIGHT = (420, 290, 2900, 1420), (400, 275, 2926, 1420)
# The way back and the energy counter, wherever a screen's width puts them: their middle, and the size.
HUD = [((460, 1412), (820, 180)), ((2480, 1420), (1080, 170))]
SHELVES = (318, 650, 855, 1060, 1265)  # as searches.words draws them


class Heap:
    """A floor on which things lie anyhow. Each takes the roomiest of a few places."""

    def __init__(self, chance, shelves):
        self.size, self.cell, self.rows, self.count = SCREEN, (100, 100), 1, 0
        self.chance, self.shelves, self.taken = chance, shelves, [*HUD]

    def occupy(self, place, size):
        self.taken.append((place, size))

    def room_at(self, place, size):
        return min((max(abs(place[i] - other[i]) - (size[i] + extent[i]) / 2 for i in (0, 1)) for other, extent in self.taken), default=999)

    def is_free(self, place, size):
        (x, y), (width, height) = place, size
        for (other_x, other_y), (other_width, other_height) in self.taken:
            if 2 * abs(x - other_x) <= width + other_width and 2 * abs(y - other_y) <= height + other_height:
                return False
        return True

    def find(self, size, rows, area=REACH, tries=(6, 60, 3000)):
        left, bottom, right, top = area
        for count in tries:
            places = [(self.chance.uniform(left + size[0] / 2, right - size[0] / 2), self.chance.uniform(bottom + size[1] / 2, top - size[1] / 2)) for _ in range(count)]
            # Large things keep together and near the ground, which leaves room for one another.
            shelves = self.shelves if size[1] < 200 or count == tries[-1] else self.shelves[:1]
            places = [(x, max((shelf + size[1] / 2 for shelf in shelves if shelf - 60 < y), default=y)) for x, y in places]
            places = [(x, y) for x, y in places if y + size[1] / 2 <= top]
            free = list(itertools.islice((place for place in places if self.is_free(place, size)), 2 if area is SIGHT else None))
            if free and (size[1] < 200 or count > 6):
                place = max(free, key=lambda place: self.room_at(place, size) if size[1] < 200 else -place[1])
                self.occupy(place, size)
                return place
        raise ValueError("no free place is left: let things share one, or give at=")


class Findable(Thing):
    def __init__(self, entry, name, head, size, layer, picture, words, turn):
        super().__init__(entry, name, head, size, layer)
        self.picture, self.words, self.turn = picture, words, int(entry.take("turn", turn))
        self.shown_in = entry.take_list("in")  # tracks of the prop that holds it


class Search(Stage):
    def __init__(self, story, scene, mode, template):
        self.chance = random.Random(scene + mode)
        super().__init__(story, scene, mode, Heap(self.chance, SHELVES if template.options.get("shelves") != "false" else ()), rows=[0])
        self.template, self.objects, self.sets = template, {}, {}

    def lay_out(self):
        unused = self.choose()
        for stage in self.stages():
            for host in list(stage.things.values()):
                self.make_room(stage, host)
            for thing in stage.things.values():
                thing.size = thing.size or (stage.things[thing.host].size if thing.host else None) or (PROP_SIZE if stage is self else None)
        super().lay_out()
        # After the close-ups have been laid out too.
        self.afterwards.insert(0, (self.template.line, lambda: self.finish(unused)))

    def choose(self):
        """Makes the template's list, and answers the stock that is left for decoys."""
        entry, everything = self.template, [thing for stage in self.stages() for thing in stage.things.values()]
        members = {member for _, names in self.sets.values() for member in names}
        but, self.decoys = entry.options.get("but", "").split(","), [name for name in entry.options.get("decoys", "").split(",") if name]
        own = [name for name in entry.names if not name.isupper()] or [name for name in [*self.objects, *self.sets] if name not in {*members, *but, *self.decoys}]
        if self.decoys == ["rest"]:
            self.decoys = [name for name in self.objects if name not in {*own, *members, *but}]
        for name in [*own, *self.decoys, *members]:
            entry.line.require(name in self.objects or name in self.sets, f"there is no thing or set {name}")

        spoken_for = " ".join([*(thing.line.text.lower() for thing in everything), *(thing.picture for thing in self.objects.values())])
        stock = [name for name, picture in STOCK.items() if name not in spoken_for and picture not in spoken_for]
        self.chance.shuffle(stock)
        # Where something is cut with one thing, no other blade lies about.
        if any(sign in thing.line.text for thing in everything if thing.line.text.startswith("prop ") for sign in "🔪✂🪓"):
            stock = [name for name in stock if name not in BLADES]
        more = [stock.pop() for _ in range(int(entry.options.get("count", 14)) - len(own))]
        for name in more[1:]:
            self.scatter(self, name, STOCK[name])
        if more:
            self.sets[f"{more[0]}_set"] = (words_for(more[0]), [self.scatter(self, f"{more[0]}_{number}", STOCK[more[0]]).name for number in (1, 2, 3)])
            more[0] += "_set"
        # The script's own things keep their order, and the odds and ends come evenly between them.
        ranks = {name: (i + 1) / len(own) for i, name in enumerate(own)} | {name: i / len(more) for i, name in enumerate(more)}
        self.listed = sorted(ranks, key=ranks.get)
        self.present = {*self.listed, *self.decoys, *(member for name in self.listed if name in self.sets for member in self.sets[name][1])}
        return stock

    def scatter(self, stage, name, picture):
        return add_object(stage, Entry(Line(self.template.line.place, 0, "thing")), name, picture, None)

    def make_room(self, stage, host):
        """A prop grows with what it holds, and draws those things that are seen in some of its tracks only."""
        held = [thing for thing in stage.things.values() if thing.host == host.name and self.objects.get(own_name(thing.name)) is thing]
        given_columns, slots = host.entry.take("columns"), host.slots
        if not held and not slots:
            return
        entry = Entry(host.line)
        tracks = [re.split("[@~:]", track)[0] for track in entry.options.get("tracks", "").split(",") if track]
        for thing in held:
            thing.shown_in = thing.shown_in or [track for track in tracks if re.fullmatch("idle_?2", track)]
            thing.shown_in = [] if thing.shown_in == ["all"] or thing.layer == UNDER else thing.shown_in
        # On a shelf, what this template leaves out takes no place from the others.
        if loose := [thing for thing in held if not thing.offset and (stage is not self or own_name(thing.name) in self.present)]:
            self.line_up(stage, host, loose, int(given_columns or 0))
        drawn = (*slots, *((own_name(thing.name), thing.picture, thing.offset or (0, 0), thing.size, thing.turn, tuple(thing.shown_in)) for thing in held if thing.shown_in))
        if drawn:
            slots = [slot for slot in entry.take_list("slots") if slot.partition(":")[0] not in self.objects]
            host.head = things.skeleton(self.story, "Spine", entry.take("picture", entry.picture) or "📦", entry.take_list("tracks"), slots, drawn)

    def line_up(self, stage, host, held, columns):
        # Things that are never seen together share their places.
        groups = {tuple(thing.shown_in): [other for other in held if not other.shown_in or not thing.shown_in or {*other.shown_in} & {*thing.shown_in}] for thing in held}
        most = max(map(len, groups.values()))
        given, columns = columns, columns or math.ceil(math.sqrt(most))
        rows = math.ceil(most / columns)
        host.size = host.size or tuple(max(side * (1 if stage is self else 2.2), columns * (HELD + 26)) for side in PROP_SIZE)
        cell = min(host.size[0] / columns, host.size[1] / rows, 260)
        for thing in held:
            row, column = divmod(groups[tuple(thing.shown_in)].index(thing), columns)
            thing.size = sized(min(cell - 20, HELD if stage is self else 200))
            height = ((rows - 1) / 2 - row) * cell
            # A single row stands on the ground of what holds it, unless that is a screen or the like, which has columns=.
            if rows == 1 and stage is self and (not given or thing.layer == UNDER):
                height = (thing.size[1] - host.size[1]) / 2 + 16
            elif rows == 1 and not given:
                height = -0.16 * host.size[1]
            thing.offset = ((column - (columns - 1) / 2) * cell, height)

    def finish(self, stock):
        for stage in self.stages():
            is_plain = all(name in self.objects for name in stage.things)
            count = min(len(stock), int(self.template.options.get("clutter", 60)) if stage is self else 6 * is_plain)
            self.add_decoys(stage, [self.scatter(stage, name, STOCK[name]) for name in (stock.pop() for _ in range(count))])
            if stage is not self and is_plain:
                self.mix(thing for thing in stage.things.values() if not thing.at)

        sets = [{"set_name": name, "set_str_id": self.story.text(f"{self.scene}_{name}".upper(), words), "objects": members}
                for name, (words, members) in self.sets.items() if name in self.listed]
        if "mode" in self.template.options:  # otherwise by the list of words
            merge(self.record, {"params": {"mode": self.template.options["mode"]}})
        merge(self.record, {"params": {"reward_item_id": self.template.options.get("gives", ""),
                                       "objects": self.listed, "objects_sets": sets, "trash_objects": self.decoys}})
        infos = {name: {"str_id": self.story.text(f"{self.scene}_{name}".upper(), thing.words)} for name, thing in self.objects.items()}
        merge(self.scene_record, {"scene_params": {"object_infos": infos}})

    def mix(self, strewn):
        """Otherwise what is looked for would always lie where the first thing goes."""
        strewn = [*strewn]
        for thing, place in zip(strewn, self.chance.sample([thing.place for thing in strewn], len(strewn))):
            thing.place = place

    def add_decoys(self, stage, decoys):
        """Those for which there is room."""
        floor = stage.floor

        def place(size):
            with contextlib.suppress(ValueError):
                return floor.find(size, None, SIGHT, (40,)) if stage is self else floor.find(size, self.chance.sample(range(floor.rows), floor.rows))

        def places():
            return [place(thing.size) for thing in decoys]

        if stage is self:
            floor.chance = random.Random(self.view)
        found = remembered((self.view, floor.shelves, floor.taken, [thing.size for thing in decoys]), places) if stage is self else places()
        for thing, spot in zip(decoys, found):
            thing.place = spot
            if spot:
                self.decoys.append(thing.name)
            else:
                del stage.things[thing.name], self.objects[thing.name]


def sized(width):
    return round(width), round(width * emoji.HEIGHT / emoji.WIDTH)


def own_name(path):
    return path.rpartition("/")[2]


def words_for(name):
    return re.sub(r"(_x?_?\d+)+$", "", name).replace("_", " ").capitalize()


def add_object(stage, entry, name, picture, words):
    search, chance = stage.root, stage.root.chance
    name = f"{stage.host.name}/{name}" if entry.flag("inside") else name
    picture = picture or STOCK.get(re.sub(r"_\d+$", "", own_name(name)))
    entry.line.require(picture, f"{name} needs an emoji")

    def head(thing):
        beyond = max(FINGER / min(thing.size) - 1, 0) / 2 if min(thing.size) > TINY else 0
        # What a skeleton draws needs only something to touch.
        return (f"{'Unseen' if thing.shown_in else 'Findable'} picture={shown(stage.story, picture)} points={thing.size[0]},{thing.size[1]} turn={thing.turn} "
                f"low={-beyond:.2f} high={1 + beyond:.2f}")
    thing = search.objects[own_name(name)] = Findable(
        entry, name, head, sized(chance.uniform(104, 156) if stage is search else chance.uniform(170, 210)), UNDER if entry.flag("under") else OBJECTS,
        picture, words or words_for(own_name(name)), chance.randint(-32, 32))
    return stage.add(thing)


@word("things", SCENE)
def findables(stage, entry):
    """NAME, NAME:EMOJI or NAME:EMOJI:Other_words, as many as there are."""
    entry.line.require(isinstance(stage.root, Search), "things are found in a search")
    for name, picture, words in ((name.split(":") + ["", ""])[:3] for name in entry.names if name not in ("under", "inside")):
        add_object(stage, things.again(entry), name, picture, words.replace("_", " "))


@word("slot", SCENE)
def slot(stage, entry):
    """slot NAME EMOJI in=TRACK,TRACK size=W,H [shift=X,Y]: the skeleton above draws it in those tracks, beneath the things that it holds."""
    picture = entry.take("picture", entry.picture)
    entry.line.require(picture and "size" in entry.options, "a slot needs an emoji and size=")
    drawn = (entry.names[0], picture, entry.take_pair("shift", (0.0, 0.0)), entry.take_pair("size"), 0, tuple(entry.take_list("in")))
    stage.host.slots.append(drawn)


@word("set", SCENE)
def set_of_things(stage, entry):
    name, *members = entry.names
    stage.root.sets[name] = (entry.text or words_for(name), members)


@word("part", SCENE)
def part(stage, entry):
    """part NAME EMOJI to=THING: a prop, its copy NAME_drag and its catcher cr_NAME, unless carried= and by= name others."""
    name, = entry.names
    picture = entry.picture or f"picture={entry.need('picture')}"
    copy, catcher, to = entry.take("carried", f"{name}_drag"), entry.take("by", f"cr_{name}"), entry.take("to")
    more = "".join(f" {key}={text}" for key, text in (({"size": "170,160"} if stage is stage.root else {}) | entry.options).items())
    line = Line(entry.line.place, 0, f"prop {name} {picture}{more}")
    line.below = [Line(entry.line.place, 0, text) for text in (f"prop {copy} {picture} hidden", f"drag {catcher} to={to}")] + entry.below
    stage.read([line])


@word("search", MARGIN)
def search(story, entry):
    scene = declare_scene(story, entry, "HO")
    common = [line for line in entry.below if not line.text.startswith("template ")]

    def write(mode, template):
        options = template.options = entry.options | template.options
        if "gives" in options:
            story.items.require(options["gives"])
            story.points.add(f"{options['gives']}@TAKEN")
        stage = Search(story, scene, mode, template)
        stage.record |= ambient_like(story, scene, mode, options)
        if "skin" in options:
            stage.record["skin_id"] = options["skin"]
        root = f"Search {painted(setting_like(story, scene, mode, options))}"
        stage.lines += ["Shelves shelves"] * bool(stage.floor.shelves)
        write_mode(stage, root, f"{scene}_{mode}", common, template.below, view=options.get("view"))

    for template in (Entry(line) for line in entry.below if line not in common):
        for mode in (name for name in template.names if name.isupper()):
            story.later(template, lambda mode=mode, template=template: write(mode, template))
