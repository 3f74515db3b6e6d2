"""Draws the phone's map from the island's tree: on each level the locations get cells of a grid, neighbours as close as can be."""
import math
import random

from remembering import remembers
from sets import movements
from sets.grammar import MARGIN, Entry, merge, word

CELL, SIGN, WIDTH, SHORE = (350, 250), (300, 190), 2720, 125
# The game hides these, and the stairs that lead to them, by name.
SECRETS = {"SECRET_TUNNEL": "secret_tunel", "CAVERN": "cavern"}
STAIRS = {"SECRET_TUNNEL": "arrow_to_tunel", "ABANDONED_HOUSE": "arrow_to_abandoned_house"}


@remembers
def arrange(scenes, links, columns, rows):
    """Swaps cells at random, ever less ready to make the links longer. Answers the column and row of each."""
    chance, cells = random.Random(1), [(column, row) for row in range(rows) for column in range(columns)]
    index = {scene: i for i, scene in enumerate(scenes)}
    linked = [[index[b] for link in links for a, b in (link, link[::-1]) if index[a] == i] for i in range(len(cells))]

    def strain(i):
        x, y = cells[i]
        pull = abs(x - (columns - 1) / 2) + abs(y - (rows - 1) / 2) if i < len(scenes) else 0
        return sum(((x - cells[other][0]) ** 2 + (y - cells[other][1]) ** 2) ** 1.5 for other in linked[i]) + pull / 4

    steps = 12 * len(cells) ** 2
    for step in range(steps):
        a, b = chance.randrange(len(scenes)), chance.randrange(len(cells))
        before = strain(a) + strain(b)
        cells[a], cells[b] = cells[b], cells[a]
        if strain(a) + strain(b) - before > chance.expovariate(1) * 9 * (1 - step / steps) ** 2:
            cells[a], cells[b] = cells[b], cells[a]
    return dict(zip(scenes, cells))


class Level:
    def __init__(self, line):
        self.entry = Entry(line)
        self.name, self.scenes, self.links, self.stairs = self.entry.word, [], [], []

    def lay_out(self):
        columns = min(7, math.ceil(math.sqrt(len(self.scenes) * 2)))
        rows = math.ceil(len(self.scenes) * 1.2 / columns)
        self.height = rows * CELL[1] + 2 * SHORE
        self.places = {scene: (WIDTH / 2 + (column - (columns - 1) / 2) * CELL[0], SHORE + (row + 0.5) * CELL[1])
                       for scene, (column, row) in arrange(self.scenes, self.links, columns, rows).items()}

    def ground(self):
        known = {scene: (x, self.height - y) for scene, (x, y) in self.places.items() if scene not in SECRETS}

        def spread(margin, colour):
            return "".join(f'<rect x="{x - 175 - margin}" y="{y - 125 - margin}" width="{350 + 2 * margin}" height="{250 + 2 * margin}" rx="{80 + margin}" fill="#{colour}"/>'
                           for x, y in known.values())
        return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH // 2}" height="{self.height // 2}" viewBox="0 0 {WIDTH} {self.height}">'
                f'<g opacity=".16">{spread(112, "9fe0e8")}</g>{spread(72, self.entry.options["shore"])}{spread(40, self.entry.options["land"])}</svg>')


def indented(lines):
    return ["    " + line for line in lines]


def write_map(story, levels):
    for level in levels:
        with level.entry.line:
            story.scenes.require(*level.entry.names)

    def visit(branch, outer, outer_level):
        for scene, below in branch.items():
            level = next((each for each in levels if scene in each.entry.names), outer_level or levels[1])
            level.scenes.append(scene)
            if level is outer_level:
                level.links.append((outer, scene))
            elif outer:
                outer_level.stairs.append((outer, scene, level))
                level.stairs.append((scene, outer, outer_level))
            # Where nothing else is said, a location bears its name from the start. A record's text can't begin with "!".
            merge(story.records[f"data/scenes/{scene.lower()}.json"], {"scene_params": {"show_name_on_map": "|".join(story.names_learnt.get(scene, ["(!NEVER)"]))}})
            visit(below, scene, level)
    visit(story.records["data/configs/locations_links.json"], None, None)
    mark = movements.skeleton(story, "⭐", (100, 94), ["Points_Idle~1.6", "Points_Action"], [])

    def passage(level, scene):
        """To the location from which this one is reached, as far as their signs leave it free. It shows whether the way is open."""
        for before in (outer for outer, inner in level.links if inner == scene):
            x, y = (there - here for there, here in zip(level.places[before], level.places[scene]))
            covered = min(SIGN[axis] / 2 / abs(way) for axis, way in enumerate((x, y)) if way)
            yield (f"    MapPassage passage_to_prev place={SIGN[0] / 2 + x / 2},{SIGN[1] / 2 + y / 2} "
                   f"points={math.hypot(x, y) * (1 - 2 * covered):.0f},30 turn={-math.degrees(math.atan2(y, x)):.1f}")

    def rooms(level, scenes):
        return [line for scene in scenes for line in [
            f"MapRoom {scene.lower()} scene={scene} sign={story.scenes[scene].picture or '🚪'} mark={mark} place={level.places[scene][0]},{level.places[scene][1]}",
            *passage(level, scene)]]

    def contents(level, shown):
        lines = [f"{level.name.title().replace('_', '')}Rooms rooms"] if level in levels[:2] else []
        for scene in sorted(SECRETS.keys() & level.scenes):
            x, y = level.places[scene]
            lines += [f"MapGroup {SECRETS[scene]}", *indented([f"MapCave cave place={x},{y}", *rooms(level, [scene])])]
        for here, there, other in level.stairs:
            (x, y), up = level.places[here], levels.index(other) < levels.index(level)
            lines += [f"MapStairs {STAIRS.get(there, 'arrow_to_' + there.lower())} to={there} turn={-90 if up else 90} place={x + 150},{y + (95 if up else -95)}"] * (other in shown)
        return lines

    def container(shown):
        lines, y = [], sum(level.height for level in shown)
        head = f"Node $name points={WIDTH},{y} anchor=0.5,0.5 create=false"
        for level in shown:
            lines += [f"MapLevel {level.name} ground=MAP_{level.name.upper()}_GROUND width={WIDTH} height={level.height} place={WIDTH / 2},{y - level.height / 2}",
                      *indented(contents(level, shown))]
            y -= level.height
        return [head, *indented(lines)]

    words = {}
    for level in levels:
        level.lay_out()
        story.write(f"stage/map_{level.name}_ground.svg", level.ground())
        plain = [scene for scene in level.scenes if scene not in (*SECRETS, "VAULT")]
        words[f"{level.name.title().replace('_', '')}Rooms"] = ["MapGroup $name", *indented(rooms(level, plain))]
    words |= {"VaultRoom": rooms(levels[-1], ["VAULT"]), "Levels": container(levels[:-1]), "LevelsWithHaven": container(levels)}
    story.write("story/map.words", "\n".join(line for name, lines in words.items() for line in [f"word {name}", *indented(lines)]))


@word("map", MARGIN)
def island_map(story, entry):
    story.later(entry, lambda: write_map(story, [Level(line) for line in entry.below]))


@word("named", MARGIN)
def named(story, entry):
    """The map shows a lock in place of these locations' names until one of the conditions given for them holds."""
    story.refer(entry.line, story.scenes, *entry.names)
    for scene in entry.names:
        story.names_learnt[scene].append(f"({entry.options['on']})")
