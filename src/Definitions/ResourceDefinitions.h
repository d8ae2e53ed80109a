#pragma once

// How the crystal grows and how harvesters bring it in. Ids call it by its name in the game's world, vadezezi.

namespace Ordovan {

/// Amounts are crystal, rates crystal a second.
struct ResourceDefinition {
    /// Cells of a field on a fresh map.
    int CrystalFieldCellCount = 12;
    double CrystalPerCell = 300;
    double CrystalRegenRate = 2;
    /// Chance of a cell, each economy step, to seed a neighbour.
    double CrystalSpreadChance = 0.01;
    /// A poorer cell does not spread.
    double CrystalSpreadMinAmount = 100;
    /// For harvesters whose definition names none.
    double HarvestCapacity = 700;
    double HarvestRate = 50;
    /// At a refinery.
    double DepositRate = 100;

    bool operator==(const ResourceDefinition&) const = default;
};

namespace ResourceDefinitions {

inline constexpr ResourceDefinition Default;

}  // namespace ResourceDefinitions

}  // namespace Ordovan
