#include "Rules/Orders/Tasks/ReclaimOrders.h"

#include "Match/Economy/SpoilsConfig.h"

namespace Ordovan::Rules {

std::optional<UnitOrder> ReclaimOrders::TryOrder(const WorldPosition& place, const EntityState& unit) const {
    if (!UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsEngineer)) {
        return std::nullopt;
    }
    const auto wrecks = wrecks_.Snapshot();
    const WreckSnapshot* wreck = SpoilsConfig::FindReclaimable(wrecks, place);
    return wreck ? std::optional(OrderFor(*wreck, unit)) : std::nullopt;
}

void ReclaimOrders::Follow(const Task::Reclaim& order, UnitRecord& record, const EntityState& engineer) {
    const Wreck* wreck = wrecks_.Find(order.Wreck);
    if (!wreck || !wrecks_.IsInReach(*wreck, engineer.Position)) {
        book_.GoOn(record, wreck != nullptr);
    } else if (record.IsMoving()) {
        record.Stay();
    }
}

std::vector<Reclaimer> ReclaimOrders::Snapshot() const {
    std::vector<Reclaimer> reclaimers;
    for (const auto& [id, record] : book_.All()) {
        if (const auto* reclaim = record.Doing<Task::Reclaim>()) {
            reclaimers.push_back({record.Key, reclaim->Wreck});
        }
    }
    return reclaimers;
}

}  // namespace Ordovan::Rules
