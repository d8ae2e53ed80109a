/*
 * Builds larger field structures, whole or ruined, and the wrecks of vehicles. Most functions
 * append posed and coloured primitives to a MeshData, through the helper Add for plain boxes and
 * PileSacks for sandbags, and several finish with Facet once all pieces are in. Loose scrap and
 * the tank are gathered in a Heap, whose seeded draws vary them. Compound things are first built
 * around their own origin and then placed as one, as with the cabin of the tower, while Trench
 * joins several pieces from OldTrench.
 */
#include <array>

#include "Content/Landscape/Camp.h"
#include "Content/Landscape/Heap.h"
#include "Content/Landscape/Ruins.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

// These belong to this file alone: Camp.cpp uses some of the same names for its own values, such
// as a slightly different Concrete, and a change here does not reach it.
constexpr Color Concrete = Color::Hex(0x93928A);
constexpr Color Steel = Color::Hex(0x6A6E70);
constexpr Color Rust = Color::Hex(0x8A5234);
constexpr Color Soot = Color::Hex(0x3B3735);
constexpr Color Timber = Color::Hex(0x7A5D40);
constexpr Color Sack = Color::Hex(0xB09C72);
constexpr Color Canvas = Color::Hex(0x7C7E58);
constexpr Color Earth = Color::Hex(0x7B6244);

void Add(MeshData& mesh, const Vector3& size, const Vector3& at, const Color& color,
         const Vector3& angles = Vector3(0)) {
    // The second argument of Box follows the thinnest side, so that ropes and walls are treated in
    // proportion: a rope 0.07 thick gets about 0.01, a slab 0.4 thick gets 0.06.
    mesh.Append(Box(size, std::min({size.x, size.y, size.z}) * 0.15f), Pose(at, Rotation(angles)), color);
}

/// Sacks in `rows` along x, each row laid across the joints of the one below.
void PileSacks(MeshData& mesh, float length, int rows, float z) {
    for (int row = 0; row < rows; ++row) {
        // Odd rows have one sack fewer, and as every row is centred on x 0, that shifts them by
        // half a sack. A length of 14 gives 10 sacks from -5.85 to 5.85, then 9 from -5.2 to 5.2.
        // A length below 1.3 yields no sacks at all.
        const int sacks = static_cast<int>(length / 1.3f) - row % 2;
        for (int sack = 0; sack < sacks; ++sack) {
            const float x = (static_cast<float>(sack) - static_cast<float>(sacks - 1) / 2) * 1.3f;
            // Tints and turns follow from the sack's position instead of a random stream, so a
            // pile of given measures always looks the same. The tone takes one of five steps from
            // 0 to 4/12.
            const float tone = static_cast<float>((sack * 7 + row * 3) % 5) / 12;
            // Sacks are 0.52 high but rows rise by 0.46, so each row sinks 0.06 into the one below
            // and hides the seam.
            mesh.Append(Box({1.28f, 0.52f, 0.95f}, 0.2f),
                        Pose({x, 0.24f + 0.46f * static_cast<float>(row), z},
                             Rotation({0, static_cast<float>(sack % 3) * 3, 0})),
                        Mix(Sack, Earth, tone));
        }
    }
}

}  // namespace

// Builds the frame first and the cabin separately around its own floor, so that the same cabin can
// either sit on top or hang tilted between the legs.
MeshData WatchTower(bool ruined) {
    MeshData tower;
    for (const float x : {-1.0f, 1.0f}) {
        for (const float z : {-1.0f, 1.0f}) {
            // The signs tilt each leg toward the middle: the foot stands near 2.7 from the axis
            // and the top near 2.1.
            Add(tower, {0.45f, 9.6f, 0.45f}, {x * 2.4f, 4.6f, z * 2.4f}, Timber, {-z * 3.5f, 0, x * 3.5f});
        }
        // Here x also serves as the side along z, so one pass braces two faces at two heights. The
        // first bar is upright and tilts by 55 degrees, the second lies flat and tilts by 35; both
        // end up climbing at 35 degrees.
        for (const float up : {2.2f, 5.6f}) {
            Add(tower, {0.25f, 6.2f, 0.25f}, {x * 2.45f, up, 0}, Timber, {x * 55, 0, 0});
            Add(tower, {6.2f, 0.25f, 0.25f}, {0, up, x * 2.45f}, Timber, {0, 0, x * 35});
        }
    }
    MeshData cabin;
    Add(cabin, {6.4f, 0.4f, 6.4f}, {0, 0, 0}, Timber);
    for (const float side : {-1.0f, 1.0f}) {
        Add(cabin, {6.2f, 1.3f, 0.25f}, {0, 0.8f, side * 3}, Canvas);
        Add(cabin, {0.25f, 1.3f, 6.2f}, {side * 3, 0.8f, 0}, Canvas);
        Add(cabin, {0.25f, 2.8f, 0.25f}, {side * 2.8f, 2, side * 2.8f}, Timber);
        Add(cabin, {0.25f, 2.8f, 0.25f}, {side * 2.8f, 2, -side * 2.8f}, Timber);
    }
    if (ruined) {
        // It hangs in the frame, without its roof.
        tower.Append(cabin, Pose({0.6f, 5.4f, 0}, Rotation({12, 0, -31})), Mix({}, Soot, 0.45f));
    } else {
        // A cylinder with four sides and no top is a pyramid, and 45 degrees line its edges up
        // with the walls. The roof has to join the cabin before the cabin is copied into the
        // tower.
        cabin.Append(MeshData::Cylinder(4, 0), Pose({0, 4, 0}, Rotation({0, 45, 0}), {10, 0.9f, 10}), Steel);
        tower.Append(cabin, Pose({0, 9.2f, 0}));
    }
    tower.Facet();
    return tower;
}

MeshData Bunker(bool ruined) {
    MeshData bunker;
    // An unscaled cylinder is two units high, so a scale of 2.3 around 2.1 spans -0.2 to 4.4. The
    // turn of 22.5 degrees, half a side of an octagon, brings flat faces to the front and back.
    bunker.Append(MeshData::Cylinder(8, 0.82f), Pose({0, 2.1f, 0}, Rotation({0, 22.5f, 0}), {12.6f, 2.3f, 10.6f}),
                  Concrete);
    if (ruined) {
        // Its roof has broken into slabs, and lies in it.
        for (int slab = 0; slab < 5; ++slab) {
            // Slabs fan out by 72 degrees. The left pose turns about the bunker's middle, the
            // right one moves the slab 2.4 outward and tips it, by -30 degrees for the first and 2
            // for the last, so that they lie unevenly.
            const float turn = 72 * static_cast<float>(slab);
            bunker.Append(
                Box({4.4f, 0.7f, 3.2f}, 0.1f),
                Pose({0, 4.3f, 0}, Rotation({0, turn, 0})) * Pose({0, 0, 2.4f}, Rotation({turn / 9 - 30, 20, 8})),
                Mix(Concrete, Soot, 0.1f + 0.1f * static_cast<float>(slab)));
        }
    } else {
        bunker.Append(MeshData::Cylinder(8, 0.75f), Pose({0, 5, 0}, Rotation({0, 22.5f, 0}), {11.4f, 0.75f, 9.6f}),
                      Color::Hex(0xA5A399));
        bunker.Append(MeshData::Cylinder(8), Pose({1.5f, 6.1f, 0.5f}, Rotation({0, 22.5f, 0}), {3, 0.5f, 3}), Steel);
    }
    for (const float side : {-1.0f, 0.0f, 1.0f}) {
        // The outer firing slits sit 0.7 farther back and turn by 28 degrees to follow the
        // slanting walls.
        Add(bunker, {2.6f, 0.7f, 0.5f}, {side * 3.4f, 3, -4.35f + std::abs(side) * 0.7f}, Soot, {-8, side * -28, 0});
    }
    Add(bunker, {2.2f, 2.6f, 0.5f}, {0, 1.5f, 4.75f}, Rust, {8, 0, 0});
    // Two rows reach up to 0.96 and stay well below the slits, whose lower edge is near 2.65.
    PileSacks(bunker, 7, 2, -5);
    bunker.Facet();
    return bunker;
}

MeshData RadarDish() {
    MeshData radar;
    Add(radar, {7.6f, 2.6f, 7.6f}, {0, 1.2f, 0}, Concrete);
    Add(radar, {2, 2.2f, 0.3f}, {-2, 1.2f, -3.85f}, Steel);
    radar.Append(MeshData::Cylinder(8, 0.7f), Pose({0, 4.2f, 0}, Rotation({}), {2.4f, 1.9f, 2.4f}), Steel);
    // Shared by the dish, its inner face and the feed rod, so the whole head can be aimed by
    // changing this one pose.
    const Matrix4 head = Pose({0, 7.6f, 0}, Rotation({-38, 35, 0}));
    // Lying along z, the cylinder tapers toward the back, and its wide end faces -z. The thin disc
    // after it covers that end and, at 7.5 against 8, leaves a rim.
    radar.Append(MeshData::Cylinder(12, 0.25f), head * Pose({0, 0, 0}, Rotation({90, 0, 0}), {8, 0.8f, 8}),
                 Color::Hex(0xC9CBC4));
    radar.Append(MeshData::Cylinder(12), head * Pose({0, 0, -0.85f}, Rotation({90, 0, 0}), {7.5f, 0.06f, 7.5f}),
                 Color::Hex(0x9DA19B));
    Add(radar, {0.8f, 2.2f, 1.2f}, {0, 6.6f, 0}, Rust);
    radar.Append(MeshData::Cylinder(5), head * Pose({0, 0, -2}, Rotation({90, 0, 0}), {0.25f, 1.3f, 0.25f}), Rust);
    radar.Facet();
    return radar;
}

MeshData Generator() {
    MeshData generator;
    Add(generator, {6, 0.4f, 6}, {0, 0.2f, 0}, Concrete);
    Add(generator, {4.8f, 2.6f, 2.8f}, {0, 1.7f, -1}, Color::Hex(0xA58C3D));
    for (int rib = 0; rib < 5; ++rib) {
        // Ribs are 3 deep on a body of 2.8, so they stand out 0.1 at the front and back.
        Add(generator, {0.2f, 2, 3}, {-1.8f + 0.9f * static_cast<float>(rib), 1.7f, -1}, Soot);
    }
    for (const float side : {-1.0f, 1.0f}) {
        generator.Append(MeshData::Cylinder(10), Pose({side * 1.4f, 1.9f, 1.7f}, Rotation({}), {2.1f, 1.6f, 2.1f}),
                         Rust);
    }
    generator.Append(MeshData::Cylinder(6), Pose({1.6f, 3.9f, -1}, Rotation({}), {0.5f, 1.1f, 0.5f}), Steel);
    return generator;
}

MeshData Tent() {
    constexpr float Length = 8.6f;
    constexpr float Eaves = 1.5f;
    constexpr float Ridge = 5.3f;
    constexpr float Half = 3;
    MeshData tent;
    // Extrudes an outline along x, starting at `from`. The turn of -90 degrees about z maps the
    // outline's x to minus y, so heights are written as negative numbers: the point (-Ridge, 0)
    // ends up 5.3 above the ground.
    const auto along = [&](std::span<const Vector2> outline, float length, float from, const Color& color) {
        // Its outline stands across x.
        tent.Append(Prism(outline, length), Pose({from, 0, 0}, Rotation({0, 0, -90})), color);
    };
    const Color shade = Mix(Canvas, Soot, 0.2f);
    along(std::array{Vector2(0, -Half), Vector2(-Eaves, -Half), Vector2(-Ridge, 0), Vector2(-Eaves, Half),
                     Vector2(0, Half)},
          Length, -Length / 2, shade);
    // The roof rises 3.8 over a half width of 3, which gives a pitch of about 51.7 degrees and a
    // slope of about 4.84. The cloths take both from here and follow any change of the tent's
    // measures.
    const float pitch = glm::degrees(std::atan2(Ridge - Eaves, Half));
    const float slope = std::hypot(Ridge - Eaves, Half);
    for (const float side : {-1.0f, 1.0f}) {
        // Four cloths, sewn together, that hang over the walls.
        for (int cloth = 0; cloth < 4; ++cloth) {
            const float x = (static_cast<float>(cloth) - 1.5f) * (Length + 0.7f) / 4;
            // Each cloth starts from the middle of the slope, is nudged outward, and is 0.9 longer
            // than the roof. The nudge lifts it about 0.09 off the surface; half its thickness is
            // 0.07, so its underside just clears the shade below.
            Add(tent, {(Length + 0.7f) / 4 - 0.05f, 0.14f, slope + 0.9f},
                {x, (Ridge + Eaves) / 2 - 0.08f, side * (Half / 2 + 0.18f)},
                Mix(Canvas, cloth % 2 ? Earth : Sack, 0.12f + 0.08f * side), {side * pitch, 0, 0});
        }
        for (int rope = 0; rope < 4; ++rope) {
            const float x = (static_cast<float>(rope) - 1.5f) * 2.5f;
            // Tilted by 35 degrees, the rope runs from below the eaves down to the ground near z
            // 5, where its peg stands at Half + 2.
            Add(tent, {0.07f, 0.07f, 2.3f}, {x, 0.62f, side * (Half + 1.1f)}, Sack, {side * 35, 0, 0});
            Add(tent, {0.16f, 0.5f, 0.16f}, {x, 0.15f, side * (Half + 2)}, Timber, {side * -20, 0, 0});
        }
        Add(tent, {0.2f, Ridge + 0.5f, 0.2f}, {side * (Length / 2 + 0.3f), Ridge / 2, 0}, Timber);
    }
    // The way in, with its flap thrown back.
    along(std::array{Vector2(0, -1.1f), Vector2(-3.4f, 0), Vector2(0, 1.1f)}, 0.1f, -Length / 2 - 0.08f, Soot);
    Add(tent, {0.12f, 3, 0.8f}, {-Length / 2 - 0.25f, 1.5f, 1.3f}, Canvas, {14, -20, 0});
    tent.Facet();
    return tent;
}

// Joins three fallen trenches, turned by 7 degrees in alternate directions, into a shallow zigzag,
// and stretches them to 1.5 times their height. Pieces take consecutive seeds, so Trench(5) and
// Trench(6) have two of them in common.
MeshData Trench(std::uint32_t seed, const Color& earth) {
    constexpr int Pieces = 3;
    constexpr float Step = 9.4f;
    MeshData trench;
    for (int piece = 0; piece < Pieces; ++piece) {
        const float bend = piece % 2 ? 7.0f : -7.0f;
        trench.Append(OldTrench(seed + static_cast<std::uint32_t>(piece), earth),
                      Pose({(static_cast<float>(piece) - 1) * Step, 0, 0}, Rotation({0, bend, 0}), {1.05f, 1.5f, 1}));
    }
    PileSacks(trench, 9, 2, -2.3f);
    for (int board = 0; board < 5; ++board) {
        // The boards form a crossing from x 4.6 to 6.8, beginning at the joint between the middle
        // and the last piece, and span both rows of earth.
        Add(trench, {0.5f, 0.1f, 3.4f}, {4.6f + 0.55f * static_cast<float>(board), 0.75f, 0}, Timber,
            {0, 3 * static_cast<float>(board % 3), 0});
    }
    return trench;
}

MeshData SandbagWall() {
    MeshData wall;
    PileSacks(wall, 14, 4, 0);
    // The second, lower pile stands 0.95 behind the first, exactly the depth of a sack, so the two
    // touch and form a step.
    PileSacks(wall, 14, 2, 0.95f);
    return wall;
}

MeshData Sandbags() {
    MeshData sacks;
    PileSacks(sacks, 6, 2, 0);
    return sacks;
}

// The remainder of the seed by 4 decides the variant: 1 has its turret blown off, 3 runs on
// wheels, and 0 and 2 are tracked with the turret in place. Everything else varies by draws from
// the Heap.
MeshData TankWreck(std::uint32_t seed) {
    Heap wreck(seed + 17);
    const Color paint = Mix(Mix(Canvas, Rust, wreck.Between(0.3f, 0.8f)), Soot, wreck.Between(0.1f, 0.4f));
    const Color burnt = Mix(paint, Soot, 0.5f);
    const float yaw = wreck.Between(-9, 9);
    // Takes a place in the hull's own frame, shifts it by -0.6 along x and turns it by yaw. The
    // helper after it adds the same yaw to a box's angles, so pieces placed through it keep
    // together as the wreck turns.
    const auto at = [&](float x, float y, float z) { return Rotation({0, yaw, 0}) * Vector3(x - 0.6f, y, z); };
    const auto add = [&](const Vector3& size, const Vector3& place, const Color& color, const Vector3& angles = {}) {
        wreck.Box(size, at(place.x, place.y, place.z), color, {angles.x, yaw + angles.y, angles.z});
    };
    const bool hasWheels = seed % 4 == 3;
    add({5.6f, 0.9f, 2.5f}, {0, 1.2f, 0}, paint, {0, 0, 2});
    add({1.5f, 0.8f, 2.4f}, {3, 1.05f, 0}, burnt, {0, 0, -28});
    add({1.6f, 0.25f, 2}, {-1.9f, 1.75f, 0}, Soot);
    for (const float side : {-1.0f, 1.0f}) {
        // On a tracked wreck, the track on the +z side has come off: it lies at 2.7 instead of
        // 1.65, almost on the ground and askew.
        const bool isThrown = side > 0 && !hasWheels;
        for (int wheel = 0; wheel < (hasWheels ? 3 : 5); ++wheel) {
            // Centres the wheels on the hull: five at -2.4 to 2.4 for tracks, or three larger ones
            // at -2.1, 0 and 2.1.
            const float x = (hasWheels ? 2.1f : 1.2f) * (static_cast<float>(wheel) - (hasWheels ? 1 : 2));
            wreck.Drum({hasWheels ? 1.5f : 1.05f, 0.5f, hasWheels ? 1.5f : 1.05f}, at(x, 0.62f, side * 1.65f),
                       wheel % 2 ? Rust : Soot, {90, 0, 0});
        }
        if (!hasWheels) {
            add({6.2f, 0.2f, 0.8f}, {0, isThrown ? 0.12f : 1.22f, side * (isThrown ? 2.7f : 1.65f)}, Soot,
                {0, isThrown ? 7.0f : 0.0f, 0});
        }
        add({wreck.Between(2, 4.6f), 0.5f, 0.15f}, {wreck.Between(-0.8f, 0.8f), 1.25f, side * 2.05f},
            Mix(paint, Rust, 0.5f), {side * wreck.Between(4, 22), 0, 0});
    }
    // Blown off by its own shells, or still in place.
    const bool isOff = seed % 4 == 1;
    const Vector3 turret = isOff ? Vector3(3.9f, 0.7f, -1.5f) : Vector3(0.3f, 2.1f, 0);
    const float turn = wreck.Between(-60, 60);
    const Vector3 lean(isOff ? 24.0f : 5.0f, turn, isOff ? -18.0f : 4.0f);
    add({2.4f, 0.8f, 1.9f}, turret, Mix(paint, Rust, 0.35f), lean);
    add({0.9f, 0.2f, 0.9f}, turret + Vector3(-0.5f, 0.5f, 0), Soot, {lean.x, lean.y, lean.z + 40});
    // Only the turret's turn goes into the barrel's direction, not its lean, and the end drops by
    // 0.35. The bar starts at the turret's centre, so its near end is hidden inside.
    const Vector3 muzzle = Rotation({0, turn, 0}) * Vector3(3.4f, -0.35f, 0);
    wreck.Bar(at(turret.x, turret.y, turret.z), at(turret.x + muzzle.x, turret.y + muzzle.y, turret.z + muzzle.z), 0.3f,
              burnt);
    for (int scrap = 0; scrap < 7; ++scrap) {
        const float size = wreck.Between(0.3f, 0.9f);
        // Scrap goes straight to the Heap, past the helpers above, so it is spread around the
        // origin regardless of the yaw.
        wreck.Box({size * 1.5f, 0.12f, size}, {wreck.Between(-4.6f, 4.6f), 0.07f, wreck.Between(-2.7f, 2.7f)},
                  scrap % 2 ? Rust : Soot, {wreck.Between(-9, 9), wreck.Between(0, 180), 0});
    }
    return wreck.Take();
}

MeshData PlaneWreck() {
    MeshData plane;
    const Color skin = Color::Hex(0x8E9694);
    const Color belly = Mix(skin, Soot, 0.45f);
    // It looks to -x, and broke behind its wings.
    const auto hull = [&](const Vector3& at, const Vector3& angles, float wide, float length, float top,
                          const Color& color) {
        // The scale is half the length because the cylinder is two units high. An angle near 90
        // about z points its tapered end to -x, one near -90 to +x, which is how the nose and the
        // tail narrow in opposite directions.
        plane.Append(MeshData::Cylinder(10, top), Pose(at, Rotation(angles), {wide, length / 2, wide}), color);
    };
    const auto wing = [&](std::span<const Vector2> outline, const Vector3& at, const Vector3& angles,
                          const Color& color) {
        plane.Append(Prism(outline, 0.32f, 0.97f), Pose(at, Rotation(angles)), color);
    };
    hull({-3.4f, 1.2f, 0}, {0, 0, 86}, 3.2f, 6.6f, 0.94f, skin);
    hull({-8.4f, 0.8f, 0}, {0, 0, 97}, 3, 3.8f, 0.3f, belly);
    Add(plane, {2.4f, 1, 1.5f}, {-6, 2.6f, 0}, Soot, {0, 0, 6});
    Add(plane, {0.14f, 1.1f, 1.6f}, {-5.6f, 2.7f, 0}, skin, {0, 0, 6});
    // Frames stand out where the skin is torn off.
    for (int frame = 0; frame < 4; ++frame) {
        const float x = 0.3f + 0.75f * static_cast<float>(frame);
        hull({x, 1.4f, 0}, {0, 0, 86}, 3 - 0.15f * static_cast<float>(frame), 0.16f, 1, Rust);
        // A dark core, narrower by 0.4 and moved back by 0.1, fills each rusty frame so that only
        // its edge shows as a ring.
        hull({x + 0.1f, 1.4f, 0}, {0, 0, 86}, 2.6f - 0.15f * static_cast<float>(frame), 0.2f, 1, Soot);
    }
    // The tail lies askew by 28 degrees. The sooty disc over its broken end, the fin and the
    // tailplane repeat that number, so all four must change together.
    hull({6.6f, 1.1f, 1.5f}, {0, 28, -84}, 2.9f, 5.4f, 0.45f, skin);
    hull({4.1f, 1.25f, 0.2f}, {0, 28, -84}, 2.6f, 0.3f, 1, Soot);
    // One wing holds on; the other lies behind it, and an engine of its own.
    wing(std::array{Vector2(-2, 0), Vector2(2, 0), Vector2(3.2f, -4.6f), Vector2(1.5f, -4.6f)}, {-3, 1, -1}, {-9, 0, 3},
         skin);
    wing(std::array{Vector2(-1.8f, 0), Vector2(1.4f, 0.4f), Vector2(2.4f, 3.4f), Vector2(1, 3.9f)}, {0.6f, 0.25f, 2},
         {3, -38, 5}, belly);
    // The same kind of flat outline as the wings, raised by 84 degrees about x to stand as the
    // fin.
    wing(std::array{Vector2(-1.2f, 0), Vector2(1, 0), Vector2(1.7f, 3.2f), Vector2(0.8f, 3.2f)}, {8.6f, 1.3f, 2.4f},
         {-84, 28, 0}, Color::Hex(0xA6553A));
    wing(std::array{Vector2(-0.9f, 0), Vector2(0.9f, 0), Vector2(1.4f, -3), Vector2(0.6f, -3)}, {8.8f, 1.4f, 2},
         {-6, 28, 0}, skin);
    // Each engine is a rusty shell with a narrower, slightly longer core of soot that sticks out
    // 0.1 at both ends and looks like a dark opening.
    for (const auto& [at, yaw] : {std::pair(Vector3(-1.5f, 0.7f, -3), 80.0f), {Vector3(4, 0.6f, -4), 40.0f}}) {
        hull(at, {0, yaw, 84}, 1.5f, 2.8f, 0.8f, Rust);
        hull(at, {0, yaw, 84}, 1.1f, 3, 0.8f, Soot);
    }
    // The seed is fixed, so the scrap lies the same on each call. It joins the plane unmoved,
    // before Facet, and so is treated along with the rest.
    Heap scraps(41);
    for (int scrap = 0; scrap < 16; ++scrap) {
        const float size = scraps.Between(0.4f, 1.5f);
        scraps.Box({size, 0.1f, 0.6f * size}, {scraps.Between(-9, 10), 0.1f, scraps.Between(-5.4f, 5.4f)},
                   Mix(skin, Soot, scraps.Between(0, 0.8f)), {scraps.Between(-20, 20), scraps.Between(0, 180), 0});
    }
    plane.Append(scraps.Take(), Matrix4(1));
    plane.Facet();
    return plane;
}

}  // namespace Ordovan::Content
