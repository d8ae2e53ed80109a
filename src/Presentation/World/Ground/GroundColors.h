#pragma once

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// What the ground of a biome is painted with.
struct GroundColors {
    Engine::Color Base{};
    Engine::Color Dirt{};
    Engine::Color Rock{};
    Engine::Color Scorch{};
    /// How much broad patches are lighter and darker than the base.
    float MacroStrength = 0.08f;
    /// Multiplied over some patches, such as dry grass, and over others, such as moss.
    Engine::Color PatchLight{};
    Engine::Color PatchDark{};
    float PatchStrength = 0;
    /// How strongly light and shadow show small swells, and how speckled it is.
    float Roughness = 0.07f;
    float Grain = 0.1f;
};

}  // namespace Ordovan::Presentation
