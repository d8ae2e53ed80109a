#pragma once

#include <algorithm>

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// The ground that a building takes.
struct Lot {
    Engine::Vector2 Center;
    Engine::Vector2 Half;
    int Team = 0;
    /// Its owner lays concrete; others make do with trodden earth.
    bool IsPaved = false;

    bool operator==(const Lot&) const = default;

    /// Below 0 inside.
    float DistanceTo(const Engine::Vector2& at) const {
        const Engine::Vector2 off = glm::abs(at - Center) - Half;
        return glm::length(glm::max(off, Engine::Vector2(0))) + std::min(std::max(off.x, off.y), 0.0f);
    }
};

/// What the concrete of a yard reaches beyond its building.
inline constexpr float PavedMargin = 2;

}  // namespace Ordovan::Presentation
