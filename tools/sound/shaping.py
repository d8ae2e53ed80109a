"""What every sound is built from: noise in bands, tones that glide, envelopes, echoes. All are rows of samples.

Everything that loops is shaped in a circle: its end flows into its beginning.
"""

import numpy as np

RATE = 44100


def time(seconds: float) -> np.ndarray:
    return np.arange(round(seconds * RATE)) / RATE


def strike(seconds: float, decay: float, attack: float = 0.0005) -> np.ndarray:
    """Rises in `attack` and falls to a third in each `decay`."""
    at = time(seconds)
    return np.minimum(at / attack, 1) * np.exp(-np.maximum(at - attack, 0) / decay)


def curve(seconds: float, *points: tuple[float, float]) -> np.ndarray:
    """Straight lines through (second, value)."""
    moments, values = zip(*points)
    return np.interp(time(seconds), moments, values)


def equalise(sound: np.ndarray, *points: tuple[float, float]) -> np.ndarray:
    """Through (Hz, dB), in a circle, and without moving anything in time."""
    spectrum = np.fft.rfft(sound)
    pitches = np.fft.rfftfreq(len(sound), 1 / RATE)
    corners, levels = zip(*points)
    gains = np.interp(np.log2(np.maximum(pitches, 0.01)), np.log2(corners), levels)
    return np.fft.irfft(spectrum * 10 ** (gains / 20), len(sound))


def band(sound: np.ndarray, low: float, high: float, slope: float = 24) -> np.ndarray:
    """Keeps what lies between; beside it, each octave loses `slope` dB."""
    octaves = 5
    return equalise(sound, (low / 2**octaves, -slope * octaves), (low, 0), (high, 0),
                    (high * 2**octaves, -slope * octaves))


def noise(chance: np.random.Generator, seconds: float, low: float, high: float, slope: float = 24) -> np.ndarray:
    """Even over the band, and as loud as any other."""
    sound = band(chance.standard_normal(round(seconds * RATE)), low, high, slope)
    return sound / np.std(sound)


def tone(pitch, seconds: float, shape=np.sin, start: float = 0.0) -> np.ndarray:
    """`pitch` is Hz, or a curve of them."""
    steps = np.broadcast_to(pitch, round(seconds * RATE)) / RATE
    return shape(2 * np.pi * (np.cumsum(steps) + start))


def saw(angle: np.ndarray) -> np.ndarray:
    """Soft enough not to alias at low pitches."""
    return sum(np.sin(number * angle) / number for number in range(1, 24))


def drive(sound: np.ndarray, amount: float) -> np.ndarray:
    """Louder and rougher, as from a speaker that is pushed."""
    return np.tanh(sound / np.max(np.abs(sound)) * amount)


def mix(*layers: tuple[float, float, np.ndarray], seconds: float | None = None) -> np.ndarray:
    """Layers as (second, level, sound). They end with the last one, or where they are cut."""
    length = max(round(start * RATE) + len(sound) for start, _, sound in layers)
    whole = np.zeros(length if seconds is None else round(seconds * RATE))
    for start, level, sound in layers:
        first = round(start * RATE)
        part = sound[:max(len(whole) - first, 0)]
        whole[first:first + len(part)] += level * part
    return whole


def scatter(circle: np.ndarray, start: float, level: float, sound: np.ndarray) -> None:
    """Adds a sound to a loop; what hangs over its end is heard at its beginning."""
    places = (round(start * RATE) + np.arange(len(sound))) % len(circle)
    np.add.at(circle, places, level * sound)


def outdoors(chance: np.random.Generator, sound: np.ndarray, seconds: float, level: float, low: float = 90,
             high: float = 2500) -> np.ndarray:
    """Adds what hills and walls send back: a few slaps, then a roll in which high tones die first."""
    length = len(sound) + round(seconds * RATE)
    roll = np.zeros(round(seconds * RATE))
    for octave in range(4):
        top = high / 2**octave
        if top > low:
            fading = strike(seconds, seconds / 9 * 1.5**octave, 0.06)
            roll += noise(chance, seconds, max(top / 2, low), top) * fading
    for slap in np.sort(chance.uniform(0.04, 0.3 * seconds, 5)):
        roll[round(slap * RATE)] += 12 * np.exp(-4 * slap / seconds)
    size = 1 << (length - 1).bit_length()
    wet = np.fft.irfft(np.fft.rfft(sound, size) * np.fft.rfft(roll, size), size)[:length]
    dry = np.pad(sound, (0, length - len(sound)))
    return dry + level * wet * np.max(np.abs(sound)) / np.max(np.abs(wet))


def decaying(chance: np.random.Generator, seconds: float, *bands: tuple[float, float, float, float]) -> np.ndarray:
    """Noise whose bands die away one by one, as (low Hz, high Hz, level, decay)."""
    return sum(level * noise(chance, seconds, low, high) * strike(seconds, decay) for low, high, level, decay in bands)
