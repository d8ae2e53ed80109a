#pragma once

#include "Content/Model.h"

namespace Ordovan::Content {

// What is built, its front toward -z. Parts that move have these names: "Turret" and "Barrel" aim, "Dish" and "Crane"
// turn, "PumpArm" rocks.

std::vector<ModelPart> ConstructionYard();
std::vector<ModelPart> PowerPlant();
std::vector<ModelPart> Refinery();
std::vector<ModelPart> CrystalSilo();
std::vector<ModelPart> OilDerrick();

// What both sides fight for, and what lies about.
std::vector<ModelPart> RadioTower();
std::vector<ModelPart> FuelDepot();
std::vector<ModelPart> FieldHospital();
/// Its banner around the origin.
std::vector<ModelPart> Flag();
/// On a pole, to stand at the corner of a base.
std::vector<ModelPart> BaseFlag();
std::vector<ModelPart> CreditsCrate();
std::vector<ModelPart> TrainingBeacon();
std::vector<ModelPart> RepairCrate();

std::vector<ModelPart> Barracks();
std::vector<ModelPart> VehicleFactory();
std::vector<ModelPart> Airfield();
std::vector<ModelPart> ServiceDepot();
std::vector<ModelPart> CommunicationsCenter();
std::vector<ModelPart> NuclearSilo();

std::vector<ModelPart> GuardTower();
std::vector<ModelPart> AntiTankBunker();
std::vector<ModelPart> AntiAirTower();
std::vector<ModelPart> Wall();
std::vector<ModelPart> Mine();

}  // namespace Ordovan::Content
