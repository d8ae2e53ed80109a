#include "Content/Landscape/Bridge.h"

#include "Content/Grain.h"
#include "Content/Landscape/Heap.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Color Concrete = Color::Hex(0xA29D92);
constexpr Color DarkConcrete = Color::Hex(0x7C776E);
constexpr Color Paving = Color::Hex(0xA39A86);
constexpr Color Dark = Color::Hex(0x7E776A);
constexpr Color Mud = Color::Hex(0x7D6446);
constexpr Color Steel = Color::Hex(0x6F7F76);
/// Of the road: just above what lies flat on the ground.
constexpr float Top = 0.1f;

/// Slabs of stone, worn and muddy where wheels go; `from` and `to` lie along z.
MeshData Roadway(float from, float to, float width) {
    constexpr float Piece = 2.6f;
    Heap road(static_cast<std::uint32_t>(to - from));
    const float inner = width - 3;
    const int rows = std::max(1, static_cast<int>(std::lround((to - from) / Piece)));
    const int columns = std::max(2, static_cast<int>(std::lround(inner / 3.4f)));
    const float step = (to - from) / static_cast<float>(rows);
    const float wide = inner / static_cast<float>(columns);
    for (int row = 0; row < rows; ++row) {
        const float z = from + step * (static_cast<float>(row) + 0.5f);
        // The joints of one row lie in the middle of the next one's slabs.
        const int count = columns + row % 2;
        for (int column = 0; column < count; ++column) {
            const float shift = row % 2 ? 0.0f : 0.5f;
            const float left = std::max((static_cast<float>(column) + shift - 0.5f) * wide, 0.0f) - inner / 2;
            const float right = std::min((static_cast<float>(column) + shift + 0.5f) * wide, inner) - inner / 2;
            const float x = (left + right) / 2;
            const float toWheels = std::abs(std::abs(x) - inner * 0.24f);
            const float muddy = std::clamp(1 - toWheels / (0.16f * inner), 0.0f, 1.0f);
            const Color stone = Mix(Paving, Dark, road.Between(0, 0.6f));
            road.Plate({right - left - 0.1f, 0.1f, step - 0.1f}, {x, Top - 0.025f, z},
                       Mix(stone, Mud, muddy * road.Between(0.35f, 0.75f)));
        }
    }
    return road.Take();
}

/// Stands in the water with an edge toward the stream on both sides.
void AddPier(MeshData& deck, float width, float at) {
    const float half = width * 0.5f + 0.6f;
    deck.Append(Box({2 * half, 3.6f, 2.2f}, 0.2f), Pose({0, -2.35f, at}), DarkConcrete);
    for (const float side : {-1.0f, 1.0f}) {
        deck.Append(Box({1.55f, 3.6f, 1.55f}, 0.1f), Pose({side * half, -2.35f, at}, Rotation({0, 45, 0})),
                    DarkConcrete);
        deck.Append(Box({1.9f, 0.4f, 1.9f}, 0.1f), Pose({side * half, -0.45f, at}, Rotation({0, 45, 0})), Concrete);
    }
}

}  // namespace

MeshData BridgeDeck(float length, float width) {
    MeshData deck;
    deck.Append(Box({width, 0.9f, length}, 0.08f), Pose({0, Top - 0.47f, 0}), Concrete);
    deck.Append(Roadway(-length / 2, length / 2, width));
    const int spans = std::max(2, static_cast<int>(std::lround(length / 13)));
    const float step = length / static_cast<float>(spans);
    for (int span = 0; span < spans; ++span) {
        const float z = -length / 2 + step * (static_cast<float>(span) + 0.5f);
        for (const float side : {-1.0f, 1.0f}) {
            const float x = side * (width / 2 - 0.45f);
            deck.Append(Box({0.8f, 1.0f, step - 0.35f}, 0.1f), Pose({x, Top + 0.35f, z}), Concrete);
            // A low arch of steel over each span.
            const float half = step / 2;
            for (const float lean : {-1.0f, 1.0f}) {
                deck.Append(Box({0.35f, 0.35f, half * 1.08f}, 0.05f),
                            Pose({x, Top + 1.75f, z + lean * half / 2}, Rotation({lean * 21, 0, 0})), Steel);
            }
            deck.Append(Box({0.3f, 1.9f, 0.3f}, 0.04f), Pose({x, Top + 1.6f, z}), Steel);
        }
        if (span > 0) {
            // Where two spans meet, a joint of steel lets them breathe.
            deck.Append(Box({width - 3, 0.1f, 0.45f}, 0.01f), Pose({0, Top - 0.005f, z - step / 2}), DarkConcrete);
            AddPier(deck, width, z - step / 2);
        }
    }
    Polish(deck);
    return deck;
}

MeshData BrokenBridge(float length, float width) {
    constexpr Color Sooty = Color::Hex(0x8C857C);
    constexpr float Lean = 7;
    const MeshData stump = BridgeDeck(length * 0.3f, width);
    MeshData ruin;
    for (const float side : {-1.0f, 1.0f}) {
        // Its outer end still lies on the bank.
        const float half = length * 0.15f;
        const float drop = half * std::sin(glm::radians(Lean));
        ruin.Append(stump, Pose({0, -drop, side * (length / 2 - half)}, Rotation({-side * Lean, 0, 0})), Sooty);
    }
    ruin.Append(Box({width * 0.8f, 0.9f, length * 0.16f}, 0.1f),
                Pose({width * 0.08f, -1.1f, length * 0.03f}, Rotation({7, 16, 14})), DarkConcrete);
    Polish(ruin);
    return ruin;
}

MeshData BridgeApproach(float width) {
    MeshData approach;
    approach.Append(Box({width + 1.4f, 2.6f, 2.3f}, 0.15f), Pose({0, Top - 1.31f, 1.15f}), DarkConcrete);
    approach.Append(Roadway(0, 7.7f, width));
    // Slab by slab, it gives way to the dirt road.
    Heap end(9);
    for (int slab = 0; slab < 44; ++slab) {
        const float size = end.Between(0.9f, 2.4f);
        const float away = end.Between(0, 1);
        end.Box({size, 0.16f, size * end.Between(0.7f, 1)},
                {end.Between(-0.5f, 0.5f) * (width - 2), 0.03f, 7.4f + 8 * away * away},
                Mix(Mix(Paving, Dark, end.Between(0, 0.6f)), Mud, 0.3f + 0.5f * away),
                {end.Between(-3, 3), end.Between(-20, 20), end.Between(-3, 3)});
    }
    approach.Append(end.Take());
    for (const float side : {-1.0f, 1.0f}) {
        // Wings hold the bank, and open the way.
        for (int piece = 0; piece < 3; ++piece) {
            const float along = static_cast<float>(piece);
            approach.Append(Box({0.9f, 2.4f - 0.5f * along, 3.2f}, 0.12f),
                            Pose({side * (width / 2 + 0.5f + 1.1f * along), -0.1f - 0.1f * along, 2.2f + 2.7f * along},
                                 Rotation({0, side * 23, 0})),
                            piece % 2 ? Concrete : Mix(Concrete, DarkConcrete, 0.4f));
        }
    }
    for (const float side : {-1.0f, 1.0f}) {
        approach.Append(Box({1.7f, 2.1f, 1.7f}, 0.2f), Pose({side * (width / 2 - 0.3f), Top + 0.9f, 0}), Concrete);
        approach.Append(Box({2.0f, 0.35f, 2.0f}, 0.1f), Pose({side * (width / 2 - 0.3f), Top + 2.05f, 0}),
                        DarkConcrete);
    }
    Polish(approach);
    return approach;
}

}  // namespace Ordovan::Content
