"""What is in the player's phone: the camera's templates and their photos, the journal, and the messenger's conversations."""
import html
import re

import emoji
from reading import words_of
from sets import legible
from sets.backdrops import shown
from sets.cast import PLAYER, figure_of
from sets.drawing import linked
from sets.grammar import MARGIN, merge, word
from sets.scenes import like_of, setting_of, tint_of

VIEWFINDER, BIG, SMALL = (1680, 1160), (1260, 870), (420, 290)
THING, FIGURE = (840, 400, 560, 527), (840, 180, 840, 1800)  # in the viewfinder: the middle, and the size


def drawing(story, resource):
    ending = f"/{resource.lower()}.svg"
    return next(content.decode() for name, content in story.sources.items() if name.endswith(ending))


def inset(svg, x, y, width, height):
    """Another drawing, as much of it as fills a box."""
    head, _, body = svg[svg.index("<svg"):].partition(">")
    given = dict(re.findall(r'(\w+)="([^"]*)"', head))
    window = given.get("viewBox", f"0 0 {given['width']} {given['height']}")
    return f'<svg x="{x}" y="{y}" width="{width}" height="{height}" viewBox="{window}" preserveAspectRatio="xMidYMid slice">{body}'


def write_picture(story, name, size, content):
    story.write(f"stage/photos/{name.lower()}.svg",
                f'<svg xmlns="http://www.w3.org/2000/svg" width="{size[0]}" height="{size[1]}" viewBox="0 0 {VIEWFINDER[0]} {VIEWFINDER[1]}">{content}</svg>')
    return name


class Subject:
    """An emoji, a piece of scenery or one of the cast, before the lens."""

    def __init__(self, story, said):
        self.is_thing = emoji.is_emoji(said) or said.islower()
        self.picture = (shown(story, said) if self.is_thing
                        else figure_of(story, PLAYER if said == "ME" else "CHAR_" + said.removeprefix("CHAR_")).upper())
        x, y, width, height = THING if self.is_thing else FIGURE
        self.placed = f"subject={self.picture} place={x},{y} points={width},{height}"
        left, top = x - width / 2, VIEWFINDER[1] - y - height / 2
        self.drawn = (f'<image x="{left}" y="{top}" width="{width}" height="{height}" href="{linked(said)}"/>'
                      if emoji.is_emoji(said) else inset(drawing(story, self.picture), left, top, width, height))


def write_template(story, name, entry):
    """Answers its lines of the camera's view."""
    scene, *said = [part for part in words_of(entry.rest) if "=" not in part][1:]
    subjects = [Subject(story, each) for each in said]
    entry.line.require(0 < len(subjects) <= 4, "a camera template has from one to four subjects")
    setting = setting_of(story, entry.options.get("light", ""), like_of(story, scene, entry.options))
    backdrop, colour = setting[0], tint_of(setting)
    behind = inset(drawing(story, backdrop), 0, 0, *VIEWFINDER) + f'<rect width="100%" height="100%" fill="rgb{colour}" style="mix-blend-mode:multiply"/>'
    scenery = write_picture(story, f"SEEN_{backdrop}_{'_'.join(map(str, colour))}", BIG, behind)

    photos = story.photos[name] = [entry.options.get("photo", f"PHOTO_{name}") + f"_{i}" * (i > 1) for i in range(1, len(subjects) + 1)]
    for photo, subject in zip(photos, subjects):
        pair = {"small_photo_str_id": write_picture(story, photo, SMALL, behind + subject.drawn),
                "big_photo_str_id": write_picture(story, f"{photo}_BIG", BIG, behind + subject.drawn)}
        merge(story.records["data/configs/photo_storage_config.json"], {"content": [pair]})

    node = f"tpl_{name.lower()}"
    if len(subjects) == 1:
        content = {"type": "BLUR_LAYER", "received_photo_id": f"{photos[0]}_BIG"}
        lines = [f"Shot {node} scenery={scenery} {subjects[0].placed}"]
    else:
        content = {"type": "SELECT_RECT", "rects_info": [{"catcher_name": f"rect_{i}", "received_photo_id": f"{photo}_BIG", "blur_tpl_node_name": f"{node}_{i}"}
                                                         for i, photo in enumerate(photos)]}
        lines = [f"Viewfinder {node} scenery={scenery}"]
        for i, subject in enumerate(subjects):
            place, points = f"{280 + 1000 * i / (len(subjects) - 1):.0f},{290 + i % 2 * 60}", "200,188" if subject.is_thing else "112,240"
            lines.append(f"    Sighting {i} subject={subject.picture} place={place} points={points}")
        lines += [f"Shot {node}_{i} scenery={scenery} {subject.placed}" for i, subject in enumerate(subjects)]
    merge(story.records["data/configs/phone_camera_templates_config.json"], {"templates": [{"id": name, "content": {"container_node_name": node, **content}}]})
    return lines


@word("camera", MARGIN)
def camera(story, entry):
    entry.allow("light", "like", "photo")
    story.refer(entry.line, story.scenes, entry.names[1])
    story.define(story.cameras, entry.names[0], entry)


@word("camera-templates", MARGIN)
def camera_templates(story, entry):
    """Gathers them all into a word for the camera's view."""
    def write():
        lines = ["word CameraTemplates", "Node templates"]
        for name, template in story.cameras.items():
            with template.line:
                lines += write_template(story, name, template)
        story.write("story/camera_templates.words", "\n    ".join(lines))
    story.later(entry, write)


@word("day", MARGIN)
def day(story, entry):
    """The next note begins a day of the journal."""
    story.days.add(len(story.notes))


@word("note", MARGIN)
def note(story, entry):
    story.define(story.notes, entry.names[0], entry, (entry, len(story.notes) in story.days))


def note_record(story, name, entry):
    header, template = story.text(f"{name}_HEADER", entry.text, "title"), entry.take("photos")
    content = [{"text_str_id": story.text(f"{name}_TEXT_{i}", html.escape(line.text, quote=False))} for i, line in enumerate(entry.below)]
    if template:
        story.cameras.require(template)
        photos = story.photos[template]
        scale = min(1.0, 3.3 / len(photos))
        content.insert(0, {"photos": [{"photo_id": photo, "white_bar_str_id": header, "scale": scale, "relative_x_pos": (i * 450 + 210) * scale / 1500}
                                      for i, photo in enumerate(photos)]})
        entry.options.setdefault("on", f"CAMERA@{template}@END")
    return {"note_id": name, "header_str_id": header, "start_condition_story_point": entry.options["on"], "content": content}


@word("journal", MARGIN)
def journal(story, entry):
    """Gathers the notes into days, in the order of their ids, whatever files they stand in."""
    def write():
        number = 0
        for name in sorted(story.notes, key=lambda name: re.sub(r"\d+", lambda digits: digits[0].zfill(4), name)):
            each, begins_day = story.notes[name]
            if begins_day or not number:
                number += 1
                made = story.records[f"data/journal_notes/day_{number}.json"] = {
                    "day_number": number, "notes": [], "day_name_short_str_id": story.text(f"JOURNAL_DAY_{number}_SHORT", str(number), "title"),
                    "day_name_str_id": story.text(f"JOURNAL_DAY_{number}", f"Day {number} | Jour {number} | День {number} | {number}일차", "title")}
            with each.line:
                made["notes"].append(note_record(story, name, each))
    story.later(entry, write)


def contact_record(story, name):
    return story.records.setdefault(f"data/conversations/{name.lower()}.json", {"abonent_id": name, "blocks_path": name.lower()})


@word("contact", MARGIN)
def contact(story, entry):
    """The lines below are what the player may try to send while nobody is writing."""
    name, = entry.names
    story.define(story.contacts, name, entry)
    variants = {str(i): {"msg_str_id": story.text(f"MSG_{name}_MANUAL_{i}", line.text.removeprefix("?").strip())} for i, line in enumerate(entry.below, 1)}
    contact_record(story, name).update({"abonent_name_str_id": story.text(f"CONTACT_{name}", entry.text or name.title()), "manual_msg": {"msg_variants": variants},
                                        "show_no_signal_when_scroll_to_older_msgs": True, **entry.fields()})


@word("messages", MARGIN)
def messages(story, entry):
    """Written like a dialog. With on= they are simply there from that story point on."""
    who, block = entry.names
    story.define(story.conversations, f"{who}@{block}", entry)
    story.refer(entry.line, story.contacts, who)
    played, told, unanswered = {}, [], []

    def text_of(words, key=None):
        told.append(story.text(key or f"MSG_{who}_{block}_{len(told) + 1}", words))
        return told[-1]

    def begin(open_ends, **message):
        for end in open_ends:
            end["next_message"] = len(played) + 1
        played[str(len(played) + 1)] = message
        return message

    def add(lines, open_ends):
        """Whatever is open leads to the first line; answers what is open after the last."""
        asking = None
        for line in lines:
            speaker, _, words = ("?", "", line.text[1:]) if line.text.startswith("?") else line.text.partition(":")
            words, _, answer = (part.strip() for part in words.partition("->"))
            line.require(words and speaker in (who, "ME", "?"), f"a message is {who}: words, ME: words, or ? words [-> ANSWER]")
            if speaker == who:
                open_ends = [begin(open_ends, sender="ABONENT", msg_str_id=text_of(words), writing_time=min(0.6 + len(words) / 60, 1.8), delay_after_msg=0.6)]
                unanswered.append((open_ends[0], words))
            else:
                if not (asking and speaker == "?"):
                    asking, open_ends = begin(open_ends, sender="SELF", msg_variants={}, delay_after_msg=0.5), []
                    unanswered.clear()
                variant = asking["msg_variants"][str(len(asking["msg_variants"]) + 1)] = {"msg_str_id": text_of(words, answer)}
                open_ends += add(line.below, [variant])
            asking = asking if speaker == "?" else None
        return open_ends

    add(entry.below, [])
    for message, words in unanswered:  # the phone shuts 1.5 seconds after them
        message["delay_after_msg"] = round(max(0.6, min(legible.reading_time(words), 5) - 1.5), 1)
    made = {"policy_to_display": "PLAYABLE", "first_message": 1, "messages": played}
    if "on" in entry.options:
        made = {"policy_to_display": "QUIET_ADD", "story_point_for_triger": entry.options["on"],
                "messsages": [{"sender": message["sender"], "msg_str_id": key} for message, key in zip(played.values(), told, strict=True)]}
    story.records[f"data/conversations/{who.lower()}/{block.lower()}.json"] = {"id": block, **made}
