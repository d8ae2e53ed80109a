"""Our synthesiser. A tone is a sum of overtones, each as loud as the moving filter lets it be."""

from dataclasses import dataclass
from functools import lru_cache

import numpy as np

RATE = 44100
CONTROL = 64  # samples between two settings of the filter


@dataclass(frozen=True)
class Patch:
    detune: tuple[float, ...] = (0.0,)  # cents of each oscillator; they spread from left to right
    hollow: bool = False  # only odd overtones
    below: float = 0.0  # share of a sine an octave lower
    opened: float = 3000.0  # the filter in Hz as a hard note begins, ...
    closed: float = 600.0  # ... where it settles, ...
    closing: float = 0.2  # ... and the seconds between
    resonance: float = 0.0
    attack: float = 0.004
    decay: float = 0.0  # seconds in which a held note falls by two thirds; 0 holds it
    release: float = 0.06
    vibrato: float = 0.0  # cents
    drive: float = 0.0


PATCHES = {
    "bass": Patch((0, 7), below=0.5, opened=2600, closed=260, closing=0.11, resonance=1.2, decay=0.7, drive=1.0),
    "growl": Patch((-9, 0, 10), below=0.7, opened=3400, closed=700, closing=0.25, resonance=0.8, drive=2.5),
    "sub": Patch((0,), opened=130, closed=90, closing=0.3, attack=0.01, release=0.12, drive=0.8),
    "pluck": Patch((-6, 6), opened=5200, closed=300, closing=0.09, resonance=1.0, decay=0.22, release=0.25),
    "lead": Patch((-8, 0, 8), opened=5200, closed=2600, closing=0.5, attack=0.012, release=0.2, vibrato=9),
    "pad": Patch((-13, -6, 0, 6, 13), opened=1500, closed=900, closing=2.0, attack=0.45, release=0.9),
    "keys": Patch((-3, 3), hollow=True, opened=3800, closed=500, closing=0.35, decay=0.9, release=0.35),
}


def play(instrument, notes, seconds: float, pan: float) -> np.ndarray:
    """The sound of the notes, as rows of left and right."""
    mix = np.zeros((round((seconds + 8) * RATE), 2), np.float32)
    for note in notes:
        length = round(note.end - note.start, 2)
        if instrument.patch in PATCHES:
            sound = _tone(PATCHES[instrument.patch], note.pitch, length, round(note.force * 20) / 20)
        else:
            sound = _effect(note.sound or instrument.patch, length) * note.force
        start = round(note.start * RATE)
        mix[start:start + len(sound)] += sound[:len(mix) - start]
    return mix[:round(seconds * RATE)] * np.float32([min(1, 1 - pan), min(1, 1 + pan)])


@lru_cache(maxsize=400)
def _tone(patch: Patch, pitch: int, seconds: float, force: float) -> np.ndarray:
    frequency = 440 * 2 ** ((pitch - 69) / 12)
    time = np.arange(round((seconds + 4 * patch.release) * RATE)) / RATE
    control = time[::CONTROL]
    cutoff = patch.closed + (patch.opened * force - patch.closed) * np.exp(-control / patch.closing)
    cutoff = np.maximum(cutoff, frequency)

    cents = np.array(patch.detune)[:, None] + patch.vibrato * np.sin(2 * np.pi * 5.3 * time) * np.clip(time - 0.3, 0, 1)
    starts = np.random.default_rng(pitch).uniform(0, 2 * np.pi, (len(patch.detune), 1))
    phase = (starts + 2 * np.pi * frequency * np.cumsum(2 ** (cents / 1200), axis=1) / RATE).astype(np.float32)
    wave, turn = np.zeros_like(phase), 2 * np.cos(phase)
    before, overtone = np.zeros_like(phase), np.sin(phase)
    for number in range(1, int(min(16000, 6 * cutoff.max()) / frequency) + 1):
        if not (patch.hollow and number % 2 == 0):
            place = number * frequency / cutoff
            gain = (1 + patch.resonance * np.exp(-(3 * np.log2(place)) ** 2)) / np.sqrt(1 + place ** 6) / number
            wave += np.interp(time, control, gain).astype(np.float32) * overtone
        before, overtone = overtone, turn * overtone - before  # sin((n+1)x) from sin(nx) and sin((n-1)x)

    places = np.linspace(-0.7, 0.7, len(patch.detune)) if len(patch.detune) > 1 else np.zeros(1)
    sound = np.stack([wave.T @ np.sqrt((1 - places) / 2), wave.T @ np.sqrt((1 + places) / 2)], axis=1)
    sound += patch.below * np.sin(np.pi * frequency * time)[:, None]
    if patch.drive:
        sound = np.tanh(sound * patch.drive) / np.tanh(patch.drive)
    shape = np.minimum(1, time / patch.attack) * np.exp(-np.maximum(0, time - seconds) / patch.release)
    if patch.decay:
        shape *= np.exp(-time / patch.decay)
    shape *= np.clip((time[-1] - time) / 0.01, 0, 1)
    return (sound * (force * shape)[:, None]).astype(np.float32)


@lru_cache(maxsize=100)
def _effect(name: str, seconds: float) -> np.ndarray:
    """Sounds without a pitch; a riser ends with its note, all others begin with it."""
    if name == "kick":
        return _drop(0.45, 170, 47, 0.035, 0.16) + 0.25 * _noise(0.45, [(0, 6000), (0.45, 6000)], 0.004)
    if name == "boom":
        return 0.9 * _drop(4, 95, 31, 0.25, 1.1) + 0.5 * _noise(4, [(0, 900), (4, 90)], 0.5)
    if name == "fall":
        return _noise(seconds, [(0, 7000), (seconds, 250)], seconds / 3)
    if name == "riser":
        sound = _noise(seconds, [(0, 300), (seconds, 7500)], None)
        return sound * (np.linspace(0, 1, len(sound)) ** 2.2)[:, None].astype(np.float32)
    raise KeyError(f"No effect is called {name}")


def _drop(seconds: float, high: float, low: float, falling: float, fading: float) -> np.ndarray:
    """A tone that falls, like the skin of a huge drum."""
    time = np.arange(round(seconds * RATE)) / RATE
    phase = 2 * np.pi * np.cumsum(low + (high - low) * np.exp(-time / falling)) / RATE
    wave = np.sin(phase) * np.exp(-time / fading) * np.clip((seconds - time) / 0.05, 0, 1)
    return np.repeat(wave[:, None], 2, axis=1).astype(np.float32)


def _noise(seconds: float, course: list[tuple[float, float]], fading: float | None) -> np.ndarray:
    """Noise around a frequency that moves: bands an octave apart, faded into one another."""
    size = round(seconds * RATE)
    time = np.arange(size) / RATE
    centre = np.interp(time, *zip(*[(moment, np.log2(hertz)) for moment, hertz in course]))
    spectrum = np.fft.rfft(np.random.default_rng(7).standard_normal((size, 2)), axis=0)
    octave = np.log2(np.maximum(1, np.fft.rfftfreq(size, 1 / RATE)))
    sound = np.zeros((size, 2))
    for band in range(5, 14):
        filtered = np.fft.irfft(spectrum * np.exp(-(octave - band) ** 2)[:, None] / 2 ** ((band - 8) / 2), size, axis=0)
        sound += filtered * np.exp(-(centre - band) ** 2)[:, None] * 3
    if fading:
        sound *= np.exp(-time / fading)[:, None]
    return (sound * np.clip((seconds - time) / 0.01, 0, 1)[:, None]).astype(np.float32)
