#pragma once

// Who stands where. Movement and combat fill it anew at the beginning of their ticks; units that move are followed in
// between.

#include <optional>

#include "Definitions/UnitDefinitions.h"
#include "Rules/Navigation/SpatialIndex.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

using namespace Match;

class Crowd {
public:
    explicit Crowd(const MatchState& state) : state_(state) {}

    const SpatialIndex& Units() const { return units_; }
    const SpatialIndex& Buildings() const { return buildings_; }
    void Refill();
    void Follow(const EntityState& unit, const UnitDefinition& definition);

    /// Which way a unit is pushed by those around it; at most 1 long.
    WorldPosition PushOn(const EntityState& unit, const UnitDefinition& definition);

private:
    const MatchState& state_;
    /// Units look for neighbours within a few steps, and for buildings from afar.
    SpatialIndex units_{8};
    SpatialIndex buildings_{32};
    /// Only for PushOn, which then needs no new list for each unit.
    SpatialQuery near_;
};

}  // namespace Ordovan::Rules
