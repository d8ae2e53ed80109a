#pragma once

// Sets mines off under enemies.
//
//     mines.Tick();

#include "Rules/Combat/CombatRules.h"
#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class MineRules {
public:
    MineRules(const BuildingRules& buildings, CombatRules& combat) : buildings_(buildings), combat_(combat) {}

    void Tick() {
        for (const BuildingSnapshot& building : buildings_.SnapshotBuildings()) {
            if (building.IsBuilt && BuildingDefinitions::Has(building.DefinitionId, &BuildingDefinition::IsMine)) {
                combat_.TriggerMine(building.Key);
            }
        }
    }

private:
    const BuildingRules& buildings_;
    CombatRules& combat_;
};

}  // namespace Ordovan::Rules
