/*
 * Declares one builder function for each Syndicate model. All of them take nothing and return
 * their parts by value, and this common signature lets the table in Recipes.cpp name them as
 * arguments of Made. A new model therefore needs a declaration here, a definition and an entry
 * there.
 */
#pragma once

#include "Content/Model.h"

namespace Ordovan::Content {

// What the Syndicate has in place of the first faction's models. Parts that move have the same names there: see
// Army/Infantry.h, Army/Vehicles.h, Army/Aircraft.h and Buildings/Buildings.h.

std::vector<ModelPart> StrikeTrooper();
std::vector<ModelPart> RocketTrooper();
std::vector<ModelPart> DemolitionSapper();
std::vector<ModelPart> Scorcher();
std::vector<ModelPart> CovertAssassin();
std::vector<ModelPart> FieldHealer();
std::vector<ModelPart> Saboteur();
std::vector<ModelPart> AttackHound();

std::vector<ModelPart> Raider();
// Stands on tracks behind and on a wheel axle in front, so it has a "WheelFront" part besides
// hull, turret and barrel.
std::vector<ModelPart> SkirmishTank();
std::vector<ModelPart> BreacherTank();
std::vector<ModelPart> RocketPodTruck();
std::vector<ModelPart> MissileCarrier();
std::vector<ModelPart> AssaultCarrier();
std::vector<ModelPart> LogisticsTanker();
std::vector<ModelPart> FieldMechanic();
std::vector<ModelPart> FieldHeadquarters();
std::vector<ModelPart> ScavengerRig();

std::vector<ModelPart> DeltaStriker();
std::vector<ModelPart> StingGunship();
std::vector<ModelPart> AttackDrone();

// The order here differs from that of the recipes, which is harmless because the table refers to
// each function by name.
std::vector<ModelPart> CommandBunker();
std::vector<ModelPart> BioFuelGenerator();
std::vector<ModelPart> SmugglerRefinery();
std::vector<ModelPart> CrystalCache();
std::vector<ModelPart> OilPump();
std::vector<ModelPart> RecruitCamp();
std::vector<ModelPart> ModWorkshop();
std::vector<ModelPart> Airstrip();
std::vector<ModelPart> ChopShop();
std::vector<ModelPart> RadioOutpost();
std::vector<ModelPart> MissileLauncher();
std::vector<ModelPart> SniperNest();
std::vector<ModelPart> CamouflagedBunker();
std::vector<ModelPart> FlakEmplacement();
std::vector<ModelPart> SpikedWall();
std::vector<ModelPart> ScrapMine();

}  // namespace Ordovan::Content
