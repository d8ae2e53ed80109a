/*
 * Pairs names with the functions that build their models and gives the table out as a span.
 * Functions without parameters go through Made, while Unknown takes the int itself and stands in
 * the table directly. Name and function may differ, as with Humvee and Buggy, so renaming a
 * function leaves its key alone.
 */
#include "Content/Army/Aircraft.h"
#include "Content/Army/Infantry.h"
#include "Content/Army/Vehicles.h"
#include "Content/ModelLibrary.h"
#include "Content/Paints.h"

namespace Ordovan::Content {

namespace {

/// For what the game has no model of: a crate in the colour of its owner.
std::vector<ModelPart> Unknown(int) {
    ModelBuilder crate;
    crate.Begin("Body");
    crate.Box(Timber, {2.2f, 1.8f, 2.2f}, {0, 0.9f, 0});
    crate.Box(TeamPaint, {2.3f, 0.5f, 2.3f}, {0, 0.9f, 0});
    return crate.Take();
}

constexpr ModelRecipe Recipes[] = {
    {"Minigunner", Made<Minigunner>},
    {"RocketSoldier", Made<RocketSoldier>},
    {"Grenadier", Made<Grenadier>},
    {"Flamethrower", Made<Flamethrower>},
    {"Sniper", Made<Sniper>},
    {"Medic", Made<Medic>},
    {"Engineer", Made<Engineer>},
    {"AttackDog", Made<AttackDog>},

    {"Humvee", Made<Buggy>},
    {"MediumTank", Made<MediumTank>},
    {"HeavyTank", Made<HeavyTank>},
    {"DecoyBadge", Made<DecoyBadge>},
    {"Artillery", Made<Artillery>},
    {"AntiAir", Made<AntiAir>},
    {"APC", Made<TroopCarrier>},
    {"SupplyTruck", Made<SupplyTruck>},
    {"SupplyStand", Made<SupplyStand>},
    {"RepairVehicle", Made<RepairVehicle>},
    {"MCV", Made<ConstructionVehicle>},
    {"Harvester", Made<Harvester>},

    {"Fighter", Made<Fighter>},
    {"Gunship", Made<Gunship>},
    {"Bomber", Made<Bomber>},
    {"Missile", Made<Missile>},
    {"Parachute", Made<Parachute>},

    {"Unknown", Unknown},
};

}  // namespace

// The table is a constant that lives as long as the program, so the span stays valid.
std::span<const ModelRecipe> ArmyRecipes() {
    return Recipes;
}

}  // namespace Ordovan::Content
