#include "Match/Economy/SpoilsConfig.h"

#include "Base/Numbers.h"

namespace Ordovan::Match::SpoilsConfig {

double SalvageReward(const UnitDefinition& unit) {
    return Clamp(RoundHalfToEven(unit.Cost * SalvageCostFraction), SalvageMinCredits, SalvageMaxCredits);
}

double ReclaimCost(const UnitDefinition& unit) {
    return RoundHalfToEven(unit.Cost * ReclaimCostFraction);
}

const WreckSnapshot* FindReclaimable(const std::vector<WreckSnapshot>& wrecks, const WorldPosition& place,
                                     double reach) {
    const WreckSnapshot* nearest = nullptr;
    for (const WreckSnapshot& wreck : wrecks) {
        const double distance = GroundDistance(wreck.Position, place);
        // Nobody gets another yard for so little.
        if (distance <= reach && !UnitDefinitions::Has(wreck.DefinitionId, &UnitDefinition::IsMcv)) {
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
