#pragma once

#include <array>
#include <optional>
#include <unordered_map>

#include "Engine/Ui/Text/Font.h"
#include "Engine/Ui/Text/GlyphAtlas.h"

namespace Ordovan::Engine {

/// A font in one style and at one size in pixels, with every measure and picture that was needed so far.
class SizedFont {
public:
    /// Small letters are drawn at four places within a pixel, so that their distances look even.
    static constexpr int Shifts = 4;

    struct Glyph {
        Font::Style Style;
        unsigned Index = 0;
        float Advance = 0;
        std::array<std::optional<GlyphPicture>, Shifts> Pictures;
    };

    SizedFont(const Font& font, const Font& fallback, bool bold, bool italic, int pixels);

    int Pixels() const { return pixels_; }
    float Ascent() const { return ascent_; }
    float LineHeight() const { return lineHeight_; }

    /// The fallback's glyph where the font lacks it, and an empty box where both do. The reference stays good.
    Glyph& Find(char32_t character);
    float Kerning(const Glyph& left, const Glyph& right) const;

    /// The picture for a pen at `x`, with the whole pixel that it belongs to.
    const GlyphPicture& Picture(GlyphAtlas& atlas, Glyph& glyph, float x, float& wholePixel) const;
    void ForgetPictures();

private:
    std::array<Font::Style, 2> styles_;
    int pixels_;
    float ascent_;
    float lineHeight_;
    std::unordered_map<char32_t, Glyph> glyphs_;
};

}  // namespace Ordovan::Engine
