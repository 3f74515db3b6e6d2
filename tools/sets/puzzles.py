"""Mini-games: a table with things on it, the rules for the info window, and the game's settings."""
import json

from sets.grammar import MARGIN, SCENE, merge, repeated, word
from sets.layout import Floor
from sets.scenes import SCREEN, Stage, Thing, ambient_like, declare_scene, painted, setting_like, spelt, write_mode
from sets.things import CATCHERS

DIMMED = 84, 92, 108  # the backdrop, behind the table


@word("puzzle", MARGIN)
def puzzle(story, entry):
    entry.allow("ambient", "light", "like", "from", "reward", "save")
    scene = declare_scene(story, entry, "MG")
    params = story.records[f"data/scenes/{scene.lower()}.json"]["scene_params"] = {"info_header_id": f"{scene}_NAME"}
    if "reward" in entry.options:
        story.refer(entry.line, story.items, entry.options["reward"])
        story.points.add(f"{entry.options['reward']}@TAKEN")
        params["reward_item_id"] = entry.options["reward"]

    def write(mode):
        stage = Stage(story, scene, mode, Floor(SCREEN, 493, 200, (260, 236), 9, 5), rows=[2, 1, 3])
        stage.view = scene if mode == "DEFAULT" else f"{scene}_{mode}"
        stage.record |= ambient_like(story, scene, mode, entry.options)
        model = story.scenes[entry.options["from"]].below if "from" in entry.options else []
        backdrop, _ = setting_like(story, scene, mode, entry.options)
        write_mode(stage, f"Puzzle {painted((backdrop, DIMMED))}", entry.options.get("save", stage.view),
                   list(repeated(model, {})), list(repeated(entry.below, {})))
    for mode in entry.names[1:] or ["DEFAULT"]:
        story.later(entry, lambda mode=mode: write(mode))


def members(entry):
    return json.loads(" ".join([entry.rest, *(text for line in entry.below for text in spelt(line))]))


@word("rules", SCENE)
def rules(stage, entry):
    """In English, or in the four languages, each on a line below."""
    words = " | ".join(text for text in [entry.rest, *(line.text for line in entry.below)] if text)
    stage.scene_record["scene_params"]["info_description_id"] = stage.story.text(f"{stage.scene}_RULES", words)


@word("config", SCENE)
def config(stage, entry):
    stage.scene_record["scene_params"].setdefault("mg_config", {}).update(members(entry))


@word("params", SCENE)
def mode_params(stage, entry):
    stage.record.setdefault("params", {}).update(members(entry))


@word("pays", SCENE)
def pays(stage, entry):
    """Leaving the won game pays for the comic that follows it."""
    stage.story.comics.require(entry.names[0])
    # In brackets: a text that begins with "!" would be read as another kind of value.
    condition = {"enable_condition": f"({entry.options['if']})"} if "if" in entry.options else {}
    action = {"type": "PAY_FOR_CUTSCENE", "params": {"cutscene_id": entry.names[0], **condition}}
    merge(stage.scene_record["scene_params"], {"additional_actions_on_finish": [action]})


@word("zone", SCENE)
@word("grip", SCENE)
def unseen(stage, entry):
    """A place for polygons to lie around, and a catcher that shows nothing."""
    kind = "Node" if entry.word == "zone" else "Catcher type=1"
    stage.add(Thing(entry, entry.names[0], lambda thing: f"{kind} points={thing.size[0]},{thing.size[1]}", None, CATCHERS))
