#pragma once

#include "Content/Model.h"

namespace Ordovan::Content {

// What drives. Parts that move have these names: "Turret" and "Barrel" aim, "Wheel..." rolls, "LeftTread" and
// "RightTread" run along the tracks, "Drill" cuts crystal.

/// The cleats of a track look the same again after so many units.
inline constexpr float TreadStep = 0.6f;

std::vector<ModelPart> Buggy();
std::vector<ModelPart> MediumTank();
std::vector<ModelPart> HeavyTank();
/// Tells players which of their tanks is none: flat letters that look toward -z.
std::vector<ModelPart> DecoyBadge();
std::vector<ModelPart> Artillery();
std::vector<ModelPart> AntiAir();
std::vector<ModelPart> TroopCarrier();
std::vector<ModelPart> SupplyTruck();
/// What a deployed supply truck stands on, and the lamp that tells it.
std::vector<ModelPart> SupplyStand();
std::vector<ModelPart> RepairVehicle();
std::vector<ModelPart> ConstructionVehicle();
std::vector<ModelPart> Harvester();

}  // namespace Ordovan::Content
