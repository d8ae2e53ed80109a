"""A drone drifts over an empty valley: slow threes, a cello that searches, and an answer from far away."""

from score import Score

FILE, TITLE, MOOD = "PeaceTime_3", "Cyber Recon", "wide and watchful"

VALLEY = "Bm | Bm9/A | Gmaj7 | Gmaj7 | Em7 | F#m7 | Gmaj7 | F#7sus4:2 F#7:1"
SEARCH = """F#3:2 B3:1 | D4:2 C#4:1 | B3:2 F#4:1 | D4:3 | E4:2 G4:1 | F#4:2 C#4:1 | D4:2 B3:1 | C#4:3"""
FAR = """F#5:3 | D5:2 E5:1 | F#5:3 | D5:2 F#5:1 | G5:2 B5:1 | A5:2 F#5:1 | B5:2 G5:1 | F#5:2 E5:1"""
LIGHT = "Dmaj7 | E/D | C#m7 | F#m7 | Dmaj7 | E | G | F#7sus4:2 F#7:1"
RISE = "A4:2 F#5:1 | G#5:2 E5:1 | G#5:1.5 E5:.5 C#5:1 | C#5:3 | F#5:2 A5:1 | B5:2 G#5:1 | B5:2 D6:1 | B5:2 A#5:1"
RISE_BELOW = "F#4:3 | E4 | E4 | A3:2 C#4:1 | D4:3 | G#4:2 E4:1 | D4:3 | C#4"
STORM = "Em | Cmaj7 | G | D/F# | Em | Cmaj7 | Am7 | F#7sus4:2 F#7:1"
CALL = """B4:2 E5:1 | G5:2 E5:1 | D5:2 G5:1 | A5:2 F#5:1 | G5:2 B5:1 | C6:2 G5:1 | E5:2 C6:1 | B5:2 A#5:1"""

RIPPLE = "abcdcb"


def compose() -> Score:
    score = Score(bpm=84, bar=3)
    harp = score.part("harp", -7)
    celesta = score.part("celesta", -8)
    sonar = score.part("keys", -7, pan=0.5, hall=-2)
    glass = score.part("glass", -13)
    pad = score.part("pad", -8)
    sub = score.part("sub", -6)
    cello = score.part("solo cello", -2)
    oboe = score.part("oboe", -4)
    flute = score.part("flute", -5)
    violins = score.part("violins", -2)
    seconds = score.part("violins 2", -7)
    violas = score.part("violas", -7)
    celli = score.part("celli", -6)
    basses = score.part("basses", -7)
    horns = score.part("horns", -4)
    choir = score.part("choir", -4)
    drums = score.part("war drums", -6)
    kit = score.part("machine kit", -14, hall=-8)
    effects = score.part("effects", -12)

    intro = score.section("Intro", "Bm | Bm | Gmaj7 | Gmaj7 | Bm | Bm | Gmaj7 | F#7sus4")
    intro.sustain(pad, "p<mp", "F#3", "B4", voices=4)
    intro.sustain(sub, "p<mp", "E1", "D#2", voices=1)
    intro.play(sonar, "F#6:1 -:2 | -:3 | F#6:1 -:2 | -:3 | F#6:1 -:.5 B6:1.5 | -:3 | F#6:1 -:2 | E6:1 -:2", "mp")
    intro.figure(harp, RIPPLE, "p<mp", "F#3", (5, 8))
    intro.hit(effects, "boom", loud="mp")
    intro.sustain(glass, "pp<p", "F#4", "F#5", (3, 8), voices=2)

    search = score.section("A", VALLEY)
    search.play(cello, SEARCH, "mp<mf")
    search.figure(harp, RIPPLE, "mp", "F#3")
    search.sustain(pad, "p", "F#3", "B4", voices=4)
    search.sustain(glass, "p<mp", "F#4", "B5", voices=2)
    search.sustain(sub, "mp", "E1", "D#2", voices=1)
    search.play(celesta, "-:2 F#5:.5 B5 | -:3 | -:2 D6:.5 B5 | -:3 | -:2 G5:.5 B5 | -:3 | -:2 B5:.5 F#5 | -:3", "mp")

    answer = score.section("A, answered", VALLEY)
    answer.play(cello, SEARCH, "mf")
    answer.play(oboe, FAR, "mp<mf")
    answer.figure(harp, RIPPLE, "mp", "F#3")
    answer.sustain([violas, seconds], "pp<mp", "B3", "D5", voices=3)
    answer.figure(basses, "1--", "p<mp", "E1", held=1)
    answer.sustain(pad, "p", "F#3", "B4", voices=4)
    answer.drums(kit, "p", cabasa="x.oxoo", rim="......|....x.")
    answer.sustain(sub, "mp", "E1", "D#2", voices=1)
    answer.drums(drums, "p<mp", gran="x.....|......", taiko="......|....x.")

    light = score.section("B", LIGHT)
    light.play(violins, RISE, "mp<f")
    light.play(violas, RISE_BELOW, "mp<mf")
    light.sustain([celli, seconds], "p<mf", "G3", "C#5", voices=3)
    light.figure(basses, "1--", "mp<mf", "E1", held=1)
    light.figure(harp, "abcdcbabcdcb", "mp<mf", "A3")
    light.play(horns, "A3:3 | B3 | G#3 | A3 | A3 | B3 | B3:2 D4:1 | C#4:3", "p<mf")
    light.drums(kit, "mp", cabasa="x.oxoo", ride="x.....|......")
    light.drums(drums, "mp", gran="x.....|......", taiko="......|....xx")

    alone = score.section("Signal lost", "Bm | Bm9 | Bbmaj7 | Bbmaj7 | Gm | F#7sus4:2 F#7:1")
    alone.sustain(pad, "mp>p", "F#3", "B4", voices=4)
    alone.sustain(sub, "mp", "E1", "D#2", voices=1)
    alone.play(sonar, "F#6:1 -:2 | -:3 | F6:1 -:2 | -:3 | D6:1 -:.5 G6:1.5 | F#6:3", "mp")
    alone.play(flute, "-:1 F#5:1 B5 | C#6:2 B5:1 | A5:2 F5:1 | D5:3 | D5:2 Bb4:1 | B4:2 C#5:1", "mp")
    alone.drums(kit, "p<mp", rim="x..x..|..x..x", cabasa="xoxoxo")
    alone.hit(effects, "boom", loud="mf")
    alone.hit(effects, "riser", 5, 6, "mf")

    storm = score.section("Climax", STORM + " | " + STORM, bpm=88)
    storm.play(horns, CALL, "mf<f", up=-12)
    storm.play(violins, CALL, "f")
    storm.play(violins, CALL, "f<ff", bar=9, up=0)
    storm.play(cello, "E4:3 | E4:2 G4:1 | B3:3 | D4:2 A3:1 | G4:3 | E4:2 G4:1 | A4:2 E4:1 | F#4:3", "mf<f")
    storm.play(horns, "G4:2 E4:1 | E4:2 C4:1 | B3:2 D4:1 | D4:2 F#4:1 | E4:2 G4:1 | G4:2 E4:1 | C4:2 E4:1 | F#4:3", "f",
               bar=9)
    storm.sustain([celli, violas, seconds], "mp<f", "E3", "E5", voices=4)
    storm.sustain(choir, "mf<f", "B3", "E5", (9, 16), voices=4)
    storm.sustain(sub, "mf", "E1", "D#2", voices=1)
    storm.figure(basses, "1--", "mf<f", "E1", held=1)
    storm.figure(harp, "abcdcbabcdcb", "mf", "B3")
    storm.drums(kit, "mf", cabasa="x.oxoo", ride="x.x.x.")
    storm.drums(drums, "mp<f", (1, 8), gran="x.....", taiko="...x..|...xx.")
    storm.drums(drums, "f", (9, 16), gran="X.....", taiko="x..x..|x..xxx", tom2="......|.....x")
    storm.figure(celesta, "dcbdcb", "mp", "E5", (9, 16))
    storm.hit(effects, "boom", 9, loud="f")

    back = score.section("Return", VALLEY, bpm=80)
    back.play(cello, SEARCH, "mf>mp")
    back.play(flute, FAR, "mp")
    back.figure(harp, RIPPLE, "mp", "F#3")
    back.sustain(pad, "p", "F#3", "B4", voices=4)
    back.sustain([violas, seconds], "mp>p", "B3", "D5", voices=3)
    back.sustain(sub, "mp", "E1", "D#2", voices=1)

    outro = score.section("Ending", "Bm | Gmaj7 | Bm | Gmaj7 | Bmadd9 | Bmadd9", last_bpm=66)
    outro.play(cello, "F#3:2 B3:1 | D4:3 | F#3:2 B3:1 | D4:3 | C#4 | B3", "mp>p")
    outro.play(sonar, "F#6:1 -:2 | -:3 | F#6:1 -:2 | -:3 | F#6:3", "mp>p")
    outro.figure(harp, RIPPLE, "mp>p", "F#3", (1, 4))
    outro.sustain(harp, "p", "B2", "F#5", 5, voices=5)
    outro.sustain(pad, "p>pp", "F#3", "B4", voices=4)
    outro.sustain(sub, "mp>p", "E1", "D#2", voices=1)
    outro.sustain(glass, "p>pp", "F#4", "F#5", voices=2)
    return score
