/*
 * Holds the building rows and the rules that they must keep. At the first lookup CheckedTable
 * builds the table and runs ValidateTechTree over it, and only then does Table() keep it for later
 * calls, so a tech tree that cannot be completed stops the first user instead of showing up in a
 * match. Validate looks at one row alone, ValidateTechTree at how the rows depend on each other.
 */
#include "Definitions/BuildingDefinitions.h"

#include <algorithm>
#include <set>

#include "Base/Errors.h"
#include "Definitions/DefinitionTable.h"
#include "Definitions/Validation.h"

namespace Ordovan {

namespace {

// clang-format off
std::vector<BuildingDefinition> Rows() {
    // Fields must be named in the order in which the struct declares them, or the code does not
    // compile. What a row leaves out keeps its default: Wall has no prerequisites and uses no
    // energy. PlayerCanBuild defaults to true, so rows that no menu may offer have to switch it
    // off.
    return {
        {.Id = "ConstructionYard", .DisplayName = "Construction Yard", .FootprintX = 4, .FootprintZ = 4,
         .Hp = 2250, .PlayerCanBuild = false},
        {.Id = "PowerPlant", .DisplayName = "Power Plant", .FootprintX = 3, .FootprintZ = 3,
         .Hp = 400, .Cost = 300, .BuildTime = 8, .EnergyProduction = 100},
        {.Id = "Refinery", .DisplayName = "Refinery", .FootprintX = 4, .FootprintZ = 4,
         .Hp = 800, .Cost = 2000, .BuildTime = 15, .EnergyConsumption = 30, .ProvidesStorage = 1000,
         .Prerequisites = {"PowerPlant"}, .SpawnsUnit = "Harvester"},
        {.Id = "VadezeziSilo", .DisplayName = "Crystal Silo", .FootprintX = 2, .FootprintZ = 2,
         .Hp = 300, .Cost = 150, .BuildTime = 6, .EnergyConsumption = 5, .ProvidesStorage = 1500,
         .Prerequisites = {"Refinery"}},
        {.Id = "Barracks", .DisplayName = "Barracks", .FootprintX = 3, .FootprintZ = 3,
         .Hp = 600, .Cost = 300, .BuildTime = 10, .EnergyConsumption = 20,
         .Prerequisites = {"PowerPlant"}},
        {.Id = "WarFactory", .DisplayName = "Vehicle Factory", .FootprintX = 5, .FootprintZ = 4,
         .Hp = 1000, .Cost = 2000, .BuildTime = 20, .EnergyConsumption = 30,
         .Prerequisites = {"Refinery"}},
        {.Id = "CommunicationsCenter", .DisplayName = "Communications Center", .FootprintX = 3, .FootprintZ = 3,
         .Hp = 500, .Cost = 1000, .BuildTime = 15, .EnergyConsumption = 40,
         .Prerequisites = {"Refinery"}},
        {.Id = "Airfield", .DisplayName = "Airfield", .FootprintX = 5, .FootprintZ = 4,
         .Hp = 900, .Cost = 1800, .BuildTime = 20, .EnergyConsumption = 40,
         .Prerequisites = {"CommunicationsCenter"}},
        {.Id = "ServiceDepot", .DisplayName = "Service Depot", .FootprintX = 3, .FootprintZ = 3,
         .Hp = 700, .Cost = 800, .BuildTime = 12, .EnergyConsumption = 20,
         .Prerequisites = {"WarFactory"},
         .RepairsUnits = true},
        {.Id = "NuclearSilo", .DisplayName = "Nuclear Silo", .FootprintX = 4, .FootprintZ = 4,
         .Hp = 1200, .Cost = 2500, .BuildTime = 25, .EnergyConsumption = 50,
         .Prerequisites = {"CommunicationsCenter", "Airfield"}},
        {.Id = "GuardTower", .DisplayName = "Guard Tower", .FootprintX = 2, .FootprintZ = 2,
         .Hp = 500, .Cost = 450, .BuildTime = 10, .EnergyConsumption = 10,
         .Prerequisites = {"Barracks"},
         .IsDefense = true, .DefenseRange = 34, .DefenseDamage = 15, .DefenseRate = 0.4,
         .DefenseWeapon = WeaponType::Bullets},
        {.Id = "AntiTankBunker", .DisplayName = "Anti-Tank Bunker", .FootprintX = 2, .FootprintZ = 2,
         .Hp = 900, .Cost = 700, .BuildTime = 12, .EnergyConsumption = 15,
         .Prerequisites = {"WarFactory"},
         .IsDefense = true, .DefenseRange = 38, .DefenseDamage = 60, .DefenseRate = 1.8,
         .DefenseWeapon = WeaponType::Cannon},
        {.Id = "AATower", .DisplayName = "AA Tower", .FootprintX = 2, .FootprintZ = 2,
         .Hp = 600, .Cost = 800, .BuildTime = 12, .EnergyConsumption = 20,
         .Prerequisites = {"CommunicationsCenter"},
         .IsDefense = true, .DefenseRange = 38, .DefenseDamage = 40, .DefenseRate = 0.8,
         .DefenseWeapon = WeaponType::AARockets,
         .DefenseCanHitAir = true, .DefenseTargetsOnlyAir = true},
        {.Id = "Wall", .DisplayName = "Wall", .FootprintX = 1, .FootprintZ = 1,
         .Hp = 300, .Cost = 50, .BuildTime = 2,
         .IsWall = true},
        {.Id = "Mine", .DisplayName = "Mine", .FootprintX = 1, .FootprintZ = 1,
         .Hp = 80, .Cost = 100, .BuildTime = 3,
         .IsMine = true, .MineDamage = 250, .MineRadius = 12},
        {.Id = "OilDerrick", .DisplayName = "Oil Derrick", .FootprintX = 2, .FootprintZ = 2,
         .Hp = 400,
         .PlayerCanBuild = false,
         .NeutralIncome = 10, .CaptureBonus = 500},
    };
}
// clang-format on

const DefinitionTable<BuildingDefinition>& CheckedTable() {
    const auto& table = *new DefinitionTable<BuildingDefinition>("Building definition not found: ", Rows());
    // Runs before Table() has its static set. If it throws, the static stays unset and the next
    // call builds and checks the rows again.
    ValidateTechTree(table.All());
    return table;
}

const DefinitionTable<BuildingDefinition>& Table() {
    static const auto& table = CheckedTable();
    return table;
}

}  // namespace

// Throws at the first bad value. Single values are checked before the rules that combine them, so
// the combined rules can work with plain comparisons to 0.
void Validate(const BuildingDefinition& building) {
    Validation::Id("id", building.Id);
    Validation::DisplayName("displayName", building.DisplayName);
    Validation::PositiveNumber("hp", building.Hp);
    Validation::Number("cost", building.Cost);
    Validation::Number("buildTime", building.BuildTime);
    Validation::Integer("footprintX", building.FootprintX, 1, 4096);
    Validation::Integer("footprintZ", building.FootprintZ, 1, 4096);
    Validation::Number("energyProduction", building.EnergyProduction);
    Validation::Number("energyConsumption", building.EnergyConsumption);
    Validation::Number("providesStorage", building.ProvidesStorage);
    // An empty name means that no unit comes along, so only a name that is given has to be a
    // proper id.
    if (!building.SpawnsUnit.Empty()) {
        Validation::Id("spawnsUnit", building.SpawnsUnit);
    }
    Validation::Number("defenseRange", building.DefenseRange);
    Validation::Number("defenseDamage", building.DefenseDamage);
    Validation::Number("defenseRate", building.DefenseRate);
    // Lists the weapons that a building may carry. Any other one, such as Flame or Sniper, throws,
    // so arming a building with a new weapon starts with a case here. None passes because most
    // buildings do not shoot.
    switch (building.DefenseWeapon) {
        case WeaponType::Bullets:
        case WeaponType::Cannon:
        case WeaponType::AARockets:
        case WeaponType::None:
            break;
        default:
            throw ArgumentError("Building defenseWeapon must be Bullets, Cannon, AARockets or null", "defenseWeapon");
    }
    // Zero stands for "none", so a defense must have all four values: GuardTower passes with 34,
    // 15, 0.4 and Bullets, and would throw without any one of them. The rule works one way only: a
    // building that is no defense may leave them at zero.
    if (building.IsDefense && (building.DefenseRange == 0 || building.DefenseDamage == 0 || building.DefenseRate == 0 ||
                               building.DefenseWeapon == WeaponType::None)) {
        throw ArgumentError("isDefense requires defenseRange, defenseDamage, defenseRate, defenseWeapon", "isDefense");
    }
    Validation::Number("mineDamage", building.MineDamage);
    Validation::Number("mineRadius", building.MineRadius);
    if (building.IsMine && (building.MineDamage == 0 || building.MineRadius == 0)) {
        throw ArgumentError("isMine requires mineDamage and mineRadius", "isMine");
    }
    Validation::Number("neutralIncome", building.NeutralIncome);
    Validation::Number("captureBonus", building.CaptureBonus);
    Validation::Prerequisites(building.Prerequisites);
}

// Collects what can be built, round after round, until the set can grow no more. With the rows
// Airfield, CommunicationsCenter, Refinery, PowerPlant in that order, the first round adds only
// PowerPlant, the second Refinery, the third CommunicationsCenter and the fourth Airfield.
void ValidateTechTree(const std::vector<BuildingDefinition>& buildings) {
    std::set<Name> possible;
    const auto isPossible = [&](Name id) { return possible.contains(id); };
    // As many rounds as rows are enough in any row order: a round that adds nothing means that
    // later ones add nothing either, and each useful round adds at least one building.
    for (std::size_t round = 0; round < buildings.size(); ++round) {
        for (const BuildingDefinition& building : buildings) {
            // all_of is true for an empty list, which is how buildings without prerequisites start
            // the set. Buildings that need each other in a circle never get in.
            if (std::ranges::all_of(building.Prerequisites, isPossible)) {
                possible.insert(building.Id);
            }
        }
    }
    for (const BuildingDefinition& building : buildings) {
        // A prerequisite without a row would also keep its building out of the set. Looking for it
        // first names the missing id instead of only the building that suffers from it.
        for (const Name needed : building.Prerequisites) {
            if (std::ranges::find(buildings, needed, &BuildingDefinition::Id) == buildings.end()) {
                Validation::UnknownPrerequisite(needed);
            }
        }
        if (!isPossible(building.Id)) {
            throw ArgumentError("Nobody can ever build " + building.Id.ToString(), "prerequisites");
        }
    }
}

namespace BuildingDefinitions {

const BuildingDefinition* TryGet(std::string_view id) {
    return Table().TryGet(id);
}

const BuildingDefinition& Get(std::string_view id) {
    return Table().Get(id);
}

const std::vector<BuildingDefinition>& All() {
    return Table().All();
}

// The trait is a pointer to one of the bool fields: Has("Wall", &BuildingDefinition::IsWall) is
// true. The null test comes first, so an unknown id yields false and the field is not read.
bool Has(std::string_view id, bool BuildingDefinition::*trait) {
    const BuildingDefinition* building = TryGet(id);
    return building && building->*trait;
}

}  // namespace BuildingDefinitions

}  // namespace Ordovan
