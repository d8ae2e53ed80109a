#pragma once

// What one unit has been told to do: a task, and where that takes it now.
//
//     book.Give(tank, {Task::Move{place}, place});
//     if (const auto* attack = order.As<Task::Attack>()) ...

#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>
#include <variant>

#include "Match/Entities/Entity.h"
#include "Match/Picture/ViewLimits.h"

namespace Ordovan::Rules {

using namespace Match;

class Bridge;
struct GarrisonStructure;

/// Where a player has sent a unit.
struct Destination {
    /// Where it has room.
    WorldPosition Goal;
    /// What its player is shown. The goal keeps clear of everything that stands there, also of what they can't see.
    WorldPosition Shown;
};

namespace Task {

struct Move {
    static constexpr std::size_t MaxWaypoints = ViewLimits::Waypoints;

    /// See Destination.
    WorldPosition Shown{};
    /// The unit drives backwards.
    bool Reverse = false;
    /// Where the unit goes after that.
    std::deque<Destination> Waypoints{};
    /// An engineer on the attack takes over what stands here, as soon as he sees it.
    std::optional<WorldPosition> CaptureAt{};
};
/// Goes there, and fights whoever it meets.
struct AttackMove {
    /// See Destination.
    WorldPosition Shown{};
    /// Whom it has been told to attack, but doesn't see or can't get to. Until it does, it leaves everybody else alone
    /// who can't shoot back.
    std::optional<EntityKey> Sought{};
    /// Until when it waits for them where they were seen, in seconds of the match clock.
    std::optional<double> WaitUntil{};
};
struct Attack {
    EntityKey Target;
    /// The unit chose the target itself, or fires back.
    bool Automatic = false;
    /// Where the attack-move goes on that this attack has interrupted.
    std::optional<WorldPosition> ResumePos{};
    AttackMove Interrupted{};
    /// Whom it shoots before it goes on with a building or harvester that it chose: they are in its reach, and can
    /// shoot back.
    std::optional<EntityKey> Intruder{};

    const EntityKey& ShootsAt() const { return Intruder ? *Intruder : Target; }
};
/// A move that the rules ask for, such as a harvester's. Never shown to the player.
struct HarvestAuto {};
/// Infantry gets into a transport.
struct Board {
    EntityKey Transport;
};
/// An engineer takes a building over.
struct Capture {
    EntityKey Building;
    /// Who owned the building when the order was given.
    std::int64_t Owner = 0;
};
/// Infantry moves into a building of the landscape.
struct Garrison {
    GarrisonStructure* Structure;
    /// Until when the unit waits for an engineer before it gives the ruin up, in seconds of the match clock.
    std::optional<double> WaitUntil{};
};
struct RepairStructure {
    GarrisonStructure* Structure;
};
struct AttackBridge {
    Rules::Bridge* Bridge;
};
struct RepairBridge {
    Rules::Bridge* Bridge;
};

}  // namespace Task

using UnitTask = std::variant<Task::Move, Task::AttackMove, Task::Attack, Task::HarvestAuto, Task::Board, Task::Capture,
                              Task::Garrison, Task::RepairStructure, Task::AttackBridge, Task::RepairBridge>;

struct UnitOrder {
    UnitTask Task{};
    /// Where the unit is going now; none while it has no need to move, such as an attacker in range.
    std::optional<WorldPosition> TargetPos{};
    /// The middle of the formation that it belongs to: the whole group then shares one search for a way.
    std::optional<WorldPosition> SharedGoal{};

    /// The task if it is of this kind, else null.
    template <typename Kind>
    const Kind* As() const {
        return std::get_if<Kind>(&Task);
    }
    template <typename Kind>
    Kind* As() {
        return std::get_if<Kind>(&Task);
    }
};

}  // namespace Ordovan::Rules
