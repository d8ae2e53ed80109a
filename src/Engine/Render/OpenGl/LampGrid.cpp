#include "Engine/Render/OpenGl/LampGrid.h"

namespace Ordovan::Engine {

namespace {

/// What a lamp gives the ground so far from below it, as the shader has it.
float LightAt(const LampFacts& lamp, float distance) {
    const float away2 = distance * distance + lamp.Position.y * lamp.Position.y;
    const float reach = away2 / (lamp.Range * lamp.Range);
    const float window = std::max(1 - reach * reach, 0.0f);
    return window * window / (away2 + 1);
}

}  // namespace

void LampGrid::Fill(const std::vector<LampFacts>& lamps, const Vector3& center) {
    cells_.assign(Side * Side, {});
    strengths_.assign(Side * Side, {});
    origin_ = glm::floor(Vector2(center.x, center.z) / CellSize - Side / 2.0f) * CellSize;
    for (std::size_t i = 0; i < lamps.size(); ++i) {
        const LampFacts& lamp = lamps[i];
        const Vector2 place = Vector2(lamp.Position.x, lamp.Position.z) - origin_;
        const glm::ivec2 first = glm::clamp(glm::ivec2(glm::floor((place - lamp.Range) / CellSize)), 0, Side);
        const glm::ivec2 last = glm::clamp(glm::ivec2(glm::floor((place + lamp.Range) / CellSize)), -1, Side - 1);
        const float brightness = std::max({lamp.Radiance.x, lamp.Radiance.y, lamp.Radiance.z});
        for (int z = first.y; z <= last.y; ++z) {
            for (int x = first.x; x <= last.x; ++x) {
                const Vector2 corner = Vector2(x, z) * CellSize;
                const float distance = glm::distance(place, glm::clamp(place, corner, corner + CellSize));
                if (distance >= lamp.Range) {
                    continue;
                }
                // Sorted by strength; the weakest falls out.
                float strength = brightness * LightAt(lamp, distance);
                auto index = static_cast<std::uint8_t>(i + 1);
                auto& indices = cells_[z * Side + x];
                auto& strengths = strengths_[z * Side + x];
                for (int at = 0; at < LampsPerCell && strength > 0; ++at) {
                    if (strength > strengths[at]) {
                        std::swap(strength, strengths[at]);
                        std::swap(index, indices[at]);
                    }
                }
            }
        }
    }
}

}  // namespace Ordovan::Engine
