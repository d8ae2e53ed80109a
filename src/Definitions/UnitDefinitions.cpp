/*
 * Holds the base numbers of each unit and answers questions about them. Rows lists the units;
 * Table checks them with Validate, sorts them by id and keeps them for the rest of the run, and
 * the lookups by id go through it. The menus of the producing buildings are made from Rows
 * directly, because they need the order in which the units are written. Checking a unit asks the
 * building and ability tables whether the names it mentions exist, so the first use of the unit
 * table uses those as well.
 */
#include "Definitions/UnitDefinitions.h"

#include <map>

#include "Base/Errors.h"
#include "Definitions/AbilityDefinitions.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/DefinitionTable.h"
#include "Definitions/Validation.h"

namespace Ordovan {

namespace {

// clang-format off
std::vector<UnitDefinition> Rows() {
    using enum UnitCategory;
    // The order of the rows matters: it is the order of the units within each building's menu.
    // Within a row the fields must follow their order in the struct, as C++ demands of designated
    // initialisers, and a field left out takes its default. These are the values before any
    // faction's factors, so a change here reaches Syndicate too.
    return {
        // Infantry
        {.Id = "Minigunner", .DisplayName = "Minigunner", .Category = Infantry, .ProducedAt = "Barracks",
         .Speed = 12, .Hp = 50, .Damage = 8, .AttackRate = 0.5, .Range = 16, .Cost = 100, .BuildTime = 5,
         .WeaponType = WeaponType::Bullets, .ArmorType = ArmorType::Infantry, .ModelScale = 1, .Footprint = 2,
         .CanGarrison = true, .Ability = "Sprint"},
        {.Id = "RocketSoldier", .DisplayName = "Rocket Soldier", .Category = Infantry, .ProducedAt = "Barracks",
         .Speed = 10, .Hp = 55, .Damage = 32, .AttackRate = 1.6, .Range = 26, .Cost = 250, .BuildTime = 7,
         .WeaponType = WeaponType::Rockets, .ArmorType = ArmorType::Infantry, .ModelScale = 1, .Footprint = 2,
         .CanHitAir = true, .CanGarrison = true, .Ability = "Sprint"},
        {.Id = "Grenadier", .DisplayName = "Grenadier", .Category = Infantry, .ProducedAt = "Barracks",
         .Speed = 11, .Hp = 65, .Damage = 25, .AttackRate = 1.3, .Range = 22, .Cost = 200, .BuildTime = 6,
         .WeaponType = WeaponType::Grenade, .ArmorType = ArmorType::Infantry, .ModelScale = 1, .Footprint = 2,
         .Splash = 8, .CanGarrison = true, .Ability = "Sprint"},
        {.Id = "Flamethrower", .DisplayName = "Flamethrower", .Category = Infantry, .ProducedAt = "Barracks",
         .Speed = 11, .Hp = 75, .Damage = 20, .AttackRate = 0.6, .Range = 16, .Cost = 250, .BuildTime = 6,
         .WeaponType = WeaponType::Flame, .ArmorType = ArmorType::Infantry, .ModelScale = 1, .Footprint = 2,
         .CanGarrison = true, .WearsMask = true, .Ability = "Sprint", .Prerequisites = {"Refinery"}},
        {.Id = "AttackDog", .DisplayName = "Attack Dog", .Category = Infantry, .ProducedAt = "Barracks",
         .Speed = 26, .Hp = 45, .Damage = 40, .AttackRate = 0.6, .Range = 5, .Cost = 150, .BuildTime = 4,
         .WeaponType = WeaponType::Claws, .ArmorType = ArmorType::Infantry, .ModelScale = 1, .Footprint = 2,
         .TargetsOnly = ArmorType::Infantry},
        {.Id = "Engineer", .DisplayName = "Engineer", .Category = Infantry, .ProducedAt = "Barracks",
         .Speed = 12, .Hp = 60, .Cost = 500, .BuildTime = 6,
         .ArmorType = ArmorType::Infantry, .ModelScale = 1, .Footprint = 2,
         .IsEngineer = true, .Ability = "Sprint", .SpecialAbility = "Reclaim"},
        {.Id = "Sniper", .DisplayName = "Sniper", .Category = Infantry, .ProducedAt = "Barracks",
         .Speed = 10, .Hp = 50, .Damage = 65, .AttackRate = 2.2, .Range = 42, .Cost = 350, .BuildTime = 8,
         .WeaponType = WeaponType::Sniper, .ArmorType = ArmorType::Infantry, .ModelScale = 1, .Footprint = 2,
         .CanGarrison = true, .Ability = "Sprint", .Prerequisites = {"CommunicationsCenter"}},
        {.Id = "Medic", .DisplayName = "Medic", .Category = Infantry, .ProducedAt = "Barracks",
         .Speed = 12, .Hp = 70, .Cost = 250, .BuildTime = 6,
         .ArmorType = ArmorType::Infantry, .ModelScale = 1, .Footprint = 2,
         .Heals = true, .Ability = "Sprint", .Prerequisites = {"CommunicationsCenter"}},
        // Vehicles
        {.Id = "Humvee", .DisplayName = "Buggy", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 24, .Hp = 160, .Damage = 12, .AttackRate = 0.3, .Range = 20, .Cost = 400, .BuildTime = 9,
         .WeaponType = WeaponType::Bullets, .ArmorType = ArmorType::LightVehicle, .ModelScale = 2, .Footprint = 3,
         .TurnRate = 150},
        {.Id = "MediumTank", .DisplayName = "Medium Tank", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 16, .Hp = 450, .Damage = 45, .AttackRate = 1.9, .Range = 20, .Cost = 800, .BuildTime = 15,
         .WeaponType = WeaponType::Cannon, .ArmorType = ArmorType::HeavyVehicle, .ModelScale = 3, .Footprint = 4,
         .Crushes = true, .TurnRate = 75},
        {.Id = "HeavyTank", .DisplayName = "Heavy Tank", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 12, .Hp = 1150, .Damage = 85, .AttackRate = 2.4, .Range = 22, .Cost = 1500, .BuildTime = 24,
         .WeaponType = WeaponType::Cannon, .ArmorType = ArmorType::HeavyVehicle, .ModelScale = 4, .Footprint = 6,
         .Crushes = true, .TurnRate = 50, .TurretRate = 60, .Prerequisites = {"ServiceDepot"}},
        {.Id = "Harvester", .DisplayName = "Harvester", .Category = Vehicle,
         .ProducedAt = "Refinery", .AlsoProducedAt = "WarFactory",
         .Speed = 10, .Hp = 700, .Cost = 1400, .BuildTime = 20,
         .ArmorType = ArmorType::HeavyVehicle, .ModelScale = 3, .Footprint = 4,
         .IsHarvester = true, .HarvestCapacity = 700, .HarvestRate = 50,
         .Crushes = true, .TurnRate = 55, .Ability = "TurboEscape"},
        {.Id = "Artillery", .DisplayName = "Artillery", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 9, .Hp = 200, .Damage = 70, .AttackRate = 3.8, .Range = 40, .Cost = 900, .BuildTime = 18,
         .WeaponType = WeaponType::Cannon, .ArmorType = ArmorType::LightVehicle, .ModelScale = 3, .Footprint = 4,
         .MinRange = 14, .Splash = 8, .TurnRate = 45, .TurretRate = 40, .Prerequisites = {"CommunicationsCenter"}},
        {.Id = "AntiAir", .DisplayName = "AA Vehicle", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 20, .Hp = 200, .Damage = 35, .AttackRate = 0.7, .Range = 34, .Cost = 600, .BuildTime = 12,
         .WeaponType = WeaponType::AARockets, .ArmorType = ArmorType::LightVehicle, .ModelScale = 2, .Footprint = 3,
         .CanHitAir = true, .HuntsAircraft = true, .TurnRate = 110, .TurretRate = 140,
         .Prerequisites = {"CommunicationsCenter"}},
        {.Id = "RepairVehicle", .DisplayName = "Repair Vehicle", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 16, .Hp = 220, .Cost = 500, .BuildTime = 10,
         .ArmorType = ArmorType::LightVehicle, .ModelScale = 2, .Footprint = 3,
         .Repairs = true, .TurnRate = 100, .Prerequisites = {"ServiceDepot"}},
        {.Id = "APC", .DisplayName = "APC", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 22, .Hp = 250, .Damage = 10, .AttackRate = 0.4, .Range = 18, .Cost = 600, .BuildTime = 11,
         .WeaponType = WeaponType::Bullets, .ArmorType = ArmorType::LightVehicle, .ModelScale = 3, .Footprint = 3,
         .IsTransport = true, .Capacity = 5, .Crushes = true, .TurnRate = 115, .Prerequisites = {"Barracks"}},
        {.Id = "SupplyTruck", .DisplayName = "Supply Truck", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 15, .Hp = 300, .Cost = 700, .BuildTime = 14,
         .ArmorType = ArmorType::LightVehicle, .ModelScale = 2, .Footprint = 3,
         .IsSupplyTruck = true, .MaxPerOwner = 4, .TurnRate = 100, .Ability = "SupplyDeploy", .SpecialAbility = "LoadDecoy",
         .Prerequisites = {"ServiceDepot"}},
        {.Id = "MCV", .DisplayName = "Mobile Construction Vehicle", .Category = Vehicle, .ProducedAt = "WarFactory",
         .Speed = 8, .Hp = 1800, .Cost = 3000, .BuildTime = 30,
         .ArmorType = ArmorType::HeavyVehicle, .ModelScale = 4.5, .Footprint = 6,
         .IsMcv = true, .MaxPerOwner = 1, .TurnRate = 35, .SpecialAbility = "DeployMcv", .Prerequisites = {"CommunicationsCenter"}},
        {.Id = "Decoy", .DisplayName = "Heavy Tank Decoy", .Category = Vehicle,
         .Speed = 12, .Hp = 120, .Damage = 85, .AttackRate = 2.4, .Range = 22, .Cost = 75, .BuildTime = 6,
         .WeaponType = WeaponType::Cannon, .ArmorType = ArmorType::HeavyVehicle, .ModelScale = 4, .Footprint = 6,
         .IsDecoy = true, .TurnRate = 50, .TurretRate = 60},
        // Aircraft
        {.Id = "Fighter", .DisplayName = "Fighter", .Category = Vehicle, .ProducedAt = "Airfield",
         .Speed = 46, .Hp = 240, .Damage = 45, .AttackRate = 0.6, .Range = 26, .Cost = 1000, .BuildTime = 16,
         .WeaponType = WeaponType::AARockets, .ArmorType = ArmorType::Air, .ModelScale = 3, .Footprint = 3,
         .IsAir = true, .CanHitAir = true, .TurnRate = 85},
        {.Id = "Gunship", .DisplayName = "Gunship", .Category = Vehicle, .ProducedAt = "Airfield",
         .Speed = 28, .Hp = 330, .Damage = 30, .AttackRate = 0.8, .Range = 24, .Cost = 1100, .BuildTime = 17,
         .WeaponType = WeaponType::Rockets, .ArmorType = ArmorType::Air, .ModelScale = 3, .Footprint = 4,
         .IsAir = true, .Hovers = true, .TurnRate = 90},
        {.Id = "Bomber", .DisplayName = "Bomber", .Category = Vehicle, .ProducedAt = "Airfield",
         .Speed = 36, .Hp = 270, .Damage = 130, .AttackRate = 3.2, .Range = 30, .Cost = 1400, .BuildTime = 20,
         .WeaponType = WeaponType::Bomb, .ArmorType = ArmorType::Air, .ModelScale = 4, .Footprint = 4,
         .Splash = 15, .IsAir = true, .TurnRate = 60, .Prerequisites = {"ServiceDepot"}},
    };
}
// clang-format on

const DefinitionTable<UnitDefinition>& Table() {
    // Built and checked at the first call. It is never freed, so pointers and references to its
    // rows hold until the program ends. When a check throws, the static stays unset and the next
    // call tries again.
    static const auto& table = *new DefinitionTable<UnitDefinition>("Unit definition not found: ", Rows());
    return table;
}

// Groups the unit ids by the building that makes them. It walks Rows and not Table().All(), which
// is sorted by id and would put AttackDog ahead of Minigunner in the Barracks.
std::map<Name, std::vector<Name>> MakeMenus() {
    std::map<Name, std::vector<Name>> menus;
    for (const UnitDefinition& unit : Rows()) {
        menus[unit.ProducedAt].push_back(unit.Id);
        // A unit with a second producer stands in both menus: the Harvester is in those of
        // Refinery and WarFactory. The two fields must name different buildings, or the unit would
        // be twice in one menu.
        menus[unit.AlsoProducedAt].push_back(unit.Id);
    }
    // Units without a first or second producer were collected under the empty name. The Decoy has
    // neither, so after this it is in no menu.
    menus.erase(Name());
    return menus;
}

}  // namespace

// Throws at the first broken rule. DefinitionTable calls this for each row and puts the row's id
// before the message, so the texts here needn't name the unit. Syndicate's rows pass through it
// again after tuning, so the rules must hold for the scaled numbers as well.
void Validate(const UnitDefinition& unit) {
    Validation::Id("id", unit.Id);
    Validation::DisplayName("displayName", unit.DisplayName);
    for (const Name producer : {unit.ProducedAt, unit.AlsoProducedAt}) {
        // This builds the building table while the unit table is still under construction. The
        // checks on buildings must therefore not ask for units: that would enter Table() again
        // during the initialisation of its static, which C++ leaves undefined.
        if (!producer.Empty() && !BuildingDefinitions::TryGet(producer)) {
            throw ArgumentError("Unknown producer: " + producer.ToString(), "producedAt");
        }
    }
    Validation::PositiveNumber("speed", unit.Speed);
    Validation::PositiveNumber("hp", unit.Hp);
    Validation::Number("damage", unit.Damage);
    Validation::Number("attackRate", unit.AttackRate);
    Validation::Number("range", unit.Range);
    Validation::Number("cost", unit.Cost);
    Validation::Number("buildTime", unit.BuildTime);
    Validation::Number("harvestCapacity", unit.HarvestCapacity);
    Validation::Number("harvestRate", unit.HarvestRate);
    Validation::PositiveNumber("modelScale", unit.ModelScale);
    Validation::PositiveNumber("footprint", unit.Footprint);
    Validation::Number("minRange", unit.MinRange);
    Validation::Number("splash", unit.Splash);
    // Aircraft are checked too, since their Category is Vehicle. Infantry rows may leave both
    // rates out. Several vehicles, such as the Humvee, give no TurretRate, so its default has to
    // pass this check.
    if (unit.Category == UnitCategory::Vehicle) {
        Validation::PositiveNumber("turnRate", unit.TurnRate);
        Validation::PositiveNumber("turretRate", unit.TurretRate);
    }
    // Units with a MinRange can hit only between the two distances, 14 to 40 for the Artillery.
    // Equal values pass.
    if (unit.MinRange > unit.Range) {
        throw ArgumentError("minRange cannot exceed range", "minRange");
    }
    // Tuning scales the capacity before the second check: Syndicate's Harvester arrives here with
    // 700 * 0.8 = 560.
    if (unit.IsHarvester && (unit.HarvestCapacity == 0 || unit.HarvestRate == 0)) {
        throw ArgumentError("isHarvester requires harvestCapacity and harvestRate", "isHarvester");
    }
    // The first test is needed because an unset value also differs from Infantry, and most units
    // leave it unset. Only the AttackDog sets it.
    if (unit.TargetsOnly && unit.TargetsOnly != ArmorType::Infantry) {
        throw ArgumentError("targetsOnly must be Infantry or null", "targetsOnly");
    }
    // Refuses negative numbers as well as 0. The APC, the only transport in the table, has 5.
    if (unit.IsTransport && unit.Capacity <= 0) {
        throw ArgumentError("isTransport requires capacity", "isTransport");
    }
    // An empty name means that the unit has no such ability. A fault in either field is reported
    // under the parameter "ability"; the name in the message tells which one it was.
    for (const Name ability : {unit.Ability, unit.SpecialAbility}) {
        if (!ability.Empty() && !AbilityDefinitions::TryGet(ability)) {
            throw ArgumentError("Unknown ability: " + ability.ToString(), "ability");
        }
    }
    Validation::Prerequisites(unit.Prerequisites);
    // The list itself was checked above; here each name must also be a building in the base table.
    // Both factions share those ids, so one check serves both.
    for (const Name building : unit.Prerequisites) {
        if (!BuildingDefinitions::TryGet(building)) {
            Validation::UnknownPrerequisite(building);
        }
    }
}

namespace UnitDefinitions {

// Null when unknown. Gives the base row, without a faction's factors; FactionDefinitions::TryUnit
// applies those.
const UnitDefinition* TryGet(std::string_view id) {
    return Table().TryGet(id);
}

const UnitDefinition& Get(std::string_view id) {
    return Table().Get(id);
}

// Sorted by id, not in the order of Rows. FactionDefinitions copies this list to make Syndicate's
// table.
const std::vector<UnitDefinition>& All() {
    return Table().All();
}

// What a building offers, in menu order; empty for one that makes nothing or isn't known. The
// reference stays valid for the whole run. The ids hold for both factions, since tuning leaves the
// producers alone.
const std::vector<Name>& ProducedAt(Name building) {
    static const auto& menus = *new auto(MakeMenus());
    // Static because a reference to it is returned; a local one would be gone by then.
    static const std::vector<Name> nothing;
    const auto menu = menus.find(building);
    return menu != menus.end() ? menu->second : nothing;
}

// Asks for one of the yes-or-no fields by pointer to member: Has("APC",
// &UnitDefinition::IsTransport) is true. An unknown id has no trait. The answer from the base row
// is right for Syndicate as well, since Tune changes no bool.
bool Has(std::string_view id, bool UnitDefinition::*trait) {
    const UnitDefinition* unit = TryGet(id);
    return unit && unit->*trait;
}

}  // namespace UnitDefinitions

}  // namespace Ordovan
