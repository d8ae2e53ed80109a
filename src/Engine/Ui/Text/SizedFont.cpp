/*
 * Finds, measures and draws the glyphs of one font at one size and keeps the results by character.
 * Find settles the face and advance on first use, while Picture draws into the atlas only when a
 * certain shift within the pixel is first needed. ForgetPictures empties just the pictures, so
 * glyph references held by laid out texts stay good.
 */
#include "Engine/Ui/Text/SizedFont.h"

#include <cmath>

namespace Ordovan::Engine {

namespace {

// From here on a whole pixel more or less between two letters can't be seen.
constexpr int LargeText = 32;

}  // namespace

SizedFont::SizedFont(const Font& font, const Font& fallback, bool bold, bool italic, int pixels)
    : styles_{font.In(bold, italic), fallback.In(bold, italic)},
      pixels_(pixels),
      ascent_(std::round(styles_[0].Face->Ascent(pixels))),
      lineHeight_(ascent_ + std::round(styles_[0].Face->Descent(pixels))) {}

SizedFont::Glyph& SizedFont::Find(char32_t character) {
    const auto [place, added] = glyphs_.try_emplace(character);
    Glyph& glyph = place->second;
    if (added) {
        glyph.Style = styles_[0];
        for (const Font::Style& style : styles_) {
            // Index 0 means that the face lacks the character. If both do, the first style stays
            // with index 0.
            if (const unsigned index = style.Face->GlyphOf(character)) {
                glyph.Style = style;
                glyph.Index = index;
                break;
            }
        }
        glyph.Advance = glyph.Style.Face->Advance(glyph.Index, pixels_);
    }
    return glyph;
}

float SizedFont::Kerning(const Glyph& left, const Glyph& right) const {
    // Indices mean something only within their own face, so a pair across font and fallback has no
    // kerning.
    return left.Style.Face == right.Style.Face ? left.Style.Face->Kerning(left.Index, right.Index, pixels_) : 0;
}

const GlyphPicture& SizedFont::Picture(GlyphAtlas& atlas, Glyph& glyph, float x, float& wholePixel) const {
    const int shifts = pixels_ < LargeText ? Shifts : 1;
    // At 16 pixels, x = 10.3 gives 41 steps, so whole pixel 10 and slot 1; x = 10.9 rounds up to
    // 44 steps, so pixel 11 and slot 0. Large text always uses slot 0.
    const float steps = std::round(x * static_cast<float>(shifts));
    wholePixel = std::floor(steps / static_cast<float>(shifts));
    const float shift = steps / static_cast<float>(shifts) - wholePixel;
    auto& picture = glyph.Pictures[static_cast<std::size_t>(shift * Shifts)];
    if (!picture) {
        picture = atlas.Add(
            glyph.Style.Face->Render(glyph.Index, pixels_, shift, glyph.Style.MadeBold, glyph.Style.MadeItalic));
    }
    return *picture;
}

void SizedFont::ForgetPictures() {
    for (auto& [character, glyph] : glyphs_) {
        glyph.Pictures = {};
    }
}

}  // namespace Ordovan::Engine
