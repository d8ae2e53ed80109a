"""Brings sounds to one loudness, writes them as Ogg Vorbis, and measures what came out."""

import subprocess
from pathlib import Path

import numpy as np

from shaping import RATE

CEILING = 0.8  # peaks; the encoder adds a little
BLOCK = 0.4  # seconds, as EBU R 128 measures


def weigh(sound: np.ndarray) -> np.ndarray:
    """As loud as the ear finds each pitch: the two filters of ITU-R BS.1770."""
    turn = np.exp(-2j * np.pi * np.fft.rfftfreq(len(sound), 1 / RATE) / 48000)
    shelf = (1.53512485958697 - 2.69169618940638 * turn + 1.19839281085285 * turn**2) / \
            (1 - 1.69065929318241 * turn + 0.73248077421585 * turn**2)
    lows = (1 - 2 * turn + turn**2) / (1 - 1.99004745483398 * turn + 0.99007225036621 * turn**2)
    return np.fft.irfft(np.fft.rfft(sound) * shelf * lows, len(sound))


def loudness(sound: np.ndarray) -> float:
    """LUFS of the loudest moment."""
    block = round(BLOCK * RATE)
    power = np.cumsum(np.pad(weigh(np.pad(sound, (0, block)))**2, (1, 0)))
    return -0.691 + 10 * np.log10(np.max(power[block:] - power[:-block]) / block + 1e-12)


def limit(sound: np.ndarray) -> np.ndarray:
    """Turns down around each peak, so that none is cut."""
    reach = round(0.002 * RATE)
    gains = np.minimum(1, CEILING / np.maximum(np.abs(sound), 1e-9))
    for width in (reach, reach):
        gains = np.lib.stride_tricks.sliding_window_view(np.pad(gains, width, mode="wrap"), 2 * width + 1).min(axis=1)
    smooth = np.pad(gains, reach, mode="wrap")
    smooth = np.convolve(smooth, np.ones(2 * reach + 1) / (2 * reach + 1), mode="valid")
    return sound * np.minimum(smooth, gains + 1e-3)


def level(sound: np.ndarray, goal: float) -> np.ndarray:
    """As loud as the others of its kind, and never beyond the ceiling."""
    for _ in range(6):
        sound = limit(sound * 10**((goal - loudness(sound)) / 20))
    return sound


def trim(sound: np.ndarray) -> np.ndarray:
    """Starts with the sound itself, and ends when nobody hears it any more."""
    heard = np.flatnonzero(np.abs(sound) > 0.004 * np.max(np.abs(sound)))
    sound = sound[heard[0]:heard[-1] + 1].copy()
    ending = round(0.01 * RATE)
    sound[-ending:] *= np.linspace(1, 0, ending)
    return sound


def write(sound: np.ndarray, path: Path, quality: float) -> None:
    path.parent.mkdir(parents=True, exist_ok=True)
    samples = np.round(sound * 32767).astype("<i2").tobytes()
    subprocess.run(["oggenc", "-Q", "-r", "-B16", "-C1", f"-R{RATE}", "-s1", f"-q{quality}", "-o", path, "-"],
                   input=samples, check=True)


def read(path: Path) -> np.ndarray:
    samples = subprocess.run(["ffmpeg", "-v", "error", "-i", path, "-f", "s16le", "-ar", str(RATE), "-"],
                             capture_output=True, check=True).stdout
    return np.frombuffer(samples, "<i2") / 32768
