/*
 * Answers from a unit's id or definition whether it crushes, can be crushed or is harmed by
 * crystal.
 */
#include "Core/Battlefield/Hazards/HazardConfig.h"

#include <algorithm>
#include <array>

namespace Ordovan::Core::HazardConfig {
namespace {

// Ids are compared whole and with their case, so they must be spelled as in the definitions.
constexpr std::array<std::string_view, 4> Crushers{"MediumTank", "HeavyTank", "Harvester", "APC"};

}  // namespace

bool IsCrusher(std::string_view definitionId) {
    return std::ranges::find(Crushers, definitionId) != Crushers.end();
}

bool IsCrushable(const UnitDefinition& unit) {
    return unit.Category == UnitCategory::Infantry && !unit.IsAir;
}

bool IsToxicityVictim(const UnitDefinition& unit) {
    // Flamethrowers wear masks.
    return IsCrushable(unit) && unit.Id != "Flamethrower";
}

}  // namespace Ordovan::Core::HazardConfig
