"""Plays a part with fluidsynth and the sound font."""

import subprocess
import tempfile
from pathlib import Path

import mido
import numpy as np

RATE = 44100
SOUND_FONT = Path("/usr/share/sounds/sf2/MuseScore_General_Full.sf2")
MAIN_PAN, BREATH, EXPRESSION = 10, 2, 11
CURVE_STEP = 0.04


def play(instrument, notes, seconds: float, pan: float) -> np.ndarray:
    """The sound of the notes, as rows of left and right."""
    with tempfile.TemporaryDirectory() as folder:
        midi, sound = Path(folder, "part.mid"), Path(folder, "part.raw")
        _write(midi, instrument, notes, seconds, pan)
        subprocess.run(["fluidsynth", "-niq", "-R", "0", "-C", "0", "-g", "0.4", "-r", str(RATE),
                        "-o", "synth.midi-bank-select=mma", "-o", "synth.dynamic-sample-loading=1",
                        "-T", "raw", "-O", "float", "-F", sound, SOUND_FONT, midi],
                       check=True, capture_output=True)
        samples = np.fromfile(sound, np.float32).reshape(-1, 2)
    length = round(seconds * RATE)
    return np.pad(samples[:length], ((0, max(0, length - len(samples))), (0, 0)))


def _write(path: Path, instrument, notes, seconds: float, pan: float) -> None:
    """A tick of the file is a millisecond. Each preset of a kit has a channel of its own."""
    presets = sorted({place[:2] for place in instrument.kit.values()}) or [(instrument.bank, instrument.program)]
    channels = {preset: number + (number > 8) for number, preset in enumerate(presets)}  # 9 is for other drums
    events = []

    def at(time, order, kind, **values):
        events.append((round(time * 1000), order, mido.Message(kind, **values)))

    for (bank, program), channel in channels.items():
        for control, value in ((0, bank >> 7), (32, bank & 127), (MAIN_PAN, round(63.5 + 63.5 * pan))):
            at(0, 0, "control_change", channel=channel, control=control, value=value)
        at(0, 1, "program_change", channel=channel, program=program)
    for note in notes:
        place = instrument.kit[note.sound] if note.sound else (instrument.bank, instrument.program, note.pitch)
        bank, program, key = place
        channel = channels[bank, program]
        at(note.start, 4, "note_on", channel=channel, note=key, velocity=max(1, round(127 * note.force)))
        at(note.end, 2, "note_off", channel=channel, note=key)
        if instrument.breath:
            for time, force in _breath(note):
                at(time, 3, "control_change", channel=0, control=BREATH, value=max(1, round(127 * force)))

    track, now = mido.MidiTrack(), 0
    for time, _, message in sorted(events, key=lambda event: event[:2]):
        track.append(message.copy(time=time - now))
        now = time
    track.append(mido.MetaMessage("end_of_track", time=max(0, round(seconds * 1000) - now)))
    mido.MidiFile(type=0, ticks_per_beat=500, tracks=[track]).save(path)


def _breath(note):
    """A player leans into a long note and lets it go a little, on the way to its last loudness."""
    length = note.end - note.start
    swell = 0.07 * min(1.0, length / 1.5)
    steps = max(1, int(length / CURVE_STEP))
    for step in range(steps):
        share = step / steps
        lean = np.sin(np.pi * share ** 0.7) * 2 - 1
        yield note.start + share * length, min(1.0, note.force + (note.last_force - note.force) * share + swell * lean)
