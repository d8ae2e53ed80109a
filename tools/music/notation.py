"""How our scores are written down: notes, chords and loudness as short text."""

import re
from dataclasses import dataclass
from fractions import Fraction

STEPS = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
SHIFTS = {"": 0, "#": 1, "b": -1}

# Semitones above the root. The first four are the degrees 1, 3, 5 and 7 of a figure.
QUALITIES = {
    "": (0, 4, 7), "m": (0, 3, 7), "sus4": (0, 5, 7), "6": (0, 4, 7, 9), "7": (0, 4, 7, 10), "m7": (0, 3, 7, 10),
    "maj7": (0, 4, 7, 11), "7sus4": (0, 5, 7, 10), "m7b5": (0, 3, 6, 10), "7b9": (0, 4, 7, 10, 13),
    "9": (0, 4, 7, 10, 14), "m9": (0, 3, 7, 10, 14), "madd9": (0, 3, 7, 14),
}

LOUDNESS = {"ppp": 0.2, "pp": 0.3, "p": 0.42, "mp": 0.54, "mf": 0.66, "f": 0.79, "ff": 0.9, "fff": 1.0}


@dataclass(frozen=True)
class Tone:
    """One note of a melody. Times are in beats from the start of the melody."""
    start: float
    length: float
    pitch: int
    accent: bool = False


@dataclass(frozen=True)
class Chord:
    name: str
    start: float
    length: float
    root: int
    tones: tuple[int, ...]
    bass: int

    def classes(self) -> set[int]:
        return {(self.root + tone) % 12 for tone in self.tones}

    def degree(self, degree: int) -> int:
        """Semitones from the bass note up to degree 1, 3, 5, 7 (or the octave where there is none), 8 or 9."""
        if degree in (1, 8):
            return 12 * (degree == 8)
        tone = 14 if degree == 9 else (*self.tones, 12)[degree // 2]
        return (self.root + tone - self.bass) % 12 or 12


def pitch(name: str) -> int:
    """The key of a note such as "F#4"; "C4" is 60."""
    step, shift, octave = re.fullmatch(r"([A-G])([#b]?)(-?\d)", name).groups()
    return 12 * (int(octave) + 1) + STEPS[step] + SHIFTS[shift]


def melody(text: str, bar: float) -> tuple[list[Tone], float]:
    """The notes of a melody, and how long it is.

    "D4:1.5 E4:.5 F4:2 | -:1 A4:3!": a note and its beats, which stay until the next number; "-" is a rest, "!" an
    accent. A line must stand where a bar ends, so that a miscounted rhythm is found at once.
    """
    tones, now, length = [], Fraction(0), Fraction(1)
    for word in text.split():
        if word == "|":
            if now % Fraction(bar):
                raise ValueError(f"A bar ends at beat {float(now)} of: {text}")
            continue
        name, _, beats = word.rstrip("!").partition(":")
        length = Fraction(beats) if beats else length
        if name != "-":
            tones.append(Tone(float(now), float(length), pitch(name), word.endswith("!")))
        now += length
    return tones, float(now)


def harmony(text: str, bar: float) -> list[Chord]:
    """Chords by bar: "Dm | Bb/D C:3 | %". They share a bar evenly unless beats are given; "%" repeats a bar."""
    chords, previous = [], None
    for number, content in enumerate(text.split("|")):
        words = content.split()
        words = previous if words == ["%"] else words
        previous, now = words, number * bar
        for word in words:
            name, _, beats = word.partition(":")
            length = float(beats) if beats else bar / len(words)
            root, quality, bass = re.fullmatch(r"([A-G][#b]?)([^/]*)(?:/([A-G][#b]?))?", name).groups()
            low = pitch(root + "0") % 12
            chords.append(Chord(name, now, length, low, QUALITIES[quality], pitch(bass + "0") % 12 if bass else low))
            now += length
        if abs(now - (number + 1) * bar) > 1e-6:
            raise ValueError(f"These chords don't fill a bar of {bar}: {content}")
    return chords


class Loudness:
    """A course of loudness between 0 and 1: "mf", or "p<f>mp", spread evenly over a passage."""

    def __init__(self, text: str):
        self.levels = [LOUDNESS[word] for word in re.split("[<>]", text)]

    def at(self, share: float) -> float:
        place = min(max(share, 0), 1) * (len(self.levels) - 1)
        before = int(place)
        after = min(before + 1, len(self.levels) - 1)
        return self.levels[before] + (self.levels[after] - self.levels[before]) * (place - before)
