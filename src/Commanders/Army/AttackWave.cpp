#include "Commanders/Army/AttackWave.h"

#include <algorithm>
#include <numbers>

#include "Base/Trigonometry.h"

namespace Ordovan::Commanders {
namespace {

/// From the enemy to the place where a wave gathers: out of reach of the enemy's defences, near enough to arrive
/// together.
constexpr double GatheringDistance = 150;
/// Between the straight road and one from the side.
constexpr double SideAngle = std::numbers::pi / 3;
constexpr double MapMargin = 40;

/// So near to the place where they gather, units are there.
constexpr double GatheringRadius = 45;
constexpr double GatheringShare = 0.7;
constexpr double GatheringSeconds = 75;
/// Between two orders to the same units, so that they can fight in the meantime.
constexpr double OrderSeconds = 12;

constexpr double RaidSeconds = 12;
/// Nobody fights on against so many times their own strength.
constexpr double HopelessOdds = 2.5;

WorldPosition GatheringPlace(const AiBlackboard& board, Approach approach) {
    const WorldPosition& home = *board.Base;
    const WorldPosition enemy = board.World.EnemyBase().value_or(home);
    const double turn = approach == Approach::Straight ? 0 : approach == Approach::Left ? SideAngle : -SideAngle;
    const double angle = Atan2(home.Z - enemy.Z, home.X - enemy.X) + turn;
    const double distance = std::min(GatheringDistance, GroundDistance(home, enemy) / 2);
    const MatchState& state = board.World.State();
    return {Clamp(enemy.X + distance * Cos(angle), MapMargin, state.MapWidth() - MapMargin), 0,
            Clamp(enemy.Z + distance * Sin(angle), MapMargin, state.MapHeight() - MapMargin)};
}

bool HasBuildingAt(const AiBlackboard& board, const WorldPosition& place) {
    return std::ranges::any_of(board.Buildings, [&](const BuildingSnapshot& building) {
        const auto entity = board.World.State().TryGetLiving(building.Key);
        return entity && entity->Position == place && board.World.IsHostile(*entity);
    });
}

WorldPosition MiddleOf(const std::vector<EntityState>& units) {
    WorldPosition middle;
    for (const EntityState& unit : units) {
        middle.X += unit.Position.X / static_cast<double>(units.size());
        middle.Z += unit.Position.Z / static_cast<double>(units.size());
    }
    return middle;
}

}  // namespace

AttackWave::AttackWave(const AiBlackboard& board, const std::vector<EntityState>& units, Approach approach,
                       Purpose purpose)
    : purpose_(purpose), gatheringPlace_(GatheringPlace(board, approach)), attacksBy_(board.Now + GatheringSeconds) {
    std::ranges::transform(units, std::back_inserter(units_), [](const EntityState& unit) { return unit.Key.Id; });
}

bool AttackWave::Has(const EntityState& unit) const {
    return std::ranges::find(units_, unit.Key.Id) != units_.end();
}

bool AttackWave::Tick(AiBlackboard& board) {
    std::vector<EntityState> units;
    std::ranges::copy_if(board.Fighters, std::back_inserter(units), [&](const EntityState& unit) { return Has(unit); });
    if (units.empty()) {
        return false;
    }
    if (board.Base && ShouldGoHome(board, units)) {
        board.Orders.Send(CommandKind::Move, units, *board.Base);
        return false;
    }
    if (!attackedAt_ && HasGathered(units, board.Now)) {
        attackedAt_ = board.Now;
        nextOrderAt_ = board.Now;
    }
    const auto target = attackedAt_ ? Target(board, units) : gatheringPlace_;
    if (target && board.Now >= nextOrderAt_ && board.Orders.Send(CommandKind::AttackMove, units, *target)) {
        nextOrderAt_ = board.Now + OrderSeconds;
    }
    return true;
}

std::optional<WorldPosition> AttackWave::Target(const AiBlackboard& board, const std::vector<EntityState>& units) {
    const auto base = board.World.EnemyBase();
    const WorldPosition here = MiddleOf(units);
    if (base && GroundDistance(here, *base) < GatheringRadius && !HasBuildingAt(board, *base)) {
        deserted_ = base;
    }
    if (!base || deserted_ != base) {
        return base;
    }
    const double side = board.World.State().MapWidth() / 4;
    const auto place = [&] {
        const int n = looked_ * 7 % 16;
        return WorldPosition{(n % 4 + 0.5) * side, 0, (n / 4 + 0.5) * side};
    };
    if (board.Now >= lookUntil_ || GroundDistance(here, place()) < GatheringRadius) {
        ++looked_;
        lookUntil_ = board.Now + 60;
        nextOrderAt_ = board.Now;
    }
    return place();
}

bool AttackWave::HasGathered(const std::vector<EntityState>& units, double now) const {
    const auto arrived = std::ranges::count_if(units, [&](const EntityState& unit) {
        return GroundDistance(unit.Position, gatheringPlace_) <= GatheringRadius;
    });
    return now >= attacksBy_ || static_cast<double>(arrived) >= GatheringShare * static_cast<double>(units.size());
}

bool AttackWave::ShouldGoHome(const AiBlackboard& board, const std::vector<EntityState>& units) const {
    const double seconds = purpose_ == Purpose::Raid ? RaidSeconds : board.Habits().AttackSeconds;
    const bool isOver = attackedAt_ && board.Now >= *attackedAt_ + seconds;
    return isOver || board.EnemyStrengthAt(MiddleOf(units)) > HopelessOdds * AiBlackboard::StrengthOf(units);
}

}  // namespace Ordovan::Commanders
