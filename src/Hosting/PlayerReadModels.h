#pragma once

// What a player may ask about his own affairs, beyond his picture of the match. For as long as the match lives.
//
//     const PlayerReadModels own(match.Rules(), owner);
//     own.GetEconomy()->Credits;

#include <optional>
#include <string_view>
#include <vector>

#include "Core/Economy/HarvesterRules.h"
#include "Core/Economy/ProductionRules.h"

namespace Ordovan::Hosting {

using namespace Core;

struct MatchRules;

class PlayerReadModels {
public:
    PlayerReadModels(const MatchRules& rules, std::int64_t owner) : rules_(rules), owner_(owner) {}

    std::optional<PlayerEconomySnapshot> GetEconomy() const;
    std::vector<BuildingSnapshot> GetOwnBuildings() const;
    std::vector<ProductionQueueSnapshot> GetProductionQueues() const;
    std::vector<HarvesterSnapshot> GetOwnHarvesters() const;
    std::optional<HarvesterSnapshot> TryGetOwnHarvester(const EntityKey& unit) const;
    /// Crystal lies open for everybody.
    SharedList<ResourceCellSnapshot> GetResourceCells() const;
    /// Whether he may build this here now, and if not, why.
    SafeRefusal CheckPlacement(std::string_view buildingType, CellCoordinate cell) const;

private:
    const MatchRules& rules_;
    std::int64_t owner_;
};

}  // namespace Ordovan::Hosting
