"""An army on the move: a proud theme over field drums, a singing trio, and the theme again a tone higher."""

from score import Score

FILE, TITLE, MOOD = "Combat_1", "Heavy Battle March", "heavy assault"

THEME = """C4:1.5! C4:.5 G4:2 | Bb4:1.5! A4:.5 F4:1 G4 | Ab4:1.5 G4:.5 F4:1 Eb4 | D4:1.5 F4:.5 G4:2 |
           C4:1.5! C4:.5 G4:1 C5 | Eb5:1.5! D5:.5 C5:1 Bb4 | Ab4:1.5 C5:.5 B4:1! D5! | C5:3! -:1"""
HARMONY = "Cm | Fsus4/C:1.5 F/C:2.5 | Fm | G | Cm | Ab | Fm G7 | Cm"
HIGHER = "Dm | Gsus4/D:1.5 G/D:2.5 | Gm | A | Dm | Bb | Gm A7 | Dm"
ABOVE = """-:2 G5:1 Eb5 | F5:2 C5 | C5:1 Eb5 F5:2 | F5:2 D5 |
           Eb5:2 G5:1 Eb5 | C5:2 Eb5 | F5:1 Eb5 D5 F5 | Eb5:3 -:1"""

MARCH = """Bb4:1 Eb5:2! F5:1 | F5:1.5! Eb5:.5 D5:2 | G4:1 C5:2! D5:1 | D5:1.5! C5:.5 B4:2 |
           C5:1.5 C5:.5 Eb5:2! | Bb4:1.5 Bb4:.5 Eb5:2! | Ab4:1 C5 Eb5 F5 | G5:3! -:1"""

TRIO = """C5:2 Eb5:1 Ab5 | G5:2 F5:1 Eb5 | F5:1.5 G5:.5 Ab5:1 C5 | F5:3 Eb5:1 |
          Eb5:2 C5:1 Eb5 | F5:2 Db5:1 F5 | Ab5:2 F5:1 D5 | Ab5:2 G5 |
          Ab5:2 C6:1 Bb5 | Ab5:2 F5:1 Ab5 | Bb5:2 G5:1 Bb5 | B5:3 -:1"""
TRIO_TENOR = """Ab3:3 C4:1 | Bb3:3 G3:1 | Ab3:2 C4:1 Eb4 | Db4:1.5 C4:.5 Bb3:1 Ab3 |
                Ab3:2 Eb3 | F3:1 Ab3 Db4:2 | D4:1 C4 Bb3 Ab3 | Bb3:4 |
                C4:1 Bb3 Ab3:2 | Db4:1 Ab3 F3:2 | Eb4:1 Bb3 G3:2 | G3:1 A3 B3 D4"""

GALLOP = "1-111-111-111-31"
CADENCE = "X.oox.ooxoo.x.x.|x.ooX.oox.oox3x3"


def compose() -> Score:
    score = Score(bpm=104)
    snare = score.part("field drums", -4)
    drums = score.part("war drums", -2)
    timpani = score.part("timpani", -4)
    cymbals = score.part("cymbals", -6)
    basses = score.part("short basses", -4)
    celli = score.part("short celli", -5)
    quick = score.part("short violins", -6)
    steady = score.part("short violas", -7)
    violas = score.part("violas", -7)
    seconds = score.part("violins 2", -6)
    violins = score.part("violins", -3)
    tuba = score.part("tuba", -6)
    trombones = score.part("trombones", -3)
    chords = score.part("trombones", -7)
    horns = score.part("horns", -1)
    trumpets = score.part("trumpets", -2)
    choir = score.part("choir", -6)
    effects = score.part("effects", -9)

    def advance(section, loud, bars=None):
        """The tread below all marching passages."""
        section.figure(celli, GALLOP, loud, "C3", bars, held=0.6)
        section.figure(basses, "1-.11-.11-.15-3-", loud, "C2", bars, held=0.7)
        section.figure(tuba, "1---1-5-", loud, "G1", bars, held=0.8)

    intro = score.section("Intro", "Cm | Cm | Ab/C | G")
    intro.drums(snare, "mf", (1, 3), snare=CADENCE)
    intro.drums(snare, "mf<f", 4, side="X.x3X.x3X3X34444")
    intro.drums(drums, "mf<f", gran="X.......", taiko="X...x..x")
    intro.figure(basses, "1-------1-----5-", "mf<f", "C2")
    intro.play(horns, "C4:1.5! G3:.5 C4:2 | C4:1.5! D4:.5 Eb4:2 | C4:4 | B3:3 -:1", "mf<f")
    intro.play(trombones, "C3:4 | G2 | Ab2 | G2:3 -:1", "mp<f")
    intro.roll(timpani, "G2", 4, 4, "p<f")
    intro.hit(effects, "boom")
    intro.hit(effects, "riser", 3, 8, "mf")

    first = score.section("A", HARMONY)
    advance(first, "mf")
    first.play(trombones, THEME, "mf<f", up=-12)
    first.play(horns, THEME, "mf<f", up=-12)
    first.drums(snare, "f", (1, 7), snare=CADENCE, rimshot="........X.......")
    first.drums(snare, "f", 8, side="X.ooX.oox3x34444")
    first.drums(drums, "f", gran="X.......|X.....x.", taiko="x...x...|x...x.xx")
    first.figure(timpani, "1---0---", "mf", "G2")
    first.sustain(violas, "p<mf", "G3", "G4")
    first.hit(cymbals, "crash")
    first.hit(effects, "boom")

    again = score.section("A, answered", HARMONY)
    advance(again, "f")
    again.play(trumpets, THEME, "f")
    again.play(horns, THEME, "f", up=-12)
    again.play(violins, ABOVE, "mf<f", up=12)
    again.play(seconds, ABOVE, "mf<f")
    again.sustain(chords, "mf", "G2", "G4")
    again.drums(snare, "f", (1, 7), snare=CADENCE, rimshot="........X.......")
    again.drums(snare, "f", 8, side="X...X.x.x.x.....", tenor1="..........xx....", tenor3="............xxxx")
    again.drums(drums, "f", gran="X.......|X.....x.", taiko="x..xx...|x..xx.xx")
    again.figure(timpani, "1---0-1-", "mf", "G2")
    again.hit(cymbals, "crash")
    again.hit(cymbals, "crash", 5)

    march = score.section("B", "Eb | Bb/D | Cm | G/B | Ab | Eb/G | Fm7 | G7")
    march.play(trumpets, MARCH, "f<ff")
    march.play(horns, MARCH, "f<ff", up=-12)
    march.figure(quick, "cbabcbabcbabcbab", "mf<f", "G4", held=0.8)
    march.figure(steady, "a-b-c-b-a-b-c-b-", "mf<f", "G3", held=0.8)
    march.figure(basses, "1-1-1-1-", "f", "G1", held=0.7)
    march.figure(celli, "1-1-1-1-", "f", "G2", held=0.7)
    march.figure(tuba, "1-------", "f", "G1")
    march.sustain(chords, "mf<f", "G2", "F4", held=0.85)
    march.drums(snare, "f", (1, 7), side="X.x.X.xxX.x.X.33")
    march.drums(snare, "f<ff", 8, side="X3X3X3X344444444")
    march.drums(drums, "f", gran="X...x...", taiko="..x...xx")
    march.roll(timpani, "G2", 8, 4, "mf<ff")
    march.hit(cymbals, "crash")
    march.hit(cymbals, "crash", 5)
    march.hit(effects, "riser", 7, 8, "f")

    trio = score.section("Trio", "Ab | Eb/G | Fm | Db | Ab/C | Db | Bb7/D | Eb7sus4 Eb | Fm | Db | Eb | G", bpm=100)
    trio.play(violins, TRIO, "mf<f<ff")
    trio.play(horns, TRIO, "p<mf", up=-12)
    trio.play(violas, TRIO_TENOR, "mp<mf<f")
    trio.sustain(seconds, "pp<p<mp", "G3", "C5")
    trio.figure(basses, "1-------5---1---", "mp<f", "G1")
    trio.figure(celli, "1-5-8-5-", "p<mf", "G2")
    trio.drums(snare, "pp<p", (1, 10), side="x..ox.o.x..oxooo")
    trio.drums(snare, "p<f", (11, 12), side="x.oox.oox3x3x3x3|4444444444444444")
    trio.drums(drums, "mp<f", (9, 12), gran="X.......", taiko="....x..x")
    trio.sustain(choir, "p<f", "C4", "C5", (9, 12))
    trio.hit(cymbals, "triangle", 1, loud="mp")
    trio.hit(cymbals, "triangle", 5, loud="mp")
    trio.roll(timpani, "G2", 12, 4, "p<f")

    build = score.section("Development", "Fm | Bb/F | Gm | C/G | Ab | Bb | A7sus4 | A7 | A7sus4 | A7", bpm=106)
    build.play(trombones,
               "F3:1.5! F3:.5 C4:2 | -:4 | G3:1.5! G3:.5 D4:2 | -:4 | Ab3:1.5! Ab3:.5 Eb4:2 | Bb3:1.5! Bb3:.5 F4:2",
               "f")
    build.play(trumpets, "Eb5:1.5! D5:.5 Bb4:1 C5 | -:4 | F5:1.5! E5:.5 C5:1 D5 | -:4 | -:2 F5:1! D5 | E5:4 | E5:2 G5",
               "f", bar=2)
    build.figure(quick, "abcdcbabcdcbabcb", "mp<f", "G4", held=0.8)
    build.figure(steady, "abcdcbabcdcbabcb", "mp<f", "C4", held=0.8)
    build.figure(celli, GALLOP, "mf<f", "F2", held=0.6)
    build.figure(basses, "1-.11-.11-.11-1-", "mf<f", "F1", held=0.7)
    build.sustain(horns, "mp<ff", "A3", "A4", (7, 10))
    build.sustain(chords, "mp<ff", "A2", "G4", (5, 10))
    build.drums(snare, "mf", (1, 6), side="X.oox.o3X.oox.33")
    build.drums(snare, "p<ff", (7, 10), side="x.oox.oox.oox.oo|x.oox.33x.oox.33|x3x3x3x3x3x3x3x3|4444444444444444")
    build.drums(drums, "mf<f", (1, 6), gran="X.......", taiko="x..x..x.")
    build.drums(drums, "mf<ff", (7, 10), taiko="x...|x.x.|xxxx|xxxxxxxx", gran="X...")
    build.roll(timpani, "A2", 7, 16, "p<ff")
    build.hit(effects, "riser", 9, 8, "ff")

    summit = score.section("Climax", HIGHER + " | Bb | C | Dm/F A/E | Dm")
    advance(summit, "ff")
    summit.play(trumpets, THEME, "ff", up=2)
    summit.play(horns, THEME, "ff", up=-10)
    summit.play(trombones, THEME, "ff", up=-10)
    summit.play(violins, ABOVE, "ff", up=14)
    summit.play(seconds, ABOVE, "ff", up=2)
    summit.play(trumpets, "F5:1.5! D5:.5 Bb4:1 F5 | G5:1.5! E5:.5 C5:1 G5 | F5:1 D5 E5 A5! | A5:3 -:1", "ff", bar=9)
    summit.play(horns, "Bb3:2 D4 | C4 E4 | D4 C#4 | F4:3 -:1", "ff", bar=9)
    summit.play(violins, "D6:2 F6 | E6 G6 | F6 E6 | D6:3 -:1", "ff", bar=9)
    summit.sustain(choir, "f<ff", "D4", "F5")
    summit.sustain(chords, "f", "A2", "G4")
    summit.drums(snare, "f", (1, 11), snare=CADENCE, rimshot="........X.......")
    summit.drums(snare, "f<ff", 12, side="X.33X.33X3X34444")
    summit.drums(drums, "ff", gran="X...x...|X...x.x.", taiko="x..xx..x|x..xx.xx")
    summit.figure(timpani, "1---0-1-", "f", "G2")
    for bar in (1, 5, 9):
        summit.hit(cymbals, "crash", bar, loud="ff")
    summit.hit(effects, "boom", loud="ff")

    coda = score.section("Coda", "Dm | Gsus4:1.5 G:2.5 | A7sus4 A | Dm | Dm", last_bpm=88)
    coda.play(horns, "D4:1.5! D4:.5 A4:2 | C5:1.5! B4:.5 G4:1 A4 | A4:2 A4 | D4:1! -:1 D4:.5 D4 D4:1! | D4:1! -:3",
              "ff")
    coda.play(trumpets, "F5:4 | D5:2 G5 | E5 C#5 | F5:1! -:1 F5:.5 F5 F5:1! | F5:1! -:3", "ff")
    coda.play(trombones, "D3:4 | G2 | A2:2 A2 | D3:1! -:1 D3:.5 D3 D3:1! | D3:1! -:3", "ff")
    coda.play(tuba, "D2:4 | G1 | A1:2 A1 | D2:1! -:1 D2:.5 D2 D2:1! | D2:1! -:3", "ff")
    coda.sustain(violins, "ff", "D5", "A6", (1, 3))
    coda.play(violins, "A5:1! -:1 A5:.5 A5 A5:1! | D6:1! -:3", "ff", bar=4)
    coda.figure(celli, GALLOP, "ff", "F2", (1, 3), held=0.6)
    coda.play(celli, "D3:1! -:1 D3:.5 D3 D3:1! | D3:1! -:3", "ff", bar=4)
    coda.play(basses, "D2:4 | G1 | A1 | D2:1! -:1 D2:.5 D2 D2:1! | D2:1! -:3", "ff")
    coda.drums(snare, "f<ff", (1, 3), side="X3X3X3X3|X3X3X3X3|44444444")
    coda.drums(snare, "ff", (4, 5), rimshot="X...xxX.|X.......")
    coda.drums(drums, "ff", gran="X.......|X.......|X...X...|X...xxX.|X.......")
    coda.roll(timpani, "A2", 3, 4, "f<ff")
    coda.play(timpani, "D3:1! -:1 D3:.5 D3 D3:1! | D3:1! -:3", "ff", bar=4)
    coda.hit(cymbals, "crash", 1, loud="ff")
    coda.hit(cymbals, "crash", 5, loud="ff")
    coda.hit(effects, "boom", 5, loud="ff")
    return score
