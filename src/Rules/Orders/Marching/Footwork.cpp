#include "Rules/Orders/Marching/Footwork.h"

namespace Ordovan::Rules {

bool Footwork::Place(EntityState& unit, const UnitDefinition& definition, const WorldPosition& place, double heading) {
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

bool Footwork::Free(EntityState& unit, const UnitDefinition& definition) {
    const WorldPosition place = ground_.Sanitize(unit.Position, UnitGround::HullOf(definition));
    return place != unit.Position && Place(unit, definition, place, unit.HeadingRadians);
}

}  // namespace Ordovan::Rules
