"""A score: parts that hold notes, and sections that follow each other in time."""

import math
import random
from dataclasses import dataclass, field, replace

from arranging import Section
from instruments import INSTRUMENTS, Instrument


@dataclass
class Note:
    """Times are in beats from the start of the score, force is from 0 to 1. Percussion names its sound."""
    start: float
    length: float
    pitch: int
    force: float
    last_force: float
    sound: str = ""


@dataclass
class Part:
    """What one desk plays, and its place in the mix."""
    name: str
    instrument: Instrument
    level: float  # loudness against the mix in dB, whatever the instrument's own
    pan: float  # from -1 to 1
    hall: float  # share of the hall's sound in dB
    ducks: bool  # makes way for each kick
    notes: list[Note] = field(default_factory=list)

    def add(self, start, length, pitch, force, last_force=None, sound=""):
        self.notes.append(Note(start, length, pitch, force, force if last_force is None else last_force, sound))


class Score:
    """Written by a file in tracks/: first the parts, then the sections in the order in which they are heard.

        score = Score(bpm=88, bar=4)
        celli = score.part("celli", level=-6)
        a = score.section("A", "Dm | Bb | C | Dm")
        a.play(celli, "D3:2 F3 | D3:4 | E3:2 G3 | F3:4", loud="p<mf")
    """

    def __init__(self, bpm: float, bar: float = 4, swing: float = 0):
        self.bpm, self.bar, self.swing = bpm, bar, swing
        self.parts: list[Part] = []
        self.sections: list[Section] = []

    def part(self, instrument: str, level: float = 0, pan: float | None = None, hall: float | None = None,
             ducks: bool = False) -> Part:
        """Gives the instrument a desk; its usual place on the stage is used where none is given."""
        kind = INSTRUMENTS[instrument]
        name = f"{instrument} {sum(part.instrument is kind for part in self.parts) + 1}"
        self.parts.append(Part(name, kind, level, kind.pan if pan is None else pan,
                               kind.hall if hall is None else hall, ducks))
        return self.parts[-1]

    def section(self, name: str, harmony: str, bpm: float | None = None, last_bpm: float | None = None,
                bar: float | None = None) -> Section:
        """Adds a passage that is as long as its harmony. What isn't given stays as in the section before."""
        previous = self.sections[-1] if self.sections else None
        bpm = bpm or (previous.last_bpm if previous else self.bpm)
        bar = bar or (previous.bar if previous else self.bar)
        self.sections.append(Section(name, previous.end if previous else 0, harmony, bar, bpm, last_bpm or bpm))
        return self.sections[-1]

    def beats(self) -> float:
        return self.sections[-1].end

    def seconds(self, beat: float) -> float:
        """When a beat is heard. Swing holds back what comes between two half beats."""
        whole, rest = divmod(beat * 2, 1)
        rest = rest * (1 + self.swing) if rest < 0.5 else 1 - (1 - rest) * (1 - self.swing)
        beat, seconds = (whole + rest) / 2, 0.0
        for section in self.sections:
            last = section is self.sections[-1]
            inside = max(0.0, beat - section.start if last else min(beat, section.end) - section.start)
            gain = (section.last_bpm - section.bpm) / section.beats
            if gain and inside <= section.beats:
                seconds += 60 / gain * math.log1p(gain * inside / section.bpm)
            elif gain:
                seconds += 60 / gain * math.log(section.last_bpm / section.bpm)
                seconds += (inside - section.beats) * 60 / section.last_bpm
            else:
                seconds += inside * 60 / section.bpm
        return seconds


@dataclass(frozen=True)
class PlayedNote:
    """A note as a player plays it: in seconds, never quite in time and never quite as loud as the last."""
    start: float
    end: float
    pitch: int
    force: float
    last_force: float
    sound: str


def perform(score: Score, part: Part) -> list[PlayedNote]:
    """The same score is always played in the same way."""
    chance = random.Random(part.name)
    kind, drift, played = part.instrument, 0.0, []
    for note in sorted(part.notes, key=lambda note: (note.start, note.pitch)):
        drift = 0.8 * drift + chance.gauss(0, kind.looseness) * 0.5
        late = drift + chance.gauss(0, kind.looseness) * 0.6 - kind.early
        start = max(0.0, score.seconds(note.start) + late)
        end = max(start + 0.03, score.seconds(note.start + note.length) + late)
        force = min(1.0, max(0.05, note.force * (1 + chance.gauss(0, 0.035))))
        played.append(PlayedNote(start, end, note.pitch, force, note.last_force, note.sound))
    return _released(played)


def _released(notes: list[PlayedNote]) -> list[PlayedNote]:
    """A key is let go before it is struck again."""
    following, result = {}, []
    for note in sorted(notes, key=lambda note: note.start, reverse=True):
        again = following.get((note.pitch, note.sound), math.inf)
        result.append(replace(note, end=max(note.start + 0.01, min(note.end, again - 0.005))))
        following[note.pitch, note.sound] = note.start
    return result[::-1]
