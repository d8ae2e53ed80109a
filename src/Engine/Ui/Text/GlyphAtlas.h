#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Engine/Math.h"
#include "Engine/Render/Resources/Texture.h"
#include "Engine/Ui/Text/FontFace.h"

namespace Ordovan::Engine {

/// Where a glyph lies in a page of the atlas, and where its quad goes from the pen.
struct GlyphPicture {
    /// None for blanks.
    Texture* Page = nullptr;
    Rectangle Uv;
    Rectangle Quad;
};

/// The upper right corner of a round box, from the middle of its arc; lengths in pixels.
struct CornerKind {
    int Radius = 0;
    /// Above 0, only a line of this width along the edge.
    int Line = 0;
    /// Above 0, only what fades away outside the edge.
    int Shadow = 0;

    int Size() const { return Radius + Shadow; }
    auto operator<=>(const CornerKind&) const = default;
};

/// Glyphs side by side in a few large textures. Each page holds a white spot too, so that plain rectangles and text
/// share a draw call.
class GlyphAtlas {
public:
    static constexpr int PageSize = 1024;
    /// In the middle of the white spot of every page.
    static constexpr Vector2 White{2.0f / PageSize, 2.0f / PageSize};

    GlyphAtlas() { AddPage(); }

    GlyphPicture Add(const FontFace::Bitmap& bitmap);
    /// The reference is good until Clear.
    const GlyphPicture& Corner(const CornerKind& kind);
    Texture& CurrentPage() const { return *pages_.back(); }
    std::size_t PageCount() const { return pages_.size(); }
    /// Drops every glyph; all pictures handed out before are void.
    void Clear();

private:
    void AddPage();

    std::vector<std::unique_ptr<Texture>> pages_;
    std::map<CornerKind, GlyphPicture> corners_;
    // Glyphs stand in rows; a row is as high as the highest in it.
    int nextX_ = 0;
    int rowY_ = 0;
    int rowHeight_ = 0;
};

}  // namespace Ordovan::Engine
