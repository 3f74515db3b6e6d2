"""The game starts and shows its title wherever people live, or ends with a line that says what is in the way.

BUILD names another folder of programs than build/check.
"""
import concurrent.futures
import os
import pathlib
import re
import signal
import subprocess
import tempfile
import unittest

ROOT = pathlib.Path(__file__).resolve().parents[2]
BUILD = ROOT / os.environ.get("BUILD", "build/check")
PATIENCE = 300  # seconds
KEPT = ".local/share/tollmere"  # in the home folder

# What is unusual, the environment, what happens in the home folder before, and what the game then complains of.
SURROUNDINGS = [
    ("nothing", {}, "", ""),
    *((f"a system that speaks {language}", {"LANG": f"{language}.UTF-8"}, "", "") for language in ("de_DE", "es_MX", "it_IT", "ja_JP", "pt_BR")),
    ("Turkish, where no i becomes an I", {"LC_ALL": "tr_TR.UTF-8"}, "", ""),
    ("an umlaut that the locale doesn't know", {"LC_ALL": "C", "HOME": "Jürgen"}, "", ""),
    ("a proxy that nobody answers at", {"http_proxy": "http://127.0.0.1:9", "ALL_PROXY": "socks5://127.0.0.1:9"}, "", ""),
    ("no folder for temporary files", {"TMPDIR": "/nowhere"}, "", ""),
    ("no home", {"HOME": "/dev/null"}, "", "nothing can be kept in .*: Not a directory"),
    ("a log that can't be written", {}, f"mkdir -p {KEPT}/server/log.txt", "can't start the server .*: Is a directory"),
    ("no Java", {}, "mount -t tmpfs none ${JAVA_HOME:-/usr/lib/jvm}", "java::start: .*No such file"),
    ("a home that can only be read", {}, f"mkdir -p {KEPT} && mount --bind . . && mount -o remount,bind,ro . && cd $PWD", "nothing can be kept in .*: Read-only"),
    ("a full disk", {}, "mount -t tmpfs -o size=64k none . && cd $PWD && ! head -c 1M /dev/zero >filler 2>/dev/null", "Can't keep players in .*: No space"),
    ("a damaged player's file", {}, f"mkdir -p {KEPT}/server/players && echo '{{' >{KEPT}/server/players/ada.json", "Can't read .*ada.json: it is damaged"),
]


def pixels(picture):
    packed = subprocess.run(["cwebp", "-quiet", "-lossless", "-z", "0", picture, "-o", "-"], capture_output=True, check=True).stdout
    return subprocess.run(["dwebp", "-quiet", "-ppm", "-o", "-", "--", "-"], input=packed, capture_output=True, check=True).stdout


class Surroundings(unittest.TestCase):
    def setUp(self):
        self.folder = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))
        subprocess.run(["localedef", "-i", "tr_TR", "-f", "UTF-8", self.folder / "tr_TR.UTF-8"], check=True)

    def start(self, *command, environment={}, before=":"):
        """In a home of its own, with mounts that nobody else sees, and no longer than this test. Under nohup, the game would take no
        notice of a closed terminal. With LOCPATH, the C library itself loses a few bytes."""
        home = pathlib.Path(tempfile.mkdtemp(dir=self.folder), environment.get("HOME", "home"))
        if not home.exists():
            home.mkdir()
        alone = ["unshare", "--mount", "--map-root-user"] if "mount" in before else []
        usual = {name: value for name, value in os.environ.items() if not re.match("LANG|LC_|.*_proxy", name, re.I)}
        environment = usual | {"LOCPATH": str(self.folder), "ASAN_OPTIONS": "detect_leaks=0", "LP_NUM_THREADS": "0"} | environment | {"HOME": str(home)}
        return subprocess.Popen([*alone, "setpriv", "--pdeathsig", "KILL", "env", "--default-signal=HUP", "sh", "-c", f'{before} && exec "$0" "$@"',
                                 BUILD / command[0], *command[1:]], cwd=home if home.is_dir() else "/", env=environment,
                                stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True, errors="replace")

    def finish(self, process):
        """Its exit code and what it said."""
        try:
            return process.communicate(timeout=PATIENCE)[0], process.returncode
        except subprocess.TimeoutExpired:
            process.kill()
            return process.communicate()[0] + f"\nStill there after {PATIENCE} seconds", None

    def test_the_game_shows_its_title_or_says_why_it_cannot(self):
        def play(number):
            _, environment, before, _ = SURROUNDINGS[number]
            picture = self.folder / f"{number}.png"
            said, code = self.finish(self.start("tollmere", "--headless", "--seed", "1", "--frames", "60", "--picture", picture, environment=environment, before=before or ":"))
            return said, code, pixels(picture) if code == 0 else b""

        with concurrent.futures.ThreadPoolExecutor(4) as pool:
            results = list(pool.map(play, range(len(SURROUNDINGS))))
        usual = results[0][2]
        for (what, _, _, complaint), (said, code, title) in zip(SURROUNDINGS, results):
            with self.subTest(what):
                if re.search("^(unshare|mount): ", said, re.M):
                    self.skipTest("nothing can be mounted here")
                self.assertEqual(code, 1 if complaint else 0, said)
                if complaint:
                    self.assertRegex(said.splitlines()[-1], complaint)
                    continue
                self.assertNotIn("ERROR", said)
                # One line comes and goes, in 2,000 pixels. Without any text, 11,000 are others.
                self.assertLess(sum(abs(a - b) > 60 for a, b in zip(usual[1::3], title[1::3])), 5000, "the title looks different")

    def test_names_are_recognised_in_turkish(self):
        said, code = self.finish(self.start("test-game", "--gtest_filter=Awards.whoLeavesWithTheLastPieceOfAPackMeetsTheNextPackInTheNextRoom", environment={"LC_ALL": "tr_TR.UTF-8"}))
        self.assertEqual(code, 0, said[-6000:])
        self.assertIn("PASSED  ] 1 test", said)

    def test_who_closes_the_terminal_leaves_in_good_order(self):
        game = self.start("tollmere", "--headless", "--frames", "1000000")
        self.assertTrue(any("episode_start" in line for line in game.stdout), "it never began")
        game.send_signal(signal.SIGHUP)
        said, code = self.finish(game)
        self.assertEqual(code, 0, said)


if __name__ == "__main__":
    unittest.main()
