"""The arranger's craft: melodies, chords that lead their voices, figures over chords, and percussion."""

import itertools
import re

from notation import Chord, Loudness, harmony, melody, pitch

HIT = {"X": 1.0, "x": 0.8, "o": 0.45}


class Section:
    """A passage with its own harmony, to which parts add what they play. Bars count from 1."""

    def __init__(self, name: str, start: float, chords: str, bar: float, bpm: float, last_bpm: float):
        self.name, self.start, self.bar, self.bpm, self.last_bpm = name, start, bar, bpm, last_bpm
        self.chords = harmony(chords, bar)
        self.beats = self.chords[-1].start + self.chords[-1].length
        self.end = start + self.beats

    def play(self, part, notes: str, loud: str = "mf", bar: float = 1, up: int = 0, held: float = 0.97):
        """A melody that begins in `bar`, `up` semitones higher than written, each note held for a share of its time."""
        tones, length = melody(notes, self.bar)
        first, course = (bar - 1) * self.bar, Loudness(loud)
        if first + length > self.beats + 1e-6:
            raise ValueError(f"A melody is {first + length - self.beats} beats too long for {self.name}: {notes}")
        for tone in tones:
            force = course.at(tone.start / length)
            last = course.at((tone.start + tone.length) / length)
            force *= (1.12 if tone.accent else 1.0) * (1.0 if tone.start % self.bar == 0 else 0.95)
            part.add(self.start + first + tone.start, tone.length * held, tone.pitch + up, force, last)

    def sustain(self, parts, loud: str = "mp", low: str = "C3", high: str = "C5", bars=None, voices: int | None = None,
                held: float = 1.0):
        """Holds each chord. One part plays all voices; several take one each, the lowest first."""
        parts = parts if isinstance(parts, list) else [parts]
        first, last = self._range(bars)
        course, voicing = Loudness(loud), None
        for chord in self.chords:
            start, end = max(chord.start, first), min(chord.start + chord.length, last)
            if start >= end:
                continue
            voicing = lead(chord, voicing, voices or max(len(parts), 3), pitch(low), pitch(high))
            for number, key in enumerate(voicing):
                player = parts[min(number, len(parts) - 1)]
                forces = (course.at((moment - first) / (last - first)) for moment in (start, end))
                player.add(self.start + start, (end - start) * held, key, *forces)

    def figure(self, part, pattern: str, loud: str = "mf", low: str = "C2", bars=None, held: float = 0.9, up: int = 0):
        """Repeats a pattern over the chords; each bar of it has as many even steps as signs.

        1, 3, 5, 7, 8 and 9 are degrees above the bass note, which lies in the octave from `low`; 0 is the fifth below.
        a to d are the voices of the chord, led smoothly. "." rests, "-" holds the last note, "!" accents it.
        """
        first, last = self._range(bars)
        course, voicing, chord = Loudness(loud), None, None
        for start, length, sign, accent in self._steps(pattern, first, last):
            here = self.chord(start)
            if here is not chord:
                chord = here
                voicing = lead(chord, voicing, 4, pitch(low), pitch(low) + 19)
            if sign == ".":
                continue
            if sign.isdigit():
                bass = pitch(low) + (chord.bass - pitch(low)) % 12
                key = bass - 5 if sign == "0" else bass + chord.degree(int(sign))
            else:
                key = voicing["abcd".index(sign)]
            force = course.at((start - first) / (last - first)) * accent
            part.add(self.start + start, length * held, key + up, force)

    def drums(self, part, loud: str = "mf", bars=None, **patterns: str):
        """Repeats a pattern for each sound: X, x and o are hits from hard to soft, 2 to 6 as many within one step."""
        first, last = self._range(bars)
        course = Loudness(loud)
        for sound, pattern in patterns.items():
            measures = pattern.replace(" ", "").split("|")
            for number in range(round((last - first) / self.bar)):
                signs = measures[number % len(measures)]
                step = self._step(signs)
                for index, sign in enumerate(signs):
                    hits = int(sign) if sign.isdigit() else 1
                    for hit in range(hits if sign != "." else 0):
                        start = first + number * self.bar + (index + hit / hits) * step
                        force = HIT.get(sign, 0.5 + 0.15 * hit / hits) * course.at((start - first) / (last - first))
                        part.add(self.start + start, step / hits, 0, force, sound=sound)

    def roll(self, part, sound: str, bar: float, beats: float, loud: str = "p<f", rate: float = 8):
        """Even strokes, `rate` of them a beat. A sound that is a note, such as "D2", is rolled at that pitch."""
        first, course = self.start + (bar - 1) * self.bar, Loudness(loud)
        note = re.fullmatch(r"[A-G][#b]?\d", sound)
        for stroke in range(round(beats * rate)):
            force = course.at(stroke / (beats * rate)) * (0.9 if stroke % 2 else 1)
            part.add(first + stroke / rate, 1 / rate, pitch(sound) if note else 0, force, sound="" if note else sound)

    def hit(self, part, sound: str, bar: float = 1, beats: float = 4, loud: str = "f"):
        """One sound, such as a crash or an impact; half a bar is 0.5."""
        part.add(self.start + (bar - 1) * self.bar, beats, 0, Loudness(loud).at(0), sound=sound)

    def _range(self, bars) -> tuple[float, float]:
        """Beats from and to for None (all), 3 (that bar) or (3, 6) (both included)."""
        first, last = bars if isinstance(bars, tuple) else (bars or 1, bars or round(self.beats / self.bar))
        if last * self.bar > self.beats + 1e-6:
            raise ValueError(f"{self.name} has no bar {last}")
        return (first - 1) * self.bar, last * self.bar

    def chord(self, beat: float) -> Chord:
        return next(chord for chord in reversed(self.chords) if chord.start <= beat + 1e-6)

    def _step(self, signs) -> float:
        """The beats of one step; a miscounted pattern would fall between all others."""
        step = self.bar / len(signs)
        if step * 24 % 1:
            raise ValueError(f"{self.name}: {len(signs)} steps don't fit a bar of {self.bar} beats")
        return step

    def _steps(self, pattern: str, first: float, last: float):
        """Start, length, sign and accent of each step, holds added to what they hold."""
        measures = [re.findall(r"([\d.a-d-])(!?)", measure) for measure in pattern.split("|")]
        marked, steps = "!" in pattern, []
        for number in range(round((last - first) / self.bar)):
            signs = measures[number % len(measures)]
            step = self._step(signs)
            for index, (sign, mark) in enumerate(signs):
                if sign == "-" and steps:
                    steps[-1][1] += step
                    continue
                if marked:
                    accent = 1.0 if mark else 0.74
                else:
                    accent = 1.0 if index == 0 else 0.9 if (index * step) % 1 == 0 else 0.78
                steps.append([first + number * self.bar + index * step, step, "." if sign == "-" else sign, accent])
        return steps


def lead(chord: Chord, before: tuple[int, ...] | None, voices: int, low: int, high: int) -> tuple[int, ...]:
    """The voicing of a chord that moves least from the one before, without gaps, mud or parallel fifths."""
    keys = [key for key in range(low, high + 1) if key % 12 in chord.classes()]
    needed = {(chord.root + tone) % 12 for tone in chord.tones if tone not in (0, 7)} or {chord.root}
    middle = (low + high) / 2

    def cost(voicing: tuple[int, ...]) -> float:
        gaps = [above - below for below, above in zip(voicing, voicing[1:])]
        price = 12.0 * len(needed - {key % 12 for key in voicing})
        price += sum(6 * (gap < 3) + 2 * max(0, gap - 9) for gap in gaps)
        price += sum(4 * (gap < 5) for key, gap in zip(voicing, gaps) if key < 48)
        price += 3 * (voices - len({key % 12 for key in voicing})) if voices <= len(chord.classes()) else 0
        if before is None:
            return price + abs(sum(voicing) / voices - middle)
        price += sum(abs(new - old) for new, old in zip(voicing, before))
        price += 0.15 * abs(sum(voicing) / voices - middle)
        for (old, new), (old2, new2) in itertools.combinations(zip(before, voicing), 2):
            price += 3 * (old != new and (old2 - old) % 12 == (new2 - new) % 12 and (new2 - new) % 12 in (0, 7))
        return price

    return min(itertools.combinations(keys, voices), key=cost)
