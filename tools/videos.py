"""Builds looping videos from SVG pictures that move (NAME.ogv.svg): what stands in {braces} is worked out anew for each frame.

There t runs from 0 to 1, and wave(n, at=0) swings n times between -1 and 1 meanwhile.
"""
import math
import pathlib
import re
import subprocess
import tempfile

RATE, SECONDS = 24, 3


def build(source: pathlib.Path, target: pathlib.Path):
    template = source.read_text()
    frames = RATE * SECONDS
    with tempfile.TemporaryDirectory() as folder:
        pictures = [f"{folder}/{frame:03}.png" for frame in range(frames)]
        for frame, picture in enumerate(pictures):
            drawing = draw(template, frame / frames)
            subprocess.run(["rsvg-convert", "-o", picture], input=drawing.encode(), check=True)
        subprocess.run(["encode-video", target.with_suffix(""), str(RATE), *pictures], check=True)


def draw(template: str, t: float) -> str:
    names = {"t": t, "wave": lambda n, at=0.0: math.sin(2 * math.pi * (n * t + at))}
    return re.sub(r"\{(.+?)\}", lambda found: f"{eval(found[1], names):.3f}", template)
