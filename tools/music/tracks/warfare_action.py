"""Everything at once and on time: guitars and celli on one riff, brass above it, and a chorus that takes its breath."""

from score import Score

FILE, TITLE, MOOD = "Combat_2", "Warfare Action", "high-octane combat"

RIFF = "E2:.5! E2 B2! E2 Bb2! E2 A2! G2"
RIFF_END = "E2:.5! E2 B2! E2 D3! B2 G2! F#2"

THEME = """E4:2! B4 | C5:3.5 B4:.5 | A4:1.5! B4:.5 C5:1 E5 | D#5:3 -:1 |
           E5:2! B4 | D5:3 G4:1 | E5:1.5! E5:.5 F#5:1 A5 | G5:3 -:1"""
HARMONY = "Em | C | Am | B | Em | G | C D | Em"
HARMONY_HIGH = "F#m | D | Bm | C# | F#m | A | D E | F#m"

STRIKE = """E5:1.5! C5:1.5! A4:1 | C5:1.5! A4:1.5! E4:1 | G5:1.5! E5:1.5! B4:1 | E5:1.5! B4:1.5! G4:1 |
            A5:1.5! F5:1.5! C5:1 | F5:1.5! C5:1.5! A4:1 | F#5:1.5! D#5:1.5! B4:1 | B5:3! -:1"""
STRIKE_HARMONY = "Am | Am | Em | Em | F | F | B7 | B7"

CHORUS = "C | D | Em | Em/D | C | D | G | B7"
CHORUS_HIGH = "D | E | F#m | F#m/E | D | E | F#m | F#m"
BREATH = "G5:3 E5:1 | F#5:3 D5:1 | G5:2 B5 | B5:3 G5:1 | G5:2 C6 | A5:2 D6 | B5:3 D6:1 | D#6:4"
BREATH_BELOW = "E4:2 G4:1 C5 | A4:2 F#4 | B4:3 G4:1 | G4:2 B4 | C5:2 E4 | F#4:2 A4 | D4:1 G4 B4:2 | B4:2 A4"


def compose() -> Score:
    score = Score(bpm=152)
    kit = score.part("band kit", 0)
    drums = score.part("war drums", -4)
    bass = score.part("growl bass", -6)
    left = score.part("guitar", -7, pan=-0.7)
    right = score.part("guitar", -7, pan=0.7)
    celli = score.part("short celli", -4)
    violas = score.part("short violas", -7)
    violins = score.part("short violins", -5)
    singing = score.part("violins", -1)
    seconds = score.part("violins 2", -6)
    horns = score.part("horns", -1)
    trombones = score.part("trombones", -3)
    trumpets = score.part("trumpets", -3)
    choir = score.part("choir", -5)
    timpani = score.part("timpani", -9)
    lead = score.part("lead", -9)
    effects = score.part("effects", -9)

    def riff(section, loud, bars):
        """Two bars over E that all low voices share."""
        for bar in range(bars[0], bars[1] + 1):
            notes = RIFF if bar % 2 else RIFF_END
            section.play(celli, notes, loud, bar, up=12, held=0.7)
            for guitar in (left, right):
                section.play(guitar, notes, loud, bar, held=0.85)
            section.play(bass, notes, loud, bar, held=0.8)

    def drive(section, loud, bars=None):
        """Eighths on the root, with fifths on the guitars."""
        section.figure(celli, "1!1 1!1 1!1 1!3", loud, "E3", bars, held=0.6)
        section.figure(bass, "1!1 1 1!1 1 1!1", loud, "E2", bars, held=0.8)
        for guitar in (left, right):
            section.figure(guitar, "1---1-1-", loud, "E2", bars, held=0.95)
            section.figure(guitar, "5---5-5-", loud, "E2", bars, held=0.95)

    def beat(section, loud, bars=None, cymbal="hat"):
        section.drums(kit, loud, bars, kick="X..x..x.X.x.....|X..x..x.X...x.x.", snare="....X..o....X..o",
                      **{cymbal: "X.x.X.x.X.x.X.x."})

    def fill(section, bar, loud="f<ff"):
        section.drums(kit, loud, bar, kick="X...x...X...x...", snare="X.xxX.xx........", tom1="........xxx.....",
                      tom2="...........xx...", tom4=".............xxx")

    intro = score.section("Intro", "Em | Em | Em | Em")
    riff(intro, "f", (1, 4))
    intro.drums(kit, "f", (1, 3), kick="X.......X.......", hat="X...X...X...X...")
    fill(intro, 4)
    intro.play(trombones, "E3:4! | -:4 | E3:4!", "f")
    intro.play(horns, "E4:4! | -:4 | E4:4!", "f")
    intro.hit(kit, "crash")
    intro.hit(effects, "boom")
    intro.hit(effects, "riser", 3, 8, "f")

    run = score.section("Riff", "Em | Em | Em | Em | Em | Em | Em | Em")
    riff(run, "f", (1, 8))
    beat(run, "f", (1, 7))
    fill(run, 8)
    run.figure(violins, "1!1 3 1 5!3 1 1", "mf<f", "E4", (1, 4), held=0.6)
    run.figure(violins, "1!1 3 1 5!3 1 5 8!5 3 5 8!7 5 3", "mf<f", "E4", (5, 8), held=0.7)
    run.play(trombones, "-:2 E3:.5! E3! -:1 | -:4 | -:2 G3:.5! G3! -:1 | F#3:2! D3:2!", "f", bar=5)
    run.play(trumpets, "-:2 E5:.5! E5! -:1 | -:4 | -:2 D5:.5! D5! -:1 | B4:2! B4:2!", "f", bar=5)
    run.hit(kit, "crash")

    first = score.section("A", HARMONY)
    drive(first, "f")
    beat(first, "f", (1, 7))
    fill(first, 8)
    first.play(horns, THEME, "f", up=-12)
    first.play(trombones, THEME, "mf<f", up=-12)
    first.figure(violas, "abcbabcb", "mf", "B3", held=0.6)
    first.figure(violins, "abcdabcd", "mf", "E4", held=0.6)
    first.hit(kit, "crash")

    again = score.section("A, brighter", HARMONY)
    drive(again, "f")
    beat(again, "f", (1, 7), "ride")
    fill(again, 8)
    again.play(trumpets, THEME, "f")
    again.play(horns, THEME, "f", up=-12)
    again.play(singing, "B5:2 G5 | E5:2 G5 | E5:3 C6:1 | B5:2 F#5 | G5:2 E5 | B5:3 D6:1 | C6:2 A5 | B5:3 -:1", "mf<f")
    again.figure(violins, "abcdcbabcdcbabcb", "mf", "E4", held=0.7)
    again.figure(violas, "abcbabcb", "mf", "B3", held=0.6)
    again.hit(kit, "crash")

    strike = score.section("B", STRIKE_HARMONY)
    strike.play(trumpets, STRIKE, "f<ff", held=0.7)
    strike.play(horns, STRIKE, "f<ff", up=-12, held=0.7)
    strike.figure(trombones, "1!--1!--1!-", "f", "E2", held=0.7)
    strike.figure(bass, "1!..1!..1!.", "f", "E2", held=0.9)
    for guitar in (left, right):
        strike.figure(guitar, "1!--1!--1!-", "f", "E2", held=0.8)
    strike.figure(celli, "1 3 5 8 5 3 1 3 5 8 5 3 1 3 5 3", "mf<f", "A2", held=0.7)
    strike.figure(violins, "1 3 5 8 5 3 1 3 5 8 5 3 1 3 5 3", "mf<f", "A4", held=0.7)
    strike.drums(kit, "f", (1, 7), kick="X..x..X..x..X...", snare="....X.......X..o", china="X.....X.....X...")
    fill(strike, 8)
    strike.drums(drums, "f", taiko="X..X..X.")

    chorus = score.section("C", CHORUS)
    chorus.play(singing, BREATH, "f")
    chorus.play(horns, BREATH_BELOW, "f", up=-12)
    chorus.sustain([seconds, choir], "mf<f", "B3", "E5", voices=3)
    chorus.figure(bass, "1---------1-1-1-", "f", "D2")
    for guitar in (left, right):
        chorus.figure(guitar, "1-------", "mf", "E2")
        chorus.figure(guitar, "5-------", "mf", "E2")
    chorus.figure(celli, "1-5-8-5-", "mf", "D3", held=0.9)
    chorus.drums(kit, "f", (1, 7), kick="X.....x...x.....", snare="........X.......", ride="X...x...X...x...")
    fill(chorus, 8)
    chorus.hit(kit, "crash")
    chorus.hit(kit, "crash2", 5)

    under = score.section("Under fire", "Em | Em | Em | Em | F | F | Em | Em")
    riff(under, "mp<f", (1, 4))
    under.drums(drums, "mf<f", taiko="X..x..x.x..xx.x.|X..x..x.x.xxx.xx", gran="X...............",
                rim="..x...x...x...x.")
    under.drums(kit, "mp", foot="x...x...x...x...")
    under.figure(bass, "1!--1!--1!-", "f", "E2", (5, 8))
    under.figure(celli, "1!1 1 1!1 1 1!1", "mf<f", "E3", (5, 8), held=0.6)
    under.play(lead, "-:4 | B4:1.5 Bb4 A4:1 | -:4 | B4:1.5 D5 E5:1 | C5:4 | A4 | B4 | E5", "mf")
    under.play(trombones, "F3:1.5! F3 F3:1 | -:4 | E3:1.5! E3 E3:1 | -:4", "mf<f", bar=5)
    under.play(timpani, "E2:1! -:3 | -:4 | E2:1! -:3 | -:4 | F2:1! -:3 | -:4 | E2:1! -:3", "f")

    build = score.section("Ascent", "G | A | B | C#7 | D | E | C#7sus4 | C#7")
    build.figure(violins, "abcdabcdabcdabcd", "mp<ff", "E4", held=0.7)
    build.figure(violas, "abcdabcd", "mp<ff", "B3", held=0.7)
    build.figure(celli, "1!1 1!1 1!1 1!1", "mf<ff", "C#3", held=0.6)
    build.figure(bass, "1-------", "mf<f", "C#2")
    build.play(horns, "B3:4 | C#4 | D#4 | F4 | F#4 | G#4 | F#4 | F4", "mp<ff")
    build.play(trumpets, "A4:2 D5 | B4:2 E5 | C#5:2 F#5 | F5:4", "f<ff", bar=5)
    build.drums(kit, "mf<ff", (1, 6), kick="X...X...X...X...",
                snare="x...x...x...x...|x...x...x...x...|x.x.x.x.x.x.x.x.")
    build.drums(kit, "f<ff", (7, 8), kick="X...X...X...X...", snare="xxxxxxxxxxxxxxxx|xxxxxxxx2222....")
    build.roll(timpani, "C#2", 7, 7, "mf<ff")
    build.hit(effects, "riser", 5, 16, "ff")

    high = score.section("A, a tone higher", HARMONY_HIGH)
    drive(high, "ff")
    beat(high, "ff", (1, 7), "ride")
    fill(high, 8)
    high.play(trumpets, THEME, "ff", up=2)
    high.play(horns, THEME, "ff", up=-10)
    high.play(trombones, THEME, "ff", up=-10)
    high.play(singing, "B5:2 G5 | E5:2 G5 | E5:3 C6:1 | B5:2 F#5 | G5:2 E5 | B5:3 D6:1 | C6:2 A5 | B5:3 -:1", "f", up=2)
    high.figure(violins, "abcdcbabcdcbabcb", "f", "F#4", held=0.7)
    high.sustain(choir, "f", "C#4", "F#5", voices=4)
    high.hit(kit, "crash")
    high.hit(effects, "boom", loud="ff")

    summit = score.section("C, climax", CHORUS_HIGH + " | " + CHORUS_HIGH)
    ending = BREATH.replace("B5:3 D6:1 | D#6:4", "B5:2 G5 | E6:4")
    for bar in (1, 9):
        summit.play(singing, ending, "ff", bar, up=2)
        summit.play(horns, BREATH_BELOW.replace("D4:1 G4 B4:2 | B4:2 A4", "E4:1 G4 B4:2 | B4:4"), "ff", bar, up=-10)
    summit.play(trumpets, "D5:2 A4 | B4:2 E5 | C#5:3 A4:1 | C#5:2 F#5 | A5:2 F#5 | G#5:2 B5 | A5:3 F#5:1 | A5:4",
                "f<ff", 9)
    summit.sustain([seconds, choir], "f", "C#4", "F#5", voices=3)
    drive(summit, "f")
    summit.drums(kit, "ff", (1, 7), kick="X.....x...x.....", snare="........X.......", ride="X...x...X...x...")
    fill(summit, 8)
    beat(summit, "ff", (9, 15), "ride")
    fill(summit, 16)
    for bar in (1, 5, 9, 13):
        summit.hit(kit, "crash", bar)

    coda = score.section("Coda", "F#m | F#m | F#m | D E | F#m | F#m")
    for bar in (1, 2, 3):
        for player, up in ((celli, 14), (left, 2), (right, 2), (bass, 2)):
            coda.play(player, RIFF if bar % 2 else RIFF_END, "ff", bar, up, held=0.75)
    for player, up in ((trumpets, 0), (horns, -12), (singing, 12)):
        coda.play(player, "F#4:1.5! A4 C#5:1 | -:4 | F#4:1.5! A4 C#5:1 | A4:2! B4! | C#5:.5! C#5! -:3 | F#4:1! -:3",
                  "ff", up=up)
    for player, up in ((trombones, 12), (left, 0), (right, 0), (bass, 0), (celli, 12)):
        coda.play(player, "D2:2! E2! | F#2:.5! F#2! -:3 | F#2:1! -:3", "ff", 4, up)
    beat(coda, "ff", (1, 3))
    coda.drums(kit, "ff", (4, 6), kick="X...x...X...x...|X.X.............|X...............",
               snare="X.X.X.X.XXXXXXXX|X.X.......xxxxxx|X...")
    coda.hit(kit, "crash", 1)
    coda.hit(kit, "crash", 6, loud="ff")
    coda.hit(effects, "boom", 6, loud="ff")
    return score
