#pragma once

// Who stands where. Movement and combat fill it anew at the beginning of their ticks; units that move are followed in
// between.

#include <optional>

#include "Core/Match/MatchState.h"
#include "Core/Navigation/SpatialIndex.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Core {

class Crowd {
public:
    explicit Crowd(const MatchState& state) : state_(state), index_(CellSize) {}

    const SpatialIndex& Bodies() const { return index_; }
    void Refill();
    void Follow(const EntityState& unit, const UnitDefinition& definition);

    /// Which way a unit is pushed by those around it; at most 1 long.
    WorldPosition PushOn(const EntityState& unit, const UnitDefinition& definition);

private:
    static constexpr double CellSize = 16;

    const MatchState& state_;
    SpatialIndex index_;
    /// Only for PushOn, which then needs no new list for each unit.
    SpatialQuery near_;
};

}  // namespace Ordovan::Core
