/*
 * Builds rocks from a seed and a Stone, the same rock each time for the same pair. Boulder and
 * Pebble roughen a sphere, Crag gathers four rough cylinders, and Outcrop stacks rings of corners
 * into beds, which Slab reuses with two beds. All end in Finish, which brings them to one common
 * size and paints them, so lengths before it matter only in proportion to each other.
 */
#include "Content/Landscape/Rocks.h"

#include <array>

#include "Base/RandomStream.h"
#include "Content/Shaping.h"
#include "Engine/Geometry.h"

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
        // Puts the foot at y = 0, the top at 1 and the middle over the origin. The rock needs some
        // extent along each axis, since this divides by it.
        vertex.Position = (vertex.Position - Vector3(box.Center().x, box.Min.y, box.Center().z)) / box.Size();
    }
    // After the stretch, so that the normals read below belong to the final shape.
    rock.Facet();
    for (MeshVertex& vertex : rock.Vertices) {
        // With Steepest at 0.5, a normal of 0.5 gives 0, 0.7 gives 0.6, and from about 0.83 on the
        // face counts fully as top.
        const float up = std::clamp((vertex.Normal.y - stone.Steepest) * 3, 0.0f, 1.0f);
        const Vector3& at = vertex.Position;
        // Runs from 0.3 to 1 across the ground plan. With Bare at 1, a level face thus gets
        // between 0 and 0.7 of the top colour.
        const float patch = 0.65f + 0.35f * std::sin(9 * at.x + 4 * at.z) * std::cos(8 * at.z - 5 * at.x);
        // Darker at the foot: 0.78 at the ground, rising to 1 at a height of 0.4.
        const float tone = 0.78f + 0.22f * std::min(vertex.Position.y * 2.5f, 1.0f);
        const Color side{stone.Side.R * tone, stone.Side.G * tone, stone.Side.B * tone};
        vertex.Color = Mix(side, stone.Top, up * (1 - stone.Bare * patch)).Packed();
    }
    return rock;
}

}  // namespace

MeshData Boulder(std::uint32_t seed, const Stone& stone) {
    MeshData rock = MeshData::Sphere(8, 6);
    Roughen(rock, seed * 13 + 5, 0.8f);
    for (MeshVertex& vertex : rock.Vertices) {
        // Cuts the underside flat after the roughening, which would otherwise make it uneven
        // again.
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
        // Seeds lie 17 apart and there are four teeth, so neighbouring seeds share no roughness: 1
        // uses 17 to 20, 2 uses 34 to 37.
        Roughen(shape, seed * 17 + tooth, 0.35f);
        const float angle = static_cast<float>(tooth) * 2.2f + draw;
        // Tooth 0 is the tall one in the middle; the others stand around it, 0.45 to 0.8 as high.
        const float out = tooth == 0 ? 0 : 0.38f;
        const float tall = tooth == 0 ? 1.0f : 0.45f + 0.35f * draw;
        const float wide = tooth == 0 ? 0.85f : 0.62f;
        rock.Append(shape,
                    Pose({std::cos(angle) * out, tall * 0.5f, std::sin(angle) * out},
                         Rotation({6 * std::cos(angle), angle * 60, 6 * std::sin(angle)}), {wide, tall * 0.5f, wide}));
    }
    return Finish(std::move(rock), stone);
}

MeshData Outcrop(std::uint32_t seed, const Stone& stone) {
    constexpr std::uint32_t Sides = 11;
    RandomStream chance(seed * 41 + 11);
    const auto between = [&](float low, float high) {
        return low + (high - low) * static_cast<float>(chance.Fraction());
    };
    // Clefts run down through all beds.
    std::array<float, Sides> outline{};
    for (float& reach : outline) {
        reach = between(0.72f, 1.05f);
    }
    const float dip = between(0.1f, 0.22f);
    MeshData rock;
    float height = 0;
    Vector2 middle(0);
    const auto ring = [&](float size, float rough) {
        for (std::uint32_t side = 0; side < Sides; ++side) {
            const float angle = (static_cast<float>(side) + between(-0.2f, 0.2f)) * FullTurn / Sides;
            const float reach = size * outline[side] * between(1 - rough, 1 + rough);
            const Vector2 at = middle + Vector2(std::cos(angle), std::sin(angle)) * reach;
            // The tilt of the beds fades in from the ground: none at height 0, in full from a
            // third upwards.
            rock.Vertices.push_back({{at.x, height + dip * (at.x + 0.5f * at.y) * std::min(height * 3, 1.0f), at.y}});
        }
    };
    float size = 1;
    for (int bed = 0; bed < stone.Beds; ++bed) {
        // The foot of each is hollowed out below its edge.
        ring(size * (bed == 0 ? 1.0f : 0.94f), 0.03f);
        height += between(0.08f, 0.34f);
        ring(size, 0.05f);
        // A wide ledge on one side, and a sheer wall on the other.
        const float next = size * between(0.62f, 0.92f);
        const float way = between(0, FullTurn);
        // Moving by 0.9 of the shrinkage keeps the next bed on this one. From 1 to 0.7 it shifts
        // 0.27, leaving a ledge of about 0.03 on one side and 0.57 on the other.
        middle += Vector2(std::cos(way), std::sin(way)) * (0.9f * (size - next));
        size = next;
    }
    // First corner of the highest ring, so there must be at least one bed.
    const auto last = static_cast<std::uint32_t>(rock.Vertices.size()) - Sides;
    for (std::uint32_t corner = 0; corner < last; ++corner) {
        // The last corner of a ring joins back to its first: 10 goes to 0, and 21 to 11.
        const std::uint32_t next = corner % Sides + 1 == Sides ? corner + 1 - Sides : corner + 1;
        rock.Indices.insert(rock.Indices.end(), {corner, corner + Sides, next, next, corner + Sides, next + Sides});
    }
    const auto top = static_cast<std::uint32_t>(rock.Vertices.size());
    rock.Vertices.push_back({{middle.x, height + dip * (middle.x + 0.5f * middle.y) + 0.04f, middle.y}});
    for (std::uint32_t side = 0; side < Sides; ++side) {
        // Closes the top with a fan around the one corner added above.
        rock.Indices.insert(rock.Indices.end(), {last + side, top, last + (side + 1) % Sides});
    }
    return Finish(std::move(rock), stone);
}

// Draws the same outline as Outcrop for the same seed. Finish still stretches it to full height,
// so its flatness has to come from how it is scaled later.
MeshData Slab(std::uint32_t seed, const Stone& stone) {
    Stone thin = stone;
    thin.Beds = 2;
    // All in one colour, its wide top would look like a hole in the grass.
    thin.Bare = 1;
    return Outcrop(seed, thin);
}

MeshData Pebble(std::uint32_t seed, const Stone& stone) {
    MeshData pebble = MeshData::Sphere(5, 3);
    Roughen(pebble, seed * 13 + 5, 0.5f);
    return Finish(std::move(pebble), stone);
}

}  // namespace Ordovan::Content
