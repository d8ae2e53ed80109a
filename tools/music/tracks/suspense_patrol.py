"""Five steps, then a look around: a patrol in five-four that tiptoes, whistles, and once nearly gets caught."""

from score import Score

FILE, TITLE, MOOD = "PeaceTime_4", "Suspense Patrol", "reconnaissance on foot"

GROUND = "Gm | Gm | Cm | Gm | Eb | Am7b5 | D7 | Gm"
ABOVE = "Am | Am | Dm | Am | F | Bm7b5 | E7 | Am"
WHISTLE = """D5:1.5 C#5:.5 D5:1 Bb4 G4 | Bb4:1.5 A4:.5 G4:1 D4:2 |
             Eb5:1.5 D5:.5 Eb5:1 C5 G4 | Bb4:1.5 A4:.5 Bb4:1 G4:2 |
             G4:1.5 F4:.5 G4:1 Bb4 Eb5 | Eb5:1.5 C5:.5 A4:1 C5:2 |
             D5:1.5 C5:.5 A4:1 F#4 A4 | G4:3 -:2"""
REPLY = """-:3 G5:.5 F#5 G5:1 | -:3 D5:.5 C#5 D5:1 | -:3 G5:.5 F#5 G5:1 | -:3 D5:.5 C#5 D5:1 |
           -:3 Bb5:.5 A5 Bb5:1 | -:3 Eb5:.5 D5 C5:1 | -:3 A5:.5 F#5 D5:1 | G5:.5 F#5 G5:1 -:3"""
HILL = "Eb | Bb/D | Cm | Gm | Ab | Eb/G | Am7b5 | D"
VIEW = "G5:3 F5:1 Eb5 | F5:3 D5:2 | Eb5:3 G5:2 | D5:3 Bb4:2 | C5:3 Eb5:2 | Bb4:3 Eb5:2 | C5:3 Eb5:2 | D5:3 F#5:2"
VIEW_BELOW = "Bb3:3 G3:2 | Bb3:2 F3:3 | G3:3 Eb3:2 | Bb3:2 G3:3 | Ab3:3 C4:2 | G3:2 Bb3:3 | C4:3 A3:2 | F#3:3 A3:2"


def compose() -> Score:
    score = Score(bpm=116, bar=5)
    basses = score.part("pizzicato basses", -3)
    celli = score.part("pizzicato celli", -4)
    plucked = score.part("pizzicato violins", -7)
    snare = score.part("field drums", -10)
    kit = score.part("band kit", -13, hall=-9)
    timpani = score.part("timpani", -8)
    bassoon = score.part("bassoon", -3)
    clarinet = score.part("clarinet", -1)
    flute = score.part("flute", -5)
    trumpet = score.part("muted trumpet", -2)
    horns = score.part("horns", -4)
    marimba = score.part("marimba", -9)
    glockenspiel = score.part("glockenspiel", -13)
    violins = score.part("violins", -2)
    seconds = score.part("violins 2", -8)
    violas = score.part("violas", -6)
    bowed = score.part("celli", -7)
    shiver = score.part("tremolo violins", -7)
    growl = score.part("tremolo celli", -6)
    pad = score.part("pad", -14)
    cymbals = score.part("cymbals", -12)

    def patrol(section, loud, bars=None):
        """The steps follow the harmony, with a quick look to the side after the second."""
        for number, chord in enumerate(section.chords):
            if bars and not bars[0] <= number + 1 <= bars[1]:
                continue
            fifth, aside = ("Db3", "C3") if chord.name.endswith("b5") else ("D3", "C#3")
            steps = f"G2:1 {fifth}:.5 {aside} {fifth}:1 G3 {fifth}"
            section.play(celli, steps, loud, number + 1, (chord.root - 7 + 6) % 12 - 6, held=0.6)
        section.figure(basses, "1-....5-..", loud, "E1", bars, held=0.6)
        section.drums(snare, loud, bars, stick="x..ox.x...|x..ox.x.oo", side="......o...|......o.oo")

    intro = score.section("Intro", "Gm | Gm | Gm | Gm | Gm | D7")
    patrol(intro, "p<mf")
    intro.play(marimba, "-:5 | -:3 G4:.5 F#4 G4:1 | -:5 | -:3 D5:.5 C#5 D5:1 | -:5", "mp", bar=1)
    intro.drums(kit, "mp", (3, 6), triangle="x.........", shaker="xoxoxoxoxo")
    intro.sustain(pad, "pp<p", "G3", "G4", (3, 6))

    first = score.section("A", GROUND)
    patrol(first, "mf")
    first.play(bassoon, WHISTLE, "mf", up=-12)
    first.play(marimba, REPLY, "mp", up=-12)
    first.drums(kit, "mp", shaker="xoxoxoxoxo")

    again = score.section("A, with company", GROUND)
    patrol(again, "mf")
    again.play(clarinet, WHISTLE, "mf")
    again.play(flute, REPLY, "mp")
    again.play(plucked, REPLY, "mp")
    again.sustain([violas, seconds], "pp<mp", "G3", "D5", voices=3)
    again.drums(kit, "mp", shaker="xoxoxoxoxo", tambourine="......x...")
    again.play(horns, "D4:5 | G3 | C4 | D4 | Eb4 | C4 | C4:3 A3:2 | Bb3:3 -:2", "p<mp")

    hill = score.section("B", HILL)
    hill.play(violins, VIEW, "mp<f")
    hill.play(violas, VIEW_BELOW, "mp<mf")
    hill.sustain([bowed, seconds], "p<mf", "G3", "D5", voices=3)
    hill.figure(basses, "1---.5--..", "mf", "E2")
    hill.figure(celli, "1.5.8.5.8.", "mp<mf", "G2", held=0.6)
    hill.play(glockenspiel, "G5:3 -:2 | F5:3 -:2 | Eb5:3 -:2 | D5:3 -:2 | C5:3 -:2 | Eb5:3 -:2", "mp", up=12)
    hill.drums(snare, "p<mf", side="x.ooxox.oo")
    hill.roll(timpani, "D2", 8, 5, "p<f")

    danger = score.section("Nearly caught", "Gm | Gm | Ebm/Gb | Ebm/Gb | F | F | D7b9 | D7b9")
    danger.sustain([shiver, shiver, shiver], "p<f", "G4", "C6", (1, 6))
    danger.play(growl, "G2:5 | G2 | Gb2 | Gb2 | F2 | F2", "mp<f")
    danger.play(trumpet, "-:1 D5:.5 Eb5 D5:1 -:2 | -:5 | -:1 Bb4:.5 B4 Bb4:1 -:2", "mp<mf")
    danger.play(bassoon, "-:1 G3:.5 Ab3 G3:1 -:2 | -:5 | -:1 Gb3:.5 G3 Gb3:1 -:2", "mf", bar=2)
    danger.figure(timpani, "1.........|1.....1.1.", "mp<f", "D2", (1, 6))
    danger.drums(snare, "p<f", (5, 6), side="o.o.o.o.oo|xxxxxxx333")
    danger.play(horns, "F4:1! -:4", "f", bar=7)
    danger.play(trumpet, "Eb5:1! -:4", "f", bar=7)
    danger.hit(cymbals, "choke", 7, 1, "f")
    danger.play(celli, "D3:1! -:4 | -:2 D3:.5 Eb3 D3:1 C#3", "mf>p", bar=7)

    above = score.section("A, a tone higher", ABOVE)
    patrol(above, "mf<f")
    above.play(trumpet, WHISTLE, "f", up=2)
    above.play(clarinet, WHISTLE, "mf", up=-10)
    above.play(flute, REPLY, "mf", up=2)
    above.play(plucked, REPLY, "mf", up=2)
    above.play(glockenspiel, REPLY, "mp", up=14)
    above.sustain([bowed, violas, seconds], "mp<mf", "A2", "E5", voices=4)
    above.play(horns, "E4:5 | A3 | D4 | E4 | F4 | D4 | D4:3 B3:2 | C4:3 -:2", "mp<f")
    above.drums(kit, "mf", shaker="xoxoxoxoxo", tambourine="..x...x...")
    above.figure(timpani, "1.....5...", "mf", "C2")

    summit = score.section("B, with the whole patrol", "F | C/E | Dm | Am | Bb | F/A | Bm7b5 | E", last_bpm=112)
    summit.play(violins, VIEW, "f", up=2)
    summit.play(trumpet, VIEW, "mf", up=2)
    summit.play(violas, VIEW_BELOW, "f", up=2)
    summit.sustain([bowed, seconds, horns], "mf<f", "A2", "E5", voices=3)
    summit.figure(basses, "1---.5--..", "f", "E2")
    summit.figure(celli, "1.5.8.5.8.", "f", "A2", held=0.6)
    summit.drums(snare, "mf", side="x.ooxox.oo", stick="x...x.x...")
    summit.figure(timpani, "1.....1...", "mf", "C2")
    summit.hit(cymbals, "crash", loud="mf")

    outro = score.section("Ending", "Am | Am | F | Am", bpm=108, last_bpm=92)
    patrol(outro, "mf>p", (1, 2))
    outro.play(clarinet, "E5:1.5 D#5:.5 E5:1 C5 A4 | C5:1.5 B4:.5 A4:1 E4:2", "mf>p")
    outro.play(marimba, "-:3 A4:.5 G#4 A4:1 | -:5 | -:3 C5:.5 B4 C5:1 | -:1 A3:1", "mp>p")
    outro.play(basses, "F2:5 | -:1 A2:1", "mp", bar=3)
    outro.sustain(pad, "p>pp", "A3", "A4", (1, 3))
    return score
