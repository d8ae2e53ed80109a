#include "Content/Landscape/Rocks.h"

#include "Base/PerlinNoise.h"
#include "Base/RandomStream.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// Cuts faces, paints those that look up, and stretches the whole into its box. What covers the land around it climbs
/// up to `overgrown`, a share of its height.
MeshData Finish(MeshData rock, const Stone& stone, float overgrown = 0) {
    Bounds box;
    for (const MeshVertex& vertex : rock.Vertices) {
        box.Grow(vertex.Position);
    }
    for (MeshVertex& vertex : rock.Vertices) {
        vertex.Position = (vertex.Position - Vector3(box.Center().x, box.Min.y, box.Center().z)) / box.Size();
    }
    rock.Facet();
    for (MeshVertex& vertex : rock.Vertices) {
        const float slope = std::clamp((vertex.Normal.y - 0.45f) * 3, 0.0f, 1.0f);
        const float low = overgrown > 0 ? std::clamp(1.3f - 1.3f * vertex.Position.y / overgrown, 0.0f, 0.9f) : 0;
        const float up = std::max(slope, low);
        const float foot = 0.78f + 0.22f * std::min(vertex.Position.y * 2.5f, 1.0f);
        const Color side{stone.Side.R * foot, stone.Side.G * foot, stone.Side.B * foot};
        vertex.Color = Mix(side, stone.Top, up).Packed();
    }
    return rock;
}

/// 0 at the rim of the square from -1 to 1, so that nothing ends in a cliff there.
float GroundEdge(const Vector2& at) {
    const float out = std::max(std::abs(at.x), std::abs(at.y));
    return std::clamp((1 - out) * 5, 0.0f, 1.0f);
}

}  // namespace

MeshData Boulder(std::uint32_t seed, const Stone& stone) {
    MeshData rock = MeshData::Sphere(8, 6);
    Roughen(rock, seed * 13 + 5, 0.8f);
    for (MeshVertex& vertex : rock.Vertices) {
        vertex.Position.y = std::max(vertex.Position.y, -0.22f);
    }
    return Finish(std::move(rock), stone);
}

MeshData Crag(std::uint32_t seed, const Stone& stone) {
    RandomStream chance(seed + 3);
    MeshData rock;
    for (int tooth = 0; tooth < 4; ++tooth) {
        const auto draw = static_cast<float>(chance.Fraction());
        MeshData shape = MeshData::Cylinder(6, 0.35f + 0.3f * draw);
        Roughen(shape, seed * 17 + tooth, 0.35f);
        const float angle = static_cast<float>(tooth) * 2.2f + draw;
        const float out = tooth == 0 ? 0 : 0.38f;
        const float tall = tooth == 0 ? 1.0f : 0.45f + 0.35f * draw;
        const float wide = tooth == 0 ? 0.85f : 0.62f;
        rock.Append(shape,
                    Pose({std::cos(angle) * out, tall * 0.5f, std::sin(angle) * out},
                         Rotation({6 * std::cos(angle), angle * 60, 6 * std::sin(angle)}), {wide, tall * 0.5f, wide}));
    }
    return Finish(std::move(rock), stone);
}

MeshData Mountain(std::uint32_t seed, const Stone& stone) {
    constexpr std::uint32_t Steps = 15;
    const float shift = static_cast<float>(seed % 97) * 3.7f;
    // Sharp crests where the noise turns.
    const auto ridge = [&](const Vector2& at, float step) {
        return 1 - std::abs(PerlinNoise(at.x * step + shift, at.y * step + 0.6f * shift) - 0.5f) * 2.6f;
    };
    MeshData rock;
    for (std::uint32_t row = 0; row <= Steps; ++row) {
        for (std::uint32_t column = 0; column <= Steps; ++column) {
            Vector2 at = Vector2(column, row) / static_cast<float>(Steps) * 2.0f - 1.0f;
            at += 0.05f * Vector2(std::sin(at.y * 23 + shift), std::cos(at.x * 19 + shift));
            // Spurs run out into the land, and the foot is less steep than the top.
            const float out = glm::length(at) + 0.45f * (PerlinNoise(at.x * 1.9f + shift, at.y * 1.9f) - 0.35f);
            const float inside = std::clamp(1 - out, 0.0f, 1.0f) * GroundEdge(at);
            const float height = std::pow(inside, 1.35f) * (0.4f + 0.6f * ridge(at, 2.1f) + 0.25f * ridge(at, 5.1f));
            rock.Vertices.push_back({{at.x / 2, std::max(height, 0.0f), at.y / 2}});
            if (row < Steps && column < Steps) {
                const std::uint32_t corner = row * (Steps + 1) + column;
                const std::uint32_t above = corner + Steps + 1;
                rock.Indices.insert(rock.Indices.end(), {corner, above, corner + 1, corner + 1, above, above + 1});
            }
        }
    }
    return Finish(std::move(rock), stone, 0.4f);
}

MeshData Mesa(std::uint32_t seed, const Stone& stone) {
    RandomStream chance(seed + 11);
    MeshData rock;
    float width = 1;
    float bottom = 0;
    for (int layer = 0; layer < 4; ++layer) {
        const auto draw = static_cast<float>(chance.Fraction());
        const float tall = 0.2f + 0.14f * draw;
        MeshData shape = MeshData::Cylinder(9, layer % 2 == 0 ? 0.82f : 0.97f);
        Roughen(shape, seed * 19 + layer / 2, 0.3f);
        rock.Append(shape, Pose({0.03f * draw, bottom + tall / 2, 0.03f - 0.06f * draw}, Rotation({0, 13 * draw, 0}),
                                {width, tall / 2, width}));
        bottom += tall * 0.92f;
        width *= layer % 2 == 0 ? 0.88f : 0.95f;
    }
    return Finish(std::move(rock), stone);
}

}  // namespace Ordovan::Content
