"""The recipes of all that goes on and on: engines and weather. Each is shaped in a circle, see shaping.py."""

import numpy as np

from effects import bell, clank, debris
from shaping import RATE, band, equalise, noise, scatter, strike, time, tone


def sway(chance, seconds, slowest, fastest):
    """Swells and sinks around 1, and never ends."""
    return np.exp(0.4 * np.tanh(noise(chance, seconds, slowest, fastest, slope=48)))


def train(seconds, rate, pulse, chance, spread=0.0, levels=(1,)):
    """The same pulse again and again, `rate` times a second: a whole number of them."""
    circle = np.zeros(round(seconds * RATE))
    count = round(seconds * rate)
    for number in range(count):
        start = (number + spread * chance.standard_normal()) * seconds / count
        scatter(circle, start, levels[number % len(levels)] * (1 + 0.5 * spread * chance.standard_normal()), pulse)
    return circle


def tank(chance):
    """A large diesel at work, with the chains under it."""
    seconds = 6.0
    stroke = tone(62, 0.09) * strike(0.09, 0.02, 0.002) + 0.5 * noise(chance, 0.09, 120, 900) * strike(0.09, 0.012, 0.001)
    engine = train(seconds, 34, stroke, chance, 0.03, (1, 0.72, 0.86, 0.66, 0.95, 0.7))
    whine = equalise(noise(chance, seconds, 780, 830, slope=60), (100, 0), (12000, 0))
    chains = train(seconds, 11, clank(chance, 410, 0.12), chance, 0.12, (1, 0.6, 0.8))
    sound = 1.2 * engine / np.std(engine) + 0.05 * whine + 0.45 * band(chains / np.std(chains), 300, 4500)
    return equalise(sound + 0.35 * noise(chance, seconds, 50, 300), (25, -20), (50, 0), (500, -3), (4000, -14))


def helicopter(chance):
    """Two blades beat the air; the turbine sings above."""
    seconds = 5.0
    beat = tone(np.linspace(95, 48, round(0.1 * RATE)), 0.1) * strike(0.1, 0.022, 0.004)
    beat += 0.7 * noise(chance, 0.1, 200, 1500) * strike(0.1, 0.014, 0.004)
    rotor = train(seconds, 12, beat, chance, 0.01, (1, 0.85))
    turbine = tone(1180, seconds) + 0.5 * tone(2360, seconds) + 0.3 * tone(1770, seconds)
    wash = noise(chance, seconds, 250, 3000) * (0.6 + 0.4 * tone(12, seconds))
    return rotor / np.std(rotor) + 0.05 * turbine + 0.3 * wash


def jet(chance):
    seconds = 6.0
    roar = noise(chance, seconds, 80, 900) * sway(chance, seconds, 2, 9)
    hiss = noise(chance, seconds, 1200, 6000) * sway(chance, seconds, 1, 4)
    whine = tone(2150, seconds) + 0.6 * tone(3235, seconds) + 0.4 * tone(2155, seconds)
    return roar + 0.35 * hiss + 0.09 * whine


def harvester_drill(chance):
    """Teeth grind through crystal, and pieces fall into the hold."""
    seconds = 5.0
    motor = train(seconds, 56, noise(chance, 0.03, 90, 1600) * strike(0.03, 0.006), chance, 0.02, (1, 0.6, 0.75, 0.65))
    grind = noise(chance, seconds, 500, 3800) * np.maximum(noise(chance, seconds, 14, 45), 0)
    pieces = np.zeros(len(motor))
    for start in chance.uniform(0, seconds, 26):
        scatter(pieces, start, chance.uniform(0.3, 1), bell(chance.uniform(1500, 3900), 0.25, 0.05))
    scatter(pieces, 0, 0.8, debris(chance, seconds, 70))
    return motor / np.std(motor) + 0.4 * grind + 0.25 * pieces / np.std(pieces)


def rain(chance):
    seconds = 12.0
    drops = np.zeros(round(seconds * RATE))
    for start in chance.uniform(0, seconds, 2600):
        pitch = np.exp(chance.uniform(np.log(900), np.log(6500)))
        length = round(0.012 * RATE)
        drop = np.sin(2 * np.pi * pitch * np.arange(length) / RATE) * np.exp(-np.arange(length) / (0.0022 * RATE))
        scatter(drops, start, chance.exponential(0.5), drop)
    bed = noise(chance, seconds, 700, 7000, slope=9) * sway(chance, seconds, 0.15, 0.8)**0.5
    return bed + 0.5 * drops / np.std(drops) + 0.25 * noise(chance, seconds, 120, 500)


def gusts(chance, seconds, layers):
    """Air in bands that swell one by one, as (low Hz, high Hz, level)."""
    return sum(level * noise(chance, seconds, low, high, slope=14) * sway(chance, seconds, 0.08, 0.5)**2
               for low, high, level in layers)


def wind(chance):
    return gusts(chance, 16.0, ((90, 260, 1), (240, 520, 0.8), (480, 900, 0.35), (1000, 3000, 0.1)))


def snow(chance):
    """A thin wind that whistles, and ice grains that brush by."""
    seconds = 16.0
    air = gusts(chance, seconds, ((150, 350, 0.8), (400, 800, 0.6), (900, 1100, 0.3), (1400, 1600, 0.2)))
    return air + 0.12 * noise(chance, seconds, 3500, 9000) * sway(chance, seconds, 0.1, 1.5)**2


def night(chance):
    """Crickets near and far, and hardly any wind."""
    seconds = 12.0
    circle = 0.35 * gusts(chance, seconds, ((100, 300, 1), (300, 700, 0.3)))
    for _ in range(7):
        pitch, level = chance.uniform(3600, 4900), chance.uniform(0.05, 0.35)
        chirp = np.concatenate([tone(pitch, 0.022) * np.sin(np.pi * time(0.022) / 0.022), np.zeros(round(0.016 * RATE))])
        song = np.tile(chirp, chance.integers(3, 6))
        count = chance.integers(9, 17)
        for number in range(count):
            scatter(circle, (number + chance.uniform(-0.06, 0.06)) * seconds / count, level, song)
    return circle


def crystals(chance):
    """Glass that hums by itself; each tone swells and fades at its own pace."""
    seconds = 12.0
    at = time(seconds)
    circle = np.zeros(len(at))
    for pitch in (220, 330, 440, 660, 880, 990, 1320, 1760, 2640):
        for shift in (-1, 0, 1):
            whole = round((pitch + 0.4 * shift) * seconds) / seconds
            swell = 0.5 + 0.5 * np.sin(2 * np.pi * (chance.integers(1, 5) * at / seconds + chance.uniform()))
            circle += (220 / pitch)**0.6 * swell * np.sin(2 * np.pi * (whole * at + chance.uniform()))
    for start in chance.uniform(0, seconds, 14):
        scatter(circle, start, 0.25, bell(chance.choice((1760, 2217, 2640, 3520)), 1.5, 0.35))
    return circle


RECIPES = {
    "Tank": tank,
    "Helicopter": helicopter,
    "Jet": jet,
    "HarvesterDrill": harvester_drill,
    "Rain": rain,
    "Snow": snow,
    "Night": night,
    "Wind": wind,
    "Crystals": crystals,
}
