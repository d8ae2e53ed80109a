#include "Rules/Battlefield/Structures/StructureConfig.h"

#include <algorithm>
#include <array>

namespace Ordovan::Rules::StructureConfig {

namespace {

template <std::size_t Size, typename Item>
bool Contains(const std::array<Item, Size>& items, const Item& item) {
    return std::ranges::find(items, item) != items.end();
}

bool IsLarge(double sizeX, double sizeZ) {
    return std::max(sizeX, sizeZ) >= LargeStructureSide;
}

}  // namespace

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

}  // namespace Ordovan::Rules::StructureConfig
