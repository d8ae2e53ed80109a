#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Engine/Math.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Watch {

/// What to watch, and from where.
struct Seat {
    std::string Biome = "temperate";
    std::int32_t Seed = 7;
    /// Played without a picture first.
    double Minutes = 0;
    Presentation::GraphicsQuality Quality = Presentation::GraphicsQuality::Auto;
    /// None follows the fighting.
    std::optional<Engine::Vector2> Focus;
    float Zoom = 90;
    float Yaw = 0;

    /// One word of the command line. False if it means nothing.
    bool Read(std::string_view word);
};

}  // namespace Ordovan::Watch
