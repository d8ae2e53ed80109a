"""Gives the lines of the game their speakers, and the radio or computer that they come from. Dogs bark themselves."""

import subprocess
from dataclasses import dataclass

import numpy as np

import lines
import shaping
from shaping import RATE


@dataclass(frozen=True)
class Speaker:
    voice: str  # of flite
    pitch: int = 0  # cents
    pace: float = 0.92  # above 1 is slower


STATION = "highpass 140 equalizer 250 1q -3 equalizer 3000 1q 5 compand 0.005,0.1 6:-60,-40,-25,-14,0,-6 " \
          "chorus 0.8 0.9 22 0.22 0.3 1.5 -t reverb 14 60 25"
BUNKER = "highpass 110 equalizer 2600 1q 5 overdrive 3 5 compand 0.005,0.1 6:-60,-40,-25,-14,0,-6 " \
         "flanger 0 1.5 -30 60 0.3 reverb 20 70 30"
RADIO = "highpass 380 lowpass 3300 equalizer 1900 1q 5 compand 0.005,0.08 6:-55,-38,-24,-11,0,-5 overdrive 5 8 " \
        "highpass 300 lowpass 3600"
CHEAP_RADIO = "highpass 400 lowpass 3200 equalizer 2200 1q 6 compand 0.005,0.08 6:-55,-38,-24,-11,0,-5 overdrive 6 14 " \
              "highpass 320 lowpass 3600"

HEADQUARTERS = {"vanguard": ([Speaker("slt", -40, 1.05)], STATION), "syndicate": ([Speaker("rms", -220, 1.0)], BUNKER)}
TROOPS = {
    "vanguard": (RADIO, {
        "Infantry": [Speaker("rms", 60), Speaker("awb", 40), Speaker("slt", 30), Speaker("rms", -130)],
        "Vehicle": [Speaker("rms", -60), Speaker("slt", -90), Speaker("awb", -120), Speaker("rms", 130)],
        "Engineer": [Speaker("awb", 120)],
        "Medic": [Speaker("slt", 30, 1.02)],
    }),
    "syndicate": (CHEAP_RADIO, {
        "Infantry": [Speaker("awb", -150, 0.98), Speaker("rms", -200), Speaker("slt", -160, 0.98), Speaker("rms", -40)],
        "Vehicle": [Speaker("rms", -240, 0.98), Speaker("awb", -200, 0.98), Speaker("rms", -120), Speaker("slt", -200, 0.98)],
        "Engineer": [Speaker("rms", 200, 0.78)],
        "Medic": [Speaker("slt", -120, 1.02)],
    }),
}


def speak(side: str, cue: str, number: int) -> np.ndarray:
    if cue in DOGS:
        return DOGS[cue](np.random.default_rng([7, len(cue), number]))
    text = LINES[side][cue][number]
    radio, troops = TROOPS[side]
    for who, speakers in troops.items():
        if cue.endswith(who):
            return transmit(say(text, speakers[number % len(speakers)], radio), number)
    speakers, station = HEADQUARTERS[side]
    return say(text, speakers[0], station)


def say(text: str, speaker: Speaker, effects: str) -> np.ndarray:
    speech = subprocess.run(["flite", "-voice", speaker.voice, "--setf", f"duration_stretch={speaker.pace}", "-t", text,
                             "-o", "/dev/stdout"], capture_output=True, check=True).stdout
    # flite can't know the length when it begins to write: it is whatever comes.
    shaped = subprocess.run(["sox", "-t", "raw", "-r", "16000", "-e", "signed", "-b", "16", "-c", "1", "-", "-t", "raw",
                             "-r", str(RATE), "-", "silence", "1", "0.01", "1%", "reverse", "silence", "1", "0.01", "1%",
                             "reverse", "gain", "-n", "-6", "pitch", str(speaker.pitch), *effects.split(), "rate"],
                            input=speech[44:], capture_output=True, check=True).stdout
    return np.frombuffer(shaped, "<i2") / 32768


def transmit(speech: np.ndarray, number: int) -> np.ndarray:
    """The radio opens with a click, hisses while it is open, and closes."""
    chance = np.random.default_rng(number)
    opening, closing = round(0.035 * RATE), round(0.07 * RATE)
    hiss = 0.012 * shaping.noise(chance, (opening + len(speech) + closing) / RATE, 1400, 5000)
    hiss[:opening] *= 6
    hiss[-closing:] *= 8 * np.linspace(1, 0.3, closing)
    loudest = np.max(np.abs(speech))
    return hiss * loudest + np.pad(speech, (opening, closing))


def bark(chance, deep=1.0):
    """A throat that opens and closes: the pitch jumps up and falls, and breath comes with it."""
    seconds = chance.uniform(0.14, 0.2)
    pitch = shaping.curve(seconds, (0, 260), (0.03, 480), (0.08, 430), (seconds, 210)) * chance.uniform(0.92, 1.08) * deep
    throat = shaping.tone(pitch * (1 + 0.04 * shaping.noise(chance, seconds, 60, 200)), seconds, shaping.saw)
    breath = shaping.noise(chance, seconds, 500, 5000)
    voice = shaping.equalise(throat + 0.5 * breath, (80, -30), (350, -8), (650 * deep, 4), (1000, 0), (1500 * deep, 5),
                             (2100, -6), (3200, -8), (9000, -34))
    held = shaping.curve(seconds, (0, 0), (0.012, 1), (0.07, 0.9), (seconds, 0))
    return shaping.drive(voice * held, 1.6)


def growl(chance, seconds):
    pitch = 75 * (1 + 0.1 * shaping.noise(chance, seconds, 2, 12))
    rasp = shaping.tone(pitch, seconds, shaping.saw) * (1 + 0.6 * shaping.noise(chance, seconds, 20, 45))
    voice = shaping.equalise(rasp + 0.4 * shaping.noise(chance, seconds, 200, 3000), (60, -20), (300, 0), (800, 2),
                             (1500, -8), (6000, -34))
    return shaping.drive(voice, 1.3) * shaping.curve(seconds, (0, 0.2), (0.15, 1), (seconds, 0.5))


def barks(chance, count, pause):
    starts = np.cumsum([0] + [chance.uniform(0.85, 1.2) * pause for _ in range(count - 1)])
    return shaping.mix(*((start, chance.uniform(0.8, 1), bark(chance)) for start in starts))


DOGS = {
    "SelectDog": lambda chance: barks(chance, chance.integers(1, 3), 0.34),
    "OrderDog": lambda chance: barks(chance, 2, 0.27),
    "AttackDog": lambda chance: shaping.mix((0, 0.5, growl(chance, 0.55)), (0.45, 1, barks(chance, 3, 0.24))),
}
LINES = {"vanguard": lines.VANGUARD | {cue: [""] * 3 for cue in DOGS}, "syndicate": lines.SYNDICATE}
