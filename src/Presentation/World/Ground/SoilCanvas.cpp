#include "Presentation/World/Ground/SoilCanvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation::SoilTile {

namespace {

float Draw(RandomStream& chance, float low, float high) {
    return low + (high - low) * static_cast<float>(chance.Fraction());
}

}  // namespace

void Canvas::Put(int column, int row, const Spot& spot) {
    Spot& here = spots_[Wrap(row) * Texels + Wrap(column)];
    if (spot.Height > here.Height) {
        here = spot;
    }
}

void Canvas::Strew(int count, float smallest, float largest, RandomStream& chance) {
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

void Canvas::Grow(int blades, RandomStream& chance) {
    for (int i = 0; i < blades; ++i) {
        float x = Draw(chance, 0, Texels);
        float z = Draw(chance, 0, Texels);
        const float length = Draw(chance, 9, 24);
        // Tufts are of one colour.
        const float tuft = GroundNoise::Tiled(x / Texels, z / Texels, 9, 9, 7);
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

void Canvas::Even() {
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

GradualOf<std::vector<std::uint8_t>> Canvas::Finish(float relief) {
    co_yield 0;
    Even();
    co_yield 0;
    co_return Pack(relief);
}

std::vector<std::uint8_t> Canvas::Pack(float relief) const {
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

}  // namespace Ordovan::Presentation::SoilTile
