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
constexpr double PartySeconds = 90;

bool ShootsFar(const EntityState& unit) {
    const UnitDefinition& definition = UnitDefinitions::Get(unit.DefinitionId);
    return definition.Range >= LeastRange && !definition.IsAir && !definition.HuntsAircraft;
}

}  // namespace

void Demolition::Tick(const AiBlackboard& board, std::vector<EntityState>& units) {
    if (board.GuardedDerrick) {
        target_ = board.GuardedDerrick;
        soldiers_.clear();
    }
    const auto target = target_ ? board.World.State().TryGetLiving(*target_) : std::nullopt;
    if (!target || !board.World.IsHostile(*target) || board.Crowd) {
        soldiers_.clear();
        return;
    }
    if (soldiers_.empty()) {
        Choose(units);
        endsAt_ = board.Now + PartySeconds;
    }
    const auto others = std::ranges::stable_partition(
        units, [&](const EntityState& unit) { return std::ranges::find(soldiers_, unit.Key) == soldiers_.end(); });
    const std::vector<EntityState> party(others.begin(), others.end());
    units.erase(others.begin(), others.end());
    if (party.empty() || board.Now >= endsAt_) {
        // Whoever guards it would get the next ones, too; or no way leads there.
        target_.reset();
    } else if (board.Now >= nextOrderAt_) {
        nextOrderAt_ = board.Now + OrderSeconds;
        if (board.EnemyStrengthAt(target->Position) > 0) {
            // Dogs would bite whoever shoots at the derrick.
            board.Orders.Send(CommandKind::AttackMove, party, target->Position);
        } else if (board.World.IsInSight(*target)) {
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
