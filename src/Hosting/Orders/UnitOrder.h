#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>

#include "Core/Match/Entity.h"

namespace Ordovan::Hosting {

using namespace Core;

enum class UnitOrderKind : std::int32_t {
    Move,
    /// Goes there, and fights whoever it meets.
    AttackMove,
    Attack,
    /// A move that the rules ask for, such as a harvester's. Never shown to the player.
    HarvestAuto
};

/// What one unit has been told to do.
struct UnitOrder {
    static constexpr std::size_t MaxQueuedWaypoints = 16;

    UnitOrderKind Kind{};
    /// Where it is going now. None while it has no need to move, such as an attacker in range.
    std::optional<WorldPosition> TargetPos{};
    /// The middle of the formation that it belongs to: the whole group then shares one search for a way.
    std::optional<WorldPosition> SharedGoal{};
    /// Whom it attacks.
    std::optional<EntityKey> Target{};
    /// It chose the target itself, or fires back.
    bool Automatic = false;
    /// Where the attack-move goes on that this attack has interrupted.
    std::optional<WorldPosition> ResumePos{};
    /// Drives backwards.
    bool Reverse = false;
    /// Where a Move leads after TargetPos.
    std::deque<WorldPosition> Waypoints{};
};

}  // namespace Ordovan::Hosting
