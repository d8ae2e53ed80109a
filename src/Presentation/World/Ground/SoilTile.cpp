#include "Presentation/World/Ground/SoilTile.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "Base/Enums.h"
#include "Base/RandomStream.h"
#include "Presentation/World/Ground/GroundNoise.h"
#include "Presentation/World/Ground/SoilCanvas.h"

namespace Ordovan::Presentation::SoilTile {

using GroundNoise::Tiled;

namespace {

/// The nearest of the points that are strewn over the tile, one in each of `cells` by `cells` squares.
struct Nearest {
    /// In squares, to it and to the next one.
    float First = 9;
    float Second = 9;
    /// A number of its own, from 0 to 1.
    float Own = 0;
    /// From it to here.
    float Right = 0;
    float Up = 0;
};

Nearest FindNearest(float u, float v, int cells, std::uint32_t seed) {
    const float x = u * static_cast<float>(cells);
    const float z = v * static_cast<float>(cells);
    Nearest found;
    for (int dz = -1; dz <= 1; ++dz) {
        for (int dx = -1; dx <= 1; ++dx) {
            const int column = static_cast<int>(x) + dx;
            const int row = static_cast<int>(z) + dz;
            const std::uint32_t mix = GroundNoise::Mix((column + cells) % cells, (row + cells) % cells, seed);
            const auto part = [&](int shift) { return static_cast<float>((mix >> shift) & 1023) / 1023; };
            const float right = x - (static_cast<float>(column) + 0.1f + 0.8f * part(0));
            const float up = z - (static_cast<float>(row) + 0.1f + 0.8f * part(10));
            const float away = std::hypot(right, up);
            if (away < found.First) {
                found = {away, found.First, part(20), right, up};
            } else {
                found.Second = std::min(found.Second, away);
            }
        }
    }
    return found;
}

/// A grain of its own for each texel, around 0.
float Grit(float u, float v, std::uint32_t seed) {
    return GroundNoise::Hash(static_cast<int>(u * Texels), static_cast<int>(v * Texels), seed) - 0.5f;
}

using Making = GradualOf<std::vector<std::uint8_t>>;

Making Grass() {
    Canvas tile;
    RandomStream chance(71);
    co_await tile.Fill([](float u, float v) {
        return Canvas::Spot{0.5f * Tiled(u, v, 60, 60, 3), 0.12f + 0.1f * Tiled(u, v, 40, 40, 5)};
    });
    tile.Grow(24000, chance);
    co_return co_await tile.Finish(0.35f);
}

Making Sand() {
    Canvas tile;
    RandomStream chance(31);
    co_await tile.Fill([](float u, float v) {
        const float bend = Tiled(u, v, 4, 4, 11) * 1.6f + Tiled(u, v, 11, 11, 13) * 0.5f;
        const float phase = 14 * v + 3 * u + bend;
        const float wave = phase - std::floor(phase);
        // Slow up the wind's side, quick down the other.
        const float ripple = wave < 0.7f ? wave / 0.7f : (1 - wave) / 0.3f;
        const float strength = 0.35f + 0.65f * Tiled(u, v, 5, 5, 17);
        return Canvas::Spot{ripple * ripple * (3 - 2 * ripple) * strength * 5 + 0.3f * Grit(u, v, 19),
                            0.5f + 0.12f * ripple * strength + 0.3f * Grit(u, v, 23) + 0.14f * Tiled(u, v, 90, 90, 29)};
    });
    tile.Strew(240, 1, 5, chance);
    co_return co_await tile.Finish(0.3f);
}

Making Snow() {
    Canvas tile;
    co_await tile.Fill([](float u, float v) {
        // Ridges that the wind has cut, all the same way.
        const float drift = Tiled(u, v, 6, 11, 41) * 0.45f + Tiled(u, v, 14, 27, 43) * 0.45f;
        const float height = drift * drift * 16 + Tiled(u, v, 50, 50, 47) * 0.7f;
        const float glint = GroundNoise::Hash(static_cast<int>(u * Texels), static_cast<int>(v * Texels), 53);
        return Canvas::Spot{height, 0.3f + 0.5f * drift + (glint > 0.995f ? 0.35f : 0.08f * glint)};
    });
    co_return co_await tile.Finish(0.3f);
}

Making Ash() {
    Canvas tile;
    RandomStream chance(97);
    co_await tile.Fill([](float u, float v) {
        const float shift = 0.012f * Tiled(u, v, 24, 24, 61);
        const Nearest plate = FindNearest(u, std::fmod(v + shift, 1.0f), 11, 67);
        const float inside = GroundNoise::Smooth(0.02f, 0.16f, plate.Second - plate.First);
        const float worn = Tiled(u, v, 6, 6, 71);
        const float crack = std::lerp(1.0f, inside, GroundNoise::Smooth(0.3f, 0.6f, worn));
        return Canvas::Spot{
            crack * (3 + 2 * plate.Own) + Tiled(u, v, 40, 40, 73) * 1.6f + Grit(u, v, 79) * 0.8f,
            0.25f + 0.22f * crack + 0.12f * plate.Own + 0.16f * Tiled(u, v, 70, 70, 83) + 0.16f * Grit(u, v, 89)};
    });
    tile.Strew(900, 1, 5, chance);
    co_return co_await tile.Finish(0.3f);
}

Making Earth() {
    Canvas tile;
    RandomStream chance(113);
    co_await tile.Fill([](float u, float v) {
        const float clods =
            Tiled(u, v, 17, 17, 101) * 0.5f + Tiled(u, v, 43, 43, 103) * 0.35f + Tiled(u, v, 97, 97, 107) * 0.25f;
        return Canvas::Spot{clods * 8 + Grit(u, v, 109) * 0.7f, 0.2f + 0.45f * clods + 0.16f * Grit(u, v, 111)};
    });
    tile.Strew(1500, 1.2f, 8, chance);
    co_return co_await tile.Finish(0.28f);
}

Making Scree() {
    Canvas tile;
    RandomStream chance(149);
    co_await tile.Fill([](float u, float v) {
        const Nearest large = FindNearest(u, v, 15, 127);
        const Nearest small = FindNearest(u, v, 37, 131);
        const bool isLarge = large.Own > 0.45f;
        const Nearest& here = isLarge ? large : small;
        const float size = isLarge ? 13.0f : 6.0f;
        // Each has broken off with a flat face, which leans its own way, and drops to the gap around it.
        const float edge = GroundNoise::Smooth(0.03f, 0.2f, here.Second - here.First);
        const float way = here.Own * 40;
        const float lean = 0.55f * (std::cos(way) * here.Right + std::sin(way) * here.Up);
        const float rough = Tiled(u, v, 60, 60, 137) * 1.1f + Grit(u, v, 139) * 0.9f;
        return Canvas::Spot{
            edge * size * (0.55f + 0.5f * here.Own + lean) + rough,
            0.1f + edge * (0.32f + 0.4f * here.Own + 0.3f * lean) + 0.1f * rough + 0.12f * Grit(u, v, 151)};
    });
    tile.Strew(500, 1.2f, 5, chance);
    co_return co_await tile.Finish(0.25f);
}

}  // namespace

Making Ripples() {
    constexpr int Waves = 26;
    RandomStream chance(151);
    Canvas tile;
    std::vector<float> heights(Canvas::Count);
    for (int wave = 0; wave < Waves; ++wave) {
        // Whole numbers of waves across the tile, in all directions.
        const double way = std::numbers::pi * (wave + 0.5 * chance.Fraction()) / Waves;
        const double length = 3 + 9 * chance.Fraction();
        const int across = static_cast<int>(std::lround(std::cos(way) * length));
        const int up = static_cast<int>(std::lround(std::sin(way) * length));
        const auto start = static_cast<int>(chance.Fraction() * Texels);
        const float size = 26 / std::hypot(static_cast<float>(across), static_cast<float>(up)) / 5;
        std::array<float, Texels> line{};
        for (int i = 0; i < Texels; ++i) {
            line[i] = size * std::sin(static_cast<float>(i) * 2 * std::numbers::pi_v<float> / Texels);
        }
        for (int i = 0; i < Canvas::Count; ++i) {
            heights[i] += line[Canvas::Wrap(start + across * (i % Texels) + up * (i / Texels))];
        }
    }
    co_await tile.Fill([&](float u, float v) {
        return Canvas::Spot{heights[static_cast<int>(v * Texels) * Texels + static_cast<int>(u * Texels)], 0.5f};
    });
    co_return tile.Pack(1.4f);
}

Making Pixels(SoilKind kind) {
    constexpr EnumTable<SoilKind, Making (*)()> Makers{{Grass, Sand, Snow, Ash, Earth, Scree}};
    return Makers[kind]();
}

}  // namespace Ordovan::Presentation::SoilTile
