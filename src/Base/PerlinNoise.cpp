#include "Base/PerlinNoise.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace Ordovan {

namespace {

std::uint32_t Mix(std::uint32_t value) {
    value ^= value >> 16;
    value *= 0x7FEB352D;
    value ^= value >> 15;
    value *= 0x846CA68B;
    return value ^ value >> 16;
}

/// How far a grid point's slope raises a place at (x, y) from it.
float Slope(std::int32_t column, std::int32_t row, float x, float y) {
    constexpr float Diagonal = 0.70710678f;
    constexpr float Ways[8][2] = {{1, 0},  {Diagonal, Diagonal},   {0, 1},  {-Diagonal, Diagonal},
                                  {-1, 0}, {-Diagonal, -Diagonal}, {0, -1}, {Diagonal, -Diagonal}};
    const auto& way = Ways[Mix(static_cast<std::uint32_t>(column) + Mix(static_cast<std::uint32_t>(row))) & 7];
    return way[0] * x + way[1] * y;
}

float Ease(float t) {
    return t * t * t * (t * (t * 6 - 15) + 10);
}

}  // namespace

float PerlinNoise(float x, float y) {
    // The pattern starts anew far out, before whole numbers no longer fit.
    constexpr float Period = 65536;
    x = std::fmod(x, Period);
    y = std::fmod(y, Period);
    const auto column = static_cast<std::int32_t>(std::floor(x));
    const auto row = static_cast<std::int32_t>(std::floor(y));
    const float u = x - static_cast<float>(column);
    const float v = y - static_cast<float>(row);
    const float low = std::lerp(Slope(column, row, u, v), Slope(column + 1, row, u - 1, v), Ease(u));
    const float high = std::lerp(Slope(column, row + 1, u, v - 1), Slope(column + 1, row + 1, u - 1, v - 1), Ease(u));
    return std::clamp(0.5f + std::lerp(low, high, Ease(v)) * 0.75f, 0.0f, 1.0f);
}

}  // namespace Ordovan
