"""Two camps of drums across a gorge, twelve eighths to the bar, and one old tune that both of them know."""

from score import Score

FILE, TITLE, MOOD = "Combat_4", "War Drums Assault", "percussion assault"

TUNE = """D3:4/3! Eb3:2/3 D3:4/3! A2:2/3 | D3:2 F3:4/3 D3:2/3 | G3:4/3! F3:2/3 Eb3:4/3! G3:2/3 | F3:2 D3 |
          A3:4/3! Bb3:2/3 A3:4/3! F3:2/3 | G3:4/3! F3:2/3 Eb3:2 | C3:4/3! Eb3:2/3 G3:4/3! Eb3:2/3 | D3:3! -:1"""
HARMONY = "Dm | Dm | Eb | Dm | Dm | Eb | Cm | Dm"
HIGHER = "Em | Em | F | Em | Em | F | Dm | Em"
LAMENT = """A4:3 Bb4:1/3 A4:2/3 | G4:4/3 F4:2/3 D4:2 | -:2 A4:2/3 C5 D5 | Eb5:3 D5:1/3 C5:2/3 | D5:2 A4 |
            Bb4:4/3 A4:2/3 G4:2 | F4:2/3 G4 F4 Eb4:2 | D4:4"""
SUMMONS = "A4:2 D5 | A4:4 | Bb4:2 G4 | A4:4 | D5:2 F5 | Eb5:3 Bb4:1 | G4:2 C5 | D5:3 -:1"

CALL = "X..x.xX..xx."
CALL_END = "X.xx.xX.xxxx"
REST = "............"
WEST = f"X.xx.xX.xxxx|{REST}|X..X..X..X..|{REST}|X.xX.xX.xX.x|{REST}|XxxXxxXxxXxx|XxxXxxXxxXxx"
EAST = f"{REST}|X.xx.xX.xxxx|{REST}|X..X..X..X..|{REST}|X.xX.xX.xX.x|x..x..x..x..|XxxXxxXxxXxx"


def compose() -> Score:
    score = Score(bpm=116)
    west = score.part("war drums", 1, pan=-0.5)
    east = score.part("war drums", 1, pan=0.5)
    depths = score.part("war drums", -1)
    field = score.part("field drums", -3)
    timpani = score.part("timpani", -5)
    marimba = score.part("marimba", -10)
    basses = score.part("short basses", -5)
    celli = score.part("short celli", -4)
    violas = score.part("short violas", -7)
    violins = score.part("violins", -3)
    seconds = score.part("violins 2", -6)
    shiver = score.part("tremolo violas", -8)
    trombones = score.part("trombones", -1)
    tuba = score.part("tuba", -5)
    horns = score.part("horns", -1)
    trumpets = score.part("trumpets", -4)
    choir = score.part("choir", -3)
    flute = score.part("shakuhachi", -1)
    cymbals = score.part("cymbals", -9)
    sub = score.part("sub", -13)
    effects = score.part("effects", -7)

    def camps(section, loud, bars=None):
        """West calls, east answers; the great drums keep both together."""
        section.drums(west, loud, bars, taiko=f"{CALL}|{CALL}|X.....X.....|{CALL_END}", tom1=f"{REST}|...xx....xxx",
                      rim="o..o..o..o..")
        section.drums(east, loud, bars, high=f"X.....X.....|{CALL}|{CALL_END}|{CALL}", tom2=f"...xx....xxx|{REST}",
                      log1="..o..o..o..o")
        section.drums(depths, loud, bars, gran="X...........", deep="X.....X..x..")
        section.drums(field, loud, bars, side="x..o..x..o..|x..o..x.oxoo", tenor4=CALL)

    intro = score.section("Intro", "Dm | Dm | Dm | Dm")
    intro.drums(west, "f", taiko=f"{CALL}|{REST}|{CALL}|{CALL_END}")
    intro.drums(east, "f", high=f"{REST}|{CALL}|X.....X.....|{CALL_END}")
    intro.drums(depths, "f", gran="X...........", deep="X...........|X.....X.....")
    intro.play(trombones, "D3:4 | -:4 | D3:4 | Eb3:2 C3", "mf<f")
    intro.play(tuba, "D2:4 | -:4 | D2:4 | Eb2:2 C2", "mf<f")
    intro.hit(effects, "boom")
    intro.hit(effects, "riser", 3, 8, "f")

    first = score.section("A", HARMONY)
    camps(first, "f")
    first.play(trombones, TUNE, "f")
    first.play(celli, TUNE, "f", held=0.8)
    first.figure(basses, "1!..1..1!..1..", "f", "E1", held=0.7)
    first.figure(timpani, "1.....5.....", "mf", "D2")
    first.sustain(shiver, "p<mf", "A3", "D5", voices=3)
    first.hit(cymbals, "crash")

    talk = score.section("The camps talk", "Dm | Dm | Dm | Dm | Eb | Eb | Dm | Dm")
    talk.drums(west, "f", taiko=WEST, tom1=f"{REST}|{REST}|.xx.xx.xx.xx|{REST}")
    talk.drums(east, "f", high=EAST, tom2=f"{REST}|{REST}|{REST}|.xx.xx.xx.xx")
    talk.drums(depths, "mf<ff", gran="X...........", deep="X...........|X...........|X.....X.....|X.....X.....")
    talk.drums(field, "f", tenor3=WEST, tenor1=EAST)
    talk.drums(field, "mf<ff", (5, 8), side="x..x..x..x..|x.xx.xx.xx.x|xxxxxxxxxxxx|222222222222")
    talk.figure(marimba, "1!.5 8.5 1!.3 5.3", "mf", "D3", held=0.6)
    talk.play(choir, "D4:2! -:2 | -:4 | F4:2! -:2 | -:4 | Eb4:2! -:2 | G4:2! -:2 | F4:4 | A4:4", "f<ff")
    talk.hit(effects, "riser", 7, 8, "f")

    again = score.section("A, both camps", HARMONY)
    camps(again, "f<ff")
    again.play(horns, TUNE, "f", up=12)
    again.play(trombones, TUNE, "f")
    again.play(celli, TUNE, "f", held=0.8)
    again.play(violins, SUMMONS, "f", up=12)
    again.play(seconds, SUMMONS, "f")
    again.play(trumpets, SUMMONS, "mf<f")
    again.figure(basses, "1!..1..1!..1..", "f", "E1", held=0.7)
    again.figure(timpani, "1..1..5.....", "f", "D2")
    again.figure(violas, "a!bc b!cd c!dc b!cb", "mf", "A3", held=0.7)
    again.hit(cymbals, "crash")
    again.hit(cymbals, "crash", 5)

    gorge = score.section("The gorge", "Dm | Dm | Dm | Eb/D | Dm | Gm/D | Eb | Dm", bpm=100)
    gorge.play(flute, LAMENT, "mf<f>mp")
    gorge.sustain(sub, "mf", "D1", "C#2", voices=1)
    gorge.sustain(shiver, "p<mp>p", "D4", "D5", voices=3)
    gorge.drums(depths, "mf", gran="X...........|............", deep="..........xx|......x.....")
    gorge.drums(west, "mp", rim="o.....o.....", shaker="o.oo.oo.oo.o")
    gorge.play(celli, "D3:4 | D3 | D3 | Eb3 | D3 | D3 | Eb3 | D3", "p<mf>p", held=1)
    gorge.hit(effects, "boom", loud="mf")

    gather = score.section("Gathering", "Dm | Dm | Eb | Eb | F | Gm | Bsus4 | B", last_bpm=120)
    gather.drums(west, "mp<ff", taiko="X.....X.....|X.....X.....|X..x..X..x..|X..x..X..x..|X.xx.xX.xx.x|X.xx.xX.xx.x|"
                                      "XxxXxxXxxXxx|222222222222")
    gather.drums(east, "mp<ff", high="...x.....x..|...x.....x..|...x.x...x.x|...x.x...x.x|X.xx.xX.xx.x|X.xx.xX.xx.x|"
                                     "XxxXxxXxxXxx|222222222222")
    gather.drums(depths, "mf<ff", gran="X...........", deep="X.....X.....")
    gather.play(trombones, "D3:4/3! Eb3:2/3 D3:2 | -:4 | Eb3:4/3! F3:2/3 Eb3:2 | -:4 | F3:4/3! G3:2/3 F3:2 | "
                           "G3:4/3! A3:2/3 G3:2 | B3:4 | B3", "mf<ff")
    gather.play(horns, "A3:4/3! Bb3:2/3 A3:2 | -:4 | Bb3:4/3! C4:2/3 Bb3:2 | -:4 | D4:4/3! Eb4:2/3 D4:2 | E4:4 | D#4",
                "mf<ff", bar=2)
    gather.figure(celli, "1!11 1!11 1!11 1!11", "mp<ff", "B2", held=0.6)
    gather.sustain([shiver, seconds, violins], "p<ff", "D4", "F5", voices=3)
    gather.roll(timpani, "B2", 7, 8, "mf<ff", rate=9)
    gather.hit(effects, "riser", 5, 16, "ff")

    summit = score.section("Climax", HIGHER + " | " + HIGHER, bpm=120)
    camps(summit, "ff")
    for bar in (1, 9):
        summit.play(trombones, TUNE, "ff", bar, up=2)
        summit.play(horns, TUNE, "ff", bar, up=14)
        summit.play(violins, SUMMONS, "ff", bar, up=14)
        summit.play(trumpets, SUMMONS, "f", bar, up=2)
    summit.play(choir, SUMMONS, "f", up=2)
    summit.sustain(choir, "ff", "B3", "G5", (9, 16), voices=4)
    summit.play(celli, TUNE, "ff", up=2, held=0.8)
    summit.figure(celli, "1!11 1!11 1!11 1!55", "ff", "C3", (9, 16), held=0.6)
    summit.figure(basses, "1!..1..1!..1..", "ff", "E1", held=0.7)
    summit.figure(tuba, "1-----------", "f", "E1")
    summit.figure(violas, "a!bc b!cd c!dc b!cb", "f", "B3", held=0.7)
    summit.play(seconds, SUMMONS, "ff", up=2)
    summit.sustain(seconds, "f", "B4", "G5", (9, 16), voices=2)
    summit.figure(timpani, "1..1..5.....", "f", "D2")
    for bar in (1, 5, 9, 13):
        summit.hit(cymbals, "crash", bar, loud="ff")
    summit.hit(effects, "boom", loud="ff")
    summit.hit(effects, "boom", 9, loud="ff")

    coda = score.section("Coda", "Em | Em | F | Em | Em")
    coda.drums(west, "ff", taiko="X.xx.xX.xxxx|............|XxxXxxXxxXxx|X.....X.....|X...........")
    coda.drums(east, "ff", high="............|X.xx.xX.xxxx|XxxXxxXxxXxx|X.....X.....|X...........")
    coda.drums(depths, "ff", gran="X...........|X...........|X...........|X.....X.....|X...........",
               deep="X...........")
    coda.drums(field, "ff", side="X.xx.xX.xxxx|X.xx.xX.xxxx|XxxXxxXxxXxx|X.....X.....|X...........")
    coda.play(trombones, "E3:4! | -:4 | F3:4/3! F3:2/3 F3:2! | E3:2! E3:2! | E3:1! -:3", "ff")
    coda.play(horns, "B3:4! | -:4 | C4:4/3! C4:2/3 C4:2! | B3:2! B3:2! | E4:1! -:3", "ff")
    coda.play(tuba, "E2:4! | -:4 | F2:4/3! F2:2/3 F2:2! | E2:2! E2:2! | E2:1! -:3", "ff")
    coda.play(choir, "E4:4! | -:4 | F4:4 | E4:2! E4:2! | E4:1! -:3", "ff")
    coda.hit(cymbals, "crash", 5, loud="ff")
    coda.hit(effects, "boom", 5, loud="ff")
    return score
