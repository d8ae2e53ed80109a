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
/// From the place where they gather, soldiers need half of that to see the yard.
constexpr double LookSeconds = 30;
/// Nobody fights on against so many times their own strength.
constexpr double HopelessOdds = 2.5;

WorldPosition GatheringPlace(const AiBlackboard& board, Approach approach) {
    const WorldPosition& home = *board.Base;
    const WorldPosition enemy = board.Traces.Base().value_or(home);
    const double turn = approach == Approach::Straight ? 0 : approach == Approach::Left ? SideAngle : -SideAngle;
    const double angle = Atan2(home.Z - enemy.Z, home.X - enemy.X) + turn;
    const double distance = std::min(GatheringDistance, GroundDistance(home, enemy) / 2);
    const MatchState& state = board.World.State();
    return {Clamp(enemy.X + distance * Cos(angle), MapMargin, state.MapWidth() - MapMargin), 0,
            Clamp(enemy.Z + distance * Sin(angle), MapMargin, state.MapHeight() - MapMargin)};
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

std::vector<EntityState> AttackWave::Living(const AiBlackboard& board) const {
    std::vector<EntityState> units;
    std::ranges::copy_if(board.Fighters, std::back_inserter(units), [&](const EntityState& unit) { return Has(unit); });
    return units;
}

bool AttackWave::IsNearerTo(const AiBlackboard& board, const WorldPosition& place) const {
    const std::vector<EntityState> units = Living(board);
    const auto enemy = board.Traces.Base();
    return !units.empty() &&
           (!enemy || GroundDistance(MiddleOf(units), place) < GroundDistance(MiddleOf(units), *enemy));
}

bool AttackWave::Tick(AiBlackboard& board) {
    const std::vector<EntityState> units = Living(board);
    if (units.empty()) {
        return false;
    }
    if (const auto yard = board.MustEnd() ? board.FindYardInSight() : std::nullopt) {
        if (board.Now >= nextOrderAt_ &&
            board.Orders.Submit(CommandKind::AttackTarget, Payload::UnitsTarget{units_, *yard})) {
            nextOrderAt_ = board.Now + OrderSeconds;
        }
        return true;
    }
    if (board.Base && !board.MustEnd() && ShouldGoHome(board, units)) {
        board.Orders.Send(CommandKind::Move, units, *board.Base);
        // Once on its own, a scout would stay and fight.
        return purpose_ == Purpose::Look && !IsNearerTo(board, *board.Base);
    }
    if (!attackedAt_ && HasGathered(units, board.Now)) {
        attackedAt_ = board.Now;
        nextOrderAt_ = board.Now;
    }
    const auto target = attackedAt_ ? board.Traces.Base() : gatheringPlace_;
    if (!target) {
        return false;
    }
    const bool isHurried = purpose_ == Purpose::Look || (board.MustEnd() && attackedAt_);
    const CommandKind march = isHurried ? CommandKind::Move : CommandKind::AttackMove;
    if (board.Now >= nextOrderAt_ && board.Orders.Send(march, units, *target)) {
        nextOrderAt_ = board.Now + OrderSeconds;
    }
    return true;
}

bool AttackWave::HasGathered(const std::vector<EntityState>& units, double now) const {
    const auto arrived = std::ranges::count_if(units, [&](const EntityState& unit) {
        return GroundDistance(unit.Position, gatheringPlace_) <= GatheringRadius;
    });
    return now >= attacksBy_ || static_cast<double>(arrived) >= GatheringShare * static_cast<double>(units.size());
}

bool AttackWave::ShouldGoHome(const AiBlackboard& board, const std::vector<EntityState>& units) const {
    const double seconds = purpose_ == Purpose::Look   ? LookSeconds
                           : purpose_ == Purpose::Raid ? RaidSeconds
                                                       : board.Habits().AttackSeconds;
    const bool isOver = attackedAt_ && board.Now >= *attackedAt_ + seconds;
    // A scout who turned back at the first tower would see nothing of what stands behind it.
    return isOver || (purpose_ != Purpose::Look &&
                      board.EnemyStrengthAt(MiddleOf(units)) > HopelessOdds * AiBlackboard::StrengthOf(units));
}

}  // namespace Ordovan::Commanders
