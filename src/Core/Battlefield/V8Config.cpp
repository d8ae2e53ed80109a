/*
 * Answers small questions about units, weapons and structures from their definitions, roles or
 * side lengths and the constants of the header; nothing here keeps state, so the calls need no
 * order.
 */
#include "Core/Battlefield/V8Config.h"

#include <algorithm>
#include <array>

#include "Base/Numbers.h"
#include "Core/Economy/McvConfig.h"
#include "Core/Support/SupplyConfig.h"

namespace Ordovan::Core::V8Config {

namespace {

template <std::size_t Size, typename Item>
bool Contains(const std::array<Item, Size>& items, const Item& item) {
    return std::ranges::find(items, item) != items.end();
}

// Only the longer side counts, and the limit itself is already large: 16 by 3 is large, 15 by 15
// is not. SlotsFor and HpFor both ask here, so they agree on the size.
bool IsLarge(double sizeX, double sizeZ) {
    return std::max(sizeX, sizeZ) >= LargeStructureSide;
}

}  // namespace

bool CanReverse(const UnitDefinition& unit) {
    return unit.IsGroundVehicle();
}

bool LeavesWreck(const UnitDefinition& unit) {
    return unit.IsGroundVehicle();
}

// A cost of 300 gives 75, raised to 100; 1000 gives 250; 3000 gives 750, cut to 600.
double SalvageReward(const UnitDefinition& unit) {
    return Clamp(RoundHalfToEven(unit.Cost * SalvageCostFraction), SalvageMinCredits, SalvageMaxCredits);
}

// Has no bounds, unlike SalvageReward. Halves go to the even number: a cost of 1010 gives 252.5,
// thus 252.
double ReclaimCost(const UnitDefinition& unit) {
    return RoundHalfToEven(unit.Cost * ReclaimCostFraction);
}

bool IsReclaimable(std::string_view definitionId) {
    return !McvConfig::IsMcv(definitionId) && !SupplyConfig::IsDecoy(definitionId);
}

bool IsCoverWeapon(WeaponType weapon) {
    return weapon == WeaponType::Bullets || weapon == WeaponType::Sniper;
}

bool IsGarrisonRole(LandmarkRole role) {
    using enum LandmarkRole;
    return Contains(std::array{CivilianBuilding, MilitaryBuilding, Bunker, Tower, ControlTower, Hangar, RuinedHangar},
                    role);
}

bool IsStructureDamageWeapon(WeaponType weapon) {
    using enum WeaponType;
    return Contains(std::array{Grenade, Cannon, Rockets, Bomb}, weapon);
}

int SlotsFor(double sizeX, double sizeZ) {
    return IsLarge(sizeX, sizeZ) ? LargeSlots : SmallSlots;
}

double HpFor(double sizeX, double sizeZ) {
    return IsLarge(sizeX, sizeZ) ? LargeStructureHp : SmallStructureHp;
}

}  // namespace Ordovan::Core::V8Config
