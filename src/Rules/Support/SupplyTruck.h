#pragma once

#include <limits>
#include <map>
#include <optional>

#include "Match/Entities/SupplyConfig.h"
#include "Match/Picture/SupplyTruckSnapshot.h"

namespace Ordovan::Rules {

using namespace Match;

/// What the match keeps of one truck besides its entity. A new one is full and mobile.
struct SupplyTruck {
    SupplyDeployState State = SupplyDeployState::Mobile;
    double TransitionEndsAt = 0;
    double Pool = SupplyConfig::MaxPool;
    int Cargo = 0;
    std::optional<double> ChargeEndsAt{};
    /// When the truck was last hit, or paid for a shot, in seconds of the match clock.
    double LastCombatAt = -std::numeric_limits<double>::infinity();
    /// The truck's hit points as the last tick left them.
    double HitPoints = 0;

    bool IsDeployed() const { return State == SupplyDeployState::Deployed; }
    bool IsInTransition() const { return !IsDeployed() && State != SupplyDeployState::Mobile; }
    /// Whether another decoy fits in.
    bool HasRoom() const { return Cargo + (ChargeEndsAt ? 1 : 0) < SupplyConfig::CargoSlots; }
    double Radius() const { return IsDeployed() ? SupplyConfig::DeployedRadius : SupplyConfig::MobileRadius; }
    double FireRate() const { return IsDeployed() ? SupplyConfig::DeployedFireRate : SupplyConfig::MobileFireRate; }
};

/// All trucks in the order in which they help: of two equally good ones, the older.
using SupplyTrucks = std::map<EntityKey, SupplyTruck>;

}  // namespace Ordovan::Rules
