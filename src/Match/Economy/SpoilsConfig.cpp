#include "Match/Economy/SpoilsConfig.h"

#include "Base/Numbers.h"

namespace Ordovan::Match::SpoilsConfig {

double SalvageReward(const UnitDefinition& unit) {
    return Clamp(RoundHalfToEven(unit.Cost * SalvageCostFraction), SalvageMinCredits, SalvageMaxCredits);
}

double ReclaimCost(const UnitDefinition& unit) {
    return RoundHalfToEven(unit.Cost * ReclaimCostFraction);
}

bool IsReclaimable(std::string_view definitionId) {
    return !UnitDefinitions::Has(definitionId, &UnitDefinition::IsMcv) &&
           !UnitDefinitions::Has(definitionId, &UnitDefinition::IsDecoy);
}

const WreckSnapshot* FindReclaimable(const std::vector<WreckSnapshot>& wrecks, const WorldPosition& place,
                                     double reach) {
    const WreckSnapshot* nearest = nullptr;
    for (const WreckSnapshot& wreck : wrecks) {
        const double distance = GroundDistance(wreck.Position, place);
        if (distance <= reach && IsReclaimable(wreck.DefinitionId)) {
            nearest = &wreck;
            reach = distance;
        }
    }
    return nearest;
}

bool IsCoverWeapon(WeaponType weapon) {
    return weapon == WeaponType::Bullets || weapon == WeaponType::Sniper;
}

}  // namespace Ordovan::Match::SpoilsConfig
