#include "Content/Landscape/Bridge.h"

#include "Content/Grain.h"
#include "Content/Landscape/Heap.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Color Concrete = Color::Hex(0xA29D92);
constexpr Color DarkConcrete = Color::Hex(0x7C776E);
constexpr Color Asphalt = Color::Hex(0x5B5A59);
constexpr Color Paint = Color::Hex(0xD9C98C);
constexpr Color Steel = Color::Hex(0x6F7F76);
/// Of the road: just above what lies flat on the ground.
constexpr float Top = 0.1f;

/// Asphalt that was laid piece by piece, mended, and polished by wheels; `from` and `to` lie along z.
MeshData Roadway(float from, float to, float width) {
    constexpr float Piece = 4.5f;
    constexpr Color Tar = Color::Hex(0x474646);
    constexpr Color Polished = Color::Hex(0x747270);
    Heap road(static_cast<std::uint32_t>(to - from));
    const float half = (width - 3) / 2;
    const int pieces = std::max(1, static_cast<int>(std::lround((to - from) / Piece)));
    const float step = (to - from) / static_cast<float>(pieces);
    const auto lay = [&](const Vector2& size, const Vector2& at, float height, const Color& color) {
        road.Plate({size.x, 0.1f, size.y}, {at.x, Top + height, at.y}, color);
    };
    for (int piece = 0; piece < pieces; ++piece) {
        const float z = from + step * (static_cast<float>(piece) + 0.5f);
        for (const float side : {-1.0f, 1.0f}) {
            lay({half, step}, {side * half / 2, z}, -0.03f, Mix(Asphalt, Tar, road.Between(0, 0.55f)));
            for (const float wheel : {0.3f, 0.7f}) {
                lay({0.9f, step}, {side * half * wheel, z}, -0.022f, Mix(Asphalt, Polished, road.Between(0.25f, 0.6f)));
            }
            if (road.Between(0, 1) < 0.22f) {
                lay({road.Between(1.2f, 2.6f), road.Between(1, 2.8f)}, {side * half * road.Between(0.3f, 0.7f), z},
                    -0.014f, Tar);
            }
            lay({0.22f, step - 0.3f}, {side * (half - 0.5f), z}, -0.014f,
                Mix(Paint, Asphalt, road.Between(0.2f, 0.6f)));
        }
    }
    return road.Take();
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
        deck.Append(Box({0.4f, 0.04f, step * 0.45f}, 0.01f), Pose({0, Top + 0.03f, z}), Paint);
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
            const float pier = -length / 2 + step * static_cast<float>(span);
            deck.Append(Box({width * 0.86f, 3.4f, 1.5f}, 0.25f), Pose({0, -2.4f, pier}), DarkConcrete);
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
    approach.Append(Box({width + 1.4f, 2.6f, 3.4f}, 0.15f), Pose({0, Top - 1.31f, 0.6f}), DarkConcrete);
    approach.Append(Roadway(-1.3f, 7.7f, width));
    // The asphalt has broken off where the dirt road begins.
    Heap end(9);
    for (int crumb = 0; crumb < 26; ++crumb) {
        const float size = end.Between(0.5f, 1.9f);
        const float away = end.Between(0, 1);
        end.Box({size, 0.16f, size * end.Between(0.6f, 1)},
                {end.Between(-0.5f, 0.5f) * (width - 3), 0.02f, 7.6f + 4 * away * away}, Asphalt,
                {0, end.Between(0, 90), 0});
    }
    approach.Append(end.Take());
    for (const float side : {-1.0f, 1.0f}) {
        approach.Append(Box({1.7f, 2.1f, 1.7f}, 0.2f), Pose({side * (width / 2 - 0.3f), Top + 0.9f, 0}), Concrete);
        approach.Append(Box({2.0f, 0.35f, 2.0f}, 0.1f), Pose({side * (width / 2 - 0.3f), Top + 2.05f, 0}),
                        DarkConcrete);
    }
    Polish(approach);
    return approach;
}

}  // namespace Ordovan::Content
