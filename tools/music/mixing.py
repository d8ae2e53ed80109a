"""Brings the parts into balance, puts them into a hall and masters the whole with ffmpeg."""

import re
import subprocess
from pathlib import Path

import numpy as np

import sampler
import synthesiser
from score import Score, perform

RATE = 44100
REFERENCE = -24.0  # LUFS of a part whose level is 0
WORKING = -16.0  # LUFS at which the two compressors below are set
LOUDNESS = -12.5  # of the finished track: the game plays music at a quarter of it
TAIL = 5.0  # seconds in which the last notes ring out
MASTER = "highpass=f=28,equalizer=f=320:t=q:w=0.8:g=-1.5,treble=g=3:f=5000"
RIDE = "acompressor=threshold=-26dB:ratio=1.7:attack=400:release=2500:knee=8"  # a hand on the fader
GLUE = "acompressor=threshold=-20dB:ratio=1.8:attack=25:release=220:knee=6"
CEILING = "alimiter=limit=-1.5dB:attack=4:release=60:level=0:latency=1"


def mix(score: Score) -> np.ndarray:
    """The finished sound of a score, as rows of left and right."""
    seconds = score.seconds(score.beats()) + TAIL
    dry = np.zeros((round(seconds * RATE), 2), np.float32)
    wet = np.zeros_like(dry)
    pump = _pump(score, len(dry))
    for part in score.parts:
        if not part.notes:
            raise ValueError(f"{part.name} has nothing to play")
        player = synthesiser if part.instrument.patch else sampler
        sound = player.play(part.instrument, perform(score, part), seconds, part.pan)
        if part.instrument.filters:
            sound = through(sound, part.instrument.filters)
        sound *= _gain(REFERENCE + part.level - loudness(sound))
        if part.ducks:
            sound *= pump[:, None]
        dry += sound
        wet += sound * _gain(part.hall)
    return master(dry + hall(through(wet, "highpass=f=180")))


def master(sound: np.ndarray) -> np.ndarray:
    sound = through(sound, MASTER)
    for treatment, level in ((RIDE, WORKING), (GLUE, WORKING), (CEILING, LOUDNESS)):
        sound = through(sound * _gain(level - loudness(sound)), treatment)
    fade = round(1.5 * RATE)
    sound[-fade:] *= np.linspace(1, 0, fade, dtype=np.float32)[:, None] ** 2
    return sound


def hall(sound: np.ndarray, seconds: float = 2.3, before: float = 0.022) -> np.ndarray:
    """The answer of a large hall: noise that fades, its treble first, and is different on each side."""
    time = np.arange(round(seconds * RATE)) / RATE
    answer = np.zeros((len(time), 2))
    chance = np.random.default_rng(3)
    for low, high, fading in ((90, 500, 0.36), (500, 2500, 0.32), (2500, 9000, 0.17)):
        spectrum = np.fft.rfft(chance.standard_normal((len(time), 2)), axis=0)
        frequency = np.fft.rfftfreq(len(time), 1 / RATE)
        spectrum[(frequency < low) | (frequency >= high)] = 0
        answer += np.fft.irfft(spectrum, len(time), axis=0) * np.exp(-time / fading)[:, None]
    answer = np.pad(answer * np.minimum(1, time / 0.012)[:, None], ((round(before * RATE), 0), (0, 0)))
    answer /= np.sqrt((answer ** 2).sum(axis=0))
    size = 1 << (len(sound) + len(answer)).bit_length()
    folded = np.fft.irfft(np.fft.rfft(sound, size, axis=0) * np.fft.rfft(answer, size, axis=0), size, axis=0)
    return folded[:len(sound)].astype(np.float32)


def loudness(sound: np.ndarray) -> float:
    """Integrated loudness in LUFS after EBU R128."""
    told = _ffmpeg(sound, "-af", "ebur128=framelog=verbose", "-f", "null", "-").stderr.decode()
    return float(re.findall(r"I:\s+(-?[\d.]+) LUFS", told)[-1])


def through(sound: np.ndarray, filters: str) -> np.ndarray:
    """The sound after ffmpeg's filters, as long as before."""
    told = _ffmpeg(sound, "-af", filters, "-f", "f32le", "-").stdout
    result = np.frombuffer(told, np.float32).reshape(-1, 2)[:len(sound)].copy()
    return np.pad(result, ((0, len(sound) - len(result)), (0, 0)))


def write(sound: np.ndarray, path: Path, title: str) -> None:
    path.parent.mkdir(parents=True, exist_ok=True)
    _ffmpeg(sound, "-c:a", "libvorbis", "-q:a", "4", "-metadata", f"title={title}", "-fflags", "+bitexact",
            "-flags:a", "+bitexact", "-y", str(path))


def _ffmpeg(sound: np.ndarray, *arguments: str) -> subprocess.CompletedProcess:
    source = ["-f", "f32le", "-ar", str(RATE), "-ac", "2", "-i", "-"]
    return subprocess.run(["ffmpeg", "-hide_banner", "-nostats", "-threads", "1", *source, *arguments],
                          input=np.ascontiguousarray(sound, np.float32).tobytes(), capture_output=True, check=True)


def _gain(decibels: float) -> np.float32:
    return np.float32(10 ** (decibels / 20))


def _pump(score: Score, size: int) -> np.ndarray:
    """What ducks falls by half at each kick and is back within a fifth of a second."""
    level = np.ones(size, np.float32)
    dip = (1 - 0.55 * np.exp(-np.arange(round(0.5 * RATE)) / (0.09 * RATE))).astype(np.float32)
    for part in score.parts:
        for note in perform(score, part) if part.instrument.patch == "kick" else []:
            start = round(note.start * RATE)
            stretch = level[start:start + len(dip)]
            np.minimum(stretch, dip[:len(stretch)], out=stretch)
    return level
