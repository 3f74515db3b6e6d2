"""The characters' memories with their acts, which are small chapters beside the story; and the map on which their rounds are played."""
from sets.cast import figure_of
from sets.chapters import SWITCHERS
from sets.grammar import CHAPTER, MARGIN, Entry, follow, merge, word
from sets.guidance import quest
from sets.scenes import require_modes
from sets.talk import music

CONFIG = "data/configs/memories_config.json"
ACT_WIDTH = 280
ACT = {}  # the words of an act


class Act:
    """To the words that it shares with chapters, it looks like one."""
    quests_file, music_file = "data/configs/quests_memories_config.json", "data/configs/mem_music_triggers.json"

    def __init__(self, story, memory, number, entry):
        self.story, self.id, self.picture = story, f"ACT_{number}", entry.picture
        self.name = f"{memory.removeprefix('MEM_')}_{self.id}"
        self.start, self.end = f"{self.name}_START", f"{self.name}_END"
        story.points |= {self.start, self.end}
        self.record = {"id_act": self.id, "id_art_act": self.name, "lbl_act": f"MEMORY_{self.id}", "cost_act": int(entry.need("cost")),
                       "start_scene_id": entry.need("start"), "generated_story_points_for_act": [self.start]}
        story.refer(entry.line, story.scenes, self.record["start_scene_id"])
        if entry.text:
            self.record["str_time"] = story.text(f"{self.name}_TIME", entry.text)
        else:
            self.record |= {"str_day": f"DAY_{entry.take('day')}", "str_day_time": entry.take("time")}
        self.open, self.modes, self.switches = {self.record["start_scene_id"]}, {}, []


ACT["record"] = CHAPTER["record"]


@word("open", ACT)
def open_scenes(act, entry):
    act.story.scenes.require(*entry.names)
    act.open |= set(entry.names)


@word("modes", ACT)
def modes(act, entry):
    require_modes(act.story, entry.options)
    act.modes |= entry.options


@word("switch", ACT)
def switch(act, entry):
    """From one story point on, these scenes are in other modes."""
    require_modes(act.story, {scene: mode for scene, mode in entry.options.items() if scene.isupper()})
    act.switches.append(({"enable_story_point": entry.need("on"), "disable_story_point": entry.take("until", "")}, entry.options))


@word("carries", ACT)
def carries(act, entry):
    act.story.items.require(*entry.names)
    merge(act.record, {"inv_items": entry.names})


@word("reaches", ACT)
def reaches(act, entry):
    merge(act.record, {"generated_story_points_for_act": entry.names})


@word("values", ACT)
def values(act, entry):
    merge(act.record, {"generated_mem_save_values_for_act": entry.fields()})


@word("quest", ACT)
def act_quest(act, entry):
    entry.line.require("act_quest_id" not in act.record, "an act has one quest")
    entry.options["on"] = f"{act.start}&({entry.options['on']})" if "on" in entry.options else act.start
    act.record["act_quest_id"] = quest(act, entry)


@word("music", ACT)
def act_music(act, entry):
    entry.options = {"on": act.start, "until": act.end} | entry.options
    entry.options["on"] = f"{act.start}&({entry.options['on']})"
    music(act, entry)


def scenes_states(story, memory, acts):
    """A scene that has modes of the memory is in the one that an act names, or else in that of the memory's name, or else in its first."""
    states, all_modes = {}, {memory}
    for scene in story.scenes:
        own = [mode for mode in story.records[f"data/scenes/{scene.lower()}.json"].get("scene_modes", {}) if f"{mode}_".startswith(f"{memory}_")]
        all_modes |= set(own)
        for act in acts if own else []:
            state = {"mode": act.modes.get(scene, memory if memory in own else own[0]), "opened": scene in act.open}
            states.setdefault(scene, []).append(state | {"mode_conditions": [{"acts": [act.id]}]})
            if scene == act.record["start_scene_id"]:
                act.record["start_scene_mode"] = state["mode"]
    for act in acts:
        for points, changes in act.switches:
            for scene, mode in changes.items():
                states[scene].append({"mode": mode, "opened": scene in act.open, "mode_conditions": [{"acts": [act.id], "story_points": [points]}]})
    return states, sorted(all_modes)


def seat_left(story, who, prefix):
    """In the dialogs of a memory, whoever remembers speaks from the player's side."""
    dialogs = [dialog for path, file in story.records.items() if path.startswith("data/dialogs/") for name, dialog in file.items() if name.startswith(prefix)]
    for speech in (speech for dialog in dialogs for speech in dialog["speeches"].values()):
        speech["avatar_side"] = "left" if speech["char_id"] == who else "right"


@word("memory", MARGIN)
def memory(story, entry):
    """Its place in the menu, its id and who remembers. Below stand what it is about, and its acts."""
    number, name, who = entry.names
    story.refer(entry.line, story.characters, who)
    about, *lines = entry.below
    entries = [Entry(line) for line in lines]
    acts = [Act(story, name, index, each) for index, each in enumerate(entries, 1)]
    title, about = story.text(f"{name}_TITLE", entry.text, "title"), story.text(f"{name}_ABOUT", about.text)
    record = {"mem_node_name": name.lower(), "str_memories": title, "str_memories_acts": title, "trigger_memories": entry.take("on"),
              "str_character": f"{name}_CHARACTER", "achievement_id": entry.take("achievement"),
              "popup_memories": entry.take("popup", f"{name}_POPUP"), "dlc_pack_id": entry.take("pack", "DLC1"), "acts_memories": [act.record for act in acts]}
    views = []
    story.define(story.memories, name, entry, (int(number), record, views))

    def write():
        for act, each in zip(acts, entries):
            follow(each.below, ACT, act)
        states, record["scene_mods"] = scenes_states(story, name, acts)
        story.records[SWITCHERS]["chapters_switchers"][name] = {"game_part": "MEMORIES", "world_state": "DAY", "start_scene": acts[0].record["start_scene_id"],
                                                                "scenes_states": states}
        story.text(record["str_character"], story.characters[who].text, "title")
        seat_left(story, who, f"DLG_MEM{number}_")
        figure, width = figure_of(story, who).upper(), ACT_WIDTH * len(acts) + 40
        views.append([f"MemoryCard {name.lower()} figure={figure} about={about}", f"    StripClipper width={width}",
                      f"        Node act_scroll points={width},800", f"            ActStrip width={width}",
                      *(f"                ActCard {act.id.lower()} picture={act.picture} place={ACT_WIDTH * index + 30},70" for index, act in enumerate(acts))])
        story.write(f"story/{name.lower()}_popup.view", f"Screen {name}_POPUP load=ALWAYS\n    MemoryInvitation frame figure={figure} title={title} about={about}")
        story.records[f"data/windows/{record['popup_memories'].lower()}.json"] = {
            "id": record["popup_memories"], "core_view_id": f"{name}_POPUP", "node_path": "frame", "use_scale": False, "show_blackout": True, "blackout_opacity": 170,
            "widgets_info": [{"name": button, "press_sound": "GUI_TAP"} for button in ("btn_close", "btn_continue")]}
        if all(views for _, _, views in story.memories.values()):
            write_menu(story)

    # A jump beyond the chapter that unlocks it brings its condition's first point along.
    chapter = entry.need("in")
    story.refer(entry.line, story.chapters, chapter)
    story.unlocked[chapter].append(record["trigger_memories"].split("|")[0])
    story.later(entry, lambda: story.later(entry, write))  # after all rooms and chapters


def write_menu(story):
    memories = sorted(story.memories.items(), key=lambda each: each[1][0])
    story.records[CONFIG]["memories"] = {name: record for name, (_, record, _) in memories}
    story.records[CONFIG]["acts_progression"] = {act["id_art_act"]: {"mem_id": name, "act_id": act["id_act"]}
                                                 for name, (_, record, _) in memories for act in record["acts_memories"]}
    merge(story.records[SWITCHERS], {"game_parts_switchers": {"MEMORIES": {"start_chapter": memories[0][0]}}})
    cards = [line for _, (_, _, (card,)) in memories for line in card]
    story.write("story/memories_menu.view", "\n        ".join(["Screen MEMORIES_MENU load=ALWAYS\n    MemoriesMenu menu", *cards]))


# --- The map

MAP_TILE = (520, 280)
# What a cloud over a zone that isn't bought does, and one over a zone that is: an introduction, and what follows it.
CLOUDS = {"idle_before_start_action": ("covering|covering", "covering|covering"), "start_action": ("covering|covering", "parting|gone"),
          "open_key_screen": ("parting|gone", "gone|gone"), "close_key_screen": ("gathering|covering", "gone|gone")}


def area_of(templates):
    """On the map, as a node is given it."""
    xs, ys = [(number - 1) % 4 for number in templates], [3 - (number - 1) // 4 for number in templates]
    middle = [(min(cells) + max(cells) + 1) / 2 * side for cells, side in zip((xs, ys), MAP_TILE)]
    size = [(max(cells) - min(cells) + 1) * side for cells, side in zip((xs, ys), MAP_TILE)]
    return f"place={middle[0]},{middle[1]}", f"points={size[0]},{size[1]}"


@word("zones", MARGIN)
def zones(story, entry):
    """Each line below is `zone TEMPLATE...`, with its price= in keys and the zones that it needs=. One without a price is the player's already."""
    records, prices, veils, buttons = {}, {}, [], []
    for zone in map(Entry, entry.below):
        templates, price = [int(name) for name in zone.names], zone.take("price")
        name = "_".join(zone.names) if price else "center"
        records[name] = {"templates": templates, "clouds": [f"clouds_anim_{number}" for number in templates], "zones_to_unlock": zone.take("needs", ""),
                         "unlock_condition_1": {"condition": name, "anim": "zone_unlocked_anim"}}
        place, points = area_of(templates)
        veils += [f"ZoneVeil veil_{name} {place} {points}", f"track action_{name} = RunTrackChild(child=veil_{name}, track_id=lift)"]
        if price:
            prices[name], records[name]["button_id"] = int(price), f"btn_action_{name}"
            buttons += [f"ZoneButton btn_action_{name} {place}", f"track lock_{name} = RunTrackChild(child=btn_action_{name}, track_id=appear)",
                        f"track btn_fade_{name} = RunTrackChild(child=btn_action_{name}, track_id=vanish)"]

    clouds = [f"clouds_anim_{number}" for number in range(1, 17)]
    animations = {state: {kind: dict.fromkeys(clouds, tracks) for kind, tracks in zip(("default_anim", "zone_unlocked_anim"), both)} for state, both in CLOUDS.items()}
    story.records["data/windows/wnd_memories_map.json"]["params"] = {"zones": records, "cloud_animations": animations}
    story.records[CONFIG]["keys"] = {"map_zones_price": prices}

    layers = {"MapLayer clouds_back_anim layer=1": veils, "MapLayer ui_zone layer=5": buttons,
              "MapLayer clouds_anim_new layer=3": [f"MapCloud {cloud} {area_of([number])[0]} scale_x={1 - number % 3 % 2 * 2}" for number, cloud in enumerate(clouds, 1)]}
    blocks = [[first, first + 1, first + 4, first + 5] for first in range(1, 12) if first % 4]
    land = [*(line for head, below in layers.items() for line in [head, *("    " + each for each in below)]),
            *(f"ZoneFrame zone_frame_{'_'.join(map(str, block))} {' '.join(area_of(block))}" for block in blocks)]
    story.write("story/wnd_memories_map.view", "\n        ".join(["MemoriesMap WND_MEMORIES_MAP\n    MapLand main_scene", *land]))
