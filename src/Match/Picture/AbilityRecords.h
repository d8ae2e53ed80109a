#pragma once

// What the superweapons and the airdrop tell about themselves.

#include <cstdint>
#include <optional>
#include <string>

#include "Match/Commands/Commands.h"

namespace Ordovan::Match {

/// What happens with a strike. The battlefield, its noise and headquarters each know what they make of it.
enum class StrikeEvent : std::int32_t { IonBeacon, IonStrike, NukeLaunch, Nuke, AirdropDrop, AirdropLanded };
constexpr StrikeEvent LastOf(StrikeEvent) {
    return StrikeEvent::AirdropLanded;
}

/// A strike or an airdrop on its way. `Kind` is IonStrike or Airdrop.
struct AbilityReadout {
    CommandKind Kind{};
    std::int64_t Owner = 0;
    WorldPosition Position{};
    double StartedAt = 0;
    double ImpactAt = 0;
    StrikeEvent Event{};
    std::optional<WorldPosition> LaunchOrigin{};
    /// Whose soldiers land.
    Ordovan::Faction Faction{};

    bool operator==(const AbilityReadout&) const = default;
};

/// Whether a player could launch it now, and if not, why.
struct AbilitySnapshot {
    std::int64_t Owner = 0;
    CommandKind Kind{};
    /// "ion", "nuke" or "airdrop".
    std::string Ability{};
    double ReadyAt = 0;
    bool Available = false;
    SafeRefusal Reason = SafeRefusal::None;
    bool Initialized = false;
    bool Unlocked = false;

    bool operator==(const AbilitySnapshot&) const = default;
};

}  // namespace Ordovan::Match
