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
float Slope(std::uint32_t gridPoint, float x, float y) {
    constexpr float Diagonal = 0.70710678f;
    constexpr float Ways[8][2] = {{1, 0},  {Diagonal, Diagonal},   {0, 1},  {-Diagonal, Diagonal},
                                  {-1, 0}, {-Diagonal, -Diagonal}, {0, -1}, {Diagonal, -Diagonal}};
    const auto& way = Ways[Mix(gridPoint) & 7];
    return way[0] * x + way[1] * y;
}

float Ease(float t) {
    return t * t * t * (t * (t * 6 - 15) + 10);
}

/// std::lerp takes care of cases that don't arise here, and as much time as all the rest.
float Between(float from, float to, float share) {
    return from + (to - from) * share;
}

/// The pattern starts anew far out, before whole numbers no longer fit.
float Near(float place) {
    constexpr float Period = 65536;
    return std::abs(place) < Period ? place : std::fmod(place, Period);
}

std::int32_t Floor(float place) {
    const auto whole = static_cast<std::int32_t>(place);
    return whole - (place < static_cast<float>(whole) ? 1 : 0);
}

}  // namespace

float PerlinNoise(float x, float y) {
    x = Near(x);
    y = Near(y);
    const std::int32_t column = Floor(x);
    const std::int32_t row = Floor(y);
    const float u = x - static_cast<float>(column);
    const float v = y - static_cast<float>(row);
    const std::uint32_t near = Mix(static_cast<std::uint32_t>(row)) + static_cast<std::uint32_t>(column);
    const std::uint32_t far = Mix(static_cast<std::uint32_t>(row + 1)) + static_cast<std::uint32_t>(column);
    const float low = Between(Slope(near, u, v), Slope(near + 1, u - 1, v), Ease(u));
    const float high = Between(Slope(far, u, v - 1), Slope(far + 1, u - 1, v - 1), Ease(u));
    return std::clamp(0.5f + Between(low, high, Ease(v)) * 0.75f, 0.0f, 1.0f);
}

}  // namespace Ordovan
