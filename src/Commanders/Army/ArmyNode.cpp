#include "Commanders/Army/ArmyNode.h"

#include <algorithm>
#include <array>
#include <functional>

namespace Ordovan::Commanders {
namespace {

double SpeedOf(const EntityState& unit) {
    return UnitDefinitions::Get(unit.DefinitionId).Speed;
}

/// So many make an attack.
int Needed(const AiBlackboard& board) {
    return std::min(board.Habits().LargestArmy,
                    AiPersonalityProfile::AttackThreshold(board.Personality, board.Difficulty));
}

}  // namespace

bool ArmyNode::Tick(AiBlackboard& board) {
    std::erase_if(waves_, [&](AttackWave& wave) { return !wave.Tick(board); });
    const std::vector<EntityState> units = ThoseAtHome(board);
    if (board.Intruder) {
        Defend(board, units);
        return false;
    }
    if (!board.Base || board.Now < nextDepartureAt_) {
        return false;
    }
    if (board.Elapsed < board.Habits().FirstAttackAt) {
        Raid(board, units);
        return false;
    }
    if (static_cast<int>(units.size()) < Needed(board)) {
        return false;
    }
    const auto size = std::min(units.size(), static_cast<std::size_t>(board.Habits().LargestWave));
    SetOut(board, {units.begin(), units.begin() + static_cast<std::ptrdiff_t>(size)}, AttackWave::Purpose::Attack);
    return true;
}

std::vector<EntityState> ArmyNode::ThoseAtHome(const AiBlackboard& board) const {
    std::vector<EntityState> units;
    std::ranges::copy_if(board.Fighters, std::back_inserter(units), [&](const EntityState& unit) {
        return std::ranges::none_of(waves_, [&](const AttackWave& wave) { return wave.Has(unit); });
    });
    return units;
}

void ArmyNode::Defend(AiBlackboard& board, const std::vector<EntityState>& units) {
    if (board.Now >= nextDefenceAt_ && board.Orders.Send(CommandKind::AttackMove, units, *board.Intruder)) {
        nextDefenceAt_ = board.Now + board.Habits().DefencePause;
    }
}

void ArmyNode::Raid(const AiBlackboard& board, std::vector<EntityState> units) {
    const auto raiders = static_cast<std::size_t>(board.Habits().RaidSize);
    if (board.Elapsed >= board.Habits().FirstRaidAt && units.size() > raiders) {
        std::ranges::stable_sort(units, std::greater(), SpeedOf);
        units.resize(raiders);
        SetOut(board, units, AttackWave::Purpose::Raid);
    }
}

void ArmyNode::SetOut(const AiBlackboard& board, const std::vector<EntityState>& units, AttackWave::Purpose purpose) {
    constexpr std::array approaches{Approach::Straight, Approach::Left, Approach::Right};
    waves_.emplace_back(board, units, approaches[departures_++ % approaches.size()], purpose);
    nextDepartureAt_ = board.Now + board.Habits().DeparturePause;
}

}  // namespace Ordovan::Commanders
