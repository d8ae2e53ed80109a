"""The recipes of all effects that are heard once. Each gives another variant for each source of chance."""

import numpy as np

from shaping import band, curve, decaying, drive, equalise, mix, noise, outdoors, saw, strike, time, tone
from voices import growl


def shot(chance, weight=1.0):
    """One round from a rifle: the crack of the bullet, the blast at the muzzle, the bolt."""
    crack = noise(chance, 0.05, 1800, 12000) * strike(0.05, 0.0035 * weight, 0.0002)
    fall = curve(0.16, (0, 320), (0.02, 170 / weight), (0.16, 60))
    thump = tone(fall, 0.16) * strike(0.16, 0.028 * weight)
    body = decaying(chance, 0.22, (250, 900, 1, 0.03 * weight), (900, 2600, 0.9, 0.016 * weight),
                    (2600, 7000, 0.6, 0.008))
    bolt = band(tone(chance.uniform(2300, 3100), 0.03) + noise(chance, 0.03, 2500, 6000), 1800, 7000)
    return drive(mix((0, 1.1, crack), (0, 1.3, thump), (0, 0.9, body),
                     (chance.uniform(0.035, 0.05), 0.12, bolt * strike(0.03, 0.006))), 2.2)


def bullets(chance):
    """A burst of two to four rounds."""
    gap, weight = chance.uniform(0.075, 0.105), chance.uniform(0.85, 1.25)
    rounds = [(number * gap * chance.uniform(0.96, 1.04), chance.uniform(0.8, 1), shot(chance, weight))
              for number in range(chance.integers(2, 5))]
    return outdoors(chance, mix(*rounds), 0.7, 0.16, high=3200)


def cannon(chance):
    crack = noise(chance, 0.1, 900, 9000) * strike(0.1, 0.007, 0.0003)
    thump = tone(curve(0.7, (0, 210), (0.03, 95), (0.25, 48), (0.7, 34)), 0.7) * strike(0.7, 0.13, 0.001)
    body = decaying(chance, 0.8, (60, 220, 1.1, 0.14), (220, 800, 1.4, 0.1), (800, 3000, 1.1, 0.05))
    ring = sum(tone(pitch * chance.uniform(0.97, 1.03), 0.4) for pitch in (410, 655, 1130)) * strike(0.4, 0.05)
    blow = drive(mix((0, 1.2, crack), (0, 1.7, thump), (0, 1, body), (0.01, 0.1, ring)), 2.6)
    return outdoors(chance, blow, 1.5, 0.25, high=3000)


def rocket(chance, brightness=1.0, seconds=1.25):
    """It bursts out of the tube and hisses away."""
    pop = mix((0, 1, noise(chance, 0.08, 700, 7000) * strike(0.08, 0.008, 0.0003)),
              (0, 1.4, tone(curve(0.2, (0, 240), (0.2, 70)), 0.2) * strike(0.2, 0.04)))
    flight = curve(seconds, (0, 0.3), (0.06, 1), (0.35, 0.75), (seconds, 0))**1.5
    flutter = 1 + 0.35 * noise(chance, seconds, 18, 70)
    near = noise(chance, seconds, 700 * brightness, 4200 * brightness) * curve(seconds, (0, 1), (0.5, 0.35), (seconds, 0))
    far = noise(chance, seconds, 160, 900 * brightness)
    return outdoors(chance, mix((0, 1.3, drive(pop, 2)), (0.01, 0.28, flight * flutter * (near + far))), 0.6, 0.12)


def grenade(chance):
    """A hollow cough from the launcher."""
    pitch = chance.uniform(165, 205)
    tube = sum(level * tone(curve(0.3, (0, 1.25 * pitch * part), (0.04, pitch * part)), 0.3) * strike(0.3, 0.05 / part)
               for part, level in ((1, 1), (2.02, 0.5), (3.1, 0.25)))
    air = decaying(chance, 0.25, (300, 1200, 0.7, 0.03), (1200, 5000, 0.4, 0.012))
    return outdoors(chance, drive(mix((0, 1, tube), (0, 0.7, air)), 1.8), 0.5, 0.12)


def flame(chance):
    seconds = chance.uniform(1.2, 1.5)
    swell = curve(seconds, (0, 0.5), (0.05, 1), (0.6 * seconds, 0.8), (seconds, 0))
    roar = noise(chance, seconds, 90, 700) * (1 + 0.45 * noise(chance, seconds, 6, 22))
    hiss = noise(chance, seconds, 900, 5200) * (1 + 0.3 * noise(chance, seconds, 25, 90))
    spark = noise(chance, 0.02, 1500, 8000) * strike(0.02, 0.003)
    crackle = mix(*((start, chance.uniform(0.2, 1), spark) for start in chance.uniform(0, seconds - 0.1, 40)))
    return drive(mix((0, 0.5, roar * swell), (0, 0.22, hiss * swell), (0, 0.25, crackle), seconds=seconds), 1.6)


def bite(chance):
    """A snarl, and jaws that snap shut in it."""
    snarl = equalise(growl(chance, 0.34), (200, -8), (900, 4), (5000, 0))
    teeth = band(tone(chance.uniform(1500, 2100), 0.04) + noise(chance, 0.04, 1400, 6500), 1200, 7000) * strike(0.04, 0.006)
    jaw = tone(curve(0.12, (0, 330), (0.12, 120)), 0.12) * strike(0.12, 0.025)
    snap = drive(mix((0, 1, teeth), (0, 0.9, jaw)), 2)
    return mix((0, 0.5, snarl), (chance.uniform(0.1, 0.15), 1, snap))


def bomb_release(chance):
    """The shackles let go, and it whistles down: planes fly low."""
    seconds = 0.5
    fall = chance.uniform(0.94, 1.06) * curve(seconds, (0, 1750), (seconds, 1050))
    whistle = tone(fall, seconds) + 0.3 * tone(2.01 * fall, seconds) + 0.12 * noise(chance, seconds, 700, 2600)
    held = curve(seconds, (0, 0), (0.1, 0.5), (0.35, 1), (seconds, 0))
    return mix((0, 0.9, clank(chance, 340, 0.3)), (0.04, 0.6, clank(chance, 520, 0.2)), (0.04, 0.35, whistle * held))


def debris(chance, seconds, count):
    """Earth and splinters that come down again."""
    grains = []
    for start in chance.triangular(0.12, 0.35 * seconds, seconds - 0.1, count):
        pitch = np.exp(chance.uniform(np.log(500), np.log(5000)))
        grain = noise(chance, 0.05, pitch / 1.3, pitch * 1.3) * strike(0.05, chance.uniform(0.003, 0.012))
        grains.append((start, chance.uniform(0.2, 1), grain))
    return mix(*grains)


def explosion(chance, size=1.0):
    seconds = 1.2 + 0.9 * size
    crack = noise(chance, 0.12, 500, 8000) * strike(0.12, 0.012, 0.0004)
    boom = tone(curve(seconds, (0, 150), (0.05, 72 / size), (0.5, 38 / size), (seconds, 28)), seconds)
    body = decaying(chance, seconds, (40, 140, 1.3, 0.3 * size), (140, 500, 1.4, 0.22 * size),
                    (500, 1800, 1.2, 0.14 * size), (1800, 6000, 0.7, 0.07 * size))
    blast = drive(mix((0, 1.1, crack), (0, 1.6, boom * strike(seconds, 0.2 * size, 0.002)), (0, 0.9, body)), 2.8)
    return outdoors(chance, mix((0, 1, blast), (0, 0.09, debris(chance, seconds, round(50 * size)))), 1.3 * size, 0.22,
                    low=50, high=2600)


def bomb(chance):
    """The heaviest one, which rolls over the whole country."""
    return mix((0, 1, explosion(chance, 1.9)), (0.09, 0.6, explosion(chance, 1.5)))


def orbital_lance(chance):
    """A beam from the sky: it sears the air, and the ground bursts."""
    seconds = 1.7
    fall = curve(seconds, (0, 2600), (0.12, 900), (0.5, 310), (seconds, 70))
    beam = (tone(fall, seconds, saw) + tone(1.503 * fall, seconds, saw)) * tone(curve(seconds, (0, 95), (seconds, 31)), seconds)
    sear = noise(chance, seconds, 1500, 9000) * (1 + 0.6 * np.sign(tone(61, seconds)))
    held = curve(seconds, (0, 1), (0.7, 0.8), (seconds, 0))
    return mix((0, 0.35, drive(beam, 2) * held), (0, 0.09, sear * held), (0.16, 1, explosion(chance, 1.8)))


def thunder(chance):
    """The flash tears the air, and the sky rolls on."""
    seconds = 6.0
    tears = mix(*((start, chance.uniform(0.3, 1) * np.exp(-2 * start), noise(chance, 0.5, 350, 7000) * strike(0.5, 0.05, 0.002))
                  for start in (0, *np.sort(chance.uniform(0.02, 0.7, 8)))))
    roll = np.zeros(len(time(seconds)))
    for start in (0, *np.sort(chance.uniform(0.1, 3.4, 14))):
        force = chance.uniform(0.4, 1) * np.exp(-start / 2.4)
        clap = decaying(chance, 2.6, (30, 80, 1, 0.7), (80, 220, 1.1, 0.45), (220, 700, 0.9, 0.28), (700, 2000, 0.4, 0.16))
        clap *= np.minimum(time(2.6) / 0.16, 1) if start else 1
        roll += mix((start, force, clap), seconds=seconds)
    return mix((0, chance.uniform(0.3, 0.8), tears), (0, 0.7, roll)) * curve(seconds, (0, 1), (4.6, 0.8), (seconds, 0))


def bell(pitch, seconds, decay):
    parts = ((1, 1), (2.01, 0.6), (2.76, 0.45), (5.4, 0.25), (8.9, 0.12))
    return sum(level * tone(pitch * part, seconds) * strike(seconds, decay / part**0.6) for part, level in parts)


def clank(chance, pitch, seconds=0.25):
    """Metal on metal."""
    parts = pitch * np.array([1, 1.47, 2.09, 2.56, 3.39, 4.08]) * chance.uniform(0.98, 1.02, 6)
    ring = sum(tone(part, seconds) * strike(seconds, 0.09 * (pitch / part)**0.5) for part in parts) / 6
    return ring + 0.3 * noise(chance, seconds, 1500, 9000) * strike(seconds, 0.006)


def horn(pitch, seconds):
    """A bugle: each note is blown open and closes again."""
    brass = tone(pitch * curve(seconds, (0, 0.97), (0.03, 1), (seconds, 1)), seconds, saw)
    bright = equalise(brass, (200, -10), (500, 0), (1600, 2), (3000, -9), (9000, -36))
    soft = equalise(brass, (200, -6), (500, 0), (1200, -10), (4000, -40))
    blown = curve(seconds, (0, 0), (0.025, 1), (0.09, 0.75), (0.7 * seconds, 0.6), (seconds, 0))
    return (blown * bright + (1 - blown) * soft) * np.minimum(1, 4 * blown)


def promotion(chance):
    """Three notes of a bugle, and a beat of the drum."""
    call = mix((0, 0.8, horn(523, 0.13)), (0.11, 0.9, horn(659, 0.13)), (0.22, 1, horn(784, 0.5)))
    drum = tone(curve(0.25, (0, 190), (0.25, 90)), 0.25) + 0.5 * noise(chance, 0.25, 900, 5000)
    return outdoors(chance, mix((0, 1, call), (0.22, 0.5, drum * strike(0.25, 0.04))), 0.8, 0.2, low=250)


def crate_pickup(chance):
    """A latch springs open, and it was worth it."""
    notes = mix(*((0.09 * number, 0.5, bell(pitch, 0.7, 0.2)) for number, pitch in enumerate((523, 659, 784, 1047))))
    return mix((0, 1, clank(chance, 620)), (0.07, 0.6, clank(chance, 480)), (0.12, 0.45, notes))


def repair_building(chance):
    """A ratchet, and a torch that flares up."""
    ratchet = mix(*((0.055 * number, 0.7, clank(chance, 1350, 0.06)) for number in range(7)))
    torch = noise(chance, 0.6, 1800, 9000) * np.maximum(noise(chance, 0.6, 15, 60), 0) * strike(0.6, 0.3, 0.03)
    buzz = np.tanh(4 * tone(100, 0.6, saw)) * strike(0.6, 0.3, 0.03)
    return mix((0, 1, ratchet), (0.36, 0.35, torch), (0.36, 0.12, buzz), (0.95, 0.9, clank(chance, 520, 0.4)))


def cash_register(chance):
    drawer = decaying(chance, 0.2, (200, 900, 0.8, 0.03), (900, 4000, 0.5, 0.015))
    coins = mix(*((start, chance.uniform(0.3, 0.8), bell(chance.uniform(3200, 5200), 0.2, 0.04))
                  for start in np.sort(chance.uniform(0.1, 0.4, 6))))
    return mix((0, 0.8, drawer), (0.05, 0.6, bell(1568, 0.9, 0.25)), (0.05, 0.6, bell(2093, 0.9, 0.25)), (0, 0.3, coins))


def klaxon(chance):
    """Two calls of a horn over the whole base."""
    pitch = curve(0.85, (0, 290), (0.12, 415), (0.7, 415), (0.85, 330))
    call = np.tanh(1.5 * tone(pitch, 0.85, saw) + 1.2 * tone(1.498 * pitch, 0.85, saw))
    call *= curve(0.85, (0, 0.2), (0.03, 1), (0.75, 1), (0.85, 0))
    horn = equalise(mix((0, 1, call), (1.0, 1, call)), (100, -30), (350, 0), (1400, 3), (3500, -4), (12000, -40))
    return outdoors(chance, horn, 1.1, 0.25, low=200, high=3000)


def ui_click(chance):
    tick = noise(chance, 0.03, 2500, 9000) * strike(0.03, 0.0015, 0.0002)
    return mix((0, 0.5, tick), (0, 0.8, tone(curve(0.05, (0, 1900), (0.05, 1250)), 0.05) * strike(0.05, 0.009)))


def ui_place(chance):
    """A heavy plate sets down, and locks."""
    thud = drive(tone(curve(0.3, (0, 190), (0.05, 82), (0.3, 55)), 0.3) * strike(0.3, 0.07), 1.8)
    dust = decaying(chance, 0.3, (200, 900, 0.5, 0.04), (900, 3500, 0.3, 0.02))
    return mix((0, 1, thud), (0, 0.5, dust), (0.11, 0.3, clank(chance, 900, 0.2)), (0.17, 0.25, bell(880, 0.3, 0.07)))


def ui_denied(chance):
    buzz = equalise(np.tanh(2 * tone(155, 0.11, saw) + tone(163, 0.11, saw)), (80, -12), (200, 0), (1800, 0), (7000, -30))
    buzz *= curve(0.11, (0, 0), (0.003, 1), (0.09, 1), (0.11, 0))
    return mix((0, 1, buzz), (0.14, 0.9, buzz))


RECIPES = {
    "Bullets": bullets,
    "Cannon": cannon,
    "Rockets": rocket,
    "AARockets": lambda chance: rocket(chance, brightness=1.7, seconds=1.0),
    "Grenade": grenade,
    "Flame": flame,
    "Bite": bite,
    "BombRelease": bomb_release,
    "Bomb": bomb,
    "OrbitalLance": orbital_lance,
    "Explosion": lambda chance: explosion(chance, chance.uniform(0.8, 1.2)),
    "Thunder": thunder,
    "Promotion": promotion,
    "CratePickup": crate_pickup,
    "RepairBuilding": repair_building,
    "CashRegister": cash_register,
    "KlaxonAlarm": klaxon,
    "UiClick": ui_click,
    "UiPlace": ui_place,
    "UiDenied": ui_denied,
}
