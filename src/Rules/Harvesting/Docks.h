#pragma once

// Where harvesters drive home: to the finished refineries, and to construction yards where they only seek shelter.
//
//     docks.Update(buildings);                                     // every step
//     if (const BuildingSnapshot* refinery = docks.FindRefinery(unit, alarm)) {
//         motion.RequestMove(unit.Key, docks.PlaceAt(*refinery, unit.Position));
//     }

#include <optional>
#include <string_view>
#include <vector>

#include "Match/Ground/OccupancyGrid.h"
#include "Match/Picture/BuildingSnapshot.h"
#include "Rules/Harvesting/FireAlarm.h"
#include "Rules/Harvesting/IHarvesterMotion.h"

namespace Ordovan::Rules {

using namespace Match;

class Docks {
public:
    static constexpr std::string_view RefineryId = "Refinery";

    Docks(const OccupancyGrid& grid, const IHarvesterMotion& motion) : grid_(grid), motion_(motion) {}

    void Update(std::vector<BuildingSnapshot> buildings);

    /// The owner's nearest, and one under fire only where there is no other; `chosen` as long as it stands and can be
    /// reached.
    const BuildingSnapshot* FindRefinery(const EntityState& harvester, const FireAlarm& alarm,
                                         const std::optional<EntityKey>& chosen = {}) const;
    const BuildingSnapshot* FindYard(const EntityState& harvester, const FireAlarm& alarm) const;
    /// Where a harvester that comes from `from` unloads: a little outside the refinery, on the side that it comes from.
    WorldPosition PlaceAt(const BuildingSnapshot& refinery, const WorldPosition& from) const;

    const std::vector<BuildingSnapshot>& All() const { return homes_; }

private:
    const BuildingSnapshot* FindNearest(std::string_view type, const EntityState& harvester, const FireAlarm& alarm,
                                        const std::optional<EntityKey>& chosen) const;
    bool IsWay(const WorldPosition& from, const WorldPosition& to) const {
        return motion_.IsReachable(from, to).value_or(true);
    }

    const OccupancyGrid& grid_;
    const IHarvesterMotion& motion_;
    std::vector<BuildingSnapshot> homes_;
};

}  // namespace Ordovan::Rules
