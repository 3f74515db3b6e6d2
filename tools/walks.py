"""Plans and runs the walker's runs, for tools/walk and ./check."""
import dataclasses
import os
import pathlib
import random
import re
import subprocess

ROOT = pathlib.Path(__file__).resolve().parent.parent
STORY = ROOT / "app/data/story"


@dataclasses.dataclass
class Run:
    name: str
    arguments: list
    again: str = ""  # the command that plays the same

    def play(self, walker, more=(), seconds=None):
        """Answers what went wrong, or nothing."""
        code, said = run_within(seconds, walker, "--name", self.name, *self.arguments, *more)
        said = re.sub(r"(monkey in .*\n)+(?=monkey in )", "", said)
        return f"{self.name}: code {code}\n{said[-20000:]}{self.again and f'Again: {self.again}'}" if code else ""


def run_within(seconds, *command, **surroundings):
    """Answers the command's exit code and what it said. A game that hangs hears no friendly signal, so it is killed: after so many seconds, or when we end ourselves."""
    process = subprocess.Popen(["setpriv", "--pdeathsig", "KILL", *command], stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True, errors="replace", **surroundings)
    try:
        said, _ = process.communicate(timeout=seconds)
    except subprocess.TimeoutExpired:
        process.kill()
        said = process.communicate()[0] + f"\nIt was still running after {seconds} seconds.\n"
    return process.returncode, said


def walkthroughs():
    """By name: a chapter's is that of its folder."""
    return {file.parent.name if file.stem == "chapter" else file.stem: file for file in sorted(STORY.rglob("*.walk"))}


def count_branches(file):
    most, ways = 1, {}
    for indent, word in re.findall(r"^( *)(either|or)\b", file.read_text(), re.M):
        ways[indent] = 1 if word == "either" else ways[indent] + 1
        most = max(most, ways[indent])
    return most


def plan(name, seed=1, *manners):
    """The runs of one walkthrough, or of "story": the chapters in a row, as far as they follow each other. Manners are "restless", "hasty", "poor" and "looks"."""
    known, files = walkthroughs(), []
    while name == "story" and f"ch{len(files) + 1:02}" in known:
        files.append(known[f"ch{len(files) + 1:02}"])
    files = files if name == "story" else [known[name]]
    if not files:
        return []
    branches = max(map(count_branches, files))
    if manners:
        how = [f"--{manner}" for manner in manners]
        return [Run("-".join([name, *manners, str(seed)]), [*files, "--branch", str(seed % branches), "--seed", str(seed), *how], " ".join(["tools/walk", name, *how, str(seed)]))]
    return [Run(f"{name}-{branch + 1}" if branches > 1 else name, [*files, "--branch", str(branch), "--guided"]) for branch in range(1 if name == "story" else branches)]


def plan_monkeys(seed, only="", shares=os.cpu_count()):
    return [Run(f"monkey-{seed}-{share + 1}", ["--monkey", str(seed), "--only", only, "--share", f"{share}/{shares}"]) for share in range(shares)]


def plan_looks(seed, count=2):
    """Some chapters, whose rooms have to look the same after a restart, but for what tools/walker/Looks.cpp lists as meant."""
    chapters = [name for name in walkthroughs() if name.startswith("ch")]
    return [run for name in random.Random(seed).sample(chapters, count) for run in plan(name, 0, "looks")]


def plan_dressed(data, seed, count=6):
    """Some walkthroughs, with this content in another dress."""
    dress, chance = data.with_name("dressed"), random.Random(seed)
    redress = ["tools/redress", os.path.relpath(data, ROOT), os.path.relpath(dress, ROOT), "--seed", str(seed)]
    subprocess.run(redress, check=True, cwd=ROOT)
    for name in chance.sample(list(walkthroughs()), count):
        run = chance.choice(plan(name))
        again = " ".join([*redress, "&&", "tools/walk", name, "--data", redress[2]])
        yield Run(f"{run.name}-dressed-{seed}", [*run.arguments, "--data", dress], again)
