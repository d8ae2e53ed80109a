#pragma once

// The noise that roughens the ground of a map: the same on every machine, and cheap enough for millions of texels.

#include <cmath>
#include <cstdint>

#include "Engine/Geometry.h"

namespace Ordovan::Presentation::GroundNoise {

using Engine::Smooth;

/// A number of its own for each pair of whole numbers.
inline std::uint32_t Mix(int x, int z, std::uint32_t seed) {
    std::uint32_t hash =
        static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(z) * 668265263u + seed * 2246822519u;
    hash ^= hash >> 13;
    hash *= 1274126177u;
    return hash ^ (hash >> 16);
}

/// A number from 0 to 1 that looks like chance and is always the same for a place.
inline float Hash(int x, int z, std::uint32_t seed) {
    return static_cast<float>(Mix(x, z, seed) & 0xFFFF) / 65535;
}

/// Soft hills and hollows of about one unit, from 0 to 1.
inline float Value(float x, float z, std::uint32_t seed) {
    const float left = std::floor(x);
    const float near = std::floor(z);
    const int column = static_cast<int>(left);
    const int row = static_cast<int>(near);
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float u = ease(x - left);
    const float v = ease(z - near);
    const float a = Hash(column, row, seed);
    const float b = Hash(column + 1, row, seed);
    const float c = Hash(column, row + 1, seed);
    const float d = Hash(column + 1, row + 1, seed);
    const float low = a + (b - a) * u;
    return low + (c + (d - c) * u - low) * v;
}

/// Noise over a picture whose edges meet: `u` and `v` go from 0 to 1 over `across` by `up` hills and hollows.
inline float Tiled(float u, float v, int across, int up, std::uint32_t seed) {
    const float x = u * static_cast<float>(across);
    const float z = v * static_cast<float>(up);
    const int column = static_cast<int>(x);
    const int row = static_cast<int>(z);
    const auto at = [&](int dx, int dz) { return Hash((column + dx) % across, (row + dz) % up, seed); };
    const float right = Smooth(0, 1, x - static_cast<float>(column));
    const float low = std::lerp(at(0, 0), at(1, 0), right);
    return std::lerp(low, std::lerp(at(0, 1), at(1, 1), right), Smooth(0, 1, z - static_cast<float>(row)));
}

}  // namespace Ordovan::Presentation::GroundNoise
