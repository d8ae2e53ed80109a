#include "Rules/UnitArrivals.h"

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
        // Harvesters go to work at once. A refinery's rally point tells them where; at others, armies gather.
        std::optional<WorldPosition> workplace;
        if (rules_.State().TryGetEntity(producer)->DefinitionId == "Refinery") {
            workplace = rules_.Production.TryGetSnapshot(producer)->RallyPoint;
        }
        if (!rules_.Harvesters.TryRegisterHarvester(unit, workplace)) {
            rules_.Orders.Commands.SendTo(unit, rally);
        }
        Produced.Raise(unit, producer);
    });
}

}  // namespace Ordovan::Rules
