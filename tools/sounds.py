"""Plays scores (NAME.score) into Ogg Vorbis files; app/data/sounds/README.md says how they are written."""
import pathlib
import subprocess


def build(source: pathlib.Path, target: pathlib.Path):
    subprocess.run(["play-score", source, target.with_suffix(".ogg")], check=True)
