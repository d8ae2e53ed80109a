#pragma once

#include <cstdint>
#include <span>

#include "Presentation/Effects/Kit/FlashLights.h"
#include "Presentation/Effects/Kit/Puffs.h"

namespace Ordovan::Presentation {

/// What bursts.
enum class Blast : std::uint8_t {
    /// A bullet hits.
    Spark,
    Shell,
    Vehicle,
    /// Fuel, ammunition and whole houses.
    Fuel,
    Bomb,
    /// Blue crystal.
    Crystal
};
constexpr Blast LastOf(Blast) {
    return Blast::Crystal;
}

/// What a blast is made of, for one of size 1. Change the table in Blasts.cpp.
struct BlastLook {
    struct Step {
        Puff Kind;
        int Count;
        float Size = 1;
        /// Seconds after it began, and how high.
        float After = 0;
        float Height = 0;
    };
    std::span<const Step> Steps{};
    FlashLights::Flare Light{.Intensity = 0};
    /// Burning pieces that fly about.
    int Cinders = 0;
    /// Radius of the crater; 0 leaves none.
    float Crater = 0;
    /// How far a ring of pressed air runs over the ground.
    float Wave = 0;
    float Shake = 0;
};

const BlastLook& LookOf(Blast blast);

}  // namespace Ordovan::Presentation
