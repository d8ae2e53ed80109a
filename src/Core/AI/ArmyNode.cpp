#include "Core/AI/ArmyNode.h"

#include <algorithm>
#include <array>

#include "Core/Support/SupplyConfig.h"

namespace Ordovan::Core {
namespace {

/// In decisions; easy, normal, hard.
constexpr std::array<int, 3> AttackPauses{45, 25, 15};
constexpr std::array<int, 3> DefendPauses{14, 8, 5};

std::vector<std::int64_t> FightersOf(const AiBlackboard& board) {
    std::vector<std::int64_t> fighters;
    for (const EntityState& unit : board.OwnUnits) {
        const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
        if (definition && definition->Damage > 0 && !SupplyConfig::IsDecoy(unit.DefinitionId)) {
            fighters.push_back(unit.Key.Id);
        }
    }
    return fighters;
}

/// Whether anybody was sent.
bool SendArmy(AiBlackboard& board, const WorldPosition& target) {
    const std::vector<std::int64_t> fighters = FightersOf(board);
    auto first = fighters.begin();
    while (first != fighters.end()) {
        const auto last = first + std::min<std::ptrdiff_t>(CoreLimits::MaxSelection, fighters.end() - first);
        if (!board.Orders.Submit(CommandKind::AttackMove, Payload::UnitsAt{{first, last}, target})) {
            break;
        }
        first = last;
    }
    return first != fighters.begin();
}

}  // namespace

bool ArmyNode::Tick(AiBlackboard& board) {
    attackPause_ = std::max(0, attackPause_ - 1);
    defendPause_ = std::max(0, defendPause_ - 1);
    const auto difficulty = static_cast<std::size_t>(board.Difficulty);
    if (board.IsUnderAttack) {
        if (defendPause_ == 0 && SendArmy(board, *board.Base)) {
            defendPause_ = DefendPauses[difficulty];
        }
        return false;
    }
    if (attackPause_ > 0 ||
        board.ArmySize < AiPersonalityProfile::AttackThreshold(board.Personality, board.Difficulty)) {
        return false;
    }
    const auto target = board.World.EnemyBase();
    if (!target || !SendArmy(board, *target)) {
        return false;
    }
    attackPause_ = AttackPauses[difficulty];
    return true;
}

}  // namespace Ordovan::Core
