"""Who can play: where each instrument is in the sound font, or what it is for our synthesiser, and its habits."""

from dataclasses import dataclass, field


@dataclass(frozen=True)
class Instrument:
    """An instrument of the sound font (bank and program), a kit of them, or a patch of synthesiser.py."""
    bank: int = 0
    program: int = 0
    low: int = 0  # the keys that sound natural
    high: int = 127
    pan: float = 0.0
    hall: float = -10.0  # share of the hall's sound in dB
    early: float = 0.0  # seconds that it starts ahead, since its sound takes time to rise
    looseness: float = 0.006  # spread of its timing in seconds
    breath: bool = False  # its loudness and colour follow controller 2 while a note lasts
    kit: dict[str, tuple[int, int, int]] = field(default_factory=dict)  # sound: bank, program, key
    patch: str = ""
    filters: str = ""  # of ffmpeg, for its own sound


def strings(bank, program, low, high, pan, **habits):
    return Instrument(bank, program, low, high, pan, hall=-7, **habits)


def wind(program, low, high, pan, bank=17, early=0.02, hall=-8, **habits):
    return Instrument(bank, program, low, high, pan, hall=hall, early=early, breath=True, **habits)


def synth(patch, pan=0.0, hall=-16, **habits):
    return Instrument(patch=patch, pan=pan, hall=hall, looseness=0.001, **habits)


POWER, ELECTRONIC, TR808, ORCHESTRA, SNARE, CYMBALS, TENOR = 16, 24, 25, 48, 56, 58, 96

BAND = {
    "kick": (128, POWER, 36), "snare": (128, POWER, 38), "rim": (128, POWER, 37), "hat": (128, POWER, 42),
    "foot": (128, POWER, 44), "ride": (128, POWER, 51), "crash": (128, POWER, 49), "crash2": (128, POWER, 57),
    "china": (128, POWER, 52), "tom1": (128, POWER, 50), "tom2": (128, POWER, 47), "tom3": (128, POWER, 45),
    "tom4": (128, POWER, 41), "shaker": (128, POWER, 82), "tambourine": (128, POWER, 54),
    "triangle": (128, POWER, 81), "conga": (128, POWER, 63), "tumba": (128, POWER, 64), "slap": (128, POWER, 62),
}
MACHINE = {
    "kick": (128, ELECTRONIC, 36), "snare": (128, ELECTRONIC, 40), "clap": (128, TR808, 39), "hat": (128, TR808, 42),
    "open": (128, TR808, 46), "rim": (128, TR808, 37), "ride": (128, ELECTRONIC, 51), "crash": (128, ELECTRONIC, 49),
    "tom1": (128, ELECTRONIC, 50), "tom2": (128, ELECTRONIC, 47), "tom3": (128, ELECTRONIC, 43),
    "conga": (128, TR808, 62), "conga2": (128, TR808, 64), "shaker": (128, TR808, 82), "cabasa": (128, TR808, 69),
}
FIELD = {
    "side": (128, ORCHESTRA, 38), "snare": (128, SNARE, 50), "rimshot": (128, SNARE, 52), "rim": (128, SNARE, 53),
    "stick": (128, SNARE, 55), "tenor1": (128, TENOR, 72), "tenor3": (128, TENOR, 48), "tenor4": (128, TENOR, 36),
}
WAR = {
    "taiko": (0, 116, 56), "high": (0, 116, 64), "deep": (0, 116, 45), "gran": (8, 116, 48), "tom1": (0, 117, 52),
    "tom2": (0, 117, 45), "rim": (128, POWER, 37), "log1": (128, ORCHESTRA, 76), "shaker": (128, ORCHESTRA, 70),
}
CRASHES = {"crash": (128, CYMBALS, 70), "choke": (128, CYMBALS, 79), "triangle": (128, ORCHESTRA, 81)}

INSTRUMENTS = {
    "violins": strings(21, 48, 55, 98, -0.45, breath=True, early=0.045),
    "violins 2": strings(26, 48, 55, 93, -0.2, breath=True, early=0.045),
    "violas": strings(31, 48, 48, 86, 0.15, breath=True, early=0.045),
    "celli": strings(41, 48, 36, 76, 0.35, breath=True, early=0.045),
    "basses": strings(51, 48, 28, 58, 0.45, breath=True, early=0.045),
    "short violins": strings(20, 48, 55, 96, -0.4, early=0.03),
    "short violas": strings(30, 48, 48, 84, 0.1, early=0.03),
    "short celli": strings(40, 48, 36, 72, 0.3, early=0.03),
    "short basses": strings(50, 48, 28, 55, 0.4, early=0.03),
    "tremolo violins": strings(21, 44, 55, 96, -0.4, breath=True, early=0.045),
    "tremolo violas": strings(31, 44, 48, 84, 0.1, breath=True, early=0.045),
    "tremolo celli": strings(41, 44, 36, 72, 0.3, breath=True, early=0.045),
    "pizzicato violins": strings(20, 45, 55, 93, -0.4),
    "pizzicato celli": strings(40, 45, 36, 69, 0.3),
    "pizzicato basses": strings(50, 45, 28, 55, 0.4),
    "solo cello": strings(17, 42, 36, 76, 0.1, breath=True, early=0.045),
    "harp": Instrument(0, 46, 28, 96, -0.4, hall=-7),
    "piccolo": wind(72, 74, 105, -0.1), "flute": wind(73, 59, 94, -0.1), "oboe": wind(68, 58, 88, 0.05),
    "english horn": wind(69, 52, 79, 0.1), "clarinet": wind(71, 50, 89, -0.05), "bassoon": wind(70, 34, 72, 0.15),
    "shakuhachi": wind(77, 55, 84, 0.05, hall=-5),
    "trumpets": wind(56, 54, 84, 0.1), "muted trumpet": wind(59, 54, 82, 0.1, filters="lowpass=f=2600"),
    "trombones": wind(57, 36, 72, 0.3),
    "horns": wind(60, 38, 77, -0.3, hall=-6), "tuba": wind(58, 26, 58, 0.35),
    "choir": wind(52, 43, 81, 0.0, hall=-5, early=0.05),
    "timpani": Instrument(0, 47, 36, 60, 0.05, hall=-7),
    "glockenspiel": Instrument(0, 9, 72, 108, -0.25, hall=-7), "celesta": Instrument(0, 8, 60, 108, -0.3, hall=-7),
    "vibraphone": Instrument(0, 11, 53, 89, -0.2, hall=-9), "marimba": Instrument(0, 12, 45, 96, 0.25, hall=-9),
    "xylophone": Instrument(0, 13, 65, 108, 0.2, hall=-9),
    "piano": Instrument(0, 0, 21, 108, -0.1, hall=-10), "tines": Instrument(0, 4, 36, 90, -0.15, hall=-11),
    "fretless bass": Instrument(0, 35, 28, 60, 0.0, hall=-22, looseness=0.004),
    "muted guitar": Instrument(0, 28, 40, 76, -0.5, hall=-16, looseness=0.004),
    "guitar": Instrument(0, 30, 38, 76, -0.6, hall=-16, looseness=0.005, filters="highpass=f=110,lowpass=f=5200"),
    "glass": Instrument(17, 92, 48, 96, hall=-7, early=0.05, breath=True, filters="lowpass=f=3000"),
    "band kit": Instrument(kit=BAND, hall=-15, looseness=0.003),
    "machine kit": Instrument(kit=MACHINE, hall=-18, looseness=0.001),
    "field drums": Instrument(kit=FIELD, hall=-10, looseness=0.004, pan=0.05),
    "war drums": Instrument(kit=WAR, hall=-7, looseness=0.006, filters="bass=g=-4:f=75,treble=g=9:f=1200"),
    "cymbals": Instrument(kit=CRASHES, hall=-8),
    "synth bass": synth("bass", hall=-40), "growl bass": synth("growl", hall=-34), "sub": synth("sub", hall=-40),
    "pluck": synth("pluck", hall=-11), "lead": synth("lead", hall=-11), "pad": synth("pad", hall=-10),
    "keys": synth("keys", hall=-12), "effects": synth("effects", hall=-8), "deep kick": synth("kick", hall=-30),
}
