#pragma once

#include <array>

#include "Engine/Math.h"
#include "Presentation/World/Ground/SoilTile.h"

namespace Ordovan::Presentation {

/// What the ground of a biome is painted with.
struct GroundColors {
    /// What covers the land, what shows where it is worn, and what lies around rocks and on steep slopes.
    std::array<SoilKind, 3> Soils{SoilKind::Grass, SoilKind::Earth, SoilKind::Scree};
    /// The colour of each.
    Engine::Color Base{};
    Engine::Color Dirt{};
    Engine::Color Rock{};
    Engine::Color Scorch{};
    /// Multiplied, as light, over some patches of the land, such as dry grass, and over others, such as moss.
    Engine::Vector3 LightTone{1};
    Engine::Vector3 DarkTone{1};
    /// How far patches go toward these tones.
    float PatchStrength = 0;
    /// How much longer they are along the wind than across it.
    float Drift = 1;
    /// How much of the land is bare or stony, from 0 to 1.
    float Wear = 0.5f;
    /// How strongly light and shadow show small swells.
    float Roughness = 0.07f;
};

}  // namespace Ordovan::Presentation
