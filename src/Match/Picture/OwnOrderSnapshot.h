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

/// A place on the way of a unit, and what it does there.
struct OrderWaypoint {
    OrderMarkerKind Kind{};
    WorldPosition Place{};

    bool operator==(const OrderWaypoint&) const = default;
};

/// Shows a player where one of their own units is going, and why.
struct OwnOrderSnapshot {
    EntityKey Unit;
    OrderMarkerKind Kind{};
    std::optional<WorldPosition> Goal{};
    std::optional<EntityKey> Target{};
    /// Where on a structure the unit aims.
    std::optional<WorldPosition> StructurePoint{};
    /// What the unit does after that.
    std::vector<OrderWaypoint> Waypoints{};

    bool operator==(const OwnOrderSnapshot&) const = default;
};

}  // namespace Ordovan::Match
