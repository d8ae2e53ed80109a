"""The grid wakes up: patient arpeggios, a signal in threes, and strings above the machines."""

from score import Score

FILE, TITLE, MOOD = "PeaceTime_2", "Electro Warfare Pulse", "synthetic and tactical"

GRID = "Em | Em9 | Cmaj7 | Cmaj7 | G | Gmaj7 | D/F# | D/F#"
GRID_HIGH = "F#m | F#m9 | Dmaj7 | Dmaj7 | A | Amaj7 | E/G# | E/G#"
SIGNAL = """B4:3 E5:1 | F#5:1.5 G5 D5:1 | E5:3 B4:1 | C5:1.5 B4 G4:1 |
            B4:3 D5:1 | G5:1.5 F#5 D5:1 | A4:3 D5:1 | F#5:1.5 E5 D5:1"""
SKY = "Am7 | Bm7 | Cmaj7 | D | Am7 | Bm7 | C D | Esus4 E"
SKY_HIGH = "Bm7 | C#m7 | Dmaj7 | E | Bm7 | C#m7 | D E | F#m"
FLIGHT = """C5:2 E5:1 G5 | F#5:2 D5 | E5:2 G5:1 B5 | A5:3 -:1 |
            C6:3 A5:1 | B5:2 F#5 | G5:1 E5 F#5 A5 | B5:4"""
FLIGHT_BELOW = """A3:1 C4 E4:2 | D4:2 B3 | G3:1 B3 E4:2 | D4:1 C4 A3 F#3 |
                  E4:2 C4 | D4:1 B3 A3 F#3 | G3:2 A3 | B3:2 G#3"""

ARPEGGIO = "abcdbcdbcdbacbdb"
SLOW = "a..b..c.d..c..b."
BASS = "1.1.1.8.1.1.5.7."


def compose() -> Score:
    score = Score(bpm=114)
    kick = score.part("deep kick", -5)
    kit = score.part("machine kit", -7)
    bass = score.part("synth bass", -3)
    sub = score.part("sub", -12)
    pluck = score.part("pluck", -7, pan=-0.25, ducks=True)
    echo = score.part("pluck", -13, pan=0.5, hall=-5, ducks=True)
    pad = score.part("pad", -9, ducks=True)
    keys = score.part("keys", -5, pan=0.2)
    lead = score.part("lead", -3)
    violins = score.part("violins", -2)
    seconds = score.part("violins 2", -8)
    violas = score.part("violas", -7)
    celli = score.part("celli", -5)
    horns = score.part("horns", -6)
    effects = score.part("effects", -12)

    def arpeggio(section, loud, bars=None, pattern=ARPEGGIO, low="E4"):
        """The echo answers an octave higher, a little to the right."""
        section.figure(pluck, pattern, loud, low, bars, held=0.6)
        section.figure(echo, "...a.....c..b...", loud, low, bars, held=0.6, up=12)

    def beat(section, loud, bars=None):
        section.drums(kick, loud, bars, kick="X...X...X...X...")
        section.drums(kit, loud, bars, clap="....x.......x...", hat="..x...x...x...xo|..x...x...x.o.x.",
                      shaker="oxoxoxoxoxoxoxox")
        section.figure(bass, BASS, loud, "D2", bars, held=0.7)

    intro = score.section("Intro", GRID)
    intro.figure(pluck, SLOW, "p<mp", "E4", (1, 4), held=0.7)
    arpeggio(intro, "mp<mf", (5, 8))
    intro.sustain(pad, "p<mf", "G3", "B4", voices=4)
    intro.sustain(sub, "mp", "E1", "D#2", (5, 8), voices=1)
    intro.drums(kit, "p<mp", (5, 8), hat="..x...x...x...xo", rim="x..x..x...x..x..")
    intro.hit(effects, "riser", 7, 8, "mf")

    wake = score.section("Pulse", GRID)
    beat(wake, "mf")
    arpeggio(wake, "mf")
    wake.sustain(pad, "mf", "G3", "B4", voices=4)
    wake.play(celli, "E3:4 | G3 | E3 | G3 | D3 | B3 | A3 | F#3", "p<mf")
    wake.hit(effects, "boom", loud="mf")

    signal = score.section("A", GRID)
    beat(signal, "mf")
    arpeggio(signal, "mp", low="B3")
    signal.play(lead, SIGNAL, "mf")
    signal.sustain(pad, "mp", "G3", "B4", voices=4)
    signal.drums(kit, "mf", 8, snare="........x..x..xx", tom1="............xx..", tom3="..............xx")

    sky = score.section("B", SKY)
    beat(sky, "mf", (1, 6))
    sky.drums(kick, "mf", (7, 8), kick="X.......X.......|X...............")
    sky.figure(bass, "1-------1-------", "mf", "D2", (7, 8))
    sky.play(violins, FLIGHT, "mf<f")
    sky.play(celli, FLIGHT_BELOW, "mf<f")
    sky.sustain([violas, seconds], "mp<mf", "B3", "B4", voices=3)
    sky.sustain(pad, "mp", "G3", "B4", voices=4)
    sky.figure(pluck, "a.b.c.d.c.b.c.d.", "mp", "E4", held=0.6)

    still = score.section("Stillness", "Cmaj7 | Cmaj7 | Em | Em9 | Am7 | Am7 | Bsus4 | B")
    still.sustain(pad, "mp", "G3", "B4", voices=4)
    still.play(keys, "E5:3 B4:1 | C5:1.5 B4 G4:1 | B4:3 E5:1 | F#5:1.5 G5 D5:1 | C5:3 E5:1 | G5:1.5 E5 C5:1 | "
                     "E5:3 F#5:1 | D#5:4", "mf")
    still.sustain(sub, "mp", "E1", "D#2", voices=1)
    still.play(violas, "G4:4 | E4 | G4 | B4:2 G4 | A4:4 | C5:2 A4 | F#4:4 | F#4", "pp<mp")
    still.figure(pluck, SLOW, "p<mf", "E4", (5, 8), held=0.7)
    still.drums(kit, "p<mf", (5, 8), hat="..x...x...x...xo", conga="x..x..x....x..x.", conga2="..........x.....")

    build = score.section("Ascent", "C | D | E/D | C#7sus4 C#7")
    build.drums(kit, "mp<f", snare="x...x...x...x...|x...x...x...x...|x.x.x.x.x.x.x.x.|xxxxxxxx22222222")
    build.drums(kick, "mf", (1, 3), kick="X...X...X...X...")
    arpeggio(build, "mf<f")
    build.sustain(pad, "mf<f", "G3", "C#5", voices=4)
    build.play(violins, "G5:4 | A5 | B5 | B5:2 F5", "mp<f")
    build.play(horns, "E4:4 | F#4 | G#4 | F#4:2 F4", "mp<f")
    build.hit(effects, "riser", 1, 16, "f")

    high = score.section("A, a tone higher", GRID_HIGH + " | " + GRID_HIGH)
    beat(high, "f")
    arpeggio(high, "mf", low="C#4")
    high.play(lead, SIGNAL, "f", up=2)
    high.play(lead, SIGNAL, "f", bar=9, up=2)
    high.play(violins, "C#6:4 | A5 | F#5 | A5 | E5:2 A5 | C#6:4 | B5 | G#5", "mf<f", bar=9)
    high.play(horns, "F#4:3 A4:1 | C#5:4 | A4:3 F#4:1 | D4:4 | E4:3 A4:1 | C#5:4 | B4:3 G#4:1 | E4:4", "mf<f", bar=9)
    high.sustain([celli, violas, seconds], "p<mf", "E3", "B4", (1, 16), voices=4)
    high.sustain(pad, "mf", "A3", "C#5", voices=4)
    high.drums(kit, "f", 8, snare="....x...x..x..xx", tom1="........xx......", tom2="..........xx....")
    high.drums(kit, "f", (9, 16), open="..x...x...x...x.")
    high.hit(kit, "crash")
    high.hit(kit, "crash", 9)
    high.hit(effects, "boom")

    summit = score.section("B, climax", SKY_HIGH)
    beat(summit, "f", (1, 7))
    summit.play(violins, FLIGHT.replace("B5:4", "G5:4"), "f", up=2)
    summit.play(lead,
                "D5:2 F#5:1 A5 | G#5:2 E5 | F#5:2 A5:1 C#6 | B5:3 -:1 | D6:3 B5:1 | C#6:2 G#5 | A5:1 F#5 G#5 B5 | A5:4",
                "f")
    summit.play(celli, FLIGHT_BELOW.replace("B3:2 G#3", "E3:4"), "f", up=2)
    summit.sustain([violas, seconds, horns], "mf<f", "B3", "E5", voices=3)
    summit.sustain(pad, "mf", "A3", "C#5", voices=4)
    arpeggio(summit, "mf", low="C#4")
    summit.hit(kit, "crash")

    outro = score.section("Ending", "F#m | F#m9 | Dmaj7 | Dmaj7 | F#m9 | F#m9", last_bpm=104)
    outro.figure(pluck, ARPEGGIO, "mf>mp", "C#4", (1, 3), held=0.6)
    outro.figure(pluck, SLOW, "mp>p", "C#4", (4, 5), held=0.7)
    outro.figure(echo, "...a.....c..b...", "mp>p", "C#4", (1, 5), held=0.6, up=12)
    outro.play(keys, "C#5:3 F#5:1 | G#5:1.5 A5 E5:1 | F#5:3 C#5:1 | D5:1.5 C#5 A4:1 | F#4:4", "mf>p")
    outro.sustain(pad, "mp>pp", "A3", "C#5", voices=4)
    outro.sustain(sub, "mp>p", "E1", "D#2", voices=1)
    outro.drums(kick, "mf>p", (1, 4), kick="X...X...X...X...")
    return score
