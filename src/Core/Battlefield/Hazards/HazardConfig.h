#pragma once

// Small questions about what harms units without a shot.

#include <string_view>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Core::HazardConfig {

/// Drives over enemy infantry.
bool IsCrusher(std::string_view definitionId);
bool IsCrushable(const UnitDefinition& unit);
/// Suffers on crystal.
bool IsToxicityVictim(const UnitDefinition& unit);

}  // namespace Ordovan::Core::HazardConfig
