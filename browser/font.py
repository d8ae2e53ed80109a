"""Cuts a font down to the letters and signs of our languages.

    font.py /usr/share/fonts/truetype/play/Play-Bold.ttf Ordovan-Bold.ttf Play=Ordovan

The last word changes its name: some licences keep that for the whole font.
"""

import sys

from fontTools import subset, ttLib

LETTERS = [*range(0x20, 0x250), *range(0x2000, 0x27C0)]
UNUSED = ['GPOS', 'GSUB', 'GDEF', 'MATH', 'FFTM', 'feat', 'morx']
COPYRIGHT, FAMILY, STYLE, FULL_NAME, POSTSCRIPT_NAME, LICENCE, LICENCE_ADDRESS = 0, 1, 2, 4, 6, 13, 14
NAMES = [FAMILY, FULL_NAME, POSTSCRIPT_NAME]

source, target, *change = sys.argv[1:]
font = ttLib.TTFont(source)
options = subset.Options(legacy_kern=True, hinting=False,
                         name_IDs=[COPYRIGHT, STYLE, *NAMES, LICENCE, LICENCE_ADDRESS])
options.drop_tables += UNUSED
cutter = subset.Subsetter(options)
cutter.populate(unicodes=LETTERS)
cutter.subset(font)
if font['kern'].version == 1:
    del font['kern']  # Apple's: the game can't read it, and Firefox complains
for record in font['name'].names:
    if change and record.nameID in NAMES:
        record.string = str(record).replace(*change[0].split('='))
font.save(target)
