#include "Engine/Render/OpenGl/HiddenAreas.h"

#include <algorithm>
#include <span>

namespace Ordovan::Engine {

namespace {

constexpr std::uint32_t FaintestAlpha = 230;
/// Smaller ones aren't worth it.
constexpr float SmallestSide = 24;
constexpr float SmallestArea = 6000;

bool IsPlain(std::span<const DrawVertex, 4> box) {
    return std::ranges::all_of(
        box, [&](const DrawVertex& corner) { return corner.Uv == box[0].Uv && corner.Color >> 24 >= FaintestAlpha; });
}

bool IsUpright(std::span<const DrawVertex, 4> box) {
    return box[0].Position.x == box[1].Position.x && box[1].Position.y == box[2].Position.y &&
           box[2].Position.x == box[3].Position.x && box[3].Position.y == box[0].Position.y;
}

}  // namespace

std::vector<Rectangle> HiddenAreas(const DrawList& interface) {
    // Of each box: two triangles between four corners in a row.
    constexpr std::uint32_t IndicesOfBox = 6;
    std::vector<Rectangle> areas;
    for (const DrawCommand& command : interface.Commands) {
        const Rectangle& clip = command.Clip;
        for (std::uint32_t i = 0; i + IndicesOfBox <= command.IndexCount; i += IndicesOfBox) {
            const std::uint32_t first = interface.Indices[command.FirstIndex + i];
            if (first + 4 > interface.Vertices.size()) {
                continue;
            }
            const std::span<const DrawVertex, 4> box(&interface.Vertices[first], 4);
            const Vector2 low = glm::max(box[0].Position, Vector2(clip.X, clip.Y));
            const Vector2 high = glm::min(box[2].Position, Vector2(clip.X + clip.Width, clip.Y + clip.Height));
            const Vector2 size = high - low;
            if (std::min(size.x, size.y) >= SmallestSide && size.x * size.y >= SmallestArea && IsUpright(box) &&
                IsPlain(box)) {
                areas.push_back({low.x, low.y, size.x, size.y});
            }
        }
    }
    return areas;
}

}  // namespace Ordovan::Engine
