#!/usr/bin/python3
"""Renders the game's sounds into assets/sounds: render.py [--check] [name ...], such as "Cannon".

Needs Debian's python3-numpy, flite, sox, vorbis-tools and ffmpeg.
"""

import argparse
import zlib
from multiprocessing import Pool
from pathlib import Path

import numpy as np

import effects
import loops
import mastering
import voices
from shaping import RATE

SOUNDS = Path(__file__).parents[2] / "assets" / "sounds"

# How many recordings an effect has that is heard often; others have one. AudioDefinitions.cpp has the same numbers.
VARIANTS = {"Bullets": 8, "Cannon": 5, "Rockets": 4, "AARockets": 3, "Grenade": 3, "Flame": 3, "Bite": 3, "BombRelease": 2,
            "Bomb": 2, "Explosion": 6, "Thunder": 3}

LOUD = -13.5  # LUFS of the loudest moment; how loud each is in the game, AudioDefinitions.cpp says
STEADY = -14.5
SPOKEN = -13.5


def effect(name: str, number: int) -> None:
    chance = np.random.default_rng(zlib.crc32(f"{name} {number}".encode()))
    sound = mastering.trim(effects.RECIPES[name](chance))
    path = SOUNDS / "effects" / f"{name}_{number}.ogg"
    mastering.write(mastering.level(sound, LOUD), path, 4)


def loop(name: str) -> None:
    sound = loops.RECIPES[name](np.random.default_rng(zlib.crc32(name.encode())))
    path = SOUNDS / "loops" / f"{name}_0.ogg"
    mastering.write(mastering.level(sound, STEADY), path, 5)


def line(folder: str, name: str, number: int) -> None:
    sound = mastering.trim(voices.speak(folder, name, number))
    path = SOUNDS / "voices" / folder / f"{name}_{number}.ogg"
    mastering.write(mastering.level(sound, SPOKEN), path, 3)


def tasks():
    for name in effects.RECIPES:
        for number in range(VARIANTS.get(name, 1)):
            yield name, effect, (name, number)
    for name in loops.RECIPES:
        yield name, loop, (name,)
    for folder, lines in voices.LINES.items():
        for name, texts in lines.items():
            for number in range(len(texts)):
                yield name, line, (folder, name, number)


def check(path: Path) -> str:
    """What can't be heard here: peak, loudness, how long it is silent at first, and the jump where a loop closes."""
    sound = mastering.read(path)
    start = np.argmax(np.abs(sound) > 0.02 * np.max(np.abs(sound))) / RATE
    steps = np.abs(np.diff(sound))
    seam = abs(sound[0] - sound[-1]) / np.quantile(steps, 0.99)
    return (f"{path.relative_to(SOUNDS)!s:48} {len(sound) / RATE:6.2f} s  peak {np.max(np.abs(sound)):.2f}  "
            f"{mastering.loudness(sound):6.1f} LUFS  starts {1000 * start:5.1f} ms  seam {seam:5.2f}")


def main() -> None:
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument("names", nargs="*", help="all when none is named", metavar="name")
    options.add_argument("--check", action="store_true", help="only measure what is there")
    chosen = options.parse_args()
    with Pool(3) as workers:
        if not chosen.check:
            jobs = [workers.apply_async(work, arguments) for name, work, arguments in tasks()
                    if not chosen.names or name in chosen.names]
            for job in jobs:
                job.get()
        files = [path for path in sorted(SOUNDS.rglob("*.ogg"))
                 if not chosen.names or path.stem.rsplit("_", 1)[0] in chosen.names]
        print("\n".join(workers.map(check, files)))


if __name__ == "__main__":
    main()
