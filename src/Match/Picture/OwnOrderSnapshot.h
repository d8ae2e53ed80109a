#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

enum class OrderMarkerKind : std::uint8_t { Move, AttackMove, Attack, Structure, AttackStructure, Repair, Capture };
constexpr OrderMarkerKind LastOf(OrderMarkerKind) {
    return OrderMarkerKind::Capture;
}

/// Shows a player where one of their own units is going, and why.
struct OwnOrderSnapshot {
    EntityKey Unit;
    OrderMarkerKind Kind{};
    std::optional<WorldPosition> Goal{};
    std::optional<EntityKey> Target{};
    /// Where on a structure the unit aims.
    std::optional<WorldPosition> StructurePoint{};
    /// Where the unit goes after that.
    std::vector<WorldPosition> Waypoints{};

    bool operator==(const OwnOrderSnapshot&) const = default;
};

}  // namespace Ordovan::Match
