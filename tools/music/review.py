"""What can be said about a track without ears: where notes rub, who plays out of reach, and how sections differ."""

import numpy as np

import mixing


def tell(title, score) -> None:
    print(f"\n{title}: {score.seconds(score.beats()):.0f} s")
    for part in score.parts:
        keys = [note.pitch for note in part.notes if not note.sound]
        if keys and (min(keys) < part.instrument.low or max(keys) > part.instrument.high):
            reach = f"natural are {part.instrument.low} to {part.instrument.high}"
            print(f"  {part.name} plays {min(keys)} to {max(keys)}, {reach}")
    for section in score.sections:
        playing = [part.name for part in score.parts for note in part.notes
                   if section.start <= note.start < section.end]
        print(f"  {score.seconds(section.start):5.0f} s  {section.name:16} {section.beats / section.bar:3.0f} bars, "
              f"{len(set(playing)):2} parts, {len(playing) / section.beats:4.1f} notes a beat")
        for rub in _rubs(score, section):
            print(f"         {rub}")


def _rubs(score, section):
    """Neighbouring notes that are held together on a beat although the chord doesn't ask for both."""
    for beat in np.arange(section.start, section.end, 1.0):
        chord = section.chord(beat - section.start)
        held = [(part.name, note.pitch) for part in score.parts for note in part.notes
                if not note.sound and not part.instrument.kit and note.start <= beat + 0.01
                and note.start + note.length > beat + 0.4]
        strange = {pair for pair in held if pair[1] % 12 not in chord.classes() | {chord.bass}}
        for name, key in sorted(strange):
            others = [f"{other} {pitch}" for other, pitch in held if (pitch - key) % 12 in (1, 11)]
            if others:
                bar, place = divmod(beat - section.start, section.bar)
                where = f"bar {bar + 1:.0f} beat {place + 1:.0f} {chord.name}"
                yield f"{where}: {name} {key} against {', '.join(sorted(set(others)))}"


BANDS = ((20, 150), (150, 600), (600, 2500), (2500, 16000))


def listen(score, sound) -> None:
    """Loudness of each section, and how much of it lies in the bass, the middle and the treble."""
    for section in score.sections:
        start, end = (round(score.seconds(beat) * mixing.RATE) for beat in (section.start, section.end))
        part = sound[start:end]
        power = np.abs(np.fft.rfft(part.mean(axis=1))) ** 2
        hertz = np.fft.rfftfreq(len(part), 1 / mixing.RATE)
        bands = [power[(hertz >= low) & (hertz < high)].sum() for low, high in BANDS]
        shares = " ".join(f"{10 * np.log10(band / power.sum()):5.0f}" for band in bands)
        print(f"  {section.name:16} {mixing.loudness(part):6.1f} LUFS, by band {shares} dB")
    print(f"  whole: {mixing.loudness(sound):.1f} LUFS, peak {20 * np.log10(np.abs(sound).max()):.1f} dB")
