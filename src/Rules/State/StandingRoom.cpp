/*
 * Compares a place with each living ground unit.
 */
#include "Rules/State/StandingRoom.h"

#include <algorithm>

#include "Rules/State/LivingUnit.h"

namespace Ordovan::Rules {

bool IsTaken(const MatchState& state, const WorldPosition& place, const UnitDefinition& unit) {
    const auto entities = state.SnapshotEntities();
    return std::ranges::any_of(*entities, [&](const EntityState& entity) {
        const UnitDefinition* other = LivingUnit(entity);
        // Footprints of 6 and 4 need 5 between the centres, and exactly 5 is free. Small units
        // still need 1.
        return other && !other->IsAir &&
               GroundDistance(entity.Position, place) < std::max(1.0, (other->Footprint + unit.Footprint) / 2);
    });
}

}  // namespace Ordovan::Rules
