"""Scripts and sets agree on their names. What a script puts together at run time is passed over.

BUILD names another folder of programs than build/check.
"""
import collections
import json
import os
import pathlib
import re
import sys
import unittest

ROOT = pathlib.Path(__file__).resolve().parents[2]
DATA = ROOT / os.environ.get("BUILD", "build/check") / "data"
sys.path.append(str(ROOT / "tools"))
import skeletons

# What other content may have, and the stand-ins do without: scripts, and names in them.
SPARED = {(script, name) for script, *names in map(str.split, """\
HOCastleSuite cr_kettle_bbt
HOCreativeHub anim_lazer anim_plasma_ball
HODiningHall cr_tutorial
HORazoresRoom cr_blocker
HOWineCellar cr_cover cr_left_door_open_left
HOLaboratory cr_analysis_door_open cr_liquid_close cu_cd_cl
HOStudy cr_heart_close
CU_FireExtinguisher cr_collectible
MGFoodSamples anim_node
MGMetalBoxLock cr_bbt
MGVentNavigation cr_genie_bbt cr_genie_bbt_0 cr_genie_bbt_1
CH4_CaveRoom cr_bbt_4_58
CH5_MasterSuite cr_no_energy
CH9_BasementHall cr_prev_scene_2
CH19_Workshop cr_rash_sample_petri_cap_op
CH26_RavodavuKeep cr_ho_ravodavu_end
CH27_GameRoom cr_controller_off
MEM_DIRUZO_Corridor cr_security""".splitlines()) for name in names}


def read(path):
    return json.loads(path.read_text())


def nodes_of(node):
    for name, child in node.get("children", {}).get("nodes", {}).items():
        yield name, child
        yield from nodes_of(child)


class Content:
    def __init__(self):
        self.resources = read(DATA / "data/resdb/resources.json")["keys"]
        self.views = {view["name"]: list(nodes_of(view)) for view in map(read, (DATA / "data/views").iterdir())}
        self.modes = {(scene["scene_id"], name): mode["view_id"] for scene in map(read, (DATA / "data/scenes").iterdir())
                      for name, mode in scene["scene_modes"].items()}

    def plays(self, node, track):
        skeleton = node.get("creation", {}).get("Skeleton")
        return track in node.get("tracks", {}) or skeleton and skeletons.packed(track) in (DATA / self.resources[skeleton["res_id"]]["path"]).read_bytes()


def scripts(content):
    """Each source, and the views that it runs on: its own, and those of whoever includes it. The sources of one class count as one."""
    sources = sorted(path for path in (ROOT / "Classes").rglob("*") if path.suffix in (".cpp", ".h"))
    texts = {str(path.relative_to(ROOT)): re.sub("//.*", "", path.read_text()) for path in sources}
    views, users = collections.defaultdict(set), collections.defaultdict(set)
    for name, text in texts.items():
        script = name.split(".")[0]
        for scene, modes in re.findall(r'\bSceneLogic<\w+> \w+\{"(\w+)", \{(.*?)\}\}', text):
            views[script] |= {content.modes[scene, mode] for mode in re.findall(r"\w+", modes) if (scene, mode) in content.modes}
        for closeup in re.findall(r'\bCloseupScript<\w+> \w+\{"\w+", "(\w+)"', text):
            views[script] |= {view for view, nodes in content.views.items() if closeup in dict(nodes)}
        for included in re.findall(r'#include "(Classes/.*?)\.', text):
            users[included].add(script)

    def reached(script, seen):
        seen.add(script)
        return views[script].union(*(reached(user, seen) for user in users[script] - seen))

    for name, text in texts.items():
        if re.match("Classes/(Rooms|Locations|HiddenObjects/Rooms|MiniGames)/", name):
            yield name, text, reached(name.split(".")[0], set())


class Scripts(unittest.TestCase):
    def test_a_script_switches_on_each_catcher_of_a_room(self):
        content = Content()
        lessons = "".join(path.read_text() for path in (ROOT / "Classes/Tutorials").rglob("*.cpp"))
        texts = collections.defaultdict(lambda: lessons)
        for _, text, views in scripts(content):
            named = re.sub(r'[!=]= "\w+"', "", text)  # to compare a catcher doesn't switch it on
            for view in views:
                texts[view] += named
        rooms = {place: view for place, view in content.modes.items() if not re.match("MG_|HO_|.*_HO$", place[0])}
        self.assertGreater(len(rooms), 100)
        for place, view in rooms.items():
            beginnings = tuple({*re.findall(r'"(\w{3,})', texts[view])} - {"cr_"})
            dead = [name for name, node in content.views[view] if node["type_id"] == "QVCatcherNode" and not (name.startswith(beginnings) or name[3:].startswith(beginnings))]
            with self.subTest(place):
                self.assertEqual(dead, [], "no script names them")

    def test_what_a_script_names_is_there(self):
        content = Content()
        complaints, missing, checked = [], {}, 0
        for file, text, views in scripts(content):
            nodes = [node for view in views for node in content.views[view]]
            names = {name for name, _ in nodes}
            script = pathlib.Path(file).name.split(".")[0]
            for number, line in enumerate(text.splitlines(), 1):
                for name in () if re.search(r"(aram|etting)\(|scene_id", line) else re.findall(r'["/]((?:cr|cu|anim)_\w+)', line):
                    checked += 1
                    if not any(known.startswith(name) for known in names):
                        missing[script, name] = f"{file}:{number}: there is no {name}"
                for thing, track, rest in re.findall(r'\b(?:play|loop|act|stop)\((?:cu\()?"([^"]+)"\)?, "(\w+)"[,)]([^;]*)', line):
                    found = [node for name, node in nodes if thing.split("/")[-1] in (name, node.get("params", {}).get("CharSceneAvatar", {}).get("char_id"))]
                    for played in [track, *re.findall(r'thenLoop\("(\w+)"\)', rest)]:
                        if found and not any(content.plays(node, played) for node in found):
                            complaints.append(f"{file}:{number}: {thing} has no track {played}")
        self.assertGreater(checked, 1000)
        complaints += [complaint for place, complaint in missing.items() if place not in SPARED]
        self.assertEqual("\n".join(complaints), "")
        self.assertEqual(SPARED - missing.keys(), set(), "these are there, or no longer named")


if __name__ == "__main__":
    unittest.main()
