#pragma once

// What one unit has been told to do: a task, and where that takes it now.
//
//     book.Give(tank, {Task::Move{place}, place});
//     if (const auto* attack = order.As<Task::Attack>()) ...

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

class Bridge;
class Company;
struct GarrisonStructure;
struct UnitOrder;

namespace Task {

struct Move {
    /// What the player is shown as its goal. The order's own keeps clear of everything that stands there, also of what
    /// they can't see.
    WorldPosition Shown{};
    /// The unit drives backwards.
    bool Reverse = false;
    /// What an engineer does when he sees that the building is gone for which he is sent; null for who is to be there
    /// in any case.
    std::shared_ptr<const UnitOrder> IfGone{};
    /// It is sent to this depot, or to another one if that is lost, and goes on as good as new.
    std::optional<EntityKey> Depot{};
    /// A medic or repair vehicle is sent to them, wherever they go, until they are as good as new.
    std::optional<EntityKey> Patient{};
    /// Who goes the same way, though nobody waits for them.
    std::shared_ptr<const Rules::Company> Group{};
};
/// Goes there, and fights whoever it meets.
struct AttackMove {
    /// As with Move.
    WorldPosition Shown{};
};
struct Attack {
    EntityKey Target;
    /// Where its side last saw the target, until the unit has set out to look there.
    std::optional<WorldPosition> LastSeen{};
    /// Where the unit was when it chose the target itself, or fired back: it doesn't go far from there. None for a
    /// target that somebody has ordered.
    std::optional<WorldPosition> Post{};
    /// Where it goes to help somebody, also when it comes too late.
    std::optional<WorldPosition> Scene{};
    /// Where the target was when the unit was told to attack it, if it can only run after it: it doesn't follow it far
    /// from there.
    std::optional<WorldPosition> FoundAt{};
    /// The unit shoots the target down since that shuts off where it is to go.
    bool OpensWay = false;

    bool IsAutomatic() const { return Post.has_value(); }
};
/// Stays behind those who fight, so that it can look after them.
struct Escort {
    std::shared_ptr<const Rules::Company> Company;
    /// Where the unit goes back to when they are dead.
    WorldPosition Start{};
    /// As with Move.
    WorldPosition Shown{};
};
/// Back to where the unit stood before it went after an enemy. Never shown to the player.
struct GoBack {
    /// Until when the unit stays where it has fought, in seconds of the match clock; none for who hasn't.
    std::optional<double> StaysUntil{};
};
/// There without a fight: an aircraft home from an attack, troops apart from each other. Whatever the unit is told next
/// takes the place of that.
struct GetAway {};
/// Out of the reach of an enemy whom the unit can't fight, until it can go back. Never shown to the player.
struct TakeCover {
    EntityKey From;
    /// Where the unit belongs.
    WorldPosition Post{};
    /// In seconds of the match clock.
    double Until = 0;
};
/// On the way for what the unit does without being told: a harvester between crystal and refinery, a medic to who is
/// hurt. Never shown to the player.
struct Work {};
/// Infantry gets into a transport.
struct Board {
    EntityKey Transport;
    /// What the transport is to do, in turn, if the unit has got out to help with it: it gets back in when nobody is
    /// left to fight, or goes on with this when the transport is lost.
    std::shared_ptr<const std::vector<UnitOrder>> Fight{};
};
/// An engineer takes a building over, or a carrier brings one there.
struct Capture {
    EntityKey Building;
    /// Who owned the building when the order was given.
    std::int64_t Owner = 0;
    WorldPosition Place{};
    /// What the unit does when the building is gone: it goes back, or on with its army.
    std::shared_ptr<const UnitOrder> IfGone{};
    /// Whom the carrier has let out for it.
    std::optional<EntityKey> Engineer{};
};
/// Infantry moves into a building of the landscape.
struct Garrison {
    GarrisonStructure* Structure;
    /// Until when a unit that has more to do waits for an engineer before it gives the ruin up, in seconds of the match
    /// clock.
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
/// An engineer makes a wreck drive again.
struct Reclaim {
    std::int64_t Wreck = 0;
};
/// Stays at the depot or hospital until it is as good as new, before it goes on.
struct GetRepaired {
    /// Not a hospital: it looks for another one if that is lost.
    bool AtDepot = false;
    /// Where the hospital helps: others who are there, too, may keep the unit too far away at first.
    WorldPosition Place{};
};
/// Stays as long as somebody there needs its help, before it goes on.
struct HelpOthers {};
/// Stays until its side has taken the control point there, before it goes on.
struct TakePoint {
    WorldPosition Place;
    /// Until when the unit waits for comrades who are nearer to it, in seconds of the match clock.
    double Until = 0;
};
/// Something that is done in a moment, by another rule, as soon as the unit is there. The unit may be used up by it.
struct Deed {
    std::function<void()> Do;
    /// The unit settles down with it.
    bool IsLast = false;
};

}  // namespace Task

using UnitTask = std::variant<Task::Move, Task::AttackMove, Task::Attack, Task::Escort, Task::GoBack, Task::TakeCover,
                              Task::Work, Task::Board, Task::Capture, Task::Garrison, Task::RepairStructure,
                              Task::AttackBridge, Task::RepairBridge, Task::Reclaim, Task::GetRepaired, Task::TakePoint,
                              Task::Deed, Task::GetAway, Task::HelpOthers>;

struct UnitOrder {
    UnitTask Task{};
    /// Where the unit is going now; none while it has no need to move, such as an attacker in range.
    std::optional<WorldPosition> TargetPos{};
    /// The middle of the formation that it belongs to: the whole group then shares one search for a way.
    std::optional<WorldPosition> SharedGoal{};
    /// Whom the unit is on the march with; none for who goes alone.
    std::shared_ptr<Rules::Company> Company{};
    /// The unit is sent for what stands here, though its side may not see it yet: as soon as it does, fighters attack
    /// it, and engineers take it over.
    std::optional<WorldPosition> BuildingAt{};

    /// The unit fights whom it meets, and then goes on.
    bool LeavesRoomForFights() const {
        const auto* board = As<Task::Board>();
        return As<Task::AttackMove>() || As<Task::GoBack>() || As<Task::TakeCover>() || As<Task::GetRepaired>() ||
               As<Task::TakePoint>() || (board && board->Fight);
    }

    /// The unit fights somebody whom it has chosen itself.
    bool IsOwnFight() const {
        const auto* attack = As<Task::Attack>();
        return attack && attack->IsAutomatic();
    }

    /// Where the unit is to be in the end; none while it has no need to move.
    std::optional<WorldPosition> Goal() const {
        const auto* escort = As<Task::Escort>();
        return escort ? std::optional(escort->Shown) : TargetPos;
    }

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
