#include "BattleRecord.h"

#include <utility>

namespace Ordovan::Tools {

BattleRecord::BattleRecord(const std::vector<Core::EntityState>& entities) {
    Observe(entities);
    for (auto& [owner, side] : sides_) {
        side.UnitsBuilt = 0;
    }
}

void BattleRecord::Observe(const std::vector<Core::EntityState>& entities) {
    for (auto& [owner, side] : sides_) {
        side.Buildings = 0;
        side.Units = 0;
    }
    auto before = std::exchange(units_, {});
    for (const Core::EntityState& entity : entities) {
        SideRecord& side = sides_[entity.Owner];
        if (entity.Key.Kind == Core::EntityKind::Building) {
            ++side.Buildings;
        } else if (entity.Key.Kind == Core::EntityKind::Unit) {
            ++side.Units;
            side.UnitsBuilt += before.erase(entity.Key.Id) == 0;
            units_[entity.Key.Id] = entity.Owner;
        }
    }
    for (const auto& [unit, owner] : before) {
        ++sides_[owner].UnitsLost;
    }
}

SideRecord BattleRecord::Total() const {
    SideRecord total;
    for (const auto& [owner, side] : sides_) {
        total.Buildings += side.Buildings;
        total.Units += side.Units;
        total.UnitsBuilt += side.UnitsBuilt;
        total.UnitsLost += side.UnitsLost;
    }
    return total;
}

}  // namespace Ordovan::Tools
