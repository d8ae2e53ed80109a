#pragma once

#include <cstdint>
#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

/// Only a mobile truck can drive, and only a deployed one has its full effect.
enum class SupplyDeployState : std::uint8_t { Mobile, Deploying, Deployed, Undeploying };
constexpr SupplyDeployState LastOf(SupplyDeployState) {
    return SupplyDeployState::Undeploying;
}

/// Times on the match clock.
struct SupplyTruckSnapshot {
    EntityKey Truck;
    std::int64_t Owner = 0;
    SupplyDeployState State{};
    double TransitionEndsAt = 0;
    /// What is left of its supplies, up to 1000.
    double Pool = 0;
    /// Decoys on board.
    int Cargo = 0;
    /// When the next decoy is on board; none while none is being loaded.
    std::optional<double> ChargeEndsAt{};
    /// World units that its effect reaches.
    double Radius = 0;

    bool operator==(const SupplyTruckSnapshot&) const = default;
};

}  // namespace Ordovan::Match
