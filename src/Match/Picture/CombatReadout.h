#pragma once

#include <cstdint>
#include <optional>

#include "Match/Entities/Entity.h"
#include "Match/Picture/DamageCause.h"

namespace Ordovan::Match {

enum class CombatReadoutKind : std::int32_t { Shot, Hit, Destroyed };
constexpr CombatReadoutKind LastOf(CombatReadoutKind) {
    return CombatReadoutKind::Destroyed;
}

/// One thing that happened in a fight, for those who show or announce it.
struct CombatReadout {
    CombatReadoutKind Kind{};
    EntityKey Attacker{};
    EntityKey Target{};
    /// Where the shot left.
    WorldPosition Origin{};
    /// Where it lands.
    WorldPosition Position{};
    DamageCause Cause = DamageCause::None;
    double Damage = 0;
    /// When a bomb that still falls will land, in seconds of the match clock.
    std::optional<double> ImpactAt{};
    /// Who owned what was hit or lost, and learns of it in any case; 0 for shots.
    std::int64_t TargetOwner = 0;

    bool operator==(const CombatReadout&) const = default;
};

}  // namespace Ordovan::Match
