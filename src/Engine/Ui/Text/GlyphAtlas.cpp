/*
 * Packs glyph bitmaps and round corners into single-channel square textures, row by row from left
 * to right. Add places a bitmap at the cursor made of nextX_ and rowY_, which belongs to the last
 * page alone, so earlier pages take nothing more. Corner computes a bitmap the first time a kind
 * is asked for, sends it through Add and afterwards answers from its map. Pictures point into the
 * pages, so Clear drops the map together with them.
 */
#include "Engine/Ui/Text/GlyphAtlas.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Ordovan::Engine {

namespace {

constexpr int WhiteSize = 4;
// Blank pixels around each glyph, so that filtering takes in nothing of its neighbours.
constexpr int Gap = 1;
// Any page takes it beside the white spot.
constexpr int LargestGlyph = GlyphAtlas::PageSize / 2;

// The half pixel spreads the edge over one pixel: with Radius 8, a distance of 7.5 gives 1, 8
// gives 0.5 and 8.5 gives 0.
float Coverage(const CornerKind& kind, float distance) {
    const auto radius = static_cast<float>(kind.Radius);
    const auto within = [distance](float edge) { return std::clamp(edge - distance + 0.5f, 0.0f, 1.0f); };
    if (kind.Shadow > 0) {
        // Radius 8, Shadow 4 and distance 10 leave 1 - 2/4 = 0.5, squared 0.25.
        const float left = std::clamp(1 - (distance - radius) / static_cast<float>(kind.Shadow), 0.0f, 1.0f);
        return (1 - within(radius)) * left * left;
    }
    return kind.Line > 0 ? within(radius) - within(radius - static_cast<float>(kind.Line)) : within(radius);
}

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
    // The first row begins beside the white spot and counts its height, so that the next row
    // starts below it.
    nextX_ = WhiteSize + Gap;
    rowY_ = 0;
    rowHeight_ = WhiteSize;
}

void GlyphAtlas::Clear() {
    pages_.clear();
    corners_.clear();
    AddPage();
}

const GlyphPicture& GlyphAtlas::Corner(const CornerKind& kind) {
    const auto [corner, isNew] = corners_.try_emplace(kind);
    if (isNew) {
        const int size = kind.Size();
        FontFace::Bitmap bitmap{0, 0, size, size, {}};
        for (int i = 0; i < size * size; ++i) {
            const float distance = std::hypot(static_cast<float>(i % size) + 0.5f, static_cast<float>(i / size) + 0.5f);
            bitmap.Coverage.push_back(static_cast<std::uint8_t>(std::lround(255 * Coverage(kind, distance))));
        }
        // A corner too large for Add is kept as a picture without a page.
        corner->second = Add(bitmap);
    }
    return corner->second;
}

GlyphPicture GlyphAtlas::Add(const FontFace::Bitmap& bitmap) {
    const int width = bitmap.Width;
    const int height = bitmap.Height;
    if (width == 0 || height == 0 || std::max(width, height) > LargestGlyph) {
        return {};
    }
    // The row must be settled before the height is tested, as a new row may run off the page.
    // AddPage then sets the cursor anew.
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
