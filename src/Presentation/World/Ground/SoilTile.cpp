#include "Presentation/World/Ground/SoilTile.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "Base/Enums.h"
#include "Base/RandomStream.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation::SoilTile {

namespace {

constexpr int Count = Texels * Texels;

int Wrap(int texel) {
    return texel & (Texels - 1);
}

/// From 0 to 1, soft, of `across` by `up` hills and hollows; it meets itself at the edges.
float Noise(float u, float v, int across, int up, std::uint32_t seed) {
    const float x = u * static_cast<float>(across);
    const float z = v * static_cast<float>(up);
    const int column = static_cast<int>(x);
    const int row = static_cast<int>(z);
    const auto at = [&](int dx, int dz) { return GroundNoise::Hash((column + dx) % across, (row + dz) % up, seed); };
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float right = ease(x - static_cast<float>(column));
    const float low = std::lerp(at(0, 0), at(1, 0), right);
    return std::lerp(low, std::lerp(at(0, 1), at(1, 1), right), ease(z - static_cast<float>(row)));
}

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

/// Height in texels and brightness of each place.
class Tile {
public:
    struct Spot {
        float Height = 0;
        float Shade = 0;
    };

    template <typename Function>
    Gradual Fill(Function spotAt) {
        constexpr int AtOnce = 32 * Texels;
        for (int i = 0; i < Count; ++i) {
            spots_[i] = spotAt(static_cast<float>(i % Texels) / Texels, static_cast<float>(i / Texels) / Texels);
            if (i % AtOnce == 0) {
                co_yield 0;
            }
        }
    }

    /// Whatever is higher is seen.
    void Put(int column, int row, const Spot& spot) {
        Spot& here = spots_[Wrap(row) * Texels + Wrap(column)];
        if (spot.Height > here.Height) {
            here = spot;
        }
    }

    /// Round stones that lie on what is there.
    void Strew(int count, float smallest, float largest, RandomStream& chance) {
        for (int i = 0; i < count; ++i) {
            const float x = Draw(chance, 0, Texels);
            const float z = Draw(chance, 0, Texels);
            const float size = Draw(chance, 0, 1);
            const float radius = smallest + (largest - smallest) * size * size * size;
            const float flat = Draw(chance, 0.6f, 1);
            const float shade = Draw(chance, 0.3f, 0.95f);
            const float ground = spots_[Wrap(static_cast<int>(z)) * Texels + Wrap(static_cast<int>(x))].Height;
            const int reach = static_cast<int>(radius) + 1;
            for (int dz = -reach; dz <= reach; ++dz) {
                for (int dx = -reach; dx <= reach; ++dx) {
                    const float out = std::hypot(static_cast<float>(dx) * flat, static_cast<float>(dz)) / radius;
                    if (out < 1) {
                        const float dome = std::sqrt(1 - out * out);
                        Put(static_cast<int>(x) + dx, static_cast<int>(z) + dz,
                            {ground - 0.2f * radius + dome * radius * 0.8f, shade * (0.75f + 0.25f * dome)});
                    }
                }
            }
        }
    }

    /// Each blade rises from where it grows, and shows its own green.
    void Grow(int blades, RandomStream& chance) {
        for (int i = 0; i < blades; ++i) {
            float x = Draw(chance, 0, Texels);
            float z = Draw(chance, 0, Texels);
            const float length = Draw(chance, 9, 24);
            // Tufts are of one colour.
            const float tuft = Noise(x / Texels, z / Texels, 9, 9, 7);
            const float shade = Draw(chance, 0.1f, 0.5f) + 0.5f * tuft;
            const float tall = Draw(chance, 3, 11);
            float way = Draw(chance, 0, 2 * std::numbers::pi_v<float>);
            const float bend = Draw(chance, -0.05f, 0.05f);
            for (float along = 0; along < length; ++along) {
                const float share = along / length;
                const Spot spot{tall * share * (1.6f - 0.6f * share), shade * (0.55f + 0.6f * share)};
                Put(static_cast<int>(x), static_cast<int>(z), spot);
                if (share < 0.7f) {
                    Put(static_cast<int>(x + std::sin(way)), static_cast<int>(z - std::cos(way)),
                        {spot.Height - 0.4f, spot.Shade * 0.9f});
                }
                way += bend;
                x += std::cos(way);
                z += std::sin(way);
            }
        }
    }

    /// Takes out what is wider than a stone: it would be seen to repeat.
    void Even() {
        constexpr int Reach = Texels / 20;
        std::vector<float> line(Texels);
        std::vector<float> wide(Count);
        for (int i = 0; i < Count; ++i) {
            wide[i] = spots_[i].Shade;
        }
        const auto blur = [&](int start, int stride) {
            float sum = 0;
            for (int i = 0; i < Texels; ++i) {
                line[i] = wide[start + i * stride];
            }
            for (int i = -Reach; i <= Reach; ++i) {
                sum += line[Wrap(i)];
            }
            for (int i = 0; i < Texels; ++i) {
                wide[start + i * stride] = sum / (2 * Reach + 1);
                sum += line[Wrap(i + Reach + 1)] - line[Wrap(i - Reach)];
            }
        };
        for (int i = 0; i < Texels; ++i) {
            blur(i * Texels, 1);
        }
        for (int i = 0; i < Texels; ++i) {
            blur(i, Texels);
        }
        for (int i = 0; i < Count; ++i) {
            spots_[i].Shade += 0.5f - wide[i];
        }
    }

    /// Once everything lies on it.
    GradualOf<std::vector<std::uint8_t>> Finish(float relief) {
        co_yield 0;
        Even();
        co_yield 0;
        co_return Pack(relief);
    }

    /// `relief` says how strongly slopes show.
    std::vector<std::uint8_t> Pack(float relief) const {
        float low = spots_[0].Height;
        float high = low;
        float sum = 0;
        for (const Spot& spot : spots_) {
            low = std::min(low, spot.Height);
            high = std::max(high, spot.Height);
            sum += spot.Shade;
        }
        const auto height = [&](int column, int row) { return spots_[Wrap(row) * Texels + Wrap(column)].Height; };
        const auto toByte = [](float share) {
            return static_cast<std::uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
        };
        std::vector<std::uint8_t> pixels;
        pixels.reserve(Count * 4);
        for (int row = 0; row < Texels; ++row) {
            for (int column = 0; column < Texels; ++column) {
                const Spot& spot = spots_[row * Texels + column];
                const float across = height(column + 1, row) - height(column - 1, row);
                const float up = height(column, row + 1) - height(column, row - 1);
                pixels.insert(pixels.end(), {toByte(0.5f + across * relief / 4), toByte(0.5f + up * relief / 4),
                                             toByte((spot.Height - low) / std::max(high - low, 1e-3f)),
                                             toByte(0.5f + spot.Shade - sum / Count)});
            }
        }
        return pixels;
    }

private:
    static float Draw(RandomStream& chance, float low, float high) {
        return low + (high - low) * static_cast<float>(chance.Fraction());
    }

    std::vector<Spot> spots_ = std::vector<Spot>(Count);
};

/// A grain of its own for each texel, around 0.
float Grit(float u, float v, std::uint32_t seed) {
    return GroundNoise::Hash(static_cast<int>(u * Texels), static_cast<int>(v * Texels), seed) - 0.5f;
}

using Making = GradualOf<std::vector<std::uint8_t>>;

Making Grass() {
    Tile tile;
    RandomStream chance(71);
    co_await tile.Fill([](float u, float v) {
        return Tile::Spot{0.5f * Noise(u, v, 60, 60, 3), 0.12f + 0.1f * Noise(u, v, 40, 40, 5)};
    });
    tile.Grow(24000, chance);
    co_return co_await tile.Finish(0.35f);
}

Making Sand() {
    Tile tile;
    RandomStream chance(31);
    co_await tile.Fill([](float u, float v) {
        const float bend = Noise(u, v, 4, 4, 11) * 1.6f + Noise(u, v, 11, 11, 13) * 0.5f;
        const float phase = 14 * v + 3 * u + bend;
        const float wave = phase - std::floor(phase);
        // Slow up the wind's side, quick down the other.
        const float ripple = wave < 0.7f ? wave / 0.7f : (1 - wave) / 0.3f;
        const float strength = 0.35f + 0.65f * Noise(u, v, 5, 5, 17);
        return Tile::Spot{ripple * ripple * (3 - 2 * ripple) * strength * 5 + 0.3f * Grit(u, v, 19),
                          0.5f + 0.12f * ripple * strength + 0.3f * Grit(u, v, 23) + 0.14f * Noise(u, v, 90, 90, 29)};
    });
    tile.Strew(240, 1, 5, chance);
    co_return co_await tile.Finish(0.3f);
}

Making Snow() {
    Tile tile;
    co_await tile.Fill([](float u, float v) {
        // Ridges that the wind has cut, all the same way.
        const float drift = Noise(u, v, 6, 11, 41) * 0.45f + Noise(u, v, 14, 27, 43) * 0.45f;
        const float height = drift * drift * 16 + Noise(u, v, 50, 50, 47) * 0.7f;
        const float glint = GroundNoise::Hash(static_cast<int>(u * Texels), static_cast<int>(v * Texels), 53);
        return Tile::Spot{height, 0.3f + 0.5f * drift + (glint > 0.995f ? 0.35f : 0.08f * glint)};
    });
    co_return co_await tile.Finish(0.3f);
}

Making Ash() {
    Tile tile;
    RandomStream chance(97);
    co_await tile.Fill([](float u, float v) {
        const float shift = 0.012f * Noise(u, v, 24, 24, 61);
        const Nearest plate = FindNearest(u, std::fmod(v + shift, 1.0f), 11, 67);
        const float inside = GroundNoise::Smooth(0.02f, 0.16f, plate.Second - plate.First);
        const float worn = Noise(u, v, 6, 6, 71);
        const float crack = std::lerp(1.0f, inside, GroundNoise::Smooth(0.3f, 0.6f, worn));
        return Tile::Spot{
            crack * (3 + 2 * plate.Own) + Noise(u, v, 40, 40, 73) * 1.6f + Grit(u, v, 79) * 0.8f,
            0.25f + 0.22f * crack + 0.12f * plate.Own + 0.16f * Noise(u, v, 70, 70, 83) + 0.16f * Grit(u, v, 89)};
    });
    tile.Strew(900, 1, 5, chance);
    co_return co_await tile.Finish(0.3f);
}

Making Earth() {
    Tile tile;
    RandomStream chance(113);
    co_await tile.Fill([](float u, float v) {
        const float clods =
            Noise(u, v, 17, 17, 101) * 0.5f + Noise(u, v, 43, 43, 103) * 0.35f + Noise(u, v, 97, 97, 107) * 0.25f;
        return Tile::Spot{clods * 8 + Grit(u, v, 109) * 0.7f, 0.2f + 0.45f * clods + 0.16f * Grit(u, v, 111)};
    });
    tile.Strew(1500, 1.2f, 8, chance);
    co_return co_await tile.Finish(0.28f);
}

Making Scree() {
    Tile tile;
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
        const float rough = Noise(u, v, 60, 60, 137) * 1.1f + Grit(u, v, 139) * 0.9f;
        return Tile::Spot{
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
    Tile tile;
    std::vector<float> heights(Count);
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
        for (int i = 0; i < Count; ++i) {
            heights[i] += line[Wrap(start + across * (i % Texels) + up * (i / Texels))];
        }
    }
    co_await tile.Fill([&](float u, float v) {
        return Tile::Spot{heights[static_cast<int>(v * Texels) * Texels + static_cast<int>(u * Texels)], 0.5f};
    });
    co_return tile.Pack(1.4f);
}

Making Pixels(SoilKind kind) {
    constexpr EnumTable<SoilKind, Making (*)()> Makers{{Grass, Sand, Snow, Ash, Earth, Scree}};
    return Makers[kind]();
}

}  // namespace Ordovan::Presentation::SoilTile
