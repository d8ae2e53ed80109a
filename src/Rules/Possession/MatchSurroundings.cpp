#include "Rules/Possession/MatchSurroundings.h"

#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

const OccupancyGrid& MatchSurroundings::Grid() const {
    return rules_.Grid;
}

std::optional<CellRectangle> MatchSurroundings::FootprintOf(std::int64_t occupant) const {
    const auto building =
        rules_.Buildings.TryGetBuildingSnapshot({rules_.State().MatchUid(), EntityKind::Building, occupant});
    return building ? std::optional(building->Footprint) : std::nullopt;
}

void MatchSurroundings::VisitUnitsNear(const WorldPosition& place, double reach, const Visitor& visit) const {
    const MatchState& state = rules_.State();
    rules_.Orders.Crowd.Units().ForEachNear(place, reach, [&](const SpatialBody& body) {
        const auto unit =
            body.IsAir || rules_.Garrisons.IsGarrisoned(body.Key) ? std::nullopt : state.TryGetLiving(body.Key);
        const UnitDefinition* definition = FactionCatalog::TryUnitFor(state, unit);
        if (definition) {
            visit(*unit, *definition);
        }
    });
}

}  // namespace Ordovan::Rules
