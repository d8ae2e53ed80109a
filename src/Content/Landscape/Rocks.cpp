#include "Content/Landscape/Rocks.h"

#include "Base/RandomStream.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// Cuts faces, paints those that look up, and stretches the whole into its box.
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
        const float up = std::clamp((vertex.Normal.y - stone.Steepest) * 3, 0.0f, 1.0f);
        const float tone = 0.78f + 0.22f * std::min(vertex.Position.y * 2.5f, 1.0f);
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

}  // namespace Ordovan::Content
