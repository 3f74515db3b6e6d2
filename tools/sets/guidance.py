"""What leads the player on: the interest points of rooms, which hints point at, and the quests of chapters."""
import re

from reading import Mistake, none_such
from sets.grammar import CHAPTER, SCENE, Entry, merge, word

POINTS = "data/configs/points_of_interests_config.json"
MEMORY_POINTS = "data/configs/points_of_interests_memories_config.json"


def passed(chapter):
    """A story point that only a jump beyond the chapter brings."""
    return f"{chapter}_PASSED"


def over(story, chapter):
    """Ends whatever the chapter has left open: a jump beyond it, or the first quest of the one after the next."""
    number = re.fullmatch(r"CH(\d+)", chapter)
    later = number and story.chapters.get(f"CH{int(number[1]) + 2}")
    return f"{passed(chapter)}|({later.begins})" if later and later.begins else passed(chapter)


def condition(entry, key, otherwise=None):
    entry.line.require(key in entry.options or otherwise, f"it needs {key}=CONDITION")
    return entry.options.get(key, otherwise)


def things_named(stage, name):
    return [thing for thing in stage.things.values() if name in (thing.name, thing.who)]


def opener_of(stage, close_up):
    return next((thing for thing in stage.things.values()
                 if thing.entry.word == "opens" and close_up in thing.entry.names or thing.name == f"cr_{close_up}"), None)


def put_zone(stage, zone, name, via):
    """Around the thing and, where that lies in a close-up, around what opens it too: the innermost zone of a name shows."""
    outer, _, rest = name.partition("/")
    around = next(iter(things_named(stage, name)), None)
    for close_up, inner in stage.close_ups.items():
        if not around and put_zone(inner, zone, rest if outer == close_up else name, via):
            around = stage.things.get(via) or opener_of(stage, close_up)
            if not around:
                raise Mistake(f"nothing opens {close_up}: name it with via=THING")
    if around:
        line = f"HintZone {zone} place={around.place[0]:.1f},{around.place[1]:.1f}"
        stage.lines += [line] * (line not in stage.lines)
    return bool(around)


def point_at(stages, name, via):
    zone = "hint_" + re.sub(r"\W", "_", name.lower())
    showing = [stage for stage in stages if put_zone(stage, zone, name, via)]
    if not showing:
        raise none_such("item and no thing", name, {thing: 0 for stage in stages for inner in stage.stages() for thing in inner.things})
    for stage in showing:
        stage.write_view()
    return {"type": "HINT_ZONE", "hint_zone_node": zone}


def step(story, stages, number, step_id, entry):
    scene = entry.take("in", stages[0].scene)
    story.scenes.require(scene)
    if scene != stages[0].scene:
        stages = list(story.stages[scene].values())
    entry.allow("on", "until", "close-up", "act", "via", "unless")
    record = {"hint_id": step_id, "metric_id": f"{number:02}", "scene_id": scene}
    if "unless" in entry.options:
        record["skip_conditions"] = {"opened_cu": entry.options["unless"]}
    if entry.flag("script"):
        for name in entry.names:
            point_at(stages, name, entry.options.get("via"))
        return record | {"hint_type": "SCENE_LOGIC_HINT"}
    entry.line.require(entry.names, "it points at nothing")
    components = [{"type": "HIGHLIGHT_PHONE_BTN"} if name == "phone" else {"type": "HIGHLIGHT_ITEM", "item_id": name} if name in story.items
                  else point_at(stages, name, entry.options.get("via")) for name in entry.names]
    return record | {"hint_type": "COMPONENTS_COMPOSITE", "components": components}


@word("interest", SCENE)
def interest(stage, entry):
    """A room of several modes reads its lines once for each; all of them get the zones."""
    story, point_id = stage.story, entry.names.pop(0)
    entry.allow("on", "until", "close-up", "act", "via", "in")
    line, stages = story.interests.setdefault(point_id, (entry.line, []))
    entry.line.require(line is entry.line, f"there is another interest point {point_id}")
    stages.append(stage.root)
    if len(stages) > 1:
        return
    number, chapter = len(story.interests), stage.mode.split("_")[0]

    def write():
        steps = [(each.word, each) for each in map(Entry, entry.below)] + [("GO_ON", entry)] * bool(entry.names)
        point = {"interest_point_id": point_id, "interest_point_scene_id": stage.scene, "metric_id": f"{number:04}",
                 "interest_point_close_up_id": entry.options.get("close-up", ""), "hints": [],
                 "enabling_condition": condition(entry, "on"), "disabling_condition": f"({condition(entry, 'until')})|{over(story, chapter)}"}
        for place, (step_id, each) in enumerate(steps, 1):
            with each.line:
                point["hints"].append(step(story, stages, place, step_id, each))
        if act := re.match(r"MEM\d_ACT\d", entry.options.get("act", point_id)):
            merge(story.records[MEMORY_POINTS], {"points_of_interests_memories": [{"mem_act_id": act[0], "objectives": [point]}]})
        else:
            story.records[POINTS].setdefault("points_of_interests", []).append(point)

    story.later(entry, write)


@word("quest", CHAPTER)
def quest(chapter, entry):
    """Each task begins when the one before it ends, and the quest ends with the last."""
    story = chapter.story
    entry.allow("on", "until")
    quests = story.records[chapter.quests_file].setdefault("quests", [])
    prefix = f"Q_{re.sub(r'[0-9]+', lambda digits: digits[0].zfill(2), chapter.name)}_"
    quest_id = entry.names[0] if entry.names else f"{prefix}{sum(other['quest_id'].startswith(prefix) for other in quests) + 1}"
    start = since = condition(entry, "on")
    objectives = []
    for number, task in enumerate(map(Entry, entry.below), 1):
        with task.line:
            task.line.require(task.word == "task" and task.text, 'a quest holds lines such as: task "Find the oars" until=OARS@TAKEN')
            task.allow("on", "until")
            waits = task.flag("waits")
            task_id = task.names[0] if task.names else f"{quest_id}_{number}"
            objectives.append({"objective_id": task_id, "objective_desc_str_id": story.text(f"TASK_{task_id}", task.text), "wait_removing_finish": waits,
                               "start_goal": {"expression": condition(task, "on", since)}, "finish_goal": {"expression": (since := condition(task, "until"))}})
    end = f"({entry.options.get('until', since)})|{over(story, chapter.name)}"
    quests.append({"quest_id": quest_id, "quest_name_str_id": story.text(f"QUEST_{quest_id}", entry.text, "title"), "objectives": objectives,
                   "start_goal": {"expression": start, "check_events_type": "STORY_LINE_POINT"},
                   "finish_goal": {"expression": end, "check_events_type": "STORY_LINE_POINT"}})
    return quest_id
