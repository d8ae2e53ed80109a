#include "Engine/Ui/Text/FontFace.h"

#include <algorithm>

#include "Base/Errors.h"

#include FT_OUTLINE_H

namespace Ordovan::Engine {

FontFace::FontFace(FT_Library library, const std::string& path) {
    if (FT_New_Face(library, path.c_str(), 0, &face_) != 0) {
        throw IoError("The font " + path + " can't be read.");
    }
    if (!FT_IS_SCALABLE(face_)) {
        FT_Done_Face(face_);
        throw IoError("The font " + path + " has no outlines.");
    }
}

FontFace::~FontFace() {
    FT_Done_Face(face_);
}

void FontFace::Load(unsigned glyph, int pixels) {
    if (pixels != pixels_) {
        FT_Set_Pixel_Sizes(face_, 0, static_cast<FT_UInt>(pixels));
        pixels_ = pixels;
    }
    // Light hinting sets lines on whole pixels from top to bottom only: widths stay true.
    if (FT_Load_Glyph(face_, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) {
        FT_Load_Glyph(face_, 0, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP);
    }
}

float FontFace::Advance(unsigned glyph, int pixels) {
    Load(glyph, pixels);
    return static_cast<float>(face_->glyph->linearHoriAdvance) / 65536;
}

float FontFace::Kerning(unsigned left, unsigned right, int pixels) const {
    FT_Vector distance{};
    if (!FT_HAS_KERNING(face_) || FT_Get_Kerning(face_, left, right, FT_KERNING_UNSCALED, &distance) != 0) {
        return 0;
    }
    return Scaled(distance.x, pixels);
}

FontFace::Bitmap FontFace::Render(unsigned glyph, int pixels, float shift, bool makeBold, bool makeItalic) {
    Load(glyph, pixels);
    FT_GlyphSlot slot = face_->glyph;
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE) {
        return {};
    }
    if (makeItalic) {
        const FT_Matrix slant{0x10000, 0x03800, 0, 0x10000};
        FT_Outline_Transform(&slot->outline, &slant);
    }
    if (makeBold) {
        FT_Outline_EmboldenXY(&slot->outline, pixels * 64 / 24, 0);
    }
    FT_Outline_Translate(&slot->outline, static_cast<FT_Pos>(shift * 64), 0);
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) {
        return {};
    }

    const FT_Bitmap& drawn = slot->bitmap;
    const int width = static_cast<int>(drawn.width);
    const int height = static_cast<int>(drawn.rows);
    Bitmap bitmap{slot->bitmap_left, slot->bitmap_top - height, width, height, {}};
    bitmap.Coverage.reserve(static_cast<std::size_t>(width) * height);
    for (int row = height - 1; row >= 0; --row) {
        const std::uint8_t* line = drawn.buffer + static_cast<std::ptrdiff_t>(row) * drawn.pitch;
        bitmap.Coverage.insert(bitmap.Coverage.end(), line, line + width);
    }
    return bitmap;
}

}  // namespace Ordovan::Engine
