#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>

#include "Core/Match/Entity.h"

namespace Ordovan::Core {
class Bridge;
struct GarrisonStructure;
}  // namespace Ordovan::Core

namespace Ordovan::Core {

enum class UnitOrderKind : std::int32_t {
    Move,
    /// Goes there, and fights whoever it meets.
    AttackMove,
    Attack,
    /// A move that the rules ask for, such as a harvester's. Never shown to the player.
    HarvestAuto,
    /// Infantry boards a transport.
    Load,
    /// An engineer takes a building over.
    Capture,
    /// Infantry moves into a building of the landscape.
    Garrison,
    RepairStructure,
    /// At a bridge.
    AttackStructure,
    RepairBridge
};

/// What one unit has been told to do.
struct UnitOrder {
    static constexpr std::size_t MaxQueuedWaypoints = 16;

    UnitOrderKind Kind{};
    /// Where it is going now. None while it has no need to move, such as an attacker in range.
    std::optional<WorldPosition> TargetPos{};
    /// The middle of the formation that it belongs to: the whole group then shares one search for a way.
    std::optional<WorldPosition> SharedGoal{};
    /// Whom it attacks, what it captures or boards.
    std::optional<EntityKey> Target{};
    /// Whose the building was when it was to be captured.
    std::int64_t TargetOwner = 0;
    /// It chose the target itself, or fires back.
    bool Automatic = false;
    /// Where the attack-move goes on that this attack has interrupted.
    std::optional<WorldPosition> ResumePos{};
    /// Drives backwards.
    bool Reverse = false;
    /// Where a Move leads after TargetPos.
    std::deque<WorldPosition> Waypoints{};
    /// What it enters or repairs.
    GarrisonStructure* Structure = nullptr;
    /// Which it attacks or repairs.
    Core::Bridge* Bridge = nullptr;
    /// How long it waits for an engineer before it gives the ruin up. On the match clock.
    std::optional<double> WaitUntil{};
};

}  // namespace Ordovan::Core
