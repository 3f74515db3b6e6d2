"""What is said and heard: dialogs, texts, comics, sounds."""
import re

from catalogue import LANGUAGES
from reading import Mistake, none_such
from sets import legible
from sets.backdrops import PIECES, shown
from sets.cast import PLAYER, figure_of
from sets.grammar import CHAPTER, MARGIN, SCENE, merge, word
from sets.guidance import over
from sets.scenes import heard_between, like_of, painted, setting_of
import emoji

EMOTIONS = ["", "angry", "normal", "sad", "smiling", "surprised", "thoughtful", "laugh"]
SPEECH = re.compile(r"([A-Z_]+)(?: (\w+))?: (.*?)(?: \[(\w+)\])?")
COMIC_PAGE = re.compile(r"(.*?)(?: \[(\w+)\])?")
# The first score stands in for a sound in whose name a part begins with one of its words.
SCORES = {"success": "WIN(?!D)|COMPLETE|SUCCESS|UNLOCK|CORRECT", "failure": "WRONG|FAIL|LOSE|ERROR|LOCKED", "sparkle": "GLOW|LIGHT|SHINE|SCAN|MAGIC",
          "thud": "FALL|DROP|CLOSE|DOWN|PUT|HIT|RETURN|PLACE", "pop": "TAKE|APPEAR|PICK|GIVE", "page": "PAGE|PAPER|BOOK|PHOTO|CARD",
          "tap": "TAP|CLICK|BUTTON|PRESS|SWITCH", "whoosh": "OPEN|MOVE|FLY|RUN|SLIDE|WATER|WIND|UP", "knock": ""}
VOICES = {"coughs", "murmur", "sniffs", "yawns"}  # people, for whom the player has a slider of their own


@word("text", MARGIN)
def text(story, entry):
    name, words = (part.strip() for part in entry.rest.split(" ", 1))
    if name.startswith("BB_"):
        legible.require_short(entry.line, words, legible.NARRATION)
    story.text(name, words)


def speech_of(said):
    if (said[2] or "") not in EMOTIONS:
        raise none_such("emotion", said[2], EMOTIONS[1:])
    who = PLAYER if said[1] == "ME" else f"CHAR_{said[1]}"
    return {"char_id": who, "char_emotion": EMOTIONS.index(said[2] or ""), "str_id": said[3], "choices": {}, "avatar_side": "left" if who == PLAYER else "right",
            "speech_mark": said[4] or ""}


def write_dialog(story, name, speeches):
    chapter = re.search(r"CH\d+|$", name)[0].lower() or "other"
    for language in LANGUAGES:
        story.records[f"data/dialogs/{language}/{chapter}/dialogs.json"][name] = {"first": 0, "speeches": {str(number): speech for number, speech in enumerate(speeches)}}


@word("dialog", MARGIN)
def dialog(story, entry):
    """Answers stand below the speech that asks, each with what follows from it below itself."""
    name, _, only_speech = entry.rest.partition(" ")
    story.define(story.dialogs, name, entry)
    speeches = []

    def add(lines, open_ends, branch=""):
        """Whatever is open leads to the first line; answers what is open after the last."""
        asking = None
        for line in lines:
            with line:
                if line.text.startswith("?"):
                    line.require(asking, "an answer stands after the speech that asks")
                    if asking["choices"] == {}:
                        open_ends = []
                    words, _, point = (part.strip() for part in line.text[1:].partition("->"))
                    letter = "ABCD"[len(asking["choices"])]
                    choice = asking["choices"][letter] = {"str_id": words, "dependent": point, "branch_id": branch + letter}
                    story.answers[point].append((asking, choice))
                    open_ends += add(line.below, [choice], choice["branch_id"])
                    continue
                said = SPEECH.fullmatch(line.text)
                line.require(said, "a speech is WHO: words, or WHO emotion: words [MARK]")
                legible.require_short(line, said[3], legible.SPEECH)
                asking = {**speech_of(said), "branch_id": branch}
                story.refer(line, story.characters, asking["char_id"])
                for end in open_ends:
                    end["next"] = len(speeches)
                speeches.append(asking)
                open_ends = [asking]
        return open_ends

    add([type(entry.line)(entry.line.place, 0, only_speech.strip())] if only_speech else entry.below, [])
    write_dialog(story, name, speeches)


@word("comic", MARGIN)
def comic(story, entry):
    """A page a line: who speaks, or a picture of what is seen, then the words, and a score that is heard. What is said can be read back like a dialog."""
    explains = entry.flag("explains")
    name, *scene = entry.names
    entry.allow("light", "like")
    story.refer(entry.line, story.scenes, *scene)
    story.define(story.comics, name, entry)

    def write():
        lines, speeches = [f"Comic {name}  sounds=COMICS"], []
        setting = painted(setting_of(story, entry.options.get("light", ""), *(like_of(story, place, entry.options) for place in scene)))
        for number, line in enumerate(entry.below, 1):
            with line:
                page, heard = COMIC_PAGE.fullmatch(line.text).groups("")
                said, (picture, _, words) = SPEECH.fullmatch(page), page.partition(" ")
                line.require(said or emoji.is_emoji(picture) or picture in PIECES, "a page is WHO: words, or a picture and words")
                legible.require_short(line, *((said[3], legible.BUBBLE) if said else (words, legible.CAPTION)))
                if said:
                    for last in speeches[-1:]:
                        last["next"] = len(speeches)
                    speeches.append(speech_of(said))
                    picture, words = figure_of(story, speeches[-1]["char_id"]).upper(), said[3]
                lines.append(f"{'SpeechPage' if said else 'SightPage'} page_{number} picture={shown(story, picture)} {setting} "
                             f"text={story.text(f'{name}_{number}', words)} seconds={legible.reading_time(words)}"
                             + " continue=true" * explains + f" heard={heard.upper()}")
                if heard:
                    add_sound(story, line, "COMICS", heard.upper(), heard)
        story.write(f"story/{name.lower()}.view", "\n    ".join(lines))
        if speeches:
            write_dialog(story, f"DLG_{name}", speeches)
            story.records["data/configs/cs_dialogs_config.json"][name] = f"DLG_{name}"
    story.later(entry, write)


@word("title-card", MARGIN)
def title_card(story, entry):
    """A day and a time of day, and then those that follow. Without a clock, only how much later it is."""
    name, *moments = entry.names
    days = [f"DAY_{moment}" for moment in moments if moment.endswith("DAY")]
    times = [f"TIME_{moment}" for moment in moments if not moment.endswith("DAY")]
    story.moments.require(*days, *times)
    following = {key: labels[1] for key, labels in (("label_day_of_week", days), ("label_times_of_day", times)) if labels[1:]}
    clock = {"label_day_of_week": days[0], "label_times_of_day": times[0], "time": entry.need("time"), "increase_value": entry.need("passes"),
             "switch_value": [following] * bool(following)} if days else {"type": "TEXT", "label_time_text": times[0]}
    story.records["data/configs/transition_effect_config.json"][name] = {
        **clock, "start_sound": "TRANSITION_CLOCK", "fade_in_animation": 0.5, "delay_before_animation": 0.3,
        "animation_duration": 2, "delay_after_animation": 1, "fade_out_animation": 0.5, **entry.fields()}


def score_named(story, name, looped=False):
    source = story.sources[story.scores[name]]
    if looped and b"\nloop\n" not in source:
        raise Mistake(f"{name} ends, and would be heard to begin again: take a score that says `loop`")
    return name


def seconds_of(story, score):
    times = dict(re.findall(r"^(steps?) ([\d.]+)", story.sources[story.scores[score]].decode(), re.M))
    return round(float(times["step"]) * int(times["steps"]), 2)


@word("hears", SCENE)
def hears(stage, entry):
    """Another ambient for a stretch of the story."""
    ambient, = entry.names
    stage.story.ambients.require(ambient)
    merge(stage.record, {"ambients_play_rules": {"switch_points": [heard_between(ambient, entry.take("on"), entry.take("until", ""))]}})


def add_sound(story, line, group, name, score, looped=False):
    ambients = {ambient.names[1] for ambient in story.ambients.values()}
    line.require(score not in ambients, f"{name} would silence the ambient, since each score sounds only once at a time: take another")
    traits = " looped=true" * looped + " voice_acting=true" * (score in VOICES)
    story.sounds[f"group {group}"][name] = f"{score_named(story, score, looped)} start_volume=60{traits}"


@word("sounds", SCENE)
def sounds(stage, entry):
    """A group, and its sounds: NAME, or NAME:SCORE."""
    looped = entry.flag("looped")
    group, *names = entry.names
    merge(stage.record, {"sounds_groups": [group]})
    for name, _, score in (name.partition(":") for name in names):
        score = score or next(score for score, words in SCORES.items() if re.search(f"(?<![A-Z])({words})", name))
        add_sound(stage.story, entry.line, group, name, score, looped or name.endswith("_LOOP"))


@word("ambient", MARGIN)
def ambient(story, entry):
    name, score = entry.names
    story.define(story.ambients, name, entry)
    story.sounds["ambients"][name] = f"{score_named(story, score, looped=True)} start_volume={entry.take('volume', 25)} fade_in_duration=1 fade_out_duration=1"


@word("music", CHAPTER)
def music(chapter, entry):
    """Scores that play in turn, over and over, for a stretch of the story."""
    story, end = chapter.story, over(chapter.story, chapter.name)
    for score in entry.names:
        story.sounds["music"][f"STORY_{score.upper()}"] = f"{score_named(story, score, looped=True)} start_volume=75 fade_out_duration=2"
    pieces = [{"type": "TIME_PLAY", "music_id": f"STORY_{score.upper()}", "duration": seconds_of(story, score)} for score in entry.names]
    name = "_".join(["STORY", *entry.names]).upper()
    merge(story.records["data/resdb/sounds/music.json"], {"music_collages": {
        name: {"type": "REPEAT", "repeat_forever": True, "repeated_collage": {"type": "SEQUENCE", "nested_collages": pieces}}}})
    merge(chapter.story.records[chapter.music_file],
          {"triggers": [{"music_collage_id": name, "start_goal": entry.options["on"], "finish_goal": f"({entry.options.get('until', end)})|{end}"}]})
