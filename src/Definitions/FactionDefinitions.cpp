/*
 * Derives Syndicate's units and buildings from the base tables. A lookup for another faction goes
 * straight to the base table. The first one for Syndicate copies the base rows, runs each through
 * Tune with its entry from the tuning lists or a default one, and keeps the results in a table for
 * the rest of the run. Romanian names for Syndicate are read from the tuning lists themselves,
 * since Tune puts only the English one into the row.
 */
#include "Definitions/FactionDefinitions.h"

#include <algorithm>
#include <array>

#include "Base/Errors.h"
#include "Base/Numbers.h"
#include "Definitions/DefinitionTable.h"

namespace Ordovan::FactionDefinitions {

namespace {

// What all infantry and all vehicles of Syndicate share, as factors on the base table.
struct CategoryTuning {
    double Cost;
    double BuildTime;
    double Hp;
    double Speed;
};

// A Minigunner of 100 credits, 50 hit points and speed 12 comes to 80, 42.5 and 13.2.
constexpr CategoryTuning InfantryTuning{.Cost = 0.8, .BuildTime = 0.8, .Hp = 0.85, .Speed = 1.1};
// Aircraft take these too, as their rows have Category Vehicle: a Fighter of 1000 credits costs
// 850.
constexpr CategoryTuning VehicleTuning{.Cost = 0.85, .BuildTime = 0.9, .Hp = 0.85, .Speed = 1.1};

// What is special to one unit: factors on top of those above. One that isn't listed keeps its name.
struct UnitTuning {
    std::string_view Id;
    std::string_view English;
    std::string_view Romanian;
    // Multiplied with the category's factor, not put in its place: a Medic has 70 * 0.8 * 0.85 =
    // 47.6.
    double Hp = 1;
    double Speed = 1;
    double Damage = 1;
    // Scales AttackRate: 0.85 turns the Minigunner's 0.5 into 0.425.
    double AttackInterval = 1;
    double HarvestCapacity = 1;
    /// World units more for the blast of its shots.
    double SplashAdd = 0;
};

// Factors on the base table.
struct BuildingTuning {
    std::string_view Id;
    std::string_view English;
    std::string_view Romanian;
    // Buildings have no category factors on top, so a row that must keep the base cost or hit
    // points has to say 1.
    double Cost = 0.85;
    double Hp = 0.85;
    double EnergyProduction = 1;
    double DefenseRange = 1;
};

// clang-format off
constexpr auto SyndicateUnits = std::to_array<UnitTuning>({
    {.Id = "Minigunner", .English = "Strike Trooper", .Romanian = "Trupier de Asalt", .AttackInterval = 0.85},
    {.Id = "RocketSoldier", .English = "Rocket Trooper", .Romanian = "Trupier cu Rachete", .SplashAdd = 2},
    {.Id = "Grenadier", .English = "Demolition Sapper", .Romanian = "Genist Demolator", .Speed = 0.95, .Damage = 1.15},
    {.Id = "Flamethrower", .English = "Scorcher", .Romanian = "Incendiator"},
    {.Id = "Medic", .English = "Field Healer", .Romanian = "Sanitar de Câmp", .Hp = 0.8},
    {.Id = "Engineer", .English = "Saboteur", .Romanian = "Sabotor"},
    {.Id = "Sniper", .English = "Covert Assassin", .Romanian = "Asasin Ascuns"},
    {.Id = "AttackDog", .English = "Attack Hound", .Romanian = "Câine de Atac", .Speed = 1.05},
    {.Id = "Humvee", .English = "Raider SUV", .Romanian = "SUV de Raid", .Hp = 0.8, .Damage = 1.25},
    {.Id = "MediumTank", .English = "Skirmish Tank", .Romanian = "Tanc de Hărțuire", .Speed = 1.2},
    {.Id = "HeavyTank", .English = "Breacher Tank", .Romanian = "Tanc de Străpungere", .Speed = 1.05, .Damage = 1.1},
    {.Id = "APC", .English = "Assault Carrier", .Romanian = "Transportor de Asalt"},
    {.Id = "Artillery", .English = "Rocket Pod Truck", .Romanian = "Camion cu Rachete"},
    {.Id = "AntiAir", .English = "Missile Carrier", .Romanian = "Transportor de Rachete",
     .Damage = 0.85, .AttackInterval = 0.85},
    {.Id = "Harvester", .English = "Scavenger Rig", .Romanian = "Recuperator", .Speed = 1.15, .HarvestCapacity = 0.8},
    {.Id = "RepairVehicle", .English = "Field Mechanic", .Romanian = "Mecanic de Câmp"},
    {.Id = "SupplyTruck", .English = "Logistics Tanker", .Romanian = "Cisternă Logistică"},
    {.Id = "Decoy", .English = "Breacher Decoy", .Romanian = "Momeală de Străpungere", .Speed = 1.05, .Damage = 1.1},
    {.Id = "MCV", .English = "Mobile Field HQ", .Romanian = "Cartier Mobil de Campanie"},
    {.Id = "Gunship", .English = "Sting Gunship", .Romanian = "Elicopter Sting", .Hp = 1.1 / 0.85},
    {.Id = "Fighter", .English = "Delta Striker", .Romanian = "Delta Striker"},
    {.Id = "Bomber", .English = "Attack Drone", .Romanian = "Dronă de Atac"},
});

constexpr auto SyndicateBuildings = std::to_array<BuildingTuning>({
    {.Id = "ConstructionYard", .English = "Command Bunker", .Romanian = "Buncăr de Comandă", .Cost = 1, .Hp = 1},
    {.Id = "PowerPlant", .English = "Bio-Fuel Generator", .Romanian = "Generator Bio-Combustibil",
     .Cost = 0.7, .EnergyProduction = 0.8},
    {.Id = "Refinery", .English = "Smuggler Refinery", .Romanian = "Rafinărie Contrabandă"},
    {.Id = "Barracks", .English = "Camp Barracks", .Romanian = "Tabără de Recrutare"},
    {.Id = "WarFactory", .English = "Mod Workshop", .Romanian = "Atelier Blindaje"},
    {.Id = "Airfield", .English = "Helipad & Airstrip", .Romanian = "Heliport și Pistă"},
    {.Id = "GuardTower", .English = "Sniper Nest", .Romanian = "Cuib de Lunetist", .DefenseRange = 1.1},
    {.Id = "AATower", .English = "Flak Emplacement", .Romanian = "Amplasament Flak"},
    {.Id = "AntiTankBunker", .English = "Camouflaged Bunker", .Romanian = "Buncăr Camuflat"},
    {.Id = "Wall", .English = "Reinforced Wall", .Romanian = "Zid Ranforsat"},
    {.Id = "NuclearSilo", .English = "Missile Launcher", .Romanian = "Lansator de Rachete"},
    {.Id = "VadezeziSilo", .English = "Crystal Cache", .Romanian = "Ascunzătoare Cristale"},
    {.Id = "CommunicationsCenter", .English = "Radio Outpost", .Romanian = "Post de Radio"},
    {.Id = "ServiceDepot", .English = "Chop Shop", .Romanian = "Atelier de Reparații"},
    {.Id = "Mine", .English = "Mine", .Romanian = "Mină", .Cost = 1, .Hp = 1},
    {.Id = "OilDerrick", .English = "Oil Derrick", .Romanian = "Sondă", .Cost = 1, .Hp = 1},
});
// clang-format on

/// Null for what has nothing special.
template <typename Tunings>
const typename Tunings::value_type* TuningOf(const Tunings& tunings, std::string_view id) {
    // The first match wins. The pointer returned below leads into the list, which must outlive it,
    // as the constexpr lists here do.
    const auto tuning = std::ranges::find(tunings, id, &Tunings::value_type::Id);
    return tuning != tunings.end() ? &*tuning : nullptr;
}

/// To three decimals.
double Rounded(double value) {
    // Drops the tail of digits that factors such as 1.1 can leave in binary, so 46 * 1.1 is stored
    // as 50.6.
    return RoundHalfAwayFromZero(value * 1000) / 1000;
}

/// Prices are multiples of five.
double Price(double value) {
    // A Decoy at 75 * 0.85 = 63.75 gives 12.75 fives, rounded to 13, so it costs 65.
    return RoundHalfAwayFromZero(value / 5) * 5;
}

// Changes the row in place. Fields not touched here, such as Range, ArmorType and Prerequisites,
// stay as in the base table.
void Tune(UnitDefinition& unit, const UnitTuning& tuning) {
    const CategoryTuning& category = unit.Category == UnitCategory::Infantry ? InfantryTuning : VehicleTuning;
    if (!tuning.English.empty()) {
        unit.DisplayName = tuning.English;
    }
    unit.Cost = Price(unit.Cost * category.Cost);
    unit.BuildTime = Rounded(unit.BuildTime * category.BuildTime);
    // The Gunship's own 1.1 / 0.85 cancels the category's 0.85, so its 330 becomes 363, while the
    // other vehicles lose hit points.
    unit.Hp = Rounded(unit.Hp * (tuning.Hp * category.Hp));
    unit.Speed = Rounded(unit.Speed * (tuning.Speed * category.Speed));
    unit.Damage = Rounded(unit.Damage * tuning.Damage);
    unit.AttackRate = Rounded(unit.AttackRate * tuning.AttackInterval);
    unit.HarvestCapacity = Rounded(unit.HarvestCapacity * tuning.HarvestCapacity);
    // Added, because no factor could give a blast to a unit whose Splash is 0.
    unit.Splash = Rounded(unit.Splash + tuning.SplashAdd);
}

// A building without an entry comes with the default tuning: it keeps its name, but its cost and
// hit points still shrink to 0.85.
void Tune(BuildingDefinition& building, const BuildingTuning& tuning) {
    if (!tuning.English.empty()) {
        building.DisplayName = tuning.English;
    }
    building.Cost = Price(building.Cost * tuning.Cost);
    building.Hp = Rounded(building.Hp * tuning.Hp);
    building.EnergyProduction = Rounded(building.EnergyProduction * tuning.EnergyProduction);
    building.DefenseRange = Rounded(building.DefenseRange * tuning.DefenseRange);
}

// Takes the rows by value, so the base table stays as it is. The row's type picks the overload of
// Tune.
template <typename Definition, typename Tunings>
DefinitionTable<Definition> Tuned(std::vector<Definition> rows, const Tunings& tunings) {
    for (Definition& row : rows) {
        const auto* tuning = TuningOf(tunings, row.Id);
        Tune(row, tuning ? *tuning : typename Tunings::value_type{});
    }
    // Constructed directly in the caller's object. The table can't be copied, because its slots
    // point into its own rows.
    return {"", std::move(rows)};
}

}  // namespace

const UnitDefinition* TryUnit(Faction faction, std::string_view id) {
    if (faction != Faction::Syndicate) {
        return UnitDefinitions::TryGet(id);
    }
    // Built at the first call and never freed, so its rows stay valid until the program ends. The
    // constructor runs Validate on the tuned rows, so a factor that breaks a rule shows up here.
    static const auto& units = *new DefinitionTable(Tuned(UnitDefinitions::All(), SyndicateUnits));
    return units.TryGet(id);
}

const BuildingDefinition* TryBuilding(Faction faction, std::string_view id) {
    if (faction != Faction::Syndicate) {
        return BuildingDefinitions::TryGet(id);
    }
    static const auto& buildings = *new DefinitionTable(Tuned(BuildingDefinitions::All(), SyndicateBuildings));
    return buildings.TryGet(id);
}

const UnitDefinition& Unit(Faction faction, std::string_view id) {
    if (const UnitDefinition* unit = TryUnit(faction, id)) {
        return *unit;
    }
    throw KeyNotFoundError(std::string(id));
}

const BuildingDefinition& Building(Faction faction, std::string_view id) {
    if (const BuildingDefinition* building = TryBuilding(faction, id)) {
        return *building;
    }
    throw KeyNotFoundError(std::string(id));
}

// For APC, Syndicate gives "Transportor de Asalt" in Romanian and "Assault Carrier" in English;
// Vanguard gives the base row's "APC" in both.
std::string DisplayName(Faction faction, std::string_view id, UiLocale locale) {
    if (faction == Faction::Syndicate && locale == UiLocale::Ro) {
        if (const UnitTuning* unit = TuningOf(SyndicateUnits, id)) {
            return std::string(unit->Romanian);
        }
        if (const BuildingTuning* building = TuningOf(SyndicateBuildings, id)) {
            return std::string(building->Romanian);
        }
    }
    // Units are asked before buildings, so an id found in both tables would get the unit's name.
    if (const UnitDefinition* unit = TryUnit(faction, id)) {
        return unit->DisplayName;
    }
    const BuildingDefinition* building = TryBuilding(faction, id);
    return building ? building->DisplayName : std::string(id);
}

std::string_view FactionName(Faction faction, UiLocale locale) {
    if (faction == Faction::Syndicate) {
        return locale == UiLocale::Ro ? "Coaliția Scorpionului" : "Scorpion Coalition";
    }
    return locale == UiLocale::Ro ? "Comandamentul Atlantic" : "Atlantic Command";
}

}  // namespace Ordovan::FactionDefinitions
