"""Night shift at the base: a lazy bass, a muted trumpet that knows more than it says, and a wide view."""

from score import Score

FILE, TITLE, MOOD = "PeaceTime_1", "Covert Ops", "tactical base"

HARMONY = "Dm9 | G6 | Dm9 | G7 | Bbmaj7 | Am7 | Gm9 | A7sus4 A7"
IN_F = "Fm9 | Bb6 | Fm9 | Bb7 | Dbmaj7 | Cm7 | Bbm9 | A7sus4 A7"
THEME = """-:.5 A4 D5:1.5 E5:.5 F5:1 | E5:1.5 D5:.5 B4:2 | -:.5 A4 D5:1 F5:.5 G5 A5:1 | G5:1.5 F5:.5 D5:2 |
           F5:1.5 D5:.5 A4:1 D5 | E5:1.5 C5:.5 G4:2 | A4:1 Bb4 D5 F5 | E5:3 -:1"""
ANSWER = """F4:3 E4:1 | D4:2 G4:1 B4 | F4:2 A4:1 C5 | B4:2 A4:1 G4 |
            F4:3 G4:1 | G4:2 E4 | D4:2 F4:1 Bb4 | D4:2 C#4"""
OPEN = "Bbmaj7 | C6 | Am7 | Dm7 | Bbmaj7 | C6 | F | A7sus4 A7"
SONG = """D5:2 F5:1 A5 | G5:3 E5:1 | C5:2 E5:1 G5 | F5:3 -:1 |
          D5:2 F5:1 Bb5 | A5:1.5 G5:.5 E5:2 | F5:1.5 G5:.5 A5:1 C6 | D6:2 C#6"""
SONG_BELOW = """Bb3:2 A3 | G3 C4:1 G3 | A3:2 G3:1 E3 | D3 F3 A3 C4 |
                Bb3:2 F3 | E3 G3:1 C4 | A3:2 C4:1 F4 | E4:3 C#4:1"""

WALK = "1-.1..8.7-5..0.."
WALK_ON = "1-.1..5.8-7.5.3."


def compose() -> Score:
    score = Score(bpm=92, swing=0.14)
    kit = score.part("band kit", -5)
    congas = score.part("band kit", -10, pan=0.4, hall=-10)
    bass = score.part("fretless bass", -3)
    tines = score.part("tines", -7)
    guitar = score.part("muted guitar", -12)
    pizzicato = score.part("pizzicato celli", -8)
    vibraphone = score.part("vibraphone", -6)
    trumpet = score.part("muted trumpet", -1)
    english_horn = score.part("english horn", -5)
    flute = score.part("flute", -6)
    horns = score.part("horns", -5)
    violins = score.part("violins", -2)
    seconds = score.part("violins 2", -8)
    violas = score.part("violas", -8)
    celli = score.part("celli", -6)
    pad = score.part("pad", -13)

    def groove(section, loud, bars=None, walk=WALK):
        section.figure(bass, walk, loud, "D2", bars)
        section.drums(kit, loud, bars, kick="x.....x...o.....|x.....x..x......",
                      rim="....x.......x...|....x.......x..o", hat="x.o.x.o.x.o.x.oo")

    def comp(section, loud, bars=None):
        section.figure(guitar, "..c...d...c..d..", loud, "D3", bars, held=0.4)
        section.drums(congas, loud, bars, conga="..x....x..x.....", tumba="......x.....x.x.", slap="x.......x.......")

    intro = score.section("Intro", "Dm9 | Dm9 | Dm9 | G9 | Dm9 | G9")
    intro.figure(bass, WALK, "mp<mf", "D2")
    intro.drums(kit, "mp", (1, 2), hat="x.o.x.o.x.o.x.oo")
    intro.drums(kit, "mp", (3, 6), rim="....x.......x...", hat="x.o.x.o.x.o.x.oo")
    intro.sustain(tines, "p<mp", "F3", "E5", (3, 6), voices=4, held=0.7)
    intro.figure(pizzicato, "......8...7...5.", "mp", "D3", (3, 6))
    intro.sustain(pad, "pp<p", "A3", "A4", (3, 6))
    intro.play(vibraphone, "-:2 A4:.5 D5 E5:1 | D5:4", "mp", bar=5)

    first = score.section("A", HARMONY)
    groove(first, "mf")
    first.play(trumpet, THEME, "mf")
    first.sustain(tines, "mp", "F3", "E5", voices=4, held=0.8)
    first.sustain(pad, "p", "A3", "A4")
    first.play(vibraphone, "-:2.5 D5:.5 F5 A5 | -:4 | -:2.5 F5:.5 D5 B4", "mp", bar=2)

    again = score.section("A, answered", HARMONY)
    groove(again, "mf", walk=WALK_ON)
    comp(again, "mf")
    again.play(flute, THEME, "mf")
    again.play(english_horn, ANSWER, "mf")
    again.sustain([violas, seconds], "pp<mp", "A3", "D5", voices=3)
    again.sustain(tines, "mp", "F3", "E5", voices=4, held=0.5)
    again.drums(kit, "mf", 8, tom1="............x.x.", tom3="..............xx")

    song = score.section("B", OPEN)
    song.play(violins, SONG, "mp<f")
    song.play(celli, SONG_BELOW, "mp<mf")
    song.sustain([violas, seconds], "mp<mf", "C4", "C5", voices=3)
    song.figure(bass, "1-----5-8---5-..", "mf", "F1")
    song.drums(kit, "mf", kick="x.......x.o.....", snare="....o..o....o...", ride="x...x.x.x...x.x.")
    song.sustain(tines, "mp", "F3", "E5", voices=4, held=0.9)
    song.play(horns, "F4:4 | E4 | E4 | D4:2 C4 | D4:4 | C4 | C4:2 F4 | E4:4", "p<mf")

    night = score.section("In the shadows", IN_F)
    night.drums(congas, "mf", conga="..x....x..x.....", tumba="......x.....x.x.", slap="x.......x.......")
    night.drums(kit, "mp", rim="............x...", shaker="x.x.x.x.x.x.x.xx",
                triangle="....x...........|................")
    night.figure(bass, "1-......8.7.5...|1-..........0.1.", "mf", "F1")
    night.play(vibraphone, THEME, "mf", up=3)
    night.figure(pizzicato, "..5...8...7...5.", "mp", "F2")
    night.sustain(pad, "p<mp", "Ab3", "Bb4")
    night.play(english_horn, "-:2 F4:1 Ab4 | G4:3 -:1 | -:2 C5:1 Ab4 | F4:3 -:1", "mp", bar=1)
    night.play(flute, "-:1 Eb5:.5 F5 G5:2 | F5:1.5 Db5:.5 C5:2 | D5:2 C#5", "mp", bar=6)

    back = score.section("Return", HARMONY)
    groove(back, "mf<f", walk=WALK_ON)
    comp(back, "mf")
    back.play(trumpet, THEME, "f")
    back.play(english_horn, ANSWER, "mf")
    back.play(violins, "A5:4 | B5:2 A5 | A5:4 | G5:2 F5 | F5:4 | E5 | D5:2 F5 | E5:4", "mp<mf")
    back.sustain([celli, violas, seconds], "mp<mf", "D3", "D5", voices=4)
    back.sustain(tines, "mf", "F3", "E5", voices=4, held=0.5)
    back.drums(kit, "f", 8, snare="........x.x.xxxx", tom2="..............xx")

    view = score.section("Climax", OPEN)
    view.play(violins, SONG, "f")
    view.play(flute, SONG, "mf")
    view.play(trumpet,
              "D4:1 F4 A4:2 | G4:3 -:1 | E4:1 G4 C5:2 | A4:3 -:1 | F4:1 Bb4 D5:2 | E5:3 -:1 | C5:1 A4 F4:2 | E4 A4",
              "mf<f")
    view.play(celli, SONG_BELOW, "f")
    view.sustain([violas, seconds], "mf<f", "C4", "C5", voices=3)
    view.sustain(horns, "mf", "A3", "F4")
    view.figure(bass, "1-.1..5.8-..5.3.", "f", "F1")
    view.drums(kit, "f", kick="x.....x.x.o...x.", snare="....x..o....x..o", ride="x.x.x.x.x.x.x.x.")
    view.hit(kit, "crash", 1, loud="mf")
    view.hit(kit, "crash", 5, loud="mf")
    comp(view, "f")

    outro = score.section("Ending", "Dm9 | G6 | Dm9 | G6 | Bbmaj7 | Dm9", last_bpm=84)
    groove(outro, "mf>p", (1, 4))
    outro.play(trumpet, "-:.5 A4 D5:1.5 E5:.5 F5:1 | E5:4", "mf>mp")
    outro.play(vibraphone, "-:.5 A4 D5:1.5 E5:.5 F5:1 | E5:4 | -:4 | -:2 A5:.5 F5 E5 A4", "mp", bar=3)
    outro.sustain(tines, "mp>p", "F3", "E5", voices=4)
    outro.sustain(pad, "p>pp", "A3", "A4")
    outro.sustain([violas, seconds], "mp>pp", "A3", "D5", voices=3)
    outro.play(bass, "Bb1:4 | D2", "mf>p", bar=5)
    return score
