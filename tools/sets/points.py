"""Refuses conditions on story points that nobody gives: neither what the sets hold, nor a script."""
import functools
import pathlib
import re

from reading import none_such

SCRIPTS = pathlib.Path(__file__).resolve().parents[2] / "Classes"


def of_content(story):
    """What becomes of each kind of thing by itself. An item must be given by something, or taken."""
    said = [*story.dialogs, *(text for text in story.texts if text.startswith("BB_"))]
    shown = [*story.records["data/configs/transition_effect_config.json"], *(f"CAMERA@{name}" for name in story.cameras)]
    searched = [f"{scene}@{mode}" for scene, entry in story.scenes.items() if entry.word == "search" for mode in story.stages[scene]]
    kinds = [("START END", said + shown), ("START END END_TRANSITION", story.comics), ("START END PHONE_CLOSE", story.conversations),
             ("END LEAVE_ON_FINISH", [scene for scene, entry in story.scenes.items() if entry.word == "puzzle"]),
             ("BEFORESTART START COMPLETE", searched), ("COLLECTED END", {pack for pack, _ in story.collections.values()}), ("CHOICE", story.answers)]
    return story.points | {f"{name}@{state}" for states, names in kinds for name in names for state in states.split()}


@functools.cache
def of_scripts():
    """What they name, and what they only wait for."""
    code = "\n".join(path.read_text() for path in SCRIPTS.rglob("*.[ch]*"))
    found = re.findall(r'((?:after|before|between|isPointReached)\([^()]*\))|"([A-Z][\w@]*)"', code)
    return {name for _, name in found}, {*re.findall(r'"([\w@]+)"', "".join(question for question, _ in found))}


def require_given(story, lines):
    given, (named, awaited) = of_content(story), of_scripts()
    given |= named | {f"{item}@{state}" for item in named & story.items.keys() for state in ("TAKEN", "USED")}
    # Of names that a script puts together, and of those that only tests know.
    beginnings = *(name for name in named if re.fullmatch(r"[A-Z]+\d+_", name)), "TEST_"

    def check(lines):
        for line in lines:
            points = re.findall(r"[\w@]+", " ".join(re.findall(r" (?:on|until|if|shown)=(\S+)", line.text)))
            word, *names = line.text.split()
            reached = {name.lstrip("+-") for name in names} - {"|", "skips"} - story.items.keys() if word in ("reaches", "choice") else set()
            for point in {*points} - given | reached - given - awaited:
                with line:
                    if not point.startswith(beginnings):
                        raise none_such("story point", point, given)
            check(line.below)
    check(lines)
