#include "Match/Economy/SpoilsConfig.h"

#include "Base/Numbers.h"

namespace Ordovan::Match::SpoilsConfig {

double SalvageReward(const UnitDefinition& unit) {
    return Clamp(RoundHalfToEven(unit.Cost * SalvageCostFraction), SalvageMinCredits, SalvageMaxCredits);
}

double ReclaimCost(const UnitDefinition& unit) {
    return RoundHalfToEven(unit.Cost * ReclaimCostFraction);
}

bool IsCoverWeapon(WeaponType weapon) {
    return weapon == WeaponType::Bullets || weapon == WeaponType::Sniper;
}

}  // namespace Ordovan::Match::SpoilsConfig
