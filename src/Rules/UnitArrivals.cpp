#include "Rules/UnitArrivals.h"

#include <limits>

#include "Rules/MatchRules.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

std::optional<EntityKey> UnitArrivals::TrySpawn(std::int64_t owner, Name type, const WorldPosition& place) {
    const UnitDefinition* unit =
        rules_.State().TeamOf(owner) != 0 ? FactionCatalog::TryUnitFor(rules_.State(), owner, type) : nullptr;
    if (!unit || !rules_.Production.HasRoomForUnits(1)) {
        return std::nullopt;
    }
    const WorldPosition free = rules_.Orders.Ground.Sanitize(place, UnitGround::HullOf(*unit));
    const auto cell = rules_.Grid.WorldToCell(free);
    if (!cell || !(unit->IsAir || rules_.Grid.IsWalkable(*cell))) {
        return std::nullopt;
    }
    const auto key =
        rules_.Authority.TryAddEntity(EntityKind::Unit, type, owner, {free.X, 0, free.Z}, unit->Hp, unit->Hp);
    if (key) {
        rules_.Harvesters.TryRegisterHarvester(*key);
    }
    return key;
}

void UnitArrivals::OnUnitSpawned(const EntityKey& unit, const EntityKey& producer, const WorldPosition& rally) {
    rules_.Faults.Guard("new units", [&] {
        // Harvesters go to work at once. Armies gather at the rally point of where they come from.
        if (!rules_.Harvesters.TryRegisterHarvester(unit, FindWorkplace(producer))) {
            rules_.Orders.Commands.SendTo(unit, rally);
        }
        Produced.Raise(unit, producer);
    });
}

std::optional<WorldPosition> UnitArrivals::FindWorkplace(const EntityKey& producer) const {
    constexpr std::string_view refineryId = "Refinery";
    const EntityState home = rules_.State().TryGetEntity(producer).value();
    std::optional<WorldPosition> workplace;
    double nearest = std::numeric_limits<double>::infinity();
    for (const BuildingSnapshot& refinery : rules_.Buildings.SnapshotBuildings()) {
        const bool isHeeded = refinery.DefinitionId == refineryId && refinery.Owner == home.Owner &&
                              (refinery.Key == producer || home.DefinitionId != refineryId);
        const auto queue = isHeeded ? rules_.Production.TryGetSnapshot(refinery.Key) : std::nullopt;
        const double distance = GroundDistance(home.Position, refinery.Footprint.Centre(rules_.State().GridSize()));
        if (queue && queue->RallyPoint && distance < nearest) {
            workplace = queue->RallyPoint;
            nearest = distance;
        }
    }
    return workplace;
}

}  // namespace Ordovan::Rules
