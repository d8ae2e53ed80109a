#pragma once

#include <optional>

#include "Engine/Math.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Presentation {

/// The unit that the player steers: it shows at once what their hands do.
struct HeldUnit {
    Match::EntityKey Key;
    /// Over the ground, in x and z.
    Engine::Vector2 Place{0};
    /// Degrees, as models have it.
    float Heading = 0;
    /// Where its gun points.
    std::optional<Engine::Vector3> Aim{};
    /// Where its shots leave, when the player sees a weapon that nobody else does.
    std::optional<Engine::Vector3> Muzzle{};
};

}  // namespace Ordovan::Presentation
