#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H

#include <cstdint>
#include <string>
#include <vector>

namespace Ordovan::Engine {

/// One font file, as FreeType reads it. Sizes are whole pixels.
class FontFace {
public:
    /// The shape of a glyph as coverage, rows from the bottom up. `Left` and `Bottom` lead from the pen to its corner.
    struct Bitmap {
        int Left = 0;
        int Bottom = 0;
        int Width = 0;
        int Height = 0;
        std::vector<std::uint8_t> Coverage;
    };

    /// Throws IoError when the file can't be read.
    FontFace(FT_Library library, const std::string& path);
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;
    ~FontFace();

    /// 0 when the font has no such character.
    unsigned GlyphOf(char32_t character) const { return FT_Get_Char_Index(face_, character); }

    float Ascent(int pixels) const { return Scaled(face_->ascender, pixels); }
    float Descent(int pixels) const { return Scaled(-face_->descender, pixels); }
    float Advance(unsigned glyph, int pixels);
    float Kerning(unsigned left, unsigned right, int pixels) const;

    /// Moved to the right by a part of a pixel, so that letters keep their distance at small sizes.
    Bitmap Render(unsigned glyph, int pixels, float shift, bool makeBold, bool makeItalic);

private:
    float Scaled(FT_Pos units, int pixels) const {
        return static_cast<float>(units) * static_cast<float>(pixels) / static_cast<float>(face_->units_per_EM);
    }
    void Load(unsigned glyph, int pixels);

    FT_Face face_ = nullptr;
    int pixels_ = 0;
};

}  // namespace Ordovan::Engine
