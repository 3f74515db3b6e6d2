"""What sets make of their lines, where no walkthrough would notice a fault."""
import itertools
import json
import pathlib
import re
import sys
import unittest

ROOT = pathlib.Path(__file__).resolve().parents[2]
sys.path.append(str(ROOT / "tools"))
import catalogue
import sets
import views


def build(text):
    sources = {path.name: path.read_bytes() for path in (ROOT / "app/data").rglob("*.words")}
    sources |= {"birds.score": b"step 1\nloop\n", "night.score": b"step 1\nloop\n", "tap.score": b"step 1\n"}
    sources["shed.set"] = ('character CHAR_KAT "Kat"\n' + text).encode()
    sets.translate(sources)
    views.translate(sources)
    return sources


class Sets(unittest.TestCase):
    def test_a_mistake_names_file_line_and_what_is_wrong(self):
        cases = [("place SHED\n    tapp cr_x", "shed.set:3: the words here are"),
                 ("place SHED\n    exit LOFT", "shed.set:3: there is no scene LOFT"),
                 ("place SHED\nplace SHED", "shed.set:3: there is another scene SHED"),
                 ("room SHAD CH9\nplace SHED", "shed.set:2: there is no scene SHAD, only SHED"),
                 ("place SHED\nway SHED LOFT", "shed.set:3: there is no scene LOFT"),
                 ("island\n    LOFT", "shed.set:3: there is no scene LOFT"),
                 ("chapter CH9 start=LOFT", "shed.set:2: there is no scene LOFT"),
                 ("place SHED\nchapter CH9 start=SHED\n    open LOFT", "shed.set:4: there is no scene LOFT"),
                 ("place SHED\nchapter CH9 start=SHED\n    modes SHED=NIHGT", "shed.set:4: there is no mode of SHED NIHGT, only DEFAULT"),
                 ("place SHED\nchapter CH9 start=SHED\n    needs DCL1", "shed.set:4: there is no group of content packs DCL1"),
                 ("puzzle SHED\n    pays CS_X", "shed.set:3: there is no comic CS_X"),
                 ("comic CS_X LOFT\n    KAT: Row!", "shed.set:2: there is no scene LOFT"),
                 ("camera SELFIE LOFT KAT", "shed.set:2: there is no scene LOFT"),
                 ("place SHED like=LOFT", "shed.set:2: there is no backdrop BACKDROP_LOFT"),
                 ("backdrop SHED papr:ffffff flags:ffffff -", "shed.set:2: there is no wall papr, only paper, stone"),
                 ("place SHED\n    drag cr_oar to=boat", "shed.set:3: there is no thing boat, only cr_oar"),
                 ("place SHED\n    prop boat at=1.4,0.5", "shed.set:3: most of boat is off the screen"),
                 ("place SHED\n    prop boat\n    prop boat", "shed.set:4: there is another boat here, from shed.set:3"),
                 ("place SHED\n    prop boat picture=soffa", "shed.set:3: there is no picture soffa; the nearest are sofa"),
                 ("place SHED\n    prop boat colour=0,0,0", "shed.set:3: there is no option colour"),
                 ("place SHED\n    takes cr_oar OARS", "shed.set:3: there is no item OARS"),
                 ('place SHED "Shed', "shed.set:2: a quote is missing"),
                 ("dialog DLG_X\n    MIRA: Hello.", "shed.set:3: there is no character CHAR_MIRA, only CHAR_KAT"),
                 ("named SHED on=OARS@TAKEN\nplace SHED\nitem OARS 🛶", "shed.set:2: there is no story point OARS@TAKEN"),
                 ("place SHED\n    prop " + " ".join(f"oar_{i}" for i in range(60)), "shed.set:3: .*no free place"),
                 ("backdrop SHED yard:ffffff flags:ffffff pool\nplace SHED\n    character CHAR_KAT at=0.5,0.5", "shed.set:4: SHED_DEFAULT has CHAR_KAT on water"),
                 ("puzzle MG_LAMPS\nplace SHED\n    exit MG_LAMPS size=300,100", "shed.set:4: a finger may miss it"),
                 ("ambient SEA tap", "shed.set:2: tap ends"),
                 ("ambient SEA birds\nplace SHED\n    sounds SHED GULL:birds", "shed.set:4: GULL would silence the ambient"),
                 ("ambient SEA birds\nplace SHED\ncomic CS_X SHED\n    KAT: Gulls! [birds]", "shed.set:5: BIRDS would silence the ambient"),
                 ("backdrop SHED yard:ffffff flags:ffffff -\nplace SHED\n    character CHAR_KAT at=0.5,0.56", "shed.set:4: SHED_DEFAULT has CHAR_KAT standing on the wall"),
                 ("backdrop SHED yard:ffffff flags:ffffff barrels -\nplace SHED\n    prop oar at=0.25,0.4\n    prop net hangs at=0.8,0.5\n    prop boat at=0.75,0.5", "shed.set:6: SHED_DEFAULT has boat in mid-air"),
                 ("place SHED\n    toy anim_oars OARS_ACTION 🛶\nitem OARS 🛶", "shed.set:3: this toy looks like the item OARS"),
                 ("dialog DLG_X\n    KAT: Hm. | " + "Well, " * 30, "shed.set:3: these 179 letters run out of their box"),
                 ("backdrop SHED metal:46505c flags:343a44 -\nplace SHED\n    close-up cu_door\n        Title code  text=CODE color=60,44,30", "shed.set:5: code can't be read"),
                 ("place LOFT\nplace SHED\n    character CHAR_KAT at=0.5,0.6\nway SHED LOFT", "shed.set:4: SHED_DEFAULT has the head of CHAR_KAT behind"),
                 ("backdrop SHED yard:ffffff flags:ffffff door:LOFT\nbackdrop BARN yard:ffffff flags:ffffff door:LOFT -\nplace LOFT\nplace SHED\nway SHED LOFT\n"
                  "room SHED NIGHT like=BARN", "shed.set:6: SHED has its way to LOFT elsewhere")]
        for text, complaint in cases:
            with self.subTest(text), self.assertRaisesRegex(SystemExit, complaint):
                build(text)

    def test_a_place_can_look_like_one_that_nobody_has_painted(self):
        self.assertIn("data/views/shed_default.json", build("place LOFT\nplace SHED like=LOFT"))

    def test_a_puzzle_sounds_like_its_place_at_that_time_of_the_story(self):
        sources = build("ambient WOOD birds night=DARK\nambient DARK night\nplace SHED ambient=WOOD\npuzzle MG_NET DEFAULT TPL_2 like=SHED\n"
                        "chapter CH9 start=SHED world=NIGHT\n    modes MG_NET=TPL_2")
        modes = json.loads(sources["data/scenes/mg_net.json"])["scene_modes"]
        self.assertEqual({name: mode["ambient"] for name, mode in modes.items()}, {"DEFAULT": "WOOD", "TPL_2": "DARK"})

    def test_a_storm_is_heard_in_every_room_and_puzzle_but_not_in_memories(self):
        sources = build("text BB_STORM It pours.\nweather STORM on=BB_STORM@START until=BB_STORM@END\nambient WOOD birds storm=RAIN\nambient RAIN night\nplace SHED ambient=WOOD\n"
                        "room SHED CH8\nroom SHED CH9\nroom SHED MEM_KAT\npuzzle MG_NET like=SHED\nchapter CH8 start=SHED\nchapter CH9 start=SHED world=STORM_DAY")
        modes = json.loads(sources["data/scenes/shed.json"])["scene_modes"] | {"PUZZLE": json.loads(sources["data/scenes/mg_net.json"])["scene_modes"]["DEFAULT"]}
        heard = {name: [mode["ambient"], *(point["ambinet_id"] for point in mode["ambients_play_rules"]["switch_points"])] for name, mode in modes.items()}
        self.assertEqual(heard, {"DEFAULT": ["WOOD", "RAIN"], "CH8": ["WOOD", "RAIN"], "CH9": ["RAIN"], "MEM_KAT": ["WOOD"], "PUZZLE": ["WOOD", "RAIN"]})

    def test_things_without_a_place_cover_nothing(self):
        sources = build("place SHED\n    prop boat at=0.5,0.4 size=700,400\n    character CHAR_KAT\n    prop " + " ".join(f"oar_{i}" for i in range(24)))
        nodes = json.loads(sources["data/views/shed_default.json"])["children"]["nodes"]
        boxes = [node["params"]["Node"] for name, node in nodes.items() if name != "backdrop"]
        self.assertEqual(len(boxes), 26)
        for a, b in itertools.combinations(boxes, 2):
            self.assertTrue(any(abs(a[at] - b[at]) >= (a[side] + b[side]) * 0.45 for at, side in (("pos_x", "cs_width"), ("pos_y", "cs_height"))), (a, b))

    def test_furniture_stays_behind_what_stands_before_it(self):
        sources = build("backdrop SHED paper:ffffff planks:ffffff - - - bed dresser - -\nplace SHED\n    prop mirror picture=dresser")
        nodes = json.loads(sources["data/views/shed_default.json"])["children"]["nodes"]
        self.assertLess(*(nodes[name]["params"]["Node"]["layer"] for name in ("mirror", "bed_before_mirror")))

    def test_the_ways_of_a_dialog_meet_again(self):
        sources = build("dialog DLG_X\n    KAT: Well?\n    ? Yes. -> YES\n        KAT: Good.\n    ? No. -> NO\n    KAT: Bye.")
        speeches = json.loads(sources["data/dialogs/fr/other/dialogs.json"])["DLG_X"]["speeches"]
        self.assertEqual([speeches["0"]["choices"][letter]["next"] for letter in "AB"], [1, 2])
        self.assertEqual([speech.get("next") for speech in speeches.values()], [None, 2, None])

    def test_the_phone_shuts_when_its_last_messages_are_read(self):
        sources = build(f"contact KAT\nmessages KAT HELLO\n    KAT: {'Hello! ' * 12}\n    ME: Yes?\n    KAT: {'Come! ' * 10}\n    KAT: Now.")
        messages = json.loads(sources["data/conversations/kat/hello.json"])["messages"]
        self.assertEqual([message["delay_after_msg"] for message in messages.values()], [0.6, 0.5, 3.4, 0.6])

    def test_no_special_sound_that_the_code_plays_is_silent(self):
        sources = {path.name: path.read_bytes() for kind in ("sounds", "score") for path in (ROOT / "app/data").rglob(f"*.{kind}")}
        catalogue.write_sounds(sources)
        known = json.loads(sources["data/resdb/sounds/all.json"])["special_groups"]
        code = "\n".join(path.read_text() for path in (ROOT / "Classes").rglob("*.cpp"))
        named = {(call, group, sound) for call, group, arguments in re.findall(r'(play|cache)SpecSound\(SSG_(\w+), ([^;]*"[^;]*);', code)
                 for sound in re.findall(r'"(\w+)"', arguments)}
        self.assertTrue(named)
        silent = {(group, sound) for call, group, sound in named if sound not in known[group]
                  or not known[group][sound].get("always_cached") and ("cache", group, sound) not in named}
        self.assertEqual(silent, set(), "neither always cached nor cached by who plays it")


unittest.main()
