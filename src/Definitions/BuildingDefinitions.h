#pragma once

// What each building is, costs and brings, and what its owner must have built first. Change the table in
// BuildingDefinitions.cpp. A match asks for the row of an owner's faction: see Rules/State/FactionCatalog.h.

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Name.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan {

/// Distances in world units, times in seconds, money in credits. 0 and an empty name stand for "none".
/// Every building is hit as ArmorType::Building.
struct BuildingDefinition {
    Name Id{};
    /// English; the name that players see comes from FactionDefinitions::DisplayName.
    std::string DisplayName{};
    /// Grid cells.
    int FootprintX = 1;
    int FootprintZ = 1;
    double Hp = 0;
    double Cost = 0;
    double BuildTime = 0;
    double EnergyProduction = 0;
    double EnergyConsumption = 0;
    /// Credits that it stores.
    double ProvidesStorage = 0;
    /// False for what only the map or the start of a match puts down: no build menu offers it.
    bool PlayerCanBuild = true;
    /// The tech tree: buildings that the owner needs first.
    std::vector<Name> Prerequisites{};
    /// A unit that comes with the finished building.
    Name SpawnsUnit{};

    bool IsDefense = false;
    double DefenseRange = 0;
    double DefenseDamage = 0;
    /// Seconds between two shots.
    double DefenseRate = 0;
    WeaponType DefenseWeapon = WeaponType::None;
    bool DefenseCanHitAir = false;
    bool DefenseTargetsOnlyAir = false;

    bool IsMine = false;
    double MineDamage = 0;
    double MineRadius = 0;
    /// It may touch other buildings.
    bool IsWall = false;

    bool RepairsUnits = false;
    /// Credits a second for whoever holds it.
    double NeutralIncome = 0;
    /// Credits for taking it.
    double CaptureBonus = 0;

    /// From its middle to the farther sides, in world units: there it begins for ranges.
    double HalfLength(double cellSize) const { return std::max(FootprintX, FootprintZ) * cellSize / 2; }

    bool operator==(const BuildingDefinition&) const = default;
};

/// Throws ArgumentError when a value is out of bounds or two values contradict each other.
void Validate(const BuildingDefinition& building);
/// Throws ArgumentError unless whoever builds in the right order can have all of them. So any unit can be had, too.
void ValidateTechTree(const std::vector<BuildingDefinition>& buildings);

namespace BuildingDefinitions {

const BuildingDefinition* TryGet(std::string_view id);
const BuildingDefinition& Get(std::string_view id);
/// By id.
const std::vector<BuildingDefinition>& All();
/// False for what is no building.
bool Has(std::string_view id, bool BuildingDefinition::*trait);

}  // namespace BuildingDefinitions

}  // namespace Ordovan
