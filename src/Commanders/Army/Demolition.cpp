#include "Commanders/Army/Demolition.h"

#include <algorithm>

#include "Match/Entities/IdsOf.h"

namespace Ordovan::Commanders {
namespace {

constexpr std::size_t PartySize = 5;
/// With fewer at home, nobody leaves.
constexpr std::size_t LeastAtHome = 8;
/// From there, no mine beside the derrick reaches them.
constexpr double LeastRange = 20;
/// From there, they see it.
constexpr double LookDistance = 45;
constexpr double OrderSeconds = 6;

bool ShootsFar(const EntityState& unit) {
    const UnitDefinition& definition = UnitDefinitions::Get(unit.DefinitionId);
    return definition.Range >= LeastRange && !definition.IsAir && !definition.HuntsAircraft;
}

}  // namespace

void Demolition::Tick(AiBlackboard& board, std::vector<EntityState>& units) {
    const auto target = board.GuardedDerrick ? board.World.State().TryGetLiving(*board.GuardedDerrick) : std::nullopt;
    if (!target || !board.World.IsHostile(*target) || board.Crowd) {
        target_.reset();
        return;
    }
    if (target_ != target->Key) {
        Choose(units);
        target_ = target->Key;
    }
    const auto others = std::ranges::stable_partition(
        units, [&](const EntityState& unit) { return std::ranges::find(soldiers_, unit.Key) == soldiers_.end(); });
    const std::vector<EntityState> party(others.begin(), others.end());
    units.erase(others.begin(), others.end());
    if (party.empty()) {
        // Whoever guards it would get the next ones, too.
        board.GuardedDerrick.reset();
    } else if (board.Now >= nextOrderAt_) {
        nextOrderAt_ = board.Now + OrderSeconds;
        if (board.World.IsInSight(*target)) {
            board.Orders.Submit(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(soldiers_), target->Key});
        } else {
            const auto home = GroundVector::Between(target->Position, *board.Base).AtMost(LookDistance);
            board.Orders.Send(CommandKind::AttackMove, party, home.From(target->Position));
        }
    }
}

void Demolition::Choose(const std::vector<EntityState>& units) {
    soldiers_.clear();
    for (const EntityState& unit : units) {
        if (units.size() >= LeastAtHome + PartySize && soldiers_.size() < PartySize && ShootsFar(unit)) {
            soldiers_.push_back(unit.Key);
        }
    }
}

}  // namespace Ordovan::Commanders
