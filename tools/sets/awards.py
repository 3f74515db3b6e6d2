"""What the player earns on the side: achievements, and collections whose pieces stand about the places."""
from reading import Line
from sets.chapters import SWITCHERS
from sets.grammar import MARGIN, Entry, merge, word
from sets.guidance import opener_of
from sets.scenes import Thing
from sets.things import PROPS, sprite

ACHIEVEMENTS, COLLECTIBLES = "data/configs/achievements_config.json", "data/configs/collectibles_config.json"
PIECE_SIZE = (136, 128)
# The hints in a location come closer and closer: the size of each one's ring, and how far off its middle is.
RINGS = {"PX": (2.6, 240), "2X": (1.5, -110), "3X": (0.8, 0)}


@word("achievement", MARGIN)
def achievement(story, entry):
    """With steps= it is listed, and "{n}" in its description is each stage's number; else it is hidden."""
    name, = entry.names
    description, = (line.text for line in entry.below)
    header, rewards = story.text(f"{name}_TITLE", entry.text, "title"), [int(energy) for energy in entry.take_list("pays") or ["20"]]
    if steps := entry.take_list("steps"):
        record = {"type": "listed", "stages": [
            {"steps": int(count), "energy_reward": energy, "header_str": header, "desc_str": story.text(f"{name}_TEXT_{count}", description.replace("{n}", count))}
            for count, energy in zip(steps, rewards, strict=True)]}
    else:
        record = {"type": "hidden", "hidden_type": entry.take("kind", "location"), "energy_reward": rewards[0], "max_steps": int(entry.take("acts", 0)),
                  "condition": entry.take("on", ""), "reveal_condition": entry.take("shown", ""),
                  "header_str": header, "desc_str": story.text(f"{name}_TEXT", description)}
    story.records[ACHIEVEMENTS].setdefault("achievements", []).append({"id": name, **record})


def set_down(stage, name, at, piece):
    """Where the scene has no such thing already, it gets a place that nothing else wants, under all else."""
    if thing := next((thing for key, thing in stage.things.items() if key.rpartition("/")[2] == name), None):
        return thing
    try:
        place = tuple(share * side for share, side in zip(at, stage.floor.size)) if at else stage.floor.find(PIECE_SIZE, [0, 1])
    except ValueError:
        if stage.mode == "EXPLORATION":
            raise
        return None  # a crowded room; it can be found another time
    thing = stage.things[name] = Thing(Entry(Line(piece.line.place, 0, f"prop {name} id=COLLECTIBLE")), name, sprite(piece.picture), PIECE_SIZE, PROPS)
    thing.place = place
    return thing


def ring(stage, name, level, thing):
    scale, aside = RINGS[level]
    stage.lines.append(f"HintZone hint_{name}_{level.lower()} place={thing.place[0] + aside:.1f},{thing.place[1]:.1f} scale={scale}")


def lay_out(story, name, scene, close_up, at, piece):
    stages = story.stages[scene].values()
    piece.line.require(not close_up or any(close_up in stage.close_ups for stage in stages), f"{scene} has no close-up {close_up}")
    for stage in stages:
        holder = stage.close_ups.get(close_up) if close_up else stage
        thing = holder and set_down(holder, name, at, piece)
        if not thing:
            continue
        if stage.mode == "EXPLORATION":
            for level in RINGS:
                ring(stage, name, level, opener_of(stage, close_up) if close_up else thing)
            if close_up:
                ring(holder, name, "3X", thing)
        stage.write_view()


def piece_record(story, collection, piece):
    piece_id, scene = piece.names[:2]
    piece.line.require(piece.picture, "it needs an emoji")
    story.refer(piece.line, story.scenes, scene)
    name, close_up, at, reports = f"{collection}_{piece_id}".lower(), piece.take("in", ""), piece.take_pair("at"), piece.take("reports", "")
    story.points.add(reports)
    story.text(f"TT_CL_{collection}_{piece_id}", piece.text)
    merge(story.records[f"data/scenes/{scene.lower()}.json"], {"sounds_groups": ["COLLECTIBLES"]})
    story.sounds["group COLLECTIBLES"][name.upper()] = "pop start_volume=60"
    if close_up:
        merge(story.records[f"data/scenes/{scene.lower()}.json"], {"collectibles_closeups": {name.upper(): close_up}})
    # After all rooms have been written.
    story.later(piece, lambda: story.later(piece, lambda: lay_out(story, name, scene, close_up, at, piece)))

    hints = {"WAY": []} | {level: [{"type": "HINT_ZONE", "hint_zone_node": f"hint_{name}_{level.lower()}"}] for level in RINGS}
    scripted = "3X" if piece.flag("script") else None
    return {"collectible_id": piece_id, "location_id": scene, "cu_id": close_up, "start_condition": piece.take("on", ""),
            "gatherable_at_start": not piece.flag("waits"), "auto_enable_cu": piece.flag("opens"), "close_cu_delay": 0.2,
            "storypoint_after_take_anim": reports,
            "hints": [{"hint_id": level, "hint_type": "SCENE_LOGIC_HINT" if level == scripted else "COMPONENTS_COMPOSITE", "components": components}
                      for level, components in hints.items()]}


def write_all_collections(story):
    """Packs follow each other in the order of their names, the story's first; the later ones come with the exploring."""
    collections = story.collections
    packs = sorted({pack for pack, _ in collections.values()})
    of_story, of_exploring, of_memories = ([pack for pack in packs if pack.startswith(kind)] for kind in ("STORY", "EXPLORATION", "MEM"))
    if of_memories:  # their game part may be yet to be written
        merge(story.records[SWITCHERS], {"game_parts_switchers": {"MEMORIES": {}}})
    for name, part in story.records[SWITCHERS].get("game_parts_switchers", {}).items():
        explores = "EXPLORATION" in name
        part |= {"memories_collections_packs_order": of_memories} if name == "MEMORIES" else {
            "story_collections_packs_order": of_story + of_exploring * explores, "notify_on_pack_collected": explores}

    lines = ["Screen COLLECTIBLES load=ALWAYS"]
    for name, (_, pieces) in collections.items():
        lines += [f"Node {name.lower()}", *(f"    CollectibleLooks {piece.names[0].lower()} picture={piece.picture}" for piece in pieces)]
    story.write("story/collectibles.view", "\n    ".join(lines))


@word("collection", MARGIN)
def collection(story, entry):
    name, pack = entry.names
    description, *lines = entry.below
    pieces = [Entry(line) for line in lines]
    if not story.collections:
        story.later(entry, lambda: story.later(entry, lambda: write_all_collections(story)))
    story.define(story.collections, name, entry, (pack, pieces))
    story.records[COLLECTIBLES].setdefault("collections", {})[name] = {
        "pack_id": pack, "mem_id": entry.take("memory", ""), "title_str_id": story.text(f"TT_CL_{name}_NAME", entry.text, "title"),
        "description_str_id": story.text(f"TT_CL_{name}_DESCRIPTION", description.text), "collectibles": [piece_record(story, name, piece) for piece in pieces]}
