/*
 * Builds the pieces from which Syndicate models are assembled. The Add functions work out
 * positions, sizes and angles and append shapes to the builder they are given; they return nothing
 * and keep no state between calls. Larger pieces rest on smaller ones: AddClaws calls AddTusk, and
 * Yard calls both AddTusk and AddSpikes. Yard alone creates a builder, and hands it back
 * unfinished for the caller to go on with. What looks random is drawn from fixed seeds, so equal
 * arguments give equal shapes.
 */
#include "Content/Syndicate/Salvage.h"

#include <array>
#include <numbers>

#include "Base/RandomStream.h"
#include "Content/Buildings/Masonry.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

// Walks along the horn: each piece starts where the last one ended and is as wide at its foot as
// that one was at its tip. With Length 2 the steps are 0.67 long and the widths run 0.3, 0.23,
// 0.17 and finally 0.02.
void AddTusk(ModelBuilder& model, const Tusk& tusk) {
    constexpr int Pieces = 3;
    const float step = tusk.Length / Pieces;
    Vector3 at = tusk.Foot;
    float width = 0.15f * tusk.Length;
    for (int piece = 0; piece < Pieces; ++piece) {
        const Vector3 angles(tusk.Lean + tusk.Curl * static_cast<float>(piece), tusk.Yaw, 0);
        const Vector3 way = Rotation(angles) * Vector3(0, step, 0);
        // The last piece ignores the taper and runs out to a point.
        const float end = piece < Pieces - 1 ? 0.76f * width : 0.02f;
        // Each piece is 8 percent longer than its step, so neighbours reach into each other and no
        // gap opens on the outside of the bend.
        model.Wedge(piece == 0 ? tusk.Root : Bone, {width, 1.08f * step, width}, Vector2(end), at + 0.5f * way, 0,
                    angles);
        at += way;
        width = end;
    }
}

// The tusks start 14 degrees below level, since a lean of 104 passes the horizontal. The negative
// curl then brings them to 1 degree below it and at last 12 above.
void AddClaws(ModelBuilder& vehicle, float gauge, float length, const Vector3& at) {
    for (const float side : Sides) {
        // Out at first, and in again.
        AddTusk(vehicle, {.Foot = at + Vector3(side * gauge / 2, 0, 0),
                          .Yaw = 180 + side * 14,
                          .Length = length,
                          .Lean = 104,
                          .Curl = -13,
                          .Root = Iron});
    }
}

void AddSpikes(ModelBuilder& model, int count, const Vector3& from, const Vector3& to, float length,
               const Vector3& angles) {
    // Half a spike along its own direction. Added to a point on the line, it puts the foot there
    // and not the middle.
    const Vector3 up = Rotation(angles) * Vector3(0, length / 2, 0);
    const float width = 0.26f * length;
    for (int spike = 0; spike < count; ++spike) {
        // The first and last spikes stand exactly on the ends: five from -1.2 to 1.2 are 0.6
        // apart. A single spike goes to the middle, which also avoids a division by zero.
        const float share = count > 1 ? static_cast<float>(spike) / static_cast<float>(count - 1) : 0.5f;
        model.Wedge(Bone, {width, length, width}, Vector2(0.02f), glm::mix(from, to, share) + up, 0, angles);
    }
}

void AddPatches(ModelBuilder& model, int count, const Vector2& size, const Vector3& at, const Vector3& angles,
                std::uint32_t seed) {
    constexpr std::array Plates{Rust, Tin, TeamShade, Iron, TeamDark};
    // The unsigned product wraps around by definition, and the last bit is set so that the start
    // value is never zero, even for seed 0.
    RandomStream chance(seed * 2654435761u | 1);
    const auto between = [&](float low, float high) {
        return glm::mix(low, high, static_cast<float>(chance.Fraction()));
    };
    const Quaternion turn = Rotation(angles);
    const float width = size.x / static_cast<float>(count);
    const float thick = 0.05f * std::min(width, size.y);
    for (int plate = 0; plate < count; ++plate) {
        // The order of the draws in this loop is part of the look: one more or one fewer changes
        // every later plate for the same seed.
        const float depth = size.y * between(0.72f, 1);
        const float x = width * (static_cast<float>(plate) - static_cast<float>(count - 1) / 2);
        // The shift is at most half of what the plate lacks in depth, so before it is turned it
        // stays within size.y.
        const float z = (size.y - depth) * between(-0.5f, 0.5f);
        const float yaw = between(-5, 5);
        // They overlap, so none may lie as high as its neighbour.
        const float up = thick * (plate % 2 ? 0.7f : 0.3f);
        // The plate's own yaw is applied first and the slope of the whole row after it, so plates
        // twist within their surface and don't tilt out of it.
        const Quaternion lies = turn * Rotation({0, yaw, 0});
        const Vector3 middle = at + turn * Vector3(x, up, z);
        const auto shape = [&](const Paint& paint, const Vector3& extent, const Vector3& place) {
            model.Add(paint, MeshData::Cube(), Pose(middle + lies * place, lies, extent));
        };
        // Seed and position choose the paint, so neighbours differ: seed 4 begins with TeamDark
        // and goes on with Rust. The extra tenth of width closes the seams.
        shape(Plates[(seed + static_cast<std::uint32_t>(plate)) % Plates.size()], {1.1f * width, thick, depth},
              Vector3(0));
        const float rivet = 0.06f * std::min(width, size.y);
        for (const float side : Sides) {
            // Using side for both x and z puts the two rivets on opposite corners. They rise 0.6
            // of a plate's thickness above its upper face.
            shape(Iron, Vector3(rivet, thick * 1.6f, rivet), {side * 0.42f * width, 0.3f * thick, side * 0.4f * depth});
        }
    }
}

void AddCage(ModelBuilder& model, float length, float height, const Vector3& at, float lean) {
    constexpr int Rails = 4;
    const Quaternion turn = Rotation({0, 0, lean});
    for (int rail = 0; rail < Rails; ++rail) {
        // Runs from -height / 2 to height / 2, so `at` is the middle of the cage and not its foot.
        const float up = height * (static_cast<float>(rail) / (Rails - 1) - 0.5f);
        model.Bar(rail % 2 ? Iron : Rust, {0.05f, 0.11f, length}, at + turn * Vector3(0, up, 0), {0, 0, lean});
    }
    for (const float end : {-0.42f, 0.0f, 0.42f}) {
        // The offset needs no turn, because the cage leans about z and the uprights are spaced
        // along z.
        model.Bar(Iron, {0.08f, height, 0.08f}, at + Vector3(0, 0, end * length), {0, 0, lean});
    }
}

void AddDrum(ModelBuilder& model, const Paint& paint, const Vector3& foot, float size) {
    model.Cylinder(paint, Vector3(1.1f, 1.5f, 1.1f) * size, foot + Vector3(0, 0.75f * size, 0));
    model.Cylinder(Iron, Vector3(1.18f, 0.1f, 1.18f) * size, foot + Vector3(0, 0.95f * size, 0));
    // The lid is centred just above the drum's top at 1.5 times the size, so half of it shows.
    model.Cylinder(Iron, Vector3(0.94f, 0.04f, 0.94f) * size, foot + Vector3(0, 1.52f * size, 0));
}

void AddClawMark(ModelBuilder& model, float size, const Vector3& at, const Vector3& angles) {
    const Quaternion turn = Rotation(angles);
    for (int stroke = 0; stroke < 3; ++stroke) {
        const float x = 0.3f * size * static_cast<float>(stroke - 1);
        // Each stroke is slanted about its own middle, which keeps the three parallel.
        const Quaternion slant = turn * Rotation({0, 24, 0});
        const float length = size * (stroke == 1 ? 1 : 0.78f);
        // Pointed at one end.
        model.Add(Bone,
                  Prism(std::array{Vector2(0.07f * size, length / 2), Vector2(-0.09f * size, 0.3f * length),
                                   Vector2(0, -length / 2)},
                        0.02f),
                  Pose(at + turn * Vector3(x, 0, 0.08f * x), slant));
    }
}

void AddLoot(ModelBuilder& model, float width, const Vector3& at, float yaw) {
    const Quaternion turn = Rotation({0, yaw, 0});
    // Only the places and the length of the roll follow the width; tyre and can keep their size.
    // Heights count from the surface at `at`.
    const auto place = [&](float share, float up) { return at + turn * Vector3(share * width, up, 0); };
    model.Cylinder(Rubber, {0.62f, 0.22f, 0.62f}, place(-0.34f, 0.12f), {}, 1, 9);
    // A little thicker than the tyre, so that the hub shows on both faces.
    model.Cylinder(Iron, {0.28f, 0.24f, 0.28f}, place(-0.34f, 0.12f), {}, 1, 7);
    model.Cylinder(Hide, {0.36f, 0.4f * width, 0.36f}, place(0.08f, 0.17f), {0, yaw, 90}, 1, 7);
    model.Bar(Bone, {0.06f, 0.38f, 0.38f}, place(0.08f, 0.18f), {0, yaw, 0});
    model.Plate(Red, {0.26f, 0.46f, 0.36f}, place(0.4f, 0.23f), {0, yaw + 8, 0});
}

void AddEngineBlock(ModelBuilder& vehicle, float length, const Vector3& at) {
    vehicle.Bar(Iron, {0.7f, 0.4f, length}, at + Vector3(0, 0.2f, 0));
    // One cylinder for every full 0.42 of length, but at least two in a row: 1.4 gives three, 1.1
    // gives two. The step then spreads them evenly over the block.
    const int cylinders = std::max(2, static_cast<int>(length / 0.42f));
    const float step = length / static_cast<float>(cylinders);
    for (const float side : Sides) {
        for (int i = 0; i < cylinders; ++i) {
            const float z = step * (static_cast<float>(i) + 0.5f) - length / 2;
            // The opposite tilt of the two rows makes them lean apart as a V.
            vehicle.Bar(Tin, {0.26f, 0.4f, 0.66f * step}, at + Vector3(side * 0.26f, 0.44f, z), {0, 0, side * -32});
        }
        vehicle.Bar(Rust, {0.13f, 0.13f, 1.05f * length}, at + Vector3(side * 0.5f, 0.26f, 0));
    }
    vehicle.Cylinder(Tin, {0.44f, 0.2f, 0.44f}, at + Vector3(0, 0.62f, -0.1f * length), {}, 1, 8);
}

void AddFlaredGun(ModelBuilder& model, float width, float length, const Vector3& at) {
    model.Cylinder(Iron, {width, length, width}, at - Vector3(0, 0, length / 2), {-90, 0, 0}, 1, 7);
    // Pitched by -90, a cylinder's upper end looks along -z, so a top share above 1 widens the gun
    // toward its mouth. This piece covers the last 0.3 of the length.
    model.Cylinder(Tin, {width, 0.3f * length, width}, at - Vector3(0, 0, 0.85f * length), {-90, 0, 0}, 1.6f, 7);
    // A thin dark disc just before the mouth stands in for the bore; nothing is hollowed out.
    model.Cylinder(Rubber, {1.25f * width, 0.02f, 1.25f * width}, at - Vector3(0, 0, 1.01f * length), {-90, 0, 0}, 1,
                   7);
    model.Cylinder(Rust, {1.5f * width, 0.12f * length, 1.5f * width}, at - Vector3(0, 0, 0.3f * length), {-90, 0, 0},
                   1, 7);
}

// Builds the cloth as a fan around vertex 0, with corners at the odd indices 1 to 7 and edge
// middles at the even ones. Posts are set under the corners afterwards, reaching down to Floor
// wherever `at` lies.
void AddSail(ModelBuilder& camp, const Paint& paint, const Vector3& size, const Vector3& at, float yaw) {
    const Quaternion turn = Rotation({0, yaw, 0});
    MeshData cloth;
    // Around its middle, corner after edge. The wind pulls the edges in.
    cloth.Vertices.push_back({Vector3(0)});
    for (int i = 0; i < 8; ++i) {
        const bool isCorner = i % 2 == 0;
        const float angle = glm::radians(45.0f * static_cast<float>(i) + 45);
        // A corner's reach of half the root of two lands on 0.5 of the size in x and z. An edge
        // middle would need 0.5 to be straight, and 0.41 draws it in.
        const float reach = isCorner ? std::numbers::sqrt2_v<float> / 2 : 0.41f;
        // Opposite corners share a height, so the cloth becomes a saddle.
        const float lift = isCorner ? (i % 4 == 0 ? 0.5f : -0.5f) : 0;
        cloth.Vertices.push_back({{std::cos(angle) * reach * size.x, lift * size.y, std::sin(angle) * reach * size.z}});
    }
    // Sewn from four pieces, two of them old.
    for (const std::uint32_t first : {1, 3, 5, 7}) {
        // Vertex 1 has no edge middle before it, so the ring closes with 8.
        const std::uint32_t before = first == 1 ? 8 : first - 1;
        cloth.Indices = {0, first, before, 0, first + 1, first};
        camp.Add(first % 4 == 1 ? paint : Canvas, cloth, Pose(at, turn));
        // The same two triangles wound the other way, a little lower, so that the cloth has a
        // separate underside and the two don't share a plane.
        cloth.Indices = {0, before, first, 0, first, first + 1};
        camp.Add(Hide, cloth, Pose(at - Vector3(0, 0.06f, 0), turn));
    }
    for (std::size_t corner = 1; corner <= 8; corner += 2) {
        const Vector3 tip = at + turn * cloth.Vertices[corner].Position;
        // The post passes the cloth by 0.5. Height is measured from Floor, so a corner has to lie
        // above it.
        const float height = tip.y + 0.5f - Floor;
        camp.Bar(Timber, {0.28f, height, 0.28f}, {tip.x, Floor + height / 2, tip.z});
    }
}

void AddMound(ModelBuilder& camp, const Paint& paint, const Vector3& size, const Vector3& at, float top, int sides) {
    std::vector<Vector2> outline;
    for (int side = 0; side < sides; ++side) {
        const float angle = glm::radians(360.0f * static_cast<float>(side) / static_cast<float>(sides));
        // A fixed pattern makes the foot rough: the reach runs 0.5, 0.38, 0.44 and repeats, so
        // nine sides close without a break.
        const float reach = 0.5f - 0.06f * static_cast<float>(side * 5 % 3);
        outline.push_back(Vector2(std::cos(angle) * size.x, std::sin(angle) * size.z) * reach);
    }
    camp.Add(paint, Prism(outline, size.y, top), Pose(at));
}

// The builder comes back with "Body" still begun, so what a caller adds next joins the ground
// until it begins another part.
ModelBuilder Yard(int cellsX, int cellsZ) {
    constexpr float Cell = 8;
    // Leaves 0.3 free on each side, so grounds on adjoining cells don't touch. Three by two cells
    // give half sizes of 11.7 and 7.7; the y of this vector is z in the model.
    const Vector2 half = (Vector2(cellsX, cellsZ) * Cell - 0.6f) / 2.0f;
    const float cut = 0.18f * std::min(half.x, half.y);
    ModelBuilder camp(Grain::Panels);
    camp.Begin("Body");
    const std::vector<Vector2> outline{
        {half.x, -half.y + 1.3f * cut},  {half.x - 0.3f, 0.2f * half.y},   {half.x, half.y - cut},
        {half.x - 1.2f * cut, half.y},   {-0.1f * half.x, half.y - 0.3f},  {-half.x + cut, half.y},
        {-half.x, half.y - 1.4f * cut},  {-half.x + 0.3f, -0.2f * half.y}, {-half.x, -half.y + cut},
        {-half.x + 1.2f * cut, -half.y}, {0.2f * half.x, -half.y + 0.3f},  {half.x - cut, -half.y}};
    // Sunk by 0.1 and made 0.1 taller to match, so the upper side still ends at Floor.
    camp.Add(Earth, Prism(outline, Floor + 0.1f, 0.97f), Pose({0, -0.1f, 0}));

    // Trodden and driven over: dark patches, and planks over the worst of them.
    RandomStream chance(static_cast<std::uint32_t>(31 * cellsX + cellsZ));
    const auto between = [&](float low, float high) {
        return glm::mix(low, high, static_cast<float>(chance.Fraction()));
    };
    for (int spot = 0; spot < 3 * cellsX; ++spot) {
        // The margin of 2.6 exceeds the 2.3 that the widest patch reaches from its middle.
        const float x = between(-1, 1) * (half.x - 2.6f);
        const float z = between(-1, 0.9f) * (half.y - 2.6f);
        // Drawn for planks too, which don't use it, so every spot takes four draws whichever
        // branch follows.
        const float size = between(1.6f, 4.6f);
        const float turn = between(0, 180);
        if (spot % 3 == 0) {
            for (const float side : Sides) {
                camp.Bar(Timber, {3.6f, 0.1f, 0.5f},
                         Vector3(x, Floor + 0.03f, z) + Rotation({0, turn, 0}) * Vector3(0.3f * side, 0, 0.32f * side),
                         {0, turn + 3 * side, 0});
            }
        } else {
            camp.Cylinder(DarkEarth, {size, 0.04f, 0.7f * size}, {x, Floor, z}, {0, turn, 0}, 1, 8);
        }
    }

    const float tall = 2.6f + 0.55f * static_cast<float>(std::min(cellsX, cellsZ));
    for (const float x : Sides) {
        for (const float z : Sides) {
            // The foot stands behind the cut corner and 0.2 below the ground. Yaw points to the
            // middle of the yard; the lean goes from -16 over 14 to 44, so a tusk first leans out
            // and then hooks inward.
            AddTusk(camp, {.Foot = {x * (half.x - 0.7f * cut), Floor - 0.2f, z * (half.y - 0.7f * cut)},
                           .Yaw = glm::degrees(std::atan2(-x, -z)),
                           .Length = tall,
                           .Lean = -16,
                           .Curl = 30});
        }
    }
    // Barricades at its sides and behind; the front stays open.
    const auto bar = [&](const Vector3& at, float length, float yaw) {
        // What follows is placed relative to this spot and turn. Local +z points out of the yard,
        // and the spikes lean that way.
        camp.From(at, {0, yaw, 0});
        camp.Wedge(TeamPaint, {length, 1.1f, 0.9f}, {0.94f * length, 0.2f}, {0, 0.5f, 0});
        AddSpikes(camp, std::max(2, static_cast<int>(length / 2)), {-0.4f * length, 0.5f, 0.1f},
                  {0.4f * length, 0.5f, 0.1f}, 1.3f, {52, 0, 0});
    };
    for (const float side : Sides) {
        bar({side * (half.x - 0.9f), Floor, 0.42f * half.y}, 0.55f * half.y, side * 90);
        bar({side * (half.x - 0.9f), Floor, -0.36f * half.y}, 0.42f * half.y, side * 90);
        bar({side * 0.42f * half.x, Floor, half.y - 0.9f}, 0.55f * half.x, 0);
    }
    // Puts the origin back; otherwise the caller's parts would be placed from the last barricade.
    camp.From(Vector3(0));
    return camp;
}

}  // namespace Ordovan::Content
