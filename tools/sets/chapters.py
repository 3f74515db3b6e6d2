"""Chapters: what the island is like when one begins, and what a jump to a later one must bring along."""
import re

from reading import Named
from sets.grammar import CHAPTER, MARGIN, Entry, follow, merge, word
from sets.guidance import passed
from sets.scenes import require_modes

SWITCHERS, JUMPS = "data/chapters_switchers_config.json", "data/story_jumps_config.json"
WORLDS = Named("world", {"DAY": [], "BRIGHT": ["BRIGHT"], "DARK_DAY": ["DARK_DAY", "GLOOMY"], "NIGHT": ["NIGHT"], "STORM_DAY": ["STORM_DAY", "GLOOMY"],
          "STORM_NIGHT": ["STORM_NIGHT", "NIGHT"], "EXPLORATION": ["EXPLORATION"]})


class Chapter:
    quests_file, music_file = "data/configs/quests_config.json", "data/configs/music_triggers.json"

    def __init__(self, story, entry):
        self.story, self.name, self.world = story, entry.names[0], entry.take("world", "DAY")
        WORLDS.require(self.world)
        self.record = {"world_state": self.world, "game_part": entry.take("part", "STORY_1"), "start_scene": entry.need("start"), "scenes_states": {}}
        story.refer(entry.line, story.scenes, self.record["start_scene"])
        entry.allow()
        entries = [Entry(line) for line in entry.below]
        self.modes = {scene: mode for below in entries if below.word == "modes" for scene, mode in below.options.items()}
        quests = [below for below in entries if below.word == "quest"]
        self.begins = quests[0].options.get("on") if quests else None
        self.jump, self.open = {"generated_story_points_for_next_jumps": [passed(self.name)]}, {self.record["start_scene"]}

    def state(self, scene):
        self.story.scenes.require(scene)
        return self.record["scenes_states"].setdefault(scene, {})


def number_of(name):
    return int(name[2:]) if name[2:].isdigit() else 1000


@word("chapter", MARGIN)
def chapter(story, entry):
    made = Chapter(story, entry)
    story.define(story.chapters, made.name, entry, made)

    def write():
        follow(entry.below, CHAPTER, made)
        merge(made.jump, {"generated_story_points_for_next_jumps": story.unlocked[made.name]})
        # A location that has a room for the chapter is in that mode, unless the chapter says otherwise.
        for scene in story.scenes:
            if mode := next((mode for mode in story.rooms[scene] if mode.split("_")[0] == made.name), None):
                made.state(scene).setdefault("mode", mode)
        for scene, state in made.record["scenes_states"].items():
            state.setdefault("opened", scene in made.open)
        merge(story.records[SWITCHERS], {"chapters_switchers": {made.name: made.record}})
        merge(story.records[JUMPS], {"story_jumps": {made.name: made.jump}})
        if len(story.records[JUMPS]["story_jumps"]) == len(story.chapters):
            write_all_chapters(story)
    story.later(entry, write)


def hand_on_items(story, chapters):
    """What a chapter carries, so do all since the one in whose folder it is found: else playing on from their jumps would stick."""
    for earlier, later in reversed(list(zip(chapters, chapters[1:]))):
        for item in later.jump.get("items_inv", []):
            found = re.search(r"/ch(\d+)/", story.items[item].line.place)
            if found and int(found[1]) < number_of(earlier.name):
                merge(story.records[JUMPS]["story_jumps"][earlier.name], {"items_inv": [item]})


def write_all_chapters(story):
    chapters = sorted(story.chapters.values(), key=lambda chapter: number_of(chapter.name))
    numbered = [chapter for chapter in chapters if 0 < number_of(chapter.name) < 1000]
    hand_on_items(story, numbered)
    for each in numbered:
        if "items_inv" in each.jump:  # they name first what is needed first, and the inventory shows what came last
            each.jump["items_inv"] = each.jump["items_inv"][::-1]
    ever_open = sorted({scene for chapter in numbered for scene in chapter.open})
    parts = {}
    for each in chapters:
        parts.setdefault(each.record["game_part"], {"start_chapter": each.name})
    merge(story.records[SWITCHERS], {
        "chapters_count": max((number_of(each.name) for each in numbered), default=0), "game_parts_switchers": parts,
        "world_states": {name: {"default_modes": modes} for name, modes in WORLDS.items()},
        "opened_state_switchers": {scene: [{"switcher": each.name, "opened": scene in each.open} for each in numbered] for scene in ever_open}})
    story.records[JUMPS]["story_jumps_order"] = [each.name for each in chapters]
    choices = [choice for each in chapters for choice in each.jump.get("choices_for_next_jumps", [])]
    for number, choice in enumerate(choices, 1):
        choice["choices_id"] = number
        for way in (choice["A"], choice["B"]):
            if "next_choices_id" in way:
                way["next_choices_id"] += number


@word("open", CHAPTER)
def open_scenes(chapter, entry):
    """All others are closed when the chapter begins."""
    chapter.story.scenes.require(*entry.names)
    for scene in entry.names:
        if chapter.story.records[f"data/scenes/{scene.lower()}.json"]["scene_type"] != "LC":
            chapter.state(scene)
    chapter.open |= set(entry.names)


@word("modes", CHAPTER)
def modes(chapter, entry):
    chapter.story.later(entry, lambda: require_modes(chapter.story, entry.options))
    for scene, mode in entry.options.items():
        chapter.state(scene)["mode"] = mode


@word("switch", CHAPTER)
def switch(chapter, entry):
    made = {"world_state": entry.take("world", chapter.world), "trigger": entry.take("on", ""), "scenes_modes": entry.options}
    merge(chapter.record, {"mid_chapter_switches": {entry.names[0]: made}})
    chapter.story.later(entry, lambda: require_modes(chapter.story, entry.options))


@word("carries", CHAPTER)
def carries(chapter, entry):
    chapter.story.items.require(*entry.names)
    merge(chapter.jump, {"items_inv": entry.names})


@word("needs", CHAPTER)
def needs(chapter, entry):
    """Each room of this chapter and the later ones asks for them, as the game may have been saved before they were needed."""
    chapter.story.packs.require(*entry.names)
    merge(chapter.jump, {"require_dlc_groups": entry.names})

    def write():
        for scene, rooms in chapter.story.rooms.items():
            modes = chapter.story.records[f"data/scenes/{scene.lower()}.json"]["scene_modes"]
            for mode in rooms:
                if mode.startswith("CH") and number_of(mode.split("_")[0]) >= number_of(chapter.name):
                    merge(modes[mode], {"required_dlc_groups": entry.names})
    chapter.story.later(entry, write)


@word("reaches", CHAPTER)
def reaches(chapter, entry):
    """The messages that have ended by then are in the phone."""
    merge(chapter.jump, {"generated_story_points_for_next_jumps": entry.names})
    for contact, block in (name.split("@")[:2] for name in entry.names if name.removesuffix("@END") in chapter.story.conversations):
        merge(chapter.jump, {"completed_scripted_sequence_blocks_for_next_jumps": {contact: [block]}})


@word("choice", CHAPTER)
def choice(chapter, entry):
    """Two ways, parted by a bar, each with its story points and items. After one that `skips`, the next choice never comes up."""
    entry.line.require(entry.rest.count("|") == 1, "a choice has two ways, parted by a bar")
    made = {"choices_str": entry.names[0], "auto_restore": entry.names[0].endswith("@CHOICE")}
    for letter, names in zip("AB", (half.split() for half in entry.rest.split("|")), strict=True):
        items = [name for name in names if name.lstrip("+-") in chapter.story.items]
        made[letter] = {"str": names[0], "story_points": [name for name in names if name not in (*items, "skips")], "items_inv": items}
        if "skips" in names:
            made[letter]["next_choices_id"] = 2  # counted from this one, until all are numbered
        for speech, answer in chapter.story.answers.get(names[0].removesuffix("@CHOICE"), []):
            speech["significant_for_story_choice"], answer["significant_variant"] = True, letter
    merge(chapter.jump, {"choices_for_next_jumps": [made]})
