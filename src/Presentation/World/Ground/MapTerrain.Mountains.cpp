/*
 * Gives the height of the ground at a place, leaving hills out: a bed under water, a table of rock
 * on a ridge, mountains beyond the map. WildHeightAt decides which of these holds and asks RidgeAt
 * or RangeAt, and RangeAt passes its slope through Layered. Each noise adds its own offset to the
 * map's seed, so they differ from one another but stay the same for the same map.
 */
#include "Presentation/World/Ground/MapTerrain.h"

#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Match;
using Engine::Vector2;

float MapTerrain::WildHeightAt(float x, float z) const {
    using namespace GroundNoise;
    const float shore = ShoreDistance(x, z);
    constexpr float BedDepth = 2.6f;
    const float bed = -BedDepth * Smooth(-1, 4, shore);
    const Vector2 at(x, z);
    const float away = glm::length(glm::max(glm::max(-at, at - Vector2(Width(), Height())), Vector2(0)));
    // Water comes first, so a river cuts its bed through ridges and mountains alike. The bed
    // starts one unit inside the land and reaches its full depth four units out.
    if (bed < 0) {
        return bed;
    }
    if (away <= 0) {
        return RidgeAt(at);
    }
    const float peaks = 0.75f * Value(x / 230, z / 230, seed_ + 7) + 0.25f * Value(x / 90, z / 90, seed_ + 9);
    // Valleys open where a river leaves the map.
    return RangeAt(at, away) * Smooth(-6, -46, shore) +
           peaks * peaks * Smooth(Margin, 700, away) * Smooth(-10, -200, shore) * 170;
}

bool MapTerrain::IsRugged(const Vector2& at) const {
    const bool isOnMap = glm::all(glm::greaterThanEqual(glm::min(at, Vector2(Width(), Height()) - at), Vector2(0)));
    return !isOnMap || std::ranges::any_of(ridges_, [&](const Ridge& ridge) { return ridge.Inside(at) > 0; });
}

float MapTerrain::RidgeAt(const Vector2& at) const {
    using namespace GroundNoise;
    const auto ridge = std::ranges::find_if(ridges_, [&](const Ridge& each) { return each.Inside(at) > 0; });
    if (ridge == ridges_.end()) {
        return 0;
    }
    // A table of rock with deep bays, and what is left of a higher one on it.
    const float inside = ridge->Inside(at);
    // Noise moves each wall inwards: at 0.5 the lower table starts 3.5 units inside the edge, the
    // upper one 8.
    const float lower = Smooth(0, 1.5f, inside - 7 * Value(at.x / 14, at.y / 14, seed_ + 141));
    const float upper = Smooth(0, 1.5f, inside - 4 - 8 * Value(at.x / 23, at.y / 23, seed_ + 143));
    const float rough = Value(at.x / 29, at.y / 29, seed_ + 145);
    return ridge->Height * (0.4f * lower + 0.42f * lower * upper) * (0.85f + 0.3f * rough);
}

float MapTerrain::RangeAt(const Vector2& at, float away) const {
    using namespace GroundNoise;
    const Vector2 bent =
        at + 14.0f * Vector2(Value(at.x / 41, at.y / 41, seed_ + 3), Value(at.x / 41, at.y / 41, seed_ + 4));
    // Sharp crests where the noise turns.
    const auto crest = [&](float size, std::uint32_t own) {
        // 1 where the noise is 0.5, down to 0 at both its ends: 0.8 gives 0.4.
        return 1 - std::abs(2 * Value(bent.x / size, bent.y / size, seed_ + own) - 1);
    };
    const float ridges = 0.75f * crest(78, 5) + 0.25f * crest(33, 13);
    // Never so high that they hide the ground in front of them.
    const float foot = away + 50 * (Value(at.x / 43, at.y / 43, seed_ + 17) - 0.7f);
    // Climbs to 62 at the margin, then sinks to 40 while the far peaks in WildHeightAt grow.
    const float rise = 26 * Smooth(8, 44, foot) + 36 * Smooth(44, Margin, foot) - 22 * Smooth(Margin, 420, away);
    return Layered(rise * (0.25f + ridges * ridges * 1.5f), at);
}

float MapTerrain::Layered(float height, const Vector2& at) const {
    using namespace GroundNoise;
    const float layer = isDesert_ ? 10.0f : 15.0f;
    const float lift = isDesert_ ? 0 : 9 * Value(at.x / 53, at.y / 53, seed_ + 19);
    const float above = (height + lift) / layer;
    const float step = std::floor(above);
    // In a desert, a height of 25 is 2.5 layers of 10: two whole ones and 0.06 of a layer for the
    // slight slope on top, so 20.6.
    const float table = layer * (step + Smooth(0.55f, 0.95f, above - step) + 0.12f * (above - step)) - lift;
    // The last factor brings low ground down to 0, whatever the lift has added.
    return std::max(glm::mix(height, table, isDesert_ ? 1.0f : 0.75f) * Smooth(0, 3, height), 0.0f);
}

}  // namespace Ordovan::Presentation
