#include "Hosting/PlayerReadModels.h"

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

std::optional<PlayerEconomySnapshot> PlayerReadModels::GetEconomy() const {
    return rules_.Economy.GetSnapshot(owner_);
}

std::vector<BuildingSnapshot> PlayerReadModels::GetOwnBuildings() const {
    std::vector<BuildingSnapshot> buildings = rules_.Buildings.SnapshotBuildings();
    std::erase_if(buildings, [this](const BuildingSnapshot& building) { return building.Owner != owner_; });
    return buildings;
}

std::vector<ProductionQueueSnapshot> PlayerReadModels::GetProductionQueues() const {
    std::vector<ProductionQueueSnapshot> queues = rules_.Production.SnapshotAll();
    std::erase_if(queues, [this](const ProductionQueueSnapshot& queue) {
        const auto producer = rules_.State().TryGetEntity(queue.BuildingKey);
        return !producer || producer->Owner != owner_;
    });
    return queues;
}

std::vector<HarvesterSnapshot> PlayerReadModels::GetOwnHarvesters() const {
    std::vector<HarvesterSnapshot> harvesters = rules_.Harvesters.SnapshotHarvesters();
    std::erase_if(harvesters, [this](const HarvesterSnapshot& harvester) { return harvester.Owner != owner_; });
    return harvesters;
}

std::optional<HarvesterSnapshot> PlayerReadModels::TryGetOwnHarvester(const EntityKey& unit) const {
    auto harvester = rules_.Harvesters.TryGetSnapshot(unit);
    return harvester && harvester->Owner == owner_ ? std::move(harvester) : std::nullopt;
}

SharedList<ResourceCellSnapshot> PlayerReadModels::GetResourceCells() const {
    return rules_.Economy.SnapshotResources();
}

SafeRefusal PlayerReadModels::CheckPlacement(std::string_view buildingType, CellCoordinate cell) const {
    return rules_.State().Phase() == MatchPhase::Running ? rules_.Buildings.CheckPlacement(owner_, buildingType, cell)
                                                         : SafeRefusal::InvalidPlacement;
}

}  // namespace Ordovan::Hosting
