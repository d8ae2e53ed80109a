#!/usr/bin/python3
"""Renders the game's music into assets/music: render.py [--review] [track ...], each named as in tracks/.

Needs Debian's python3-numpy, python3-mido, fluidsynth, musescore-general-soundfont-lossless and ffmpeg.
"""

import argparse
import importlib
from pathlib import Path

import mixing
import review

TRACKS = Path(__file__).parent / "tracks"
MUSIC = Path(__file__).parents[2] / "assets" / "music"


def main() -> None:
    tracks = {path.stem: importlib.import_module(f"tracks.{path.stem}") for path in TRACKS.glob("*.py")}
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument("tracks", nargs="*", help="all when none is named", metavar="track")
    options.add_argument("--review", action="store_true", help="only tell what a score holds, and where it rubs")
    chosen = options.parse_args()
    for name in chosen.tracks or sorted(tracks):
        track = tracks[name]
        score = track.compose()
        review.tell(track.TITLE, score)
        if not chosen.review:
            sound = mixing.mix(score)
            review.listen(score, sound)
            mixing.write(sound, MUSIC / f"{track.FILE}.ogg", track.TITLE)
    if not chosen.review:
        rows = sorted((f"{track.FILE}.ogg", track.TITLE, track.MOOD) for track in tracks.values())
        (MUSIC / "tracks.txt").write_text("".join("\t".join(row) + "\n" for row in rows))


if __name__ == "__main__":
    main()
