/*
 * Moves one unit and keeps the caller's copy, the match and the crowd in step. Stepping and
 * freeing both end in Place, which asks the authority first and touches the other two only when it
 * agrees.
 */
#include "Core/Orders/Marching/Footwork.h"

namespace Ordovan::Core {

bool Footwork::Place(EntityState& unit, const UnitDefinition& definition, const WorldPosition& place, double heading) {
    // The change is tried on a copy, so a refusal leaves the caller's unit as it was.
    EntityState moved = unit;
    moved.Position = place;
    moved.HeadingRadians = heading;
    if (!authority_.TryUpdateEntity(moved)) {
        return false;
    }
    unit = moved;
    crowd_.Follow(unit, definition);
    return true;
}

bool Footwork::TryStepGround(EntityState& unit, const UnitDefinition& definition, const GroundVector& step,
                             double heading,
                             const std::function<bool(const WorldPosition&, const WorldPosition&)>& isClear) {
    const WorldPosition from = unit.Position;
    const Hull body = UnitGround::HullOf(definition);
    const WorldPosition next = Step(from, step, [&](const WorldPosition& start, const WorldPosition& end) {
        return isClear ? isClear(start, end) : ground_.IsClear(start, end, body);
    });
    // A unit that is blocked but turns still has its heading written; the answer is false all the
    // same, because it has not moved.
    if (next == from && heading == unit.HeadingRadians) {
        return false;
    }
    return Place(unit, definition, next, heading) && next != from;
}

bool Footwork::Free(EntityState& unit, const UnitDefinition& definition) {
    const WorldPosition place = ground_.Sanitize(unit.Position, UnitGround::HullOf(definition));
    return place != unit.Position && Place(unit, definition, place, unit.HeadingRadians);
}

}  // namespace Ordovan::Core
