#include "Content/Landscape/Apron.h"

#include "Base/PerlinNoise.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr float SlabSize = 6;
constexpr float LineWidth = 0.45f;
constexpr Color Paint = Color::Hex(0xD8AE33);

void AddLine(MeshData& apron, const Vector2& center, const Vector2& size, float height) {
    const auto first = static_cast<std::uint32_t>(apron.Vertices.size());
    for (const Vector2 corner : {Vector2(-0.5f, -0.5f), Vector2(0.5f, -0.5f), Vector2(-0.5f, 0.5f), Vector2(0.5f)}) {
        const Vector2 at = center + corner * size;
        apron.Vertices.push_back({{at.x, height, at.y}, {0, 1, 0}, {}, Paint.Packed()});
    }
    apron.Indices.insert(apron.Indices.end(), {first, first + 2, first + 1, first + 1, first + 2, first + 3});
}

}  // namespace

MeshData Apron(float width, float depth, float top) {
    MeshData apron;
    const Vector2 count = glm::max(glm::round(Vector2(width, depth) / SlabSize), Vector2(1));
    const Vector2 slab = Vector2(width, depth) / count;
    for (float row = 0; row < count.y; ++row) {
        for (float column = 0; column < count.x; ++column) {
            const Vector2 at = (Vector2(column, row) + 0.5f) * slab - Vector2(width, depth) / 2.0f;
            const float worn = PerlinNoise(column * 0.73f + 0.4f, row * 0.61f + 0.7f);
            apron.Append(Box({slab.x - 0.12f, 0.6f, slab.y - 0.12f}, 0.07f), Pose({at.x, top - 0.3f, at.y}),
                         Mix(Color::Hex(0x77797A), Color::Hex(0xA7A69F), worn));
        }
    }
    const float line = top + 0.015f;
    const Vector2 half = Vector2(width, depth) / 2.0f - 1.2f;
    for (const float side : {-1.0f, 1.0f}) {
        AddLine(apron, {0, side * half.y}, {2 * half.x + LineWidth, LineWidth}, line);
        AddLine(apron, {side * half.x, 0}, {LineWidth, 2 * half.y}, line);
    }
    for (float dash = 1.6f - half.x; dash + 2.4f < half.x - 1.6f; dash += 4) {
        AddLine(apron, {dash + 1.2f, 0}, {2.4f, 0.7f * LineWidth}, line);
    }
    for (float dash = 1.6f - half.y; dash + 2.4f < half.y - 1.6f; dash += 4) {
        AddLine(apron, {0, dash + 1.2f}, {0.7f * LineWidth, 2.4f}, line);
    }
    return apron;
}

}  // namespace Ordovan::Content
