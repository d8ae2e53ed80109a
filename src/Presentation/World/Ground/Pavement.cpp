/*
 * Paints a square picture of worn concrete plates, texel by texel, as a coroutine that reports its
 * progress. The alpha of the ash soil serves as grain, and each plate gets a shade of its own by
 * its column and row. Colour darkens towards the joints, while alpha depends on plate and grain
 * alone.
 */
#include "Presentation/World/Ground/Pavement.h"

#include <algorithm>
#include <cmath>

#include "Presentation/World/Ground/GroundNoise.h"
#include "Presentation/World/Ground/SoilTile.h"

namespace Ordovan::Presentation::Pavement {

namespace {

/// Plates along each side of the picture.
constexpr int Plates = 5;
// As a share of a plate: a plate is 102.4 texels wide, so this is a little under two texels on
// each side of the line.
constexpr float Joint = 0.018f;

}  // namespace

GradualOf<std::vector<std::uint8_t>> Pixels() {
    // The cracks are read with the same index as the pixels written.
    static_assert(SoilTile::Texels == Texels);
    // Dry earth cracks as old concrete does.
    const std::vector<std::uint8_t> cracks = co_await SoilTile::Pixels(SoilKind::Ash);
    std::vector<std::uint8_t> pixels;
    pixels.reserve(cracks.size());
    const auto toByte = [](float share) {
        return static_cast<std::uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
    };
    for (int i = 0; i < Texels * Texels; ++i) {
        // Once every 64 rows, so eight times, from 0 to 0.875.
        if (i % (64 * Texels) == 0) {
            co_yield static_cast<float>(i) / (Texels * Texels);
        }
        const float across = static_cast<float>(i % Texels) / Texels * Plates;
        const int column = static_cast<int>(across);
        // Each column begins elsewhere.
        const float up = static_cast<float>(i / Texels) / Texels * Plates + 0.37f * static_cast<float>(column % 2);
        // Moved columns run up to 5.36; the part above 5 is row 0 again, so a plate cut by the
        // upper edge goes on at the lower one.
        const int row = static_cast<int>(up) % Plates;
        const auto fromEdge = [](float place) {
            const float part = place - std::floor(place);
            return std::min(part, 1 - part);
        };
        const float edge = std::min(fromEdge(across), fromEdge(up));
        const float own = GroundNoise::Hash(column, row, 5);
        const float grain = static_cast<float>(cracks[4 * static_cast<std::size_t>(i) + 3]) / 255 - 0.5f;
        // Dirt lies in the joints and beside them.
        const float clean = 0.62f + 0.28f * GroundNoise::Smooth(Joint, 2 * Joint, edge) +
                            0.1f * GroundNoise::Smooth(2 * Joint, 0.2f, edge);
        // With own at 0.5 and no grain, a joint gets 0.61 and the middle of a plate 0.99.
        const float light = clean * (0.9f + 0.18f * own + 0.5f * grain);
        pixels.insert(pixels.end(), {toByte(0.575f * light), toByte(0.555f * light), toByte(0.52f * light),
                                     toByte(0.74f + 0.16f * own + 0.3f * grain)});
    }
    co_return pixels;
}

}  // namespace Ordovan::Presentation::Pavement
