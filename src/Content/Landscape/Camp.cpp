/*
 * Builds the meshes of camp debris and furniture out of primitive shapes. A function makes a local
 * Heap from a seed or a fixed number, adds boxes, drums, bars and banks to it, and hands the
 * finished mesh over with Take as its last step. Sizes, places, angles and tints come from the
 * same Heap through Between, so adding, dropping or moving a draw shifts the values that later
 * pieces receive. The builders share no state beyond the colour constants. Lengths are in world
 * units with y up, and angles are in degrees.
 */
#include "Content/Landscape/Camp.h"

#include "Content/Landscape/Heap.h"
#include "Engine/Geometry.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Color Concrete = Color::Hex(0x9B988D);
constexpr Color Steel = Color::Hex(0x5C6266);
constexpr Color Rust = Color::Hex(0x8A5234);
constexpr Color Timber = Color::Hex(0x8D6D49);
constexpr Color Rubber = Color::Hex(0x2B2B2C);
constexpr Color Brick = Color::Hex(0x8C6452);
constexpr Color Earth = Color::Hex(0x7B6244);
constexpr Color Olive = Color::Hex(0x5F6747);
constexpr Color Lamp = Color::Hex(0xFFF3D0);

}  // namespace

// Walks along x in stretches of random length and leaves about one in five out as a gap. A box is
// 0.3 taller than the height drawn and its centre is lowered by 0.15, so its top lies exactly at
// that height and its base 0.3 below the ground. For a height of 0.4, the box is 0.7 high, centred
// at 0.05, and spans -0.3 to 0.4.
MeshData WallFoot(std::uint32_t seed) {
    Heap foot(seed);
    for (float x = -4; x < 3.4f;) {
        const float length = foot.Between(0.8f, 2.6f);
        const float height = foot.Between(0.16f, 0.42f);
        if (foot.Between(0, 1) < 0.8f) {
            foot.Box({length - 0.12f, height + 0.3f, 1}, {x + length / 2, height / 2 - 0.15f, 0},
                     Mix(Concrete, Earth, foot.Between(0, 0.35f)), {0, foot.Between(-2, 2), 0});
        }
        // Advances for a gap as well; inside the condition, a missing stretch would only be drawn
        // again and no gap would appear.
        x += length;
    }
    for (int crumb = 0; crumb < 5; ++crumb) {
        const float size = foot.Between(0.2f, 0.45f);
        const float x = foot.Between(-4, 4);
        foot.Box({size * 1.4f, size, size}, {x, size * 0.3f, foot.Between(-1.5f, 1.5f)}, Concrete,
                 {10, foot.Between(0, 180), 5});
    }
    return foot.Take();
}

// Suggests coils with straight bars. Two bars rise from feet at z -0.5 and 0.5 to a shared top
// half a coil on, and two more descend to the feet at x + Coil. Those are where the next step
// begins, so the zigzag has no breaks.
MeshData RazorWire() {
    constexpr float Coil = 0.8f;
    Heap wire(1);
    for (float x = -4; x < 4; x += Coil) {
        const Vector3 top(x + Coil / 2, 1, 0);
        wire.Bar({x, 0, -0.5f}, top, 0.07f, Steel);
        wire.Bar({x, 0, 0.5f}, top, 0.07f, Steel);
        wire.Bar(top, {x + Coil, 0, -0.5f}, 0.07f, Steel);
        wire.Bar(top, {x + Coil, 0, 0.5f}, 0.07f, Steel);
    }
    return wire.Take();
}

MeshData Litter(std::uint32_t seed) {
    Heap litter(seed);
    // The seed does double duty: its remainder picks the kind of litter, and the Heap draws from
    // it. Seeds 1 and 5 both give bricks, scattered differently. The tyres and the last kind use
    // fixed numbers and draw nothing.
    switch (seed % 4) {
        case 0:
            for (int plank = 0; plank < 4; ++plank) {
                // Planks are 0.12 thick but climb by only 0.09, at 0.06, 0.15, 0.24 and 0.33, so
                // each sinks a little into the one below and no gap shows between them.
                litter.Box({litter.Between(1.8f, 3), 0.12f, 0.35f},
                           {litter.Between(-0.5f, 0.5f), 0.06f + 0.09f * static_cast<float>(plank),
                            litter.Between(-0.9f, 0.9f)},
                           Timber, {0, litter.Between(-50, 50), 0});
            }
            break;
        case 1:
            for (int brick = 0; brick < 11; ++brick) {
                const float away = litter.Between(0, 1.6f);
                const float way = litter.Between(0, 6.28f);
                litter.Box({0.55f, 0.24f, 0.3f}, {std::cos(way) * away, 0.12f, std::sin(way) * away},
                           Mix(Brick, Concrete, litter.Between(0, 0.5f)), {0, litter.Between(0, 180), 0});
            }
            break;
        case 2:
            for (int tyre = 0; tyre < 2; ++tyre) {
                const Vector3 at(1.1f * static_cast<float>(tyre) - 0.5f, 0.2f, 0.4f * static_cast<float>(tyre));
                litter.Drum({1.3f, 0.38f, 1.3f}, at, Rubber);
                // The hub's top is at 0.2 + 0.17 + 0.05 = 0.42, just above the tyre's at 0.39; any
                // lower and the rubber would swallow it.
                litter.Drum({0.65f, 0.1f, 0.65f}, at + Vector3(0, 0.17f, 0), Rust);
            }
            // A drum stands along y, and 90 degrees about z lays it down along x as a pipe.
            litter.Drum({0.25f, 2.8f, 0.25f}, {0, 0.12f, -1}, Rust, {0, 0, 90});
            break;
        default:
            litter.Box({2.4f, 0.1f, 1.6f}, {0, 0.05f, 0}, Steel, {0, 20, 0});
            litter.Box({1.3f, 0.1f, 1}, {0.8f, 0.14f, 0.7f}, Rust, {2, -35, 4});
            litter.Drum({0.18f, 2.2f, 0.18f}, {-0.9f, 0.1f, -0.8f}, Steel, {0, 60, 90});
            break;
    }
    return litter.Take();
}

MeshData OldTrench(std::uint32_t seed, const Color& earth) {
    Heap trench(seed);
    for (int floor = 0; floor < 4; ++floor) {
        // Four wide, low banks overlap at x -3.6, -1.2, 1.2 and 3.6 to form one muddy floor,
        // darkened by mixing the earth 72% toward near black.
        trench.Bank({trench.Between(3, 4), 0.22f, 2.2f}, {2.4f * static_cast<float>(floor) - 3.6f, 0, 0}, 90 + seed,
                    Mix(earth, {0.02f, 0.02f, 0.02f}, 0.72f));
    }
    for (const float side : {-1.0f, 1.0f}) {
        for (int heap = 0; heap < 8; ++heap) {
            const float x = 1.2f * static_cast<float>(heap) - 4.2f + trench.Between(-0.4f, 0.4f);
            // The shape number is seed * 8 + heap, so neighbouring seeds never share one: seed 2
            // uses 16 to 23, seed 3 uses 24 to 31. Both sides use the same eight numbers, and
            // differ through the sizes and places drawn.
            trench.Bank({trench.Between(1.6f, 2.8f), trench.Between(0.5f, 1.2f), trench.Between(1.6f, 3)},
                        {x, -0.05f, side * trench.Between(1.6f, 2.3f)}, seed * 8 + static_cast<std::uint32_t>(heap),
                        earth);
        }
    }
    for (int board = 0; board < 2; ++board) {
        trench.Box({trench.Between(1.2f, 2.4f), 0.1f, 0.3f},
                   {4 * static_cast<float>(board) - 2 + trench.Between(-1, 1), 0.16f, trench.Between(-0.5f, 0.5f)},
                   Timber, {0, trench.Between(-50, 50), 0});
    }
    return trench.Take();
}

MeshData OldFloor() {
    Heap floor(41);
    constexpr float Slab = 3;
    // Picks the direction in which the floor has crumbled, as a unit vector in the xz plane. The
    // seed is fixed, so the floor comes out the same on each call.
    const float way = floor.Between(0, 6.28f);
    const Vector2 lost(std::cos(way), std::sin(way));
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            const Vector2 at = (Vector2(column, row) - 1.5f) * Slab;
            // It has broken away from one side.
            const float gone = 0.5f + 0.13f * glm::dot(at, lost) + floor.Between(-0.3f, 0.3f);
            // Above 0.85 a slab is missing, above 0.35 it is split into quarters, and otherwise it
            // is whole. If the lost side were straight along +x, a slab at x 4.5 would score 0.5 +
            // 0.585 = 1.085, give or take 0.3, and mostly vanish, while one at -4.5 would score at
            // most 0.215 and stay whole.
            if (gone > 0.85f) {
                continue;
            }
            const int pieces = gone > 0.35f ? 2 : 1;
            for (int piece = 0; piece < pieces * pieces; ++piece) {
                const float side = Slab / static_cast<float>(pieces);
                // Centre of a piece relative to its slab. Quarters have a side of 1.5 and land at
                // -0.75 or 0.75 on both axes; a single piece gives 0.5 * 3 - 1.5 = 0.
                const Vector2 off = (Vector2(piece % pieces, piece / pieces) + 0.5f) * side - Slab / 2;
                if (pieces > 1 && floor.Between(0, 1) < 0.35f) {
                    continue;
                }
                // Quarters tilt up to 3 degrees and twist up to 12, whole slabs only 0.7 and 2.8,
                // so the damage looks worse toward the lost side.
                const float lean = pieces > 1 ? 3.0f : 0.7f;
                floor.Box({side * floor.Between(0.86f, 0.96f), 0.5f, side * floor.Between(0.86f, 0.96f)},
                          {at.x + off.x, floor.Between(-0.2f, -0.1f), at.y + off.y},
                          Mix(Concrete, Earth, floor.Between(0.1f, 0.5f)),
                          {floor.Between(-lean, lean), floor.Between(-4, 4) * lean, floor.Between(-lean, lean)});
            }
        }
    }
    return floor.Take();
}

MeshData Runway() {
    Heap runway(3);
    constexpr float Length = 64;
    constexpr float Slab = 8;
    constexpr Color Asphalt = Color::Hex(0x55585A);
    constexpr Color Paint = Color::Hex(0xCFCDC2);
    const auto mark = [&](const Vector2& size, const Vector2& at) {
        // The asphalt's top is at -0.07 + 0.25 = 0.18 and the paint's at 0.21. Paint must stay
        // above the slabs or it disappears into them.
        runway.Box({size.x, 0.04f, size.y}, {at.x, 0.19f, at.y}, Paint);
    };
    // Slab centres run from -28 to 28 in steps of 8, which fills the length exactly.
    for (float x = (Slab - Length) / 2; x < Length / 2; x += Slab) {
        for (const float side : {-1.0f, 1.0f}) {
            runway.Box({Slab - 0.1f, 0.5f, 5.9f}, {x, -0.07f, side * 3}, Mix(Asphalt, Earth, runway.Between(0, 0.25f)),
                       {0, runway.Between(-0.3f, 0.3f), 0});
        }
        // Leaves the first and last slab without a centre dash, since the end stripes lie there,
        // at x -29 and 29.
        if (std::abs(x) < Length / 2 - Slab) {
            mark({4, 0.5f}, {x, 0});
        }
    }
    for (const float end : {-1.0f, 1.0f}) {
        for (int stripe = 0; stripe < 6; ++stripe) {
            mark({4, 0.7f}, {end * (Length / 2 - 3), 1.7f * static_cast<float>(stripe) - 4.25f});
        }
    }
    return runway.Take();
}

MeshData LampPost() {
    Heap post(1);
    post.Box({0.7f, 0.3f, 0.7f}, {0, 0.15f, 0}, Concrete);
    post.Box({0.2f, 6.4f, 0.2f}, {0, 3.2f, 0}, Steel);
    post.Box({0.16f, 0.16f, 1.8f}, {0, 6.3f, -0.8f}, Steel);
    post.Box({0.55f, 0.22f, 0.9f}, {0, 6.2f, -1.6f}, Steel);
    // Reaches down to 5.99, below the housing's underside at 6.09, so the lamp is visible from the
    // ground.
    post.Box({0.4f, 0.12f, 0.7f}, {0, 6.05f, -1.6f}, Lamp);
    return post.Take();
}

MeshData Kerb() {
    Heap kerb(1);
    kerb.Box({2.3f, 0.5f, 0.4f}, {0, 0.12f, 0}, Mix(Concrete, Color{}, 0.25f));
    return kerb.Take();
}

MeshData Stores(std::uint32_t seed) {
    Heap stores(seed);
    const Color paints[] = {Olive, Timber, Color::Hex(0x7F7358)};
    for (int crate = 0; crate < 3; ++crate) {
        const float size = stores.Between(0.9f, 1.4f);
        // The third crate sits on the first two, which stand at x -1 and 0.5; its base is fixed at
        // 1.1, close to the middle of the sizes drawn.
        const bool isOnTop = crate == 2;
        const float x = isOnTop ? -0.5f : 1.5f * static_cast<float>(crate) - 1;
        // Three consecutive numbers modulo 3 are all different, so no two crates share a paint;
        // the seed only rotates the order.
        stores.Box({size * 1.2f, size, size}, {x, size / 2 + (isOnTop ? 1.1f : 0), -0.4f},
                   paints[(seed + static_cast<std::uint32_t>(crate)) % 3], {0, stores.Between(-14, 14), 0});
    }
    for (std::uint32_t drum = 0; drum < 2 + seed % 2; ++drum) {
        stores.Drum({0.8f, 1.15f, 0.8f}, {0.95f * static_cast<float>(drum) - 1, 0.58f, 1}, drum % 2 ? Rust : Olive);
    }
    return stores.Take();
}

MeshData Woodpile(std::uint32_t seed) {
    Heap pile(seed);
    for (int row = 0; row < 4; ++row) {
        // Rows hold 6, 5, 4 and 3 logs. Each row is shifted by half a log and raised by 0.4, about
        // 0.46 * sin 60, so round logs of 0.46 rest in the hollows of the row below.
        for (int log = 0; log < 6 - row; ++log) {
            const float z = 0.46f * (static_cast<float>(log) + 0.5f * static_cast<float>(row)) - 1.2f;
            pile.Drum({0.46f, pile.Between(2.1f, 2.5f), 0.46f},
                      {pile.Between(-0.1f, 0.1f), 0.24f + 0.4f * static_cast<float>(row), z},
                      Mix(Timber, Earth, pile.Between(0, 0.7f)), {0, 0, 90});
        }
    }
    return pile.Take();
}

MeshData Well() {
    Heap well(2);
    constexpr int Stones = 10;
    for (int stone = 0; stone < Stones; ++stone) {
        const float angle = static_cast<float>(stone) * FullTurn / Stones;
        // Turning a stone by its own angle keeps its long side along the ring. Ten stones of 0.9
        // cover a circle of about 7.85, so neighbours overlap slightly and leave no gaps.
        well.Box({0.9f, 1, 0.45f}, {1.25f * std::sin(angle), 0.5f, 1.25f * std::cos(angle)},
                 Mix(Concrete, Earth, well.Between(0, 0.5f)), {0, glm::degrees(angle), 0});
    }
    // A dark disc halfway up the ring hides the ground inside and passes for a deep shaft.
    well.Drum({2.1f, 0.1f, 2.1f}, {0, 0.5f, 0}, Rubber);
    for (const float side : {-1.0f, 1.0f}) {
        well.Box({0.2f, 2.6f, 0.2f}, {side * 1.35f, 1.3f, 0}, Timber);
        // The two roof boards tilt in opposite directions and meet in a ridge above the posts.
        well.Box({3.4f, 0.12f, 1.3f}, {0, 2.75f, side * 0.5f}, Timber, {side * 32, 0, 0});
    }
    well.Drum({0.25f, 2.6f, 0.25f}, {0, 1.9f, 0}, Timber, {0, 0, 90});
    return well.Take();
}

MeshData Cart() {
    Heap cart(3);
    cart.Box({2.8f, 0.15f, 1.6f}, {0, 0.95f, 0}, Timber, {0, 0, 9});
    for (const float side : {-1.0f, 1.0f}) {
        cart.Box({2.8f, 0.5f, 0.1f}, {0, 1.25f, side * 0.8f}, Timber, {0, 0, 9});
        cart.Drum({1.5f, 0.14f, 1.5f}, {0.2f, 0.75f, side * 0.98f}, Rust, {90, 0, 0});
        // The inner disc is thicker and set farther out, ending at 1.07 against 1.05, so the rusty
        // drum behind shows only as a rim.
        cart.Drum({1.2f, 0.16f, 1.2f}, {0.2f, 0.75f, side * 0.99f}, Earth, {90, 0, 0});
        // The shafts start where the tilted bed has sunk to: 1.3 * sin 9 is about 0.2, and 0.95 -
        // 0.2 = 0.75. A change of the bed's angle or height has to be carried over here.
        cart.Bar({-1.3f, 0.75f, side * 0.55f}, {-3.4f, 0.1f, side * 0.4f}, 0.13f, Timber);
    }
    cart.Box({1.4f, 0.5f, 1.2f}, {0.4f, 1.35f, 0}, Mix(Olive, Earth, 0.5f), {0, 12, 6});
    return cart.Take();
}

}  // namespace Ordovan::Content
