/*
 * Pairs the name of each building, flag and crate with the function that builds its model, and
 * hands the table out as a span.
 */
#include "Content/Buildings/Buildings.h"
#include "Content/ModelLibrary.h"

namespace Ordovan::Content {

namespace {

// The names are given by hand and need not match the functions: VadezeziSilo, WarFactory and
// AATower are built by functions of other names.
constexpr ModelRecipe Recipes[] = {
    {"ConstructionYard", Made<ConstructionYard>},
    {"PowerPlant", Made<PowerPlant>},
    {"Refinery", Made<Refinery>},
    {"VadezeziSilo", Made<CrystalSilo>},
    {"Barracks", Made<Barracks>},
    {"WarFactory", Made<VehicleFactory>},
    {"CommunicationsCenter", Made<CommunicationsCenter>},
    {"Airfield", Made<Airfield>},
    {"ServiceDepot", Made<ServiceDepot>},
    {"NuclearSilo", Made<NuclearSilo>},
    {"GuardTower", Made<GuardTower>},
    {"AntiTankBunker", Made<AntiTankBunker>},
    {"AATower", Made<AntiAirTower>},
    {"Wall", Made<Wall>},
    {"Mine", Made<Mine>},
    {"OilDerrick", Made<OilDerrick>},
    {"RadioTower", Made<RadioTower>},
    {"FuelDepot", Made<FuelDepot>},
    {"FieldHospital", Made<FieldHospital>},
    {"Flag", Made<Flag>},
    {"BaseFlag", Made<BaseFlag>},
    {"CreditsCrate", Made<CreditsCrate>},
    {"RepairCrate", Made<RepairCrate>},
    {"TrainingBeacon", Made<TrainingBeacon>},
};

}  // namespace

std::span<const ModelRecipe> BuildingRecipes() {
    // The span owns nothing; it stays valid because the table lives as long as the program.
    return Recipes;
}

}  // namespace Ordovan::Content
