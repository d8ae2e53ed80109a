/*
 * Draws all signs into one shared texture and hands out sprites that each show one cell of it. The
 * number of a Glyph is its index everywhere: it picks the drawing, the cell that Sheet fills and
 * the part that SpriteOf cuts out. These three must therefore agree on the order of the signs and
 * on the number of columns. The texture is made when the first sprite is asked for, and later
 * calls only work out a rectangle.
 */
#include "UI/Look/Pictures/Glyph.h"

#include <array>
#include <sstream>
#include <vector>

#include "UI/Look/Pictures/GlyphShape.h"

namespace Ordovan::UI {

namespace {

using Engine::Texture;

// Signs stand side by side in one texture, so that a whole panel of them is one draw call.
constexpr int Size = 64;
constexpr int Columns = 8;
// Glyph::Count has to stay the last entry of the enum, since it sizes both the table and the
// texture. It has no drawing of its own and is not meant for SpriteOf.
constexpr int Count = static_cast<int>(Glyph::Count);
// Rounds up, so that a last row that is only partly filled still gets its room: 42 signs give (42
// + 7) / 8 = 6 rows, and a texture of 512 by 384 pixels.
constexpr int Rows = (Count + Columns - 1) / Columns;

/// What each is made of, in the order of Glyph: see GlyphShape.
constexpr std::array<std::string_view, Count> Drawings{
    // Stop
    "area 24 24 76 24 76 76 24 76",
    // AttackMove
    "ring 50 50 27 line 50 6 50 30 line 50 70 50 94 line 6 50 30 50 line 70 50 94 50 dot 50 50 7",
    // Reverse
    "line 40 50 86 50 area 10 50 44 78 44 22",
    // Scatter
    "dot 50 50 9 line 36 36 18 18 line 64 36 82 18 line 36 64 18 82 line 64 64 82 82 area 6 6 30 10 10 30 "
    "area 94 6 90 30 70 10 area 6 94 10 70 30 90 area 94 94 70 90 90 70",
    // Stance
    "loop 50 92 86 79 80 40 50 10 20 40 14 79",
    // Ability
    "star 50 52 46 20",
    // Unload
    "line 50 94 50 58 area 50 34 26 62 74 62 line 12 36 12 12 line 12 12 88 12 line 88 12 88 36",
    // Possess
    "loop 6 50 28 72 50 79 72 72 94 50 72 28 50 21 28 28 dot 50 50 14",
    // DecoyAdd
    "loop 50 92 92 50 50 8 8 50 line 50 34 50 66 line 34 50 66 50",
    // Pan
    "line 50 20 50 80 line 20 50 80 50 area 50 98 34 76 66 76 area 50 2 66 24 34 24 area 2 50 24 34 24 66 "
    "area 98 50 76 66 76 34",
    // Box
    "line 12 12 32 12 line 68 12 88 12 line 12 88 32 88 line 68 88 88 88 line 12 12 12 32 line 12 68 12 88 "
    "line 88 12 88 32 line 88 68 88 88",
    // Home
    "area 50 92 6 50 94 50 area 20 52 80 52 80 10 20 10 cut area 42 10 58 10 58 36 42 36",
    // Alert
    "loop 50 90 92 14 8 14 line 50 40 50 62 dot 50 27 7",
    // Credits
    "ring 50 50 40 line 62 66 44 66 line 44 66 38 59 line 38 59 44 51 line 44 51 56 49 line 56 49 62 41 "
    "line 62 41 56 34 line 56 34 38 34 line 50 75 50 25",
    // Bolt
    "area 62 98 18 44 46 44 36 2 82 58 54 58",
    // Buildings
    "area 8 8 8 56 36 72 36 50 64 72 64 50 78 58 78 94 92 94 92 8 cut area 24 18 38 18 38 32 24 32 "
    "cut area 60 18 74 18 74 32 60 32",
    // Defenses
    "area 22 8 78 8 70 56 30 56 area 18 62 82 62 82 90 68 90 68 78 58 78 58 90 42 90 42 78 32 78 32 90 18 90",
    // Infantry
    "area 22 52 78 52 74 74 62 86 38 86 26 74 line 14 50 86 50 area 30 42 70 42 64 22 50 14 36 22",
    // Vehicles
    "area 30 58 66 58 70 78 36 78 line 66 70 96 74 area 10 52 90 52 96 38 4 38 area 12 32 88 32 78 14 22 14",
    // Aircraft
    "area 50 98 58 66 96 40 96 30 58 42 56 20 70 8 70 2 50 8 30 2 30 8 44 20 42 42 4 30 4 40 42 66",
    // Vanguard
    "area 50 98 92 82 86 34 50 2 14 34 8 82 cut star 50 52 34 14",
    // Syndicate
    "area 24 78 42 90 40 56 10 10 area 49 88 68 99 64 60 32 1 area 75 78 93 88 89 56 56 10",
    // Cancel
    "line 22 22 78 78 line 22 78 78 22",
    // Check
    "line 16 50 40 24 line 40 24 86 78",
    // Leave
    "line 14 12 14 88 line 14 88 52 88 line 14 12 52 12 line 36 50 72 50 area 96 50 68 72 68 28",
    // Sell
    "loop 46 90 90 90 90 46 48 8 8 48 dot 72 72 8",
    // Repair
    "line 18 18 60 60 ring 70 70 22 cut area 66 74 74 66 100 92 92 100",
    // Settings
    "ring 50 50 25 line 50 82 50 92 line 50 8 50 18 line 8 50 18 50 line 82 50 92 50 line 27 27 20 20 "
    "line 73 27 80 20 line 27 73 20 80 line 73 73 80 80",
    // Music
    "dot 26 20 16 dot 74 30 16 line 36 22 36 84 line 84 32 84 94 line 36 80 84 90",
    // Sound
    "area 8 36 26 36 50 14 50 86 26 64 8 64 line 62 38 68 50 line 68 50 62 62 line 76 26 86 50 line 86 50 76 74",
    // Muted
    "area 8 36 26 36 50 14 50 86 26 64 8 64 line 62 38 90 62 line 62 62 90 38",
    // Previous
    "area 20 22 32 22 32 78 20 78 area 34 50 80 80 80 20",
    // Next
    "area 66 50 20 20 20 80 area 68 22 80 22 80 78 68 78",
    // Play
    "area 28 16 28 84 86 50",
    // Pause
    "area 24 18 42 18 42 82 24 82 area 58 18 76 18 76 82 58 82",
    // Plus
    "line 50 20 50 80 line 20 50 80 50",
    // Minus
    "line 20 50 80 50",
    // Left
    "line 64 20 34 50 line 34 50 64 80",
    // Right
    "line 36 20 66 50 line 66 50 36 80",
    // Flag
    "line 24 6 24 94 area 30 94 90 74 30 50",
    // Help
    "arc 50 68 20 -55 180 line 61 52 50 42 line 50 42 50 36 dot 50 16 7",
    // Heading
    "area 50 96 86 6 50 26 14 6",
};

// An array with too few initialisers fills up with empty strings at its end, so a forgotten
// drawing leaves the last one empty and stops the build. One too many does not compile either. Two
// drawings in the wrong order go unnoticed here, so a new sign must go to the same position in the
// enum and in the table.
static_assert(!Drawings.back().empty(), "Each sign needs its drawing, in the order of Glyph.");

// Runs the drawing code once and keeps the texture for the rest of the program, so the sprites
// that refer to it stay valid. All drawings are parsed here: an unknown shape word in any of them
// throws FormatError at the first request for a sign, whichever sign that was.
Texture& Sheet() {
    static Texture& sheet = *[] {
        // The single channel holds how much of a pixel is covered and not a colour, hence no sRGB
        // conversion. Mipmaps keep the signs smooth where they are shown much smaller than their
        // 64 pixels, such as at 16.
        auto* texture = new Texture("[Signs]", {.Width = Columns * Size,
                                                .Height = Rows * Size,
                                                .Format = Engine::TextureFormat::R8,
                                                .Filter = Engine::TextureFilter::Trilinear,
                                                .Srgb = false,
                                                .Mipmaps = true});
        for (int i = 0; i < Count; ++i) {
            // Evaluated from left to right: the whole-number division has to come before the
            // multiplication to give the start of a row. Credits has index 13, so it goes to
            // column 5 and row 1, at pixel 320, 64.
            texture->Upload(i % Columns * Size, i / Columns * Size, Size, Size,
                            GlyphShape(Drawings[static_cast<std::size_t>(i)]).Cover(Size));
        }
        return texture;
    }();
    return sheet;
}

}  // namespace

Engine::Sprite SpriteOf(Glyph glyph) {
    const int index = static_cast<int>(glyph);
    constexpr float Width = 1.0f / Columns;
    constexpr float Height = 1.0f / Rows;
    return {.Picture = Sheet(),
            .Part = {static_cast<float>(index % Columns) * Width, static_cast<float>(index / Columns) * Height, Width,
                     Height}};
}

}  // namespace Ordovan::UI
