"""Cuts the game's fonts down to what it writes with them.

    fonts.py src build/browser/fonts

DejaVu only lends the signs that Play lacks. Play changes its name: its licence keeps that for the whole font.
"""

import sys
from pathlib import Path

from fontTools import subset, ttLib

INSTALLED = Path('/usr/share/fonts/truetype')
LETTERS = range(0x20, 0x180)  # what players may type in any language of ours; the signs are found in the texts
UNUSED = ['GPOS', 'GSUB', 'GDEF', 'MATH', 'FFTM', 'feat', 'morx']
COPYRIGHT, FAMILY, STYLE, FULL_NAME, POSTSCRIPT_NAME, LICENCE, LICENCE_ADDRESS = 0, 1, 2, 4, 6, 13, 14
NAMES = [FAMILY, FULL_NAME, POSTSCRIPT_NAME]


def cut(name, characters):
    """Answers which of them the font lacks."""
    font = ttLib.TTFont(INSTALLED / name)
    lacking = characters - font.getBestCmap().keys()
    options = subset.Options(legacy_kern=True, hinting=False,
                             name_IDs=[COPYRIGHT, STYLE, *NAMES, LICENCE, LICENCE_ADDRESS])
    options.drop_tables += UNUSED
    cutter = subset.Subsetter(options)
    cutter.populate(unicodes=characters)
    cutter.subset(font)
    if 'kern' in font and font['kern'].version == 1:
        del font['kern']  # Apple's: the game can't read it, and Firefox complains
    for record in font['name'].names:
        if record.nameID in NAMES:
            record.string = str(record).replace('Play', 'Ordovan')
    font.save(target / Path(name).name.replace('Play', 'Ordovan'))
    return lacking


source, target = map(Path, sys.argv[1:])
written = {ord(sign) for file in source.rglob('*.*') for sign in file.read_text('utf-8')}
for main, other in ('Play-Regular', 'DejaVuSans'), ('Play-Bold', 'DejaVuSans-Bold'):
    cut(f'dejavu/{other}.ttf', cut(f'play/{main}.ttf', written.union(LETTERS)))
