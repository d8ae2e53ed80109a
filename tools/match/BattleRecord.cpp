/*
 * Compares the entities of each look with those of the look before. An id not seen then counts as
 * built, and one that is gone counts as lost for its last known owner. What comes and goes between
 * two looks is not counted.
 */
#include "BattleRecord.h"

#include <utility>

namespace Ordovan::Tools {

BattleRecord::BattleRecord(const std::vector<Match::EntityState>& entities) {
    Observe(entities, 0);
    // The look above took everything for new, so what stood at the start is taken off again.
    for (auto& [owner, side] : sides_) {
        side.UnitsBuilt = 0;
        side.RefineriesBuilt = 0;
    }
}

void BattleRecord::Observe(const std::vector<Match::EntityState>& entities, double now) {
    for (auto& [owner, side] : sides_) {
        side.Buildings = 0;
        side.Units = 0;
    }
    auto unitsBefore = std::exchange(units_, {});
    auto buildingsBefore = std::exchange(buildings_, {});
    for (const Match::EntityState& entity : entities) {
        SideRecord& side = sides_[entity.Owner];
        if (entity.Key.Kind == Match::EntityKind::Building) {
            // Erasing also marks the entity as still alive: whatever remains in the old maps after
            // this loop has been lost.
            const bool isNew = buildingsBefore.erase(entity.Key.Id) == 0;
            ++side.Buildings;
            side.RefineriesBuilt += isNew && entity.DefinitionId == "Refinery";
            buildings_[entity.Key.Id] = entity.Owner;
        } else if (entity.Key.Kind == Match::EntityKind::Unit) {
            ++side.Units;
            side.UnitsBuilt += unitsBefore.erase(entity.Key.Id) == 0;
            units_[entity.Key.Id] = entity.Owner;
        }
        if (entity.Owner != 0) {
            kinds_.insert(entity.DefinitionId);
        }
    }
    for (const auto& [unit, owner] : unitsBefore) {
        ++sides_[owner].UnitsLost;
    }
    for (const auto& [building, owner] : buildingsBefore) {
        double& lostAt = sides_[owner].FirstBuildingLostAt;
        // Only the first loss sets the time, as 0 stands for none.
        lostAt = lostAt == 0 ? now : lostAt;
    }
}

// Leaves FirstBuildingLostAt at 0, since times of several sides do not add up.
SideRecord BattleRecord::Total() const {
    SideRecord total;
    for (const auto& [owner, side] : sides_) {
        total.Buildings += side.Buildings;
        total.Units += side.Units;
        total.UnitsBuilt += side.UnitsBuilt;
        total.UnitsLost += side.UnitsLost;
        total.RefineriesBuilt += side.RefineriesBuilt;
    }
    return total;
}

}  // namespace Ordovan::Tools
