#include "Hosting/Orders/Footwork.h"

#include "Base/Numbers.h"
#include "Core/Navigation/DirectMovement.h"

namespace Ordovan::Hosting {

bool Footwork::IsClear(const WorldPosition& from, const WorldPosition& to, const Hull& hull) const {
    const OccupancyGrid& grid = ground_.Grid();
    return CanTraverse(grid, grid.Stamp(), from, to, hull);
}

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
    const Hull hull = UnitGround::HullOf(definition);
    const WorldPosition here = ground_.ClampToMap(unit.Position);
    if (hull.IsAir || IsClear(here, here, hull)) {
        return false;
    }
    WorldPosition place = ground_.Sanitize(here, hull);
    if (ground_.CanStand(here, hull)) {
        // Only its elbow is in the wall.
        const double size = ground_.Grid().GridSize();
        const auto moveIn = [&](double value) {
            const double low = std::floor(value / size) * size;
            return Clamp(value, low + hull.Radius, low + size - hull.Radius);
        };
        place.X = moveIn(here.X);
        place.Z = moveIn(here.Z);
    }
    return place != unit.Position && Place(unit, definition, place, unit.HeadingRadians);
}

}  // namespace Ordovan::Hosting
