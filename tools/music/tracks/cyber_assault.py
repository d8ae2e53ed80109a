"""Machines against machines: a broken beat, a crooked lead, sevens, and a choir of wires."""

from score import Score

FILE, TITLE, MOOD = "Combat_3", "Cyber Assault", "electronic assault"

HARMONY = "Fm | Fm | Db | Eb | Fm | Fm | Db | C"
HARMONY_HIGH = "Gm | Gm | Eb | F | Gm | Gm | Eb | D"
THEME = """C5:.75! F5 Ab5:.5 G5:1 F5 | Eb5:.75! F5 C5:.5 C5:2 |
           Db5:.75! F5 Ab5:.5 Bb5:1 Ab5 | G5:.75! Eb5 Bb4:.5 Bb4:2 |
           C5:.75! F5 Ab5:.5 C6:1 Ab5 | Ab5:.75! F5 Eb5:.5 F5:2 |
           F5:.75! Ab5 Db6:.5 Bb5:1 Ab5 | G5:.75! E5 C5:.5 G5:2"""
WIRES = "Bbm | Ab | Gb | Gb | Ebm | Ab | Db | C7"
WIRES_HIGH = "Cm | Bb | Ab | Ab | Fm | Bb | Eb | D7"
CHANT = "F4:2 Db5 | C5:2 Eb5 | Db5:3 Bb4:1 | Gb4:4 | Gb4:2 Bb4 | C5:2 Eb5 | F5:3 Db5:1 | E5:4"
CHANT_ABOVE = "Db5:3 F5:1 | Eb5:3 C5:1 | Bb5:2 Gb5 | Db5:2 Eb5:1 Gb5 | Bb5:3 Gb5:1 | Ab5:2 C6 | Ab5:2 F5 | G5:2 Bb5"

BASS = "1!.1 1!.1 1!.1 8!.1 1!.3!."
CIRCUIT = "adbcadbcadbcabcd"


def compose() -> Score:
    score = Score(bpm=144)
    kick = score.part("deep kick", -3)
    kit = score.part("machine kit", -2)
    drums = score.part("war drums", -7)
    bass = score.part("growl bass", -3)
    sub = score.part("sub", -12)
    pluck = score.part("pluck", -6, pan=-0.3, ducks=True)
    echo = score.part("pluck", -11, pan=0.55, hall=-6, ducks=True)
    pad = score.part("pad", -9, ducks=True)
    lead = score.part("lead", -1)
    strings = score.part("short violins", -5)
    celli = score.part("short celli", -6)
    violins = score.part("violins", -3)
    seconds = score.part("violins 2", -7)
    choir = score.part("choir", -2)
    horns = score.part("horns", -3)
    trombones = score.part("trombones", -4)
    effects = score.part("effects", -8)

    def beat(section, loud, bars=None):
        section.drums(kick, loud, bars, kick="X.....x...X.....|X.x.......X..x..")
        section.drums(kit, loud, bars, snare="....X..o.o..X...|....X..o.o..X.oo", clap="....x.......x...",
                      hat="X.xxX.xxX.xxX.xx", open="..............x.")

    def circuit(section, loud, bars=None, low="C4"):
        section.figure(pluck, CIRCUIT, loud, low, bars, held=0.5)
        section.figure(echo, "..b...a...d..c..", loud, low, bars, held=0.5, up=12)

    def fill(section, bar, loud="f"):
        section.drums(kick, loud, bar, kick="X.....x...X.....")
        section.drums(kit, loud, bar, snare="X..X..X..X..xxxx", tom1="........x.......", tom2="..........x.x...",
                      tom3=".............xxx")

    intro = score.section("Intro", "Fm | Fm | Db | C")
    intro.figure(bass, BASS, "f", "F2", held=0.8)
    intro.drums(kick, "f", (1, 3), kick="X.......X.......")
    intro.drums(kit, "f", (1, 3), hat="X.xxX.xxX.xxX.xx", clap="............x...")
    fill(intro, 4)
    intro.play(trombones, "F3:4! | -:4 | Db3:4! | C3:4!", "f")
    intro.hit(effects, "boom")
    intro.hit(effects, "riser", 3, 8, "f")

    boot = score.section("Circuit", HARMONY)
    beat(boot, "f", (1, 7))
    fill(boot, 8)
    boot.figure(bass, BASS, "f", "E2", held=0.8)
    circuit(boot, "mf<f")
    boot.sustain(pad, "mp<mf", "G3", "C5", voices=4)
    boot.play(horns, "-:4 | C4:1.5! F4 Ab4:1 | -:4 | Bb3:1.5! Eb4 G4:1 | -:4 | C4:1.5! F4 Ab4:1 | Ab4:3 F4:1 | G4:4",
              "mf<f")
    boot.hit(kit, "crash")

    first = score.section("A", HARMONY)
    beat(first, "f", (1, 7))
    fill(first, 8)
    first.play(lead, THEME, "f", held=0.85)
    first.figure(bass, BASS, "f", "E2", held=0.8)
    circuit(first, "mp")
    first.figure(strings, "a.a.b.b.c.c.b.b.", "mp<f", "C4", (5, 8), held=0.9)
    first.sustain(pad, "mp", "G3", "C5", voices=4)
    first.hit(kit, "crash")

    wires = score.section("B", WIRES)
    wires.play(choir, CHANT, "f")
    wires.play(violins, CHANT_ABOVE, "mf<f")
    wires.sustain([celli, seconds], "mf", "F3", "Db5", voices=3)
    wires.sustain(pad, "mf", "F3", "Db5", voices=4)
    wires.figure(bass, "1-----------1-5-", "f", "E2")
    wires.drums(kick, "f", kick="X.........x.....")
    wires.drums(kit, "f", (1, 7), snare="........X.......", hat="x.x.x.x.x.x.x.x.", clap="........x.......")
    fill(wires, 8)
    wires.drums(drums, "mf", taiko="X..x..x.")
    wires.hit(effects, "boom")

    crooked = score.section("Seven-eight", "Fm | Fm | Gb | Gb | Fm | Fm | Ab | Ab | Bbm | Bbm | C | C", bar=3.5)
    crooked.figure(bass, "1!.1 1!.1 . 1!1 . 8!. 1 .", "f", "E2", held=0.8)
    crooked.figure(celli, "1!5 1!5 1!5 8", "f", "C3", held=0.7)
    crooked.figure(strings, "a!bc!bd!cb", "mf<f", "C4", held=0.7)
    crooked.figure(pluck, "abcdbcdabcdbcd", "mf", "C4", (5, 12), held=0.5)
    crooked.play(trombones, "F3:2! F3:1.5! | -:3.5 | Gb3:2! Gb3:1.5! | -:3.5 | F3:2! F3:1.5! | -:3.5 | "
                            "Ab3:2! Ab3:1.5! | -:3.5 | Bb3:2! Bb3:1.5! | -:3.5 | C4:2! C4:1.5! | C4:3.5!", "f")
    crooked.play(horns, "-:3.5 | C4:1 F4 Ab4:1.5 | -:3.5 | Db4:1 Gb4 Bb4:1.5 | -:3.5 | C4:1 F4 Ab4:1.5 | -:3.5 | "
                 "Eb4:1 Ab4 C5:1.5 | -:3.5 | F4:1 Bb4 Db5:1.5 | -:3.5 | G4:1 C5 E5:1.5", "f<ff")
    crooked.drums(kick, "f", kick="X...X...X.....")
    crooked.drums(kit, "f", snare="....X.....X..o", hat="x.x.x.x.x.x.xx", rim="..x...x...x...")
    crooked.hit(kit, "crash")

    dark = score.section("Blackout", "Fm | Fm | Dbmaj7 | Dbmaj7 | Bbm9 | Bbm9 | C7sus4 | C7", bar=4)
    dark.sustain(pad, "mf", "G3", "C5", voices=4)
    dark.sustain(sub, "mf", "F1", "E2", voices=1)
    dark.play(lead, "C5:3 F5:1 | G5:2 Ab5 | F5:3 C5:1 | Ab4:4 | Db5:3 F5:1 | C6:2 Ab5 | G5:3 F5:1 | E5:4", "mp<f")
    dark.figure(pluck, "a..b..c.d..c..b.", "p<f", "C4", held=0.6)
    dark.drums(kit, "p<f", (5, 8), hat="X.xxX.xxX.xxX.xx",
               snare="................|................|x...x...x...x...|x.x.x.x.xxxxxxxx")
    dark.drums(drums, "mf<f", taiko="X.......|......x.", gran="X.......|........")
    dark.play(choir, "Db4:4 | F4 | G4 | E4:4", "p<f", bar=5)
    dark.hit(effects, "boom")
    dark.hit(effects, "riser", 5, 16, "ff")

    back = score.section("A, doubled", HARMONY)
    beat(back, "ff", (1, 7))
    fill(back, 8)
    back.play(lead, THEME, "f", held=0.85)
    back.play(horns, THEME, "f", up=-12, held=0.85)
    back.figure(bass, BASS, "f", "E2", held=0.8)
    back.figure(strings, "adcbadcbadcbabcd", "mf", "C5", held=0.7)
    circuit(back, "mp")
    back.figure(trombones, "1!-----1!-1!-------", "f", "C3", (1, 4))
    back.hit(kit, "crash")

    high = score.section("A, a tone higher", HARMONY_HIGH)
    beat(high, "ff", (1, 7))
    fill(high, 8)
    high.play(lead, THEME, "ff", up=2, held=0.85)
    high.play(violins, "D6:4 | Bb5 | G5:2 Bb5 | C6:4 | D6 | Bb5:2 D6 | Eb6:3 Bb5:1 | A5:4", "f")
    high.play(choir, "G4:4 | D5 | Bb4 | A4 | G4 | D5 | Eb5 | D5", "f")
    high.figure(bass, BASS, "ff", "D2", held=0.8)
    high.figure(strings, "adcbadcbadcbabcd", "f", "D5", held=0.7)
    circuit(high, "mf", low="D4")
    high.hit(kit, "crash")
    high.hit(effects, "boom")

    summit = score.section("B, climax", WIRES_HIGH + " | " + WIRES_HIGH)
    for bar in (1, 9):
        summit.play(choir, CHANT, "ff", bar, up=2)
        summit.play(violins, CHANT_ABOVE, "ff", bar, up=2)
        summit.play(horns, CHANT, "f", bar, up=-10)
    summit.sustain([celli, seconds], "f", "G3", "Eb5", voices=3)
    summit.play(lead, "G5:1.5 Eb5 C5:1 | F5:1.5 D5 Bb4:1 | C6:1.5 Ab5 Eb5:1 | C5:1.5 Eb5 Ab5:1 | C6:1.5 Ab5 F5:1 | "
                      "D6:1.5 Bb5 F5:1 | Bb5:1.5 G5 Eb5:1 | F#5:1.5 A5 C6:1", "f", bar=9)
    summit.figure(bass, "1!.......1!...1!.5!.", "ff", "E2", (1, 8))
    summit.figure(bass, BASS, "ff", "E2", (9, 16), held=0.8)
    summit.drums(kick, "ff", (1, 8), kick="X.........x.....")
    summit.drums(kit, "ff", (1, 7), snare="........X.......", hat="X.x.X.x.X.x.X.x.", clap="........x.......")
    fill(summit, 8)
    beat(summit, "ff", (9, 15))
    fill(summit, 16)
    circuit(summit, "f", (9, 16), "D4")
    summit.drums(drums, "f", taiko="X..x..x.")
    summit.hit(kit, "crash")
    summit.hit(kit, "crash", 9)

    coda = score.section("Coda", "Gm | Gm | Eb | D | Gm | Gm")
    coda.figure(bass, BASS, "ff", "D2", (1, 4), held=0.8)
    beat(coda, "ff", (1, 3))
    fill(coda, 4, "ff")
    circuit(coda, "f", (1, 4), "D4")
    coda.play(horns, "D4:1.5! G4 Bb4:1 | D5:4 | Bb4:1.5! G4 Eb4:1 | F#4:4 | G4:1! -:3", "ff")
    coda.play(trombones, "G3:4! | G3! | Eb3! | D3! | G3:1! -:3", "ff")
    coda.play(bass, "G2:1! -:3", "ff", bar=5)
    coda.hit(kick, "kick", 5, 1, "ff")
    coda.hit(kit, "crash", 5)
    coda.hit(effects, "boom", 5, loud="ff")
    coda.hit(effects, "fall", 5, 6, "f")
    return score
