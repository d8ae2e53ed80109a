/*
 * Makes a grey tile of fine relief that can be repeated over the ground without a visible seam.
 * Pixels adds up several layers of noise into heights, then shifts them about their mean so that
 * the tile as a whole neither darkens nor brightens what it covers.
 */
#include "Presentation/World/Ground/GroundDetail.h"

#include <algorithm>
#include <cmath>

#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation::GroundDetail {

namespace {

/// Noise of `cells` x `cells` hills and hollows that meets itself at the edges.
float TileNoise(float u, float v, int cells, std::uint32_t seed) {
    const float x = u * static_cast<float>(cells);
    const float z = v * static_cast<float>(cells);
    const int column = static_cast<int>(x);
    const int row = static_cast<int>(z);
    // The remainder joins the last hill to the first: with 13 cells, the right neighbour of column
    // 12 is column 0.
    const auto at = [&](int dx, int dz) { return GroundNoise::Hash((column + dx) % cells, (row + dz) % cells, seed); };
    const float across = GroundNoise::Smooth(0, 1, x - static_cast<float>(column));
    const float up = GroundNoise::Smooth(0, 1, z - static_cast<float>(row));
    const float low = std::lerp(at(0, 0), at(1, 0), across);
    return std::lerp(low, std::lerp(at(0, 1), at(1, 1), across), up);
}

}  // namespace

std::vector<std::uint8_t> Pixels(float strength) {
    std::vector<float> heights(Texels * Texels);
    float sum = 0;
    for (int i = 0; i < Texels * Texels; ++i) {
        const float u = static_cast<float>(i % Texels) / Texels;
        const float v = static_cast<float>(i / Texels) / Texels;
        // Turned against each other, so that no lattice shows.
        const float turned = u + 2 * v - std::floor(u + 2 * v);
        // The factors must be whole numbers. One step of 1 in u then moves these by 1 and 2, which
        // the floor drops, so the turned layer still meets itself at the edges.
        const float across = 2 * u - v - std::floor(2 * u - v);
        heights[i] = 0.1f * TileNoise(u, v, 13, 17) + 0.35f * TileNoise(turned, across, 23, 43) +
                     0.25f * TileNoise(u, v, 61, 89) + 0.15f * GroundNoise::Hash(i % Texels, i / Texels, 7);
        sum += heights[i];
    }
    const float mean = sum / (Texels * Texels);
    std::vector<std::uint8_t> pixels;
    for (const float height : heights) {
        // With a strength of 1, a height 0.1 above the mean gives 153; a strength of 0 gives an
        // even 128.
        const float shade = std::clamp(128 + (height - mean) * 255 * strength, 0.0f, 255.0f);
        pixels.insert(pixels.end(), 3, static_cast<std::uint8_t>(shade));
    }
    return pixels;
}

}  // namespace Ordovan::Presentation::GroundDetail
