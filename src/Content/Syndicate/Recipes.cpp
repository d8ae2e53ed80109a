/*
 * Maps names that begin with F2_ to the functions that build the Syndicate's models. Each entry
 * pairs a name with the Made instance of one function declared in Syndicate.h, and each of those
 * functions appears here once. Callers get the table as a read-only span.
 */
#include "Content/ModelLibrary.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

namespace {

// No model is built here: the table is constexpr while the builders are ordinary functions, so an
// entry can only refer to one. The name gives the role and not the look, as F2_Bomber leads to
// AttackDrone.
constexpr ModelRecipe Recipes[] = {
    {"F2_Minigunner", Made<StrikeTrooper>},
    {"F2_RocketSoldier", Made<RocketTrooper>},
    {"F2_Grenadier", Made<DemolitionSapper>},
    {"F2_Flamethrower", Made<Scorcher>},
    {"F2_Sniper", Made<CovertAssassin>},
    {"F2_Medic", Made<FieldHealer>},
    {"F2_Engineer", Made<Saboteur>},
    {"F2_AttackDog", Made<AttackHound>},

    {"F2_Humvee", Made<Raider>},
    {"F2_MediumTank", Made<SkirmishTank>},
    {"F2_HeavyTank", Made<BreacherTank>},
    {"F2_Artillery", Made<RocketPodTruck>},
    {"F2_AntiAir", Made<MissileCarrier>},
    {"F2_APC", Made<AssaultCarrier>},
    {"F2_SupplyTruck", Made<LogisticsTanker>},
    {"F2_RepairVehicle", Made<FieldMechanic>},
    {"F2_MCV", Made<FieldHeadquarters>},
    {"F2_Harvester", Made<ScavengerRig>},

    {"F2_Fighter", Made<DeltaStriker>},
    {"F2_Gunship", Made<StingGunship>},
    {"F2_Bomber", Made<AttackDrone>},

    {"F2_ConstructionYard", Made<CommandBunker>},
    {"F2_PowerPlant", Made<BioFuelGenerator>},
    {"F2_Refinery", Made<SmugglerRefinery>},
    {"F2_VadezeziSilo", Made<CrystalCache>},
    {"F2_Barracks", Made<RecruitCamp>},
    {"F2_WarFactory", Made<ModWorkshop>},
    {"F2_CommunicationsCenter", Made<RadioOutpost>},
    {"F2_Airfield", Made<Airstrip>},
    {"F2_ServiceDepot", Made<ChopShop>},
    {"F2_NuclearSilo", Made<MissileLauncher>},
    {"F2_GuardTower", Made<SniperNest>},
    {"F2_AntiTankBunker", Made<CamouflagedBunker>},
    {"F2_AATower", Made<FlakEmplacement>},
    {"F2_Wall", Made<SpikedWall>},
    {"F2_Mine", Made<ScrapMine>},
    {"F2_OilDerrick", Made<OilPump>},
};

}  // namespace

// The span points into a table with static storage, so it stays valid while the program runs and
// nobody has to free it.
std::span<const ModelRecipe> SyndicateRecipes() {
    return Recipes;
}

}  // namespace Ordovan::Content
