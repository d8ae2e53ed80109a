#include "Engine/Ui/Text/GlyphAtlas.h"

#include <algorithm>
#include <array>

namespace Ordovan::Engine {

namespace {

constexpr int WhiteSize = 4;
// Blank pixels around each glyph, so that filtering takes in nothing of its neighbours.
constexpr int Gap = 1;
// Any page takes it beside the white spot.
constexpr int LargestGlyph = GlyphAtlas::PageSize / 2;

}  // namespace

void GlyphAtlas::AddPage() {
    auto page = std::make_unique<Texture>(
        "[Glyphs]",
        TextureDescription{.Width = PageSize, .Height = PageSize, .Format = TextureFormat::R8, .Srgb = false});
    page->Upload(std::vector<std::uint8_t>(PageSize * PageSize));
    std::array<std::uint8_t, WhiteSize * WhiteSize> white;
    white.fill(255);
    page->Upload(0, 0, WhiteSize, WhiteSize, white);
    pages_.push_back(std::move(page));
    nextX_ = WhiteSize + Gap;
    rowY_ = 0;
    rowHeight_ = WhiteSize;
}

void GlyphAtlas::Clear() {
    pages_.clear();
    AddPage();
}

GlyphPicture GlyphAtlas::Add(const FontFace::Bitmap& bitmap) {
    const int width = bitmap.Width;
    const int height = bitmap.Height;
    if (width == 0 || height == 0 || std::max(width, height) > LargestGlyph) {
        return {};
    }
    if (nextX_ + width > PageSize) {
        rowY_ += rowHeight_ + Gap;
        nextX_ = 0;
        rowHeight_ = 0;
    }
    if (rowY_ + height > PageSize) {
        AddPage();
    }

    Texture& page = CurrentPage();
    page.Upload(nextX_, rowY_, width, height, bitmap.Coverage);
    constexpr float texel = 1.0f / PageSize;
    const auto place = [](int value) { return static_cast<float>(value); };
    const GlyphPicture picture{
        &page,
        {place(nextX_) * texel, place(rowY_) * texel, place(width) * texel, place(height) * texel},
        {place(bitmap.Left), place(bitmap.Bottom), place(width), place(height)}};
    nextX_ += width + Gap;
    rowHeight_ = std::max(rowHeight_, height);
    return picture;
}

}  // namespace Ordovan::Engine
