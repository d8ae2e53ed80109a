#pragma once

#include <limits>
#include <map>
#include <optional>

#include "Core/Support/SupplyConfig.h"
#include "Core/Support/SupplyTruckSnapshot.h"

namespace Ordovan::Core {

/// What the match keeps of one truck besides its entity. A new one is full and mobile.
struct SupplyTruck {
    SupplyDeployState State = SupplyDeployState::Mobile;
    double TransitionEndsAt = 0;
    double Pool = SupplyConfig::MaxPool;
    int Cargo = 0;
    std::optional<double> ChargeEndsAt{};
    /// When it was last hit, or paid for a shot.
    double LastCombatAt = -std::numeric_limits<double>::infinity();
    /// As the last tick left them.
    double HitPoints = 0;

    bool IsDeployed() const { return State == SupplyDeployState::Deployed; }
    bool IsInTransition() const { return !IsDeployed() && State != SupplyDeployState::Mobile; }
    /// For another decoy.
    bool HasRoom() const { return Cargo + (ChargeEndsAt ? 1 : 0) < SupplyConfig::CargoSlots; }
    double Radius() const { return IsDeployed() ? SupplyConfig::DeployedRadius : SupplyConfig::MobileRadius; }
    double FireRate() const { return IsDeployed() ? SupplyConfig::DeployedFireRate : SupplyConfig::MobileFireRate; }
};

/// In the order in which they help: of two equally good trucks, the older.
using SupplyTrucks = std::map<EntityKey, SupplyTruck>;

}  // namespace Ordovan::Core
