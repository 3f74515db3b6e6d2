"""Refuses conditions on story points that nobody gives: neither what the sets hold, nor a script."""
import functools
import pathlib
import re

from reading import none_such

SCRIPTS = pathlib.Path(__file__).resolve().parents[2] / "Classes"
# What becomes of each kind of thing by itself. An item must be given by something, too, or taken.
STATES = {"dialog": ["START", "END"], "text": ["START", "END"], "title card": ["START", "END"],
          "comic": ["START", "END", "END_TRANSITION"], "puzzle": ["END", "LEAVE_ON_FINISH"], "search": ["BEFORESTART", "START", "COMPLETE"],
          "camera template": ["START", "END"], "block": ["START", "END", "PHONE_CLOSE"], "pack": ["COLLECTED", "END"], "answer": ["CHOICE"]}


def of_content(story):
    named = {kind: story.known[kind] for kind in STATES}
    named["text"] = [key for key in story.texts if key.startswith("BB_")]
    named["camera template"] = [f"CAMERA@{name}" for name in story.known["camera template"]]
    named["pack"] = {pack for pack, _ in story.known["collection"].values()}
    return {f"{name}@{state}" for kind, states in STATES.items() for name in named[kind] for state in states} | story.known["point"].keys()


@functools.cache
def of_scripts():
    """What they name, and what they only wait for."""
    code = "\n".join(path.read_text() for path in SCRIPTS.rglob("*.[ch]*"))
    found = re.findall(r'((?:after|before|between|isPointReached)\([^()]*\))|"([A-Z][\w@]*)"', code)
    return {name for _, name in found}, {*re.findall(r'"([\w@]+)"', "".join(question for question, _ in found))}


def require_given(story, lines):
    given, (named, awaited) = of_content(story), of_scripts()
    given |= named | {f"{item}@{state}" for item in named & story.known["item"].keys() for state in ("TAKEN", "USED")}
    # Of names that a script puts together, and of those that only tests know.
    beginnings = *(name for name in named if re.fullmatch(r"[A-Z]+\d+_", name)), "TEST_"

    def check(lines):
        for line in lines:
            points = re.findall(r"[\w@]+", " ".join(re.findall(r" (?:on|until|if|shown)=(\S+)", line.text)))
            word, *names = line.text.split()
            reached = {name.lstrip("+-") for name in names} - {"|", "skips"} - story.known["item"].keys() if word in ("reaches", "choice") else set()
            for point in {*points} - given | reached - given - awaited:
                with line:
                    if not point.startswith(beginnings):
                        raise none_such("story point", point, given)
            check(line.below)
    check(lines)
