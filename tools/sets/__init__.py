"""Makes the story's stand-in content from its sets (NAME.set). app/data/story/README.md tells how they are written.

Every module here brings words of its own; what comes out are sources like those written by hand: views, texts, records.
"""
import importlib
import pkgutil

from reading import tree_of
from sets import points
from sets.grammar import MARGIN, Story, follow

for module in pkgutil.iter_modules(__path__):
    importlib.import_module(f"sets.{module.name}")


def translate(sources):
    names = [name for name in sources if name.endswith(".set")]
    if not names:
        return
    story = Story(sources)
    lines = [line for name in names for line in tree_of(name, sources.pop(name))]
    follow(lines, MARGIN, story)
    story.finish()
    points.require_given(story, lines)
