/*
 * Works out what wrecks pay and cost, which units can be reclaimed, and which weapons cover helps
 * against.
 */
#include "Core/Battlefield/Spoils/SpoilsConfig.h"

#include "Base/Numbers.h"
#include "Core/Economy/Construction/McvConfig.h"
#include "Core/Support/SupplyConfig.h"

namespace Ordovan::Core::SpoilsConfig {

double SalvageReward(const UnitDefinition& unit) {
    // Rounds first and then applies the limits, so even the cheapest unit pays the minimum.
    // ReclaimCost has no such limits.
    return Clamp(RoundHalfToEven(unit.Cost * SalvageCostFraction), SalvageMinCredits, SalvageMaxCredits);
}

double ReclaimCost(const UnitDefinition& unit) {
    return RoundHalfToEven(unit.Cost * ReclaimCostFraction);
}

bool IsReclaimable(std::string_view definitionId) {
    return !McvConfig::IsMcv(definitionId) && !SupplyConfig::IsDecoy(definitionId);
}

bool IsCoverWeapon(WeaponType weapon) {
    return weapon == WeaponType::Bullets || weapon == WeaponType::Sniper;
}

}  // namespace Ordovan::Core::SpoilsConfig
