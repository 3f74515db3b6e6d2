"""What the short forms share: indented lines that know where they stand, and plain values."""
import difflib
import json
import re


class Mistake(ValueError):
    """Says what is wrong in words for whoever wrote the line."""


class Line:
    """In a `with`, whatever goes wrong is reported as a mistake in this line."""

    def __init__(self, place, depth, text):
        self.place, self.depth, self.text, self.below = place, depth, text, []

    def __enter__(self):
        return self

    def __exit__(self, kind, error, trace):
        if isinstance(error, (ValueError, LookupError, AttributeError, TypeError)):
            self.require(False, error if kind is Mistake else f"this can't be read ({kind.__name__}: {error})")

    def require(self, holds, complaint):
        if not holds:
            raise SystemExit(f"{self.place}: {complaint}\n    {self.text}")


def none_such(kind, name, names):
    """Of many names, those most like the one that was given will do."""
    return Mistake(f"there is no {kind} {name}, only {', '.join(names)}" if len(names) <= 12 else
                   f"there is no {kind} {name}; the nearest are {', '.join(difflib.get_close_matches(name, names, 5, 0))}")


class Named(dict):
    """Things of one kind. It is a mistake to ask for one that isn't there."""

    def __init__(self, kind, *things):
        super().__init__(*things)
        self.kind = kind

    def __missing__(self, name):
        raise none_such(self.kind, name, self)

    def require(self, *names):
        for name in names:
            self[name]


def lines_of(name, content):
    """All but empty lines and comments. Four blanks are one step of depth."""
    lines = []
    for number, text in enumerate(content.decode().splitlines(), 1):
        if not text.strip() or text.lstrip().startswith("#"):
            continue
        indent = text[:len(text) - len(text.lstrip())]
        line = Line(f"{name}:{number}", len(indent) // 4, text.strip())
        line.require(not indent.strip(" ") and len(indent) % 4 == 0, "a step of depth is four blanks, and no tab")
        line.require(text.count('"') % 2 == 0, "a quote is missing")
        lines.append(line)
    return lines


def tree_of(name, content):
    """The lines at the margin, each with those that belong to it."""
    roots, above = [], []
    for line in lines_of(name, content):
        line.require(line.depth <= len(above), "indented too far")
        del above[line.depth:]
        (above[-1].below if above else roots).append(line)
        above.append(line)
    return roots


def words_of(text, keep_quotes=False):
    """Split at blanks, but not within double quotes."""
    return [word if keep_quotes else word.replace('"', "") for word in re.findall(r'(?:[^\s"]|"[^"]*")+', text)]


def value(text):
    if text in ("true", "false"):
        return text == "true"
    if re.fullmatch(r"-?\d+", text):
        return int(text)
    if re.fullmatch(r"-?\d*\.?\d+(,-?\d*\.?\d+)+", text):
        return [float(number) for number in text.split(",")]
    return float(text) if re.fullmatch(r"-?\d*\.\d+", text) else text


def as_json(tree):
    return json.dumps(tree, ensure_ascii=False).encode()
