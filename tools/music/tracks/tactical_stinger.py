"""In and out before anyone counts to eight: seven eighths, short bows and sharp brass, with one broad look back."""

from score import Score

FILE, TITLE, MOOD = "Combat_5", "Tactical Stinger", "quick strike"

HARMONY = "Bm | Bm | G | A | Bm | Em | F#7 | F#7"
HIGHER = "C#m | C#m | A | B | C#m | F#m | G#7 | G#7"
DART = """F#4:1! B4 D5:1.5! | C#5:1 B4 F#4:1.5 | G4:1! B4 D5:1.5! | C#5:1 E5 A4:1.5 |
          F#5:1! D5 B4:1.5! | G5:1 E5 B4:1.5 | C#5:1! E5 F#5:1.5! | F#5:2! -:1.5"""
PARRY = """-:2 F#5:.5 E5 D5 | -:2 C#5:.5 D5 F#5 | -:2 G5:.5 F#5 D5 | -:2 E5:.5 C#5 A4 |
           -:2 B5:.5 A5 F#5 | -:2 G5:.5 F#5 E5 | -:2 A#5:.5 C#6 E6 | C#6:.5 A#5 F#5 E5 C#5 A#4 F#4"""
FEINT = "Em | Em | Bm | Bm | C | C | F#7 | F#7"
SLASH = """G5:1.5! E5:1 B4 | B4:1.5! E5:1 G5 | F#5:1.5! D5:1 B4 | B4:1.5! D5:1 F#5 |
           G5:1.5! E5:1 C5 | C5:1.5! E5:1 G5 | F#5:1.5! E5:1 C#5 | A#4:1.5! C#5:1 F#5"""
BROAD = "Bm | Esus4:1.5 E:2.5 | G | F#7sus4 F#7 | Bm | G | Em7 | F#7sus4 F#7"
BROAD_HIGHER = "C#m | F#sus4:1.5 F#:2.5 | A | G#7sus4 G#7 | C#m | A | F#m7 | G#7sus4 G#7"
OATH = """B4:2 F#5 | A5:1.5 G#5:.5 E5:1 F#5 | D5:2 G5:1 B5 | B5:2 A#5 |
          B5:2 F#5 | G5:1.5 F#5:.5 D5:1 B4 | E5:2 G5:1 D5 | C#5:4"""
OATH_BELOW = "D4:2 B3 | A3:2 B3 | B3:2 D4 | E4:2 C#4 | D4:2 F#4 | D4:2 B3 | G3:2 B3 | B3:2 A#3"

FEET = "1!1 5!1 8!1 5"


def compose() -> Score:
    score = Score(bpm=166, bar=3.5)
    violins = score.part("short violins", -2)
    violas = score.part("short violas", -4)
    celli = score.part("short celli", -3)
    basses = score.part("short basses", -5)
    plucked = score.part("pizzicato violins", -9)
    singing = score.part("violins", -1)
    seconds = score.part("violins 2", -6)
    xylophone = score.part("xylophone", -11)
    piano = score.part("piano", -9)
    trumpets = score.part("trumpets", -1)
    horns = score.part("horns", -2)
    trombones = score.part("trombones", -4)
    piccolo = score.part("piccolo", -11)
    snare = score.part("field drums", -5)
    kit = score.part("band kit", -6)
    drums = score.part("war drums", -4)
    timpani = score.part("timpani", -7)
    bass = score.part("synth bass", -8)
    cymbals = score.part("cymbals", -10)
    effects = score.part("effects", -10)

    def run(section, loud, bars=None, low="F#2"):
        """Two, two and three."""
        section.figure(celli, FEET, loud, low, bars, held=0.6)
        section.figure(piano, FEET, loud, low, bars, held=0.6)
        section.figure(bass, "1!.1!.1!.1", loud, low, bars, held=0.8)
        section.figure(basses, "1!.1!.1!..", loud, "F#1", bars, held=0.8)
        section.drums(kit, loud, bars, kick="X...x...X.....", snare="....X.......x.|....X.....x.xx",
                      hat="x.x.x.x.x.x.x.")
        section.drums(snare, loud, bars, side="X.xoX.xoX.xoxo", rimshot="........X.....")

    def swear(section, loud, up=0):
        """Four quarters at last: what the darts were thrown for."""
        section.play(singing, OATH, "f<ff", up=up)
        section.play(horns, OATH, loud, up=up - 12)
        section.play(violas, OATH_BELOW, loud, up=up, held=1)
        section.sustain([trombones, seconds], "mf<f", "B2", "F#5", voices=4)
        section.figure(celli, "1!1 1!1 1!1 1!1", loud, "F#3", held=0.6)
        section.figure(basses, "1-------", loud, "F#1", held=1)
        section.figure(bass, "1-----1-", loud, "F#2")
        section.drums(kit, loud, kick="X.....x.X.......", snare="........X.......|........X.....xx",
                      ride="X...x...X...x...")
        section.drums(drums, loud, gran="X.......", taiko="X..x..x.")
        section.drums(snare, "mf<f", side="x.ooX.oox.ooX.oo")
        section.hit(cymbals, "crash")
        section.hit(cymbals, "crash", 5)
        section.hit(effects, "boom", loud=loud)

    intro = score.section("Intro", "Bm | Bm | Bm | Bm | G | G | F#7 | F#7")
    run(intro, "f", (1, 6))
    intro.play(trumpets, "F#4:1! B4 D5:1.5! | -:3.5 | F#4:1! B4 F#5:1.5! | -:3.5 | G4:1! B4 G5:1.5! | -:3.5 | "
                         "F#5:2! F#5:1.5! | F#5:2! -:1.5", "f")
    intro.play(trombones,
               "B2:2! B2:1.5! | -:3.5 | B2:2! B2:1.5! | -:3.5 | G2:2! G2:1.5! | -:3.5 | F#3:2! F#3:1.5! | F#3:2! -:1.5",
               "f")
    intro.drums(snare, "f", (7, 8), side="X...X...X.....|X...xxxxxx2222")
    intro.drums(drums, "f", gran="X.............", taiko="X...X...X.....")
    intro.hit(effects, "boom")

    first = score.section("A", HARMONY + " | " + HARMONY)
    run(first, "f")
    first.play(violins, DART, "f", held=0.7)
    first.play(violas, DART, "mf", up=-12, held=0.7)
    first.play(trumpets, DART, "f", 9, held=0.8)
    first.play(violins, PARRY, "f", 9, held=0.7)
    first.play(xylophone, PARRY, "mf", 9, up=12)
    first.sustain(horns, "mf<f", "A3", "B4", (9, 16))
    first.hit(cymbals, "crash")
    first.hit(cymbals, "crash", 9)

    feint = score.section("B", FEINT + " | " + FEINT)
    feint.play(trumpets, SLASH, "f", held=0.75)
    feint.play(horns, SLASH, "f", up=-12, held=0.75)
    feint.play(singing, SLASH, "f<ff", 9, up=12)
    feint.play(trumpets, "E5:3.5! | B4 | D5! | F#5 | E5! | G5 | E5! | C#5", "f<ff", 9)
    feint.figure(celli, "1!11 1!1 1!1", "f", "F#3", held=0.6)
    feint.figure(violins, "abcbabc", "mf", "B4", (1, 8), held=0.7)
    feint.figure(violas, "abcbabc", "mf", "B3", held=0.7)
    feint.figure(bass, "1!--1!-1!-", "f", "F#2", held=0.8)
    feint.figure(basses, "1!--1!-1!-", "f", "F#1", held=0.8)
    feint.figure(trombones, "1!--1!-1!-", "mf<f", "F#2", (9, 16), held=0.8)
    feint.drums(kit, "f", kick="X.....X...X...", snare="......X...x...|......X...x.xx", ride="x.x.x.x.x.x.x.")
    feint.drums(drums, "f", taiko="X..x..X...X...", tom1="..............|...........xxx")
    feint.roll(timpani, "F#2", 15, 7, "mf<ff")

    sneak = score.section("Behind the lines", "Bm | Bm | Cmaj7 | Cmaj7 | Bm | Bm | Em | F#7")
    sneak.figure(plucked, FEET, "mp<mf", "B4", held=0.6)
    sneak.figure(celli, "1!.5!.8!.5", "mp<mf", "F#2", held=0.5)
    sneak.play(piccolo, "-:2 F#5:.5 E5 D5 | -:3.5 | -:2 G5:.5 E5 B4 | -:3.5 | -:2 B5:.5 F#5 D5 | -:3.5 | "
                        "-:2 G5:.5 E5 B4 | A#4:1 C#5 E5:1.5", "mp", up=12)
    sneak.drums(snare, "p<mf", stick="x...x...x.x...", rim="..............|........x.x.x.")
    sneak.play(horns, "-:3.5 | F#3:1 B3 D4:1.5 | -:3.5 | G3:1 B3 E4:1.5 | -:3.5 | F#3:1 B3 F#4:1.5 | G4:3.5 | F#4",
               "mp<f")
    sneak.hit(effects, "riser", 5, 14, "f")

    swear(score.section("The oath", BROAD, bar=4), "f")

    high = score.section("A, a tone higher", "G#7 | G#7 | " + HIGHER + " | " + HIGHER, bar=3.5)
    high.drums(snare, "f<ff", (1, 2), side="X...X...X.....|X.x.X.x.xxxxxx")
    high.play(trumpets, "D#5:2! D#5:1.5! | G#5:3.5!", "ff")
    high.play(trombones, "G#2:2! G#2:1.5! | G#2:3.5!", "ff")
    run(high, "ff", (3, 18), "G#2")
    for bar in (3, 11):
        high.play(trumpets, DART, "ff", bar, up=2, held=0.8)
        high.play(violins, PARRY, "f", bar, up=2, held=0.7)
        high.play(xylophone, PARRY, "mf", bar, up=14)
    high.play(violas, DART, "f", 3, up=-10, held=0.7)
    high.play(singing, "C#6:3.5 | G#5 | A5 | B5 | C#6 | A5:1 C#6 F#6:1.5 | D#6:3.5 | G#6", "f<ff", 11)
    high.play(horns, "C#4:3.5 | E4 | E4 | F#4 | G#4 | A4 | F#4 | D#4", "f<ff", 11)
    high.drums(drums, "f", (11, 18), taiko="X...X...X..x..", gran="X.............")
    high.figure(timpani, "1...5..", "f", "C#2", (11, 18))
    high.hit(cymbals, "crash", 3)
    high.hit(cymbals, "crash", 11)

    swear(score.section("The oath, kept", BROAD_HIGHER, bar=4), "ff", up=2)

    thrust = score.section("B, at the gate", "F#m | F#m | C#m | C#m | D | D | G#7 | G#7", bar=3.5)
    thrust.play(singing, SLASH, "f<ff", up=14)
    thrust.play(trumpets, SLASH, "ff", up=2, held=0.75)
    thrust.play(horns, SLASH, "ff", up=-10, held=0.75)
    thrust.figure(violins, "abcdcbabcdcbab", "f", "C#5", held=0.7)
    thrust.figure(violas, "abcbabc", "f", "C#4", held=0.7)
    thrust.figure(celli, "1!11 1!1 1!1", "ff", "G#2", held=0.6)
    thrust.figure(trombones, "1!--1!-1!-", "f", "G#2", held=0.8)
    thrust.figure(bass, "1!--1!-1!-", "f", "G#2", held=0.8)
    thrust.drums(kit, "ff", kick="X.....X...X...", snare="......X...x...|......X...x.xx", ride="x.x.x.x.x.x.x.")
    thrust.drums(drums, "ff", taiko="X..x..X...X...", tom1="..............|...........xxx")
    thrust.roll(timpani, "G#2", 7, 7, "mf<ff")
    thrust.hit(cymbals, "crash")

    coda = score.section("Sting", "C#m | C#m | A | B | C#m | C#m | C#m")
    run(coda, "ff", (1, 4), "G#2")
    coda.play(trumpets, "G#4:1! C#5 E5:1.5! | -:3.5 | A4:1! C#5 E5:1.5! | D#5:1! F#5 B5:1.5! | G#5:1! G#5 G#5:1.5! | "
                        "-:3.5 | E5:.5! -:3", "ff")
    coda.play(horns, "G#3:1! C#4 E4:1.5! | -:3.5 | A3:1! C#4 E4:1.5! | D#4:1! F#4 B4:1.5! | C#4:1! C#4 C#4:1.5! | "
                     "-:3.5 | C#4:.5! -:3", "ff")
    coda.play(trombones,
              "C#3:2! C#3:1.5! | -:3.5 | A2:2! A2:1.5! | B2:2! B2:1.5! | C#3:1! C#3 C#3:1.5! | -:3.5 | C#3:.5! -:3",
              "ff")
    coda.play(plucked, "-:2 G#5:.5 E5 C#5 | C#6:.5 -:3", "mf", 6)
    coda.play(violins, "C#5:1! C#5 C#5:1.5! | -:3.5 | C#5:.5! -:3", "ff", 5)
    coda.play(celli, "C#3:1! C#3 C#3:1.5! | -:3.5 | C#3:.5! -:3", "ff", 5)
    coda.drums(drums, "ff", (5, 7), gran="X...X...X.....|..............|X.............",
               taiko="X...X...X.....|..............|X.............")
    coda.drums(snare, "ff", (5, 7), rimshot="X...X...X.....|..............|X.............")
    coda.hit(cymbals, "crash", 5)
    coda.hit(cymbals, "choke", 7, 1, "ff")
    coda.hit(effects, "boom", 7, loud="ff")
    return score
