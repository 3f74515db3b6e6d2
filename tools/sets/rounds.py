"""The rounds of the memories: a landscape of four by four templates, each strewn with the places where items may come to lie."""
import random

import emoji
from sets import backdrops, movements
from sets.grammar import MARGIN, Entry, merge, word
from sets.scenes import SCREEN, declare_scene, is_view_line, spelt
from sets.searches import STOCK, words_for

TILE, COLUMNS, ROWS = (SCREEN[0] // 2, SCREEN[1] // 2), 11, 5
MODES = ["WORDS", "SILHOUETTES", "PAIRS"]
ITEM_SIZE = f"{emoji.WIDTH / SCREEN[0]:.4f},{emoji.HEIGHT / SCREEN[1]:.4f}"


def landscape():
    """One picture for all templates, so that paths and ponds run on from each into the next."""
    chance, (width, height) = random.Random(4), (4 * side for side in TILE)

    def anywhere(count):
        return [(round(chance.uniform(0, width)), round(chance.uniform(0, height))) for _ in range(count)]

    def winding(y, bend):
        return f"M-100 {y}" + "".join(f"S{x - 420} {y + chance.uniform(-bend, bend):.0f} {x} {y + chance.uniform(-bend, bend) / 3:.0f}" for x in range(700, width + 900, 830))

    meadow = [backdrops.box(0, 0, width, height, "#5d8a4e")]
    meadow += [backdrops.oval(x, y, chance.randint(200, 520), chance.randint(110, 260), chance.choice(["#6f9a55", "#527f49", "#7aa35c"]), 'opacity=".6"') for x, y in anywhere(150)]
    paths = [backdrops.line(way, colour, breadth) for way in (winding(520, 420), winding(1750, 520), winding(2620, 380)) for colour, breadth in (("#a8946a", 170), ("#cdb98a", 140))]
    river = winding(1180, 460)
    water = [backdrops.line(river, colour, breadth) for colour, breadth in (("#c9bb90", 250), ("#5a9db0", 200), ("#74b4c4", 90))]
    bushes = [backdrops.oval(x + dx, y + abs(dx) // 3, 74, 58, colour) for x, y in anywhere(130) for dx, colour in ((-56, "#35613c"), (56, "#35613c"), (0, "#417547"))]
    stones = [backdrops.oval(x, y, chance.randint(18, 46), chance.randint(12, 26), "#9a998c") for x, y in anywhere(170)]
    flowers = [backdrops.oval(x, y, 9, 9, chance.choice(["#f3e9c6", "#e9b7c8", "#f1d06b"])) for x, y in anywhere(900)]
    return "".join([*meadow, *flowers, *paths, *water, *stones, *bushes])


def strewn(number, items):
    """A template's items, cell by cell from the bottom left."""
    return random.Random(number).sample(items, COLUMNS * ROWS)


def first_round(items, asked):
    """A few near the middle of the first zone, well apart."""
    chosen = {}
    for number, columns, row in ((6, (10, 8, 6), 1), (7, (1, 3, 5), 1), (10, (9, 7, 5), 3), (11, (0, 2, 4), 3)):
        for item in (strewn(number, items)[row * COLUMNS + column] for column in columns):
            if item in asked:
                chosen.setdefault(item, f"{item}_{number}")
    preset = {"templates": [6, 7, 10, 11], "weight": 1, "item_list": list(chosen.values())}
    return {"presets_disable_lvl": 2, "searchable_items_list_presets": [{"playthrough": 1, "preset_list": {"first": preset}}]}


def places(number, items):
    """No two of a template overlap. Some lie on a dark spot, or under a leaf."""
    chance = random.Random(number)
    for cell, item in enumerate(strewn(number, items)):
        at = ",".join(f"{(index + 0.5 + chance.uniform(-play, play)) / count:.4f}" for index, count, play in ((cell % COLUMNS, COLUMNS, 0.2), (cell // COLUMNS, ROWS, 0.24)))
        name = f"{item}_{number}"
        yield f"Sprite {name}  Texture={STOCK[item]} at={at} size={ITEM_SIZE} layer=10"
        yield f"ItemShadow {name}_s  picture={STOCK[item]} at={at}"
        if cell % 4 == 0:
            yield f"ItemPatch {name}_patch  picture={STOCK[item]} at={at}"
        if cell % 7 == 0:
            yield f"ItemLeaf {name}_s_up  at={at}"


def moving(story, name, picture, size, tracks, more=""):
    rig = movements.skeleton(story, picture, size, tracks, [])
    return f"Spine {name}  Atlas={rig}_ATLAS Skeleton={rig} points={size[0]},{size[1]} anchor=0.5,0.5 {more}"


@word("rounds", MARGIN)
def rounds(story, entry):
    """Below it stand `level N ITEM...` for what rounds may ask for from that level on, `decoys ITEM...`, and lines of its view."""
    scene = declare_scene(story, entry, "HO")
    lines = [Entry(line) for line in entry.below if not is_view_line(line)]
    unlocks = {}
    for level, *names in (line.names for line in lines if line.word == "level"):
        unlocks.setdefault(level, []).extend(names)
    asked = [item for names in unlocks.values() for item in names]
    items = asked + [item for line in lines if line.word == "decoys" for item in line.names]

    story.records["data/configs/memories_presets.json"] = first_round(items, asked)
    story.records["data/configs/memories_spawn_pool.json"] = {
        "level_unlock": unlocks,
        "searchable_items_list": [{"name": item, "save_id": str(number), "weight": 10, "weight_delta": 6, "weight_plus": 2, "time_to_reset": 5}
                                  for number, item in enumerate(asked, 1)]}
    merge(story.records[f"data/scenes/{scene.lower()}.json"], {
        "scene_params": {"object_infos": {item: {"str_id": story.text(f"{scene}_{item}".upper(), words_for(item))} for item in asked}},
        "scene_modes": {f"HO_MEM_{mode}": {"view_id": scene, "save_key": scene, "ambient": entry.options["ambient"], "params": {"mode": f"MEM_{mode}"}} for mode in MODES}})

    ambient = ["idle_1", "action_1~1.6", "idle_2", "action_2~1.6"]
    view = [text for line in entry.below if is_view_line(line) for text in spelt(line)]
    view += ["Node anim_node  size=1,1 layer=1 visible=false",
             "    Node 1_4  visible=false", "        " + moving(story, "anim_snow", "🏔", (420, 395), ambient, "opacity=150"),
             "    Node 1_7  visible=false", "        " + moving(story, "anim_sakura", "🌳", (420, 395), ambient, "opacity=150"),
             moving(story, "anim_cloud_shadow", "☁", (2000, 1200), ["drift_1~40", "drift_2~60"], "at=0.4,0.6 layer=2 color=0,0,0 opacity=22")]
    picture, templates = landscape(), {}
    story.write("stage/memory_map.svg", f'<svg xmlns="http://www.w3.org/2000/svg" width="2080" height="1120" preserveAspectRatio="none" '
                                        f'viewBox="0 0 {4 * TILE[0]} {4 * TILE[1]}">{picture}</svg>')
    for number in range(1, 17):
        row, column = divmod(number - 1, 4)
        templates[str(number)] = {"background_id": f"MEMORY_TILE_{number}", "background_position": f"{column}:{3 - row}"}
        story.write(f"stage/memory_tile_{number}.svg", f'<svg xmlns="http://www.w3.org/2000/svg" width="{TILE[0] + 2}" height="{TILE[1] + 2}" '
                                                       f'viewBox="{column * TILE[0] - 1} {row * TILE[1] - 1} {TILE[0] + 2} {TILE[1] + 2}">{picture}</svg>')
        view += [f"skin 1_{number}", "    TemplateFrame", "    TemplateGroup multiple", "    TemplateGroup single", "        Node items",
                 *("            " + line for line in places(number, items))]
    story.write(f"story/{scene.lower()}.view", "\n    ".join([f"Zone {scene}", *view]))
    story.write("story/ho_items_silhouettes.view", "\n        ".join(["Screen HO_ITEMS_SILHOUETTES  load=ALWAYS\n    Node single", *(f"Sprite {item}  Texture={STOCK[item]}" for item in asked)]))
    story.records["data/configs/memories_config.json"]["memories_ho_templates"] = templates
