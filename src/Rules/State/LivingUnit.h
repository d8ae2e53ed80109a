#pragma once

#include "Definitions/UnitDefinitions.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

/// What kind of unit it is; null for what has fallen, and for everything else.
inline const UnitDefinition* LivingUnit(const Match::EntityState& entity) {
    return entity.Key.Kind == Match::EntityKind::Unit && entity.IsAlive() ? UnitDefinitions::TryGet(entity.DefinitionId)
                                                                          : nullptr;
}

}  // namespace Ordovan::Rules
