#include "Content/Landscape/Rocks.h"

#include <array>

#include "Base/RandomStream.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// Cuts faces, paints those that look up, and stretches the whole into its box. What is shaded stays darker.
MeshData Finish(MeshData rock, const Stone& stone) {
    Bounds box;
    for (const MeshVertex& vertex : rock.Vertices) {
        box.Grow(vertex.Position);
    }
    for (MeshVertex& vertex : rock.Vertices) {
        vertex.Position = (vertex.Position - Vector3(box.Center().x, box.Min.y, box.Center().z)) / box.Size();
    }
    rock.Facet();
    for (MeshVertex& vertex : rock.Vertices) {
        const float up = std::clamp((vertex.Normal.y - 0.45f) * 3, 0.0f, 1.0f);
        const float foot = 0.78f + 0.22f * std::min(vertex.Position.y * 2.5f, 1.0f);
        const float tone = foot * static_cast<float>(vertex.Color & 255) / 255;
        const Color side{stone.Side.R * tone, stone.Side.G * tone, stone.Side.B * tone};
        vertex.Color = Mix(side, stone.Top, up).Packed();
    }
    return rock;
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

MeshData Mesa(std::uint32_t seed, const Stone& stone) {
    struct Layer {
        float Height;
        /// At its foot, and what of it is left at its top.
        float Width;
        float Top;
        /// How much darker it is than the stone, from 0.
        float Shade;
    };
    // Scree, and then hard walls over soft ones that the wind has cut in.
    constexpr Layer Layers[] = {{0.22f, 1, 0.82f, 0.1f},  {0.25f, 0.82f, 0.96f, 0},     {0.06f, 0.84f, 0.99f, 0.42f},
                                {0.24f, 0.74f, 0.95f, 0}, {0.05f, 0.75f, 0.99f, 0.32f}, {0.1f, 0.7f, 0.93f, 0.05f},
                                {0.04f, 0.42f, 0.85f, 0}};
    constexpr int Corners = 14;
    RandomStream chance(seed + 11);
    const auto draw = [&] { return static_cast<float>(chance.Fraction()); };
    std::array<float, Corners> reach{};
    for (float& corner : reach) {
        corner = 0.37f + 0.13f * draw();
    }
    // What is left of the highest layer lies anywhere on the others.
    const float angle = 6.2831853f * draw();
    const Vector3 aside(0.1f * std::cos(angle), 0, 0.1f * std::sin(angle));
    MeshData rock;
    float bottom = 0;
    for (const Layer& layer : Layers) {
        const bool isLast = &layer == std::end(Layers) - 1;
        std::array<Vector2, Corners> outline;
        for (int corner = 0; corner < Corners; ++corner) {
            const float way = 6.2831853f * static_cast<float>(corner) / Corners;
            const float ragged = isLast ? 0.6f + 0.8f * draw() : 0.95f + 0.1f * draw();
            outline[corner] = Vector2(std::cos(way), std::sin(way)) * (layer.Width * reach[corner] * ragged);
        }
        const float tone = 1 - layer.Shade;
        rock.Append(Prism(outline, layer.Height, layer.Top),
                    Pose(Vector3(0, bottom, 0) + (isLast ? aside : Vector3(0))), Color{tone, tone, tone});
        bottom += layer.Height;
    }
    return Finish(std::move(rock), stone);
}

}  // namespace Ordovan::Content
