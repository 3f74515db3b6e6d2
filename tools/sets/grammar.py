"""How the lines of a set are read, and what they are gathered in."""
import collections
import dataclasses
import functools
import json
import math
import pathlib
import re

import emoji
import views
from reading import Line, Mistake, Named, as_json, tree_of, value, words_of

# What each word does, by where it may stand: at the margin, in a scene, in a chapter.
MARGIN, SCENE, CHAPTER = {}, {}, {}


def word(name, *places):
    def register(function):
        for place in places:
            place[name] = function
        return function
    return register


class Options(dict):
    def __missing__(self, key):
        raise Mistake(f"it needs {key}=")


class Entry:
    """A line taken apart: its word, then plain names, a picture, a "text", and key=value in any order."""

    def __init__(self, line):
        self.line, self.below = line, line.below
        self.word, _, rest = line.text.partition(" ")
        self.rest = rest.strip()
        self.names, self.options, self.picture, self.text = [], Options(), None, None
        for part in words_of(self.rest, keep_quotes=True):
            if part.startswith('"'):
                self.text = part.strip('"')
            elif "=" in part:
                key, _, text = part.partition("=")
                self.options[key] = text.strip('"')
            elif emoji.is_emoji(part):
                self.picture = part
            else:
                self.names.append(part)

    def flag(self, name):
        there = name in self.names
        self.names = [other for other in self.names if other != name]
        return there

    def take(self, key, otherwise=None):
        return self.options.pop(key, otherwise)

    def need(self, key):
        self.line.require(key in self.options, f"it needs {key}=")
        return self.options.pop(key)

    def take_list(self, key):
        return [part for part in self.take(key, "").split(",") if part]

    def take_pair(self, key, otherwise=None):
        text = self.take(key)
        if text is None:
            return otherwise
        self.line.require(re.fullmatch(r"-?[\d.]+,-?[\d.]+", text), f"{key}= takes two numbers, such as {key}=0.5,0.4")
        return tuple(map(float, text.split(",")))

    def allow(self, *names):
        unknown = " ".join(f"{key}=" for key in self.options if key not in names)
        self.line.require(not unknown, f"there is no {unknown} here" + f", only {', '.join(names)}" * bool(names))

    def fields(self):
        """The options that nobody took, as members of a record."""
        return {key: value(text) for key, text in self.options.items()}


def follow(lines, words, *context):
    for line in lines:
        with line:
            entry = Entry(line)
            line.require(entry.word in words, f"the words here are: {', '.join(sorted(words))}")
            words[entry.word](*context, entry)


def merge(record, more):
    for key, content in more.items():
        if isinstance(content, dict) and isinstance(record.get(key), dict):
            merge(record[key], content)
        elif isinstance(content, list) and isinstance(record.get(key), list):
            record[key] = record[key] + [item for item in content if item not in record[key]]
        else:
            record[key] = content
    return record


def empty(kind):
    return dataclasses.field(default_factory=kind)


def named(kind):
    return empty(lambda: Named(kind))


def by_name(kind):
    return empty(lambda: collections.defaultdict(kind))


@dataclasses.dataclass
class Story:
    """All that the sets say together, on its way to becoming sources for the rest of the build, and what one word leaves for another."""
    sources: dict[str, bytes]
    records: dict[str, dict] = by_name(dict)  # JSON files by their paths
    texts: dict[str, tuple[str, str]] = named("text")  # each with its style
    sounds: dict[str, dict[str, str]] = by_name(dict)

    # What has a line at the margin
    scenes: dict[str, Entry] = named("scene")  # places, puzzles and searches
    rooms: dict[str, dict[str, Entry]] = by_name(dict)  # by place and mode
    items: dict[str, Entry] = named("item")
    characters: dict[str, Entry] = named("character")
    dialogs: dict[str, Entry] = named("dialog")
    comics: dict[str, Entry] = named("comic")
    ambients: dict[str, Entry] = named("ambient")
    cameras: dict[str, Entry] = named("camera template")
    contacts: dict[str, Entry] = named("contact")
    conversations: dict[str, Entry] = named("block of messages")  # ZIVUZ@BLOCK_ID9
    notes: dict[str, tuple[Entry, bool]] = named("note")  # and whether it begins a day
    chapters: dict[str, "Chapter"] = named("chapter")
    memories: dict[str, tuple[int, dict, list]] = named("memory")  # its place in the menu, its record, and its card there once that is written
    collections: dict[str, tuple[str, list[Entry]]] = named("collection")  # its pack and its pieces

    # What else is known of them
    stages: dict[str, dict[str, "Stage"]] = by_name(dict)  # by scene and mode, once they are written
    ways: dict[str, list[Line]] = by_name(list)  # a place's exits to its neighbours
    signposts: dict[str, dict[str, float]] = by_name(dict)  # how far along a place the way to each neighbour is, in all modes
    backdrops: dict[str, "Backdrop"] = empty(dict)
    figures: dict[str, tuple[int, int]] = empty(dict)  # their sizes
    photos: dict[str, list[str]] = empty(dict)  # by camera template
    weather: list[tuple[str, str, str]] = empty(list)  # a light, and the points between which the story has it
    days: set[int] = empty(set)  # how many notes there were when each began
    interests: dict[str, tuple[Line, list["Stage"]]] = empty(dict)
    answers: dict[str, list[tuple[dict, dict]]] = by_name(list)  # the speeches that ask, each with that choice
    points: set[str] = empty(set)  # what happens where the thing's name doesn't tell it
    unlocked: dict[str, list[str]] = by_name(list)  # points that a jump beyond a chapter brings for the memories
    names_learnt: dict[str, list[str]] = by_name(list)  # when the map names a place
    resources: dict[str, str] = named("resource")  # pictures by the names that views call them

    references: list[tuple[Line, Named, tuple[str, ...]]] = empty(list)  # names that may be defined further on
    afterwards: list = empty(list)  # what waits until all sets are read, with its line

    # What the sources hold, as soon as all sets are read
    @functools.cached_property
    def scores(self):
        return Named("score", {pathlib.PurePath(name).stem: name for name in self.sources if name.endswith(".score")})

    @functools.cached_property
    def moments(self):
        texts = "".join(content.decode() for name, content in self.sources.items() if name.endswith(".texts"))
        return Named("moment", re.findall(r"^((?:DAY|TIME)_\w+)()", texts, re.M))

    @functools.cached_property
    def packs(self):
        return Named("group of content packs", json.loads(self.sources.get("data/dlc_config.json", '{"groups": {}}'))["groups"])

    @functools.cached_property
    def drawn(self):
        return Named("backdrop", {name.rpartition("/")[2].partition(".")[0].upper(): name for name in self.sources if re.search("/(backdrop|near)_", name)})

    @functools.cached_property
    def drawings(self):
        return {pathlib.PurePath(name).stem: name for name in self.sources if name.endswith(".svg")}

    @functools.cached_property
    def view_words(self):
        return {word: line for name in self.sources if name.endswith(".words") for word, line in views.words_among(tree_of(name, self.sources[name])).items()}

    def define(self, known, name, entry, thing=None):
        entry.line.require(name not in known, f"there is another {known.kind} {name}")
        known[name] = thing or entry

    def refer(self, line, known, *names):
        self.references.append((line, known, names))

    def later(self, entry, work):
        self.afterwards.append((entry.line, work))

    def text(self, key, words, style="text"):
        """Answers the key. Words in four languages stand between bars."""
        if self.texts.setdefault(key, (style, words))[1] != words:
            raise Mistake(f"{key} has another text elsewhere")
        return key

    def write(self, path, text):
        self.sources[path] = text.encode()

    def finish(self):
        for line, known, names in self.references:
            with line:
                known.require(*names)
        for line, work in self.afterwards:
            with line:
                work()
        for path, record in self.records.items():
            self.sources[path] = as_json(merge(record, json.loads(self.sources.get(path, "{}"))))
        self.write("story/all.texts", "".join(f"[{style}]\n{key} | {words}\n" for key, (style, words) in self.texts.items()))
        self.write("story/all.sounds", "".join(f"{group}\n" + "".join(f"    {name} {how}\n" for name, how in sounds.items())
                                               for group, sounds in self.sounds.items()))


def worked_out(text, known):
    """What stands between backticks is a sum."""
    def result(found):
        answer = eval(found[1], {"__builtins__": {}, "min": min, "max": max, "abs": abs, "int": int, "round": round, "range": range, **vars(math), **known})
        if isinstance(answer, list):
            return ",".join(f"{number:g}" for number in answer)
        return f"{answer:.4f}" if isinstance(answer, float) else str(answer)
    return re.sub(r"`([^`]*)`", result, text)


def repeated(lines, known):
    """The lines with every "each NAME in 1..5" or "each NAME in club spade" spelt out."""
    for line in lines:
        with line:
            text = worked_out(line.text, known)
            if each := re.fullmatch(r"each (\w+) in (.+)", text):
                span = re.fullmatch(r"(-?\d+)\.\.(-?\d+)", each[2])
                for turn in range(int(span[1]), int(span[2]) + 1) if span else map(value, each[2].split()):
                    yield from repeated(line.below, known | {each[1]: turn})
            else:
                copy = Line(line.place, 0, text)
                copy.below = list(repeated(line.below, known))
                yield copy
