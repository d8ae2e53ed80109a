/*
 * Builds each model from simple solids or from single triangles and returns it as plain mesh data,
 * with no state shared between the functions. Most parts pass through Append, which takes a solid,
 * a pose and, for coloured parts, a colour. Barracks, Banners and Windows are separate meshes in
 * the same coordinates, so they fit together only when placed at the same spot, and a change to
 * the walls has to be carried over to the other two.
 */
#include "Models.h"

#include "Base/PerlinNoise.h"
#include "Content/Shaping.h"

namespace Ordovan::Gallery {

using namespace Content;
using namespace Engine;

namespace {

constexpr Color Plaster = Color::Hex(0xD9CBB0);
constexpr Color RoofTile = Color::Hex(0xA6553A);
constexpr Color Timber = Color::Hex(0x7A5A3C);

}  // namespace

MeshData Rock(std::uint32_t seed) {
    MeshData rock;
    MeshData ball = MeshData::Sphere(7, 5);
    // The ball is roughened while still round; the pose then makes it wide and low. Facet comes
    // last, as it works on the finished shape.
    Roughen(ball, seed, 0.75f);
    rock.Append(ball, Pose({0, 0.22f, 0}, Rotation({}), {1.7f, 1.1f, 1.4f}), Color::Hex(0x99938A));
    rock.Facet();
    return rock;
}

MeshData Grass() {
    MeshData tuft;
    for (int blade = 0; blade < 5; ++blade) {
        const float angle = static_cast<float>(blade) * 72;
        // Indices count through the whole tuft, so the start is read before the blade adds its
        // three vertices: blade 2 starts at 6 and uses 6, 7 and 8.
        const auto first = static_cast<std::uint32_t>(tuft.Vertices.size());
        const Matrix4 pose = Pose({0, 0, 0}, Rotation({16, angle, 0}));
        const std::uint32_t low = Color::Hex(0x5F7A35).Packed();
        const std::uint32_t high = Color::Hex(0xA9B65C).Packed();
        const auto at = [&](float x, float y) { return Vector3(pose * Vector4(x, y, 0.07f, 1)); };
        // All normals point straight up instead of away from the blade, so the tuft takes the
        // light like level ground. The dark foot and the bright tip blend in between.
        tuft.Vertices.push_back({at(-0.06f, 0), {0, 1, 0}, {}, low});
        tuft.Vertices.push_back({at(0, 0.55f), {0, 1, 0}, {}, high});
        tuft.Vertices.push_back({at(0.06f, 0), {0, 1, 0}, {}, low});
        tuft.Indices.insert(tuft.Indices.end(), {first, first + 1, first + 2});
    }
    return tuft;
}

MeshData Barracks() {
    MeshData house;
    house.Append(Box({11, 0.5f, 8.4f}, 0.12f), Pose({0, 0.2f, 0}), Color::Hex(0x8E8B86));
    // Reaches from 0.4 to 3.6, which sinks it 0.05 into the base below and leaves no gap. Its
    // faces at z -3.5 and x 4.8 are what posts, door, windows and banners are set against.
    house.Append(Box({9.6f, 3.2f, 7}, 0.08f), Pose({0, 2.0f, 0}), Plaster);
    for (int post = 0; post < 5; ++post) {
        house.Append(Box({0.3f, 3.2f, 0.16f}, 0.03f), Pose({-4.7f + 2.35f * static_cast<float>(post), 2.0f, -3.54f}),
                     Timber);
    }
    // One sign serves two purposes: it picks the slope of the roof along z and the gable along x.
    for (const float side : {-1.0f, 1.0f}) {
        house.Append(Box({10.8f, 0.24f, 4.9f}, 0.05f), Pose({0, 4.5f, side * 1.95f}, Rotation({side * 28, 0, 0})),
                     RoofTile);
        // The scale shrinks 4.2 to about 1.93, close to the height of 1.9, so the box is nearly
        // square and stands on its corner. Its tip, at about 5.25, fills the gable below the
        // ridge.
        house.Append(Box({0.35f, 1.9f, 4.2f}, 0.05f), Pose({side * 4.5f, 3.9f, 0}, Rotation({45, 0, 0}), {1, 1, 0.46f}),
                     Plaster);
    }
    // Covers the seam where the two slopes meet, near height 5.65.
    house.Append(Box({10.9f, 0.26f, 0.4f}, 0.06f), Pose({0, 5.64f, 0}), Color::Hex(0x8A4530));
    house.Append(Box({0.9f, 2, 0.9f}), Pose({3, 5.7f, 1.4f}), Color::Hex(0x9A7A66));
    house.Append(Box({1.8f, 2.3f, 0.2f}), Pose({0, 1.6f, -3.56f}), Timber);
    return house;
}

MeshData Banners() {
    MeshData banners;
    banners.Append(Box({1.1f, 1.9f, 0.08f}, 0.02f), Pose({-2.3f, 2.5f, -3.7f}));
    banners.Append(Box({1.1f, 1.9f, 0.08f}, 0.02f), Pose({2.3f, 2.5f, -3.7f}));
    return banners;
}

MeshData Windows() {
    MeshData windows;
    for (const float x : {-3.7f, 3.7f}) {
        windows.Append(Box({0.9f, 1.0f, 0.1f}, 0.02f), Pose({x, 2.3f, -3.55f}));
    }
    // The side walls end at 4.8 and these boxes are centred at 4.82, so they stand out by 0.07 and
    // sink in by 0.03.
    for (int side = 0; side < 2; ++side) {
        for (const float z : {-1.8f, 0.0f, 1.8f}) {
            windows.Append(Box({0.1f, 1.0f, 0.9f}, 0.02f), Pose({side ? 4.82f : -4.82f, 2.3f, z}));
        }
    }
    return windows;
}

MeshData Tower() {
    MeshData tower;
    tower.Append(MeshData::Cylinder(8, 0.72f), Pose({0, 3, 0}, Rotation({}), {4.2f, 3, 4.2f}), Color::Hex(0xA39C90));
    tower.Append(MeshData::Cylinder(8), Pose({0, 6.2f, 0}, Rotation({}), {4.1f, 0.35f, 4.1f}), Color::Hex(0x8B857B));
    for (int merlon = 0; merlon < 8; ++merlon) {
        const float angle = static_cast<float>(merlon) * 45 + 22.5f;
        // Position and box turn by the same angle, so each block faces outwards from the axis. Its
        // lower edge lies at 6.55.
        tower.Append(Box({0.7f, 0.7f, 0.35f}),
                     Pose(Rotation({0, angle, 0}) * Vector3(0, 6.9f, 1.7f), Rotation({0, angle, 0})),
                     Color::Hex(0xA39C90));
    }
    tower.Facet();
    return tower;
}

// Lays a grid of steps + 1 vertices each way around the origin. Steps has to be at least 1, since
// it divides.
MeshData Terrain(float size, int steps) {
    MeshData ground;
    for (int row = 0; row <= steps; ++row) {
        for (int column = 0; column <= steps; ++column) {
            const Vector2 share = Vector2(column, row) / static_cast<float>(steps);
            const Vector2 at = (share - 0.5f) * size;
            // Measures how far the point lies beyond a square of 75 to each side, and is 0 within
            // it. At x 115 it is 40, so the noise is scaled by 10; from 104 on the factor stays at
            // 26. Ground of up to 150 units is therefore flat.
            const float out = std::max(std::max(std::abs(at.x), std::abs(at.y)) - 75, 0.0f);
            const float hill = PerlinNoise(at.x / 70 + 9, at.y / 70 + 4) * std::min(out * 0.25f, 26.0f);
            ground.Vertices.push_back({{at.x, hill, at.y}, {0, 1, 0}, share});
        }
    }
    const auto width = static_cast<std::uint32_t>(steps + 1);
    for (std::uint32_t row = 0; row + 1 < width; ++row) {
        for (std::uint32_t column = 0; column + 1 < width; ++column) {
            const std::uint32_t at = row * width + column;
            // Two triangles for each cell, both wound to face up. With steps 2, the first cell
            // gives 0, 3, 1 and 1, 3, 4.
            ground.Indices.insert(ground.Indices.end(), {at, at + width, at + 1, at + 1, at + width, at + width + 1});
        }
    }
    // Needs the finished triangles, and replaces the upright normals that the vertices began with.
    ground.RecalculateNormals();
    return ground;
}

}  // namespace Ordovan::Gallery
