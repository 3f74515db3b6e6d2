"""The ways between locations. Each has its place on the backdrop, whatever else a room holds by then, and they all look alike."""
from reading import Line
from sets.backdrops import GROUND, HEIGHT
from sets.grammar import MARGIN, SCENE, Entry, merge, word
from sets.scenes import Thing
from sets.things import CATCHERS, PROPS

SIGN_HEIGHT, DISC, REACH = 1150, (150, 141), (300, 380)
BEHIND = 60  # layers: a door is behind all that stands before it
FINGER = 120  # points: half a centimetre on a phone
# A tap finds the whole door, down to its sill. These are its corners, as shares of the reach.
SILL = (2 * (HEIGHT - GROUND) - SIGN_HEIGHT) / REACH[1] + 0.5
DOOR = f"-0.13,{SILL:.3f},1.13,{SILL:.3f},1.13,1,-0.13,1"
UNPAINTED = 0.5, 0.36, 0.64, 0.22, 0.78  # how far along the ways are where nobody has drawn a backdrop


@word("exit", SCENE)
def exit_to(stage, entry):
    """One to a location hangs out a sign with its name; what stands around it in the set is on that sign, and shows where it leads."""
    entry.line.require(entry.names, "it leads nowhere")
    target = entry.names[0]
    stage.story.scenes.require(target)
    is_location = stage.story.records[f"data/scenes/{target.lower()}.json"]["scene_type"] == "LC"
    name = entry.take("as", f"cr_to_{target.lower()}" if is_location else f"cr_{target.lower()}")

    def head(thing):
        wet = " transition_rainy_sound=TRANSITION_RAIN" if "Rain" in stage.root.lines else ""
        return f"Exit scene_id={target} points={thing.size[0]},{thing.size[1]}{wet}"
    thing = Thing(entry, name, head, None, CATCHERS)
    picture = entry.picture or stage.story.scenes[target].picture or "🚪"
    if is_location:
        # The island's own way there gives way to this one, which is touched in the same places.
        for way in [thing for thing in stage.things.values() if thing.way == target]:
            entry.options = {name: value for name, value in way.entry.options.items() if name == "DrawNode.dinfo"} | entry.options
            del stage.things[way.name]
        thing.way = target
        if stage.host:
            stage.outermost(stage.host).leads_to = target
        stage.beforehand.append((entry.line, lambda: hang_sign(stage, thing, picture)))
    elif entry.picture or not stage.host:
        thing.lines.append(f"Shown picture={picture} points=$points")
    stage.add(thing)
    entry.line.require(not thing.size or min(thing.size) >= FINGER, f"a finger may miss it: give it at= and a size= of at least {FINGER} each way")


def hang_sign(stage, way, picture):
    if stage.things.get(way.name) is not way:
        return  # the room does without it
    post, words = stage.outermost(way), stage.story.texts[f"{way.way}_NAME"][1].split()
    way.line.require(not post.at and not post.size, "the backdrop says where this way is, and all signs have one size")
    known, painted = stage.story.signposts[stage.scene], stage.root.backdrop.ways
    along = painted.get(way.way) if painted else known.get(way.way, UNPAINTED[len(known)])
    way.line.require(along, f"the backdrop of {stage.view} has no way to {way.way}")
    way.line.require(known.setdefault(way.way, along) == along, f"{stage.scene} has its way to {way.way} elsewhere in other modes")
    place = along * stage.floor.size[0], SIGN_HEIGHT
    stage.floor.occupy(place, (REACH[0], DISC[1]))
    for thing in stage.things.values():
        if (outermost := stage.outermost(thing)) is post or outermost.leads_to == way.way:
            thing.sign, thing.place = picture, None if thing.at else place
            thing.size = thing.size or (DISC if thing.layer == PROPS or thing.entry.picture else REACH)
            thing.layer += (CATCHERS - 10) * (thing.layer == PROPS) - BEHIND
            if thing.size == REACH:
                thing.entry.options = {"DrawNode.dtype": "3", "DrawNode.dinfo": DOOR} | thing.entry.options
            if thing.entry.word != "opens" and "Glint" in thing.lines:
                thing.lines.remove("Glint")  # it only refuses
    longest, tall = max(map(len, words)), len(words) * 54 + 22
    board = f"text={way.way}_NAME width={longest * 34 + 30} board={longest * 34 + 50},{tall}"
    way.foot = SIGN_HEIGHT - DISC[1] / 2 + 12 - tall
    way.lines.append("Shutter")
    if stage is stage.root:
        way.lines.append(f"SignArrow place={way.size[0] / 2:.0f},{way.size[1] / 2 + 130:.0f}")
    if post is way:
        way.lines += [f"Signboard {board}", f"Sprite picture  Texture={picture} at=0.5,0.5 layer=1"]
    else:  # the sign stays while the story changes what is on it
        name = f"sign_{way.name}"
        sign = Thing(Entry(Line(way.line.place, 0, f"prop {name}")), name, lambda _: "Node size=0,0", DISC, post.layer - 5)
        sign.lines.append(f"Signboard {board}")
        sign.place = place
        stage.things = {name: sign, **stage.things}


def link(story, entry, scenes):
    for here, there in (scenes, scenes[::-1]):
        story.ways[here].append(Line(entry.line.place, 0, f"exit {there}"))


@word("island", MARGIN)
def island(story, entry):
    """Each location stands under the one that it is reached from. The hints find their way through this tree."""
    def branch(lines, outer):
        for line in lines:
            story.refer(line, story.scenes, line.text)
            if outer:
                link(story, entry, (outer, line.text))
        return {line.text: branch(line.below, line.text) for line in lines}
    merge(story.records["data/configs/locations_links.json"], branch(entry.below, None))


@word("way", MARGIN)
def way(story, entry):
    """A short cut beside the island's tree."""
    story.refer(entry.line, story.scenes, *entry.names)
    link(story, entry, entry.names)
